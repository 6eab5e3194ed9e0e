#pragma once
// What the things on the ground look like: larger than they really are, so that players recognise them from a
// distance.
#include "engine/tree/placed.h"
#include "game/shared/loot_item.h"

namespace game {
using namespace engine;

std::unique_ptr<Placed> loot_model(const LootItem& item);  // not placed yet

}  // namespace game
