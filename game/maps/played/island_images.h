#pragma once
// Reads the pictures that the island is built from, exactly as they stand in their files.
#include "game/maps/island/coast.h"

namespace game {

inline constexpr const char *COAST_MASK = "assets/mapa/costa_sdf.png", *FEAT_MASK = "assets/mapa/feicoes.png";

IslandImages read_island_images();

}  // namespace game
