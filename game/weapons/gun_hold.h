#pragma once
// Where a hand finds a gun from below. Fore-ends differ in height and thickness, and fingers show it.
#include <optional>

#include "game/content/assets.h"

namespace game {
using namespace engine;

struct ForeEnd {
    float bottom = 0;  // height of its lowest point
    float left = 0, right = 0;
};

// Of all that hangs below `root` and reaches the plane `z`, as `root` sees it; none where there is nothing.
std::optional<ForeEnd> fore_end_at(const Placed& root, float z, float below);

}  // namespace game
