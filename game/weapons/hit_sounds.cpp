// Shots, steps and strokes that are computed, for those without a recording.
#include <cmath>

#include "game/core/sound/made_sounds.h"
#include "game/core/tables/weapon_data.h"
#include "game/weapons/hit_effects.h"

namespace game {

SoundPtr HitEffects::shot_sound(std::string_view weapon) {
    return made_sound("shot_" + std::string(weapon), [weapon] {
        const WeaponDef* def = WeaponData::DEFS.find(weapon);
        const ShotSound shot = def ? def->sound : ShotSound{};
        WhiteNoise noise;
        Smooth smooth;
        return one_shot(samples_of(double(shot.seconds), 32000, [&](double t) {
            return 0.9 * smooth(noise(), 0.35) * std::exp(-double(shot.decay) * t) +
                   0.7 * wave(double(shot.hertz), t) * std::exp(-1.3 * double(shot.decay) * t);
        }));
    });
}

SoundPtr HitEffects::step_sound() {
    return made_sound("_step", [] {
        WhiteNoise noise;
        Smooth smooth;
        return one_shot(samples_of(0.12, 20000, [&](double t) {
            return 1.6 * smooth(noise(), 0.25) * std::exp(-45 * t) + 0.5 * wave(90, t) * std::exp(-40 * t);
        }));
    });
}

SoundPtr HitEffects::knife_sound(std::string_view kind) {
    return made_sound("_knife_" + std::string(kind), [kind] {
        WhiteNoise noise;
        Smooth first, second;
        const double seconds = kind == "swing" ? 0.22 : kind == "flesh" ? 0.16 : 0.2;
        return one_shot(samples_of(seconds, 26000, [&](double t) {
            const double swell = std::sin(M_PI * t / seconds), w = noise();
            if (kind == "swing") {
                double n = first(w, 0.08 + 0.52 * swell);
                return 2.6 * (n - second(n, 0.5)) * swell;
            }
            if (kind == "flesh")
                return 2.2 * first(w, 0.12) * std::exp(-28 * t) + 0.6 * wave(110, t) * std::exp(-35 * t);
            return 0.4 * wave(2300, t) * std::exp(-30 * t) + 0.25 * wave(3400, t) * std::exp(-40 * t) +
                   0.5 * w * std::exp(-60 * t);
        }));
    });
}

}  // namespace game
