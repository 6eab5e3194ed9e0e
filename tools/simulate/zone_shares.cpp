/*
 * Adds up over many matches how soon and how long each team is in the zones, and how the matches
 * end. look_at files each time step under the zone's name, count_end closes a match, and print
 * turns the sums into averages. since_ and came_ carry one stay of a zone from call to call, so
 * matches must come one after another.
 */
#include "tools/simulate/zone_shares.h"

#include <algorithm>
#include <cstdio>

#include "game/core/teams.h"
#include "game/shared/fighter.h"

namespace game {

void ZoneShares::look_at(const Mode& match, float seconds) {
    if (!match.zone_view()) return;
    Place& place = places_[std::string(match.zone_name())];
    // count_end leaves since_ below 0, so the next match starts a new stay even if its zone has
    // the same version.
    if (std::exchange(version_, match.zone_version) != match.zone_version || since_ < 0) {
        since_ = 0, ++place.times;
        std::ranges::fill(came_, false);
    }
    since_ += seconds;
    bool inside[kTeams] = {};
    for (const Ref<Fighter>& who : match.combatants)
        if (who && who->alive && who->team >= 0 && who->team < kTeams &&
            match.is_in_zone(who->world_position()))
            inside[who->team] = true;
    // Counts teams, not fighters: three of one team and nobody else make 1, which is alone.
    const auto teams = std::ranges::count(inside, true);
    for (int team = 0; team < kTeams; ++team) {
        if (!inside[team]) continue;
        Share& share = place.of[team];
        share.inside += seconds, share.alone += teams == 1 ? seconds : 0;
        // since_ already holds this step: at steps of 0.5 s, a team inside at the first look came
        // after 0.5 s.
        if (!std::exchange(came_[team], true)) share.first.push_back(since_);
    }
}

void ZoneShares::count_end(const Mode& match) {
    const ZoneView* zone = match.zone_view();
    if (!zone) return;
    ++matches_;
    since_ = -1;
    // The offset of the highest score is the team's number; of equal scores the lower number gets
    // the win.
    ++wins_[std::ranges::max_element(zone->scores) - zone->scores];
    for (int team = 0; team < kTeams; ++team) points_[team] += zone->scores[team];
    for (const Ref<Fighter>& who : match.combatants)
        if (who && who->team >= 0 && who->team < kTeams) deaths_[who->team] += who->deaths;
}

void ZoneShares::print() const {
    if (!matches_) return;
    std::printf("%d matches of zone control:\n", matches_);
    for (int team = 0; team < kTeams; ++team)
        std::printf("    %-8s won %d (%d %%), %.0f points and %d deaths a match\n",
                    std::string(Teams::team_name(team)).c_str(), wins_[team], 100 * wins_[team] / matches_,
                    double(points_[team]) / matches_, deaths_[team] / matches_);
    for (const auto& [name, place] : places_) {
        std::printf("    %-13s %3d times:", name.c_str(), place.times);
        for (const Share& share : place.of) {
            auto first = share.first;
            std::ranges::sort(first);
            // The median leaves out stays in which the team never came, while inside and alone are
            // spread over all of them.
            std::printf("  first after %3.0f s, inside %3.0f s, alone %3.0f s;",
                        first.empty() ? 0.0 : double(first[first.size() / 2]),
                        double(share.inside) / place.times, double(share.alone) / place.times);
        }
        std::printf("\n");
    }
}

}  // namespace game
