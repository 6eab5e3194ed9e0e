// The arenas of deathmatch and the valley, walked through by a soldier's body among all that stands there.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/files/file_tree.h"
#include "engine/nav/nav.h"
#include "engine/physics/physics.h"
#include "engine/scene/resources.h"
#include "game/core/settings.h"
#include "game/maps/played/imported_map.h"
#include "game/maps/played/vale_map.h"
#include "game/worldkit/scene/built_map.h"
#include "game/worldkit/scene/read_pieces.h"
#include "tests/support/pack_folder.h"

namespace game {
namespace {

// Builds whole arenas inside a running game and checks that they can be walked, that the valley's
// water, roads and doors lie where they should, and how imported materials are read. A map fills
// the builder of a Match, the flush makes bodies of it, and from those come both the physics that
// Walk moves through and the navigation mesh. A test must mount the pack folder before it builds,
// and the fixture unmounts it at the end.
class ArenaTest : public testing::Test {
protected:
    Game game;
    Game::Use use{game};
    GameSettings& settings = game.root().add<GameSettings>();
    ~ArenaTest() override { Files::unmount_all(); }

    struct Match : Placed {
        MapBuilder b{4242};
        BuiltMap built{*this, b};
        bool stands = false;
        // May pause while the map is built, so the flag is set last: once it is true, the bodies
        // are there as well.
        Sequence build(GameMap& map) {
            built.setup_environment();
            co_await map.build(b);
            built.flush();
            stands = true;
        }
    };
    Match& build(GameMap& map) {
        Match& match = game.root().add<Match>();
        run(match, match.build(map));
        // Jobs are finished and frames run by turns until the map stands. The limit of 5000 frames
        // turns a build that hangs into an error.
        for (int i = 0; i < 5000 && !match.stands; ++i) game.finish_jobs(), game.run(kStep);
        if (!match.stands) throw std::runtime_error("the map was never built");
        return match;
    }
};

// Goes from place to place as far as feet carry.
class Walk {
public:
    Walk(Placed& match) : body(match.add<CharacterBody>()) { body.set_layers(0, 1); }
    CharacterBody& body;
    std::set<std::tuple<int, int, int>> seen;  // two metres apart, floors a metre

    // The order is x, z, then height. With a 2 m grid, (3.2, 0.1, -4.9) becomes {2, -2, 0}.
    static std::tuple<int, int, int> key(Vec3 p) {
        return {round_i(p.x / kGrid), round_i(p.z / kGrid), round_i(p.y)};
    }
    // One floor up or down also counts, since rounding parts heights that are nearly equal: 0.45
    // gives 0 and 0.55 gives 1.
    bool was_at(Vec3 p) const {
        const auto [x, z, y] = key(p);
        return seen.contains({x, z, y}) || seen.contains({x, z, y + 1}) || seen.contains({x, z, y - 1});
    }
    void everywhere(Vec3 start) {
        std::vector<Vec3> open{start};
        seen.insert(key(start));
        while (!open.empty()) {
            const Vec3 from = open.back();
            open.pop_back();
            for (IVec2 way : {IVec2(1, 0), IVec2(-1, 0), IVec2(0, 1), IVec2(0, -1)}) {
                // Aims at the grid and not at 2 m from where the body stopped, so that small
                // misses don't add up: from (3.2, -4.9), a step along x heads for (6, -4).
                const Vec3 to = (glm::round(from / kGrid) + Vec3(way.x, 0, way.y)) * kGrid;
                // What is noted is where the body came to stand, not where it was sent, so a drop
                // to another floor is followed from there.
                if (const auto there = go(from, to); there && seen.insert(key(*there)).second)
                    open.push_back(*there);
            }
        }
    }

private:
    static constexpr float kGrid = 2;
    // Sets the body down at one place and walks it straight toward the other, giving the spot
    // where it stands on arrival, or nothing if 50 steps don't suffice.
    std::optional<Vec3> go(Vec3 from, Vec3 to) {
        body.set_position(from + Vec3(0, 0.05f, 0));
        body.velocity = Vec3(0);
        for (int i = 0; i < 50; ++i) {
            const Vec3 at = body.world_position(), way = flat(to - at);
            // Being near is not enough: a body still falling past the goal has not arrived.
            if (glm::length(way) < 0.35f && body.is_on_floor()) return at;
            // On the first step it falls in any case, because is_on_floor() still tells of the
            // walk before the body was set down here.
            const float fall = body.is_on_floor() && i ? 0 : body.velocity.y - 9.8f * kStep;
            body.velocity = normalise(way) * 5.0f + Vec3(0, fall, 0);
            body.move(kStep);
        }
        return {};
    }
};

TEST_F(ArenaTest, ASoldierWalksThroughAllOfIt) {
    Files::mount(pack_folder());
    struct Case {
        std::unique_ptr<GameMap> map;
        Vec2 half;                  // [m] of the field
        std::vector<float> floors;  // [m] that all of it can be reached on
    };
    load_model("assets/realistic/props/mapas/industrial.glb");  // or frames would pass while it is read
    std::vector<Case> cases;
    cases.push_back({std::make_unique<TdmMap>(), {33, 33}, {0}});
    cases.push_back({std::make_unique<TdmGalpao>(), {31, 23}, {0, 3.6f}});
    cases.push_back({std::make_unique<TdmImportado>("industrial"), {49, 46}, {-0.2f, 0, 4.2f}});
    for (Case& it : cases) {
        Match& match = build(*it.map);
        NavMesh ways(bake_tiles(nav_geometry(match), nav::FINE_CELL), nav::FINE_CELL);
        std::vector<NavMesh::Link> doorways;
        // Doorways are added as links by hand, so that the mesh joins what lies on either side of
        // them.
        for (const NavLink& link : match.b.nav_links) doorways.push_back({link.from, link.to});
        ways.add_links(doorways);
        it.map->keep_connected(ways);
        const Vec3 start = ways.closest(it.map->spawns.front()).value();
        Walk walk(match);
        walk.everywhere(start);
        int places = 0, missed = 0;
        std::string where;
        for (float floor : it.floors)
            for (float x = -it.half.x; x <= it.half.x; x += 2)
                for (float z = -it.half.y; z <= it.half.y; z += 2) {
                    // Put on the same even metres that Walk heads for: x = -31 becomes -32.
                    const Vec3 p(2 * std::round(x / 2), floor, 2 * std::round(z / 2));
                    const auto ground = ways.closest(p);
                    if (match.b.in_footprint(p)) continue;  // houses have their own tests
                    // Where the nearest ground is off to the side or at another height, this floor
                    // has no walkable spot, and that is no fault.
                    if (!ground || flat_distance(*ground, p) > 0.1f || std::abs(ground->y - floor) > 0.25f)
                        continue;
                    ++places;
                    // A place is missed only if the body did not come by and the mesh finds no way
                    // either.
                    if (walk.was_at(*ground) || ways.reaches(start, *ground)) continue;
                    ++missed;
                    where += fmt::format(" ({:.0f} {:.1f} {:.0f})", p.x, floor, p.z);
                }
        fmt::print("{}: {} places, {} missed; {} walked over\n", it.map->map_name, places, missed,
                   walk.seen.size());
        // Without this, an arena with no floor at all would pass with nothing missed.
        EXPECT_GT(places, 200) << it.map->map_name;
        EXPECT_EQ(missed, 0) << it.map->map_name << where;
        // All arenas are built in the same game, so one must be gone before the next is put in its
        // place.
        match.free();
        game.run(kStep);
    }
}

TEST_F(ArenaTest, TheValleyHasItsRiverAndItsRoads) {
    Files::mount(pack_folder());
    ValeMap map;
    const Match& match = build(map);
    const std::vector<RoadLine>& roads = map.road_lines();
    ASSERT_EQ(roads.size(), 5u);
    EXPECT_EQ(map.ground_surface({0, 0, 60}), "concreto");
    EXPECT_EQ(map.ground_surface({20, 0, 40}), "terra");
    EXPECT_EQ(map.ground_surface({20, 0, 90}), "grama");
    // From the southern base to the western one, past the middle.
    const std::vector<Vec3> way = map.road_route(map.bases[0], map.bases[1]);
    ASSERT_GE(way.size(), 3u);
    EXPECT_LT(flat_distance(way.front(), map.bases[0]), 1);
    EXPECT_LT(flat_distance(way.back(), map.bases[1]), 1);
    EXPECT_TRUE(map.road_route({0, 0, 5000}, {}).empty());
    // There is water somewhere, none in a base, and a road leads over it dry.
    int wet = 0;
    for (float x = -110; x <= 110; x += 5)
        for (float z = -110; z <= 110; z += 5) wet += map.is_water({x, -1.5f, z});
    EXPECT_GT(wet, 40);
    for (Vec3 base : map.bases) EXPECT_FALSE(map.is_water(base - Vec3(0, 1.5f, 0)));
    // Rays go down along x = 0 across the river. They must strike something at height 0, so a gap
    // in the bridge would show as a deeper hit.
    for (float z = 25; z < 85; z += 1) {
        const Hit below = PhysicsWorld::of_current().ray({0, 3, z}, {0, -8, z}, {.mask = 1});
        EXPECT_NEAR(below.point.y, 0, 0.1f) << z;
    }
    // From the base beyond the river one comes through every door and up all stairs.
    NavMesh ways(bake_tiles(nav_geometry(match), nav::FINE_CELL), nav::FINE_CELL);
    std::vector<NavMesh::Link> doorways;
    for (const NavLink& link : match.b.nav_links) doorways.push_back({link.from, link.to});
    ways.add_links(doorways);
    for (const NavMesh::Link& it : doorways)
        for (Vec3 end : {it.from, it.to}) {
            const std::vector<Vec3> way = ways.path(map.bases[0], end);
            ASSERT_FALSE(way.empty());
            // A path may end short of its goal without being empty, so its last point is measured
            // too.
            EXPECT_LT(glm::distance(way.back(), end), 0.7f) << end.x << ' ' << end.y << ' ' << end.z;
        }
}

TEST_F(ArenaTest, WhatAnImportedWallIsOfFollowsFromItsMaterial) {
    const struct {
        const char *material, *surface;
    } cases[] = {{"Metal_Wood_Frame", "metal"},
                 {"Old_PLANK", "madeira"},
                 {"gravel_01", "terra"},
                 {"brick", "concreto"}};
    // The first name holds both metal and wood and must count as metal; the second shows that
    // capitals don't matter.
    for (const auto& it : cases)
        EXPECT_EQ(TdmImportado::_mesh_surface({.material = it.material}), it.surface);
    Surface surface = box_surface(Vec3(1));
    surface.material = make_material({});
    const MeshPtr mesh = make_mesh(std::move(surface));
    EXPECT_FALSE(_is_see_through(*mesh));
    // Only the blend has changed since the check before, so it alone makes the mesh see-through.
    mesh->surfaces[0].material->blend = Blend::cut_out;
    EXPECT_TRUE(_is_see_through(*mesh));
}

}  // namespace
}  // namespace game
