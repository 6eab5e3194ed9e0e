#include "game/net/endurance.h"

#include <algorithm>

#include "engine/net/late.h"
#include "game/battle_royale/flight.h"
#include "game/core/inventory.h"
#include "game/player/body/player_rules.h"
#include "game/shared/doing.h"
#include "game/shared/fighter.h"

namespace game {
namespace {

using P = PlayerRules;

constexpr float kBody = 100;       // hit points of a healthy player
constexpr float kRest = 100;       // hit points that an honest player's machine may not have felt
constexpr double kTells = 5;       // [s] that the news of a death may take
constexpr double kLineVaries = 2;  // [s] between two hits that have come at once there
constexpr size_t kLate = 16;       // circles of fire: as old as the one that a player on a bad line may see
constexpr int kShielded = int(Fighter::SPAWN_SHIELD * SenderClock::STATES);  // states when a life begins
constexpr int kLies = int(2 * kTells * SenderClock::STATES);  // states of a death that nobody tells
constexpr int kFalls = 5;  // of a line in a match; a changed client would have it fall whenever it is hit
constexpr float kSlowly = 1.2f;  // [factor] on the time that a flight takes

float healthy(int pills, int medkits) {
    return kBody + float(pills) * P::BANDAGE_HEAL + float(medkits) * kBody;
}

// States of a player who stays aboard to the end, and falls as slowly as a parachute.
int longest_flight() {
    const float aboard = Flight::length(GameMap::current().half) / Flight::SPEED;
    return int(kSlowly * (aboard + Flight::HEIGHT / P::CHUTE_FALL) * SenderClock::STATES);
}

}  // namespace

void Endurance::sees_fire(const StormView& now, float a_second) {
    fire_.push_back(now);
    if (fire_.size() > kLate) fire_.pop_front();
    a_second_ = a_second;
}

void Endurance::hit(int who, float amount, int by) {
    const Mode& mode = Mode::current();
    Life& life = lives_[who];
    if (mode.bot_habits.shield && life.lived < kShielded) return;
    const double now = seconds_now(), quiet = now - std::exchange(life.hit, now);
    if (mode.health_regen && quiet > P::HEALTH_REGEN_DELAY + mode.regen_extra_delay - kLineVaries)
        life.hurt.points = 0;
    life.hurt.points += std::min(amount, kBody);
    life.by = by;
}

int Endurance::last_attacker(int of) const {
    const auto life = lives_.find(of);
    return life == lives_.end() ? 0 : life->second.by;
}

// What was on its way when the line fell never arrived.
void Endurance::renumber(int before, int now) {
    for (auto& [who, life] : lives_)
        if (life.by == before) life.by = now;
    auto life = lives_.extract(before);
    if (life.empty()) return;
    lives_.erase(now);
    if (++life.mapped().returns <= kFalls) life.mapped().hurt.points = life.mapped().burnt.points;
    life.mapped().since.reset();
    life.key() = now;
    lives_.insert(std::move(life));
}

bool Endurance::burns(Life& life, Vec3 feet, uint16_t flags) const {
    if (flags & (NF_PLANE | NF_FREEFALL | NF_CHUTE) && ++life.aloft < longest_flight()) return false;
    return fire_.size() == kLate && std::ranges::none_of(fire_, [&](const StormView& it) {
               return flat_distance(feet, it.center) < it.radius;
           });
}

// Whoever takes up what several dead had at once lays most of it down again. It was never used up.
void Endurance::Harm::find(float now, float most) {
    const float found = could_be > 0 ? now - could_be : 0, back = std::min(std::max(-found, 0.0f), no_room);
    could_be = now;
    no_room -= back, points = std::max(points - back, 0.0f);
    const float beyond = std::max(now - most - points, 0.0f);
    points += beyond, no_room += std::min(beyond, std::max(found, 0.0f));
}

bool Endurance::can_be(int who, Vec3 feet, uint16_t flags, const Kits::Remedies& found) {
    Life& life = lives_[who];
    if (!(flags & NF_ALIVE)) {
        life.dead = std::min(life.dead + 1, kLies);
        return !life.lived || life.dead < kLies;
    }
    ++life.lived;
    life.dead = std::max(life.dead - 4, 0);  // an honest player may have waited long for this life

    const bool falls = !std::exchange(life.down, (flags & NF_DOWN) != 0) && life.down;
    if (falls && life.syringes < found.syringes) life.burnt.points = life.hurt.points = 0, ++life.syringes;
    // By its states: the game of a slow machine goes on more slowly.
    const float burnt = burns(life, feet, flags) ? a_second_ / SenderClock::STATES : 0;
    life.burnt.points += burnt, life.hurt.points += burnt;

    // Nobody carries more than a full backpack: the rest was used up, or finds no room.
    const auto fits = [](std::string_view item) { return Inventory::info(item).max; };
    const float health = healthy(found.pills, found.medkits),
                all = health + float(found.plates) * P::PLATE_ARMOR;
    const float most_health = healthy(fits("bandage"), fits("medkit")),
                most = most_health + P::MAX_ARMOR + float(fits("plate")) * P::PLATE_ARMOR;
    life.burnt.find(health, most_health);
    life.hurt.find(all, most);
    if (life.burnt.points <= health + kRest && life.hurt.points <= all + kRest) {
        life.since.reset();
        return true;
    }
    if (!life.since) life.since = seconds_now();
    return seconds_now() - *life.since < kTells;
}

}  // namespace game
