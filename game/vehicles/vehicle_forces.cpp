// What moves it: four springs and tyres, or four floats, and the hand that steers. All of it goes by how it moves
// now and acts in the step that follows, once.
#include <algorithm>

#include "game/core/sound/sfx.h"
#include "game/shared/bodies.h"
#include "game/shared/water.h"
#include "game/vehicles/vehicle.h"
#include "game/worldkit/ground_marks.h"

namespace game {
namespace {

constexpr float kGravity = 9.8f;
constexpr float kBrake = 14;  // [m/s2]

Vec3 along_ground(Vec3 way, Vec3 normal) { return way - normal * glm::dot(way, normal); }

}  // namespace

// Wheels stand on the world, but not on fighters or bears.
Hit Vehicle::below(Vec3 mount, Vec3 way) const {
    PhysicsWorld& all = PhysicsWorld::of_current();
    Query query{.mask = collision::world | collision::doors, .self = this};
    const Hit hit = all.ray(mount, mount + way, query);
    if (!hit || (hit.body->kind() != Body::Kind::character && !ignores(*hit.body))) return hit;
    const Body* somebody[] = {hit.body};
    query.without = somebody;
    return all.ray(mount, mount + way, query);
}

// Grass, sand and mud hold less than a road.
float Vehicle::tyre_grip(float dt) {
    constexpr float kSoft = 0.7f, kLookEvery = 0.15f;  // factor; s
    look_in_ -= dt;
    if (look_in_ <= 0) {
        look_in_ = kLookEvery;
        on_soft_ground_ =
            GroundMarks::takes(GroundMarks::SOFT_TYRE, Sfx::surface_at(*this, world_position()));
    }
    return def->grip * (on_soft_ground_ ? kSoft : 1.0f);
}

void Vehicle::push_wheels(float dt, float forward) {
    if (wheels_.empty()) return;
    constexpr float kRearSlip = 0.35f;   // of the grip, with the handbrake
    constexpr float kSideShare = 0.35f;  // of a tyre's sideways speed that a step takes
    constexpr float kMostLoad = 0.8f;    // [m] of spring
    const Transform at = world();
    const Vec3 up = at.basis[1];
    const float share = mass / float(wheels_.size()), fast = clamp01(std::abs(forward) / def->max_speed);
    const Mat3 lock = about_axis(up, -steering_ * MAX_STEER * lerp(1, 0.35f, fast));
    const float grip = tyre_grip(dt);

    float drive = 0;  // [m/s2]
    if (driver && throttle > 0)
        drive = forward < -0.5f            ? kBrake
                : forward < def->max_speed ? def->accel * (1 - 0.6f * forward / def->max_speed)
                                           : 0;
    else if (driver && throttle < 0)
        drive = forward > 0.5f ? kBrake : forward > -def->reverse ? 0.6f * def->accel : 0;
    drive *= throttle;
    if (handbrake) drive -= std::copysign(std::min(std::abs(forward) / dt * 0.1f, 8.0f), forward);
    const bool coasts = std::abs(throttle) <= 0.05f;
    const float rolling = !driver ? 4 : coasts ? 0.6f : 0.12f;  // [1/s]
    const bool holds = (handbrake || coasts) && std::abs(forward) < (driver ? 0.5f : 1.0f);

    for (Wheel& wheel : wheels_) {
        const Vec3 mount = at(wheel.pos + Vec3(0, SUSP_REST, 0));
        const Hit ground = below(mount, -up * (SUSP_REST + SUSP_DROOP + fit.radius));
        if (!ground) {
            wheel.comp += (-SUSP_DROOP - wheel.comp) * ease(10, dt);
            continue;
        }
        ++wheels_down_;
        const Vec3 moves = velocity_at(mount);
        wheel.comp = SUSP_REST + SUSP_STATIC + fit.radius - ground.distance;
        const float load = std::clamp(stiffness_ * wheel.comp - damping_ * glm::dot(moves, up), 0.0f,
                                      kMostLoad * stiffness_);
        push(up * load, mount);

        Vec3 ahead = at.basis * kForward, aside = at.basis[0];
        if (wheel.front()) ahead = lock * ahead, aside = lock * aside;
        ahead = normalise(along_ground(ahead, ground.normal));
        aside = normalise(along_ground(aside, ground.normal));
        // What pulls it down a slope: a tyre that doesn't slide, and a brake that holds, give as much back.
        const Vec3 downhill = along_ground({0, -kGravity, 0}, ground.normal);
        const float most =
            grip * (handbrake && !wheel.front() ? kRearSlip : 1) * std::max(load, 0.5f * share * kGravity);
        const float sideways =
            -share * (glm::dot(moves, aside) / dt * kSideShare + glm::dot(downhill, aside));
        float onward = share * (drive - rolling * glm::dot(moves, ahead));
        if (holds) onward -= std::clamp(share * glm::dot(downhill, ahead), -most, most);
        push(aside * std::clamp(sideways, -most, most) + ahead * onward, ground.point);
    }
}

void Vehicle::push_floats(float forward) {
    if (fit.floats.empty()) return;
    constexpr float kDraught = 0.18f;  // [m] at which the water carries it
    const float level = Water::get().water_y, share = mass / float(fit.floats.size());
    const Transform at = world();
    for (Vec3 it : fit.floats) {
        const Vec3 p = at(it);
        const float depth = level - p.y;
        if (depth <= 0 || !Water::in_water({p.x, level - 0.3f, p.z})) continue;
        ++floats_wet_;
        const float lift =
            share * (kGravity * std::clamp(depth / kDraught, 0.0f, 3.0f) - 3 * velocity_at(p).y);
        push(Vec3(0, std::max(lift, 0.0f), 0), p);
    }
    wake_->set_active(floats_wet_ >= 2 && speed() > 3);
    if (!floats_wet_) return;

    const float wet = float(floats_wet_) / float(fit.floats.size());
    const Vec3 ahead = normalise(flat(at.basis * kForward)), aside = normalise(flat(at.basis[0]));
    const Vec3 v = velocity();
    push((aside * (-2.2f * glm::dot(v, aside)) - ahead * (0.25f * glm::dot(v, ahead))) * (mass * wet));
    if (!driver || floats_wet_ < 2) return;
    float thrust = 0;
    if (throttle > 0 && forward < def->max_speed) thrust = 1 - 0.5f * forward / def->max_speed;
    if (throttle < 0 && forward > -def->reverse) thrust = 0.5f;
    push(ahead * (throttle * mass * def->accel * thrust), at({0, 0.1f, 1.3f}));
    turn(aside * (throttle * mass * 1.2f * wet));  // the bow rises
}

// Run aground it has no thrust. The driver pushes with the feet until it floats again, over wet sand.
void Vehicle::push_off(float forward) {
    constexpr float kWalks = 1.5f, kPush = 4, kSlides = 0.15f;  // [m/s, m/s²], friction
    const bool aground = driver && floats_wet_ < int(fit.floats.size());
    friction = aground ? kSlides : def->friction;
    if (!aground || floats_wet_ >= 2 || throttle == 0 || std::abs(velocity().y) > 1) return;
    if (forward * std::copysign(1.0f, throttle) < kWalks)
        push(normalise(flat(world().basis * kForward)) * (throttle * kPush * mass));
}

// Where it drives, the ground is too steep to walk on, and higher than any rock.
bool Vehicle::before_cliff() const {
    constexpr float kHigh = 2.2f, kAhead = 2.5f;        // [m]
    constexpr float kSteepest = 0.2f, kClimbs = 0.66f;  // heights of the normal: a tree or wall has less
    const Vec3 from = world_position() + kHigh * kUp,
               way = normalise(flat(forward())) * std::copysign(fit.box.z / 2 + kAhead, throttle);
    const Hit hit =
        PhysicsWorld::of_current().ray(from, from + way, {.mask = collision::world, .self = this});
    return hit && hit.normal.y > kSteepest && hit.normal.y < kClimbs;
}

// On a rock with its wheels in the air, or with its nose at a tree below a steep slope: whoever keeps trying gets free.
void Vehicle::work_free(float dt, float forward) {
    constexpr float kPatience = 1.5f, kHelped = 1.5f;       // [s]
    constexpr float kTries = 0.5f, kStands = 1, kFree = 4;  // of the throttle; m/s
    constexpr float kPush = 6, kLift = 4, kSlides = 0.15f;  // [m/s²], friction
    const bool tries = driver && std::abs(throttle) > kTries;
    if (held_t_ < 0)
        held_t_ = std::min(held_t_ + dt, 0.0f);
    else if (held_t_ = tries && speed() < kStands ? held_t_ + dt : 0; held_t_ > kPatience)
        held_t_ = -kHelped;
    const bool helped = tries && held_t_ < 0 && std::abs(forward) < kFree && !before_cliff();
    friction = helped ? kSlides : def->friction;
    if (helped) push((world().basis * kForward * std::copysign(kPush, throttle) + kUp * kLift) * mass);
}

// A hand on its shoulder: it turns as fast as the driver asks, whatever its tyres say.
void Vehicle::steer_body(float dt, float forward) {
    const float fast = clamp01(std::abs(forward) / def->max_speed);
    steering_ = toward(steering_, steer, 3.5f * dt);
    if (wheels_down_ < std::max(1, int(wheels_.size()) / 2) && floats_wet_ < 2) return;
    const float sense = std::copysign(clamp01(std::abs(forward) / 6) * lerp(1, 0.55f, fast), forward);
    const float wanted = -steering_ * def->steer_rate * sense * (handbrake ? 1.25f : 1);
    const Vec3 up = world().basis[1], spin = angular_velocity();
    set_angular_velocity(spin + up * ((wanted - glm::dot(spin, up)) * ease(3, dt)));
}

void Vehicle::stay_upright() {
    const Vec3 up = world().basis[1], spin = angular_velocity(), v = velocity();
    const float upright = wheels_down_ > 0 ? 6 : 2;
    turn(glm::cross(up, kUp) * (mass * upright) - Vec3(spin.x, 0, spin.z) * (mass * 0.5f));
    push(v * (-glm::length(v) * mass * 0.0012f));  // the air
}

void Vehicle::pose(float dt, float forward) {
    for (Wheel& wheel : wheels_) {
        if (!wheel.node) continue;
        wheel.spin = std::fmod(wheel.spin - forward / std::max(fit.radius, 0.1f) * dt, 2 * kPi);
        const float rise = std::clamp(wheel.comp, -0.25f, 0.34f) - SUSP_STATIC;
        wheel.node->set_position(wheel.base + Vec3(0, rise, 0));
        wheel.node->set_rotation({wheel.spin, wheel.front() ? -steering_ * MAX_STEER : 0, 0});
    }
    if (bar_) {
        const Mat3 turned = about_axis(bar_axis_, -0.35f * steering_) * bar_rest_;
        bar_->set_local({turned, bar_->position()});
    }
    if (!is_water_only()) return;
    const float target = 0.22f * steering_ * clamp01(std::abs(forward) / 14);
    lean_ += (target - lean_) * ease(5, dt);
    model->set_rotation({0, 0, -lean_});
}

}  // namespace game
