#pragma once
// Things on the ground that can be taken: a model that settles on the floor, and a grid in which they are found.
// A match that has any owns one GroundItems.
#include <map>

#include "game/shared/world_items.h"

namespace game {

class GroundItems;

class Loot : public WorldItem {
public:
    static constexpr float FLOAT_H = 0.06f;  // [m] of its lowest point over the ground
    std::string label() const override;
    Color color() const override;
    void settle();  // onto the first floor under it, through fighters
    void enter() override;
    void leave() override;

private:
    friend class GroundItems;
    GroundItems* in_ = nullptr;
};

class GroundItems : public WorldItems {
public:
    static constexpr float GRID = 4;  // [m]
    ~GroundItems() override;
    WorldItem* spawn(Object& parent, Vec3 place, const LootItem& item) override;
    std::vector<WorldItem*> near(Vec3 point, float radius) const override;  // cell by cell, the oldest first

private:
    friend class Loot;
    using Cell = std::pair<int, int>;  // z, x
    static Cell cell_of(Vec3 point) {
        return {int(std::floor(point.z / GRID)), int(std::floor(point.x / GRID))};
    }
    void forget(const Loot& item);
    std::map<Cell, std::vector<Loot*>> cells_;  // none is empty
};

}  // namespace game
