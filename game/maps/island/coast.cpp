// The coast: what the pictures say, and the formula that stands in for them.
#include "game/maps/island/coast.h"

#include <algorithm>

#include "engine/base/exact.h"
#include "game/maps/island/island.h"

namespace game {
namespace {

// Answers where land ends and what covers its edge, from pictures if has_mask() holds and
// otherwise from a formula. Both sources give a coast distance below zero on land and above zero
// at sea, and the other methods rely on that sign. Pictures are read through Between, which turns
// a world position into four neighbouring pixels and blends them. Sand, cliffs, water and dry
// points then combine this distance with the marsh, the roads, the river and the bay.
constexpr double kLeastOutside = 18;  // [m] of sea beyond the picture's edge

// Pixel values sit at pixel centres, hence the -0.5: in a picture 4 wide, x = 0 gives fx = 1.5,
// halfway between pixels 1 and 2. Capping i and j at side - 2 keeps i + 1 in the picture on the
// last pixel. Call blend only after inside() has agreed.
struct Between {  // four pixels
    double fx, fz;
    int i, j;
    Between(Vec3 p, int side)
        : fx((p.x / IslandImages::MASK_WORLD + 0.5) * side - 0.5),
          fz((p.z / IslandImages::MASK_WORLD + 0.5) * side - 0.5),
          i(std::min(trunc_i(fx), side - 2)),
          j(std::min(trunc_i(fz), side - 2)) {}
    bool inside(int side) const { return fx >= 0 && fz >= 0 && fx <= side - 1 && fz <= side - 1; }
    template <class Pixel>
    double blend(Pixel pixel) const {
        const double x = fx - i, z = fz - j;
        return lerp(lerp(pixel(i, j), pixel(i + 1, j), x), lerp(pixel(i, j + 1), pixel(i + 1, j + 1), x), z);
    }
};

// The coast without a picture: a rounded square, [m] from its middle to a side and to the waves of it.
constexpr double COAST_S = 398, COAST_N = 4, BEACH_W = 16, BEACH_WIDE = 46;
constexpr double S = Island::MAP_SCALE / 3;

double rounded_square(Vec3 p) {
    const double x = p.x, z = p.z, r = std::sqrt(x * x + z * z);
    if (r < 1) return -COAST_S * S;
    const double c = std::abs(x) / r, s = std::abs(z) / r, a = exact::atan2(z, x);
    // The fourth root of the sum makes the square round: along an axis it is 1 and the coast lies
    // at 398 * S, on a diagonal about 0.84, so the coast lies at 473 * S.
    const double corner = std::sqrt(std::sqrt(c * c * c * c + s * s * s * s));
    static_assert(COAST_N == 4);
    return r - COAST_S * S / corner -
           (9 * exact::sin(5 * a + 0.7) + 5 * exact::sin(11 * a + 2.1) + 2 * exact::sin(23 * a + 4)) * S;
}

}  // namespace

double IslandImages::coast_pixel(int i, int j, Mask which) const {
    const uint8_t* pixel = &coast[(size_t(j) * size_t(coast_side) + size_t(i)) * 4];
    // The distance is stored in two bytes, high one first, in steps of 1/64 m from -512: bytes 128
    // and 0 give 0, the coast itself, and 130 and 0 give 8 m out at sea.
    return which == distance ? (pixel[0] * 256 + pixel[1]) / 64.0 - 512 : pixel[which + 1] / 255.0;
}

double IslandImages::_mask_at(Vec3 p, Mask which) const {
    const Between at(p, coast_side);
    if (at.inside(coast_side)) return at.blend([&](int i, int j) { return coast_pixel(i, j, which); });
    if (which != distance) return 0;
    const double last = coast_side - 1, x = std::clamp(at.fx, 0.0, last), z = std::clamp(at.fz, 0.0, last);
    const double dx = at.fx - x, dz = at.fz - z;
    // Beyond the picture it is open sea: the nearest edge pixel, raised to at least 18, plus the
    // way from there in metres.
    return std::max(coast_pixel(trunc_i(x), trunc_i(z), distance), kLeastOutside) +
           std::sqrt(dx * dx + dz * dz) * MASK_WORLD / coast_side;
}

double IslandImages::_feat_at(Vec3 p, int channel) const {
    // Without a feature picture each channel reads 0, so there is no forest and no cliff.
    if (feature_side == 0) return 0;
    const Between at(p, feature_side);
    if (!at.inside(feature_side)) return 0;
    return at.blend([&](int i, int j) {
        return double(features[(size_t(j) * size_t(feature_side) + size_t(i)) * 4 + size_t(channel)]);
    });
}

// --- what the island answers -------------------------------------------------------------------------------

double Island::coast_dist(Vec3 p) const {
    return has_mask() ? images_._mask_at(p, IslandImages::distance) : rounded_square(p);
}

double Island::swamp_at(Vec3 p) const { return has_mask() ? images_._mask_at(p, IslandImages::marsh) : 0; }

double Island::forest_at(Vec3 p) const { return images_._feat_at(p, 2) / 255; }

bool Island::near_sea(Vec3 p, double margin) const {
    constexpr double kMarshy = 0.05;
    if (has_mask()) return coast_dist(p) > -margin || swamp_at(p) > kMarshy;
    return sea_dist(p) < sea_outer + margin;
}

double Island::beach_width(Vec3 p) const {
    if (has_mask())
        return lerp(7.0, BEACH_W * 1.8, smoothstep(0.05, 0.5, images_._mask_at(p, IslandImages::sand))) * S *
                   0.6 +
               2;
    // The edges run downward, so this grows from 0 to 1 as z falls from -150 * S to -230 * S.
    const double north = smoothstep(-150 * S, -230 * S, double(p.z));
    const double span =
        smoothstep(-130 * S, -70 * S, double(p.x)) * (1 - smoothstep(190 * S, 240 * S, double(p.x)));
    return lerp(BEACH_W, BEACH_WIDE, north * span) * S;
}

double Island::coast_sand(Vec3 p) const {
    const double ragged = detail_.at(0.6 * p.x, 0.6 * p.z);
    if (has_mask()) {
        const double sand = images_._mask_at(p, IslandImages::sand);
        const double edge = smoothstep(-6.0, -1.0, coast_dist(p) + 2 * ragged);
        const double no_cliff = 1 - smoothstep(1.5, 5.0, images_._feat_at(p, 0) * 0.1);
        // Sand comes from the picture or, at 0.7 strength, from a strip along the water. Marsh
        // thins it, and cliffs of 5 m or more remove it.
        return std::max(smoothstep(0.15, 0.6, sand), 0.7 * edge) * (1 - swamp_at(p)) * no_cliff;
    }
    const double from_london = island_dist(p);
    if (from_london < island_r + 6) {
        const double edge = island_r - _island_sand_w(std::abs(angle_from(p, bridge_dir()))) + 2 * ragged;
        return smoothstep(edge - 1.5, edge + 2, from_london);
    }
    const double width = beach_width(p);
    return smoothstep(-width - 3, -width + 4, coast_dist(p) + 3 * ragged);
}

double Island::cliff_height(Vec3 p) const {
    const double height = images_._feat_at(p, 0) * 0.1;
    if (height <= 0.05) return 0;
    // High cliffs need a longer way down to the road: one of 10 m is whole again 26 m from it, one
    // of 20 m after 32 m.
    const double off_road = smoothstep(2.0, 2 + std::max(24.0, 1.5 * height), roads.road_dist(p));
    return height * smoothstep(1.0, -5.0, coast_dist(p)) * off_road;
}

bool Island::is_water(Vec3 p) const {
    constexpr double kShore = 6, kMarsh = 0.3;  // [m] over the beach, where it may reach; how marshy it is
    // Height comes first: at kWet or above a point is dry wherever it lies.
    if (p.y >= River::kWet) return false;
    if (coast_dist(p) > -kShore) return true;
    if (has_mask()) return swamp_at(p) > kMarsh;
    if (island_dist(p) > island_r - 2 && sea_dist(p) < sea_outer + 2) return true;
    return river.river_dist(p) < river.river_bank;
}

// Toward the middle of the map until it is dry.
Vec3 Island::land_point(Vec3 p, double margin) const {
    constexpr int kSteps = 60;
    constexpr float kStep = 6, kMiddle = 10;  // [m]
    for (int i = 0; i < kSteps; ++i) {
        const float away = flat_distance(p, Vec3(0));
        // Stopping 10 m from the middle keeps the division below away from zero. After 60 steps,
        // 360 m, the point is returned even if it is not yet dry.
        if (away < kMiddle || coast_dist(p) < -beach_width(p) - margin) break;
        p -= flat(p) * (kStep / away);
    }
    return p;
}

}  // namespace game
