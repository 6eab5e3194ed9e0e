#include "game/core/inventory.h"

#include <algorithm>
#include <set>
#include <utility>

#include "engine/base/text.h"
#include "game/core/tables/weapon_data.h"

namespace game {

ItemInfo Inventory::info(std::string_view id) {
    if (const ItemInfo* item = ITEMS.find(id)) return *item;
    static std::set<std::string> kept;  // the texts of unknown ids
    std::string_view name = *kept.emplace(id).first;
    return {name, name, *kept.insert(to_upper(id)).first, 1, 0, Color{}};
}

std::string Inventory::ammo_id(std::string_view weapon) {
    std::string_view kind = WeaponData::get_def(weapon).ammo;
    return "ammo_" + std::string(kind.empty() ? "leve" : kind);
}

void Inventory::clear() { slots.assign(static_cast<size_t>(capacity), {}); }

void Inventory::grow(std::string_view kind) {
    capacity = SLOTS + BACKPACKS[kind].extra_slots;
    slots.resize(static_cast<size_t>(capacity));
}

std::string_view Inventory::backpack() const {
    for (const BackpackKind& kind : BACKPACKS) {
        if (capacity == SLOTS + kind.extra_slots) return kind.id;
    }
    return {};
}

int Inventory::count(std::string_view id) const {
    int sum = 0;
    for (const InventorySlot& slot : slots) {
        if (slot.id == id) sum += slot.n;
    }
    return sum;
}

int Inventory::space_for(std::string_view id) const {
    if (id.empty()) return 0;
    ItemInfo item = info(id);
    int space = 0;
    for (const InventorySlot& slot : slots) {
        if (slot.empty()) space += item.stack;
        if (slot.id == id) space += std::max(item.stack - slot.n, 0);
    }
    if (item.max > 0) space = std::min(space, item.max - count(id));
    return std::max(space, 0);
}

int Inventory::add(std::string_view id, int n) {
    int placed = std::min(n, space_for(id));
    if (placed <= 0) return 0;
    int stack = info(id).stack;
    int left = placed;
    auto fill = [&](InventorySlot& slot) {
        int here = std::clamp(stack - slot.n, 0, left);
        slot.n += here;
        left -= here;
    };
    for (InventorySlot& slot : slots) {
        if (slot.id == id) fill(slot);
    }
    for (InventorySlot& slot : slots) {
        if (left == 0) break;
        if (!slot.empty()) continue;
        slot.id = id;
        fill(slot);
    }
    return placed;
}

int Inventory::remove(std::string_view id, int n) {
    int taken = 0;
    while (taken < n) {
        InventorySlot* smallest = nullptr;
        for (InventorySlot& slot : slots) {
            if (slot.id == id && (!smallest || slot.n < smallest->n)) smallest = &slot;
        }
        if (!smallest) break;
        int here = std::min(smallest->n, n - taken);
        taken += here;
        smallest->n -= here;
        if (smallest->n <= 0) *smallest = {};
    }
    return taken;
}

void Inventory::set_count(std::string_view id, int total) {
    int now = count(id);
    if (total > now) add(id, total - now);
    if (total < now) remove(id, now - total);
}

InventorySlot Inventory::take_slot(int index) {
    if (!has_slot(index)) return {};
    return std::exchange(slots[static_cast<size_t>(index)], {});
}

void Inventory::move_slot(int from, int to) {
    if (from == to || !has_slot(from) || !has_slot(to)) return;
    InventorySlot& a = slots[static_cast<size_t>(from)];
    InventorySlot& b = slots[static_cast<size_t>(to)];
    if (a.empty()) return;
    int room = info(b.id).stack - b.n;
    if (a.id != b.id || room <= 0) return std::swap(a, b);
    int moved = std::min(a.n, room);
    b.n += moved;
    a.n -= moved;
    if (a.n == 0) a = {};
}

}  // namespace game
