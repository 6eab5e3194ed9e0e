#pragma once
// The level ground that the stadium needs.

namespace game {

inline constexpr double ST_FW = 64, ST_FL = 90, ST_EDGE = 10;  // [m] the pitch, across and along; round it

}  // namespace game
