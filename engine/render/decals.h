#pragma once
// Pictures laid onto whatever stands in their boxes. They become part of the surface before it is lit, so they need
// no mesh, and hundreds cost little: each cluster of the view has its own list of them.
#include <array>
#include <memory>
#include <vector>

#include "engine/render/graphics_card.h"
#include "engine/render/view_frame.h"

namespace engine {

class Decals {
public:
    explicit Decals(GraphicsCard& card) : card_(card) {}

    struct Laid {
        Vec3 place;  // relative to the eye
        float radius;
        std::array<Vec4, 6> texels;  // as decals.glsl reads them
    };
    const std::vector<Laid>& collect(const ViewFrame& view);
    void bind();

private:
    static constexpr int kSide = 256, kLayers = 40;
    float layer_of(const TexturePtr& texture);  // -1 for none

    GraphicsCard& card_;
    gl::Texture pictures_;  // all in one, a layer each
    struct Layer {
        std::weak_ptr<Texture> owner;
        int64_t revision = -1;
    };
    std::array<Layer, kLayers> layers_;
    bool told_ = false;  // the log has already said that there are too many
    std::vector<Laid> laid_;
};

}  // namespace engine
