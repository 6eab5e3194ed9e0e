#pragma once
// How a storey is divided into rooms, with its inner walls, doors and bathrooms. It has a random generator of its
// own.
#include "game/worldkit/builder/building_context.h"

namespace game {

inline constexpr double ROOM_MIN = 2.6;  // [m]

// Fills `zones` and `blocks` and builds the inner walls of so many storeys.
void _rooms(BuildingContext& c, int storeys);
double _door_u(double width);  // x of the front door

}  // namespace game
