#pragma once
// Puts the game together: its scenes, and the services that live beside them for the whole run.
#include "engine/tree/game.h"

namespace game {

void register_scenes(engine::Game& game);
void start_services(engine::Game& game);

}  // namespace game
