#pragma once
// Volumetric fog: beams of the sun and of lamps, and banks of fog.
#include "engine/render/card.h"
#include "engine/render/targets.h"
#include "engine/render/view_frame.h"

namespace engine {

class Haze {
public:
    explicit Haze(Card& card) : card_(card) {}
    static bool wanted(const Environment& air) {
        return air.volumetric && !air.fog_hold && (air.volumetric_density > 0 || !air.fog_volumes.empty());
    }
    // `depths` are metres at half the size. Draws over the scene.
    void draw(const ViewFrame& view, GLuint depths, Target& scene);

private:
    Card& card_;
    Target haze_;
};

}  // namespace engine
