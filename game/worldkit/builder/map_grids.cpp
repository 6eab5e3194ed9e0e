// Where things stand already, in grids of the ground: paved places, buildings, and the ways through doors.
#include <algorithm>
#include <cmath>

#include "game/worldkit/builder/map_builder.h"

namespace game {
namespace {

// Remembers occupied ground as cells in x and z, so that later placement can ask about a spot
// cheaply. Paving and building footprints fill two sets, and near_urban asks both. Passages keep
// their exact points, since _off_passage pushes positions away from them by true distance.
constexpr double kUrban = 4, kFootprint = 2, kPassage = 4;  // [m] the sides of the cells

// The step through uint32_t keeps the sign bits of a negative j out of the half that holds i.
uint64_t cell(int i, int j) { return uint64_t(uint32_t(i)) << 32 | uint32_t(j); }
uint64_t cell_at(Vec3 point, double size) { return cell(floor_i(point.x / size), floor_i(point.z / size)); }

bool any_near(const std::unordered_set<uint64_t>& cells, Vec3 point, double size, double distance) {
    // Searches a square of whole cells, so it misses no mark within the distance but finds some
    // beyond: 5 m with 4 m cells reaches 2 cells, up to nearly 12 m along an axis.
    int i = floor_i(point.x / size), j = floor_i(point.z / size),
        reach = static_cast<int>(std::ceil(distance / size));
    for (int di = -reach; di <= reach; ++di)
        for (int dj = -reach; dj <= reach; ++dj)
            if (cells.contains(cell(i + di, j + dj))) return true;
    return false;
}

}  // namespace

double MapBuilder::terrain_height(Vec3 point) const {
    if (ground.n) return ground.height(point);
    return ground_height ? ground_height(point) : 0;
}

void MapBuilder::_mark_urban_disc(Vec3 center, double radius) {
    int i = floor_i(center.x / kUrban), j = floor_i(center.z / kUrban),
        reach = static_cast<int>(std::ceil(radius / kUrban));
    // Measured from cell to cell with half a cell to spare: radius 5 allows 7 m, so the diagonal
    // neighbour at 5.7 m counts and the second cell at 8 m does not.
    for (int di = -reach; di <= reach; ++di)
        for (int dj = -reach; dj <= reach; ++dj)
            if (std::sqrt(double(di * di + dj * dj)) * kUrban <= radius + 2)
                urban_.insert(cell(i + di, j + dj));
}

void MapBuilder::_mark_urban_line(Vec3 a, Vec3 b, double width) {
    // Steps of at most 3 m are shorter than a cell, so the discs join up; at least one step avoids
    // dividing by zero when a equals b.
    int steps = std::max(static_cast<int>(std::ceil(glm::length(a - b) / 3)), 1);
    for (int k = 0; k <= steps; ++k)
        _mark_urban_disc(a + (b - a) * (static_cast<float>(k) / static_cast<float>(steps)), width / 2);
}

void MapBuilder::_mark_footprint(Vec3 base, const Mat3& basis, Vec3 lo, Vec3 hi) {
    for (double x = lo.x; x <= hi.x + 0.01; x += 1)
        for (double z = lo.z; z <= hi.z + 0.01; z += 1)
            footprints_.insert(cell_at(base + basis * Vec3(x, 0, z), kFootprint));
}

bool MapBuilder::in_footprint(Vec3 point) const { return footprints_.contains(cell_at(point, kFootprint)); }

bool MapBuilder::near_urban(Vec3 point, double distance) const {
    return any_near(urban_, point, kUrban, distance) || any_near(footprints_, point, kFootprint, distance);
}

void MapBuilder::_add_passage(Vec3 point) { passages_[cell_at(point, kPassage)].push_back(point); }

Vec3 MapBuilder::_off_passage(Vec3 position) const {
    // The 3 by 3 cells suffice as long as PASSAGE_R is at most kPassage.
    int i = floor_i(position.x / kPassage), j = floor_i(position.z / kPassage);
    for (int dz = -1; dz <= 1; ++dz) {
        for (int dx = -1; dx <= 1; ++dx) {
            auto found = passages_.find(cell(i + dx, j + dz));
            if (found == passages_.end()) continue;
            for (Vec3 passage : found->second) {
                float away = flat_distance(passage, position);
                // Passages on another storey do not push.
                if (away >= PASSAGE_R || std::abs(position.y - passage.y) >= 1.5f) continue;
                // Almost on top of the passage there is no usable direction, so +x is taken.
                Vec3 way = away < 0.05f ? Vec3(1, 0, 0) : normalise(flat(position - passage));
                position.x = passage.x + way.x * static_cast<float>(PASSAGE_R);
                position.z = passage.z + way.z * static_cast<float>(PASSAGE_R);
            }
        }
    }
    return position;
}

}  // namespace game
