/*
 * Names teams and picks their colours: once the scene's state holds an own side, teams from 0 on
 * show only as mine or enemy; without it COLORS serves the first three and computed hues the rest.
 */
#include "game/core/teams.h"

#include <cmath>
#include <optional>

#include "engine/tree/game.h"

namespace game {
namespace {

struct Sides {
    std::optional<int> own;
};

}  // namespace

std::string_view Teams::team_name(int team) { return team >= 0 && team < 3 ? NAMES[team] : "?"; }

void Teams::show_sides_of(int own_team) { Game::current().scene_state<Sides>().own = own_team; }

Color Teams::color(int team) {
    if (team < 0) return {};
    if (Game::has_current())
        if (const auto& own = Game::current().scene_state<Sides>().own)
            return team == *own ? BOMB_MINE : BOMB_ENEMY;
    if (team < 3) return COLORS[team];
    // Team 3 gives 1.854, hence hue 0.854.
    double turns = team * 0.618034;  // the golden ratio keeps neighbours apart
    return hsv(static_cast<float>(turns - std::floor(turns)), 0.65f, 0.95f);
}

}  // namespace game
