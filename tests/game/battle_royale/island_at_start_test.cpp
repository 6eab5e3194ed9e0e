// What lies and stands on the great island when a match begins.
#include <gtest/gtest.h>

#include "engine/files/file_tree.h"
#include "game/battle_royale/parked_vehicles.h"
#include "game/loot/chest.h"
#include "game/loot/ground_items.h"
#include "game/loot/strewing.h"
#include "game/maps/played/island_map.h"
#include "game/shared/water.h"
#include "game/vehicles/vehicle.h"
#include "game/worldkit/scene/built_map.h"
#include "tests/support/pack_folder.h"
#include "tests/support/temp_folder.h"

namespace game {
namespace {

struct PackedFiles {
    PackedFiles() { Files::mount(pack_folder()); }
    ~PackedFiles() { Files::unmount_all(); }
};

struct IslandAtStart : testing::Test, LootKeeper {
    TempFolder user;
    PackedFiles files;
    Game game;
    Game::Use use{game};
    Placed& world = game.root().add<Placed>();
    GroundItems items;
    IslandMap map;
    MapBuilder builder{20261019};
    BuiltMap built{world, builder};

    IslandAtStart() {
        items.make_current();
        map.make_current();
        built.defer_parts = true;
        built.setup_environment();
        run(world, map.build(builder));
        for (int i = 0; i < 1000 && !Water::get().water_test; ++i) game.run(kStep);
        built.flush();
        game.run(kStep);
    }
    WorldItem* put_item(const LootItem& item, Vec3 at) override { return items.spawn(world, at, item); }
    ChestBody* put_chest(const ChestRecord& chest) override { return &Chest::place(world, chest); }
    void take_away(WorldItem& item) override { item.free(); }

    static std::vector<Vec3> parked(std::string_view kind) {
        std::vector<Vec3> places;
        for (const VehicleBody* it : Vehicle::all())
            if (it->kind == kind) places.push_back(it->world_position());
        return places;
    }
    float to_land(Vec3 from) const {  // [m]
        float least = kInfinity;
        for (float x = -30; x <= 30; x += 2)
            for (float z = -30; z <= 30; z += 2)
                if (const Vec3 p = from + Vec3(x, 0, z); map.terrain_height(p) > Water::get().water_y)
                    least = std::min(least, flat_distance(p, from));
        return least;
    }
};

TEST_F(IslandAtStart, HasItsThingsChestsCarsAndJetSkis) {
    Strewing strewing(map, builder, 23, *this);
    run(world, strewing._spawn_loot());
    for (int i = 0; i < 20; ++i) game.run(kStep);
    std::map<std::string, int> chests;
    for (const Chest* it : Chest::closed()) ++chests[it->premium ? "premium" : it->kind];
    for (const auto& [kind, least] :
         {std::pair("padrao", 300), {"raro", 80}, {"medica", 60}, {"municao", 60}, {"premium", 2}})
        EXPECT_GE(chests[kind], least) << kind;
    EXPECT_GT(game.group(Group::loot).size(), 1200u);

    for (uint64_t seed : {1, 2, 3, 4}) {
        Rng rng(seed);
        park_vehicles(world, map, rng);
        EXPECT_GT(parked("carro").size(), 50u);
        const std::vector<Vec3> jet_skis = parked("jetski");
        EXPECT_EQ(jet_skis.size(), 7u);
        std::vector<float> sides;  // of the island
        for (const Vec3 at : jet_skis) {
            EXPECT_TRUE(Water::in_water(at));
            EXPECT_LT(to_land(at), 23) << at.x << ' ' << at.z;
            sides.push_back(yaw_front(at));
        }
        std::ranges::sort(sides);
        for (size_t i = 0; i < sides.size(); ++i) {
            const float next = i + 1 < sides.size() ? sides[i + 1] : sides[0] + 2 * kPi;
            EXPECT_LT(next - sides[i], 2 * 2 * kPi / 7 + 0.01f) << "all of them lie on the other side";
        }
        for (VehicleBody* it : std::vector(Vehicle::all())) {
            const Vec3 from = it->world()({0, 0.7f, 0}), to = from + it->forward() * 30.0f;
            EXPECT_FALSE(it->is_water_only() &&
                         PhysicsWorld::of_current().ray(from, to, {.mask = collision::world, .self = it}))
                << "a ship or a pier lies before it";
            it->free();
        }
        game.run(kStep);
    }
}

}  // namespace
}  // namespace game
