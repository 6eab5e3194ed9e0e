#pragma once
// Builds the island, step by step. Random numbers are taken in this order: put a new step where it changes none of
// the others.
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
        b.parts.reserve(kParts);  // they would be copied again and again otherwise
    }

    Island& m;
    Found found;  // places that the match needs: pens, lairs, balls
    Places places;

    double ground_step = 3.5;  // [m]; bunkers count on it

    void carve();  // burnt ground, the bunkers, the ground itself, and walls round all of it
    void strips();
    void _sea();
    void river_water();   // where there is one
    void london_grass();  // the grass of London

    struct {
        int buses = 0, stops = 0, stations = 0, ropes = 0;
    } counted;
};

struct IslandStep {
    float share;  // share of the whole build that is done before this step
    std::string text;
    std::function<void(IslandBuild&)> build;
};
std::vector<IslandStep> island_steps(const Island& island);

}  // namespace game
