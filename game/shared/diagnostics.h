#pragma once
// Objects of the performance tools that the settings service carries for the whole run. The program's start
// fills these in; an empty one makes nothing.
#include <functional>
#include <memory>

#include "engine/tree/object.h"

namespace game {

struct Diagnostics {
    using Maker = std::function<std::unique_ptr<engine::Object>()>;
    static inline Maker fps_overlay;  // shows the frame rate by the setting "show_fps"
    static inline Maker perf_guard;   // lowers settings where frames take too long
};

}  // namespace game
