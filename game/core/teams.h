#pragma once
#include <string_view>

#include "engine/base/math.h"

namespace game {
using namespace engine;

class Teams {
public:
    static constexpr std::string_view NAMES[] = {"Verde", "Azul", "Laranja"};
    static constexpr Color COLORS[] = {{0.3f, 0.8f, 0.35f}, {0.3f, 0.55f, 1.0f}, {1.0f, 0.55f, 0.15f}};

    // Of bomb rounds: the side of this machine's player, and the other one.
    static constexpr Color BOMB_MINE{0.35f, 0.75f, 1}, BOMB_ENEMY{1, 0.45f, 0.3f};

    static std::string_view team_name(int team);
    static Color color(int team);  // from 3 on every team has a hue of its own; white for nobody
    // Until the match ends there are only two colours: this team's and the others'.
    static void show_sides_of(int own_team);
};

}  // namespace game
