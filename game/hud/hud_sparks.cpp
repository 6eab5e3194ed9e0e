// Sparks of a fire that rise over the whole screen.
#include "engine/ui/sparks.h"
#include "game/hud/hud_paint.h"

namespace game {

void draw_plaxens(const HudPaint& hud, float clock) {
    Sparks sparks;
    sparks.count = 26;
    sparks.from = {0, 1.05f * hud.h, hud.w, 0};
    sparks.reach = 1.1f * hud.h;
    sparks.slowest = 0.25f * sparks.reach, sparks.fastest = 0.75f * sparks.reach;
    sparks.smallest = 2 * hud.s, sparks.largest = 4.5f * hud.s;
    sparks.sway = 0.03f * hud.w, sparks.sway_rate = 1.3f;
    const Color fire{1, 0.7f, 0.15f, 0};
    sparks.colors = {{0, fire},
                     {0.25f, fire.with_alpha(0.64f)},
                     {0.5f, fire.with_alpha(0.9f)},
                     {0.75f, fire.with_alpha(0.64f)},
                     {1, fire}};
    sparks.paint(hud.p, clock);
}

}  // namespace game
