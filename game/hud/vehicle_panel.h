#pragma once
// What the player reads at the wheel.
#include <string>

#include "game/hud/hud_paint.h"

namespace game {

class Player;

struct VehicleView {
    bool driving = false;
    int kmh = 0;
    std::string name;
    float health = 1;  // share
    bool lights = false;
};
void fill(VehicleView& view, const Player& player);
void draw_vehicle(const HudPaint& hud, const VehicleView& vehicle);

}  // namespace game
