// How well bots shoot: one of each level against somebody who stands still, at several distances. The times are
// those of the fight.
#include <benchmark/benchmark.h>

#include "game/bots/bot.h"
#include "game/shared/events.h"
#include "game/shared/mode.h"

namespace {

using namespace game;

void duel(benchmark::State& state) {
    Game game;
    Game::Use use(game);
    Mode mode;
    mode.make_current();
    StaticBody& floor = game.root().add<StaticBody>();
    floor.add_shape(box_shape({300, 1, 300}), {Mat3(1), {0, -0.5f, 0}});
    // Puts a bot of the level under test into the tree and into the mode's list of combatants.
    // Level and skill are set before it joins the tree.
    auto put = [&](int team, Vec3 place, float yaw) -> Bot& {
        auto made = make<Bot>();
        made->team = team;
        made->set_level(int(state.range(0)));
        made->skill = BotNumbers::LEVEL_SKILL[made->level];
        made->set_position(place);
        made->set_rotation({0, yaw, 0});
        Bot& bot = game.root().add(std::move(made));
        mode.combatants.emplace_back(&bot);
        return bot;
    };
    int shots = 0, hits = 0, kills = 0;
    // These counters run through all rounds, so a single fight is told apart by the difference
    // from `before`.
    Events::current().shot.connect(game.root(), [&](const Shot&) { ++shots; });
    Events::current().hurt.connect(game.root(), [&](const Hurt&) { ++hits; });
    double first = 0, all = 0;
    for (auto _ : state) {
        Bot& shooter = put(0, {0, 0, 0}, 0);
        Bot& target = put(1, {0, 0, -float(state.range(1))}, 0);
        target.set_steps(false);
        const int before = hits;
        double time = 0, until_hit = -1;
        // A fight ends with the target's death or after 60 s of game time. A target that survives
        // adds those 60 s to "death, s" but nothing to "killed, share".
        for (; target.alive && time < 60; time += double(kStep)) {
            game.run(kStep);
            if (until_hit < 0 && hits > before) until_hit = time;
        }
        kills += !target.alive;
        first += until_hit, all += time;
        // The time reported is that of the game, not of the processor, which is why the benchmark
        // uses manual time.
        state.SetIterationTime(time);
        shooter.free(), target.free();
        // Without this the freed pair would stay in the list, next to the two bots of the next
        // round.
        mode.combatants.clear();
        game.run(kStep);
    }
    const double times = double(state.iterations());
    // At least 1, so that fights without a shot do not divide by zero.
    state.counters["hits, share"] = double(hits) / std::max(shots, 1);
    state.counters["first hit, s"] = first / times;
    state.counters["death, s"] = all / times;
    state.counters["killed, share"] = kills / times;
}
// Three levels at three distances make nine runs of 60 fights each.
BENCHMARK(duel)
    ->ArgNames({"level", "metres"})
    ->ArgsProduct({{0, 1, 2}, {8, 20, 40}})
    ->Iterations(60)
    ->UseManualTime()
    ->Unit(benchmark::kSecond);

}  // namespace
