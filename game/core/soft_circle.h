#pragma once
#include "engine/data/image.h"

namespace game {

// A white dot that fades to its rim, for all kinds of particles; one for the whole run.
const engine::TexturePtr& soft_circle();

}  // namespace game
