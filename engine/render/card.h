#pragma once
// What all stages of drawing share.
#include "engine/render/materials.h"
#include "engine/render/meshes.h"
#include "engine/render/programs.h"
#include "engine/render/textures.h"
#include "engine/render/view_block.h"

namespace engine {

struct Card {
    explicit Card(RenderKind kind);

    // Draws one triangle over the target that is bound, with a program of Programs::pass().
    void cover(const Program& program);
    void bind(int unit, GLenum target, GLuint texture);

    RenderKind kind;
    Programs programs;
    Textures textures;
    Meshes meshes;
    MaterialStore materials{textures};
    MapValues map_values;
    FrameStats stats;

private:
    gl::Array nothing_;
};

}  // namespace engine
