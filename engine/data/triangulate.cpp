/*
 * Joins every hole to the outline by a bridge, so that one ring of indices remains, then cuts
 * corners off this ring until three points are left. The indices refer to `points`, where the
 * outline comes first and the holes follow in the order given, whatever order they are joined in.
 * A ring of n entries gives n - 2 triangles.
 */
#include "engine/data/triangulate.h"

#include <algorithm>

namespace engine {
namespace {

// Twice the signed area of the triangle, positive when it runs counter-clockwise: (0,0), (4,0),
// (0,3) gives 12.
double cross(Vec2 a, Vec2 b, Vec2 c) {
    return (double(b.x) - a.x) * (double(c.y) - a.y) - (double(b.y) - a.y) * (double(c.x) - a.x);
}

// Expects a counter-clockwise triangle. A point on an edge counts as inside.
bool inside(Vec2 p, Vec2 a, Vec2 b, Vec2 c) {
    return cross(a, b, p) >= 0 && cross(b, c, p) >= 0 && cross(c, a, p) >= 0;
}

// Strict on both sides: lines that merely touch do not cross, so a bridge is not blocked by the
// edges that meet at its own ends.
bool crosses(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    return cross(a, b, c) * cross(a, b, d) < 0 && cross(c, d, a) * cross(c, d, b) < 0;
}

}  // namespace

std::vector<std::array<uint32_t, 3>> triangulate(std::span<const Vec2> outline,
                                                 const std::vector<std::vector<Vec2>>& holes) {
    std::vector<Vec2> points(outline.begin(), outline.end());
    std::vector<uint32_t> ring(outline.size());
    for (size_t i = 0; i < ring.size(); ++i) ring[i] = static_cast<uint32_t>(i);

    // Each hole is joined to the ring by the shortest bridge that crosses nothing.
    std::vector<std::vector<uint32_t>> left;
    for (const std::vector<Vec2>& hole : holes) {
        std::vector<uint32_t> backwards;
        // Reversed, a hole runs clockwise, which keeps the solid part to the left of every edge of
        // the joined ring. The indices are taken before the points are added: behind an outline of
        // 4, a hole of 3 becomes 6, 5, 4.
        for (size_t i = hole.size(); i-- > 0;) backwards.push_back(static_cast<uint32_t>(points.size() + i));
        points.insert(points.end(), hole.begin(), hole.end());
        left.push_back(backwards);
    }
    std::sort(left.begin(), left.end(), [&](const auto& a, const auto& b) {
        auto low = [&](const auto& h) {
            float x = 1e30f;
            for (uint32_t i : h) x = std::min(x, points[i].x);
            return x;
        };
        return low(a) < low(b);
    });
    for (size_t h = 0; h < left.size(); ++h) {
        const std::vector<uint32_t>& hole = left[h];
        double best = 1e300;
        size_t from = 0, to = 0;
        for (size_t i = 0; i < ring.size(); ++i)
            for (size_t k = 0; k < hole.size(); ++k) {
                Vec2 a = points[ring[i]], b = points[hole[k]];
                double d = double(a.x - b.x) * (a.x - b.x) + double(a.y - b.y) * (a.y - b.y);
                // The cheap test of length comes first and spares most pairs the walk over all
                // edges.
                if (d >= best) continue;
                bool free = true;
                for (size_t j = 0; free && j < ring.size(); ++j)
                    free = !crosses(a, b, points[ring[j]], points[ring[(j + 1) % ring.size()]]);
                // Starts at h: the hole itself and those still waiting are checked here, while
                // earlier holes are already part of the ring.
                for (size_t g = h; free && g < left.size(); ++g)
                    for (size_t j = 0; free && j < left[g].size(); ++j)
                        free = !crosses(a, b, points[left[g][j]], points[left[g][(j + 1) % left[g].size()]]);
                if (free) best = d, from = i, to = k;
            }
        // Goes along the ring to the bridge, once round the hole and back over the bridge, so both
        // ends stand twice. Ring 0 1 2 3 with from = 2 and hole 6 5 4 with to = 1 gives 0 1 2 5 4
        // 6 5 2 3.
        std::vector<uint32_t> joined(ring.begin(), ring.begin() + static_cast<std::ptrdiff_t>(from) + 1);
        for (size_t k = 0; k <= hole.size(); ++k) joined.push_back(hole[(to + k) % hole.size()]);
        joined.insert(joined.end(), ring.begin() + static_cast<std::ptrdiff_t>(from), ring.end());
        ring = std::move(joined);
    }

    // Ears with the best shape go first: few slivers.
    std::vector<std::array<uint32_t, 3>> triangles;
    while (ring.size() > 3) {
        size_t n = ring.size(), chosen = n;
        double quality = -1;
        for (size_t i = 0; i < n; ++i) {
            uint32_t ia = ring[(i + n - 1) % n], ib = ring[i], ic = ring[(i + 1) % n];
            Vec2 a = points[ia], b = points[ib], c = points[ic];
            double area = cross(a, b, c);
            if (area <= 0) continue;
            double longest =
                std::max({glm::dot(b - a, b - a), glm::dot(c - b, c - b), glm::dot(a - c, a - c)});
            // Twice the area over the longest side squared: 0.5 for half a square, about 0.1 for a
            // right corner with sides 10 and 1.
            double q = area / longest;
            if (q <= quality) continue;
            bool ear = true;
            for (size_t k = 0; ear && k < n; ++k) {
                Vec2 p = points[ring[k]];
                // Bridge ends appear twice in the ring; their copies lie on the triangle's corner
                // and would otherwise block every ear there.
                if (ring[k] == ia || ring[k] == ib || ring[k] == ic || p == a || p == b || p == c) continue;
                ear = !inside(p, a, b, c);
            }
            if (ear) quality = q, chosen = i;
        }
        // Some corner has to go in each round, or the ring would not shrink and the loop would not
        // end.
        if (chosen == n) {  // only flat corners are left
            size_t flattest = 0;
            double least = 1e300;
            for (size_t i = 0; i < n; ++i) {
                double area = std::abs(
                    cross(points[ring[(i + n - 1) % n]], points[ring[i]], points[ring[(i + 1) % n]]));
                if (area < least) least = area, flattest = i;
            }
            chosen = flattest;
        }
        triangles.push_back({ring[(chosen + n - 1) % n], ring[chosen], ring[(chosen + 1) % n]});
        ring.erase(ring.begin() + static_cast<std::ptrdiff_t>(chosen));
    }
    if (ring.size() == 3) triangles.push_back({ring[0], ring[1], ring[2]});
    return triangles;
}

}  // namespace engine
