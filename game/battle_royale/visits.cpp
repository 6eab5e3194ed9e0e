#include "game/battle_royale/visits.h"

#include <algorithm>

#include "game/shared/vehicle.h"

namespace game {
namespace {

constexpr int kLate = 4;                       // phase from which all are near each other anyway
constexpr float kAlone = 30, kAloneLate = 45;  // [s]
constexpr int kVisitors = 2;                   // at a time
constexpr float kAnother = 30;                 // [s] until one more comes, before the last circles
constexpr float kFar = 450;                    // [m] that anybody comes
// [m/s] of a bot on its way there; [s] that it may stay before the fire comes
constexpr float kSpeed = 4, kStays = 15;
constexpr float kRuns = 3;  // [m/s] that is heard
// [m] by which a bot errs; whoever has searched for a while errs less
constexpr float kAbout = 20, kAboutHeard = 9, kSearches = 45;  // [m, m, s]

// [s] since the player fired or was hit, or one of the squad nearby.
float quiet_for(const Fighter& person, std::span<const Ref<Fighter>> all) {
    constexpr float kWith = 80;  // [m]
    float quiet = kInfinity;
    for (const Ref<Fighter>& one : all) {
        if (!one || !one->alive) continue;
        const bool with =
            is_ally(*one, person) && glm::distance(one->world_position(), person.world_position()) < kWith;
        if (one == &person || with)
            quiet = std::min({quiet, one->time - one->last_shot_time, one->since_damage});
    }
    return quiet;
}

// Bots that are armed and on foot, and, before the last circles, in no fight of their own.
bool may_come(const Fighter& who, bool late) {
    const auto* bot = dynamic_cast<const BotSoldier*>(&who);
    return bot && bot->alive && bot->has_primary() && !bot->vehicle && (late || !bot->target());
}

// Nobody catches up with a player who runs: the bot goes where the steps lead.
Vec3 heading_for(const Fighter& person, float away) {
    constexpr float kMost = 15;  // [s] ahead
    return person.world_position() + flat(person.velocity) * std::min(away / kSpeed, kMost);
}

// Whoever has to leave for the next circle is met on the way there, as far out as the fire leaves time for.
Vec3 meeting_place(Vec3 person, float away, const Storm& storm, bool late) {
    constexpr float kStep = 25;  // [m]
    const Vec3 in = flat(storm.next.center - person);
    const float far = glm::length(in);
    Vec3 at = person;
    for (float way = kStep; way < far && !storm.next.holds(at); way += kStep) {
        if (!late && storm.reaches(at) > away / kSpeed + kStays) break;
        at = person + in * (way / far);
    }
    return at;
}

}  // namespace

bool is_at_sea(const Fighter& who) { return who.swimming || (who.vehicle && who.vehicle->is_water_only()); }

Vec3 near_by(Rng& rng, Vec3 place, double reach) {
    const float x = float(rng.real(-reach, reach)), z = float(rng.real(-reach, reach));
    return place + Vec3(x, 0, z);
}

std::optional<Visit> who_is_alone(const BotSoldier& bot, std::span<const Ref<Fighter>> all,
                                  const Storm& storm, Rng& rng) {
    const bool late = storm.phase >= kLate;
    if (!bot.has_primary()) return {};
    for (const Ref<Fighter>& one : all) {
        if (!one || !one->alive || !is_person(*one) || one->is_skydiving()) continue;
        const Vec3 there = one->world_position();
        const float away = glm::distance(there, bot.world_position()), quiet = quiet_for(*one, all);
        if (away >= kFar || quiet < (late ? kAloneLate : kAlone)) continue;
        const auto nearer = std::ranges::count_if(all, [&](const Ref<Fighter>& it) {
            return it && may_come(*it, late) && glm::distance(it->world_position(), there) < away;
        });
        if (nearer >= kVisitors + (late ? 0 : int((quiet - kAlone) / kAnother))) continue;
        const bool heard = !late && glm::length(flat(one->velocity)) > kRuns;
        const double about =
            heard ? kAboutHeard : lerp(kAbout, kAboutHeard, clamp01((quiet - kSearches) / kSearches));
        return Visit{near_by(rng, meeting_place(heading_for(*one, away), away, storm, late), about),
                     is_at_sea(*one), !late};
    }
    return {};
}

}  // namespace game
