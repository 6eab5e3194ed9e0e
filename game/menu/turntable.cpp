#include "game/menu/turntable.h"

#include <algorithm>

#include "game/content/assets.h"
#include "game/content/read_first.h"

namespace game {

void Turntable::enter() {
    View& it = add<View>();
    view = &it;
    it.environment->background = Environment::Background::clear;
    it.environment->occlusion = false;
    it.transparent = true;
    camera_ = &it.add<Camera>();
    camera_->near = 0.05f, camera_->far = 40;
    camera_->fov = 28;
    pivot_ = &it.add<Placed>();
    aim();
}

void Turntable::look(float fov, Vec3 from, Vec3 at, float right) {
    camera_->fov = fov;
    from_ = from, at_ = at, right_ = right;
    aim();
}

void Turntable::aim() {
    const float width = 2 * glm::distance(from_, at_) * std::tan(radians(camera_->fov) / 2) * size().x /
                        std::max(size().y, 1.0f);
    camera_->set_position(from_);
    camera_->look_at(at_);
    camera_->shift_x = -width * right_;
}

void Turntable::prize_light() {
    Environment& air = *view->environment;
    air.ambient = {0.72f, 0.72f, 0.78f};
    air.ambient_energy = 0.8f;
    air.glow_strength = 0.6f;
    air.exposure = 1.5f, air.saturation = 1.12f;  // dark things stand before a dark page
    struct Sun {
        Vec3 along;
        float energy;
        Color color;
    };
    for (const Sun& it :
         {Sun{{0.3f, -0.6f, 0.9f}, 1.8f, {1, 0.96f, 0.9f}}, Sun{{-0.5f, 0.1f, -0.7f}, 1.0f, {0.7f, 0.82f, 1}},
          Sun{{0, 0.8f, 0.3f}, 0.4f, {}}}) {
        SunLight& sun = view->add<SunLight>();
        sun.look_at(it.along);
        sun.energy = it.energy, sun.color = it.color;
    }
}

void Turntable::show(std::string key, std::vector<std::string> files, std::function<void(Placed&)> make) {
    if (key == key_) return;
    key_ = std::move(key), files_ = std::move(files), make_ = std::move(make);
    if (key_.empty()) make_ = [](Placed&) {};
    waited_ = 0;
    put_there();
}

void Turntable::put_there() {
    bool waits = false;
    for (const std::string& file : files_) waits |= !read_first(file);
    if (waits) return;
    pivot_->free();  // at the end of a frame: only then is the new one shown
    pivot_ = &view->add<Placed>();
    pivot_->set_visible(false);
    pivot_->later([it = pivot_] { it->set_visible(true); });
    spin = tilt = 0;
    std::exchange(make_, {})(*pivot_);
}

bool Turntable::pointer_event(const InputEvent& event, Vec2) {
    if (event.kind != InputEvent::Kind::mouse_motion || !Input::of_current().button_held(mouse::left))
        return false;
    spin += 0.01f * event.motion.x;
    if (most_tilt > 0) tilt = std::clamp(tilt + 0.006f * event.motion.y, -most_tilt, most_tilt);
    return true;
}

void Turntable::layout() {
    ViewBox::layout();
    if (camera_) aim();
}

void Turntable::animate(float dt) {
    ViewBox::animate(dt);
    constexpr float kPatience = 0.25f;  // [s]
    if (make_) put_there();
    if (make_ && (waited_ += dt) > kPatience) pivot_->set_visible(false);
    if (!Input::of_current().button_held(mouse::left)) spin += speed * dt;
    if (pose)
        pose(*pivot_);
    else
        pivot_->set_rotation({tilt, spin, 0});
}

Vec3 center(Placed& model) {
    const Aabb box = Assets::bounds(model);
    if (box.empty()) return Vec3(0);
    model.set_position(model.position() - box.center());
    return box.size();
}

void fit(Placed& model, float size) {
    const Vec3 sides = center(model);
    if (auto* holder = dynamic_cast<Placed*>(model.parent()))
        holder->set_scale(size / std::max({sides.x, sides.y, sides.z, 0.01f}));
}

}  // namespace game
