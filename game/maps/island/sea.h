#pragma once
// What lies at the level of the sea: its surface, and the ice that takes its place in snow.
#include "game/maps/island/island.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {

MapMesh sea_of(const Island& island);
// Where there is water over the ground; to walk and drive on. Empty where there is none.
MapMesh ice_of(const Land& land, const MapBuilder& b);

}  // namespace game
