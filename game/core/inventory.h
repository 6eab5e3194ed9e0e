#pragma once
// The backpack: a row of slots with a stack of one kind of item each.
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "game/core/tables/catalogue.h"

namespace game {
using namespace engine;

struct ItemInfo {
    std::string_view id, name, short_name;
    int stack = 1;  // in one slot
    int max = 0;    // in the whole backpack; 0: no cap
    Color color;
};

struct BackpackKind {
    std::string_view id;
    int extra_slots = 0;
};

struct InventorySlot {
    std::string id;  // empty: an empty slot
    int n = 0;
    bool empty() const { return id.empty(); }
    bool operator==(const InventorySlot&) const = default;
};

class Inventory {
public:
    static const Catalogue<ItemInfo> ITEMS;
    static const Catalogue<BackpackKind> BACKPACKS;
    static constexpr int SLOTS = 10;      // without a backpack
    static constexpr int MAX_SLOTS = 20;  // with the largest

    static ItemInfo info(std::string_view id);            // of an unknown id: its own name, one to a slot
    static std::string ammo_id(std::string_view weapon);  // one of WeaponData::DEFS

    int capacity = SLOTS;
    std::vector<InventorySlot> slots{SLOTS};  // `capacity` of them

    void clear();                      // keeps the capacity, also one that was just set
    void grow(std::string_view kind);  // one of BACKPACKS; keeps the contents
    std::string_view backpack() const;

    int count(std::string_view id) const;
    int space_for(std::string_view id) const;
    int add(std::string_view id, int n);     // returns how many had room
    int remove(std::string_view id, int n);  // returns how many there were; the smallest stacks go first
    void set_count(std::string_view id, int total);
    InventorySlot take_slot(int index);
    void move_slot(int from, int to);  // onto a stack that has room; otherwise the two change places

private:
    bool has_slot(int index) const { return index >= 0 && index < static_cast<int>(slots.size()); }
};

}  // namespace game
