// How a vehicle is made and fitted to its model, the order of its step, its driver, and the machine that moves it.
#include "game/vehicles/vehicle.h"

#include <algorithm>

#include "engine/anim/anim.h"
#include "engine/base/prof.h"
#include "engine/scene/resources.h"
#include "game/content/assets.h"
#include "game/shared/bodies.h"
#include "game/shared/bot.h"
#include "game/shared/doors.h"
#include "game/shared/game_map.h"
#include "game/shared/host.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"
#include "game/shared/water.h"

namespace game {
namespace {

constexpr float kVisible = 450;  // [m]
constexpr float kOver = 0.35f;   // height of its own up at which it lies on its side
constexpr size_t kMostSnaps = 8;
constexpr float kFarthest = 10000;  // [m] from the middle that another machine may place it

}  // namespace

Vehicle& Vehicle::spawn(Object& parent, std::string_view kind, Vec3 place, float yaw, Color paint) {
    auto made = make<Vehicle>();
    made->kind = kind;
    made->paint_color = paint;
    Vehicle& it = parent.add(std::move(made));
    it.set_world({from_yaw(yaw), place});
    it.lean_with_ground();
    it.snap();
    return it;
}

float Vehicle::hip_height(const Placed& soldier) {
    const auto* skeleton = soldier.find<Skeleton>();
    const int hips = skeleton ? skeleton->find_bone("Hips") : -1;
    if (hips < 0) return 0.9f;
    const Vec3 rest = skeleton->data().rest_in_skeleton()[size_t(hips)].origin;
    return std::clamp(skeleton->world()(rest).y - soldier.world_position().y, 0.5f, 1.3f);
}

// --- how it is made ----------------------------------------------------------------------------------------

void Vehicle::enter() {
    VehicleBody::enter();
    def = DEFS.find(kind);
    if (!def) def = &DEFS.at(0);
    fit = def->fit;
    add_model();
    if (paint_color.r >= 0) paint(paint_color);
    join(Group::usable);
    join(Group::damageable);
    max_health = health = def->health;
    mass = def->mass;
    friction = def->friction;
    bounce = 0.05f;
    linear_damping = 0.05f;
    angular_damping = 1.2f;
    surface = "metal";
    set_layers(collision::world, collision::world | collision::doors);
    add_shapes();

    const float n = float(std::max<size_t>(fit.wheels.size(), 1));
    stiffness_ = mass * 9.8f / n / SUSP_STATIC;
    damping_ = 2 * 0.35f * std::sqrt(stiffness_ * mass / n);
    add_effects();
    set_frozen(true);
}

void Vehicle::add_model() {
    // Complains if the file is missing.
    const ModelPtr file = load_model("assets/custom/veiculos/" + kind + ".glb");
    model = &add(file ? build_model(*file) : make<Placed>());
    if (!is_water_only()) measure_model();
    for (Drawable* part : model->find_all<Drawable>()) part->change().range.end = kVisible;

    const std::vector<Placed*> nodes = model->find_all<Placed>("Roda_*");
    const Transform out = model->world().inverse();
    auto place_of = [&](const Placed& node) { return out(node.world_position()); };
    for (Vec3 at : fit.wheels) {
        Wheel wheel{at};
        const auto nearest = std::ranges::min_element(
            nodes, {}, [&](const Placed* node) { return glm::distance(place_of(*node), at); });
        if (nearest != nodes.end()) wheel.node = *nearest, wheel.base = wheel.node->position();
        wheels_.push_back(wheel);
    }
    bar_ = model->find<Placed>("Guidao");
    if (bar_) {
        bar_rest_ = bar_->local().basis;
        if (const auto* foot = bar_->find<Placed>("Roda_F"))
            bar_axis_ = normalise(bar_->position() - bar_->local()(foot->position()));
    }
    seat_ = &model->add<Placed>();
    seat_->set_position(fit.seat);
}

// Measured from the model, so that a new one needs no list of its wheels and seats.
void Vehicle::measure_model() {
    const std::vector<Placed*> nodes = model->find_all<Placed>("Roda_*");
    if (nodes.empty()) return;
    const Transform out = model->world().inverse();
    fit.wheels.clear();
    fit.radius = 0;
    for (const Placed* node : nodes) {
        const Vec3 size = Assets::bounds_in(*node, *node).size(), at = out(node->world_position());
        const float radius = std::max(size.y, size.z) / 2;
        fit.wheels.emplace_back(at.x, radius, at.z);
        fit.radius += radius / float(nodes.size());
    }
    const float r = fit.radius;
    const Vec3 size = Assets::bounds_in(*model, *this).size();
    fit.box = size * Vec3(0.92f, 0.4f, 0.96f);
    fit.box_y = r + 0.2f * size.y - 0.05f;
    fit.com_y = r + 0.15f;
    fit.seat = {-0.19f * size.x, 2 * r + 0.1f, -0.075f * size.z};
    fit.exit = {-(0.5f * size.x + 0.9f), 0, -0.075f * size.z};
    fit.cab = {size * Vec3(0.86f, 0.36f, 0.38f), {0, 0.78f * size.y, -0.06f * size.z}};
    fit.cam_dist = 1.55f * size.z;
}

// Its underside rises toward both ends: a kerb lifts the car, and a wall stops it.
static ShapePtr hull_of(Vec3 box, float axle) {
    constexpr float kRise = 0.1f;  // [m]
    const Vec3 half = box / 2.0f;
    std::vector<Vec3> points;
    for (float x : {-half.x, half.x})
        for (float end : {-1.0f, 1.0f}) {
            points.emplace_back(x, half.y, end * half.z);
            points.emplace_back(x, kRise - half.y, end * half.z);
            points.emplace_back(x, -half.y, end * axle);
        }
    return hull_shape(points);
}

void Vehicle::add_shapes() {
    center_of_mass = {0, fit.com_y, 0};
    Vec3 box = fit.box;
    float height = fit.box_y;
    if (!is_water_only() && !fit.cab) {  // the cab takes the upper part
        fit.cab = {{1.75f, 0.68f, 2.9f}, {0, 1.45f, 0.45f}};
        box.y = 0.7f, height = 0.78f;
    }
    add_shape(wheels_.empty() ? box_shape(box) : hull_of(box, std::abs(wheels_[0].pos.z)),
              {Mat3(1), {0, height, 0}});
    if (fit.cab) open_cab = add_shape(box_shape(fit.cab->size), {Mat3(1), fit.cab->center});
    add_rider();
}

// The body of a driver stops nothing, and whoever drives sits in the open.
void Vehicle::add_rider() {
    constexpr float kRadius = 0.3f, kHeight = 0.95f;  // [m] above the seat
    rider_ = &add<AnimatedBody>();
    rider_->owner_body = this;
    rider_->set_layers(collision::bullets, 0);
    rider_->add_shape(capsule_shape(kRadius, kHeight), {Mat3(1), fit.seat + Vec3(0, kHeight / 2, 0)});
    rider_->set_collides(false);
}

// Parked on a slope it stands as the slope does; nobody has to sit in it first.
void Vehicle::lean_with_ground() {
    constexpr float kReach = 0.8f;     // [m] over and under its wheels
    constexpr float kSteepest = 0.8f;  // height of its own up
    if (wheels_.size() < 4) return;
    const Transform at = world();
    Vec3 middle{0}, ahead{0}, aside{0};
    for (const Wheel& wheel : wheels_) {
        const Vec3 foot = at({wheel.pos.x, 0, wheel.pos.z}), reach{0, kReach, 0};
        const Hit ground = PhysicsWorld::of_current().ray(foot + reach, foot - reach,
                                                          {.mask = collision::world, .self = this});
        if (!ground) return;
        middle += ground.point / float(wheels_.size());
        ahead += wheel.front() ? ground.point : -ground.point;
        aside += wheel.pos.x > 0 ? ground.point : -ground.point;
    }
    const Vec3 up = normalise(glm::cross(aside, ahead)), back = -normalise(ahead);
    if (up.y < kSteepest) return;
    set_world({{glm::cross(up, back), up, back}, middle + Vec3(0, 0.02f, 0)});
}

// --- its step ----------------------------------------------------------------------------------------------

void Vehicle::step(float dt) {
    if (is_remote()) return follow_owner(dt);
    if (frozen() || back_from_below() || !alive) return;
    if (driver && drowned()) driver->exit_vehicle(false);  // the driver swims from now on
    ProfScope prof("veiculos");
    Doors::current().give_way(*this);
    meet_walls();
    notice_crash(dt);
    if (!alive) return;
    wheels_down_ = floats_wet_ = 0;
    const float forward = forward_speed();
    push_wheels(dt, forward);
    push_floats(forward);
    is_water_only() ? push_off(forward) : work_free(dt, forward);
    steer_body(dt, forward);
    stay_upright();
    pose(dt, forward);
    run_over(dt);
    meet_animals(velocity());
    right_itself(dt);
    sound_engine(forward);
    if (!driver) come_to_rest(dt);
}

// What it did before a rest, a jump or another owner is no speed that it could lose.
void Vehicle::wake_up() {
    if (frozen()) home_ = world_position();
    set_frozen(false);
    wake();
    impact_.before.reset();
    idle_t_ = flip_t_ = 0;
}

void Vehicle::come_to_rest(float dt) {
    constexpr float kPatience = 1.5f;  // [s]
    const float fast = speed(), spin = glm::length(angular_velocity());
    if (fast < 1) {
        set_angular_velocity(angular_velocity() * std::exp(-6 * dt));
        set_velocity(velocity() * std::exp(-3 * dt));
    }
    const float upright = world().basis[1].y;
    const bool still = (fast < 0.25f && spin < 0.2f) || (fast < 0.7f && upright > 0.985f);
    idle_t_ = still && upright > kOver ? idle_t_ + dt : 0;  // one that lies on its side has to get up first
    if (idle_t_ > kPatience) set_frozen(true);
}

void Vehicle::right_itself(float dt) {
    constexpr float kPatience = 2;  // [s]
    const bool lies = world().basis[1].y < kOver && speed() < 3;
    flip_t_ = lies ? flip_t_ + dt : 0;
    if (flip_t_ > kPatience) stand_at(world_position() + Vec3(0, 1.2f, 0));
}

void Vehicle::stand_at(Vec3 place) {
    Vec3 ahead = flat(forward());
    if (glm::length(ahead) < 0.1f) ahead = flat(world().basis[1]);  // it stood on its nose
    set_world({from_yaw(yaw_forward(ahead)), place});
    snap();
    set_velocity(Vec3(0));
    set_angular_velocity(Vec3(0));
    impact_.before.reset();
    flip_t_ = 0;
}

bool Vehicle::back_from_below() {
    const Vec3 here = world_position();
    if (here.y > GameMap::BOTTOM) return false;
    if (!alive) {
        set_frozen(true);
        return true;
    }
    Vec3 place = Mode::current().clamp_to_map(here, 8).value_or(here);
    const Hit ground =
        PhysicsWorld::of_current().ray({place.x, 400, place.z}, {place.x, GameMap::BOTTOM, place.z},
                                       {.mask = collision::world, .self = this});
    const Water& water = Water::get();
    const Vec3 afloat{place.x, water.water_y, place.z};
    if (is_water_only() && Water::in_water(afloat - Vec3(0, 0.3f, 0)))
        place = afloat;
    else if (ground)
        place = ground.point + Vec3(0, 0.5f, 0);
    else
        place = home_ + Vec3(0, 0.5f, 0);
    stand_at(place);
    return true;
}

// --- who sits in it ----------------------------------------------------------------------------------------

float Vehicle::usable_dist(const Fighter& by) const {
    if (!alive || driver || drowned()) return kInfinity;
    const Body* both[] = {this, &by};
    if (PhysicsWorld::of_current().ray(by.world_position() + Vec3(0, 1, 0),
                                       seat_transform().origin + Vec3(0, 0.3f, 0),
                                       {.mask = collision::world, .without = both}))
        return kInfinity;  // it stands behind a wall
    const Vec3 at = glm::abs(world().inverse()(by.world_position()) - Vec3(0, 0.5f, 0));
    const Vec2 beside = glm::max(Vec2(at.x, at.z) - Vec2(fit.box.x, fit.box.z) / 2.0f, Vec2(0));
    return glm::length(beside) + std::max(at.y - 1.5f, 0.0f) + 0.6f;
}

bool Vehicle::drowned() const {
    constexpr float kChin = 0.5f;  // [m] over the seat
    return !is_water_only() && Water::in_water(seat_transform().origin + Vec3(0, kChin, 0));
}

void Vehicle::use(Fighter& by) { Host::current().want_vehicle(by, *this); }

void Vehicle::set_driver(Fighter* who) {
    constexpr float kSafe = 2.5f;  // [s]
    if (driver && !who) last_driver_ = driver, last_driver_t_ = kSafe;
    VehicleBody::set_driver(who);
    rider_->set_collides(who);
    if (!who) {
        if (lights_on && !is_remote()) set_lights(false);
        engine_->stop();
        return;
    }
    if (auto* bot = dynamic_cast<BotSoldier*>(who); bot && !bot->puppet && bot->night) set_lights(true);
    if (!is_remote()) wake_up();
    if (!engine_->playing()) engine_->play();
}

// --- several machines: its owner moves it, the others show it a little later -------------------------------

bool Vehicle::is_remote() const {
    const Network& net = Network::current();
    return net.is_online() && net_owner != net.my_id();
}

void Vehicle::set_net_owner(int peer) {
    const bool was_remote = is_remote();
    net_owner = peer;
    const Vec3 went = told_velocity();
    snaps_.clear();
    if (is_remote()) return set_frozen(true);
    if (!was_remote) return;
    wake_up();  // it may hang in the air or roll
    set_velocity(went);
}

Vec3 Vehicle::told_velocity() const {
    if (snaps_.size() < 2) return Vec3(0);
    const Snap &a = snaps_[snaps_.size() - 2], &b = snaps_.back();
    return (b.place.origin - a.place.origin) / float(std::max(b.at - a.at, 0.05));
}

void Vehicle::net_push(double at, const Transform& place) {
    if (!is_remote()) return;
    const float size = glm::dot(glm::abs(place.origin), Vec3(1)), volume = glm::determinant(place.basis);
    if (!(size < kFarthest) || !(std::abs(volume - 1) < 0.1f)) return;  // not numbers, among others
    set_frozen(true);
    if (!snaps_.empty() && at <= snaps_.back().at) {
        if (snaps_.back().at - at < 1) return;
        snaps_.clear();  // another clock
    }
    if (snaps_.size() >= kMostSnaps) snaps_.erase(snaps_.begin());
    snaps_.push_back({at, {orthonormalised(place.basis), place.origin}});
}

void Vehicle::follow_owner(float dt) {
    const double shown = shown_.step(dt, seconds_now() - kShownLate);
    if (snaps_.empty()) return;
    constexpr float kJump = 5;       // [m] that nothing drives in a step
    constexpr double kGoesOn = 0.1;  // [s] after a state that was lost, or whoever rides on it would fall off
    const auto next = std::ranges::find_if(snaps_, [&](const Snap& it) { return it.at >= shown; });
    const size_t i = std::min(size_t(next - snaps_.begin()), snaps_.size() - 1);
    const Snap &b = snaps_[i], &a = i > 0 ? snaps_[i - 1] : b;
    const double now = std::min(shown, b.at + kGoesOn);
    const float t = b.at <= a.at ? 0 : std::max(float((now - a.at) / (b.at - a.at)), 0.0f);
    const Vec3 before = world_position();
    set_world({blend(a.place, b.place, std::min(t, 1.0f)).basis, lerp(a.place.origin, b.place.origin, t)});
    const Vec3 way = world_position() - before;
    if (glm::length(way) > kJump) return snap();
    if (alive) meet_animals(way / dt);
}

}  // namespace game
