#pragma once
// Things that stand and hang in the rooms. It has random generators of its own. In light mode the models are left
// out, but solid parts stay.
#include "game/worldkit/builder/building_context.h"

namespace game {

void _furnish(BuildingContext& c, int storeys);  // fills `furniture`
void _room_details(BuildingContext& c, int storeys);

}  // namespace game
