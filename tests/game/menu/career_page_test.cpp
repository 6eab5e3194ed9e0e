#include "game/menu/career_page.h"

#include "game/core/career/progress.h"
#include "tests/game/menu/menu_test.h"

namespace game {
namespace {

class CareerPageTest : public MenuTest {
protected:
    void open_at(int level) {
        Career::get().level = level;
        open();
        click(*shown("CARREIRA"));
    }
    bool reads(std::string_view text) { return shown<Label>(text) != nullptr; }
};

TEST_F(CareerPageTest, ANewPlayerSeesWhatTheNextRankBrings) {
    open_at(1);
    EXPECT_TRUE(reads("LIBERA EM CABO (NIVEL 32)"));
    EXPECT_TRUE(reads("Proxima patente: Cabo (nivel 32)"));
    EXPECT_TRUE(reads("Arraste para girar"));
    menu().find<CareerPage>()->select(0);
    game->run(2 * kStep);
    EXPECT_TRUE(reads("INSIGNIA"));
    EXPECT_FALSE(reads("Arraste para girar"));
}

TEST_F(CareerPageTest, TheLastRankHasSixPrizesAndEachIsShown) {
    open_at(Progress::MAX_LEVEL);
    EXPECT_TRUE(reads("Patente maxima alcancada"));
    for (const char* chip : {"SKIN", "ROUPA", "PINTURA", "TRAÇANTE", "EFEITO", "RASTRO"}) {
        ASSERT_TRUE(shown(chip)) << chip;
        click(*shown(chip));
        game->run(1);
        EXPECT_TRUE(reads("LIBERADO")) << chip;
    }
}

TEST_F(CareerPageTest, EveryRankCanBeLookedAtAndKeptThroughAnotherSize) {
    open_at(1);
    CareerPage& page = *menu().find<CareerPage>();
    for (int rank = 0; rank < int(Progress::RANKS.size()); ++rank) {
        page.select(rank);
        game->run(0.2);
    }
    game->state<Controls>().window = {1366, 768};
    game->run(0.1);
    EXPECT_TRUE(reads("LIBERA EM GENERAL DE EXÉRCITO (NIVEL 500)"));
}

}  // namespace
}  // namespace game
