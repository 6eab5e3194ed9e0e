#include "game/cameras/intro_cam.h"

#include "game/player/player.h"
#include "game/shared/mode.h"

namespace game {
namespace {

constexpr float kFov = 60;  // degrees

}  // namespace

void IntroCam::enter() {
    _a0 = ground_angle(player_.world_position()) + 0.85f * kPi;
    screen_.open();
    camera_ = &add<Camera>();
    camera_->fov = kFov;
    camera_->far = 5000;
    camera_->make_current();
    frame(0);
}

void IntroCam::frame(float dt) {
    if (done_) return;
    t_ += dt;
    if (t_ >= TIME || Mode::current().state != Mode::State::PLAYING || !player_.is_skydiving())
        return _finish();
    const float k = t_ / TIME, angle = _a0 + 1.9f * in_out(k, 1.6f), radius = 780 - 260 * k;
    const Vec3 eye{radius * std::cos(angle), 330 - 90 * k, radius * std::sin(angle)};
    const float b = clamp01((t_ - (TIME - BLEND)) / BLEND);
    camera_->set_world(blend({looking_along(-eye), eye}, player_.camera->world(), in_out(b, 2)));
    camera_->fov = lerp(kFov, player_.camera->fov, b);
}

bool IntroCam::leftover_input(const InputEvent& event) {
    return event.kind == InputEvent::Kind::mouse_button && event.pressed && screen_.on_top() && skip();
}

bool IntroCam::skip() {
    constexpr float kAtLeast = 0.4f;  // [s]
    if (done_ || t_ < kAtLeast) return false;
    _finish();
    return true;
}

void IntroCam::_finish() {
    done_ = true;
    screen_.close();
    player_.camera->make_current();
    free();
}

}  // namespace game
