/*
 * Moves a camera through a map, one standing place after the other, and makes a lit map dark. Each
 * second step() tries points over the field until one has level ground with room for a body. From
 * there rays go out all round, and the camera turns to the longest. Two counters run apart: one
 * counts tries and spreads the points, the other counts places found and picks the starting
 * height.
 */
#include "tools/gallery/tour.h"

#include <cstdio>

#include "engine/physics/physics.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "game/match/night_lights.h"
#include "game/shared/collision.h"

namespace gallery {

void Tour::step(float dt) {
    time_ -= dt;
    if (time_ > 0) return;
    // Adds to the rest instead of resetting it, so late steps do not add up. After 200 misses the
    // camera stays, and the search goes on a second later with new points.
    time_ += 1;
    for (int i = 0; i < 200 && !stand_at_next(); ++i) {
    }
}

bool Tour::stand_at_next() {
    constexpr float kEyes = 1.65f, kFar = 150;
    constexpr int kWays = 48;
    static const ShapePtr body = capsule_shape(0.4f, 1.7f);
    PhysicsWorld& world = PhysicsWorld::of_current();
    // Spread evenly, whatever the number of places.
    ++tries_;
    // Each try moves on by a fixed fraction and wraps: the first gives u = 0.255, thus x = -0.49
    // of the half width.
    const float u = std::fmod(0.5f + 0.7548777f * float(tries_), 1),
                v = std::fmod(0.5f + 0.5698403f * float(tries_), 1);
    const Vec3 from((2 * u - 1) * half_.x, above_[size_t(place_) % above_.size()], (2 * v - 1) * half_.y);
    const Hit ground = world.ray(from, from - kUp * (from.y + 10), {.mask = game::collision::world});
    // Refuses slopes steeper than about 37 degrees, whose normal has y below 0.8, and places where
    // a body would touch something.
    if (!ground || ground.normal.y < 0.8f ||
        world.overlaps(*body, {Mat3(1), ground.point + Vec3(0, 1.05f, 0)}, {.mask = game::collision::world}))
        return false;
    const Vec3 eye = ground.point + Vec3(0, kEyes, 0);
    float most = 0;
    Vec3 best(0, 0, -1);
    // Looks every 7.5 degrees. A ray that hits nothing counts as 150 m, and of equal distances the
    // first wins.
    for (int i = 0; i < kWays; ++i) {
        const Vec3 way = from_yaw_forward(float(i) * 2 * kPi / kWays);
        const Hit hit = world.ray(eye, eye + way * kFar, {.mask = game::collision::world});
        const float far = hit ? glm::distance(eye, hit.point) : kFar;
        if (far > most) most = far, best = way;
    }
    std::printf("%2d  %6.1f %5.1f %6.1f  sees %.0f m\n", ++place_, eye.x, ground.point.y, eye.z, most);
    camera_.set_local({looking_along(normalise(best + Vec3(0, 0.02f, 0))), eye});
    return true;
}

// Changes the given map in place, so its sun and environment must exist. The sky's share in
// ambient light and fog is set to 0, leaving the colours given here to decide.
void make_night(Placed& root, game::BuiltMap& map) {
    map.sun_light->color = {0.55f, 0.65f, 0.9f};
    map.sun_light->energy = 0.12f;
    Environment& air = *map.environment;
    air.background = Environment::Background::color;
    air.background_color = {0.02f, 0.025f, 0.04f};
    air.ambient = {0.4f, 0.5f, 0.75f};
    air.ambient_energy = 0.05f;
    air.ambient_from_sky = 0;
    air.fog_from_sky = 0;
    air.fog_color = {0.02f, 0.025f, 0.035f};
    air.auto_exposure_max = 1.4f;
    game::setup_night_lights(root, 80);
}

}  // namespace gallery
