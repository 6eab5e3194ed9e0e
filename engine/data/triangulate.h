#pragma once
// Cuts a polygon with holes into triangles, by ear clipping.
#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/math.h"

namespace engine {

// The outline is counter-clockwise, holes too. Indices count the outline's points, then those of each hole.
std::vector<std::array<uint32_t, 3>> triangulate(std::span<const Vec2> outline,
                                                 const std::vector<std::vector<Vec2>>& holes = {});

}  // namespace engine
