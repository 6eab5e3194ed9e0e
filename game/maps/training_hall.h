#pragma once
// The building of the training range: an indoor hall with five lanes, a lobby with a counter, and an annex to
// climb and slide in. x runs across, z from the targets to the entrance.
#include "game/worldkit/builder/map_builder.h"

namespace game {

struct TrainingHall {
    static constexpr double HALL_W = 44, LOBBY_Z = 13, LINE_Z = -2, BACK_Z = -66, HALL_H = 7;  // [m]
    static constexpr float LANE_XS[] = {-16, -8, 0, 8, 16};
    static constexpr int DISTANCES[] = {10, 25, 40, 60};  // [m] from the firing line
    static constexpr double ANNEX_X = 22, ANNEX_W = 18;
    static constexpr Color WALL_COLOR{0.42f, 0.43f, 0.44f}, FLOOR_COLOR{0.33f, 0.33f, 0.34f},
        ACCENT{0.85f, 0.42f, 0.12f}, COUNTER{0.2f, 0.21f, 0.23f};

    // `stands`: the number of weapons on the counter.
    static void build(MapBuilder& b, int stands);
    static Vec3 stand(int number, int stands);  // where a weapon lies
};

}  // namespace game
