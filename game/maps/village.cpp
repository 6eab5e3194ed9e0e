// The village: a walled square of four quarters round a plaza, in burnt farmland.
#include <algorithm>

#include "engine/base/exact.h"
#include "game/maps/arena.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/builder/terrain.h"
#include "game/worldkit/builder/trees.h"

namespace game {
namespace {

using namespace village;
using P = Pattern;
using Map = MapBuilder;

constexpr double kHalf = kTurn / 2, kQuarter = kTurn / 4;
// The gate reaches into the roof, or the sun would shine along the top of its walls.
constexpr double GATE_U0 = 10, GATE_U1 = 14, GATE_W = 4.8, GATE_H = 3.5;

double _height_at(Vec3 p) {
    const double dx = std::max(std::abs(double(p.x)) - EDGE - 3, 0.0),
                 dz = std::max(std::abs(double(p.z)) - EDGE - 3, 0.0);
    const double d = std::sqrt(dx * dx + dz * dz);
    if (d == 0) return 0;
    return std::min(0.45 * d, 16.0) +
           exact::sin(0.09 * p.x) * exact::cos(0.07 * p.z) * std::min(0.25 * d, 4.0);
}

Color _tint(Vec3 p, Vec3 normal) {
    const bool inside = std::abs(p.x) < 36 && std::abs(p.z) < 36;
    return {inside ? 0.7f : 0.25f, 0.35f, clamp01((0.85f - normal.y) * 3), inside ? 1 : 0.12f};
}

void ground(Arena& a) {
    a.b.values.push_back({"storm_radius", 100000.0f});
    a.b.values.push_back({"storm_burn", 0.0f});
    a.b.values.push_back({"beach_r", 0.0f});
    constexpr double half = 44;
    terrain(a.b, half + 50, 2, half + 4, _height_at, _tint);
    a.land.roads = Roads(streets());
}

void _streets(Arena& a) {
    const Color shade{0.32f, 0.31f, 0.3f};
    const float end = float(EDGE);
    a.b.road({-end, 0, 0}, {end, 0, 0}, STREET_W, Map::ASPHALT, 0.024);
    a.b.road({0, 0, -end}, {0, 0, end}, STREET_W, Map::ASPHALT, 0.012);
    a._rect(-EDGE, -3, EDGE, 3, shade);
    a._rect(-3, -EDGE, 3, EDGE, shade);
    constexpr double from = 8, length = EDGE - from, middle = from + length / 2;
    for (double side : {-3.8, 3.8})
        for (double arm : {-middle, middle}) {
            a.b.box(Vec3(arm, 0.08, side), Vec3(length, 0.16, 1.6), Map::PAVING, Vec3(0), P::PAVING);
            a.b.box(Vec3(side, 0.08, arm), Vec3(1.6, 0.16, length), Map::PAVING, Vec3(0), P::PAVING);
        }
}

void _border(Arena& a) {
    constexpr float s = 35;
    const Vec3 corners[] = {{-s, 0, -s}, {s, 0, -s}, {s, 0, s}, {-s, 0, s}, {-s, 0, -s}};
    for (int i = 0; i < 4; ++i) a.b.wall_line(corners[i], corners[i + 1], 1.8, 0.4, Map::BRICK, P::BRICK);
    for (float side : {-35.4f, 35.4f}) {
        a.b.invisible_wall({side, 20, 0}, {1, 40, 74});
        a.b.invisible_wall({0, 20, side}, {74, 40, 1});
    }
}

void _market(Arena& a) {
    a._house({20, 0, -24}, {10, 6, 8}, Map::WALL_COLORS[1], 0, P::PLASTER, {.pitched = false, .doors = 2});
    a._house({28, 0, -10}, {7, 3.2f, 7}, Map::WALL_COLORS[3], kQuarter, P::by_color,
             {.pitched = true, .doors = 2});
    for (float x : {8.5f, 13.0f, 17.5f}) a._stall({x, 0, -9.5f}, 0);
    a._stall({9.5f, 0, -17}, kQuarter);
    a._crates({12, 0, -28.5f});
    a.s.prop("dumpster", {30.5f, 0, -30.5f}, 0.3);
    a.s.parked({14, 0, -15.5f}, 1.4);
}

void _ruins(Arena& a) {
    a._house({-20, 0, -22}, {12, 6, 9}, Map::WALL_COLORS[0], 0, P::PLASTER,
             {.damage = 0.6, .pitched = false});
    a._house({-9, 0, -29}, {7, 3, 6}, Map::BRICK, 0, P::BRICK, {.damage = 0.45, .pitched = false});
    for (Vec3 at : {Vec3(-28, 0, -9), Vec3(-10, 0, -14)}) {
        const double yaw = a.b.rng.real() * kTurn;
        a.s.prop("ruina_pedra", at, yaw);
    }
    a.s.prop("broken_car", {-18, 0, -10.5f}, 0.35);
    a.s.bags({-29, 0, -17}, kQuarter);
    a.s.bags({-14, 0, -32});
    for (int i = 0; i < 6; ++i) {
        const double x = a.b.rng.real(-31, -8);
        const double z = a.b.rng.real(-32, -8);
        const double size = a.b.rng.real(0.6, 1.1);
        rock(a.b, Vec3(x, 0, z), size);
    }
}

void _containers(Arena& a) {
    struct Row {
        float x, z;
        bool across = false, pair = false;
    };
    constexpr Row rows[] = {{11, 11, false, true}, {11, 24},       {20, 9, true},
                            {27, 16, false, true}, {21, 29, true}, {31, 28}};
    for (const Row& row : rows)
        for (int level = 0; level <= row.pair; ++level)
            a._container({row.x, 0, row.z}, row.across ? kQuarter : 0, level);
    a.b.ladders.push_back({.foot = {11, 0, 14.4f}, .yaw = 0, .height = 5.3f});
    a._crates({17, 0, 19}, 2, kQuarter);
    a._crates({24, 0, 23});
    a.s.bags({16, 0, 31});
    a.s.prop("gerador", {31, 0, 9}, 0.5);
    a.s.prop("exploding_barrel", {15, 0, 26});
    a.s.prop("exploding_barrel", {15.8f, 0, 26.6f});
}

void _houses_sw(Arena& a) {
    a.places.casinha({-22, 0, 23}, 4);
    a._rect(-29.5, 15.5, -14.5, 30.5, {0.42f, 0.36f, 0.3f});
    a._house({-10, 0, 13}, {7, 6, 6}, Map::WALL_COLORS[2], kHalf, P::by_color,
             {.pitched = false, .ladder = true});
    a._house({-28, 0, 9}, {6, 3, 5}, Map::WOOD, kQuarter, P::WOOD, {.pitched = true, .doors = 2});
    a.s.parked({-9, 0, 26}, 0.1);
    a.s.prop("mesa_piquenique", {-15, 0, 31.5f});
    a.s.prop("vaso_barro", {-13.5f, 0, 9.5f});
}

void _street_props(Arena& a) {
    const Vec3 lamps[] = {{8, 0, 4.5f},   {-8, 0, -4.5f}, {4.5f, 0, -8}, {-4.5f, 0, 8},
                          {24, 0, -4.5f}, {-24, 0, 4.5f}, {4.5f, 0, 24}, {-4.5f, 0, -24}};
    for (Vec3 at : lamps) prop(a.b, "poste_duplo", at, yaw_front(-at), 0.85, false);
    a.s.prop("blindado", {1.2f, 0, -21}, 0.15);
    a.s.prop("broken_car", {22, 0, 1.2f}, 1.7);
    a.s.prop("broken_car", {-1, 0, 22}, 0.2);
    a.s.prop("barrier_large", {-20, 0, -1}, kQuarter, 0.9);
    a.s.prop("barrier_large", {-20, 0, 1.6f}, kQuarter + 0.2, 0.9);
    a.s.prop("parada_moderna", {19, 0, 5.4f}, kQuarter);
    a.s.prop("cabine_tel", {15.5f, 0, -4.6f});
    a.s.prop("hidrante", {-16, 0, -4.2f});
    a.s.prop("lixeira", {19.5f, 0, -4.4f});
    a.s.prop("caixa_jornal", {-4.4f, 0, -16.5f}, kQuarter);
    for (int i = 0; i < 4; ++i) prop(a.b, "traffic_cone", Vec3(28 + 1.2 * i, 0, -2 + 0.3 * i), 0, 1, false);
    a.s.bags({30, 0, 2.6f});
}

void _extra_cover(Arena& a) {
    a.s.prop("pallet", {29, 0, -21}, 0.2, 1.4);
    a.s.prop("cardboard_boxes_3", {30.5f, 0, -23.5f}, 0.6, 1.2);
    a.s.prop("cardboard_boxes_2", {28.5f, 0, -25.5f}, 1.1, 1.2);
    a.s.wall({31.5f, 0, -19}, {31.5f, 0, -14.5f}, 1.3, 0.3, Map::BRICK, P::BRICK);
    a.s.parked({8, 0, -27}, 0.05);
    a.s.prop("tires", {6.5f, 0, -32});

    a.s.wall({-24, 0, -14}, {-19.5f, 0, -14}, 1.4, 0.4, Map::STONE, P::STONE);
    a.s.wall({-31, 0, -30}, {-25, 0, -30}, 1.1, 0.4, Map::STONE, P::STONE);
    a.s.wall({-8, 0, -23}, {-8, 0, -17.5f}, 1.9, 0.4, Map::BRICK, P::BRICK);
    for (Vec3 at : {Vec3(-12, 0, -21), Vec3(-30, 0, -24), Vec3(-22, 0, -31)}) tree(a.b, at, 1, "queimada");
    a.s.prop("broken_car", {-28.5f, 0, 1.6f}, 1.2);

    a._house({-20, 0, 9.5f}, {3.2f, 2.6f, 3}, Map::WOOD, 0, P::WOOD, {.pitched = true, .doors = 1});
    for (float x : {-13.0f, -9.5f}) a.s.wall({x, 0, 18.5f}, {x + 3, 0, 18.5f}, 1.1, 0.12, Map::WOOD, P::WOOD);
    a.s.prop("tronco_caido", {-11, 0, 21.5f}, 0.4, 1.4);
    tree(a.b, {-25, 0, 32.5f}, 1, "cha");
    tree(a.b, {-7, 0, 31.5f}, 0.9);
    a.s.prop("banco_madeira", {-17, 0, 13.5f});

    a.s.bags({7, 0, 18}, kQuarter);
    a._crates({6.5f, 0, 9}, 2, kQuarter);
    a.s.prop("pallet", {31.5f, 0, 22}, 0.4, 1.4);
    a.s.prop("pallet", {31.4f, float(a.b.prop_box("pallet").size().y) * 1.15f, 22.1f}, 1, 1.4);

    a.s.parked({16, 0, -1.5f}, kQuarter + 0.1);
    a.s.bags({-1.8f, 0, -30});
    a.s.bags({1.8f, 0, 30});
}

// A covered gatehouse across a street. Its two doors lie on opposite sides, so nobody sees or shoots through it.
void _gate(Arena& a, Vec3 axis, Color color, P pattern, bool flip) {
    constexpr double kDoorFrom = 1.1, kDoorTo = 3.6, kDoorHigh = 2.5, kThick = 0.4,
                     kMiddle = (GATE_U0 + GATE_U1) / 2;
    const double yaw = exact::atan2(-axis.z, axis.x);
    const Vec3 turn{0, float(yaw), 0};
    auto at = [&](double u, double y, double v) { return place_in(Vec3(0), yaw, Vec3(u, y, v)); };
    for (double v : {-GATE_W, GATE_W})
        a.b.box(at(kMiddle, GATE_H / 2, v), Vec3(4.4, GATE_H, kThick), color, turn, pattern);
    for (double u : {GATE_U0, GATE_U1}) {
        const double side = (u == GATE_U0) == flip ? 1 : -1;
        const double from = std::min(side * kDoorFrom, side * kDoorTo),
                     to = std::max(side * kDoorFrom, side * kDoorTo);
        auto piece = [&](double v0, double v1, double low, double high) {
            a.b.box(at(u, (low + high) / 2, (v0 + v1) / 2), Vec3(kThick, high - low, v1 - v0), color, turn,
                    pattern);
        };
        piece(-GATE_W, from, 0, GATE_H);
        piece(to, GATE_W, 0, GATE_H);
        piece(from, to, kDoorHigh, GATE_H);
        a.b.visual_box(at(u, kDoorHigh, (from + to) / 2), Vec3(kThick + 0.06, 0.14, to - from + 0.3),
                       Map::WOOD.darkened(0.4f), turn, P::WOOD);
        a.b._add_passage(at(u, 0, (from + to) / 2));
    }
    a.b.box(at(kMiddle, 3.52, 0), {4.9f, 0.24f, 10.5f}, color.darkened(0.25f), turn, P::CONCRETE);
    a.b.visual_box(at(kMiddle, 3.76, 0), {5, 0.25f, 10.6f}, color.darkened(0.35f), turn, P::CONCRETE);
    prop(a.b, "crate", at(kMiddle, 0, flip ? -2.8 : 2.8), yaw + 0.2, 1.2);
    a.b.light(at(kMiddle, 3, 0), {1, 0.82f, 0.6f}, 0.9, 6, 1);
    const Vec3 middle = at(kMiddle, 0, 0);
    a.rect_around(middle, GATE_U1 - GATE_U0, 2 * GATE_W, color.darkened(0.2f), yaw);
}

void _gates(Arena& a) {
    _gate(a, {1, 0, 0}, Map::WALL_COLORS[0], P::PLASTER, true);
    _gate(a, {0, 0, -1}, Map::BRICK, P::BRICK, false);
    _gate(a, {-1, 0, 0}, Map::WALL_COLORS[2], P::PLASTER, true);
    _gate(a, {0, 0, 1}, Map::STONE, P::STONE, false);
}

// --- the burnt land outside, which nobody reaches ----------------------------------------------------------

constexpr Color kChar{0.09f, 0.08f, 0.075f}, kAsh{0.2f, 0.18f, 0.16f};

// What the fire has left of its walls, which have holes where windows were. They end at one height and reach down to the
// slope, each under its own foot.
void _burnt_house(Map& b, Vec3 p, double yaw) {
    auto ground = [&](Vec3 at) { return b.terrain_height(place_in(p, yaw, at)) - p.y; };
    const double width = b.rng.real(7, 11);
    const double depth = b.rng.real(6, 9);
    for (int side = 0; side < 4; ++side) {
        const bool along_x = side % 2 == 0;
        const double length = along_x ? width : depth,
                     away = (along_x ? depth : width) / 2 * (side < 2 ? 1 : -1);
        double beside = 4.5;  // [m] how high the last piece is; corners stand longest
        for (double done = 0; done < length;) {
            const double run = std::min(b.rng.real(1, 2.4), length - done);
            const double height = lerp(beside, b.rng.real(1.5, 5.5), 0.6);
            beside = height;
            const double middle = done + run / 2 - length / 2;
            done += run;
            if (b.rng.real() <= 0.15) continue;
            const Color color = b.rng.real() < 0.7 ? kChar : kAsh;
            auto on_wall = [&](double along, double y) {
                return along_x ? Vec3(along, y, away) : Vec3(away, y, along);
            };
            const double top = height - 0.3 + std::max(ground(on_wall(middle, 0)), 0.0);
            const double foot = std::min({ground(on_wall(middle - run / 2, 0)),
                                          ground(on_wall(middle + run / 2, 0)), top - height}) -
                                0.3;
            auto piece = [&](double along, double wide, double low, double high) {
                b.visual_box(place_in(p, yaw, on_wall(along, (high + low) / 2)),
                             along_x ? Vec3(wide, high - low, 0.3) : Vec3(0.3, high - low, wide), color,
                             {0, float(yaw), 0}, P::PLASTER);
            };
            constexpr double kFrame = 0.3, kSill = 0.8, kLintel = 2, kLeast = 0.3;  // [m]
            const double floor = top - height;
            if (run < 1.3 || height < kLintel + kLeast) {
                piece(middle, run, foot, top);
                continue;
            }
            piece(middle, run, foot, floor + kSill);
            piece(middle, run, floor + kLintel, top);
            for (double jamb : {kFrame - run, run - kFrame})
                piece(middle + jamb / 2, kFrame, floor + kSill, floor + kLintel);
        }
    }
    for (int i = 0; i < 3; ++i) {
        const double x = b.rng.real(-0.3, 0.3) * width;
        const double z = b.rng.real(-0.3, 0.3) * depth;
        const double length = b.rng.real(3, 6);
        const double tilt = b.rng.real(0.2, 0.7);
        const double turn = b.rng.real() * kTurn;
        const Vec3 half = from_euler(Vec3(tilt, turn, 0)) * Vec3(0, 0, length / 2),
                   low = half.y < 0 ? half : -half;
        Vec3 middle = place_in(p, yaw, Vec3(x, 0, z));
        middle.y = float(b.terrain_height(middle + low) - low.y);  // its lower end lies in the ash
        b.visual_box(middle, Vec3(0.2, 0.2, length), kChar, Vec3(tilt, turn, 0), P::WOOD);
    }
}

void _outside(Arena& a) {
    Map& b = a.b;
    auto on_ground = [&](double angle, double far) {
        Vec3 p(exact::cos(angle) * far, 0, exact::sin(angle) * far);
        p.y = float(b.terrain_height(p));
        return p;
    };
    for (int i = 0; i < 70; ++i) {
        const double angle = b.rng.real() * kTurn;
        const double far = b.rng.real(40, 82);
        const Vec3 p = on_ground(angle, far);
        if (std::abs(p.x) < 38 && std::abs(p.z) < 38) continue;
        tree(b, p, b.rng.real(0.8, 1.3), "queimado");
    }
    for (int i = 0; i < 16; ++i) {
        const double angle = i / 16.0 * kTurn + b.rng.real(-0.12, 0.12);
        const double far = b.rng.real(54, 78);
        const Vec3 p = on_ground(angle, far);
        const double yaw = b.rng.real() * kTurn;
        _burnt_house(b, p, yaw);
        const bool burns = i % 3 == 0;
        if (burns) b.smokes.push_back({p + Vec3(0, 1, 0), 1, true});
        b.smokes.push_back({p + Vec3(0, 3, 0), burns ? 1 : 0.65f, false});
    }
    for (int i = 0; i < 4; ++i) {
        const double x = b.rng.real(-30, 30);
        const double z = b.rng.real(-30, 30);
        if (std::abs(x) > 9 && std::abs(z) > 9) bush(b, Vec3(x, 0, z), 1);
    }
}

constexpr ArenaStep STEPS[] = {
    {0.1f, "Preparando o terreno", ground},
    {0.25f, "Abrindo as ruas", [](Arena& a) { _streets(a), _border(a); }},
    {0.4f, "Construindo a praca e o mercado",
     [](Arena& a) {
         a.places._praca(Vec3(0), PLAZA, 0);
         a._rect(-7, -7, 7, 7, {0.55f, 0.53f, 0.5f});
         _market(a);
     }},
    {0.5f, "Construindo as ruinas", _ruins},
    {0.58f, "Empilhando os conteineres", _containers},
    {0.66f, "Construindo as casas",
     [](Arena& a) { _houses_sw(a), _street_props(a), _extra_cover(a), _gates(a), _outside(a); }},
};

}  // namespace

const std::span<const ArenaStep> VILLAGE = STEPS;

std::vector<RoadLine> village::streets() {
    constexpr float kStep = 4;  // [m]: a house looks for their nearest point
    RoadLine east{{}, STREET_W, true, 2 * EDGE}, north = east;
    for (float t = 2 - float(EDGE); t < EDGE; t += kStep) {
        east.pts.push_back({t, 0, 0});
        north.pts.push_back({0, 0, t});
    }
    return {east, north};
}

}  // namespace game
