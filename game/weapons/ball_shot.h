#pragma once
// A bullet that strikes the football. A bullet that another machine has fired moves nothing here.
#include "game/shared/bodies.h"

namespace game {

inline void push_ball(BallBody& ball, Vec3 dir, Vec3 at) {
    ball.impulse((dir * 6.0f + Vec3(0, 1.5f, 0)) * ball.mass, at);
}

}  // namespace game
