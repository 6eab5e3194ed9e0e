// The team bases and the six classic places.
#include "game/core/tables/props.h"
#include "game/core/teams.h"
#include "game/maps/land/land_build.h"
#include "game/worldkit/builder/building.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

using Map = MapBuilder;
using P = Pattern;

constexpr double kHalf = kTurn / 2, kQuarter = kTurn / 4;

std::string in_capitals(std::string_view text) {  // without accents
    std::string result(text);
    for (char& letter : result)
        if (letter >= 'a' && letter <= 'z') letter = char(letter - 'a' + 'A');
    return result;
}

}  // namespace

void LandBuild::base(int team) {
    constexpr float kSide = 14, kGate = 6;  // [m] half of each
    const Vec3 p = m.bases[size_t(team)], ahead = normalise(-p), right = glm::cross(ahead, kUp);
    const Color color = Teams::COLORS[team];
    const float yaw = yaw_front(ahead);
    auto at = [&](float forward, float aside, float up = 0) {
        return p + ahead * forward + right * aside + Vec3(0, up, 0);
    };
    b.plane(p, Vec2(30), lerp(Map::CONCRETE.darkened(0.2f), color, 0.15f), yaw, 0.03, P::CONCRETE);
    auto wall = [&](Vec3 from, Vec3 to) {
        b.wall_line(from, to, 2.5, 0.6, Map::CONCRETE, P::CONCRETE, true);
    };
    wall(at(-kSide, -kSide), at(-kSide, kSide));
    for (float side : {-1.0f, 1.0f}) {
        wall(at(-kSide, side * kSide), at(kSide, side * kSide));
        wall(at(kSide, side * kSide), at(kSide, side * kGate));
    }
    const Vec3 pole = at(-kSide + 3, 0);
    b.cylinder(pole, 0.12, 8, Map::GRAY, 6);
    b.visual_box(pole + right + Vec3(0, 7.2f, 0), {0.05f, 1.2f, 2}, color, {0, yaw_front(right), 0},
                 P::AWNING);
    b.sign("BASE " + in_capitals(Teams::NAMES[team]), pole + Vec3(0, 9, 0), 1.4);
    prop(b, "shipping_container_structure", at(-8, -7), yaw, 0.9);
    prop(b, "crate", at(-8, 8), 0.3, 1.4);
    prop(b, "cardboard_boxes_3", at(-6.5f, 10), 1);
    prop(b, "caixa_predio", at(-10, 11));
}

void LandBuild::_vila(Vec3 c) {
    auto at = [&](double x, double z, double y = 0) { return c + Vec3(x, y, z); };
    b.plane(c, Vec2(40), Map::PAVING, 0, 0.025, P::PAVING);
    for (double x : {-7.0, 7.0})
        for (double z : {-7.0, 7.0}) prop(b, "street_light", at(x, z), yaw_front(c - at(x, z)), 0.8, false);
    // What follows keeps its ground free of clutter: fountain, houses, cars and container.
    constexpr double kTaken[][4] = {{0, 0, 3.6, 3.6},    {-12, -12, 4.5, 5.5}, {12, -12, 4.5, 5},
                                    {-13, 13, 4.5, 5.5}, {13, 12, 5.5, 4.5},   {5, 4, 2.8, 2.8},
                                    {-5, -4, 2.8, 2.8},  {3, -16, 3.8, 2}};
    for (const auto& [x, z, half_x, half_z] : kTaken)
        b._mark_footprint(at(x, z), Mat3(1), Vec3(-half_x, 0, -half_z), Vec3(half_x, 0, half_z));
    for (int i = 0; i < 6; ++i) {
        const double x = b.rng.real(-17, 17);
        const double z = b.rng.real(-17, 17);
        clutter(b, at(x, z));
    }
    prop(b, "barrier_large", at(0, -6), 0, 0.8);
    building(b, at(-12, -12), {8, 4, 8}, Map::WALL_A, 0, P::by_color, {.pitched = false});
    b.ramp(at(-12, 1), 3, 4.2, 9, Map::WOOD);  // up to its roof
    building(b, at(12, -12), {8, 7, 7}, Map::WALL_B);
    building(b, at(-13, 13), {7, 3, 9}, Map::BRICK);
    b.box(at(-8.8, 13, 0.75), Vec3(1.5f), Map::WOOD, Vec3(0), P::WOOD);
    building(b, at(13, 12), {9, 5, 7}, Map::WALL_A);
    _chafariz(c);
    car(b, at(5, 4), 0.4);
    car(b, at(-5, -4), 2);
    container(b, at(3, -16), kQuarter);
    for (double x : {-6.0, 6.0}) sandbags(b, at(x, 9), 0);
}

// One sees its model, and runs into boxes: the basin, the bowl above it and the column.
void LandBuild::_chafariz(Vec3 c) {
    b.scenery.push_back({.file = std::string(kFountainFile), .at = {Mat3(1), on_ground(c)}});
    auto solid = [&](double up, Vec3 size, double yaw) {
        b.box(on_ground(c, up), size, Map::CONCRETE, Vec3(0, yaw, 0), P::CONCRETE, false);
    };
    for (double yaw : {0.0, kTurn / 8}) solid(0.5, {5.6f, 1, 5.6f}, yaw), solid(1.7, {2.8f, 0.4f, 2.8f}, yaw);
    solid(1.6, {0.5f, 3.2f, 0.5f}, 0);
}

void LandBuild::_fazenda(Vec3 c, bool paddock) {
    auto at = [&](double x, double z, double y = 0) { return c + Vec3(x, y, z); };
    b.plane(c, Vec2(38), Map::DIRT, 0, 0.02, P::DIRT);
    building(b, at(-6, -6), {14, 7, 10}, Map::RED, 0, P::WOOD, {.escada_x = true});
    b.ramp(at(-11, 9), 3, 3, 10, Map::WOOD);
    b.box(at(-11, 0.1, 1.5), {3, 3, 2}, Map::WOOD, Vec3(0), P::WOOD);  // before the barn
    for (double z : {-10.0, -4.0}) b.cylinder(at(8, z), 2.5, 9, Map::GRAY, 12, P::METAL);
    for (int i = 0; i < 8; ++i) {
        const double x = b.rng.real(-14, 14);
        const double z = b.rng.real(4, 16);
        prop(b, "fardo_feno", at(x, z), b.rng.real() * kTurn);
    }
    constexpr double kFence[][4] = {{18, 2, 18, 18}, {18, 18, 4, 18}, {-4, 18, -18, 18}, {-18, 18, -18, 2}};
    for (const auto& it : kFence)
        b.wall_line(at(it[0], it[1]), at(it[2], it[3]), 1, 0.2, Map::WOOD, P::WOOD, true);
    // The paddock round the barn; the dirt road comes in by its gate.
    constexpr double kPaddock[][4] = {{-18, 2, -18, -17}, {-18, -17, 19, -17}, {19, -17, 19, -4}};
    for (const auto& it : kPaddock)
        if (paddock) b.wall_line(at(it[0], it[1]), at(it[2], it[3]), 1, 0.2, Map::WOOD, P::WOOD, true);
    car(b, at(10, 6), 0.6);
}

// Industrial things are left out where a road, a house or the river is in their way.
void LandBuild::_ind(std::string_view name, Vec3 p, double yaw) {
    const Vec3 half = b.prop_box(name).size() * 0.5f;
    for (float x : {-1.0f, 0.0f, 1.0f})
        for (float z : {-1.0f, 0.0f, 1.0f})
            if (b.in_footprint(p + from_yaw(float(yaw)) * (half * Vec3(x, 0, z)))) return;
    if (m.roads.road_dist(p) < 5 || m.river.river_dist(p) < m.river.river_bank + 4 ||
        b.terrain_height(p) < River::WATER_Y + 0.4)
        return;
    constexpr float kSmall = 1;  // [m] half of what gives way to any thing
    if (std::min(half.x, half.z) < kSmall && room.is_taken(on_ground(p), std::max(half.x, half.z))) return;
    const Prop* row = Prop::find(prop(b, name, on_ground(p), yaw).id);
    if (row && row->id == name && !row->is_building())  // those have theirs
        b.foundation(on_ground(p), yaw, 2 * half.x, 2 * half.z, Map::CONCRETE.darkened(0.2f), P::CONCRETE);
    b._mark_footprint(p, from_yaw(float(yaw)), -half, half);  // no tree grows through it
}

void LandBuild::_fabrica(Vec3 c, bool yard) {
    auto at = [&](double x, double z, double y = 0) { return c + Vec3(x, y, z); };
    b.plane(c, Vec2(40), Map::CONCRETE, 0, 0.02, P::CONCRETE);
    building(b, at(6, -8), {20, 8, 12}, Map::BRICK);
    b.cylinder(at(15, 4), 1.5, 18, Map::BRICK, 12, P::BRICK);
    b.box(at(-10, 4, 3), {4, 0.3f, 14}, Map::GRAY, Vec3(0), P::METAL);
    for (double x : {-11.6, -8.4})
        for (double z : {-2.0, 10.0}) b.box(at(x, z, 1.5), {0.4f, 3, 0.4f}, Map::GRAY, Vec3(0), P::METAL);
    b.ramp(at(-10, 19), 3, 3, 8, Map::GRAY);
    container(b, at(-2, 8), 0);
    container(b, at(-2, 8), 0, {}, 1);
    container(b, at(6, 10), kQuarter);
    container(b, at(-14, -10), kQuarter);
    for (int i = 0; i < 6; ++i) {
        const double x = b.rng.real(-16, 16);
        const double z = b.rng.real(0, 16);
        clutter(b, at(x, z));
    }
    struct Thing {
        std::string_view name;
        double x, z, yaw;
    };
    constexpr Thing kThings[] = {{"ind_hangar", 0, -33, kQuarter},   {"ind_tanque", -27, 8, 0},
                                 {"ind_tubulacao", -24, -9, 0.5},    {"ind_tanque_grande", 24, -3, 0},
                                 {"ind_tubos", 25, 13, 0},           {"ind_gerador", 19, 12, 1.2},
                                 {"ind_caixa_eletrica", -7, -17, 0}, {"ind_cacamba", 11, 17, kQuarter},
                                 {"ind_sacos", 2, 16, 0.3},          {"ind_sacos", -4, 17, 1.4},
                                 {"ind_suporte", -19, 17, 0}};
    for (const Thing& it : kThings) _ind(it.name, at(it.x, it.z), it.yaw);
    const Vec3 corner = at(16, -18);
    _ind(_pick_by_place(CONTAINERS, on_ground(corner)), corner, kQuarter);
    // The yard is open to the river and to the dirt road. In the east, where a slope begins, the wall runs before tank and
    // pipes: people get past them.
    constexpr double kYard[][4] = {{-21, -4, -21, -22},
                                   {-21, -22, 19.3, -22},
                                   {19.3, -22, 19.3, 9},
                                   {19.3, 9, 20.8, 9},
                                   {20.8, 9, 20.8, 20}};
    for (const auto& it : kYard)
        if (yard)
            b.wall_line(at(it[0], it[1]), at(it[2], it[3]), 1.2, 0.25, Map::CONCRETE, P::CONCRETE, true);
}

void LandBuild::_ruinas(Vec3 c) {
    auto at = [&](double x, double z, double y = 0) { return c + Vec3(x, y, z); };
    b.plane(c, Vec2(36), Map::SAND, 0, 0.02, P::DIRT);
    for (int i = 0; i < 14; ++i) {
        const double angle = b.rng.real() * kTurn;
        const double away = b.rng.real(4, 15);
        const double height = b.rng.real(1, 3.5);
        const double length = b.rng.real(2, 5);
        const float yaw = float(b.rng.real(0, kHalf));
        const Vec3 p = c + from_yaw_front(float(angle)) * float(away);
        b.box(on_ground(p, height / 2), Vec3(0.7, height, length), Map::STONE, {0, yaw, 0}, P::STONE);
    }
    for (int i = 0; i < 6; ++i) {
        const Vec3 p = c + from_yaw_front(float((i + 0.5) * kTurn / 6)) * 7.0f;  // beside the ramp
        b.box(p + Vec3(0, 2, 0), {0.8f, 4, 0.8f}, Map::STONE, Vec3(0), P::STONE);
    }
    b.box(at(0, 0, 2), {5, 4, 5}, Map::STONE, Vec3(0), P::STONE);
    b.ramp(at(0, 11), 2.5, 4, 8.5, Map::WOOD);
}

void LandBuild::_posto(Vec3 c) {
    auto at = [&](double x, double z, double y = 0) { return c + Vec3(x, y, z); };
    b.plane(c, {36, 30}, Map::ASPHALT, 0, 0.02, P::ASPHALT);
    b.box(at(0, 4, 4.5), {14, 0.4f, 8}, Map::WALL_A, Vec3(0), P::PAINT);
    for (double x : {-6.0, 6.0})
        for (double z : {1.0, 7.0}) b.box(at(x, z, 2.15), {0.5f, 4.3f, 0.5f}, Map::RED, Vec3(0), P::PAINT);
    for (double x : {-3.0, 3.0}) b.box(at(x, 4, 0.8), {1, 1.6f, 0.8f}, Map::RED, Vec3(0), P::PAINT);
    building(b, at(0, -9), {12, 4, 7}, Map::WALL_B);
    car(b, at(-9, 10), 0.2);
    car(b, at(10, -1), 1.6);
    for (int i = 0; i < 5; ++i) prop(b, "traffic_cone", at(-12 + 2.5 * i, 13), 0, 1, false);
    prop(b, "barrier_trash", at(12, 9), 0.4);
    container(b, at(-14, -6), 0);
}

void LandBuild::_deposito(Vec3 c) {
    auto at = [&](double x, double z) { return c + Vec3(x, 0, z); };
    b.plane(c, Vec2(38), Map::CONCRETE.darkened(0.1f), 0, 0.02, P::CONCRETE);
    for (int x = 0; x < 4; ++x)
        for (int z = 0; z < 3; ++z) {
            const Vec3 slot = at(-13.5 + 9 * x, -11 + 11 * z);
            if (b.rng.real() < 0.2) continue;
            const double yaw = b.rng.real() < 0.6 ? 0 : kQuarter;
            container(b, slot, yaw);
            if (b.rng.real() < 0.3) container(b, slot, yaw, {}, 1);
        }
    _ind("ind_hangar", at(0, 33), kQuarter);
    _ind("ind_tanque_grande", at(23, 3), 0);
    _ind("ind_cacamba", at(-23, -8), 0);
    _ind("ind_gerador", at(23, -13), 0.7);
    _ind("ind_caixa_eletrica", at(-22, 8), kQuarter);
    for (int i = 0; i < 4; ++i) _ind("ind_bloqueio", at(-9 + 6 * i, -22), 0);
    for (int i = 0; i < 3; ++i) {
        const double yaw = b.rng.real(0, kHalf);
        _ind("ind_sacos", at(-18 + 18 * i, 20), yaw);
    }
}

}  // namespace game
