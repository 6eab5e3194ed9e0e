#pragma once
// What the things on the ground look like: larger than they are, so that one knows them from where one stands.
#include "engine/tree/placed.h"
#include "game/shared/loot_item.h"

namespace game {
using namespace engine;

std::unique_ptr<Placed> loot_model(const LootItem& item);  // whoever takes it puts it on the ground

}  // namespace game
