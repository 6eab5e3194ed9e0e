/*
 * Measures how runners appear on one machine against what their own machine knows. Each call
 * serves the machine that is current: it stores the truth about that machine's player, and
 * compares the others it draws with the truth their machines stored in earlier calls. All machines
 * must therefore share one instance and one clock. Bots go the same way, with truth from where
 * they are no puppets, and print() sums it all up.
 */
#include "tools/together/seen_moving.h"

#include <fmt/core.h>

#include <algorithm>

#include "game/shared/network.h"

namespace game {

void SeenMoving::look(const Roll& roll, double now) {
    constexpr float kRuns = 3;        // [m/s]
    constexpr double kSettled = 0.6;  // [s] of running, after which one runs everywhere
    const int me = Network::current().my_id();
    look_at_bots(roll, now);
    if (const Fighter* own = Fighter::local()) {
        True& it = people_[me];
        it.speed = glm::length(flat(own->velocity));
        it.at = own->world_position();
        // Moves along with the clock while the person is dead, rides or is slow, so that its
        // distance from now is the time of unbroken running.
        if (!own->alive || own->vehicle || it.speed < kRuns) it.runs_since = now;
    }
    for (const auto& [peer, who] : roll.humans) {
        if (!who || !who->alive || !who->visible()) continue;
        Shown& it = shown_[{me, peer}];
        const Shown before = std::exchange(it, {who->drawn().origin, now});
        const True& own = people_[peer];
        const double passed = now - before.when;
        // Leaves out starts and stops, long gaps between two looks, and looks without any time
        // between them, which would divide by zero.
        if (now - own.runs_since < kSettled || passed > 0.2 || passed <= 0) continue;
        // Relative to the true speed: 0.3 m in 0.05 s is 6 m/s, and 1.2 for somebody who runs 5
        // m/s.
        const float speed = flat_distance(it.at, before.at) / float(passed) / own.speed;
        behind_.push_back(flat_distance(it.at, own.at));
        seconds_ += passed;
        ++frames_;
        // Jumps and freezes count as uneven too.
        uneven_ += speed < 0.5f || speed > 1.5f;
        jumps_ += speed > 2.5f;
        freezes_ += speed < 0.1f;
    }
}

// A bot is told of by its host, however rarely it takes a step there.
void SeenMoving::look_at_bots(const Roll& roll, double now) {
    constexpr float kRuns = 2, kNear = 120, kSniper = 300;  // [m/s], [m], [m]
    constexpr double kSettled = 0.6;                        // [s]
    const int me = Network::current().my_id();
    const Fighter* own = Fighter::local();
    for (size_t i = 0; i < roll.bots.size(); ++i) {
        const BotSoldier* bot = roll.bot(i);
        if (!bot) continue;
        if (!bot->puppet) {
            // Bots are matched by their place in the roll, which must be the same on each machine.
            True& it = bots_[i];
            it.speed = glm::length(flat(bot->velocity));
            if (!bot->alive || bot->vehicle || bot->is_skydiving() || it.speed < kRuns) it.runs_since = now;
            continue;
        }
        Shown& it = shown_bots_[{me, i}];
        const Shown before = std::exchange(it, {bot->drawn().origin, now});
        const True& truth = bots_[i];
        const double passed = now - before.when;
        if (!own || !bot->alive || now - truth.runs_since < kSettled || passed > 0.2 || passed <= 0) continue;
        const float speed = flat_distance(it.at, before.at) / float(passed) / truth.speed;
        const float away = glm::distance(bot->world_position(), own->world_position());
        // The first case that fits wins, so distance counts only for a living player and a bot
        // that is not watched. The labels repeat kNear and kSniper and must change with them.
        Share& share = bot_shares_[bot->spectated   ? "that are watched"
                                   : !own->alive    ? "that the dead see"
                                   : away < kNear   ? "near"
                                   : away < kSniper ? "120 to 300 m away"
                                                    : "beyond 300 m"];
        ++share.frames;
        share.still += speed < 0.1f;
        share.leaps += speed > 2.5f;
    }
}

void SeenMoving::print() const {
    for (const auto& [which, it] : bot_shares_)
        fmt::print("running bots {} stand still in {:.1f} % of {} frames and leap in {:.1f} %\n", which,
                   100.0 * it.still / it.frames, it.frames, 100.0 * it.leaps / it.frames);
    if (behind_.empty()) return;
    std::vector<float> sorted = behind_;
    // Of 200 samples the printed ones are number 100 and number 190, counted from 0.
    std::ranges::sort(sorted);
    // Time adds up over each pair of viewer and runner, so it can exceed the length of the match.
    const double minutes = seconds_ / 60;
    fmt::print(
        "runners are seen {:.2f} m behind, {:.2f} m at most in 95 %; {:.1f} % of the frames uneven, {:.0f} "
        "jumps and "
        "{:.0f} still frames a minute, over {:.1f} minutes\n",
        sorted[sorted.size() / 2], sorted[sorted.size() * 95 / 100], 100.0 * uneven_ / frames_,
        jumps_ / minutes, freezes_ / minutes, minutes);
}

}  // namespace game
