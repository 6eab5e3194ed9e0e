#pragma once
// What a fighter can take or open from its place, what the screen says about it, and where the fighter puts things
// down.
#include <string>

#include "engine/tree/placed.h"

namespace game {
using namespace engine;

class Fighter;
class Player;

inline constexpr float INTERACT_REACH = 2.6f;  // [m]

// No hand reaches through walls, floors and closed doors.
bool can_touch(const Fighter& who, const Placed& thing);
bool can_touch(Vec3 feet, const Placed& thing);
Vec3 before_walls(const Fighter& who, Vec3 place);  // the place, or as near to it as the fighter's hand gets
Vec3 beside_the_fallen(const Fighter& who, Vec3 aside);  // nearer, where it would fall off a roof or a pier

Placed* nearest_interactable(const Player& me);  // a WorldItem or a ChestBody, or null
// It cannot be taken, or only in exchange for a gun.
bool adds_nothing(const Player& me, const Placed& thing);
std::string interact_label(const Player& me, const Placed& thing);

}  // namespace game
