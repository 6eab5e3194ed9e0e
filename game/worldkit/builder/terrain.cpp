/*
 * Lays the ground as a square grid of sampled heights and answers later height queries from it.
 * The heights are finished before the tints start, because each normal reads neighbouring rows.
 */
#include "game/worldkit/builder/terrain.h"

#include <cmath>

namespace game {

double MapTerrain::height(Vec3 point) const {
    if (!n) return 0;
    // Points outside are held at the edge. Stopping 0.001 short of `n` keeps the cell at most `n -
    // 1`, so that row[n + 2] stays inside the array.
    auto cell = [&](double along) { return std::clamp((along + half) / step, 0.0, n - 0.001); };
    double u = cell(point.x), v = cell(point.z);
    int i = static_cast<int>(u), j = static_cast<int>(v);
    u -= i, v -= j;
    const float* row = &heights[static_cast<size_t>(j) * static_cast<size_t>(n + 1) + static_cast<size_t>(i)];
    double a = row[0], b = row[1], c = row[n + 1], d = row[n + 2];
    // Two triangles, split from b to c: with a, b, c = 0, 1, 2, u = 0.25 and v = 0.5 give 0.25 + 1
    // = 1.25.
    return u + v <= 1 ? a + (b - a) * u + (c - a) * v : d + (c - d) * (1 - u) + (b - d) * (1 - v);
}

void terrain(MapBuilder& b, double half, double step, double collide_half,
             const std::function<double(Vec3)>& height, const std::function<Color(Vec3, Vec3)>& tint) {
    MapTerrain& g = b.ground;
    g = {};
    // Rounded up: half 10 and step 3 make 7 cells, reaching 11.
    const int n = static_cast<int>(std::ceil(2 * half / step));
    const size_t side = static_cast<size_t>(n) + 1;
    auto along = [&](int i) { return -half + i * step; };
    std::vector<float> heights(side * side);
    b.each(side, [&](size_t j) {
        for (int i = 0; i <= n; ++i)
            heights[j * side + size_t(i)] = static_cast<float>(height(Vec3(along(i), 0, along(int(j)))));
    });
    auto at = [&](int i, int j) {
        return heights[static_cast<size_t>(std::clamp(j, 0, n)) * side +
                       static_cast<size_t>(std::clamp(i, 0, n))];
    };
    g.tints.resize(side * side);
    b.each(side, [&](size_t row) {
        const int j = int(row);
        for (int i = 0; i <= n; ++i) {
            Vec3 normal = normalise(Vec3(at(i - 1, j) - at(i + 1, j), 2 * step, at(i, j - 1) - at(i, j + 1)));
            g.tints[row * side + size_t(i)] = tint(Vec3(along(i), at(i, j), along(j)), normal);
        }
    });
    g.heights = std::move(heights);
    g.n = n, g.half = half, g.step = step, g.collide_half = collide_half;
}

}  // namespace game
