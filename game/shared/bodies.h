#pragma once
// What the bodies of a match lie on, and the kinds of body that others have to tell apart.
#include "engine/physics/physics.h"

namespace game {
using namespace engine;

namespace collision {
inline constexpr BodyLayers world = 1;    // all that is solid
inline constexpr BodyLayers cover = 2;    // leaves and smoke: block sight, stop nothing
inline constexpr BodyLayers bullets = 4;  // stops bullets alone
inline constexpr BodyLayers doors = 8;    // also what bullets hit of animals
}  // namespace collision

class BallBody : public RigidBody {};  // of the stadium: bullets push it

}  // namespace game
