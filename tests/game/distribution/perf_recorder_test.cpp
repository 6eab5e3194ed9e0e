#include "game/distribution/perf_recorder.h"

#include "engine/files/file_tree.h"
#include "game/shared/bot.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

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

}  // namespace game
