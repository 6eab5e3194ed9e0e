#pragma once
#include <string_view>

#include "engine/base/math.h"

namespace game {
using namespace engine;

class Teams {
public:
    static constexpr std::string_view NAMES[] = {"Verde", "Azul", "Laranja"};
    static constexpr Color COLORS[] = {{0.3f, 0.8f, 0.35f}, {0.3f, 0.55f, 1.0f}, {1.0f, 0.55f, 0.15f}};

    static std::string_view team_name(int team);
    static Color color(int team);  // from 3 on every team has a hue of its own; white for nobody
};

}  // namespace game
