/*
 * Gives the pass a number of tiers, opens its page and checks the texts, the cards and what has
 * been claimed. XP alone makes a reward ready to collect, and it stays unclaimed until a click on
 * its card or a button. Cards are fetched anew for each click, so that no pointer into a rebuilt
 * page is used.
 */
#include "game/menu/pass_page.h"

#include "game/core/career/progress.h"
#include "game/menu/tier_card.h"
#include "game/menu/weapon_texts.h"
#include "tests/game/menu/menu_test.h"

namespace game {
namespace {

class PassTest : public MenuTest {
protected:
    // The XP is added before the menu is built, so the page opens with it.
    void reach(int tiers) {
        BattlePass::add_xp(int64_t(tiers) * BattlePass::XP_PER_TIER);
        open();
        click(*shown("PASSE DE BATALHA"));
    }
    std::vector<TierCard*> cards() { return menu().find<PassPage>()->find_all<TierCard>(); }
    bool reads(std::string_view text) { return shown<Label>(text) != nullptr; }
};

TEST_F(PassTest, ANewSeasonBeginsAtTheFirstTierWithNothingToCollect) {
    reach(0);
    EXPECT_TRUE(reads("NÍVEL 0 / 100"));
    EXPECT_TRUE(reads("0 / 8000 XP para o nível 1"));
    EXPECT_TRUE(reads("LIBERA NO NÍVEL 1"));
    EXPECT_FALSE(shown("COLETAR TUDO"));
    EXPECT_EQ(cards().size(), 7u);
}

TEST_F(PassTest, TheFirstClickOnACardChoosesAndTheSecondCollects) {
    reach(3);
    EXPECT_TRUE(shown("COLETAR TUDO (3)"));
    click(*cards()[1]);
    EXPECT_FALSE(BattlePass::is_claimed(1));
    click(*cards()[1]);
    EXPECT_TRUE(BattlePass::is_claimed(1));
    EXPECT_TRUE(reads("PRÊMIO COLETADO!"));
    EXPECT_TRUE(shown("COLETAR TUDO (2)"));
}

TEST_F(PassTest, ADoubleClickCollectsButDoesNotEquip) {
    reach(1);
    // The place is kept because EQUIPAR appears where COLETAR was. The second click of a double
    // click lands on it and must not count, while half a second later a click there does.
    const Rect place = shown("COLETAR")->screen_rect();
    for (int i = 0; i < 2; ++i)
        for (bool pressed : {true, false}) {
            game->state<Input>().push(InputEvent::of_motion(place.center(), {1, 1}));
            game->state<Input>().push(InputEvent::of_button(mouse::left, pressed, place.center()));
            game->run(2 * kStep);
        }
    EXPECT_TRUE(BattlePass::is_claimed(0));
    EXPECT_TRUE(shown("EQUIPAR"));  // where the other one was
    EXPECT_TRUE(BattlePass::skin_for("ak47").empty());
    game->run(0.5);
    click(*shown("EQUIPAR"));
    // One reward paints the whole arsenal, so each gun is checked both on and off.
    for (std::string_view gun : arsenal_weapons()) EXPECT_FALSE(BattlePass::skin_for(gun).empty()) << gun;
    game->run(0.5);
    click(*shown("EQUIPADO"));
    for (std::string_view gun : arsenal_weapons()) EXPECT_TRUE(BattlePass::skin_for(gun).empty()) << gun;
}

TEST_F(PassTest, AWholeSeasonIsCollectedAtOnceAndRaisesTheCareer) {
    reach(100);
    EXPECT_TRUE(reads("Passe completo!"));
    const int before = Progress::level();
    click(*shown("COLETAR TUDO (100)"));
    EXPECT_TRUE(BattlePass::claimable().empty());
    EXPECT_TRUE(reads("100 PRÊMIOS COLETADOS"));
    EXPECT_TRUE(reads("BÔNUS LIBERADO"));
    EXPECT_GT(Progress::level(), before);
}

TEST_F(PassTest, TheWheelTurnsOnePageAndTheLastHasTwoCards) {
    reach(0);
    PassPage& page = *menu().find<PassPage>();
    auto wheel = [&](int code) {
        for (bool pressed : {true, false})
            game->state<Input>().push(InputEvent::of_button(code, pressed, {640, 200}));
        game->run(2 * kStep);
    };
    game->state<Input>().push(InputEvent::of_motion({640, 200}, {1, 1}));
    wheel(mouse::wheel_down);
    // Seven cards fill a page: page 2 starts at level 8, and 100 levels make 14 full pages and a
    // 15th with two.
    EXPECT_TRUE(reads("PÁGINA 2 / 15   -   NÍVEIS 8 A 14"));
    // A page number past the end is held at the last page.
    page.vai_pagina(99);
    game->run(2 * kStep);
    EXPECT_TRUE(reads("PÁGINA 15 / 15   -   NÍVEIS 99 A 100"));
    EXPECT_EQ(cards().size(), 2u);
}

}  // namespace
}  // namespace game
