#pragma once
#include <cstdint>

namespace game {

// Looks of a surface; the numbers are those of the material program "surface". The sound of a surface is a mark of
// bodies.
enum class Pattern : int8_t {
    by_color = -1,  // the pattern that belongs to this colour of the palette
    GRASS,
    CONCRETE,
    ASPHALT,
    PLASTER,
    WOOD,
    METAL,
    ROCK,
    DIRT,
    ROOF,
    BRICK,
    PAINT,
    ROAD,
    FOLIAGE,
    BARK,
    STONE,
    PAVING,
    AWNING,
    WALL_IN,
    FLOOR_WOOD,
    FLOOR_TILE,
    PITCH,
    CASTLE,
    SLATE,
    LAJE,
    PEDRA_CHAO,
    PLAIN = 99,
};

}  // namespace game
