#pragma once
// Things that lie about: battle royale strews them, bomb rounds drop guns, the screen lists them.
#include <string>
#include <vector>

#include "engine/tree/placed.h"
#include "game/shared/loot_item.h"
#include "game/shared/seam.h"

namespace game {

class WorldItem : public Placed {
public:
    LootItem item;
    int net_id = 0;
    virtual std::string label() const { return item.id; }
    virtual Color color() const { return {}; }
};

class WorldItems : public Seam<WorldItems> {
public:
    virtual ~WorldItems() = default;
    virtual WorldItem* spawn(Object& /*parent*/, Vec3, const LootItem&) {
        return nullptr;
    }  // onto the ground
    virtual std::vector<WorldItem*> near(Vec3, float /*radius*/) const { return {}; }
    // What lies about most, and making one ahead, so that the first does not hold up the match.
    virtual std::vector<LootItem> common_items() const { return {}; }
    virtual void warm_one(const LootItem&) {}
    virtual std::string pickup_sound(const LootItem&) const { return "eventos/pegar_arma_m"; }
};

// One counter for items, chests and boxes, so that a number names one thing on every machine.
struct ThingIds {
    int next = 1;
    static int take() { return Game::current().scene_state<ThingIds>().next++; }
    static void taken(int id) {  // by the host
        int& next = Game::current().scene_state<ThingIds>().next;
        if (next <= id) next = id + 1;
    }
};

}  // namespace game
