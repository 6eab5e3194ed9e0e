#pragma once
// An open belfry for the top of a tower. The bell hangs over the head of a player who comes up, and the tower is
// recognised by it from afar.
#include "game/maps/places/site.h"

namespace game {

// `half`: [m] from its middle to its posts.
void belfry(const Site& top, double half, Color stone);

}  // namespace game
