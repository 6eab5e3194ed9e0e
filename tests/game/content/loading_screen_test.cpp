/*
 * Follows the loading screen from the first progress report to its end, in a match that stays in
 * the loading state until a test changes it. Progress goes in through Loading::current(), and the
 * tests read the bar, the count that keeps the world undrawn and the trail file. That file exists
 * while a load is running, so finding one at the next start means that the load did not end well.
 */
#include "game/content/loading_screen.h"

#include "engine/scene/graphics.h"
#include "game/content/loading_trail.h"
#include "game/shared/mode.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

constexpr std::string_view kFile = LoadingTrail::TRAIL_FILE;

class LoadingTest : public CoreTest {
protected:
    struct Match : Object, Mode {
        void enter() override { Mode::make_current(), state = State::LOADING; }
    };
    LoadingTest() {
        game->register_scene("match", [] { return make<Match>(); });
        game->change_scene("match");
        // The step lets the change of scene take place; the screen below is created on the new
        // scene.
        game->run(kStep);
        screen = &LoadingScreen::create(*game->scene(), "MATA-MATA", "Vila", "tdm");
    }
    std::string trail() {
        auto text = UserFiles::read_text(kFile);
        // Cuts off what follows the last bar, the memory figures, which differ from run to run. A
        // missing file reads as empty text.
        return text ? text->substr(0, text->rfind('|')) : "";
    }
    Ref<LoadingScreen> screen;
};

TEST_F(LoadingTest, TheBarCreepsButNeverFallsBackNorSaysThatItIsDone) {
    Loading::current().set_progress(0.5f, "Terreno");
    // The stage follows the latest report even when its number is lower, while the bar keeps the
    // 0.5 it has reached.
    Loading::current().set_progress(0.2f, "Casas");
    EXPECT_EQ(screen->stage(), "Casas");
    game->run(2);
    const float early = screen->shown();
    EXPECT_GT(early, 0.5f);
    game->run(60);
    EXPECT_GT(screen->shown(), early);
    // A minute without news moves the bar on by less than a tenth, so it shows life without
    // promising progress.
    EXPECT_LT(screen->shown(), 0.6f);
    // Far out of range on purpose: the bar must still stop at 0.99.
    Loading::current().set_progress(7, "Quase");
    game->run(60);
    EXPECT_LE(screen->shown(), 0.99f);

    Mode::current().state = Mode::State::PLAYING;
    game->run(0.1);
    EXPECT_TRUE(Loading::present());
    // The screen outlives the start of play for a moment: it is there after 0.1 seconds and gone
    // by 1.6.
    game->run(1.5);
    EXPECT_FALSE(screen);
    EXPECT_FALSE(Loading::present());
}

TEST_F(LoadingTest, TheWorldBehindItIsNotDrawnBeforeSomebodyAsks) {
    const int& covered = Graphics::of_current().covered;
    EXPECT_EQ(covered, 1);
    // Asking twice must give back one cover. Taking it off twice would leave the count at -1 and
    // unbalance the next screen.
    for (int i = 0; i < 2; ++i) Loading::current().show_world();
    EXPECT_EQ(covered, 0);
    LoadingScreen::create(*game->scene(), "MATA-MATA", "Vila", "tdm");
    game->no_scene();  // a load that is broken off
    game->run(kStep);
    EXPECT_EQ(covered, 0);
}

TEST_F(LoadingTest, OnlyALoadThatDiedLeavesATrail) {
    EXPECT_EQ(trail(), "Vila|Preparando");  // before anybody tells what is loaded
    Loading::current().set_progress(0.1f, "Terreno");
    EXPECT_EQ(trail(), "Vila|Terreno");
    Loading::current().passo("linha 3 de 9");
    EXPECT_EQ(trail(), "Vila|Terreno > linha 3 de 9");

    restart();                               // as after a crash: the file is there again
    EXPECT_FALSE(UserFiles::exists(kFile));  // this one ended well
    struct Case {
        std::string_view file, note;
    } cases[] = {
        {"Vila|Terreno|jogo 9 MB",
         "O jogo fechou sozinho carregando Vila.\nEtapa: Terreno\nMemoria: jogo 9 MB"},
        {"a|b|c|d", "O jogo fechou sozinho carregando a.\nEtapa: b\nMemoria: c"},
        {"Vila", "O jogo fechou sozinho durante o carregamento do mapa."},
        {"", "O jogo fechou sozinho durante o carregamento do mapa."},
    };
    for (const Case& it : cases) {
        UserFiles::write_text(kFile, it.file);
        EXPECT_EQ(LoadingTrail::take_crash_note(), it.note);
        // Taking the note uses the file up, so a crash is told once and not at each start.
        EXPECT_EQ(LoadingTrail::take_crash_note(), "");
    }
}

}  // namespace
}  // namespace game
