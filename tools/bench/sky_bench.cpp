// What sixty fighters cost on their way from the plane to the ground.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "engine/base/clock.h"
#include "tools/gallery/sky_fighters.h"

using namespace engine;

// Drops the fighters over a flat ground and runs the game frame by frame until none is left in the
// sky, clocking each whole frame. The times are sorted afterwards to give the median and the one
// that about 99 of 100 frames stay within.
static void sixty_from_the_sky(benchmark::State& state) {
    std::vector<double> spent;
    double seconds = 0;
    int dead = 0;
    for (auto _ : state) {
        Game game;
        Game::Use use(game);
        StaticBody& ground = game.root().add<StaticBody>();
        ground.add_shape(box_shape({2000, 1, 2000}));
        ground.set_position({0, -0.5f, 0});
        auto& drop = game.root().add<gallery::SkyFighters>();
        // The limit of 200 s of game time ends the run even if a fighter never lands.
        while (drop.in_the_sky() > 0 && seconds < 200) {
            const int64_t began = Clock::microseconds();
            game.run(1 / 60.0);
            spent.push_back(double(Clock::microseconds() - began));
            seconds += 1 / 60.0;
        }
        // Counted here because the bots are gone once the round's Game is.
        dead = int(std::ranges::count_if(drop.bots, [](const game::Bot* it) { return !it->alive; }));
    }
    std::ranges::sort(spent);
    state.counters["us_step"] = spent[spent.size() / 2];
    state.counters["us_worst_of_100"] = spent[spent.size() * 99 / 100];
    state.counters["seconds"] = seconds;
    state.counters["dead"] = dead;
}
BENCHMARK(sixty_from_the_sky)->Iterations(1)->Unit(benchmark::kMillisecond);
