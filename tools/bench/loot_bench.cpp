// What the island's things cost while nobody touches them, and the opening of a chest.
#include <benchmark/benchmark.h>

#include "engine/scene/view.h"
#include "game/loot/chest.h"
#include "game/loot/ground_items.h"
#include "game/loot/loot_tables.h"
#include "game/loot/spill.h"
#include "game/shared/bodies.h"

namespace {

using namespace game;

// A field with things and chests in rows; the camera stands among them.
struct Field : LootKeeper {
    // The order of these members counts: `use` is made from `game`, and `items` comes after both,
    // so it is also destroyed before them.
    Game game;
    Game::Use use{game};
    GroundItems items;
    Field() {
        items.make_current();
        Camera& eye = game.root().add<Camera>();
        eye.set_position({0, 1.6f, 0});
        eye.make_current();
        auto ground = make<StaticBody>();
        ground->add_shape(box_shape({1500, 1, 1500}), {Mat3(1), {0, -0.5f, 0}});
        game.root().add(std::move(ground));
    }
    // With 900 things a row has 30, so number 31 comes to x = 20 * (1 - 15) = -280 and z = -280.
    // When `count` is not a square the rest fills further rows: 500 gives rows of 22 and a last
    // one of 16.
    Vec3 place(int i, int count) const {  // in rows, 20 m from each other
        const int row = int(std::sqrt(float(count)));
        return {20 * float(i % row - row / 2), 0, 20 * float(i / row - row / 2)};
    }
    WorldItem* put_item(const LootItem& item, Vec3 at) override { return items.spawn(game.root(), at, item); }
    ChestBody* put_chest(const ChestRecord& chest) override { return &Chest::place(game.root(), chest); }
    void take_away(WorldItem& item) override { item.free(); }
};

// Argument 0 leaves the field empty and 1 fills it, so the difference between the two times is
// what the resting things cost.
void things_at_rest(benchmark::State& state) {
    constexpr int kThings = 900, kChests = 500;
    Field field;
    if (state.range(0)) {
        for (int i = 0; i < kThings; ++i) field.put_item(LootTables::random_item(), field.place(i, kThings));
        // Both grids lie on multiples of 20 m; the shift of 8 m each way keeps every chest at
        // least 11 m from the nearest thing.
        for (int i = 0; i < kChests; ++i) field.put_chest({.pos = field.place(i, kChests) + Vec3(8, 0, 8)});
    }
    // Half a second passes first, so that the start of the field is not timed.
    field.game.run(0.5);
    for (auto _ : state) field.game.run(kStep);
}
BENCHMARK(things_at_rest)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void chest_opens(benchmark::State& state) {
    Field field;
    ChestBody& chest = *field.put_chest({});
    field.game.run(0.1);
    for (auto _ : state) {
        chest.open();
        _pop_items(chest, LootTables::in_chest(chest), field);
        field.game.run(kStep);
        // Puts the field back untimed: the things within 5 m of the origin are freed, the chest is
        // reset, and one step runs before the next opening. Otherwise things would gather from
        // round to round.
        state.PauseTiming();
        for (WorldItem* it : field.items.near(Vec3(0), 5)) it->free();
        chest.reset();
        field.game.run(kStep);
        state.ResumeTiming();
    }
}
BENCHMARK(chest_opens)->Unit(benchmark::kMicrosecond);

}  // namespace
