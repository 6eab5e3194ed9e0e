// simulate MODE [--seed N] [--times K] [--fighters N] [--map ID] [--slow MS] [--plain] [--even] [--sitter] [--person]
//          [--follow NAME [--closely S]] [--loot OUT.png] [--season ID]
// Plays a mode to its end with bots alone, without a display and as fast as the machine allows, and prints what
// happened. The same seed gives the same match. Battle royale is played on a small island, and with --map ilha on the
// great one.
//     --slow MS       each step that takes longer tells what took it
//     --plain         simple fighters take the bots' place
//     --even          all bots are of the same level, so that fewer matches tell which side has it easier
//     --sitter        one of them stands still in a corner
//     --person        somebody plays against them, neither quick nor sure of hand
//     --follow NAMES  every ten seconds: where these fighters are and what they do
//     --closely S     twice a second, for half a minute from that second on
//     --season ID     "natal" or "halloween", with what comes of it
//     --loot OUT.png  plays nothing, and shows where the things of battle royale lie
// simulate places [--map PLACE] [--seed N] [--fighters N] [--plans FOLDER]
// Short fights at the named places of the great island; see place_fights.h.
#include <fmt/core.h>

#include <algorithm>
#include <cstdio>
#include <iostream>

#include "engine/base/clock.h"
#include "engine/base/prof.h"
#include "game/shared/makers.h"
#include "game/shared/matches.h"
#include "game/shared/shop.h"
#include "tools/call.h"
#include "tools/own_time.h"
#include "tools/simulate/bomb_shares.h"
#include "tools/simulate/bots_only.h"
#include "tools/simulate/composure.h"
#include "tools/simulate/fight_record.h"
#include "tools/simulate/loot_map.h"
#include "tools/simulate/match_record.h"
#include "tools/simulate/odd_looks.h"
#include "tools/simulate/place_fights.h"
#include "tools/simulate/plain_fighter.h"
#include "tools/simulate/royale_record.h"
#include "tools/simulate/sitter.h"
#include "tools/simulate/zone_shares.h"
#include "tools/together/pilot.h"
#include "tools/worlds/played/small_island_map.h"

using namespace game;

namespace {

struct Order {
    uint64_t seed = 1;
    int times = 1, fighters = 12;
    std::string map, follow, loot, season, plans;
    double slow = 0, closely = -1;  // [ms]; [s] of the match
    bool plain = false, even = false, sitter = false, person = false;
};

constexpr float kLongest = 3600;     // [s] of a match
constexpr int64_t kBudget = 16'667;  // [µs] of a step

void tell_about(const GameMode& match, std::string_view names) {
    for (const auto& who : match.combatants) {
        if (!who->alive || names.find(who->display_name) == names.npos) continue;
        const Vec3 at = who->world_position();
        fmt::print("{:6.1f} s  {:12} {:.0f} {:.0f} {:.0f}  {}, {}, health {:.0f}{}\n", match.match_time,
                   who->display_name, at.x, at.y, at.z, doing_of(*who), who->weapon_id, who->health,
                   who->vehicle ? ", drives" : "");
    }
}

void tell_rounds(GameMode& match) {  // of a mode that has any
    constexpr int kBesideTheMode = 1;
    auto told = [&match](const BombEvent& it) {
        if (it.kind == "chao_inicio") return;
        std::printf("    %5.1f s  %s %s  %s\n", match.bomb_view()->round_elapsed,
                    std::string(it.kind).c_str(), std::string(it.site).c_str(),
                    it.who ? it.who->display_name.c_str() : "");
    };
    auto ended = [&match](const BombRoundEnd& it) {
        const BombView& now = *match.bomb_view();
        std::printf("  round %d after %.0f s: %s wins, %s, %d x %d; %s\n", now.round_no, now.round_elapsed,
                    it.winner == now.attackers ? "attack" : "defence", std::string(it.reason).c_str(),
                    it.score[0], it.score[1], now.round_banner.best.c_str());
    };
    ModeEvents::current().bomb_event.connect(match, told, kBesideTheMode);
    ModeEvents::current().bomb_round_end.connect(match, ended, kBesideTheMode);
}

void tell_slow_step(int64_t took, double slow, float when) {
    const auto parts = Prof::take();
    if (double(took) < 1000 * slow) return;
    std::printf("    %.1f ms after %.1f s:", double(took) / 1000, when);
    for (const auto& [what, time] : parts)
        if (time > took / 10) std::printf(" %s %.1f", what.c_str(), double(time) / 1000);
    std::printf("\n");
}

struct Records {  // of all matches that are played
    ZoneShares zones;
    BombShares bomb;
    RoyaleRecord royale;
    FightRecord fights;
    Composure composure;
};

struct Speed {                               // of a match that is played as fast as the machine can
    int64_t worst = 0, over = 0, steps = 0;  // [µs]; steps over the budget
    int64_t began = Clock::microseconds();
    std::clock_t busy = std::clock();  // of all threads: others may use the machine too

    int64_t step(Game& game) {
        const int64_t from = own_time();
        game.run(kStep);
        const int64_t took = own_time() - from;
        worst = std::max(worst, took), over += took > kBudget, ++steps;
        return took;
    }
    std::string text(const GameMode& match) const {
        const double real = double(Clock::microseconds() - began) / 1e6;
        return fmt::format(
            "played {:.0f} times as fast as it is: {:.0f} us for each fighter and second; worst step {:.1f} "
            "ms, "
            "{} of {} over the budget",
            match.match_time / std::max(real, 1e-3),
            1e6 * double(std::clock() - busy) / CLOCKS_PER_SEC / match.match_time /
                double(match.combatants.size()),
            double(worst) / 1000, over, steps);
    }
};

void choose_fighters(const Order& order, Ref<Sitter>& sitter) {
    auto& makers = Makers::current();
    struct Middling : Bot {
        void random_level() override { set_level(1); }
    };
    if (order.plain) makers.bot = [] { return make<PlainFighter>(); };
    if (order.even) makers.bot = [] { return make<Middling>(); };
    if (!order.sitter) return;
    makers.bot = [&sitter, others = makers.bot]() -> std::unique_ptr<BotSoldier> {
        if (sitter) return others();
        auto made = make<Sitter>();
        sitter = made.get();
        return made;
    };
}

GameMode* load(Game& game, const MatchKind& mode, const Order& order) {  // null: it never began
    constexpr int64_t kPatience = 300'000'000;                           // [µs]
    MatchOptions& options = MatchOptions::current();
    options.force_map = options.map_id = order.map;
    options.season = order.season;
    mode.choose(options, 1, order.fighters);
    if (order.map != "ilha") SmallIslandMap::serve(game);
    game.change_scene(mode.scene);
    const int64_t began = Clock::microseconds();
    while (!dynamic_cast<GameMode*>(game.scene()) || Mode::current().state == Mode::State::LOADING) {
        game.finish_jobs();
        game.run(kStep);
        if (Clock::microseconds() - began > kPatience) return nullptr;
    }
    return dynamic_cast<GameMode*>(game.scene());
}

int play(const MatchKind& mode, const Order& order, uint64_t seed, Records& records) {
    BotsOnly bots(seed, order.person);
    if (order.person) {
        Pilot& pilot = bots.game.root().add<Pilot>();
        pilot.runs_about = pilot.has_eyes = true;
        pilot.late = 0.35f, pilot.astray = 1;
    }
    Ref<Sitter> sitter;
    choose_fighters(order, sitter);
    const int64_t began = Clock::microseconds();
    GameMode* loaded = load(bots.game, mode, order);
    if (!loaded) return fmt::print("seed {}: never began\n", seed), 1;
    GameMode& match = *loaded;
    if (!order.loot.empty()) return !write_loot_map(match, order.loot);
    for (const auto& who : match.combatants) who->spectated = true;  // all think at the full rate

    if (order.person) Shop::current().buy_weapon("m4a1");
    MatchRecord record(match);
    OddLooks odd;
    tell_rounds(match);
    records.bomb.listen(match);
    records.fights.listen(match);
    records.composure.listen(match);
    const double load_time = double(Clock::microseconds() - began) / 1e6;
    Speed speed;
    while (match.state == Mode::State::PLAYING && match.match_time < kLongest) {
        bots.game.finish_jobs();  // or paths would come when they like, and no match twice
        const int64_t took = speed.step(bots.game);
        records.fights.look(match);
        records.composure.look(match);
        if (Prof::on) tell_slow_step(took, order.slow, match.match_time);
        if (took > 3 * kBudget)
            fmt::print("    a step of {} ms after {:.1f} s\n", took / 1000, match.match_time);
        const double close = double(match.match_time) - order.closely;
        const int rarely = order.closely < 0 ? 600 : close >= 0 && close < 30 ? 30 : 0;  // steps
        if (!order.follow.empty() && rarely && speed.steps % rarely == 0) tell_about(match, order.follow);
        if (speed.steps % int64_t(60 * MatchRecord::EVERY)) continue;
        records.zones.look_at(match, MatchRecord::EVERY);
        records.royale.look_at(match, MatchRecord::EVERY);
        record.look();
        odd.look_at(match);
    }
    const bool ended = match.state == Mode::State::ENDED;
    records.zones.count_end(match);
    records.royale.count_end(match);
    fmt::print("seed {}: {} after {:.0f} s; loaded in {:.1f} s, {}\n", seed,
               ended ? match.ended_by : "NO END", match.match_time, load_time, speed.text(match));
    record.print();
    odd.print();
    if (sitter) sitter->print();
    return !ended;
}

int usage() {
    std::cerr
        << "simulate MODE [--seed N] [--times K] [--fighters N] [--map ID] [--slow MS] [--plain] "
           "[--even] [--sitter] [--person] [--follow NAME [--closely S]] [--loot OUT.png]\nsimulate places "
           "[--map PLACE] "
           "[--plans FOLDER]\n"
           "Modes:\n";
    for (const MatchKind& mode : MATCHES) std::cerr << "    " << mode.id << "  " << mode.title << '\n';
    return 2;
}

}  // namespace

int main(int count, char** words) {
    if (count < 2) return usage();
    const MatchKind* mode = find_match(words[1]);
    const bool places = std::string_view(words[1]) == "places";
    if (!mode && !places) return usage();
    Order order;
    if (!tools::read_words({words + 2, words + count}, {{"--plain", &order.plain},
                                                        {"--even", &order.even},
                                                        {"--sitter", &order.sitter},
                                                        {"--person", &order.person},
                                                        {"--seed", &order.seed},
                                                        {"--times", &order.times},
                                                        {"--fighters", &order.fighters},
                                                        {"--slow", &order.slow},
                                                        {"--map", &order.map},
                                                        {"--follow", &order.follow},
                                                        {"--closely", &order.closely},
                                                        {"--loot", &order.loot},
                                                        {"--season", &order.season},
                                                        {"--plans", &order.plans}}))
        return usage();
    order.fighters = std::max(order.fighters, 2);
    Prof::on = order.slow > 0;
    tools::begin(tools::own_folder("simulate"));
    if (places)
        return fight_at_places(
            {.place = order.map, .plans = order.plans, .fighters = order.fighters, .seed = order.seed});
    int failed = 0;
    Records records;
    for (int i = 0; i < order.times; ++i) failed += play(*mode, order, order.seed + uint64_t(i), records);
    records.zones.print();
    records.bomb.print();
    records.royale.print();
    records.fights.print();
    records.composure.print();
    return failed > 0;
}
