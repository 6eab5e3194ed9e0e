#pragma once
// The highest things round the camera, seen from above: rain and snow end there, and nothing below gets wet or
// white. A third picture has only what is built: little of the sky's light comes under its roofs.
#include "engine/render/surfaces.h"
#include "engine/render/targets.h"
#include "engine/render/view_frame.h"

namespace engine {

class Roofs {
public:
    explicit Roofs(GraphicsCard& card) : card_(card) {}
    void look(ViewFrame& view, Surfaces& surfaces, PosedSkins& skins);  // for the view of the player
    void tell(ViewFrame& other) const;  // gives another view what is already known
    void draw(Surfaces& surfaces);
    void bind();

private:
    static constexpr float kHigh = 60;  // metres; as in roofs.glsl, and so are the next ones
    static constexpr int kTexels = 512, kNever = 1 << 20;
    struct Map {         // several lie side by side in one picture
        float wide;      // metres
        float smallest;  // [m] radius of what is drawn
        float moves;     // [m] until it is drawn again
        int lasts;       // [frames] after which it is drawn again: doors open and cars move
        Surfaces::For shows = Surfaces::For::shadow;
        int age = kNever;  // frames
        Vec3 center{kInfinity};
        bool wanted = false;
        size_t list = 0;
        ViewBlock block{};
    };
    void look_down(Map& map, ViewFrame& view, Surfaces& surfaces, PosedSkins& skins);

    GraphicsCard& card_;
    Target all_;
    DrawList list_;
    enum : uint8_t { fine, wide, houses };
    Map maps_[3] = {{70, 0.2f, 4, 20}, {280, 1.2f, 25, 200}, {240, 3, 12, 300, Surfaces::For::roofs}};
    const VisualWorld* of_ = nullptr;
    gl::Stream buffer_{GL_UNIFORM_BUFFER};
};

}  // namespace engine
