#include "engine/files/json.h"
#include "game/cameras/death_cam.h"
#include "game/cameras/kill_report.h"
#include "game/shared/match_menu.h"
#include "tests/game/cameras/cameras_test.h"

namespace game {
namespace {

using KillCamTest = CamerasTest;

std::vector<DrawLayers> layers_of(const Object& who) {
    std::vector<DrawLayers> all;
    for (const Drawable* it : who.find_all<Drawable>()) all.push_back(it->look().layers);
    return all;
}

TEST_F(KillCamTest, EverybodyGetsTheirThingsBack) {
    start();
    Fighter& killer = fighter(1);
    game.run(3);
    const std::vector<DrawLayers> own = layers_of(killer);
    ASSERT_FALSE(own.empty());
    die_by(&killer);
    int called = 0;
    Cameras::current().after_kill_cam([&] { ++called; });
    EXPECT_FALSE(players_view(me()));
    EXPECT_TRUE(killer.spectated);
    game.run(DeathCam::LOOK_TIME + 1);
    for (DrawLayers it : layers_of(killer)) EXPECT_EQ(it, Unseen::HIDE_LAYER);
    EXPECT_FALSE(view()->sees & Unseen::HIDE_LAYER);

    press("jump");
    EXPECT_EQ(called, 1);
    EXPECT_EQ(layers_of(killer), own);
    EXPECT_FALSE(killer.spectated);
    EXPECT_TRUE(players_view(me()));
    Cameras::current().after_kill_cam([&] { ++called; });  // none runs: at once
    EXPECT_EQ(called, 2);
}

TEST_F(KillCamTest, EndsByItselfAndWithWhateverMakesItPointless) {
    start();
    struct Case {
        const char* what;
        double after;
        std::function<void()> cause;
    };
    const Case cases[] = {{"its time", 7.5, [] {}},
                          {"a return to life", 0.1, [&] { me().respawn_at(Vec3(0)); }},
                          {"the killer is gone", 0.1, [&] { fighter(2).free(); }},
                          {"another death", 0, [&] { die_by(&fighter(1)); }},
                          {"the end screen", 0.1, [] { MatchMenu::current().open_end("DERROTA", ""); }}};
    for (const Case& it : cases) {
        me().respawn_at({0, 0.1f, 0});
        game.run(0.5);
        die_by(mode->combatants[2] ? &fighter(2) : &fighter(1));
        int called = 0;
        Cameras::current().after_kill_cam([&] { ++called; });
        game.run(0.5);
        EXPECT_EQ(called, 0) << it.what;
        if (it.after == 0) me().respawn_at({0, 0.1f, 0});
        it.cause();
        game.run(it.after);
        EXPECT_EQ(called, 1) << it.what;
        EXPECT_EQ(players_view(me()), it.after > 0) << it.what;
    }
}

TEST_F(KillCamTest, NobodyIsShownForADeathByNobodyElse) {
    start();
    for (Object* killer : {static_cast<Object*>(nullptr), static_cast<Object*>(mode->player)}) {
        die_by(killer);
        EXPECT_TRUE(players_view(me()));
        me().respawn_at({0, 0.1f, 0});
    }
}

// Whoever falls last in a battle royale still sees the killer.
TEST_F(KillCamTest, OutlivesTheEndOfTheMatch) {
    start();
    game.run(1);
    die_by(&fighter(1));
    mode->state = Mode::State::ENDED;
    game.run(DeathCam::TIME - 1);
    EXPECT_FALSE(players_view(me()));
    game.run(1.1);
    EXPECT_TRUE(players_view(me()));
}

// The player goes on pulling the trigger while dying.
TEST_F(KillCamTest, APanickedClickDoesNotSkipIt) {
    start();
    game.run(0.5);
    die_by(&fighter(1));
    press("fire");
    EXPECT_FALSE(players_view(me()));
    game.run(0.6);
    press("fire");
    EXPECT_TRUE(players_view(me()));
}

TEST(Recorder, KeepsTheShotThatKilledAndNeverSlidesAcrossTheMap) {
    Moment a{1, {0, 0, 0}, 3, 0, {}, {}}, b{1.1f, {1, 0, 0}, -3, 0.2f, {}, {}};
    b.doing.last_shot_time = 7;
    Moment back{4, {1.2f, 0, 0}, 0, 0, {}, {}}, far{4.05f, {30, 0, 0}, 0, 0, {}, {}};
    const History history{a, b, back, far};
    const Moment half = *Recorder::_sample(history, 1.05f);
    EXPECT_NEAR(half.feet.x, 0.5f, 1e-4f);
    EXPECT_NEAR(std::abs(half.yaw), kPi, 0.01f);  // the shorter way
    EXPECT_EQ(half.doing.last_shot_time, 7);
    EXPECT_EQ(Recorder::_sample(history, 0)->feet, a.feet);
    EXPECT_EQ(Recorder::_sample(history, 2.5f)->feet, back.feet);  // dead meanwhile
    EXPECT_EQ(Recorder::_sample(history, 4.02f)->feet, far.feet);  // put there, not walked
    EXPECT_EQ(Recorder::_sample(history, 99)->feet, far.feet);
    EXPECT_FALSE(Recorder::_sample({}, 0));
}

// --- reports -----------------------------------------------------------------------------------------------

TEST_F(KillCamTest, AReportHoldsTheKillersWay) {
    start();
    game.run(6);
    die_by(&fighter(1));
    press("reload"), press("reload");
    const Result<Value> file = read_json(*UserFiles::read_text(KillReport::FILE));
    ASSERT_TRUE(file);
    ASSERT_EQ(file->list().size(), 1u);
    const Record& report = file->list()[0].record();
    EXPECT_EQ(report.text("quem"), "Bot 1");
    EXPECT_EQ(report.text("arma"), "AK-47");
    const List& way = report.list("trajeto");
    ASSERT_EQ(way.size(), Recorder::MOST);
    EXPECT_NEAR(way.front().list()[0].real(), -5, 0.15);
    EXPECT_NEAR(way.back().list()[0].real(), 0, 0.02);
    EXPECT_EQ(way.back().list()[1].text().front(), '(');
}

TEST_F(KillCamTest, AReportReplacesNoFileThatItCannotRead) {
    const KillReport report{"Ana", "Faca", true, "tdm", {}, 0};
    UserFiles::write_text(KillReport::FILE, "{ half a fi");
    EXPECT_TRUE(report.save());
    EXPECT_TRUE(report.save());
    EXPECT_EQ(read_json(*UserFiles::read_text(KillReport::FILE))->list().size(), 2u);
    int kept = 0;
    for (const std::string& name : UserFiles::list(""))
        if (name.starts_with("denuncias_quebrado_")) kept += *UserFiles::read_text(name) == "{ half a fi";
    EXPECT_EQ(kept, 1);

    UserFiles::set_folder(folder.path + "/" + std::string(KillReport::FILE) + "/no");  // below a file
    EXPECT_FALSE(report.save());
    UserFiles::set_folder(folder.path);
}

}  // namespace
}  // namespace game
