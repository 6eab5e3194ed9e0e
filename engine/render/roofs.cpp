#include "engine/render/roofs.h"

#include <algorithm>

namespace engine {
namespace {

bool above_zero(const Graphics& graphics, const char* value) {
    const Param* param = graphics.global(value);
    const float* amount = param ? std::get_if<float>(param) : nullptr;
    return amount && *amount > 0;
}

bool something_falls(const ViewFrame& view) {
    const auto& emitters = view.world.emitters;
    return above_zero(view.graphics, "weather_wet") || above_zero(view.graphics, "weather_snow") ||
           view.graphics.global("snow_zone") || std::ranges::any_of(emitters, [](const Emitter* it) {
               return it->emission.roof_depth && !it->finished();
           });
}

bool sky_lights(const Environment& air) { return air.sky && air.ambient_from_sky > 0; }

}  // namespace

void Roofs::look(ViewFrame& view, Surfaces& surfaces, PosedSkins& skins) {
    const bool falls = something_falls(view), shines = sky_lights(view.air);
    const bool new_world = std::exchange(of_, &view.world) != &view.world;
    for (Map& map : maps_) {
        if (new_world) map.age = kNever;
        if (!(&map == &maps_[houses] ? shines : falls)) continue;
        if (++map.age > map.lasts || glm::distance(view.place.origin, map.center) > map.moves)
            look_down(map, view, surfaces, skins);
    }
    if (falls) {
        view.block.roofs = Vec4(maps_[fine].center - view.place.origin, 1);
        view.block.roofs_wide = Vec4(maps_[wide].center - view.place.origin, 1);
    }
    tell(view);
}

void Roofs::tell(ViewFrame& other) const {
    const Map& map = maps_[houses];
    if (of_ == &other.world && map.age < kNever && sky_lights(other.air))
        other.block.houses = Vec4(map.center - other.place.origin, 1);
}

void Roofs::look_down(Map& map, ViewFrame& view, Surfaces& surfaces, PosedSkins& skins) {
    const Vec3 eye = view.place.origin;
    map.wanted = true;
    map.age = 0;
    map.center = eye;
    VisualWorld::Sight sight{eye, {}, 4, draw_layers::world, 1, true, map.smallest};
    const Vec3 sides[4] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    for (int i = 0; i < 4; ++i) sight.planes[i] = Vec4(sides[i], map.wide / 2 - glm::dot(sides[i], eye));
    list_.fill(view.world, sight, eye, {view.detail.pixels, 8, false, map.wide / kTexels}, skins);
    map.list = surfaces.add(list_, map.shows);

    // x to the right, z upward in the picture, depth from the top down.
    Mat4 m(0);
    m[0][0] = 2 / map.wide;
    m[2][1] = 2 / map.wide;
    m[1][2] = card_.programs.zero_to_one ? -1 / kHigh : -2 / kHigh;
    m[3][2] = card_.programs.zero_to_one ? 0.6f : 0.2f;  // from 36 m above the eye to 24 m below it
    m[3][3] = 1;
    map.block = view.block;
    map.block.to_clip = m;
    map.block.depth_range = {0, 1, 0, 1};
    map.block.switches = Vec4(0);
    map.block.eye_right.w = 1;
}

void Roofs::draw(Surfaces& surfaces) {
    card_.begin_pass("roofs");
    for (int i = 0; i < int(std::size(maps_)); ++i) {
        Map& map = maps_[i];
        if (!std::exchange(map.wanted, false)) continue;  // other views have other lists
        all_.shape({3 * kTexels, kTexels}, 0, GL_DEPTH_COMPONENT24);
        all_.bind();
        buffer_.write(&map.block, sizeof map.block);
        glBindBufferBase(GL_UNIFORM_BUFFER, block::view, buffer_.get());
        glClearDepthf(1);
        glDepthFunc(GL_LEQUAL);
        glDepthMask(GL_TRUE);
        glEnable(GL_SCISSOR_TEST);
        glViewport(i * kTexels, 0, kTexels, kTexels);
        glScissor(i * kTexels, 0, kTexels, kTexels);
        glClear(GL_DEPTH_BUFFER_BIT);
        surfaces.draw_depth(map.list, true);
        glDisable(GL_SCISSOR_TEST);
    }
}

void Roofs::bind() {
    all_.shape({3 * kTexels, kTexels}, 0, GL_DEPTH_COMPONENT24);
    card_.bind(unit::roofs, GL_TEXTURE_2D, all_.depth());
}

}  // namespace engine
