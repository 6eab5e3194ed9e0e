// Shops, magazines and sounds follow from a gun's row. Chances, ladders and texts are written by hand: none may forget
// a gun.
#include <gtest/gtest.h>

#include <algorithm>

#include "game/core/tables/weapon_data.h"
#include "game/loot/loot_tables.h"
#include "game/match/deathmatch/gun_game.h"
#include "game/menu/weapon_texts.h"

namespace game {
namespace {

TEST(EveryGun, IsFoundClimbedToAndDescribed) {
    for (const WeaponDef& gun : WeaponData::DEFS) {
        if (gun.melee || gun.grenade) continue;
        SCOPED_TRACE(gun.id);
        EXPECT_TRUE(std::ranges::count(GunGame::GG_LADDER, gun.id)) << "gun_game.h has no step for it";
        if (gun.price > 0) {
            EXPECT_TRUE(std::ranges::count(LootTables::WEAPON_WEIGHTS, gun.id, &LootTables::Weight::id))
                << "loot_tables.h gives it no chance";
        }
    }
    for (std::string_view gun : arsenal_weapons())
        EXPECT_TRUE(WEAPON_TEXTS.has(gun)) << "weapon_texts.cpp says nothing of " << gun;
}

TEST(EveryGun, StandsWhereItsFamilyIsSold) {
    using Ids = WeaponData::Ids;
    EXPECT_EQ(WeaponData::guns_for_all("pistol"), (Ids{"pistola", "mark23", "magnum"}));
    EXPECT_EQ(WeaponData::guns_for_all("sniper"),
              (Ids{"awm", "barrett"}));  // the golden one comes from the air
    EXPECT_EQ(WeaponData::SECONDARIES, Ids{"magnum"});
}

}  // namespace
}  // namespace game
