/*
 * White and black of a given opacity, also for constants.
 */
#pragma once
#include "engine/base/math.h"

namespace engine {

constexpr Color white(float opacity) { return {1, 1, 1, opacity}; }
constexpr Color black(float opacity) { return {0, 0, 0, opacity}; }

}  // namespace engine
