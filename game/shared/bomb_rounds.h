#pragma once
#include <array>
#include <string_view>

namespace game {

inline constexpr int BOMB_TEAM_SIZE = 5;
// A fighter that was hit goes on at this share of its speed, for so many seconds.
inline constexpr float BOMB_HIT_SLOW = 0.42f, BOMB_HIT_SLOW_TIME = 0.65f;
inline constexpr std::array<std::string_view, 2> BOMB_LAYOUTS{"deserto", "colonia"};

}  // namespace game
