#pragma once
// Spots for chests and loot in a building and on its roof.
#include "game/worldkit/builder/building_context.h"

namespace game {

inline constexpr double CHEST_GAP = 5.5;  // [m] between two on one storey or roof

void roof_chest_spots(BuildingContext& c);
void _chest_spots(BuildingContext& c, int storeys);  // fills `chests`
void _ground_loot_spots(BuildingContext& c, int storeys);

}  // namespace game
