#include "game/menu/arsenal_page.h"

#include "game/core/career/battle_pass.h"
#include "game/core/tables/knives.h"
#include "game/core/tables/weapon_data.h"
#include "game/menu/card.h"
#include "game/menu/weapon_stats.h"
#include "game/menu/weapon_texts.h"
#include "tests/game/menu/menu_test.h"

namespace game {
namespace {

class ArsenalTest : public MenuTest {
protected:
    ArsenalTest() { click(*shown("ARMAS")); }
    ArsenalPage& page() { return *menu().find<ArsenalPage>(); }
    Card& card(std::string_view title) {
        for (Card* it : page().find_all<Card>())
            if (it->look.lines[0].text == title) return *it;
        throw std::runtime_error("no card " + std::string(title));
    }
};

TEST_F(ArsenalTest, FiguresComeFromTheCatalogue) {
    struct Case {
        std::string_view weapon, cabeca, peito, pente;
        float damage, rate;
    };
    for (const Case& it :
         {Case{"ak47", "28", "14", "30", 0.28f, 0.6f}, Case{"shotgun", "128", "100", "6", 1, -1},
          Case{"pistola", "33", "19", "17", -1, -1}, Case{"awm", "MATA", "100", "5", 1, 0.05f}}) {
        const WeaponFigures figures(WeaponData::get_def(it.weapon));
        EXPECT_EQ(figures.cabeca, it.cabeca) << it.weapon;
        EXPECT_EQ(figures.peito, it.peito) << it.weapon;
        EXPECT_EQ(figures.pente, it.pente) << it.weapon;
        if (it.damage >= 0) {
            EXPECT_NEAR(figures.bars[0], it.damage, 1e-4f) << it.weapon;
        }
        if (it.rate >= 0) {
            EXPECT_NEAR(figures.bars[1], it.rate, 1e-4f) << it.weapon;
        }
    }
}

TEST_F(ArsenalTest, ALockedSkinIsSeenButNotWorn) {
    click(*shown("SKINS  (1 / 45)"));
    EXPECT_TRUE(shown("USAR EM TODAS AS ARMAS"));
    click(card("Selva"));
    EXPECT_TRUE(shown<Label>("SKIN: SELVA"));
    EXPECT_FALSE(shown("EQUIPAR"));
    EXPECT_FALSE(shown("USAR EM TODAS AS ARMAS"));
    page().equipa_skin("selva");
    EXPECT_EQ(BattlePass::skin_for("ak47"), "");

    click(*shown("JOGAR"));
    click(*shown("ARMAS"));  // the browser is closed
    EXPECT_TRUE(shown<Label>("SKIN: ORIGINAL"));
    EXPECT_TRUE(shown("SKINS  (1 / 45)"));
}

TEST_F(ArsenalTest, ASkinIsPutOnOneGunOrOnAllAndTheRowStaysWhereItWas) {
    Career::get().pass = {BattlePass::TIERS * BattlePass::XP_PER_TIER, {}};
    for (int i = 0; i < BattlePass::TIERS; ++i) Career::get().pass.claimed.insert(i);
    click(*shown("JOGAR"));
    click(*shown("ARMAS"));
    click(*shown("SKINS"));
    ScrollArea* row = page().find<ScrollArea>();
    row->scroll_to(3000);
    game->run(0.1);
    Card* under = dynamic_cast<Card*>(row->controls()[0]->controls()[14]->controls()[0]);
    ASSERT_TRUE(under);
    const std::string title = under->look.lines[0].text;
    click(*under);
    EXPECT_EQ(page().find<ScrollArea>()->offset(), 3000);
    click(*shown("EQUIPAR"));
    const std::string skin = BattlePass::skin_for("ak47");
    EXPECT_EQ(WeaponData::skin_name(skin), title);
    EXPECT_EQ(BattlePass::skin_for("m4a1"), "");
    EXPECT_EQ(page().find<ScrollArea>()->offset(), 3000);

    click(*shown("USAR EM TODAS AS ARMAS"));
    EXPECT_EQ(BattlePass::weapon_skins().size(), arsenal_weapons().size());
    page().find<ScrollArea>()->scroll_to(0);
    game->run(0.1);
    click(card("Original"));
    click(*shown("USAR EM TODAS AS ARMAS"));
    EXPECT_TRUE(BattlePass::weapon_skins().empty());
}

TEST_F(ArsenalTest, KnivesAndTheLooksOfShots) {
    click(*shown("FACA"));
    EXPECT_TRUE(shown<Label>("FACA TÁTICA"));
    click(card("Faca Huntsman"));
    game->run(0.5);
    click(*shown("EQUIPAR"));
    EXPECT_EQ(BattlePass::knife(), "r_faca1");
    GameSettings::set_value("knife_model", "colher");
    EXPECT_EQ(BattlePass::knife(), "r_faca2");

    click(*shown("TIRO E RASTRO"));
    EXPECT_FALSE(shown<Label>("LIBERA EM"));
    click(card("Tiro Âmbar"));
    EXPECT_TRUE(shown<Label>("LIBERA EM TERCEIRO-SARGENTO (NÍVEL 63)"));
    EXPECT_FALSE(shown("EQUIPAR"));
    Career::get().level = 63;
    page().renew();
    game->run(0.5);
    click(*shown("EQUIPAR"));
    EXPECT_EQ(BattlePass::gear("tiro"), "ambar");
}

}  // namespace
}  // namespace game
