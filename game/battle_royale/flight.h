#pragma once
// How everybody comes to the island: two planes cross it, and each bot jumps where it can reach the place that it
// has chosen. Plain geometry; planes.h has the planes themselves.
#include <set>
#include <string>
#include <vector>

#include "engine/base/rng.h"
#include "game/shared/game_map.h"

namespace game {

struct Flight {
    static constexpr float HEIGHT = 310, ABOVE_FIRST = 14;  // [m]
    // [m/s] of the plane over the ground; of those who jump out of it
    static constexpr float SPEED = 40, JUMP_SPEED = 20;
    Vec3 start{0}, dir{0, 0, -1};
    Vec3 at(float travel) const { return start + dir * travel; }

    static float length(float half) { return 2 * half + 80; }  // [m]
    static std::vector<Flight> two(float half, Rng& rng);
};

class DropPlan {
public:
    static constexpr float REACH = 115;  // [m] beside the route
    explicit DropPlan(const GameMap& map) : map_(map) {}

    // Where along the route each of so many bots first thinks of jumping [m].
    static std::vector<float> spread(int bots, float length, Rng& rng);
    struct Jump {
        float at = 0;  // [m] that the plane has flown by then
        Vec3 toward{0};
    };
    Jump plan(float jump_at, const Flight& flight, Rng& rng);  // no two bots choose places of the same name

private:
    const MapPlace* choose_place(float jump_at, const Flight& flight, Vec3 side);
    float first_solid(const Flight& flight) const;

    const GameMap& map_;
    std::vector<MapPlace> places_ = map_.all_places();
    std::set<std::string> taken_;
};

}  // namespace game
