#pragma once
// An item of the world as messages carry it: only items that exist, and no more of them than a player can carry.
#include "engine/net/fields.h"
#include "game/shared/loot_item.h"

namespace game {
using namespace engine;

struct SentItem : LootItem {
    SentItem() = default;
    SentItem(LootItem item) : LootItem(std::move(item)) {}
    void fields(Fields& f);
};

}  // namespace game
