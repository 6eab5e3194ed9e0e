#include "engine/data/shadow_levels.h"

#include <meshoptimizer.h>

#include <algorithm>

namespace engine {

namespace {

constexpr float kMark = 1000;  // [m]

const float* floats(const std::vector<Vec3>& points) { return &points[0].x; }

// Corners that lie close together become one, whatever their normals and pictures. What is closed stays closed.
std::vector<uint32_t> joined_corners(const Surface& s, const std::vector<uint32_t>& from, float error,
                                     float scale) {
    std::vector<uint32_t> to(from.size());
    to.resize(meshopt_simplifySloppy(to.data(), from.data(), from.size(), floats(s.positions),
                                     s.positions.size(), sizeof(Vec3), 0, error / scale, nullptr));
    return to;
}

// A roof or a wall of which other surfaces are the rest: gaps would come between them.
bool is_open(const std::vector<uint32_t>& indices) {
    constexpr float kMostOpen = 0.35f;  // of the edges
    std::vector<uint64_t> edges;
    edges.reserve(indices.size());
    for (size_t i = 0; i < indices.size(); ++i)
        edges.push_back(uint64_t(indices[i]) << 32 | indices[i % 3 == 2 ? i - 2 : i + 1]);
    std::ranges::sort(edges);
    const auto lonely = std::ranges::count_if(
        edges, [&](uint64_t edge) { return !std::ranges::binary_search(edges, edge << 32 | edge >> 32); });
    return float(lonely) > kMostOpen * float(edges.size());
}

}  // namespace

bool is_for_shadows(const Surface::Level& level) { return level.error >= kMark; }
float shadow_error(const Surface::Level& level) { return level.error - kMark; }

void add_shadow_levels(Surface& s) {
    // [m] Two texels of one of the sun's shadow maps; corners that lie closer become one.
    constexpr struct {
        float error, joins;
    } kSteps[] = {{0.025f, 0.012f}, {0.06f, 0.035f}, {0.15f, 0.1f}, {0.3f, 0.3f}};
    constexpr float kMostError = 0.35f, kWorthIt = 0.7f;  // of the extent; of the triangles before
    constexpr size_t kFewest = 8;                         // triangles
    std::erase_if(s.levels, is_for_shadows);
    if (s.positions.empty() || s.indices.empty()) return;
    const float scale = meshopt_simplifyScale(floats(s.positions), s.positions.size(), sizeof(Vec3));
    std::vector<uint32_t> points(s.indices.size());
    meshopt_generateShadowIndexBuffer(points.data(), s.indices.data(), points.size(), floats(s.positions),
                                      s.positions.size(), sizeof(Vec3), sizeof(Vec3));
    if (is_open(points)) return;
    const size_t others = s.levels.size();
    size_t before = points.size();
    for (const auto [error, joins] : kSteps) {
        if (joins > kMostError * scale) break;
        std::vector<uint32_t> indices = joined_corners(s, points, joins, scale);
        if (indices.size() < 3 * kFewest) break;
        for (size_t i = 0; i < others; ++i)
            if (s.levels[i].error <= error) before = std::min(before, s.levels[i].indices.size());
        if (float(indices.size()) > kWorthIt * float(before)) continue;
        before = indices.size();
        meshopt_optimizeVertexCache(indices.data(), indices.data(), indices.size(), s.positions.size());
        s.levels.push_back({kMark + error, std::move(indices)});
    }
}

void make_all_levels(Surface& s) {
    make_levels(s);
    add_shadow_levels(s);
}

}  // namespace engine
