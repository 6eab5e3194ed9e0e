// Shops, magazines and sounds follow from a gun's row, and all of a grenade from its own. Chances, ladders and texts of
// guns are written by hand: none may forget one.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "game/core/inventory.h"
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

// All else follows from the row.
TEST(EveryGrenade, IsNamedDescribedAndCarried) {
    std::set<std::string_view> names;
    for (const GrenadeKind& it : WeaponData::GRENADES) {
        SCOPED_TRACE(it.id);
        EXPECT_FALSE(it.name.empty() || it.short_name.empty() || it.text.empty());
        EXPECT_TRUE(names.insert(it.name).second) << "medals and money know it by its name";
        EXPECT_GT(it.price, 0);
        EXPECT_GT(it.max, 0);
        EXPECT_FALSE(WeaponData::DEFS.has(it.id)) << "a gun has this id";
        EXPECT_EQ(Inventory::info(it.id).max, it.max);
    }
}

TEST(EveryGun, StandsWhereItsFamilyIsSold) {
    using Ids = WeaponData::Ids;
    EXPECT_EQ(WeaponData::guns_for_all("pistol"), (Ids{"pistola", "mark23", "magnum"}));
    // The golden one comes from the air.
    EXPECT_EQ(WeaponData::guns_for_all("sniper"), (Ids{"awm", "barrett"}));
    EXPECT_EQ(WeaponData::SECONDARIES, Ids{"magnum"});
}

}  // namespace
}  // namespace game
