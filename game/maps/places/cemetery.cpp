// The cemetery: rows of old graves within an iron fence, crossed by two paths, with a mausoleum in each corner. It has its own
// draws, so that it is the same wherever it stands.
#include "engine/base/exact.h"
#include "game/maps/places/castle.h"
#include "game/maps/places/iron_fence.h"
#include "game/maps/places/site.h"
#include "game/worldkit/builder/trees.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr double kHalfX = 28, kHalfZ = 22;  // [m]
constexpr double kGate = 2;                 // [m] half of it, to the middle of its pillars
constexpr Color kIron{0.06f, 0.06f, 0.07f};
constexpr Vec2 MAUSOLEUMS[] = {{-20, -15}, {19, -15}, {-20, 15}, {19, 15}};

// --- graves ------------------------------------------------------------------------------------------------

// On a stone that is turned about its middle.
void round_top(const Site& s, Vec3 tilt, Color stone) {
    const Mat3 turned = from_yaw(float(s.yaw)) * from_euler(tilt);
    const Transform lying{turned * from_euler({float(kTurn / 4), 0, 0}),
                          s.center + turned * Vec3(0, 0.42f, 0)};
    s.b._add_part(MapForm::cylinder(0.35, 0.35, 0.17, 12), lying, s.b.material_of(stone, P::CONCRETE, true));
}

// `head` is where the headstone stands, `out` the way from the grave to it along z.
void headstone(const Site& head, uint32_t kind, Vec3 tilt, Color stone, double out) {
    auto solid = [&](double y, Vec3 size, Vec3 turn) {
        head.box(Vec3(0, y, 0), size, stone, P::CONCRETE, turn);
    };
    switch (kind) {
        case 2:
            solid(0.42, {0.7f, 0.84f, 0.17f}, tilt);
            round_top(head.within({0, 0.42f, 0}), tilt, stone);
            break;
        case 3:
            solid(0.75, {0.14f, 1.5f, 0.14f}, tilt);
            head.seen({0, 1.1f, 0}, {0.7f, 0.13f, 0.13f}, stone, P::CONCRETE, tilt);
            break;
        case 4:
            solid(0.25, {0.7f, 0.5f, 0.7f}, Vec3(0));
            solid(1.4, {0.38f, 1.8f, 0.38f}, Vec3(0));
            _cone(head, {0, 2.3f, 0}, 0.3, 0.45, stone);
            break;
        case 5:
            solid(0.25, {0.75f, 0.5f, 0.18f}, Vec3(0));
            // The broken-off part lies toward the grave, hence the minus before out.
            head.seen(Vec3(0.2, 0.1, -0.45 * out), {0.75f, 0.15f, 0.5f}, stone, P::CONCRETE, {0, 0.4f, 0.1f});
            break;
        // Leans by 0.35 rad, about 20 degrees, over the grave, whichever side the headstone is on.
        case 6: solid(0.45, {0.7f, 0.95f, 0.17f}, Vec3(-0.35 * out, tilt.y, 2 * tilt.z)); break;
        default: solid(0.5, {0.75f, 1, 0.18f}, tilt);
    }
}

void open_grave(const Site& s) {
    s.plane(Vec3(0), {0.95f, 1.9f}, {0.015f, 0.012f, 0.01f}, 0.04, P::PLAIN);
    s.seen({1, 0.3f, 0}, {0.8f, 0.6f, 1.6f}, Map::DIRT.darkened(0.2f), P::DIRT, {0, 0, 0.3f});
    s.seen({1.1f, 0.95f, 0.4f}, {0.05f, 1.1f, 0.05f}, {0.25f, 0.17f, 0.1f}, P::WOOD, {0.2f, 0, -0.25f});
}

// All six draws come before the first branch, so a grave uses the same number whatever it turns
// out to be. They stand in separate statements because C++ leaves the order of evaluation among
// the arguments of a call open.
void _grave(const Site& s, Rng& rr, bool face_neg) {
    const Color stone = Color{0.42f, 0.41f, 0.39f}.darkened(0.35f * float(rr.real()));
    const double x = rr.real(-0.12, 0.12);
    const double y = rr.real(-0.15, 0.15);
    const double z = rr.real(-0.1, 0.1);
    const uint32_t kind = rr.u32() % 7;
    const double cover = rr.real();
    const double out = face_neg ? -1 : 1;
    // A plain slab is 0.375 m wide to each side, so a tilt of 0.1 lifts a corner by about 0.04 m,
    // which this hides.
    constexpr double kSunk = 0.06;  // [m] leaning stones stand on no corner
    headstone(s.within(Vec3(0, -kSunk, 0.95 * out)), kind, Vec3(x, y, z), stone, out);
    // Half of the graves get a mound, 38 in 100 a slab, and the remaining 12 stand open.
    if (cover < 0.5)
        s.seen({0, 0.08f, 0}, {0.9f, 0.22f, 1.8f}, Map::DIRT.darkened(0.25f), P::DIRT, Vec3(0, 0.3 * y, 0));
    else if (cover < 0.88)
        s.box({0, 0.12f, 0}, {1, 0.24f, 2}, stone.lightened(0.05f), P::CONCRETE);
    else
        open_grave(s);
}

void rows_of_graves(const Site& s, Rng& rr) {
    for (double x = -25.5; x < 26; x += 3)
        for (double z = -19.8; z < 20.2; z += 2.7) {
            // Drawn before the spot is tested for a path, so even spots on a path use up a draw.
            const double aside = rr.real(-0.3, 0.3);
            const Vec3 p(x + aside, 0, z);
            if (std::abs(z) < 2.3 || std::abs(x) < 2.2) continue;  // a path
            if (rr.real() < 0.12) continue;
            const bool taken = std::ranges::any_of(
                MAUSOLEUMS, [&](Vec2 it) { return std::abs(p.x - it.x) < 4 && std::abs(p.z - it.y) < 4.5f; });
            // In both halves of the cemetery the headstones stand at the end nearer to the middle
            // path: z > 0 turns them toward -z.
            if (!taken && glm::length(p) >= 3) _grave(s.on(p.x, p.z), rr, z > 0);
        }
}

// --- what stands among them --------------------------------------------------------------------------------

// Its door is at +z.
void _mausoleum(Site s) {
    const Color stone = CASTLE_STONE.lightened(0.12f);
    auto solid = [&](Vec3 middle, Vec3 size) { s.box(middle, size, stone, P::STONE); };
    solid({0, 0.15f, 0}, {4.6f, 0.3f, 5.6f});
    solid({0, 2, -2.3f}, {4, 3.4f, 0.4f});
    for (float side : {-1.0f, 1.0f}) {
        solid({side * 1.8f, 2, 0}, {0.4f, 3.4f, 5});
        // Reaches from 0.7 to 2 m on each side and leaves a doorway 1.4 m wide. The lintel below
        // overlaps both by 0.05 m and starts at 3.1 m.
        solid({side * 1.35f, 2, 2.3f}, {1.3f, 3.4f, 0.4f});
        solid({side * 2.1f, 1.7f, 3}, {0.35f, 4, 0.35f});  // a column, into the ground
        // Each half of the roof falls outward. Their inner ends cross by a few centimetres over
        // the middle, so the ridge is closed.
        s.box({side * 1.1f, 4.3f, 0.25f}, {2.4f, 0.2f, 6.2f}, CASTLE_ROOF.lightened(0.1f), P::STONE,
              {0, 0, -side * 0.3f});
    }
    solid({0, 3.45f, 2.3f}, {1.5f, 0.7f, 0.4f});
    solid({0, 3.85f, 0.25f}, {4.5f, 0.3f, 6.2f});
    s.box({0, 0.75f, -0.6f}, {1, 0.9f, 2.2f}, stone.darkened(0.2f), P::STONE);
    s.indoors = true;
    s.chest({0, 0.35f, 1.5f});
    s.footprint(-2.4, -2.9, 2.4, 3.3);
}

void _angel(const Site& s) {
    constexpr Color stone{0.5f, 0.5f, 0.48f};
    s.box({0, 0.6f, 0}, {1.1f, 1.2f, 1.1f}, stone.darkened(0.15f), P::CONCRETE);
    s.seen_cylinder({0, 2, 0}, 0.3, 1.6, stone, P::CONCRETE, 10);
    s.seen_cylinder({0, 1.45f, 0}, 0.42, 0.5, stone, P::CONCRETE, 10);
    s.seen({0, 3, 0.08f}, {0.3f, 0.34f, 0.3f}, stone, P::CONCRETE, {0.5f, 0, 0});
    for (float side : {-1.0f, 1.0f})
        s.seen({side * 0.45f, 2.45f, -0.25f}, {0.7f, 1.4f, 0.07f}, stone.lightened(0.05f), P::CONCRETE,
               {0.15f, side * 0.5f, side * 0.25f});
}

void lantern(const Site& s) {
    s.seen({0, 1.1f, 0}, {0.09f, 2.2f, 0.09f}, kIron, P::METAL);
    s.b.glowing_box(s({0, 2.35f, 0}), {0.3f, 0.38f, 0.3f}, {0.95f, 0.6f, 0.25f});
    s.lamp({0, 2.4f, 0}, "vela");
}

// --- the fence ---------------------------------------------------------------------------------------------

// In the frame of a side x runs along it. The sides with a gate leave it open between its pillars.
void fence_side(const Site& side, IronFence& fence, double length, bool has_gate) {
    constexpr double kApart = 0.25, kPiece = 3;
    constexpr int kPost = 10;  // every so many bars
    // 56 m make 224 gaps and 44 m make 176. The loop runs to count inclusive, for a bar at both
    // ends.
    const int count = round_i(length / kApart);
    for (int i = 0; i <= count; ++i) {
        const double x = -length / 2 + kApart * i;
        // Drops the bars up to 1.75 m from the middle and keeps those at 2 m, which end up inside
        // the pillars.
        if (has_gate && std::abs(x) < 1.8) continue;
        if (i % kPost == 0)
            side.on(x, 0).box({0, 1, 0}, {0.14f, 2, 0.14f}, kIron, P::METAL);
        else
            fence.bar(side.ground(x, 0), 0.02, 1.8, 4);
    }
    // half is the length of fence on one side of the middle: 20 m beside a gate, 28 without one,
    // where both parts meet at 0.
    const double open = has_gate ? kGate : 0, half = length / 2 - open;
    for (double s : {-1.0, 1.0}) {
        const Site rail = side.on(s * (open + half / 2), 0);
        for (double y : {0.3, 1.6}) rail.seen(Vec3(0, y, 0), Vec3(half, 0.05, 0.05), kIron, P::METAL);
        // Short pieces follow the ground, as each takes its height at its own middle. The last one
        // is cut to fit: 20 m make six of 3 and one of 2.
        for (double done = 0; done < half; done += kPiece) {
            const double piece = std::min(kPiece, half - done);
            const Vec3 middle = side.ground(s * (open + done + piece / 2), 0) + Vec3(0, 0.9f, 0);
            // Reaches from 0.4 m below the ground to 2.2 above it, so that a slope opens no gap
            // underneath.
            fence.solid(middle, Vec3(piece, 2.6, 0.12), side.yaw);
        }
    }
}

}  // namespace

// Makes the body on the first call and returns the same one from then on, so all cemeteries share
// it.
MapBody& Places::_cemetery_fence() {
    if (!_fence_body) _fence_body = &IronFence::body_of(b);
    return *_fence_body;
}

void Places::cemiterio(Vec3 c, double) {
    constexpr uint64_t kSeed = 1313;
    // Angels, graves and trees share these draws in this order. A draw added to one of them
    // changes all that come after it.
    Rng rr(kSeed);
    const Site s = Site(*this, flat(c)).on(0, 0);
    _begin_group();
    const Color earth = Map::DIRT.darkened(0.1f);
    s.plane(Vec3(0), Vec2(2 * kHalfX, 2.6), earth, 0.035, P::DIRT);
    s.plane(Vec3(0), Vec2(2.2, 2 * kHalfZ), earth, 0.032, P::DIRT);

    IronFence fence(b, _cemetery_fence());
    for (double z : {-kHalfZ, kHalfZ}) fence_side(s.within(Vec3(0, 0, z)), fence, 2 * kHalfX, false);
    // The gates are in the sides at -x and +x, at the ends of the broad path along x. Between the
    // pillars 3.3 m stay open.
    for (double x : {-kHalfX, kHalfX}) {
        fence_side(s.within(Vec3(x, 0, 0), kTurn / 4), fence, 2 * kHalfZ, true);
        for (double z : {-kGate, kGate}) {
            const Site pillar = s.on(x, z);
            pillar.box({0, 1.4f, 0}, {0.7f, 2.8f, 0.7f}, CASTLE_STONE, P::STONE);
            pillar.seen({0, 2.95f, 0}, {0.85f, 0.3f, 0.85f}, CASTLE_STONE.lightened(0.05f), P::STONE);
        }
    }
    // Comes after all four sides have handed their bars and solids to the fence.
    fence.place(kIron);

    // The door is at +z, so those at z > 0 get half a turn to face the middle. They have to stand
    // before the trees are placed, which ask in_footprint.
    for (Vec2 p : MAUSOLEUMS) _mausoleum(s.on(p.x, p.y, p.y > 0 ? kTurn / 2 : 0));
    for (Vec2 p : {Vec2(-8, -6), Vec2(8, 6), Vec2(0, 0)}) _angel(s.on(p.x, p.y, rr.real() * kTurn));
    rows_of_graves(s, rr);
    // Gives at most nine trees, as a spot near the middle path or in a footprint is dropped
    // without another try.
    for (int i = 0; i < 9; ++i) {
        const double x = rr.real(-26, 26);
        const double z = rr.real(-20, 20);
        if (std::abs(z) < 3) continue;
        const double size = rr.real(0.6, 1);
        if (const Vec3 p = s.ground(x, z); !b.in_footprint(p)) tree(b, p, size, "seca");
    }
    for (Vec2 p :
         {Vec2(-27, 1.6f), Vec2(27, -1.6f), Vec2(-10, 1.6f), Vec2(10, -1.6f), Vec2(0, 10), Vec2(0, -10)})
        lantern(s.on(p.x, p.y));
    // Reaches 8.4 m past the fence in x and 6.6 m in z, and from 1.5 m below the ground to 5.5
    // above it.
    _fog_volume(b, s.at(0, 2, 0), Vec3(2.6 * kHalfX, 7, 2.6 * kHalfZ), 0.03);
    s.sign("CEMITERIO", {-28.6f, 4.2f, 0}, 1.6);
    _end_group();
}

}  // namespace game
