#pragma once
#include "engine/scene/window.h"

namespace game {

// The game is played with the fingers: on phones, and on desktops that ask for it.
inline bool touch_wanted() {
    return engine::Machine::android || engine::Machine::variable_set("PLAXEN_TOQUE");
}

}  // namespace game
