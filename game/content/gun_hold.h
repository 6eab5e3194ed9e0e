#pragma once
// Where a hand holds a gun from below. Guns differ in height and thickness there, and fingers show it.
#include <optional>

#include "game/content/assets.h"

namespace game {
using namespace engine;

struct ForeEnd {
    float bottom = 0;  // height of its lowest point
    float left = 0, right = 0;
};

// Of everything below `root` that reaches the plane `z`, in the space of `root`, or as `seen` turns it; none where there
// is nothing.
std::optional<ForeEnd> fore_end_at(const Placed& root, float z, float below, const Transform& seen = {});

}  // namespace game
