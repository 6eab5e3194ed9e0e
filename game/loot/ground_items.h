#pragma once
// Things on the ground that can be taken: a model that settles on the floor, and a grid in which they are found. A
// match with things on the ground owns one GroundItems.
#include <map>
#include <utility>

#include "game/loot/loot_looks.h"
#include "game/shared/world_items.h"

namespace game {

class GroundItems;

class Loot : public WorldItem {
public:
    std::string label() const override;
    Color color() const override;
    void settle();              // onto the first floor under it, through whatever moves
    void fly_from(Vec3 place);  // only for the eye: the item lies at its place from the beginning
    void enter() override;
    void leave() override;

private:
    friend class GroundItems;
    void come_down(Vec3 from, Vec3 floor);
    using Cell = std::pair<int, int>;  // z, x
    GroundItems* in_ = nullptr;
    Cell cell_;  // the cell in which it is listed, wherever it has been moved since
    Ref<Placed> look_;
};

class GroundItems : public WorldItems {
public:
    static constexpr float GRID = 4;  // [m]
    ~GroundItems() override;
    WorldItem* spawn(Object& parent, Vec3 place, const LootItem& item) override;
    ChestBody* spawn_chest(Object& parent, const ChestRecord& record) override;
    std::vector<LootItem> common_items() const override { return LootLooks::common_items(); }
    void warm_one(const LootItem& item) override { LootLooks::warm_one(item); }
    void prewarm(const LootItem& item) override { LootLooks::prewarm(item); }
    // Cell by cell, the oldest first in each.
    std::vector<WorldItem*> near(Vec3 point, float radius) const override;

private:
    friend class Loot;
    using Cell = Loot::Cell;
    static Cell cell_of(Vec3 point) {
        return {int(std::floor(point.z / GRID)), int(std::floor(point.x / GRID))};
    }
    void forget(const Loot& item);
    std::map<Cell, std::vector<Loot*>> cells_;  // none is empty
};

}  // namespace game
