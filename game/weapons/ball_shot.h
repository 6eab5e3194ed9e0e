#pragma once
// A bullet that strikes the football. Nothing happens to one that is only shown here.
#include "game/shared/bodies.h"

namespace game {

inline void push_ball(BallBody& ball, Vec3 dir, Vec3 at) {
    ball.impulse((dir * 6.0f + Vec3(0, 1.5f, 0)) * ball.mass, at);
}

}  // namespace game
