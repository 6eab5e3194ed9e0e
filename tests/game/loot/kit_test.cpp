/*
 * Tests what a player can take up, what is put down for it and what is left in death, along with
 * the rules for loot that may exist and the numbers by which things are found. Kit tests begin
 * with ready(), which empties the player and makes a recording host current. kit::take returns
 * what found no room, while things exchanged go to the host and show up in fallen.
 */
#include "game/loot/kit.h"

#include <map>

#include "game/core/loot_names.h"
#include "game/loot/belongings.h"
#include "game/shared/host.h"
#include "game/shared/world_items.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

// Keeps what is dropped in a list, in order, and puts nothing in the world.
struct Ground : Host {
    std::vector<LootItem> fallen;
    void drop_item(Fighter&, const LootItem& item, Vec3) override { fallen.push_back(item); }
};

struct KitTest : PlayerTest {
    Ground ground;
    std::vector<LootItem>& fallen = ground.fallen;
    Player& ready() {
        Player& me = place();
        ground.make_current();
        me.weapon->inv.clear();
        me.weapon->slots = {};
        // Both slots are empty by now, so the knife is what remains to be held.
        me.weapon->_equip(Weapon::KNIFE);
        return me;
    }
    static LootItem gun(std::string id, int ammo = LootItem::FULL) {
        return {.type = "weapon", .id = std::move(id), .ammo = ammo};
    }
};

TEST_F(KitTest, WhatHasNoRoomStaysBehind) {
    Player& me = ready();
    Inventory& bag = me.weapon->inv;
    bag.add("ammo_fuzil", 180);  // of 220
    // One player goes through all the cases, so their order matters. There is room for 220 - 180 =
    // 40 rounds, so 100 leave 60, and the next 60 find no room at all. An empty left means that
    // everything was taken.
    const struct {
        LootItem item, left;
    } cases[] = {
        {{.type = "ammo", .id = "fuzil", .n = 100}, {.type = "ammo", .id = "fuzil", .n = 60}},
        {{.type = "ammo", .id = "fuzil", .n = 60}, {.type = "ammo", .id = "fuzil", .n = 60}},  // full now
        {{.type = "armor", .n = 2}, {}},
        {{.type = "quick"}, {.type = "quick"}},  // no gun
        {{.type = "optic", .id = "4x"}, {}},     // into the bag
        {{.type = "revida"}, {}},
        {{.type = "revida"}, {.type = "revida"}},
        {{.type = "mochila_militar"}, {}},
        {{.type = "mochila"}, {.type = "mochila"}},  // smaller
    };
    for (const auto& it : cases) EXPECT_EQ(kit::take(me, it.item), it.left) << it.item.type;
    EXPECT_EQ(bag.count("ammo_fuzil"), 220);
    // What has no room is returned to the caller and not dropped as well, or it would exist twice.
    EXPECT_TRUE(fallen.empty());
}

TEST_F(KitTest, AThirdGunTakesThePlaceOfTheOneInHand) {
    Player& me = ready();
    kit::take(me, gun("ak47", 7));
    kit::take(me, gun("awm"));
    kit::take(me, {.type = "quick"});  // onto the one in hand
    EXPECT_TRUE(fallen.empty());
    kit::take(me, gun("magnum", 0));
    // The awm was in hand and falls with the quick magazine that was put on it. The ak47 in the
    // other slot stays.
    ASSERT_EQ(fallen.size(), 2u);
    EXPECT_EQ(fallen[0].id, "awm");
    EXPECT_TRUE(fallen[0].largado);
    EXPECT_EQ(fallen[1].type, "quick");
    EXPECT_EQ(me.weapon->ammo, me.weapon->mag_size()) << "an empty gun is loaded by whoever takes it up";
    me.weapon->ammo = 0;
    kit::take(me, gun("m4a1"));
    // A copy is needed: the next take adds to fallen, which may move its items and leave a
    // reference dangling.
    const LootItem empty = fallen.back();
    kit::take(me, empty);
    // This magnum was let go by a fighter and carries the mark largado, so it keeps its 0 rounds.
    // The one taken above had no such mark and was loaded.
    EXPECT_EQ(me.weapon->ammo, 0) << "two guns that are exchanged for each other would never run dry";
    kit::take(me, gun("magnum"));
    me.weapon->inv.grow("mochila");
    kit::take(me, {.type = "mochila_militar"});
    EXPECT_EQ(fallen.back().type, "mochila");

    std::vector<LootItem> all = kit::all_of(me);
    ASSERT_EQ(all.size(), 3u);
    // The ak47 still has its 7 rounds after all the exchanges, since it was never the gun in hand
    // when another came.
    EXPECT_EQ(all[0], gun("ak47", 7));
    EXPECT_EQ(all[2].type, "mochila_militar");
}

TEST_F(KitTest, ATokenThatBringsNobodyBackIsNotTaken) {
    struct Late : Mode {
        bool tokens_work() const override { return false; }
    } mode;
    Player& me = ready();
    const LootItem token{.type = "revida"};
    EXPECT_TRUE(kit::can_take(me, token));
    mode.make_current();
    EXPECT_FALSE(kit::can_take(me, token));
}

TEST(BelongingsTest, AnEmptyGunBringsNoRoundsOnceSomebodyHasLetGoOfIt) {
    const LootItem gun{.type = "weapon", .id = "rpg", .ammo = 0},
        rocket{.type = "ammo", .id = "foguete", .n = 1};
    // A gun that nobody has let go of is loaded by its taker, so one rocket may be accounted for.
    // With the mark set, there is none.
    for (const bool let_go : {false, true}) {
        Belongings owned;
        LootItem taken = gun;
        taken.largado = let_go;
        owned.add(taken);
        EXPECT_EQ(owned.take(rocket), !let_go);
        // The gun asked for lacks the mark that the owned one may have, so the mark must not count
        // when the two are compared.
        EXPECT_TRUE(owned.take(gun));
    }
}

// It flies all the same, and would be there twice.
TEST_F(KitTest, AGrenadeThatIsThrownInDeathIsNotAmongTheThingsLeft) {
    Player& me = ready();
    me.weapon->inv.add("frag", 2);
    me.weapon->throw_grenade("frag");
    // One of the two is already thrown, so one is left, even though no time has passed since.
    EXPECT_EQ(kit::left_by(me), (std::vector<LootItem>{{.type = "frag", .n = 1}}));
}

TEST(LootSound, WhatCannotExistIsRefused) {
    // Many cases differ from a valid one in a single field. The 45 rounds, for example, are right
    // for an ak47 with the larger magazine and too many without it.
    const struct {
        LootItem item;
        bool sound;
    } cases[] = {
        {{.type = "weapon", .id = "ak47", .rarity = 4, .ammo = 45, .optic = "4x", .mag = true}, true},
        {{.type = "weapon", .id = "ak47", .ammo = 45}, false},
        {{.type = "weapon", .id = "ak47", .rarity = 5}, false},
        {{.type = "weapon", .id = "faca"}, false},
        {{.type = "weapon", .id = "ak48"}, false},
        {{.type = "weapon", .id = "ak47", .reserve = 100000}, false},
        {{.type = "ammo", .id = "fuzil", .n = 60}, true},
        {{.type = "ammo", .id = "ouro"}, false},
        {{.type = "bandage", .n = -1}, false},
        {{.type = "bandage", .n = 11}, false},
        {{.type = "revida", .n = 2}, false},
        {{.type = "mochila"}, true},
        {{.type = "pedra"}, false},
        {{}, false},
    };
    for (const auto& it : cases) EXPECT_EQ(is_sound(it.item), it.sound) << it.item.type << ' ' << it.item.id;
    // A full stack of each kind must pass, so a limit cannot be set below what a bag can hold.
    for (const ItemInfo& it : Inventory::ITEMS) EXPECT_TRUE(is_sound(from_inv(it.id, it.stack))) << it.id;
}

TEST(Things, OneNumberNamesOneThing) {
    Game game;
    Game::Use use(game);
    Things& things = Things::current();
    auto& item = game.root().add<WorldItem>();
    auto& chest = game.root().add<ChestBody>();
    things.add(item, 7);  // as the host calls it
    // Without a number the chest gets the one after the highest so far, 8 after 7, and take() then
    // gives out 9.
    things.add(chest);
    EXPECT_EQ(chest.net_id, 8);
    EXPECT_EQ(things.take(), 9);
    EXPECT_EQ(things.find<ChestBody>(8), &chest);
    // The number exists, but belongs to an item. A search for the wrong type finds nothing.
    EXPECT_EQ(things.find<ChestBody>(7), nullptr);
    item.free();
    EXPECT_EQ(things.find<WorldItem>(7), nullptr) << "on its way out";
    EXPECT_EQ(things.all<ChestBody>().size(), 1u);
}

}  // namespace
}  // namespace game
