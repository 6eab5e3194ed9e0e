#pragma once
#include "game/core/tables/catalogue.h"
#include "game/shared/vehicle.h"

namespace game {

struct VehicleDef {
    std::string_view id, name;
    float mass, health;        // [kg, points]
    float max_speed, reverse;  // [m/s]
    float accel;               // [m/s2] from rest
    float steer_rate;          // [rad/s] at full lock
    float grip;                // sideways, as a share of a wheel's load
    float pitch;               // factor of the engine's sound
    float friction;            // of its body
    VehicleFit fit;            // until its model is measured
};

}  // namespace game
