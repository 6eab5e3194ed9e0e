// What bots cost in a maze, and how seldom they get stuck there.
#include <benchmark/benchmark.h>

#include "tools/gallery/bot_maze.h"

namespace {

using namespace gallery;

// A step with its frame: thinking, moving, shooting and animating.
void maze_of_bots(benchmark::State& state) {
    Game game;
    Game::Use use(game);
    auto made = make<BotMaze>();
    made->fighters = int(state.range(0));
    BotMaze& maze = game.root().add(std::move(made));
    while (!maze.plays()) game.run(kStep);
    game.run(5);

    struct Way {
        Vec3 at{0};
        float since = 0;
    };
    std::vector<Way> ways(maze.combatants.size());
    double stuck = 0, all = 0;
    for (auto _ : state) {
        game.finish_jobs();  // time runs so fast here that ways would come seconds too late
        game.run(kStep);
        for (size_t i = 0; i < ways.size(); ++i) {
            const auto& bot = static_cast<Bot&>(*maze.combatants[i]);
            const bool wants = bot.alive && !bot._arrived() && !bot.target() && !bot.is_crouching;
            if (!wants || glm::distance(bot.world_position(), ways[i].at) > 0.5f)
                ways[i] = {bot.world_position(), maze.match_time};
            stuck += maze.match_time - ways[i].since > 3, ++all;
        }
    }
    state.counters["stuck, share"] = stuck / all;
    state.counters["deaths a minute"] = maze.fallen / (maze.match_time / 60);
}
BENCHMARK(maze_of_bots)->Arg(12)->Arg(50)->Arg(80)->Unit(benchmark::kMicrosecond);

}  // namespace
