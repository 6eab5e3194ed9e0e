// Houses of the catalogue as soldiers find them: a capsule walks in by the door to every chest, up the stairs and out
// again, and chests have room where the maps put them.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "game/content/assets.h"
#include "game/core/tables/props.h"
#include "tests/game/content/pack.h"
#include "tests/support/on_foot.h"

namespace game {
namespace {

struct House {
    const char* id;
    std::vector<Vec3> chests;  // where their middles stand; the first turn is along x
    std::vector<Vec3> upstairs;
    float scale = 1;
    float turned = 0;  // of the chests
};
std::vector<Vec3> corners(float x, float z) { return {{x, 0, z}, {-x, 0, z}, {x, 0, -z}, {-x, 0, -z}}; }

const House kHouses[] = {
    {"barracao", corners(2.5f, 1.75f), {}},
    {"casa_interior1", corners(3.5f, 2.45f), {{-3, 3, 2.5f}, {3, 3, 2.5f}, {-0.6f, 3, -3.2f}}},
    {"militar_baixo", corners(6, 4.2f), {}},
    {"militar_controle", corners(6.8f, 4.1f), {{-1.5f, 3.3f, 0}, {-6, 3.3f, 3}, {6, 3.3f, -3}}},
    {"militar_controle", corners(7, 4.5f), {}},
    {"militar_hq", corners(7.5f, 5.6f), {{-5, 3.3f, 3}, {5, 3.3f, 3}, {0, 3.3f, -4}}},
    {"celeiro_madeira", corners(4.1f, 6.1f), {{0, 3, -5}}},
    {"galpao_industrial", corners(6.6f, 9.6f), {{0, 3.4f, -8}}},
    {"casa_americana", {{-3.5f, 0, -2.5f}}, {}},
    {"casa_velha", {{7.5f, 0, 0}}, {{-4, 2.9f, 2.5f}, {5, 2.9f, 0}}, 0.85f, float(kPi / 2)},
    {"onibus_destruido", {}, {{0, 0.33f, -4}, {0, 0.33f, 4}}},  // or it is a trap
};

using EnterableHouses = PackTest;

TEST_F(EnterableHouses, CanBeEnteredSearchedClimbedAndLeft) {
    for (const House& house : kHouses) {
        SCOPED_TRACE(house.id);
        Placed& world = game.root().add<Placed>();
        world.add<StaticBody>().add_shape(box_shape({80, 1, 80}), {Mat3(1), {0, -0.5f, 0}});
        const Vec3 size = Prop::find(house.id)->size * house.scale;
        world.add(Assets::prop(house.id, house.scale));
        NavMesh mesh(bake_tiles(nav_geometry(world), nav::FINE_CELL), nav::FINE_CELL);
        const Vec3 outside(0, 0, size.z / 2 + 3);

        auto walk = [&](Vec3 from, Vec3 to) { return left_on_foot(world, mesh, from, to); };
        for (const Vec3 chest : house.chests) {
            SCOPED_TRACE(fmt::format("chest {:.2f} {:.2f}", chest.x, chest.z));
            EXPECT_FALSE(PhysicsWorld::of_current().overlaps(
                *box_shape({1.25f, 0.5f, 0.76f}), {from_yaw(house.turned), chest + Vec3(0, 0.42f, 0)}));
            EXPECT_LT(walk(outside, chest + Vec3(0, 0.12f, 0)), 1.2f);
        }
        for (const Vec3 place : house.upstairs) {
            SCOPED_TRACE(fmt::format("upstairs {:.1f} {:.1f}", place.x, place.z));
            EXPECT_LT(walk(outside, place), 0.9f);
            EXPECT_LT(walk(place, outside), 0.9f);
        }
        world.free_now();
    }
}

}  // namespace
}  // namespace game
