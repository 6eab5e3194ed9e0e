/*
 * Describes an island by formulas and then builds it. Nearly everything hangs on coast_dist: the
 * height, the sand, the planting and the way back to land are derived from it. The constructor
 * lays out the road and the houses without a builder, so a map can answer questions before it is
 * built. The build goes from the ground to the houses, pen and lair and ends with the plants,
 * since later steps ask the builder for heights and occupied ground.
 */
#include "tools/worlds/small_island.h"

#include "engine/base/exact.h"
#include "game/worldkit/builder/grass.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/builder/terrain.h"
#include "game/worldkit/builder/trees.h"
#include "tools/worlds/world.h"

using namespace game;

namespace {

constexpr Vec3 kRoad[] = {{-95, 0, 100}, {0, 0, 70}, {70, 0, 20}, {60, 0, -60}, {0, 0, -100}};
constexpr Vec3 kHill{-62, 0, -48}, kPen{-60, 0, 48}, kLair{-112, 0, -18};
constexpr double kHillHeight = 22, kHillRadius = 66;  // [m]
constexpr int kHouses = 12;

}  // namespace

SmallIsland::SmallIsland() {
    half = HALF, wall = HALF, ground = 280;
    constexpr float kWide = 6;  // [m]
    roads = Roads({{{std::begin(kRoad), std::end(kRoad)}, kWide, true}});
    bases = {{0, 0, 40}};
    pois = {{"Vila do Cais", {35, 0, 45}, 40}, {"Morro", kHill, 40}, {"Curral", kPen, 18}};
    // On both sides of the road in turn, each as far from the next as a fight needs.
    const RoadLine& road = roads.road_lines().front();
    constexpr double kFirst = 16, kBeside = 17;  // [m]
    for (int i = 0; i < kHouses; ++i) {
        // The twelve houses leave eleven equal gaps, with the first 16 m from the road's start and
        // the last 16 m before its end.
        const auto [at, way] = Roads::line_sample(road, kFirst + i * (road.len - 2 * kFirst) / (kHouses - 1));
        // The cross product with up points sideways from the road. Odd and even houses take
        // opposite sides, 17 m from the middle line.
        houses.push_back(at + glm::cross(way, kUp) * float(i % 2 ? kBeside : -kBeside));
    }
}

// --- how it lies -------------------------------------------------------------------------------------------

double SmallIsland::coast_dist(Vec3 p) const {
    // Radius minus the shore's radius in that direction, which stays between 146 and 178 m. It is
    // negative on land, about -174 at the middle. The whole factors 3 and 5 let the shore close
    // without a step.
    const double angle = exact::atan2(p.z, p.x);
    return exact::hypot(p.x, p.z) - 162 - 10 * exact::sin(3 * angle + 0.7) - 6 * exact::sin(5 * angle + 2);
}

Vec3 SmallIsland::land_point(Vec3 p, double margin) const {
    constexpr float kPace = 6;  // [m]
    // Walks towards the middle in paces of 6 m until the point is past the beach and the margin;
    // one that already is comes back unchanged. Sixty paces cover 360 m, so a point from much
    // further out may still end short of land. Stopping within 10 m of the middle avoids
    // overshooting it and dividing by zero.
    for (int i = 0; i < 60 && coast_dist(p) > -BEACH - margin; ++i) {
        const float away = glm::length(flat(p));
        if (away < 10) break;
        p -= flat(p) * (kPace / away);
    }
    return p;
}

double SmallIsland::_height_at(Vec3 p) const {
    const double inland = -coast_dist(p);
    // The sea floor falls by 0.14 per metre, so 20 m out it is 2.8 m below SEA_Y, and it levels
    // off 6 m below. Both branches give SEA_Y at the shore, so the ground has no step there.
    if (inland < 0) return SEA_Y - std::min(-0.14 * inland, 6.0);
    const double waves = 1.3 * (1 + exact::sin(0.05 * p.x + 1) * exact::cos(0.043 * p.z));
    // A product, so one zero is enough to flatten the waves: within 24 m of the road, 20 m of the
    // shore or 14 m of the pen. The houses, 17 m from the road's middle, thus stand clear of them.
    const double wild = smoothstep(24.0, 46.0, roads.road_dist(p)) * smoothstep(20.0, 45.0, inland) *
                        smoothstep(14.0, 26.0, double(flat_distance(p, kPen)));
    // Full height within 8 m of the hill's middle, fading to nothing at 66 m, which is still short
    // of the shore.
    const double hill = 1 - smoothstep(8.0, kHillRadius, double(flat_distance(p, kHill)));
    return lerp(SEA_Y, 0.0, smoothstep(0.0, 22.0, inland)) + waves * wild + hill * kHillHeight;
}

Color SmallIsland::_terrain_tint(Vec3 p, Vec3 normal) const {
    // Sand is full from 8 m inland to the sea and fades out at 14 m inland.
    const double steep = 1 - normal.y, sand = smoothstep(-BEACH - 6, -BEACH, coast_dist(p));
    return {float(std::max(sand, smoothstep(0.12, 0.3, steep))), float(0.5 * sand),
            float(smoothstep(0.3, 0.5, steep)), 1};
}

bool SmallIsland::meadow(Vec3 p) const {
    return coast_dist(p) < -BEACH - 4 && roads.road_dist(p) > 3 && flat_distance(p, kPen) > 12 &&
           flat_distance(p, kLair) > 7;
}

// --- what stands on it -------------------------------------------------------------------------------------

void SmallIsland::lay_ground(MapBuilder& b) const {
    constexpr double kStep = 2.5, kSea = 6000;  // [m]
    terrain(
        b, ground, kStep, HALF + 6, [this](Vec3 p) { return _height_at(p); },
        [this](Vec3 p, Vec3 normal) { return _terrain_tint(p, normal); });
    b.road_strip(roads.road_lines().front().pts, roads.road_lines().front().w, MapBuilder::ASPHALT, 0.03);
    MapMaterial water{.program = "water", .parameters = {{"sea", 1.0f}}};
    water.transparent = true;
    // The sea is one plane of 6000 m a side, reaching far past the walls so that its edge stays
    // distant.
    b._add_part(MapForm::plane(kSea, kSea), {Mat3(1), Vec3(0, SEA_Y, 0)}, b.material_of(water)).shadow =
        false;
    for (double side : {-HALF, HALF}) {
        // Each wall is 404 m long for a square of 400 m, so the four cross at the corners and
        // leave no gap.
        b.invisible_wall(Vec3(side, 30, 0), Vec3(1, 120, 2 * HALF + 4));
        b.invisible_wall(Vec3(0, 30, side), Vec3(2 * HALF + 4, 120, 1));
    }
}

void SmallIsland::add_pen(MapBuilder& b, Found& found) const {
    constexpr float kX = 8, kZ = 6, kGate = 2;  // [m]
    // An open line of six points, hence five walls: it starts at x = 2 and ends at x = -2, leaving
    // a gate 4 m wide on the +z side.
    const Vec3 corners[] = {{kGate, 0, kZ}, {kX, 0, kZ},  {kX, 0, -kZ},
                            {-kX, 0, -kZ},  {-kX, 0, kZ}, {-kGate, 0, kZ}};
    for (size_t i = 1; i < std::size(corners); ++i)
        b.wall_line(kPen + corners[i - 1], kPen + corners[i], 1, 0.2, MapBuilder::WOOD, Pattern::WOOD, true);
    found.animal_pens.push_back({.center = kPen, .half = {kX, kZ}, .kind = "vaca"});
    const Vec3 beside = kPen + Vec3(3, 0, 10);
    // The ball starts 0.6 m above the builder's ground, 4 m outside the gate side, so the terrain
    // must be laid before.
    found.balls.push_back(beside + Vec3(0, b.terrain_height(beside) + 0.6, 0));
}

void SmallIsland::add_lair(MapBuilder& b, Found& found) const {
    constexpr int kStones = 9;
    constexpr double kRing = 5.5;  // [m]; the way in is to the east
    // Starting at 1 leaves out the stone at angle 0. The other eight stand 40 degrees apart, with
    // an opening of 80 degrees towards +x.
    for (int i = 1; i < kStones; ++i) {
        const double angle = i * kTurn / kStones;
        const Vec3 p = kLair + Vec3(exact::cos(angle) * kRing, 0, exact::sin(angle) * kRing);
        rock(b, p + Vec3(0, b.terrain_height(p) - 0.3, 0), b.rng.real(1.5, 2.2));
    }
    found.bear_lairs.push_back(kLair + Vec3(0, b.terrain_height(kLair), 0));
}

void SmallIsland::plant(MapBuilder& b) const {
    // Looks at the footprints of what stands already, so planting has to follow the houses.
    auto free = [&](Vec3 p) { return meadow(p) && !b.in_footprint(p); };
    for (Vec3 center : {Vec3(-100, 0, 40), Vec3(5, 0, -25), Vec3(110, 0, -10), Vec3(-40, 0, -105)})
        forest(b, center, 24, free, {.spacing = 6, .area_per_tree = 45});
    for (Vec3 center : {Vec3(-20, 0, 20), Vec3(35, 0, -90)}) tall_grass(b, center, 10, free);
    for (int placed = 0; placed < 60;) {  // things to hide behind, all over the island
        const double x = b.rng.real(-HALF, HALF);
        const double z = b.rng.real(-HALF, HALF);
        const double size = b.rng.real(0.9, 1.7);
        const Vec3 p(x, 0, z);
        // A refused spot isn't counted, so the loop goes on until 60 rocks stand. Its three
        // numbers are drawn before the test, so each refusal uses up the same three draws.
        if (!free(p)) continue;
        rock(b, p + Vec3(0, b.terrain_height(p) - 0.25, 0), size);
        ++placed;
    }
    grass_field(b, HALF, free, 0.5);
}

void SmallIsland::build(MapBuilder& b, Found& found) const {
    lay_ground(b);
    Places places(b, *this, found);
    for (int i = 0; i < kHouses; ++i) places.casinha(houses[size_t(i)], i);
    add_pen(b, found);
    add_lair(b, found);
    plant(b);
}

WORLD("small_island", "An island of 400 m with one of everything", 20261019) {
    Found found;
    const SmallIsland island;
    island.build(b, found);
    grow_fields(b);
    stage("island");
}
