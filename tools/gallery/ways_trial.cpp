/*
 * Bakes navigation tiles over the parts of a map with houses and compares them with the ground
 * that rays find there. Each tile's triangles are sampled on a grid, and between neighbouring
 * samples finer rays look for a height that changes at once instead of gradually. The tiles are
 * searched in parallel, and the edges are then gathered into squares of 5 m, of which each tells
 * its highest one. All of it happens in the first step.
 */
#include "tools/gallery/ways_trial.h"

#include <map>

#include "engine/base/clock.h"
#include "engine/base/jobs.h"
#include "engine/base/log.h"
#include "engine/physics/physics.h"
#include "game/match/match_navigation.h"
#include "game/shared/collision.h"

namespace gallery {
namespace {

// [m] between the points that are looked at; where something rises.
constexpr float kGrid = 0.45f, kFine = 0.05f;
constexpr float kRises = 0.3f, kTooHigh = 0.43f;  // [m] between two of them; at once

constexpr Vec2 kOff{0.137f, 0.071f};  // [m]: no ray runs down the seam between two boxes

struct Edge {
    Vec3 at{0};
    float height = 0;
};

// The ground itself, where the mesh has something near it.
float ground_at(PhysicsWorld& world, Vec3 on_mesh) {
    // Looks from 1 m over the mesh to 1.2 m under it, so that other storeys stay out of it.
    // Infinity stands for no ground.
    const Hit hit =
        world.ray(on_mesh + Vec3(0, 1, 0), on_mesh - Vec3(0, 1.2f, 0), {.mask = game::collision::world});
    return hit ? hit.point.y : kInfinity;
}

std::vector<Edge> edges_of(PhysicsWorld& world, const NavTile& tile) {
    struct Sample {
        Vec3 at;
        float ground;
    };
    std::map<std::pair<int, int>, std::vector<Sample>> samples;
    const auto* points = reinterpret_cast<const Vec3*>(tile.detail_vertices.data());
    // `detail` holds groups of four numbers, of which the first vertex, the first triangle and the
    // number of triangles are used. A triangle also takes four places, and the last of them is
    // skipped.
    for (size_t i = 0; i + 3 < tile.detail.size(); i += 4)
        for (uint32_t t = tile.detail[i + 2]; t < tile.detail[i + 2] + tile.detail[i + 3]; ++t) {
            Vec3 corner[3];
            Aabb box;
            for (size_t k = 0; k < 3; ++k)
                box.add(corner[k] = points[tile.detail[i] + tile.detail_triangles[4 * t + k]]);
            const Vec3 u = corner[1] - corner[0], v = corner[2] - corner[0];
            // Twice the signed area seen from above. Triangles that stand upright or have no area
            // are left out, as the division below would fail.
            const float turn = u.x * v.z - u.z * v.x;
            if (std::abs(turn) < 1e-6f) continue;
            // Begins at the first grid line within the box: a minimum of 1.0 gives x = 2, which
            // lies at 2 * 0.45 + 0.137 = 1.037.
            for (int x = int(std::ceil((box.min.x - kOff.x) / kGrid)); float(x) * kGrid + kOff.x <= box.max.x;
                 ++x)
                for (int z = int(std::ceil((box.min.z - kOff.y) / kGrid));
                     float(z) * kGrid + kOff.y <= box.max.z; ++z) {
                    const float dx = float(x) * kGrid + kOff.x - corner[0].x,
                                dz = float(z) * kGrid + kOff.y - corner[0].z;
                    // The shares of `u` and `v` that lead to the grid point, seen from above. The
                    // sign of `turn` cancels out, so either winding works.
                    const float a = (dx * v.z - dz * v.x) / turn, b = (u.x * dz - u.z * dx) / turn;
                    if (a < 0 || b < 0 || a + b > 1) continue;
                    const Vec3 at = corner[0] + a * u + b * v;
                    // A list, because floors may lie over one another at the same grid point.
                    samples[{x, z}].push_back({at, ground_at(world, at)});
                }
        }
    std::vector<Edge> edges;
    auto between = [&](const Sample& a, const Sample& b) {
        // Samples over 0.8 m apart on the mesh are taken for different storeys. Where one of them
        // has no ground the difference is infinite, so the pair goes on, and the loop leaves out
        // the gaps.
        if (std::abs(a.at.y - b.at.y) > 0.8f || std::abs(a.ground - b.ground) < kRises) return;
        Edge highest;
        float last = a.ground;
        // Nine steps of 5 cm; the limit of 1.01 keeps rounding from dropping the last. A ramp that
        // climbs 0.45 m in all rises 0.05 m a step and passes, while a rim of 0.5 m shows up whole
        // in one step and is kept.
        for (float share = kFine / kGrid; share < 1.01f; share += kFine / kGrid) {
            const Vec3 at = lerp(a.at, b.at, share);
            const float ground = ground_at(world, at);
            if (ground < kInfinity && last < kInfinity && std::abs(ground - last) > highest.height)
                highest = {Vec3(at.x, std::min(ground, last), at.z), std::abs(ground - last)};
            last = ground;
        }
        if (highest.height > kTooHigh) edges.push_back(highest);
    };
    // Looks only at the next sample along x and along z, so that no pair of grid points is
    // compared twice.
    for (const auto& [key, here] : samples)
        for (const auto& other : {std::pair(key.first + 1, key.second), std::pair(key.first, key.second + 1)})
            if (const auto there = samples.find(other); there != samples.end())
                for (const Sample& a : here)
                    for (const Sample& b : there->second) between(a, b);
    return edges;
}

}  // namespace

void WaysTrial::step(float) {
    if (std::exchange(done_, true)) return;
    const int64_t began = Clock::milliseconds();
    const std::vector<IVec2> fine = game::MatchNavigation::tiles_with_houses(b_);
    const NavMesh mesh(bake_tiles(nav_geometry(root_), cell_, fine), cell_);
    const int64_t baked = Clock::milliseconds();
    PhysicsWorld& world = PhysicsWorld::of_current();
    world.settle();
    // Sized beforehand: each job writes to its own element, so they need no lock.
    std::vector<std::vector<Edge>> found(mesh.tiles().size());
    Jobs::each(found.size(), [&](size_t i) { found[i] = edges_of(world, mesh.tiles()[i]); });
    constexpr float kTogether = 5;  // [m]
    std::map<std::pair<int, int>, std::pair<Edge, int>> spots;
    int count = 0;
    size_t polygons = 0, most = 0;
    for (const NavTile& tile : mesh.tiles()) {
        polygons += tile.polygons.size() / (2 * nav::CORNERS);
        most = std::max(most, tile.polygons.size() / (2 * nav::CORNERS));
    }
    for (const auto& edges : found)
        for (const Edge& it : edges) {
            // A new square starts with height 0, so its first edge always becomes the highest. x =
            // 12 and x = 14 share square 2, and x = -1 is in square -1.
            auto& [highest, times] =
                spots[{int(std::floor(it.at.x / kTogether)), int(std::floor(it.at.z / kTogether))}];
            if (it.height > highest.height) highest = it;
            ++times, ++count;
        }
    for (const auto& [key, spot] : spots)
        say("ways lead over an edge of {:.2f} m at {:.1f}, {:.1f}, {:.1f} ({})", spot.first.height,
            spot.first.at.x, spot.first.at.y, spot.first.at.z, spot.second);
    say("{} tiles, {} polygons, {} in one, baked in {} ms; {} edges at {} spots, found in {} ms",
        mesh.tiles().size(), polygons, most, baked - began, count, spots.size(),
        Clock::milliseconds() - baked);
}

}  // namespace gallery
