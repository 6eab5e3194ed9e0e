#include "engine/base/rng.h"

#include <cmath>

#include "engine/base/exact.h"

namespace engine {

double Rng::normal() {  // both numbers that the polar form wants come from one step
    uint64_t bits = next();
    double radius = (static_cast<double>(bits >> 32) + 0.5) * 0x1p-32;
    double turn = static_cast<double>(bits & 0xffffffff) * 0x1p-32;
    return std::sqrt(-2 * exact::log(radius)) * exact::cos(turn * 6.283185307179586);
}

}  // namespace engine
