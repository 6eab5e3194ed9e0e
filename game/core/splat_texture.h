#pragma once
#include "engine/data/image.h"

namespace game {

// A splash of blood, white with its shape in the alpha: for decals and for the edges of the screen.
const engine::TexturePtr& splat_texture();

}  // namespace game
