// Bots' ways over the whole island.
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "game/core/settings.h"
#include "game/maps/played/island_map.h"
#include "game/match/match_navigation.h"
#include "game/worldkit/scene/built_map.h"
#include "tests/game/maps/packed_island.h"

namespace game {
namespace {

// Builds a map and bakes its ways over many frames, as a job under the game's root. The builder b
// is declared before built, which is made from it. The loop in the test runs frames until ready is
// set.
struct Match : Placed {
    MapBuilder b{20261019};
    BuiltMap built{*this, b};
    MatchNavigation ways;
    bool ready = false;
    // A coroutine that keeps only a reference to map, so the map has to live until ready.
    Sequence begin(GameMap& map) {
        built.setup_environment();
        built.join_bodies = 64;
        co_await map.build(b);
        // Puts what b has gathered under this node, which the bake is then given. The links follow
        // once the bake is done.
        built.flush();
        co_await ways.bake_navigation(*this, nav::COARSE_CELL, {}, {}, MatchNavigation::tiles_with_houses(b));
        ways.add_nav_links(b.nav_links);
        ready = true;
    }
};

TEST(IslandWays, LeadToEachPlaceOnBothCoasts) {
    for (const bool drawn : {true, false}) {
        SCOPED_TRACE(drawn ? "drawn coast" : "plain coast");
        Game game;
        const Game::Use use{game};
        game.root().add<GameSettings>();
        IslandMap map(drawn ? packed_island_images() : IslandImages());
        Files::mount(pack_folder());
        const ErrorCatcher errors;
        Match& match = game.root().add<Match>();
        run(match, match.begin(map));
        // The bound turns a build that never ends into a failure at the assert below.
        for (int i = 0; i < 100000 && !match.ready; ++i) game.finish_jobs(), game.run(kStep);
        Files::unmount_all();
        ASSERT_TRUE(match.ready);
        // front() is evaluated only when the check fails, so never on an empty list.
        EXPECT_TRUE(errors.lines.empty()) << errors.lines.front();  // tiles without ways
        for (const MapPlace& place : map.all_places()) {
            bool reached = false;  // anything of it: some have a fountain in their middle
            for (int i = 0; i < 8 && !reached; ++i) {
                // Steps of one radian: eight of them go once round the place, at half its radius.
                Vec3 to = place.pos + 0.5f * place.r * from_yaw_front(float(i));
                to.y = map.terrain_height(to);
                reached = match.ways.mesh()->reaches(map.bases[0], match.ways.nav_closest(to));
            }
            EXPECT_TRUE(reached) << place.name;
        }
    }
}

}  // namespace
}  // namespace game
