#pragma once
// What lies about and can be taken: battle royale strews it, bomb rounds drop guns, the screen lists it.
//
//     LootItem    a record: what it is and how many. Chests and messages hold it too
//     WorldItem   a LootItem that lies in the world, as the screen, the network and the bots know it
//     WorldItems  lays them down and finds them: whom everybody asks
//     Loot        a WorldItem with its model and its way down to the floor (game/loot/ground_items.h)
//     GroundItems the WorldItems of a match in which things lie about, in the same header
//     Things      the numbers by which machines name items, chests and crates to each other
#include <string>
#include <vector>

#include "engine/tree/placed.h"
#include "game/shared/chest.h"
#include "game/shared/loot_item.h"
#include "game/shared/seam.h"
#include "game/shared/things.h"

namespace game {

class WorldItem : public Placed, public Thing {
public:
    LootItem item;
    virtual std::string label() const { return item.id; }
    virtual Color color() const { return {}; }
};

class WorldItems : public Seam<WorldItems> {
public:
    virtual ~WorldItems() = default;
    // Lays an item on the ground.
    virtual WorldItem* spawn(Object& /*parent*/, Vec3, const LootItem&) { return nullptr; }
    virtual ChestBody* spawn_chest(Object& /*parent*/, const ChestRecord&) { return nullptr; }
    virtual std::vector<WorldItem*> near(Vec3, float /*radius*/) const { return {}; }
    // What lies about most often, and making its model ahead, so that the first one does not hold up the match.
    virtual std::vector<LootItem> common_items() const { return {}; }
    virtual void warm_one(const LootItem&) {}
    virtual void prewarm(const LootItem&) {}  // its model will be needed soon: somebody may drop it
};

}  // namespace game
