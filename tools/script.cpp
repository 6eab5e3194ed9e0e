#include "tools/script.h"

#include <fmt/format.h>
#include <malloc.h>

#include <fstream>
#include <iostream>
#include <map>
#include <sstream>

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
#include "tools/together/islander.h"

namespace tools {

using namespace engine;

namespace {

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

bool event_of(const std::string& word, InputEvent& event) {
    if (auto it = button_names().find(word); it != button_names().end()) {
        event.kind = InputEvent::Kind::mouse_button;
        event.code = it->second;
        return true;
    }
    event.kind = InputEvent::Kind::key;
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
    static const std::map<std::string, bool (*)()> known{
        {"dead", [] { return Fighter::local() && !Fighter::local()->alive; }},
        {"alive", [] { return Fighter::local() && Fighter::local()->alive; }},
        {"landed", [] { return Fighter::local() && !Fighter::local()->is_skydiving(); }},
        {"playing", [] { return Mode::present() && Mode::current().state == Mode::State::PLAYING; }},
        {"ended", [] { return Mode::present() && Mode::current().state == Mode::State::ENDED; }},
        {"menu", [] { return !Mode::present(); }}};
    return known;
}

class UnderSky : public game::BRMode {
public:
    explicit UnderSky(std::string weather) : weather_(std::move(weather)) {}

protected:
    void prepare() override {
        first_weather = weather_;
        BRMode::prepare();
    }

private:
    std::string weather_;
};

}  // namespace

// Of the heap, where the C library tells.
static size_t bytes_in_use() {
#ifdef __GLIBC__
    const struct mallinfo2 heap = mallinfo2();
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
    std::fflush(stdout);
}

std::string Script::read(const std::string& path) {
    live_ = path == "-";
    if (live_) return {};
    std::stringstream text;
    std::ifstream file(path);
    if (!(text << file.rdbuf())) return path + " cannot be read, or is empty";
    const std::string wrong = parse(text.str());
    return wrong.empty() ? "" : path + ": " + wrong;
}

std::string Script::parse(const std::string& text) {
    static const std::map<std::string, size_t> verbs{
        {"wait", 1},   {"press", 1},  {"down", 1},    {"up", 1},      {"look", 2},
        {"point", 2},  {"do", 2},     {"picture", 1}, {"type", 1},    {"until", 1},
        {"finger", 3}, {"lift", 1},   {"scene", 1},   {"size", 2},    {"pilot", 1},
        {"bots", 1},   {"seed", 1},   {"film", 1},    {"weather", 1}, {"event", 1},
        {"season", 1}, {"memory", 1}, {"from", 1},    {"hardy", 1},   {"measure", 1}};
    std::istringstream in(text);
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        ++number;
        std::istringstream words(line.substr(0, line.find('#')));
        Line it;
        it.number = number;
        if (!(words >> it.verb)) continue;
        for (std::string word; words >> word;) it.words.push_back(word);
        auto verb = verbs.find(it.verb);
        InputEvent event;
        bool key = it.verb == "press" || it.verb == "down" || it.verb == "up";
        if (verb == verbs.end() || it.words.size() < verb->second || (key && !event_of(it.words[0], event)) ||
            (it.verb == "until" && !moments().contains(it.words[0])))
            return "line " + std::to_string(number) + ": " + line;
        lines_.push_back(std::move(it));
    }
    return {};
}

void Script::ask() {
    std::string line;
    live_ = bool(std::getline(std::cin, line));
    if (const std::string wrong = parse(line); !wrong.empty()) std::cerr << wrong << '\n';
}

void Script::look_from(Game& game, const Line& line) {
    // [s] for what changes from frame to frame. Who types is in a hurry.
    const double settles = (live_ ? 1 : 4) / 60.0;
    if (eye_) eye_->free();
    auto* mode = dynamic_cast<game::GameMode*>(&game::Mode::current());
    if (line.words.size() < 2) {
        if (mode && mode->player) mode->player->camera->make_current();
        return;
    }
    Vec3 points[2];
    for (size_t i = 0; i < 2; ++i) {
        Vec3& p = points[i];
        std::sscanf(line.words[i].c_str(), "%f,%f,%f", &p.x, &p.y, &p.z);
        if (game::GameMap::present() && line.words[i].find(",+") != std::string::npos)
            p.y += game::GameMap::current().terrain_height(p);
    }
    eye_ = &game.root().add<Camera>();
    eye_->set_position(points[0]);
    eye_->look_at(points[1]);
    eye_->fov = 65;
    eye_->make_current();
    settled_at_ = wait_until_ = time_ + settles;
}

void Script::frame(Game& game, double time, std::vector<std::string>& pictures) {
    Game::Use use(game);
    auto& input = game.state<Input>();
    time_ = time;
    for (InputEvent& up : ups_) input.push(up);
    ups_.clear();
    if (auto* me = dynamic_cast<game::Player*>(game::Fighter::local()); hardy_ && me && me->alive)
        me->health = me->max_health;
    if (!film_.name.empty() && time + 1e-6 >= film_.next) {
        const size_t dot = std::min(film_.name.rfind('.'), film_.name.size());
        pictures.push_back(
            fmt::format("{}_{:03}{}", film_.name.substr(0, dot), ++film_.taken, film_.name.substr(dot)));
        film_.next = time + film_.every;
    }
    while (time + 1e-6 >= wait_until_) {
        if (live_ && next_ >= lines_.size() && ups_.empty()) ask();
        if (next_ >= lines_.size()) break;
        const Line& line = lines_[next_];
        if (line.verb == "until" && !moments().at(line.words[0])()) return;
        ++next_;
        InputEvent event;
        if (line.verb == "until") continue;
        if (line.verb == "wait")
            wait_until_ = time + std::stod(line.words[0]);
        else if (line.verb == "picture") {
            pictures.push_back(line.words[0]);
            wait_until_ = time + 1e-3;  // input after it belongs to the next frame
        } else if (line.verb == "do") {
            float strength = std::stof(line.words[1]);
            strength > 0 ? input.press(line.words[0], strength) : input.release(line.words[0]);
        } else if (line.verb == "scene") {
            game.change_scene(line.words[0]);
        } else if (line.verb == "bots") {
            game::MatchOptions::current().bot_count = std::stoi(line.words[0]);
        } else if (line.verb == "weather") {
            game.register_scene("br", [weather = line.words[0]] { return make<UnderSky>(weather); });
        } else if (line.verb == "event") {
            game::MatchOptions::current().event = line.words[0];
        } else if (line.verb == "season") {
            game::MatchOptions::current().season = line.words[0];
        } else if (line.verb == "film") {
            film_ = {};
            if (line.words.size() > 1) film_ = {line.words[0], std::stod(line.words[1]), time};
        } else if (line.verb == "seed") {
            game.fx_rng.set_state(std::stoull(line.words[0]));
        } else if (line.verb == "hardy") {
            hardy_ = line.words[0] != "0";
        } else if (line.verb == "from") {
            look_from(game, line);
        } else if (line.verb == "memory") {
            print_memory(game, line.words[0]);
        } else if (line.verb == "measure") {
            measured = line.words[0];
            wait_until_ = time + 1e-3;  // what comes after it belongs to the next frame
        } else if (line.verb == "pilot") {
            game.root().add<game::Islander>().passes = std::stoi(line.words[0]);
        } else if (line.verb == "size") {
            const IVec2 size(std::stoi(line.words[0]), std::stoi(line.words[1]));
            game.state<Graphics>().window = size;
            game.state<Controls>().window = Vec2(size);
            game.state<Window>().resized();
        } else if (line.verb == "type") {
            event.kind = InputEvent::Kind::text;
            event.text = line.words[0];
            input.push(event);
        } else if (line.verb == "finger" || line.verb == "lift") {
            event.code = std::stoi(line.words[0]);
            const auto there = fingers_.find(event.code);
            const bool moves = line.verb == "finger" && there != fingers_.end();
            event.kind = moves ? InputEvent::Kind::touch_drag : InputEvent::Kind::touch;
            event.pressed = line.verb == "finger" && !moves;
            if (line.verb == "finger")
                event.position = {std::stof(line.words[1]), std::stof(line.words[2])};
            else if (there != fingers_.end())
                event.position = there->second;
            if (moves) event.motion = event.position - there->second;
            if (line.verb == "finger")
                fingers_[event.code] = event.position;
            else
                fingers_.erase(event.code);
            input.push(event);
        } else if (line.verb == "look" || line.verb == "point") {
            Vec2 v(std::stof(line.words[0]), std::stof(line.words[1]));
            event.kind = InputEvent::Kind::mouse_motion;
            event.motion = line.verb == "look" ? v : v - pointer_;
            if (line.verb == "point") pointer_ = v;
            event.position = pointer_;
            input.push(event);
        } else {
            event_of(line.words[0], event);
            event.position = pointer_;
            event.pressed = line.verb != "up";
            input.push(event);
            if (line.verb != "press") continue;
            event.pressed = false;
            ups_.push_back(event);
        }
    }
}

}  // namespace tools
