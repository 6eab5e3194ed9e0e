#pragma once
#include "engine/input/input.h"

namespace game {

struct Pad : engine::Input::Device {  // somebody plays with a gamepad
    std::string pad_name() override { return "Pad"; }
};

}  // namespace game
