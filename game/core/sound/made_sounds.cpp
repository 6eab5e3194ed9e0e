/*
 * Turns computed samples into sounds and keeps them by key for the run. one_shot and closed_loop
 * first treat the ends of the buffer against clicks, then hand it to make_wav.
 */
#include "game/core/sound/made_sounds.h"

#include <string>

#include "engine/base/cache.h"
#include "engine/tree/game.h"

namespace game {

SoundPtr made_sound(std::string_view key, const std::function<SoundPtr()>& make) {
    static Cache<std::string, SoundPtr> made{Lifetime::run};
    // A known key returns the stored sound without calling make, so each recipe needs its own key.
    return made.get(std::string(key), [&] {
        SoundPtr sound = make();
        sound->name = key;
        return sound;
    });
}

SoundPtr make_wav(std::vector<int16_t> samples, int rate) {
    auto sound = std::make_shared<Sound>();
    sound->samples = std::move(samples);
    sound->rate = rate;
    return sound;
}

SoundPtr one_shot(std::vector<int16_t> samples, int rate) {
    size_t fade = std::min(samples.size(), static_cast<size_t>(0.002 * rate));
    for (size_t i = 0; i < fade; ++i) {
        // Counts from the end: the last sample becomes 0, and the factor rises toward the front.
        int16_t& sample = samples[samples.size() - 1 - i];
        sample = static_cast<int16_t>(sample * static_cast<int>(i) / static_cast<int>(fade));
    }
    return make_wav(std::move(samples), rate);
}

SoundPtr looped(SoundPtr sound) {
    sound->loop = true;
    sound->loop_begin = 0;
    sound->loop_end = -1;
    return sound;
}

SoundPtr closed_loop(std::vector<int16_t> samples, int rate) {
    size_t length = samples.size() - kSeam;
    for (size_t i = 0; i < kSeam; ++i) {
        double in = static_cast<double>(i) / kSeam;
        // At i = 0 this is wholly the sample that followed the loop's end, so the jump back
        // continues the noise; the original beginning then takes over.
        samples[i] = static_cast<int16_t>(samples[i] * in + samples[length + i] * (1 - in));
    }
    samples.resize(length);
    return looped(make_wav(std::move(samples), rate));
}

// Reads the generator's state as a seed instead of drawing from it.
WhiteNoise::WhiteNoise() : rng_(Game::current().fx_rng.state()) {}

}  // namespace game
