/*
 * Turns tables of planned points into road lines, with the ring round the stadium as the first.
 * Where the coast is drawn, the rows of ROAD_TABLE are used in metres as they stand and a straight
 * road to the bridge comes last; otherwise ROAD_NET is scaled and its first row is led on to the
 * bridge. A row's points go through Roads::_smooth_road and come out as a line with the row's
 * width and surface. Other code refers to a road by its place in the result, so the order counts.
 */
#include "engine/base/exact.h"
#include "game/maps/island/island.h"
#include "game/maps/island/road_table.h"

namespace game {
namespace {

// S is 1 at a MAP_SCALE of 3; at 6 a planned 100 becomes 200 m.
constexpr double S = Island::MAP_SCALE / 3;
// Rows of ROAD_NET that leave the ring begin about 84 from the origin before scaling, as (59.4,
// -59.4) does. With another number here they would no longer meet it.
constexpr double RING_R = 84 * S, RING_R_FOTO = 145;  // [m], round the stadium
constexpr Vec3 PONTE_FOTO{264, 0, -244};              // where the bridge's road begins

struct PlainRow {
    float w;  // [m]
    bool asphalt;
    std::vector<Vec2> over;  // as planned for a smaller island
};
// Where no picture draws the coast. The first leads on to the bridge.
// clang-format off
const std::vector<PlainRow> ROAD_NET = {
    {7, true, {{59.4f, -59.4f}, {100, -100}, {125, -125}}},
    {7, true, {{-165, -14}, {-200, 8}, {-226, 55}, {-233, 110}, {-226, 160}, {-230, 192}}},
    {6, true, {{0, 84}, {0, 180}, {0, 224}, {0, 278}}},
    {6, true, {{-78.9f, -28.7f}, {-125, -20}, {-165, -14}, {-205, -35}, {-225, -75}, {-238, -115}, {-252, -148}}},
    {6, true, {{78.9f, -28.7f}, {125, -62}, {155, -81}, {185, -100}, {222, -110}, {238, -96}}},
    {6, true, {{0, -84}, {0, -140}, {0, -188}}},
    {6, true, {{59.4f, 59.4f}, {100, 90}, {130, 110}}},
    {5, false, {{-205, -35}, {-193, -39}}},
    {4.5f, false, {{222, -110}, {212, -70}, {228, -25}, {258, 20}}},
    {4.5f, false, {{238, -96}, {290, -72}, {322, -25}, {322, 58}}},
    {4.5f, false, {{0, -140}, {17, -155}}},
    {4.5f, false, {{0, -188}, {-10, -235}, {-22, -269}}},
    {4.5f, false, {{-22, -214}, {-55, -232}, {-92, -262}}},
    {4.5f, false, {{-154, -290}, {-196, -292}, {-238, -284}}},
    {4.5f, false, {{-270, -238}, {-268, -210}, {-265, -187}}},
    {4.5f, false, {{-205, -35}, {-235, -50}, {-264, -60}}},
    {4.5f, false, {{-235, -50}, {-243, -15}, {-250, 15}}},
    {4.5f, false, {{-226, 55}, {-238, 54}, {-250, 52}}},
    {5, false, {{-59.4f, 59.4f}, {-82, 100}, {-100, 128}}},
    {4.5f, false, {{-121, 140}, {-131, 131}}},
    {4.5f, false, {{-103, 172}, {-108, 213}}},
    {4.5f, false, {{-80, 240}, {-30, 228}, {0, 224}, {30, 228}, {57, 234}}},
    {4.5f, false, {{-140, 246}, {-167, 250}, {-194, 240}}},
    {4.5f, false, {{152, 142}, {178, 180}, {206, 212}}},
    {4.5f, false, {{129, 240}, {165, 244}, {198, 240}}},
    {4.5f, false, {{125, -125}, {103, -170}, {80, -215}}},
    {4.5f, false, {{0, -302}, {20, -305}, {38, -306}}},
    {5, false, {{-226, 55}, {-270, 105}, {-336, 114}, {-384, 138}, {-378, 204}, {-387, 300}, {-420, 384}, {-440, 428}}},
    {5, false, {{322, 58}, {352, 96}, {384, 134}, {398, 142}}},
    {4.5f, false, {{282, 236}, {336, 196}, {384, 134}}},
    {5, false, {{-264, -60}, {-312, -50}, {-356, -38}}},
};
// clang-format on

RoadLine ring(Vec3 center, double radius, int pieces, float width) {
    RoadLine line{{}, width, true};
    // Points lie evenly on the circle: 72 pieces at 145 m put them about 12.7 m apart.
    for (int i = 0; i < pieces; ++i) {
        const double angle = 2 * 3.14159265358979 * i / pieces;
        line.pts.push_back(center + Vec3(radius * exact::cos(angle), 0, radius * exact::sin(angle)));
    }
    // The first point is repeated to close the ring, so 48 pieces make 49 points.
    line.pts.push_back(line.pts.front());
    return line;
}

}  // namespace

std::vector<RoadLine> island_road_lines(const Island& island) {
    auto through = [](const std::vector<Vec2>& over, double scale) {
        std::vector<Vec3> control;
        for (Vec2 p : over) control.push_back(Vec3(p.x * scale, 0, p.y * scale));
        return control;
    };
    const Vec3 bridge = flat(island.bridge_head());
    std::vector<RoadLine> lines;
    if (island.has_mask()) {
        lines.push_back(ring(island.stadium_c, RING_R_FOTO, 72, 8));
        for (const RoadRow& row : ROAD_TABLE)
            lines.push_back({Roads::_smooth_road(through(row.over, 1)), row.w, row.asphalt});
        lines.push_back({{PONTE_FOTO, bridge}, 7, true});
        return lines;
    }
    lines.push_back(ring(Vec3(0), RING_R, 48, 7));
    for (const PlainRow& row : ROAD_NET) {
        std::vector<Vec3> control = through(row.over, S);
        // While the list holds just the ring, this is the first row, and the bridge head becomes
        // the last point of its curve. Another row moved to the top of ROAD_NET would be led to
        // the bridge instead.
        if (lines.size() == 1) control.push_back(bridge);
        lines.push_back({Roads::_smooth_road(control), row.w, row.asphalt});
    }
    return lines;
}

}  // namespace game
