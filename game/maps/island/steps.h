#pragma once
// Builds the island, step by step. The order is that of the random draws: who adds something later keeps it.
//
//     IslandBuild build(builder, island);
//     for (const IslandStep& step : island_steps(island)) step.build(build);
#include <functional>
#include <string>
#include <vector>

#include "game/maps/island/island.h"
#include "game/maps/land/land_build.h"
#include "game/maps/places/places.h"

namespace game {

class IslandBuild : public LandBuild {
public:
    IslandBuild(MapBuilder& builder, Island& land) : LandBuild(builder, land), m(land), places(b, m, found) {
        constexpr size_t kParts = 200'000;
        b.parts.reserve(kParts);  // or they would be copied time and again
    }

    Island& m;
    Found found;  // what the match sets free
    Places places;

    double ground_step = 3.5;  // [m]; bunkers count on it

    void carve();  // what burnt, the bunkers, the ground, and walls round all of it
    void strips();
    void _sea();
    void river_water();   // where there is one
    void london_grass();  // London's

    struct {
        int buses = 0, stops = 0, stations = 0, ropes = 0;
    } counted;
};

struct IslandStep {
    float share;  // of the whole that is done before it
    std::string text;
    std::function<void(IslandBuild&)> build;
};
std::vector<IslandStep> island_steps(const Island& island);

}  // namespace game
