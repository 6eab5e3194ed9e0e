#pragma once
#include "engine/scene/light.h"

namespace engine {

// A lamp without shadows whose light stays within the walls of its room, and what leaves by the windows outside of the
// house: no other room has it. Without walls it is a street's, and little of what that throws back comes under roofs.
class RoomLight : public PointLight {
public:
    float around = 0;                     // the share that comes from all sides, as what walls throw back
    Vec3 house_middle{0}, house_size{0};  // [m] turned as the room
};

}  // namespace engine
