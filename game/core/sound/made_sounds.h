#pragma once
// For sounds that are computed from a formula: samples from a wave, noise, smoothing.
//
//     SoundPtr beep() {
//         return made_sound("beep", [] {
//             return one_shot(samples_of(0.1, 20000, [](double t) { return wave(880, t) * (1 - 10 * t); }));
//         });
//     }
#include <cmath>
#include <functional>
#include <string_view>
#include <vector>

#include "engine/base/rng.h"
#include "engine/data/sound.h"

namespace game {
using namespace engine;

inline constexpr int kSoundRate = 22050;  // samples a second, where nothing else is said

// Makes the sound at the first request and keeps it for the run.
SoundPtr made_sound(std::string_view key, const std::function<SoundPtr()>& make);

SoundPtr make_wav(std::vector<int16_t> samples, int rate = kSoundRate);
// Its last 2 ms fade out, since it would click otherwise.
SoundPtr one_shot(std::vector<int16_t> samples, int rate = kSoundRate);
SoundPtr looped(SoundPtr sound);  // from its first to its last sample

// `samples` must be longer than the loop by kSeam. That part leads over into the beginning, so that noise does not
// jump where the loop closes; waves that fit into the loop exactly stay as they are.
inline constexpr size_t kSeam = 441;
SoundPtr closed_loop(std::vector<int16_t> samples, int rate = kSoundRate);

// sin(2 pi f t). With a frequency that depends on t it is meant to be just that: chirps are not integrated.
inline double wave(double hertz, double t) { return std::sin(2 * M_PI * hertz * t); }

// `value` gives -1 to 1 for a time in seconds, and is called once for each sample, in order.
template <class Value>
std::vector<int16_t> samples_of(double seconds, double factor, Value value, int rate = kSoundRate,
                                size_t more = 0) {
    std::vector<int16_t> samples(static_cast<size_t>(rate * seconds) + more);
    for (size_t i = 0; i < samples.size(); ++i) {
        double s = std::clamp<double>(value(static_cast<double>(i) / rate), -1, 1);
        samples[i] = static_cast<int16_t>(s * factor);
    }
    return samples;
}

class WhiteNoise {  // white, -1 to 1
public:
    WhiteNoise();  // differs in each run, and does not touch the game's random numbers
    explicit WhiteNoise(uint64_t seed) : rng_(seed) {}
    double operator()() { return 2 * rng_.real() - 1; }
    double luck() { return rng_.real(); }  // 0 to 1

private:
    Rng rng_;
};

class Smooth {  // moves by a share of the way at each sample: a low-pass
public:
    double operator()(double toward, double share) { return at_ += (toward - at_) * share; }

private:
    double at_ = 0;
};

}  // namespace game
