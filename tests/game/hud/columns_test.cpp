/*
 * Checks how Columns shifts overlapping HUD lines apart. Lines are put in with a weight and a
 * wanted height, then settle gives places and reports each shift through a callback.
 */
#include "game/hud/columns.h"

#include <gtest/gtest.h>

#include <map>
#include <string>

namespace game {
namespace {

struct ScreenOfLines {
    Columns columns;
    std::map<std::string, float> moved;  // of those that have found a place
    void put(std::string name, HudColumn column, Weight weight, float y, float high = 20) {
        // Runs only for a line that gets a place, so a name missing from the map was left out.
        columns.put(column, weight, {100, y, 50, high}, [this, name](float by) { moved[name] = by; });
    }
};

// State keeps 505 to 525. News moves from 490 to 525, by 35, and hint from 500 to 545, by 45,
// although hint was put in first.
TEST(Columns, TheHeavierStaysAndTheOthersTakeTheNextFreeHeight) {
    ScreenOfLines it;
    it.put("hint", HudColumn::under_crosshair, Weight::hint, 500);
    it.put("state", HudColumn::under_crosshair, Weight::state, 505);
    it.put("news", HudColumn::under_crosshair, Weight::news, 490);
    it.put("alone", HudColumn::under_crosshair, Weight::hint, 700);
    it.columns.settle(100);
    EXPECT_EQ(it.moved,
              (std::map<std::string, float>{{"state", 0}, {"news", 35}, {"hint", 45}, {"alone", 0}}));
}

TEST(Columns, WhatFindsNoPlaceNearItsOwnIsLeftOut) {
    ScreenOfLines it;
    // Blocks 480 to 570. From 485 the way down is 85, over the limit of 50, while 560 needs only
    // 10. The over_map line goes up instead, from 490 to 460, to fit its height of 20. The
    // in_the_world line is dropped despite its weight.
    it.columns.take({0, 480, 200, 90});
    it.put("far", HudColumn::under_clock, Weight::danger, 485);
    it.put("near", HudColumn::under_clock, Weight::hint, 560);
    it.put("in_the_world", HudColumn::in_the_world, Weight::danger, 560);
    it.put("upward", HudColumn::over_map, Weight::hint, 490);
    it.columns.settle(50);
    EXPECT_EQ(it.moved, (std::map<std::string, float>{{"near", 10}, {"upward", -30}}));
}

}  // namespace
}  // namespace game
