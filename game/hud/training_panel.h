#pragma once
// On the training range: vitals, what the soldier is doing, and the keys.
#include "game/hud/panel.h"
#include "game/hud/vitals.h"

namespace game {

class TrainingPanel : public HudPanel {
public:
    VitalsView vitals;
    int kills = 0, headshots = 0;  // as the player's weapon has confirmed them
    float taken = 0;               // [pixels] at the top left that other texts take

    void fill(const Hud& hud) override;
    void draw(const HudPaint& hud) const override;
};

}  // namespace game
