#include "game/battle_royale/air_raid.h"

#include <algorithm>
#include <cmath>

#include "game/battle_royale/planes.h"
#include "game/shared/bodies.h"
#include "game/weapons/grenade.h"

namespace game {

Raid AirRaid::choose(const Storm::Circle& next, Rng& rng) {
    Raid it;
    it.center = next.any_point(rng, 0.7f);
    it.radius = std::clamp(0.45f * next.radius, LEAST_RADIUS, LARGEST_RADIUS);
    it.dir = from_yaw_forward(float(rng.real(0, 2 * kPi)));
    it.seed = rng.u32();
    return it;
}

// Half of the bombs have fallen when the plane is over the middle.
void AirRaid::enter() {
    constexpr float kHeight = 0.6f * Flight::HEIGHT;  // [m] over the ground
    plane_ = &add(Planes::build("drop"));
    const Vec3 from = raid.center - raid.dir * (PLANE_SPEED * (WARNING + BOMBING / 2));
    plane_->set_position({from.x, std::max(raid.center.y, 0.0f) + kHeight, from.z});
    plane_->set_yaw(yaw_forward(raid.dir));
}

void AirRaid::frame(float dt) {
    constexpr float kFliesOn = 14;  // [s]
    time_ += dt;
    plane_->set_position(plane_->position() + raid.dir * (PLANE_SPEED * dt));
    for (; is_bombing() && time_ >= WARNING + float(dropped_) * BOMB_GAP; ++dropped_) drop_bomb();
    if (time_ > WARNING + BOMBING + kFliesOn) free();
}

// The draws are made wherever it falls, so that all that follow fall at the same places everywhere.
void AirRaid::drop_bomb() {
    constexpr float kTop = 300, kBottom = -60;  // [m]
    const auto angle = float(rng_.real(0, 2 * kPi));
    const float away = float(std::sqrt(rng_.real())) * raid.radius;
    const Vec3 at = raid.center + away * Vec3(std::cos(angle), 0, std::sin(angle));
    if (const Hit ground = PhysicsWorld::of_current().ray({at.x, kTop, at.z}, {at.x, kBottom, at.z},
                                                          {.mask = collision::world}))
        Grenade::air_bomb(*parent(), ground.point);
}

}  // namespace game
