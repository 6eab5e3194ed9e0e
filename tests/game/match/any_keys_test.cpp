// Whatever somebody presses, and whenever: the mouse belongs to what is seen, Esc closes the topmost thing and no more,
// a key does one thing, and the player comes back into the fight. SEEDS=20 plays longer.
#include <fmt/format.h>
#include <fmt/ranges.h>

#include "engine/ui/controls.h"
#include "game/battle_royale/br_mode.h"
#include "game/cameras/death_cam.h"
#include "game/cameras/intro_cam.h"
#include "game/cameras/victory_cam.h"
#include "game/hud/chat_box.h"
#include "game/hud/column_shop.h"
#include "game/hud/inventory_menu.h"
#include "game/hud/pause_menu.h"
#include "game/match/bomb/bomb_mode.h"
#include "game/match/deathmatch/tdm_mode.h"
#include "game/match/zone/zone_mode.h"
#include "game/menu/settings/settings_menu.h"
#include "game/player/touch_controls.h"
#include "tests/game/match/bomb/flat_bomb_map.h"
#include "tests/game/match/match_test.h"
#include "tests/support/pad.h"

namespace game {
namespace {

using Shown = std::vector<std::string_view>;  // from the bottom to the top

// The test switches online per seed, while the player remains the host of a room of two.
struct Room : Network {  // where nobody can stop the match
    bool online = true;
    Room() { match_settings.bots = 3; }
    bool is_online() const override { return online; }
    bool is_host() const override { return true; }
    int room_size() const override { return 2; }
};

// Plays a match of one mode with random input. act() does one thing and lets time pass, judge()
// compares the screens before and after a single press, and check() tests what has to hold after
// each act.
template <class M>
struct AnyKeys : MatchTest<M> {
    Pad pad;
    Room room;
    Rng rng{1};
    // Every failure message ends with this log, which begins with the seed, so a failing run can
    // be played again and followed.
    std::string done;  // for whoever looks for the reason
    // check() renews it while the player lives or a menu is open, and fails once the match clock
    // has run too far past it.
    float fought = 0;  // [s] of the match at which the player could last do something
    bool fingers = false;

    AnyKeys() {
        Makers::current().map = [](std::string_view) { return std::make_unique<FlatBombMap>(); };
        // point() draws its positions and lays out the touch buttons for this same size.
        this->game.template state<Controls>().window = {1280, 720};
        Input::of_current().device = &pad;
    }
    // The input outlives this fixture, and without this it would keep pointing at a pad that is
    // gone.
    ~AnyKeys() override { Input::of_current().device = nullptr; }
    Player& me() { return *this->mode->player; }
    void begin() {
        this->mode = nullptr;
        room.make_current();
        this->start();
        // The new match starts its own clock, so a time from the last one would mean nothing. The
        // touch controls belong to a player and have to be added to the new one.
        fought = 0;
        if (fingers) me().template add<Layer>(20).template add<TouchControls>(me());
    }

    // What can really be seen, whatever the list of open screens says.
    template <class T>
    T* seen() {
        // What exists in the scene but is hidden gives null, the same as what does not exist.
        T* it = this->game.scene()->template find<T>();
        return it && it->visible() ? it : nullptr;
    }
    // The order of these checks is the order from bottom to top. It has to agree with kOrder in
    // before_in_list, because judge() compares two such lists with an algorithm that needs both
    // sorted alike.
    Shown shown() {
        Object& scene = *this->game.scene();
        Shown all;
        if (scene.find<IntroCam>()) all.push_back("opening");
        if (seen<InventoryMenu>()) all.push_back("bag");
        if (const auto* chat = scene.find<ChatBox>(); chat && chat->is_open()) all.push_back("chat");
        if (scene.find<VictoryCam>()) all.push_back("victory");
        if (seen<ShopMenu>()) all.push_back("shop");
        // Open settings count as lying on the pause menu even if that is hidden itself, so closing
        // them leads back to "pause". A PauseMenu has to be in the scene for this, shown or not.
        if (seen<PauseMenu>() || scene.find<SettingsMenu>())
            all.push_back(scene.find<PauseMenu>()->ended() ? "end" : "pause");
        if (scene.find<SettingsMenu>()) all.push_back("settings");
        return all;
    }
    static bool in_menu() { return Screens::current().in_menu(); }
    // Chat, opening and victory leave the mouse captured; the other names in shown() need it free.
    static bool needs_pointer(std::string_view it) {
        return it != "chat" && it != "opening" && it != "victory";
    }

    // --- what somebody may do ----------------------------------------------------------------------------------
    void key() {
        constexpr Key kKeys[] = {key::escape, key::escape, key::escape, 'N', 'N', 'I', 'I',
                                 key::tab,    key::enter,  key::space,  'F', 'G', 'M', 'T',
                                 '1',         '2',         '3',         '4', '5'};
        const Key code = kKeys[rng.whole(0, int(std::size(kKeys)) - 1)];
        done += fmt::format(" key {}", code);
        // Press and release are both queued before time moves on, so judge() sees the effect of
        // the whole stroke.
        for (const bool pressed : {true, false}) Input::of_current().push(InputEvent::of_key(code, pressed));
        judge(code == key::escape);
    }
    void pad_button() {
        constexpr PadButton kButtons[] = {PadButton::start, PadButton::b,    PadButton::back,
                                          PadButton::right, PadButton::left, PadButton::y,
                                          PadButton::a,     PadButton::x,    PadButton::right_shoulder};
        const PadButton button = kButtons[rng.whole(0, int(std::size(kButtons)) - 1)];
        if (in_menu() && button == PadButton::a) return;  // it may lie on the way out
        done += fmt::format(" pad {}", int(button));
        InputEvent event;
        event.kind = InputEvent::Kind::pad_button;
        event.code = int(button);
        for (const bool pressed : {true, false}) {
            event.pressed = pressed;
            Input::of_current().push(event);
        }
        // Start is held to the same rules as Esc.
        judge(button == PadButton::start);
    }
    // The refused labels are matched by their beginnings, in the language of the buttons. A button
    // that leaves or restarts the match under a new label has to be added here, or the random
    // presses will find it.
    bool may_press(Button& it) const {  // what does not end the match
        if (!it.visible_on_screen()) return false;
        if (in_menu() && !it.nearest_above<PauseMenu>() && !it.nearest_above<SettingsMenu>()) return false;
        return !it.text().starts_with("Sair") && !it.text().starts_with("JOGAR") &&
               !it.text().starts_with("Medir") && !it.text().starts_with("Reiniciar") &&
               !it.text().starts_with("Menu");
    }
    void point() {  // with the mouse or a finger
        // The choices override each other in order: a random position first, then a permitted
        // button, and last a touch button when fingers play and nothing is open. With a menu open
        // a button is taken every time, otherwise in about four of five cases.
        Vec2 at{float(rng.real(0, 1280)), float(rng.real(0, 720))};
        std::vector<Button*> buttons = this->game.scene()->template find_all<Button>();
        std::erase_if(buttons, [this](Button* it) { return !may_press(*it); });
        // A random position might hit a button that may_press() refuses, so nothing is pressed
        // here.
        if (in_menu() && buttons.empty()) return;
        if (in_menu() || (!buttons.empty() && rng.real() < 0.8))
            at = buttons[size_t(rng.whole(0, int(buttons.size()) - 1))]->screen_rect().center();
        const std::vector<TouchButton> touched = TouchLayout::default_layout({1280, 720}, true);
        if (fingers && shown().empty()) at = touched[size_t(rng.whole(0, int(touched.size()) - 1))].center;
        done += fmt::format(" at {:.0f} {:.0f}", at.x, at.y);
        for (const bool pressed : {true, false}) {
            InputEvent event = InputEvent::of_button(mouse::left, pressed, at);
            if (fingers) event.kind = InputEvent::Kind::touch, event.code = 0;
            Input::of_current().push(event);
        }
    }
    void die() {
        // Someone already dead is left alone, and nothing is logged.
        if (!me().alive) return;
        done += " killed";
        Damage damage;
        damage.name = "AK-47";
        me().take_damage(1000, me().world_position() + kUp, this->mode->combatants[1].get(), damage);
    }
    void end_match() {
        done += " end";
        // Each mode is ended in its own way. The branches are chosen while compiling, so a call
        // that fits one mode need not exist in the others.
        if constexpr (std::is_same_v<M, ZoneMode>)
            this->mode->add_score(0, 10'000);
        else if constexpr (std::is_same_v<M, BombMode>)
            ModeEvents::current().bomb_match_end(0);
        else
            ModeEvents::current().match_ended(&me());
        this->game.run(0.1);  // then its buttons have their places
    }
    void leave_window() {
        done += " window left";
        // Lets go of whatever is held, as when the window loses the focus.
        Input::of_current().release_all();
    }
    void act() {
        // 45% keys, 10% pad, 25% pointing, 5% death and 2% leaving the window. From 0.8 to 0.93
        // nothing is done but waiting. The test for 0.95 has to precede the one for 0.93, which
        // would otherwise take those cases too.
        const double what = rng.real();
        if (what < 0.45)
            key();
        else if (what < 0.55)
            pad_button();
        else if (what < 0.8)
            point();
        else if (what > 0.95)
            die();
        else if (what > 0.93)
            leave_window();
        // Four of five pauses are very short, so that presses also fall into transitions. The
        // others last up to 3 s, or up to 15 s in a menu.
        const double time = rng.real() < 0.8 ? 0.03 : rng.real(0, in_menu() ? 15 : 3);
        if (time > 1) done += fmt::format(" wait {:.0f}", time);
        this->game.run(time);
    }

    // --- what has to hold --------------------------------------------------------------------------------------
    // One press opens or closes one thing. Esc closes the topmost, or opens the menu over a shop or the backpack.
    void judge(bool escape, bool again = false) {
        // What the match itself can change during the step. If this differs afterwards, a screen
        // may have opened or closed without the key's doing, and the press is not judged.
        const auto moment = [this] {
            const BombView* bomb = this->mode->bomb_view();
            Object& scene = *this->game.scene();
            const bool replays = scene.find<DeathCam>();  // which the menu ends, and the shop comes after it
            return std::tuple(me().alive, me().downed, this->mode->state, bomb ? bomb->phase : "",
                              scene.find<PauseMenu>()->ended(), replays);
        };
        // Has to be read before the step, in which the queued press takes effect.
        const Shown before = shown();
        const auto then = moment();
        this->game.run(kStep);
        const Shown after = shown();
        if (moment() != then) return;  // it may have been the match
        if (!escape) {
            // Holds the screens that are in just one of the lists. From {pause} to {pause,
            // settings} that is {settings}, a single change. Bag and shop are the one pair let
            // through, as when one takes the other's place.
            Shown changed;
            std::ranges::set_symmetric_difference(before, after, std::back_inserter(changed), before_in_list);
            const bool replaced = changed == Shown{"bag", "shop"};
            ASSERT_TRUE(changed.size() < 2 || replaced) << fmt::format("{} to {}", before, after) << done;
            return;
        }
        // Esc over {shop} has to give {shop, pause}, and over {shop, pause} it gives {shop}. If
        // nothing changed in the shop or the settings, a second Esc is sent and judged with again
        // set, which keeps this from repeating without end. The end screen has to stay as it is.
        const std::string_view top = before.empty() ? "" : before.back();
        // A choice within them is taken back first.
        if (after == before && !again && (top == "settings" || top == "shop")) return press_escape(true);
        Shown expected = before;
        if (top.empty() || top == "bag" || top == "shop")
            expected.push_back("pause");
        else if (top != "end")
            expected.pop_back();
        const bool spectates = this->mode->royale_view() && !me().alive;  // the key swaps with the end view
        // During the opening or the victory, the pause menu on top is accepted as well as the
        // closing of the scene.
        const bool too_early =
            (top == "opening" || top == "victory") && !after.empty() && after.back() == "pause";
        if (spectates || too_early) return;
        ASSERT_EQ(after, expected) << fmt::format("{} to {}", before, after) << done;
    }
    void press_escape(bool again) {
        for (const bool pressed : {true, false})
            Input::of_current().push(InputEvent::of_key(key::escape, pressed));
        judge(true, again);
    }
    static bool before_in_list(std::string_view a, std::string_view b) {
        constexpr std::string_view kOrder[] = {"opening", "bag",   "chat", "victory",
                                               "shop",    "pause", "end",  "settings"};
        // A name missing from the list ranks behind the others and equal to other missing ones, so
        // a new screen in shown() needs a place here.
        return std::ranges::find(kOrder, a) < std::ranges::find(kOrder, b);
    }
    void check() {
        constexpr float kPatience = 14;                     // [s]
        ASSERT_EQ(this->game.scene(), this->mode) << done;  // it is looked at below
        const Shown now = shown();
        const bool plays = this->mode->state == Mode::State::PLAYING;
        const bool points = Input::of_current().pointer_mode() == Input::Pointer::free;
        // Holds in both directions: a free pointer without a screen that needs it fails, and so
        // does such a screen without a free pointer.
        ASSERT_EQ(points, std::ranges::any_of(now, needs_pointer)) << fmt::format("{}", now) << done;
        ASSERT_TRUE(!points || !fingers || Input::of_current().touches_click) << done;
        // In these modes the dead may have to wait longer than the limit, so for them waiting
        // counts as fighting.
        const bool one_life = this->mode->bomb_view() || this->mode->royale_view();
        if (points || me().alive || one_life) fought = this->mode->match_time;
        // Someone killed at 30 s of the match has to be alive again, or in a menu, before 44 s.
        ASSERT_LT(this->mode->match_time - fought, kPatience) << done;
        ASSERT_TRUE(!now.empty() || !me().alive || !plays || me().can_act()) << done;
        // The bag alone may leave the player walking; with another screen open he has to stand.
        ASSERT_TRUE(now.empty() || now == Shown{"bag"} || !me().can_move()) << done;
        if (fingers) return;  // whose button for aiming stays down
        const Input& input = Input::of_current();
        // Each press was sent with its release, so no action may still be held after an act.
        for (const std::string& action : input.actions()) {
            if (input.pressed(action)) this->game.run(0.1);  // a click's end comes a few frames later
            ASSERT_FALSE(input.pressed(action)) << action << done;
        }
    }
};
using Modes = testing::Types<ZoneMode, TdmMode, BombMode, BRMode>;
TYPED_TEST_SUITE(AnyKeys, Modes);

TYPED_TEST(AnyKeys, LeaveNobodyStuck) {
    const char* longer = std::getenv("SEEDS");
    // Text that is not a number gives 0, and then no match is played.
    const int seeds = longer ? std::atoi(longer) : 3;
    for (int seed = 1; seed <= seeds && !this->HasFatalFailure(); ++seed) {
        this->done = fmt::format("seed {}:", seed);
        this->rng = Rng(uint64_t(seed));
        // Three seeds cover three situations: 1 is online with the mouse, 2 online with fingers, 3
        // offline with the mouse.
        this->room.online = seed % 3 != 0;
        this->fingers = seed % 3 == 2;
        this->begin();  // the last match may have stood anywhere: the host begins anew
        // The last 40 acts take place after the end of the match. An ASSERT in a helper leaves
        // just that helper, so the loops have to ask for a fatal failure themselves.
        for (int i = 0; i < 440 && !this->HasFatalFailure(); ++i) {
            if (i == 400) this->end_match();
            this->act();
            if (!this->HasFatalFailure()) this->check();
        }
    }
}

}  // namespace
}  // namespace game
