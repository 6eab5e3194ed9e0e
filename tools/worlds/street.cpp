// Forty houses along a street, with all that the world kit can build so far.
#include "engine/base/exact.h"
#include "game/worldkit/builder/building.h"
#include "game/worldkit/builder/cables.h"
#include "game/worldkit/builder/grass.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/builder/terrain.h"
#include "game/worldkit/builder/trees.h"
#include "tools/worlds/world.h"

namespace {

using namespace game;
using Map = MapBuilder;
using P = Pattern;

constexpr double kHalf = 180, kStreet = 9, kPlot = 16;  // [m] the street runs along x
constexpr int kHouses = 40;

// Flat up to 34 m from the street's middle, hills beyond. At x = 0 and z = 44 the point is 10 m
// into them: 0.6 + 0.2 = 0.8 m high.
double ground_at(Vec3 p) {
    double away = std::max(std::abs(double(p.z)) - 34, 0.0);
    return away * 0.06 * (1 + 0.5 * exact::sin(p.x * 0.03)) + 0.002 * away * away * exact::cos(p.x * 0.011);
}
// Uses the same 34 m as ground_at, so the tint changes and the forests begin where the ground
// starts to rise.
bool beside_street(Vec3 p) { return std::abs(p.z) > 34; }

void lay_street(Map& b) {
    terrain(b, kHalf, 3, kHalf - 4, ground_at, [](Vec3 p, Vec3) {
        return beside_street(p) ? Color{0.1f, 0, 0, 1} : Color{0.4f, 0.3f, 0, 1};
    });
    std::vector<Vec3> way;
    // 33 points, 10 m apart, from x = -160 to 160.
    for (int i = -16; i <= 16; ++i) way.push_back(Vec3(i * 10, 0, 0));
    b.road_strip(way, kStreet, Map::ASPHALT, 0.03);
    for (double side : {-1.0, 1.0}) {
        // The pavement is 2.8 m wide and centred 5.9 m out, so it begins at the street's edge at
        // 4.5 m and ends at 7.3 m.
        double z = side * (kStreet / 2 + 1.4);
        b.box(Vec3(0, 0.02, z), Vec3(320, 0.16, 2.8), Map::PAVING);
        b.visual_box(Vec3(0, 0.03, side * (kStreet / 2 + 0.08)), Vec3(320, 0.2, 0.16), Map::STONE);  // kerb
    }
}

void build_house(Map& b, int number) {
    constexpr P patterns[] = {P::PLASTER, P::PLASTER, P::BRICK, P::PLASTER, P::WOOD, P::CONCRETE};
    double side = number % 2 ? -1 : 1;
    // Whole division gives two successive numbers the same x, on opposite sides of the street. The
    // row runs from -152 for houses 0 and 1 to 152 for 38 and 39.
    double x = (number / 2 - (kHouses / 4 - 0.5)) * kPlot;
    double width = b.rng.real(7, 13.5);
    double depth = b.rng.real(7, 14);
    double height = b.rng.real(3.1, 3.5) * b.rng.whole(1, number % 7 == 3 ? 5 : 3);
    Color color = Map::WALL_COLORS[b.rng.u32() % std::size(Map::WALL_COLORS)];
    BuildingOptions options;
    // Only houses 4, 13, 22 and 31 draw a damage, so changing this condition shifts the draws of
    // all that is built afterwards.
    if (number % 9 == 4) options.damage = b.rng.real(0.2, 0.9);
    options.favela = number % 11 == 6;
    options.plain = number % 13 == 12;
    // Adding half the depth keeps every front 9.1 m from the street's middle: a house 10 m deep is
    // centred at 14.1 m. The deepest, 14 m, ends at 23.1 m and so stays on flat ground.
    double z = side * (kStreet / 2 + 4.6 + depth / 2);
    building(b, Vec3(x, 0.05, z), Vec3(width, height, depth), color, side > 0 ? kPi : 0, patterns[number % 6],
             options);
}

void dress_street(Map& b) {
    for (int i = -7; i <= 7; ++i) {
        // The remainder of a negative odd number is -1, which also counts as true, so the lamps
        // alternate sides over the whole row.
        double side = i % 2 ? -1 : 1;
        prop(b, "street_light", Vec3(i * 21, 0.1, side * (kStreet / 2 + 0.5)), side > 0 ? kPi : 0);
    }
    for (int i = 0; i < 12; ++i) {
        double x = b.rng.real(-150, 150);
        double side = b.rng.real() < 0.5 ? -1 : 1;
        // Cars stand 1.2 m inside the street's edge, and those on opposite sides face opposite
        // ways.
        car(b, Vec3(x, 0.04, side * (kStreet / 2 - 1.2)), kPi / 2 * side);
    }
    for (int i = 0; i < 90; ++i) {
        double x = b.rng.real(-155, 155);
        double z = b.rng.real(-32, 32);
        // Spots on the street are dropped, so fewer than 90 pieces may appear. Those over the
        // pavement are raised by 0.1 m to its upper face.
        if (std::abs(z) > kStreet / 2 + 0.4)
            clutter(b, Vec3(x, std::abs(z) < kStreet / 2 + 2.8 ? 0.1 : 0, z));
    }
    container(b, Vec3(158, 0, 12), 0.2);
    container(b, Vec3(158, 0, 12), 0.2, {}, 1);
    sandbags(b, Vec3(150, 0.04, 0), kPi / 2);
    wires(b);
}

void plant(Map& b) {
    for (Vec3 center : {Vec3(-90, 0, 85), Vec3(40, 0, 95), Vec3(0, 0, -90), Vec3(110, 0, -80)})
        forest(b, center, 36, beside_street, {.spacing = 5, .area_per_tree = 38});
    for (int i = 0; i < 20; ++i) {
        double x = b.rng.real(-160, 160);
        double z = b.rng.real(36, 60);
        double size = b.rng.real(0.6, 1.8);
        // The height comes from the same formula that shaped the terrain, so the rocks sit on the
        // slopes.
        rock(b, Vec3(x, ground_at(Vec3(x, 0, z)), z), size);
    }
    palm(b, Vec3(-160, 0, 7.2), 1);
    palm(b, Vec3(-160, 0, -7.2), 1);
    grass_field(
        b, kHalf - 4, [&](Vec3 p) { return std::abs(p.z) > kStreet / 2 + 3 && !b.in_footprint(p); }, 0.5);
}

}  // namespace

WORLD("street", "Forty houses from one seed, with trees, props and hills", 4242) {
    lay_street(b);
    stage("ground");
    for (int i = 0; i < kHouses; ++i) build_house(b, i);
    stage("houses");
    dress_street(b);
    stage("props");
    plant(b);
    stage("plants");
}
