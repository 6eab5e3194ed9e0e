#pragma once
// Things on a building's walls and roof: window frames and their glass, doors, gutters, signs and tanks.
#include "game/worldkit/builder/building_context.h"

namespace game {

// In the place of a window or a door: the u of its middle, the y of the storey's floor, the middle plane of the
// wall.
void _window_trim(BuildingContext& c, const WallWindow& window);
void _door_trim(BuildingContext& c, int side, double u, double y, double depth);
void _facade_details(BuildingContext& c);  // draws from a generator of its own

}  // namespace game
