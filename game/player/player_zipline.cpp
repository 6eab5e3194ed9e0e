/*
 * Takes the player along a zipline, placing the body directly in each step instead of letting it
 * fall. start() takes hold, step() picks the cable or the rope, and both put the player in place
 * through hang_at() and leave through let_go(). The progress t_ is a fraction of the way on a
 * cable, but on a rope it marks the phase of stepping on or off.
 */
#include "game/player/player_zipline.h"

#include <algorithm>
#include <utility>

#include "game/core/sound/sfx.h"
#include "game/player/player.h"
#include "game/shared/luck.h"
#include "game/worldkit/zipline.h"

namespace game {

namespace {

constexpr float kStepOver = 0.3f;   // [s] between the roof and the rope
constexpr float kTopStand = 1.15f;  // [m] over the roof at which the player holds the rope

constexpr Vec3 up(float by) { return {0, by, 0}; }

}  // namespace

std::string_view ZiplineRide::name() const { return me.state == MoveState::ZIPLINE ? "Tirolesa" : ""; }

void ZiplineRide::start(Zipline& line, int end) {
    if (me.state != MoveState::NORMAL || !me.alive || me.downed) return;
    // Comes before the ride's own fields are set, because ending an activity may run end(), which
    // would clear line_ again.
    me.end_activity();
    me.is_crouching = me.is_prone = false;
    me.state = MoveState::ZIPLINE;
    me.slip.jolt(me.velocity, Vec3(0));
    me.velocity = Vec3(0);
    me.leave_floor();
    line_ = &line;
    from_ = end;
    // Or the player takes the rope from where they are.
    t_ = line.vertical && end == 0 && line.on_roof(me.feet()) ? -1.0f : 0.0f;

    Sfx::play_at(me.parent(), me.feet(), Sfx::stream("eventos/tirolesa_engata"), 2, luck(0.97f, 1.03f), 45);
    if (!sound_) {
        sound_ = &me.add<SoundPlayer>();
        sound_->volume_db = -10;
        sound_->sound = Sfx::stream("eventos/tirolesa_corre");
        if (sound_->sound) sound_->sound->loop = true;
    }
    sound_->play();
}

void ZiplineRide::end() {
    if (me.state == MoveState::ZIPLINE) me.state = MoveState::NORMAL;
    line_ = nullptr;
    hangs_ = false;
    if (sound_) sound_->stop();
}

// The first placement tells slip about the gap from the feet to the line, and later ones report
// just the change of speed. Both calls need the old values, so they come before the new ones are
// stored.
void ZiplineRide::hang_at(Vec3 place, Vec3 speed) {
    if (!std::exchange(hangs_, true)) me.slip.jump(me.feet(), place);
    me.slip.jolt(me.velocity, speed);
    me.set_position(place);
    me.velocity = speed;
}

// end() clears line_ and sets the state back to NORMAL, so the push is applied to a player who
// moves normally again, still within this step.
void ZiplineRide::let_go(Vec3 push, float dt) {
    me.slip.jolt(me.velocity, push);
    end();
    me.forget_fall();
    me.velocity = push;
    me.move(dt);
}

bool ZiplineRide::step(float dt, Vec2) {
    if (me.state != MoveState::ZIPLINE) return false;
    if (!line_) {
        me.end_activity();
        return true;
    }
    // Brings a lean back to zero during the ride, as update_lean() accepts new wishes in
    // MoveState::NORMAL alone.
    me.update_lean(dt);
    me.update_height(dt);
    line_->vertical ? along_rope(dt) : along_cable(dt);
    return true;
}

void ZiplineRide::along_cable(float dt) {
    const Zipline& line = *line_;
    const Vec3 from = line.end_pos(from_), way = line.end_pos(1 - from_) - from;
    // Turns metres into a fraction: at 10 m/s on a 50 m cable, 0.1 s adds 0.02. The floor of 0.1 m
    // avoids a division by zero.
    t_ = std::min(t_ + Zipline::SPEED * dt / std::max(glm::length(way), 0.1f), 1.0f);
    hang_at(line.point_at(from_ == 0 ? t_ : 1 - t_) - up(Zipline::HANG), normalise(way) * Zipline::SPEED);
    const bool jumps = me._just("jump");
    if (jumps || t_ >= 1)
        let_go(normalise(flat(way)) * (jumps ? 0.6f * Zipline::SPEED : 6.0f) + up(1.5f), dt);
}

void ZiplineRide::along_rope(float dt) {
    const Zipline& line = *line_;
    const Vec3 top{line.a.x, line.roof.y + kTopStand, line.a.z};
    if (t_ < 0) {
        t_ = std::min(t_ + dt / kStepOver, 0.0f);
        hang_at(lerp(line.roof, top, smoothstep(-1, 0, t_)), Vec3(0));
        return;
    }
    if (t_ > 1) {
        t_ = std::min(t_ + dt / kStepOver, 2.0f);
        hang_at(lerp(top, line.roof, smoothstep(1, 2, t_)), Vec3(0));
        if (t_ >= 2) let_go(Vec3(0), dt);
        return;
    }

    // On the rope itself t_ stays at 0 and the height of the feet is the progress. The unclamped
    // height is compared with the ends, while the player is placed at the clamped one.
    const bool rises = from_ == 1;
    const float speed = rises ? Zipline::SPEED_UP : -Zipline::SPEED_DOWN;
    const float bottom = line.b.y + 0.05f, height = me.feet().y + speed * dt;
    hang_at({line.a.x, std::clamp(height, bottom, top.y), line.a.z}, up(speed));
    if (me._just("jump"))
        let_go(up(1.5f), dt);
    else if (rises && height >= top.y)
        t_ = 1.0001f;
    else if (!rises && height <= bottom)
        let_go(Vec3(0), dt);
}

}  // namespace game
