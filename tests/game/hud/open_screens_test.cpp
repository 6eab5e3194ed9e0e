// Screens that lie over one another, and who has the mouse meanwhile.
#include <functional>

#include "game/hud/inventory_menu.h"
#include "game/hud/pause_menu.h"
#include "game/hud/tdm_buy_menu.h"
#include "game/menu/settings/settings_menu.h"
#include "game/shared/network.h"
#include "tests/game/player/player_test.h"
#include "tests/support/pad.h"

namespace game {
namespace {

// A network whose answers the test decides. room_size reads people anew at each call, so somebody
// can join or leave in the middle of a test.
struct Room : Network {
    int people = 2;
    bool is_online() const override { return true; }
    bool is_host() const override { return true; }
    int room_size() const override { return people; }
};

// Members are made in the order in which they stand here: the layer before the three screens that
// are added to it, and place() before *player is read. The mode and the room become current only
// afterwards, in the constructor.
struct OpenScreens : PlayerTest {
    Mode match;
    Room room;
    Layer& layer = game.root().add<Layer>(1);
    TdmBuyMenu& shop = layer.add<TdmBuyMenu>(place());
    InventoryMenu& bag = layer.add<InventoryMenu>(*player);
    PauseMenu& pause = layer.add<PauseMenu>();

    OpenScreens() {
        match.make_current();
        match.state = Mode::State::PLAYING;
        room.make_current();
    }
    // The key is let go as well, so that the next call is a new press and not a key still held.
    void escape() {
        Input::of_current().push(InputEvent::of_key(key::escape, true));
        Input::of_current().push(InputEvent::of_key(key::escape, false));
        steps(2);
    }
    static bool points() { return Input::of_current().pointer_mode() == Input::Pointer::free; }
};

TEST_F(OpenScreens, AShopThatClosesLeavesTheMouseToTheMenuOverIt) {
    shop.open();
    escape();
    EXPECT_TRUE(pause.visible());
    shop.close();  // a round begins
    // The shop gives up the mouse, but the pause menu still needs it. Only when that closes too
    // may the pointer be captured again.
    EXPECT_TRUE(points());
    escape();
    EXPECT_FALSE(pause.visible());
    EXPECT_FALSE(points());
}

TEST_F(OpenScreens, TheSettingsKeepTheMouseToo) {
    escape();
    // The button is found by its text and its signal is raised directly, so the test depends on
    // neither the mouse nor the layout.
    for (Button* button : pause.find_all<Button>())
        if (button->text() == "Configuracoes") button->clicked();
    steps(1);
    ASSERT_TRUE(layer.find<SettingsMenu>());
    shop.open();
    shop.close();
    EXPECT_TRUE(points());
    // This closes the settings alone, so the pause menu from which they were opened must be there
    // again.
    escape();
    EXPECT_TRUE(pause.visible());
}

TEST_F(OpenScreens, AShopTakesThePlaceOfTheBackpack) {
    bag.open();
    steps(2);
    shop.open();
    steps(2);
    EXPECT_FALSE(bag.visible());
    EXPECT_TRUE(points());
    shop.close();
    EXPECT_FALSE(points());
    // Two screens have been opened and one closed by hand. A lock left over from the backpack
    // would show here.
    EXPECT_TRUE(player->can_act());
}

TEST_F(OpenScreens, NoBackpackOpensBehindThePauseOfAMatchThatGoesOn) {
    escape();
    ASSERT_TRUE(pause.visible());
    Input::of_current().push(InputEvent::of_key('I', true));
    steps(2);
    EXPECT_FALSE(bag.visible());
    // The first press was swallowed by the pause. The key has to come up before the second push
    // can count as a press.
    Input::of_current().push(InputEvent::of_key('I', false));
    escape();
    Input::of_current().push(InputEvent::of_key('I', true));
    steps(2);
    EXPECT_TRUE(bag.visible());
}

TEST_F(OpenScreens, WhoPausesAloneGoesOnWhenSomebodyComes) {
    room.people = 1;
    escape();
    EXPECT_TRUE(game.paused);
    room.people = 2;
    // One step is enough for the match to go on, while the menu stays open for the player who is
    // reading it.
    steps(1);
    EXPECT_FALSE(game.paused);
    EXPECT_TRUE(pause.visible());
}

TEST_F(OpenScreens, NobodyPausesALoad) {
    room.people = 1;
    match.state = Mode::State::LOADING;
    escape();
    EXPECT_FALSE(game.paused);
    EXPECT_FALSE(pause.visible());
}

TEST_F(OpenScreens, APadsButtonClosesWhatIsOpenAndMovesNobody) {
    Pad pad;
    Input& input = Input::of_current();
    input.device = &pad;
    const std::function<void()> opens[] = {[&] { escape(); }, [&] { bag.open(); }, [&] { shop.open(); }};
    for (const auto& open : opens) {
        open();
        ASSERT_TRUE(points());
        // The button goes down and comes up again, with the checks after each half. Neither may
        // open a screen again or make the player crouch.
        for (float strength : {1.0f, 0.0f}) {
            InputEvent b;
            b.kind = InputEvent::Kind::pad_button, b.code = int(PadButton::b);
            b.strength = strength, b.pressed = strength > 0;
            input.push(b);
            steps(3);
            EXPECT_FALSE(pause.visible() || bag.visible() || shop.visible());
            EXPECT_FALSE(points() || player->is_crouching);
        }
    }
    // The pad is a local of this test, so the input must let go of its address before the pad is
    // gone.
    input.device = nullptr;
}

}  // namespace
}  // namespace game
