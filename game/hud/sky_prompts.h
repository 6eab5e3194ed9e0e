#pragma once
// What the player reads between the plane and the ground: the height, and which keys jump, open and cut the
// parachute.
#include "game/hud/hud_paint.h"
#include "game/shared/fighter.h"

namespace game {

class Player;

struct SkyView {
    SkyState state = SkyState::NONE;
    float height = 0;        // [m] above the ground
    bool chute_cut = false;  // the player has cut a parachute off, and may open another
    bool can_open = false;   // on foot, in a long fall: a parachute would open
    bool opening = false;    // the opening flight over the island runs: no key does anything yet
};
void fill(SkyView& view, const Player& player);
void draw_sky_prompts(const HudPaint& hud, const SkyView& sky);

}  // namespace game
