#pragma once
// Ambient occlusion and global illumination in screen space: how much of its surroundings each point of the picture
// sees, and the light that near surfaces throw on it. Worked out from the depths and the picture before, at half the
// size.
#include "engine/render/graphics_card.h"
#include "engine/render/targets.h"
#include "engine/render/view_frame.h"

namespace engine {

class Occlusion {
public:
    explicit Occlusion(GraphicsCard& card) : card_(card) {}
    // The depths of the view in metres, at half size; also for soft edges and fog.
    void take_depth(Target& scene);
    void draw(const ViewFrame& view, GLuint last_light);  // 0: without the light of near surfaces
    GLuint depth() { return depth_.color(); }
    GLuint result() { return rough_.color(); }  // after it has been smoothed twice

private:
    GraphicsCard& card_;
    Target depth_, rough_, soft_;
};

}  // namespace engine
