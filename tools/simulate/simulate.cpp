// simulate MODE [--seed N] [--times K] [--fighters N] [--map ID] [--slow MS] [--plain] [--sitter]
//          [--follow NAME] [--loot OUT.png] [--season ID]
// Plays a mode to its end with bots alone, without a display and as fast as the machine allows, and prints what
// happened. The same seed gives the same match. Battle royale is played on a small island, and with --map ilha on the
// great one.
//     --slow MS       each step that takes longer tells what took it
//     --plain         simple fighters take the bots' place
//     --sitter        one of them stands still in a corner
//     --follow NAMES  every ten seconds: where these fighters are and what they do
//     --season ID     "natal" or "halloween", with what comes of it
//     --loot OUT.png  plays nothing, and shows where the things of battle royale lie
// simulate places [--map PLACE] [--seed N] [--fighters N] [--plans FOLDER]
// Short fights at the named places of the great island; see place_fights.h.
#include <fmt/core.h>

#include <algorithm>
#include <cstdio>
#include <iostream>
#include <map>
#include <typeinfo>

#include "engine/base/clock.h"
#include "engine/base/prof.h"
#include "game/bots/bot.h"
#include "game/core/teams.h"
#include "game/match/game_mode.h"
#include "game/shared/makers.h"
#include "game/shared/matches.h"
#include "tools/call.h"
#include "tools/own_time.h"
#include "tools/simulate/bomb_shares.h"
#include "tools/simulate/bots_only.h"
#include "tools/simulate/loot_map.h"
#include "tools/simulate/place_fights.h"
#include "tools/simulate/plain_fighter.h"
#include "tools/simulate/royale_record.h"
#include "tools/simulate/sitter.h"
#include "tools/simulate/zone_shares.h"
#include "tools/worlds/played/small_island_map.h"

using namespace game;

namespace {

struct Order {
    uint64_t seed = 1;
    int times = 1, fighters = 12;
    std::string map, follow, loot, season, plans;
    double slow = 0;  // [ms]
    bool plain = false, sitter = false;
};

constexpr double kLongest = 3600, kStill = 10;  // [s]: of a match; of a fighter who counts as stuck
constexpr int64_t kBudget = 16'667;             // [µs] of a step

struct Watched {
    Vec3 at{0};  // now
    double since = 0, longest = 0;
    double stuck = 0, longest_stuck = 0;  // of it, while he wanted to go on
    Vec3 there{0}, stuck_at{0};           // where each took longest
    std::string doing;
};

struct Shares {  // of the time that bots live, in half seconds
    int all = 0, fights = 0, walks = 0, waits = 0;
    void count(const Bot& bot) {
        ++all;
        ++(bot.target() ? fights : bot._arrived() ? waits : walks);
    }
};

// Does the fight come to who has just appeared, and not at once?
struct Lives {
    struct Life {
        float born = -1;  // [s] of match_time; -1: dead
        bool met = false;
    };
    std::map<Ref<Fighter>, Life> now;
    std::vector<float> waits;  // [s] until they saw their first enemy
    int lives = 0, short_ones = 0;

    void look_at(const Ref<Fighter>& who, float time) {
        Life& life = now[who];
        const auto* bot = dynamic_cast<const Bot*>(who.get());
        if (!who->alive) life = {};
        if (!who->alive || !bot) return;
        if (life.born < 0) life.born = time, ++lives;
        if (!life.met && bot->target()) life.met = true, waits.push_back(time - life.born);
    }
    void died(Fighter& who, float time) {
        constexpr float kShort = 3;  // [s]
        const auto life = now.find(Ref<Fighter>(&who));
        if (life != now.end() && life->second.born >= 0 && time - life->second.born < kShort) ++short_ones;
    }
    void print() {
        if (waits.empty()) return;
        std::ranges::sort(waits);
        const auto soon = std::ranges::upper_bound(waits, 20.0f) - waits.begin();
        std::printf(
            "    enemies come in sight after %.0f s of a life, %d %% within 20 s; %d of %d lives "
            "ended within 3 s\n",
            waits[waits.size() / 2], int(100 * soon / int(waits.size())), short_ones, lives);
    }
};

std::string doing_of(const Fighter& who) {
    constexpr std::string_view kTactics[] = {"advances", "fights", "takes cover", "peeks", "hunts"};
    const auto* bot = dynamic_cast<const Bot*>(&who);
    if (!bot) return "";
    std::string text(kTactics[size_t(bot->tactic())]);
    text += bot->_arrived()
                ? ", has arrived"
                : ", has " + std::to_string(bot->path().size() - bot->next_point()) + " corners to go";
    if (const Fighter* enemy = bot->target())
        text += ", sees somebody at " +
                std::to_string(int(glm::distance(enemy->world_position(), bot->world_position()))) + " m";
    return text + (bot->is_crouching ? ", crouched" : "");
}

void tell_about(const GameMode& match, std::string_view names) {
    for (const auto& who : match.combatants) {
        if (!who->alive || names.find(who->display_name) == names.npos) continue;
        const Vec3 at = who->world_position();
        fmt::print("{:6.0f} s  {:12} {:.0f} {:.0f} {:.0f}  {}, {}, health {:.0f}{}\n", match.match_time,
                   who->display_name, at.x, at.y, at.z, doing_of(*who), who->weapon_id, who->health,
                   who->vehicle ? ", drives" : "");
    }
}

void print_scores(const GameMode& match) {
    if (const ZoneView* zone = match.zone_view())
        for (int team = 0; team < ZoneView::TEAM_COUNT; ++team)
            std::printf("    %s: %.1f points\n", std::string(Teams::team_name(team)).c_str(),
                        zone->scores[team]);
    if (const BombView* bomb = match.bomb_view())
        std::printf("    %d : %d after %d rounds\n", bomb->score[0], bomb->score[1], bomb->round_no);
    auto fighters = match.combatants;
    std::ranges::stable_sort(fighters, [](const auto& a, const auto& b) { return a->kills > b->kills; });
    for (const auto& who : fighters)
        std::printf("    %-14s %3d kills %3d deaths\n", who->display_name.c_str(), who->kills, who->deaths);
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
};

int play(const MatchKind& mode, const Order& order, uint64_t seed, Records& records) {
    BotsOnly bots(seed);
    Game& game = bots.game;
    auto& makers = Makers::current();
    const std::unique_ptr<BotSoldier> sample = makers.bot();
    const BotSoldier& bot = *sample;
    if (order.plain || typeid(bot) == typeid(BotSoldier)) makers.bot = [] { return make<PlainFighter>(); };
    Ref<Sitter> sitter;
    if (order.sitter)
        makers.bot = [&sitter, others = makers.bot]() -> std::unique_ptr<BotSoldier> {
            if (sitter) return others();
            auto made = make<Sitter>();
            sitter = made.get();
            return made;
        };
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
        if (Clock::microseconds() - began > 300'000'000) return fmt::print("seed {}: never began\n", seed), 1;
    }
    const int64_t loaded = Clock::microseconds();
    auto& match = dynamic_cast<GameMode&>(*game.scene());
    if (!order.loot.empty()) return !write_loot_map(match, order.loot);
    for (const auto& who : match.combatants) who->spectated = true;  // all think at the full rate

    Lives lives;
    std::map<std::string, std::pair<int, int>> deaths;  // by weapon: all, and those by nobody else's hand
    ModeEvents::current().killed.connect(
        match,
        [&](const Kill& kill) {
            auto& [all, own] = deaths[std::string(kill.weapon)];
            ++all, own += !kill.killer || kill.killer == &kill.victim;
            if (kill.weapon.empty() || kill.weapon == "Fogo" || kill.weapon == "Urso") {  // few should
                const Vec3 at = kill.victim.world_position();
                fmt::print("    {:.0f} s: {} died of {} at {:.0f} {:.0f} {:.0f}: {}\n", match.match_time,
                           kill.victim.display_name,
                           kill.weapon.empty()     ? "nothing"
                           : kill.weapon == "Urso" ? "the bear"
                                                   : "the fire",
                           at.x, at.y, at.z, doing_of(kill.victim));
            }
            lives.died(kill.victim, match.match_time);
        },
        1);
    tell_rounds(match);
    records.bomb.listen(match);
    std::map<Ref<Fighter>, Watched> watched;
    Shares shares;
    int64_t worst = 0, over = 0, steps = 0;
    const std::clock_t busy = std::clock();  // of all threads: others may use the machine too
    while (match.state == Mode::State::PLAYING && match.match_time < kLongest) {
        game.finish_jobs();  // or paths would come when they like, and no match twice
        const int64_t from = own_time();
        game.run(kStep);
        const int64_t took = own_time() - from;
        worst = std::max(worst, took), over += took > kBudget, ++steps;
        if (Prof::on) tell_slow_step(took, order.slow, match.match_time);
        if (took > 3 * kBudget)
            fmt::print("    a step of {} ms after {:.1f} s\n", took / 1000, match.match_time);
        if (steps % 600 == 0 && !order.follow.empty()) tell_about(match, order.follow);
        if (steps % 30) continue;
        records.zones.look_at(match, 0.5f);
        records.royale.look_at(match, 0.5f);
        for (const auto& who : match.combatants) {
            if (!match.freeze_bots) lives.look_at(who, match.match_time);
            Watched& it = watched[who];
            if (!who->alive || glm::distance(it.at, who->world_position()) > 0.5f)
                it.at = who->world_position(), it.since = match.match_time, it.stuck = 0;
            const auto* bot = dynamic_cast<const Bot*>(who.get());
            if (bot && !bot->_arrived() && !bot->target() && !match.freeze_bots) it.stuck += 0.5;
            if (it.stuck > it.longest_stuck) it.longest_stuck = it.stuck, it.stuck_at = it.at;
            if (match.match_time - it.since > it.longest)
                it.longest = match.match_time - it.since, it.there = it.at, it.doing = doing_of(*who);
            if (bot && bot->alive) shares.count(*bot);
        }
    }
    const double real = double(Clock::microseconds() - loaded) / 1e6;
    const bool ended = match.state == Mode::State::ENDED;
    const double fighters = double(match.combatants.size());
    records.zones.count_end(match);
    records.royale.count_end(match);
    fmt::print(
        "seed {}: {} after {:.0f} s; loaded in {:.1f} s, played {:.0f} times as fast as it is: {:.0f} us "
        "for each fighter and second; worst step {:.1f} ms, {} of {} over the budget\n",
        seed, ended ? match.ended_by : "NO END", match.match_time, double(loaded - began) / 1e6,
        match.match_time / std::max(real, 1e-3),
        1e6 * double(std::clock() - busy) / CLOCKS_PER_SEC / match.match_time / fighters,
        double(worst) / 1000, over, steps);
    print_scores(match);
    for (const auto& [weapon, count] : deaths)
        std::printf("    %s: %d deaths, %d of them by nobody else's hand\n", weapon.c_str(), count.first,
                    count.second);
    lives.print();
    if (sitter) {
        std::vector<float>& alone = sitter->times_alone;
        std::erase_if(alone, [](float time) { return time < 1; });
        std::ranges::sort(alone);
        if (!alone.empty())
            std::printf(
                "    who stood still in a corner was alone for %.0f s, for %.0f s at most, %d times\n",
                alone[alone.size() / 2], alone.back(), int(alone.size()));
    }
    if (shares.all > 0)
        std::printf(
            "    bots: %d %% of their time with an enemy in sight, %d %% on their way, %d %% waiting\n",
            100 * shares.fights / shares.all, 100 * shares.walks / shares.all,
            100 * shares.waits / shares.all);
    const auto stuck =
        std::ranges::max_element(watched, {}, [](const auto& one) { return one.second.longest_stuck; });
    if (stuck != watched.end() && stuck->second.longest_stuck > 0)
        std::printf("    stuck longest: %s, for %.0f s at %.1f %.1f %.1f\n",
                    stuck->first->display_name.c_str(), stuck->second.longest_stuck, stuck->second.stuck_at.x,
                    stuck->second.stuck_at.y, stuck->second.stuck_at.z);
    for (const auto& [who, it] : watched)
        if (it.longest > kStill)
            std::printf("    %s stood still for %.0f s at %.1f %.1f %.1f: %s; stuck for %.0f s at most\n",
                        who->display_name.c_str(), it.longest, it.there.x, it.there.y, it.there.z,
                        it.doing.c_str(), it.longest_stuck);
    return !ended;
}

int usage() {
    std::cerr
        << "simulate MODE [--seed N] [--times K] [--fighters N] [--map ID] [--slow MS] [--plain] "
           "[--sitter] [--follow NAME] [--loot OUT.png]\nsimulate places [--map PLACE] [--plans FOLDER]\n"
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
                                                        {"--sitter", &order.sitter},
                                                        {"--seed", &order.seed},
                                                        {"--times", &order.times},
                                                        {"--fighters", &order.fighters},
                                                        {"--slow", &order.slow},
                                                        {"--map", &order.map},
                                                        {"--follow", &order.follow},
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
    return failed > 0;
}
