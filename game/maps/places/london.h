#pragma once
// The lots of London's houses. The island's ground is level under them, also far from the quarter's middle.
#include "engine/base/math.h"

namespace game {
using namespace engine;

struct LondonLot {
    Vec2 at;         // x, z in the world
    Vec2 size;       // [m] of the house, its front along the first
    double yaw = 0;  // its front faces the nearest street by quarter turns from here
    double radius() const { return 0.6 * glm::length(size); }
};
inline constexpr LondonLot LD_CASAS[] = {
    {{678, -783}, {18, 20}},        {{763, -770}, {40, 32}, -0.26}, {{737, -739}, {18, 20}, 0.2},
    {{809, -742}, {18, 20}},        {{760, -716}, {18, 18}},        {{640, -713}, {20, 16}},
    {{618, -673}, {28, 18}, -0.1},  {{639, -640}, {16, 18}},        {{730, -638}, {38, 34}, -0.3},
    {{706, -577}, {16, 18}},        {{737, -588}, {34, 18}, -0.25}, {{778, -585}, {26, 26}, -0.25},
    {{609, -529}, {38, 32}, -0.25}, {{656, -537}, {32, 18}, -0.25}, {{725, -913}, {16, 16}, 0.1},
    {{782, -885}, {16, 16}, 0.3},   {{861, -775}, {16, 16}},        {{916, -770}, {18, 18}, 0.2},
    {{849, -704}, {16, 16}, 0.4},   {{918, -708}, {18, 18}, 0.1}};
inline constexpr LondonLot LD_RUINA{{518, -647}, {12, 12}, 0.3};

}  // namespace game
