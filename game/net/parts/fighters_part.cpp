#include "game/net/parts/fighters_part.h"

#include <algorithm>
#include <cmath>

#include "game/core/tables/weapon_data.h"
#include "game/net/bot_record.h"
#include "game/net/parts/fighters_messages.h"
#include "game/shared/game_map.h"
#include "game/shared/kits.h"
#include "game/shared/makers.h"
#include "game/shared/mode.h"
#include "game/shared/mode_views.h"
#include "game/shared/watchers.h"

namespace game {
namespace {

constexpr float kTurn = 1.0f / SenderClock::STATES;  // [s] between two states
constexpr float kBehind = 30;  // [m] that a fast vehicle has gone on before others hear of it

float step_of_map() { return BotRecord::step_for(GameMap::current().half); }

// On a small map everybody is near.
bool some_are_far() {
    return 2 * std::numbers::sqrt2_v<float> * GameMap::current().half > FightersPart::NEAR;
}

}  // namespace

void FightersPart::enter() {
    line().check<HumanState>(*this, [this](const HumanState& it, int from, int) {
        ++heard_[from];
        return !match.runs() || match.may_live(from, it.pos, it.flags);
    });
    line().concerns<HumanState>(*this, [this](const HumanState& it, int from, int to) {
        return match.runs() && net().match_settings.teams.contains(to) &&
               matters(it.pos, to, to, heard_[from]);
    });
    take<HumanState>([this](const HumanState& it, int from) {
        // One state in a minute does not hold up the match.
        if (auto it = silent_.find(from); it != silent_.end())
            it->second = std::max(it->second - 4 * kTurn, 0.0f);
        BotSoldier* who = match.roll.human(from);
        if (!who) return;
        if (who->alive == ((it.flags & NF_ALIVE) != 0)) may_return_.erase(from);  // it is shown as it is
        const bool flies =
            Mode::current().royale_view() && (it.flags & (NF_PLANE | NF_FREEFALL | NF_CHUTE)) != 0;
        VehicleBody* car = match.roll.vehicle(it.rides);
        const bool rides = car && glm::distance(car->world()(it.spot), it.pos) < kBehind;
        const double at = date(from, it.count);
        if (!who->net_push(at, {it.pos, it.yaw, it.PITCH_STEP * float(it.pitch), it.flags, it.weapon}))
            return;
        const bool is_shown = !(it.flags & NF_ALIVE) || !who->lies_dead();
        if (is_host() && is_shown) match.referee.saw(from, as_shown(*who, it, flies || rides));
        if (rides) who->net_rides(at, *car, it.spot);
    });
    take<BotSnap>([this](const BotSnap& it, int from) {
        const double at = date(from, it.count);
        const std::span<const std::byte> all(it.records);
        for (size_t i = 0; (i + 1) * BotRecord::SIZE <= all.size(); ++i)
            show(i, BotRecord::read(all.subspan(i * BotRecord::SIZE), step_of_map()), at);
    });
    take<BotSnapParte>([this](const BotSnapParte& it, int from) {
        const double at = date(from, it.count);
        constexpr size_t kOne = 2 + BotRecord::SIZE;
        for (std::span<const std::byte> left(it.records); left.size() >= kOne; left = left.subspan(kOne)) {
            const size_t index = std::to_integer<size_t>(left[0]) | std::to_integer<size_t>(left[1]) << 8;
            show(index, BotRecord::read(left.subspan(2), step_of_map()), at);
        }
    });
    take<Watching>([this](const Watching& it, int from) {
        auto& watched = Watchers::current().watched;
        if (BotSoldier* who = match.roll.human(from)) watched[who] = match.roll.node_of(it.whom);
    });
    const auto others = [this](int peer, bool for_good) {  // this machine may have been away itself
        if (peer != net().my_id()) match.is_away(peer, for_good);
    };
    take<PeerHeld>([others](const PeerHeld& it, int) { others(it.peer, false); });
    take<PeerLeft>([others](const PeerLeft& it, int) { others(it.peer, true); });
}

// What the others will see of it.
Referee::Moment FightersPart::as_shown(BotSoldier& who, const HumanState& state, bool carried) {
    using Stands = Referee::Stands;
    Doing doing;
    take_flags(doing, state.flags);
    const bool uses_hands = !doing.downed && !doing.swimming && doing.sky_state == SkyState::NONE,
               has_it = Kits::current().may_hold(who, WeaponData::from_wire(state.weapon));
    const Stands stands = !(state.flags & NF_ALIVE)            ? Stands::dead
                          : who.vehicle                        ? Stands::seated
                          : doing.sky_state == SkyState::PLANE ? Stands::hidden
                                                               : Stands::open;
    return {who.vehicle ? who.world_position() : state.pos, stands, uses_hands && has_it ? state.weapon : -1,
            carried || who.vehicle, eyes_of(doing, state.yaw)};
}

void FightersPart::match_loads() {
    match.roll = {};
    silent_.clear();
    heard_.clear();
    may_return_.clear();
    told_watching_ = 0;
    paces_.clear();
}

void FightersPart::show(size_t bot, const BotRecord& state, double at) {
    if (BotSoldier* who = match.roll.bot(bot))
        who->net_push(at, {state.pos, state.yaw, 0, state.flags, state.weapon});
}

// --- replicas ----------------------------------------------------------------------------------------------

Ref<BotSoldier> FightersPart::add_replica(int code, const std::string& name, int team,
                                          const std::string& look, std::string_view weapon) {
    auto made = Makers::current().bot();
    made->puppet = true;
    made->net_code = code;
    made->display_name = name;
    made->team = team;
    made->look = look;
    made->set_weapon(weapon);
    BotSoldier& it = game().scene()->add(std::move(made));
    it.show_name(false);
    it.net_hide();
    Mode::current().combatants.emplace_back(&it);
    return &it;
}

void FightersPart::meet(int peer) {
    const MatchSettings& settings = net().match_settings;
    if (peer == net().my_id() || !settings.teams.contains(peer) || match.roll.humans.contains(peer)) return;
    const auto name = settings.names.find(peer), look = settings.looks.find(peer);
    match.roll.humans[peer] =
        add_replica(peer, name == settings.names.end() ? "Jogador" : name->second, net().team_of(peer),
                    look == settings.looks.end() ? "" : look->second, "pistola");
}

void FightersPart::meet_people() {
    for (const auto& [peer, name] : net().players) meet(peer);
}

// Names are the same for the whole match, and no two have one.
void FightersPart::know_again() {
    const std::map<int, std::string>& names = net().match_settings.names;
    for (const auto& [peer, who] : std::map(match.roll.humans)) {
        const auto same = names.find(peer);
        if (!who || (same != names.end() && same->second == who->display_name)) continue;
        const auto now =
            std::ranges::find(names, who->display_name, &std::pair<const int, std::string>::second);
        now == names.end() ? vanish(peer) : match.remap_peer(peer, now->first);
    }
}

void FightersPart::write(WorldData& world, int) {
    for (const Ref<BotSoldier>& bot : match.roll.bots) {
        WorldData::Soldier& it = world.bots.emplace_back();
        if (bot) it = {bot->display_name, bot->team, WeaponData::wire_index(bot->weapon_id)};
    }
    for (const Ref<Fighter>& one : Mode::current().combatants)
        if (const int code = match.roll.code_of(one.get()); code != 0)
            world.scores.push_back({code, one->kills, one->deaths});
    for (int peer : net().match_peers())
        if (!net().players.contains(peer)) world.away.push_back(peer);
}

void FightersPart::apply(const WorldData& world) {
    for (size_t i = match.roll.bots.size(); i < world.bots.size(); ++i) {
        const WorldData::Soldier& it = world.bots[i];
        match.roll.bots.push_back(
            add_replica(-int(i) - 1, it.name, it.team, "", WeaponData::from_wire(it.weapon)));
    }
    meet_people();
    for (const WorldData::Score& it : world.scores) {
        meet(it.who);  // that person may be away, but has played
        Fighter* who = match.roll.node_of(it.who);
        if (who) who->kills = it.kills, who->deaths = it.deaths;  // the fighter may have fallen meanwhile
    }
    for (int peer : world.away)
        if (BotSoldier* who = match.roll.human(peer)) who->puppet_die(true);
}

void FightersPart::renumber(int before, int now) {
    told_watching_ = 0;  // another host may listen now
    may_return_.erase(before);
    auto replica = match.roll.humans.extract(before);
    if (!replica.empty() && replica.mapped()) {
        replica.mapped()->net_code = now;
        replica.mapped()->net_return();
        replica.key() = now;
        match.roll.humans.insert(std::move(replica));
    }
    if (match.runs()) meet_people();
}

void FightersPart::vanish(int peer) {
    if (BotSoldier* replica = match.roll.human(peer)) {
        replica->puppet_die(true);
        replica->net_code = 0;  // another person gets that number
    }
    match.roll.humans.erase(peer);
}

void FightersPart::free_number_of_host() {
    BotSoldier* last = match.roll.human(kHost);
    if (!last) return;
    last->puppet_die(true);
    const std::map<int, std::string>& names = net().match_settings.names;
    const auto seat =
        std::ranges::find(names, last->display_name, &std::pair<const int, std::string>::second);
    seat == names.end() || seat->first == kHost ? vanish(kHost) : renumber(kHost, seat->first);
}

void FightersPart::take_over(int) {
    for (const Ref<BotSoldier>& bot : match.roll.bots) {
        if (!bot) continue;
        bot->random_level();  // only the last host knew how good the bot was
        bot->net_take_over();
    }
}

bool FightersPart::others_live() const {
    return !may_return_.empty() || std::ranges::any_of(match.roll.humans, [](const auto& it) {
        return it.second && it.second->alive;
    });
}

void FightersPart::is_away(int peer, bool for_good) {
    if (BotSoldier* replica = match.roll.human(peer)) {
        if (replica->alive && !net().lost_hosts.contains(peer)) may_return_.insert(peer);
        replica->puppet_die(true);
    }
    if (for_good) may_return_.erase(peer), vanish(peer);
    if (!is_host() || !match.runs()) return;
    match.referee.is_away(peer);
    for_good ? send(PeerLeft{peer}) : send(PeerHeld{peer});
}

// --- where bots are ----------------------------------------------------------------------------------------

// A bot far from all players takes a step only now and then. Others see it move on between two of them.
void FightersPart::step(float dt) {
    if (!match.runs() || !is_host()) return;
    paces_.resize(match.roll.bots.size());
    for (size_t i = 0; i < paces_.size(); ++i) {
        const BotSoldier* bot = match.roll.bot(i);
        if (!bot) continue;
        Pace& it = paces_[i];
        it.since = bot->world_position() == it.at ? it.since + dt : 0;
        it.at = bot->world_position();
    }
}

BotRecord FightersPart::record_of(size_t index) const {
    constexpr float kLongest = 0.3f;  // [s] between two steps; after more the bot stands still
    const BotSoldier& bot = *match.roll.bot(index);
    Vec3 place = bot.world_position();
    if (index < paces_.size() && bot.alive && paces_[index].since < kLongest)
        place += bot.velocity * paces_[index].since;
    return {place, bot.rotation().y, net_flags(bot), WeaponData::wire_index(bot.in_hand())};
}

// --- 20 times a second -------------------------------------------------------------------------------------

void FightersPart::send_states(int64_t number) {
    if (!net().dedicated()) send_own(number);
    if (!is_host()) return tell_watching();
    see_own();
    send_bots(number);
    miss_silent();
}

void FightersPart::send_world() {
    const RoyaleView* royale = Mode::current().royale_view();
    if (const auto fire = Mode::current().storm(); royale && fire)
        match.endurance.sees_fire(*fire, royale->storm_dps);
}

void FightersPart::see_own() {
    for (const Ref<Fighter>& one : Mode::current().combatants)
        if (const int code = match.roll.code_of(one.get()); code < 0 || code == kHost)
            match.referee.saw(
                code, {one->world_position(), one->alive ? Referee::Stands::open : Referee::Stands::dead,
                       WeaponData::wire_index(one->weapon_id), false, eyes_of(*one, one->rotation().y)});
    for (size_t i = 0; i < match.roll.vehicles.size(); ++i)
        if (const VehicleBody* car = match.roll.vehicles[i].get(); car && car->net_owner == kHost)
            match.referee.saw(Referee::VEHICLES - int(i), {car->world_position()});
}

void FightersPart::tell_watching() {
    const auto& all = Mode::current().combatants;
    const auto watched = std::ranges::find_if(all, [](const auto& one) { return one && one->spectated; });
    const int whom = watched == all.end() ? 0 : match.roll.code_of(watched->get());
    if (std::exchange(told_watching_, whom) != whom) send(Watching{whom});
}

// Nobody shoots at people who cannot move, and the match does not wait for them. Their next state brings them back.
void FightersPart::miss_silent() {
    std::map<int, bool> missed;  // true: the game hangs
    for (const auto& [peer, who] : match.roll.humans) {
        if (!who || !who->alive) continue;
        const bool hangs = (silent_[peer] += kTurn) > HANGS;
        if (hangs || line().transport()->silence(peer) > SILENT) missed[peer] = hangs;
    }
    for (const auto& [peer, hangs] : missed) {
        silent_.erase(peer);
        match.is_away(peer, false);
        if (hangs) may_return_.erase(peer);
    }
}

// A player without a living replica here may watch anybody, and hears everything.
bool FightersPart::matters(Vec3 where, int peer, int key, int64_t number) const {
    const BotSoldier* there = match.roll.human(peer);
    if (!there || !there->alive || glm::distance(there->world_position(), where) <= NEAR) return true;
    return (key + number) % FAR_EVERY == 0;
}

// The vehicle on which the player stands, or has jumped and is still above it.
const VehicleBody* FightersPart::ridden_by(const Fighter& who) {
    if (who.is_on_floor() || who.vehicle || who.is_skydiving())
        stood_on_ = who.vehicle ? nullptr : dynamic_cast<VehicleBody*>(who.floor());
    if (!stood_on_) return nullptr;
    constexpr float kHighest = 5;  // [m]; higher up on a rope, say
    const Vec3 spot = glm::abs(stood_on_->world().inverse()(who.world_position()));
    const Vec3 half = stood_on_->fit.box / 2.0f + who.radius();
    return spot.x < half.x && spot.y < kHighest && spot.z < half.z ? stood_on_.get() : nullptr;
}

void FightersPart::send_own(int64_t number) {
    const Fighter* me = Fighter::local();
    if (!me) return;
    HumanState state{.count = uint8_t(number),
                     .pos = me->world_position(),
                     .yaw = std::remainder(me->rotation().y, 2 * kPi),
                     .pitch = std::clamp(round_i(me->aim_pitch / HumanState::PITCH_STEP), -127, 127),
                     .flags = net_flags(*me),
                     .weapon = WeaponData::wire_index(me->weapon_id)};
    if (const VehicleBody* car = ridden_by(*me); car && car->net_id >= 0)
        state.rides = car->net_id, state.spot = car->world().inverse()(state.pos);
    if (!is_host()) return send(state);  // the host passes it on
    for (const auto& [peer, name] : net().players)
        if (peer != kHost && matters(state.pos, peer, peer, number)) send(state, peer);
}

void FightersPart::send_bots(int64_t number) {
    const auto& bots = match.roll.bots;
    if (bots.empty()) return;
    const float step = step_of_map();
    if (!some_are_far()) {
        BotSnap all{uint8_t(number), {}};
        for (size_t i = 0; i < bots.size(); ++i)
            (bots[i] ? record_of(i) : BotRecord{}).write(all.records, step);
        return send(std::move(all));
    }
    for (const auto& [peer, name] : net().players) {
        if (peer == kHost) continue;
        BotSnapParte part{uint8_t(number), {}};
        for (size_t i = 0; i < bots.size(); ++i) {
            if (!bots[i] || !matters(bots[i]->world_position(), peer, int(i), number)) continue;
            part.records.push_back(std::byte(i & 255));
            part.records.push_back(std::byte(i >> 8));
            record_of(i).write(part.records, step);
        }
        if (!part.records.empty()) send(std::move(part), peer);
    }
}

}  // namespace game
