/*
 * Returns two asphalt roads: a closed ring round the stadium, larger and 8 m wide where the coast
 * is drawn and 7 m wide elsewhere, then a straight one from PONTE_FOTO to the bridge head.
 */
#include "game/maps/island/road_table.h"

#include "engine/base/exact.h"
#include "game/maps/island/island.h"

namespace game {
namespace {

constexpr double RING_R = 84 * Island::MAP_SCALE / 3, RING_R_FOTO = 145;  // [m], round the stadium
constexpr Vec3 PONTE_FOTO{264, 0, -244};                                  // where the bridge's road begins

}  // namespace

std::vector<RoadLine> island_road_lines(const Island& island) {
    const bool drawn = island.has_mask();
    const int pieces = drawn ? 72 : 48;
    const double radius = drawn ? RING_R_FOTO : RING_R;
    RoadLine ring{{}, drawn ? 8.0f : 7.0f, true};
    for (int i = 0; i < pieces; ++i) {
        const double angle = 2 * 3.14159265358979 * i / pieces;
        ring.pts.push_back(island.stadium_c +
                           Vec3(radius * exact::cos(angle), 0, radius * exact::sin(angle)));
    }
    // Back at the first point, the ring is closed: 72 pieces make 73 points.
    ring.pts.push_back(ring.pts.front());
    return {ring, {{PONTE_FOTO, flat(island.bridge_head())}, 7, true}};
}

}  // namespace game
