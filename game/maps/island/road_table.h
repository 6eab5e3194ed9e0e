#pragma once
// The roads of the island, in the order in which they are drawn.
#include "game/shared/game_map.h"

namespace game {

class Island;

// The island needs its places, its coast and its bridge by then.
std::vector<RoadLine> island_road_lines(const Island& island);

}  // namespace game
