/*
 * Parks cars beside the roads and jet skis off the beaches. Both work by trial: a random spot is
 * drawn, tested against terrain, water, solid bodies and the vehicles already parked, and given up
 * at the first failure. A spot that passes is spawned on and remembered, which keeps later ones at
 * a distance. The rays and overlap tests read the current physics world, so the map's solid bodies
 * must be in it beforehand.
 */
#include "game/battle_royale/parked_vehicles.h"

#include <algorithm>
#include <numbers>

#include "game/shared/bodies.h"
#include "game/shared/game_map.h"
#include "game/shared/water.h"
#include "game/vehicles/vehicle.h"
#include "game/vehicles/vehicle_kinds.h"

namespace game {
namespace {

constexpr Color kPaints[] = {{0.18f, 0.24f, 0.2f},  {0.45f, 0.07f, 0.06f}, {0.1f, 0.14f, 0.28f},
                             {0.78f, 0.78f, 0.76f}, {0.05f, 0.05f, 0.06f}, {0.5f, 0.42f, 0.3f},
                             {0.3f, 0.32f, 0.34f}};

class Parking {
public:
    Parking(Placed& world, const GameMap& map, Rng& rng) : world_(world), map_(map), rng_(rng) {}

    void cars() {
        constexpr float kLong = 120, kShort = 30;  // [m]
        constexpr int kTries = 14;
        for (const RoadLine& road : map_.road_lines()) {
            // The 14 tries are shared by both cars of a long road, so a crowded road may end up
            // with fewer than wanted, or none.
            const int wanted = road.len > kLong ? 2 : road.len > kShort ? 1 : 0;
            for (int placed = 0, tries = 0; placed < wanted && tries < kTries; ++tries)
                placed += beside(road);
        }
    }

    // One on each side of the map, as seen from its middle; where a side has no shore, another side has two.
    void jet_skis() {
        constexpr int kWanted = 7;
        constexpr float kSide = 2 * kPi / kWanted;
        if (!Water::get().water_test) return;
        const float first = float(rng_.real(0, kSide));
        // Counts the sides where the search failed. If two of the seven have no shore, two more
        // searches go over the full circle, and one that fails there too is dropped.
        int missing = 0;
        for (int i = 0; i < kWanted; ++i) missing += !off_shore(first + float(i) * kSide, kSide);
        for (; missing > 0; --missing) off_shore(0, 2 * kPi);
    }

private:
    bool free_of_others(Vec3 p, float gap) const {
        return std::ranges::all_of(taken_, [&](Vec3 other) { return flat_distance(p, other) >= gap; });
    }
    float ground(Vec3 p) const { return map_.terrain_height(p); }

    bool beside(const RoadLine& road) {
        constexpr float kFromEdge = 2.3f;  // [m]
        const auto [at, way] = map_.line_sample(road, road.len * float(rng_.real(0.12, 0.9)));
        const Vec3 side(-way.z, 0, way.x);
        // Measured from the middle line: on a road 6 m wide the car stands 5.3 m out, on either
        // side.
        const float off = (road.w / 2 + kFromEdge) * (rng_.real() < 0.5 ? 1.0f : -1.0f);
        const float yaw = std::atan2(-way.x, -way.z) + (rng_.real() < 0.5 ? kPi : 0.0f);
        const Color paint = kPaints[rng_.u32() % std::size(kPaints)];
        return place_car(at + side * off, yaw, paint);
    }

    // On level ground, with room for its body as it will stand there.
    bool place_car(Vec3 p, float yaw, Color paint) {
        constexpr float kInside = 15, kApart = 9, kDry = 0.2f, kFlat = 0.93f;  // [m, m, m, cosine]
        constexpr float kAbove = 40, kBelow = 3, kOnGround = 0.6f;             // [m]
        const float most = map_.half - kInside;
        // land_point may move the spot, so height, distance and the rest are tested on what it
        // returns.
        p = map_.land_point({std::clamp(p.x, -most, most), 0, std::clamp(p.z, -most, most)}, kInside);
        const float height = ground(p);
        if (!free_of_others(p, kApart) || (Water::get().water_test && height < Water::get().water_y + kDry))
            return false;
        PhysicsWorld& physics = PhysicsWorld::of_current();
        const Hit hit =
            physics.ray({p.x, height + kAbove, p.z}, {p.x, height - kBelow, p.z}, {.mask = collision::world});
        // A hit more than 0.6 m off the terrain means that something else lies over or under the
        // spot, such as a roof. A normal of 0.93 allows a slope of about 21 degrees.
        if (!hit || std::abs(hit.point.y - height) > kOnGround || hit.normal.y < kFlat) return false;

        // Builds axes that lean with the slope: up is the normal of the ground, and the third axis
        // is `ahead` laid flat on it.
        const Vec3 ahead = from_yaw(yaw) * Vec3(0, 0, 1), right = normalise(glm::cross(hit.normal, ahead));
        const Mat3 turned(right, hit.normal, glm::cross(right, hit.normal));
        const VehicleFit& fit = Vehicle::DEFS["carro"].fit;
        const ShapePtr room = box_shape(fit.box + Vec3(0.6f, 0, 0.6f));
        // The box is raised 0.35 m along the normal so that the ground under the car is less
        // likely to count as an obstacle.
        if (physics.overlaps(*room, {turned, hit.point + hit.normal * (fit.box_y + 0.35f)},
                             {.mask = collision::world}))
            return false;
        // Spawning knows only a yaw, so the lean is set afterwards.
        Vehicle::spawn(world_, "carro", hit.point, yaw, paint).set_local({turned, hit.point});
        taken_.push_back(hit.point);
        return true;
    }

    // Somewhere on the side of the map that begins at that angle.
    bool off_shore(float from, float wide) {
        constexpr int kTries = 6000;
        // The radius reaches the corners of the square; what falls outside it is thrown away
        // below.
        const float most = map_.half - 10, corner = most * std::numbers::sqrt2_v<float>;
        for (int tries = 0; tries < kTries; ++tries) {
            const float angle = from + wide * float(rng_.real());
            // The root spreads the points evenly over the area; without it they would crowd round
            // the middle of the map.
            const Vec3 p = from_yaw_front(angle) * (corner * std::sqrt(float(rng_.real())));
            if (std::max(std::abs(p.x), std::abs(p.z)) < most && float_at({p.x, Water::get().water_y, p.z}))
                return true;
        }
        return false;
    }

    // In deep water, a short swim from a beach, with its nose to the sea.
    bool float_at(Vec3 p) {
        constexpr float kDeep = 1.1f, kRoom = 5, kDry = 0.3f, kCliff = 2.5f, kApart = 70;  // [m]
        constexpr float kAhead = 40;  // [m] without a ship or a pier
        constexpr float kShore = 22;  // [m]; no sea bed here falls to that depth within much less
        const Water& water = Water::get();
        if (ground(p) > p.y - kDeep || !water.water_test(p - Vec3(0, 0.5f, 0)) || !free_of_others(p, kApart))
            return false;
        auto round = [&](int i, float away) { return p + away * from_yaw_front(float(i) * kPi / 4); };
        Vec3 shore = kNowhere;
        for (int i = 0; i < 8; ++i) {
            if (ground(round(i, kRoom)) > p.y - 1) return false;
            const Vec3 there = round(i, kShore);
            // The first direction with low, dry ground 22 m away becomes the shore. The loop still
            // goes on, because the other directions must prove deep enough 5 m out.
            if (const float high = ground(there) - p.y; !somewhere(shore) && high > kDry && high < kCliff)
                shore = there;
        }
        if (!somewhere(shore)) return false;
        const Vec3 way = shore - p;
        // This turns the local z axis to the shore, so the nose, on the opposite side, looks out
        // to sea. The ray below checks that same way for 40 m.
        const float yaw = std::atan2(way.x, way.z);
        const VehicleFit& fit = Vehicle::DEFS["jetski"].fit;
        PhysicsWorld& physics = PhysicsWorld::of_current();
        const Vec3 middle = p + Vec3(0, fit.box_y, 0);
        if (physics.overlaps(*box_shape(fit.box + Vec3(0.6f, 0, 0.6f)), {from_yaw(yaw), middle},
                             {.mask = collision::world}) ||
            physics.ray(middle, middle - normalise(way) * kAhead, {.mask = collision::world}))
            return false;
        Vehicle::spawn(world_, "jetski", p - Vec3(0, 0.3f, 0), yaw);
        taken_.push_back(p);
        return true;
    }

    Placed& world_;
    const GameMap& map_;
    Rng& rng_;
    // Cars and jet skis share this list, so a jet ski keeps its 70 m from parked cars as well.
    std::vector<Vec3> taken_;
};

}  // namespace

void park_vehicles(Placed& world, const GameMap& map, Rng& rng) {
    Parking parking(world, map, rng);
    parking.cars();
    parking.jet_skis();
}

}  // namespace game
