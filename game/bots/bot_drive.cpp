#include "game/bots/bot_drive.h"

#include <algorithm>

#include "engine/base/prof.h"
#include "game/bots/bot.h"
#include "game/player/body/skin_model.h"
#include "game/shared/bodies.h"
#include "game/shared/game_map.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"
#include "game/vehicles/exit_spot.h"
#include "game/vehicles/vehicle.h"

namespace game {

void BotDriving::choose_habits() {
    check_ = luck(0, 3);
    const float aside = std::sqrt(luck(0, 1));
    offset_ = from_yaw_forward(luck(0, 2 * kPi)) * aside;
    stop_ = luck(35, 90);
}

// --- to the car --------------------------------------------------------------------------------------------

bool BotDriving::_vehicle_think() {
    constexpr float kCheckEvery = 3;  // [s]
    if (goal_) return walk_to_vehicle();
    check_ -= Bot::THINK_INTERVAL;
    if (check_ > 0) return false;
    check_ = kCheckEvery;
    if (!wants_to_drive()) return false;
    VehicleBody* car = free_vehicle();
    if (!car) return false;
    car->reserved_by = &me;
    goal_ = car;
    me._go(car->exit_point());
    return true;
}

bool BotDriving::walk_to_vehicle() {
    constexpr float kReach = 3.2f;  // [m]
    VehicleBody& car = *goal_;
    if (!car.alive || car.driver || car.reserved_by != &me) {
        forget_vehicle();
        me._new_objective();
        return false;
    }
    if (glm::distance(car.world_position(), me.feet()) < kReach) {
        goal_ = nullptr;
        me.enter_vehicle(car);
    } else if (me._arrived()) {
        me._go(car.exit_point());
    }
    return true;
}

void BotDriving::forget_vehicle() {
    if (goal_ && goal_->reserved_by == &me) goal_->reserved_by = nullptr;
    goal_ = nullptr;
}

bool BotDriving::wants_to_drive() {
    constexpr float kWorthIt = 190;  // [m]
    const Vec3 goal = Mode::current().zone_pos();
    if (!me.habits().drives || !somewhere(goal) || glm::distance(goal, me.feet()) < kWorthIt) return false;
    const bool online = Network::current().is_online();
    if (lover_ < 0) lover_ = me.chance(online ? 0.12f : 0.25f);
    if (lover_ == 0) return false;
    const auto driven = std::ranges::count_if(VehicleBody::all(), [](const VehicleBody* car) {
        const auto* bot = dynamic_cast<const Bot*>(car->driver.get());
        return bot && !bot->puppet;
    });
    return driven < (online ? 2 : 4);
}

// A reservation is void once its bot is dead, gone or on its way elsewhere.
VehicleBody* BotDriving::free_vehicle() const {
    constexpr float kNear = 40;  // [m]
    VehicleBody* best = nullptr;
    float nearest = kNear;
    for (VehicleBody* car : VehicleBody::all()) {
        if (!car->alive || car->driver || car->is_water_only() || car->drowned()) continue;
        const auto* other = dynamic_cast<const Bot*>(car->reserved_by.get());
        if (other && other != &me && other->alive && other->driving.goal_ == car) continue;
        const float distance = glm::distance(car->world_position(), me.feet());
        if (distance < nearest) nearest = distance, best = car;
    }
    return best;
}

// --- in and out --------------------------------------------------------------------------------------------

void BotDriving::board(VehicleBody& car) {
    trip_ = {};
    take_seat(car);
    car.set_net_owner(Network::current().my_id());  // another machine may have moved it until now
    car.set_driver(&me);
}

void BotDriving::take_seat(VehicleBody& car) {
    me.vehicle = &car;
    me.state = MoveState::VEHICLE;
    me._set_crouch(false);
    me.velocity = Vec3(0);
    me.set_collides(false);
    me.body->set_sitting(true);
    hips_ = Vehicle::hip_height(*me.body->soldier);
    _seat();
}

void BotDriving::leave_seat() {
    me.vehicle = nullptr;
    me.state = MoveState::NORMAL;
    me.set_rotation({0, yaw_forward(me.forward()), 0});
    me.set_collides(me.alive);
    me.body->set_sitting(false);
    me.body->set_gun_shown(me.alive);
}

// The hips rest on the seat.
void BotDriving::_seat() {
    const Transform seat = me.vehicle->seat_transform();
    const Mat3 basis = orthonormalised(seat.basis);
    me.set_world({basis, seat.origin - basis[1] * (hips_ - PlayerRules::SEAT_SINK)});
}

void BotDriving::end(bool forced) {
    if (!me.vehicle) return;
    VehicleBody& car = *me.vehicle;
    const Vec3 place = exit_spot(car, me);
    leave_seat();
    car.set_driver(nullptr);
    me.teleport_to(place);
    if (!forced && me.alive) me._back_to_objective();
}

// --- at the wheel ------------------------------------------------------------------------------------------

void BotDriving::_drive(float dt) {
    if (!me.vehicle->alive || !me.alive) return end(true);
    me.time += dt;
    me.get_over_hits(dt);
    const Mode& mode = Mode::current();
    if (mode.state == Mode::State::PLAYING && !mode.freeze_bots) {
        renew_route(dt);
        if (gets_out()) {
            constexpr float kOnFoot = 60;  // [s] after a car that got stuck, or the bot would board it again
            me.vehicle->throttle = 0;
            if (trip_.fails >= 3) check_ = kOnFoot;
            if (me.vehicle->speed() < 4 || trip_.fails >= 3) return end(false);
        } else {
            steer(dt);
        }
    }
    _seat();
    me.animate(dt);
}

void BotDriving::renew_route(float dt) {
    trip_.repath -= dt;
    if (trip_.repath > 0) return;
    trip_.repath = 4;
    const Mode& mode = Mode::current();
    const auto storm = mode.storm();
    const float spread = storm ? std::min(0.55f * storm->radius, 70.0f) : 30.0f;
    const Vec3 wished = mode.zone_pos() + offset_ * spread;
    trip_.dest = mode.clamp_to_map(wished, 20).value_or(wished);
    if (!Navigation::current().take_path_budget()) {
        trip_.repath = 0.2f;
        return;
    }
    ProfScope prof("bots_rota_carro");
    trip_.path = _road_route(me.vehicle->world_position(), trip_.dest);
    trip_.next = 0;
    if (trip_.path.empty())
        Navigation::current().nav_path_async(
            me, me.vehicle->world_position(), trip_.dest,
            [this, to = trip_.dest](Navigation::Path path) { _drive_path_ready(std::move(path), to); });
}

void BotDriving::_drive_path_ready(Navigation::Path path, Vec3 to) {
    if (!me.vehicle || to != trip_.dest) return;
    trip_.path = std::move(path);
    trip_.next = 0;
}

bool BotDriving::gets_out() const {
    const bool there = glm::distance(me.vehicle->world_position(), trip_.dest) < stop_;
    return there || me.is_under_fire() || trip_.fails >= 3;
}

void BotDriving::steer(float dt) {
    constexpr float kPassed = 10;  // [m]
    VehicleBody& car = *me.vehicle;
    while (trip_.next + 1 < trip_.path.size() &&
           flat_distance(trip_.path[trip_.next], car.world_position()) < kPassed)
        ++trip_.next;
    const Vec3 aim = trip_.path.empty() ? trip_.dest : trip_.path[trip_.next];
    const Vec3 own = glm::transpose(orthonormalised(car.world().basis)) * (aim - car.world_position());
    const float angle = -yaw_forward(own);  // positive to the right
    if (countdown(trip_.reverse, dt) || trip_.reverse > 0) {
        car.throttle = -0.8f;
        car.steer = angle > 0 ? -1 : 1;
        return;
    }
    car.steer = std::clamp(1.8f * angle, -1.0f, 1.0f);
    car.throttle = std::abs(angle) < 0.5f ? 1 : std::abs(angle) < 1.2f ? 0.6f : 0.35f;
    car.handbrake = false;
    if ((trip_.clear -= dt) <= 0) mind_obstacles(car, angle);
    trip_.stuck = car.speed() < 1.2f ? trip_.stuck + dt : std::max(trip_.stuck - dt, 0.0f);
    if (trip_.stuck <= 2) return;
    trip_.stuck = 0, trip_.reverse = 1.4f, trip_.repath = 1.5f;
    ++trip_.fails;
}

// Brakes as soon as it must before a tree, a wall or another car. Where the path does not lead round it, the car turns
// to the side with more room. `path`: the path's direction, positive to the right.
void BotDriving::mind_obstacles(VehicleBody& car, float path) {
    constexpr float kBrakes = 10, kMargin = 4, kCreeps = 5;  // [m/s², m, m/s]
    constexpr float kSteep = 0.6f;                           // height of the normal of what a car climbs
    constexpr float kHood = 0.8f, kBeside = 0.2f;            // [m]
    constexpr float kAside = 0.35f, kTurns = 0.6f;           // [rad]
    constexpr float kAgain = 0.1f;  // [s], in which no car gets farther than the margin
    const float fast = car.forward_speed(), sees = kMargin + car.fit.box.z / 2 + fast * fast / (2 * kBrakes);
    const Vec3 ahead = normalise(flat(car.forward())), aside = normalise(flat(car.world().basis[0]));
    const Body* both[] = {&car, &me};
    auto room = [&](float from, float turned) {  // [m]; both positive to the right
        const Vec3 hood = car.world_position() + aside * from + kHood * kUp;
        const Vec3 way = about_axis(kUp, -turned) * ahead + Vec3(0, car.forward().y, 0);
        const Hit hit = PhysicsWorld::of_current().ray(hood, hood + way * sees,
                                                       {.mask = collision::world, .without = both});
        const bool stops = hit && hit.normal.y < kSteep && hit.body->kind() != Body::Kind::character;
        return stops ? hit.distance : sees;
    };
    const float half = car.fit.box.x / 2 + kBeside, left = room(-half, 0), right = room(half, 0);
    if (std::min({left, right, room(0, 0)}) >= sees) return void(trip_.clear = kAgain);
    if (fast > kCreeps) car.throttle = -1;
    if (std::abs(path) > kAside && room(0, std::clamp(path, -kTurns, kTurns)) >= sees) return;
    car.steer = right + room(half, kAside) > left + room(-half, -kAside) ? 1.0f : -1.0f;
}

std::vector<Vec3> BotDriving::_road_route(Vec3 from, Vec3 to) {
    constexpr float kPiece = 20;  // [m]
    std::vector<Vec3> road = GameMap::current().road_route(from, to), route;
    if (road.empty()) return route;
    road.push_back(flat(to));
    for (size_t i = 1; i < road.size(); ++i) {
        const int pieces = std::max(1, trunc_i(double(glm::distance(road[i - 1], road[i]) / kPiece)));
        for (int k = 0; k < pieces; ++k)
            route.push_back(lerp(road[i - 1], road[i], float(k) / float(pieces)));
    }
    route.push_back(road.back());
    return route;
}

}  // namespace game
