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

bool is_unseen(const Referee::Moment& it) { return it.stands >= Referee::Stands::hidden; }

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
        if (hit.body->kind() == Body::Kind::still && hit.body->soft >= 1) return false;
        passed.push_back(hit.body);
    }
    return true;
}

// Bodies and doors are left out: on the player's own machine they may be elsewhere.
Hit wall_between(Vec3 from, Vec3 to) {
    constexpr int kMoving = 6;
    std::vector<const Body*> passed;
    for (int i = 0; i < kMoving; ++i) {
        const Hit hit =
            PhysicsWorld::of_current().ray(from, to, {.mask = collision::world, .without = passed});
        if (!hit || hit.body->kind() == Body::Kind::still) return hit;
        passed.push_back(hit.body);
    }
    return {};
}

Vec3 middle(const Referee::Moment& it) { return it.feet + 0.55f * it.eyes; }

// States get lost on the way round a corner or over an edge, and a straight line would lead through it.
bool came_through_wall(const Referee::Moment& before, const Referee::Moment& now) {
    constexpr double kUnseen = 1;  // [s] after which nobody knows the way
    const Vec3 from = middle(before), to = middle(now), way = to - from;
    if (now.at - before.at > kUnseen || !wall_between(from, to)) return false;
    const Vec3 aside = normalise(Vec3(way.z, 0, -way.x));
    for (const float far : {0.6f, 1.2f, 2.4f})  // [m]
        for (const Vec3 off : {aside, -aside, kUp, aside + kUp, kUp - aside}) {
            const Vec3 corner = (from + to) / 2.0f + far * off;
            if (!wall_between(from, corner) && !wall_between(corner, to)) return false;
        }
    return true;
}

// In a wall, or below the ground.
bool is_in_something(const Referee::Moment& it) {
    constexpr float kDeepest = 500, kSmall = 0.1f;  // [m]
    static const ShapePtr small = sphere_shape(kSmall);
    const std::vector<Body*> round =
        PhysicsWorld::of_current().overlapping(*small, {Mat3(1), middle(it)}, {.mask = collision::world});
    return std::ranges::any_of(round, [](const Body* one) { return one->kind() == Body::Kind::still; }) ||
           !wall_between(middle(it), it.feet - kDeepest * kUp);
}

// Where else the head may be while others see it there: the fighter leans, goes on by a step or jumps. No wall lies
// between.
std::vector<Vec3> heads_beside(Vec3 eye, Vec3 target) {
    constexpr float kStep = 0.7f, kJump = 0.5f;  // [m] between two states
    const Vec3 way = target - eye, aside = normalise(Vec3(way.z, 0, -way.x));
    std::vector<Vec3> heads;
    for (const Vec3 off : {kStep * aside, -kStep * aside, kJump * kUp})
        if (!wall_between(eye, eye + off)) heads.push_back(eye + off);
    return heads;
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
    if (who > kHost && now.stands == Stands::open && is_in_something(now)) now.stands = Stands::covered;
    if (is_car || (who > kHost && now.stands != Stands::dead)) follow(who, now);
    std::erase_if(blasts_, [&](const Blast& it) { return it.until < now.at; });
    for (const Blast& it : blasts_)
        if (glm::distance(it.at, now.feet) <= it.reach + kLoose) hit(it.by, who);
    past.push_back(now);
    while (now.at - past.front().at > REMEMBERS && past.size() > 1) past.pop_front();
}

void Referee::follow(int who, const Moment& now) {
    constexpr double kAwhile = 1, kSettles = 1;  // [s]
    Past &way = ways_[who], &past = past_[who];
    if (const double later = delay(who, now); later > 0) {
        const auto may = may_leap_.find(who);
        double& arrives = arrives_[who];
        if (may == may_leap_.end() || may->second < now.at)
            arrives = std::max(arrives, now.at) + later;
        else
            may->second = std::min(may->second, leap(way, now) > 0 ? now.at : now.at + kSettles);
        way.clear();
        past.clear();
    }
    way.push_back(now);
    while (way.size() > 1 && now.at - way[1].at > kAwhile) way.pop_front();
}

// [s] that an honest player would have taken longer to be there, in sight of the others.
double Referee::delay(int who, const Moment& now) {
    constexpr float kRuns = 8, kDrives = 30;                  // [m/s]
    constexpr double kInSight = 2, kRound = 5, kUntold = 30;  // [s]
    const Past &way = ways_[who], &past = past_[who];
    if (way.empty() || now.at - took_over_ < kLives) return 0;
    if (const float far = leap(way, now); far > 0) return far / (now.carried ? kDrives : kRuns);
    // An honest player's machine tells of each death.
    if (!past.empty() && is_unseen(past.back()) && !is_unseen(now))
        return past.back().stands == Stands::dead ? kUntold : kInSight;
    const bool walks = who > kHost && std::max(now.stands, way.back().stands) <= Stands::covered;
    return walks && came_through_wall(way.back(), now) ? kRound : 0;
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
    double& until = may_leap_[who];
    until = std::max(until, seconds_now() + kObeys);
}

void Referee::joins(int who) {
    if (!ways_.contains(who)) may_leap_[who] = kForEver;
}

void Referee::hides(int who) {
    if (past_of(who).empty()) return;
    Past& past = past_[who];
    past.push_back(past.back());
    past.back().stands = Stands::hidden, past.back().at = seconds_now();
}

// Whoever is seldom away is believed as soon as the line is back.
void Referee::is_away(int who) {
    constexpr double kSeldom = 10;  // [s]
    const auto fell = fell_.find(who);
    const bool seldom = fell == fell_.end() || seconds_now() - fell->second > kSeldom;
    fell_[who] = seconds_now();
    if (const Past& past = past_of(who); seldom && !past.empty() && !is_unseen(past.back()))
        past_.erase(who);
    else
        hides(who);
}

// Its shots were on their way before the news, and have come by now.
void Referee::has_died(int victim) {
    for (Moment& it : past_[victim]) it.stands = Stands::hidden;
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
    move(past_), move(fell_), move(ways_), move(may_leap_), move(arrives_), move(hits_), move(thrown_),
        move(hands_);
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

// Where others could hit the fighter lately. When it is seen dead, its last shots may still be on their way.
Referee::Past Referee::open_places(int who) const {
    Past open;
    if (const Past& past = past_of(who); !past.empty() && past.back().stands != Stands::hidden)
        std::ranges::copy_if(past, std::back_inserter(open),
                             [](const Moment& it) { return it.stands == Stands::open; });
    return open;
}

bool Referee::is_near(const Past& one, const Past& other, float reach) {
    return std::ranges::any_of(one, [&](const Moment& a) {
        return std::ranges::any_of(
            other, [&](const Moment& b) { return glm::distance(a.feet, b.feet) <= reach + kLoose; });
    });
}

// One of that player's cars runs into the target. A car that stands runs over nobody, and none goes far without a driver.
bool Referee::drives_into(int peer, const Target& target) const {
    constexpr float kMoves = 0.5f;  // [m]
    const double now = seconds_now();
    const auto rolls = [&](const Past& past) {
        bool moves = false, is_driven = false;
        for (const Moment& it : past) {
            if (now - it.at >= REMEMBERS) continue;
            moves |= glm::distance(it.feet, past.back().feet) > kMoves;
            is_driven |= it.stands == Stands::open;
        }
        return moves && is_driven;
    };
    return std::ranges::any_of(VehicleBody::all(), [&](const VehicleBody* car) {
        const int number = VEHICLES - car->net_id;
        return car->net_owner == peer && glm::distance(car->world_position(), target.now) < kAhead &&
               has_arrived(number) && (target.who <= VEHICLES || rolls(past_of(number)));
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
    constexpr float kChest = 0.65f;
    const auto origins = some_of(eyes, every), targets = some_of(target, every);
    for (const Moment* from : origins)
        for (const Moment* to : targets)
            for (const float part : kParts)
                if (is_free(from->feet + from->eyes, to->feet + part * to->eyes, about)) return true;
    for (const Moment* from : origins)
        for (const Vec3 head : heads_beside(from->feet + from->eyes, target.back().feet))
            for (const Moment* to : targets)
                if (is_free(head, to->feet + kChest * to->eyes, about)) return true;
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
    const Past own = open_places(attacker);
    const auto def = std::ranges::find(WeaponData::DEFS, sent.name, &WeaponDef::name);
    const WeaponDef* weapon = def == WeaponData::DEFS.end() ? nullptr : &*def;
    const auto no = [&](std::string_view why) {
        refuse(attacker, why, sent.name);
        return std::optional<Damage>();
    };
    if (!has_time(attacker, time_of(weapon))) return no("vezes demais");
    const std::optional<Damage> damage = game::believed(sent, amount, attacker);
    if (!damage) return no("forte demais");
    if (weapon && own.empty()) return no("ninguém pode atingi-lo");
    if (!has_arrived(attacker)) return no("ainda não pode estar lá");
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
    const Past own = open_places(thrower);
    const WeaponDef& launcher = WeaponData::get_def("rpg");
    const bool rocket = kind == "rocket";
    const GrenadeKind* grenade = WeaponData::GRENADES.find(kind);
    const auto no = [&](std::string_view why) {
        return refuse(thrower, why, rocket ? launcher.name : grenade ? grenade->name : "");
    };
    if (!has_time(thrower, rocket ? time_of(&launcher) : kThrow)) return no("vezes demais");
    if (glm::length(velocity) > kFastestThrow) return no("forte demais");
    if (own.empty()) return no("ninguém pode atingi-lo");
    if (!has_arrived(thrower)) return no("ainda não pode estar lá");
    const int index = WeaponData::wire_index(launcher.id);
    if (rocket && std::ranges::none_of(own, [&](const Moment& it) { return it.weapon == index; }))
        return no("não tem isso na mão");
    if (!is_near(own, Past{Moment{from}}, kArm)) return no("longe demais");
    throws(thrower);
    ++believed;
    return true;
}

bool Referee::has_arrived(int who) const {
    const auto arrives = arrives_.find(who);
    return arrives == arrives_.end() || arrives->second <= seconds_now();
}

bool Referee::may_act(int who) {
    if (has_arrived(who) && !open_places(who).empty()) return true;
    ++refused["não pode agir"];
    return false;
}

// No hand reaches through a wall.
bool Referee::may_take(int who, const Placed& thing) {
    constexpr float kHand = 1.1f, kLies = 0.35f;  // [m]
    const Vec3 place = thing.world_position() + kLies * kUp;
    const auto reaches = [&](Vec3 from) {
        const Hit wall = wall_between(from, place);
        return !wall || wall.body == &thing;
    };
    if (!may_act(who)) return false;
    const bool free = std::ranges::any_of(open_places(who), [&](const Moment& it) {
        return reaches(it.feet + kHand * kUp) || reaches(it.feet + it.eyes);
    });
    if (!free) ++refused["há uma parede antes da coisa"];
    return free;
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
