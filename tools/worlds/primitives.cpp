// Turned boxes, ramps, bending roads and walls over hills, as maps make them.
#include "engine/base/exact.h"
#include "tools/worlds/world.h"

using game::MapBuilder;
using namespace engine;

WORLD("primitives", "Turned boxes, ramps, bending roads and walls over hills", 4242) {
    // Set before anything is placed, because place() reads the height through the builder.
    b.ground_height = [](Vec3 p) { return 3 * exact::sin(p.x * 0.05) + 2 * exact::cos(p.z * 0.08); };
    auto place = [&] {
        // Each draw has its own statement, since C++ leaves the order of evaluation of function
        // arguments open and x and z could otherwise swap.
        double x = b.rng.real(-200, 200);
        double z = b.rng.real(-200, 200);
        return Vec3(x, b.terrain_height(Vec3(x, 0, z)), z);
    };
    for (int i = 0; i < 500; ++i) {
        Vec3 at = place();
        float yaw = static_cast<float>(b.rng.real(0, 6.28));
        // Position and yaw are already drawn here, so a skipped spot uses up the same draws from
        // this loop as a built one.
        if (b.near_urban(at)) continue;
        b.box(at, {2, 1, 3}, MapBuilder::ROCK, {0.2f, yaw, 0.1f}).climb = true;
        b.foundation(at, yaw, 6, 9, MapBuilder::WALL_A);
        b.ramp(at, 2, 1.5, 4, MapBuilder::CONCRETE, yaw);
    }
    stage("boxes");
    for (int i = 0; i < 40; ++i) {
        std::vector<Vec3> way{place()};
        double heading = b.rng.real(0, 6.28);
        for (int k = 0; k < 50; ++k) {
            // The bends add up to a wandering heading; 50 steps of 5 m make a road of 250 m.
            heading += b.rng.normal() * 0.3;
            way.push_back(way.back() + from_yaw_forward(static_cast<float>(heading)) * 5.0f);
        }
        b.road_strip(way, 5, MapBuilder::ASPHALT);
        b.wall_line(way[0], way[9], 2, 0.4, MapBuilder::WALL_B, MapBuilder::P::by_color, true);
    }
    stage("roads and walls");
}
