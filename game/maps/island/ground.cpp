// The island's heights and colours, before anything is built on it.
#include <algorithm>

#include "engine/base/exact.h"
#include "game/maps/island/island.h"
#include "game/maps/places/castle.h"
#include "game/maps/places/favela_ground.h"

namespace game {
namespace {

constexpr LevelGround AIRPORT_FLAT{-758, -250, -623, 180}, PORT_FLAT{610, 38, 806, 448};

double stretched(double across, double field) { return across / (field / 2 + 10 + 34); }

}  // namespace

// 0: level for what stands there, 1: nothing does.
double Island::wild(Vec3 p) const {
    double flat = 1;
    constexpr double kYard = 21.5;  // [m] from a base's middle to the corners of its walls
    for (Vec3 base : bases) flat = std::min(flat, smoothstep(kYard, 36.0, double(flat_distance(p, base))));
    for (const auto* list : {&pois, &extra_pois})
        for (const MapPlace& place : *list)
            if (!place.slope)
                flat = std::min(
                    flat, smoothstep(place.r + 1.0, place.r + 13.0, double(flat_distance(p, place.pos))));
    for (const LevelGround& it : level_) flat = std::min(flat, smoothstep(1.0, 13.0, it.distance(p)));
    for (const MapPlace& place : future_places)
        flat = std::min(flat, smoothstep(0.8 * place.r, place.r + 20.0, double(flat_distance(p, place.pos))));
    return flat;
}

// 0: level, 1: as high as it wants to be. High banks beside roads lie farther back, so that one can drive up.
double Island::_flatness(Vec3 p, double high) const {
    return std::min(wild(p), smoothstep(3.0, 3 + std::max(8.0, 2.5 * high), roads.road_dist(p)));
}

double Island::_height_at(Vec3 p) const {
    double h = relief_at(p);
    h = river.carved(p, h * _flatness(p, std::abs(h)));

    constexpr double kTerrace = 5.5, kDrop = 3;  // [m] of a quarry
    for (const MapPlace& place : extra_pois) {
        const double in = 0.75 * place.r - flat_distance(p, place.pos);
        if (place.kind == "pedreira" && in > 0) h -= kDrop * std::min(std::ceil(in / kTerrace), 4.0);
    }
    h = _coast_height(p, h);
    h = has_mask() ? _london_height(p, h) : _sea_height(p, h);
    h = _beach_height(p, h);
    if (has_mask()) h = marsh_and_cliffs(p, h);
    h = flat_grounds(p, h);
    for (const Bunker& bunker : bunkers) h = _bunker_height(p, h, bunker);
    for (const MapPlace& place : extra_pois) {
        if (place.kind == "castelo" && flat_distance(p, place.pos) < 1.2 * CASTLE_FOOT_R)
            h = std::max(h, castle_hill(p - place.pos));
        if (place.kind == "favela") {
            const double terraces = favela_ground(p, place.pos, h);
            h = has_mask() ? lerp(terraces, h, smoothstep(-14.0, -3.0, coast_dist(p))) : terraces;
        }
    }
    return h;
}

double Island::_coast_height(Vec3 p, double h) const {
    // [m] over which hills rise behind the beach; its height there.
    constexpr double kInland = 45, kBank = 1.2;
    const double coast = coast_dist(p), width = beach_width(p);
    if (coast < -width - kInland) return h;
    const double edge = WATER_Y - 0.3;
    const double bank = kBank * wild(p);  // or it would bury the floors of places
    double shore = coast < 0 ? lerp(bank, edge, smoothstep(-width, 0.0, coast))
                             : lerp(edge, SEA_FLOOR, smoothstep(0.0, 45.0, coast));
    // The river flows out through the beach.
    const double by_river = 1 - smoothstep(river.river_bank, river.river_bank + 14, river.river_dist(p));
    shore = lerp(shore, std::min(h, shore), by_river);
    return lerp(h, shore, smoothstep(-width - kInland, -width, coast));
}

double Island::marsh_and_cliffs(Vec3 p, double h) const {
    const double marsh = swamp_at(p);
    if (marsh > 0) h = lerp(h, WATER_Y - 0.75 + detail_.at(p.x, p.z) * 0.35, smoothstep(0.0, 0.6, marsh));
    return h + cliff_height(p);
}

// What the largest places want of the ground.
double Island::flat_grounds(Vec3 p, double h) const {
    const double x = stretched(p.x - stadium_c.x, 64), z = stretched(p.z - stadium_c.z, 90);
    h = lerp(0.0, h, smoothstep(1.0, 1.4, std::sqrt(x * x + z * z)));
    if (!has_mask()) return h;
    h = lerp(0.0, h, smoothstep(0.0, 25.0, AIRPORT_FLAT.distance(p)));
    return lerp(std::min(h, 0.1), h, smoothstep(0.0, 15.0, PORT_FLAT.distance(p)));
}

// A level square with a pit for the room under it, and a ramp down to its door.
double Island::_bunker_height(Vec3 p, double h, const Bunker& bunker) const {
    constexpr double kCell = 3.5, kDepth = 4.5, kRound = 0.01;  // [m]
    const double away = flat_distance(p, bunker.center);
    if (away > 30) return h;
    h = lerp(double(bunker.ground), h, smoothstep(24.0, 30.0, away));
    const Vec3 local = from_yaw(-bunker.yaw) * flat(p - bunker.center);
    const double x = std::abs(local.x) - kRound, z = local.z, floor = bunker.ground - kDepth;
    if (x <= 2 * kCell && std::abs(z) <= kCell + kRound) return floor;
    if (x <= kCell && z > kCell && z <= 5 * kCell + kRound)
        return lerp(floor, double(bunker.ground), (z - kCell) / (4 * kCell));
    return h;
}

Color Island::_terrain_tint(Vec3 p, Vec3 normal) const {
    const double v = detail_.at(p.x, p.z), steep = 1 - normal.y;
    double dry = clamp01(1.6 * v) * 0.6 + smoothstep(9.0, 22.0, double(p.y)) * 0.45;
    dry *= 1 - smoothstep(-1.0, -5.0, double(p.y));
    double dirt = smoothstep(0.16, 0.3, steep), rock = smoothstep(0.32, 0.5, steep);
    const double ragged = detail_.at(0.35 * p.x, 0.35 * p.z) * 12 + 4 * v;
    for (const auto* list : {&pois, &extra_pois})
        for (const MapPlace& place : *list) {
            if (place.kind == "londres") continue;
            const double away = flat_distance(p, place.pos), r = place.r;
            dirt = std::max(dirt, 1 - smoothstep(r - 5 + ragged, r + 4 + ragged, away));
            if (place.kind == "pedreira") rock = std::max(rock, 1 - smoothstep(0.7 * r, 0.8 * r, away));
        }
    rock = std::max(rock, smoothstep(0.25, 0.7, images_._feat_at(p, 1) / 255));
    dirt = std::max(dirt, smoothstep(0.25, 0.7, images_._feat_at(p, 3) / 255));
    const double mud =
        std::max(smoothstep(0.05, 0.3, swamp_at(p)),
                 1 - smoothstep(river.river_bank - 1, river.river_bank + 4, river.river_dist(p)));
    dirt = std::max(dirt, mud), dry *= 1 - mud;
    return {float(dirt), float(clamp01(dry)), float(rock), float(1 - burn_at(p))};
}

}  // namespace game
