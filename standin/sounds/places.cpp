#include "standin/kit/assets.h"
#include "standin/synth/signal.h"

// Doors, windows and the weather.
namespace standin {
namespace {

constexpr Body kLatch{900, 7500, 16, 85, 0.5, 0.35};
constexpr Body kLeaf{110, 1700, 16, 34, 0.6, 0.5};  // a hollow wooden leaf in its frame

// Dry hinges stick and slip; each slip knocks at the leaf.
void creak(Signal& s, Rng& rng, double at, double seconds, double gain) {
    double base = rng.real(75, 130), drift = rng.real(0.5, 1.5);
    for (double t = 0; t < seconds;) {
        double share = t / seconds, pressed = share * (1 - share) * 4;
        double level = gain * pressed * rng.real(0.6, 1);
        ring(s, at + t, rng.real(560, 640), level, 190);
        ring(s, at + t, rng.real(1380, 1560), level * 0.7, 260);
        ring(s, at + t, rng.real(2500, 2900), level * 0.35, 320);
        t += rng.real(0.85, 1.15) / (base * (0.6 + drift * share));
    }
}

Signal air(Rng& rng, double seconds) {
    return swelled(low_pass(noise(rng, seconds), 420), seconds * 0.5, seconds * 0.4);
}

Bytes door(bool opens, int variant) {
    const uint64_t seed = (opens ? 9100 : 9200) + uint64_t(variant) * 3;
    Rng rng(seed);
    Signal s(samples(0.65));
    if (opens) {
        strike(s, rng, 0, 0.5, kLatch);
        strike(s, rng, 0.028, 0.65, kLatch);
        mix(s, shaped(high_pass(noise(rng, 0.01), 2000), 0.0002, 450), 0.028, 0.6);
        thump(s, 0.03, 190, 105, 50, 0.35, 45);
        creak(s, rng, 0.06, 0.36, 0.3);
        mix(s, air(rng, 0.36), 0.04, 0.9);
    } else {
        mix(s, air(rng, 0.33), 0, 0.7);
        creak(s, rng, 0.02, 0.26, 0.17);
        strike(s, rng, 0.335, 0.8, kLeaf);
        thump(s, 0.335, 170, 78, 45, 0.8, 26);
        mix(s, shaped(low_pass(noise(rng, 0.08), 1200), 0.0005, 70), 0.335, 1.4);
        strike(s, rng, 0.352, 0.5, kLatch);
        strike(s, rng, 0.371, 0.35, kLatch);
    }
    Place room{seed + 1, 0.45, 3200, 0.005, 0.05, 8, 0.07};
    return write_wav(finished(voiced(in_place(s, room, 0.65), variant, 3.7), 0.65, -16, softer(6)));
}

Bytes pane(int variant) {
    const uint64_t seed = 9300 + uint64_t(variant) * 3;
    Rng rng(seed);
    Signal s(samples(1));
    blast(s, 0, 0.0005, 0.8);
    mix(s, shaped(high_pass(noise(rng, 0.12), 2400), 0.0002, 55), 0, 1.5);
    for (int part = 0; part < 4; ++part)
        strike(s, rng, part * rng.real(0.006, 0.016), 0.5 - part * 0.08, {1500, 12000, 24, 34, 0.4, 0.12});
    patter(s, rng, 0.01, 0.4, {80, 2500, 12000, 0.45, 95, true});
    patter(s, rng, 0.3, 0.95, {46, 3000, 12000, 0.5, 75, true});  // on the floor
    patter(s, rng, 0.28, 0.9, {30, 1800, 6000, 0.2, 300});
    Place room{seed + 1, 0.5, 6000, 0.006, 0.07, 8, 0.06};
    return write_wav(finished(voiced(in_place(s, room, 1.0), variant, 5, 900, 13000), 1.0, -14, softer(8)));
}

// Thousands of drops, near ones heard singly, over a wash of far ones.
Bytes rain() {
    constexpr double kSeconds = 7, kOverlap = 0.8;
    Rng rng(9401);
    // Each octave a little quieter than the one below: as flat noise it would hiss like an empty channel.
    Signal s = low_pass(low_pass(high_pass(noise(rng, kSeconds + kOverlap), 450), 1600, 0.4), 7000);
    Signal deep = band_pass(noise(rng, kSeconds + kOverlap), 260, 0.5),
           gusts = low_pass(noise(rng, kSeconds + kOverlap), 1.2);
    float most = 1e-9f;
    for (float v : gusts) most = std::max(most, std::fabs(v));
    for (size_t i = 0; i < s.size(); ++i)
        s[i] = (0.62f * s[i] + 0.55f * deep[i]) * (1 + 0.16f * gusts[i] / most);
    for (int second = 0; second < 8; ++second)
        for (int part = 0; part < 4; ++part) {
            double from = second + part * 0.25;
            if (from + 0.3 < kSeconds + kOverlap)
                patter(s, rng, from, from + 0.28, {95, 1500, 8000, 0.16, 340});
        }
    return write_wav(looped(joined(std::move(s), kOverlap)));
}

// A bolt is kilometres long and bent: each stretch of it arrives for itself, and between two of them it grows quiet.
Bytes thunder() {
    Rng rng(9402);
    Signal s(samples(6));
    for (int crack = 0; crack < 4; ++crack) {  // its near end tears the air
        double at = crack * rng.real(0.03, 0.07);
        mix(s, shaped(closing(noise(rng, 0.5), 15000, 900, 9), 0.001, 12), at, 1.5 - crack * 0.25);
    }
    double at = 0.05;
    for (const double level : {1.0, 0.62, 0.85, 0.5, 0.42, 0.26}) {
        const double dull = rng.real(420, 950) * (1 - at * 0.1), falls = rng.real(4.2, 6);
        mix(s, shaped(low_pass(low_pass(noise(rng, 1.8), dull), dull * 1.6), 0.05, falls), at, 5.5 * level);
        thump(s, at, 85, rng.real(32, 44), 7, 0.5 * level, 3.5);
        // It crackles on for a moment where the bolt bends.
        for (int i = 0; i < 5; ++i) {
            const double when = at + rng.real(0.02, 0.3);
            mix(s, shaped(low_pass(noise(rng, 0.2), dull * 2), 0.01, 22), when, 1.6 * level);
        }
        at += rng.real(0.75, 1.15);
    }
    mix(s, swelled(low_pass(noise(rng, 5.9), 110), 0.4, 4), 0.05, 0.9);  // and all of it rolls
    Place sky{9403, 2.6, 900, 0.08, 0.5, 8, 0.09};
    return write_wav(finished(in_place(s, sky, 6), 6, -12));
}

struct Places {
    Places() {
        for (int i = 0; i < 3; ++i) {
            std::string variant = "_" + std::to_string(i) + ".wav";
            Asset("assets/sounds/eventos/porta_abre" + variant, [i] { return door(true, i); });
            Asset("assets/sounds/eventos/porta_fecha" + variant, [i] { return door(false, i); });
            Asset("assets/sounds/eventos/vidro" + variant, [i] { return pane(i); });
        }
    }
} places;
const Asset rain_loop("assets/sounds/ambiente/chuva_loop.wav", rain);
const Asset storm("assets/sounds/ambiente/trovao.wav", thunder);

}  // namespace
}  // namespace standin
