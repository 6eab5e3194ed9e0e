#pragma once
#include "engine/tree/game.h"

namespace tools {

void register_scenes(engine::Game& game);  // the gallery's and the game's
void start_services(engine::Game& game);   // what lives beside the scenes, as in the game itself

}  // namespace tools
