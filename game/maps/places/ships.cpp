// Ships in the port, and the one that ran aground and broke in two.
#include "game/maps/places/ships.h"

#include "engine/base/exact.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr double kSea = River::WATER_Y, kBow = 0.38;  // [m]; how far the halves of a bow turn inward
constexpr std::string_view kKinds[] = {"arma", "suporte", "cura"};

// --- the wreck ---------------------------------------------------------------------------------------------

constexpr Vec3 NAVIO_POPA{40, 0, 686}, NAVIO_PROA{215, 0, 570};
constexpr double kWide = 30, kDeck = 8, kHeel = 7 * 3.14159265358979 / 180;  // [m]; its +x side is up
constexpr Color kRust{0.36f, 0.17f, 0.1f};

struct Wreck {
    Site s;
    double L;
    double slope = exact::tan(kHeel);

    Vec3 on_deck(double x, double z, double lift = 0) const {
        return Vec3(x, kDeck + 0.13 + x * slope + lift, z);
    }
    // `below` [m] longer downward.
    void part(double x, double y, double z, Vec3 size, Color color, double turn = 0, float below = 0) const {
        const Vec3 rotation(0, turn, kHeel), down = from_euler(rotation) * Vec3(0, -below, 0);
        s.box(Vec3(x, y + x * slope, z) + down * 0.5f, size + Vec3(0, below, 0), color, P::METAL, rotation);
    }
    void hull() const;
    void bridge() const;
    void cargo() const;
    void ramp() const;
};

void Wreck::hull() const {
    constexpr double kKeel = kSea - 3, kHigh = kDeck - kKeel, kMiddle = (kDeck + kKeel) / 2;
    constexpr float kInSand = 5;  // [m] or one swims in under its raised side, and finds no way out
    s.places._begin_group();
    for (double z : {-0.27, 0.15}) {  // one walks through the crack between them
        part(0, kMiddle, z * L, Vec3(kWide, kHigh, 0.4 * L), kRust, 0, kInSand);
        part(0, kDeck + 0.05, z * L, Vec3(kWide - 0.6, 0.15, 0.38 * L), {0.4f, 0.33f, 0.27f});
        s.seen(Vec3(0, kSea + 1, z * L), Vec3(kWide + 0.1, 1.6, 0.4 * L), kRust.darkened(0.5f), P::PAINT,
               Vec3(0, 0, kHeel));
    }
    for (double side : {-1.0, 1.0})
        part(side * kWide / 4, kMiddle, 0.4 * L, Vec3(kWide / 2, kHigh, 0.16 * L), kRust, -side * kBow,
             kInSand);
    s.places._end_group();
    part(0, kDeck + 0.17, -0.06 * L, Vec3(2.4, 0.1, 0.02 * L + 2), {0.42f, 0.33f, 0.24f});  // planks over it
}

// It stands level on a plinth, and ramps lead up to both its doors.
void Wreck::bridge() const {
    constexpr double kBridge = 0.7 * kWide, kDeep = 12, kRamp = 4;  // [m]
    const double z = -0.36 * L, floor = on_deck(kBridge / 2, z).y, up = floor - on_deck(0, z).y;
    s.box(Vec3(0, floor - 1.45, z), Vec3(kBridge, 2.9, kDeep), kRust, P::METAL);
    for (double side : {-1.0, 1.0})
        s.ramp(Vec3(0, floor - up, z + side * (kDeep / 2 + kRamp)), 3, up, kRamp, kRust,
               side > 0 ? 0 : kTurn / 2);
    const SiteHouse it =
        s.house(Vec3(0, floor, z), Vec3(kBridge, Places::FLOOR(3), kDeep), {0.7f, 0.66f, 0.6f}, kTurn / 2,
                P::METAL, {.damage = 0.4, .pitched = false, .ladder = true, .doors = 2, .founded = false});
    for (double x : {-3.0, 3.0}) s.chest(Vec3(x, it.roof_y + 0.15, z), 0, true);
}

void Wreck::cargo() const {
    for (int i = 0; i < 6; ++i) {
        const double z = (-0.2 + 0.1 * i) * L, x = i % 2 ? 6 : -6;
        s.prop(CONTAINERS[size_t(i % 4)], on_deck(x, z)).at.basis =
            from_yaw(float(s.yaw)) * from_euler({0, 0, kHeel}) * from_yaw(0.3f * float(i % 3));
        s.loot(on_deck(-x, z, 0.14), kKinds[i % 3]);
    }
    for (Vec2 p : {Vec2(-8, 0.3f), Vec2(8, 0.25f), Vec2(0, -0.15f)}) s.chest(on_deck(p.x, p.y * L, 0.05));
}

// Up to the lower side, and on into the sea for swimmers.
void Wreck::ramp() const {
    constexpr double kAway = 16, kInto = 1, kSwim = kSea - 1.6;  // [m]
    const double top = on_deck(kInto - kWide / 2, 0).y, steep = (top - ALDEIA_PISO) / (kAway + kInto);
    const double down = (ALDEIA_PISO - kSwim) / steep, z = -0.1 * L;
    s.ramp(Vec3(-kWide / 2 - kAway - down, kSwim, z), 2.4, top - kSwim, kAway + kInto + down,
           {0.42f, 0.33f, 0.24f}, -kTurn / 4);
    s.sign("NAVIO ENCALHADO", Vec3(-kWide / 2 - kAway, ALDEIA_PISO + 3.5, z));
}

}  // namespace

// --- in the port -------------------------------------------------------------------------------------------

void _navio(const Site& s, const Ship& ship) {
    const double L = ship.length, W = ship.width, deck = ship.deck();
    const double keel = kSea - 4, high = deck - keel, middle = keel + high / 2;
    s.places._begin_group();
    s.box(Vec3(0, middle, -0.06 * L), Vec3(W, high, 0.88 * L), ship.hull, P::METAL);
    for (double side : {-1.0, 1.0})
        s.box(Vec3(side * W / 4, middle, 0.4 * L), Vec3(W / 2, high, 0.16 * L), ship.hull, P::METAL,
              Vec3(0, -side * kBow, 0));
    s.box(Vec3(0, deck + 0.05, -0.04 * L), Vec3(W - 0.6, 0.1, 0.86 * L), {0.45f, 0.42f, 0.38f}, P::METAL);
    s.places._end_group();
    s.seen(Vec3(0, kSea + 0.6, -0.06 * L), Vec3(W + 0.05, 1, 0.88 * L), ship.hull.darkened(0.5f), P::PAINT);

    const double bridge = ship.big() ? 9 : 3.2;
    const Vec3 stern(0, deck + 0.1, -0.42 * L);
    s.house(stern, Vec3(0.7 * W, bridge, 0.1 * L), {0.92f, 0.92f, 0.9f}, kTurn / 2, P::METAL,
            {.plain = true,
             .pitched = false,
             .ladder = ship.big(),
             .doors = 2,
             .sem_moveis = true,
             .founded = false});
    if (!ship.big()) return s.loot(Vec3(0, deck + 0.25, 0.1 * L), "suporte");

    s.chest(stern + Vec3(0, bridge + 0.15, 0), 0, true);
    for (int i = 0; i < 5; ++i) {
        const double z = (-0.28 + 0.13 * i) * L;
        for (int side : {0, 1})
            s.prop(CONTAINERS[size_t((i + side) % 4)], Vec3((side ? 0.22 : -0.22) * W, deck + 0.1, z));
        s.loot(Vec3(0, deck + 0.25, z + 0.065 * L), kKinds[i % 3]);
    }
    for (double x : {0.3, -0.3}) s.chest(Vec3(x * W, deck + 0.15, 0.3 * L));
}

void Places::navio_encalhado(Vec3, double) {
    const Vec3 way = NAVIO_PROA - NAVIO_POPA;
    const Wreck it{Site(*this, (NAVIO_POPA + NAVIO_PROA) * 0.5f, yaw_front(way), true), glm::length(way)};
    it.hull();
    it.bridge();
    it.cargo();
    it.ramp();
    it.s.footprint(-kWide / 2 - 2, -it.L / 2, kWide / 2 + 2, it.L / 2);
}

}  // namespace game
