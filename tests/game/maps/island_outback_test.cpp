// What lies between the island's named places, on its real ground.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "game/maps/island/outback.h"
#include "game/maps/island/sea.h"
#include "game/maps/island/steps.h"
#include "game/maps/places/favela_ground.h"
#include "game/worldkit/builder/building.h"
#include "game/worldkit/builder/terrain.h"
#include "tests/game/maps/packed_island.h"
#include "tools/worlds/faults.h"

namespace game {
namespace {

// Checks the country between the island's named places: roads, bridges, bunkers, houses, ropes,
// free room, slopes and ice. Most tests start from this bare island and add only the parts they
// ask about, often comparing the game's quick answers with slow, plain ones worked out here.
// WholeIsland instead runs all building steps and reports what is wrong with the result.
struct Ground {  // the island with nothing but its ground
    Island island;
    MapBuilder b{20261019};
    LandBuild build{b, island};
    Found found;
    Places places{b, island, found};

    Ground() : island(packed_island_images()) {
        // The bunkers are picked before the terrain is made, because the ground is sunk where they
        // lie and terrain() samples the heights only once.
        _pick_bunkers(b, island);
        build.room.changed();
        terrain(
            b, island.ground, 3.5, island.wall + 4, [&](Vec3 p) { return island._height_at(p); },
            [&](Vec3 p, Vec3 normal) { return island._terrain_tint(p, normal); });
    }
};

// The highest solid top under p that one reaches from `from` [m] by a step, or the ground.
double floor_under(const MapBuilder& b, size_t first_body, Vec3 p, double from) {
    double top = b.terrain_height(p);
    for (size_t i = first_body; i < b.bodies.size(); ++i)
        for (const MapBody::Piece& piece : b.bodies[i].shapes) {
            const Transform at = b.bodies[i].at * piece.at;
            const Vec3 up = at.basis[1], half = piece.form.size * 0.5f;
            // Leaves out boxes tilted by more than about 37 degrees, whose cosine is 0.8.
            if (piece.form.kind != MapForm::Kind::box || up.y < 0.8f) continue;
            const Vec3 face = at.origin + up * half.y;  // its upper face, and where it is over p
            // Follows the tilted face to the point over p. With up = (-0.6, 0.8, 0) and the face's
            // middle at height 2, one metre along x gives 2 + 0.6 / 0.8 = 2.75.
            const double h = face.y - ((p.x - face.x) * up.x + (p.z - face.z) * up.z) / up.y;
            // The transpose undoes the rotation, so the point can be held against the box's own
            // half sizes.
            const Vec3 local = glm::transpose(at.basis) * (Vec3(p.x, h, p.z) - at.origin);
            // What lies more than 1.5 m above the last height is overhead and not underfoot.
            if (std::abs(local.x) <= half.x && std::abs(local.z) <= half.z && h <= from + 1.5)
                top = std::max(top, h);
        }
    return top;
}

TEST(IslandOutback, EveryRoadCanBeWalkedFromEndToEnd) {
    Ground it;
    // Bodies from here on are those the bridges add, and only they are looked at besides the
    // ground.
    const size_t first = it.b.bodies.size();
    it.build.bridges();
    EXPECT_GE(it.build.bridge_spans.size(), 2u);
    for (size_t k = 0; k < it.island.roads.road_lines().size(); ++k) {
        const RoadLine& line = it.island.roads.road_lines()[k];
        double before = floor_under(it.b, first, line.pts.front(), 1);
        for (double s = 0; s < line.len; s += 0.25) {
            const Vec3 p = Roads::line_sample(line, s).point;
            const double h = floor_under(it.b, first, p, before);
            // Samples are 0.25 m apart, and each is compared with the one before, so a single high
            // edge shows even if the road is level on the whole.
            EXPECT_LT(std::abs(h - before), 0.38) << fmt::format("road {} at {:.0f}, {:.0f}", k, p.x, p.z);
            EXPECT_GT(h, River::WATER_Y) << fmt::format("road {} under water at {:.0f}, {:.0f}", k, p.x, p.z);
            before = h;
        }
    }
}

TEST(IslandOutback, HasItsBunkersHousesAndShelters) {
    Ground it;
    ASSERT_EQ(it.island.bunkers.size(), 2u);
    EXPECT_EQ(flat(it.island.bunkers[0].center), Vec3(-338.5f, 0, -384));
    EXPECT_EQ(flat(it.island.bunkers[1].center), Vec3(-58.5f, 0, -307));
    for (const Bunker& bunker : it.island.bunkers) {
        _bunker(it.b, bunker);
        EXPECT_NEAR(it.b.terrain_height(bunker.center), bunker.ground - 4.5, 0.05);
        // The floor lies 4.5 m down, but 18.5 m out along the bunker's front the ramp must have
        // come up to the ground again.
        const Vec3 ramp = bunker.center + from_yaw_front(bunker.yaw) * 18.5f;
        EXPECT_NEAR(it.b.terrain_height(ramp), bunker.ground, 0.3);
    }
    _houses(it.build, it.places);
    EXPECT_EQ(it.island.houses.size(), 9u);
    for (Vec3 house : it.island.houses)
        EXPECT_GE(it.island.roads.road_dist(house), 8)
            << fmt::format("house at {:.0f}, {:.0f}", house.x, house.z);
    const uint64_t state = it.b.rng.state();
    _road_shelters(it.build);
    _bus_network(it.build), _decor_pacote2(it.build, it.island), _zip_towers(it.b);
    EXPECT_EQ(it.b.rng.state(), state);  // they shift nothing that is built after them
    EXPECT_GT(it.island.shelters.size(), 20u);
}

TEST(IslandOutback, NoRopeHangsBeforeADoor) {
    MapBuilder b(1);
    for (int i = 0; i < 8; ++i)
        building(b, Vec3(40 * i, 0, 0), Vec3(12 + i, 12, 12), MapBuilder::WALL_A, 0, Pattern::PLASTER,
                 {.pitched = false, .doors = 2});
    ASSERT_EQ(_zip_towers(b), 8);
    // Both ends of a door's link are measured, as the rope may come down on either side.
    for (const MapRope& rope : b.ropes)
        for (const NavLink& door : b.nav_links)
            EXPECT_GT(std::min(flat_distance(rope.tip, door.from), flat_distance(rope.tip, door.to)), 1.6f);
}

// The same answers as from asking everything that stands on the island, one after the other.
TEST(IslandOutback, RoomIsFoundAsIfEverythingWereAsked) {
    Ground it;
    _houses(it.build, it.places);
    const Island& island = it.island;
    // The lambda below holds this by reference, so setting it changes what the next call of
    // clear() asks.
    double margin = 0;
    auto clear = [&](Vec3 p) {
        auto far = [&](Vec3 center, double radius) { return glm::distance(p, center) >= radius + margin; };
        // A place with a clear radius of its own keeps that; otherwise its plain radius counts.
        auto of_place = [&](const MapPlace& place) {
            return far(place.pos, place.clear > 0 ? place.clear : place.r);
        };
        // The distance to the coast is negative on land. With a beach of 10 m and a margin of 2, a
        // point must lie at least 18 m inland.
        return island.coast_dist(p) <= -island.beach_width(p) - 6 - margin &&
               std::ranges::all_of(
                   island.bunkers,
                   [&](const Bunker& b) { return flat_distance(p, b.center) >= 20 + margin; }) &&
               std::ranges::all_of(island.houses, [&](Vec3 house) { return far(house, 9); }) &&
               std::ranges::all_of(island.bases, [&](Vec3 base) { return far(base, 22); }) &&
               std::ranges::all_of(island.pois, of_place) && std::ranges::all_of(island.extra_pois, of_place);
    };
    auto off_road = [&](Vec3 p) {
        double least = kInfinity;
        for (const RoadLine& line : island.roads.road_lines())
            for (size_t i = 1; i < line.pts.size(); ++i)
                least = std::min(least,
                                 nearest_on_segment(p, line.pts[i - 1], line.pts[i]).distance - line.w / 2);
        return least;
    };
    Rng rng(4);
    int free = 0, found = 0;
    for (int i = 0; i < 10'000; ++i) {
        const double x = rng.real(-950, 950);
        const Vec3 p(x, 0, rng.real(-950, 950));
        margin = 2;
        const bool ok = clear(p) && std::max(std::abs(p.x), std::abs(p.z)) <= 897 && !it.b.in_footprint(p) &&
                        off_road(p) >= 3 && island.swamp_at(p) <= 0.25;
        free += ok;
        ASSERT_EQ(it.build.room._forest_ok(p), ok) << fmt::format("{:.1f}, {:.1f}", p.x, p.z);
        // A negative margin lets a point lie inside the usual distances, and that must agree too.
        margin = rng.real(-8, 60);
        ASSERT_EQ(it.build.room._clear_of_features(p, margin), clear(p))
            << fmt::format("{:.1f}, {:.1f} with {:.1f} m", p.x, p.z, margin);

        const auto spot = it.build.room._livre(p, 4, 12, 3, rng);
        if (!spot) continue;
        ++found;
        const double away = flat_distance(*spot, p);
        EXPECT_TRUE(away > 3.99 && away < 12.01);
        // The room asked for has a radius of 3 m, so its rim stays 1.5 m clear of the road.
        EXPECT_GE(off_road(*spot), 4.5);
        EXPECT_NEAR(spot->y, it.b.terrain_height(*spot), 1e-3);
        for (int k = 0; k < 6; ++k) {
            const Vec3 rim = *spot + from_yaw(float(k) * kPi / 3) * Vec3(3, 0, 0);
            EXPECT_FALSE(it.b.in_footprint(rim));
            EXPECT_LE(std::abs(it.b.terrain_height(rim) - spot->y), 1.21);
        }
    }
    // Makes sure that the comparisons met enough free ground and did not agree on refusals alone.
    EXPECT_GT(free, 1000);
    EXPECT_GT(found, 2000);
}

// One drives off a road and up to it again.
TEST(IslandOutback, NoBankBesideARoadIsSteeperThanOneClimbs) {
    const Ground it;
    constexpr double kBeside = 8, kSteepest = 1.2;  // [m]; rise over run, 50 degrees
    double worst = 0;
    Vec3 where{0};
    const MapTerrain& ground = it.b.ground;
    const Vec3 favela = std::ranges::find(it.island.extra_pois, "favela", &MapPlace::kind)->pos;
    for (int j = 0; j < ground.n; ++j)
        for (int i = 0; i < ground.n; ++i) {
            const Vec3 p(-ground.half + (i + 0.5) * ground.step, 0, -ground.half + (j + 0.5) * ground.step);
            // The last condition hands in -1000 as the ground: any higher answer means that the
            // favela shapes this point.
            if (it.island.roads.road_dist(p) > kBeside || it.island.coast_dist(p) > -3 ||
                favela_ground(p, favela, -1000) > -1000)  // its terraces have stairs
                continue;
            // A quarter of a step from the middle of a cell stays inside that cell, so the slope
            // is that of one piece of ground. Rises of 0.6 and 0.8 along the two axes make a slope
            // of 1.
            const double h = it.b.terrain_height(p), d = ground.step / 4;
            const double x = (it.b.terrain_height(p + Vec3(d, 0, 0)) - h) / d,
                         z = (it.b.terrain_height(p + Vec3(0, 0, d)) - h) / d;
            if (const double steep = std::sqrt(x * x + z * z); steep > worst) worst = steep, where = p;
        }
    EXPECT_LT(worst, kSteepest) << fmt::format("at {:.0f}, {:.0f}", where.x, where.z);
}

struct WholeIsland {  // as a match builds it
    Island island;
    MapBuilder b{20261019};

    explicit WholeIsland(IslandImages images) : island(std::move(images)) {
        b.grass_setting = 0;
        IslandBuild build(b, island);
        for (const IslandStep& step : island_steps(island)) step.build(build);
        for (const Fault& it : map_faults(b))
            ADD_FAILURE() << fmt::format("{} at {:.1f}, {:.1f}, {:.1f}", it.what, it.at.x, it.at.y, it.at.z);
    }
};

TEST(IslandOutback, NothingHangsOnEitherCoast) {
    // The checks run in the constructors: once with the packed images, once with none.
    const WholeIsland drawn(packed_island_images()), plain{IslandImages()};
}

// In snow one walks over water, but not over land.
TEST(IslandOutback, IceLiesWhereWaterWas) {
    const Ground it;
    const MapMesh ice = ice_of(it.island, it.b);
    auto frozen = [&](Vec3 p) {
        for (size_t i = 0; i < ice.indices.size(); i += 3) {
            const Vec3 a = ice.positions[ice.indices[i]], b = ice.positions[ice.indices[i + 1]],
                       c = ice.positions[ice.indices[i + 2]];
            // Tells by its sign on which side of an edge p lies: from (0, 0) to (4, 0), the point
            // (1, 1) gives 4. The test below takes three equal signs of either kind, so the
            // winding of a triangle does not matter.
            auto side = [&](Vec3 from, Vec3 to) {
                return (to.x - from.x) * (p.z - from.z) - (to.z - from.z) * (p.x - from.x);
            };
            const float u = side(a, b), v = side(b, c), w = side(c, a);
            if ((u >= 0 && v >= 0 && w >= 0) || (u <= 0 && v <= 0 && w <= 0)) return true;
        }
        return false;
    };
    Rng rng(8);
    for (int i = 0; i < 400; ++i) {
        const double x = rng.real(-950, 950);
        const Vec3 p(x, 0, rng.real(-950, 950));
        const double coast = it.island.coast_dist(p);
        const bool land = coast < -12 && it.island.swamp_at(p) == 0;
        // The shore itself is left out: at 5 m inland, or in a swamp, neither answer is demanded.
        if (land || coast > 6) {
            EXPECT_EQ(frozen(p), !land) << fmt::format("{:.0f}, {:.0f}", p.x, p.z);
        }
    }
}

}  // namespace
}  // namespace game
