#pragma once
// Reflection probe: shiny things in a room mirror the room and not the sky. A picture of the room is taken once from
// within, again when the probe is moved, and laid onto the sides of its box.
#include "engine/scene/light.h"

namespace engine {

class ReflectionProbe : public Light {  // `color` and `energy` are those of the mirrored picture
public:
    Vec3 size{4, 3, 4};  // [m] of the box, whose middle is the probe's place
    Vec3 taken_from{0};  // [m] from that middle
    float reach = 8;     // [m] that the picture sees
    float blend = 0.6f;  // [m] over which it gives way to the sky
    // Without shadows, and so without the sun, which the shadows would have kept out.
    DrawLayers sees = draw_layers::world;
};

}  // namespace engine
