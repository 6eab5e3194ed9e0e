#pragma once
// Where what one sees and what is solid differ, in a map whose objects stand: things that stop bullets in the air beside
// them, places inside of something from which one sees out, and ground in which people stand.
#include "engine/tree/placed.h"
#include "tools/worlds/faults.h"

std::vector<Fault> sight_faults(engine::Placed& root, const game::MapBuilder& b, float apart);
