#include "game/core/sound/zona_sons.h"

#include "game/core/sound/made_sounds.h"

namespace game::zona_sons {

SoundPtr choque() {
    return made_sound("choque", [] {
        WhiteNoise noise(99);
        Smooth last;
        return one_shot(samples_of(0.32, 14000, [&](double t) {
            double mains = wave(120, t);
            double hum = 0.35 * ((mains > 0) - (mains < 0)) + 0.15 * wave(240, t);
            double crackle = noise();
            crackle *= noise.luck() < 0.08 ? 0.6 : 0.25;
            double envelope = (1 - t / 0.32) * std::min(t / 0.01, 1.0);
            return (hum + last(crackle, 0.6)) * envelope;
        }));
    });
}

SoundPtr respiracao() {
    return made_sound("respiracao", [] {
        WhiteNoise noise(7);
        Smooth air;
        return looped(make_wav(samples_of(3.2, 12000, [&](double t) {
            double in = t < 1.1 ? std::sin(std::min(t / 1.1, 1.0) * M_PI) : 0;
            double out = t > 1.3 && t < 2.7 ? std::sin(std::min((t - 1.3) / 1.4, 1.0) * M_PI) : 0;
            return 2.2 * air(noise(), in > 0 ? 0.12 : 0.07) * (0.9 * in + 1.1 * out);
        })));
    });
}

}  // namespace game::zona_sons
