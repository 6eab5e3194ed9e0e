// Fewer triangles from the same vertices, and the order that graphics cards like.
#include <meshoptimizer.h>

#include "engine/data/mesh.h"

namespace engine {
namespace {

const float* floats(const std::vector<Vec3>& points) { return &points[0].x; }

std::vector<uint32_t> fewer(const Surface& s, const std::vector<uint32_t>& from, size_t triangles,
                            float max_error, float& error) {
    float scale = meshopt_simplifyScale(floats(s.positions), s.positions.size(), sizeof(Vec3));
    std::vector<uint32_t> out(from.size());
    float relative = 0;
    size_t count =
        meshopt_simplify(out.data(), from.data(), from.size(), floats(s.positions), s.positions.size(),
                         sizeof(Vec3), triangles * 3, scale > 0 ? max_error / scale : 1, 0, &relative);
    out.resize(count);
    error = relative * scale;
    return out;
}

}  // namespace

void make_levels(Surface& s) {
    constexpr size_t kFewest = 48;       // triangles: below it another level saves nothing
    constexpr float kMostError = 0.08f;  // of the extent: beyond it the shape is lost
    s.levels.clear();
    if (s.positions.empty()) return;
    Vec3 size = s.bounds().size();
    float most = kMostError * std::max({size.x, size.y, size.z});
    float error_before = 0;
    const std::vector<uint32_t>* from = &s.indices;
    while (from->size() / 3 >= 2 * kFewest) {
        float error = 0;
        std::vector<uint32_t> indices = fewer(s, *from, from->size() / 6, most, error);
        if (indices.size() > from->size() * 4 / 5 || indices.empty()) break;
        error_before += error;  // each one is made from the one before
        if (error_before > most) break;
        meshopt_optimizeVertexCache(indices.data(), indices.data(), indices.size(), s.positions.size());
        s.levels.push_back({error_before, std::move(indices)});
        from = &s.levels.back().indices;
    }
}

void simplify(Surface& s, size_t triangles, float max_error) {
    if (s.positions.empty() || triangles >= s.triangles()) return;
    float error = 0;
    s.indices = fewer(s, s.indices, triangles, max_error, error);
    s.levels.clear();
    drop_unused(s);
}

void optimise_order(Surface& s) {
    if (s.indices.empty()) return;
    auto order = [&](std::vector<uint32_t>& indices) {
        meshopt_optimizeVertexCache(indices.data(), indices.data(), indices.size(), s.positions.size());
    };
    order(s.indices);
    for (Surface::Level& level : s.levels) order(level.indices);
    drop_unused(s);
}

}  // namespace engine
