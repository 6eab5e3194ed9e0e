#pragma once
// Cars that stand about: a body drawn by its lines, a cabin with its windows, wheels and what hangs on them. In
// centimetres, front toward +z, the ground at 0.
#include "standin/scenery/thing.h"

namespace standin {

struct CarShape {
    // Pairs (z, height) or (z, half width) from the rear to the front; straight between them.
    std::vector<Vec2> top, half, bottom;
    struct Cabin {
        float belt, roof;             // heights
        float front_low, front_high;  // z of the windscreen's foot and head
        float back_low, back_high;
        float half_low, half_high;  // half widths
    } cabin;
    std::vector<Outline> windows;  // of both sides, in (z, y)
    float front_axle, rear_axle;   // z
    float wheel = 30, tyre = 17;   // radius, width
    bool windscreen = true, rear_window = true;
    bool open = false;  // one looks through the windows at what is left inside
};

struct CarSkins {
    int body, under, glass, inside, tyre, rim;
};

enum class Wheels { none, sound, flat, bare };

Solid across(const Outline& side, float x0, float x1);  // a side view in (z, y), from x0 to x1
float along(const std::vector<Vec2>& line, float z);
Solid car_body(const CarShape& car);  // with its wheel arches
Solid car_cabin(const CarShape& car, float inset = 0);
// Holes are cut through body and cabin: doors that are gone.
void add_car(Thing& it, const CarShape& car, const CarSkins& skins, Wheels wheels,
             const std::vector<Solid>& holes = {});
Solid car_seat(float width, float height);  // its foot at the origin, its back toward -z

// Gaps round doors and lids: lines in (z, y) on both sides, in (x, z) on top.
Finish jointed(Finish base, std::vector<std::vector<Vec2>> side, std::vector<std::vector<Vec2>> top = {});

}  // namespace standin
