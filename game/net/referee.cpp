#include "game/net/referee.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/net/net.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/bodies.h"
#include "game/shared/fighter.h"
#include "game/weapons/handling.h"

namespace game {
namespace {

constexpr double kHeap = 3;           // [s] of fire whose hits may arrive at once
constexpr double kClocks = 1.1;       // the clock of another machine may run faster
constexpr double kLineVaries = 0.3;   // [s]
constexpr float kLoose = 3;           // [m] between a fighter and where others see it
constexpr float kAhead = 20;          // [m] between a car and where the host sees it
constexpr double kFlies = 5;          // [s]: a grenade may have gone off elsewhere already
constexpr double kLives = 25;         // [s] for which somebody may live on after a hit, lying down
constexpr float kFastestThrow = 120;  // [m/s], during free fall
constexpr double kForEver = 1e18;     // [s]
constexpr size_t kMostTold = 50;      // a client may try to fill the log

double time_of(const WeaponDef* weapon) {  // [s] that a hit takes at least
    constexpr double kCar = 0.05;
    if (!weapon) return kCar;
    if (weapon->melee) return Handling::LIGHT_TIME;
    return 60 / double(weapon->rpm) / weapon->pellets / (weapon->penetrate ? 2 : 1);
}

// Leaves and moving bodies do not count, nor does the edge behind which a fighter stands.
bool is_free(Vec3 eye, Vec3 target, float about) {
    constexpr float kEdge = 0.8f;  // [m]
    constexpr int kLayers = 6;
    std::vector<const Body*> passed;
    for (int i = 0; i < kLayers; ++i) {
        const Hit hit =
            PhysicsWorld::of_current().ray(eye, target, {.mask = collision::world, .without = passed});
        if (!hit || glm::distance(hit.point, target) < kEdge + about) return true;
        if (hit.body->kind() == Body::Kind::still && hit.body->soft >= 1 && hit.distance >= kEdge)
            return false;
        passed.push_back(hit.body);
    }
    return true;
}

// The newest first: one in a while, and one of each posture, since many look round a corner for a moment only.
std::vector<const Referee::Moment*> some_of(const std::deque<Referee::Moment>& past, size_t every) {
    const size_t most = 96 / every;
    constexpr float kSame = 0.1f;  // [m]
    std::vector<const Referee::Moment*> some;
    for (size_t i = 0; i < past.size() && some.size() < most; ++i) {
        const Referee::Moment& it = past[past.size() - 1 - i];
        if (i % every == 0 || glm::distance(it.eyes, some.back()->eyes) > kSame) some.push_back(&it);
    }
    return some;
}

}  // namespace

// --- what is seen --------------------------------------------------------------------------------------------

void Referee::saw(int who, Moment now) {
    now.at = seconds_now();
    Past& past = past_[who];
    const bool is_car = who <= VEHICLES;
    now.carried |= is_car;
    if (now.lives && (who > kHost || is_car)) follow(who, now);
    std::erase_if(blasts_, [&](const Blast& it) { return it.until < now.at; });
    for (const Blast& it : blasts_)
        if (glm::distance(it.at, now.feet) <= it.reach + kLoose) hit(it.by, who);
    past.push_back(now);
    while (now.at - past.front().at > REMEMBERS && past.size() > 1) past.pop_front();
}

// Whoever leaps is believed again once it could have come there.
void Referee::follow(int who, const Moment& now) {
    constexpr double kAwhile = 1;             // [s]
    constexpr float kRuns = 8, kDrives = 30;  // [m/s]
    Past& way = ways_[who];
    if (const float far = leap(way, now); far > 0) {
        const auto may = may_leap_.find(who);
        double& arrives = arrives_[who];
        if (may == may_leap_.end() || may->second < now.at)
            arrives = std::max(arrives, now.at) + far / (now.carried ? kDrives : kRuns);
        else
            may_leap_.erase(may);
        way.clear();
        past_[who].clear();
    }
    way.push_back(now);
    while (way.size() > 1 && now.at - way[1].at > kAwhile) way.pop_front();
}

// How far a fighter or a car has come faster than any can move [m]; 0: it has not.
float Referee::leap(const Past& way, const Moment& now) {
    constexpr float kOnFoot = 20, kCarried = 45, kJerks = 5;  // [m/s], [m/s], [m]
    if (way.empty()) return 0;
    const bool carried = now.carried || std::ranges::any_of(way, &Moment::carried);
    const double time = now.at - way.front().at + kLineVaries;
    const float most = (carried ? kCarried : kOnFoot) * float(time) + kJerks;
    const float far = glm::length(flat(now.feet - way.front().feet));
    return far > most ? far : 0;
}

void Referee::sends(int who) {
    constexpr double kObeys = 5;  // [s]
    may_leap_[who] = seconds_now() + kObeys;
}

void Referee::joins(int who) {
    if (!ways_.contains(who)) may_leap_[who] = kForEver;
}

void Referee::has_died(int victim) {
    hits_.erase(victim);
    arrives_.erase(victim);  // on a bad line the new life may be seen before the death is told
    may_leap_[victim] = kForEver;
}

void Referee::arms(int who, int weapon) {
    Past& past = past_[who];
    if (past.empty()) return;
    Moment now = past.back();
    now.weapon = weapon, now.at = seconds_now();
    past.push_back(now);
}

void Referee::throws(int by) { thrown_[by] = seconds_now(); }

void Referee::goes_off(int by, Vec3 at, float reach, double burns) {
    const Past here{Moment{at}};
    for (const auto& [who, past] : past_)
        if (is_near(past, here, reach)) hit(by, who);
    blasts_.push_back({by, at, reach, seconds_now() + burns + kLineVaries});
}

void Referee::takes_over() { took_over_ = seconds_now(); }

void Referee::renumber(int before, int now) {
    const auto move = [&](auto& by_peer) {
        if (auto it = by_peer.extract(before); !it.empty()) {
            by_peer.erase(now);
            it.key() = now;
            by_peer.insert(std::move(it));
        }
    };
    move(past_), move(ways_), move(may_leap_), move(arrives_), move(hits_), move(thrown_), move(hands_);
    for (auto& [victim, by] : hits_)
        if (by.erase(before)) by.insert(now);
    for (Blast& it : blasts_)
        if (it.by == before) it.by = now;
}

const Referee::Past& Referee::past_of(int who) const {
    static const Past nobody;
    const auto it = past_.find(who);
    return it == past_.end() ? nobody : it->second;
}

bool Referee::is_near(const Past& one, const Past& other, float reach) {
    return std::ranges::any_of(one, [&](const Moment& a) {
        return std::ranges::any_of(
            other, [&](const Moment& b) { return glm::distance(a.feet, b.feet) <= reach + kLoose; });
    });
}

// One of that player's cars runs into the target. A car that stands runs over nobody.
bool Referee::drives_into(int peer, const Target& target) const {
    constexpr float kMoves = 0.5f;  // [m]
    const double now = seconds_now();
    const auto moves = [&](const Past& past) {
        return std::ranges::any_of(past, [&](const Moment& it) {
            return now - it.at < REMEMBERS && glm::distance(it.feet, past.back().feet) > kMoves;
        });
    };
    return std::ranges::any_of(VehicleBody::all(), [&](const VehicleBody* car) {
        const int number = VEHICLES - car->net_id;
        return car->net_owner == peer && glm::distance(car->world_position(), target.now) < kAhead &&
               may_be_there(number) && (target.who <= VEHICLES || moves(past_of(number)));
    });
}

// Between pipes and containers a step decides, and then each second moment counts. That takes long, so it is done for few
// hits: whoever tells of more that cannot be is no honest player.
bool Referee::may_see(int attacker, const Past& eyes, const Past& target, float about) {
    // [s] until one more is looked at closely; number of them at once
    constexpr double kAgain = 2, kMost = 10;
    if (is_in_view(eyes, target, about, 6)) return true;
    const double now = seconds_now();
    Hands& hands = hands_[attacker];
    hands.doubts = std::max(hands.doubts - (now - std::exchange(hands.doubted, now)) / kAgain, 0.0);
    if (hands.doubts > kMost) return false;
    ++hands.doubts;
    return is_in_view(eyes, target, about, 2);
}

bool Referee::is_in_view(const Past& eyes, const Past& target, float about, size_t every) {
    constexpr float kParts[] = {1, 0.3f, 0.65f, 0.1f, 0.8f, 0.5f};  // of the way from the feet to the eyes
    const auto targets = some_of(target, every);
    for (const Moment* from : some_of(eyes, every))
        for (const Moment* to : targets)
            for (const float part : kParts)
                if (is_free(from->feet + from->eyes, to->feet + part * to->eyes, about)) return true;
    return false;
}

// --- what is told --------------------------------------------------------------------------------------------

bool Referee::refuse(int peer, std::string_view why, std::string_view what) {
    ++refused[std::string(why)];
    if (told_.size() < kMostTold && told_.emplace(peer, why).second)
        complain("[rede] {} usou \"{}\", e o servidor não acreditou: {}", Messenger::of_current().who(peer),
                 known_cause(what), why);
    return false;
}

bool Referee::has_time(int peer, double seconds) {
    const double now = seconds_now();
    Hands& hands = hands_[peer];
    hands.busy = std::max(hands.busy - kClocks * (now - std::exchange(hands.at, now)), 0.0);
    if (hands.busy > kHeap) return false;
    hands.busy += seconds;
    return true;
}

std::optional<Damage> Referee::weigh(int attacker, const SentDamage& sent, float amount,
                                     const Target& target) {
    const Past& own = past_of(attacker);
    const auto def = std::ranges::find(WeaponData::DEFS, sent.name, &WeaponDef::name);
    const WeaponDef* weapon = def == WeaponData::DEFS.end() ? nullptr : &*def;
    const auto no = [&](std::string_view why) {
        refuse(attacker, why, sent.name);
        return std::optional<Damage>();
    };
    if (!has_time(attacker, time_of(weapon))) return no("vezes demais");
    const std::optional<Damage> damage = game::believed(sent, amount, attacker);
    if (!damage) return no("forte demais");
    if (std::ranges::none_of(own, &Moment::lives)) return no("está morto");
    if (!may_be_there(attacker)) return no("ainda não pode estar lá");
    const int index = weapon ? WeaponData::wire_index(weapon->id) : 0;
    if (weapon && std::ranges::none_of(own, [&](const Moment& it) { return it.weapon == index; }))
        return no("não tem isso na mão");
    const Past here{Moment{target.now}}, &theirs = past_of(target.who);
    const Past& at = theirs.empty() ? here : theirs;
    if (!weapon && !drives_into(attacker, target)) return no("longe demais");
    if (weapon && !is_near(own, at, target.about + (weapon->melee ? weapon->reach : weapon->range)))
        return no("longe demais");
    if (weapon && !may_see(attacker, own, at, target.about)) return no("há uma parede no meio");
    if (target.who > 0) hit(attacker, target.who);
    ++believed;
    return damage;
}

bool Referee::may_throw(int thrower, std::string_view kind, Vec3 from, Vec3 velocity) {
    constexpr double kThrow = 0.5;  // [s]
    constexpr float kArm = 4;       // [m], out of a car that drives
    const Past& own = past_of(thrower);
    const WeaponDef& launcher = WeaponData::get_def("rpg");
    const bool rocket = kind == "rocket";
    const GrenadeKind* grenade = WeaponData::GRENADES.find(kind);
    const auto no = [&](std::string_view why) {
        return refuse(thrower, why, rocket ? launcher.name : grenade ? grenade->name : "");
    };
    if (!has_time(thrower, rocket ? time_of(&launcher) : kThrow)) return no("vezes demais");
    if (glm::length(velocity) > kFastestThrow) return no("forte demais");
    if (std::ranges::none_of(own, &Moment::lives)) return no("está morto");
    if (!may_be_there(thrower)) return no("ainda não pode estar lá");
    const int index = WeaponData::wire_index(launcher.id);
    if (rocket && std::ranges::none_of(own, [&](const Moment& it) { return it.weapon == index; }))
        return no("não tem isso na mão");
    if (!is_near(own, Past{Moment{from}}, kArm)) return no("longe demais");
    throws(thrower);
    ++believed;
    return true;
}

bool Referee::may_be_there(int who) const {
    const auto arrives = arrives_.find(who);
    return arrives == arrives_.end() || arrives->second <= seconds_now();
}

bool Referee::may_have_killed(int killer, int victim) const {
    if (killer <= 0 || killer == victim) return true;
    const auto hits = hits_.find(victim);
    const auto thrown = thrown_.find(killer);
    const double now = seconds_now();
    return (hits != hits_.end() && hits->second.contains(killer)) ||
           (thrown != thrown_.end() && now - thrown->second < kFlies) || now - took_over_ < kLives;
}

}  // namespace game
