#pragma once
// A square of land on which everything that moves is tried out: 400 m wide, its middle at the origin, the road
// along z. What stands here by itself lies at x above -70; the land beyond is free.
//
// A file of its own adds a place to it, a pool or a cliff:
//
//     const GroundPart pool(
//         [](float x, float z, float ground) { return ...; },  // the height there, m
//         [](Placed& root) { ... });                          // what stands on it
#include "tools/gallery/gallery.h"

namespace gallery {

struct GroundPart {
    using Height = float (*)(float x, float z, float ground);
    using Build = void (*)(Placed& root);
    GroundPart(Height height, Build build);
};

float ground_height(float x, float z);
void add_proving_ground(Placed& root);  // land, sun and all parts
// Solid and visible. `at`: the middle of its lower side, on the land.
void ground_block(Placed& root, Vec3 size, Vec2 at, MaterialPtr look, float yaw = 0, float pitch = 0);

// "x z degrees" in the environment variable AT: where the player begins, and in which direction.
Transform begins_at(Vec2 otherwise, float degrees = 0);

}  // namespace gallery
