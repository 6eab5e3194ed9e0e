#include "engine/render/sky_light.h"

#include "engine/render/cubes.h"

namespace engine {

static bool same(const std::weak_ptr<Material>& held, const MaterialPtr& sky) {
    return !held.owner_before(sky) && !sky.owner_before(held);
}

void SkyLight::shape(int side) {
    if (side == side_) return;
    side_ = side;
    levels_ = std::max(int(std::log2(side)) - 1, 3);  // down to 4 x 4
    cube::shape(sharp_, side, int(std::log2(side)) + 1);
    for (gl::Texture& it : light_) cube::shape(it, side / 2, levels_);
    has_light_ = in_the_making_ = false;
    revision_ = -1;
}

bool SkyLight::stale(const ViewFrame& view) const {
    const MaterialPtr& sky = view.air.sky;
    Vec3 sun = view.suns.empty() ? kUp : Vec3(view.block.sun_toward[0]);
    return !same(of_, sky) || revision_ != sky->revision() || glm::dot(sun, sun_) < 0.99999f;
}

GraphicsCard::Sheet SkyLight::sheet_of(const MaterialPtr& sky) {
    const Program& program = card_.programs.sky(sky->program);
    if (program.text) card_.materials.bind_alone(sky, *program.text, parameters_);
    return {card_, program};
}

void SkyLight::draw_side(const ViewFrame& view, int side) {
    glBindFramebuffer(GL_FRAMEBUFFER, frame_.get());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0,
                           GLenum(GL_TEXTURE_CUBE_MAP_POSITIVE_X + side), sharp_.get(), 0);
    glViewport(0, 0, side_, side_);
    sheet_of(view.air.sky).set("ways", cube::ways(side)).set("purpose", Vec4(0)).draw();
}

void SkyLight::filter(int level, int side) {
    int size = std::max((side_ / 2) >> level, 1);
    glBindFramebuffer(GL_FRAMEBUFFER, frame_.get());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0,
                           GLenum(GL_TEXTURE_CUBE_MAP_POSITIVE_X + side), light_[1 - shown_].get(), level);
    glViewport(0, 0, size, size);
    if (level == levels_ - 1)
        cube::light_on_plane(card_, sharp_, side_, side);
    else
        cube::mirror(card_, sharp_, side_, side, float(level) / float(levels_ - 2));
}

void SkyLight::prepare(ViewFrame& view, bool at_once) {
    const Environment& air = view.air;
    if (air.background != Environment::Background::sky || !air.sky) return;
    shape(std::clamp(air.sky_radiance, 32, 512));
    if (!in_the_making_ && stale(view)) {
        in_the_making_ = true;
        step_ = 0;
        of_ = air.sky;
        revision_ = air.sky->revision();
        sun_ = view.suns.empty() ? kUp : Vec3(view.block.sun_toward[0]);
    }
    // Six sides, then six a level; all of them where there is no light yet.
    int last = 6 + levels_ * 6;
    for (bool first = true; in_the_making_ && (first || at_once || !has_light_); first = false) {
        if (step_ < 6) draw_side(view, step_);
        if (step_ == 5) {
            glBindTexture(GL_TEXTURE_CUBE_MAP, sharp_.get());
            glGenerateMipmap(GL_TEXTURE_CUBE_MAP);
        }
        if (step_ >= 6) filter((step_ - 6) / 6, (step_ - 6) % 6);
        if (++step_ < last) continue;
        shown_ = 1 - shown_;
        has_light_ = true;
        made_of_ = of_;
        in_the_making_ = false;
    }
    shine(view);
}

bool SkyLight::lights(const Environment& air) const {
    return air.background != Environment::Background::sky || !air.sky ||
           (has_light_ && same(made_of_, air.sky));
}

void SkyLight::shine(ViewFrame& view) const {
    if (!has_light_) return;
    view.block.ambient.w = view.air.ambient_energy * view.air.ambient_from_sky;
    view.block.sky_form = {float(levels_), 1, 0, view.block.sky_form.w};
}

void SkyLight::draw_behind(const ViewFrame& view) {
    if (view.air.background != Environment::Background::sky || !view.air.sky) {
        if (view.block.haze_form.x > 0.5f && !view.transparent)
            card_.sheet("air_behind").set("back", Vec4(light_of(view.air.background_color), 1)).draw_behind();
        return;
    }
    // Directions through the corners, from places a metre before the eye.
    const ViewBlock& b = view.block;
    Mat4 ways(Vec4(Vec3(b.eye_right) / view.projection[0][0], 0),
              Vec4(Vec3(b.eye_up) / view.projection[1][1], 0), Vec4(Vec3(b.eye_forward), 0), Vec4(0));
    GraphicsCard::Sheet sheet = sheet_of(view.air.sky);
    sheet.set("ways", ways).set("purpose", Vec4(1));
    sheet.draw_behind();
}

void SkyLight::bind() {
    if (!side_) shape(32);  // programs want a cube even where there is no sky
    card_.bind(unit::sky_light, GL_TEXTURE_CUBE_MAP, light_[shown_].get());
}

}  // namespace engine
