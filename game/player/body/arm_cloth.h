#pragma once
#include <string_view>

#include "engine/tree/placed.h"

namespace game {
using namespace engine;

// The team's colour or an outfit on arms in first person. No shadow of the world falls on them.
void dress_arms(Placed& arms, Color tint, std::string_view outfit);

}  // namespace game
