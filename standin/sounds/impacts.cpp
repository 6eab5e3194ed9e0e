/*
 * Makes the sounds of bullets striking six materials, and the short mark that tells of a hit. A
 * maker starts from blow, which gives the first crack and thud, and mixes the ring, dust or
 * splinters of its material into the same buffer. Impacts runs a maker with three seeds and
 * registers the results under numbered names, each with its own surroundings. The number also goes
 * in as kind, which flesh and earth use to pick a different character.
 */
#include "standin/kit/assets.h"
#include "standin/synth/signal.h"

// Bullets that hit something: the blow within the first ms, then what the stuff does.
namespace standin {
namespace {

// The buffer of 0.45 s is longer than the longest impact registered below, 0.4 s, so the layers
// added by the makers have room.
Signal blow(Rng& rng, double crack, double dull) {
    Signal s(samples(0.45));
    blast(s, 0, 0.00035, 0.7 * crack);
    mix(s, shaped(high_pass(noise(rng, 0.02), 2200), 0.0001, 330), 0, crack);
    mix(s, shaped(low_pass(noise(rng, 0.08), 900), 0.0005, 85), 0, 1.8 * dull);
    return s;
}

// The unnamed int is there to fit the pointer that Impacts takes; here the three variants come
// from the seed and from what Impacts does afterwards.
Signal stone(Rng& rng, int) {
    Signal s = blow(rng, 1.2, 0.7);
    strike(s, rng, 0, 0.3, {700, 4200, 14, 130, 0.5, 0.3});
    mix(s, shaped(band_pass(noise(rng, 0.16), 3400, 0.7), 0.003, 32), 0.002, 0.45);  // dust
    patter(s, rng, 0.012, 0.3, {34, 2200, 8500, 0.14, 480});
    return s;
}

Signal timber(Rng& rng, int) {
    Signal s = blow(rng, 0.7, 0.8);
    strike(s, rng, 0, 0.75, {210, 1900, 13, 46, 0.6, 0.45});
    thump(s, 0, 300, 160, 60, 0.5, 48);
    patter(s, rng, 0.006, 0.16, {20, 900, 4200, 0.28, 210});
    return s;
}

Signal steel(Rng& rng, int) {
    Signal s = blow(rng, 1.1, 0.35);
    // Drawn anew for each variant, so the three plates ring at different pitches over the same low
    // body.
    double base = rng.real(1250, 2100);
    strike(s, rng, 0, 0.42, {base, 9000, 15, 15, 0.35, 0.25});
    strike(s, rng, 0, 0.4, {320, 1400, 7, 55, 0.4, 0.3});
    return s;
}

// Heard more than all others: a hard slap, a dull thud, a wet one.
Signal flesh(Rng& rng, int kind) {
    constexpr double kPitch[] = {1.18, 0.84, 1}, kSlap[] = {0.3, 0.07, 0.12}, kWet[] = {0.25, 0.15, 1.5},
                     kShort[] = {1.5, 0.8, 1};
    // kind indexes tables of three and must be 0, 1 or 2.
    const double pitch = kPitch[kind], fast = kShort[kind];
    Signal s = blow(rng, kSlap[kind], 1.0);
    thump(s, 0, 260 * pitch, 85 * pitch, 75, 0.9, 38 * fast);
    // The squared pitch sets the kinds further apart here than in the thump: about 1225 Hz for
    // kind 0 and 621 for kind 1.
    mix(s, shaped(band_pass(noise(rng, 0.12), 880 * pitch * pitch, 0.8), 0.001, 60 * fast), 0.0005, 2.1);
    // Kind 2 gets three wet bursts, at 6, 38 and 70 ms with gains 1.5, 1.125 and 0.75; the others
    // get one.
    for (int i = 0; i < (kind == 2 ? 3 : 1); ++i) {
        Signal wet = closing(noise(rng, 0.08), 5200, 900, 40);
        mix(s, swelled(std::move(wet), 0.012, 0.05), 0.006 + 0.032 * i, kWet[kind] * (1 - 0.25 * i));
    }
    return s;
}

// Clods, mud or gravel.
Signal earth(Rng& rng, int kind) {
    constexpr double kPitch[] = {1, 0.7, 1.35}, kDust[] = {0.9, 0.25, 1.2}, kBits[] = {0.1, 0.03, 0.22};
    constexpr double kHigh[] = {3600, 1300, 5800};
    const double pitch = kPitch[kind];
    Signal s = blow(rng, kind == 2 ? 0.3 : 0.15, 1.1);
    thump(s, 0, 170 * pitch, 70 * pitch, 60, kind == 2 ? 0.4 : 0.8, 34 * pitch);
    // The filter closes from kHigh down to 500 times pitch, for mud from 1300 to 350 Hz, so the
    // dust loses its brightness as it settles.
    mix(s, shaped(closing(noise(rng, 0.25), kHigh[kind], 500 * pitch, 18), 0.002, 20 * pitch), 0.002,
        kDust[kind]);
    if (kind == 1)  // it smacks shut behind the bullet
        mix(s, swelled(band_pass(noise(rng, 0.06), 420, 1.5), 0.012, 0.04), 0.045, 2.2);
    patter(s, rng, 0.03, 0.33, {kind == 2 ? 70 : 30, 700 * pitch, kHigh[kind], kBits[kind], 330});
    return s;
}

Signal glass(Rng& rng, int) {
    Signal s = blow(rng, 1.2, 0.3);
    strike(s, rng, 0, 0.5, {1900, 11000, 22, 42, 0.4, 0.15});
    patter(s, rng, 0.008, 0.3, {26, 2800, 11000, 0.45, 110, true});
    return s;
}

struct Impacts {
    Impacts(const std::string& name, Signal (*make)(Rng&, int kind), double seconds, double level,
            uint64_t seed, double peak = kFullPeak) {
        // The seeds i and i + 50 stay within the hundred between two materials, so stone takes
        // 7100 to 7102 and 7150 to 7152, clear of wood at 7200.
        for (uint64_t i = 0; i < 3; ++i)
            Asset("assets/sounds/impactos/" + name + "_" + std::to_string(i) + ".wav", [=] {
                // Everything is captured by value, so the recipe does not lean on the
                // constructor's arguments or on i after the loop has moved on.
                Rng rng(seed + i);
                Place around{seed + i + 50, 0.35, 4200, 0.006, 0.07, 7, 0.03};
                Signal s = voiced(in_place(make(rng, int(i)), around, seconds), int(i), 3.8, 150, 9000);
                return write_wav(finished(std::move(s), seconds, level, peak));
            });
    }
};
const Impacts on_stone("pedra", stone, 0.38, -13.5, 7100), on_wood("madeira", timber, 0.28, -13, 7200);
const Impacts on_metal("metal", steel, 0.4, -12.5, 7300, softer(6)),
    in_flesh("carne", flesh, 0.22, -12.5, 7400);
const Impacts in_earth("terra", earth, 0.38, -13, 7500);

const Impacts on_glass("vidro", glass, 0.4, -14, 7600);

// --- what the player hears when a shot has hit: not of this world, short and clear
Bytes hit_mark() {
    Rng rng(7700);
    Signal s(samples(0.1));
    mix(s, shaped(high_pass(noise(rng, 0.012), 3500), 0.0002, 420), 0, 0.7);
    // The higher the ring, the quieter and shorter it is, which leaves the lowest to carry the
    // note. No room is added, and so the mark stands apart from the impacts.
    ring(s, 0, 1850, 0.75, 75);
    ring(s, 0, 2790, 0.4, 95);
    ring(s, 0, 5200, 0.2, 140);
    return write_mp3(finished(std::move(s), 0.1, -16));
}
const Asset hit("assets/sounds/abate/hitmarker.mp3", hit_mark);

}  // namespace
}  // namespace standin
