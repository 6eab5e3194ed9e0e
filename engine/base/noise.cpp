/*
 * Computes simplex and cellular noise from a hash of the seed and cell coordinates, so no state is
 * kept between calls. For simplex noise the point is scaled for each octave, the triangle or
 * tetrahedron around it is found, and each of its corners adds a fading slope. Cellular noise puts
 * one hashed point into each grid cell and measures the distance to the nearest one in the block
 * around the sample.
 */
#include "engine/base/noise.h"

#include <algorithm>
#include <cmath>

#include "engine/base/math.h"

namespace engine {

namespace {

// Unsigned arithmetic wraps by definition, so negative cells and seeds hash the same everywhere.
// The shifts bring high bits down, because callers pick directions from the low ones.
uint32_t cell_hash(int seed, int x, int y, int z = 0) {
    uint32_t h = static_cast<uint32_t>(seed) * 0x9e3779b1u ^ static_cast<uint32_t>(x) * 0x85ebca77u ^
                 static_cast<uint32_t>(y) * 0xc2b2ae3du ^ static_cast<uint32_t>(z) * 0x27d4eb2fu;
    h = (h ^ (h >> 15)) * 0x2c1b3c6du;
    h = (h ^ (h >> 12)) * 0x297a2d39u;
    return h ^ (h >> 15);
}

// What a corner adds: a slope in a direction of its own that fades out before the next corner.
double corner(uint32_t hash, double x, double y) {
    static constexpr double kDirections[16][2] = {
        {0.980785280403230, 0.195090322016128},   {0.831469612302545, 0.555570233019602},
        {0.555570233019602, 0.831469612302545},   {0.195090322016128, 0.980785280403230},
        {-0.195090322016128, 0.980785280403230},  {-0.555570233019602, 0.831469612302545},
        {-0.831469612302545, 0.555570233019602},  {-0.980785280403230, 0.195090322016128},
        {-0.980785280403230, -0.195090322016128}, {-0.831469612302545, -0.555570233019602},
        {-0.555570233019602, -0.831469612302545}, {-0.195090322016128, -0.980785280403230},
        {0.195090322016128, -0.980785280403230},  {0.555570233019602, -0.831469612302545},
        {0.831469612302545, -0.555570233019602},  {0.980785280403230, -0.195090322016128}};
    double reach = 0.5 - x * x - y * y;
    if (reach <= 0) return 0;
    const double* d = kDirections[hash & 15];
    // The fourth power lets both value and slope reach zero at the rim, so no crease shows there.
    reach *= reach;
    return reach * reach * (d[0] * x + d[1] * y);
}

double corner(uint32_t hash, double x, double y, double z) {  // toward the twelve edges of a cube
    double reach = 0.5 - x * x - y * y - z * z;
    if (reach <= 0) return 0;
    uint32_t edge = hash % 12;
    // Edges 0 to 3 combine x and y, 4 to 7 x and z, 8 to 11 y and z; the low two bits set the
    // signs. Edge 6 gives x - z.
    double a = edge < 8 ? x : y, b = edge < 4 ? y : z;
    reach *= reach;
    return reach * reach * ((edge & 1 ? -a : a) + (edge & 2 ? -b : b));
}

double simplex(int seed, double x, double y) {
    constexpr double skew = 0.3660254037844386, unskew = 0.21132486540518713;
    // Skewing turns the triangles into halves of unit squares, so flooring finds the cell;
    // unskewing leads back to real offsets.
    double s = (x + y) * skew;
    int i = floor_i(x + s), j = floor_i(y + s);
    double back = (i + j) * unskew;
    double dx = x - (i - back), dy = y - (j - back);
    // The middle corner lies along the larger offset; a tie goes to y.
    int right = dx > dy, up = 1 - right;
    double sum = corner(cell_hash(seed, i, j), dx, dy);
    sum += corner(cell_hash(seed, i + right, j + up), dx - right + unskew, dy - up + unskew);
    sum += corner(cell_hash(seed, i + 1, j + 1), dx - 1 + 2 * unskew, dy - 1 + 2 * unskew);
    return sum * 99.2;
}

double simplex(int seed, double x, double y, double z) {
    constexpr double skew = 1.0 / 3, unskew = 1.0 / 6;
    double s = (x + y + z) * skew;
    int i = floor_i(x + s), j = floor_i(y + s), k = floor_i(z + s);
    double back = (i + j + k) * unskew;
    double dx = x - (i - back), dy = y - (j - back), dz = z - (k - back);
    // From corner to corner the way leads along the largest offset first.
    int rx = (dx >= dy) + (dx >= dz), ry = (dy > dx) + (dy >= dz), rz = (dz > dx) + (dz > dy);
    // The ranks are always 0, 1 and 2 in some order, since each tie counts for one side only.
    // Offsets 0.5, 0.1, 0.3 rank 2, 0, 1: first a step in x, then z as well.
    int x1 = rx == 2, y1 = ry == 2, z1 = rz == 2, x2 = rx >= 1, y2 = ry >= 1, z2 = rz >= 1;
    double sum = corner(cell_hash(seed, i, j, k), dx, dy, dz);
    sum +=
        corner(cell_hash(seed, i + x1, j + y1, k + z1), dx - x1 + unskew, dy - y1 + unskew, dz - z1 + unskew);
    sum += corner(cell_hash(seed, i + x2, j + y2, k + z2), dx - x2 + 2 * unskew, dy - y2 + 2 * unskew,
                  dz - z2 + 2 * unskew);
    // The last corner is off by -1 + 3 * unskew, which is -0.5.
    sum += corner(cell_hash(seed, i + 1, j + 1, k + 1), dx - 0.5, dy - 0.5, dz - 0.5);
    return sum * 76.8;
}

template <class Layer>
double fractal(const SimplexNoise& n, Layer layer) {
    double sum = 0, whole = 0, strength = 1, frequency = n.frequency;
    for (int octave = 0; octave < n.octaves; ++octave) {
        // Each octave has its own seed, or the same pattern would return at a smaller scale.
        sum += layer(n.seed + octave, frequency) * strength;
        whole += strength;
        strength *= n.gain;
        frequency *= n.lacunarity;
    }
    // Dividing by the summed strengths keeps the range whatever the octave count: three octaves at
    // gain 0.5 divide by 1.75. No octaves give 0.
    return whole > 0 ? sum / whole : 0;
}

double nearest_point(int seed, double x, double y, int period) {
    int i = floor_i(x), j = floor_i(y);
    // Squared distance; the sample's own cell always has a point nearer than this, below 2.
    double nearest = 8;
    for (int cy = j - 1; cy <= j + 1; ++cy) {
        for (int cx = i - 1; cx <= i + 1; ++cx) {
            // Only the hash sees the wrapped cell, the position keeps the real one: with period 4,
            // cell -1 borrows the point of cell 3 but stays on the left.
            uint32_t h = period > 0 ? cell_hash(seed, pos_mod(cx, period), pos_mod(cy, period))
                                    : cell_hash(seed, cx, cy);
            double px = cx + (h & 0xffff) / 65536.0 - x, py = cy + (h >> 16) / 65536.0 - y;
            nearest = std::min(nearest, px * px + py * py);
        }
    }
    return std::sqrt(nearest);
}

}  // namespace

double SimplexNoise::at(double x, double y) const {
    return fractal(*this, [&](int seed, double f) { return simplex(seed, x * f, y * f); });
}

double SimplexNoise::at(double x, double y, double z) const {
    return fractal(*this, [&](int seed, double f) { return simplex(seed, x * f, y * f, z * f); });
}

double CellularNoise::at(double x, double y) const {
    return nearest_point(seed, x * frequency, y * frequency, 0);
}

// The period counts cells after scaling: 8 cells at frequency 0.05 repeat every 160 units. Zero or
// less turns the repetition off.
double CellularNoise::at_seamless(double x, double y, int period_cells) const {
    return nearest_point(seed, x * frequency, y * frequency, period_cells);
}

}  // namespace engine
