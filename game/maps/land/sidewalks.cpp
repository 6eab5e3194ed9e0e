// Kerbs and pavement along paved roads.
#include <algorithm>

#include "game/maps/land/land_build.h"

namespace game {

using Map = MapBuilder;
using P = Pattern;

// Each asphalt road is cut into pieces of kPiece, and a piece is built on both sides or on
// neither, since the tests look at the road's middle there.
void LandBuild::sidewalks() {
    constexpr double kPiece = 6, kShown = 5.96;  // [m]
    const std::vector<RoadLine>& lines = m.roads.road_lines();
    for (int number = 0; number < std::ssize(lines); ++number) {
        const RoadLine& line = lines[size_t(number)];
        if (!line.asphalt) continue;
        const int pieces = trunc_i(line.len / kPiece);
        for (int i = 0; i < pieces; ++i) {
            // The row is centred, so the rest is shared by both ends: 20 m of road give 3 pieces,
            // at 4, 10 and 16 m, and a road under 6 m gives none.
            const double s = line.len / 2 + (i + 0.5 - pieces / 2.0) * kPiece;
            const GameMap::OnLine on = Roads::line_sample(line, s);
            const Vec3 p = on.point, way = on.direction;
            if (m.river.river_dist(p) < m.river.river_bank + 8 || m.near_sea(p, 24) ||
                m.roads.road_dist(p, number) < 9 || !room._clear_of_features(p, -6) ||
                std::ranges::any_of(m.bases, [&](Vec3 base) { return flat_distance(p, base) < 34; }))
                continue;
            const Vec3 right = glm::cross(way, kUp), turn{0, yaw_front(way), 0};
            for (double side : {-1.0, 1.0}) {
                // For a road 6 m wide the kerb reaches from 3.01 to 3.23 m off the middle and the
                // paving from 3.225 to 4.875, so no gap shows between them.
                const Vec3 kerb = p + right * float(side * (line.w / 2 + 0.12)),
                           walk = p + right * float(side * (line.w / 2 + 1.05));
                b.visual_box(on_ground(kerb, 0.06), Vec3(0.22, 0.28, kShown), Map::CONCRETE.lightened(0.05f),
                             turn, P::CONCRETE);
                b.visual_box(on_ground(walk, 0.02), Vec3(1.65, 0.2, kShown), Map::PAVING.darkened(0.05f),
                             turn, P::PAVING);
            }
        }
    }
}

}  // namespace game
