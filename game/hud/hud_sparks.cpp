// Sparks that rise over the screen, each on a track of its own.
#include <cmath>

#include "game/hud/hud_paint.h"

namespace game {

void draw_plaxens(const HudPaint& hud, float clock) {
    auto fract = [](float v) { return v - std::floor(v); };
    for (int n = 0; n < 26; ++n) {
        const float i = float(n);
        const float seed = fract(std::sin(12.9898f * i) * 43758.5453f);
        const float speed = 0.25f + 0.5f * fract(std::sin(78.233f * i) * 12345.678f);
        const float risen = fract(clock * speed + 7 * seed);
        const Vec2 at((seed + 0.03f * std::sin(1.3f * clock + i)) * hud.w, hud.h * (1.05f - 1.1f * risen));
        hud.p.disc(at, (2 + 2.5f * seed) * hud.s,
                   {1, 0.55f + 0.3f * seed, 0.15f, 0.9f * std::sin(kPi * risen)});
    }
}

}  // namespace game
