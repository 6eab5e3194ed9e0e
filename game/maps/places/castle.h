#pragma once
// The castle's hill, by which the island's ground is shaped, and its stone, which the cemetery uses too.
#include <algorithm>

#include "engine/base/exact.h"
#include "engine/base/math.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {

class Site;

inline constexpr double CASTLE_HILL = 15, CASTLE_TOP_R = 26, CASTLE_FOOT_R = 66;  // [m] height; radii
inline constexpr Color CASTLE_STONE{0.27f, 0.26f, 0.255f}, CASTLE_DARK{0.17f, 0.165f, 0.16f},
    CASTLE_ROOF{0.1f, 0.1f, 0.12f};

// [m] above the land at a point so far `away` from the castle's middle; the ground is at least that high.
inline double castle_hill(Vec3 away) {
    const double angle = exact::atan2(away.z, away.x);
    const double far =
        exact::hypot(away.x, away.z) * (1 + 0.1 * exact::sin(3 * angle) + 0.05 * exact::sin(5 * angle + 1.3));
    return CASTLE_HILL * clamp01((CASTLE_FOOT_R - far) / (CASTLE_FOOT_R - CASTLE_TOP_R));
}

void _cone(const Site& s, Vec3 base, double radius, double height, Color color);
void _fog_volume(MapBuilder& b, Vec3 center, Vec3 size, double density);

}  // namespace game
