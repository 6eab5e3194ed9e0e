#pragma once
// What hangs in the air or lies under the ground.
#include "tools/worlds/blocks.h"
#include "tools/worlds/faults.h"

void find_hanging(const game::MapBuilder& b, const Blocks& blocks, std::vector<Fault>& found);
