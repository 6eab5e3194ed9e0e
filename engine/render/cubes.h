#pragma once
// Cubes of pictures that get rougher from level to level: what surfaces mirror.
#include "engine/render/graphics_card.h"

namespace engine::cube {

// From the corners of a side to directions, as the card numbers the sides: to the right, up and ahead.
Mat4 ways(int side);

void shape(gl::Texture& cube, int texels, int levels);
void shape_array(gl::Texture& cubes, int count, int texels, int levels);

// Fills the target that is bound, a side of another cube, with what a surface of that roughness mirrors of this
// cube.
void mirror(GraphicsCard& card, gl::Texture& cube, int texels, int side, float rough);
// The same for a surface without any gloss, which light reaches from everywhere.
void light_on_plane(GraphicsCard& card, gl::Texture& cube, int texels, int side);

}  // namespace engine::cube
