/*
 * Runs short matches with a recorder attached and reads the report it saves. One match ends by its
 * state, the other because the scene is left, and each must leave exactly one file that names its
 * reason.
 */
#include "game/distribution/perf_recorder.h"

#include "engine/files/file_tree.h"
#include "game/shared/bot.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

// A mode that belongs to the scene and so goes away with it, unlike the fixture's own, which
// outlives the scene.
struct PlayedMode : Object, Mode {
    void enter() override { make_current(); }
};

struct PerfRecorderTest : CoreTest {
    Mode mode;
    void frames(int count) {
        for (int i = 0; i < count; ++i) game->turn(1.0 / 60);
    }
};

}  // namespace

TEST_F(PerfRecorderTest, RecordsAMatchByItselfAndSavesItsReport) {
    game->register_scene("match", [] { return make<Object>(); });
    game->change_scene("match");
    // The change of scene takes effect in a later turn, so scene() is asked for after these
    // frames.
    frames(2);
    mode.make_current();
    Object& scene = *game->scene();
    auto& me = scene.add<BotSoldier>();
    me.make_local();
    mode.combatants.emplace_back(&me);
    PerfRecorder::attach(scene);
    auto* recorder = scene.find<PerfRecorder>();
    frames(3);
    EXPECT_TRUE(recorder->recording());
    // 70 frames at 60 a second are a little more than one second of play.
    frames(70);
    mode.state = Mode::State::ENDED;
    frames(2);
    EXPECT_FALSE(recorder->recording());
    const std::vector<std::string> saved = UserFiles::list("desempenho");
    ASSERT_EQ(saved.size(), 1u);
    const std::string text = *UserFiles::read_text("desempenho/" + saved[0]);
    EXPECT_NE(text.find("motivo do fim: fim da partida"), text.npos) << text;
    mode.state = Mode::State::PLAYING;
    frames(40);
    EXPECT_FALSE(recorder->recording());  // by itself only once
}

// What the report says of the match is what it came to: more fighters may have come, and the picture may be smaller.
TEST_F(PerfRecorderTest, WhoLeavesTheMatchHasItsReportToo) {
    game->register_scene("match", [] { return make<Object>(); });
    game->change_scene("match");
    frames(2);
    Object& scene = *game->scene();
    auto& played = scene.add<PlayedMode>();
    PerfRecorder::attach(scene);
    game->state<Input>().push(InputEvent::of_key(key::f1 + 7, true));
    frames(40);
    EXPECT_TRUE(scene.find<PerfRecorder>()->recording());
    // These fighters come after the recording has begun. The report must say 2, one less than the
    // three present when the scene is left, and not the number at the start.
    for (int i = 0; i < 3; ++i) played.combatants.emplace_back(&scene.add<BotSoldier>());
    game->change_scene("match");
    frames(2);
    const std::vector<std::string> saved = UserFiles::list("desempenho");
    ASSERT_EQ(saved.size(), 1u);
    const std::string text = *UserFiles::read_text("desempenho/" + saved[0]);
    EXPECT_NE(text.find("motivo do fim: saiu da partida"), text.npos) << text;
    EXPECT_NE(text.find("bots na partida: 2\n"), text.npos) << text;
}

}  // namespace game
