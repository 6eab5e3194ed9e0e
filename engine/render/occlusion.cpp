/*
 * Measures occlusion from the depths at half size and smooths it twice. take_depth() has to run
 * before draw(), which takes both its size and its depths from depth_. With the last picture's
 * light given, the same steps also carry the light of near surfaces.
 */
#include "engine/render/occlusion.h"

namespace engine {

void Occlusion::take_depth(Target& scene) {
    // Rounds up, so that an odd row or column is kept: 1921 x 1080 becomes 961 x 540.
    depth_.shape((scene.size() + 1) / 2, GL_R32F, 0);
    depth_.bind();
    bool many = scene.samples() > 1;
    card_.sheet("take_depth", many ? "#define MANY_SAMPLES\n" : "")
        .picture("depths", scene.depth(), many ? GL_TEXTURE_2D_MULTISAMPLE : GL_TEXTURE_2D)
        .draw();
}

void Occlusion::draw(const ViewFrame& view, GLuint last_light) {
    constexpr Vec2 effort[] = {{1, 3}, {1, 5}, {2, 5}, {3, 6}};  // slices and steps by quality
    const Environment& air = view.air;
    Vec2 wanted = effort[std::clamp(view.graphics.options.occlusion_quality, 0, 3)];
    Vec4 form(air.occlusion_radius, air.occlusion ? air.occlusion_strength * 0.7f : 0, wanted.x, wanted.y);
    // Turns places in the picture into slopes of the view ray; at 90 degrees the factor is 1.
    Vec4 slopes(1 / view.projection[0][0], 1 / view.projection[1][1], 0, 0);
    const char* defines = last_light ? "#define BOUNCES\n" : "";
    for (Target* it : {&soft_, &rough_}) it->shape(depth_.size(), last_light ? GL_RGBA16F : GL_RG16F, 0);
    rough_.bind();
    auto sheet = card_.sheet("occlusion", defines);
    if (last_light)
        sheet.picture("light", last_light)
            .set("bounces", air.global_illumination ? Vec4(12, 1.4f, 0, 0) : Vec4(4, 1, 0, 0));
    sheet.picture("depths", depth_.color()).set("form", form).set("slopes", slopes).draw();
    // From rough_ to soft_ and back, so the result ends in rough_, where result() looks.
    for (auto [from, to] : {std::pair(&rough_, &soft_), std::pair(&soft_, &rough_)}) {
        to->bind();
        auto mean = card_.sheet("occlusion_soft", defines);
        if (last_light) mean.picture("depths", depth_.color());
        mean.picture("rough", from->color()).draw();
    }
}

}  // namespace engine
