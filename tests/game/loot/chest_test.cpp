/*
 * Tests chests through their whole life, from being placed, opened and refilled to falling from
 * the air, spilling items and being looted by bots. The fixture is itself the LootKeeper that the
 * code under test is given, so items and chests it asks for really appear in the tree. Chests
 * placed by the fixture report their opening to one counter. The list of chests near the camera is
 * kept up as the game runs, so tests run it for a moment before they look there.
 */
#include "game/loot/chest.h"

#include <gtest/gtest.h>

#include "engine/scene/graphics.h"
#include "game/loot/bot_looting.h"
#include "game/loot/ground_items.h"
#include "game/loot/spill.h"

namespace game {
namespace {

struct ChestTest : testing::Test, LootKeeper {
    Game game;
    Game::Use use{game};
    GroundItems items;
    Camera& eye = game.root().add<Camera>();
    int opened = 0;

    ChestTest() {
        items.make_current();
        eye.set_position({0, 1.6f, 3});
        eye.make_current();
        // The box is 1 high with its middle at -0.5, so its upper face is at y = 0, where chests
        // and items lie.
        wall({0, -0.5f, 0}, {60, 1, 60});  // the floor
    }
    void wall(Vec3 middle, Vec3 size) {
        auto made = make<StaticBody>();
        made->add_shape(box_shape(size));
        made->set_position(middle);
        game.root().add(std::move(made));
    }
    ChestBody& place(ChestRecord record = {}) {
        ChestBody& chest = Chest::place(game.root(), record);
        chest.opened.connect(
            game.root(), [this](ChestBody&) { ++opened; }, int(chest.id()));
        return chest;
    }
    bool is_near(const ChestBody& chest) {
        const auto& perto = Chest::perto();
        return std::ranges::find(perto, &chest) != perto.end();
    }
    WorldItem* put_item(const LootItem& item, Vec3 at) override { return items.spawn(game.root(), at, item); }
    ChestBody* put_chest(const ChestRecord& chest) override { return &place(chest); }
    void take_away(WorldItem& item) override { item.free(); }
};

TEST_F(ChestTest, OpensOnceUntilItIsFilledAgain) {
    ChestBody& chest = place({.premium = true});
    game.run(0.1);
    EXPECT_TRUE(is_near(chest));
    chest.open(), chest.open();
    EXPECT_EQ(opened, 1);
    EXPECT_TRUE(Chest::premiums().empty());
    EXPECT_FALSE(is_near(chest));
    // The second reset must not enter the chest in the lists again, which the size of 1 below
    // proves.
    chest.reset(), chest.reset();
    game.run(0.1);
    EXPECT_EQ(Chest::premiums().size(), 1u);
    EXPECT_TRUE(is_near(chest));
    chest.open();
    EXPECT_EQ(opened, 2);
    chest.free();
    game.run(0.1);
    EXPECT_TRUE(Chest::closed().empty());
}

TEST_F(ChestTest, OnlyThoseNearTheCameraTakePart) {
    // A grid with 20 metres between neighbours: x from -200 to 180 in 20 columns, z from -150 to
    // 130 in 15 rows. Most of it is far from the camera at either place.
    for (int i = 0; i < 300; ++i) place({.pos = {float(i % 20) * 20 - 200, 0, float(i / 20) * 20 - 150}});
    auto count = [&] {
        int near = 0;
        // The list is checked against a plain count over all closed chests. The limit of 68 has to
        // agree with the reach that the chests themselves use.
        for (const Chest* chest : Chest::closed())
            near += glm::distance(chest->world_position(), eye.world_position()) < 68;
        return near;
    };
    game.run(0.3);
    EXPECT_EQ(int(Chest::perto().size()), count());
    eye.set_position({150, 2, 100});
    game.run(0.3);
    EXPECT_EQ(int(Chest::perto().size()), count());
}

TEST_F(ChestTest, ACrateFromTheAirOpensNoSoonerThanItLands) {
    ChestBody& crate = place({.pos = {0, 9, 0}, .kind = "drop"});
    EXPECT_TRUE(crate.falling());
    game.run(0.5);
    // The call comes while the crate falls: nothing opens now, but it is remembered, and the crate
    // opens by itself once it is down.
    crate.open();  // the host's word came early
    EXPECT_EQ(opened, 0);
    const ChestRecord told = crate.record();
    EXPECT_EQ(told.ground_y, 0);
    // This second crate comes from Chest::place and not from the fixture's place, so its opening
    // would not be counted. It does count among the two that are found near the ground.
    EXPECT_TRUE(Chest::place(game.root(), told).falling()) << "who comes late sees it in the air";
    EXPECT_EQ(Chest::closed_near({0, 0, 0}, 1).size(), 2u) << "bots find them where they land";
    game.run(1.2);
    EXPECT_EQ(opened, 1);
    EXPECT_EQ(crate.position().y, 0);
}

TEST_F(ChestTest, WhatFallsOutLiesOnFreeFloor) {
    const std::vector<LootItem> ten(10, {.type = "armor"});
    ChestBody& chest = place();
    auto spots = _chest_drop_spots(chest, 10);
    ASSERT_EQ(spots.size(), 10u);
    // Each pair is compared once, 45 pairs for ten spots.
    for (size_t i = 0; i < spots.size(); ++i)
        for (size_t k = 0; k < i; ++k) EXPECT_GE(glm::distance(spots[i], spots[k]), 0.6f);

    // The near face of this wall is at z = 1.25, so a spot has to stay short of 1.2 to lie on this
    // side.
    wall({0, 1, 1.3f}, {10, 2, 0.1f});  // close before it
    for (const Vec3 spot : _chest_drop_spots(chest, 10)) EXPECT_LT(spot.z, 1.2f);
    // With the wall behind, only a space 1.7 wide and 1.8 deep is left round the chest. Ten items
    // still have to come out, none lost and none outside.
    for (const float x : {-0.9f, 0.9f}) wall({x, 1, 0}, {0.1f, 2, 4});
    wall({0, 1, -0.6f}, {4, 2, 0.1f});
    _pop_items(chest, ten, *this);
    EXPECT_EQ(items.near({0, 0, 0}, 1.5f).size(), 10u) << "boxed in: all lie before it";
}

TEST_F(ChestTest, BotsTakeWhatIsBetterAndReachThroughNoWall) {
    std::vector<Ref<Fighter>> all;
    auto bot = [&](Vec3 at) -> BotSoldier& {
        BotSoldier& it = game.root().add<BotSoldier>();
        it.set_position(at);
        it.alive = true;
        all.emplace_back(&it);
        return it;
    };
    // The three stand ten metres apart, so that each has only its own things within reach.
    BotSoldier &first = bot({0, 0, 0}), &second = bot({10, 0, 0}), &behind = bot({20, 0, 0});
    first.set_weapon("ak47"), first.rarity = 2;
    second.set_weapon("pistola");
    second.plates = 4;
    put_item({.type = "weapon", .id = "m4a1", .rarity = 2}, {0.5f, 0, 0});
    put_item({.type = "weapon", .id = "scar", .rarity = 3}, {0, 0, 0.5f});
    put_item({.type = "weapon", .id = "mp5"}, {10.5f, 0, 0});
    put_item({.type = "armor", .n = 2}, {10, 0, 0.5f});
    wall({21, 1, 0}, {0.2f, 3, 6});
    ChestBody& chest = place({.pos = {22, 0, 0}, .yaw = kPi / 2});
    BotLooting looting;
    // One step need not serve all bots. After LOOT_SLICES steps each has had its turn.
    for (size_t i = 0; i < BotLooting::LOOT_SLICES; ++i) looting.step(all, *this);
    game.run(0.05);
    EXPECT_EQ(first.weapon_id, "scar");
    EXPECT_EQ(second.weapon_id, "mp5");
    // Four plates and two from the ground would be six, but five is the most, so one stays in the
    // item that lies there.
    EXPECT_EQ(second.plates, 5);
    const auto left = items.near({10, 0, 0}, 2);
    ASSERT_EQ(left.size(), 1u);
    EXPECT_EQ(left[0]->item.n, 1);
    std::vector<std::string> lying;
    for (const WorldItem* it : items.near({0, 0, 0}, 2)) lying.push_back(it->item.id);
    // The scar of rarity 3 beats the ak47 of rarity 2, which is laid down. The m4a1 is of the same
    // rarity and is not worth a change.
    EXPECT_EQ(lying, (std::vector<std::string>{"ak47", "m4a1"}));
    EXPECT_FALSE(chest.is_open);
    // Now the bot is on the chest's side of the wall. While downed it still opens nothing, which
    // shows that the wall was not the only hindrance.
    behind.set_position({23.2f, 0, 0});
    behind.downed = true;
    for (size_t i = 0; i < BotLooting::LOOT_SLICES; ++i) looting.step(all, *this);
    EXPECT_FALSE(chest.is_open);
    behind.downed = false;
    for (size_t i = 0; i < BotLooting::LOOT_SLICES; ++i) looting.step(all, *this);
    EXPECT_TRUE(chest.is_open);
}

}  // namespace
}  // namespace game
