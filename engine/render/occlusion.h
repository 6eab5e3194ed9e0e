#pragma once
// How much of the surroundings each point of the picture sees, from the depths alone, at half the size.
#include "engine/render/card.h"
#include "engine/render/targets.h"
#include "engine/render/view_frame.h"

namespace engine {

class Occlusion {
public:
    explicit Occlusion(Card& card) : card_(card) {}
    // The depths of the view in metres, at half size; also for soft edges and fog.
    void take_depth(Target& scene);
    void draw(const ViewFrame& view);
    GLuint depth() { return depth_.color(); }
    GLuint result() { return rough_.color(); }  // made soft twice, there and back

private:
    Card& card_;
    Target depth_, rough_, soft_;
};

}  // namespace engine
