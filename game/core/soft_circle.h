#pragma once
#include "engine/data/image.h"
#include "engine/tree/placed.h"

namespace game {

// A white dot that fades toward its rim, for all kinds of particles; made once a run.
const engine::TexturePtr& soft_circle();

// A soft dark spot under a soldier: with only the shadows of lamps a soldier seems to float.
void add_ground_spot(engine::Placed& under);

}  // namespace game
