#pragma once
// Bakes the ways of bots over a map that stands, and says how many far ways arrive, and which chests they cannot walk to,
// place by place.
#include "engine/tree/placed.h"
#include "game/shared/game_map.h"
#include "game/worldkit/builder/map_builder.h"

namespace gallery {
void try_reach(const engine::Placed& root, const game::MapBuilder& b, const game::GameMap& map);
}
