/*
 * Makes the player run or climb from a list of starts, one bout after another, and counts how
 * often the eyes are jolted to and fro. step() drives it: while steps_ is 0, begin() puts the
 * player down; after kFall steps the keys are pressed, then up to kBout steps are measured, and
 * end() stores the bout and sets steps_ back to 0. The last end() calls tell(). push_starts()
 * looks for such starts beforehand and needs the map to stand in the current physics world
 * already.
 */
#include "tools/gallery/push_trial.h"

#include "engine/base/log.h"
#include "game/shared/collision.h"
#include "game/shared/water.h"

namespace gallery {

using namespace game;

namespace {

constexpr int kFall = 20, kBout = 180;  // steps: until the player stands, and of pushing
constexpr int kWindow = 15;             // steps over which the player gets on or does not
constexpr float kStuck = 0.2f;          // [m] in that time
constexpr float kSeen = 0.002f;         // [m] of a jolt
constexpr int kMany = 10;               // trembles of a bout that is told of

// How much the eyes' way of one step differs from that of the step before.
Vec3 jolt(const Vec3* eyes) { return eyes[2] - 2.0f * eyes[1] + eyes[0]; }

}  // namespace

PushTrial::PushTrial(Player& player, std::vector<Start> starts, bool climbs)
    : player_(player), starts_(std::move(starts)), climbs_(climbs) {
    mode_.make_current();
}

void PushTrial::begin() {
    // The keys of the bout before are still down here; without this the player would run off while
    // falling.
    Input::of_current().release_all();
    player_.respawn_at(starts_[now_].feet);
    player_.set_yaw(starts_[now_].yaw);
    eyes_.clear();
    was_climbing_ = false;
    bout_ = {};
}

void PushTrial::step(float) {
    if (now_ >= starts_.size()) return;
    if (steps_ == 0) begin();
    if (++steps_ == kFall) {
        Input& keys = Input::of_current();
        keys.press("move_forward"), keys.press(climbs_ ? "jump" : "sprint");
    }
    if (steps_ <= kFall) return;
    eyes_.push_back(player_.feet() + player_.slip.away + player_.head().position());
    bout_.changes += player_.wall_climbing != was_climbing_;
    was_climbing_ = player_.wall_climbing;
    const size_t n = eyes_.size();
    if (n > 3) {
        // Steady motion gives a jolt of 0. Eyes at 0, 5, 0, 5 mm give -10 and then 10: opposite,
        // so one tremble of 10 mm. The smaller of the two is taken, so both must exceed kSeen. A
        // single shift, 0, 0, 5, 5, gives 5 and -5 and counts once too.
        const Vec3 now = jolt(&eyes_[n - 3]), before = jolt(&eyes_[n - 4]);
        const float back = std::min(glm::length(now), glm::length(before));
        if (glm::dot(now, before) < 0 && back > kSeen)
            ++bout_.trembles, bout_.most = std::max(bout_.most, back);
    }
    // The windows overlap: from the 16th measured step on, each looks 15 steps back, so a full
    // bout can be held for 165 at most.
    if (n > kWindow) bout_.held += glm::distance(eyes_[n - 1], eyes_[n - 1 - kWindow]) < kStuck;
    if (steps_ == kFall + kBout || !player_.alive) end();
}

void PushTrial::end() {
    const Start& from = starts_[now_];
    if (bout_.trembles >= kMany || bout_.changes >= kMany)
        say("at {:.2f}, {:.2f}, {:.2f}, yaw {:.2f}: the view trembles in {} of {} steps, up to {:.0f} mm{}",
            from.feet.x, from.feet.y, from.feet.z, from.yaw, bout_.trembles, kBout, 1000 * bout_.most,
            climbs_ ? fmt::format(", and climbing goes on or off {} times", bout_.changes) : "");
    bouts_.push_back(bout_);
    steps_ = 0;
    if (++now_ == starts_.size()) tell();
}

void PushTrial::tell() const {
    int held = 0, trembles = 0, changes = 0, bad = 0, climbed = 0;
    for (const Bout& it : bouts_) {
        held += it.held, trembles += it.trembles, changes += it.changes;
        bad += it.trembles >= kMany || it.changes >= kMany;
        climbed += it.changes > 0;
    }
    say("{} bouts, {} bad: held for {} steps, trembled in {}; climbed in {}, which went on or off {} times",
        bouts_.size(), bad, held, trembles, climbed, changes);
}

std::vector<PushTrial::Start> push_starts(const std::vector<Vec3>& homes,
                                          const std::function<double(Vec3)>& ground, float spread,
                                          bool climbs, int count) {
    constexpr float kSees = 6, kBefore = 0.8f, kApart = 6;  // [m]
    constexpr int kTries = 200;                             // for each
    // The fixed seed gives the same starts for the same map and arguments. `homes` must not be
    // empty.
    Rng rng(7);
    std::vector<PushTrial::Start> all;
    const ShapePtr body = capsule_shape(0.3f, 1.4f);
    PhysicsWorld& world = PhysicsWorld::of_current();
    auto on_ground = [&](Vec3 p) { return Vec3(p.x, float(ground(p)) + 0.05f, p.z); };
    // A rejected point uses up a try, so on poor land fewer than `count` starts come back.
    for (int i = 0; i < kTries * count && int(all.size()) < count; ++i) {
        const Vec3 home = homes[size_t(rng.whole(0, int(homes.size()) - 1))];
        const float x = float(rng.real(-spread, spread)), z = float(rng.real(-spread, spread));
        PushTrial::Start start{on_ground(home + Vec3(x, 0, z)), float(rng.real(-kPi, kPi))};
        if (climbs) {
            const Vec3 way = from_yaw_forward(start.yaw), chest = start.feet + kUp;
            const Hit face = world.ray(chest, chest + way * kSees, {.mask = collision::world});
            // Leaves out ground that slopes less than about 45 degrees (normal.y above 0.7) and
            // strong overhangs (below -0.6).
            if (!face || !face.body->climb || face.normal.y > 0.7f || face.normal.y < -0.6f) continue;
            start.feet = on_ground(face.point - way * kBefore);
        }
        // The capsule's middle is 1.1 m above the feet, which keeps its lower end off level
        // ground; otherwise the land itself would count as an obstacle.
        if (Water::in_water(start.feet) ||
            world.overlaps(*body, {Mat3(1), start.feet + 1.1f * kUp}, {.mask = collision::world}) ||
            (climbs && std::ranges::any_of(all, [&](const PushTrial::Start& it) {
                 return glm::distance(it.feet, start.feet) < kApart;
             })))
            continue;
        all.push_back(start);
    }
    return all;
}

}  // namespace gallery
