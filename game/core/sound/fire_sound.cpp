/*
 * Mixes a twice smoothed, slowly swelling roar with random crackles and closes it into a loop.
 */
#include "game/core/sound/fire_sound.h"

#include "game/core/sound/made_sounds.h"

namespace game {

SoundPtr fire_sound() {
    return made_sound("fire", [] {
        WhiteNoise noise;
        Smooth low, lower;
        double pop = 0;
        return closed_loop(samples_of(
            3, 20000,
            [&](double t) {
                const double roar = lower(low(noise(), 0.06), 0.1);
                // Starts about 20 pops a second (0.0009 * 22050); each halves in some 86 samples,
                // or 4 ms.
                if (noise.luck() < 0.0009) pop = 0.5 + 0.5 * noise.luck();
                pop *= 0.992;
                return roar * 1.6 * (0.8 + 0.2 * std::sin(3.1 * t)) + noise() * pop * 0.6;
            },
            kSoundRate, kSeam));
    });
}

}  // namespace game
