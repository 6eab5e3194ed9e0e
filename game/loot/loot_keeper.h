#pragma once
// Whoever decides about the things of a match: what is put down or taken away here, every machine hears of.
#include "game/shared/chest.h"
#include "game/shared/loot_item.h"

namespace game {

class WorldItem;

class LootKeeper {
public:
    virtual ~LootKeeper() = default;
    virtual WorldItem* put_item(const LootItem& item, Vec3 place) = 0;
    virtual ChestBody* put_chest(const ChestRecord& chest) = 0;
    virtual void take_away(WorldItem& item) = 0;
};

}  // namespace game
