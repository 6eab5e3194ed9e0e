// What stands along the roads.
#include "game/maps/land/land_build.h"
#include "game/worldkit/builder/props.h"

namespace game {

// Posts on alternate sides, on a large map along dirt roads too, and two armoured wrecks on the way to the middle.
void LandBuild::_road_props() {
    const bool small = m.size_mult < 1.5;
    const std::vector<RoadLine>& lines = m.roads.road_lines();
    for (int number = 0; number < std::ssize(lines); ++number) {
        const RoadLine& line = lines[size_t(number)];
        if (small && !line.asphalt) continue;
        const double gap = (small ? 26 : 42) * (line.asphalt ? 1 : 1.6);  // [m]
        int post = 0;
        for (double s = gap / 2; s < line.len; s += gap, ++post) {
            const auto [middle, way] = Roads::line_sample(line, s);
            const Vec3 out = glm::cross(way, kUp) * (post % 2 ? -1.0f : 1.0f),
                       p = middle + out * (line.w / 2 + 1.2f);
            if (!room._clear_of_features(p, -6) || m.roads.road_dist(p, number) < 6 ||
                m.river.river_dist(p) < m.river.river_bank + 6 || m.near_sea(p, 20))
                continue;
            prop(b, post % 2 || !line.asphalt ? "poste_madeira" : "street_light", on_ground(p),
                 yaw_front(out), 0.85, false);
        }
    }
    for (size_t team : {size_t(0), size_t(2)}) {
        const Vec3 ahead = normalise(-m.bases[team]), right = glm::cross(ahead, kUp);
        constexpr double kLong = 3.5;  // [m] from its middle
        for (float side : {9.0f, -9.0f}) {
            const Vec3 p = m.bases[team] + ahead * 34.0f + right * side;
            if (!room._clear_of_features(p, -4) || m.roads.road_dist(p) <= 3 || room.in_a_tree(p, kLong))
                continue;
            prop(b, "blindado", on_ground(p), yaw_front(ahead) + 1.2);
            break;
        }
    }
}

}  // namespace game
