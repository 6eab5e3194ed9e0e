#pragma once
// The kinds of body that others have to tell apart, and the layers they lie on.
#include "engine/physics/physics.h"
#include "game/shared/collision.h"

namespace game {
using namespace engine;

class BallBody : public RigidBody {};  // the football of the stadium, which bullets push

}  // namespace game
