#pragma once
#include <string_view>

namespace game {

// Machines play together only where it is the same.
inline constexpr std::string_view VERSION = "PLAXENTOR v2.00  -  VER. 2.0.0";

}  // namespace game
