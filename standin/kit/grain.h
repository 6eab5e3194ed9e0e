#pragma once
// Quick solid noise for finishes: the same on every machine, about 10 ns a call.
#include <cstdint>

#include "engine/base/math.h"

namespace standin {

using namespace engine;

inline uint32_t cell_bits(int x, int y, int z, uint32_t seed = 0) {
    uint32_t h = seed * 0x9e3779b1u ^ uint32_t(x) * 0x85ebca77u ^ uint32_t(y) * 0xc2b2ae3du ^
                 uint32_t(z) * 0x27d4eb2fu;
    h = (h ^ (h >> 15)) * 0x2c1b3c6du;
    h = (h ^ (h >> 12)) * 0x297a2d39u;
    return h ^ (h >> 15);
}
inline float unit(uint32_t bits) { return static_cast<float>(bits >> 8) * 0x1p-24f; }  // [0, 1)

// Soft lumps of the size 1, from 0 to 1 with a mean of 0.5.
inline float lumps(Vec3 p, uint32_t seed = 0) {
    float fx = std::floor(p.x), fy = std::floor(p.y), fz = std::floor(p.z);
    int x = static_cast<int>(fx), y = static_cast<int>(fy), z = static_cast<int>(fz);
    Vec3 t = p - Vec3(fx, fy, fz);
    t = t * t * (Vec3(3) - t * 2.0f);
    auto at = [&](int i, int j, int k) { return unit(cell_bits(x + i, y + j, z + k, seed)); };
    float a = lerp(at(0, 0, 0), at(1, 0, 0), t.x), b = lerp(at(0, 1, 0), at(1, 1, 0), t.x);
    float c = lerp(at(0, 0, 1), at(1, 0, 1), t.x), d = lerp(at(0, 1, 1), at(1, 1, 1), t.x);
    return lerp(lerp(a, b, t.y), lerp(c, d, t.y), t.z);
}

// Lumps over smaller lumps, 0 to 1.
inline float layers(Vec3 p, int octaves, uint32_t seed = 0, float gain = 0.5f) {
    float sum = 0, whole = 0, strength = 1;
    for (int i = 0; i < octaves; ++i) {
        sum += lumps(p, seed + static_cast<uint32_t>(i)) * strength;
        whole += strength;
        strength *= gain;
        p = p * 2.03f + Vec3(17.3f, 5.1f, 9.7f);
    }
    return sum / whole;
}

// Distance to the nearest of the points that are strewn one a cell, 0 to about 1.
inline float dots(Vec3 p, uint32_t seed = 0) {
    int x = floor_i(p.x), y = floor_i(p.y), z = floor_i(p.z);
    float best = 9;
    for (int i = -1; i <= 1; ++i)
        for (int j = -1; j <= 1; ++j)
            for (int k = -1; k <= 1; ++k) {
                uint32_t h = cell_bits(x + i, y + j, z + k, seed);
                Vec3 q = Vec3(x + i, y + j, z + k) +
                         Vec3(unit(h), unit(h * 0x9e3779b1u), unit(h * 0x85ebca77u)) - p;
                best = std::min(best, glm::dot(q, q));
            }
    return std::sqrt(best);
}

inline float band(float x, float from, float to, float soft) {  // 1 between, 0 outside
    return clamp01((x - from) / soft + 0.5f) * clamp01((to - x) / soft + 0.5f);
}

}  // namespace standin
