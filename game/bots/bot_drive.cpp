// A far way is driven: to a free car, along the roads, and out again near the goal.
#include <algorithm>

#include "engine/base/prof.h"
#include "game/bots/bot.h"
#include "game/player/body/skin_model.h"
#include "game/shared/bodies.h"
#include "game/shared/game_map.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"
#include "game/vehicles/exit_spot.h"
#include "game/vehicles/vehicle.h"

namespace game {

// --- to the car --------------------------------------------------------------------------------------------

bool Bot::_vehicle_think() {
    constexpr float kCheckEvery = 3;  // [s]
    if (drive_.goal) return walk_to_vehicle();
    drive_.check -= THINK_INTERVAL;
    if (drive_.check > 0) return false;
    drive_.check = kCheckEvery;
    if (!wants_to_drive()) return false;
    VehicleBody* car = free_vehicle();
    if (!car) return false;
    car->reserved_by = this;
    drive_.goal = car;
    _go(car->exit_point());
    return true;
}

bool Bot::walk_to_vehicle() {
    constexpr float kReach = 3.2f;  // [m]
    VehicleBody& car = *drive_.goal;
    if (!car.alive || car.driver || car.reserved_by != this) {
        forget_vehicle();
        _new_objective();
        return false;
    }
    if (glm::distance(car.world_position(), feet()) < kReach) {
        drive_.goal = nullptr;
        enter_vehicle(car);
    } else if (_arrived()) {
        _go(car.exit_point());
    }
    return true;
}

void Bot::forget_vehicle() {
    if (drive_.goal && drive_.goal->reserved_by == this) drive_.goal->reserved_by = nullptr;
    drive_.goal = nullptr;
}

bool Bot::wants_to_drive() {
    constexpr float kWorthIt = 190;  // [m]
    const Vec3 goal = Mode::current().zone_pos();
    if (!habits().drives || !somewhere(goal) || glm::distance(goal, feet()) < kWorthIt) return false;
    if (!has_primary() && Mode::current().is_clear_of_fire(feet())) return false;  // first a gun
    const bool online = Network::current().is_online();
    if (drive_.lover < 0) drive_.lover = chance(online ? 0.12f : 0.25f);
    if (drive_.lover == 0) return false;
    const auto driven = std::ranges::count_if(VehicleBody::all(), [](const VehicleBody* car) {
        const auto* bot = dynamic_cast<const Bot*>(car->driver.get());
        return bot && !bot->puppet;
    });
    return driven < (online ? 2 : 4);
}

// A reservation is void once its bot is dead, gone or heads elsewhere.
VehicleBody* Bot::free_vehicle() const {
    constexpr float kNear = 40;  // [m]
    VehicleBody* best = nullptr;
    float nearest = kNear;
    for (VehicleBody* car : VehicleBody::all()) {
        if (!car->alive || car->driver || car->is_water_only() || car->drowned()) continue;
        const auto* other = dynamic_cast<const Bot*>(car->reserved_by.get());
        if (other && other != this && other->alive && other->drive_.goal == car) continue;
        const float distance = glm::distance(car->world_position(), feet());
        if (distance < nearest) nearest = distance, best = car;
    }
    return best;
}

// --- in and out --------------------------------------------------------------------------------------------

bool Bot::enter_vehicle(VehicleBody& car) {
    if (car.reserved_by == this) car.reserved_by = nullptr;
    if (!car.may_board(*this)) return false;
    drive_.path.clear();
    drive_.next = 0, drive_.fails = 0;
    drive_.repath = drive_.stuck = drive_.reverse = 0;
    _clear_path();
    _target = nullptr;
    set_rate(1, 0);
    take_seat(car);
    car.set_net_owner(Network::current().my_id());  // whoever drove it before him
    car.set_driver(this);
    return true;
}

void Bot::take_seat(VehicleBody& car) {
    vehicle = &car;
    state = MoveState::VEHICLE;
    _set_crouch(false);
    velocity = Vec3(0);
    set_collides(false);
    body->set_sitting(true);
    drive_.hips = Vehicle::hip_height(*body->soldier);
    _seat();
}

void Bot::leave_seat() {
    vehicle = nullptr;
    state = MoveState::NORMAL;
    set_rotation({0, yaw_forward(forward()), 0});
    set_collides(alive);
    body->set_sitting(false);
    body->set_gun_shown(alive);
}

// His hips rest on the seat.
void Bot::_seat() {
    const Transform seat = vehicle->seat_transform();
    const Mat3 basis = orthonormalised(seat.basis);
    set_world({basis, seat.origin - basis[1] * (drive_.hips - PlayerRules::SEAT_SINK)});
}

void Bot::exit_vehicle(bool forced) {
    if (puppet) return puppet_exit_vehicle();
    if (!vehicle) return;
    VehicleBody& car = *vehicle;
    const Vec3 place = exit_spot(car, *this);
    leave_seat();
    car.set_driver(nullptr);
    teleport_to(place);
    if (!forced && alive) _back_to_objective();
}

// --- at the wheel ------------------------------------------------------------------------------------------

void Bot::_drive(float dt) {
    if (!vehicle->alive || !alive) return exit_vehicle(true);
    time += dt;
    since_damage += dt;
    wounds_.recent = std::max(wounds_.recent - 25 * dt, 0.0f);
    const Mode& mode = Mode::current();
    if (mode.state == Mode::State::PLAYING && !mode.freeze_bots) {
        renew_route(dt);
        if (gets_out()) {
            constexpr float kOnFoot = 60;  // [s] after a car that got stuck: or he would board it again
            vehicle->throttle = 0;
            if (drive_.fails >= 3) drive_.check = kOnFoot;
            if (vehicle->speed() < 4 || drive_.fails >= 3) return exit_vehicle(false);
        } else {
            steer(dt);
        }
    }
    _seat();
    animate(dt);
}

void Bot::renew_route(float dt) {
    drive_.repath -= dt;
    if (drive_.repath > 0) return;
    drive_.repath = 4;
    const Mode& mode = Mode::current();
    const auto storm = mode.storm();
    const float spread = storm ? std::min(0.55f * storm->radius, 70.0f) : 30.0f;
    const Vec3 wished = mode.zone_pos() + drive_.offset * spread;
    drive_.dest = mode.clamp_to_map(wished, 20).value_or(wished);
    if (!Navigation::current().take_path_budget()) {
        drive_.repath = 0.2f;
        return;
    }
    ProfScope prof("bots_rota_carro");
    drive_.path = _road_route(vehicle->world_position(), drive_.dest);
    drive_.next = 0;
    if (drive_.path.empty())
        Navigation::current().nav_path_async(
            *this, vehicle->world_position(), drive_.dest,
            [this, to = drive_.dest](Navigation::Path path) { _drive_path_ready(std::move(path), to); });
}

void Bot::_drive_path_ready(Navigation::Path path, Vec3 to) {
    if (!vehicle || to != drive_.dest) return;
    drive_.path = std::move(path);
    drive_.next = 0;
}

bool Bot::gets_out() {
    const bool there = glm::distance(vehicle->world_position(), drive_.dest) < drive_.stop;
    return there || (wounds_.recent > 10 && since_threat() < 1.5f) || drive_.fails >= 3;
}

void Bot::steer(float dt) {
    constexpr float kPassed = 10;  // [m]
    VehicleBody& car = *vehicle;
    while (drive_.next + 1 < drive_.path.size() &&
           flat_distance(drive_.path[drive_.next], car.world_position()) < kPassed)
        ++drive_.next;
    const Vec3 aim = drive_.path.empty() ? drive_.dest : drive_.path[drive_.next];
    const Vec3 own = glm::transpose(orthonormalised(car.world().basis)) * (aim - car.world_position());
    const float angle = -yaw_forward(own);  // to the right positive
    if (countdown(drive_.reverse, dt) || drive_.reverse > 0) {
        car.throttle = -0.8f;
        car.steer = angle > 0 ? -1 : 1;
        return;
    }
    car.steer = std::clamp(1.8f * angle, -1.0f, 1.0f);
    car.throttle = std::abs(angle) < 0.5f ? 1 : std::abs(angle) < 1.2f ? 0.6f : 0.35f;
    car.handbrake = false;
    drive_.stuck = car.speed() < 1.2f ? drive_.stuck + dt : std::max(drive_.stuck - dt, 0.0f);
    if (drive_.stuck <= 2) return;
    drive_.stuck = 0, drive_.reverse = 1.4f, drive_.repath = 1.5f;
    ++drive_.fails;
}

std::vector<Vec3> Bot::_road_route(Vec3 from, Vec3 to) {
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
