// The big farm: a red barn, a silo that is seen from afar, and animals in their pens.
#include "engine/base/exact.h"
#include "game/maps/places/site.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

// Both ends get a post, and spans is at least 1, so a stretch shorter than 2 m doesn't divide by
// zero. 5 m gives 2 spans and posts 2.5 m apart.
void _fence(const Site& s, Vec3 from, Vec3 to) {
    constexpr double kSpan = 2;  // [m]
    const Vec3 way = to - from;
    const int spans = std::max(trunc_i(glm::length(way) / kSpan), 1);
    for (int i = 0; i <= spans; ++i)
        s.box(lerp(from, to, float(i) / float(spans)) + Vec3(0, 0.6f, 0), {0.15f, 1.2f, 0.15f},
              Map::WOOD.darkened(0.15f), P::WOOD);
    for (float height : {0.45f, 0.95f})
        s.beam(from + Vec3(0, height, 0), to + Vec3(0, height, 0), {0.06f, 0.12f}, Map::WOOD, P::WOOD, true);
}

// cylinder() counts from its foot and ring() from its middle. The bands reach 7 cm past the wall
// of radius 3, or they would be hidden in it.
void silo(const Site& s) {
    constexpr Color band{0.5f, 0.5f, 0.52f}, steps{0.3f, 0.3f, 0.31f};
    auto ring = [&](double middle, double radius, double height, Color color) {
        s.seen_cylinder(Vec3(0, middle, 0), radius, height, color, P::METAL, 14);
    };
    s.cylinder(Vec3(0), 3, 14, {0.7f, 0.7f, 0.72f}, 14, P::METAL);
    s.cylinder({0, 14, 0}, 3.1, 1.2, {0.6f, 0.6f, 0.62f}, 14, P::METAL);
    for (int k = 0; k < 9; ++k) ring(1.4 + 1.45 * k, 3.07, 0.09, band);
    ring(0.5, 3.04, 1, {0.42f, 0.26f, 0.16f});
    // Four shrinking discs make the dome. Each is 0.34 high but only 0.32 above the last, so no
    // gap shows between them.
    constexpr double kDiscs[] = {2.9, 2.3, 1.5, 0.6};
    for (int k = 0; k < 4; ++k)
        s.cylinder(Vec3(0, 15.18 + 0.32 * k, 0), kDiscs[k], 0.34, {0.55f, 0.55f, 0.57f}, 14, P::METAL);
    for (float x : {-0.22f, 0.22f}) s.seen({x, 7.6f, 3.12f}, {0.05f, 15.2f, 0.05f}, steps, P::METAL);
    for (int k = 0; k < 30; ++k)
        s.seen({0, 0.6f + 0.5f * float(k), 3.12f}, {0.44f, 0.04f, 0.04f}, steps, P::METAL);
}

void wind_pump(const Site& s) {
    constexpr Color steel{0.55f, 0.55f, 0.57f};
    constexpr float kLean = 0.08f, kLeg = 0.9f;
    // The place given is the middle of a leg, 0.54 m out. The lean of 0.072 rad moves its ends by
    // about 0.4 m over half its height, so the feet stand 0.94 m out and the tops 0.14.
    for (float x : {-kLeg, kLeg})
        for (float z : {-kLeg, kLeg})
            s.box({0.6f * x, 5.5f, 0.6f * z}, {0.12f, 11, 0.12f}, steel, P::METAL,
                  {-z * kLean, 0, x * kLean});
    s.seen({0, 11.2f, 0.2f}, {0.5f, 0.5f, 1}, steel, P::METAL);
    for (int i = 0; i < 12; ++i) {
        const double angle = kTurn * i / 12;
        // A blade is long along y, so the one at a quarter turn, straight up, must get a turn of
        // 0; hence angle less kTurn / 4.
        s.seen(Vec3(1.1 * exact::cos(angle), 11.2 + 1.1 * exact::sin(angle), 0.75), {0.35f, 1.7f, 0.03f},
               {0.75f, 0.75f, 0.78f}, P::METAL, Vec3(0, 0, angle - kTurn / 4));
    }
}

void tractor(const Site& s) {
    constexpr Color green{0.2f, 0.5f, 0.2f}, dark{0.15f, 0.15f, 0.15f}, tyre{0.07f, 0.07f, 0.07f};
    s.box({0, 1, 0}, {1.8f, 1.2f, 3}, green, P::PAINT);
    s.box({0, 1.9f, 0.5f}, {1.4f, 1, 1.2f}, dark, P::METAL);
    for (float side : {-1.0f, 1.0f}) {
        auto wheel = [&](float z, float radius, float width) {
            // Puts the inner face at 0.88 m for either width, 2 cm inside the body's side at 0.9.
            // The hub is moved 2 cm out, or it would vanish in the tyre.
            const float x = side * (0.88f + width / 2);
            s.seen_cylinder({x, radius, z}, radius, width, tyre, P::by_color, 16, {0, 0, float(kTurn / 4)});
            s.seen_cylinder({x + side * 0.02f, radius, z}, radius * 0.5, width, Map::YELLOW, P::PAINT, 12,
                            {0, 0, float(kTurn / 4)});
        };
        wheel(0.85f, 0.8f, 0.42f), wheel(-1.05f, 0.5f, 0.3f);
    }
    s.seen_cylinder({0.5f, 1.95f, -0.9f}, 0.05, 0.9, dark, P::METAL, 8);
}

// The pen is recorded with yaw 0, so the site given must not be turned. The side at +z is fenced
// in two stretches with 3 m left open between them.
void pen(const Site& s, Vec2 size, std::string_view kind) {
    constexpr float kGate = 1.5f;  // [m] half of it, in the side at +z
    const float x = size.x / 2, z = size.y / 2;
    _fence(s, {-x, 0, -z}, {x, 0, -z});
    _fence(s, {x, 0, -z}, {x, 0, z});
    _fence(s, {x, 0, z}, {kGate, 0, z});
    _fence(s, {-kGate, 0, z}, {-x, 0, z});
    _fence(s, {-x, 0, z}, {-x, 0, -z});
    s.box({0, 0.3f, -0.3f * size.y}, {2.4f, 0.6f, 0.7f}, Map::WOOD, P::WOOD);
    s.footprint(-x, -z, x, z);
    s.places.found.animal_pens.push_back({.center = s.center, .half = size * 0.5f, .yaw = 0, .kind = kind});
}

}  // namespace

// Places are shares of r but sizes are fixed, so a small r brings things closer together without
// shrinking them.
void Places::fazenda_grande(Vec3 c, double r) {
    const Site s(*this, c), barn = s.on(-0.4 * r, -0.45 * r, kTurn / 4);
    constexpr std::string_view kept[] = {"arma", "cura", "suporte"};
    barn.prop("celeiro_madeira", Vec3(0));
    _model_spots(barn.center, barn.yaw, "celeiro_madeira", 2, kept);
    silo(s.within(Vec3(-0.05 * r, 0, -0.62 * r)));
    s.house(Vec3(0.5 * r, 0, -0.4 * r), {10, 6, 8}, {0.93f, 0.9f, 0.82f}, kTurn / 2, P::PLASTER,
            {.pitched = true});
    wind_pump(s.within(Vec3(0.75 * r, 0, 0.55 * r)));
    pen(s.within(Vec3(-0.35 * r, 0, 0.35 * r)), {16, 12}, "vaca");
    pen(s.within(Vec3(0.2 * r, 0, 0.45 * r)), {10, 9}, "porco");
    pen(s.within(Vec3(0.1 * r, 0, -0.05 * r)), {8, 7}, "galinha");

    tractor(s.within(Vec3(0.45 * r, 0, 0.05 * r), 0.4));
    for (int i = 0; i < 6; ++i) {
        const double turn = b.rng.real() * kTurn;
        s.prop("fardo_feno", Vec3(-0.75 * r, 0, -0.1 * r + 2.2 * i), turn);
    }
}

}  // namespace game
