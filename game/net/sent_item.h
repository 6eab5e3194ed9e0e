#pragma once
// A thing of the world as it travels: only things that exist, and no more of them than somebody can carry.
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
