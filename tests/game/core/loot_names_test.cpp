/*
 * Checks the label made for an item on the ground, and that inventory items survive the way to
 * loot and back.
 */
#include "game/core/loot_names.h"

#include <gtest/gtest.h>

#include "game/core/inventory.h"

namespace game {
namespace {

// A lone item gets no count, and a rarity of 9 is still named as Lendario.
TEST(LootNames, ThingsAreNamedWithAllThatIsOnThem) {
    const struct {
        LootItem item;
        std::string label;
    } cases[] = {
        {{.type = "ammo"}, "Municao de fuzil x40"},
        {{.type = "bandage"}, "Pilulas x2"},
        {{.type = "bandage", .n = 1}, "Pilulas"},
        {{.type = "mochila_militar"}, "Mochila militar (+10 espacos)"},
        {{.type = "weapon", .id = "groza", .rarity = 0}, "Groza (Lendario)"},
        {{.type = "weapon", .id = "ak47", .rarity = 9, .optic = "4x", .mag = true, .silencer = true},
         "AK-47 (Lendario) + Mira 4x + Carreg. ext. + Silenciador"},
        {{.type = "pedra"}, "?"},
    };
    for (const auto& it : cases) EXPECT_EQ(label_of(it.item), it.label);
}

TEST(LootNames, WhatLeavesTheBackpackComesBackAsTheSame) {
    // Runs over the whole table, so a new item without a matching loot form fails here.
    for (const ItemInfo& it : Inventory::ITEMS) EXPECT_EQ(inv_id(from_inv(it.id, 1)), it.id);
}

}  // namespace
}  // namespace game
