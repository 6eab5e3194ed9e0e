#include "engine/base/exact.h"
#include "game/maps/island/island.h"
#include "game/maps/island/road_table.h"

namespace game {
namespace {

constexpr double RING_R = 84 * Island::MAP_SCALE / 3, RING_R_FOTO = 145;  // [m], round the stadium
constexpr Vec3 PONTE_FOTO{264, 0, -244};                                  // where the bridge's road begins

}  // namespace

std::vector<RoadLine> island_road_lines(const Island& island) {
    const bool drawn = island.has_mask();
    const int pieces = drawn ? 72 : 48;
    const double radius = drawn ? RING_R_FOTO : RING_R;
    std::vector<RoadLine> lines{{{}, drawn ? 8.0f : 7.0f, true}};
    for (int i = 0; i < pieces; ++i) {
        const double angle = 2 * 3.14159265358979 * i / pieces;
        lines[0].pts.push_back(island.stadium_c +
                               Vec3(radius * exact::cos(angle), 0, radius * exact::sin(angle)));
    }
    lines[0].pts.push_back(lines[0].pts.front());
    if (drawn)
        for (const RoadRow& row : ROAD_TABLE) {
            std::vector<Vec3> control;
            for (Vec2 p : row.over) control.push_back(Vec3(p.x, 0, p.y));
            lines.push_back({Roads::_smooth_road(control), row.w, row.asphalt});
        }
    lines.push_back({{PONTE_FOTO, flat(island.bridge_head())}, 7, true});
    return lines;
}

}  // namespace game
