#pragma once
// What stands highest round the camera, seen from above: rain and snow end there.
#include "engine/render/surfaces.h"
#include "engine/render/targets.h"
#include "engine/render/view_frame.h"

namespace engine {

class Roofs {
public:
    explicit Roofs(Card& card) : card_(card) {}
    void look(ViewFrame& view, Surfaces& surfaces, PosedSkins& skins);  // only where something falls
    void draw(Surfaces& surfaces);
    void bind();

private:
    static constexpr float kWide = 70, kHigh = 60;  // metres; as in particle_vertex.glsl
    static constexpr int kTexels = 512,
                         kFrames = 20;  // doors open and cars move: it is drawn again after so many

    Card& card_;
    Target map_;
    DrawList list_;
    size_t number_ = 0;
    bool wanted_ = false;
    int age_ = kFrames;
    Vec3 center_{kInfinity};
    ViewBlock block_;
    gl::Stream buffer_{GL_UNIFORM_BUFFER};
};

}  // namespace engine
