#pragma once
#include "engine/tree/game.h"

namespace game {

// A random number for what changes no world: effects, pitches, spread, sway. Worlds are built with their own Rng.
inline float luck(float from, float to) {
    return float(engine::Game::current().fx_rng.real(double(from), double(to)));
}

}  // namespace game
