#pragma once
// A thin white line round what can be picked up, so that it is found among all that merely lies about.
#include "engine/tree/placed.h"

namespace game {
using namespace engine;

void add_outline(Placed& thing);  // round all meshes below it; seen from near by

}  // namespace game
