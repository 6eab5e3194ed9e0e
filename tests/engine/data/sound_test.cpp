/*
 * Writes a made-up stereo sound as WAV bytes and reads it back, once untouched to compare its
 * samples and properties, and then many times damaged to check the bounds of its loop.
 */
#include "engine/data/sound.h"

#include <gtest/gtest.h>

#include "engine/base/rng.h"

namespace engine {
namespace {

Sound tone() {
    Sound sound;
    sound.rate = 44100;
    sound.channels = 2;
    // Runs from -30000 to 999 * 61 - 30000 = 30939, so no sample overflows 16 bits. The 1000
    // samples are 500 per channel, which leaves room for a loop from 20 to 400.
    for (int i = 0; i < 1000; ++i) sound.samples.push_back(int16_t(i * 61 - 30000));
    return sound;
}

TEST(Wav, ComesBackAsWritten) {
    Sound plain = tone(), looped = tone();
    looped.loop = true, looped.loop_begin = 20, looped.loop_end = 400;
    for (const Sound& sound : {plain, looped}) {
        Result<Sound> back = read_sound(write_wav(sound));
        ASSERT_TRUE(back) << back.why();
        EXPECT_EQ(back->samples, sound.samples);
        EXPECT_EQ(back->rate, 44100);
        EXPECT_EQ(back->channels, 2);
        EXPECT_EQ(back->loop, sound.loop);
        EXPECT_EQ(back->loop_begin, sound.loop_begin);
        EXPECT_EQ(back->loop_end, sound.loop_end);
    }
}

TEST(Wav, DamageNeverGivesALoopOutsideTheSound) {
    Sound sound = tone();
    sound.loop = true;
    std::vector<std::byte> file = write_wav(sound);
    Rng rng(3);
    for (int i = 0; i < 5000; ++i) {
        std::vector<std::byte> damaged = file;
        for (int k = 0; k < 3; ++k) damaged[size_t(rng.whole(0, 120))] = std::byte(rng.u32());
        if (i % 4 == 0) damaged.resize(size_t(rng.whole(0, int(file.size()))));
        Result<Sound> back = read_sound(damaged);
        // A refusal is a fair answer to damage; the checks are for what was still read.
        if (!back) continue;
        int length = int(back->samples.size()) / back->channels;
        EXPECT_LE(back->loop_end, length);
        if (back->loop) {
            // A loop_end below 0 means the end of the sound, so the start is then held against the
            // length.
            EXPECT_LT(back->loop_begin, back->loop_end < 0 ? length : back->loop_end);
        }
    }
}

}  // namespace
}  // namespace engine
