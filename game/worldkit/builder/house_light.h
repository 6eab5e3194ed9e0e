#pragma once
// The lamps under a house's ceilings, which of them burn at night, and the soft light in its storeys.
#include "game/worldkit/builder/building_context.h"

namespace game {

void light_house(BuildingContext& c, int furnished);  // after its rooms stand

}  // namespace game
