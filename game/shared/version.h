#pragma once
#include <string_view>

namespace game {

// Machines only play together when this is the same.
inline constexpr std::string_view VERSION = "PLAXENTOR v2.00  -  VER. 2.0.0";

}  // namespace game
