#pragma once
// What stands and hangs in the rooms. Draws from generators of its own. In light mode the models are left
// out, but what is solid stays.
#include "game/worldkit/builder/building_context.h"

namespace game {

void _furnish(BuildingContext& c, int storeys);  // fills `furniture`
void _room_details(BuildingContext& c, int storeys);

}  // namespace game
