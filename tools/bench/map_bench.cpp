// Joining the 60,000 parts of a large map into a few hundred meshes, against writing as much vertex data once: the
// ratio within one run is the figure that matters. And how fast the height of the ground is read.
#include <benchmark/benchmark.h>

#include "engine/base/rng.h"
#include "game/worldkit/builder/terrain.h"
#include "game/worldkit/scene/bevelled_box.h"
#include "game/worldkit/scene/static_batches.h"

namespace {

using namespace game;

// A made-up map whose seed is fixed, so both benchmarks that use it join the same parts and their
// times can be compared. Each of the 400 forms is used by about 150 parts, spread over a square
// kilometre.
struct Parts {
    static constexpr int kParts = 60'000, kForms = 400, kMaterials = 15;
    std::vector<MeshPtr> forms;
    std::vector<MaterialPtr> materials;
    struct Part {
        Transform at;
        int form, material;
    };
    std::vector<Part> all;

    Parts() {
        Rng rng(1);
        for (int i = 0; i < kForms; ++i) {
            const Vec3 size(rng.real(0.2, 4), rng.real(0.2, 4), rng.real(0.2, 4));
            // Every other form has bevelled edges, so that meshes of different sizes are mixed.
            forms.push_back(make_mesh(i % 2 ? bevelled_box(size, 0.03f) : box_surface(size)));
        }
        for (int i = 0; i < kMaterials; ++i) {
            materials.push_back(std::make_shared<Material>());
            materials.back()->program = "surface";
            materials.back()->set("use_vcolor", 1);
        }
        for (int i = 0; i < kParts; ++i) {
            const Vec3 place(rng.real(-500, 500), rng.real(0, 20), rng.real(-500, 500));
            const float yaw = float(rng.real(0, 6));
            const int form = rng.whole(0, kForms - 1), material = rng.whole(0, kMaterials - 1);
            all.push_back({{from_yaw(yaw), place}, form, material});
        }
    }
    // Hands each part over with its material and the cell that its origin falls into, and joins
    // only when all are added. The parts stay unchanged, so it can be called again with fresh
    // batches.
    void join(StaticBatches& batches) const {
        for (const Part& part : all)
            batches.add(
                forms[size_t(part.form)], 0, part.at,
                {.material = materials[size_t(part.material)], .cell = batches.cell_of(part.at.origin)});
        batches.join();
    }
};

void merge_static(benchmark::State& state) {
    const Parts parts;
    size_t groups = 0, vertices = 0;
    for (auto _ : state) {
        // New batches each round, as joined ones already hold the parts. Freeing them is in the
        // time too.
        StaticBatches batches(96);
        parts.join(batches);
        // Both figures are overwritten each round, so the counters show one map and not a sum.
        groups = batches.groups.size(), vertices = 0;
        for (const StaticBatches::Group& it : batches.groups) vertices += it.joined.positions.size();
    }
    state.counters["groups"] = double(groups);
    state.counters["vertices"] = double(vertices);
}
BENCHMARK(merge_static)->Unit(benchmark::kMillisecond)->UseRealTime();

// The yardstick for merge_static: the joining is done once before the loop, and only copying its
// result is timed. Dividing the other time by this one gives a ratio that depends less on the
// machine.
void write_as_much_once(benchmark::State& state) {
    const Parts parts;
    StaticBatches batches(96);
    parts.join(batches);
    for (auto _ : state) {
        std::vector<Surface> copies;
        for (const StaticBatches::Group& it : batches.groups) copies.push_back(it.joined);
        benchmark::DoNotOptimize(copies.data());
    }
}
BENCHMARK(write_as_much_once)->Unit(benchmark::kMillisecond)->UseRealTime();

void ground_heights(benchmark::State& state) {  // 100,000 of them
    MapBuilder b;
    // The ground is a plane that rises 1 cm per metre along x and 2 cm along z: 2 m high at x =
    // 100, z = 50.
    terrain(
        b, 975, 3.5, 970, [](Vec3 p) { return p.x * 0.01 + p.z * 0.02; }, [](Vec3, Vec3) { return Color{}; });
    Rng rng(1);
    // Drawn ahead, so the loop times only the reading of heights. The time shown is for all of
    // them: 1000 us would mean 10 ns for one.
    std::vector<Vec3> places;
    for (int i = 0; i < 100'000; ++i) {
        const double x = rng.real(-970, 970);
        const double z = rng.real(-970, 970);
        places.push_back(Vec3(x, 0, z));
    }
    for (auto _ : state) {
        // The sum is handed to the benchmark, or the compiler could drop the reads as unused.
        double sum = 0;
        for (Vec3 p : places) sum += b.terrain_height(p);
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(ground_heights)->Unit(benchmark::kMicrosecond);

}  // namespace
