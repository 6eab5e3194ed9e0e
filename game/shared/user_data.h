#pragma once
#include "engine/scene/graphics.h"
#include "engine/scene/window.h"

namespace game {

// Of two games running on one machine only the first saves what its player does; or the last to save would overwrite
// the other.
inline bool another_game_keeps_data = false;

// Runs from the sources without a display, such as tools, leave nothing in the player's folder.
inline bool keeps_user_data() {
    return !another_game_keeps_data &&
           (!engine::Machine::development_run() || engine::Graphics::has_display());
}

}  // namespace game
