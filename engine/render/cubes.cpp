/*
 * Makes cube textures of half floats and fills the sides of one cube by filtering another.
 * mirror() and light_on_plane() draw into whatever target is bound, so the caller binds the side
 * first; they differ only in the form they hand to the same sheet.
 */
#include "engine/render/cubes.h"

#include <algorithm>

namespace engine::cube {

namespace {

void smooth(GLenum kind) {
    glTexParameteri(kind, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(kind, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

void filter(GraphicsCard& card, gl::Texture& cube, int side, Vec4 form) {
    card.sheet("sky_filter")
        .picture("source", cube.get(), GL_TEXTURE_CUBE_MAP)
        .set("ways", ways(side))
        .set("form", form)
        .draw();
}

}  // namespace

// Side 0 faces +X, with -Z to its right and -Y as its up, as GL lays out cube maps.
Mat4 ways(int side) {
    const Vec3 x[6] = {{0, 0, -1}, {0, 0, 1}, {1, 0, 0}, {1, 0, 0}, {1, 0, 0}, {-1, 0, 0}};
    const Vec3 y[6] = {{0, -1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}, {0, -1, 0}, {0, -1, 0}};
    const Vec3 z[6] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
    return {Vec4(x[side], 0), Vec4(y[side], 0), Vec4(z[side], 0), Vec4(0)};
}

void shape(gl::Texture& cube, int texels, int levels) {
    // Storage made by glTexStorage can't change its size, so a new shape needs a new texture.
    cube.reset();
    glBindTexture(GL_TEXTURE_CUBE_MAP, cube.get());
    glTexStorage2D(GL_TEXTURE_CUBE_MAP, levels, GL_RGBA16F, texels, texels);
    smooth(GL_TEXTURE_CUBE_MAP);
}

void shape_array(gl::Texture& cubes, int count, int texels, int levels) {
    cubes.reset();
    glBindTexture(GL_TEXTURE_CUBE_MAP_ARRAY, cubes.get());
    glTexStorage3D(GL_TEXTURE_CUBE_MAP_ARRAY, levels, GL_RGBA16F, texels, texels, 6 * count);
    smooth(GL_TEXTURE_CUBE_MAP_ARRAY);
}

void mirror(GraphicsCard& card, gl::Texture& cube, int texels, int side, float rough) {
    // The level rises with roughness: 256 texels and roughness 0.5 give log2(7.4), about 2.9. The
    // cap is the level whose sides are 8 texels wide.
    const float size = float(texels),
                level = std::min(std::log2(1 + rough * rough * size / 10), std::log2(size / 8));
    filter(card, cube, side, {std::max(rough, 0.02f), 0, level, rough > 0 ? 24 : 1});
}

void light_on_plane(GraphicsCard& card, gl::Texture& cube, int texels, int side) {
    filter(card, cube, side, {1, 1, std::log2(float(texels) / 8), 64});
}

}  // namespace engine::cube
