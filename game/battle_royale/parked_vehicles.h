#pragma once
// Cars beside the roads, and jet-skis off the beaches on all sides of the island, free for anybody.
#include "engine/base/rng.h"
#include "engine/tree/placed.h"

namespace game {

class GameMap;

void park_vehicles(engine::Placed& world, const GameMap& map, engine::Rng& rng);

}  // namespace game
