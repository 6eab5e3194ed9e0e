#include "weapon_test.h"

namespace game {
namespace {

// A magazine with the trigger held down: every gun keeps its own rate, in whole steps.
TEST_F(WeaponTest, EveryAutomaticGunKeepsItsRate) {
    arm();
    for (const WeaponDef& def : WeaponData::DEFS) {
        if (!def.automatic) continue;
        gun->give_weapon(def.id);
        gun->_equip(0);
        gun->fire_cooldown = 0;
        const int gap = static_cast<int>(std::ceil(3600 / def.rpm - 0.01f));  // steps
        hold("fire");
        steps(1 + gap * (def.mag - 1));
        EXPECT_EQ(gun->ammo, 0) << def.id;
        EXPECT_EQ(gun->shots_fired, def.mag) << def.id;
        let_go("fire");
        steps(20);
        EXPECT_EQ(gun->shots_fired, 0) << def.id;
    }
    gun->give_weapon("ak47");  // 600 a minute
    hold("fire");
    steps(61);
    EXPECT_EQ(gun->ammo, 30 - 11);
}

}  // namespace
}  // namespace game
