// London's island, the bay round it and the beach that faces it, as shapes that need no picture.
#include <algorithm>

#include "engine/base/exact.h"
#include "game/maps/island/island.h"
#include "game/maps/places/london.h"

namespace game {
namespace {

// Answers how far a point is from London's island and its bay, and bends a given ground height h
// to fit them. Directions are angles round island_c, mostly measured from the bridge, and they
// decide how wide the sand is and how far the shore bulges. The three height methods share one
// pattern: each returns h unchanged outside its reach and blends towards its own shape inside. The
// width from _island_sand_w serves both island_sand and _sea_height, so sand and slope stay
// together.
double flat_length(double x, double z) { return std::sqrt(x * x + z * z); }

}  // namespace

// From the island towards the origin of the map; sea_dist takes the opposite as the way out to
// sea.
Vec3 Island::bridge_dir() const { return normalise(-flat(island_c)); }

double Island::angle_from(Vec3 p, Vec3 direction) const {
    return angle_difference(ground_angle(direction), ground_angle(p - island_c));
}

double Island::_island_sand_w(double from_bridge) const {
    // In radians from the bridge: 5 m up to 0.25, 17 m from 0.6, and 26 m from 2.4 on.
    return lerp(5.0, 17.0, smoothstep(0.25, 0.6, from_bridge)) + 9 * smoothstep(1.6, 2.4, from_bridge);
}

double Island::island_sand(Vec3 p) const { return _island_sand_w(std::abs(angle_from(p, bridge_dir()))); }

// Its shore is round where the bridge and the beach are, and swells into bays and a cape behind.
double Island::island_dist(Vec3 p) const {
    const double away = flat_length(double(p.x) - island_c.x, double(p.z) - island_c.z);
    const double a = ground_angle(p - island_c), behind = std::abs(angle_from(p, bridge_dir()));
    double room = lerp(0.0, 0.5, smoothstep(0.3, 1.2, behind)) + 0.5 * smoothstep(1.5, 2.2, behind);
    room *= smoothstep(BEACH_ARC, BEACH_ARC + 0.3, double(std::abs(angle_from(p, beach_c - island_c))));
    const double waves =
        9 + 12 * exact::sin(3 * a + 1) + 8 * exact::sin(5 * a + 2.4) + 3 * exact::sin(11 * a + 0.7);
    const double out = (waves + std::sqrt(waves * waves + 16)) / 2;
    const double turn = (behind - 2.6) / 0.45, cape = 26 * exact::exp(-turn * turn);
    // The bulge is taken off the distance, so callers can compare with the plain island_r: 110 m
    // out, where the shore swells by 20, counts as 90.
    return away - (out + cape) * room;
}

double Island::sea_dist(Vec3 p) const {
    const double x = double(p.x) - island_c.x, z = double(p.z) - island_c.z;
    const Vec3 out = -bridge_dir();
    // On the map's side the bay is round; beyond the island it is a strip along the ray out to
    // sea. Both formulas agree where the product is 0, so there is no step.
    if (x * out.x + z * out.z <= 0) return flat_length(x, z);
    return std::abs(x * out.z - z * out.x);
}

double Island::beach_weight(Vec3 p) const {
    return 1 - smoothstep(BEACH_ARC, BEACH_ARC + 0.12, double(std::abs(angle_from(p, beach_c - island_c))));
}

double Island::_beach_height(Vec3 p, double h) const {
    const double away = flat_distance(p, island_c), weight = beach_weight(p);
    if (weight == 0 || away < sea_outer - 60 || away > sea_outer + 104) return h;
    const double beach =
        lerp(SEA_FLOOR * 0.6, 0.0, smoothstep(sea_outer - 56, sea_outer + BEACH_SAND + 3, away));
    const double inland = smoothstep(sea_outer + 84, sea_outer + 104, away);
    return lerp(h, lerp(beach, h, inland), weight);
}

double Island::_london_height(Vec3 p, double h) const {
    constexpr double kBlend = 30, kRoundHouse = 12, kFarthest = 300;  // [m]
    const double away = flat_distance(p, island_c);
    double natural = smoothstep(london_flat, london_flat + kBlend, away);
    if (natural == 0 || away > kFarthest) return lerp(ISLAND_Y, h, natural);
    auto level = [&](const LondonLot& lot) {
        const double from = flat_distance(p, {lot.at.x, 0, lot.at.y}) - lot.radius();
        // Level up to 1 m outside a lot's radius, natural from 12 m on. The minimum lets the
        // flattest of several lots win, in whatever order they come.
        natural = std::min(natural, smoothstep(1.0, kRoundHouse, from));
    };
    std::ranges::for_each(LD_CASAS, level), level(LD_RUINA);
    return lerp(ISLAND_Y, h, natural);
}

double Island::_sea_height(Vec3 p, double h) const {
    const double away = sea_dist(p);
    if (away > sea_outer + 14) return h;
    const double from_london = island_dist(p), sand = _island_sand_w(std::abs(angle_from(p, bridge_dir())));
    double island;
    if (from_london < island_r) {
        island = lerp(ISLAND_Y, WATER_Y - 0.3, clamp01((from_london - island_r + sand) / sand)) +
                 detail_.at(p.x, p.z) * 0.25 * smoothstep(island_r - sand, island_r - sand + 4, from_london);
    } else {
        island = lerp(WATER_Y - 0.3, SEA_FLOOR, smoothstep(island_r, island_r + 30, from_london));
    }
    double shore = std::max(h, WATER_Y + 0.8);
    // Inland the shore is held at least 0.8 above the water; over the last 8 m to the coast it
    // returns to h. The next step gives h back near the river too, so its bed is not filled.
    shore = lerp(shore, h, smoothstep(-8.0, 0.0, coast_dist(p)));
    shore = lerp(std::min(h, shore), shore,
                 smoothstep(river.river_bank - 2, river.river_bank + 8, river.river_dist(p)));
    return lerp(island, shore, smoothstep(sea_outer - 12, sea_outer + 14, away));
}

}  // namespace game
