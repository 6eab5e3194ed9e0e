#pragma once
// Cuts a polygon with holes into triangles.
#include <array>
#include <cstdint>
#include <vector>

#include "engine/base/math.h"

namespace standin {

// The outline is counter-clockwise, holes too. Indices count the outline's points, then those of each hole.
std::vector<std::array<uint32_t, 3>> triangulate(const std::vector<engine::Vec2>& outline,
                                                 const std::vector<std::vector<engine::Vec2>>& holes = {});

}  // namespace standin
