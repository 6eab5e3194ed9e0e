#pragma once
// What hangs on a building's walls and stands on its roof: window frames and their glass, doors, gutters, signs,
// tanks, and the cables between houses.
#include "game/worldkit/builder/building_context.h"

namespace game {

// For a window or a door of a side: its middle u, the storey's floor y, the wall's middle plane.
void _window_trim(BuildingContext& c, const WallWindow& window);
void _door_trim(BuildingContext& c, int side, double u, double y, double depth);
void _facade_details(BuildingContext& c);  // draws from a generator of its own
void wires(MapBuilder& b);                 // between the facades, once all buildings stand

}  // namespace game
