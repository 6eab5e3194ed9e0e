// The quarry, the monastery and the vineyard.
#include "engine/base/exact.h"
#include "game/maps/places/belfry.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/builder/trees.h"

namespace game {

using P = Pattern;
using Map = MapBuilder;

// --- the quarry --------------------------------------------------------------------------------------------

// Out of the pit, on trestles, onto a heap.
void Places::conveyor(Vec3 from, Vec3 to) {
    constexpr Color belt{0.2f, 0.2f, 0.2f}, steel{0.62f, 0.5f, 0.2f}, gravel{0.5f, 0.48f, 0.44f};
    constexpr float kWide = 1.6f;
    // A frame at the world's origin, so that the points given to beam are world coordinates.
    const Site world(*this, Vec3(0));
    // The direction is taken in the plane, so from and to must not lie one above the other. right
    // is level and square to it, and serves to place rails and legs.
    const Vec3 way = normalise(flat(to - from)), right = glm::cross(way, kUp);
    world.beam(from, to, {kWide, 0.4f}, belt, P::METAL, true);
    for (float side : {-0.5f, 0.5f}) {
        const Vec3 aside = right * (side * (kWide + 0.12f));
        world.beam(from + aside, to + aside, {0.12f, 0.55f}, steel);
        // Shares of the belt's length where a pair of legs stands.
        for (float share : {0.22f, 0.42f, 0.62f, 0.8f, 0.97f}) {
            const Vec3 top = lerp(from, to, share) + aside;
            // Splayed outward by 0.25 m. Its height is then taken from the terrain under the foot
            // itself, not under the belt, and sunk by 0.2 m.
            Vec3 foot = top + right * (0.5f * side);
            foot.y = float(b.terrain_height(foot) - 0.2);
            // Near the pit's end the belt may run so low that there is no room for a leg.
            if (top.y - foot.y > 0.5) world.beam(foot, top, {0.16f, 0.16f}, steel);
        }
    }
    // The drums at both ends: the quarter turn lays the cylinder down, with its axis across the
    // belt.
    for (Vec3 end : {from, to})
        b.visual_cylinder(end, 0.34, kWide + 0.1, belt.lightened(0.15f),
                          {0, yaw_front(way), float(kTurn / 4)}, P::METAL);
    constexpr double kHeap = 2.5;  // [m]
    // Just past the belt's end. The cone's base is sunk 0.1 m, so its tip is 2.4 m up; the belt
    // that pedreira asks for ends 3 m above the ground, which on level terrain is above the heap.
    const Vec3 heap = to + way * 1.2f;
    _solid_cone(Vec3(heap.x, b.terrain_height(heap) + kHeap / 2 - 0.1, heap.z), 0.3, 3.2, kHeap, gravel,
                Vec3(0), P::ROCK);
}

// Puts the crane and rocks inside the rim and the office, shed, cars and containers outside it.
// The cars and containers come after the buildings, because their search asks for the footprints
// of these.
void Places::pedreira(Vec3 c, double r) {
    const double rim = 0.78 * r;
    const Site s(*this, c);
    auto around = [&](double angle, double away) {
        return Vec2(exact::cos(angle) * away, exact::sin(angle) * away);
    };
    s.on(rim + 4, -6, -kTurn / 4).house(Vec3(0), {8, 3.4f, 6}, Map::WALL_B, 0, P::by_color, {.doors = 1});

    const Site crane = s.on(-0.4 * rim, 0.3 * rim);
    constexpr double kBlock = 3;  // [m] its foot, down to the terrace below
    b.foundation(crane.center + Vec3(0, 0.5f, 0), 0, kBlock, kBlock, Map::CONCRETE.darkened(0.1f),
                 P::CONCRETE);
    crane.box({0, 9, 0}, {1.4f, 18, 1.4f}, Map::YELLOW, P::METAL);
    // The parts meet in height: the jib spans x from -2 to 14 at 17.2 m and above, the rope at x =
    // 12 runs from 17.5 down to 6.5, and the load hangs from there to 5.5.
    crane.seen({6, 17.6f, 0}, {16, 0.8f, 0.8f}, Map::YELLOW, P::METAL);
    crane.seen({12, 12, 0}, {0.05f, 11, 0.05f}, {0.15f, 0.15f, 0.15f});
    crane.box({12, 6, 0}, {1.6f, 1, 1.6f}, {0.3f, 0.3f, 0.3f});

    conveyor(s.ground(0, -2) + Vec3(0, 0.6f, 0), s.ground(0, -rim - 3) + Vec3(0, 3, 0));

    for (int i = 0; i < 10; ++i) {
        const double angle = b.rng.real() * kTurn;
        // An even draw of the distance, not of the area, so rocks lie denser toward the middle.
        const double away = b.rng.real(2, rim);
        const double size = b.rng.real(1.2, 2.4);
        const Vec2 p = around(angle, away);
        rock(b, s.ground(p.x, p.y) - Vec3(0, 0.3f, 0), size);
    }
    const Site shed = s.on(-(rim + 14), 0);
    shed.prop("galpao_industrial", Vec3(0));
    constexpr std::string_view kinds[] = {"arma", "suporte", "cura", "arma"};
    _model_spots(shed.center, 0, "galpao_industrial", 3, kinds);

    auto beside_others = [&](double angle, double away) {  // the conveyor's end, the office and the shed
        constexpr float kBelt = 5, kRoom = 3.6f;           // [m]
        auto is_free = [&] {
            const Vec2 p = around(angle, away);
            // The conveyor runs toward negative z at x = 0, so this strip is kept free by its
            // coordinates.
            if (p.y < 0 && std::abs(p.x) < kBelt) return false;
            for (int k = 0; k < 8; ++k)
                if (b.in_footprint(s.at(p.x, 0, p.y) + from_yaw_front(float(k * kTurn / 8)) * kRoom))
                    return false;
            return true;
        };
        // is_free reads the angle by reference, so each step of 0.15 rad tests a new spot at the
        // same distance. Forty steps make 6 rad, almost the whole circle; after that the last
        // angle is returned without a test.
        for (int tries = 0; tries < 40 && !is_free(); ++tries) angle += 0.15;
        return angle;
    };
    for (int i = 0; i < 3; ++i) {
        const double angle = b.rng.real() * kTurn;
        const double parked = beside_others(angle, rim + 6);
        const Vec2 p = around(parked, rim + 6);
        car(b, s.ground(p.x, p.y), parked + kTurn / 4);
        // Starts one radian on from the angle drawn, not from where the car ended up.
        const double stands = beside_others(angle + 1, rim + 9);
        const Vec2 q = around(stands, rim + 9);
        container(b, s.ground(q.x, q.y), stands);
    }
    s.sign("PEDREIRA", Vec3(rim + 4, 5.5, -6), 1.2);
}

// --- the monastery -----------------------------------------------------------------------------------------

void Places::mosteiro(Vec3 c, double r) {
    // The four wings stand round a court, their middles half away from it, or one metre more for
    // the chapel. With r = 40 half is 22, and the wings are 42, 34 and 28 m long.
    const double half = 0.55 * r;
    const Site s(*this, c);
    constexpr Color stone{0.84f, 0.8f, 0.7f};
    s.plane(Vec3(0), Vec2(2 * half + 10), Map::STONE.lightened(0.1f), 0.02, P::PEDRA_CHAO);
    s.house(Vec3(0, 0, -half), Vec3(2 * half - 2, 6, 7), stone, 0, P::STONE);
    s.house(Vec3(0, 0, half), Vec3(2 * half - 10, 3.2, 7), stone, kTurn / 2, P::STONE, {.pitched = true});
    s.house(Vec3(-half, 0, 0), Vec3(2 * half - 16, 3.2, 7), stone, kTurn / 4, P::STONE, {.pitched = true});
    const SiteHouse chapel = s.house(Vec3(half + 1, 0, 0), {10, 3.2f, 14}, stone.darkened(0.05f), -kTurn / 4,
                                     P::STONE, {.pitched = true, .doors = 1, .sem_moveis = true});
    // Takes the frame and the measures that house returned, so the furnishing follows the chapel's
    // turn.
    _church_inside(chapel, chapel.in.center, chapel.in.yaw, chapel.width, chapel.depth);

    const Vec3 tower(2 - half, 0, half - 2);
    const SiteHouse bells =
        s.house(tower, {5, 15, 5}, stone, kTurn / 8, P::STONE, {.ladder = true, .doors = 1});
    // Starts at 15 m, the top of the tower's walls; both numbers must change together.
    belfry(bells.in.within({0, 15, 0}), 2.3, stone);
    s.on(0, 0).cylinder(Vec3(0), 1.2, 0.9, stone, 14);
    for (int i = 0; i < 6; ++i)
        bush(b, s.at(5 * exact::cos(kTurn * i / 6), 0, 5 * exact::sin(kTurn * i / 6)), 1);
    for (float side : {4.0f, -4.0f}) tree(b, s({side, 0, -side}), 1, "alta");
}

// --- the vineyard ------------------------------------------------------------------------------------------

void Places::vinhedo(Vec3 c, double r) {
    const Site s(*this, c);
    const double yard = 0.45 * r;
    // The yard lies east of the vines. With r = 40 its earth reaches from x = 4 to 32, while the
    // rows run from -34 to 2.
    s.plane(Vec3(yard, 0, 0), Vec2(0.7 * r, 1.2 * r), Map::DIRT, 0.02, P::DIRT);
    s.house(Vec3(yard, 0, -0.3 * r), {11, 6, 9}, Map::WALL_B);
    const SiteHouse cellar = s.house(Vec3(yard, 0, 0.35 * r), {9, 3.2f, 7}, Map::BRICK, kTurn / 2, P::BRICK,
                                     {.pitched = true, .doors = 1, .sem_moveis = true});
    constexpr std::string_view stored[] = {"barril_vinho", "barril_vinho", "caixote"};
    _storage_inside(cellar, cellar.in.center, cellar.in.yaw, cellar.width, cellar.depth, stored);
    constexpr double kBarrel = 1;  // [m] with room beside it
    std::vector<Vec2> barrels;
    // A barrel too close to an earlier one is skipped after its three draws were made, so later
    // ones don't shift. The first attempt has nothing to collide with, so there is at least one
    // exploding barrel and at most two.
    for (int i = 0; i < 6; ++i) {
        const double x = b.rng.real(-5, 5);
        const double z = b.rng.real(-2, 2);
        const double turn = b.rng.real() * kTurn;
        const Vec2 at(x, z);
        if (std::ranges::any_of(barrels, [&](Vec2 other) { return glm::distance(other, at) < kBarrel; }))
            continue;
        barrels.push_back(at);
        s.prop(i < 2 ? "exploding_barrel" : "barril_vinho", yard + x, 0.05 * r + z, turn);
    }
    s.prop("mesa_piquenique", yard + 7, -0.3 * r + 6, 0.3);

    constexpr int kRows = 9;
    constexpr double kGap = 2;  // [m] between vines
    const double from = -0.85 * r, to = 0.05 * r;
    for (int row = 0; row < kRows; ++row) {
        // Spreads nine rows evenly over 1.4 r: for r = 40 from -28 to 28, 7 m apart.
        const double z = -0.7 * r + 1.4 * r * row / (kRows - 1);
        int vine = 0;
        // The counter is raised in the loop's head, so it also advances past vines left out at the
        // river, and the posts keep their distance of 6 m.
        for (double x = from; x < to; x += kGap, ++vine) {
            const Site foot = s.on(x, z);
            if (m.river.exists() && m.river.river_dist(foot.center) < m.river.river_bank + 1) continue;
            const double size = b.rng.real(0.55, 0.75);
            bush(b, foot.center, size);
            if (vine % 3 == 0) foot.seen({0, 0.8f, 0}, {0.1f, 1.6f, 0.1f}, Map::WOOD, P::WOOD);
        }
        // One straight wire for the whole row, 1.4 m above the ground at its middle.
        s.on((from + to) / 2, z)
            .seen({0, 1.4f, 0}, Vec3(to - from, 0.02, 0.02), {0.3f, 0.3f, 0.3f}, P::METAL);
    }
    car(b, s.ground(0.2 * r, 0.1 * r), 0.4);
}

// --- a tower to look out from, of villages -----------------------------------------------------------------

void Places::_watchtower(Vec3 p) {
    constexpr double kHigh = 7, kFar = 6;  // [m]; ground that differs by more is a ditch or a roof
    constexpr Color steel{0.4f, 0.4f, 0.42f};
    // Height of the terrain beside p, or p's own where the two differ by 6 m or more, so that a
    // leg doesn't reach down a ditch.
    auto ground = [&](double x, double z) {
        const double y = b.terrain_height(p + Vec3(x, 0, z));
        return std::abs(y - p.y) < kFar ? y : double(p.y);
    };
    // The highest of the four feet becomes the tower's zero. The other feet then lie at or below
    // it, and no leg starts under the ground that was measured.
    double top = -1e9;
    for (double x : {-1.6, 1.6})
        for (double z : {-1.6, 1.6}) top = std::max(top, ground(x, z));
    const Site s(*this, Vec3(p.x, top, p.z));
    for (double x : {-1.0, 1.0})
        for (double z : {-1.0, 1.0}) {
            const double foot = ground(1.6 * x, 1.6 * z) - top;
            // A leg reaches from its own foot to the floor: with foot = -1 it is 8 m long and its
            // middle lies at 3.
            s.box(Vec3(1.6 * x, (foot + kHigh) / 2, 1.6 * z), Vec3(0.25, kHigh - foot, 0.25), steel,
                  P::METAL);
            s.seen(Vec3(1.8 * x, kHigh + 1.4, 1.8 * z), {0.12f, 2.8f, 0.12f}, steel, P::METAL);
        }
    const Site floor = s.within(Vec3(0, kHigh, 0));
    floor.box({0, -0.15f, 0}, {4, 0.3f, 4}, Map::WOOD, P::WOOD);
    // Two pieces instead of one leave a gap of 1.4 m, where the ladder comes up. The other three
    // sides are closed.
    for (float x : {-1.35f, 1.35f}) floor.box({x, 0.5f, 1.95f}, {1.3f, 1, 0.12f}, Map::WOOD, P::WOOD);
    for (int side = 1; side < 4; ++side)
        floor.within(Vec3(0), side * kTurn / 4).box({0, 0.5f, 1.95f}, {4, 1, 0.12f}, Map::WOOD, P::WOOD);
    floor.box({0, 2.9f, 0}, {4.6f, 0.2f, 4.6f}, Map::ROOF, P::ROOF);
    const double foot = ground(0, 2.1) - top;
    // Its foot is measured at its own spot, and it ends 0.2 m above the floor.
    s.ladder(Vec3(0, foot, 2.1), kHigh + 0.2 - foot);
}

}  // namespace game
