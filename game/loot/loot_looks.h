#pragma once
// How the things on the ground are drawn: what looks the same shares one mesh with a surface a material, made once a
// run. There are hundreds of things on an island.
#include <memory>
#include <vector>

#include "engine/scene/drawable.h"
#include "game/shared/loot_item.h"

namespace game {
using namespace engine;

// All that is drawn below an object as one mesh, in that object's space.
MeshPtr merged(const Placed& model, std::string name = {});

class LootLooks {
public:
    static constexpr float FLOAT_H = 0.06f;  // [m] of the lowest point over the ground
    // Over the ground on which it lies, with the line round it. The first of its kind is seen some frames later: a worker
    // puts it together.
    static std::unique_ptr<Placed> of(const LootItem& item);

    // --- ahead of its need ---------------------------------------------------------------------------------
    static std::vector<LootItem> common_items();  // what lies about most
    static void warm_one(const LootItem& item);   // by a worker
    static bool ready(const LootItem& item);
    static void prewarm(const LootItem& item);  // soon
    static void warm_step();                    // each frame of a match: one at a time, and rarely
};

}  // namespace game
