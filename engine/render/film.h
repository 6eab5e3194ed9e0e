#pragma once
// Post-processing, from the light of a view to the finished picture: samples, glow (bloom), exposure, tone mapping,
// the film's curve, edges, size, lens.
#include "engine/render/graphics_card.h"
#include "engine/render/targets.h"
#include "engine/render/view_frame.h"

namespace engine {

class Film {  // one for each view, since each has its own exposure
public:
    // Makes light of one sample a pixel out of several, ready for the steps that still read it.
    Target& resolve(GraphicsCard& card, Target& scene);
    // For temporal antialiasing: shifts the view by a part of a pixel, and blends with the pictures before.
    void shift(ViewFrame& view);
    Target& blend(GraphicsCard& card, const ViewFrame& view, Target& light, GLuint depth);
    // The picture before this one, for surfaces that mirror it; keep_light() keeps it.
    GLuint last_light() { return mirrored_.color(); }
    void keep_light(GraphicsCard& card, Target& light);
    // Into the frame `to`, as large as `size`.
    void develop(GraphicsCard& card, const ViewFrame& view, Target& light, GLuint depth, GLuint to,
                 IVec2 size, double seconds);

private:
    void make_glow(GraphicsCard& card, const ViewFrame& view, Target& light);
    void get_used_to(GraphicsCard& card, const ViewFrame& view, Target& light, GLuint depth, double seconds);

    void look_through(GraphicsCard& card, const MaterialPtr& lens, GLuint from, bool blurs);

    static constexpr int kGlowLevels = 6;
    Target single_, glow_[kGlowLevels], metered_, used_to_[2], steps_[4];
    Target past_[2], mirrored_;
    Mat4 last_to_clip_{1};
    Vec3 last_eye_{0};
    Vec2 shift_{0};  // [pixels]
    int past_now_ = 0, shifts_ = 0;
    bool has_past_ = false;
    int now_ = 0;
    Vec3 from_{0}, speed_{0};  // where the camera was, [m/s]
    bool first_ = true;
    double last_ = 0;
    gl::Stream lens_{GL_UNIFORM_BUFFER};
};

}  // namespace engine
