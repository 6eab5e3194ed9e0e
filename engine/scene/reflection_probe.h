#pragma once
// Reflection probe: what shines in a room mirrors the room and not the sky. A picture of it is taken once from within,
// anew when the probe is placed elsewhere, and laid onto the sides of its box.
#include "engine/scene/light.h"

namespace engine {

class ReflectionProbe : public Light {  // color and energy are those of what is mirrored
public:
    Vec3 size{4, 3, 4};                    // [m] of the box, whose middle is the probe's place
    Vec3 taken_from{0};                    // [m] from that middle
    float reach = 8;                       // [m] that the picture sees
    float blend = 0.6f;                    // [m] over which it gives way to the sky
    DrawLayers sees = draw_layers::world;  // without shadows and without the sun, which they would hold off
};

}  // namespace engine
