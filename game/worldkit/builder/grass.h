#pragma once
// Grass to hide in and grass to look at. Draws from a generator of its own, so that its setting changes
// nothing else.
#include "game/worldkit/builder/map_builder.h"

namespace game {

void tall_grass(MapBuilder& b, Vec3 center, double radius, const std::function<bool(Vec3)>& accept = {});
// Over a square of that half side. `chunk` takes the middle of a piece of 20 m: may grass grow there at all?
void grass_field(MapBuilder& b, double half, const std::function<bool(Vec3)>& accept, double multiplier = 1,
                 const std::function<bool(Vec3)>& chunk = {});
void grass_area(MapBuilder& b, Vec3 center, double radius, const std::function<bool(Vec3)>& accept,
                double tufts_per_m2 = 2.2, MapGrass::Kind kind = MapGrass::Kind::field);

}  // namespace game
