#pragma once
#include "engine/tree/placed.h"

namespace game {

// Lights lamps at the light spots of the newest map, in their order, until there are so many.
void setup_night_lights(engine::Placed& root, int max_lights);

}  // namespace game
