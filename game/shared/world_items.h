#pragma once
// Things that lie about: battle royale strews them, bomb rounds drop guns, the screen lists them.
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
    // Onto the ground.
    virtual WorldItem* spawn(Object& /*parent*/, Vec3, const LootItem&) { return nullptr; }
    virtual ChestBody* spawn_chest(Object& /*parent*/, const ChestRecord&) { return nullptr; }
    virtual std::vector<WorldItem*> near(Vec3, float /*radius*/) const { return {}; }
    // What lies about most, and making one ahead, so that the first does not hold up the match.
    virtual std::vector<LootItem> common_items() const { return {}; }
    virtual void warm_one(const LootItem&) {}
    virtual void prewarm(const LootItem&) {}  // soon: somebody may let it fall
};

}  // namespace game
