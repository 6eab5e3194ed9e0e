#include "standin/kit/assets.h"
#include "standin/synth/signal.h"

namespace standin {
namespace {

struct Shot {
    const char* name;
    double width;       // [ms] of the pressure jump: the charge's size
    double crack;       // share of the sharp highs
    double bright;      // hertz up to which the gas hisses
    double gas;         // how fast the hiss dies, e-folds a second
    double bark;        // hertz of the voice between hiss and thump
    double thump;       // hertz
    double thump_fall;  // e-folds a second
    double action;      // level of the moving bolt
    double tail;        // seconds
    double wet;
    double seconds;
    double level;   // [dB] of the loudest part: how dense the sound is
    double weight;  // gain of the thump, which small guns would hardly have
};

constexpr Shot kShots[] = {
    // name       width crack bright  gas bark thump fall action tail  wet   s    dB   weight
    {"ak47", 0.75, 0.80, 10500, 42, 410, 80, 20, 0.10, 0.85, 0.20, 0.95, -7.5, 0.5},
    {"m4a1", 0.52, 1.15, 15000, 58, 640, 95, 25, 0.09, 0.75, 0.16, 0.80, -8.0, 0.5},
    {"scar", 0.85, 0.95, 11500, 36, 360, 70, 17, 0.10, 0.95, 0.22, 1.05, -7.0, 0.5},
    {"ump45", 0.70, 0.35, 5600, 52, 330, 78, 26, 0.14, 0.55, 0.12, 0.65, -8.5, 1.1},
    {"mp5", 0.45, 0.65, 9500, 75, 720, 84, 32, 0.13, 0.50, 0.09, 0.60, -9.0, 1.2},
    {"shotgun", 1.40, 0.55, 8000, 26, 270, 60, 13, 0.00, 1.00, 0.24, 1.10, -6.5, 0.5},
    {"benelli", 1.20, 0.70, 9500, 30, 310, 64, 15, 0.08, 0.95, 0.20, 1.00, -6.5, 0.5},
    {"awm", 1.05, 1.20, 14000, 24, 330, 50, 9, 0.00, 1.30, 0.42, 1.20, -6.5, 0.5},
    {"barrett", 1.60, 1.10, 12000, 18, 240, 42, 7, 0.06, 1.35, 0.48, 1.20, -6.0, 0.5},
    {"groza", 0.80, 0.75, 9000, 40, 440, 82, 21, 0.10, 0.70, 0.15, 0.80, -7.5, 0.5},
    {"rambo", 0.90, 0.85, 11000, 36, 390, 68, 15, 0.16, 0.90, 0.20, 1.00, -7.0, 0.5},
    {"pistola", 0.42, 0.80, 11000, 70, 820, 86, 30, 0.08, 0.55, 0.12, 0.60, -9.0, 1.1},
    {"magnum", 0.95, 1.05, 12500, 34, 480, 75, 16, 0.00, 0.95, 0.26, 1.00, -7.0, 0.7},
};

uint64_t seed_of(std::string_view name) {
    uint64_t seed = 7;
    for (char letter : name) seed = seed * 131 + uint64_t(letter);
    return seed;
}

// The order in which an ear meets them: pressure jump, crack, hissing gas, bark, thump, bolt, the place's
// answer.
Bytes shot(const Shot& g) {
    Rng rng(seed_of(g.name));
    Signal s(samples(0.5));
    blast(s, 0, g.width / 1000, 1.3);
    blast(s, 0.0021 + g.width / 1000, g.width / 700, -0.45);  // off the ground
    mix(s, shaped(high_pass(noise(rng, 0.03), 2600), 0.0001, 230), 0, 1.5 * g.crack);
    Signal gas = closing(noise(rng, 0.3), g.bright, 700, 55);
    mix(s, shaped(std::move(gas), 0.0004, g.gas), 0, 1.5);
    mix(s, shaped(band_pass(noise(rng, 0.35), g.bark, 0.9), 0.0012, g.gas * 0.7), 0.0004, 2.4);
    mix(s, shaped(band_pass(noise(rng, 0.35), g.bark * 0.42, 1.1), 0.003, g.gas * 0.6), 0.001, 1.4);
    thump(s, 0.0008, g.thump * 3.2, g.thump, 60, g.weight, g.thump_fall * 1.25);
    if (g.action > 0) {
        Body steel{900, 6800, 16, 60, 0.6, 0.35};
        strike(s, rng, 0.031, g.action, steel);
        strike(s, rng, 0.068, g.action * 0.8, steel);
    }
    Place field{seed_of(g.name) + 1, g.tail * 1.7, g.bright * 0.42, 0.011, 0.24, 14, g.wet * 2};
    return write_wav(finished(in_place(s, field, g.seconds), g.seconds, g.level));
}

// From 55 m on: the air has taken the highs, the land answers.
Bytes far_shot(const Shot& g) {
    Rng rng(seed_of(g.name) + 5);
    Signal s(samples(0.5));
    double dull = 500 + g.bright * 0.07;
    mix(s, shaped(low_pass(noise(rng, 0.3), dull), 0.007, g.gas * 0.55), 0, 2.2);
    mix(s, shaped(band_pass(noise(rng, 0.35), g.bark * 0.8, 0.9), 0.01, g.gas * 0.4), 0.002, 2.4);
    thump(s, 0.004, g.thump * 2.2, g.thump, 40, 0.6, g.thump_fall);
    Place land{seed_of(g.name) + 6, 1.5 + g.tail * 0.5, dull, 0.06, 0.55, 9, 0.5 + g.wet};
    double seconds = 1.05 + g.tail * 0.3;
    return write_wav(finished(low_pass(in_place(s, land, seconds), dull * 1.6), seconds, g.level - 4));
}

// Only a thud, the bolt and a hiss leave the silencer.
Bytes silenced() {
    Rng rng(77);
    Signal s(samples(0.6));
    blast(s, 0, 0.0011, 0.55);
    mix(s, shaped(low_pass(noise(rng, 0.12), 900), 0.0006, 42), 0, 2.4);
    mix(s, shaped(closing(noise(rng, 0.5), 6500, 2400, 9), 0.003, 15), 0.001, 0.42);
    thump(s, 0.0005, 420, 190, 70, 0.7, 48);
    strike(s, rng, 0.004, 0.09, {1400, 7500, 14, 70, 0.5, 0.3});
    Place field{78, 0.5, 2600, 0.014, 0.12, 8, 0.05};
    return write_wav(finished(in_place(s, field, 0.7), 0.7, -13));
}

// A bang out of the tube, then the motor tears away.
Bytes rocket() {
    Rng rng(79);
    Signal s(samples(1.2));
    blast(s, 0, 0.0022, 1.2);
    mix(s, shaped(closing(noise(rng, 0.4), 7000, 500, 30), 0.0006, 18), 0, 2.0);
    thump(s, 0.001, 130, 45, 40, 1.1, 8);
    Signal motor = closing(noise(rng, 1.15), 9500, 900, 2.6);
    mix(s, swelled(std::move(motor), 0.09, 0.95), 0.03, 2.1);
    mix(s, swelled(band_pass(noise(rng, 1.1), 190, 1.2), 0.1, 0.9), 0.03, 3.2);
    Place field{80, 1.1, 3800, 0.012, 0.2, 10, 0.25};
    return write_wav(finished(in_place(s, field, 1.2), 1.2, -9));
}

Bytes scope_click() {
    Rng rng(81);
    Signal s(samples(0.14));
    strike(s, rng, 0.001, 0.5, {1900, 8800, 12, 210, 0.4, 0.2});
    strike(s, rng, 0.034, 1, {1300, 7600, 16, 150, 0.5, 0.25});
    mix(s, shaped(high_pass(noise(rng, 0.02), 3000), 0.0002, 420), 0.034, 0.6);
    mix(s, swelled(band_pass(noise(rng, 0.034), 4200, 1), 0.01, 0.01), 0.002, 0.25);
    return write_wav(finished(std::move(s), 0.14, -20));
}

struct Shots {
    Shots() {
        for (const Shot& g : kShots)
            Asset("assets/sounds/armas/" + std::string(g.name) + ".wav", [&g] { return shot(g); });
        for (const Shot& g : kShots)
            Asset("assets/sounds/armas/" + std::string(g.name) + "_longe.wav", [&g] { return far_shot(g); });
    }
} shots;
constexpr Shot kFarSilenced{"awm_ouro", 0.4, 0, 2500, 60, 420, 170, 45, 0, 0.4, 0.05, 0.7, -12, 0.5};
constexpr Shot kFarRocket{"rpg", 2.2, 0.4, 6500, 9, 210, 45, 8, 0, 1.3, 0.4, 1.2, -9, 0.5};
const Asset far_quiet("assets/sounds/armas/awm_ouro_longe.wav", [] { return far_shot(kFarSilenced); });
const Asset far_launcher("assets/sounds/armas/rpg_longe.wav", [] { return far_shot(kFarRocket); });
const Asset quiet("assets/sounds/armas/awm_ouro.wav", silenced);
const Asset launcher("assets/sounds/armas/rpg.wav", rocket);
const Asset scope("assets/sounds/armas/luneta_zoom.wav", scope_click);

}  // namespace
}  // namespace standin
