#pragma once
#include "engine/base/math.h"

namespace engine {

// Whether a turn is made of quarters, with any stretching: then the box round a turned thing is the turned box.
inline bool by_quarters(const Mat3& basis) {
    constexpr float kAskew = 1e-3f;  // of its length
    for (int i = 0; i < 3; ++i) {
        const Vec3 size = glm::abs(basis[i]);
        const float most = std::max({size.x, size.y, size.z});
        if (size.x + size.y + size.z > most * (1 + kAskew)) return false;
    }
    return true;
}

}  // namespace engine
