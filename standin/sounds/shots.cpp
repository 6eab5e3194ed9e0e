#include <array>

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
    int voice;      // by which one tells it from the others
};

constexpr Shot kShots[] = {
    // name       width crack bright  gas bark thump fall action tail  wet   s    dB   weight voice
    {"ak47", 0.85, 0.80, 10500, 105, 420, 80, 20, 0.10, 0.85, 0.20, 0.95, -15.0, 0.5, 5},
    {"m4a1", 0.50, 1.20, 15000, 190, 900, 95, 25, 0.09, 0.75, 0.16, 0.80, -13.2, 0.5, 18},
    {"scar", 1.05, 0.95, 12500, 120, 290, 70, 17, 0.10, 0.95, 0.22, 1.05, -13.5, 0.6, 0},
    {"ump45", 0.80, 0.35, 5600, 130, 360, 78, 26, 0.14, 0.55, 0.12, 0.65, -14.5, 1.1, 8},
    {"mp5", 0.40, 0.65, 9500, 210, 1050, 84, 32, 0.13, 0.50, 0.09, 0.60, -15.2, 1.0, 3},
    {"shotgun", 1.60, 0.55, 8000, 95, 250, 60, 13, 0.00, 1.00, 0.24, 1.10, -14.0, 0.8, 13},
    {"benelli", 1.25, 0.80, 11500, 110, 540, 64, 15, 0.08, 0.95, 0.20, 1.00, -14.0, 0.6, 5},
    {"awm", 1.10, 1.40, 15000, 95, 680, 50, 9, 0.00, 1.50, 0.46, 1.20, -14.0, 0.6, 7},
    {"barrett", 1.30, 1.30, 12000, 85, 300, 42, 7, 0.06, 1.60, 0.52, 1.20, -13.0, 0.45, 10},
    {"groza", 0.62, 0.60, 7500, 150, 640, 82, 21, 0.10, 0.70, 0.15, 0.80, -13.8, 0.5, 16},
    {"rambo", 0.95, 0.85, 11000, 125, 330, 68, 15, 0.20, 0.90, 0.20, 1.00, -13.5, 0.7, 3},
    {"pistola", 0.35, 0.80, 11000, 220, 1150, 86, 30, 0.08, 0.55, 0.12, 0.60, -14.5, 0.9, 1},
    {"magnum", 1.00, 1.05, 12500, 110, 780, 75, 16, 0.00, 0.95, 0.26, 1.00, -13.5, 0.7, 9},
};

uint64_t seed_of(std::string_view name) {
    uint64_t seed = 7;
    for (char letter : name) seed = seed * 131 + uint64_t(letter);
    return seed;
}

// The order in which an ear meets them: pressure jump, crack, hissing gas, bark, thump, bolt, the place's
// answer.
Sound shot(const Shot& g) {
    Rng rng(seed_of(g.name));
    Signal s(samples(0.5));
    blast(s, 0, g.width / 1000, 1.3);
    blast(s, 0.0021 + g.width / 1000, g.width / 700, -0.45);  // off the ground
    mix(s, shaped(high_pass(noise(rng, 0.03), 2600), 0.0001, 450), 0, 1.9 * g.crack);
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
    // Walls and trees near by answer one after the other.
    const Signal dry = s;
    const double spread = rng.real(0.75, 1.35);
    for (auto [at, hz, gain] : {std::array{0.035, 4000.0, 0.2}, {0.09, 2600.0, 0.15}, {0.16, 1500.0, 0.12}})
        mix(s, low_pass(dry, hz), at * spread, gain * (0.7 + g.wet));
    Place field{seed_of(g.name) + 1, g.tail * 1.7, g.bright * 0.42, 0.011, 0.24, 14, g.wet * 2};
    return finished(voiced(in_place(s, field, g.seconds), g.voice, 5), g.seconds, g.level);
}

// [dB] by which the far shot is louder to the ear, in the open or behind a wall.
double louder_than(const Sound& near, const Sound& far) {
    constexpr double kWall = 750;  // hertz that come through
    const Signal n = signal_of(near), f = signal_of(far);
    return std::max(a_loudness(f) - a_loudness(n),
                    a_loudness(low_pass(f, kWall)) - a_loudness(low_pass(n, kWall)));
}

// From 55 m on: the air has taken the highs, the land answers. The game plays this 6 dB louder than the near shot, and
// whoever walks away must hear the gun get softer there too.
Bytes far_shot(const Shot& g, const Sound& near) {
    constexpr double kPlayedLouder = 6, kSofter = 1;  // [dB]
    Rng rng(seed_of(g.name) + 5);
    Signal s(samples(0.5));
    double dull = 1900 + g.bright * 0.09;
    mix(s, shaped(low_pass(noise(rng, 0.3), dull), 0.007, g.gas * 0.55), 0, 2.2);
    mix(s, shaped(band_pass(noise(rng, 0.35), g.bark * 0.8, 0.9), 0.01, g.gas * 0.4), 0.002, 2.4);
    thump(s, 0.004, g.thump * 2.2, g.thump, 40, 0.6, g.thump_fall);
    Place land{seed_of(g.name) + 6, 1.5 + g.tail * 0.5, dull, 0.06, 0.55, 9, 0.5 + g.wet};
    double seconds = 1.05 + g.tail * 0.3;
    s = voiced(low_pass(in_place(s, land, seconds), 3500), g.voice, 7, 50, 2600);
    Sound far = finished(std::move(s), seconds, g.level - 2);
    louder(far, -louder_than(near, far) - kPlayedLouder - kSofter);
    return write_wav(far);
}

// Only a thud, the bolt and a hiss leave the silencer.
Sound silenced() {
    Rng rng(77);
    Signal s(samples(0.6));
    blast(s, 0, 0.0011, 0.55);
    mix(s, shaped(low_pass(noise(rng, 0.12), 900), 0.0006, 42), 0, 2.4);
    mix(s, shaped(closing(noise(rng, 0.5), 6500, 2400, 9), 0.003, 15), 0.001, 0.42);
    thump(s, 0.0005, 420, 190, 70, 0.7, 48);
    strike(s, rng, 0.004, 0.09, {1400, 7500, 14, 70, 0.5, 0.3});
    Place field{78, 0.5, 2600, 0.014, 0.12, 8, 0.05};
    return finished(in_place(s, field, 0.7), 0.7, -13);
}

// A bang out of the tube, then the motor tears away.
Sound rocket() {
    Rng rng(79);
    Signal s(samples(1.2));
    blast(s, 0, 0.0022, 1.2);
    mix(s, shaped(closing(noise(rng, 0.4), 7000, 500, 30), 0.0006, 18), 0, 2.0);
    thump(s, 0.001, 130, 45, 40, 1.1, 8);
    Signal motor = closing(noise(rng, 1.15), 9500, 900, 2.6);
    mix(s, swelled(std::move(motor), 0.09, 0.95), 0.03, 2.1);
    mix(s, swelled(band_pass(noise(rng, 1.1), 190, 1.2), 0.1, 0.9), 0.03, 3.2);
    Place field{80, 1.1, 3800, 0.012, 0.2, 10, 0.25};
    return finished(in_place(s, field, 1.2), 1.2, -9);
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
        for (const Shot& g : kShots) {
            const std::string path = "assets/sounds/armas/" + std::string(g.name);
            Asset(path + ".wav", [&g] { return write_wav(shot(g)); });
            Asset(path + "_longe.wav", [&g] { return far_shot(g, shot(g)); });
        }
    }
} shots;
constexpr Shot kFarSilenced{"awm_ouro", 0.4, 0, 2500, 160, 420, 170, 45, 0, 0.4, 0.05, 0.7, -18, 0.5, 17};
constexpr Shot kFarRocket{"rpg", 2.2, 0.4, 6500, 18, 210, 45, 8, 0, 1.3, 0.4, 1.2, -12, 0.5, 0};
const Asset far_quiet("assets/sounds/armas/awm_ouro_longe.wav",
                      [] { return far_shot(kFarSilenced, silenced()); });
const Asset far_launcher("assets/sounds/armas/rpg_longe.wav", [] { return far_shot(kFarRocket, rocket()); });
const Asset quiet("assets/sounds/armas/awm_ouro.wav", [] { return write_wav(silenced()); });
const Asset launcher("assets/sounds/armas/rpg.wav", [] { return write_wav(rocket()); });
const Asset scope("assets/sounds/armas/luneta_zoom.wav", scope_click);

}  // namespace
}  // namespace standin
