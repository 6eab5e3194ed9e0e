// The library's sounds made in code.
#include "game/core/sound/made_sounds.h"
#include "game/core/sound/sfx.h"

namespace game {

SoundPtr Sfx::crack() {
    return made_sound("crack", [] {
        constexpr double kBoom = 0.0012;  // [s]
        WhiteNoise noise;
        double high = 0, before = 0;
        auto value = [&](double t) {
            double x = noise();
            high = 0.86 * (high + x - std::exchange(before, x));
            double tail = high * 0.5 * std::exp(-28 * t) * (0.6 + 0.4 * wave(37, t));
            return (t < kBoom ? 1 - 2 * t / kBoom : 0) + tail;
        };
        return one_shot(samples_of(0.18, 30000, value, 44100), 44100);
    });
}

SoundPtr Sfx::ear_ring() {
    return made_sound("ear_ring", [] {
        return one_shot(samples_of(3, 26000, [](double t) {
            double beating = wave(3400, t) + 0.5 * wave(3412, t);
            return 0.6 * beating * std::exp(-1.4 * t) * std::min(t / 0.05, 1.0);
        }));
    });
}

SoundPtr Sfx::heartbeat() {
    return made_sound("heartbeat", [] {
        return looped(make_wav(samples_of(1, 30000, [](double t) {
            auto beat = [t](double at, double weight) {
                double d = t - at;
                return d < 0 ? 0 : weight * wave(58 - 60 * d, d) * std::exp(-16 * d);
            };
            return beat(0, 1) + beat(0.26, 0.7);
        })));
    });
}

SoundPtr Sfx::engine(std::string_view kind) {
    bool heavy = kind == "carga";
    return made_sound(heavy ? "engine_carga" : "engine_drop", [=] {
        double blades = heavy ? 46 : 71, beat = heavy ? 0.75 : 1.25, whine = heavy ? 1250 : 1900;  // [Hz]
        WhiteNoise noise;
        Smooth a, c;
        auto value = [&](double t) {
            double air = c(a(noise(), 0.12), 0.25);
            double prop = 0;
            for (int h = 1; h <= 6; ++h) prop += std::sin(2 * M_PI * blades * t * h + 0.7 * h) / h;
            double swell = 0.8 + 0.2 * wave(beat, t);
            double turbine = 0.05 * wave(whine, t) + 0.025 * wave(1.5 * whine, t);
            return 0.8 * (0.32 * prop * swell + 0.9 * air + turbine);
        };
        return closed_loop(samples_of(4, 30000, value, kSoundRate, kSeam));
    });
}

SoundPtr Sfx::chute_flutter() {
    return made_sound("chute_flutter", [] {
        WhiteNoise noise;
        Smooth a, c;
        auto value = [&](double t) {
            double air = a(noise(), 0.3);
            double dull = c(air, 0.5);
            double flap = std::max(std::sin(2 * M_PI * 9 * t + 2 * wave(4 / 3.0, t)), 0.0);
            return (air - dull) * (0.25 + 1.3 * std::pow(flap, 6)) + 0.35 * air;
        };
        return closed_loop(samples_of(3, 26000, value, kSoundRate, kSeam));
    });
}

SoundPtr Sfx::chute_open() {
    return made_sound("chute_open", [] {
        WhiteNoise noise;
        Smooth a;
        return one_shot(samples_of(0.9, 28000, [&](double t) {
            double air = a(noise(), 0.18);
            double snap = noise() * std::exp(-60 * t);
            double fill = 2.2 * air * std::sin(std::min(t / 0.6, 1.0) * M_PI) +
                          0.5 * wave(60 + 40 * t, t) * std::exp(-6 * t);
            return 0.7 * snap + fill;
        }));
    });
}

SoundPtr Sfx::splash() {
    return made_sound("splash", [] {
        WhiteNoise noise;
        Smooth a;
        double bubble = 0;
        return one_shot(samples_of(0.55, 26000, [&](double t) {
            double water = a(noise(), 0.35);
            if (noise.luck() < 0.004) bubble = 0.4 + 0.6 * noise.luck();
            bubble *= 0.996;
            double drop = 0.3 * bubble * wave(900 + 600 * std::sin(40 * t), t);
            double rise = std::sin(std::min(t / 0.04, 1.0) * M_PI / 2);
            return 1.2 * water * std::exp(-7 * t) * rise + drop * std::exp(-3 * t);
        }));
    });
}

}  // namespace game
