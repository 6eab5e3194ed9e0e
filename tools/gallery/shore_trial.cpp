/*
 * Gathers starting points in the water along the coast and steers the player from each of them to
 * land by pressing input keys. The constructor fills the list, and next() puts the player at the
 * current point with a fresh clock. From then on step() drives until the player is out, dies or
 * runs out of time, then moves the index on. Once the index reaches the end of the list, step()
 * does nothing more.
 */
#include "tools/gallery/shore_trial.h"

#include "engine/base/log.h"
#include "engine/physics/physics.h"
#include "game/shared/collision.h"
#include "game/shared/water.h"

namespace gallery {

using namespace game;

namespace {

constexpr float kOut = 7;        // [m] before the coast
constexpr float kPatience = 34;  // [s]; the last two thirds along the shore, one way and the other

}  // namespace

ShoreTrial::ShoreTrial(Player& player, const GameMap& map) : player_(player), map_(map) {
    constexpr float kGrid = 12, kApart = 24, kWorld = 960;  // [m]
    for (float x = -kWorld; x < kWorld; x += kGrid)
        for (float z = -kWorld; z < kWorld; z += kGrid) {
            Vec3 p(x, 0, z);
            if (std::abs(map.coast_dist(p) - kOut) > kGrid) continue;
            // Each round moves the point by its remaining error: at 15 m it goes 8 m towards land,
            // at 3 m it goes 4 m back out. Repeating helps where the coast bends; points still off
            // by 1 m or more are dropped below.
            for (int i = 0; i < 4; ++i) p += inland(p) * (map.coast_dist(p) - kOut);
            if (std::max(std::abs(p.x), std::abs(p.z)) < kWorld && std::abs(map.coast_dist(p) - kOut) < 1 &&
                std::ranges::none_of(starts_, [&](Vec3 it) { return glm::distance(it, p) < kApart; }))
                starts_.push_back(p);
        }
    const ShapePtr chest = capsule_shape(0.3f, 1);
    std::erase_if(starts_, [&](Vec3 p) {  // in a rock
        const Transform at{Mat3(1), Vec3(p.x, start_height(p) + 1.2f, p.z)};
        return PhysicsWorld::of_current().overlaps(*chest, at, {.mask = collision::world});
    });
    next();
}

// Feet go 1.2 m under the surface, or 5 cm above the bed where it is shallower. With water at 0, a
// bed at -3 gives -1.2 and one at -0.5 gives -0.45.
float ShoreTrial::start_height(Vec3 p) const {
    return std::max(Water::get().water_y - 1.2f, map_.terrain_height(p) + 0.05f);
}

// Compares the coast distance 2 m to either side on both axes and points to where it falls, which
// is towards land.
Vec3 ShoreTrial::inland(Vec3 p) const {
    constexpr float d = 2;
    return normalise(Vec3(map_.coast_dist(p - Vec3(d, 0, 0)) - map_.coast_dist(p + Vec3(d, 0, 0)), 0,
                          map_.coast_dist(p - Vec3(0, 0, d)) - map_.coast_dist(p + Vec3(0, 0, d))));
}

void ShoreTrial::next() {
    if (now_ >= starts_.size()) return;
    time_ = 0;
    // Keys held for the last swim would otherwise carry over into this one.
    Input::of_current().release_all();
    const Vec3 p = starts_[now_];
    player_.respawn_at(Vec3(p.x, start_height(p), p.z));
}

void ShoreTrial::step(float dt) {
    constexpr float kWades = 0.2f;  // [m] of water over the feet
    if (now_ >= starts_.size()) return;
    time_ += dt;
    const Vec3 feet = player_.feet();
    const bool out = !player_.swimming && feet.y > Water::get().water_y - kWades;
    if (!out && time_ < kPatience && player_.alive) {
        Vec3 way = inland(feet);
        const float share = time_ / kPatience;
        // Straight in for the first 10.2 s, then slanting to the right until 18.7 s, then to the
        // left until time is up.
        if (share > 0.3f) way = normalise(way * 0.6f + glm::cross(way, kUp) * (share < 0.55f ? 1.0f : -1.0f));
        player_.set_yaw(yaw_forward(way));
        Input& keys = Input::of_current();
        keys.press("move_forward");
        std::fmod(time_, 0.8f) < 0.6f ? keys.press("jump") : keys.release("jump");
        return;
    }
    // Death in the water lands here too and counts as stuck.
    if (!out) {
        ++stuck_;
        say("no way out of the water at {:.0f}, {:.0f}: the player is at {:.1f}, {:.1f}, {:.1f}",
            starts_[now_].x, starts_[now_].z, feet.x, feet.y, feet.z);
    }
    ++now_;
    if (now_ == starts_.size())
        say("Swam to land from {} points; from {} the player did not get out.", starts_.size(), stuck_);
    next();
}

}  // namespace gallery
