/*
 * Lays two crossing routes over the map and works out where along a route a bot jumps and which
 * point it steers for. A plan starts from a distance along the route, takes a named place near it
 * or else a random point, and then shifts that point. Chosen names are kept in the DropPlan, so
 * bots avoid each other's places only while they share one object.
 */
#include "game/battle_royale/flight.h"

#include <algorithm>

namespace game {
namespace {

constexpr float kEdge = 15;      // [m] of the map where nobody wants to land
constexpr float kOffLairs = 22;  // [m] from a sleeping bear

Vec3 beside(Vec3 way) { return glm::cross(way, kUp); }

}  // namespace

std::vector<Flight> Flight::two(float half, Rng& rng) {
    constexpr float kBefore = 40, kAside = 0.4f;  // [m], share of the half
    std::vector<Flight> flights;
    float angle = float(rng.real(0, 2 * kPi));
    for (int i = 0; i < 2; ++i) {
        const Vec3 dir{std::cos(angle), 0, std::sin(angle)};
        const float aside = float(rng.real(-kAside, kAside)) * half;
        flights.push_back(
            {Vec3(0, HEIGHT + ABOVE_FIRST * float(i), 0) - dir * (half + kBefore) + beside(dir) * aside,
             dir});
        // A turn of 60 to 120 degrees either way keeps the second route from running nearly
        // parallel to the first.
        const float turn = float(rng.real(kPi / 3, 2 * kPi / 3));
        angle += rng.real() < 0.5 ? turn : -turn;
    }
    return flights;
}

std::vector<float> DropPlan::spread(int bots, float length, Rng& rng) {
    std::vector<float> jumps;
    // Each bot gets its own slice of the route: with 10 bots, number 3 draws 0.31 to 0.39, which
    // lands at about 0.33 to 0.40 of the length.
    for (int i = 0; i < bots; ++i)
        jumps.push_back(lerp(0.04f, 0.96f, (float(i) + float(rng.real(0.1, 0.9))) / float(bots)) * length);
    rng.shuffle(jumps);
    return jumps;
}

const MapPlace* DropPlan::choose_place(float jump_at, const Flight& flight, Vec3 side) {
    float least = 55;  // [m] along the route
    const MapPlace* best = nullptr;
    for (const MapPlace& place : places_) {
        // Split into metres along the route and metres beside it; only the first is compared with
        // jump_at.
        const Vec3 way = flat(place.pos - flight.start);
        const float off = std::abs(glm::dot(way, flight.dir) - jump_at);
        if (std::abs(glm::dot(way, side)) < REACH && off < least && !taken_.contains(place.name))
            least = off, best = &place;
    }
    if (best) taken_.insert(best->name);
    return best;
}

DropPlan::Jump DropPlan::plan(float jump_at, const Flight& flight, Rng& rng) {
    constexpr double kToPlace = 0.55;
    const Vec3 side = beside(flight.dir);
    const MapPlace* place = rng.real() < kToPlace ? choose_place(jump_at, flight, side) : nullptr;
    Vec3 to(0);
    if (place) {
        to = place->pos;
    } else {
        const float ahead = float(rng.real(0, 30)), aside = 0.9f * REACH * float(rng.real(-1, 1));
        to = flight.at(jump_at + ahead) + side * aside;
    }
    const Vec3 scatter = from_yaw_forward(float(rng.real(0, 2 * kPi)));
    to += scatter * float(rng.real(3, 16));
    const float most = map_.half - kEdge;
    to = {std::clamp(to.x, -most, most), 0, std::clamp(to.z, -most, most)};
    if (!place) to = map_.land_point(to, kEdge);  // some places stand in the water
    for (const Vec3 lair : map_.found.bear_lairs)
        if (const Vec3 way = flat(to - lair); glm::length(way) < kOffLairs)
            to += normalise(way) * (kOffLairs - glm::length(way));
    // Height comes last, because every step above may still move x and z.
    to.y = map_.terrain_height(to);
    const float early = float(rng.real(40, 200));
    return {std::max({jump_at - early, 5.0f, first_solid(flight)}), to};
}

// Before the edge of the map there is nothing to fall on.
float DropPlan::first_solid(const Flight& flight) const {
    constexpr float kStep = 5;  // [m]
    float travel = 0;
    // Half the length is abreast of the middle, so the search ends there at the latest. With half
    // = 500 and a route straight through the middle, it stops at 60 m.
    for (const float end = Flight::length(map_.half) / 2; travel < end; travel += kStep) {
        const Vec3 p = flight.at(travel);
        if (std::max(std::abs(p.x), std::abs(p.z)) < map_.half - kEdge) break;
    }
    return travel;
}

}  // namespace game
