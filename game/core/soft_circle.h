#pragma once
#include "engine/data/image.h"
#include "engine/tree/placed.h"

namespace game {

// A white dot that fades to its rim, for all kinds of particles; one for the whole run.
const engine::TexturePtr& soft_circle();

// A soft dark spot where somebody stands: with the shadows of lamps alone he would seem to float.
void add_ground_spot(engine::Placed& under);

}  // namespace game
