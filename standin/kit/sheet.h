#pragma once
// One sheet of texels for many triangles: cuts them into charts, lays these out, and tells each texel its
// triangle.
#include <array>
#include <cstdint>
#include <vector>

#include "engine/base/math.h"

namespace standin {

using namespace engine;

struct SheetFace {
    std::array<uint32_t, 3> points;
    Vec3 normal;
    float area = 0;
    float detail = 1;
    // Face on the other side of edge k (point k to k + 1), -1 where it breaks.
    std::array<int, 3> across{-1, -1, -1};
    int chart = -1;
    std::array<Vec2, 3> uv;  // in texels
};

struct Chart {
    Vec3 u, v;           // directions of the sheet's columns and rows on the surface, per texel
    IVec2 corner, size;  // in texels, with its margin
};

struct Sheet {
    int side = 0;
    float texels = 0;  // a metre
    std::vector<Chart> charts;
    std::vector<int> face_at;  // a texel's face, -1 where none is

    // The texel's place on its face, also a little outside it.
    static Vec3 weights(const SheetFace& face, Vec2 texel);
};

Sheet lay_out(const std::vector<Vec3>& points, std::vector<SheetFace>& faces, int side);

}  // namespace standin
