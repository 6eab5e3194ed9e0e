#pragma once
// Sparks that fly over the screen (2D particles). Where each one is follows from the clock alone.
#include <vector>

#include "engine/ui/painter.h"

namespace engine {

struct Sparks {
    struct Stop {
        float at;  // share of a spark's life
        Color color;
    };
    int count = 46;
    Rect from;                         // where they begin
    Vec2 direction{0, -1};             // on the screen: y grows downward
    float spread = 0;                  // [rad] to either side
    float slowest = 20, fastest = 60;  // [px/s]
    float smallest = 1, largest = 3;   // [px] radius
    Vec2 gravity{0};                   // [px/s²]
    float sway = 0, sway_rate = 1;     // [px] to either side, [rad/s]
    float life = 9;                    // [s]
    float reach = 0;                   // [px] above 0: each spark ends after that way, not after a time
    bool halo = false;
    std::vector<Stop> colors;

    void paint(Painter& p, float clock) const;
};

}  // namespace engine
