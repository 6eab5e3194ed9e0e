// Guns assembled and copied, soldiers posed. "allocations" counts those of one round.
#include <benchmark/benchmark.h>

#include "engine/scene/packs.h"
#include "game/content/assets.h"
#include "game/core/tables/weapon_data.h"
#include "game/player/body/pose_modifier.h"
#include "game/player/body/skin_model.h"
#include "tools/bench/allocations.h"

namespace {

using namespace game;

const char* const kOptics[] = {"", "holo", "8x"};

bool has_assets(benchmark::State& state) {
    // Static, so the files are mounted by the first benchmark that asks and the others get the
    // remembered result. The error is still reported for each of them.
    static const bool done = mount_packaged_files() && Skins::has(Skins::DEFAULT);
    if (!done) state.SkipWithError("no assets");
    return done;
}

void gun_assembled(benchmark::State& state) {
    // This Game lives only as long as the `if`: it is there while the assets are looked for, and
    // gone before the games below are made.
    if (Game game; !has_assets(state)) return;
    const WeaponDef& def = WeaponData::get_def("ak47");
    const char* optic = kOptics[state.range(0)];
    // Reads the file.
    {
        Game first;
        Assets::gun(def, 0.858f, optic);
    }
    int64_t before = allocations();
    // Every round has a Game of its own, so that no gun is left over from the round before. Time
    // and allocations therefore include making and destroying the Game.
    for (auto _ : state) {
        Game game;
        benchmark::DoNotOptimize(Assets::gun(def, 0.858f, optic));
    }
    state.counters["allocations"] = double(allocations() - before) / double(state.iterations());
    state.SetLabel(*optic ? optic : "iron sights");
}
BENCHMARK(gun_assembled)->DenseRange(0, 2)->Unit(benchmark::kMillisecond);

void gun_copied(benchmark::State& state) {
    Game game;
    if (!has_assets(state)) return;
    const WeaponDef& def = WeaponData::get_def("ak47");
    // Asked for once before the count starts; the rounds share this Game and ask for the same gun
    // again.
    Assets::gun(def, 0.858f, "holo", "tigre");
    int64_t before = allocations();
    for (auto _ : state) benchmark::DoNotOptimize(Assets::gun(def, 0.858f, "holo", "tigre"));
    state.counters["allocations"] = double(allocations() - before) / double(state.iterations());
}
BENCHMARK(gun_copied)->Unit(benchmark::kMillisecond);

// One frame: clips, poses and whatever hangs on the bones.
void soldiers_posed(benchmark::State& state) {
    Game game;
    if (!has_assets(state)) return;
    // The soldiers differ a little, from 0.9 to 1.13 in the last number given to play(), and every
    // other one crouches halfway, so that the frame is not 24 times the same work.
    for (int i = 0; i < 24; ++i) {
        SkinModel& soldier = game.root().add(SkinModel::create());
        soldier.play("Run_Gun", 0, 0.9f + 0.01f * float(i));
        soldier.pose->aim_pitch = 0.3f, soldier.pose->leg_yaw = 0.4f;
        soldier.pose->crouch = i % 2 ? 0.5f : 0;
    }
    state.SetLabel(std::to_string(game.root().find<Skeleton>()->data().bones.size()) + " bones each");
    int64_t before = allocations();
    for (auto _ : state) game.turn(kStep);
    state.counters["allocations"] = double(allocations() - before) / double(state.iterations());
}
BENCHMARK(soldiers_posed)->Unit(benchmark::kMillisecond);

void soldier_created(benchmark::State& state) {
    Game game;
    if (!has_assets(state)) return;
    // The first soldier is made outside the loop, to keep work that is done only once out of the
    // time. In the loop each one is also destroyed within its round.
    SkinModel::create();
    for (auto _ : state) benchmark::DoNotOptimize(SkinModel::create());
}
BENCHMARK(soldier_created)->Unit(benchmark::kMillisecond);

}  // namespace
