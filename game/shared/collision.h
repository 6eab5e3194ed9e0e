#pragma once
// The layers that the bodies of a match lie on.
#include "engine/base/layers.h"

namespace game::collision {

inline constexpr engine::BodyLayers world = 1;    // all that is solid
inline constexpr engine::BodyLayers cover = 2;    // leaves and smoke: they block sight and stop nothing
inline constexpr engine::BodyLayers bullets = 4;  // stops bullets alone
inline constexpr engine::BodyLayers doors = 8;    // also what bullets hit of animals

}  // namespace game::collision
