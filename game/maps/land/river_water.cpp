// The surface of the river, and what grows under it.
#include <algorithm>

#include "engine/base/exact.h"
#include "game/maps/land/land_build.h"

namespace game {
namespace {

// Fronds that lean outward, one metre high. The same each time.
MapMesh _alga_mesh() {
    constexpr int kFronds = 5, kPieces = 4;
    Rng own(9);
    MapMesh mesh;
    for (int f = 0; f < kFronds; ++f) {
        // The fronds stand 72 degrees apart, each turned by up to 0.6 rad more.
        const double angle = f * kTurn / kFronds + own.real(0, 0.6);
        const Vec3 out(exact::cos(angle), 0, exact::sin(angle)), side = glm::cross(out, kUp);
        const double foot = own.real(0.04, 0.28);
        const double lean = own.real(0.1, 0.35);
        const double width = own.real(0.09, 0.15);
        const uint32_t first = uint32_t(mesh.positions.size());
        for (int k = 0; k <= kPieces; ++k) {
            // A frond narrows to a fifth of its width at the tip. The square of t keeps it upright
            // at the foot and bends it further out towards the top. Its height is exactly 1, so
            // that _river_plants() can scale it to metres.
            const double t = double(k) / kPieces, half = width * (1 - 0.8 * t);
            const Vec3 middle = out * float(foot + lean * t * t) + Vec3(0, t, 0);
            for (float to : {-1.0f, 1.0f}) {
                mesh.positions.push_back(middle + side * (to * float(half)));
                mesh.normals.push_back(out);
                mesh.uv.push_back(Vec2(to / 2 + 0.5f, t));
            }
        }
        // Each level has two points, so a step of 2 climbs one level; the four pieces of a frond
        // give eight triangles.
        for (uint32_t a = first; a < first + 2 * kPieces; a += 2)
            mesh.indices.insert(mesh.indices.end(), {a, a + 1, a + 2, a + 1, a + 3, a + 2});
    }
    return mesh;
}

}  // namespace

void LandBuild::_water(size_t covered) {
    const std::vector<Vec3>& river = m.river.river();
    if (!m.river.exists()) return;
    // With bed 5 and bank 10 the water reaches 9.25 m to each side. Where the land is at height 0,
    // carved() has the ground at about -0.2 m there, above the water, so the strip's edge is
    // hidden in the bank.
    const double kHalf = m.river.river_bed + 0.85 * (m.river.river_bank - m.river.river_bed);
    constexpr double kPicture = 10;  // [m]
    covered = std::min(covered, river.size());
    MapMesh mesh;
    double along = 0;
    for (size_t i = 0; i < covered; ++i) {
        // The first and last points have one neighbour only and stand in for the other.
        const Vec3 before = river[i ? i - 1 : 0], after = river[std::min(i + 1, river.size() - 1)];
        const Vec3 side = glm::cross(normalise(after - before), kUp) * float(kHalf),
                   middle = river[i] + Vec3(0, River::WATER_Y - 0.02, 0);
        // The length so far goes into the uv, so the picture repeats each 10 m of river, however
        // the points are spaced.
        if (i) along += double(glm::distance(river[i - 1], river[i]));
        for (float to : {1.0f, -1.0f}) {
            mesh.positions.push_back(middle + side * to);
            mesh.normals.push_back(kUp);
            mesh.uv.push_back(Vec2(along / kPicture, to * kHalf / kPicture));
        }
    }
    // Joins each pair of points with the next pair. The bound stops before the last pair, and
    // fewer than two covered points give no triangles.
    for (uint32_t a = 0; a + 3 < mesh.positions.size(); a += 2)
        mesh.indices.insert(mesh.indices.end(), {a, a + 1, a + 2, a + 1, a + 3, a + 2});
    b.meshes.push_back(std::move(mesh));
    MapMaterial water{.program = "water"};
    water.transparent = true;
    b._add_part(MapForm::mesh(int(b.meshes.size()) - 1), {}, b.material_of(water)).shadow = false;
}

// Grouped in cells, each of which is one mesh.
void LandBuild::_river_plants(size_t covered) {
    constexpr int kTries = 16;
    constexpr double kCell = 60, kSeen = 130;  // [m]
    const std::vector<Vec3>& river = m.river.river();
    const MapMesh plant = _alga_mesh();
    // The map is sorted by cell, so the parts are added in the same order each time.
    std::map<std::pair<int, int>, MapMesh> cells;
    Rng own(417);
    // Every second point is enough, as plants spread 4 m up and down the river from it and the
    // points of a course lie about 4 m apart.
    for (size_t i = 0; i + 1 < std::min(covered, river.size()); i += 2) {
        const Vec3 way = normalise(river[i + 1] - river[i ? i - 1 : 0]), right = glm::cross(way, kUp);
        for (int k = 0; k < kTries; ++k) {
            const double aside = own.real(-0.9, 0.9) * m.river.river_bank;
            const double along = own.real(-4, 4);
            const Vec3 p = river[i] + right * float(aside) + way * float(along);
            const double depth = River::WATER_Y - b.terrain_height(p);
            // Drops shallow spots and dry ground alike, where the depth is negative.
            if (depth < 0.5) continue;
            // In water less than 3 m deep a plant stays below the surface: at 2 m it grows 0.9 to
            // 1.7 m high.
            const double height = depth < 3 ? depth * own.real(0.45, 0.85) : own.real(1.2, 3.4);
            const Mat3 turn = from_yaw(float(own.real() * kTurn));
            const double width = own.real(1.2, 2.4);
            const double deep = own.real(1.2, 2.4);
            MapMesh& cell = cells[{floor_i(p.x / kCell), floor_i(p.z / kCell)}];
            // The indices of the plant count from 0 and must be moved behind the points that the
            // cell already has.
            const uint32_t first = uint32_t(cell.positions.size());
            for (Vec3 it : plant.positions)
                cell.positions.push_back(on_ground(p, -0.05) + turn * (it * Vec3(width, height, deep)));
            for (Vec3 it : plant.normals) cell.normals.push_back(turn * it);
            cell.uv.insert(cell.uv.end(), plant.uv.begin(), plant.uv.end());
            for (uint32_t it : plant.indices) cell.indices.push_back(first + it);
        }
    }
    MapMaterial green{.color = {0.16f, 0.26f, 0.1f}, .pattern = Pattern::FOLIAGE};
    // Fronds are single flat strips and would vanish when seen from behind.
    green.two_sided = true;
    for (auto& [cell, mesh] : cells) {
        // The points become relative to the middle of their cell, and the part is placed there, so
        // nothing moves. Cell (-1, 0) has its middle at x = -30, z = 30.
        const Vec3 middle((cell.first + 0.5) * kCell, 0, (cell.second + 0.5) * kCell);
        for (Vec3& p : mesh.positions) p -= middle;
        b.meshes.push_back(std::move(mesh));
        MapPart& part =
            b._add_part(MapForm::mesh(int(b.meshes.size()) - 1), {Mat3(1), middle}, b.material_of(green));
        part.shadow = false, part.until = float(kSeen);
    }
}

}  // namespace game
