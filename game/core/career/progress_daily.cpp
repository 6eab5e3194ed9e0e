/*
 * Draws the day's ten missions, counts events towards them and pays their XP through add_xp.
 * advance, today_list and reroll begin with renew_dailies, so a list from another day is replaced
 * before they read or change it. The missions, the day they belong to, the bonus flag and the
 * rerolls left are kept in Career.
 */
#include <fmt/format.h>

#include <algorithm>

#include "engine/base/clock.h"
#include "game/core/career/progress.h"

namespace game {
namespace {

constexpr int64_t kDay = 86400;  // [s]

int64_t today() {
    int64_t now = Clock::unix_time();
    // Rounds down for times before 1970 too, where plain division would round towards zero: -1 has
    // the remainder 86399, so it becomes -86400 / 86400 = day -1 rather than 0.
    return (now - (now % kDay + kDay) % kDay) / kDay;
}

Mission begun(const MissionKind& kind) {
    return {std::string(kind.id),  std::string(kind.text),  kind.goal, kind.xp,
            std::string(kind.cat), std::string(kind.event), 0,         false};
}

// The same ten for everybody on the same day.
std::vector<Mission> draw(int64_t day) {
    // The day is the whole seed, so the draw repeats as long as DAILY_POOL and its order stay the
    // same.
    Rng rng(static_cast<uint64_t>(day * 7919 + 13));
    std::vector<Mission> drawn;
    for (const auto& [cat, missions] : Progress::DAILY_PER_CAT) {
        std::vector<const MissionKind*> pool;
        for (const MissionKind& kind : Progress::DAILY_POOL) {
            if (kind.cat == cat) pool.push_back(&kind);
        }
        rng.shuffle(pool);
        // Taking the first ones of a shuffled pool avoids duplicates. DAILY_POOL must hold at
        // least as many kinds of a category as DAILY_PER_CAT asks for.
        for (int i = 0; i < missions; ++i) drawn.push_back(begun(*pool[static_cast<size_t>(i)]));
    }
    return drawn;
}

// DAILY_COUNT has to equal the sum of DAILY_PER_CAT, 3 + 3 + 3 + 1; otherwise a fresh list would
// fail this test and be drawn again at the next call.
bool whole(const std::vector<Mission>& list) {
    return list.size() == Progress::DAILY_COUNT &&
           std::none_of(list.begin(), list.end(), [](const Mission& m) { return m.event.empty(); });
}

void pay_bonus(Career& career) {
    auto done = [](const Mission& m) { return m.done; };
    // advance comes here after every event, so bonus_done is what keeps the bonus from being paid
    // again once all missions are done.
    if (career.bonus_done || !std::all_of(career.dailies.begin(), career.dailies.end(), done)) return;
    career.bonus_done = true;
    career.match_events.push_back("MISSAO COMPLETA: bonus de todas as missoes do dia");
    Progress::add_xp(Progress::XP_DAILY_BONUS, "bonus diario", Progress::DAILY_PASS_MULT);
}

}  // namespace

void Progress::renew_dailies() {
    Career& career = Career::get();
    // Tests for a different day, not a later one, so a clock that was set back also brings a new
    // list.
    if (career.daily_day == today() && whole(career.dailies)) return;
    career.daily_day = today();
    career.dailies = draw(career.daily_day);
    career.bonus_done = false;
    career.rerolls_left = REROLLS_PER_DAY;
    career.touch();
}

void Progress::advance(std::string_view event) {
    renew_dailies();
    Career& career = Career::get();
    for (Mission& mission : career.dailies) {
        // Several missions may wait for the same event and all of them move. Finished ones are
        // skipped, which keeps them from paying twice.
        if (mission.event != event || mission.done) continue;
        career.touch();
        mission.prog = std::min(mission.prog + 1, mission.goal);
        if (mission.prog < mission.goal) continue;
        mission.done = true;
        career.match_events.push_back("MISSAO COMPLETA: " + mission.text);
        // Runs inside the loop over career.dailies, so add_xp must not add to or replace that
        // list.
        add_xp(mission.xp, "missao diaria", DAILY_PASS_MULT);
    }
    pay_bonus(career);
}

std::vector<MissionRow> Progress::today_list() {
    renew_dailies();
    const Career& career = Career::get();
    std::vector<MissionRow> rows;
    int done = 0;
    for (const Mission& m : career.dailies) {
        // The row's index is the mission's place in career.dailies, the number that reroll takes.
        // The bonus row carries -1, which reroll refuses.
        rows.push_back({m.text, m.goal, m.prog, m.done, m.xp, m.cat, static_cast<int>(rows.size()), false});
        done += m.done;
    }
    int count = DAILY_COUNT;
    rows.push_back({fmt::format("Bonus: termine as {} missoes do dia", count), count, done, career.bonus_done,
                    XP_DAILY_BONUS, "", -1, true});
    return rows;
}

bool Progress::reroll(int index) {
    renew_dailies();
    Career& career = Career::get();
    if (career.rerolls_left <= 0 || index < 0 || index >= static_cast<int>(career.dailies.size()))
        return false;
    Mission& old = career.dailies[static_cast<size_t>(index)];
    // Replacing a finished mission would let the same place pay again.
    if (old.done) return false;

    std::vector<const MissionKind*> others;
    for (const MissionKind& kind : DAILY_POOL) {
        auto listed = [&](const Mission& m) { return m.id == kind.id; };
        // Staying in the category keeps the shares of DAILY_PER_CAT. The old mission is still in
        // the list here, so it can't be drawn again either.
        if (kind.cat == old.cat && std::none_of(career.dailies.begin(), career.dailies.end(), listed)) {
            others.push_back(&kind);
        }
    }
    if (others.empty()) return false;
    int pick = Game::current().fx_rng.whole(0, static_cast<int>(others.size()) - 1);
    // begun sets the progress back to 0, so what was done for the old mission is lost.
    old = begun(*others[static_cast<size_t>(pick)]);
    --career.rerolls_left;
    career.touch();
    return true;
}

std::string Progress::time_to_reset() {
    int64_t now = Clock::unix_time();
    // Between 1 and 86400 seconds: exactly at the change of day it shows "24H 0M", and 80000 s
    // into the day the 6400 left give "1H 46M".
    int64_t left = kDay - (now % kDay + kDay) % kDay;
    return fmt::format("{}H {}M", left / 3600, left % 3600 / 60);
}

}  // namespace game
