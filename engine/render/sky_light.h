#pragma once
// Image-based lighting, the sky as a light: a cube of pictures that get rougher from level to level. It
// follows the weather a side a frame.
#include "engine/render/graphics_card.h"
#include "engine/render/view_frame.h"

namespace engine {

class SkyLight {
public:
    explicit SkyLight(GraphicsCard& card) : card_(card) {}
    void prepare(ViewFrame& view, bool at_once);  // before the view is drawn; fills its block
    bool lights(const Environment& air) const;    // false until its sky has been drawn
    void shine(ViewFrame& view) const;            // on another view, as it is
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
        light_[2];  // what is seen, and the light made of it; one is in use, one in the making
    gl::Frame frame_;
    int side_ = 0, levels_ = 0, step_ = 0, shown_ = 0;
    bool has_light_ = false, in_the_making_ = false;
    const Material *of_ = nullptr, *made_of_ = nullptr;  // the second: the light in use
    int64_t revision_ = -1;
    Vec3 sun_{0};
    gl::Stream parameters_{GL_UNIFORM_BUFFER};
};

}  // namespace engine
