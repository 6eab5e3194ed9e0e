// The flooded village: houses on stilts over a marsh that one can wade through, joined by walkways of planks. Where no walkway
// leads, a gangplank comes up out of the water.
#include "game/maps/places/ships.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

// The x and z of each house on the map. A house's index also sets its turn, its loot and whether
// it gets a gangplank, and kDoorPlanks refers to it, so a new house belongs at the end.
constexpr Vec2 ALDEIA_CASAS[] = {{-175, 548},     {-130, 520}, {-85, 510}, {-52, 543}, {-156, 586},
                                 {-147, 634},     {-90, 691},  {-66, 691}, {-28, 648}, {1, 724},
                                 {27.4f, 579.9f}, {53, 558},   {87, 520},  {-28, 605}};
struct Walkway {
    Vec2 from, to;
};
constexpr Walkway ALDEIA_PASSARELAS[] = {
    {{-147, 558}, {-37, 667}}, {{-37, 567}, {-137, 662}}, {{-28, 500}, {-37, 567}},
    {{-37, 567}, {15, 596}},   {{15, 596}, {91, 539}},    {{-130, 528}, {-85, 516}},
    {{-85, 516}, {-52, 537}},  {{-37, 667}, {1, 716}},    {{-89, 615}, {-90, 684}}};
// Leads from the front of a house's floor to a walkway. The ends are fixed for the house's turn:
// house 1 at (-130, 520) is turned by 0.9, so its floor ends 4 m along (0.78, 0.62), at (-126.9,
// 522.5). If the house moves or turns, they must follow.
struct DoorPlank {
    int house;
    Walkway way;
};
constexpr DoorPlank kDoorPlanks[] = {
    {1, {{-126.9f, 522.5f}, {-125.7f, 526.9f}}}, {2, {{-81, 509.9f}, {-77.4f, 520.8f}}},
    {3, {{-48.6f, 539.9f}, {-53.3f, 536.2f}}},   {6, {{-94.4f, 689.6f}, {-90.6f, 681.5f}}},
    {10, {{30.6f, 582.3f}, {31.6f, 583.6f}}},    {11, {{57, 557.8f}, {60.2f, 562.1f}}}};
constexpr std::string_view kKinds[] = {"arma", "cura", "suporte"};

// A house on stilts, whose floor is the site's level and whose door is at +z.
void _palafita(const Site& s, int i) {
    constexpr double W = 7, D = 7, H = 2.6, T = 0.12, kSlope = 0.55, kRise = 0.6131052;  // its tangent
    // Half of the roof spans 3.5 m across, which is 3.5 / cos 0.55 = 4.11 m along the slope. The
    // extra 0.5 m makes the halves cross at the ridge and hang over the side walls.
    constexpr double kThatch = W / 2 / 0.8525245 + 0.5;                                  // down the slope
    const Color wood = Color{0.42f, 0.33f, 0.24f}.darkened(0.08f * float(i % 3)), thatch{0.5f, 0.42f, 0.28f};
    s.box(Vec3(0, -0.1, 0), Vec3(W + 1, 0.2, D + 1), wood.darkened(0.15f), P::WOOD);
    for (double x : {-0.45 * W, 0.45 * W})
        for (double z : {-0.45 * D, 0.45 * D})
            s.seen(Vec3(x, -1.8, z), {0.25f, 3.4f, 0.25f}, wood.darkened(0.4f), P::WOOD);
    s.box(Vec3(0, H / 2, -D / 2), Vec3(W, H, T), wood, P::WOOD);
    for (double side : {-1.0, 1.0}) {
        s.box(Vec3(side * W / 2, H / 2, 0), Vec3(T, H, D), wood, P::WOOD);
        // Each piece reaches from 1.1 to 3.5 m off the middle, which leaves a doorway 2.2 m wide.
        s.box(Vec3(side * 2.3, H / 2, D / 2), Vec3(2.4, H, T), wood, P::WOOD);
        s.box(Vec3(side * W / 4, H + W / 4 * kRise, 0), Vec3(kThatch, 0.15, D + 0.8), thatch, P::FOLIAGE,
              Vec3(0, 0, -side * kSlope));
    }
    s.footprint(-W / 2 - 1, -D / 2 - 1, W / 2 + 1, D / 2 + 1);
    s.chest({1.8f, 0.1f, -2.7f});
    s.loot({-1.4f, 0.14f, 1.6f}, kKinds[i % 3]);
    if (i % 2 == 0) s.loot({1.4f, 0.14f, 1.2f}, "suporte");
}

// Its planks lie a finger lower than the floors that they run up to.
Site deck(const Site& world, const Walkway& it, double width) {
    constexpr Color wood{0.38f, 0.3f, 0.22f};
    constexpr double kBelow = 0.01, kSpan = 4;  // [m]
    const Vec3 from(it.from.x, ALDEIA_PISO, it.from.y), to(it.to.x, ALDEIA_PISO, it.to.y);
    const double length = glm::length(to - from);
    const Site s = world.within((from + to) * 0.5f, yaw_front(to - from));
    s.box(Vec3(0, -0.1 - kBelow, 0), Vec3(width, 0.2, length), wood, P::WOOD);
    // Whole spans, and at least one, since the posts divide by it: 46.6 m gives 11 spans and 12
    // pairs of posts, a plank of 1.6 m a pair at each end.
    const int spans = std::max(trunc_i(length / kSpan), 1);
    for (int i = 0; i <= spans; ++i)
        for (double x : {-1.0, 1.0})
            s.seen(Vec3(x * (width / 2 - 0.1), -1.6, length * (double(i) / spans - 0.5)), {0.18f, 3, 0.18f},
                   wood.darkened(0.35f), P::WOOD);
    s.footprint(-width / 2 - 0.4, -length / 2, width / 2 + 0.4, length / 2);
    return s;
}

// Up to the door from the ground under the water.
void gangplank(const Site& house) {
    constexpr double kEdge = 4, kRun = 6, kThick = 0.15;  // [m]
    // The drop is measured where the ramp ends, 10 m from the middle of the house, so its foot
    // fits the ground there and not the terrain in between.
    const double down = house.center.y - house.b.terrain_height(house.at(0, 0, kEdge + kRun));
    house.ramp(Vec3(0, -down - kThick, kEdge + kRun), 2.2, down, kRun, {0.38f, 0.3f, 0.22f});
    house.footprint(-1.5, kEdge, 1.5, kEdge + kRun);
}

void _barquinho(const Site& s) {
    constexpr Color wood{0.45f, 0.33f, 0.22f};
    // The hull reaches from 0.15 m under the water to 0.45 m above it.
    s.box({0, 0.15f, 0}, {1.8f, 0.6f, 5}, wood, P::WOOD);
    s.seen({0, 0.5f, 0}, {1.6f, 0.08f, 1.2f}, wood.lightened(0.15f), P::WOOD);
}

}  // namespace

// Both arguments are ignored, since the tables hold places on the map itself.
void Places::aldeia_alagada(Vec3, double) {
    const Site world(*this, Vec3(0), 0, true);
    _begin_group();
    for (int i = 0; i < std::ssize(ALDEIA_CASAS); ++i) {
        Site house = world.within(Vec3(ALDEIA_CASAS[i].x, ALDEIA_PISO, ALDEIA_CASAS[i].y), 0.7 * i + 0.2);
        house.indoors = true;
        _palafita(house, i);
        // Runs through the doorway at 3.5 m and past the floor's edge at 4 m.
        b.nav_links.push_back({house.at(0, 0.05, 2.2), house.at(0, 0.05, 4.7)});  // out onto its plank
        if (std::ranges::find(kDoorPlanks, i, &DoorPlank::house) == std::end(kDoorPlanks)) gangplank(house);
    }
    for (const Walkway& it : ALDEIA_PASSARELAS) {
        constexpr std::string_view kinds[] = {"suporte", "cura", "arma"};
        const Site s = deck(world, it, 2.2);
        // The x of the middle picks the loot, without its sign because a negative remainder would
        // index before the array: -92 gives 92 % 3 = 2, "arma".
        s.loot({0, 0.14f, 0}, kinds[std::abs(trunc_i(s.center.x)) % 3]);
    }
    for (const DoorPlank& it : kDoorPlanks) deck(world, it.way, 2);
    _end_group();
    for (Vec2 p : {Vec2(-60, 600), Vec2(5, 640), Vec2(50, 710)})
        _barquinho(world.within(Vec3(p.x, River::WATER_Y, p.y), 0.05 * p.x));
    world.sign("ALDEIA ALAGADA", Vec3(-37, ALDEIA_PISO + 3, 567), 1.2);
}

}  // namespace game
