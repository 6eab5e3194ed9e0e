#pragma once
// Models that use the world's own surfaces: their materials name the surface, and their colour tints it.
#include "engine/data/material.h"

namespace game {
using namespace engine;

// The pattern lies on the world, not on the thing. A material without such a name comes back unchanged.
MaterialPtr world_look(const MaterialPtr& own);

}  // namespace game
