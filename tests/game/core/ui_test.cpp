/*
 * Drives a small menu with pointer events and watches the two sound players, the first for hover
 * and the second for click. A disabled button must neither act nor sound.
 */
#include "game/core/ui.h"

#include "engine/scene/sound.h"
#include "game/core/input_setup.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

TEST_F(CoreTest, MenuButtonsActAndSound) {
    Game::Use use(*game);
    auto& sounds = game->root().add<GameInputSounds>();
    auto players = sounds.find_all<SoundPlayer>();
    ASSERT_EQ(players.size(), 2u);  // hover, click
    Layer& page = game->root().add<Layer>(1);
    std::string done;
    Column& rows = UI::panel(page);
    Button& open = UI::button(rows, "Abrir", [&] {
        // Notes whether the click tone already plays when the action runs. The action comes first
        // and frees the page, so the players hang under the root, outside the page.
        done = players[1]->playing() ? "after the tone" : "before the tone";
        page.free();  // the action may take the menu away
    });
    Button& closed = UI::button(rows, "Fechado", [&] { done = "disabled"; });
    closed.set_disabled(true);
    frame();

    auto point = [&](Control& at) {
        Vec2 middle = at.screen_rect().center();
        Input::of_current().push(InputEvent::of_motion(middle, {5, 5}));
        for (bool pressed : {true, false}) {
            Input::of_current().push(InputEvent::of_button(mouse::left, pressed, middle));
        }
        frame();
    };
    // The disabled button goes first, while both players are still silent.
    point(closed);
    EXPECT_FALSE(players[0]->playing());
    EXPECT_EQ(done, "");
    point(open);
    EXPECT_TRUE(players[0]->playing());
    EXPECT_EQ(done, "before the tone");
    EXPECT_TRUE(players[1]->playing());
}

}  // namespace
}  // namespace game
