#pragma once
// Where the things of a battle royale lie: a picture with a dot for each, coloured by kind, and what each place got.
#include <string>

namespace game {

class GameMode;

bool write_loot_map(const GameMode& match, const std::string& path);  // a PNG; prints the table

}  // namespace game
