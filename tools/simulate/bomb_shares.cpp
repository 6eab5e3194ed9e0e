/*
 * Event handlers attached by listen() turn each bomb round into a few tallies: the phase "jogo"
 * starts a round with begin(), a plant records who is still alive, kills are added by weapon, and
 * the round's end files it in end() as won or lost by the attack. Only round_ belongs to a single
 * round; the other members add up over all rounds until print() turns them into percentages. Sides
 * are worked out from the attackers of the moment, not from fixed team numbers, so a tally follows
 * the role and not the team.
 */
#include "tools/simulate/bomb_shares.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/core/tables/weapon_data.h"
#include "game/shared/bomb_rules.h"

namespace game {
namespace {

constexpr int kBesideTheMode = 2;  // and beside the lines of each round

// True in the first round of each half: with HALF_ROUNDS at 6, say, in rounds 1 and 7. Both
// begin() and end() ask it, so round_no must not move on before the round's end is reported.
bool pistols_only(const BombView& now) {
    return now.round_no == 1 || now.round_no == BombRules::HALF_ROUNDS + 1;
}

int alive(const GameMode& match, int team) {
    return int(std::ranges::count_if(
        match.combatants, [&](const Ref<Fighter>& one) { return one && one->alive && one->team == team; }));
}

}  // namespace

void BombShares::listen(GameMode& match) {
    // The handlers, begin() and end() use bomb_view() without a check and rely on this one.
    if (!match.bomb_view()) return;
    ModeEvents& events = ModeEvents::current();
    events.bomb_phase.connect(
        match,
        [this, &match](const BombPhase& phase) {
            if (phase.phase == "jogo") begin(match);
        },
        kBesideTheMode);
    events.bomb_event.connect(
        match,
        [this, &match](const BombEvent& it) {
            if (it.kind != "plantada") return;
            const int attackers = match.bomb_view()->attackers;
            round_.planted = true;
            // Counted at this moment because later deaths would blur who had the upper hand; 1 -
            // attackers needs the teams to be 0 and 1.
            round_.left[ATTACK] = alive(match, attackers), round_.left[DEFENCE] = alive(match, 1 - attackers);
        },
        kBesideTheMode);
    events.killed.connect(
        match,
        [this, &match](const Kill& kill) {
            const auto* killer = dynamic_cast<const Fighter*>(kill.killer);
            // Leaves out deaths without a fighter behind them, and also suicides and team kills,
            // where both are of one team.
            if (!killer || killer->team == kill.victim.team) return;
            ++kills_[killer->team == match.bomb_view()->attackers ? ATTACK : DEFENCE]
                    [std::string(kill.weapon)];
        },
        kBesideTheMode);
    events.bomb_round_end.connect(
        match, [this, &match](const BombRoundEnd& it) { end(match, it); }, kBesideTheMode);
}

void BombShares::begin(const GameMode& match) {
    const BombView& now = *match.bomb_view();
    // Must come before the counting, or the rifles and the plant of the last round would carry
    // over.
    round_ = {};
    armed_ += !pistols_only(now);
    std::string held[2];
    for (const Ref<Fighter>& who : match.combatants) {
        if (!who || !who->alive) continue;
        const Side side = who->team == now.attackers ? ATTACK : DEFENCE;
        const std::string_view kind = WeaponData::get_def(who->weapon_id).model;
        round_.rifles[side] += kind == "rifle" || kind == "sniper";
        held[side] += " " + who->weapon_id;
        // A pistol round still prints what is held, but stays out of guns_ and armor_, just as it
        // is not added to armed_.
        if (pistols_only(now)) continue;
        ++guns_[side][who->weapon_id];
        armor_[side] += who->armor;
    }
    fmt::print("    the attack holds{}; the defence{}\n", held[ATTACK], held[DEFENCE]);
}

void BombShares::end(const GameMode& match, const BombRoundEnd& it) {
    const BombView& now = *match.bomb_view();
    const bool won = it.winner == now.attackers;
    // One rifle more still passes for equal: 4 against 3 gives 1 and lands in "as many", 4 against
    // 2 gives 2 and counts for the attack.
    const int more = round_.rifles[ATTACK] - round_.rifles[DEFENCE];
    count(shares_["all"], won);
    count(shares_[pistols_only(now) ? "with pistols"
                  : more > 1        ? "more rifles in the attack"
                  : more < -1       ? "more rifles in the defence"
                                    : "as many rifles on both sides"],
          won);
    if (round_.planted) {
        const int lead = round_.left[ATTACK] - round_.left[DEFENCE];
        count(shares_[lead > 0   ? "planted, the attack in the majority"
                      : lead < 0 ? "planted, the defence in the majority"
                                 : "planted, equal in number"],
              won);
    }
    ++ends_[std::string(it.reason)];
}

void BombShares::print() const {
    if (shares_.empty()) return;
    fmt::print("bomb rounds, won by the attack:\n");
    // No share has zero rounds here, as end() makes an entry only to count a round in it at once.
    for (const auto& [what, it] : shares_)
        fmt::print("    {:36} {:3} of {:3}, {:2} %\n", what, it.won, it.rounds, 100 * it.won / it.rounds);
    std::string ends;
    for (const auto& [reason, times] : ends_) ends += fmt::format("  {} {}", reason, times);
    fmt::print("    ended by{}\n", ends);
    for (const Side side : {ATTACK, DEFENCE}) {
        auto list = [](const std::map<std::string, int>& of) {
            std::vector<std::pair<int, std::string>> sorted;
            int all = 0;
            // The count goes first in the pair, so that the sort puts the most frequent on top and
            // settles ties by name. The sum is zero only for an empty map, and then nothing is
            // divided.
            for (const auto& [what, times] : of) sorted.emplace_back(times, what), all += times;
            std::ranges::sort(sorted, std::greater{});
            std::string text;
            for (const auto& [times, what] : sorted)
                text += fmt::format("  {} {} %", what, 100 * times / all);
            return text;
        };
        const char* const name = side == ATTACK ? "attack " : "defence";
        // Armour is averaged over full teams, so a fighter missing at the start counts as one
        // without any; the 1 keeps the division valid when there were only pistol rounds.
        fmt::print("    {} holds{}; armour {:.0f}\n", name, list(guns_[side]),
                   armor_[side] / float(std::max(armed_ * BombRules::TEAM_SIZE, 1)));
        fmt::print("    {} kills with{}\n", name, list(kills_[side]));
    }
}

}  // namespace game
