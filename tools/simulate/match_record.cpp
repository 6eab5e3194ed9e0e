/*
 * Keeps the story of one match: kills arrive as events from construction on, and look() samples
 * every combatant in between. From the samples it builds lives, which run from the first look
 * alive to death, and stays, which last as long as a fighter keeps to one spot. Each look stands
 * for EVERY seconds, so the caller has to keep to that interval or the times stuck come out wrong.
 * print() sums it all up at the end.
 */
#include "tools/simulate/match_record.h"

#include <fmt/core.h>

#include <algorithm>

#include "game/core/teams.h"

namespace game {

// Gives a bot's state in one line, such as "hunts, has 3 corners to go, sideways 3.2 m/s, 17
// rounds"; for a person it is empty.
std::string doing_of(const Fighter& who) {
    constexpr std::string_view kTactics[] = {"advances", "fights", "takes cover", "peeks", "hunts"};
    const auto* bot = dynamic_cast<const Bot*>(&who);
    if (!bot) return "";
    // The tactic's number picks the word, so the list must follow the order of the enum.
    std::string text(kTactics[size_t(bot->tactic())]);
    text += bot->_arrived()
                ? ", has arrived"
                : ", has " + std::to_string(bot->path().size() - bot->next_point()) + " corners to go";
    if (const Fighter* enemy = bot->target())
        text += ", sees somebody at " +
                std::to_string(int(glm::distance(enemy->world_position(), bot->world_position()))) + " m";
    // Slower than this a direction means little, and the division needs a speed above zero. The
    // cosine of 0.7 splits ahead, sideways and backward at about 45 degrees.
    if (const float speed = glm::length(flat(bot->velocity)); speed > 1) {
        const float ahead = glm::dot(flat(bot->velocity) / speed, bot->forward());
        text += fmt::format(", {}{:.1f} m/s",
                            ahead > 0.7f    ? ""
                            : ahead < -0.7f ? "backward "
                                            : "sideways ",
                            speed);
    }
    if (bot->reloading) text += ", loads";
    if (bot->is_firing()) text += ", shoots";
    text += ", " + std::to_string(bot->ammo) + " rounds";
    return text + (bot->is_crouching ? ", crouched" : "");
}

MatchRecord::MatchRecord(GameMode& match) : match_(match) {
    constexpr int kBesideTheMode = 1;
    // The handler holds this object's address, so the record must stay in place for as long as the
    // match reports kills.
    ModeEvents::current().killed.connect(
        match, [this](const Kill& kill) { note(kill); }, kBesideTheMode);
}

void MatchRecord::note(const Kill& kill) {
    constexpr float kSoon = 3;  // [s]
    constexpr std::pair<std::string_view, std::string_view> kRare[] = {
        {"", "nothing"}, {"Fogo", "the fire"}, {"Urso", "the bear"}};
    auto& [all, own] = deaths_[std::string(kill.weapon)];
    // The second number counts deaths with no killer or by the victim's own hand, as print() words
    // it.
    ++all, own += !kill.killer || kill.killer == &kill.victim;
    for (const auto& [weapon, cause] : kRare) {
        // Only the causes listed above get a line of their own, with the place and what the victim
        // was doing.
        if (kill.weapon != weapon) continue;
        const Vec3 at = kill.victim.world_position();
        fmt::print("    {:.0f} s: {} died of {} at {:.0f} {:.0f} {:.0f}: {}\n", match_.match_time,
                   kill.victim.display_name, cause, at.x, at.y, at.z, doing_of(kill.victim));
    }
    const auto life = lives_.find(Ref<Fighter>(&kill.victim));
    // A negative born means that no life has been noted. The entry still stands at the kill,
    // because look_at() clears it only at a later look: born at 40 s and dead at 42.5 s counts as
    // soon.
    if (life != lives_.end() && life->second.born >= 0 && match_.match_time - life->second.born < kSoon)
        ++died_soon_;
}

void MatchRecord::look() {
    for (const Ref<Fighter>& who : match_.combatants) look_at(who);
}

void MatchRecord::look_at(const Ref<Fighter>& who) {
    const float now = match_.match_time;
    const auto* bot = dynamic_cast<const Bot*>(who.get());
    // While the bots are frozen no life begins, so that this time does not lengthen the wait for
    // an enemy.
    if (!match_.freeze_bots) {
        Life& life = lives_[who];
        // Puts born back below zero, which lets the next look alive open a new life.
        if (!who->alive) life = {};
        if (who->alive && bot && life.born < 0) life.born = now, ++born_;
        // met allows one wait for each life, however often enemies come and go.
        if (who->alive && bot && !life.met && bot->target())
            life.met = true, waits_.push_back(now - life.born);
    }
    Stay& it = stays_[who];
    // The distance is taken from where the stay began, so slow drifting ends it too after half a
    // metre. The dead restart it at every look and gather no time.
    if (!who->alive || glm::distance(it.at, who->world_position()) > 0.5f)
        it.at = who->world_position(), it.since = now, it.stuck = 0;
    // Standing counts as stuck only for a bot that still has somewhere to go and no enemy to stop
    // for.
    if (bot && !bot->_arrived() && !bot->target() && !match_.freeze_bots) it.stuck += EVERY;
    if (it.stuck > it.longest_stuck) it.longest_stuck = it.stuck, it.stuck_at = it.at;
    // Rewritten at each look while the record grows, so doing tells of the end of the longest
    // stay.
    if (now - it.since > it.longest) it.longest = now - it.since, it.there = it.at, it.doing = doing_of(*who);
    if (!bot || !bot->alive) return;
    ++looks_;
    // Exactly one of the three grows, an enemy in sight taking precedence, so together they make
    // up looks_.
    ++(bot->target() ? fights_ : bot->_arrived() ? waiting_ : walks_);
}

// --- at its end --------------------------------------------------------------------------------------------

void MatchRecord::print() {
    print_scores();
    for (const auto& [weapon, count] : deaths_)
        fmt::print("    {}: {} deaths, {} of them by nobody else's hand\n", weapon, count.first,
                   count.second);
    print_lives();
    if (looks_ > 0)
        fmt::print("    bots: {} % of their time with an enemy in sight, {} % on their way, {} % waiting\n",
                   100 * fights_ / looks_, 100 * walks_ / looks_, 100 * waiting_ / looks_);
    print_stays();
}

void MatchRecord::print_scores() const {
    if (const ZoneView* zone = match_.zone_view())
        for (int team = 0; team < ZoneView::TEAM_COUNT; ++team)
            fmt::print("    {}: {:.1f} points\n", Teams::team_name(team), zone->scores[team]);
    if (const BombView* bomb = match_.bomb_view())
        fmt::print("    {} : {} after {} rounds\n", bomb->score[0], bomb->score[1], bomb->round_no);
    // Sorts a copy and leaves the match's own order alone; equal kills keep that order.
    auto fighters = match_.combatants;
    std::ranges::stable_sort(fighters, [](const auto& a, const auto& b) { return a->kills > b->kills; });
    for (const auto& who : fighters)
        fmt::print("    {:14} {:3} kills {:3} deaths\n", who->display_name, who->kills, who->deaths);
}

void MatchRecord::print_lives() {
    // Also guards the median and the division below.
    if (waits_.empty()) return;
    std::ranges::sort(waits_);
    // Needs the sorted order: for waits of 5, 12, 20 and 31 s it finds 3 up to 20 s, which prints
    // as 75 %.
    const auto soon = std::ranges::upper_bound(waits_, 20.0f) - waits_.begin();
    fmt::print(
        "    enemies come in sight after {:.0f} s of a life, {} % within 20 s; {} of {} lives ended "
        "within 3 s\n",
        waits_[waits_.size() / 2], 100 * soon / std::ssize(waits_), died_soon_, born_);
}

void MatchRecord::print_stays() const {
    constexpr double kStill = 10;  // [s]
    const auto stuck =
        std::ranges::max_element(stays_, {}, [](const auto& one) { return one.second.longest_stuck; });
    // The end is what an empty map yields, and it must not be read.
    if (stuck != stays_.end() && stuck->second.longest_stuck > 0)
        fmt::print("    stuck longest: {}, for {:.0f} s at {:.1f} {:.1f} {:.1f}\n",
                   stuck->first->display_name, stuck->second.longest_stuck, stuck->second.stuck_at.x,
                   stuck->second.stuck_at.y, stuck->second.stuck_at.z);
    for (const auto& [who, it] : stays_)
        if (it.longest > kStill)
            fmt::print(
                "    {} stood still for {:.0f} s at {:.1f} {:.1f} {:.1f}: {}; stuck for {:.0f} s at most\n",
                who->display_name, it.longest, it.there.x, it.there.y, it.there.z, it.doing,
                it.longest_stuck);
}

}  // namespace game
