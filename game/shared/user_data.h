#pragma once
#include "engine/scene/graphics.h"
#include "engine/scene/window.h"

namespace game {

// Runs from the sources without a display, such as tools, leave nothing in the player's folder.
inline bool keeps_user_data() {
    return !engine::Machine::development_run() || engine::Graphics::has_display();
}

}  // namespace game
