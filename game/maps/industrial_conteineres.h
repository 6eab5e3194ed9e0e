#pragma once
// The shipping containers of the steelworks, in the frame of its model.
#include <span>

namespace game {

struct IndustrialConteineres {
    struct Row {
        float x, y, z;  // the middle of its base
        float yaw;
        float length, width, height;
    };
    static const std::span<const Row> LIST;
};

}  // namespace game
