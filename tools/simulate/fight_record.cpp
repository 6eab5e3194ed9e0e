/*
 * Joins two sources: look() notes after each step whom every bot has in sight and where it heads,
 * and the events of shots, hits and kills are measured against those notes. A first sight becomes
 * a waiting time at the next shot, and a first hit becomes a time to die at the kill. watched_ and
 * wounds_ hold moments of one match and are emptied by listen(); the sums, kept by difficulty with
 * persons in a slot of their own, last until print().
 */
#include "tools/simulate/fight_record.h"

#include <fmt/core.h>

#include <algorithm>

namespace game {
namespace {

// Sorts the caller's vector in place and rounds the index down: of ten values a share of 0.5 gives
// 4.5 and so the fifth smallest. An empty vector yields 0.
float quantile(std::vector<float>& of, double share) {
    if (of.empty()) return 0;
    std::ranges::sort(of);
    return of[size_t(share * double(of.size() - 1))];
}

}  // namespace

// The result is an index into sides_ and the names in print(), so the levels must keep their order
// and stay below PERSON.
size_t FightRecord::side_of(const Fighter& who) {
    const auto* bot = dynamic_cast<const Bot*>(&who);
    return bot ? size_t(bot->level) : PERSON;
}

void FightRecord::listen(GameMode& match) {
    constexpr int kBesideTheMode = 3;
    watched_.clear(), wounds_.clear();
    auto shot = [this, &match](const Shot& it) {
        Side& side = sides_[side_of(it.shooter)];
        ++side.shots;
        float& seen_at = watched_[Ref<Fighter>(&it.shooter)].seen_at;
        // The exchange takes the time and clears it at once, so only the first shot after a sight
        // gives a wait. Persons never have one, as watch() sees bots alone.
        if (seen_at >= 0) side.waits.push_back(match.match_time - std::exchange(seen_at, -1.0f));
    };
    auto hurt = [this, &match](const Hurt& it) {
        constexpr float kOneFight = 6;  // [s] between two hits
        const auto* by = dynamic_cast<const Fighter*>(it.by);
        if (!by || by->time > by->last_shot_time) return;  // one of the shooter's grenades
        ++sides_[side_of(*by)].hits;
        Wound& wound = wounds_[{Ref<Fighter>(&it.victim), it.by}];
        // Hits at 10, 14 and 19 s are one fight that began at 10; another at 26 s comes 7 s later
        // and starts anew. The -100 in last makes the first hit of a pair open a fight.
        if (match.match_time - wound.last > kOneFight) wound.first = match.match_time;
        wound.last = match.match_time;
    };
    auto killed = [this, &match](const Kill& kill) { note(match, kill); };
    Events::current().shot.connect(match, shot, kBesideTheMode);
    Events::current().hurt.connect(match, hurt, kBesideTheMode);
    ModeEvents::current().killed.connect(match, killed, kBesideTheMode);
}

void FightRecord::note(const GameMode& match, const Kill& kill) {
    ++sides_[side_of(kill.victim)].deaths;
    const auto* by = dynamic_cast<const Fighter*>(kill.killer);
    // A suicide or a death without a fighter behind it counts as a death, but as nobody's kill.
    if (!by || by == &kill.victim) return;
    ++sides_[side_of(*by)].kills;
    const Ref<Fighter> victim(&kill.victim);
    const auto wound = wounds_.find({victim, kill.killer});
    // Kills without a recorded bullet hit by the killer stop here, so the shares in print() refer
    // to dying_ and not to all deaths.
    if (wound == wounds_.end()) return;
    dying_.push_back(match.match_time - wound->second.first);
    const bool sees = watched_[victim].enemy.get() == by;
    unseen_ += !sees;
    // Compares with the time just pushed: if the first hit was 1.5 s ago and the victim's last
    // shot 4 s ago, it never answered.
    const bool shot = victim->time - victim->last_shot_time < dying_.back();
    // A negative product puts the killer in the half behind the victim.
    if (!shot && glm::dot(victim->forward(), by->world_position() - victim->world_position()) < 0)
        ++in_back_, let_be_ += sees;
    // Otherwise a victim that is soon back could have its next fight with the same killer dated
    // from this one.
    wounds_.erase(wound);
}

void FightRecord::look(const GameMode& match) {
    for (const Ref<Fighter>& who : match.combatants) {
        if (!who || !who->alive) continue;
        sides_[side_of(*who)].lived += kStep;
        if (const auto* bot = dynamic_cast<const Bot*>(who.get())) watch(*bot, match.match_time);
    }
}

void FightRecord::watch(const Bot& bot, float now) {
    constexpr float kAtOnce = 1, kTrembles = 0.35f;  // [s]
    Watched& it = watched_[Ref<Fighter>(const_cast<Bot*>(&bot))];
    if (const Vec3 way = flat(bot.velocity); glm::length(way) > 1) {
        const float same = glm::dot(normalise(way), it.way);
        // Beyond 120 degrees is a reversal, beyond 60 a new course. turned_at is read here before
        // the next line overwrites it; the zero vector at the start gives 0 and so only sets a
        // course.
        reversed_ += same < -0.5f && now - it.turned_at < kTrembles;
        if (same < 0.5f) it.way = normalise(way), it.turned_at = now;
    }
    Fighter* enemy = bot.target();
    if (enemy) fights_ += kStep;
    if (it.enemy.get() == enemy) return;
    if (it.enemy && enemy) {
        // Counts A to B to A: a change to B at 5.0 s and back at 5.6 s is one. A spell with no
        // enemy in between is not a change, since both must be there.
        to_and_fro_ += it.before.get() == enemy && now - it.changed_at < kAtOnce;
        it.before = it.enemy, it.changed_at = now;
    }
    // The wait starts only when an enemy appears after none. Switching or losing the enemy drops
    // it, so the next shot is not credited to the wrong sight.
    it.seen_at = enemy && !it.enemy ? now : -1;
    it.enemy = enemy;
}

void FightRecord::print() {
    constexpr const char* kNames[] = {"easy", "middling", "hard", "a person"};
    fmt::print("fights:\n");
    float lived = 0;
    for (size_t i = 0; i <= PERSON; ++i) {
        Side& it = sides_[i];
        // Skips levels that did not take part, and keeps the rates below from dividing by zero.
        if (it.lived <= 0) continue;
        lived += it.lived;
        fmt::print("    {:9}", kNames[i]);
        if (i < PERSON)
            fmt::print("first shot after {:.2f} s, a tenth within {:.2f}; ", quantile(it.waits, 0.5),
                       quantile(it.waits, 0.1));
        fmt::print("{} shots, {} % hit, {} a kill; {:.2f} kills and {:.2f} deaths a minute\n", it.shots,
                   100 * it.hits / std::max(it.shots, 1), it.shots / std::max(it.kills, 1),
                   60 * float(it.kills) / it.lived, 60 * float(it.deaths) / it.lived);
    }
    auto percent = [all = std::max(float(dying_.size()), 1.0f)](int part) { return 100 * float(part) / all; };
    fmt::print(
        "    from the killer's first hit to death {:.2f} s, a tenth within {:.2f}; {} % fought somebody else "
        "or nobody;\n    of {} shot dead {:.1f} % are hit in the back and never shoot, {:.1f} % though they "
        "see the killer\n",
        quantile(dying_, 0.5), quantile(dying_, 0.1), int(percent(unseen_)), dying_.size(), percent(in_back_),
        percent(let_be_));
    fmt::print(
        "    from one enemy to the next and back {:.1f} times a minute of fight; step reversed at once "
        "{:.1f} "
        "times a minute\n",
        60 * float(to_and_fro_) / std::max(fights_, kStep), 60 * float(reversed_) / std::max(lived, kStep));
}

}  // namespace game
