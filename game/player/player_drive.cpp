/*
 * Seats the player in a vehicle, passes the controls on to it, and lets the player out again.
 * While seated, the player has no collisions and is carried along: each step moves the player to
 * the seat, and each drawn frame places the visible body and the camera. Getting out undoes all
 * this and leaves the car as a ghost that the player can pass through until clear of it. The order
 * matters on the way in, since the body can only be seated once the vehicle is set.
 */
#include "game/player/player_drive.h"

#include <algorithm>

#include "game/core/career/battle_pass.h"
#include "game/player/body/pose_modifier.h"
#include "game/player/body/skin_model.h"
#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/shared/network.h"
#include "game/vehicles/exit_spot.h"
#include "game/vehicles/vehicle.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr float kPitch = -0.2f;  // [rad] of the camera, until the player turns it

constexpr Vec3 up(float by) { return {0, by, 0}; }

}  // namespace

bool Player::enter_vehicle(VehicleBody& car) { return activity<Driving>().get_in(car); }
void Player::exit_vehicle(bool forced) { activity<Driving>().get_out(forced); }
bool Player::vehicle_just_changed() { return activity<Driving>().just_changed(); }

// Times are in seconds and the lock in milliseconds: 0.2 s after a change counts as 200. It holds
// after getting in as well as out.
bool Driving::just_changed() const { return (me.time - changed_) * 1000 < PlayerRules::VEHICLE_F_LOCK_MS; }

// --- in and out --------------------------------------------------------------------------------------------

bool Driving::get_in(VehicleBody& car) {
    // Asked before anything changes, so a refusal leaves the player as before.
    if (!car.may_board(me)) return false;
    me.end_activity();
    seated_ = true;
    me.vehicle = &car;
    changed_ = me.time;
    me.state = MoveState::VEHICLE;
    me.is_crouching = me.is_prone = false;
    me.weapon->ads = 0;
    me._reset_lean();
    me.cancel_heal();
    me.set_collides(false);
    me.velocity = Vec3(0);
    car.set_driver(&me);
    if (const std::string paint = BattlePass::vehicle_paint(car.kind);
        !paint.empty() && !Network::current().is_online())
        car.paint_skin(paint);
    // The angles are relative to the car's heading, so a yaw of 0 looks from straight behind.
    yaw_ = 0, pitch_ = kPitch, looked_ = 0;
    heading_ = yaw_forward(car.forward()), reach_ = car.fit.cam_dist;
    show_body(true);
    follow_seat();
    me.snap();
    return true;
}

void Driving::get_out(bool forced) {
    constexpr float kKept = 0.3f, kMost = 5;  // of the car's speed; m/s
    // Makes the call harmless for someone on foot, as when set_inactive runs at every death.
    if (!seated_) return;
    seated_ = false;
    const Ref<VehicleBody> car = me.vehicle && me.vehicle->inside() ? me.vehicle : Ref<VehicleBody>();
    me.vehicle = nullptr;
    changed_ = me.time;
    me.state = MoveState::NORMAL;
    me.velocity = Vec3(0);
    if (car) {
        // At 10 m/s the player keeps 3; at 20 it would be 6, which is cut to 5. Upward speed is
        // dropped, so a bouncing car throws nobody into the air.
        Vec3 speed = car->velocity() * kKept;
        speed.y = std::min(speed.y, 0.0f);
        if (const float fast = glm::length(speed); fast > kMost) speed *= kMost / fast;
        // The wheel is freed only if this player still has a place in the car.
        if (car->has_occupant(me)) car->set_driver(nullptr);
        me.set_position(exit_spot(*car, me));
        me.set_yaw(yaw_forward(car->forward()));
        if (!forced) me.velocity = speed;
        const Vec3 above = car->world().inverse()(me.feet());
        // False on its roof, where the player stands.
        pass_through(above.y > car->fit.box.y ? nullptr : car.get());
    }
    me.head().set_pitch(0);
    me.set_collides(me.alive);
    me.leave_floor();
    me.forget_fall();
    show_body(false);
    me.camera->fov = Player::base_fov();
    me._snap_view();
}

// For a moment, and until the player stands clear of the car, nothing pushes the two apart.
void Driving::pass_through(VehicleBody* car) {
    // The car left before becomes solid again, so at most one is passed through; leaving the same
    // car anew just restarts its time.
    if (ghost_ && ghost_ != car) me.ignore(*ghost_, false);
    ghost_ = car;
    ghost_t_ = 0;
    if (car) me.ignore(*car);
}

void Driving::update_ghost(float dt) {
    constexpr float kLeast = 1, kClear = PlayerRules::RADIUS + 0.02f;  // [s, m]
    if (!ghost_ || ghost_ == me.vehicle) return;
    ghost_t_ += dt;
    // In the car's own axes, without sign, one test serves both sides: a car 2 m wide lets go at 1
    // + RADIUS + 0.02 from its middle.
    const Vec3 at = glm::abs(ghost_->world().inverse()(me.feet())), half = ghost_->fit.box / 2.0f;
    if (ghost_t_ <= kLeast) return;
    if (at.x > half.x + kClear || at.z > half.z + kClear) return pass_through(nullptr);
    if (me.alive) push_out(half, dt);
}

// No player stays inside the car, where no shot could hit.
void Driving::push_out(Vec3 half, float dt) {
    constexpr float kFast = 8;  // [m/s]
    const Transform car = ghost_->world();
    const Vec3 at = car.inverse()(me.feet());
    if (at.y > ghost_->fit.box.y || at.y < -PlayerRules::STAND_HEIGHT) return;
    // The shorter way out wins: with half sizes 1 and 2 and the feet at x -0.7, z 0.5, it is 0.3
    // to the side against 1.5 to the end, so the push goes to -x.
    const float beside = half.x - std::abs(at.x), behind = half.z - std::abs(at.z);
    const Vec3 out =
        beside < behind ? Vec3(std::copysign(1.0f, at.x), 0, 0) : Vec3(0, 0, std::copysign(1.0f, at.z));
    // Flattened, so a tilted car pushes neither up nor into the ground. If something blocks the
    // way, the player stays for this step.
    const Vec3 way = normalise(flat(car.basis * out)) * (kFast * dt);
    if (!me.test(way)) me.set_position(me.feet() + way);
}

// --- at the wheel ------------------------------------------------------------------------------------------

bool Driving::step(float, Vec2) {
    if (!seated_) return false;
    // A wreck or a vehicle that is gone puts the player out without any of its speed.
    if (!me.vehicle || !me.vehicle->alive) {
        get_out(true);
        return true;
    }
    VehicleBody& car = *me.vehicle;
    if (me.can_act()) {
        const Vec2 input = me.move_input();
        car.throttle = -input.y;
        car.steer = input.x;
        car.handbrake = me._pressed("jump");
        // Without the lock, the press that got the player in could get them out again at once.
        if (me._just("interact") && !just_changed()) {
            get_out(false);
            return true;
        }
    } else {
        // Otherwise the car would go on with the last throttle and steering.
        car.throttle = car.steer = 0;
    }
    follow_seat();
    me.velocity = car.velocity();
    return true;
}

void Driving::follow_seat() {
    me.set_position(me.vehicle->seat_transform().origin - up(Player::SEAT_FEET));
    me.set_yaw(yaw_forward(me.vehicle->forward()));
}

// --- what is seen ------------------------------------------------------------------------------------------

void Driving::show_body(bool seated) {
    me.weapon->set_visible(!seated);  // the healing hands too, since the camera is behind the car
    SkinModel& body = *me.body;
    // First tied to the player again, so the zeros below are relative to the player and not to the
    // world.
    body.set_independent(false);
    body.set_position(Vec3(0));
    body.set_rotation(Vec3(0));
    body.set_shadow_only(!seated);
    if (body.pose) body.pose->sit = seated ? 1 : 0;
    if (body.pose) body.pose->crouch = 0;
    if (!seated) return;
    // Measured before seat_body, which uses it to bring the hips and not the feet to the seat.
    hips_ = Vehicle::hip_height(body);
    body.set_independent(true);
    body.play("Idle", 0.1f);
    seat_body();
}

void Driving::seat_body() const {
    const Transform seat = me.vehicle->seat_transform_interpolated();
    // Takes any scale out of the seat's axes; the body's own is then put back. The shift runs
    // along the seat's up axis, so the hips stay in place when the car tilts: hips at 0.9 and a
    // sink of 0.1 lower the body by 0.8.
    const Mat3 turned = orthonormalised(seat.basis);
    me.body->set_world({turned * me.body->scale().x, seat.origin - turned[1] * (hips_ - Player::SEAT_SINK)});
}

void Driving::look(float yaw, float pitch) {
    yaw_ += yaw;
    pitch_ = std::clamp(pitch_ + pitch, -1.1f, 0.3f);
    // Holds off the camera's return behind the car, which needs 1.5 s without a look and a speed
    // above 3.
    looked_ = 0;
}

bool Driving::place_camera(float dt) {
    if (!me.vehicle) return false;
    const VehicleBody& car = *me.vehicle;
    seat_body();

    looked_ += dt;
    if (looked_ > 1.5f && car.speed() > 3) {
        yaw_ = angle_blend(yaw_, 0, ease(1.8f, dt));
        pitch_ += (kPitch - pitch_) * ease(1.5f, dt);
    }
    const Transform place = car.drawn();
    const Vec3 ahead = flat(place.basis * kForward);
    if (glm::length(ahead) > 0.3f) heading_ = yaw_forward(ahead);  // on its nose it has none
    const Vec3 pivot = place.origin + up(0.65f * car.fit.cam_h);
    const Vec3 back = from_euler({pitch_, heading_ + yaw_, 0}) * Vec3(0, 0, 1);

    // A wall pulls it in at once; behind the wall it comes out again softly.
    constexpr float kSkin = 0.4f, kNearest = 1.2f;  // [m]
    const Body* both[] = {&car, &me};
    // Reaches kSkin beyond the camera's place, to notice a wall just behind it. Car and player are
    // left out, or they would block the view themselves.
    const Hit wall = PhysicsWorld::of_current().ray(pivot, pivot + back * (car.fit.cam_dist + kSkin),
                                                    {.mask = collision::world, .without = both});
    // A wall at 3 m leaves 2.6. At 1.4 it would leave 1.0, which is raised to 1.2; at 1.0 the cap
    // below brings that 1.2 down to 0.9.
    float room = wall ? std::max(wall.distance - kSkin, kNearest) : car.fit.cam_dist;
    // Or the camera would look into the house beside the car.
    if (wall) room = std::min(room, wall.distance - 0.1f);
    // From 6 to a room of 2 the smaller value wins at once; from 2 to 6 with an ease of 0.1 it
    // only goes to 2.4.
    reach_ = std::min(room, reach_ + (room - reach_) * ease(4, dt));
    const Vec3 eye = pivot + back * reach_;
    me.camera->set_world({looking_along(pivot + up(0.3f) - eye), eye});
    // Speed widens the view by half its value: 10 degrees at 20, and never more than 15.
    const float wide = Player::base_fov() + std::min(0.5f * car.speed(), 15.0f);
    me.camera->fov += (wide - me.camera->fov) * ease(3, dt);
    return true;
}

}  // namespace game
