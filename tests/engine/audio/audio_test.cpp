/*
 * Tests sound all the way from players in the game to the samples that come out. The fixture has a
 * loopback card: listen() turns the game, hands its sounds to the card and renders them into
 * memory a sixtieth of a second at a time, and level() then measures one frequency in the result.
 * With tones of known pitch, the tests can tell in decibels what volume, distance, direction and
 * filters have done. The last test does without a card and watches when players free themselves.
 */
#include "engine/audio/audio.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/files/file_tree.h"
#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"
#include "tests/support/temp_folder.h"

using namespace engine;

namespace {

constexpr float kRate = 44100;

SoundPtr tone(float hertz, float seconds = 1, bool loop = true) {
    auto sound = std::make_shared<Sound>();
    sound->rate = int(kRate);
    sound->loop = loop;
    // Amplitude 8000 is the 0 dB that level() measures against. It leaves room for louder players:
    // 8 dB more is about 20,100, still within 16 bits.
    for (int i = 0; i < int(seconds * kRate); ++i)
        sound->samples.push_back(int16_t(8000 * std::cos(2 * kPi * hertz * float(i) / kRate)));
    return sound;
}

// What the card plays into memory. The listener stands at the origin and looks along -z.
struct Heard : testing::Test {
    Game game;
    Game::Use use{game};
    Camera& camera = game.root().add<Camera>();
    AudioOutput card{"loopback"};
    std::vector<int16_t> samples;  // of the last listen(), stereo

    void frame() { game.turn(kStep), card.play(game); }
    void listen(float seconds) {
        samples.clear();
        for (int i = 0; i < int(seconds * 60); ++i) {
            frame();
            auto some = card.render(1 / 60.0f);
            samples.insert(samples.end(), some.begin(), some.end());
        }
    }
    // dB of one frequency in the last tenth of a second, where 0 is a tone() as it was made.
    float level(float hertz, int ear) const {
        size_t count = size_t(kRate / 10);
        double re = 0, im = 0;
        // Compares 4410 samples with a cosine and a sine. Tones at multiples of 10 Hz, as the
        // tests use, make whole cycles in that time, so other such tones cancel out. The last
        // listen() must have brought at least 0.1 s.
        for (size_t i = 0; i < count; ++i) {
            double sample = samples[samples.size() - 2 * (count - i) + size_t(ear)] / 8000.0;
            double phase = 2 * double(kPi) * double(hertz) * double(i) / double(kRate);
            re += sample * std::cos(phase), im += sample * std::sin(phase);
        }
        return to_db(float(std::hypot(re, im) * 2 / double(count)));
    }
    float level(float hertz) const { return std::max(level(hertz, 0), level(hertz, 1)); }

    template <class Player>
    Player& add(SoundPtr sound, Vec3 at = Vec3(0)) {
        Player& it = game.root().add<Player>();
        it.sound = std::move(sound);
        it.set_position(at);
        it.play();
        return it;
    }
};

TEST_F(Heard, PlainSoundsPlayAsTheyAreAndAsLoudAsAsked) {
    ASSERT_FALSE(card.silent());
    auto& player = add<SoundPlayer>(tone(500));
    for (float db : {0.0f, 8.0f, -20.0f}) {
        player.volume_db = db;
        listen(0.2f);
        for (int ear : {0, 1}) EXPECT_NEAR(level(500, ear), db, 0.3f);
    }
    player.volume_db = 0, player.pitch = 1.5f;
    listen(0.2f);
    EXPECT_NEAR(level(750), 0, 0.3f);
    Hearing::of_current().main().volume_db = -80;
    listen(0.2f);
    EXPECT_LT(level(750), -60);
}

TEST_F(Heard, PlacedSoundsFallWithDistanceAndComeFromTheirSide) {
    auto& player = add<SoundPlayer3D>(tone(300));
    // Up to distance 8 the tone keeps its level. Beyond, it loses 6 dB at 16 and 20 dB at 80, and
    // at 100 it is gone.
    player.reference_distance = 8, player.largest_distance = 100;
    auto at = [&](Vec3 place) {
        player.set_position(place);
        listen(0.25f);
        return level(300);
    };
    float near = at({0, 0, -8});
    EXPECT_NEAR(at({0, 0, -2}), near, 0.3f);
    EXPECT_NEAR(at({0, 0, -16}), near - 6, 0.3f);
    EXPECT_NEAR(at({0, 0, -80}), near - 20, 0.3f);
    EXPECT_LT(at({0, 0, -100}), -60);
    at({9, 0, 0});
    EXPECT_GT(level(300, 1), level(300, 0) + 15);
    // Half a turn puts the same place on the other ear.
    camera.set_yaw(kPi);
    at({9, 0, 0});
    EXPECT_GT(level(300, 0), level(300, 1) + 15);
    // With no camera in use there is no listener, so even a near placed sound is silent.
    camera.give_up();
    at({0, 0, -2});
    EXPECT_LT(level(300), -60);
}

// Two loudspeakers play before and behind from the same side.
TEST_F(Heard, WhatIsBehindLosesItsHighTones) {
    auto lost = [&](Vec3 place) {  // [dB] of the high tones, beyond what the low ones lose
        float levels[2];
        for (int high : {0, 1}) {
            auto& player = add<SoundPlayer3D>(tone(high ? 8000 : 300), place);
            // The wide reference distance keeps loudness out of the result: all places tested lie
            // well within 100.
            player.reference_distance = 100, player.largest_distance = 900;
            listen(0.25f);
            levels[high] = level(high ? 8000 : 300);
            player.free();
        }
        return levels[0] - levels[1];
    };
    for (Vec3 place : {Vec3(0, 0, -6), Vec3(6, 0, 0)}) EXPECT_NEAR(lost(place), 0, 0.5f) << place.x;
    const float aslant = lost({4, 0, 4}), behind = lost({0, 0, 6});
    EXPECT_GT(aslant, 6);
    EXPECT_GT(behind, aslant + 3);
}

TEST_F(Heard, BusesAndDistanceTakeTheHighTones) {
    Hearing& hearing = Hearing::of_current();
    hearing.bus("Abafado").low_pass = 750;
    hearing.bus("Atras").low_pass = 5500;
    struct Case {
        const char* bus;
        float hertz, least, most;  // [dB] lost
    };
    // At its own frequency a filter takes a few dB. 3000 is two octaves above 750, where a fall of
    // 12 dB an octave makes 24, inside the 20 to 28 allowed.
    for (const Case& c : {Case{"", 12000, -0.5f, 0.5f},
                          {"Abafado", 200, 0, 1},
                          {"Abafado", 750, 2, 5},
                          {"Abafado", 3000, 20, 28},
                          {"Atras", 1000, 0, 1},
                          {"Atras", 5500, 3, 7},
                          {"Atras", 12000, 8, 14}}) {
        auto& player = add<SoundPlayer>(tone(c.hertz));
        player.bus = c.bus;
        listen(0.25f);
        EXPECT_GE(-level(c.hertz), c.least) << c.bus << ' ' << c.hertz;
        EXPECT_LE(-level(c.hertz), c.most) << c.bus << ' ' << c.hertz;
        player.free();
    }

    for (float hertz : {500.0f, 12000.0f}) {
        auto& player = add<SoundPlayer3D>(tone(hertz), {0, 0, -1});
        // Both places lie within the reference distance, so what the 12000 Hz tone loses at 100
        // comes from the damping of high tones and not from the fall in volume.
        player.reference_distance = 100, player.largest_distance = 120;
        listen(0.25f);
        float near = level(hertz);
        player.set_position({0, 0, -100});
        listen(0.25f);
        EXPECT_NEAR(level(hertz), near - (hertz < 6000 ? 0 : 10), 1) << hertz;
        player.free();
    }

    hearing.main().low_pass = 650;  // under water
    add<SoundPlayer>(tone(3000));
    listen(0.25f);
    EXPECT_LT(level(3000), -20);
    hearing.main().low_pass_on = false;
    listen(0.25f);
    EXPECT_NEAR(level(3000), 0, 0.3f);
}

TEST_F(Heard, TheOldestVoiceIsCutWithoutAClick) {
    auto& player = add<SoundPlayer>(tone(300));
    player.most_voices = 2;
    for (float hertz : {500.0f, 800.0f}) {
        listen(0.1037f);
        // The new sound counts for the next play(); the voice started before keeps its own.
        player.sound = tone(hertz);
        player.play();
    }
    listen(0.3f);
    EXPECT_LT(level(300), -50);
    EXPECT_NEAR(level(500), 0, 0.3f);
    EXPECT_NEAR(level(800), 0, 0.3f);

    player.stop();
    listen(0.2f);
    int largest = 0;  // step from one sample to the next; the two tones together make up to 1,500
    // Left and right alternate, so neighbours for one ear are two apart. The tones by themselves
    // give 2 pi * 8000 * (500 + 800) / 44100 = 1482 at most.
    for (size_t i = 2; i < samples.size(); ++i)
        largest = std::max(largest, std::abs(samples[i] - samples[i - 2]));
    EXPECT_LT(largest, 1600);
    EXPECT_LT(level(500), -60);
}

TEST_F(Heard, OfHundredsTheLoudestAreHeard) {
    // The loud one is added after 300 quiet ones, so the test fails if voices go to whoever came
    // first.
    for (int i = 0; i < 300; ++i) add<SoundPlayer>(tone(200, 0.1f)).volume_db = -50;
    auto& far = add<SoundPlayer3D>(tone(900), {0, 0, -20});
    far.largest_distance = 400;
    listen(0.2f);
    EXPECT_GT(level(900), -20);
}

TEST_F(Heard, ShortSoundsAreHeardToTheirEndThoughTheCardIsLate) {
    add<SoundPlayer>(tone(50, 0.2f, false)).frees_itself = true;
    for (int i = 0; i < 4; ++i) frame();  // the card has played nothing yet
    listen(0.4f);
    size_t last = 0;
    for (size_t i = 0; i < samples.size(); ++i)
        if (std::abs(samples[i]) > 100) last = i;
    // The index counts the samples of both ears, hence the division by 2.
    EXPECT_NEAR(float(last) / 2 / kRate, 0.2f, 0.005f);
    EXPECT_TRUE(game.root().find_all<SoundPlayer>().empty());
}

TEST_F(Heard, PausedSoundsGoOnWhereTheyWere) {
    SoundPtr sound = tone(400, 0.5f, false);
    auto& player = add<SoundPlayer>(sound);
    listen(0.2f);
    game.paused = true;
    listen(1);
    EXPECT_LT(level(400), -60);
    EXPECT_TRUE(player.playing());
    game.paused = false;
    // The sound of 0.5 s has played for 0.4 s after this; had the pause counted, it would be over.
    listen(0.2f);
    EXPECT_NEAR(level(400), 0, 0.5f);
    listen(0.2f);
    EXPECT_FALSE(player.playing());
}

TEST_F(Heard, LoopsRepeatTheirPart) {
    SoundPtr sound = tone(400, 0.2f);
    SoundPtr part = tone(900, 0.1f);
    sound->samples.insert(sound->samples.end(), part->samples.begin(), part->samples.end());
    // Sample 8820, where the 900 Hz part begins. After the first pass that part alone repeats, so
    // the 400 Hz are gone from what is measured at 0.65 s.
    sound->loop_begin = int(0.2f * kRate);
    auto& player = add<SoundPlayer>(sound);
    listen(0.15f);
    EXPECT_NEAR(level(400), 0, 0.5f);
    listen(0.5f);
    EXPECT_NEAR(level(900), 0, 0.5f);
    EXPECT_LT(level(400), -30);
    EXPECT_TRUE(player.playing());
}

TEST_F(Heard, Mp3AssetsAreDecoded) {
    TempFolder folder;
    std::filesystem::create_directories(folder.path + "/sons");
    SoundPtr made = tone(1000, 0.5f, false);
    auto bytes = write_mp3(*made);
    // The stream is a temporary and closes at the end of this statement, so the file is complete
    // before it is loaded.
    std::ofstream(folder.path + "/sons/abate.mp3", std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));

    // Forgets what was loaded earlier, and again below so that later tests don't meet this sound.
    // The shared pointer in loaded keeps its samples alive.
    forget_resources();
    Files::mount(folder.path);
    SoundPtr loaded = load_sound("sons/abate");
    EXPECT_EQ(load_sound("sons/falta"), nullptr);
    Files::unmount_all();
    forget_resources();
    ASSERT_TRUE(loaded);
    EXPECT_NEAR(loaded->seconds(), 0.5f, 0.06f);
    add<SoundPlayer>(loaded);
    listen(0.3f);
    EXPECT_NEAR(level(1000), 0, 0.5f);
}

TEST(Sounds, OneShotsGoWithoutACardToo) {
    Game game;
    Game::Use use(game);
    auto add = [&](SoundPtr sound) -> SoundPlayer& {
        auto it = make<SoundPlayer3D>();
        it->sound = std::move(sound);
        it->frees_itself = true;
        it->play();  // before it is added
        return game.root().add(std::move(it));
    };
    add(nullptr);
    add(tone(100, 0.1f, false));
    SoundPlayer& stopped = add(tone(100, 9));
    game.turn(kStep);
    // The player without a sound has freed itself in its first turn; the other two go on.
    EXPECT_EQ(game.root().children().size(), 2u);
    stopped.stop();
    game.turn(kStep);
    EXPECT_EQ(game.root().children().size(), 1u);
    // Longer than the 0.1 s of the sound that is left.
    game.run(0.2);
    EXPECT_TRUE(game.root().children().empty());
}

}  // namespace
