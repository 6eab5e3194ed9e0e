// What the animals of the whole island cost in a frame: a farm, cats at sixty houses, birds.
#include <benchmark/benchmark.h>

#include "engine/physics/physics.h"
#include "engine/scene/graphics.h"
#include "game/wildlife/wildlife.h"
#include "game/worldkit/builder/map_builder.h"

namespace {

using namespace game;

// `away`: metres from the farm and the houses to the camera. All flee: that costs most.
void herds(benchmark::State& state) {
    Game game;
    Game::Use use(game);
    Placed& world = game.root().add<Placed>();
    MapBuilder builder(1);
    GameMap map;
    map.half = 900;
    map.b = &builder;
    for (std::string_view kind : {"vaca", "porco", "galinha"})
        map.found.animal_pens.push_back({.half = {8, 6}, .kind = kind});
    for (int i = 0; i < 60; ++i) builder.cat_spots.emplace_back(float(i % 10) * 9, 3, float(i / 10) * 9);
    Wildlife& all = Wildlife::create(world, map);
    Camera& eye = world.add<Camera>();
    eye.set_position({0, 1.7f, float(state.range(0))});
    eye.make_current();
    for (auto _ : state) {
        for (AnimalBody* it : all.animals) it->panic = 5;
        game.run(kStep);
    }
    state.counters["animals"] = double(all.animals.size());
}
BENCHMARK(herds)->Arg(0)->Arg(500)->Unit(benchmark::kMicrosecond);

}  // namespace
