#include "game/hud/paint_ahead.h"

#include "engine/scene/graphics.h"
#include "engine/ui/control.h"

namespace game {

void paint_ahead(engine::Control& screen) {
    if (!engine::Graphics::has_display()) return;
    screen.set_visible(true);
    screen.ui()->arrange();
    engine::Strokes unseen;
    engine::Painter painter(unseen);
    screen.paint(painter);
    for (engine::Control* it : screen.find_all<engine::Control>()) it->paint(painter);
    screen.set_visible(false);
}

}  // namespace game
