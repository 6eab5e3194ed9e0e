/*
 * Checks the weapon tables: which optics and magazines fit, how a weapon is turned into a number
 * and back, and whether each entry has usable values. Most tests compare a few chosen rows, while
 * two walk through the whole of DEFS, so a new weapon is covered without a change here.
 */
#include "game/core/tables/weapon_data.h"

#include <gtest/gtest.h>

#include "game/core/tables/weapon_skins.h"

namespace game {
namespace {

TEST(WeaponData, OpticsFitByZoom) {
    struct Case {
        const char* weapon;
        const char* optic;
        bool fits;
    };
    for (const Case& c : {Case{"mark23", "holo", true}, Case{"mark23", "2x", false},
                          Case{"ump45", "4x", true}, Case{"ump45", "8x", false}, Case{"ak47", "8x", true},
                          Case{"rpg", "1x", false}, Case{"ak47", "", false}, Case{"ak47", "9x", false}}) {
        // An empty name and the unknown "9x" fit nothing, even on a weapon that takes "8x".
        EXPECT_EQ(WeaponData::optic_fits(c.weapon, c.optic), c.fits) << c.weapon << ' ' << c.optic;
    }
}

TEST(WeaponData, ExtendedMagazines) {
    struct Case {
        const char* weapon;
        const char* kind;
        int rounds;
    };
    // An empty kind means that no larger magazine exists, and the size is still answered. "awm"
    // gets 8 rounds, but "awm_ouro" has no kind and stays at 5.
    for (const Case& c : {Case{"scar", "fuzil", 38}, Case{"pistola", "leve", 26}, Case{"awm", "sniper", 8},
                          Case{"shotgun", "", 6}, Case{"rambo", "", 100}, Case{"awm_ouro", "", 5},
                          Case{"faca", "", 0}, Case{"granada", "", 0}}) {
        EXPECT_EQ(WeaponData::mag_kind(c.weapon), c.kind) << c.weapon;
        EXPECT_EQ(WeaponData::mag_size(c.weapon, true), c.rounds) << c.weapon;
        EXPECT_FALSE(WeaponData::mag_fits(c.weapon, ""));
    }
}

TEST(WeaponData, TravelsAsAnIndex) {
    EXPECT_EQ(WeaponData::wire_index("granada"), 18);
    EXPECT_EQ(WeaponData::wire_index("laser"), 0);
    // Numbers outside the table are drawn to its ends instead of being refused: 25 ends at
    // "granada", whose index is 18, and -3 at "ak47". An unknown name becomes 0.
    EXPECT_EQ(WeaponData::from_wire(25), "granada");
    EXPECT_EQ(WeaponData::from_wire(-3), "ak47");
    for (const WeaponDef& def : WeaponData::DEFS) {
        EXPECT_EQ(WeaponData::from_wire(WeaponData::wire_index(def.id)), def.id);
    }
}

// A slip in a table shows as a gun that can't work.
TEST(WeaponData, EveryGunIsUsable) {
    for (const WeaponDef& def : WeaponData::DEFS) {
        SCOPED_TRACE(def.id);
        EXPECT_GT(def.rpm, 0);
        EXPECT_GT(def.length, 0);
        EXPECT_FALSE(def.mesh.empty());
        // Melee weapons and grenades need no magazine, reload or range, so the checks below would
        // reject sound entries.
        if (def.melee || def.grenade) continue;
        EXPECT_GE(def.dmg.cabeca, def.dmg.peito);
        EXPECT_GE(def.dmg.peito, def.dmg.bracos);
        EXPECT_GE(def.dmg.bracos, def.dmg.pernas);
        EXPECT_GT(def.mag, 0);
        EXPECT_GT(def.reload, 0);
        EXPECT_LT(def.range_near, def.range_far);
        EXPECT_TRUE(def.fixed_optic.empty() || WeaponData::optic_fits(def.id, def.fixed_optic));
        // Shot numbers must strictly rise, so the same number twice fails. A pattern with fewer
        // than two entries passes.
        for (size_t i = 1; i < def.pattern.size(); ++i)
            EXPECT_LT(def.pattern[i - 1].shot, def.pattern[i].shot);
    }
}

TEST(WeaponSkins, RealisticOnlyOnModelsWithMasks) {
    const SkinDef& selva = WeaponData::SKINS["selva"];
    EXPECT_EQ(selva.real_on("r_ak47")->padrao, 14);
    EXPECT_EQ(selva.real_on("r_m4a1")->mascara, "assets/guns/r_m4a1_mascara_tinta.png");
    // A null result means that the skin has no realistic form on this model, so callers must test
    // it before use.
    EXPECT_EQ(selva.real_on("r_scarl"), nullptr);
    EXPECT_EQ(WeaponData::SKINS["natal"].real_on("r_ak47")->padrao, 15);
    EXPECT_EQ(WeaponData::skin_name("ano_novo"), "Virada");
    EXPECT_EQ(WeaponData::skin_name("rosa"), "");
}

}  // namespace
}  // namespace game
