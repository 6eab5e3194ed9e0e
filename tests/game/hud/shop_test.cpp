/*
 * Drives the buy menu by keys and clicks against a seller that hands out guns at once and counts
 * what it sells. A test makes the Seller first, since its constructor makes it the current shop,
 * and then adds the menu to the layer. Events are pushed into the current Input and take effect
 * when the game runs. The outcome is read from the player's weapon, the number of sales and the
 * open column.
 */
#include "game/hud/tdm_buy_menu.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

struct Seller : Shop {
    explicit Seller(Player& player) : player(player) { make_current(); }
    Player& player;
    int sold = 0;
    bool near_own_base() const override { return true; }
    // The count is at least 1 after the increment, so the bool it turns into is true and a
    // purchase succeeds each time.
    bool buy_weapon(std::string_view id) override {
        player.weapon->give_weapon(id);
        return ++sold;
    }
    bool buy_grenade(std::string_view) override { return ++sold; }
    int accessory_slot() const override { return 0; }
};

struct ColumnShops : PlayerTest {
    Layer& layer = game.root().add<Layer>(1);
    // Each press gets a step of its own, so in "press('3'), press('1')" the column is open before
    // the item is chosen.
    void press(Key key) {
        Input::of_current().push(InputEvent::of_key(key, true));
        Input::of_current().push(InputEvent::of_key(key, false));
        game.run(kStep);
    }
};

TEST_F(ColumnShops, TwoKeysBuyAndTakeInHand) {
    Seller seller(place());
    Weapon& weapon = *player->weapon;
    TdmBuyMenu& shop = layer.add<TdmBuyMenu>(*player);
    press('3');
    EXPECT_EQ(shop.column(), -1);  // it is closed
    shop.open();
    EXPECT_FALSE(player->can_move());
    press('3'), press('1');
    EXPECT_EQ(weapon.def.id, "ak47");
    EXPECT_EQ(seller.sold, 1);
    // The rifle is put away but still owned, so the same two keys must take it in hand without a
    // second sale.
    weapon._equip(1);
    press('3'), press('1');  // the player has it already: it costs nothing
    EXPECT_EQ(weapon.def.id, "ak47");
    EXPECT_EQ(seller.sold, 1);

    // Now the rifle is in the other slot and not in hand. The menu has to find it there too.
    weapon.swap_slots();
    weapon._equip(0);
    press('3'), press('1');
    EXPECT_EQ(weapon.def.id, "ak47");
    EXPECT_EQ(seller.sold, 1);

    press('9');  // there is no such column
    EXPECT_EQ(shop.column(), -1);
    press('6'), press('6');  // nor such an item
    EXPECT_EQ(shop.column(), -1);
    // Escape leaves the column, so the 1 that follows picks the first column, index 0, and buys
    // nothing.
    press('6'), press(key::escape), press('1');
    EXPECT_EQ(shop.column(), 0);
    EXPECT_EQ(seller.sold, 1);
    shop.close();
    EXPECT_FALSE(player->input_locked());
}

TEST_F(ColumnShops, TheWayBackIsSeenOnTheLowestWindows) {
    Seller seller(place());
    TdmBuyMenu& shop = layer.add<TdmBuyMenu>(*player);
    Strokes::keeps_writings = true;
    for (Vec2 window : {Vec2(832, 415), Vec2(1024, 576), Vec2(2560, 1080)}) {
        Controls::of_current().window = window;
        shop.open();
        game.run(0.1);
        bool found = false;
        // One fitting text in any painted layer is enough. Its lower edge must lie strictly above
        // the end of the window.
        for (const Controls::Painted& it : Controls::of_current().painted())
            for (const auto& text : it.strokes->writings)
                found |= text.text.starts_with("VOLTAR AO JOGO") && text.r.y + text.r.h < window.y;
        EXPECT_TRUE(found) << window.y;
        shop.close();
    }
    // The flag is static and would stay on for later tests. No ASSERT stands before this line, so
    // it is reached.
    Strokes::keeps_writings = false;
}

TEST_F(ColumnShops, AClickMeetsTheCardThatIsSeenAtEverySize) {
    Seller seller(place());
    TdmBuyMenu& shop = layer.add<TdmBuyMenu>(*player);
    shop.open();
    for (Vec2 window : {Vec2(1280, 720), Vec2(1920, 1080), Vec2(2560, 1080), Vec2(3840, 2160)}) {
        Controls::of_current().window = window;
        game.run(0.1);
        for (std::string_view id : {"mp5", "barrett"}) {
            // The card is asked for after the run, once the menu has been laid out for the new
            // window. Its centre then serves for the motion, the press and the release alike.
            const Rect card = shop.card(id);
            EXPECT_TRUE((Rect{0, 0, window.x, window.y}.contains(card.center())));
            Input::of_current().push(InputEvent::of_motion(card.center(), Vec2(1)));
            Input::of_current().push(InputEvent::of_button(mouse::left, true, card.center()));
            Input::of_current().push(InputEvent::of_button(mouse::left, false, card.center()));
            game.run(0.1);
            // The second gun replaces the first in slot 0, so a click that missed would leave the
            // old id there.
            EXPECT_EQ(player->weapon->slots[0]->id, id);
        }
    }
}

}  // namespace
}  // namespace game
