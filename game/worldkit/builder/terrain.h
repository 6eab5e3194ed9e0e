#pragma once
// The ground of a map, as a grid of heights. Once it is laid, the builder's `terrain_height` answers with it.
#include "game/worldkit/builder/map_builder.h"

namespace game {

// `height` gives the height at a point (x, 0, z), and `tint` the tint at a point with its normal; several threads
// may call them. The ground is only solid within `collide_half`.
void terrain(MapBuilder& b, double half, double step, double collide_half,
             const std::function<double(Vec3)>& height, const std::function<Color(Vec3, Vec3)>& tint);

}  // namespace game
