#pragma once
// The terraces of the favela. The island's ground is shaped by them before any house stands there.
#include <algorithm>
#include <cmath>

#include "engine/base/math.h"

namespace game {
using namespace engine;

inline constexpr double FAV_ROW = 13.6;          // [m] depth of a row, which rise toward +z
inline constexpr int FAV_ROWS = 10;              //
inline constexpr double FAV_STEP = 2;            // [m] from a row up to the next
inline constexpr double FAV_U = 68, FAV_V = 94;  // [m] half of the block, along z and along x
inline constexpr double FAV_RAMP = 7;            // [m] beyond +FAV_V: a road up the hill
inline constexpr double FAV_BLEND = 16;          // [m] round it: back to the hill's own height
inline constexpr double FAV_STREET = 3;          // [m] at the front of a row, in front of its houses
inline constexpr double FAV_SHIFT = 3.7;  // [m] into a row until its ground begins: floors cover the step

// The height of the ground at p. `natural`: of the hill there; `c`: the middle of the favela.
inline double favela_ground(Vec3 p, Vec3 c, double natural) {
    constexpr double kUnderFloor = 0.12;  // [m]
    const double u = p.z - c.z, v = p.x - c.x;
    const double du = std::max(std::abs(u) - FAV_U, 0.0),
                 dv = std::max(v > 0 ? v - FAV_V - FAV_RAMP : -v - FAV_V, 0.0);
    const double away = std::sqrt(du * du + dv * dv);
    if (away >= FAV_BLEND) return natural;
    const double along = (u + FAV_U) / FAV_ROW;
    double y;
    if (v > FAV_V) {  // level along each street, then up to the next
        constexpr double kLevel = FAV_STREET / FAV_ROW;
        const double row = std::clamp(std::floor(along), 0.0, FAV_ROWS - 1.0);
        const double climb = clamp01((clamp01(along - row) - kLevel) / (1 - kLevel));
        y = std::min(row + climb, FAV_ROWS - 1.0) * FAV_STEP;
    } else {
        y = std::clamp(std::floor(along - FAV_SHIFT / FAV_ROW), 0.0, FAV_ROWS - 1.0) * FAV_STEP - kUnderFloor;
    }
    return lerp(y, natural, smoothstep(0.0, FAV_BLEND, away));
}

}  // namespace game
