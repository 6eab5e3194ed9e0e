#pragma once
// The ground of a map, as a grid of heights. Once it is laid, `terrain_height` of the builder answers with
// it.
#include "game/worldkit/builder/map_builder.h"

namespace game {

// The height of a point (x, 0, z), and the tint of a point with its normal; several threads may ask for them. Only the
// square within `collide_half` is solid.
void terrain(MapBuilder& b, double half, double step, double collide_half,
             const std::function<double(Vec3)>& height, const std::function<Color(Vec3, Vec3)>& tint);

}  // namespace game
