#pragma once
// An open belfry for the top of a tower: the bell hangs over the head of whoever comes up, and one knows the tower by it
// from afar.
#include "game/maps/places/site.h"

namespace game {

// `half`: from its middle to its posts [m].
void belfry(const Site& top, double half, Color stone);

}  // namespace game
