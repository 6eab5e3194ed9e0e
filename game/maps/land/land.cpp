/*
 * Tells how far a point lies outside a rectangle of level ground, 0 within it, and how strongly
 * the fires have burnt a spot.
 */
#include "game/maps/land/land.h"

#include <algorithm>

namespace game {

double LevelGround::distance(Vec3 p) const {
    const double dx = std::max({x0 - p.x, p.x - x1, 0.0}), dz = std::max({z0 - p.z, p.z - z1, 0.0});
    return std::sqrt(dx * dx + dz * dz);
}

double Land::burn_at(Vec3 p) const {
    double most = 0;
    for (const BurnZone& zone : burn_zones) {
        const double away = flat_distance(p, zone.center);
        if (away > 1.3 * zone.radius) continue;
        // With noise from -1 to 1 the edge lies between 0.5 and 1.2 radii, within the cut above.
        const double edge = zone.radius * (0.85 + 0.35 * detail_.at(2 * p.x, 2 * p.z));
        most = std::max(most, 1 - smoothstep(0.75 * edge, edge, away));
    }
    return most;
}

}  // namespace game
