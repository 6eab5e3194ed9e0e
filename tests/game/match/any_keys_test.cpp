// Whatever somebody presses, and whenever: the mouse belongs to what he sees, and he comes back into the fight.
#include <fmt/format.h>

#include "engine/ui/controls.h"
#include "game/battle_royale/br_mode.h"
#include "game/hud/pause_menu.h"
#include "game/match/bomb/bomb_mode.h"
#include "game/match/deathmatch/tdm_mode.h"
#include "game/match/zone/zone_mode.h"
#include "game/menu/settings/settings_menu.h"
#include "tests/game/match/bomb/flat_bomb_map.h"
#include "tests/game/match/match_test.h"

namespace game {
namespace {

struct Room : Network {  // where nobody can stop the match
    Room() { match_settings.bots = 3; }
    bool is_online() const override { return true; }
    bool is_host() const override { return true; }
    int room_size() const override { return 2; }
};

template <class M>
struct AnyKeys : MatchTest<M> {
    struct Pad : Input::Device {
        std::string pad_name() override { return "Pad"; }
    } pad;
    Room room;
    Rng rng{1};
    std::string done;  // for whoever looks for the reason
    float fought = 0;  // [s] of the match at which he could last do something

    AnyKeys() {
        Makers::current().map = [](std::string_view) { return std::make_unique<FlatBombMap>(); };
        this->game.template state<Controls>().window = {1280, 720};
        room.make_current();
        Input::of_current().device = &pad;
    }
    ~AnyKeys() override { Input::of_current().device = nullptr; }
    static bool in_menu() { return Screens::current().in_menu(); }

    void key() {
        constexpr Key kKeys[] = {key::escape, key::escape, key::escape, 'N', 'N', 'I', 'I',
                                 key::tab,    key::enter,  key::space,  'F', 'G', 'M', 'T',
                                 '1',         '2',         '3',         '4', '5'};
        const Key code = kKeys[rng.whole(0, int(std::size(kKeys)) - 1)];
        done += fmt::format(" key {}", code);
        for (const bool pressed : {true, false}) Input::of_current().push(InputEvent::of_key(code, pressed));
    }
    void pad_button() {
        constexpr PadButton kButtons[] = {PadButton::start, PadButton::b,    PadButton::back,
                                          PadButton::right, PadButton::left, PadButton::y,
                                          PadButton::a,     PadButton::x,    PadButton::right_shoulder};
        InputEvent event;
        event.kind = InputEvent::Kind::pad_button;
        event.code = int(kButtons[rng.whole(0, int(std::size(kButtons)) - 1)]);
        if (in_menu() && event.code == int(PadButton::a)) return;  // it may lie on the way out
        done += fmt::format(" pad {}", event.code);
        for (const bool pressed : {true, false}) {
            event.pressed = pressed;
            Input::of_current().push(event);
        }
    }
    bool may_press(Button& it) const {  // what does not end the match
        if (!it.visible_on_screen()) return false;
        if (in_menu() && !it.nearest_above<PauseMenu>() && !it.nearest_above<SettingsMenu>()) return false;
        return !it.text().starts_with("Sair") && !it.text().starts_with("JOGAR") &&
               !it.text().starts_with("Medir");
    }
    void click() {
        Vec2 at{float(rng.real(0, 1280)), float(rng.real(0, 720))};
        std::vector<Button*> buttons = this->game.scene()->template find_all<Button>();
        std::erase_if(buttons, [this](Button* it) { return !may_press(*it); });
        if (in_menu() && buttons.empty()) return;
        if (in_menu() || (!buttons.empty() && rng.real() < 0.8))
            at = buttons[size_t(rng.whole(0, int(buttons.size()) - 1))]->screen_rect().center();
        done += fmt::format(" click {:.0f} {:.0f}", at.x, at.y);
        for (const bool pressed : {true, false})
            Input::of_current().push(InputEvent::of_button(mouse::left, pressed, at));
    }
    void die() {
        Player& me = *this->mode->player;
        if (!me.alive) return;
        done += " killed";
        Damage damage;
        damage.name = "AK-47";
        me.take_damage(1000, me.world_position() + kUp, this->mode->combatants[1].get(), damage);
    }
    void act() {
        const double what = rng.real();
        what < 0.4 ? key() : what < 0.55 ? pad_button() : what<0.8 ? click() : what> 0.95 ? die() : void();
        const double time = rng.real() < 0.8 ? 0.03 : rng.real(0, in_menu() ? 15 : 3);
        if (time > 1) done += fmt::format(" wait {:.0f}", time);
        this->game.run(time);
    }
    void check() {
        constexpr float kPatience = 14;  // [s]
        const Player& me = *this->mode->player;
        const bool points = Input::of_current().pointer_mode() == Input::Pointer::free;
        const bool shows = in_menu() || Screens::current().is_open(Screen::shop) || me.bag_open();
        const bool one_life = this->mode->bomb_view() || this->mode->royale_view();
        if (shows || me.alive || one_life) fought = this->mode->match_time;
        ASSERT_LT(this->mode->match_time - fought, kPatience) << done;
        if (shows) {
            ASSERT_TRUE(points) << done;
        } else if (me.alive && !me.is_skydiving() && !Controls::of_current().focused()) {
            ASSERT_FALSE(points) << done;
            ASSERT_FALSE(me.input_locked()) << done;
        }
    }
};
using Modes = testing::Types<ZoneMode, TdmMode, BombMode, BRMode>;
TYPED_TEST_SUITE(AnyKeys, Modes);

TYPED_TEST(AnyKeys, LeaveNobodyStuck) {
    this->start();
    for (int i = 0; i < 1000 && this->mode->state == Mode::State::PLAYING && !this->HasFatalFailure(); ++i) {
        this->act();
        this->check();
    }
}

}  // namespace
}  // namespace game
