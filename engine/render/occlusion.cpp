#include "engine/render/occlusion.h"

namespace engine {

void Occlusion::take_depth(Target& scene) {
    depth_.shape((scene.size() + 1) / 2, GL_R32F, 0);
    depth_.bind();
    bool many = scene.samples() > 1;
    card_.sheet("take_depth", many ? "#define MANY_SAMPLES\n" : "").picture("depths", scene.depth(), many ? GL_TEXTURE_2D_MULTISAMPLE : GL_TEXTURE_2D).draw();
}

void Occlusion::draw(const ViewFrame& view) {
    constexpr Vec2 effort[] = {{1, 3}, {1, 5}, {2, 5}, {3, 6}};  // slices and steps by quality
    const Environment& air = view.air;
    Vec2 wanted = effort[std::clamp(view.scene.options.occlusion_quality, 0, 3)];
    Vec4 form(air.occlusion_radius, air.occlusion_strength * 0.7f, wanted.x, wanted.y);
    Vec4 slopes(1 / view.projection[0][0], 1 / view.projection[1][1], 0, 0);
    rough_.shape(depth_.size(), GL_RG16F, 0);
    rough_.bind();
    card_.sheet("occlusion").picture("depths", depth_.color()).set("form", form).set("slopes", slopes).draw();
    soft_.shape(depth_.size(), GL_RG16F, 0);
    for (auto [from, to] : {std::pair(&rough_, &soft_), std::pair(&soft_, &rough_)}) {
        to->bind();
        card_.sheet("occlusion_soft").picture("rough", from->color()).draw();
    }
}

}  // namespace engine
