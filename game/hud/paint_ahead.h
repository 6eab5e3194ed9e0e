#pragma once

namespace engine {
class Control;
}

namespace game {

// Letters are made when they are first painted. A hidden screen that will open in a fight is painted once before,
// unseen, so that opening it holds up no frame.
void paint_ahead(engine::Control& screen);

}  // namespace game
