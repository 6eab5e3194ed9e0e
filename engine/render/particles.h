#pragma once
// What the vertex program needs to know of an emitter.
#include "engine/render/graphics_card.h"
#include "engine/scene/particles.h"

namespace engine {

struct EmissionBlock {  // the twin of the block in shaders/engine/particle_vertex.glsl
    Vec4 time, run, source, direction, speed, acceleration, turn, size, flip, trail_form;
    Vec4 size_keys[4], color_times[2], color_keys[8], trail[Emitter::kTrail];
};

class Particles {
public:
    Particles();
    const MeshPtr& quad() const { return quad_; }
    // Binds the block of an emitter; false when none of its particles lives.
    bool bind(const Emitter& emitter, Vec3 eye);

private:
    MeshPtr quad_;
    gl::Stream buffer_{GL_UNIFORM_BUFFER};
};

}  // namespace engine
