// Putting another weapon in hand, which builds its model and the arms anew.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "engine/scene/graphics.h"
#include "engine/scene/packs.h"
#include "game/weapons/viewmodel.h"
#include "tests/support/bystander.h"
#include "tools/bench/allocations.h"

namespace {

using namespace game;

// A Holder is the least that can carry a weapon: a fighter with a head, a camera and a gun, which
// presses no keys, so the gun does only what the benches ask. One bench swaps between two weapons
// and watches time, allocations and heap growth. The other holds one weapon and drives its view
// model and arm modifiers by hand, frame after frame.
struct Holder : Bystander, WeaponHolder {
    void enter() override {
        Fighter::enter();
        head_ = &add<Placed>();
        Camera& camera = head_->add<Camera>();
        gun = &camera.add<Weapon>(*this, camera);
    }
    Fighter& fighter() override { return *this; }
    Placed& head() override { return *head_; }
    bool can_act() const override { return true; }
    bool _pressed(std::string_view) const override { return false; }
    Weapon* gun = nullptr;
    Placed* head_ = nullptr;
};

void switch_weapon(benchmark::State& state) {
    mount_packaged_files();
    Game game;
    Game::Use use{game};
    Weapon& gun = *game.root().add<Holder>().gun;
    gun.give_weapon("ak47");
    Viewmodel& view = gun.add<Viewmodel>(gun);
    // After this the timed loop below does not run, and the bench is reported as failed.
    if (!view.item().arms) state.SkipWithError("no arms");
    int next = 0;
    auto frame = [&] {
        game.run(1 / 60.0f);
        Graphics::of_current().world.take_in();  // as the renderer does
    };
    auto swap = [&](int times) {
        // `next` goes on counting across calls, so the weapons keep alternating 0, 1, 0, 1, and no
        // swap picks the one already in hand.
        for (int i = 0; i < times; ++i) gun._equip(next++ % 2), frame();
    };
    // The first swaps may load things that are then kept; they are done before the heap is first
    // read, so they do not pass for growth.
    swap(10);
    const size_t after_ten = mallinfo2().uordblks;
    swap(990);
    // Both are turned to double first, as an unsigned difference would wrap if the heap had
    // shrunk.
    state.counters["bytes more after 1000 than after 10"] = double(mallinfo2().uordblks) - double(after_ten);
    int64_t before = 0, made = 0;
    for (auto _ : state) {
        before = allocations();
        gun._equip(next++ % 2);
        // Only what _equip allocates is counted; the frame after it is left out of both the count
        // and the time.
        made += allocations() - before;
        state.PauseTiming();
        frame();
        state.ResumeTiming();
    }
    state.counters["allocations"] = benchmark::Counter(double(made), benchmark::Counter::kAvgIterations);
}
// A frame of the weapon and its arms, walking and reloading.
void weapon_frame(benchmark::State& state) {
    mount_packaged_files();
    Game game;
    Game::Use use{game};
    Holder& holder = game.root().add<Holder>();
    holder.gun->give_weapon("ak47");
    Viewmodel& view = holder.gun->add<Viewmodel>(*holder.gun);
    holder.velocity = {1, 0, -4};
    Skeleton& arms = *view.item().arms->find<Skeleton>();
    // One frame ahead of the count, so that what only the first one allocates is left out.
    view.frame(1 / 60.0f);
    const int64_t before = allocations();
    for (auto _ : state) {
        holder.bob_t += 0.1f;
        holder.time += 1 / 60.0f;
        holder.gun->reloading = true;
        holder.gun->reload_timer = holder.gun->_reload_total * float(state.iterations() % 60) / 60;
        view.frame(1 / 60.0f);
        // No game.run happens in this loop, so the modifiers of the arms are called here directly.
        for (Object* child : arms.children())
            if (auto* modifier = dynamic_cast<Modifier*>(child)) modifier->modify(arms, 1 / 60.0f);
    }
    state.counters["allocations"] =
        benchmark::Counter(double(allocations() - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(weapon_frame)->Unit(benchmark::kMicrosecond);
BENCHMARK(switch_weapon)->Unit(benchmark::kMicrosecond);

}  // namespace
