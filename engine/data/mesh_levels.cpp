// Fewer triangles from the same vertices, and the order that graphics cards like.
#include <meshoptimizer.h>

#include <algorithm>
#include <numeric>

#include "engine/data/mesh.h"

namespace engine {
namespace {

// Needs at least one point, since it takes the address of the first; make_levels and simplify
// return early when there are none.
const float* floats(const std::vector<Vec3>& points) { return &points[0].x; }

// The simplifier measures error relative to the mesh's extent, while callers give and get it in
// the mesh's own units: with an extent of 4, a max_error of 1 goes in as 0.25 and a relative
// result of 0.1 comes back as 0.4. More triangles than asked for can remain when the error limit
// or the connections between them stop it sooner.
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

// Bars, frames and sills that touch nothing have no edge to spare: the thinnest of them go as a whole.
std::vector<uint32_t> without_thin_parts(const Surface& s, const std::vector<uint32_t>& from,
                                         size_t triangles, float max_error, float& error) {
    // Of each vertex: another one of its part, and in the end the part's first.
    std::vector<uint32_t> part(s.positions.size());
    // Vertices at the same position get the same number, so a part holds together across seams
    // where only normals or texture coordinates differ.
    meshopt_generateVertexRemap(part.data(), nullptr, part.size(), floats(s.positions), part.size(),
                                sizeof(Vec3));
    const std::vector<uint32_t> point = part;
    std::iota(part.begin(), part.end(), 0);
    auto first = [&](uint32_t of) {
        while (part[of] != of) of = part[of] = part[part[of]];
        return of;
    };
    // Joins the corners of a triangle under one root; triangles that share a point end up in the
    // same part.
    for (size_t i = 0; i < from.size(); i += 3)
        for (size_t k = 1; k < 3; ++k) part[first(point[from[i + k]])] = first(point[from[i]]);

    struct Part {
        Aabb box;
        size_t indices = 0;
        bool goes = false;
        // The middle one of the three extents: a bar of 2 by 0.1 by 0.3 is 0.3 thick, while a flat
        // sheet of 2 by 2 counts as 2.
        float thick() const {
            const Vec3 size = box.size();
            return std::max(std::min(size.x, size.y), std::min(std::max(size.x, size.y), size.z));
        }
    };
    std::vector<Part> all(part.size());
    for (uint32_t i : from) {
        Part& it = all[first(point[i])];
        it.box.add(s.positions[i]);
        ++it.indices;
    }
    std::vector<Part*> thinnest;
    for (Part& it : all)
        if (it.indices > 0 && it.thick() <= max_error) thinnest.push_back(&it);
    std::ranges::sort(thinnest, {}, [](const Part* it) { return it->thick(); });
    size_t left = from.size();
    error = 0;
    for (Part* it : thinnest) {
        // Parts about as thick as the last one removed still go after the goal is met, so equal
        // bars vanish together: after 0.1, one of 0.1005 goes too, but one of 0.102 ends the loop.
        if (left <= triangles * 3 && it->thick() > error * 1.01f) break;
        it->goes = true;
        left -= it->indices;
        error = it->thick();
    }
    std::vector<uint32_t> out;
    out.reserve(left);
    for (size_t i = 0; i < from.size(); i += 3)
        if (!all[first(point[from[i]])].goes) out.insert(out.end(), {from[i], from[i + 1], from[i + 2]});
    return out;
}

}  // namespace

void make_levels(Surface& s) {
    constexpr size_t kFewest = 24;  // triangles: below it another level saves nothing
    // Of the extent: what differs more is a few pixels large where it is drawn.
    constexpr float kMostError = 0.25f;
    s.levels.clear();
    if (s.positions.empty()) return;
    Vec3 size = s.bounds().size();
    float most = kMostError * std::max({size.x, size.y, size.z});
    float error_before = 0;
    const std::vector<uint32_t>* from = &s.indices;
    while (from->size() / 3 >= 2 * kFewest) {
        float error = 0;
        auto worth_it = [&](size_t size) { return size > 0 && size <= from->size() * 4 / 5; };
        // A sixth of the indices is half the triangles: 600 indices are 200 triangles, and 100 are
        // asked for.
        std::vector<uint32_t> indices = fewer(s, *from, from->size() / 6, most, error);
        if (!worth_it(indices.size())) indices = without_thin_parts(s, *from, from->size() / 6, most, error);
        if (!worth_it(indices.size())) break;
        error_before += error;  // each one is made from the one before
        // With an extent of 4 the limit is 1: steps of 0.3, 0.5 and 0.4 give levels at 0.3 and
        // 0.8, and the third, at 1.2, is dropped.
        if (error_before > most) break;
        meshopt_optimizeVertexCache(indices.data(), indices.data(), indices.size(), s.positions.size());
        s.levels.push_back({error_before, std::move(indices)});
        // Must follow push_back, which may move the levels and leave the former pointer dangling.
        from = &s.levels.back().indices;
    }
}

void simplify(Surface& s, size_t triangles, float max_error) {
    if (s.positions.empty() || triangles >= s.triangles()) return;
    float error = 0;
    s.indices = fewer(s, s.indices, triangles, max_error, error);
    // The levels were made from the former triangles; make_levels has to run again if they are
    // wanted.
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
