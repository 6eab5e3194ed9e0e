// Where roads cross water.
#include <algorithm>

#include "game/maps/land/land_build.h"

namespace game {

using Map = MapBuilder;
using P = Pattern;

void LandBuild::_bridges() {
    constexpr double kShore = 4, kDryBetween = 6;  // [m]
    const std::vector<Vec3>& river = m.river.river();
    for (const RoadLine& line : m.roads.road_lines()) {
        struct Span {
            double from, to;  // [m] along the road
        };
        std::vector<Span> spans;
        double along = 0;
        for (size_t i = 1; i < line.pts.size(); ++i) {
            const Vec3 a = line.pts[i - 1], z = line.pts[i];
            for (size_t k = 1; k < river.size(); ++k) {
                const auto it = crossing(a, z, river[k - 1], river[k]);
                if (!it) continue;
                const double at = along + double(glm::distance(a, it->at)),
                             half = (River::river_bank + kShore) / std::max(it->sine, 0.45);
                if (!spans.empty() && at - half <= spans.back().to + kDryBetween)
                    spans.back().to = std::max(spans.back().to, at + half);
                else
                    spans.push_back({at - half, at + half});
            }
            along += double(glm::distance(a, z));
        }
        for (const Span& span : spans) {
            const auto [point, way] = Roads::line_sample(line, (span.from + span.to) / 2);
            bridge(point, way, span.to - span.from, line.w + 2);
        }
    }
}

void LandBuild::bridge(Vec3 c, Vec3 way, double length, double width) {
    constexpr double kThick = 0.6, kProud = 0.02;  // [m] above the ground, or both would flicker
    const float yaw = yaw_front(way);
    const Vec3 turn{0, yaw, 0}, right = glm::cross(way, kUp);
    b.box(c + Vec3(0, kProud - kThick / 2, 0), Vec3(width, kThick, length), Map::CONCRETE, turn, P::CONCRETE);
    for (double side : {-1.0, 1.0}) {
        const Vec3 rim = c + right * float(side * (width / 2 - 0.15)), half = way * float(length / 2);
        b.wall_line(rim - half, rim + half, 1, 0.25, Map::CONCRETE, P::CONCRETE);
    }
    for (double pier : {-0.25, 0.25})
        b.box(c + way * float(pier * length) + Vec3(0, -0.3 + River::river_floor / 2, 0),
              Vec3(0.7 * width, -River::river_floor, 1.2), Map::CONCRETE.darkened(0.15f), turn, P::CONCRETE);
}

}  // namespace game
