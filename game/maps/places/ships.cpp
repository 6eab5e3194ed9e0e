// Ships in the port, and the one that ran aground and broke in two.
#include "game/maps/places/ships.h"

#include "engine/base/exact.h"
#include "game/maps/places/ship_parts.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr double kSea = River::WATER_Y;  // [m]
constexpr std::string_view kKinds[] = {"arma", "suporte", "cura"};

// Where the helmsman stands: a gallery to each side of the top storey, a visor over its windows, a mast on the roof.
void dress_bridge(const SiteHouse& it, Color color) {
    constexpr double kWing = 3.4, kDeep = 3;  // [m]
    const Site& in = it.in;                   // its front looks toward the stern
    const double top = it.roof_y - in.center.y, floor = top - Places::FLOOR(1), z = 0;  // beside the ladder
    in.seen(Vec3(0, top - 0.35, -it.depth / 2 - 0.35), Vec3(it.width + 0.3, 0.12, 0.9), color.darkened(0.2f),
            P::METAL, {0.12f, 0, 0});
    for (double side : {-1.0, 1.0}) {
        const double edge = it.width / 2, x = side * (edge + kWing / 2);
        constexpr double kInto = 0.3;  // [m] the floor within, should the wall be gone
        in.box(Vec3(x - side * kInto / 2, floor - 0.1, z), Vec3(kWing + kInto, 0.2, kDeep), color, P::METAL);
        for (double end : {-1.0, 1.0})
            in.box(Vec3(x, floor + 0.5, z + end * kDeep / 2), Vec3(kWing, 1, 0.08), color, P::METAL);
        in.box(Vec3(side * (edge + kWing), floor + 0.5, z), Vec3(0.08, 1, kDeep), color, P::METAL);
        in.beam(Vec3(side * edge, floor - 2, z), Vec3(side * (edge + kWing - 0.3), floor - 0.2, z),
                {0.16f, 0.16f}, color.darkened(0.3f));
    }
    for (double x : {1.0, -1.0})
        if (const Vec2 corner(x * (it.width / 2 - 2.2), 2 - it.depth / 2);
            Places::_off_stair(it, corner, Vec2(0.3f)))
            return ShipFrame{in.places,
                             {from_yaw(float(in.yaw)) * from_yaw(kPi), in(Vec3(corner.x, top, corner.y))}}
                .mast(Vec3(0), 6, color);
}

void name_ship(MapBuilder& b, const Transform& deck, const char* name, Vec3 at, Vec3 out, float high) {
    constexpr float kPixels = 64;
    MapText& text = b.texts.emplace_back();
    text.text = name;
    text.at = deck(at);
    text.pixel_size = high / kPixels;
    text.outline = 0;
    text.color = {0.86f, 0.85f, 0.8f};
    text.painted = true;
    text.basis = deck.basis * from_yaw(yaw_front(out));
}

// --- the wreck ---------------------------------------------------------------------------------------------

constexpr Vec3 NAVIO_POPA{40, 0, 686}, NAVIO_PROA{215, 0, 570};
constexpr double kWide = 30, kDeck = 8, kHeel = 7 * 3.14159265358979 / 180;  // [m]; its +x side is up
constexpr Color kRust{0.27f, 0.13f, 0.085f};

struct Wreck {
    Site s;
    double L;
    double slope = exact::tan(kHeel);
    ShipFrame deck{s.places,
                   {from_yaw(float(s.yaw)) * from_euler({0, 0, kHeel}), s(Vec3(0, kDeck + 0.13, 0))}};

    Vec3 on_deck(double x, double z, double lift = 0) const {
        return Vec3(x, kDeck + 0.13 + x * slope + lift, z);
    }
    void hull() const;
    void torn_plates() const;
    void bridge() const;
    void on_board() const;
    void cargo() const;
    void ramp() const;
};

void Wreck::hull() const {
    constexpr double kHigh = kDeck - (kSea - 3), kPlanks = 0.13;
    constexpr float kInSand = 5;  // [m] or one swims in under its raised side, and finds no way out
    s.places._begin_group();
    for (double z : {-0.27, 0.15}) {  // one walks through the crack between them
        deck.box(Vec3(0, -kPlanks - (kHigh + kInSand) / 2, z * L), Vec3(kWide, kHigh + kInSand, 0.4 * L),
                 kRust, P::PAINT);
        deck.box(Vec3(0, -kPlanks / 2, z * L), Vec3(kWide - 0.6, kPlanks, 0.38 * L), {0.4f, 0.33f, 0.27f});
        deck.seen(Vec3(0, kSea + 1 - kDeck, z * L), Vec3(kWide + 0.1, 1.6, 0.4 * L), kRust.darkened(0.5f),
                  P::PAINT);
    }
    s.places._end_group();
    deck.box(Vec3(0, 0.04, -0.06 * L), Vec3(2.4, 0.1, 0.055 * L), {0.42f, 0.33f, 0.24f});  // planks over it
    deck.bow({.from = 0.345 * L,
              .to = 0.5 * L,
              .half = kWide / 2,
              .keel = -kHigh - kInSand,
              .water = kSea - kDeck,
              .color = kRust});
    torn_plates();
}

// Some are newer than others, and where it broke they are bent.
void Wreck::torn_plates() const {
    constexpr uint64_t kSeed = 1926;
    Rng own(kSeed);
    for (int i = 0; i < 70; ++i) {
        const double z = own.real(-0.46, 0.32) * L;
        const double y = own.real(-8.5, -1.2);
        const double long_one = own.real(3, 9);
        const double high = own.real(0.8, 2.4);
        const double shade = own.real(-0.35, 0.5);
        if (std::abs(z + 0.06 * L) < 0.01 * L + long_one / 2) continue;
        const Color color = shade < 0 ? kRust.lightened(float(-0.4 * shade)) : kRust.darkened(float(shade));
        deck.seen(Vec3((i % 2 ? 1 : -1) * (kWide / 2 + 0.02), y, z), Vec3(0.05, high, long_one), color,
                  P::PAINT);
    }
    for (int i = 0; i < 26; ++i) {
        const double end = i % 2 ? 1 : -1, x = (i / 2 / 12.0 - 0.5) * (kWide - 1);
        const double high = own.real(1.2, 3.4);
        const double bent = own.real(0.2, 0.9);
        const double below = own.real(0.3, 5);
        deck.seen(Vec3(x, -below, (-0.06 + end * 0.0095) * L), Vec3(own.real(0.8, 2.2), high, 0.08),
                  kRust.darkened(0.25f), P::METAL, Vec3(-end * bent, 0, 0));
    }
}

// It stands level on a plinth, and ramps lead up to both its doors.
void Wreck::bridge() const {
    constexpr double kBridge = 0.7 * kWide, kDeep = 12, kRamp = 4;  // [m]
    const double z = -0.36 * L, floor = on_deck(kBridge / 2, z).y, up = floor - on_deck(0, z).y;
    s.box(Vec3(0, floor - 1.45, z), Vec3(kBridge, 2.9, kDeep), kRust, P::PAINT);
    for (double side : {-1.0, 1.0})
        s.ramp(Vec3(0, floor - up, z + side * (kDeep / 2 + kRamp)), 3, up, kRamp, kRust,
               side > 0 ? 0 : kTurn / 2);
    const SiteHouse it = s.house(Vec3(0, floor, z), Vec3(kBridge, Places::FLOOR(3), kDeep),
                                 {0.7f, 0.66f, 0.6f}, kTurn / 2, P::METAL,
                                 {.damage = 0.4,
                                  .pitched = false,
                                  .ladder = true,
                                  .doors = 2,
                                  .founded = false,
                                  .finish = BuildingFinish::steel});
    dress_bridge(it, {0.62f, 0.58f, 0.52f});
    for (double x : {-3.0, 3.0}) s.chest(Vec3(x, it.roof_y + 0.15, z), 0, true);
}

void Wreck::on_board() const {
    constexpr Color cover{0.33f, 0.4f, 0.36f};
    const Color post = kRust.lightened(0.12f);
    for (double z : {-0.25, 0.05, 0.15, 0.25}) deck.hatch(0, z * L, 6.4, 11, cover);
    for (double z : {0.1, 0.2}) deck.derrick(z * L, 6.2, 9.5, 9, post);
    deck.mast(Vec3(0, 0, 0.335 * L), 13, post);
    deck.funnel(Vec3(0, 0, -0.435 * L), 8, {0.45f, 0.2f, 0.14f});
    constexpr double kEdge = kWide / 2 - 0.35;
    // Side, and shares of the ship's length; some rails have fallen.
    constexpr double kRails[][3] = {{-1, -0.46, -0.3},  {-1, -0.25, -0.113}, {-1, -0.087, -0.073},
                                    {-1, -0.045, 0.13}, {-1, 0.2, 0.34},     {1, -0.46, -0.2},
                                    {1, -0.16, -0.075}, {1, -0.04, 0.06},    {1, 0.11, 0.34}};
    for (const auto& [side, from, to] : kRails)
        deck.rail(Vec3(side * kEdge, 0, from * L), Vec3(side * kEdge, 0, to * L));
    for (float side : {-1.0f, 1.0f})
        name_ship(s.b, deck.at, "ESTRELA DO MAR", Vec3(side * (kWide / 2 + 0.06), -1.9, 0.27 * L),
                  Vec3(side, 0, 0), 1.7f);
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
    const ShipFrame on{s.places, {from_yaw(float(s.yaw)), s(Vec3(0, deck + 0.1, 0))}};
    s.places._begin_group();
    s.box(Vec3(0, middle, -0.1 * L), Vec3(W, high, 0.8 * L), ship.hull, P::PAINT);
    s.box(Vec3(0, deck + 0.05, -0.09 * L), Vec3(W - 0.6, 0.1, 0.78 * L), {0.45f, 0.42f, 0.38f}, P::METAL);
    s.places._end_group();
    s.seen(Vec3(0, kSea + 0.4, -0.1 * L), Vec3(W + 0.05, 1, 0.8 * L), ship.hull.darkened(0.5f), P::PAINT);
    on.bow({.from = 0.3 * L,
            .to = 0.5 * L,
            .half = W / 2,
            .keel = -high,
            .water = kSea - deck,
            .color = ship.hull});

    constexpr Color white{0.92f, 0.92f, 0.9f};
    const double bridge = ship.big() ? 9 : 3.2;
    const Vec3 stern(0, deck + 0.1, -0.42 * L);
    const SiteHouse house = s.house(stern, Vec3(0.7 * W, bridge, 0.1 * L), white, kTurn / 2, P::METAL,
                                    {.plain = true,
                                     .pitched = false,
                                     .ladder = ship.big(),
                                     .doors = 2,
                                     .sem_moveis = true,
                                     .founded = false,
                                     .finish = BuildingFinish::steel});
    if (!ship.big()) {
        on.mast(Vec3(0, 0, 0.22 * L), 0.16 * L, white.darkened(0.2f));
        return s.loot(Vec3(0, deck + 0.25, 0.1 * L), "suporte");
    }

    dress_bridge(house, white);
    const Color post = ship.hull.lightened(0.45f);
    on.funnel(stern - Vec3(0, deck + 0.1, 0) + Vec3(0, bridge, -0.028 * L), 4.5, ship.hull);
    on.mast(Vec3(0, 0, 0.33 * L), 12, post);
    for (double x : {-1.0, 1.0}) on.lifeboat(Vec3(x * (0.35 * W + 2.2), 3.2, -0.42 * L));
    const double edge = W / 2 - 0.4, gangway = -0.15 * L, gap = 2.4;
    on.rail(Vec3(edge, 0, -0.49 * L), Vec3(edge, 0, 0.3 * L));
    on.rail(Vec3(-edge, 0, -0.49 * L), Vec3(-edge, 0, gangway - gap));
    on.rail(Vec3(-edge, 0, gangway + gap), Vec3(-edge, 0, 0.3 * L));
    on.rail(Vec3(-edge, 0, -0.49 * L), Vec3(edge, 0, -0.49 * L));

    s.chest(stern + Vec3(0, bridge + 0.15, 0), 0, true);
    for (int i = 0; i < 5; ++i) {
        const double z = (-0.28 + 0.13 * i) * L;
        for (int side : {0, 1})
            s.prop(CONTAINERS[size_t((i + side) % 4)], Vec3((side ? 0.22 : -0.22) * W, deck + 0.1, z));
        s.loot(Vec3(0, deck + 0.25, z + 0.065 * L), kKinds[i % 3]);
        on.hatch(0, z, 6.6, 9, ship.hull.lightened(0.25f));
        if (i % 2) on.derrick(z + 0.065 * L, 7, 9, 8, post);
    }
    for (double x : {0.3, -0.3}) s.chest(Vec3(x * W, deck + 0.15, 0.3 * L));
}

void Places::navio_encalhado(Vec3, double) {
    const Vec3 way = NAVIO_PROA - NAVIO_POPA;
    const Wreck it{Site(*this, (NAVIO_POPA + NAVIO_PROA) * 0.5f, yaw_front(way), true), glm::length(way)};
    it.hull();
    it.bridge();
    it.on_board();
    it.cargo();
    it.ramp();
    it.s.footprint(-kWide / 2 - 2, -it.L / 2, kWide / 2 + 2, it.L / 2);
}

}  // namespace game
