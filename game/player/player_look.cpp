// Where the player looks: mouse, pad and touch turn the body's yaw and the
// head's pitch at once, and players who aim without a mouse get help.
#include <algorithm>

#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/player/player.h"
#include "game/player/player_drive.h"
#include "game/shared/bodies.h"
#include "game/shared/fighter.h"
#include "game/shared/mode.h"
#include "game/weapons/sight.h"
#include "game/weapons/weapon.h"

namespace game {

namespace {

constexpr float kMaxPitch = radians(89);

float setting(std::string_view key) { return float(GameSettings::v(key).real()); }
float inverted(std::string_view key) { return GameSettings::v(key).flag() ? -1.0f : 1.0f; }

}  // namespace

void Player::turn(float yaw, float pitch) {
    set_yaw(rotation().y + yaw);
    head_->set_pitch(std::clamp(head_->rotation().x + pitch, -kMaxPitch, kMaxPitch));
}

float Player::ads_sens_scale() const { return std::clamp(weapon->ads_fov() / base_fov(), 0.3f, 1.0f); }

void Player::mouse_look(Vec2 motion) {
    if (vehicle) {
        const float turned = MOUSE_SENS * setting("mouse_sensitivity");
        return activity<Driving>().look(-motion.x * turned, -motion.y * turned * inverted("invert_y"));
    }
    float sensitivity = MOUSE_SENS * setting("mouse_sensitivity") * (1 - 0.4f * aim());
    if (aim() > 0.5f) sensitivity *= ads_sens_scale() * setting("ads_sensitivity");
    if (touch_active && assist_.target) sensitivity *= 1 - TOUCH_ASSIST_SLOW * assist_.strength;
    const Vec2 turned{-motion.x * sensitivity, -motion.y * sensitivity * inverted("invert_y")};
    turn(turned.x, turned.y);
    weapon->add_sway(motion);
    if (!touch_active) return;
    constexpr float kRests = 0.15f;  // [s] a slow finger moves by a pixel now and then
    for (int axis : {0, 1})
        if (turned[axis] != 0) thumb_.turns[axis] = turned[axis], thumb_.rests[axis] = kRests;
    pull_to_target(Vec2(TOUCH_ASSIST_PULL * assist_.strength * glm::length(turned)), thumb_.turns);
}

void Player::pad_look(float dt) {
    Input& input = Input::of_current();
    const bool has_pad = !input.pad_name().empty();
    if (pad_sprint_ && (!has_pad || glm::length(move_input()) < 0.25f)) {
        pad_sprint_ = false;
        input.release("sprint");
    }
    if (!has_pad || !can_act()) return;
    if (!vehicle) assist_update(dt);

    Vec2 stick{input.axis(PadAxis::right_x), input.axis(PadAxis::right_y)};
    float length = glm::length(stick);
    if (length < PAD_DEAD) return;
    float bent = (std::min(length, 1.0f) - PAD_DEAD) / (1 - PAD_DEAD);
    stick *= bent * bent / length;
    float rate = PAD_SPEED * setting("pad_sensitivity");
    if (vehicle)
        return activity<Driving>().look(-stick.x * rate * dt,
                                        -stick.y * rate * dt * inverted("pad_invert_y"));
    if (aim() > 0.5f) rate *= ads_sens_scale() * setting("pad_ads_sensitivity");
    rate *= 1 - ASSIST_SLOW * assist_.strength;
    const Vec2 turned{-stick.x * rate * dt, -stick.y * rate * dt * inverted("pad_invert_y")};
    turn(turned.x, turned.y);
    weapon->add_sway(stick * (90 * dt));
    pull_to_target({ASSIST_PULL * assist_.strength * dt, 0}, turned);
}

void Player::touch_assist(float dt) {
    assist_update(dt);
    thumb_.rests -= dt;
    for (int axis : {0, 1})
        if (thumb_.rests[axis] <= 0) thumb_.turns[axis] = 0;
    if (!can_act() || vehicle) return;
    float step = TOUCH_ASSIST_TRACK * assist_.strength * dt * (aim() > 0.5f ? 1.6f : 1.0f);
    pull_to_target(Vec2(step), thumb_.turns);
}

void Player::assist_update(float dt) {
    assist_.wait -= dt;
    bool by_pad = GameSettings::v("pad_assist").flag() && GameInputSounds::pad_active();
    if (!Mode::present() || !(by_pad || touch_active)) {
        assist_.target = nullptr;
        assist_.strength = 0;
        return;
    }
    if (assist_.wait > 0) return;
    assist_ = {nullptr, 0, 0.1f};

    const float cone = touch_active ? TOUCH_ASSIST_ANGLE : ASSIST_ANGLE;
    float best = cone;
    Vec3 eye = camera->world_position(), look = camera->forward();
    for (const Ref<Fighter>& one : Mode::current().combatants) {
        if (!one || one == this || !one->alive || is_ally(*this, *one)) continue;
        Vec3 chest = *one->get_aim_point(), way = chest - eye;
        float distance = glm::length(way);
        if (distance < 0.5f || distance > ASSIST_RANGE) continue;
        float angle = std::acos(std::clamp(glm::dot(way / distance, look), -1.0f, 1.0f));
        if (angle >= best) continue;
        const bool over_cover = !Sight::sees_at(*this, *one, chest);
        if (over_cover && !Sight::sees(*this, *one)) continue;
        best = angle;
        assist_.target = one;
        assist_.at_head = over_cover;
        assist_.strength = 1 - angle / cone;
    }
}

// Turns toward the target's chest, or its head if no more of it shows, by at most these steps, to the left and up. A
// player who turns away from it, to lead a runner or to look elsewhere, is not held back.
void Player::pull_to_target(Vec2 most, Vec2 thumb) {
    if (!assist_.target || assist_.strength <= 0) return;
    const Fighter& target = *assist_.target;
    const Vec3 at = camera->world().inverse()(assist_.at_head ? target.eye_point() : *target.get_aim_point());
    Vec2 way = Vec2(-at.x, at.y) / std::max(-at.z, 1.0f);
    for (int axis : {0, 1})
        way[axis] = way[axis] * thumb[axis] < 0 ? 0 : std::clamp(way[axis], -most[axis], most[axis]);
    turn(way.x, way.y);
}

}  // namespace game
