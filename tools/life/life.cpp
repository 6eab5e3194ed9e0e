// life leaves [--times K]
//     begins match after match, and leaves each at another moment
// life lands
//     comes down by parachute on each place, roof and ship of the great island, and tells where one ends elsewhere,
//     and which places hold no gun
// life WAY[,WAY...] [--seed N] [--times K] [--fighters N] [--resurgence] [--small] [--hardy] [--watch] [--near]
//      [--until SECONDS]
// Battle royale on the great island as one person lives it, without a display: a pilot plays in a way of its own (see
// tempers.h; "all" takes each in turn). It prints its diary, how long it met nobody, how it ended, and what looked odd
// of the bots.
//     --small  on the small island, which takes seconds
//     --hardy  wounds close at once, so that the pilot sees all of the match
//     --watch  once it is out it watches the others to the end, and clicks through all of them
//     --near   every ten seconds: who is nearest, and what they do
#include <fmt/core.h>

#include <algorithm>
#include <iostream>
#include <set>

#include "engine/base/clock.h"
#include "game/bots/bot_pace.h"
#include "game/match/game_mode.h"
#include "game/player/player.h"
#include "game/shared/causes.h"
#include "game/shared/events.h"
#include "game/shared/match_options.h"
#include "game/shared/mode_views.h"
#include "game/start/start.h"
#include "tools/call.h"
#include "tools/life/landings.h"
#include "tools/life/tempers.h"
#include "tools/simulate/match_record.h"
#include "tools/simulate/odd_looks.h"
#include "tools/worlds/played/small_island_map.h"

using namespace game;

namespace {

// What the command line asks for. The words are read straight into these fields, so whatever is
// not given keeps the value here.
struct Order {
    uint64_t seed = 1;
    int times = 1, fighters = 60;
    double until = 1800;  // [s] of the match
    bool resurgence = false, hardy = false, watch = false, near = false, small = false;
};

// What one life came to. -1 in `landed` and `first` means that it has not happened, and `out`
// stays 0 until the pilot dies or the match is over.
struct Outcome {
    float landed = -1, first = -1, longest = 0, out = 0;  // [s]
    std::vector<float> unseen, unheard;                   // [s] until an enemy shows, or is at least heard
    float lonely = 0;                                     // [s] in all gaps that are worth telling
    std::vector<std::string> gaps;
    int place = 0, kills = 0;
    int burnt = 0, drives = 0, crashed = 0;  // bots in the fire, drives of bots, and the deadly ones
    // Health lost to others, and [s] on foot: in the first circles, and from the fifth on.
    float hurt[2]{}, circles[2]{};
    std::string by;
};

// How long nobody is there, before each meeting.
class Waits {
public:
    // Starts the wait anew without noting it, for times that should not count.
    void begin(float now) { since_ = now; }
    // Meetings that follow within 10 s belong together. After a wait since 40 s, enemies at 100,
    // 105 and 112 s note a single wait of 60 s, and the next one counts from 112.
    void meet(float now, std::vector<float>& of) {
        constexpr float kOneMeeting = 10;  // [s]
        if (now - since_ > kOneMeeting) of.push_back(now - since_);
        since_ = now;
    }

private:
    float since_ = 0;
};

// Whom the pilot sees, who shoots at it, and whose shots and steps it hears near by.
class Meetings {
public:
    // The handler merely raises `heard_`, which the next look takes down again, so a shot between
    // two looks is not lost. It captures this object, which has to live as long as shots are told.
    void listen(const GameMode& match) {
        constexpr int kBesideTheMode = 2;
        Events::current().shot.connect(
            match,
            [this, &match](const Shot& it) {
                constexpr float kEarshot = 120, kSilenced = 30;  // [m]
                const float away = glm::distance(it.shooter.world_position(), match.player->feet());
                // A silenced gun at 50 m is not heard, a loud one is. Once raised, the flag stays
                // up whatever the later shots are.
                heard_ = heard_ ||
                         (&it.shooter != match.player && away < (it.shooter.silenced ? kSilenced : kEarshot));
            },
            kBesideTheMode);
    }
    // Called at each look, not each turn. It works out who is near and audible, and then either
    // lets the present gap grow or closes it with a meeting.
    void look(const GameMode& match, const Player& me, const Pilot& pilot, Outcome& of) {
        constexpr float kWorthTelling = 90;  // [s]
        const float now = match.match_time;
        // In the air or dead, the waits start again at each look, so that this time does not count
        // as loneliness.
        if (!me.alive || me.is_skydiving()) {
            since_ = now;
            unseen_.begin(now), unheard_.begin(now);
            return;
        }
        if (of.landed < 0) of.landed = now;
        float nearest = kInfinity;
        for (const Ref<Fighter>& one : match.combatants)
            if (one && one != &me && one->alive && !one->is_skydiving())
                nearest = std::min(nearest, glm::distance(one->world_position(), me.feet()));
        // The nearest that anybody came during the whole gap, not only now.
        nearest_ = std::min(nearest_, nearest);
        // Adds 0 or 1, so that `safe_` over `looks_` is the share of the gap spent in safety.
        safe_ += match.is_safe(me.feet()), ++looks_;
        constexpr float kSteps = 20, kLoud = 3;  // [m, m/s]
        // Steps are heard within 20 m from somebody on the floor who neither crouches nor is
        // slower than 3 m/s.
        for (const Ref<Fighter>& one : match.combatants)
            if (one && one != &me && one->alive && one->is_on_floor() && !one->is_crouching &&
                glm::length(flat(one->velocity)) > kLoud &&
                glm::distance(one->world_position(), me.feet()) < kSteps)
                heard_ = true;
        // Being hurt within the last second counts as a meeting even if the pilot does not see by
        // whom.
        const bool meets = pilot.sees_enemy() || me.since_damage < 1;
        const float gap = now - since_;
        // Updated before anybody is met, so a gap that never ends in a meeting counts too.
        of.longest = std::max(of.longest, gap);
        // The exchange stands first on purpose: after `meets ||` it would be skipped at a meeting,
        // and an old noise would count at the next look.
        if (std::exchange(heard_, false) || meets) unheard_.meet(now, of.unheard);
        if (!meets) return;
        unseen_.meet(now, of.unseen);
        if (of.first < 0) of.first = now - of.landed;
        tell(now, of, kWorthTelling);
    }
    // Notes the gap if it is longer than `least`, and starts the next one in any case. From 200 to
    // 320 s adds 120 to `lonely`.
    void tell(float now, Outcome& of, float least) {
        if (now - since_ > least) of.lonely += now - since_;
        if (now - since_ > least)
            of.gaps.push_back(fmt::format("{:.0f} to {:.0f} s (nearest {:.0f} m, {} % safe)", since_, now,
                                          nearest_, 100 * safe_ / std::max(looks_, 1)));
        since_ = now, nearest_ = kInfinity, safe_ = looks_ = 0;
    }

    // Closes the last gap, which ended with the life or the match and not with a meeting.
    void end(float now, Outcome& of) {
        unseen_.meet(now, of.unseen), unheard_.meet(now, of.unheard);
        tell(now, of, 90);
    }

private:
    Waits unseen_, unheard_;
    bool heard_ = false;
    float since_ = 0, nearest_ = kInfinity;
    int safe_ = 0, looks_ = 0;
};

// In a hardy life nothing else heals.
void note_wounds(const GameMode& match, Outcome& of) {
    constexpr int kLate = 4;  // phase
    const Player& me = *match.player;
    if (me.is_skydiving()) return;
    // Phases count from 0, so 4 is the fifth circle. The bool picks the element of both arrays: 0
    // for early, 1 for late.
    const bool late = match.royale_view()->phase >= kLate;
    // One turn, the same as `kFrame` in live(), which calls this every turn. The two have to
    // change together.
    of.circles[late] += 1.0f / 30;
    // Adds what is missing to full health. That is the loss of this turn only where live() refills
    // the health right afterwards: from 100 down to 73 adds 27. Outside the zone nothing is added,
    // since the fire may be the cause.
    if (me.since_damage < 1 && match.is_in_zone(me.feet())) of.hurt[late] += me.max_health - me.health;
}

// The nearest, and what they do.
void tell_near(const GameMode& match) {
    constexpr size_t kMost = 4;
    const Player& me = *match.player;
    const Vec3 at = me.feet();
    fmt::print("{:6.0f} s  at {:.0f} {:.1f} {:.0f}, health {:.0f}{}{}\n", match.match_time, at.x, at.y, at.z,
               me.health, match.is_in_zone(at) ? "" : ", burns", match.is_safe(at) ? "" : ", has to go");
    std::vector<std::pair<float, const Fighter*>> others;
    for (const Ref<Fighter>& one : match.combatants)
        if (one && one != &me && one->alive && !one->is_skydiving())
            others.emplace_back(glm::distance(one->world_position(), at), one.get());
    std::ranges::sort(others);
    // The span is cut to what there is, as `first` must not be asked for more than its size.
    for (const auto& [away, one] : std::span(others).first(std::min(others.size(), kMost)))
        fmt::print("            {} at {:.0f} m, {} {}\n", one->display_name, away, one->weapon_id,
                   doing_of(*one));
}

// Takes the waits by value because it sorts them.
void tell_waits(std::string_view until, std::vector<float> waits) {
    if (waits.empty()) return;
    std::ranges::sort(waits);
    const auto long_ones = std::ranges::count_if(waits, [](float it) { return it > 90; });
    // With 20 waits the index is 19 * 9 / 10 = 17, the eighteenth shortest. The empty case has
    // returned above, so the index and `back` are valid.
    fmt::print(
        "==     {} waits until an enemy is {}: nine of ten within {:.0f} s, {} above 90, at most {:.0f}\n",
        waits.size(), until, waits[(waits.size() - 1) * 9 / 10], long_ones, waits.back());
}

// Plays one match in a Game of its own, so that nothing of one life reaches the next. Loads,
// connects the listeners, turns the game in steps of 1/30 s until the match, the time or the pilot
// ends, and gathers what they noted.
Outcome live(Temper::Way way, const Order& order, uint64_t seed) {
    constexpr double kFrame = 1.0 / 30;  // [s]
    Game game;
    Game::Use use(game);
    register_scenes(game);
    start_services(game);
    if (order.small) SmallIslandMap::serve(game);
    game.fx_rng.set_state(seed);
    game.state<BotPace>().steady = true;
    MatchOptions& options = MatchOptions::current();
    // The pilot's player is one of the fighters, hence one bot fewer.
    options.bot_count = order.fighters - 1, options.resurgence = order.resurgence;
    auto& pilot = dynamic_cast<Temper&>(game.root().add(make<Temper>(way)));
    // Seeds 1 to 4 give 1, 2, 3 and 0, so a row of seeds goes through all four values.
    pilot.passes = int(seed % 4);
    game.change_scene("br");
    auto match = [&] { return dynamic_cast<GameMode*>(game.scene()); };
    while (!match() || match()->state == Mode::State::LOADING) game.finish_jobs(), game.turn(kFrame);
    // Loading may have drawn numbers, and not always equally many. From here on the row begins at
    // the seed again.
    game.fx_rng.set_state(seed);

    Outcome out;
    Meetings meetings;
    OddLooks odd;
    GameMode& it = *match();
    meetings.listen(it);
    std::set<const Fighter*> drivers;
    constexpr int kBesideTheMode = 1;
    // Counts the deaths of bots by cause, and takes down the pilot's own. In a resurgence a later
    // death of the pilot overwrites the earlier one.
    ModeEvents::current().killed.connect(
        it,
        [&](const Kill& kill) {
            if (&kill.victim != it.player) {
                // An explosion counts as a crash only for somebody in `drivers`. That set is
                // renewed at the looks and not at the kill, so it still knows the victim even if
                // the car is already gone.
                const bool by_car = kill.weapon == cause::crash || kill.weapon == cause::explosion;
                out.burnt += kill.weapon == cause::storm;
                out.crashed += by_car && drivers.contains(&kill.victim);
                return;
            }
            const auto* by = dynamic_cast<const Fighter*>(kill.killer);
            out.by = fmt::format("{} with {}", by ? by->display_name : "nobody", kill.weapon);
            // With 9 left the pilot came tenth.
            out.place = kill.left + 1, out.out = it.match_time;
        },
        kBesideTheMode);
    for (int turns = 1; it.state == Mode::State::PLAYING && it.match_time < order.until; ++turns) {
        game.finish_jobs();
        game.turn(kFrame);
        // Has to come before the line below, which fills up the very health that it measures.
        if (it.player->alive) note_wounds(it, out);
        if (order.hardy && it.player->alive) it.player->health = it.player->max_health;
        // Everything below runs only once in each `EVERY` seconds. That has to be at least one
        // frame, or this would divide by zero.
        if (turns % int(OddLooks::EVERY / kFrame)) continue;
        odd.look_at(it);
        // `insert` tells whether the bot is new to the set, so a drive counts once however long it
        // lasts. Getting out removes the bot, and getting in again is another drive.
        for (const Ref<Fighter>& one : it.combatants)
            if (!one || one == it.player || !one->vehicle)
                drivers.erase(one.get());
            else
                out.drives += drivers.insert(one.get()).second;
        // 300 turns are ten seconds. This is reached only at looks, so the turns between two looks
        // have to divide 300 for that to hold.
        if (order.near && turns % 300 == 0 && it.player->alive) tell_near(it);
        const RoyaleView& royale = *it.royale_view();
        // A dead pilot may still come back while `resurge_left` is not negative, so the match goes
        // on until then.
        if (!it.player->alive && royale.resurge_left < 0 && !order.watch) break;
        meetings.look(it, *it.player, pilot, out);
    }
    meetings.end(out.out > 0 ? out.out : it.match_time, out);
    out.kills = it.player->kills;
    // Whoever is still alive takes first place, also when the time in the order ran out before the
    // match was decided.
    if (it.player->alive) out.place = 1, out.by = "nobody", out.out = it.match_time;
    odd.print();
    return out;
}

// Begins match after match on the small island and leaves each at another moment, from the loading screen on.
int leave_often(const Order& order) {
    constexpr double kFrame = 1.0 / 30;                    // [s]
    constexpr int kMostLoading = 60, kMostPlaying = 3000;  // frames
    // One Game for all rounds, unlike in live(), so that whatever a match leaves behind meets the
    // next one.
    Game game;
    Game::Use use(game);
    register_scenes(game);
    start_services(game);
    SmallIslandMap::serve(game);
    game.root().add<Temper>(Temper::plays);
    Rng rng(order.seed);
    Damage shot;
    shot.name = "AK-47";
    for (int i = 0; i < order.times; ++i) {
        MatchOptions::current().bot_count = 11, MatchOptions::current().resurgence = i % 2;
        game.change_scene("br");
        // In about 70 of 100 rounds the countdown waits until the match plays, and lasts up to
        // 3000 frames or 100 s. In the others it runs from the start and ends within 60 frames,
        // which may be in the middle of loading.
        const bool waits = rng.real() < 0.7, dies = rng.real() < 0.5;
        int frames = rng.whole(0, waits ? kMostPlaying : kMostLoading);
        const int falls = rng.whole(0, std::max(frames, 1));
        std::string doing = "loading";
        while (frames > 0) {
            game.finish_jobs(), game.turn(kFrame);
            // Looked up each turn, since the scene changes while this loop runs.
            auto* match = dynamic_cast<GameMode*>(game.scene());
            const bool loads = !match || match->state == Mode::State::LOADING;
            if (waits && loads) continue;
            if (!loads)
                doing = fmt::format("{:.0f} s, {}, sky state {}", match->match_time,
                                    match->player->alive ? "alive" : "dead", int(match->player->sky_state));
            // The countdown stands first in the condition, so it runs whether or not somebody
            // dies. With 900 frames and `falls` at 300 the pilot is shot after 600 of them.
            if (--frames == falls && dies && !loads)
                match->player->take_damage(500, match->player->feet(), match->combatants[1].get(), shot);
        }
        fmt::print("== left: {}\n", doing);
        game.change_scene("menu");
        // Up to 20 turns in the menu, or none, so that the next match also begins at different
        // moments after the leaving.
        for (int rest = rng.whole(0, 20); rest > 0; --rest) game.turn(kFrame);
    }
    return 0;
}

int usage() {
    std::cerr
        << "life leaves [--times K]\nlife lands\nlife WAY[,WAY...] [--seed N] [--times K] [--fighters N] "
           "[--resurgence] [--small] [--hardy] [--watch] [--near] [--until SECONDS]\nWays: all";
    for (const std::string_view way : Temper::NAMES) std::cerr << ' ' << way;
    std::cerr << '\n';
    return 2;
}

}  // namespace

int main(int count, char** words) {
    // Comes first because the words from the third on are read below, and `words[1]` is used as it
    // is.
    if (count < 2) return usage();
    Order order;
    if (!tools::read_words({words + 2, words + count}, {{"--seed", &order.seed},
                                                        {"--times", &order.times},
                                                        {"--fighters", &order.fighters},
                                                        {"--until", &order.until},
                                                        {"--hardy", &order.hardy},
                                                        {"--watch", &order.watch},
                                                        {"--near", &order.near},
                                                        {"--small", &order.small},
                                                        {"--resurgence", &order.resurgence}}))
        return usage();
    if (std::string_view(words[1]) == "leaves") {
        tools::begin(tools::own_folder("life"));
        return leave_often(order);
    }
    if (std::string_view(words[1]) == "lands") {
        tools::begin(tools::own_folder("life"));
        return land_everywhere();
    }
    std::vector<Temper::Way> ways;
    // Ways run in the order in which they are named, and one named twice runs twice. An unknown
    // name is passed over; the usage appears only if no way is left.
    for (const std::string& word : engine::split(words[1], ","))
        for (size_t i = 0; i < Temper::WAYS; ++i)
            if (word == "all" || word == Temper::NAMES[i]) ways.push_back(Temper::Way(i));
    if (ways.empty()) return usage();
    tools::begin(tools::own_folder("life"));
    for (const Temper::Way way : ways) {
        std::vector<float> longest, unseen, unheard;
        float lonely = 0, lived = 0, hurt[2]{}, circles[2]{};
        for (int i = 0; i < order.times; ++i) {
            // Seeds go up from the one given: 5 with three times plays 5, 6 and 7. Each way gets
            // the same ones, so that their results can be compared.
            const uint64_t seed = order.seed + uint64_t(i);
            const Outcome it = live(way, order, seed);
            fmt::print(
                "== {} seed {}: {} of {}, {} kills, out after {:.0f} s by {}; landed {:.0f}, first enemy "
                "{:.0f} s "
                "later, nobody for {:.0f} s; {} bots burnt, {} of their {} drives were deadly\n",
                Temper::NAMES[way], seed, it.place, order.fighters, it.kills, it.out, it.by, it.landed,
                it.first, it.longest, it.burnt, it.crashed, it.drives);
            for (const std::string& gap : it.gaps) fmt::print("==     nobody from {}\n", gap);
            // Waits of all lives go into one heap, so a long life weighs more in the shares below
            // than a short one.
            unseen.insert(unseen.end(), it.unseen.begin(), it.unseen.end());
            unheard.insert(unheard.end(), it.unheard.begin(), it.unheard.end());
            longest.push_back(it.longest), lonely += it.lonely, lived += it.out - it.landed;
            for (int late : {0, 1}) hurt[late] += it.hurt[late], circles[late] += it.circles[late];
        }
        // Sorted for the median and the maximum. Of four lives the third shortest wait is taken.
        // There has to be at least one life.
        std::ranges::sort(longest);
        fmt::print(
            "== {}: nobody for {:.0f} s (median of the longest waits), at most {:.0f} s; {:.0f} % of {:.0f} "
            "minutes "
            "in such long waits\n",
            Temper::NAMES[way], longest[longest.size() / 2], longest.back(), 100 * lonely / lived,
            lived / 60);
        tell_waits("seen", unseen);
        tell_waits("seen or heard", unheard);
        // Only for hardy lives, where the health is refilled each turn; otherwise an old wound
        // would be added again and again. 90 health in 180 s are 30 a minute, and the lower limit
        // of 1 s avoids dividing by zero where no late circle was reached.
        if (order.hardy)
            fmt::print(
                "==     hurt by others: {:.0f} a minute in the first circles, {:.0f} from the fifth on "
                "({:.0f} minutes)\n",
                60 * hurt[0] / std::max(circles[0], 1.0f), 60 * hurt[1] / std::max(circles[1], 1.0f),
                circles[1] / 60);
    }
}
