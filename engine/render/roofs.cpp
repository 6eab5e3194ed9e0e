#include "engine/render/roofs.h"

#include <algorithm>

namespace engine {

void Roofs::look(ViewFrame& view, Surfaces& surfaces, PosedSkins& skins) {
    wanted_ = false;
    const auto& emitters = view.world.emitters;
    if (std::none_of(emitters.begin(), emitters.end(),
                     [](const Emitter* it) { return it->emission.roof_depth && !it->finished(); }))
        return;
    Vec3 eye = view.place.origin;
    if (++age_ > kFrames || glm::distance(eye, center_) > 4) {
        wanted_ = true;
        age_ = 0;
        center_ = eye;
        VisualWorld::Sight sight{eye, {}, 4, draw_layers::world, 1, true, 0.2f};
        const Vec3 sides[4] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
        for (int i = 0; i < 4; ++i) sight.planes[i] = Vec4(sides[i], kWide / 2 - glm::dot(sides[i], eye));
        list_.fill(view.world, sight, eye, {view.detail.pixels, 8}, skins);
        number_ = surfaces.add(list_, Surfaces::For::shadow);

        // x to the right, z upward in the picture, depth from the top down.
        Mat4 m(0);
        m[0][0] = 2 / kWide;
        m[2][1] = 2 / kWide;
        m[1][2] = card_.programs.zero_to_one ? -1 / kHigh : -2 / kHigh;
        m[3][2] = card_.programs.zero_to_one ? 0.6f : 0.2f;  // from 36 m above the eye to 24 m below it
        m[3][3] = 1;
        block_ = view.block;
        block_.to_clip = m;
        block_.depth_range = {0, 1, 0, 1};
        block_.switches = Vec4(0);
        block_.eye_right.w = 1;
    }
    view.block.roofs = Vec4(center_ - eye, 1);
}

void Roofs::draw(Surfaces& surfaces) {
    if (!wanted_) return;
    map_.shape({kTexels, kTexels}, 0, GL_DEPTH_COMPONENT24);
    map_.bind();
    buffer_.write(&block_, sizeof block_);
    glBindBufferBase(GL_UNIFORM_BUFFER, block::view, buffer_.get());
    glClearDepthf(1);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
    surfaces.draw_depth(number_, true);
}

void Roofs::bind() {
    map_.shape({kTexels, kTexels}, 0, GL_DEPTH_COMPONENT24);
    card_.bind(unit::roofs, GL_TEXTURE_2D, map_.depth());
}

}  // namespace engine
