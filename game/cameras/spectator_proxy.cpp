#include "game/cameras/spectator_proxy.h"

#include "game/player/player.h"

namespace game {

SpectatorProxy::SpectatorProxy() {
    set_layers(0, 0);
    set_collides(false);
}

void SpectatorProxy::enter() {
    Fighter::enter();
    set_blended(false);  // it is placed anew in each frame
    if (!head_) head_ = &add<Placed>();
}

void SpectatorProxy::follow(const Doing& doing, int of_team, Vec3 feet, float dt) {
    constexpr float kFastest = 30, kSprints = 6.2f;  // [m/s]
    time += dt;
    Vec3 moved = (feet - world_position()) / std::max(dt, 0.001f);
    if (!std::exchange(placed_, true) || glm::length(moved) > kFastest) moved = Vec3(0);  // another fighter
    set_position(feet);
    velocity += (moved - velocity) * ease(10, dt);

    static_cast<Doing&>(*this) = doing;
    state = MoveState::NORMAL;
    last_shot_time = -10;
    team = of_team;
    const float speed = glm::length(flat(velocity));
    // On a cable the gun stays up.
    is_sprinting = speed > kSprints && posture_of(doing) == Posture::stands;
    bob_t += dt * Player::bob_rate(speed, is_sprinting, is_tac_sprinting, is_crouching);
}

}  // namespace game
