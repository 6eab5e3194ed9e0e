#pragma once
// The strip of headings at the top, with the objective on it.
#include "game/hud/hud_paint.h"

namespace game {

class Player;

struct CompassView {
    float heading = 0;       // [degrees] from north over east
    bool objective = false;  // there is an objective
    float bearing = 0;       // [degrees] of the objective
    Color color{1, 0.85f, 0.3f, 1};
};
void fill(CompassView& view, const Player& player);
void draw_compass(const HudPaint& hud, const CompassView& compass, float alpha);

}  // namespace game
