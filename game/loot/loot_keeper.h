#pragma once
// Decides about the things of a match, offline and on the host: every machine is told what is put down or taken away
// here.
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
