/*
 * Turns lines of text into input events, changes of the game and names of pictures, at set times.
 * read() has parse() check each line and store it in lines_; with live input, ask() does so one
 * line at a time. frame() is to be called once a frame with the running time: it sends releases
 * left over from the frame before, then takes lines until one sets wait_until_ into the future, an
 * "until" does not hold yet, or none is left. Each verb is looked up in one table, whose actions
 * work on the script's own state and on what Now carries.
 */
#include "tools/script.h"

#include <fmt/format.h>
#include <malloc.h>

#include <algorithm>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>

#include "engine/render/shader_edits.h"
#include "engine/scene/graphics.h"
#include "engine/scene/view.h"
#include "engine/scene/window.h"
#include "engine/ui/control.h"
#include "game/battle_royale/br_mode.h"
#include "game/player/player.h"
#include "game/shared/fighter.h"
#include "game/shared/game_map.h"
#include "game/shared/match_options.h"
#include "game/shared/mode.h"
#include "game/weapons/grenade.h"
#include "game/weapons/weapon.h"
#include "tests/support/bystander.h"
#include "tools/gallery/climate.h"
#include "tools/gallery/soldiers.h"
#include "tools/together/islander.h"

namespace tools {

using namespace engine;

namespace {

// Only what event_of() cannot work out from a letter, a digit or "f" and a number. The arrows are
// "left_arrow" and "right_arrow" since plain "left" and "right" are mouse buttons, which are
// looked up first.
const std::map<std::string, int>& key_names() {
    static const std::map<std::string, int> names{
        {"space", key::space},         {"enter", key::enter},     {"escape", key::escape},
        {"backspace", key::backspace}, {"tab", key::tab},         {"shift", key::shift},
        {"control", key::control},     {"alt", key::alt},         {"up", key::up},
        {"down", key::down},           {"left_arrow", key::left}, {"right_arrow", key::right},
        {"delete", key::del},          {"home", key::home},       {"end", key::end}};
    return names;
}
const std::map<std::string, int>& button_names() {
    static const std::map<std::string, int> names{{"left", mouse::left},
                                                  {"right", mouse::right},
                                                  {"middle", mouse::middle},
                                                  {"wheel_up", mouse::wheel_up},
                                                  {"wheel_down", mouse::wheel_down}};
    return names;
}

// Serves twice: parse() calls it only to learn whether the word is known, key() to fill the event.
// It sets kind and code and leaves position and pressed to the caller.
bool event_of(const std::string& word, InputEvent& event) {
    if (auto it = button_names().find(word); it != button_names().end()) {
        event.kind = InputEvent::Kind::mouse_button;
        event.code = it->second;
        return true;
    }
    event.kind = InputEvent::Kind::key;
    // "w" and "W" both give 'W'; a lone "f" is a letter, while "f5" gives key::f1 + 5 - 1. The
    // casts are needed because the character functions are undefined for negative values.
    if (word.size() == 1 && std::isalnum(static_cast<unsigned char>(word[0])))
        event.code = std::toupper(static_cast<unsigned char>(word[0]));
    else if (word.size() > 1 && word[0] == 'f' && std::isdigit(static_cast<unsigned char>(word[1])))
        event.code = key::f1 + std::stoi(word.substr(1)) - 1;
    else if (auto it = key_names().find(word); it != key_names().end())
        event.code = it->second;
    else
        return false;
    return true;
}

// What a script may wait for.
const std::map<std::string, bool (*)()>& moments() {
    using namespace game;
    // Each test must bear being asked at any time, also in a menu, so it makes sure that there is
    // a fighter or a mode before it looks into it. Without a local fighter neither "dead" nor
    // "alive" holds.
    static const std::map<std::string, bool (*)()> known{
        {"dead", [] { return Fighter::local() && !Fighter::local()->alive; }},
        {"alive", [] { return Fighter::local() && Fighter::local()->alive; }},
        {"landed", [] { return Fighter::local() && !Fighter::local()->is_skydiving(); }},
        {"playing", [] { return Mode::present() && Mode::current().state == Mode::State::PLAYING; }},
        {"ended", [] { return Mode::present() && Mode::current().state == Mode::State::ENDED; }},
        {"menu", [] { return !Mode::present(); }}};
    return known;
}

// "x,y,z"; a height that is written "+1.7" is above the ground.
Vec3 point_of(const std::string& word) {
    Vec3 p;
    std::sscanf(word.c_str(), "%f,%f,%f", &p.x, &p.y, &p.z);
    // sscanf reads "+1.7" as 1.7, so the sign has to be found in the text itself. Over ground at
    // 12, "10,+1.7,-5" gives a height of 13.7; without a map the number stays as it is.
    if (game::GameMap::present() && word.find(",+") != std::string::npos)
        p.y += game::GameMap::current().terrain_height(p);
    return p;
}

// The battle royale that the verb "weather" registers as "br", with the weather the script named.
class UnderSky : public game::BRMode {
public:
    explicit UnderSky(std::string weather) : weather_(std::move(weather)) {}

protected:
    void prepare() override {
        // Before the base class prepares, so that it finds the weather already chosen.
        first_weather = weather_;
        BRMode::prepare();
    }

private:
    std::string weather_;
};

// The player and the nearest enemy, wherever they stand: one hits the other.
void exchange_shot(bool player_hits, float damage) {
    using namespace game;
    auto* me = dynamic_cast<Player*>(Fighter::local());
    Fighter* enemy = nullptr;
    // Made before "me" is tested, but called only in the loop below that test.
    auto distance = [me](const Fighter& it) {
        return glm::distance(it.world_position(), me->world_position());
    };
    if (!me) return;
    // Allies, the dead and empty places are passed over. If no enemy is left, nothing happens.
    for (const Ref<Fighter>& it : Mode::current().combatants)
        if (it && it.get() != me && it->alive && !is_ally(*it, *me) &&
            (!enemy || distance(*it) < distance(*enemy)))
            enemy = it.get();
    if (!enemy) return;
    // Only the two ends are swapped: the damage is of the player's weapon in both directions, and
    // the hit lies 1.2 above the position of whoever is struck.
    Fighter &from = player_hits ? *me : *enemy, &to = player_hits ? *enemy : *me;
    const DamageResult hit =
        to.take_damage(damage, to.world_position() + 1.2f * kUp, &from, damage_of(me->weapon->def));
    if (player_hits) me->weapon->hit_confirmed(hit.killed, hit.headshot);
}

}  // namespace

// Of the heap, where the C library tells.
static size_t bytes_in_use() {
#ifdef __GLIBC__
    const struct mallinfo2 heap = mallinfo2();
    // glibc counts large blocks that it maps singly apart from the rest of the heap, so both are
    // added.
    return heap.uordblks + heap.hblkhd;
#else
    return 0;
#endif
}

static void print_memory(Game& game, const std::string& when) {
    constexpr double kMega = 1 << 20;
    const FrameStats& card = game.state<Graphics>().stats;
    fmt::print(
        "{}: {:.1f} MB in use, {:.0f} MB resident; on the card {:.1f} MB of pictures, {:.1f} of meshes, "
        "{:.1f} drawn to\n",
        when, double(bytes_in_use()) / kMega, double(Machine::own_memory()) / kMega,
        double(card.texture_bytes) / kMega, double(card.mesh_bytes) / kMega,
        double(card.target_bytes) / kMega);
    // So that the line appears at once even when the output goes to a pipe or a file.
    std::fflush(stdout);
}

std::string Script::read(const std::string& path) {
    // For "-" nothing is read yet: frame() fetches the lines through ask() when it needs them.
    live_ = path == "-";
    if (live_) return {};
    std::stringstream text;
    std::ifstream file(path);
    // Inserting a buffer that yields no character sets the fail bit, so a missing file and an
    // empty one end up in the same message.
    if (!(text << file.rdbuf())) return path + " cannot be read, or is empty";
    const std::string wrong = parse(text.str());
    return wrong.empty() ? "" : path + ": " + wrong;
}

// All that a script can say; script.h explains it.
const std::map<std::string, Script::Verb>& Script::verbs() {
    using game::MatchOptions;
    // The number is the fewest words that parse() lets through, and so how far an action may index
    // now.words without looking. Further words are optional and the action must check for them, as
    // "film" and "from" do. The lambdas capture nothing, since Verb holds a plain function
    // pointer.
    static const std::map<std::string, Verb> known{
        {"wait", {1, [](Script& it, const Now& now) { it.wait_until_ = it.time_ + now.real(0); }}},
        {"until", {1, [](Script&, const Now&) {}}},  // frame() waits for it
        {"press", {1, [](Script& it, const Now& now) { it.key(now, true, true); }}},
        {"down", {1, [](Script& it, const Now& now) { it.key(now, true, false); }}},
        {"up", {1, [](Script& it, const Now& now) { it.key(now, false, true); }}},
        {"look",
         {2,
          [](Script& it, const Now& now) {
              it.move_mouse(now, {now.real(0), now.real(1)});
          }}},
        {"point",
         {2,
          [](Script& it, const Now& now) {
              // Motion is the way from the last point: 100 50 after 40 80 moves by 60, -30.
              // pointer_ is set first because move_mouse() sends it as the event's position.
              // "look" leaves pointer_ alone.
              const Vec2 to(now.real(0), now.real(1)), by = to - it.pointer_;
              it.pointer_ = to;
              it.move_mouse(now, by);
          }}},
        {"strike", {1, [](Script&, const Now& now) { exchange_shot(true, now.real(0)); }}},
        {"suffer", {1, [](Script&, const Now& now) { exchange_shot(false, now.real(0)); }}},
        {"take",
         {2,
          [](Script&, const Now& now) {
              if (auto* me = dynamic_cast<game::Player*>(game::Fighter::local()))
                  me->weapon->inv.add(now.words[0], now.whole(1));
          }}},
        {"pad",
         {1,
          [](Script&, const Now& now) {
              // A button's code is its place in this list, "y" being 3, so the order must not
              // change.
              constexpr std::string_view kButtons[] = {"a", "b", "x", "y", "back", "guide", "start"};
              InputEvent event;
              event.kind = InputEvent::Kind::pad_button;
              event.code = int(std::ranges::find(kButtons, now.words[0]) - std::begin(kButtons));
              // Both halves go into the same frame, unlike "press", whose release waits for the
              // next one.
              for (const bool down : {true, false}) event.pressed = down, now.input.push(event);
          }}},
        {"finger", {3, [](Script& it, const Now& now) { it.put_finger(now); }}},
        {"lift", {1, [](Script& it, const Now& now) { it.lift_finger(now); }}},
        {"type",
         {1,
          [](Script&, const Now& now) {
              InputEvent event;
              event.kind = InputEvent::Kind::text;
              event.text = now.words[0];
              now.input.push(event);
          }}},
        {"do",
         {2,
          [](Script&, const Now& now) {
              const float strength = now.real(1);
              strength > 0 ? now.input.press(now.words[0], strength) : now.input.release(now.words[0]);
          }}},
        {"picture",
         {1,
          [](Script& it, const Now& now) {
              now.pictures.push_back(now.words[0]);
              it.wait_until_ = it.time_ + 1e-3;  // input after it belongs to the next frame
          }}},
        {"measure",
         {1,
          [](Script& it, const Now& now) {
              it.measured = now.words[0];
              it.wait_until_ = it.time_ + 1e-3;  // what comes after it belongs to the next frame
          }}},
        {"film",
         {1,
          [](Script& it, const Now& now) {
              // Forgetting the old film first ends it and sets the count back, so any single word
              // works like "off". The first picture is due at once, but film() runs before the
              // lines, so it comes in the next frame.
              it.film_ = {};
              if (now.words.size() > 1) it.film_ = {now.words[0], now.real(1), it.time_};
          }}},
        {"from", {1, [](Script& it, const Now& now) { it.look_from(now); }}},
        {"scene", {1, [](Script&, const Now& now) { now.game.change_scene(now.words[0]); }}},
        {"pilot",
         {1, [](Script&, const Now& now) { now.game.root().add<game::Islander>().passes = now.whole(0); }}},
        {"hardy", {1, [](Script& it, const Now& now) { it.hardy_ = now.words[0] != "0"; }}},
        {"bots", {1, [](Script&, const Now& now) { MatchOptions::current().bot_count = now.whole(0); }}},
        {"event", {1, [](Script&, const Now& now) { MatchOptions::current().event = now.words[0]; }}},
        {"season", {1, [](Script&, const Now& now) { MatchOptions::current().season = now.words[0]; }}},
        {"weather",
         {1,
          [](Script&, const Now& now) {
              now.game.register_scene("br", [weather = now.words[0]] { return make<UnderSky>(weather); });
          }}},
        {"sky",
         {1,
          [](Script&, const Now& now) {
              for (auto* it : now.game.root().find_all<gallery::Climate>()) it->change(now.words[0]);
          }}},
        {"soldier",
         {2,
          [](Script&, const Now& now) {
              gallery::stand(now.game.root().add<Placed>(), point_of(now.words[0]), now.real(1), nullptr,
                             {1, 0.3f, 0.25f, 1});
          }}},
        {"smoke",
         {1,
          [](Script&, const Now& now) {
              auto& thrower = now.game.root().add<Placed>().add<game::Bystander>();
              game::Grenade::throw_from(thrower, "smoke", point_of(now.words[0]), Vec3(0));
          }}},
        {"shaders", {1, [](Script&, const Now& now) { ++now.game.state<ShaderEdits>().times; }}},
        {"seed", {1, [](Script&, const Now& now) { now.game.fx_rng.set_state(std::stoull(now.words[0])); }}},
        {"size",
         {2,
          [](Script&, const Now& now) {
              const IVec2 size(now.whole(0), now.whole(1));
              // Graphics and controls each keep a size of their own; resized() comes after both
              // have the new one.
              now.game.state<Graphics>().window = size;
              now.game.state<Controls>().window = Vec2(size);
              now.game.state<Window>().resized();
          }}},
        {"memory", {1, [](Script&, const Now& now) { print_memory(now.game, now.words[0]); }}}};
    return known;
}

// Stops at the first bad line and returns it with its number; the lines before it are already
// stored. What passes here is not checked again: frame() uses at() on verbs and moments, and key()
// ignores what event_of() returns.
std::string Script::parse(const std::string& text) {
    std::istringstream in(text);
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        ++number;
        // Without a '#', find() gives npos and substr() keeps the whole line.
        std::istringstream words(line.substr(0, line.find('#')));
        Line it;
        it.number = number;
        // Blank lines and mere remarks are skipped, yet counted, so that the numbers fit the file.
        if (!(words >> it.verb)) continue;
        for (std::string word; words >> word;) it.words.push_back(word);
        auto verb = verbs().find(it.verb);
        InputEvent event;
        bool key = it.verb == "press" || it.verb == "down" || it.verb == "up";
        // "finger 0 200" is refused, for example, as "finger" needs three words.
        if (verb == verbs().end() || it.words.size() < verb->second.words ||
            (key && !event_of(it.words[0], event)) ||
            (it.verb == "until" && !moments().contains(it.words[0])))
            return "line " + std::to_string(number) + ": " + line;
        lines_.push_back(std::move(it));
    }
    return {};
}

// Blocks until a line comes. At the end of the input live_ turns false, and the empty line adds
// nothing. A wrong line is reported and dropped; frame() then goes on and asks again in the next
// frame.
void Script::ask() {
    std::string line;
    live_ = bool(std::getline(std::cin, line));
    if (const std::string wrong = parse(line); !wrong.empty()) std::cerr << wrong << '\n';
}

void Script::frame(Game& game, double time, std::vector<std::string>& pictures) {
    Game::Use use(game);
    auto& input = game.state<Input>();
    time_ = time;
    // Ahead of any new line, so that a key pressed in the last frame is up before the script can
    // press it again.
    for (InputEvent& up : ups_) input.push(up);
    ups_.clear();
    // Health is refilled once a frame and only for the living, so this does not bring anybody
    // back.
    if (auto* me = dynamic_cast<game::Player*>(game::Fighter::local()); hardy_ && me && me->alive)
        me->health = me->max_health;
    // Outside the loop, so that a film goes on while the script waits.
    film(pictures);
    // The 1e-6 forgives rounding in a time that is summed from steps. It must stay below the 1e-3
    // that "picture" and "measure" add: after a picture at 2.0 the wait lasts until 2.001, so the
    // loop ends here.
    while (time + 1e-6 >= wait_until_) {
        // Releases go out first: otherwise the game would stand still for the next line with the
        // key held down.
        if (live_ && next_ >= lines_.size() && ups_.empty()) ask();
        if (next_ >= lines_.size()) break;
        // The reference stays valid through act(), since lines_ grows only in parse(), which no
        // action calls.
        const Line& line = lines_[next_];
        // next_ is not moved on, so the same line is asked again in the next frame.
        if (line.verb == "until" && !moments().at(line.words[0])()) return;
        ++next_;
        verbs().at(line.verb).act(*this, {game, input, line.words, pictures});
    }
}

void Script::film(std::vector<std::string>& pictures) {
    if (film_.name.empty() || time_ + 1e-6 < film_.next) return;
    // A name without a dot gives npos, which min() turns into the length: "name" becomes
    // "name_001", and "name.jpg" becomes "name_001.jpg".
    const size_t dot = std::min(film_.name.rfind('.'), film_.name.size());
    pictures.push_back(
        fmt::format("{}_{:03}{}", film_.name.substr(0, dot), ++film_.taken, film_.name.substr(dot)));
    // Counted from now and not from when it was due, so a late picture delays the later ones
    // instead of letting them bunch up.
    film_.next = time_ + film_.every;
}

void Script::look_from(const Now& now) {
    // [s] for what changes from frame to frame. Who types is in a hurry.
    const double settles = (live_ ? 1 : 4) / 60.0;
    // The camera of an earlier "from" goes first, whether a new one follows or the player's takes
    // over.
    if (eye_) eye_->free();
    auto* mode = dynamic_cast<game::GameMode*>(&game::Mode::current());
    // Any single word leads back to the player's camera, not just "player".
    if (now.words.size() < 2) {
        if (mode && mode->player) mode->player->camera->make_current();
        return;
    }
    eye_ = &now.game.root().add<Camera>();
    eye_->set_position(point_of(now.words[0]));
    eye_->look_at(point_of(now.words[1]));
    const float scope = now.words.size() > 2 ? now.real(2) : 1;
    // The tangent is divided, not the angle, because size on the screen goes with the tangent. A
    // scope of 4 turns 65 degrees into about 18.1, not 16.25.
    eye_->fov = degrees(2 * std::atan(std::tan(radians(65) / 2) / scope));
    eye_->make_current();
    // The same moment holds back the next line and ends settles(), so a "picture" after "from"
    // sees the settled view.
    settled_at_ = wait_until_ = time_ + settles;
}

// --- keys, mouse and fingers -------------------------------------------------------------------------------
void Script::key(const Now& now, bool down, bool up) {
    InputEvent event;
    event_of(now.words[0], event);
    event.position = pointer_;
    event.pressed = down;
    now.input.push(event);
    // Only "press" comes with both flags and leaves a release for the next frame; "down" and "up"
    // have sent their one event by now.
    if (!down || !up) return;
    event.pressed = false;
    ups_.push_back(event);
}

void Script::move_mouse(const Now& now, Vec2 by) {
    InputEvent event;
    event.kind = InputEvent::Kind::mouse_motion;
    event.motion = by;
    event.position = pointer_;
    now.input.push(event);
}

void Script::put_finger(const Now& now) {
    InputEvent event;
    event.code = now.whole(0);
    event.position = {now.real(1), now.real(2)};
    // Looked up before fingers_ is written, as the old position is needed for the motion. "finger
    // 0 200 500" is a touch; "finger 0 230 480" after it is a drag by 30, -20.
    const auto there = fingers_.find(event.code);
    const bool moves = there != fingers_.end();
    event.kind = moves ? InputEvent::Kind::touch_drag : InputEvent::Kind::touch;
    event.pressed = !moves;
    if (moves) event.motion = event.position - there->second;
    fingers_[event.code] = event.position;
    now.input.push(event);
}

void Script::lift_finger(const Now& now) {
    InputEvent event;
    event.kind = InputEvent::Kind::touch;
    event.code = now.whole(0);
    // A finger ends where it was last put. Once it is erased, the next "finger" with its number is
    // a new touch and not a drag.
    if (const auto there = fingers_.find(event.code); there != fingers_.end()) event.position = there->second;
    fingers_.erase(event.code);
    now.input.push(event);
}

}  // namespace tools
