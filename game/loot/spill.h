#pragma once
// What falls out of a chest, and where it comes to lie.
#include <vector>

#include "game/loot/loot_keeper.h"

namespace game {

// On free floor before the chest or round it: fewer items where there is no room for all.
std::vector<Vec3> _chest_drop_spots(const ChestBody& chest, size_t count);
void _pop_items(const ChestBody& chest, const std::vector<LootItem>& items, LootKeeper& to);

}  // namespace game
