#pragma once
#include <array>
#include <string_view>

namespace game {

inline constexpr int BOMB_TEAM_SIZE = 5;
inline constexpr std::array<std::string_view, 2> BOMB_LAYOUTS{"deserto", "colonia"};

}  // namespace game
