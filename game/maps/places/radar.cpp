// The radar station: a dish as wide as a house is long on a braced tower, sheds round it, and a fence with two gates.
#include "engine/base/exact.h"
#include "game/maps/places/site.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr Color kSteel{0.62f, 0.64f, 0.66f};
constexpr Vec2 RADAR_PRATO{-289, -242};
struct Shed {
    double x, z, yaw;
};
constexpr Shed RADAR_GALPOES[] = {{-237, -313, 0.35}, {-347, -256, 1.2}, {-223, -170, 0.3}};
constexpr float kShedHigh = 4.4f;  // [m] higher ones would have two low storeys
// [m] heights; half the tower, below and above.
constexpr double kPlinth = 1.2, kPlatform = 12, kFoot = 8, kHead = 4.5;

void tower(const Site& s) {
    s.plane(Vec3(0), Vec2(46), Map::DIRT, 0.03, P::DIRT);
    s.box(Vec3(0, kPlinth / 2, 0), Vec3(20, kPlinth, 20), Map::CONCRETE, P::CONCRETE);
    for (double x : {-1.0, 1.0})
        for (double z : {-1.0, 1.0})
            s.beam(Vec3(x * kFoot, kPlinth, z * kFoot), Vec3(x * kHead, kPlatform, z * kHead), {0.6f, 0.6f},
                   kSteel, P::METAL, true);
    for (int side = 0; side < 4; ++side) {
        const Site face = s.within(Vec3(0), side * kTurn / 4);
        for (double y : {4.0, 8.0}) {
            const double half = lerp(kFoot, kHead, (y - kPlinth) / (kPlatform - kPlinth));
            face.seen(Vec3(0, y, half), Vec3(2 * half, 0.25, 0.25), kSteel, P::METAL);
        }
        if (side > 0) face.box({0, 12.7f, 4.9f}, {10, 1, 0.1f}, kSteel, P::METAL);  // open toward the ladder
    }
    s.box(Vec3(0, kPlatform, 0), {10, 0.4f, 10}, kSteel.darkened(0.2f), P::METAL);
    s.ladder(Vec3(0, kPlinth, 5.2), kPlatform + 0.3 - kPlinth);
    for (float x : {-3.2f, 3.2f}) s.chest({x, 12.25f, -3.2f}, 0, true);
    for (Vec3 p : {Vec3(-6, 1.35f, 6), Vec3(6, 1.35f, 6), Vec3(0, 1.35f, -7)}) s.loot(p, "arma");
}

// It listens toward +x and +z, 40 degrees up.
void dish(const Site& s) {
    constexpr double kRim = 28, kDeep = 7, kFeed = 18;
    const Vec3 aim(radians(-50), radians(-135), 0);
    const Transform in{from_euler(aim), {0, 36, 0}};
    s.places._solid_cone(s(in.origin), kRim, 3, kDeep, {0.8f, 0.82f, 0.84f}, aim, P::by_color, 32);
    s.places._solid_cone(s({0, 22, 0}), 2.2, 3.5, 20, kSteel, Vec3(0), P::METAL, 12);
    const Vec3 feed = in(Vec3(0, kFeed, 0));
    for (int i = 0; i < 3; ++i) {
        const double angle = i * kTurn / 3;
        s.beam(in(Vec3(22 * exact::cos(angle), kDeep / 2, 22 * exact::sin(angle))), feed, {0.4f, 0.4f},
               kSteel);
    }
    s.seen(feed, Vec3(2), kSteel.darkened(0.2f), P::METAL);
    s.footprint(-12, -12, 12, 12);
}

// Eight sides; in the middle of two of them a gate.
void fence(const Site& s) {
    // `cut`: R times the tangent of an eighth of half a turn.
    constexpr double R = 110, kGate = 10, cut = R * 0.41421356237309503;
    constexpr Vec2 corners[] = {{-cut, -R}, {cut, -R}, {R, -cut}, {R, cut},
                                {cut, R},   {-cut, R}, {-R, cut}, {-R, -cut}};
    for (int i = 0; i < 8; ++i) {
        const Vec2 a = corners[i], z = corners[(i + 1) % 8];
        const Vec3 from = s.at(a.x, 0, a.y), to = s.at(z.x, 0, z.y);
        if (i != 2 && i != 4) {
            s.places._fence_chain(from, to);
            continue;
        }
        const Vec3 middle = (from + to) * 0.5f, half = normalise(to - from) * float(kGate / 2);
        s.places._fence_chain(from, middle - half);
        s.places._fence_chain(middle + half, to);
    }
}

}  // namespace

void Places::estacao_radar(Vec3 c, double) {
    const Site s(*this, flat(c)), world(*this, Vec3(0));
    _begin_group();
    const Site at_tower = world.on(RADAR_PRATO.x, RADAR_PRATO.y);
    tower(at_tower);
    dish(at_tower);
    fence(s);
    _end_group();
    for (const Shed& it : RADAR_GALPOES)
        world.on(it.x, it.z, it.yaw)
            .house(Vec3(0), {16, kShedHigh, 9}, {0.6f, 0.62f, 0.62f}, 0, P::CONCRETE,
                   {.plain = true,
                    .pitched = true,
                    .doors = 1,
                    .roof_color = {0.45f, 0.47f, 0.5f},
                    .roof_pat = P::METAL,
                    .sem_moveis = true})
            .stock(2, {"arma", "suporte", "cura", "suporte"});
    s.on(0, 116).sign("ESTACAO RADAR", {0, 2.6f, 0});
}

}  // namespace game
