/*
 * Links buildings by their wire anchors, the pairs of facade corners that `_facade_details` leaves
 * in `_wire_anchors`. `wires` takes the whole list, picks a near partner for each pair, hangs a
 * sagging `Cable` between their closest corners and lays it as eight thin straight boxes.
 * `runs_through_a_house` samples that curve against `b.built` and vetoes a cable that would pass
 * through a building, so the houses have to stand first.
 */
#include "game/worldkit/builder/cables.h"

#include <algorithm>
#include <optional>
#include <set>

namespace game {

bool runs_through_a_house(const MapBuilder& b, const Cable& cable) {
    constexpr float kStep = 0.3f, kInWall = 0.02f;  // [m]; it may hang on the wall's face
    const float length = flat_distance(cable.from, cable.to);
    const Vec3 middle = cable.at(0.5f);
    const int steps = std::max(int(std::ceil(length / kStep)), 1);
    return std::ranges::any_of(b.built, [&](const BuiltHouse& house) {
        const Vec3 half = house.size * 0.5f;
        // The two half sides added together are never less than the half diagonal, so this quick
        // test can't skip a house that the cable touches.
        if (flat_distance(house.base, middle) > length / 2 + half.x + half.z) return false;
        const Mat3 inward = glm::transpose(from_yaw(house.yaw));
        for (int i = 0; i <= steps; ++i) {
            const Vec3 p = inward * (cable.at(float(i) / float(steps)) - house.base);
            if (p.y > 0 && p.y < house.size.y && std::abs(p.x) < half.x - kInWall &&
                std::abs(p.z) < half.z - kInWall)
                return true;
        }
        return false;
    });
}

void wires(MapBuilder& b) {
    constexpr float kNearest = 6, kFarthest = 26, kRise = 4;  // [m]
    constexpr int kPieces = 8;
    // Emptied before the test for light mode, so the anchors are used up there too.
    const std::vector<std::array<Vec3, 2>> ends = std::exchange(b._wire_anchors, {});
    if (b.leve) return;
    const int material = b.material_of({0.06f, 0.06f, 0.06f}, Pattern::METAL);
    std::set<std::pair<size_t, size_t>> strung;
    for (size_t i = 0; i < ends.size(); ++i) {
        std::optional<size_t> best;
        float least = kFarthest;
        for (size_t k = 0; k < ends.size(); ++k) {
            const float far = glm::distance(ends[i][0], ends[k][0]);
            if (k == i || far <= kNearest || far >= least || std::abs(ends[i][0].y - ends[k][0].y) >= kRise)
                continue;
            // The smaller index comes first, so i to k and k to i count as one link, and the
            // partner must look for its next nearest.
            if (!strung.contains(std::minmax(i, k))) least = far, best = k;
        }
        if (!best) continue;
        // Noted before the house test: a vetoed link isn't tried again from its other end.
        strung.insert(std::minmax(i, *best));
        // From the corners that are nearest to each other: not across the windows.
        Cable cable{ends[i][0], ends[*best][0]};
        for (Vec3 one : ends[i])
            for (Vec3 other : ends[*best])
                if (glm::distance(one, other) < glm::distance(cable.from, cable.to)) cable = {one, other};
        // A span of 10 m hangs 0.6 m in the middle.
        cable.sag = 0.25f + 0.035f * glm::distance(cable.from, cable.to);
        if (runs_through_a_house(b, cable)) continue;
        Vec3 from = cable.from;
        for (int piece = 1; piece <= kPieces; ++piece) {
            const Vec3 to = cable.at(float(piece) / kPieces);
            b._add_part(MapForm::box({0.025f, 0.025f, glm::distance(from, to)}),
                        {looking_along(to - from), (from + to) * 0.5f}, material);
            from = to;
        }
    }
}

}  // namespace game
