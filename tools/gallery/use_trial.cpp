#include "tools/gallery/use_trial.h"

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/input/input.h"
#include "game/shared/collision.h"

namespace gallery {

using namespace game;

namespace {

std::string written(Vec3 p) { return fmt::format("{:.1f}, {:.1f}, {:.1f}", p.x, p.y, p.z); }

std::optional<Vec3> floor_under(Vec3 p, float down) {
    const Hit hit = PhysicsWorld::of_current().ray(p, p - Vec3(0, down, 0), {.mask = collision::world});
    if (!hit) return {};
    return hit.point;
}

}  // namespace

// --- doors -------------------------------------------------------------------------------------------------

DoorTrial::DoorTrial(Player& player, const Placed& root) : player_(player), doors_(root.find_all<Door>()) {}

bool DoorTrial::set_out(const Door& door, float side) {
    constexpr float kBefore = 1;  // [m]
    static const ShapePtr body = capsule_shape(0.3f, 1.5f);
    across_ = side * door.world().basis[2];
    middle_ = door.center();
    const std::optional<Vec3> floor = floor_under(middle_ - across_ * kBefore, 3);
    if (!floor) return false;
    if (PhysicsWorld::of_current().overlaps(*body, {Mat3(1), *floor + Vec3(0, 1.05f, 0)},
                                            {.mask = collision::world}))
        return false;
    player_.respawn_at(*floor + Vec3(0, 0.05f, 0));
    player_.set_yaw(yaw_forward(across_));
    return true;
}

void DoorTrial::tell(const Door& door, float side, const std::string& what) const {
    say("door at {} toward {}: {}", written(middle_), written(side * door.world().basis[2]), what);
}

void DoorTrial::step(float dt) {
    constexpr float kUses = 0.2f, kWalks = 0.7f, kArrives = 2;  // [s]
    constexpr float kBeyond = 0.6f;                             // [m]
    if (now_ == 2 * doors_.size()) return;
    Door& door = *doors_[now_ / 2];
    const float side = now_ % 2 ? -1 : 1;
    const auto passes = [&](float moment) { return time_ < moment && time_ + dt >= moment; };
    bool over = false;
    if (time_ == 0 && !set_out(door, side)) {
        ++closed_in_;
        tell(door, side, "no room");
        time_ = 0;
        if (++now_ == 2 * doors_.size()) say("doors done {} {} {}", passed_, failed_, closed_in_);
        return;
    }
    if (passes(kUses)) {
        if (door.usable_dist(player_) > 2.2f)
            tell(door, side, "out of reach from " + written(player_.feet()));
        door.use(player_);
    }
    if (passes(kWalks)) Input::of_current().press("move_forward");
    const bool beyond = glm::dot(player_.feet() - middle_, across_) > kBeyond;
    if (passes(kArrives) || beyond) {
        over = true;
        const Vec3 feet = player_.feet();
        if (beyond) {
            ++passed_;
        } else {
            ++failed_;
            const Vec3 eye = feet + Vec3(0, 0.8f, 0);
            const Hit wall = PhysicsWorld::of_current().ray(eye, eye + across_, {.self = &player_});
            tell(door, side, "stuck at " + written(feet) + (wall ? " before " + wall.body->name : ""));
        }
    }
    time_ += dt;
    if (!over) return;
    Input::of_current().release_all();
    door.close();
    time_ = 0;
    if (++now_ == 2 * doors_.size())
        say("{} doors from both sides: {} times through, {} times not; before {} there is no room.",
            doors_.size(), passed_, failed_, closed_in_);
}

// --- ladders -----------------------------------------------------------------------------------------------

LadderTrial::LadderTrial(Player& player, const Placed& root)
    : player_(player), ladders_(root.find_all<Ladder>()) {}

void LadderTrial::step(float dt) {
    if (now_ == ladders_.size()) return;
    const Ladder& ladder = *ladders_[now_];
    const Vec3 foot = ladder.world_position();
    const float climb = ladder.height / Player::CLIMB_SPEED, top = climb + 0.9f, back = top + 1,
                down = back + climb + 4;
    const auto passes = [&](float moment) { return time_ < moment && time_ + dt >= moment; };
    const auto arrived = [&](bool is, const char* where) {
        if (is && player_.alive && player_.health == player_.max_health) return;
        ++failed_;
        say("ladder at {}, {:.1f} high: not {}, but at {} with {:.0f} health", written(foot), ladder.height,
            where, written(player_.feet()), player_.health);
    };
    Input& keys = Input::of_current();
    if (time_ == 0) {
        const Vec3 before = foot - ladder.forward * 0.5f;
        player_.respawn_at(floor_under(before + Vec3(0, 3.6f, 0), 4).value_or(before) + Vec3(0, 0.05f, 0));
        player_.set_yaw(yaw_forward(ladder.forward));
    }
    if (passes(0.3f)) keys.press("move_forward");
    if (passes(top)) keys.release_all();
    if (passes(back)) {
        arrived(player_.feet().y > foot.y + ladder.height - 0.7f, "up");
        keys.press("move_back");
    }
    if (passes(down)) arrived(player_.feet().y < foot.y + 1.6f, "down");
    time_ += dt;
    if (time_ < down) return;
    keys.release_all();
    time_ = 0;
    if (++now_ == ladders_.size())
        say("Up and down {} ladders; {} times he did not arrive.", ladders_.size(), failed_);
}

}  // namespace gallery
