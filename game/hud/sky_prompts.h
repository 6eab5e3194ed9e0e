#pragma once
// Between the plane and the ground: how high he is, and which keys jump, open and cut.
#include "game/hud/hud_paint.h"
#include "game/shared/fighter.h"

namespace game {

class Player;

struct SkyView {
    SkyState state = SkyState::NONE;
    float height = 0;        // [m] above the ground
    bool chute_cut = false;  // he may open another
    bool can_open = false;   // on foot, in a long fall
    bool opening = false;    // the flight that shows the island: no key does anything yet
};
void fill(SkyView& view, const Player& player);
void draw_sky_prompts(const HudPaint& hud, const SkyView& sky);

}  // namespace game
