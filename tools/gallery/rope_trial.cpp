/*
 * Gives each vertical rope 12 seconds by the clock time_: the player is put at its lower end, uses
 * it after kSettled, must be on the roof at kUp, uses it again and must be back down at kDown. The
 * ropes are kept as plain pointers, so they must outlive the trial.
 */
#include "tools/gallery/rope_trial.h"

#include "engine/base/log.h"

namespace gallery {

using namespace game;

RopeTrial::RopeTrial(Player& player, const Placed& root) : player_(player) {
    for (Zipline* it : root.find_all<Zipline>())
        if (it->vertical) ropes_.push_back(it);
}

void RopeTrial::step(float dt) {
    constexpr float kSettled = 0.5f, kUp = 6, kDown = 12;  // [s]
    constexpr float kNear = 3;                             // [m]
    if (now_ == ropes_.size()) return;
    Zipline& rope = *ropes_[now_];
    // True in just the one step that crosses the moment: with dt 0.02, time_ 5.99 passes 6 and
    // 6.01 no longer does.
    const auto passes = [&](float moment) { return time_ < moment && time_ + dt >= moment; };
    auto arrived = [&](Vec3 wanted, const char* where) {
        const Vec3 feet = player_.feet();
        if (glm::distance(feet, wanted) < kNear && player_.alive) return;
        ++failed_;
        say("rope at {:.1f}, {:.1f}, {:.1f}: not {}, but at {:.1f}, {:.1f}, {:.1f}", rope.a.x, rope.a.y,
            rope.a.z, where, feet.x, feet.y, feet.z);
    };
    // time_ is exactly 0 only in a rope's first step, as it is reset below and not carried over.
    if (time_ == 0) player_.respawn_at(Vec3(rope.b.x, rope.b.y + 0.1f, rope.b.z));
    if (passes(kSettled)) rope.use(player_);
    if (passes(kUp)) arrived(rope.roof, "on the roof"), rope.use(player_);
    if (passes(kDown)) arrived(rope.b, "on the ground");
    time_ += dt;
    if (time_ < kDown) return;
    time_ = 0;
    if (++now_ == ropes_.size())
        say("Up and down {} ropes; {} times he did not arrive.", ropes_.size(), failed_);
}

}  // namespace gallery
