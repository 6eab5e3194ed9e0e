#pragma once
// How often bots take a step, by their distance from the nearest person. In a crowded match they thin out
// earlier.
#include "engine/base/math.h"
#include "engine/tree/game.h"

namespace game {
using namespace engine;

struct BotPace {
    static constexpr int SCREEN_CHECK_TICKS = 12;
    // [m] within which a bot with thinned steps still aims and crouches finely
    static constexpr float SKEL_MOD_DIST = 35;
    static constexpr float SKEL_ANIM_DIST = 300;  // [m] within which it is animated at all
    struct Ring {
        float beyond2;  // [m²]
        int divisor;
    };
    static constexpr Ring RINGS[] = {{160000, 16}, {67600, 8}, {22500, 4}, {625, 2}};

    float lod_scale = 1;  // of the squared distances
    int _phase_seq = 0;
    bool steady = false;  // as many thoughts a frame on any machine, so that the same match comes out

    static BotPace& of_current() { return Game::current().state<BotPace>(); }
    int divisor(float distance2) const {
        for (const Ring& ring : RINGS)
            if (distance2 > ring.beyond2 * lod_scale) return ring.divisor;
        return 1;
    }
    // Sixteen bots in a row take their steps at different times.
    int next_phase() {
        const int phase = _phase_seq;
        _phase_seq = (phase + 7) % 16;
        return phase;
    }
    void adapt_to(int living) { lod_scale = lerp(1, 0.3f, clamp01(float(living - 30) / 50)); }
};

}  // namespace game
