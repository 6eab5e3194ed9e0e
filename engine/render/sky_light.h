#pragma once
// Image-based lighting, the sky as a light: a cube of pictures that get rougher from level to level. To follow the
// weather, one side is drawn anew in each frame.
#include "engine/render/graphics_card.h"
#include "engine/render/view_frame.h"

namespace engine {

class SkyLight {
public:
    explicit SkyLight(GraphicsCard& card) : card_(card) {}
    void prepare(ViewFrame& view, bool at_once);  // to be called before the view is drawn; fills its block
    bool lights(const Environment& air) const;    // false until the sky has been drawn
    void shine(ViewFrame& view) const;            // gives another view the light as it is now
    void draw_behind(const ViewFrame& view);      // the sky itself
    void bind();

private:
    void shape(int side);
    bool stale(const ViewFrame& view) const;
    void draw_side(const ViewFrame& view, int side);
    void filter(int level, int side);
    GraphicsCard::Sheet sheet_of(const MaterialPtr& sky);

    GraphicsCard& card_;
    gl::Texture sharp_,
        // The sky as it is seen, and the light made from it; one is in use, the other in the making.
        light_[2];
    gl::Frame frame_;
    int side_ = 0, levels_ = 0, step_ = 0, shown_ = 0;
    bool has_light_ = false, in_the_making_ = false;
    // The skies that they show; the second one belongs to the light in use. The next match's sky may have the address
    // of this one's.
    std::weak_ptr<Material> of_, made_of_;
    int64_t revision_ = -1;
    Vec3 sun_{0};
    gl::Stream parameters_{GL_UNIFORM_BUFFER};
};

}  // namespace engine
