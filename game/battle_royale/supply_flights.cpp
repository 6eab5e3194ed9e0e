/*
 * Sends small planes over the map to let crates fall on chosen targets. plan() picks target and
 * course, add() puts a plane into the world, and step() moves it until it is far enough past the
 * target to vanish. due() names the targets whose plane has arrived, and goes on naming them until
 * released() is called, while crate_for() gives the record of the crate to make. show() lists
 * planes and unopened crates for the view.
 */
#include "game/battle_royale/supply_flights.h"

#include <algorithm>

#include "engine/scene/draw_ahead.h"
#include "game/battle_royale/planes.h"
#include "game/core/sound/sfx.h"
#include "game/loot/chest.h"
#include "game/loot/chest_look.h"
#include "game/shared/bodies.h"
#include "game/shared/game_map.h"
#include "game/vehicles/aircraft.h"

namespace game {
namespace {

constexpr float kBeyond = 60;  // [m] outside the map, where it comes from and goes to

// A roof catches the crate; a fighter who stands there may walk on.
float floor_under(Vec3 p) {
    // Looks from 60 m above to 20 m below for the first still body. Others in the way are left out
    // of the next ray, up to 8 of them; after that, or if nothing is hit, the terrain counts.
    std::vector<const Body*> passed;
    constexpr int kMost = 8;
    while (passed.size() < kMost) {
        const Hit hit = PhysicsWorld::of_current().ray(p + 60.0f * kUp, p - 20.0f * kUp, {.without = passed});
        if (!hit) break;
        if (hit.body->kind() == Body::Kind::still) return hit.point.y;
        passed.push_back(hit.body);
    }
    return GameMap::current().terrain_height(p);
}

// Under the open sky, where everybody gets to it; and level, since a crate does not lean with the slope.
bool is_good_landing(Vec3 p) {
    constexpr float kRoof = 1, kStep = 0.12f;  // [m] over the way there; under its corners
    // A floor more than 1 m above p means that something covers the place. Then the four corners
    // of the crate must lie within 12 cm of the height at its middle.
    const float middle = floor_under(p), half = SupplyDrop::SIZE.x / 2;
    if (middle > p.y + kRoof) return false;
    for (const float x : {-half, half})
        for (const float z : {-half, half})
            if (std::abs(floor_under(p + Vec3(x, 0, z)) - middle) > kStep) return false;
    return true;
}

}  // namespace

void SupplyFlights::warm() {
    constexpr int kOfAMatch = 4;  // two with supplies, two with bombs
    // build() uses up one of these for each supply plane, and makes a new one on the spot when
    // none is left.
    Planes::make_ahead(kOfAMatch);
    draw_ahead(Aircraft::make("drop"));
    Sfx::engine("drop");
    auto crate = make<Placed>();
    build_crate_look(*crate);
    build_crate_chute(*crate);
    draw_ahead(std::move(crate));
}

SupplyFlight SupplyFlights::plan(const Storm::Circle& next, const Navigation& ways, Rng& rng) const {
    constexpr float kWithin = 0.6f, kOpposite = 0.5f;  // of the radius
    constexpr float kEdge = 15;                        // [m]
    constexpr int kTries = 12;
    const float half = GameMap::current().half, most = half - kEdge;
    auto ground = [&](Vec3 p) {
        p = {std::clamp(p.x, -most, most), 0, std::clamp(p.z, -most, most)};
        p.y = GameMap::current().terrain_height(p);
        return ways.nav_closest(p);
    };
    SupplyFlight it;
    for (int tries = 0; tries < kTries; ++tries) {
        it.target = ground(next.any_point(rng, kWithin));
        // If no try is good, the last one stays the target.
        if (is_good_landing(it.target)) break;
    }
    // Too near to another trip, the target moves to the other side of the circle, at half its
    // radius: with 400 m, a target 100 m east of the centre goes 200 m west of it.
    for (const Trip& other : trips_)
        if (flat_distance(it.target, other.target) < APART)
            it.target =
                ground(next.center - normalise(flat(it.target - next.center)) * (kOpposite * next.radius));
    it.dir = from_yaw_forward(float(rng.real(0, 2 * kPi)));
    // The way to the target is as long as the way after it on which step() still keeps the plane:
    // 660 m each if half is 600.
    it.start = it.target - it.dir * (half + kBeyond);
    it.start.y = HEIGHT;
    return it;
}

void SupplyFlights::add(Placed& parent, const SupplyFlight& flight) {
    Placed& plane = parent.add(Planes::build("drop"));
    plane.set_position(flight.start);
    plane.set_yaw(yaw_forward(flight.dir));
    trips_.push_back({flight, Ref<Placed>(&plane)});
}

void SupplyFlights::step(float dt) {
    for (Trip& it : trips_) {
        if (!it.plane) continue;
        it.plane->set_position(it.plane->position() + it.dir * (SUPPLY_SPEED * dt));
        if (it.past() <= GameMap::current().half + kBeyond) continue;
        it.plane->free();
        // The trip itself stays in the list, so plan() still keeps later targets away from this
        // one.
        it.plane = nullptr;
    }
}

bool SupplyFlights::flying() const {
    return std::ranges::any_of(trips_, [](const Trip& it) { return bool(it.plane); });
}

std::vector<Vec3> SupplyFlights::due() const {
    std::vector<Vec3> targets;
    for (const Trip& it : trips_)
        if (it.has_crate && it.plane && it.past() >= 0) targets.push_back(it.target);
    return targets;
}

void SupplyFlights::released(Vec3 target) {
    // Compared flat and to within 1 m, so a target that comes back with another height still
    // matches.
    for (Trip& it : trips_)
        if (flat_distance(it.target, target) < 1) it.has_crate = false;
}

ChestRecord SupplyFlights::crate_for(Vec3 target) {
    constexpr float kBelow = 4;  // [m]
    return {.pos = {target.x, HEIGHT - kBelow, target.z}, .kind = "drop", .ground_y = floor_under(target)};
}

// A crate marks itself, so that players who come late see it too.
void SupplyFlights::show(RoyaleView& view) const {
    // Filled anew in each call, so planes that have left and crates that were opened drop out by
    // themselves.
    view.supplies.clear();
    for (const Trip& it : trips_)
        if (it.plane) view.supplies.push_back({it.target, it.plane->position(), !it.has_crate});
    for (Object* it : Game::current().group(Group::supply_drop))
        if (const auto* crate = dynamic_cast<const ChestBody*>(it); crate && !crate->is_open)
            view.supplies.push_back({crate->world_position()});
}

}  // namespace game
