/*
 * Checks how items spread over the slots of an inventory when they are added, removed, moved or
 * counted. The tests set slots by hand and read them back, so they rely on slot order as well as
 * on totals. No running game is needed.
 */
#include "game/core/inventory.h"

#include <gtest/gtest.h>

namespace game {
namespace {

// The sizes of the stacks in slot order, with empty slots left out.
std::vector<int> stacks(const Inventory& inv) {
    std::vector<int> n;
    for (const InventorySlot& slot : inv.slots) {
        if (!slot.empty()) n.push_back(slot.n);
    }
    return n;
}

TEST(Inventory, FillsStacksUpToTheCap) {
    Inventory inv;
    // add returns how many went in. Here the cap on the total stops it at 220, three stacks of 60
    // and one of 40, with slots still free.
    EXPECT_EQ(inv.add("ammo_fuzil", 250), 220);
    EXPECT_EQ(stacks(inv), (std::vector{60, 60, 60, 40}));
    EXPECT_EQ(inv.add("ammo_fuzil", 30), 0);

    inv.slots.assign(10, {"optic_1x", 1});
    inv.slots[2] = inv.slots[4] = inv.slots[7] = {};
    // Three free slots take 4, 4 and 1, in order.
    EXPECT_EQ(inv.add("ammo_foguete", 9), 9);  // rockets have no cap
    EXPECT_EQ(inv.slots[4].n, 4);
    EXPECT_EQ(inv.slots[7].n, 1);
    // The room left in slot 7 is for rockets; another item needs a slot of its own.
    EXPECT_EQ(inv.add("optic_4x", 1), 0);
}

TEST(Inventory, TopsUpBeforeItOpensASlot) {
    Inventory inv;
    inv.slots[3] = {"ammo_leve", 50};
    // Ten fill slot 3 up to 60 first, and the other five open slot 0.
    EXPECT_EQ(inv.add("ammo_leve", 15), 15);
    EXPECT_EQ(inv.slots[3].n, 60);
    EXPECT_EQ(inv.slots[0].n, 5);
}

TEST(Inventory, TakesFromTheSmallestStack) {
    Inventory inv;
    inv.slots[0] = {"ammo_fuzil", 60};
    inv.slots[1] = {"ammo_fuzil", 60};
    inv.slots[2] = {"ammo_fuzil", 40};
    // The stack of 40 goes first, then 10 come from the first of the two equal ones.
    EXPECT_EQ(inv.remove("ammo_fuzil", 50), 50);
    EXPECT_EQ(stacks(inv), (std::vector{50, 60}));
    EXPECT_EQ(inv.remove("ammo_fuzil", 500), 110);
    EXPECT_EQ(inv.count("ammo_fuzil"), 0);
}

TEST(Inventory, MovesMergesAndSwaps) {
    Inventory inv;
    inv.slots[0] = {"ammo_fuzil", 40};
    inv.slots[1] = {"ammo_fuzil", 30};
    // Slot 1 has room for 30 of the 40, so 10 stay behind.
    inv.move_slot(0, 1);
    EXPECT_EQ(stacks(inv), (std::vector{10, 60}));
    inv.move_slot(0, 1);  // onto a full stack
    EXPECT_EQ(stacks(inv), (std::vector{60, 10}));
    inv.move_slot(1, 5);
    EXPECT_EQ(inv.slots[5].n, 10);
    auto before = inv.slots;
    inv.move_slot(0, 0);
    // With ten slots, 10 is the first index past the end.
    inv.move_slot(0, 10);
    inv.move_slot(-1, 0);
    inv.move_slot(2, 0);  // an empty one
    EXPECT_EQ(inv.slots, before);
}

TEST(Inventory, GrowsWithItsBackpack) {
    Inventory inv;
    inv.add("frag", 2);
    EXPECT_EQ(inv.backpack(), "");
    inv.grow("mochila");
    EXPECT_EQ(inv.slots.size(), 15u);
    EXPECT_EQ(inv.count("frag"), 2);
    EXPECT_EQ(inv.backpack(), "mochila");
    // With the capacity back at SLOTS, clearing leaves ten slots again.
    inv.capacity = Inventory::SLOTS;
    inv.clear();
    EXPECT_EQ(inv.slots.size(), 10u);
}

TEST(Inventory, SetsCountsAndTakesSlots) {
    Inventory inv;
    // Five are asked for, but the cap on grenades leaves three.
    inv.set_count("frag", 5);
    EXPECT_EQ(inv.count("frag"), 3);
    EXPECT_EQ(inv.take_slot(0), (InventorySlot{"frag", 3}));
    EXPECT_TRUE(inv.take_slot(0).empty());
    EXPECT_TRUE(inv.take_slot(99).empty());
    inv.set_count("plate", 4);
    inv.set_count("plate", 0);
    EXPECT_EQ(stacks(inv), std::vector<int>{});
}

TEST(Inventory, KnowsWhatToSayOfUnknownItems) {
    // The string passed in is gone after this line, so the result must not point into it.
    ItemInfo item = Inventory::info(std::string("ração"));
    EXPECT_EQ(item.name, "ração");
    EXPECT_EQ(item.short_name, "RAÇÃO");
    EXPECT_EQ(item.stack, 1);
    EXPECT_EQ(Inventory::ammo_id("awm"), "ammo_sniper");
    EXPECT_EQ(Inventory::ammo_id("faca"), "ammo_leve");
}

}  // namespace
}  // namespace game
