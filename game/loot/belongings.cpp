#include "game/loot/belongings.h"

#include <algorithm>

#include "game/core/inventory.h"
#include "game/core/loot_names.h"
#include "game/core/tables/weapon_data.h"

namespace game {
namespace {

std::map<std::string, int> parts_of(const LootItem& item) {
    std::map<std::string, int> parts;
    if (item.type != "weapon") {
        const std::string id = inv_id(item);
        parts[id.empty() ? item.type : id] = inv_count(item);
        return parts;
    }
    const WeaponDef& gun = WeaponData::get_def(item.id);
    const int rounds = item.ammo == LootItem::FULL ? WeaponData::mag_size(item.id, item.mag) : item.ammo;
    parts[item.id + " " + std::to_string(rarity_of(item.id, item.rarity))] = 1;
    parts[Inventory::ammo_id(item.id)] = rounds + item.reserve;
    if (!item.optic.empty() && gun.fixed_optic.empty()) parts["optic_" + item.optic] = 1;
    if (item.mag) parts["mag_" + std::string(WeaponData::mag_kind(item.id))] = 1;
    return parts;
}

}  // namespace

void Belongings::add(const LootItem& item) {
    LootItem taken = item;
    if (taken.ammo == 0 && !taken.largado) taken.ammo = LootItem::FULL;  // as for the player who takes it
    for (const auto& [part, n] : parts_of(taken)) parts_[part] += n;
}

bool Belongings::has_gun(std::string_view id) const {
    const std::string gun = std::string(id) + " ";
    return std::ranges::any_of(parts_,
                               [&](const auto& it) { return it.second > 0 && it.first.starts_with(gun); });
}

int Belongings::count(const std::string& id) const {
    const auto it = parts_.find(id);
    return it == parts_.end() ? 0 : it->second;
}

bool Belongings::take(const LootItem& item) {
    const auto parts = parts_of(item);
    if (std::ranges::any_of(parts, [&](const auto& it) { return parts_[it.first] < it.second; }))
        return false;
    for (const auto& [part, n] : parts) parts_[part] -= n;
    return true;
}

}  // namespace game
