#include "game/core/teams.h"

#include <cmath>

namespace game {

std::string_view Teams::team_name(int team) { return team >= 0 && team < 3 ? NAMES[team] : "?"; }

Color Teams::color(int team) {
    if (team < 0) return {};
    if (team < 3) return COLORS[team];
    double turns = team * 0.618034;  // the golden ratio keeps neighbours apart
    return hsv(static_cast<float>(turns - std::floor(turns)), 0.65f, 0.95f);
}

}  // namespace game
