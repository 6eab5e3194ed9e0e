#pragma once
// Puts the game together: its scenes, and the services that live beside them for the whole run.
#include <string>
#include <string_view>
#include <vector>

#include "engine/tree/game.h"

namespace game {

inline constexpr std::string_view LOGS = "logs";  // the folder among the player's files

// What every run of the game begins with: its words, folders, packs and scenes.
void begin(engine::Game& game, std::vector<std::string> arguments);
void register_scenes(engine::Game& game);
void start_services(engine::Game& game);
int serve(engine::Game& game);  // without a display, until it is told to end; returns its exit code

}  // namespace game
