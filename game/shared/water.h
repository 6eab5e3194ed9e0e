#pragma once
// The water of the map that is being played. The map writes it; players, bots, vehicles and footsteps ask it.
#include <functional>

#include "engine/base/math.h"
#include "engine/tree/game.h"

namespace game {
using namespace engine;

struct Water {
    float water_y = -kInfinity;            // the level, m
    std::function<bool(Vec3)> water_test;  // is there water at this place?

    static Water& get() { return Game::current().scene_state<Water>(); }
    static bool in_water(Vec3 point) {
        const Water& water = get();
        return point.y < water.water_y && water.water_test && water.water_test(point);
    }
};

}  // namespace game
