/*
 * Drives the chat box through key and text events and checks when it opens, what it sends and when
 * it gives the player's input back. A recording Replication takes the place of the network, and
 * each helper runs the game briefly so that its events are handled before the next check.
 */
#include "game/hud/chat_box.h"
#include "game/shared/replication.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

struct Line : Replication {
    std::string sent;
    // The bar ends each message, so an empty or repeated one would show: a blank send after "ola|"
    // would give "ola||".
    void chat_send(std::string_view text) override { sent += std::string(text) + '|'; }
};

struct Chat : PlayerTest {
    Line line;
    void press(Key key) {
        Input::of_current().push(InputEvent::of_key(key, true));
        Input::of_current().push(InputEvent::of_key(key, false));
        game.run(0.05);
    }
    void type(std::string text) {
        Input::of_current().push(InputEvent::of_text(std::move(text)));
        game.run(0.05);
    }
};

TEST_F(Chat, EnterOpensSendsAndCloses) {
    line.make_current();
    place();
    ChatBox& chat = game.root().add<Layer>(1).add<ChatBox>(*player);
    press(key::enter);
    ASSERT_TRUE(chat.is_open());
    EXPECT_FALSE(player->can_move());
    // The spaces and the line break must not reach the sent text.
    type("  ola\n");
    press(key::enter);
    EXPECT_EQ(line.sent, "ola|");
    EXPECT_FALSE(chat.is_open());
    EXPECT_FALSE(player->input_locked());
    ASSERT_EQ(chat.lines().size(), 1u);

    // The first Enter opens the box and the second closes it without sending.
    press(key::enter), press(key::enter);  // nothing to say
    EXPECT_EQ(line.sent, "ola|");
    OpenScreen shop{Screen::shop};
    shop.open();
    press(key::enter);
    EXPECT_FALSE(chat.is_open());
    // This lock belongs to the shop, as the chat never opened.
    EXPECT_TRUE(player->input_locked());
    shop.close();
    OpenScreen bag{Screen::bag};
    bag.open();
    press(key::enter);
    EXPECT_TRUE(chat.is_open());  // above the backpack, which stays
    press(key::escape);
    EXPECT_FALSE(chat.is_open());
    EXPECT_TRUE(bag.is_open());
    bag.close();
    press(key::enter);
    player->alive = false;
    game.run(0.1);
    EXPECT_FALSE(chat.is_open());
}

TEST_F(Chat, AMatchMayEndWhileSomebodyTypes) {
    place();
    Layer& layer = game.root().add<Layer>(1);
    layer.add<ChatBox>(*player);
    press(key::enter);
    EXPECT_TRUE(player->input_locked());
    // Frees the box while it is still open, so its lock on the input has to go with it.
    layer.free();
    game.run(0.1);
    EXPECT_FALSE(player->input_locked());
}

}  // namespace
}  // namespace game
