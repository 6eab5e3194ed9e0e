// Climbing with the hands: onto a ledge, over a thin wall, and in battle royale up rock faces.
#include <algorithm>

#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/shared/game_map.h"
#include "game/shared/mode.h"

namespace game {

namespace {

constexpr float kLowest = 0.45f, kHighest = 2.2f;  // ledges over the feet that hands can reach
constexpr float kFromWater = 0.7f;                 // [m] higher for a swimmer, whom a stroke lifts
constexpr float kOnto = 0.2f;                      // [m] beyond the edge at which the player then stands
constexpr float kClear = 0.05f;                    // over the ledge on the way
constexpr float kVaultRun = 2.5f;                  // [m/s] after a vault

constexpr Vec3 up(float by) { return {0, by, 0}; }

}  // namespace

// --- finding a ledge ---------------------------------------------------------------------------------------

bool Player::try_mantle(bool loose) {
    const Vec3 at = feet(), way = ahead();
    Hit wall;
    for (float height : MANTLE_SCAN_Y)
        if ((wall = ray(at + up(height), at + up(height) + way * (RADIUS + 0.6f)))) break;
    if (!wall || wall.body->kind() == Kind::character || wall.body->owner_body) return false;  // a person

    std::optional<Vec3> found = find_ledge(wall.point, loose);
    if (!found) return false;
    const Vec3 ledge = *found;
    // Not through something that lies over the player.
    const Vec3 hands = at + up(1.5f + (swimming ? kFromWater : 0));
    if (ray(at + up(0.3f), hands) || ray(hands, ledge + up(0.5f)) ||
        ray(ledge + up(0.7f) - way * 0.6f, ledge + up(0.7f) + way * (RADIUS + 0.2f)))
        return false;

    // With no floor behind the edge the player goes over it.
    const Vec3 beyond = ledge + way * VAULT_REACH;
    ClimbState climb;
    climb.vault = !ray(beyond + up(0.5f), beyond - up(0.2f)) &&
                  !ray(ledge + up(0.7f), ledge + up(0.7f) + way * (VAULT_REACH + RADIUS));
    climb.from = at;
    climb.on = wall.body, climb.was = wall.body->world();
    climb.to = (climb.vault ? beyond : ledge + way * kOnto) + up(kClear);
    climb.time = lerp(MANTLE_TIME, MANTLE_TIME_HIGH, clamp01((ledge.y - at.y - 0.5f) / 1.7f));
    const bool low = ray(ledge + up(0.05f), ledge + up(STAND_HEIGHT)) ||
                     (!fits(climb.to, STAND_HEIGHT) && fits(climb.to, CROUCH_HEIGHT)) ||
                     !way_up(climb, STAND_HEIGHT);
    if (low && !way_up(climb, CROUCH_HEIGHT)) return false;  // stairs are in the way of the head

    end_activity();
    climb_ = climb;
    slip.jolt(velocity, Vec3(0));
    velocity = Vec3(0);
    leave_floor();
    state = MoveState::MANTLING;
    mantle_t = 0;
    mantle_ledge = ledge;
    is_crouching = low;
    return true;
}

// Whether a body of that height goes there through nothing solid: straight up, and then over the edge.
bool Player::way_up(const ClimbState& climb, float with_height) const {
    constexpr float kSlim = 0.7f;  // of the width: the player squeezes past things
    const ShapePtr slim = capsule_shape(kSlim * RADIUS, with_height - 2 * kClear);
    const Vec3 middle = up(with_height / 2), over(climb.from.x, climb.to.y, climb.from.z);
    PhysicsWorld& world = PhysicsWorld::of_current();
    auto blocked = [&](Vec3 from, Vec3 to) {
        return bool(world.sweep(*slim, {Mat3(1), from + middle}, to - from,
                                {.mask = collision::world, .self = this}));
    };
    return !blocked(climb.from + up(kClear), over) && !blocked(over, climb.to);
}

std::optional<Vec3> Player::find_ledge(Vec3 wall, bool loose) const {
    static constexpr float kStrict[] = {0.2f, 0.1f, 0.03f}, kLoose[] = {0.2f, 0.45f, 0.1f, 0.03f};
    const Vec3 at = feet();
    const float highest = kHighest + (swimming ? kFromWater : 0);
    for (float in : loose ? std::span<const float>(kLoose) : kStrict) {
        Vec3 above = wall + ahead() * in;
        above.y = at.y + highest + 0.2f;
        Hit edge = ray(above, above - up(highest + 0.1f));
        float height = edge.point.y - at.y;
        if (edge && height >= kLowest && height <= highest &&
            edge.point.y <= GameMap::current().highest_ledge && edge.normal.y >= (loose ? 0.5f : 0.7f) &&
            !ray(edge.point + up(0.05f), edge.point + up(CROUCH_HEIGHT)))
            return edge.point;
    }
    return {};
}

// --- pulling oneself up ------------------------------------------------------------------------------------

// Onto a car that drives the player climbs as onto one that stands.
Vec3 Player::climb_with_it(float dt) {
    ClimbState& it = climb_;
    if (!it.on || it.on->kind() == Kind::still) return Vec3(0);
    const Transform moved = it.on->world() * it.was.inverse();
    it.was = it.on->world();
    it.from = moved(it.from);
    const Vec3 before = std::exchange(it.to, moved(it.to));
    return (it.to - before) / dt;
}

void Player::process_mantle(float dt) {
    constexpr float kOver = 0.6f;  // share of the way after which the player also goes forward
    const Vec3 carried = climb_with_it(dt);
    const ClimbState climb = climb_;
    const Vec3 forward = flat(climb.to - climb.from) / ((1 - kOver) * climb.time);
    const float before = std::exchange(mantle_t, std::min(mantle_t + dt / climb.time, 1.0f));
    const Vec3 gone = forward * (climb.time * std::max(mantle_t - std::max(before, kOver), 0.0f));
    if (before < kOver && mantle_t >= kOver) slip.turn(Vec3(0), forward, gone, dt);
    Vec3 place = lerp(climb.from, climb.to, clamp01((mantle_t - kOver) / (1 - kOver)));
    place.y = lerp(climb.from.y, climb.to.y, smoothstep(0.08f, 0.62f, mantle_t));
    set_position(place);
    climb_.dip = -std::sin(mantle_t * kPi) * MANTLE_LOOK;
    update_height(dt);
    if (mantle_t < 1) return;

    end_activity();
    if (climb.vault) {
        velocity = ahead() * kVaultRun + carried;
    } else {
        velocity = -up(1.5f * kClear / dt);  // puts the feet down
        move(dt);
        slip.jump(place, feet());
        velocity = carried;
    }
    slip.turn(forward, velocity - carried, gone, dt);
    if (!climb.vault) velocity.y = 0;  // what rises takes the player along, and must not throw the player up
}

// --- rock faces --------------------------------------------------------------------------------------------

// Rock before the player that hands can hold. Its distance counts across the face: a slope that the feet touch is
// further ahead at the chest than a wall.
Hit Player::rock_at(float height) const {
    constexpr float kReach = RADIUS + 0.55f, kOverhang = -0.6f;
    const Vec3 from = feet() + up(height);
    const Hit rock = ray(from, from + ahead() * (1.4f * kReach));
    const bool holds = rock && rock.body->climb && rock.normal.y < std::cos(max_slope) &&
                       rock.normal.y > kOverhang && rock.distance * glm::length(flat(rock.normal)) < kReach;
    return holds ? rock : Hit();
}

bool Player::process_climb(float dt, Vec2 input) {
    constexpr float kChest = 1, kKnee = 0.5f, kFoot = 0.15f;
    const bool was_climbing = wall_climbing;
    wall_climbing = false;
    if (!Mode::current().wall_climb || state != MoveState::NORMAL || is_prone) return false;
    if (is_on_floor() && !was_climbing) climb_left_ = WALL_CLIMB_MAX;
    if (!_pressed("jump") || !goes_forward(input)) return false;

    Hit rock = rock_at(kChest);
    if (!rock && was_climbing) rock = rock_at(kKnee);  // on until the feet are over the edge
    if (!rock && was_climbing) rock = rock_at(kFoot);
    if (!rock && !was_climbing) return false;
    if (try_mantle(true)) return true;
    if (climb_left_ <= 0 || (is_crouching && !stand_up())) return false;
    if (!rock) {                   // over the top
        constexpr float kHop = 3;  // [m/s]
        climb_left_ -= kHop * kHop / (2 * GRAVITY);
        velocity = ahead() * 2.5f + up(kHop);
        move(dt);
        return true;
    }

    wall_climbing = true;
    is_sprinting = is_tac_sprinting = false;
    climb_left_ -= WALL_CLIMB_SPEED * dt;
    climb_along(rock.normal, dt);
    update_lean(dt);
    update_height(dt);
    return true;
}

// Up the face, straight ahead, and nearer to it where there is room.
void Player::climb_along(Vec3 face, float dt) {
    constexpr float kNearer = 0.6f;  // [m/s]
    // Share of the way: with less the player is below something and hangs still.
    constexpr float kHangs = 0.25f;
    const Vec3 from = feet();
    const Blocked touched = test(-0.5f * face);
    if (touched && touched.normal.y < std::cos(max_slope)) face = touched.normal;
    const Vec3 way = normalise(ahead() * face.y + up(std::max(-glm::dot(ahead(), face), 0.1f)));
    velocity = way * WALL_CLIMB_SPEED - face * std::min(kNearer, touched.travelled / dt);
    move(dt);
    if (glm::distance(feet(), from) > kHangs * WALL_CLIMB_SPEED * dt) return;
    set_position(from);
    velocity = Vec3(0);
}

}  // namespace game
