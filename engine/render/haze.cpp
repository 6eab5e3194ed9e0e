/*
 * Works out the fog for a grid of places in front of the eye with a compute program and leaves it
 * in a 3D texture. describe puts the form of the grid into the view's block, fill sizes the
 * texture and runs the program, and bind hands the texture to later drawing once a fill has given
 * it a size.
 */
#include "engine/render/haze.h"

#include <algorithm>

namespace engine {

void Haze::describe(ViewFrame& view) {
    view.block.haze_form = {1, std::max(view.air.volumetric_length, 1.0f), kSlices, 0};
}

void Haze::fill(const ViewFrame& view) {
    constexpr size_t kMost = 8;
    const Environment& air = view.air;
    std::vector<FogVolume> volumes = air.fog_volumes;
    if (volumes.size() > kMost) {  // the nearest
        // Takes the larger full width off the distance, so that a wide bank counts as near: one
        // 100 wide at 120 gives 20 and goes before one 10 wide at 40, which gives 30.
        auto far = [&](const FogVolume& v) {
            return glm::distance(v.center, view.place.origin) - std::max(v.size.x, v.size.z);
        };
        std::nth_element(volumes.begin(), volumes.begin() + kMost, volumes.end(),
                         [&](const FogVolume& a, const FogVolume& b) { return far(a) < far(b); });
        volumes.resize(kMost);
    }
    // Rounded up, so that a strip at the edge gets a place too: 1900 pixels give 159 places, not
    // 158.
    const IVec2 size = (view.size + kPixels - 1) / kPixels;
    if (std::exchange(size_, size) != size) {
        // Storage made by glTexStorage3D cannot change its size, so a new size needs a new
        // texture.
        grid_.reset();
        glBindTexture(GL_TEXTURE_3D, grid_.get());
        glTexStorage3D(GL_TEXTURE_3D, 1, GL_RGBA16F, size.x, size.y, kSlices);
        for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_3D, filter, GL_LINEAR);
        for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T, GL_TEXTURE_WRAP_R})
            glTexParameteri(GL_TEXTURE_3D, wrap, GL_CLAMP_TO_EDGE);
    }
    GraphicsCard::Sheet sheet(card_, card_.programs.compute("haze"));
    sheet.set("slopes", {1 / view.projection[0][0], 1 / view.projection[1][1], 0, 0})
        .set("form", {air.volumetric_density, 0, air.volumetric_anisotropy, 0})
        .set("tint", Vec4(light_of(air.volumetric_color), float(volumes.size())));
    for (size_t i = 0; i < volumes.size(); ++i) {
        const FogVolume& v = volumes[i];
        auto at = [&](const char* name) { return name + std::string("[") + std::to_string(i) + "]"; };
        sheet.set(at("volume_place").c_str(), Vec4(v.center - view.place.origin, v.density));
        sheet.set(at("volume_size").c_str(), Vec4(glm::max(v.size * 0.5f, Vec3(0.01f)), 0));
        sheet.set(at("volume_tint").c_str(), Vec4(light_of(v.albedo), 1));
    }
    // GL_TRUE binds all slices at once; otherwise the program could write only one.
    glBindImageTexture(0, grid_.get(), 0, GL_TRUE, 0, GL_WRITE_ONLY, GL_RGBA16F);
    constexpr int kGroup = 8;  // as in haze.glsl
    glDispatchCompute(GLuint((size.x + kGroup - 1) / kGroup), GLuint((size.y + kGroup - 1) / kGroup), 1);
    // Without the barrier, later texture reads might not see what the program wrote.
    glMemoryBarrier(GL_TEXTURE_FETCH_BARRIER_BIT);
}

void Haze::bind() {
    if (size_.x > 0) card_.bind(unit::haze, GL_TEXTURE_3D, grid_.get());
}

}  // namespace engine
