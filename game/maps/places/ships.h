#pragma once
// Ships, whose bow looks toward +z.
#include "game/maps/places/site.h"

namespace game {

inline constexpr double ALDEIA_PISO = 0.7;  // [m] of the walkways over the marsh

struct Ship {
    double length = 0, width = 0;  // [m]
    Color hull = {};
    bool big() const { return length > 100; }
    double deck() const { return big() ? 4.5 : 2.2; }  // [m] over the middle of the tides
};
void _navio(const Site& s, const Ship& ship);

}  // namespace game
