#pragma once
// How the things on the ground are drawn: things that look the same share one mesh with a surface for each material,
// made once a run. There are hundreds of things on an island.
#include <memory>
#include <vector>

#include "engine/scene/drawable.h"
#include "game/shared/loot_item.h"

namespace game {
using namespace engine;

// Joins everything that is drawn below an object into one mesh, in that object's space.
MeshPtr merged(const Placed& model, std::string name = {});

class LootLooks {
public:
    static constexpr float FLOAT_H = 0.06f;  // [m] of the lowest point over the ground
    // The look of an item a little over the ground, with the line round it. The first of its kind appears some
    // frames later, since a worker puts it together.
    static std::unique_ptr<Placed> of(const LootItem& item);

    // --- ahead of its need ---------------------------------------------------------------------------------
    static std::vector<LootItem> common_items();  // the items that lie about most often
    static void warm_one(const LootItem& item);   // makes its mesh on a worker
    static bool ready(const LootItem& item);
    static void prewarm(const LootItem& item);  // its mesh will be needed soon
    // To be called in each frame of a match: makes one mesh at a time, and not often.
    static void warm_step();
};

}  // namespace game
