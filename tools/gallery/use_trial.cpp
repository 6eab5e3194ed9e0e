/*
 * Runs scripted trials of the ropes, ladders and doors found under a root when the trial is made.
 * The shared step() hands one index at a time to use(), which acts and checks at set moments on a
 * clock that starts again at zero for each index. The trials move the player by respawning, by
 * calling use() on the object and by pressing input actions. Failures are printed as they happen
 * and counted, and a summary follows the last index.
 */
#include "tools/gallery/use_trial.h"

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/input/input.h"
#include "game/shared/collision.h"

namespace gallery {

using namespace game;

namespace {

std::string written(Vec3 p) { return fmt::format("{:.1f}, {:.1f}, {:.1f}", p.x, p.y, p.z); }

// Empty if nothing of the world lies within the given distance below the point.
std::optional<Vec3> floor_under(Vec3 p, float down) {
    const Hit hit = PhysicsWorld::of_current().ray(p, p - Vec3(0, down, 0), {.mask = collision::world});
    if (!hit) return {};
    return hit.point;
}

}  // namespace

void UseTrial::step(float dt) {
    // Holds after the last index, and from the start if nothing was found; in that case no summary
    // is printed.
    if (now_ == count()) return;
    dt_ = dt;
    // Runs before the clock moves on, so begins() is true in the first step of an index. passes(m)
    // is true in the one step that crosses m: with steps of 0.1 s and m = 0.5, it holds at 0.45
    // but no longer at 0.55.
    const bool done = use(now_);
    time_ += dt;
    if (!done) return;
    // Lets go of keys that use() still holds, or the player would walk on into the next trial.
    Input::of_current().release_all();
    time_ = 0;
    if (++now_ == count()) sum_up();
}

// --- ropes -------------------------------------------------------------------------------------------------

RopeTrial::RopeTrial(Player& player, const Placed& root) : UseTrial(player) {
    for (Zipline* it : root.find_all<Zipline>())
        if (it->vertical) ropes_.push_back(it);
}

// Starts the player at the lower end, sends it up after 0.5 s, checks the roof and sends it down
// at 6 s, and checks the ground at 12 s. Failing on the roof does not stop the way down, so one
// rope can count twice.
bool RopeTrial::use(size_t which) {
    constexpr float kSettled = 0.5f, kUp = 6, kDown = 12;  // [s]
    constexpr float kNear = 3;                             // [m]
    Zipline& rope = *ropes_[which];
    const auto arrived = [&](Vec3 wanted, const char* where) {
        // Being within 3 m is enough, but a dead player counts as not arrived wherever it is.
        if (glm::distance(player_.feet(), wanted) < kNear && player_.alive) return;
        ++failed_;
        say("rope at {}: not {}, but at {}", written(rope.a), where, written(player_.feet()));
    };
    if (begins()) player_.respawn_at(rope.b + Vec3(0, 0.1f, 0));
    if (passes(kSettled)) rope.use(player_);
    if (passes(kUp)) arrived(rope.roof, "on the roof"), rope.use(player_);
    if (passes(kDown)) arrived(rope.b, "on the ground");
    return passes(kDown);
}

void RopeTrial::sum_up() const {
    say("Up and down {} ropes; {} times the player did not arrive.", ropes_.size(), failed_);
}

// --- ladders -----------------------------------------------------------------------------------------------

LadderTrial::LadderTrial(Player& player, const Placed& root)
    : UseTrial(player), ladders_(root.find_all<Ladder>()) {}

bool LadderTrial::use(size_t which) {
    const Ladder& ladder = *ladders_[which];
    const Vec3 foot = ladder.world_position();
    // The moments follow from the ladder's height. If the climb takes 2 s, the keys are released
    // at 2.9 s, the top is checked at 3.9 s and the trial gives up at 9.9 s.
    const float climb = ladder.height / Player::CLIMB_SPEED, top = climb + 0.9f, back = top + 1,
                down = back + climb + 4;
    const auto arrived = [&](bool is, const char* where) {
        // Full health is required, so a player who fell and was hurt on the way counts as failed
        // even in the right place.
        if (is && player_.alive && player_.health == player_.max_health) return;
        ++failed_;
        say("ladder at {}, {:.1f} high: not {}, but at {} with {:.0f} health", written(foot), ladder.height,
            where, written(player_.feet()), player_.health);
    };
    Input& keys = Input::of_current();
    if (begins()) {
        const Vec3 before = foot - ladder.forward * 0.5f;
        // Looks for the floor half a metre before the ladder, from 3.6 m above its foot to 0.4 m
        // below. If there is none, the height of the foot is used.
        player_.respawn_at(floor_under(before + Vec3(0, 3.6f, 0), 4).value_or(before) + Vec3(0, 0.05f, 0));
        player_.set_yaw(yaw_forward(ladder.forward));
    }
    if (passes(0.3f)) keys.press("move_forward");
    if (passes(top)) keys.release_all();
    if (passes(back)) {
        arrived(player_.feet().y > foot.y + ladder.height - 0.7f, "up");
        keys.press("move_back");
    }
    // Being low counts as down only after the check at the top, since the player also starts
    // there. It ends the trial early; otherwise the time limit does.
    const bool is_down = is_past(back) && player_.feet().y < foot.y + 0.5f;
    if (!is_down && !passes(down)) return false;
    arrived(is_down, "down");
    return true;
}

void LadderTrial::sum_up() const {
    say("Up and down {} ladders; {} times the player did not arrive.", ladders_.size(), failed_);
}

// --- doors -------------------------------------------------------------------------------------------------

DoorTrial::DoorTrial(Player& player, const Placed& root) : UseTrial(player), doors_(root.find_all<Door>()) {}

// Puts the player 1 m before the door, facing it, if there is floor and room for a body. The
// middle is stored first because tell() needs it even when this returns false.
bool DoorTrial::set_out(const Door& door) {
    constexpr float kBefore = 1;  // [m]
    static const ShapePtr body = capsule_shape(0.3f, 1.5f);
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

void DoorTrial::tell(const std::string& what) const {
    say("door at {} toward {}: {}", written(middle_), written(across_), what);
}

bool DoorTrial::use(size_t which) {
    constexpr float kUses = 0.2f, kWalks = 0.7f, kArrives = 2;  // [s]
    constexpr float kBeyond = 0.6f, kReach = 2.2f;              // [m]
    // Two indices in a row belong to one door, one for each side: 4 and 5 are both door 2, and the
    // odd one goes through against the door's z axis.
    Door& door = *doors_[which / 2];
    if (begins()) {
        across_ = (which % 2 ? -1.0f : 1.0f) * door.world().basis[2];
        if (!set_out(door)) {
            ++closed_in_;
            tell("no room");
            // Ends this side in its first step, before the door is used, so there is nothing to
            // close.
            return true;
        }
    }
    if (passes(kUses)) {
        // Being out of reach is reported but is no failure by itself; the door is used all the
        // same, and the walk decides.
        if (door.usable_dist(player_) > kReach) tell("out of reach from " + written(player_.feet()));
        door.use(player_);
    }
    if (passes(kWalks)) Input::of_current().press("move_forward");
    const Vec3 feet = player_.feet();
    // Distance from the door's middle along the way through: about -1 at the start, and past 0.6
    // the player is through. Reaching that ends the trial before the 2 s are over.
    const bool beyond = glm::dot(feet - middle_, across_) > kBeyond;
    if (!beyond && !passes(kArrives)) return false;
    if (beyond) {
        ++passed_;
    } else {
        ++failed_;
        const Vec3 eye = feet + Vec3(0, 0.8f, 0);
        // Names what stands in the way, looking ahead from 0.8 m above the feet. Without a hit
        // there is no body, so the name is read only after the test.
        const Hit wall = PhysicsWorld::of_current().ray(eye, eye + across_, {.self = &player_});
        tell("stuck at " + written(feet) + (wall ? " before " + wall.body->name : ""));
    }
    // The other side uses the same door, so it must not find it left open by this one.
    door.close();
    return true;
}

void DoorTrial::sum_up() const {
    say("{} doors from both sides: {} times through, {} times not; before {} there is no room.",
        doors_.size(), passed_, failed_, closed_in_);
}

}  // namespace gallery
