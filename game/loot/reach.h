#pragma once
// What the player can take or open from where he stands, and what the screen says about it.
#include <string>

#include "engine/tree/placed.h"

namespace game {
using namespace engine;

class Player;

inline constexpr float INTERACT_REACH = 2.6f;  // [m]

Placed* nearest_interactable(const Player& me);  // a WorldItem or a ChestBody, or null
std::string interact_label(const Player& me, const Placed& thing);

}  // namespace game
