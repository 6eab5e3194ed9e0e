#pragma once
// Where the houses of the beach stand on the drawn coast: the ground is level there.
#include "engine/base/math.h"

namespace game {
using namespace engine;

inline constexpr Vec2 PRAIA_CASAS[] = {{64, -459}, {77, -428}, {91, -398}, {105, -367}};

}  // namespace game
