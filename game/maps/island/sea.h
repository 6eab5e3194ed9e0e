#pragma once
// The surface of the sea, and the ice that takes its place in snow.
#include "game/maps/island/island.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {

MapMesh sea_of(const Island& island);
// The ice, to walk and drive on: where there is water over the ground. Empty where there is none.
MapMesh ice_of(const Land& land, const MapBuilder& b);

}  // namespace game
