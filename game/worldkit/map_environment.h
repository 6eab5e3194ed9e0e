#pragma once
// The sky that a match begins with. The weather drives it from there.
#include <string_view>

#include "engine/base/math.h"

namespace game {
using namespace engine;

struct Sky {
    static constexpr std::string_view DIR = "assets/realistic/sky/";
    static constexpr std::string_view CLEAR = "kloofendal_38d_partly_cloudy_puresky.hdr",
                                      OVERCAST = "kloofendal_overcast_puresky.hdr",
                                      MIST = "kloofendal_misty_morning_puresky.hdr";
    static constexpr float SUN_ELEVATION = 37.6f,
                           SUN_AZIMUTH = 36.2f;  // degrees above the horizon, and from north to east
    static Vec3 toward_sun(float elevation = SUN_ELEVATION);
};

}  // namespace game
