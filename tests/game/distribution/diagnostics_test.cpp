/*
 * Checks the frame rate display, the guard that lowers settings when the game runs slowly, and the
 * preset proposed from a benchmark. Time is simulated: play() hands the game turns of a fixed
 * length, so half a minute of slow play passes without waiting. Results are read back from the
 * settings, the render scale and the labels.
 */
#include "engine/scene/frame_work.h"
#include "engine/scene/graphics.h"
#include "engine/scene/window.h"
#include "game/core/settings.h"
#include "game/distribution/benchmark.h"
#include "game/distribution/fps_overlay.h"
#include "game/distribution/perf_guard.h"
#include "game/shared/mode.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

struct DiagnosticsTest : CoreTest {
    Mode mode;
    DiagnosticsTest() { mode.make_current(); }
    void play(double seconds, int frames_a_second) {
        // Adding 0.5 rounds to the nearest frame, since a product that lands just under a whole
        // number would lose one when cut: 22.5 s at 30 frames are 675 turns.
        for (int i = 0; i < int(seconds * frames_a_second + 0.5); ++i) game->turn(1.0 / frames_a_second);
    }
    int64_t whole(std::string_view key) { return GameSettings::v(key).whole(); }
    bool flag(std::string_view key) { return GameSettings::v(key).flag(); }
    float scale() { return Graphics::of_current().options.render_scale; }
};

TEST_F(DiagnosticsTest, TheOverlayShowsWhatItsSettingAsksFor) {
    FpsOverlay& overlay = game->root().add<FpsOverlay>();
    Label& label = *overlay.find<Label>();
    play(0.5, 60);
    EXPECT_FALSE(label.visible());
    GameSettings::set_value("show_fps", 1);
    play(0.5, 60);
    EXPECT_TRUE(label.visible());
    EXPECT_EQ(label.text(), "60 FPS");
    // The plain number must not switch on GPU timing. Setting 2 does, and adds one watcher; its
    // text has six line breaks, so seven lines.
    EXPECT_EQ(Graphics::of_current().gpu_watchers, 0);
    GameSettings::set_value("show_fps", 2);
    play(0.5, 20);
    EXPECT_EQ(Graphics::of_current().gpu_watchers, 1);
    EXPECT_EQ(std::count(label.text().begin(), label.text().end(), '\n'), 6);
    EXPECT_NE(label.text().find("20 FPS   (50.0 ms)"), std::string::npos) << label.text();
}

TEST_F(DiagnosticsTest, TheGuardTakesOneStepAfterAnother) {
    PerfGuard& guard = game->root().add<GameSettings>().add<PerfGuard>();
    // The first step falls between 22.5 and 23.5 s. Without the 15 s that don't count, 7.5 to 8.5
    // s of slow frames were measured.
    play(22.5, 30);
    EXPECT_TRUE(flag("vol_fog")) << "the first 15 s don't count";
    play(1, 30);
    EXPECT_FALSE(flag("vol_fog"));
    EXPECT_TRUE(flag("ssr"));
    EXPECT_EQ(whole("auto_perf_steps"), 1);
    EXPECT_EQ(guard.find<Label>()->text(), "Jogo lento: neblina volumetrica");
    game->paused = true;
    play(30, 30);
    game->paused = false;
    // After the pause the same 22.5 s pass without a step and the next second brings it, so the
    // wait begins anew when play goes on.
    play(22.5, 30);
    EXPECT_TRUE(flag("ssr")) << "a pause was measured";
    play(1, 30);
    EXPECT_FALSE(flag("ssr"));

    // What is light already is passed over; nothing is ever turned on or raised.
    GameSettings::set_value("antialiasing", 0);
    GameSettings::set_value("shadows", 1);
    GameSettings::set_value("ssao", false);
    for (std::string_view step :
         {"menos grama", "menor distancia de visao", "resolucao em 85%", "resolucao em 70%", ""})
        EXPECT_EQ(guard.baixar(), step);
    EXPECT_EQ(whole("antialiasing"), 0);
    // Two steps came from play and four from the calls above, yet the count is 10: it also moves
    // on over steps that had nothing to lower.
    EXPECT_EQ(whole("auto_perf_steps"), 10);
}

TEST_F(DiagnosticsTest, TheGuardHelpsTheSlowestMachineAsSoonAsOthers) {
    game->root().add<GameSettings>().add<PerfGuard>();
    // At 0.5 s a frame, 24 s are only 48 frames. The step must come by elapsed time, on the
    // schedule seen at 30 frames a second.
    for (int frames = 0; frames < 24 * 2; ++frames) game->turn(0.5);  // two a second
    EXPECT_EQ(whole("auto_perf_steps"), 1);
}

// Half a minute in which frames of so much work come at that rate.
TEST_F(DiagnosticsTest, TheGuardJudgesTheWorkAndNotTheWaitForTheMonitor) {
    struct Monitor : Window::Device {
        int rate = 0;
        int refresh_rate() override { return rate; }
    };
    struct Case {
        const char* what;
        int monitor;                   // [Hz]; 0: the system does not tell
        double frames_a_second, work;  // [s]
        bool slow;
    };
    // At 48 Hz a picture is due every 20.8 ms, so 4 ms of work at that rate is waiting and not
    // slowness. At 60 Hz it is 16.7 ms: 17 ms just misses that and drops to 30 frames, which is
    // forgiven, while 22 ms is not. Where the work is unknown, the frame rate alone decides.
    for (const Case& it :
         std::initializer_list<Case>{{"idle, 48 Hz", 48, 47.95, 0.004, false},
                                     {"idle, 48 Hz that nobody tells", 0, 47.95, 0.004, false},
                                     {"idle, 50 Hz", 50, 49.99, 0.004, false},
                                     {"idle, 59.94 Hz", 59, 59.94, 0.004, false},
                                     {"idle, 60 Hz", 60, 60, 0.004, false},
                                     {"a driver that waits amid the work", 48, 47.95, 0.0208, false},
                                     {"17 ms, held up to every second picture", 60, 30, 0.017, false},
                                     {"22 ms on 60 Hz", 60, 30, 0.022, true},
                                     {"25 ms on 144 Hz", 144, 40, 0.025, true},
                                     {"25 ms on 48 Hz", 48, 40, 0.025, true},
                                     {"work that nobody tells", 60, 40, 0, true}}) {
        // Each case needs fresh settings and a fresh guard, or the steps counted in one would
        // decide the next.
        restart();
        mode.make_current();
        GameSettings::apply_preset(2);
        PerfGuard& guard = game->root().add<GameSettings>().add<PerfGuard>();
        Monitor monitor;
        monitor.rate = it.monitor;
        Window::of_current().device = &monitor;
        game->state<FrameWork>().seconds = it.work;
        for (double time = 0; time < 30; time += 1 / it.frames_a_second) game->turn(1 / it.frames_a_second);
        EXPECT_EQ(whole("auto_perf_steps") > 0, it.slow) << it.what;
        EXPECT_EQ(guard.dyn_fator() < 1, it.slow) << it.what;
        // The monitor lives for one round of this loop, so the window must let go of it before it
        // is destroyed.
        Window::of_current().device = nullptr;
    }
}

TEST_F(DiagnosticsTest, TheGuardLeavesThePlayersOwnChoiceAlone) {
    game->root().add<PerfGuard>();
    GameSettings::set_value("grass", 3);  // makes the quality the player's own
    play(30, 30);
    EXPECT_TRUE(flag("vol_fog"));
    // Choosing a preset ends the player's own quality, so from here on auto_perf alone holds the
    // guard back.
    GameSettings::apply_preset(3);
    GameSettings::set_value("auto_perf", false);
    play(30, 30);
    EXPECT_TRUE(flag("vol_fog"));
}

TEST_F(DiagnosticsTest, ThePictureShrinksWhileFramesAreSlow) {
    PerfGuard& guard = game->root().add<GameSettings>().add<PerfGuard>();
    // Shrinking the picture does not depend on auto_perf. With it off, no other step can change
    // the scale.
    GameSettings::set_value("auto_perf", false);
    play(2.1, 40);
    EXPECT_NEAR(scale(), 0.9f, 1e-5);
    play(5, 40);
    EXPECT_NEAR(scale(), PerfGuard::DYN_MIN, 1e-5);
    play(4, 55);  // neither slow nor fast
    EXPECT_NEAR(guard.dyn_fator(), PerfGuard::DYN_MIN, 1e-5);
    play(3.2, 60);
    EXPECT_NEAR(scale(), 0.9f, 1e-5);
    // At the end of the match the full size returns in a single frame, not by degrees.
    mode.state = Mode::State::ENDED;
    frame();
    EXPECT_EQ(scale(), 1);
}

}  // namespace

TEST(Benchmark, ProposesAPresetForTheMachine) {
    constexpr int LEVE = GameSettings::LEVE;
    struct Case {
        double gpu, cpu;
        const char* adapter;
        int preset;
    };
    // The limits include their value: 10 still gives 0, and 10.1 gives LEVE. A slow processor
    // lowers the result to 0 at most, so LEVE comes from the graphics side. The adapter's name
    // matters as well: at 1.2 one Intel model gets 3 and the other 0.
    for (const Case& it :
         {Case{1.6, 50, "GeForce", 3}, Case{3.2, 50, "GeForce", 2}, Case{10, 50, "GeForce", 0},
          Case{10.1, 50, "GeForce", LEVE}, Case{1, 120, "GeForce", 1}, Case{1, 200, "GeForce", 0},
          Case{99, 200, "GeForce", LEVE}, Case{1.2, 50, "Intel(R) Arc(TM) A770", 3},
          Case{1.2, 50, "Intel(R) UHD Graphics 620", 0}, Case{2.5, 50, "Intel(R) UHD Graphics 620", LEVE}})
        EXPECT_EQ(Benchmark::pick(it.gpu, it.cpu, it.adapter), it.preset) << it.gpu << it.adapter;
}

}  // namespace game
