/*
 * Moves one animal a step at a time and lays it down when it is hit. Each step picks a direction
 * and a speed, by flight while panic lasts and by wandering otherwise, then bends the direction
 * round fence and obstacles before the position is set. The direction, the panic time and the side
 * on which an obstacle is passed carry over from step to step. Alarms and passing fighters only
 * set panic and direction, which the next step acts on. A hit ends the animal's life at once and
 * leaves a short tween to tip it over.
 */
#include "game/wildlife/animal_body.h"

#include "engine/tree/timing.h"
#include "game/shared/bodies.h"
#include "game/shared/events.h"
#include "game/shared/fighter.h"
#include "game/shared/luck.h"
#include "game/wildlife/animal_look.h"

namespace game {
namespace {

// The hen stays first, since an unknown id falls back to the first row.
constexpr AnimalKind kKinds[] = {{"galinha", 10, 0.9f, 3.2f, {0.25f, 0.4f, 0.3f}},
                                 {"vaca", 5, 0.6f, 4.5f, {0.7f, 1.3f, 2}},
                                 {"porco", 6, 0.7f, 4, {0.55f, 0.7f, 1.1f}},
                                 {"gato", 1, 0.7f, 3, {0.2f, 0.3f, 0.45f}}};
constexpr float kMiddle = 0.9f;  // share of its pen within which it walks as it likes
constexpr float kGate = 1.1f;    // [m] half of what is open, for those with a body

}  // namespace

const AnimalKind& AnimalKind::of(std::string_view id) {
    for (const AnimalKind& it : kKinds)
        if (it.id == id) return it;
    return kKinds[0];
}

AnimalBody::AnimalBody(const AnimalKind& kind, AnimalPen home) : kind(kind), pen(home) {
    // Under 0.5 m high, so hen and cat, counts as small.
    set_layers(is_small() ? collision::bullets : collision::doors, 0);
    // The box is raised by half its height, so the body's origin is at the feet and can be set
    // straight onto the ground.
    add_shape(box_shape(kind.box), {Mat3(1), {0, kind.box.y / 2, 0}});
}

// --- what it does ------------------------------------------------------------------------------------------

void AnimalBody::_step_animal(float dt, const GameMap& map, bool seen) {
    panic = std::max(panic - dt, 0.0f);
    // Runs on below zero, for how far below tells how long ago the animal last passed something.
    beside_ -= dt;
    const float speed = panic > 0 ? run(dt) : wander(dt);
    if (speed > 0) {
        // A refused step also skips the turn and the stride; the new direction is used next time.
        if (!walk_on(speed * dt, map)) return;
        set_yaw(angle_blend(rotation().y, yaw_front(dir), ease(6, dt)));
    }
    if (look && seen) look->stride(speed, dt);
}

float AnimalBody::run(float dt) {
    constexpr float kTurnsBack = 2.2f;  // [m] from its spot
    dir = from_yaw(luck(-1.5f, 1.5f) * dt) * dir;
    // Turned back at 2.2 m, before walk_on holds it at CAT_REACH.
    if (is_cat() && flat_distance(position(), pen.center) > kTurnsBack)
        dir = normalise(flat(pen.center - position()));
    return kind.flight;
}

float AnimalBody::wander(float dt) {
    constexpr float kHomeward = 0.8f;  // [m/s]
    // While it goes round something, neither a new whim nor the way home may change its direction.
    if (beside_ > 0) return std::max(kind.wander, kHomeward);
    walk -= dt;
    if (walk <= 0) {
        walk = luck(2, 6);
        const float x = luck(-1, 1), z = luck(-1, 1);
        dir = normalise(Vec3(x, 0, z));
        moving = luck(0, 1) < 0.55f;
    }
    const float speed = moving ? kind.wander : 0;
    const Vec3 at = in_pen(position() - pen.center);
    // With a half width of 5 m it is free up to 4.5 m from the middle; beyond that it heads home,
    // even if it had chosen to stand.
    if (std::abs(at.x) <= kMiddle * pen.half.x && std::abs(at.z) <= kMiddle * pen.half.y) return speed;
    dir = normalise(flat(from_yaw(pen.yaw) * (way_home(at) - at)));
    return std::max(speed, kHomeward);
}

// Through the gate, in the middle of the pen's front, and round the corners to it.
Vec3 AnimalBody::way_home(Vec3 at) const {
    constexpr float kOff = 1.3f;  // [m] from the fence
    const Vec2 half = pen.half;
    const bool inside = std::abs(at.x) < half.x && std::abs(at.z) < half.y;
    // The strip before the gate counts as good as inside: from there the middle can be reached in
    // a straight line.
    if (is_cat() || inside || (std::abs(at.x) < kGate && at.z > 0)) return Vec3(0);
    if (at.z > half.y) return {0, 0, half.y + kOff};
    const float beside = std::copysign(half.x + kOff, at.x);
    // Takes one corner per call. In a pen of half 5 by 4, an animal behind it at (1, -6) goes to
    // (6.3, -6), then to (6.3, 6.6) past the front corner, then to (0, 5.3), and through the gate
    // to the middle.
    return {beside, 0, std::abs(at.x) > half.x ? half.y + 2 * kOff : at.z};
}

// An animal that runs against the fence runs on beside it.
void AnimalBody::keep_off_fence() {
    const float room = std::max(kind.box.z / 2, 0.5f);  // [m]
    const Vec3 at = in_pen(position() - pen.center);
    Vec3 way = in_pen(dir);
    auto blocks = [room](float across, float half, float along, float end, float& goes) {
        const float beyond = std::abs(across) - half;
        // The product is negative only when it moves toward the fence, from either side. Inside at
        // 4.7 of 5, beyond is -0.3, so a positive way is stopped and a negative one goes on.
        if (std::abs(beyond) >= room || std::abs(along) > end || goes * across * beyond >= 0) return false;
        goes = 0;
        return true;
    };
    const bool in_gate = std::abs(at.x) < kGate && at.z > 0;
    const bool side = blocks(at.x, pen.half.x, at.z, pen.half.y, way.x);
    const bool end = !in_gate && blocks(at.z, pen.half.y, at.x, pen.half.x, way.z);
    if (!side && !end) return;
    constexpr float kHeadOn = 0.2f;
    // Head on, almost nothing is left of the direction to normalise, so it is sent along the fence
    // toward its middle.
    if (glm::length(way) < kHeadOn) (end ? way.x : way.z) = (end ? at.x : at.z) > 0 ? -1.0f : 1.0f;
    dir = normalise(from_yaw(pen.yaw) * way);
}

// An animal that comes to a wall, a tree or a car goes on beside it for a while, and round it.
bool AnimalBody::keep_off_things(float way) {
    constexpr float kRoom = 0.2f, kGoes = 3, kSlope = 0.7f;  // [m, s]
    const Vec3 middle = position() + Vec3(0, 0.6f * kind.box.y, 0);
    const float reach = kind.box.z / 2 + way + kRoom;
    const BodyLayers mask = is_cat() ? collision::world | collision::doors : collision::world;
    auto wall_at = [&](Vec3 ahead) {
        const Hit hit =
            PhysicsWorld::of_current().ray(middle, middle + ahead * reach, {.mask = mask, .self = this});
        // A normal with less than 0.7 upward is steeper than about 45 degrees and counts as a
        // wall; gentler ground is walked over.
        return hit && hit.normal.y < kSlope ? flat(hit.normal) : Vec3(0);
    };
    const Vec3 wall = wall_at(dir);
    if (wall == Vec3(0)) return true;
    const Vec3 along = normalise(glm::cross(wall, kUp));
    // The side is chosen anew only some time after the last obstacle; otherwise every new face of
    // the same thing could turn it back.
    if (beside_ < -kForgets) side_ = glm::dot(along, dir) < 0 ? -1.0f : 1.0f;
    beside_ = kGoes;
    dir = along * side_;
    if (wall_at(dir) == Vec3(0)) return true;
    // Blocked ahead and along the wall too: it stands for this step and tries the other side next.
    side_ = -side_;
    return false;
}

bool AnimalBody::walk_on(float way, const GameMap& map) {
    // Fence and obstacles may both change the direction, so they come before the next position is
    // worked out.
    if (!is_cat()) keep_off_fence();
    if (!keep_off_things(way)) return false;
    Vec3 next = position() + dir * way;
    const float ground = map.terrain_height(next);
    const bool slope = is_cat() && ground > pen.center.y + 0.2f;  // into which its house is built
    if (slope || map.is_water({next.x, ground - 0.5f, next.z})) {
        dir = -dir;
        return false;
    }
    if (is_cat()) {  // it lies on a floor
        const Vec3 off = flat(next - pen.center);
        // Pulls it back onto the circle: at 3.5 m the factor is 0.2, which leaves 2.8 m.
        if (const float far = glm::length(off); far > CAT_REACH) next -= off * (1 - CAT_REACH / far);
        next.y = pen.center.y;
    } else {
        next.y = ground;
    }
    set_position(next);
    return true;
}

void AnimalBody::flee(Vec3 from) {
    panic = 6 + luck(0, 3);
    const Vec3 away = flat(position() - from);
    // With the danger right on top of it there is no direction away, and normalising would fail.
    dir = glm::length(away) > 0.1f ? normalise(away) : kForward;
}

void AnimalBody::give_way(const Fighter& to) {
    constexpr float kNear = 1.2f, kAhead = 0.35f, kRuns = 0.6f;  // [m, s, s]
    constexpr float kFar = 5;                                    // [m]
    const Vec3 off = position() - to.world_position();
    if (glm::dot(off, off) > kFar * kFar) return;
    const Vec3 moves = flat(to.velocity);
    const float fast = glm::length(moves);
    // The speed limit also guards the division below. The reach grows with speed: at 6 m/s it is
    // 1.2 + 2.1 = 3.3 m.
    if (fast < 0.5f || std::abs(off.y) > 1 || glm::length(flat(off)) > kNear + kAhead * fast) return;
    const Vec3 ahead = moves / fast, across = glm::cross(ahead, kUp);
    const float beside = glm::dot(off, across);
    if (glm::dot(off, ahead) < 0 || std::abs(beside) > kNear) return;
    // Steps out to the side it is already on; one that is fleeing keeps its direction.
    if (panic <= 0) dir = across * std::copysign(1.0f, beside);
    panic = std::max(panic, kRuns);
}

// --- hit ---------------------------------------------------------------------------------------------------

DamageResult AnimalBody::take_damage(float, Vec3, Object*, const Damage& damage) {
    // The amount plays no part: the first hit fells it, and later ones do nothing.
    if (alive) hit_animal(damage.fling);
    return {};
}

// It falls onto its side, and so half its width above the ground; what a car hits lands a little farther on.
void AnimalBody::hit_animal(Vec3 fling) {
    constexpr float kFlies = 0.12f;  // [s]
    alive = false;
    set_collides(false);
    if (look) look->rest();
    const Vec3 from = position(), high(0, kind.box.y, 0), way = flat(fling) * kFlies;
    Vec3 lies = from;
    if (way != Vec3(0)) {
        PhysicsWorld& world = PhysicsWorld::of_current();
        const Query others{.mask = collision::world, .self = this};
        const Vec3 there = from + high + way;
        const Hit ground = world.ray(there, there - 3.0f * kUp, others);
        // Lands farther on only if there is ground below and nothing in between; otherwise it
        // falls where it stood.
        if (ground && !world.ray(from + high, there, others)) lies = ground.point;
    }
    lies.y += kind.box.x / 2;
    // Start and end are captured by value, since the tween runs on after this returns.
    Tween(*this).run(0.5f, Curve::bounce_out, [this, from, lies](float t) {
        set_rotation({0, rotation().y, t * kPi / 2});
        set_position(lerp(from, lies, t));
    });
    Events::current().noise({from, 25});
}

}  // namespace game
