// From where the player sees: the camera with its bob, dips and kicks, and the lean.
#include <algorithm>

#include "game/core/settings.h"
#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr float kHead = 0.2f, kEye = 0.08f;  // [m] that they keep off walls while leaning
constexpr float kComesIn = 0.1f;             // [s] for a full lean

}  // namespace

float Player::base_fov() { return GameSettings::cam_fov(); }

void Player::add_recoil(float pitch, float yaw, float kept) {
    turn(yaw * kept, pitch * kept);
    recoil_offset += Vec2(pitch, yaw) * (1 - kept);
}

void Player::shake(float amount) {
    Rng& rng = game().fx_rng;
    float pitch = float(rng.real(-amount, amount));
    float yaw = float(rng.real(-amount, amount));
    recoil_offset += Vec2(pitch, yaw);
}

void Player::_snap_view() {
    slip = {};
    eyes_before_ = eyes_now_ = eyes();
    snap();
}

void Player::Slip::advance(float dt) {      // a critically damped spring, exactly
    constexpr float kRate = 14, kMost = 8;  // 1/s, m/s
    if (float fast = glm::length(speed); fast > kMost) speed *= kMost / fast;
    const Vec3 pull = speed + away * kRate;
    const float left = std::exp(-kRate * dt);
    away = (away + pull * dt) * left;
    speed = (speed - pull * (kRate * dt)) * left;
}

// --- the camera, every frame -------------------------------------------------------------------------------

// Also at the wheel: shots taken there must not be felt after getting out.
void Player::fade_jolts(float dt) {
    look_.hit_shake = std::max(look_.hit_shake - 2.4f * dt, 0.0f);
    recoil_offset *= 1 - ease(10, dt);
}

void Player::update_camera(float dt) {
    const float speed = flat_speed(), aiming = aim();
    const bool on_floor = is_on_floor(), walks = on_floor && state == MoveState::NORMAL;
    const float freedom = 1 - 0.7f * aiming;
    auto follow = [dt](auto& value, auto target, float rate) { value += (target - value) * ease(rate, dt); };

    // The head goes up and down once a footstep and from side to side once in two.
    if (walks && speed > 0.5f) bob_t += bob_rate(speed, is_sprinting, is_tac_sprinting, is_crouching) * dt;
    const float bob = walks ? std::clamp(speed / SPRINT_SPEED, 0.0f, 1.3f) * (1 - 0.85f * aiming) : 0;
    const float run = is_tac_sprinting ? 2.0f : is_sprinting ? 1.5f : 1.0f;
    const float side = std::cos(bob_t / 2), up = std::sin(bob_t);
    follow(look_.offset, Vec3(side * 0.035f, up * 0.045f, 0) * (bob * run), 30);
    follow(look_.shake, Vec3(up * 0.0045f, side * 0.0025f, side * 0.0065f) * (bob * (run - 1) * 2), 30);
    Vec3 shaken = look_.shake;

    look_.hit_offset = Vec3(0);
    if (look_.hit_shake > 0) {
        float k = look_.hit_shake * look_.hit_shake * (1 - 0.35f * aiming);
        float t = time + game().fraction() * kStep;
        shaken += Vec3(std::sin(41 * t) * 0.022f, std::cos(53 * t) * 0.022f, std::sin(29 * t) * 0.03f) * k;
        look_.hit_offset = Vec3(std::sin(47 * t), std::cos(37 * t), 0) * (0.016f * k);
    }

    float fov = base_fov() + (state == MoveState::SLIDING ? 8 : is_tac_sprinting ? 12 : is_sprinting ? 6 : 0);
    follow(camera->fov, lerp(fov, weapon->ads_fov(), aiming), 10);

    // Knees give way on landing and push at a jump.
    if (on_floor && !look_.on_floor)
        look_.dip.speed -= std::min(std::max(-look_.rise * 0.16f, 0.0f), 1.5f) * freedom;
    else if (!on_floor && look_.on_floor && velocity.y > 1)
        look_.dip.speed -= 0.35f * freedom;
    look_.on_floor = on_floor;
    look_.rise = velocity.y;
    look_.dip.advance(0, 110, 13, dt);

    float strafe = glm::dot(velocity, right()) / SPRINT_SPEED;
    follow(look_.strafe, std::clamp(strafe, -1.0f, 1.0f), 7);
    float roll = -look_.strafe * 0.011f * freedom - lean * LEAN_ROLL;
    if (state == MoveState::SLIDING) roll += 0.07f - look_.strafe * 0.05f;
    follow(look_.roll, roll, 8);

    look_.turned = shaken + Vec3(recoil_offset.x + look_.dip.value * 0.1f, recoil_offset.y, look_.roll);
}

void Player::update_sky_camera(float dt) {
    const bool falls = sky_state == SkyState::FREEFALL;
    camera->fov += (base_fov() + (falls ? 18 : 6) - camera->fov) * ease(4, dt);
    look_.offset *= 1 - ease(8, dt);
    look_.roll *= 1 - ease(4, dt);
    look_.dip.advance(0, 110, 13, dt);
    look_.on_floor = false;
    look_.rise = velocity.y;

    look_.turned = Vec3(0, 0, look_.roll);
}

// The place is blended between steps; yaw and pitch are taken as they are, or looking around would lag.
void Player::place_camera() {
    const float now = game().fraction();
    Vec3 eye = lerp(eyes_before_.head, eyes_now_.head, now);
    if (eye.x != 0) {  // leaning, and perhaps turned towards a wall since
        const float side = std::copysign(1.0f, eye.x), room = lean_room(side, kEye) * LEAN_DIST;
        eye.x = side * std::min(std::abs(eye.x), room);
    }
    Vec3 feet = drawn_position() + lerp(eyes_before_.slip, eyes_now_.slip, now);
    Mat3 trunk = from_yaw(rotation().y), neck = from_euler({head_->rotation().x, 0, 0});
    Vec3 offset = neck * (look_.offset + look_.hit_offset) + Vec3(0, look_.dip.value, 0);
    Mat3 turned = from_euler(look_.turned + Vec3(lerp(eyes_before_.dip, eyes_now_.dip, now), 0, death_roll));
    camera->set_world({trunk * neck * turned, feet + trunk * (eye + offset)});
}

// --- leaning round a corner --------------------------------------------------------------------------------

void Player::update_lean(float dt) {
    float wanted = 0;
    const bool climbs = wall_climbing || busy();  // the hands are taken
    if (can_act() && state == MoveState::NORMAL && !climbs && !is_sprinting && !is_prone)
        wanted = (_pressed("lean_right") ? 1.0f : 0.0f) - (_pressed("lean_left") ? 1.0f : 0.0f);
    const float before = std::abs(lean);
    lean = toward(lean, wanted, LEAN_SPEED * dt);
    if (lean != 0) {
        // Also for what will be beside the head when it has come in.
        const float side = std::copysign(1.0f, lean),
                    room =
                        std::min(lean_room(side, kHead), lean_room(side, kHead, flat(velocity) * kComesIn));
        const float most = std::max(room, std::min(before - dt / kComesIn, lean_room(side, kEye)));
        lean = side * std::min(std::abs(lean), most);
    }
    head_->set_position({lean * LEAN_DIST, head_->position().y, 0});
    lean_box->set_shape_enabled(0, std::abs(lean) >= 0.3f);
}

float Player::lean_room(float side, float radius, Vec3 ahead) const {
    constexpr float kOff = 0.05f;  // [m] from what is ahead, or it would count as beside the head
    auto free = [this](Vec3 from, Vec3 way, float thick) {
        return PhysicsWorld::of_current().sweep_sphere(
            from, from + way, thick, {.mask = collision::world | collision::doors, .self = this});
    };
    Vec3 head = feet() + Vec3(0, head_->position().y, 0);
    if (ahead != Vec3(0)) head += ahead * free(head, ahead, radius + kOff);
    return free(head, from_yaw(rotation().y) * Vec3(side * LEAN_DIST, 0, 0), radius);
}

void Player::_reset_lean() {
    lean = 0;
    head_->set_position({0, head_->position().y, 0});
    lean_box->set_shape_enabled(0, false);
}

}  // namespace game
