#include "engine/base/exact.h"
#include "standin/kit/assets.h"
#include "standin/synth/signal.h"

// Boots. The heel lands with the weight, the toe follows much softer; running, it is hardly heard. People run all the
// time, and guns must stand out of it: steps are matched by how loud an ear finds them, soft ground being softest.
namespace standin {
namespace {

struct Foot {
    Rng rng;
    Signal s;
    double force;  // 1 walking, more when running

    // Sole on ground: a dull push and the rubber's slap.
    void sole(double at, double gain, double dull, double slap) {
        mix(s, shaped(low_pass(noise(rng, 0.09), dull), 0.0016, 62), at, gain * 2.6);
        mix(s, shaped(band_pass(noise(rng, 0.05), slap, 0.8), 0.0007, 120), at, gain * 0.9 * force);
    }
    // Grit turned over under the sole.
    void scrape(double at, double seconds, double gain, double hz) {
        Signal rub = low_pass(high_pass(noise(rng, seconds), hz), 8500);
        Signal grain = low_pass(noise(rng, seconds), 420);
        for (size_t i = 0; i < rub.size(); ++i) rub[i] *= float(std::max(0.0, double(grain[i]) * 5 - 0.12));
        mix(s, swelled(std::move(rub), seconds * 0.25, seconds * 0.6), at, gain);
    }
};

using Ground = void (*)(Foot& f, double at, double gain);  // one contact

void concrete(Foot& f, double at, double gain) {
    f.sole(at, gain * 0.7, 330, 1900);
    // The heel's click.
    mix(f.s, shaped(band_pass(noise(f.rng, 0.012), 3300, 0.7), 0.0002, 420), at, gain * 1.1);
    thump(f.s, at, 190, 95, 60, 0.4 * gain, 60);
    f.scrape(at + 0.004, 0.075, gain * 0.55, 2600);
    patter(f.s, f.rng, at, at + 0.07, {7, 2400, 7500, gain * 0.16, 620});
}

void wood(Foot& f, double at, double gain) {
    f.sole(at, gain * 0.7, 420, 1300);
    strike(f.s, f.rng, at, 0.8 * gain, {128, 1900, 14, 26, 0.6, 0.3});  // boards over a hollow
    thump(f.s, at, 150, 82, 45, 0.36 * gain, 30);
    f.scrape(at + 0.006, 0.05, gain * 0.22, 1900);
}

void metal(Foot& f, double at, double gain) {
    f.sole(at, gain * 0.6, 420, 1900);
    strike(f.s, f.rng, at, 0.34 * gain, {240, 5200, 26, 17, 0.42, 0.3});
    thump(f.s, at, 170, 110, 50, 0.3 * gain, 34);
    // It rattles in its frame.
    strike(f.s, f.rng, at + 0.012 + f.rng.real(0, 0.016), 0.14 * gain, {900, 6500, 12, 40, 0.4, 0.2});
}

void earth(Foot& f, double at, double gain) {
    f.sole(at, gain, 240, 480);
    thump(f.s, at, 150, 75, 55, 0.6 * gain, 50);
    Signal crumbs = low_pass(band_pass(noise(f.rng, 0.11), 700, 0.6), 1300);
    Signal grain = low_pass(noise(f.rng, 0.11), 300);
    for (size_t i = 0; i < crumbs.size(); ++i) crumbs[i] *= float(std::max(0.0, double(grain[i]) * 5));
    mix(f.s, swelled(std::move(crumbs), 0.02, 0.07), at, gain * 0.9);
}

void grass(Foot& f, double at, double gain) {
    f.sole(at, gain * 0.4, 300, 600);
    thump(f.s, at, 130, 75, 55, 0.16 * gain, 60);
    Signal rustle = low_pass(high_pass(noise(f.rng, 0.15), 1900), 7000);
    Signal stalks = low_pass(noise(f.rng, 0.15), 110);
    for (size_t i = 0; i < rustle.size(); ++i) rustle[i] *= 0.25f + 5 * std::fabs(stalks[i]);
    mix(f.s, swelled(std::move(rustle), 0.035, 0.09), at, gain * 0.5);
    patter(f.s, f.rng, at, at + 0.11, {9, 2200, 6000, gain * 0.1, 420});
}

void water(Foot& f, double at, double gain) {
    f.sole(at, gain * 0.5, 480, 900);
    Signal splash = closing(noise(f.rng, 0.2), 7500, 900, 16);
    mix(f.s, swelled(std::move(splash), 0.014, 0.15), at, gain);
    for (int i = 0; i < 11; ++i) {  // bubbles rise in pitch as they close
        double when = at + f.rng.real(0.015, 0.15);
        double hz = f.rng.real(420, 1500);
        double level = f.rng.real(0.4, 1.2);
        thump(f.s, when, hz, hz * 1.7, 30, gain * level, 75);
    }
    patter(f.s, f.rng, at + 0.03, at + 0.2, {16, 2400, 7500, gain * 0.14, 380});
}

void snow(Foot& f, double at, double gain) {  // crystals break in rows as the weight comes on
    f.sole(at, gain * 0.12, 240, 500);
    for (int row = 0; row < 3; ++row) {
        Signal crunch = band_pass(noise(f.rng, 0.06), 1500 + 500 * row, 0.9);
        Signal grain = low_pass(noise(f.rng, 0.06), 700);
        for (size_t i = 0; i < crunch.size(); ++i) crunch[i] *= float(std::max(0.0, double(grain[i]) * 6));
        mix(f.s, swelled(std::move(crunch), 0.012, 0.04), at + row * 0.026, gain * (1.1 - 0.25 * row));
    }
    patter(f.s, f.rng, at, at + 0.12, {24, 1700, 4600, gain * 0.14, 420});
}

constexpr double kLoudest = -32, kWalking = -2;  // [dB] on metal, running; less when walking

Bytes step(Ground ground, double softer, bool running, uint64_t seed) {
    Foot f{Rng(seed), Signal(samples(0.4)), running ? 1.5 : 1.0};
    const double apart = running ? f.rng.real(0.018, 0.026) : f.rng.real(0.075, 0.105),
                 toe = running ? f.rng.real(0.2, 0.3) : f.rng.real(0.3, 0.4);
    ground(f, 0, 1);
    ground(f, apart, toe);
    const double seconds = running ? 0.3 : 0.34;
    Place around{seed + 1, 0.35, 2800, 0.006, 0.05, 7, 0.03};
    Signal s = in_place(f.s, around, seconds);
    float most = 1e-9f;
    for (float v : s) most = std::max(most, std::fabs(v));
    for (float& v : s) v /= most;
    const double wanted = kLoudest - softer + (running ? 0 : kWalking);
    const double peak = exact::pow(10, (wanted - a_loudness(s)) / 20);
    return write_wav(finished(std::move(s), seconds, -90, std::min(peak, 0.5)));
}

struct Steps {
    Steps(const std::string& name, Ground ground, double softer, uint64_t seed) {
        for (int running = 0; running < 2; ++running)
            for (int i = 0; i < 8; ++i)
                Asset(
                    "assets/sounds/passos/" + name + (running ? "_corre_" : "_") + std::to_string(i) + ".wav",
                    [=] { return step(ground, softer, running, seed + uint64_t(running * 100 + i)); });
    }
};
const Steps on_metal("metal", metal, 0, 6600), in_water("agua", water, 0, 16300);
const Steps on_concrete("concreto", concrete, 1, 6000), on_wood("madeira", wood, 1, 6300);
const Steps on_earth("terra", earth, 4, 6900), on_snow("neve", snow, 4, 16600),
    on_grass("grama", grass, 6, 16000);

}  // namespace
}  // namespace standin
