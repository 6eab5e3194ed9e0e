/*
 * Opens the settings and the pause menu on a bare layer, without a match behind them, and works
 * them with keys and mouse. The checks go both ways: a click has to reach GameSettings or the key
 * binds, and merely showing or resizing a menu must change nothing there. Both menus listen to
 * Escape, so the tests also count how many screens one press closes.
 */
#include "game/menu/settings/settings_menu.h"

#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/hud/pause_menu.h"
#include "game/menu/settings/settings_help.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

class MenusTest : public CoreTest {
protected:
    MenusTest() {
        game->root().add<GameSettings>();
        game->root().add<GameInputSounds>();
    }
    // Each call adds another layer, so a test that needs the same one twice keeps the reference.
    Layer& layer() { return game->root().add<Layer>(1); }
    void press(Key key) {
        Input& input = game->state<Input>();
        input.push(InputEvent::of_key(key, true));
        input.push(InputEvent::of_key(key, false));
        game->run(kStep);
    }
    void click(const Control& control) {
        // A menu that was just added has no places for its controls until a step has run, so the
        // position is read afterwards.
        game->run(kStep);
        Vec2 at = control.on_screen() + control.size() * 0.5f;
        Input& input = game->state<Input>();
        input.push(InputEvent::of_motion(at, {1, 1}));
        input.push(InputEvent::of_button(mouse::left, true, at));
        input.push(InputEvent::of_button(mouse::left, false, at));
        game->run(2 * kStep);
    }
    Button* button(Object& in, std::string_view text) {
        for (Button* it : in.find_all<Button>())
            if (it->text().find(text) != std::string::npos && it->visible_on_screen()) return it;
        return nullptr;
    }
};

TEST_F(MenusTest, ARefreshWritesNothing) {
    GameSettings::set_value("fov", 93.0);
    GameSettings::apply_preset(1);
    Record before = GameSettings::values();
    auto& menu = layer().add<SettingsMenu>();
    // Showing a tab fills its controls with the stored values, and that must not be taken for a
    // change by the player.
    for (std::string_view tab : SettingsMenu::_categorias()) menu._show(tab);
    menu._refresh();
    game->run(0.2);
    EXPECT_EQ(GameSettings::values(), before);
}

TEST_F(MenusTest, ACapturedKeyReachesNobodyElseAndOneEscapeClosesOneScreen) {
    auto& menu = layer().add<SettingsMenu>();
    // Turns false once the menu is gone, so it can be asked where the plain reference could not.
    Ref<SettingsMenu> still = &menu;
    menu._show("TECLAS");
    Button* jump = button(menu, GameInputSounds::bind_name(GameInputSounds::binds_of("jump")[0]));
    ASSERT_TRUE(jump);
    click(*jump);
    EXPECT_EQ(jump->text(), "Aperte...");
    // While a key is awaited, Escape calls off the waiting and goes no further: the menu stays and
    // the bind is still the space bar. The later Escape, with nothing awaited, closes the menu.
    press(key::escape);
    EXPECT_TRUE(still);
    EXPECT_EQ(GameInputSounds::binds_of("jump")[0].code, key::space);

    click(*jump);
    press('K');
    EXPECT_EQ(GameInputSounds::binds_of("jump")[0].code, 'K');
    press(key::escape);
    EXPECT_FALSE(still);
}

TEST_F(MenusTest, ANewWindowSizeKeepsTheTabAndAClickOnAKnobTheQuality) {
    GameSettings::apply_preset(2);
    auto& menu = layer().add<SettingsMenu>();
    menu._show("GRAFICOS");
    game->run(0.1);
    game->state<Controls>().window = {2560, 1440};
    game->run(0.1);
    EXPECT_EQ(menu.tab(), "GRAFICOS");
    Slider* distance = nullptr;
    for (Slider* it : menu.find_all<Slider>())
        if (it->visible_on_screen()) distance = it;
    ASSERT_TRUE(distance);
    // Sizes follow the window's width against 1920, so 200 becomes about 266.7 at 2560.
    EXPECT_FLOAT_EQ(distance->min_size.x, 200 * 2560 / 1920.0f);
    auto press_at = [&](float metres) {
        // The middle of the knob travels from one radius inside the left edge to one inside the
        // right, for 150 to 800 metres. So 500 lies at 350 / 650, about 0.54 of the way.
        const float radius = distance->size().y * 0.36f, way = (metres - 150) / 650;
        const Vec2 at = distance->on_screen() + Vec2(radius + (distance->size().x - 2 * radius) * way, 10);
        Input& input = game->state<Input>();
        input.push(InputEvent::of_motion(at, {1, 1}));
        input.push(InputEvent::of_button(mouse::left, true, at));
        input.push(InputEvent::of_button(mouse::left, false, at));
        game->run(2 * kStep);
    };
    // At this quality the knob already stands at 500, so the click changes nothing and the preset
    // stays. The click at 300 does change the distance and makes the quality a custom one.
    press_at(500);
    EXPECT_EQ(GameSettings::v("quality").whole(), 2);
    press_at(300);
    EXPECT_EQ(GameSettings::v("quality").whole(), GameSettings::CUSTOM);
    EXPECT_EQ(GameSettings::v("view_distance").real(), 300);
}

TEST_F(MenusTest, EveryRowIsExplained) {
    auto& menu = layer().add<SettingsMenu>();
    for (const auto& [key, value] : GameSettings::values()) {
        std::string name = std::get<std::string>(key);
        // These values are stored with the settings but need no explanation here. Any other key
        // must have a text, so a new setting without one fails by its name.
        bool shown = name != "binds" && name != "touch_layout" && name != "player_skin" &&
                     name != "knife_model" && name != "menu_gun" && !name.ends_with("_done") &&
                     name != "auto_perf_steps" && name != "android_preset";
        EXPECT_TRUE(!shown || DETALHES.has(name)) << name;
    }
    menu._help("x", "no such row");  // a title and nothing else
}

TEST_F(MenusTest, EscapePausesAndResumesAndTheSettingsComeBackToThePause) {
    Layer& top = layer();
    auto& pause = top.add<PauseMenu>();
    press(key::escape);
    EXPECT_TRUE(pause.visible());
    EXPECT_TRUE(game->paused);
    click(*button(pause, "Configuracoes"));
    EXPECT_FALSE(pause.visible());
    EXPECT_TRUE(top.find<SettingsMenu>());
    // The same key closes the settings and reopens the pause without also resuming the game. That
    // takes the next press.
    press(key::escape);
    EXPECT_FALSE(top.find<SettingsMenu>());
    EXPECT_TRUE(pause.visible());
    press(key::escape);
    EXPECT_FALSE(pause.visible());
    EXPECT_FALSE(game->paused);

    pause.open_end("VITORIA!", "");
    press(key::escape);
    EXPECT_TRUE(pause.visible());                    // the end stays
    // The buttons come after a delay, so a shot fired as the match ends does not press one. They
    // are there after a second.
    EXPECT_FALSE(button(pause, "JOGAR NOVAMENTE"));  // the player may still be firing
    game->run(1);
    EXPECT_TRUE(button(pause, "JOGAR NOVAMENTE"));
}

}  // namespace
}  // namespace game
