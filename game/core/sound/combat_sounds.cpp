/*
 * Computes short fight sounds from decaying waves and smoothed noise. Each recipe goes through
 * made_sound under its own key, so it runs once and the result is shared; the kill mark looks for
 * a recording first.
 */
#include "game/core/sound/combat_sounds.h"

#include "engine/scene/resources.h"
#include "game/core/sound/made_sounds.h"

namespace game {
namespace {

// A thump and a bell; a headshot adds a high ring.
SoundPtr killmark(bool headshot) {
    WhiteNoise noise;
    Smooth a;
    return one_shot(samples_of(0.6, 26000, [&](double t) {
        double rough = a(noise(), 0.2);
        // The frequency argument falls from 120 to 66 in 0.6 s, but since the phase is f times t,
        // the pitch heard falls twice as fast, to 12 Hz.
        double thump = 0.8 * wave(120 - 90 * t, t) * std::exp(-18 * t) + 0.5 * rough * std::exp(-40 * t);
        double ding = 0.32 * std::exp(-7 * t) * (wave(988, t) + 0.5 * wave(1976, t) + 0.25 * wave(2964, t));
        // The headshot's ring has its own clock and sets in 60 ms late, so that its decay starts
        // from full strength.
        double u = t - 0.06;
        if (!headshot || u < 0) return thump + ding;
        return thump + ding + 0.3 * std::exp(-9 * u) * (wave(2637, u) + 0.4 * wave(5274, u));
    }));
}

SoundPtr boom() {
    WhiteNoise noise;
    Smooth a, b;
    return one_shot(samples_of(1.5, 32000, [&](double t) {
        double rough = a(noise(), 0.18);
        double dull = b(rough, 0.3);
        double thump = wave(48 - 12 * t, t) * std::exp(-4.5 * t);
        return 2.2 * dull * std::exp(-3.2 * t) + 0.8 * thump + 0.5 * rough * std::exp(-25 * t);
    }));
}

SoundPtr tick() {
    return one_shot(samples_of(0.06, 26000, [](double t) { return wave(1800, t) * std::exp(-60 * t); }));
}

}  // namespace

SoundPtr CombatSounds::make_wav(std::vector<int16_t> samples, int rate) {
    // Without the qualifier the member would call itself.
    return game::make_wav(std::move(samples), rate);
}

SoundPtr CombatSounds::killmark_sound(bool headshot) {
    const char* recorded = headshot ? "assets/sounds/abate/abate_cabeca" : "assets/sounds/abate/abate";
    if (SoundPtr sound = load_sound(recorded)) return sound;
    // Two keys, since a shared one would return whichever sound was made first for both cases.
    return made_sound(headshot ? "_mark_head" : "_mark", [=] { return killmark(headshot); });
}

SoundPtr CombatSounds::boom_sound() { return made_sound("_boom", boom); }

SoundPtr CombatSounds::tick_sound() { return made_sound("_tick", tick); }

}  // namespace game
