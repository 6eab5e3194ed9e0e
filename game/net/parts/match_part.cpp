#include "game/net/parts/match_part.h"

#include "game/core/tables/weapon_data.h"
#include "game/match/deathmatch/gun_game.h"
#include "game/net/parts/match_messages.h"
#include "game/shared/game_map.h"

namespace game {
namespace {

MatchClock clock_now() {
    const DuelView* duel = Mode::current().duel_view();
    return {Mode::current().match_time, duel ? duel->time_left : 0};
}

Vec3 sendable(Vec3 place) { return somewhere(place) ? place : Vec3(0); }

ModeEvents& events() { return ModeEvents::current(); }

}  // namespace

void MatchPart::enter() {
    take<TdmWorld>([](const TdmWorld& it, int) { events().match_clock({it.time, it.time_left}); });
    take<TdmEnd>([this](const TdmEnd& it, int) {
        repeat([&] { events().match_ended(match.roll.node_of(it.champion)); });
    });
    take<YouWin>([this](const YouWin&, int) { repeat([&] { events().match_ended(Fighter::local()); }); });
    take<RoyaleWorld>([](const RoyaleWorld& it, int) { events().royale_clock(it.clock); });
    take<ResurgeClosed>([this](const ResurgeClosed&, int) { repeat([&] { events().resurge_closed(); }); });
    take<GgLevel>([this](const GgLevel& it, int) {
        if (Fighter* who = match.roll.node_of(it.who))
            repeat([&] { events().gg_level({*who, it.lvl, it.n}); });
    });
    take_bomb_rounds();
}

void MatchPart::match_loads() {
    ladder_.clear();
    champion_ = nullptr, winner_ = 0;
    tell(events().match_ended, [this](Fighter* champion) {
        champion_ = champion;
        for (const auto& [peer, who] : match.roll.humans) tell_end(peer);
    });
    events().gg_level.connect(*this, [this](const GunGameLevel& it) {
        const int who = match.roll.code_of(&it.who);
        ladder_[who] = {it.lvl, it.n};
        if (!match.runs() || !is_host()) return;
        match.referee.arms(who, WeaponData::wire_index(GunGame::weapon_of({it.lvl})));
        send(GgLevel{who, it.lvl, it.n});
    });
    tell(events().resurge_closed, [this] {
        if (is_host()) send(ResurgeClosed{});
    });
    tell_bomb_rounds();
}

// The winner of a battle royale is told by a message of its own.
void MatchPart::tell_end(int whom) {
    if (!is_host()) return;
    const int champion = match.roll.code_of(champion_.get());
    if (Mode::current().bomb_view())
        send(BombMatchEnd{winner_}, whom);
    else if (Mode::current().royale_view() && whom == champion)
        send(YouWin{}, whom);
    else
        send(TdmEnd{champion}, whom);
}

// --- how far it is -----------------------------------------------------------------------------------------

void MatchPart::write(WorldData& world, int whom) {
    const MatchClock clock = clock_now();
    world.time = clock.match_time;
    world.time_left = clock.time_left;
    if (const RoyaleView* royale = Mode::current().royale_view()) write_planes(world, *royale, whom);
}

void MatchPart::write_planes(WorldData& world, const RoyaleView& royale, int whom) const {
    const float length = 2 * GameMap::current().half;
    for (const RoyaleView::Flight& it : royale.planes) {
        const Vec3 start = it.pos - it.dir * royale.plane_travel;
        world.planes.push_back({start, it.dir, start + it.dir * length});
    }
    world.plane_travel = royale.plane_travel;
    world.loot_zone = royale.loot_zone.pos, world.loot_zone_r = royale.loot_zone.r;
    world.my_plane = net().match_settings.plane_of(whom);
}

void MatchPart::apply(const WorldData& world) {
    const MatchClock clock{world.time, world.time_left};
    if (Mode::current().state != Mode::State::LOADING) return events().match_clock(clock);
    ClientStart start;
    start.clock = clock;
    for (const WorldData::Flight& it : world.planes) start.planes.push_back({it.start, it.dir});
    start.my_plane = world.my_plane;
    start.plane_travel = world.plane_travel;
    start.loot_zone = {world.loot_zone, world.loot_zone_r};
    events().client_start(start);
}

void MatchPart::tell_late(int whom) {
    for (const auto& [who, rung] : ladder_) send(GgLevel{who, rung.lvl, rung.n}, whom);
    const RoyaleView* royale = Mode::current().royale_view();
    if (royale && royale->resurgence && !royale->resurge_open) send(ResurgeClosed{}, whom);
    const BombView* bomb = Mode::current().bomb_view();
    if (bomb && bomb->round_no > 0)
        send(BombSync{*bomb, bomb->bomb_state, bomb->bomb_site, sendable(bomb->bomb_pos),
                      match.roll.code_of(bomb->bomb_carrier.get())},
             whom);
    if (Mode::current().state == Mode::State::ENDED) tell_end(whom);  // that machine would play on alone
}

void MatchPart::renumber(int before, int now) {
    ladder_.erase(now);
    if (auto rung = ladder_.extract(before); !rung.empty()) {
        rung.key() = now;
        ladder_.insert(std::move(rung));
    }
}

void MatchPart::send_world() {
    if (Mode::current().duel_view()) {
        const MatchClock clock = clock_now();
        send(TdmWorld{clock.match_time, clock.time_left});
    }
    if (const BombView* bomb = Mode::current().bomb_view()) send(BombWorld{*bomb});
    if (const RoyaleView* royale = Mode::current().royale_view()) send(RoyaleWorld{*royale});
}

// --- bomb rounds -------------------------------------------------------------------------------------------

void MatchPart::take_bomb_rounds() {
    take<BombWorld>([](const BombWorld& it, int) { events().bomb_clock(it.clock); });
    take<RoundBegins>([this](const RoundBegins& it, int) {
        BombRound round{it.round, it.attackers, it.halftime, match.roll.node_of(it.carrier)};
        if (it.spawn != Vec3(0)) round.places = {{Fighter::local(), it.spawn}};
        repeat([&] { events().bomb_round(round); });
    });
    take<PhaseBegins>([this](const PhaseBegins& it, int) {
        repeat([&] { events().bomb_phase({it.phase, it.time}); });
    });
    take<RoundEnds>([this](const RoundEnds& it, int) {
        repeat([&] {
            events().bomb_round_end(
                {it.winner, it.reason, {it.reward[0], it.reward[1]}, {it.score[0], it.score[1]}});
        });
    });
    take<BombMatchEnd>(
        [this](const BombMatchEnd& it, int) { repeat([&] { events().bomb_match_end(it.winner); }); });
    take<ChargeEvent>([this](const ChargeEvent& it, int) {
        repeat([&] { events().bomb_event({it.kind, it.pos, match.roll.node_of(it.who), it.site}); });
    });
    take<BombSync>([this](const BombSync& it, int) {
        BombView now;
        static_cast<BombClock&>(now) = it.clock;
        now.bomb_state = it.state;
        now.bomb_site = it.site;
        now.bomb_pos = it.pos;
        now.bomb_carrier = match.roll.node_of(it.carrier);
        repeat([&] { events().bomb_joined(now); });
    });
}

void MatchPart::tell_bomb_rounds() {
    tell(events().bomb_round, [this](const BombRound& it) { tell_round(it); });
    tell(events().bomb_phase, [this](const BombPhase& it) {
        if (is_host()) send(PhaseBegins{std::string(it.phase), it.time});
    });
    tell(events().bomb_round_end, [this](const BombRoundEnd& it) {
        if (is_host())
            send(RoundEnds{
                it.winner, std::string(it.reason), {it.reward[0], it.reward[1]}, {it.score[0], it.score[1]}});
    });
    tell(events().bomb_match_end, [this](int winner) {
        winner_ = winner;
        if (is_host()) send(BombMatchEnd{winner});
    });
    tell(events().bomb_event, [this](const BombEvent& it) {
        if (is_host())
            send(ChargeEvent{std::string(it.kind), sendable(it.pos), match.roll.code_of(it.who),
                             std::string(it.site)});
    });
}

void MatchPart::tell_round(const BombRound& round) {
    if (!is_host()) return;
    for (const auto& [peer, who] : match.roll.humans) {
        match.referee.sends(peer);
        RoundBegins it{round.round, round.attackers, Vec3(0), round.halftime,
                       match.roll.code_of(round.carrier)};
        for (const BombRound::Place& place : round.places)
            if (place.who == who.get()) it.spawn = place.pos;
        send(it, peer);
    }
}

}  // namespace game
