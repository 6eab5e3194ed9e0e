// The castle: a walled square on its hill, with a tower at each corner, a keep and a hall. Its gate looks toward -x, where
// steps come up the slope. Stairs lead onto the walls, whose walk goes through all four towers.
#include "game/maps/places/castle.h"

#include "game/maps/places/site.h"
#include "game/worldkit/builder/trees.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr double CASTLE_H = 15, CASTLE_WALL_H = 9, CASTLE_WALL_T = 2.4;  // [m] half of the square; its walls
constexpr double kTower = 3.8, kTowerHigh = 18;                          // [m]
constexpr Color kOldWood{0.2f, 0.13f, 0.08f}, kIron{0.06f, 0.06f, 0.06f};

// s is put on the ground once, at the middle, and the walls, towers and houses all count their
// heights from there. c stays as it was given, for what has to find the ground of the slope point
// by point, such as the steps.
struct Castle {
    Site s;
    Vec3 c;  // of the hill

    void solid(const Site& in, Vec3 middle, Vec3 size, Color color = CASTLE_STONE,
               Vec3 turn = Vec3(0)) const {
        in.box(middle, size, color, P::CASTLE, turn);
    }
    void wall(Vec3 out) const;
    void gate(const Site& w, double length) const;
    void _stone_stair(const Site& foot, double width, double height, double run) const;
    void _castle_tower(Vec3 foot, bool roofed) const;
    void gate_tower(double z) const;
    void buildings() const;
    void yard() const;
    void _castle_stairway() const;
    void gibbet() const;
    void dead_trees() const;
};

// In the frame of a wall x runs along it and z outward, from the middle of its thickness.
void Castle::wall(Vec3 out) const {
    // The wall ends in the towers.
    constexpr double kLength = 2 * CASTLE_H - 7.2, T = CASTLE_WALL_T, H = CASTLE_WALL_H;
    constexpr int kSlots = 13;
    // The frame lies in the middle of the thickness, 13.8 m out, so the outer face is flush with
    // the 15 m square on whose corners the towers are centred.
    const Site w = s.within(out * float(CASTLE_H - T / 2), yaw_front(out));
    const bool has_gate = out.x < 0;
    if (has_gate)
        gate(w, kLength);
    else
        solid(w, Vec3(0, H / 2, 0), Vec3(kLength, H, T));
    // With thirteen slots the first and the last are even, so a high merlon stands at both ends.
    // They take up the outer edge from z = 0.65 on and leave about 1.8 m of the wall's top to walk
    // on.
    for (int i = 0; i < kSlots; ++i) {
        const double high = i % 2 ? 0.5 : 1.3;
        solid(w, Vec3(kLength * ((i + 0.5) / kSlots - 0.5), H + high / 2, 0.92),
              Vec3(kLength / kSlots, high, 0.55));
    }
    if (out.z != 0)  // these walls lead into the towers, past the last merlon
        for (double side : {-1.0, 1.0})
            s.b.nav_links.push_back({w.at(side * 10.9, H + 0.05, 0.1), w.at(side * 13, H + 0.05, 1.2)});
    if (has_gate) return;
    for (double x : {-7.5, 7.5})
        w.seen(Vec3(x, 6, T / 2 + 0.06), {1.4f, 5, 0.05f}, {0.35f, 0.03f, 0.04f}, P::AWNING);
}

void Castle::gate(const Site& w, double length) const {
    constexpr double kWide = 4.8, H = CASTLE_WALL_H, T = CASTLE_WALL_T;
    const double side = (length - kWide) / 2;
    for (double x : {-1.0, 1.0}) {
        // Of the 22.8 m of wall the gate takes 4.8, so each side is 9 m long with its middle at
        // 6.9.
        solid(w, Vec3(x * (kWide + side) / 2, H / 2, 0), Vec3(side, H, T));
        w.seen(Vec3(x * 3.5, 2.2, -1.3), {2.2f, 4.4f, 0.18f}, kOldWood, P::WOOD);  // an open leaf
    }
    // Spans 4.6 to 9 m in height and is 0.1 m wider than the opening on each side, so no seam
    // shows. The bars below hang from it down to 3.1 m.
    solid(w, {0, 6.8f, 0}, Vec3(kWide + 0.2, 4.4, T));
    for (int i = 0; i < 9; ++i)
        w.seen(Vec3(4.2 * (i / 8.0 - 0.5), 3.9, 0.9), {0.07f, 1.6f, 0.07f}, kIron, P::METAL);
    w.seen({0, 3.2f, 0.9f}, {4.8f, 0.08f, 0.08f}, kIron, P::METAL);
}

// Up along +z. One walks on a slope over the steps, and nobody hides inside of them.
void Castle::_stone_stair(const Site& foot, double width, double height, double run) const {
    // For the castle's walls this is 9 / 0.3 = 30 steps, each 14 / 30 = 0.47 m deep.
    const int steps = trunc_i(height / 0.3);
    for (int i = 0; i < steps; ++i) {
        const double z = run * (i + 0.5) / steps, below = i * height / steps, deep = run / steps + 0.02;
        foot.seen(Vec3(0, (i + 1) * height / steps / 2, z), Vec3(width, (i + 1) * height / steps, deep),
                  CASTLE_STONE.darkened(0.05f), P::CASTLE);
        // Fills the step only up to the top of the one before, so that its edge does not stick out
        // of the slope. The first step would get a box of no height and is left out.
        if (i > 0) foot.unseen(Vec3(0, below / 2, z), Vec3(width, below, deep), P::CASTLE);
    }
    // Its top lies about 0.24 m above the line through the back edges of the steps, between the
    // treads and their noses. The negative turn about x is what lifts the end at +z.
    foot.unseen(Vec3(0, height / 2 + 0.12, run / 2), Vec3(width, 0.2, exact::hypot(run, height)), P::CASTLE,
                {-float(exact::atan2(height, run)), 0, 0});
    constexpr double kLanding = 1.5;  // [m] from which one steps aside onto the wall
    // The top is at exactly the given height, so for a wall stair it is level with the walk.
    solid(foot, Vec3(0, height - 0.2, run + kLanding / 2), Vec3(width, 0.4, kLanding), CASTLE_DARK);
}

// Round, of fourteen segments. Its doors open to the yard, and above to both walls.
void Castle::_castle_tower(Vec3 foot, bool roofed) const {
    constexpr int kSegments = 14;
    // A piece is about 1.94 m wide. Fourteen of them make 27 m around a circle of 24 m, so
    // neighbours overlap and leave no slits. The width holds for this number of segments only and
    // has to change with kSegments.
    constexpr double kThick = 0.8, kWide = 2 * kTower * 0.2225209339563144 + 0.25;
    const Site t = s.within(foot);
    const double inward_x = foot.x > 0 ? -1 : 1, inward_z = foot.z > 0 ? -1 : 1;
    for (int k = 0; k < kSegments; ++k) {
        const double angle = kTurn * (k + 0.5) / kSegments, x = exact::cos(angle), z = exact::sin(angle);
        // With this yaw the z of a segment points away from the tower's middle, which is why the
        // dark slits below sit at positive z.
        const Site segment =
            t.within(Vec3(x * (kTower - kThick / 2), 0, z * (kTower - kThick / 2)), kTurn / 4 - angle);
        auto piece = [&](double low, double high) {
            solid(segment, Vec3(0, (low + high) / 2, 0), Vec3(kWide, high - low, kThick),
                  CASTLE_STONE.lightened(0.03f));
        };
        // Segments that face the yard diagonally begin above a door 2.7 m high. In the tower at
        // -x, -z those at 39 and 64 degrees score 0.99 and 0.94 and open, while the one at 13
        // degrees scores 0.85 and stays shut: the door is two segments wide.
        const double from = (x * inward_x + z * inward_z) / std::sqrt(2.0) > 0.93 ? 2.7 : 0;
        const bool on_wall =
            (std::abs(x) > 0.93 || std::abs(z) > 0.93) && (x * inward_x > 0 || z * inward_z > 0);
        if (on_wall) {
            // The two pieces leave a gap from 9 to 11.8 m, a doorway at the height of the wall's
            // walk.
            piece(from, CASTLE_WALL_H);
            piece(CASTLE_WALL_H + 2.8, kTowerHigh);
        } else {
            piece(from, kTowerHigh);
        }
        if (k % 3 == 1) segment.seen(Vec3(0, 13, kThick / 2 + 0.02), {0.18f, 1.1f, 0.04f}, {0, 0, 0});
        if (!roofed && k % 2 == 0) piece(kTowerHigh, kTowerHigh + 1.3);
    }
    // A floor leaves a hatch beside a ladder, which one climbs facing the floor. The next hatch lies a quarter turn on.
    constexpr double kSlab = 4.35, kLadder = 1.7;  // [m]
    // z points diagonally to the yard, so the lowest ladder stands at the back, opposite the door.
    const Site in = t.within(Vec3(0), yaw_front(Vec3(inward_x, 0, inward_z)));
    for (int storey = 0; storey < (roofed ? 1 : 2); ++storey) {
        // Without the quarter turn the foot of the upper ladder would be right over the lower
        // hatch, where there is no floor.
        const Site level = in.within(Vec3(0, storey * CASTLE_WALL_H, 0), storey * kTurn / 4);
        // The slab ends at z = -1.63 and the ring begins 3 m out, which leaves the hatch for the
        // ladder at -1.7. The corners at +z are 3.77 m from the middle, so they end within the
        // ring. The top is at 9 m, level with the walls.
        solid(level, Vec3(0, CASTLE_WALL_H - 0.15, 0.55), Vec3(1.2 * kSlab, 0.3, kSlab), CASTLE_DARK);
        level.ladder(Vec3(0, 0, -kLadder), CASTLE_WALL_H + 0.3, kTurn / 2);
    }
    if (roofed) {
        solid(t, Vec3(0, kTowerHigh - 0.15, 0), Vec3(1.6 * kTower, 0.3, 1.6 * kTower), CASTLE_DARK);
        _cone(t, Vec3(0, kTowerHigh, 0), kTower + 0.6, 2.6 * kTower, CASTLE_ROOF);
    }
    for (double level : {0.1, CASTLE_WALL_H + 0.1}) in.chest(Vec3(0, level, 0.9), -in.yaw).inside = true;
}

void Castle::gate_tower(double z) const {
    const Site t = s.within(Vec3(-15.4, 0, z));
    // With 4.8 m to its middle and a radius of 2.5 it comes to 2.3 m from the axis of the gate,
    // just over the edge of the opening at 2.4.
    t.cylinder(Vec3(0), 2.5, 14, CASTLE_STONE, 12, P::CASTLE);
    _cone(t, {0, 14, 0}, 3, 7.5, CASTLE_ROOF);
    t.lamp({-2.8f, 4.2f, 0}, "vela");
    t.seen({-2.6f, 4, 0}, {0.15f, 0.6f, 0.15f}, {0.15f, 0.1f, 0.05f}, P::WOOD, {0, 0, 0.4f});
}

void Castle::buildings() const {
    constexpr int kAll = 8;  // storeys
    const BuildingOptions bare{
        .plain = true, .pitched = false, .ladder = false, .doors = 1, .moveis_ate = kAll};
    const SiteHouse keep = s.house({5, 0, -1}, Vec3(8, kAll * Map::FLOOR_H, 9), CASTLE_STONE.darkened(0.1f),
                                   -kTurn / 4, P::CASTLE, bare);
    // roof_y has the height of the castle's ground in it, which within would add again, so it is
    // taken off here. At (8, -3.6) the turret just fits into a corner of the keep, which the
    // quarter turn makes 9 m long in x and 8 m in z.
    const Site turret = s.within(Vec3(8, keep.roof_y - s.center.y, -3.6));
    turret.cylinder(Vec3(0), 1.4, 1, CASTLE_STONE, 10, P::CASTLE);
    _cone(turret, {0, 1, 0}, 1.6, 6, CASTLE_ROOF);
    for (int i = 0; i < 4; ++i) {  // a lamp of iron in every other storey
        const Site ring = s.within(Vec3(5, 2.2 + 6 * i, -1));
        ring.seen_cylinder({0, -0.1f, 0}, 0.32, 0.05, kIron, P::METAL, 10);
        ring.seen({0, 0.3f, 0}, {0.03f, 0.8f, 0.03f}, kIron, P::METAL);
        ring.lamp(Vec3(0), "vela");
    }
    s.house({-2, 0, 6.6f}, {12, 7, 6}, CASTLE_STONE, kTurn / 2, P::CASTLE, bare);
}

void Castle::yard() const {
    const Site well = s.within({-6, 0, -5});
    well.cylinder(Vec3(0), 1.3, 0.9, CASTLE_STONE, 12, P::CASTLE);
    well.seen_cylinder({0, 0.92f, 0}, 1, 0.04, {0.02f, 0.02f, 0.03f});
    for (float x : {-1.1f, 1.1f}) well.seen({x, 1.8f, 0}, {0.15f, 1.8f, 0.15f}, kOldWood, P::WOOD);
    well.seen({0, 2.7f, 0}, {2.5f, 0.15f, 0.15f}, kOldWood, P::WOOD);
    for (int i = 0; i < 3; ++i)
        s.box(Vec3(-11.9 + 1.1 * i, 0.3, 6.5), {0.75f, 0.55f, 2}, {0.16f, 0.1f, 0.07f}, P::WOOD,
              Vec3(0, 0.1 * i, 0));
    for (Vec3 p : {Vec3(-9, 0.1f, -9), Vec3(-9, 0.1f, 9), Vec3(0, 0.1f, -9), Vec3(6, 0.1f, 4.2f)}) s.chest(p);
}

// --- the hill ----------------------------------------------------------------------------------------------

void Castle::_castle_stairway() const {
    constexpr double kStep = 0.7, kFirst = 16;
    solid(s, {-17.5f, -0.2f, 0}, {4, 0.5f, 7}, CASTLE_DARK);
    const Site hill(s.places, c);
    // Makes 78 steps, the last one 69.9 m out. On this side castle_hill carries the foot of the
    // slope beyond CASTLE_FOOT_R, to about 69.3 m, so the flight has to go on past 66.
    const int steps = trunc_i((1.08 * CASTLE_FOOT_R - kFirst) / kStep);
    for (int i = 0; i < steps; ++i) {
        const double x = -kFirst - kStep * i;
        // Only 0.08 m shows at the middle of a step; the rest is sunk, so that no gap opens on the
        // downhill side.
        hill.on(x, 0).seen({0, 0.08f - 0.5f, 0}, {0.75f, 1, 4.2f}, CASTLE_DARK.lightened(0.05f), P::CASTLE);
        if (i % 4 == 0)
            for (double z : {-2.4, 2.4}) solid(hill.on(x, z), {0, 0.35f, 0}, {2.8f, 0.9f, 0.45f});
        // Passes at steps 9, 27, 45 and 63, so there are four lamps.
        if (i % 18 != 9) continue;
        const Site lamp = hill.on(x, 3.2);
        lamp.seen({0, 1.3f, 0}, {0.1f, 2.6f, 0.1f}, {0.1f, 0.1f, 0.1f}, P::METAL);
        lamp.lamp({0, 2.8f, 0}, "vela");
        const Site stakes = hill.on(x, -3.4);
        for (int k = -1; k <= 1; ++k)
            stakes.seen(Vec3(0.5 * k, 1.4, 0.3 * k), {0.12f, 2.8f, 0.12f}, {0.22f, 0.15f, 0.09f}, P::WOOD,
                        Vec3(0.1 * k, 0, 0.12));
    }
}

void Castle::gibbet() const {
    const Site it = s.within({-19, 0, 5});
    it.seen({0, 2.5f, 0}, {0.25f, 5, 0.25f}, kOldWood, P::WOOD);
    it.seen({0, 4.9f, -0.9f}, {0.2f, 0.2f, 2}, kOldWood, P::WOOD);
    const Site cage = it.within({0, 0, -1.7f});
    cage.seen({0, 4.5f, 0}, {0.05f, 0.7f, 0.05f}, kIron, P::METAL);  // its chain
    for (int i = 0; i < 8; ++i) {
        const double angle = kTurn * i / 8;
        cage.seen(Vec3(0.45 * exact::cos(angle), 3.4, 0.45 * exact::sin(angle)), {0.04f, 1.6f, 0.04f}, kIron,
                  P::METAL);
    }
    for (float y : {2.6f, 4.2f}) cage.seen({0, y, 0}, {1, 0.05f, 1}, kIron, P::METAL);
}

void Castle::dead_trees() const {
    constexpr uint64_t kSeed = 666;
    // Its own draws keep the trees the same whatever else has drawn before. The angle is drawn
    // before the test and the rest after it, so a wider gap for the steps changes the trees that
    // follow too.
    Rng own(kSeed);
    for (int i = 0; i < 34; ++i) {
        const double angle = own.real() * kTurn;
        if (std::abs(angle - kTurn / 2) < 0.25) continue;  // the steps
        const double away = own.real(CASTLE_TOP_R + 3, CASTLE_FOOT_R - 2);
        const double size = own.real(0.7, 1.15);
        const Vec3 p = c + Vec3(exact::cos(angle) * away, 0, exact::sin(angle) * away);
        tree(s.b, p, size, i % 3 ? "seca" : "seco");
    }
}

}  // namespace

void _cone(const Site& s, Vec3 base, double radius, double height, Color color) {
    // The caller gives the foot of the cone, but _solid_cone is handed the middle, hence the half
    // height.
    s.places._solid_cone(s(base + Vec3(0, height / 2, 0)), 0, radius, height, color, Vec3(0), P::SLATE, 14);
}

void _fog_volume(MapBuilder& b, Vec3 center, Vec3 size, double density) {
    b.fogs.push_back({center, size, {0.7f, 0.72f, 0.75f}, float(density)});
}

void Places::castelo(Vec3 c, double) {
    const Castle it{Site(*this, c).on(0, 0), c};
    const Site& s = it.s;
    _begin_group();
    s.plane(Vec3(0), Vec2(2 * CASTLE_H), CASTLE_DARK.lightened(0.25f), 0.04, P::PEDRA_CHAO);
    for (Vec3 out : {Vec3(-1, 0, 0), Vec3(1, 0, 0), Vec3(0, 0, -1), Vec3(0, 0, 1)}) it.wall(out);
    // Each flight runs along the inner face of a wall: up +z beside the one at +x, then toward -x
    // and +x beside those at +z and -z. They climb from near a corner, and the gate's wall has
    // none.
    it._stone_stair(s.within({11.5f, 0, -11.1f}), 2, CASTLE_WALL_H, 14);
    it._stone_stair(s.within({11.1f, 0, 11.5f}, -kTurn / 4), 2, CASTLE_WALL_H, 14);
    it._stone_stair(s.within({-11.1f, 0, -11.5f}, kTurn / 4), 2, CASTLE_WALL_H, 14);
    for (double x : {-CASTLE_H, CASTLE_H})
        for (double z : {-CASTLE_H, CASTLE_H}) it._castle_tower(Vec3(x, 0, z), x > 0);
    for (double z : {-4.8, 4.8}) it.gate_tower(z);
    it.buildings();
    it.yard();
    it._castle_stairway();
    it.gibbet();
    it.dead_trees();
    _fog_volume(b, c + Vec3(0, CASTLE_HILL / 2, 0),
                Vec3(2.2 * CASTLE_FOOT_R, CASTLE_HILL + 14, 2.2 * CASTLE_FOOT_R), 0.012);
    s.sign("CASTELO", {-16, 12.5f, 0}, 2.5);
    _end_group();
}

}  // namespace game
