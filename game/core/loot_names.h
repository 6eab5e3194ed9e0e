#pragma once
// What the things in the world are called, the colours of their rarities, and what a backpack makes of them.
#include <string>
#include <string_view>

#include "engine/base/math.h"
#include "game/shared/loot_item.h"

namespace game {
using namespace engine;

struct Rarity {
    std::string_view name;
    Color color;
};
inline constexpr Rarity RARITIES[] = {{"Comum", {0.75f, 0.76f, 0.78f}},
                                      {"Incomum", {0.35f, 0.85f, 0.35f}},
                                      {"Raro", {0.3f, 0.6f, 1}},
                                      {"Epico", {0.72f, 0.38f, 1}},
                                      {"Lendario", {1, 0.75f, 0.2f}}};

std::string label_of(const LootItem& item);
Color color_of(const LootItem& item);

// The item that lies on the ground when this is dropped from the backpack.
LootItem from_inv(std::string_view id, int n);
std::string inv_id(const LootItem& item);  // the other way; "" for things that do not go into the backpack
int inv_count(const LootItem& item);       // the usual number for its type, where the item does not say
std::string_view mag_kind_of(const LootItem& item);

struct AmmoDrop {
    std::string_view id;
    int n;
};
inline constexpr AmmoDrop AMMO_DROP[] = {{"leve", 40}, {"fuzil", 40}, {"sniper", 12}, {"escopeta", 10}};

// Whether an item that another machine tells of can exist: known ids, and no more than a backpack holds.
bool is_sound(const LootItem& item);
inline constexpr size_t MAX_DROPS = 40;  // that one fighter leaves

}  // namespace game
