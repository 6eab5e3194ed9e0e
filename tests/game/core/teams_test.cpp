/*
 * Checks the names and colours of teams, and that the colours of a two-sided match depend on whose
 * side is shown. Numbers outside the table give "?" or a default colour instead of failing.
 */
#include "game/core/teams.h"

#include <gtest/gtest.h>

#include "engine/tree/game.h"

namespace game {
namespace {

TEST(Teams, NamesAndColours) {
    EXPECT_EQ(Teams::team_name(2), "Laranja");
    EXPECT_EQ(Teams::team_name(3), "?");
    EXPECT_EQ(Teams::team_name(-1), "?");
    EXPECT_EQ(Teams::color(2), (Color{1.0f, 0.55f, 0.15f}));
    EXPECT_EQ(Teams::color(-2), Color{});
    // Fighters of a free-for-all must be told apart.
    for (int a = 3; a < 12; ++a) {
        for (int b = a + 1; b < 12; ++b) {
            EXPECT_GT(glm::distance(Teams::color(a).rgb(), Teams::color(b).rgb()), 0.1f) << a << ' ' << b;
        }
    }
}

TEST(Teams, OfTwoSidesTheOwnIsAlwaysTheBlueOne) {
    Game game;
    game.register_scene("match", [] { return make<Object>(); });
    game.change_scene("match");
    game.run(0.1);
    Teams::show_sides_of(1);
    EXPECT_EQ(Teams::color(1), Teams::BOMB_MINE);
    EXPECT_EQ(Teams::color(0), Teams::BOMB_ENEMY);
    // Entering the scene again, even under the same name, must drop the choice of sides, or the
    // next match would start with swapped colours.
    game.change_scene("match");
    game.run(0.1);
    EXPECT_EQ(Teams::color(0), Teams::COLORS[0]);
}

}  // namespace
}  // namespace game
