#pragma once
#include "engine/scene/scene.h"
#include "engine/scene/window.h"

namespace game {

// Runs from the sources without a display, such as tools, leave nothing in the player's folder.
inline bool keeps_user_data() { return !engine::Machine::development_run() || engine::Scene::has_display(); }

}  // namespace game
