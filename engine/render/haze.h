#pragma once
// Volumetric fog: beams of the sun and of lamps, and banks of fog. It is kept in a grid of places in front of the
// eye. Every surface takes from the grid what lies between, so that edges have no rim, and glass and smoke stand in
// the fog too.
#include "engine/render/graphics_card.h"
#include "engine/render/view_frame.h"

namespace engine {

class Haze {
public:
    explicit Haze(GraphicsCard& card) : card_(card) {}
    static bool wanted(const Environment& air) {
        return air.volumetric && !air.fog_hold && (air.volumetric_density > 0 || !air.fog_volumes.empty());
    }
    static void describe(ViewFrame& view);  // to be called before the view's block is written
    void fill(const ViewFrame& view);       // to be called while shadows, lamps and the sky's light are bound
    void bind();

private:
    static constexpr int kPixels = 12, kSlices = 56;  // pixels that a place of the grid covers
    GraphicsCard& card_;
    gl::Texture grid_;
    IVec2 size_{0};
};

}  // namespace engine
