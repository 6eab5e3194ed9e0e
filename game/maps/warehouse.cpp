// The warehouse: one closed hall with offices below a mezzanine, racks, containers, and walkways along its long walls.
#include <algorithm>

#include "game/maps/arena.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

using namespace warehouse;
using P = Pattern;
using Map = MapBuilder;

constexpr double kHalf = kTurn / 2, kQuarter = kTurn / 4;
constexpr double DECK_W = 3;
constexpr Color WALL_C{0.45f, 0.46f, 0.46f}, STEEL{0.2f, 0.3f, 0.42f}, RAIL{0.75f, 0.55f, 0.12f},
    kDeck{0.32f, 0.33f, 0.34f}, kPlan{0.42f, 0.42f, 0.4f}, kCold{0.86f, 0.92f, 1};

void solid(Arena& a, Vec3 center, Vec3 size, Color color, P pattern = P::METAL) {
    a.b.box(center, size, color, Vec3(0), pattern);
}
void seen(Arena& a, Vec3 center, Vec3 size, Color color, P pattern = P::METAL) {
    a.b.visual_box(center, size, color, Vec3(0), pattern);
}
// --- the hall ----------------------------------------------------------------------------------------------

void _shell(Arena& a) {
    a.b.values.push_back({"storm_radius", 100000.0f});
    a.b.values.push_back({"storm_burn", 0.0f});
    a.b.values.push_back({"beach_r", 0.0f});
    a.b.indoor = true;
    constexpr Color wall{0.5f, 0.54f, 0.56f}, stripe{0.8f, 0.5f, 0.1f}, door{0.3f, 0.33f, 0.36f};
    solid(a, {0, -0.5f, 0}, {68, 1, 52}, Map::CONCRETE.darkened(0.2f), P::CONCRETE);
    solid(a, {0, 9.25f, 0}, {68, 0.5f, 52}, {0.42f, 0.44f, 0.45f});
    for (float s : {-1.0f, 1.0f}) {
        solid(a, {s * 32.25f, 4.5f, 0}, {0.5f, 9, 49}, wall);
        solid(a, {0, 4.5f, s * 24.25f}, {65, 9, 0.5f}, wall);
        seen(a, {s * 31.97f, 0.6f, 0}, {0.06f, 1.2f, 48}, WALL_C, P::CONCRETE);
        seen(a, {0, 0.6f, s * 23.97f}, {64, 1.2f, 0.06f}, WALL_C, P::CONCRETE);
        seen(a, {s * 31.96f, 1.28f, 0}, {0.08f, 0.16f, 48}, stripe, P::PAINT);
        seen(a, {0, 1.28f, s * 23.96f}, {64, 0.16f, 0.08f}, stripe, P::PAINT);

        const double inward = s > 0 ? kHalf : 0;
        a.s.decor("caixa_luz_nova", {-8, 1.5f, s * 23.85f}, inward);
        for (float x : {-12.0f, 12.0f, 26.0f}) a.s.decor("extintor", {x, 0, s * 23.7f}, inward);
        for (float x : {-6.0f, 6.0f, 18.0f}) {
            seen(a, {x, 2.4f, s * 23.93f}, {5, 4.8f, 0.1f}, door);
            for (int i = 1; i < 10; ++i)
                seen(a, Vec3(x, i * 0.48, s * 23.87), {5, 0.05f, 0.06f}, door.darkened(0.3f));
        }
        a.b.sign("GALPAO 7", {0, 6.4f, s * 23.8f}, 1.3);
    }
    for (int x = -28; x <= 28; x += 8) seen(a, Vec3(x, 8.8, 0), {0.25f, 0.4f, 48}, STEEL.darkened(0.25f));
    for (float z : {-12.0f, 0.0f, 12.0f}) seen(a, {0, 8.55f, z}, {64, 0.18f, 0.18f}, STEEL.darkened(0.25f));
    for (float x : {-16.0f, 0.0f, 16.0f}) {
        for (float z : {-12.0f, 12.0f}) {
            solid(a, {x, 4.5f, z}, {0.8f, 9, 0.8f}, {0.55f, 0.55f, 0.53f}, P::CONCRETE);
            a.rect_around({x, 0, z}, 0.8, 0.8, {0.55f, 0.55f, 0.53f});
        }
        for (float z : {-20.8f, 20.8f})
            seen(a, {x, 0.01f, z}, {0.14f, 0.02f, 4}, {0.85f, 0.7f, 0.15f}, P::PAINT);
    }
}

// --- offices -----------------------------------------------------------------------------------------------

void _wall_with_door(Arena& a, Vec3 from, Vec3 to, double height, bool door = true) {
    constexpr Color plaster{0.72f, 0.7f, 0.64f};
    constexpr double kThick = 0.22, kWide = 1.6, kHigh = 2.3;
    const Vec3 way = to - from;
    const double length = glm::length(way);
    const Vec3 turn{0, yaw_front(way), 0}, along = normalise(way);
    auto piece = [&](double t0, double t1, double low, double high) {
        a.b.box(from + along * float((t0 + t1) / 2) + Vec3(0, (low + high) / 2, 0),
                Vec3(kThick, high - low, t1 - t0), plaster, turn, P::PLASTER);
    };
    const double side = (length - kWide) / 2;
    if (!door) return piece(0, length, 0, height);
    piece(0, side, 0, height);
    piece(length - side, length, 0, height);
    piece(side, length - side, kHigh, height);
    a.b._add_passage(from + along * float(length / 2));
}

void _offices(Arena& a) {
    constexpr double kDepth = 12, kHigh = DECK_Y - 0.2;
    solid(a, {-26, float(DECK_Y) - 0.1f, 0}, {12, 0.2f, 48}, Map::CONCRETE, P::CONCRETE);
    a._rect(-32, -24, -20, 24, kPlan);
    for (int i = 1; i < 4; ++i) {
        const float z = float(-24 + i * kDepth);
        _wall_with_door(a, {-32, 0, z}, {-20, 0, z}, kHigh, z != 0);
    }
    for (int i = 0; i < 4; ++i) {
        const double z0 = -24 + i * kDepth, rc = z0 + kDepth / 2;
        _wall_with_door(a, Vec3(-20, 0, z0), Vec3(-20, 0, z0 + kDepth), kHigh);
        seen(a, Vec3(-26, 0.01, rc), {11.8f, 0.02f, 11.8f}, i % 2 ? Map::WOOD : Color{0.7f, 0.7f, 0.68f},
             i % 2 ? P::FLOOR_WOOD : P::FLOOR_TILE);
        for (double z : {2.8, -0.4}) {
            a.s.prop("mesa_office", Vec3(-29.8, 0, rc + z), kQuarter);
            prop(a.b, "cadeira_escritorio", Vec3(-28.5, 0, rc + z), -kQuarter);
        }
        const double turned = a.b.rng.real() * kTurn;
        a.s.prop("cardboard_boxes_2", Vec3(-21.6, 0, rc - 4.2), turned);
        a.s.prop("estante_aco", Vec3(-31.5, 0, rc - 3.2), kQuarter);
        a.s.prop("estante_aco", Vec3(-25, 0, z0 + 0.4), 0);
        prop(a.b, "cadeira_escritorio", Vec3(-21.1, 0, rc + 4.3), 2);
        a.s.decor("extintor", Vec3(-31.5, 0, rc + 5), kQuarter);
        a.s.decor("lixeira_galpao", Vec3(-27, 0, rc + 4.8));
        a.s.decor("quadro_branco", Vec3(-31.85, 0.85, rc + 1.2), kQuarter);
        if (i == 1 || i == 2)
            a.s.prop("prateleira_metal", Vec3(-23, 0, i == 1 ? z0 + kDepth - 0.5 : z0 + 0.5),
                     i == 1 ? kHalf : 0);
    }
    seen(a, {-26, float(DECK_Y) + 0.01f, 0}, {12, 0.02f, 3}, {0.85f, 0.7f, 0.15f}, P::PAINT);
    for (float z : {-16.0f, -4.0f, 8.0f})
        solid(a, {-19.95f, float(DECK_Y) + 0.5f, z}, {0.07f, 1, 8}, RAIL.darkened(0.25f));
}

// --- racks -------------------------------------------------------------------------------------------------

// Below the bridge they are one shelf high. What would lie higher is drawn all the same and left out.
void _rack(Arena& a, Vec3 c, double length, bool low) {
    Rng& rng = a.b.rng;
    constexpr double kShelf = 1.9, kDepth = 1;
    const double height = low ? kShelf : 2 * kShelf;
    a.b.box(c + Vec3(0, height / 2, 0), Vec3(length, height, kDepth), STEEL, Vec3(0), P::METAL, false);
    seen(a, c + Vec3(0, height / 2, 0), Vec3(length, height, 0.08), STEEL);
    a.rect_around(c, length, kDepth, {0.3f, 0.38f, 0.5f});
    const int bays = std::max(trunc_i(length / 1.3), 1);
    for (int i = 0; i < bays; ++i) {
        const double x = -length / 2 + (i + 0.5) * length / bays;
        for (double face : {0.0, kHalf})
            for (double y : {0.0, kShelf})
                if (y < height) a.s.decor("prateleira_metal", c + Vec3(x, y, face > 0 ? -0.25 : 0.25), face);
        if (rng.real() < 0.6) {
            const double z = rng.real(-0.1, 0.1);
            const double yaw = kQuarter + rng.real(-0.2, 0.2);
            if (!low) a.s.decor("cardboard_boxes_2", c + Vec3(x, height, z), yaw, 0.9);
        }
        for (int face : {1, -1}) {
            if (rng.real() >= 0.45) continue;
            const std::string_view item = rng.real() < 0.7 ? "galao_novo" : "extintor";
            const double aside = rng.real(-0.3, 0.3);
            constexpr double levels[] = {0.72, 1.34, 2.62};
            const double level = levels[rng.u32() % 3];
            const double yaw = rng.real() * kTurn;
            if (level < height) a.s.decor(item, c + Vec3(x + aside, level, face * 0.3), yaw);
        }
    }
}

void crates_turned(Arena& a, Vec3 at) {
    const double yaw = a.b.rng.real(0, kHalf);
    a._crates(at, 2, yaw);
}

void _racks(Arena& a) {
    for (float z : {-15.0f, -8.0f, -1.0f, 6.0f, 13.0f}) {
        _rack(a, {-12, 0, z}, 10, false);
        _rack(a, {0, 0, z}, 6, true);
        _rack(a, {9, 0, z}, 4, false);
    }
    for (Vec3 at :
         {Vec3(-5, 0, -11.5f), Vec3(5, 0, 2.5f), Vec3(-12, 0, 9.5f), Vec3(9, 0, -4.5f), Vec3(-5, 0, 16.5f)})
        crates_turned(a, at);
    for (Vec3 at : {Vec3(1, 0, -19.5f), Vec3(-10, 0, 19.5f), Vec3(10, 0, 19)}) {
        const double yaw = a.b.rng.real() * kTurn;
        a.s.prop("pallet", at, yaw, 1.2);
        const double other = a.b.rng.real() * kTurn;
        prop(a.b, "cardboard_boxes_2", at + Vec3(0, 0.55f, 0), other);
    }
    a.s.prop("barril_metal", {5, 0, -11.5f}, 0.3);
    a.s.prop("barril_metal", {-5, 0, 2.6f}, kQuarter);
    a.s.prop("lixeira_galpao", {-18.8f, 0, 2.6f});
    a.s.decor("piso_molhado", {0.8f, 0, 9.4f}, 0.6);
    a.s.decor("piso_molhado", {-6, 0, -4.6f}, 2);
}

// --- containers --------------------------------------------------------------------------------------------

void forklift(Arena& a, Vec3 f) {
    constexpr Color yellow{0.85f, 0.6f, 0.1f}, dark{0.12f, 0.12f, 0.13f};
    constexpr P smooth = P::PLAIN;
    solid(a, f + Vec3(0, 0.75f, -0.25f), {1.3f, 0.9f, 1.9f}, yellow, smooth);
    seen(a, f + Vec3(0, 0.8f, -1.3f), {1.2f, 0.8f, 0.3f}, dark, smooth);
    for (float x : {-0.55f, 0.55f}) {
        for (float z : {-1.0f, 0.45f}) seen(a, f + Vec3(x, 1.75f, z), {0.06f, 1.1f, 0.06f}, dark, smooth);
        for (float z : {-0.95f, 0.45f})
            a.b.visual_cylinder(f + Vec3(x * 1.15f, 0.32f, z), 0.32, 0.26, dark, {0, 0, float(kQuarter)});
        solid(a, f + Vec3(x * 0.65f, 1.6f, 0.95f), {0.1f, 3.2f, 0.12f}, dark, smooth);
        seen(a, f + Vec3(x * 0.55f, 0.12f, 1.6f), {0.12f, 0.05f, 1.2f}, dark, smooth);
    }
    seen(a, f + Vec3(0, 2.3f, -0.28f), {1.25f, 0.06f, 1.6f}, dark, smooth);
    a.s.decor("pallet", f + Vec3(0, 0.15f, 1.7f));
    a._rect(f.x - 0.7, f.z - 1.4, f.x + 0.7, f.z + 2.5, yellow);
}

void _yard(Arena& a) {
    struct Row {
        float x, z;
        bool across;
        int high;
    };
    constexpr Row rows[] = {{17.8f, 14, false, 2}, {26, 17, true, 1}, {17, -13.8f, true, 2},
                            {26, -9, false, 1},    {24, 4, true, 1},  {16, 0.5f, false, 1}};
    for (const Row& row : rows)
        for (int level = 0; level < row.high; ++level)
            a._container({row.x, 0, row.z}, row.across ? kQuarter : 0, level);
    for (Vec3 at : {Vec3(21, 0, -2), Vec3(28, 0, 10), Vec3(20, 0, 9), Vec3(29, 0, -18)}) crates_turned(a, at);
    a.s.prop("muro_concreto", {13.5f, 0, -6}, kQuarter);
    a.s.prop("muro_concreto", {13.5f, 0, 7.5f}, kQuarter);
    a.s.prop("barreira_arame", {29, 0, -3});
    a.s.prop("barril_metal", {29.8f, 0, 13});
    a.s.prop("lixeira_galpao", {30.8f, 0, -13.5f});
    forklift(a, {21, 0, -18});
}

// --- above -------------------------------------------------------------------------------------------------

void _rail(Arena& a, Vec3 c, Vec3 size) {
    solid(a, c + Vec3(0, 0.5f, 0), {std::max(size.x, 0.07f), 1, std::max(size.z, 0.07f)},
          RAIL.darkened(0.25f));
}
void deck(Arena& a, double x0, double x1, double z0, double z1) {
    solid(a, Vec3((x0 + x1) / 2, DECK_Y - 0.1, (z0 + z1) / 2),
          Vec3(std::abs(x1 - x0), 0.2, std::abs(z1 - z0)), kDeck);
    a._rect(x0, z0, x1, z1, kDeck.lightened(0.15f));
}
// From the floor up to the decks, toward +x or -x, with a landing at its top.
void ramp_up(Arena& a, double x, double z, int way) {
    constexpr double kWide = 2.6, kRun = 8;
    a.b.ramp(Vec3(x, -0.15, z), kWide, DECK_Y, kRun, kDeck, way > 0 ? -kQuarter : kQuarter);
    a._rect(x, z - kWide / 2, x + way * kRun, z + kWide / 2, kDeck.lightened(0.25f));
    deck(a, x + way * kRun, x + way * (kRun + 2), z - kWide / 2, z + kWide / 2);
}

void _decks(Arena& a) {
    const float top = float(DECK_Y);
    for (float s : {-1.0f, 1.0f}) {
        deck(a, -20, 32, s * 24, s * (24 - DECK_W));
        for (Vec2 run : {Vec2(-19.5f, -2), Vec2(2, 9), Vec2(15, 31.5f)})
            _rail(a, {(run.x + run.y) / 2, top, s * 21}, {run.y - run.x, 0, 0});
        ramp_up(a, 4, s * 19.6, 1);
    }
    deck(a, -1.3, 1.3, -21, 21);
    for (float x : {-1.3f, 1.3f}) _rail(a, {x, top, 0}, {0, 0, 42});
    ramp_up(a, -11, -10, -1);  // up to the gap in the mezzanine's railing
}

void _lamp(Arena& a, Vec3 p, Color color, double energy, double reach) {
    constexpr float kCeiling = 3.4f, kRoof = 9.2f;  // [m] of the offices; of all else
    const float up = (p.y < kCeiling ? kCeiling : kRoof) - p.y;
    for (float x : {-0.8f, 0.8f})
        a.b.visual_box(p + Vec3(x, up / 2, 0), {0.02f, up, 0.02f}, {0.2f, 0.2f, 0.2f});
    constexpr float kBright = 5;  // brighter than anything that it lights, or it would look like paper
    a.b.glowing_box(p, {2, 0.07f, 0.3f}, {color.r * kBright, color.g * kBright, color.b * kBright, 1});
    a.b.light(p - Vec3(0, 0.25f, 0), color, energy, reach, 0.9).shadows = true;
}

void _lights(Arena& a) {
    for (float x : {-12.0f, 2.0f, 16.0f, 27.0f})
        for (float z : {-16.0f, 0.0f, 16.0f}) _lamp(a, {x, 8.6f, z}, kCold, 1.35, 9.5);
    for (float x : {-10.0f, 2.0f, 14.0f, 26.0f}) {
        MapLight& spot = a.b.light({x, 8.4f, 0}, {0.92f, 0.95f, 1}, 6, 13, 0.8);
        spot.cone = 55;
        spot.fade_begin = 25, spot.fade_length = 10;
        spot.shadows = true;
    }
    for (float z : {-18.0f, -6.0f, 6.0f, 18.0f}) {
        _lamp(a, {-26, 3.25f, z}, {1, 0.86f, 0.68f}, 1.4, 9);
        _lamp(a, {-26, 8.6f, z}, kCold, 1.6, 13);
    }
}

constexpr ArenaStep STEPS[] = {
    {0.1f, "Levantando o galpao", _shell},
    {0.3f, "Montando os escritorios", _offices},
    {0.45f, "Enchendo as prateleiras", _racks},
    {0.6f, "Empilhando os conteineres", _yard},
    {0.7f, "Subindo as passarelas", [](Arena& a) { _decks(a), _lights(a); }},
};

}  // namespace

const std::span<const ArenaStep> WAREHOUSE = STEPS;

}  // namespace game
