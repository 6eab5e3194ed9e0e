/*
 * Samples the bots after each step and adds kStep to a clock for each thing they are seen doing,
 * split by whether they have a target. Reloads are followed one by one in reloads_, so that the
 * kill handler can tell whether a victim died during one begun too early. listen() empties that
 * map for a new match, while the clocks and counters run on until print() sets them in proportion.
 */
#include "tools/simulate/composure.h"

#include <fmt/core.h>

#include <algorithm>

namespace game {

void Composure::listen(GameMode& match) {
    constexpr int kBesideTheMode = 4;
    reloads_.clear();
    auto killed = [this](const Kill& kill) {
        ++deaths_;
        // Read at the kill itself, since look() wipes the entry of a bot that is no longer alive.
        // A victim without an entry gets a blank one, which adds nothing.
        const Reload& it = reloads_[Ref<Fighter>(&kill.victim)];
        died_early_ += it.runs && it.early;
    };
    ModeEvents::current().killed.connect(match, killed, kBesideTheMode);
}

void Composure::look(const GameMode& match) {
    for (const Ref<Fighter>& who : match.combatants)
        if (const auto* bot = dynamic_cast<const Bot*>(who.get()); bot && !bot->puppet) {
            if (bot->alive && !bot->downed && !bot->vehicle && !bot->is_skydiving())
                watch(*bot);
            else
                reloads_[who] = {};
        }
}

void Composure::watch(const Bot& bot) {
    constexpr float kRuns = 3, kShotLately = 0.8f, kAhead = 0.6f;  // [m/s, s, cosine]
    lived_ += kStep;
    watch_reload(bot);
    if (!bot.target()) {
        const bool on_way = bot.advances() && glm::length(flat(bot.velocity)) > 1;
        // Without a target only hunting or moving on counts; a bot that waits in a crouch would
        // distort the share.
        if (bot.tactic() != Bot::Tactic::HUNT && !on_way) return;
        hunts_ += kStep;
        if (bot.is_crouching) crouched_ += kStep;
        return;
    }
    seen_ += kStep;
    if (bot.reloading) reloading_ += kStep;
    const float speed = glm::length(flat(bot.velocity));
    const bool shoots = bot.time - bot.last_shot_time < kShotLately;
    // The test of the speed also keeps the division below away from zero.
    if (bot.tactic() != Bot::Tactic::COVER || speed < kRuns || shoots) return;
    runs_ += kStep;
    // A cosine under 0.6 means that the bot runs more than about 53 degrees off the way it looks.
    if (glm::dot(flat(bot.velocity) / speed, bot.forward()) < kAhead) askew_ += kStep;
}

void Composure::watch_reload(const Bot& bot) {
    constexpr float kNearlyEmpty = 0.34f, kNoticed = 0.2f;  // [s] in which a bot may still think better of it
    Reload& it = reloads_[Ref<Fighter>(const_cast<Bot*>(&bot))];
    if (!bot.reloading) {
        it = {};
        return;
    }
    it.runs = true;
    // Past kNoticed the reload has been judged, so each one enters left_ at most once. Losing the
    // target only pauses the count.
    if (!bot.target() || it.seen > kNoticed) return;
    it.seen += kStep;
    if (it.seen <= kNoticed) return;
    const float left = float(bot.ammo) / float(std::max(bot.def->mag, 1));
    left_.push_back(left);
    // With a magazine of 30, 12 rounds left are 0.4 and early, 10 are 0.33 and not.
    it.early = left > kNearlyEmpty;
    early_ += it.early;
}

void Composure::print() {
    if (lived_ <= 0) return;
    auto percent = [](float part, float of) { return 100 * part / std::max(of, kStep); };
    // The median below is the middle element, which needs the order.
    std::ranges::sort(left_);
    fmt::print(
        "before an enemy's eyes, {:.0f} minutes in all, bots\n"
        "    reload for {:.1f} % of the time: {:.2f} times a minute with more than a third of the rounds "
        "left, {:.0f} % of them on the median; {:.1f} % of all deaths fall in it\n"
        "    run to cover without a shot for {:.1f} %, {:.1f} % sideways or backward\n"
        "they hunt or go on in a crouch for {:.1f} % of {:.0f} minutes\n",
        seen_ / 60, percent(reloading_, seen_), 60 * float(early_) / std::max(seen_, kStep),
        left_.empty() ? 0 : 100 * left_[left_.size() / 2],
        percent(float(died_early_), float(std::max(deaths_, 1))), percent(runs_, seen_),
        percent(askew_, seen_), percent(crouched_, hunts_), hunts_ / 60);
}

}  // namespace game
