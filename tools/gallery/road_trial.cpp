/*
 * Sends one walker or car along each line and logs where it gets stuck. enter() makes a trip per
 * line; step() lets set_out() put somebody down whenever a trip has nobody, and go_on() steer
 * towards a point that moves ahead along the line. Whoever gets no further is freed and `who`
 * emptied, so the next step sets out anew farther along. Trip::along, in metres of the line, is
 * thus the progress that outlives each car.
 */
#include "tools/gallery/road_trial.h"

#include "engine/base/log.h"
#include "game/shared/bot.h"
#include "tools/gallery/walker.h"

namespace gallery {
namespace {

using namespace game;

struct Driver : BotSoldier {  // does nothing by itself
    bool enter_vehicle(VehicleBody& car) override {
        vehicle = &car;
        set_collides(false);
        car.set_driver(this);
        return true;
    }
    void exit_vehicle(bool) override {
        if (vehicle) vehicle->set_driver(nullptr);
        vehicle = nullptr;
    }
};

constexpr float kAhead = 9, kAheadOnFoot = 3, kPatience = 3;  // [m, m, s]

}  // namespace

RoadTrial::RoadTrial(const GameMap& map, std::vector<RoadLine> lines, bool on_foot)
    : map_(map), lines_(std::move(lines)), on_foot_(on_foot) {
    // go_on() ends a trip by len, so it is measured here from the points, whatever the caller had
    // put in.
    for (RoadLine& line : lines_) {
        line.len = 0;
        for (size_t i = 1; i < line.pts.size(); ++i) line.len += glm::distance(line.pts[i - 1], line.pts[i]);
    }
}

void RoadTrial::enter() {
    constexpr float kApart = 6;  // [s]
    for (size_t i = 0; i < lines_.size(); ++i)
        trips_.push_back({.road = int(i), .begins = on_foot_ ? 0 : kApart * float(i)});
    left_ = int(trips_.size());
}

void RoadTrial::step(float dt) {
    time_ += dt;
    for (Trip& trip : trips_) {
        if (trip.over || time_ < trip.begins) continue;
        if (!trip.who) set_out(trip);
        go_on(trip, dt);
        if (trip.over && --left_ == 0)
            say("All {} lines were taken {}; {} times somebody got no further.", lines_.size(),
                on_foot_ ? "on foot" : "by car", stuck_);
    }
}

void RoadTrial::set_out(Trip& trip) {
    const RoadLine& line = lines_[size_t(trip.road)];
    const auto [at, way] = map_.line_sample(line, float(trip.along));
    const Vec3 place = at + Vec3(0, std::max(trip.before.y, map_.terrain_height(at)) + 0.3f, 0);
    if (on_foot_) {
        Walker& walker = add<Walker>();
        walker.add_shape(capsule_shape(0.35f, 1.8f), {Mat3(1), {0, 0.9f, 0}});
        walker.set_position(place);
        walker.speed = 6;
        trip.who = &walker;
    } else {
        Vehicle& car = Vehicle::spawn(*this, "carro", place, yaw_forward(way));
        add<Driver>().enter_vehicle(car);
        trip.who = &car;
    }
    trip.still = 0;
}

void RoadTrial::go_on(Trip& trip, float dt) {
    constexpr float kFast = 12, kSlow = 6, kJump = 15;  // [m/s] straight on, in bends; [m] past an obstacle
    const RoadLine& line = lines_[size_t(trip.road)];
    const Vec3 at = trip.who->world_position();
    // Pushes the aim on by half metres until it is at least kAhead away, or kAheadOnFoot. It never
    // moves back, so one who is shoved backwards does not turn round for a point already passed.
    while (trip.along < line.len && flat_distance(map_.line_sample(line, float(trip.along)).point, at) <
                                        (on_foot_ ? kAheadOnFoot : kAhead))
        trip.along += 0.5;
    // It is the aim that has to reach the end: a car is done up to 9 m before it.
    if (trip.along >= line.len) {
        trip.over = true;
        trip.who->free();
        return;
    }
    const Vec3 aim = map_.line_sample(line, float(trip.along)).point;
    float speed = 0;
    if (on_foot_) {
        auto& walker = static_cast<Walker&>(*trip.who);
        walker.direction = normalise(flat(aim - at));
        walker.track.clear();
        speed = glm::length(flat(walker.velocity));
    } else {
        auto& car = static_cast<Vehicle&>(*trip.who);
        // The transpose of an orthonormal basis is its inverse, so this turns the way to the aim
        // into the car's own axes.
        const Vec3 own = glm::transpose(orthonormalised(car.world().basis)) * (aim - at);
        const float angle = -yaw_forward(own);
        // Full lock from about 0.56 rad; an angle of 0.3 steers by 0.54.
        car.steer = std::clamp(1.8f * angle, -1.0f, 1.0f);
        speed = car.speed();
        // Throttle is all or nothing, with no braking: above the wanted speed the car just rolls.
        car.throttle = speed < (std::abs(angle) < 0.25f ? kFast : kSlow) ? 1.0f : 0.0f;
    }
    const bool drowns = at.y < -2.5f;
    // Any step at 1 m/s or more sets the time back to 0, except in the water, where even a moving
    // one counts as still.
    trip.still = speed < 1 || drowns ? trip.still + dt : 0;
    if (trip.still < kPatience) return;
    ++stuck_;
    const Vec3 eye = at + Vec3(0, 0.7f, 0);
    const Hit before_it = PhysicsWorld::of_current().ray(eye, eye + normalise(flat(aim - at)) * 4.0f,
                                                         {.self = dynamic_cast<Body*>(trip.who.get())});
    say("road {} at {:.0f} of {:.0f} m: {} at {:.1f}, {:.1f}, {:.1f} {}", trip.road, trip.along, line.len,
        drowns ? "in the water" : "stuck", at.x, at.y, at.z,
        before_it ? "before " + before_it.body->name : std::string());
    // set_out() reads only the height: it adds the greater of this and the terrain's, plus 0.3 m,
    // to the line's point. One stuck high above the land is therefore not put down at the land's
    // height.
    trip.before = drowns ? Vec3(0, 8, 0) : at;
    trip.who->free();
    trip.who = nullptr;
    trip.along += kJump;
    if (trip.along >= line.len) trip.over = true, --left_;
}

}  // namespace gallery
