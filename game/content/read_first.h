#pragma once
#include <string>

namespace game {

// For models that the player wants to see now: false while a worker reads the model, before everything that was
// asked for ahead. Ask again in the next frame. Also true for a model that does not exist, and without a display.
bool read_first(const std::string& model_file);

}  // namespace game
