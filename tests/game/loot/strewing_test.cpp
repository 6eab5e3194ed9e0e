// A town of houses with a lake beside it, strewn as a match would have it.
#include "game/loot/strewing.h"

#include <gtest/gtest.h>

#include "game/loot/chest.h"
#include "game/loot/ground_items.h"
#include "game/shared/bodies.h"
#include "game/shared/water.h"
#include "game/worldkit/builder/building.h"
#include "game/worldkit/door.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

// Builds rows of houses on flat ground with a flooded strip beyond x = 200, strews loot over it
// and checks where chests and items came to lie. The fixture is also the LootKeeper, so what
// Strewing decides comes back through put_item and put_chest and becomes real objects in the
// world. A test calls build() before strew(): the houses leave the spots that loot goes to, and
// the flush turns them into bodies.
struct Town : testing::Test, LootKeeper {
    struct Map : GameMap {
        std::vector<MapPlace> all_places() const override { return pois; }
        bool is_water(Vec3 p) const override { return p.x > 200; }
        float terrain_height(Vec3 p) const override { return p.x > 200 ? -2.0f : 0.0f; }
    };
    Game game;
    Game::Use use{game};
    Placed& world = game.root().add<Placed>();
    GroundItems items;
    Map map;
    MapBuilder builder{7};
    BuiltMap built{world, builder};

    Town() {
        items.make_current();
        Water::get().water_y = -1;
        map.half = 360;
        map.pois = {{"Estádio", {0, 0, 0}, 60}, {"Aldeia Alagada", {260, 0, 0}, 20}};
        builder.box({0, -0.5f, 0}, {400, 1, 400}, MapBuilder::GRASS);
        // Its top is at -2.5 + 0.5 = -2, the same as terrain_height() gives there, and lies 1 m
        // under the water line of -1.
        builder.box({300, -2.5f, 0}, {200, 1, 400}, MapBuilder::GRASS);
    }
    void build(int houses) {
        // Eight houses to a row, 22 m apart: number 9 stands at x = 22 - 77 = -55, z = 22 - 66 =
        // -44.
        for (int i = 0; i < houses; ++i)
            building(builder, {float(i % 8) * 22 - 77, 0, float(i / 8) * 22 - 66}, {12, 6, 10},
                     MapBuilder::WALL_A);
        built.flush();
        game.run(0.1);
    }
    std::unique_ptr<Strewing> strew() {
        auto it = std::make_unique<Strewing>(map, builder, 23, *this);
        run(game.root(), it->_spawn_loot());
        // The strewing is a sequence that may go on over several frames, and the tests read its
        // results as soon as this returns.
        for (int i = 0; i < 20; ++i) game.run(kStep);
        return it;
    }
    void expect_room_for_all() {
        const auto& chests = Chest::closed();
        const ShapePtr body = box_shape({0.9f, 0.5f, 0.5f});
        for (const Chest* chest : chests) {
            const Vec3 at = chest->world_position();
            // The chest itself is left out of the question, or it would be found in its own place.
            EXPECT_FALSE(PhysicsWorld::of_current().overlaps(
                *body, {chest->world().basis, at + 0.45f * kUp},
                {.mask = collision::world | collision::doors, .self = chest}))
                << at.x << ' ' << at.y << ' ' << at.z;
            // The list holds the chest itself too, at distance 0, so that pair is let through.
            for (const Chest* other : chests)
                EXPECT_TRUE(other == chest || glm::distance(at, other->world_position()) >= 2.5f);
            for (const Door* door : Door::near(at, 3))
                EXPECT_GE(glm::distance(door->center(), at + kUp), 1.9f);
        }
    }
    WorldItem* put_item(const LootItem& item, Vec3 at) override { return items.spawn(world, at, item); }
    ChestBody* put_chest(const ChestRecord& chest) override { return &Chest::place(world, chest); }
    void take_away(WorldItem& item) override { item.free(); }
};

TEST_F(Town, EachPlaceGetsItsDueAndTheSeaNothing) {
    build(56);
    ASSERT_GE(builder.spots->ground_loot_spots.size(), Strewing::ENOUGH_SPOTS);
    const auto strewn = strew();
    ASSERT_EQ(strewn->_tier_places.size(), 2u) << "names with accents are found";
    const Strewing::TierPlace &stadium = strewn->_tier_places[0], &village = strewn->_tier_places[1];
    EXPECT_GE(stadium.nc, stadium.tier->chests_min);
    EXPECT_LE(stadium.nc, stadium.tier->chests_max);
    EXPECT_GE(stadium.ng, stadium.tier->ground_min);
    EXPECT_LE(stadium.ng, stadium.tier->ground_max);
    // The village spans x = 240 to 280, wholly beyond the shore at 200.
    EXPECT_EQ(village.nc + village.ng, 0) << "all of it is under water";
    expect_room_for_all();
    int in_zone = 0;
    for (const Chest* chest : Chest::premiums())
        in_zone += flat_distance(chest->world_position(), strewn->loot_zone.pos) < strewn->loot_zone.r;
    // Exactly two premium chests lie inside the loot zone, and the next check allows at most two
    // more elsewhere.
    EXPECT_EQ(in_zone, 2);
    EXPECT_LE(Chest::premiums().size(), 4u);
    // The lake bed lies at -2, so a chest put there would fail this.
    for (const Chest* chest : Chest::closed()) EXPECT_GE(chest->world_position().y, -0.1f);
}

TEST_F(Town, WhoeverLandsAtANamedPlaceFindsAGun) {
    // With 56 houses the outermost walls end at x = 83 and z = 71, while this place begins only at
    // 140 - 22 = 118.
    map.pois.push_back({"Ruinas", {140, 0, 140}, 22});  // where no house has left a spot
    build(56);
    strew();
    const auto& things = game.group(Group::loot);
    EXPECT_TRUE(std::ranges::any_of(things, [&](Object* it) {
        const auto* thing = dynamic_cast<WorldItem*>(it);
        return thing && thing->item.type == "weapon" &&
               flat_distance(thing->world_position(), map.pois.back().pos) < 22;
    }));
}

TEST_F(Town, NoChestHidesAThing) {
    build(1);
    const FreeFloor floor(map, {});
    const Vec3 place{0, 0, 30};
    EXPECT_TRUE(floor._chest_fits(place, 0));
    // About 0.36 m from the spot just found free. The floor was made before the item was, so it
    // must look at what lies there now and not at what it saw when made.
    items.spawn(world, place + Vec3(0.3f, 0, 0.2f), {.type = "armor"});
    EXPECT_FALSE(floor._chest_fits(place, 0));
}

TEST_F(Town, FewHousesAreStrewnPlaceByPlace) {
    map.pois = {{"Vila", {-44, 0, -50}, 40}, {"Base Sul", {60, 0, -50}, 22}};
    build(10);
    ASSERT_LT(builder.spots->ground_loot_spots.size(), Strewing::ENOUGH_SPOTS);
    strew();
    EXPECT_GT(Chest::closed().size(), 10u);
    EXPECT_GT(game.group(Group::loot).size(), 40u);
    expect_room_for_all();
}

}  // namespace
}  // namespace game
