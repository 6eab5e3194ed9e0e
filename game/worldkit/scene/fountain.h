#pragma once
// The fountain of the central village: one model whose nodes tell by their names what they are made of.
#include "game/worldkit/scene/built_map.h"

namespace game {

// Fits it to its place, gives stone and water their looks, and lets the water run while a camera is near.
void dress_fountain(Placed& fountain, const Model& model, Vec3 foot);

}  // namespace game
