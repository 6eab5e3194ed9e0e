#include "engine/render/haze.h"

#include <algorithm>

namespace engine {

void Haze::draw(const ViewFrame& view, GLuint depths, Target& scene) {
    constexpr size_t kMost = 8;
    const Environment& air = view.air;
    std::vector<FogVolume> volumes = air.fog_volumes;
    if (volumes.size() > kMost) {  // the nearest
        auto far = [&](const FogVolume& v) {
            return glm::distance(v.center, view.place.origin) - std::max(v.size.x, v.size.z);
        };
        std::nth_element(volumes.begin(), volumes.begin() + kMost, volumes.end(),
                         [&](const FogVolume& a, const FogVolume& b) { return far(a) < far(b); });
        volumes.resize(kMost);
    }
    haze_.shape((view.size + 3) / 4, GL_RGBA16F, 0);
    haze_.bind();
    Card::Sheet sheet = card_.sheet("haze");
    sheet.picture("depths", depths)
        .set("slopes", {1 / view.projection[0][0], 1 / view.projection[1][1], 0, 0})
        .set("form", {air.volumetric_density, air.volumetric_length, air.volumetric_anisotropy, 24})
        .set("tint", Vec4(light_of(air.volumetric_color), float(volumes.size())));
    for (size_t i = 0; i < volumes.size(); ++i) {
        const FogVolume& v = volumes[i];
        auto at = [&](const char* name) { return name + std::string("[") + std::to_string(i) + "]"; };
        sheet.set(at("volume_place").c_str(), Vec4(v.center - view.place.origin, v.density));
        sheet.set(at("volume_size").c_str(), Vec4(glm::max(v.size * 0.5f, Vec3(0.01f)), 0));
        sheet.set(at("volume_tint").c_str(), Vec4(light_of(v.albedo), 1));
    }
    sheet.draw();

    scene.bind();
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_ONE, GL_SRC_ALPHA, GL_ZERO, GL_ONE);
    card_.sheet("haze_soft").picture("haze", haze_.color()).picture("depths", depths).draw();
    glDisable(GL_BLEND);
}

}  // namespace engine
