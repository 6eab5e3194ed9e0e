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

void Player::animate_body() {
    constexpr float kShare = 0.25f;  // of the way, each step
    const Vec3 lying{-kPi / 2, 0, 0}, at = is_prone ? Vec3(0, 0.18f, 0.85f) : Vec3(0);
    const Vec3 turned = (is_prone ? lying : Vec3(0)) + Vec3(0, 0, -0.2f * lean);
    body->set_rotation(lerp(body->rotation(), turned, kShare));
    body->set_position(lerp(body->position(), at, kShare));
    if (body->pose) body->pose->crouch = lerp(body->pose->crouch, is_crouching ? 1 : 0, kShare);

    const float speed = flat_speed();
    if (is_prone)
        body->play("Idle", 0.25f, 0.5f);
    else if (speed > 1)
        body->play("Run_Gun", 0.2f, std::clamp(speed / 6, 0.6f, 1.6f));
    else if (aim() > 0.5f)
        body->play("Idle_Shoot", 0.2f);
    else
        body->play("Idle", 0.25f);
}

}  // namespace game
