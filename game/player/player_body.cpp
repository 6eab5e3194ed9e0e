// The body that throws the player's shadow.
#include <algorithm>

#include "game/core/teams.h"
#include "game/player/body/pose_modifier.h"
#include "game/player/body/skin_model.h"
#include "game/player/player.h"
#include "game/weapons/weapon.h"

namespace game {

void Player::add_body() {
    constexpr float kScale = 0.95f;  // as all fighters are shown
    const Color color = team < 0 ? SkinModel::NO_TEAM : Teams::color(team);
    body = &add(SkinModel::create(Skins::player_skin(), color, Skins::player_outfit()));
    body->set_scale(kScale);
    body->set_shadow_only(true);
}

// It throws the shadow of what others see, with the head where the eyes are.
void Player::animate_body() {
    constexpr float kShare = 0.25f;  // of the way, each step
    const Shape shape = shape_of(*this);
    const bool crouches = shape.clip.empty() && shape.eyes < EYE_STAND;
    const Vec3 at = flat(body->off_eyes(*body, shape.leaning(lean)));
    body->set_rotation(lerp(body->rotation(), Vec3(0, 0, -0.2f * lean), kShare));
    body->set_position(lerp(body->position(), at, kShare));

    const float speed = flat_speed();
    if (!shape.clip.empty())
        body->play(shape.clip, 0.25f, std::min(glm::length(velocity) / 1.3f, 1.6f));
    else if (crouches)
        body->play(speed > 0.5f ? "Crouch_F" : "Crouch_Idle", 0.2f);
    else if (speed > 1)
        body->play("Run_Gun", 0.2f, std::clamp(speed / 6, 0.6f, 1.6f));
    else if (aim() > 0.5f)
        body->play("Idle_Shoot", 0.2f);
    else
        body->play("Idle", 0.25f);
}

}  // namespace game
