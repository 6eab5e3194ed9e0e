/*
 * Clicks through the operator page and compares the figure in the hangar, the texts on the page
 * and what is worn. The first click on a card shows the item in the hangar, and a second click or
 * EQUIPAR wears it if the player has it. Career is written directly to hand out rewards, after
 * which an open page must be renewed.
 */
#include "game/menu/operator_page.h"

#include <thread>

#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"
#include "game/core/career/battle_pass.h"
#include "game/menu/card.h"
#include "game/menu/hangar.h"
#include "tests/game/menu/menu_test.h"
#include "tests/support/pack_folder.h"

namespace game {
namespace {

struct WithSoldiers {  // else there is but one
    WithSoldiers() { Files::mount(pack_folder()); }
    ~WithSoldiers() {
        Files::unmount_all();
        forget_resources();
    }
};

// The order of the bases matters: the pack is mounted before MenuTest builds the menu, and
// unmounted after the game is gone.
class OperatorTest : private WithSoldiers, public MenuTest {
protected:
    OperatorTest() { click(*shown("OPERADOR")); }
    Hangar& hall() { return *menu().find<Hangar>(); }
    // Compares the whole title, as "SWAT" is also the start of "SWAT 2". It throws on a miss
    // because a reference cannot be empty.
    Card& card(std::string_view title) {
        for (Card* it : menu().find<OperatorPage>()->find_all<Card>())
            if (it->look.lines[0].text == title) return *it;
        throw std::runtime_error("no card " + std::string(title));
    }
    // Tiers count from 0, so collect(3) gives the XP of three tiers and claims 0, 1 and 2.
    void collect(int tiers) {
        Career::get().pass = {int64_t(tiers) * BattlePass::XP_PER_TIER, {}};
        for (int i = 0; i < tiers; ++i) Career::get().pass.claimed.insert(i);
    }
};

TEST_F(OperatorTest, WhoIsLockedIsOnlyLookedAt) {
    click(card("Super Soldado"));
    EXPECT_EQ(hall().hero()->skin, "skins/supersoldado");
    EXPECT_TRUE(shown<Label>("LIBERA: PATENTE MAJOR"));
    EXPECT_FALSE(shown("EQUIPAR"));
    click(card("Super Soldado"));
    EXPECT_EQ(Skins::player_skin(), "skins/swat");

    click(*shown("VEÍCULOS"));
    EXPECT_FALSE(hall().hero());
    click(*shown("OPERADORES"));
    EXPECT_EQ(hall().hero()->skin, "skins/supersoldado");  // still
    click(*shown("JOGAR"));
    EXPECT_EQ(hall().hero()->skin, "skins/swat");
}

TEST_F(OperatorTest, TheSoldierStaysUntilTheCarIsRead) {
    // With a display the soldier may stay while the car is being read. The loop lets real time
    // pass for that, at least 60 seconds before it gives up.
    Graphics::set_has_display(true);
    click(*shown("VEÍCULOS"));
    for (int i = 0; i < 30'000 && hall().hero(); ++i) {
        game->turn(kStep);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    game->run(0.1);
    Graphics::set_has_display(false);
    EXPECT_FALSE(hall().hero());
}

TEST_F(OperatorTest, ASecondPressOnACardWearsIt) {
    collect(BattlePass::TIERS);
    click(card("SWAT 2"));
    EXPECT_EQ(Skins::player_skin(), "skins/swat");
    click(card("SWAT 2"));
    EXPECT_EQ(Skins::player_skin(), "skins/swat_guy");
    click(card("SWAT"));
    click(*shown("EQUIPAR"));
    EXPECT_EQ(Skins::player_skin(), "skins/swat");
}

TEST_F(OperatorTest, CarAndJetSkiHaveTheirOwnPaint) {
    collect(BattlePass::TIERS);
    click(*shown("VEÍCULOS"));
    click(card("Brasa"));
    click(card("Brasa"));
    click(*shown("JET-SKI"));
    EXPECT_TRUE(shown<Label>("PINTURA DO JET-SKI"));
    EXPECT_TRUE(card("Original").look.chosen);
    EXPECT_EQ(BattlePass::vehicle_paint("carro"), "brasa");
    EXPECT_EQ(BattlePass::vehicle_paint("jetski"), "");
    click(*shown("CARRO"));
    EXPECT_TRUE(card("Brasa").look.chosen);
}

TEST_F(OperatorTest, ItIsToldHowAPaintCanBeHad) {
    const int tier = BattlePass::source_of("carro", "brasa").tier;
    click(*shown("VEÍCULOS"));
    click(card("Brasa"));
    // The tier counts from 0 and the text from 1, so tier 4 reads as level 5 and takes the XP of
    // five tiers.
    EXPECT_TRUE(shown<Label>("LIBERA NO NÍVEL " + std::to_string(tier + 1) + " DO PASSE"));
    Career::get().pass.xp = int64_t(tier + 1) * BattlePass::XP_PER_TIER;
    menu().find<OperatorPage>()->renew();
    EXPECT_TRUE(shown<Label>("COLETE NO PASSE DE BATALHA"));
    BattlePass::claim(tier);
    menu().find<OperatorPage>()->renew();
    EXPECT_TRUE(shown("EQUIPAR"));
}

}  // namespace
}  // namespace game
