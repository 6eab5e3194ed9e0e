/*
 * Synthesises explosions from noise, pressure jumps and low thumps, and registers each under the
 * path of its sound file. A charge says what blows up and a spot how its surroundings colour it;
 * one recipe mixes them for close range, another for far away. Constructing the constants at
 * namespace scope does the registering. Randomness comes from fixed seeds, and the order of the
 * draws matters: one more draw changes all the sounds drawn after it.
 */
#include "standin/kit/assets.h"
#include "standin/synth/signal.h"

// Grenades, rockets and what else blows up, near and far.
namespace standin {
namespace {

struct Charge {
    double width;   // [ms] of the pressure jump
    double bright;  // hertz of the first burst
    double burn;    // how fast the burst dies, e-folds a second
    double deep;    // hertz of the shock in the ground
    int debris;
    double tail, seconds, level;
    double roll = 0;  // of what goes on rumbling to the end
};

// Where it goes off: on hard ground between walls, on soft ground in the open, among stones, against a wall.
struct Spot {
    double bright, middle, deep, debris, echo, wet;
};
// Factors on the charge, chosen by variant. A grenade's 46 pieces of debris become 23 between
// walls and int(46 * 2.6) = 119 among stones.
constexpr Spot kSpots[] = {{1.5, 1.35, 1.25, 0.5, 1.9, 1.0},
                           {0.45, 0.62, 0.72, 0.9, 0.5, 0.4},
                           {1.0, 1.0, 0.95, 2.6, 1.0, 0.6},
                           {0.75, 1.7, 1.5, 0.3, 1.3, 1.5}};

Bytes near_by(const Charge& c, uint64_t seed, int variant) {
    Rng rng(seed);
    const Spot& spot = kSpots[variant % 4];
    // One factor moves most of the tones together, so a variant sounds bigger or smaller as a
    // whole. On soft ground it lies between about 0.58 and 0.66.
    const double off = rng.real(0.94, 1.07) * spot.middle;
    Signal s(samples(c.seconds));
    // Milliseconds become seconds here. The second jump follows about 5 ms later, turned round,
    // weaker and wider: for a width of 1.9 ms it lasts 3.2 ms before the spot's factor.
    blast(s, 0, c.width / 1000 * off, 1.5);
    blast(s, 0.0055 * off, c.width / 600, -0.6);
    mix(s, shaped(high_pass(noise(rng, 0.05), 2000), 0.0002, 120), 0, 1.3 * spot.bright);
    mix(s, shaped(closing(noise(rng, 0.9), c.bright * spot.bright, 380 * off, 14 * off), 0.001, c.burn), 0,
        2.4);
    mix(s, shaped(band_pass(noise(rng, 1.0), 210 * off, 0.8), 0.004, c.burn * 0.55), 0.002, 3.4);
    // The cap keeps the shock in the ground ringing longer than the burst: a grenade would have 15
    // * 0.8 = 12 and gets 5.5, while the big bomb keeps its 3.6.
    thump(s, 0.002, c.deep * 3.4 * spot.deep, c.deep * spot.deep, 26, 0.75, std::min(5.5, c.burn * 0.8));
    if (c.roll > 0) {  // pressure that one feels in the stomach, then the rumble of what comes down
        mix(s, swelled(band_pass(noise(rng, 0.9), 46, 1.1), 0.03, 0.6), 0.01, 5 * c.roll);
        mix(s, shaped(low_pass(noise(rng, c.seconds), 900), 0.06, 1.5), 0.05, 1.5 * c.roll);
        Signal falls = low_pass(noise(rng, c.seconds), 9);
        Signal rubble = band_pass(noise(rng, c.seconds), 650, 0.6);
        // Noise slower than 9 hertz opens and shuts the rubble. Its negative half counts as
        // silence, so the rubble falls in separate heaps; the factor makes up for how little the
        // filter leaves.
        for (size_t i = 0; i < rubble.size(); ++i) rubble[i] *= 12 * std::max(0.0f, falls[i]);
        mix(s, swelled(std::move(rubble), 0.5, 0.8), 0.2, 2.4 * c.roll);
    }
    // Houses and hills throw it back, each at its own time.
    const Signal dry = s;
    double at = rng.real(0.07, 0.12);
    for (const double gain : {0.3, 0.22, 0.15}) {
        const double loud = gain * spot.echo * rng.real(0.7, 1.2);
        // Each echo is made from the dry sound and not from the mix, or later ones would repeat
        // the earlier ones. The first comes after 0.07 to 0.12 s, the third after 0.27 to 0.60 s.
        mix(s, low_pass(dry, rng.real(900, 2600) * spot.bright), at, loud);
        at += rng.real(0.1, 0.24);
    }
    // Earth and stones come down.
    patter(s, rng, 0.16, c.seconds * 0.95, {int(c.debris * spot.debris), 900 * off, 5200 * off, 0.11, 260});
    Signal rain = band_pass(noise(rng, c.seconds * 0.75), 2600, 0.6);
    mix(s, swelled(std::move(rain), 0.22, c.seconds * 0.5), 0.12, 0.07 * spot.debris);
    // The reverberation has its own seed, next to that of the sound.
    Place field{seed + 1, c.tail, c.bright * 0.32 * spot.bright, 0.014, 0.32, 16, 0.5 * spot.wet};
    return write_wav(
        finished(voiced(in_place(s, field, c.seconds), variant, 3.2, 45, 8000), c.seconds, c.level));
}

// The air takes the highs, hills and houses send the rest back in several rolls.
Bytes far_off(const Charge& c, uint64_t seed, int variant) {
    Rng rng(seed);
    // From afar the spot gives just its middle factor; there is no debris and no crack above the
    // burst.
    const double off = kSpots[variant % 4].middle * rng.real(0.94, 1.07);
    Signal s(samples(c.seconds));
    mix(s, shaped(low_pass(noise(rng, 0.6), 2300 * off), 0.02, 13), 0, 2.6);
    mix(s, shaped(band_pass(noise(rng, 0.8), 420 * off, 0.7), 0.02, 7), 0.01, 3);
    thump(s, 0.012, c.deep * 2.2 * off, c.deep * off, 14, 0.8, 6);
    double at = 0.13;
    for (int roll = 0; roll < 6; ++roll) {
        // Six rolls, each weaker by 0.13 of the first, down to 0.35 before chance is applied. The
        // last begins between 0.58 and 1.43 s.
        double length = rng.real(0.3, 0.55), dull = rng.real(600, 1500),
               level = rng.real(0.6, 1) * (1 - roll * 0.13);
        Signal echo = low_pass(noise(rng, length), dull);
        mix(s, swelled(std::move(echo), length * 0.25, length * 0.7), at, 1.5 * level);
        at += rng.real(0.09, 0.26);
    }
    Place hills{seed + 1, c.tail * 1.5, 2200, 0.05, 0.6, 10, 0.9};
    s = voiced(low_pass(in_place(s, hills, c.seconds), 2800), variant, 7, 45, 2600);
    // Two lower than the same charge near by: a grenade has -10 there and -12 here.
    return write_wav(finished(std::move(s), c.seconds, c.level - 2));
}

constexpr Charge kGrenade{1.9, 9000, 15, 52, 46, 1.9, 1.8, -10};
constexpr Charge kRocket{1.5, 12000, 13, 46, 60, 2.0, 2.0, -10};
constexpr Charge kCommon{2.6, 7500, 10, 40, 60, 2.2, 2.0, -9.5};

// The only charge with a roll, so the stomach pressure and the rubble are heard with this one
// alone.
constexpr Charge kBomb{3.6, 11000, 4.5, 34, 170, 3.6, 3.0, -8.5, 0.55};
constexpr Charge kFromTheAir{3.0, 10000, 8, 38, 90, 2.6, 2.5, -9};

struct Blasts {
    Blasts(const std::string& name, int count, const Charge& charge,
           Bytes (*make)(const Charge&, uint64_t, int), uint64_t seed) {
        // A set of several gets numbered names and takes its number as variant; a single sound has
        // no number and uses variant 2, the one among stones. Seeds lie 7 apart, which leaves room
        // for the seed + 1 of the reverberation. The charge is captured by value, so making the
        // sound does not depend on the constructor's arguments.
        for (int i = 0; i < count; ++i)
            Asset("assets/sounds/" + name + (count > 1 ? "_" + std::to_string(i) : "") + ".wav",
                  [=] { return make(charge, seed + uint64_t(i) * 7, count > 1 ? i : 2); });
    }
};
const Blasts grenades("eventos/granada", 4, kGrenade, near_by, 8100),
    far_grenades("eventos/granada_longe", 3, kGrenade, far_off, 8200);
const Blasts rockets("eventos/foguete", 3, kRocket, near_by, 8300),
    far_rockets("eventos/foguete_longe", 3, kRocket, far_off, 8400);
const Blasts common("explosao", 1, kCommon, near_by, 8500),
    far_common("explosao_longe", 1, kCommon, far_off, 8600);

const Blasts bomb("eventos/c4", 1, kBomb, near_by, 8800);
const Blasts air_raid("eventos/bomba_impacto", 4, kFromTheAir, near_by, 8900),
    far_air_raid("eventos/bomba_longe", 4, kFromTheAir, far_off, 8950);

Bytes bottle_of_fire() {
    Rng rng(8701);
    Signal s(samples(1));
    mix(s, shaped(high_pass(noise(rng, 0.04), 3000), 0.0002, 150), 0, 1);
    strike(s, rng, 0, 0.5, {2300, 11000, 22, 38, 0.4, 0.15});
    strike(s, rng, 0.011, 0.3, {2900, 12000, 16, 45, 0.4, 0.15});
    patter(s, rng, 0.01, 0.38, {60, 3200, 11500, 0.4, 120, true});  // shards
    // The fire starts at 0.05 s, once the glass has broken, and its 0.93 s end just within the
    // second.
    Signal flare = closing(noise(rng, 0.93), 5200, 520, 4.2);
    mix(s, swelled(std::move(flare), 0.1, 0.7), 0.05, 2.4);
    mix(s, swelled(band_pass(noise(rng, 0.9), 130, 0.8), 0.09, 0.6), 0.05, 3.6);
    patter(s, rng, 0.3, 1, {40, 900, 4200, 0.35, 420});  // crackling
    return write_wav(finished(std::move(s), 1, -14));
}

Bytes flash_bang() {
    Rng rng(8702);
    Signal s(samples(0.5));
    blast(s, 0, 0.0006, 1.5);
    mix(s, shaped(high_pass(noise(rng, 0.06), 1800), 0.0001, 95), 0, 2.0);
    mix(s, shaped(closing(noise(rng, 0.3), 16000, 1100, 40), 0.0003, 34), 0, 1.4);
    thump(s, 0.001, 320, 95, 60, 0.4, 24);
    Place walls{8703, 0.7, 7000, 0.009, 0.12, 12, 0.22};
    // A tenth of a second longer than the dry signal, to let the walls ring on.
    return write_wav(finished(in_place(s, walls, 0.6), 0.6, -10));
}

Bytes smoke_pot() {
    Rng rng(8704);
    Signal s(samples(1.5));
    blast(s, 0, 0.0011, 0.7);
    mix(s, shaped(low_pass(noise(rng, 0.1), 1500), 0.0004, 60), 0, 1.7);
    strike(s, rng, 0, 0.3, {800, 5200, 12, 60, 0.5, 0.4});
    Signal hiss = high_pass(low_pass(noise(rng, 1.47), 8200), 1700);
    Signal flutter = low_pass(noise(rng, 1.47), 22);
    // Noise slower than 22 hertz makes the hiss swell and falter, as if the smoke came out in
    // puffs.
    for (size_t i = 0; i < hiss.size(); ++i) hiss[i] *= 1 + 9 * flutter[i];
    mix(s, swelled(std::move(hiss), 0.05, 0.95), 0.03, 0.62);
    return write_wav(finished(std::move(s), 1.5, -17, softer(6)));
}

const Asset molotov("assets/sounds/eventos/molotov.wav", bottle_of_fire);
const Asset flash("assets/sounds/eventos/luz.wav", flash_bang);
const Asset smoke("assets/sounds/eventos/fumaca.wav", smoke_pot);

}  // namespace
}  // namespace standin
