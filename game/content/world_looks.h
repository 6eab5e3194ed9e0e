#pragma once
// Models that wear the world's own surfaces: their materials name them, and their colour tints them.
#include "engine/data/material.h"

namespace game {
using namespace engine;

// Laid onto the world, not onto the thing. Any other material comes back as it is.
MaterialPtr world_look(const MaterialPtr& own);

}  // namespace game
