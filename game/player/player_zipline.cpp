// Rides along cables, and up and down ropes.
#include <algorithm>
#include <utility>

#include "game/core/sfx.h"
#include "game/player/player.h"
#include "game/worldkit/zipline.h"

namespace game {

namespace {

constexpr float kStepOver = 0.3f;   // s between the roof and the rope
constexpr float kTopStand = 1.15f;  // m over the roof at which he holds the rope

constexpr Vec3 up(float by) { return {0, by, 0}; }

}  // namespace

void Player::start_zipline(Zipline& zipline, int end) {
    if (state != State::NORMAL || !alive || downed) return;
    end_activity();
    is_crouching = is_prone = false;
    state = State::ZIPLINE;
    slip_.jolt(velocity, Vec3(0));
    velocity = Vec3(0);
    leave_floor();
    zip_ = {.line = &zipline, .end = end, .t = zipline.vertical && end == 0 ? -1.0f : 0.0f};

    Sfx::play_at(parent(), feet(), Sfx::stream("eventos/tirolesa_engata"), 2,
                 float(game().fx_rng.real(0.97, 1.03)), 45);
    if (!zip_audio_) {
        zip_audio_ = &add<SoundPlayer>();
        zip_audio_->volume_db = -10;
        zip_audio_->sound = Sfx::stream("eventos/tirolesa_corre");
        if (zip_audio_->sound) zip_audio_->sound->loop = true;
    }
    zip_audio_->play();
}

void Player::zip_end() {
    if (state == State::ZIPLINE) state = State::NORMAL;
    zip_ = {};
    ground_.air_top = feet().y;
    if (zip_audio_) zip_audio_->stop();
}

void Player::hang_at(Vec3 place, Vec3 speed) {
    if (!std::exchange(zip_.hangs, true)) slip_.jump(feet(), place);
    slip_.jolt(velocity, speed);
    set_position(place);
    velocity = speed;
}

void Player::let_go(Vec3 push, float dt) {
    slip_.jolt(velocity, push);
    zip_end();
    velocity = push;
    move(dt);
}

void Player::process_zip(float dt) {
    if (!zip_.line) return zip_end();
    update_lean(dt);
    update_height(dt);
    const Zipline& line = *zip_.line;
    if (line.vertical) return process_zip_rope(line, dt);

    const Vec3 from = line.end_pos(zip_.end), way = line.end_pos(1 - zip_.end) - from;
    zip_.t = std::min(zip_.t + Zipline::SPEED * dt / std::max(glm::length(way), 0.1f), 1.0f);
    hang_at(line.point_at(zip_.end == 0 ? zip_.t : 1 - zip_.t) - up(Zipline::HANG),
            normalise(way) * Zipline::SPEED);
    const bool jumps = _just("jump");
    if (jumps || zip_.t >= 1)
        let_go(normalise(flat(way)) * (jumps ? 0.6f * Zipline::SPEED : 6.0f) + up(1.5f), dt);
}

// zip_.t: -1 to 0 from the roof to the rope, up to 1 on it, 1 to 2 from the rope to the roof.
void Player::process_zip_rope(const Zipline& line, float dt) {
    const Vec3 top{line.a.x, line.roof.y + kTopStand, line.a.z};
    if (zip_.t < 0) {
        zip_.t = std::min(zip_.t + dt / kStepOver, 0.0f);
        hang_at(lerp(line.roof, top, smoothstep(-1, 0, zip_.t)), Vec3(0));
        return;
    }
    if (zip_.t > 1) {
        zip_.t = std::min(zip_.t + dt / kStepOver, 2.0f);
        hang_at(lerp(top, line.roof, smoothstep(1, 2, zip_.t)), Vec3(0));
        if (zip_.t >= 2) let_go(Vec3(0), dt);
        return;
    }

    const bool rises = zip_.end == 1;
    const float speed = rises ? Zipline::SPEED_UP : -Zipline::SPEED_DOWN;
    const float bottom = line.b.y + 0.05f, height = feet().y + speed * dt;
    hang_at({line.a.x, std::clamp(height, bottom, top.y), line.a.z}, up(speed));
    if (_just("jump"))
        let_go(up(1.5f), dt);
    else if (rises && height >= top.y)
        zip_.t = 1.0001f;
    else if (!rises && height <= bottom)
        let_go(Vec3(0), dt);
}

}  // namespace game
