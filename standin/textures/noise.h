#pragma once
// Noise that repeats after one turn of u or v, so that pictures made from it tile.
#include <cmath>
#include <cstdint>

#include "engine/base/math.h"

namespace standin {

using namespace engine;

inline uint32_t scramble(uint32_t x, uint32_t y, uint32_t seed) {
    uint32_t h = x * 0x8da6b343u ^ y * 0xd8163841u ^ seed * 0xcb1ab31fu;
    h = (h ^ (h >> 15)) * 0x2c1b3c6du;
    h = (h ^ (h >> 12)) * 0x297a2d39u;
    return h ^ (h >> 15);
}
inline float unit(uint32_t hash) { return float(hash >> 8) * 0x1p-24f; }  // [0, 1)

// Smooth noise, about -1 to 1. cells is the number of bumps over one turn in the first octave.
struct TileNoise {
    uint32_t seed;
    int cells_x, cells_y;
    int octaves = 1;
    float gain = 0.5f;
    float at(float u, float v) const;
    float ridged(float u, float v) const;  // 0 to 1, sharp crests
    float billow(float u, float v) const;  // 0 to 1, round bumps with sharp valleys
};

// The plane cut into cells round scattered points.
struct TileCells {
    uint32_t seed;
    int cells_x, cells_y;
    float jitter = 1;
    struct Hit {
        float first, second;  // distances to the two nearest points, in cells
        float border;         // distance to the line half-way between them
        uint32_t id;          // of the nearest cell
        Vec2 offset;          // from its point, in cells
    };
    Hit at(float u, float v) const;
};

// Sand: differs from pixel to pixel, about -1 to 1.
struct Grain {
    uint32_t seed;
    int side;               // pixels, for the turn round
    float softness = 0.3f;  // share of the neighbours
    float at(int x, int y) const;
};

inline float ramp(float a, float b, float x) {  // smooth 0 to 1 between a and b; falls when a > b
    float t = std::clamp((x - a) / (b - a), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}
inline float linear_ramp(float a, float b, float x) { return std::clamp((x - a) / (b - a), 0.0f, 1.0f); }

}  // namespace standin
