#include "game/vehicles/vehicle_kinds.h"

#include "game/vehicles/vehicle.h"

namespace game {

static const VehicleDef kKinds[] = {
    {.id = "carro",
     .name = "Carro 4x4",
     .mass = 1400,
     .health = 650,
     .max_speed = 30,
     .reverse = 9,
     .accel = 9,
     .steer_rate = 1.6f,
     .grip = 1.25f,
     .pitch = 0.8f,
     .friction = 0.6f,
     .fit = {.box = {1.9f, 1.15f, 4.7f},
             .box_y = 1,
             .com_y = 0.55f,
             .wheels = {{-0.84f, 0.39f, -1.38f},
                        {0.84f, 0.39f, -1.38f},
                        {-0.84f, 0.39f, 1.38f},
                        {0.84f, 0.39f, 1.38f}},
             .floats = {},
             .radius = 0.39f,
             .seat = {-0.42f, 0.95f, 0.25f},
             .exit = {-2, 0, 0.2f},
             .cam_dist = 7.5f,
             .cam_h = 2.6f,
             .cab = {}}},
    {.id = "jetski",
     .name = "Jet-ski",
     .mass = 380,
     .health = 300,
     .max_speed = 24,
     .reverse = 4,
     .accel = 7.5f,
     .steer_rate = 1.5f,
     .grip = 0.5f,
     .pitch = 1.1f,
     .friction = 0.9f,
     .fit = {.box = {1.15f, 0.55f, 3.1f},
             .box_y = 0.35f,
             .com_y = 0.2f,
             .wheels = {},
             .floats =
                 {{-0.45f, 0.12f, -1.1f}, {0.45f, 0.12f, -1.1f}, {-0.45f, 0.12f, 1.1f}, {0.45f, 0.12f, 1.1f}},
             .radius = 0,
             .seat = {0, 0.88f, 0.5f},
             .exit = {-1.3f, 0.3f, 0.3f},
             .cam_dist = 6,
             .cam_h = 2.2f,
             .cab = {}}},
};

const Catalogue<VehicleDef> Vehicle::DEFS(kKinds);

}  // namespace game
