// Setting up a frame on the island: what is seen of 30,000 drawables, grouped and placed for the card,
// against sorting as many keys as are seen. The ratio of the two within one run is the figure that matters.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "engine/base/rng.h"
#include "engine/scene/draw_list.h"
#include "engine/scene/graphics.h"
#include "engine/scene/packs.h"

namespace {

using namespace engine;

// A scene of 30,000 boxes is filled once, and set_up then does a frame's work on it: shift the
// movers, take the changes into the visual world, fill the draw list for a fixed view. One bench
// times that. The other builds the same island from the same seed, only to learn how many
// drawables are seen, and times std::sort on as many random keys.
struct Island {
    static constexpr int kDrawables = 30'000, kMeshes = 300, kMaterials = 60, kMovers = 300;
    Game game;
    Game::Use use{game};
    Graphics& graphics = game.state<Graphics>();
    std::vector<MeshObject*> movers;
    VisualWorld::Sight sight;
    PosedSkins skins;
    DrawList list;
    Rng rng{1};

    Island() {
        mount_packaged_files();
        std::vector<MeshPtr> meshes;
        std::vector<MaterialPtr> materials;
        for (int i = 0; i < kMeshes; ++i)
            meshes.push_back(make_mesh(box_surface(Vec3(1 + 0.02f * float(i)))));
        for (int i = 0; i < kMaterials; ++i) materials.push_back(make_material({1, 1, 1, 1}));
        for (int i = 0; i < kDrawables; ++i) {
            int mesh = int(rng.u32() % kMeshes);
            MeshObject& it = game.root().add<MeshObject>(meshes[size_t(mesh)]);
            // The material follows from the mesh, so there are at most 300 pairs to group by. As 7
            // and 60 share no factor, each material serves five meshes: 10 and 70 both get
            // material 10.
            it.change().material = materials[size_t(mesh) * 7 % kMaterials];
            it.set_position({float(rng.real(-975, 975)), float(rng.real(0, 30)), float(rng.real(-975, 975))});
            if (i % (kDrawables / kMovers) == 0) movers.push_back(&it);
        }
        // A player in the middle looks north: 64 degrees high, 16 to 9.
        float x = std::tan(radians(32)) * 16 / 9, y = std::tan(radians(32));
        sight.eye = {0, 10, 0};
        // Normals point inwards for a view along -z. With x = 1.11, a point 100 m ahead passes the
        // first plane as long as it is no more than 111 m to the left.
        const Vec3 sides[6] = {{1, 0, -x}, {-1, 0, -x}, {0, 1, -y}, {0, -1, -y}, {0, 0, -1}, {0, 0, 1}};
        for (int i = 0; i < 6; ++i) {
            Vec3 n = normalise(sides[i]);
            // The last number puts each plane through the eye.
            sight.planes[i] = Vec4(n, -glm::dot(n, sight.eye));
        }
        // Moves the far plane 775 m ahead; through the eye it would leave nothing between itself
        // and the plane before it.
        sight.planes[5].w += 775;
    }
    void set_up() {
        // One centimetre is enough to give take_in 300 changed places in each frame.
        for (MeshObject* it : movers) it->set_position(it->position() + Vec3(0.01f, 0, 0));
        skins.clear();
        // Must come before fill, which reads the world that this brings up to date.
        graphics.world.take_in();
        list.fill(graphics.world, sight, sight.eye, {645, 1}, skins);
    }
};

void frame_set_up(benchmark::State& state) {
    Island island;
    // The first call takes in all the new drawables; done here, it stays out of the timed frames.
    island.set_up();
    for (auto _ : state) island.set_up();
    state.counters["drawables"] = double(island.graphics.world.drawables());
    state.counters["visible"] = double(island.list.seen());
    state.counters["runs"] = double(island.list.solid.size());
}
BENCHMARK(frame_set_up)->Unit(benchmark::kMicrosecond);

void sort_as_many_keys(benchmark::State& state) {
    Island island;
    island.set_up();
    std::vector<uint64_t> keys(island.list.seen()), mixed;
    for (uint64_t& key : keys) key = uint64_t(island.rng.u32()) << 32 | island.rng.u32();
    for (auto _ : state) {
        state.PauseTiming();
        // Each round needs unsorted keys again, since sorting sorted ones costs differently. The
        // copy is made with the clock stopped.
        mixed = keys;
        state.ResumeTiming();
        std::sort(mixed.begin(), mixed.end());
        benchmark::DoNotOptimize(mixed.data());
    }
    state.counters["keys"] = double(keys.size());
}
BENCHMARK(sort_as_many_keys)->Unit(benchmark::kMicrosecond);

}  // namespace
