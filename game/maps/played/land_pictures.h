#pragma once
// Pictures of a map that are painted from its land and its built ground.
#include "engine/data/image.h"
#include "game/maps/land/land.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {

// Hills in light from the north-west, with roads, beaches, burnt ground and water; `half`: [m] each way from the
// middle.
Image relief_picture(const Land& land, const MapBuilder& b, double half);
// How sandy the ground is, for the whole map: material programs lay it over the ground's other colours.
Image sand_picture(const Land& land, const MapTerrain& ground);

}  // namespace game
