/*
 * Checks that settings survive being saved and read, that damaged files cost as little as
 * possible, and that changes reach the picture, the window, the sound and the light. Values are
 * read and set through static calls that act on the current game. restart() ends that game and
 * makes a new one, which reads the file again at its first use. Tests that watch a change arrive
 * in the graphics or the window add the service first.
 */
#include "game/core/settings.h"

#include "engine/base/log.h"
#include "engine/files/config_file.h"
#include "engine/files/folder.h"
#include "engine/scene/resources.h"
#include "engine/scene/sound.h"
#include "engine/scene/window.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

class SettingsTest : public CoreTest {
protected:
    // Both flags are set by static calls, apart from the fixture's game. Putting them back here
    // also covers a test that stopped halfway.
    ~SettingsTest() override {
        Graphics::set_has_display(false);
        Machine::set_development_run(false);
    }
    GameSettings& start_service() { return game->root().add<GameSettings>(); }
    // The file has to be in place before the new game first asks for a value.
    void load(std::string_view text) {
        UserFiles::write_text("settings.cfg", text);
        restart();
    }
    int64_t whole(std::string_view key) { return GameSettings::v(key).whole(); }
};

// Reports a chosen refresh rate and counts how often the window's state is applied.
struct Monitor : Window::Device {
    explicit Monitor(int rate) : rate(rate) {}
    int refresh_rate() override { return rate; }
    void apply(Window&) override { ++applied; }
    int rate;
    int applied = 0;
};

TEST_F(SettingsTest, SurviveARoundTripWithTheirKinds) {
    Record binds;
    Record key;
    key["k"] = 87;
    binds["jump"] = List{Value(key)};
    GameSettings::set_value("binds", binds);
    GameSettings::set_value("fov", 95.0);
    GameSettings::set_value("invert_y", true);
    // Quotes, a line break and letters beyond ASCII have to be escaped on writing and restored on
    // reading.
    GameSettings::set_value("player_skin", "skins/\"ação\"\n");
    GameSettings::values()["menu_gun"] = "awm";  // written directly, saved with the rest
    // A copy, as the restart ends the game these values belong to.
    Record before = GameSettings::values();
    restart();
    const Record& after = GameSettings::values();
    ASSERT_EQ(after.size(), before.size());
    for (const auto& [name, value] : before) {
        const Value* read = after.find(std::get<std::string>(name));
        ASSERT_TRUE(read);
        // The kind is checked on its own, so 95.0 coming back as a whole 95 fails whatever the
        // comparison below makes of it.
        EXPECT_TRUE(read->same_kind(value)) << std::get<std::string>(name);
        EXPECT_EQ(*read, value) << std::get<std::string>(name);
    }
}

TEST_F(SettingsTest, MissingKeysFollowTheStoredQuality) {
    // Quality 1 fills in what the file leaves out, here grass and shadows, while the ssao it does
    // give is kept.
    load("[settings]\nquality=1\nssao=false\n");
    EXPECT_EQ(whole("grass"), 1);
    EXPECT_EQ(whole("shadows"), 2);
    EXPECT_FALSE(GameSettings::v("ssao").flag());
    load("[settings]\nquality=4\n");
    EXPECT_EQ(whole("grass"), 2);
    // A whole 90 is taken as 90.0, but a text for the quality and a 0 for a flag are of the wrong
    // kind and give way to the defaults.
    load("[settings]\nfov=90\nquality=\"ultra\"\nunknown=3\nvsync=0\n");  // edited by hand
    EXPECT_EQ(GameSettings::v("fov"), Value(90.0));
    EXPECT_EQ(whole("quality"), 2);
    EXPECT_TRUE(GameSettings::v("vsync").flag());
    // 90 is brought down to the upper limit of 1.5. No limit can hold nan, since comparisons with
    // it are false, so the default is used.
    load("[settings]\nrender_scale=90\nmouse_sensitivity=nan\n");
    EXPECT_EQ(GameSettings::v("render_scale"), Value(1.5));
    EXPECT_EQ(GameSettings::v("mouse_sensitivity"), Value(1.0));
}

// A bad line loses its own key alone; the good ones before and after it still count.
TEST_F(SettingsTest, OneBadLineCostsNoOther) {
    const std::string text =
        "[settings]\nfov=95.0\nmouse_sensitivity=1,5\ngrass=\nbinds={\"jump\": [\ninvert_y=true\nquality=1\n";
    ErrorCatcher errors;
    load(text);
    EXPECT_EQ(GameSettings::v("fov"), Value(95.0));
    EXPECT_EQ(GameSettings::v("mouse_sensitivity"), Value(1.0));
    EXPECT_TRUE(GameSettings::v("invert_y").flag());
    EXPECT_EQ(whole("grass"), 1);  // as the quality has it
    EXPECT_EQ(errors.lines.at(0), "settings.cfg: line 3: more text follows");
    GameSettings::set_value("fov", 90.0);
    restart();
    // The damaged file is kept word for word under another name, so saving the new fov does not
    // destroy what the player had.
    EXPECT_EQ(*UserFiles::read_text("settings_quebrado.cfg"), text);
    EXPECT_EQ(GameSettings::v("fov"), Value(90.0));
    EXPECT_TRUE(GameSettings::v("invert_y").flag());
    load("[settings\nbroken");
    EXPECT_EQ(whole("quality"), 2);
}

TEST_F(SettingsTest, AFileThatCannotBeReadIsSetAside) {
    ErrorCatcher errors;
    // Writing a file below that name makes settings.cfg a folder, which cannot be read as text.
    UserFiles::write_text("settings.cfg/x", "no file");
    restart();
    GameSettings::set_value("fov", 90.0);
    restart();
    EXPECT_EQ(GameSettings::v("fov"), Value(90.0));
    // The whole folder was moved away, which frees the name for a proper file.
    EXPECT_TRUE(UserFiles::exists("settings_quebrado.cfg/x"));
}

TEST_F(SettingsTest, SingleChangesMakeTheQualityCustom) {
    // fov is no part of a quality level, so the level stays; grass is, so changing it makes the
    // quality custom.
    GameSettings::set_value("fov", 100.0);
    EXPECT_EQ(whole("quality"), 2);
    GameSettings::set_value("grass", 3);
    EXPECT_EQ(whole("quality"), GameSettings::CUSTOM);
    GameSettings::values()["auto_perf_steps"] = 3;
    // Applying the custom level keeps the single values but sets the automatic steps back to 0.
    GameSettings::apply_preset(GameSettings::CUSTOM);
    EXPECT_EQ(whole("grass"), 3);
    EXPECT_EQ(whole("auto_perf_steps"), 0);
    GameSettings::apply_preset(0);
    EXPECT_EQ(whole("grass"), 0);
}

TEST_F(SettingsTest, AFrameOfChangesIsWrittenOnce) {
    // Atomic, since the writing may happen on another thread while the test goes on.
    std::atomic<int> writes = 0;
    Folder::on_step = [&](std::string_view step) { writes += step == "open"; };
    for (int i = 0; i < 50; ++i) GameSettings::set_value("fov", 80.0 + i * 0.1);
    frame();
    frame();
    // The write has to be over before the hook is taken away, or it might not be counted. The hook
    // refers to a local variable, so it must not outlive the test.
    UserFiles::finish_writes();
    Folder::on_step = {};
    EXPECT_EQ(writes, 1);
}

TEST_F(SettingsTest, SubscribersMayChangeSettings) {
    start_service();
    Object& guard = game->root().add<Object>();
    std::vector<std::string> told;
    GameSettings::on_changed(guard, [&](std::string_view key) {
        told.emplace_back(key);
        // Runs again when told of its own change. The value is 0.8 already by then, so nobody is
        // told a second time and the chain ends.
        GameSettings::set_value("render_scale", 0.8);
    });
    GameSettings::set_value("fov", 90.0);
    EXPECT_EQ(told, (std::vector<std::string>{"fov", "render_scale"}));  // once for each change
    EXPECT_EQ(Graphics::of_current().options.render_scale, 0.8f);

    int endless = 0;
    Object& other = game->root().add<Object>();
    // This one sets a new value at every call and would never settle, so the service itself has to
    // break off.
    GameSettings::on_changed(
        other, [&](std::string_view) { GameSettings::set_value("menu_gun", std::to_string(++endless)); });
    GameSettings::set_value("fov", 91.0);
    EXPECT_LT(endless, 10);
}

TEST_F(SettingsTest, TheFrameCapFollowsTheMonitor) {
    struct Case {
        bool vsync;
        int max_fps, monitor, cap;
    };
    Graphics::set_has_display(true);
    Machine::set_development_run(true);
    start_service();
    // max_fps is a choice from a list, not a rate: 1 caps at 60 and 5 at 240. 0 leaves it to the
    // monitor when vsync is on, where 60 gives 120 and 144 stays, and 0 as a cap means none.
    for (const Case& c : {Case{true, 0, 60, 120}, Case{true, 0, 144, 144}, Case{true, 0, 30, 0},
                          Case{true, 1, 144, 60}, Case{false, 0, 144, 0}, Case{false, 5, 60, 240}}) {
        Monitor monitor(c.monitor);
        Window::of_current().device = &monitor;
        GameSettings::set_value("vsync", c.vsync);
        GameSettings::set_value("max_fps", c.max_fps);
        EXPECT_EQ(Window::of_current().frame_cap, c.cap) << c.monitor << ' ' << c.max_fps;
        // A setting that has nothing to do with the window must not apply it again.
        int applied = monitor.applied;
        GameSettings::set_value("mouse_sensitivity", 2.0);
        EXPECT_EQ(monitor.applied, applied) << "the window flickers at every change";
        // The monitor ends with this pass of the loop, so the window must let go of it first.
        Window::of_current().device = nullptr;
    }
}

// The maker's name alone does not decide: Vega 8 is integrated and RX Vega 64 is not, and Intel's
// Arc is a card of its own. An empty name counts as not integrated.
TEST_F(SettingsTest, WeakAdaptersAreKnownByName) {
    for (const char* name :
         {"Intel(R) UHD Graphics 620", "Mesa Intel(R) Iris(R) Xe Graphics", "AMD Radeon(TM) Graphics",
          "AMD Radeon Vega 8 Graphics", "llvmpipe (LLVM 15.0.6, 256 bits)"}) {
        EXPECT_TRUE(Machine::is_integrated(name)) << name;
    }
    for (const char* name : {"NVIDIA GeForce RTX 3060/PCIe/SSE2", "AMD Radeon RX 6600",
                             "Intel(R) Arc(TM) A770 Graphics", "Radeon RX Vega 64", ""}) {
        EXPECT_FALSE(Machine::is_integrated(name)) << name;
    }
}

TEST_F(SettingsTest, TheFirstRunChoosesByTheMachine) {
    struct Case {
        MachineFacts machine;
        int before, after;
    };
    // With 16 and 4 a quality of 2 drops to 1 but a 1 stays as it is, while 16 and 2 lead to 5.
    // Zeros for both sizes change nothing.
    for (const Case& c : {Case{{false, false, 16, 2}, 2, 5}, Case{{false, false, 16, 4}, 2, 1},
                          Case{{false, false, 16, 4}, 1, 1}, Case{{false, false, 16, 8}, 2, 2},
                          Case{{false, true, 16, 8}, 3, 5}, Case{{false, false, 8, 8}, 3, 5},
                          Case{{false, false, 0, 0}, 3, 3}, Case{{true, true, 4, 0}, 2, 5}}) {
        restart();
        // The old game has ended and the new one has read nothing yet, so what follows counts as a
        // first run.
        std::filesystem::remove(folder / "settings.cfg");  // it is read at the first use
        GameSettings::apply_preset(c.before);
        GameSettings::choose_first_quality(c.machine);
        EXPECT_EQ(whole("quality"), c.after) << c.machine.memory << ' ' << c.machine.video_memory;
        // The choice is made once; a level the player picks afterwards must survive another call.
        GameSettings::apply_preset(3);
        GameSettings::choose_first_quality(c.machine);
        EXPECT_EQ(whole("quality"), 3) << "chosen anew at the second start";
    }
}

TEST_F(SettingsTest, ReachTheAirAndTheSun) {
    auto air = std::make_shared<Environment>();
    SunLight& sun = game->root().add<SunLight>();
    // Registering applies the current settings at once, without waiting for a change.
    GameSettings::register_environment(air, &sun);
    EXPECT_FLOAT_EQ(air->fog_density, 0.0018f);
    EXPECT_EQ(sun.cascades, 4);
    EXPECT_FLOAT_EQ(sun.shadow_distance, 130);

    GameSettings::hold_vol_fog(air, true);
    // This level would turn volumetric fog on, but the hold keeps it off until it is released.
    GameSettings::apply_preset(3);
    EXPECT_FALSE(air->volumetric);
    EXPECT_FLOAT_EQ(sun.shadow_distance, 165);
    GameSettings::release_vol_fog();
    EXPECT_TRUE(air->volumetric);
    // Indoor air stays without volumetric fog even after the release.
    air->indoor = true;
    GameSettings::hold_vol_fog(air, true);
    GameSettings::release_vol_fog();
    EXPECT_FALSE(air->volumetric);

    GameSettings::apply_preset(0);
    EXPECT_EQ(sun.cascades, 2);
    GameSettings::set_value("shadows", 0);
    EXPECT_FALSE(sun.shadows);
}

TEST_F(SettingsTest, ReachSoundAndPicture) {
    start_service();
    GameSettings::set_value("master_volume", 0.0);
    // Silence is a fixed -80, as the logarithm of 0 has no finite value.
    EXPECT_FLOAT_EQ(Hearing::of_current().main().volume_db, -80);
    // 7 is past the last choice; 3 is both used and stored in its place.
    GameSettings::set_value("antialiasing", 7);
    EXPECT_EQ(Graphics::of_current().options.antialiasing, Antialiasing::msaa4);
    EXPECT_EQ(whole("antialiasing"), 3);
    // The fov is turned from the width to the height of a 4:3 picture: 110 gives 2 * atan(0.75 *
    // tan 55°) = 93.93, and 64.37 comes from 80 in the same way.
    EXPECT_NEAR(GameSettings::cam_fov(), 64.37, 0.01);
    EXPECT_NEAR(GameSettings::cam_fov(110), 93.93, 0.01);
}

TEST_F(SettingsTest, LightTexturesAreHalfTheSize) {
    // One size on each side of the limit: 1024 is halved, 256 is small enough to stay.
    for (int size : {1024, 256}) {
        auto png = write_png(Image(size, size));
        UserFiles::write("t/" + std::to_string(size) + ".png", png);
    }
    Files::mount(folder.string());
    EXPECT_EQ(GameSettings::tex("t/1024.png")->image.width, 1024);
    GameSettings::set_value("low_textures", true);
    // The same file was just loaded at full size, so the setting has to count in what is kept for
    // reuse.
    TexturePtr light = GameSettings::tex("t/1024.png");
    EXPECT_EQ(light->image.width, 512);
    EXPECT_EQ(GameSettings::tex("t/1024.png"), light);
    EXPECT_EQ(GameSettings::tex("t/256.png")->image.width, 256);
    EXPECT_EQ(GameSettings::tex("t/none.png"), nullptr);
    // The folder goes away with the fixture, so the mount and the textures read from it are
    // dropped here.
    Files::unmount_all();
    forget_resources();
}

TEST_F(SettingsTest, ADevelopmentRunWithoutADisplayLeavesNoTrace) {
    Machine::set_development_run(true);
    GameSettings::set_value("fov", 90.0);
    // Ending a game normally writes its changes, so only after this does a missing file prove
    // anything.
    restart();
    EXPECT_FALSE(UserFiles::exists("settings.cfg"));
}

}  // namespace
}  // namespace game
