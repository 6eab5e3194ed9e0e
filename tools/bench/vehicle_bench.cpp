// Cars that drive in circles over hills: what their own step and the physics world cost.
#include <benchmark/benchmark.h>

#include "engine/base/prof.h"
#include "game/shared/bot.h"
#include "game/vehicles/vehicle.h"

namespace {

using namespace game;

// Puts a driver in each car and runs the whole game while all of them hold the same throttle and
// steering. The physics world tells its own time after each step; the vehicles' share comes from
// the profiler, which is switched on only for the timed steps. Both are given as means for one
// step.
struct Driver : BotSoldier {
    void sit(Vehicle& it) {
        set_collides(false);
        vehicle = &it;
        it.set_driver(this);
    }
};

void cars(benchmark::State& state) {
    Game game;
    Game::Use use(game);
    Surface land = plane_surface({600, 600}, 300, 300);
    // Only heights change, by up to 2 m either way, and before the mesh is made from these points.
    for (Vec3& p : land.positions) p.y = 2 * std::sin(p.x * 0.08f) * std::cos(p.z * 0.07f);
    StaticBody& ground = game.root().add<StaticBody>();
    ground.add_shape(triangle_shape(*make_mesh(land)));

    const int count = int(state.range(0));
    std::vector<Vehicle*> all;
    for (int i = 0; i < count; ++i) {
        // Eight to a row, 55 m apart, at a height of 3 m, which clears the highest hill.
        const Vec3 at{55.0f * float(i % 8) - 190, 3, 55.0f * float(i / 8) - 120};
        all.push_back(&Vehicle::spawn(game.root(), "carro", at, float(i)));
        game.root().add<Driver>().sit(*all.back());
    }
    // Lets the cars drop and settle, so that the landing is not measured.
    for (int i = 0; i < 120; ++i) game.run(kStep);
    Prof::on = true;
    // Throws away what was gathered until now, so the sums below belong to the timed steps alone.
    Prof::take();
    int64_t physics = 0;
    for (auto _ : state) {
        for (Vehicle* it : all) it->throttle = 0.7f, it->steer = 0.4f;
        game.run(kStep);
        physics += PhysicsWorld::of_current().last_step_microseconds();
    }
    Prof::on = false;
    const double steps = double(state.iterations());
    for (const auto& [key, spent] : Prof::take())
        if (key == "veiculos") state.counters["own_us"] = double(spent) / steps;
    state.counters["physics_us"] = double(physics) / steps;
}
BENCHMARK(cars)->Name("vehicles/step")->Arg(4)->Arg(40)->Unit(benchmark::kMicrosecond)->Iterations(600);

}  // namespace
