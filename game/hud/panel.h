#pragma once
// A part of the HUD that a mode adds:
//
//     hud.add_panel<BombPanel>();
//
// Like all panels it has a header and a source of its own: a record of what it shows; `fill`, which reads that from
// the game before a repaint; and `draw`, which paints the record and reads nothing else.
#include "game/hud/hud_paint.h"

namespace game {

class Hud;

class HudPanel {
public:
    virtual ~HudPanel() = default;
    virtual void fill(const Hud& hud) = 0;
    virtual void draw(const HudPaint& hud) const = 0;
};

}  // namespace game
