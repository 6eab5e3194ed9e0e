// The wind farm: five turbines that look south-west, a hall and a fenced substation.
#include "engine/base/exact.h"
#include "game/maps/places/site.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

// World x and z, not offsets from the centre of the place: moving that centre moves the hall and
// the substation but leaves the towers.
constexpr Vec2 EOLICO_TORRES[] = {{-564, -454}, {-538, -506}, {-449, -558}, {-361, -610}, {-296, -548}};
constexpr float kHallHigh = 4.4f;  // [m] a higher one would have two low storeys
constexpr double EOLICO_H = 55;    // [m] to the hub
constexpr Color TURBINA_BRANCO{0.88f, 0.9f, 0.92f};

// The site stands at the foot of the tower with its z axis toward the wind. spin is the fixed
// angle of the first blade, in radians, and also decides one piece of loot.
void _turbina(const Site& s, double spin) {
    constexpr double H = EOLICO_H, kBlade = 24, kHub = 0.5;  // [m]
    s.cylinder(Vec3(0), 1.7, 3, TURBINA_BRANCO, 16, P::PAINT);
    s.plane({0, 0.02f, 0}, Vec2(9), Map::CONCRETE.darkened(0.05f), 0.04, P::CONCRETE);
    s.places._tronco_cone(s(Vec3(0, H / 2, 0)), 1, 1.6, H, TURBINA_BRANCO, Vec3(0), P::PAINT, 16);
    s.b.invisible_wall(s(Vec3(0, H / 2, 0)), Vec3(2.4, H, 2.4)).layer = Map::SOLID_LAYER | Map::BULLET_LAYER;
    s.box(Vec3(0, H, -2), {3, 3, 9}, TURBINA_BRANCO, P::PAINT);
    // With the hub as origin, the blades can be laid out by angle alone in the plane z = 0.
    const Site rotor = s.within(Vec3(0, H, 3));
    s.places._tronco_cone(rotor.center, 0.2, 1.3, 2.2, TURBINA_BRANCO, Vec3(kTurn / 4, s.yaw, 0), P::PAINT,
                          10);
    for (int i = 0; i < 3; ++i) {
        // The middle of a blade is 24 / 2 + 0.5 = 12.5 m from the axis, so it reaches from 0.5 to
        // 24.5 m and its tip stays 30.5 m above the foot.
        const double angle = spin + i * kTurn / 3, away = kBlade / 2 + kHub;
        // The long side of the box is y, so a blade at a quarter turn needs no roll; hence the
        // subtraction.
        rotor.seen(Vec3(exact::cos(angle) * away, exact::sin(angle) * away, 0), Vec3(1.4, kBlade, 0.25),
                   TURBINA_BRANCO, P::PAINT, Vec3(0, 0, angle - kTurn / 4));
    }
    s.seen({0, 1.1f, -1.72f}, {0.9f, 2.1f, 0.08f}, {0.45f, 0.47f, 0.5f}, P::METAL);
    s.footprint(-4.5, -4.5, 4.5, 4.5);
    s.chest({2.6f, 0.1f, -2.4f});
    s.loot({-2.4f, 0.14f, -2.6f}, "suporte");
    // The whole part of 10 * spin decides by odd or even: spin 0 gives "arma", spin 0.7 gives 7
    // and so "cura".
    s.loot({0, 0.14f, -3.6f}, trunc_i(10 * spin) % 2 ? "cura" : "arma");
}

void substation(const Site& s) {
    s.plane(Vec3(0), {18, 14}, Map::CONCRETE.darkened(0.1f), 0.05, P::CONCRETE);
    s.footprint(-9, -9, 9, 9);
    for (float x : {-4.0f, 4.0f}) s.prop("ind_tanque", {x, 0, -2}, 0, 0.7);
    s.prop("conteiner_b", {0, 0, 4.5f}, kTurn / 4);
    s.chest({-6.5f, 0.1f, 4}, kTurn / 2);
    s.chest({6.5f, 0.1f, -5});
    s.loot({-2, 0.14f, 2}, "suporte");
    s.loot({2, 0.14f, 2}, "cura");
    s.loot({0, 0.14f, -5.5f}, "arma");
    // The third run stops at x = -2 while the fourth stands at x = -8, which leaves a way in 6 m
    // wide on the -z side.
    constexpr Vec2 runs[][2] = {
        {{-9, 8}, {9, 8}}, {{8, 9}, {8, -9}}, {{9, -8}, {-2, -8}}, {{-8, -9}, {-8, 9}}};
    for (const auto& [a, z] : runs) s.places._fence_chain(s.at(a.x, 0, a.y), s.at(z.x, 0, z.y));
}

}  // namespace

// The second argument is ignored: hall, substation and sign keep fixed distances in metres from c.
void Places::parque_eolico(Vec3 c, double) {
    constexpr double kToWind = -135 * kTurn / 360, kYard = 20 * kTurn / 360;
    Site world(*this, Vec3(0)), s(*this, flat(c));
    world.indoors = s.indoors = true;  // its chests count as sheltered, though they stand by the towers
    for (int i = 0; i < int(std::size(EOLICO_TORRES)); ++i)
        _turbina(world.on(EOLICO_TORRES[i].x, EOLICO_TORRES[i].y, kToWind), 0.7 * i);
    s.on(-30, 22, kYard)
        .house(Vec3(0), {14, kHallHigh, 9}, {0.82f, 0.84f, 0.86f}, 0, P::METAL,
               {.plain = true,
                .pitched = true,
                .doors = 1,
                .roof_color = {0.5f, 0.52f, 0.55f},
                .roof_pat = P::METAL,
                .sem_moveis = true})
        .stock(2, {"arma", "suporte", "cura"});
    substation(s.on(12, 30, kYard));
    s.on(-30, 34).sign("PARQUE EOLICO", {0, 2.6f, 0});
}

}  // namespace game
