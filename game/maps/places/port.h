#pragma once
// Where the quays of the port lie, for things that stand beside them.
#include "engine/base/math.h"

namespace game {
using namespace engine;

double porto_floor(Vec3 p);  // [m] of the quay there; minus infinity for none

}  // namespace game
