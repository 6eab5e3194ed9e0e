/*
 * Computes flat noise that tiles: smooth octaves, cells round scattered points, and grain. All
 * three hash lattice coordinates only after wrapping them, so opposite edges meet, while distances
 * use the unwrapped position. Nothing is kept between calls but a table of directions built on
 * first use. The three TileNoise methods share layered and differ only in how they bend each
 * octave.
 */
#include "standin/textures/noise.h"

#include <array>

#include "engine/base/exact.h"

namespace standin {

namespace {

constexpr int kDirections = 64;

struct Directions {
    std::array<Vec2, kDirections> d;
    Directions() {
        for (int i = 0; i < kDirections; ++i) {
            double angle = 6.283185307179586 * i / kDirections;
            d[size_t(i)] = {float(exact::cos(angle)), float(exact::sin(angle))};
        }
    }
};

float slope(int x, int y, uint32_t seed, float dx, float dy) {
    static const Directions directions;
    // One of 64 evenly spaced unit vectors, fixed by the hash of the corner; the result is its dot
    // product with the way from that corner.
    Vec2 g = directions.d[scramble(uint32_t(x), uint32_t(y), seed) % kDirections];
    return g.x * dx + g.y * dy;
}

float octave(float u, float v, int cells_x, int cells_y, uint32_t seed) {
    float x = u * float(cells_x), y = v * float(cells_y);
    float fx = std::floor(x), fy = std::floor(y);
    float dx = x - fx, dy = y - fy;
    // With 8 cells, u = -0.1 gives x = -0.8, a floor of -1, dx = 0.2 and the corners 7 and 0. Any
    // cell count above 0 will do here, not only powers of two.
    int x0 = pos_mod(int(fx), cells_x), y0 = pos_mod(int(fy), cells_y);
    int x1 = x0 + 1 == cells_x ? 0 : x0 + 1, y1 = y0 + 1 == cells_y ? 0 : y0 + 1;
    float sx = dx * dx * dx * (dx * (dx * 6 - 15) + 10), sy = dy * dy * dy * (dy * (dy * 6 - 15) + 10);
    float top = lerp(slope(x0, y0, seed, dx, dy), slope(x1, y0, seed, dx - 1, dy), sx);
    float low = lerp(slope(x0, y1, seed, dx, dy - 1), slope(x1, y1, seed, dx - 1, dy - 1), sx);
    // With unit directions the blend peaks near 0.71; the factor brings that to about 1.06.
    return lerp(top, low, sy) * 1.5f;
}

// Adds up octaves after shape has bent each of them.
template <class Shape>
float layered(const TileNoise& n, float u, float v, Shape shape) {
    float sum = 0, weight = 1, total = 0;
    for (int i = 0; i < n.octaves; ++i) {
        // Doubling keeps a whole number of cells in a turn, and the shifted seed gives each octave
        // its own pattern.
        sum += weight * shape(octave(u, v, n.cells_x << i, n.cells_y << i, n.seed + uint32_t(i) * 101u));
        total += weight;
        weight *= n.gain;
    }
    return sum / total;
}

}  // namespace

float TileNoise::at(float u, float v) const {
    return layered(*this, u, v, [](float x) { return x; });
}
float TileNoise::ridged(float u, float v) const {
    return layered(*this, u, v, [](float x) {
        // Zero crossings become the crests: 0 gives 1, 0.2 gives 0.74 and, squared, 0.55; from
        // about 0.77 on it is 0.
        float r = 1 - std::min(1.0f, std::fabs(x) * 1.3f);
        return r * r;
    });
}
float TileNoise::billow(float u, float v) const {
    return layered(*this, u, v, [](float x) { return std::min(1.0f, std::fabs(x) * 1.3f); });
}

TileCells::Hit TileCells::at(float u, float v) const {
    float x = u * float(cells_x), y = v * float(cells_y);
    int cx = int(std::floor(x)), cy = int(std::floor(y));
    float first = 1e9f, second = 1e9f;
    Vec2 nearest{0}, other{0};
    uint32_t id = 0;
    for (int j = -2; j <= 2; ++j) {
        for (int i = -2; i <= 2; ++i) {
            // With jitter up to 1 a point stays in its cell, so one in a corner cell is at least
            // 1.41 away, while the middle cell's own point is at most that far.
            if (std::abs(i) + std::abs(j) == 4) continue;
            uint32_t h =
                scramble(uint32_t(pos_mod(cx + i, cells_x)), uint32_t(pos_mod(cy + j, cells_y)), seed);
            float px = float(cx + i) + 0.5f + (unit(h) - 0.5f) * jitter;
            float py = float(cy + j) + 0.5f + (unit(h * 0x9e3779b1u) - 0.5f) * jitter;
            Vec2 d{x - px, y - py};
            float l = d.x * d.x + d.y * d.y;
            if (l < first) {
                second = first, other = nearest;
                first = l, nearest = d, id = h ^ 0x5bd1e995u;
            } else if (l < second) {
                second = l, other = d;
            }
        }
    }
    // The difference of the offsets is the way between the two points. With points 1 apart and
    // distances 0.3 and 0.7 along their line, border is (0.49 - 0.09) / 2 = 0.2, which is 0.5 -
    // 0.3.
    Vec2 between = nearest - other;
    float apart = std::sqrt(between.x * between.x + between.y * between.y);
    float border = apart > 0 ? (second - first) / (2 * apart) : 0;
    return {std::sqrt(first), std::sqrt(second), border, scramble(id, 0, 77), nearest};
}

float Grain::at(int x, int y) const {
    auto white = [&](int dx, int dy) {
        return unit(scramble(uint32_t(pos_mod(x + dx, side)), uint32_t(pos_mod(y + dy, side)), seed)) - 0.5f;
    };
    // At softness 0.3 the four neighbours together weigh 1.2 against 1 for the pixel, so adjoining
    // pixels are somewhat alike.
    float near = white(1, 0) + white(-1, 0) + white(0, 1) + white(0, -1);
    return 2.2f * (white(0, 0) + softness * near);
}

}  // namespace standin
