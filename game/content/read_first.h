#pragma once
#include <string>

namespace game {

// For models that the player wants to see now: false while a worker reads it, before all that was asked for ahead. Ask
// again in the next frame. True also where there is none, or nobody looks.
bool read_first(const std::string& model_file);

}  // namespace game
