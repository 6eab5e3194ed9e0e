/*
 * Carries shots, throws, hits and deaths between the machines of a match. What happens to fighters
 * run here goes out as messages, and what arrives is played on replicas or applied to the fighters
 * run here. A hit on a replica leaves through pass_on, becomes damage on the victim's machine in
 * take_hit or take_bot_hit, and its effect goes back to the shooter through tell_of_hit. On the
 * host, the referee and the endurance count judge what clients claim. Codes above zero are people,
 * codes below zero are bots, and bot i has code -i - 1.
 */
#include "game/net/parts/fights_part.h"

#include <algorithm>

#include "game/bots/bot.h"
#include "game/core/tables/weapon_data.h"
#include "game/player/player.h"
#include "game/shared/hud_calls.h"
#include "game/shared/kits.h"
#include "game/shared/mode_events.h"
#include "game/shared/mode_views.h"
#include "game/vehicles/vehicle.h"
#include "game/weapons/combat.h"
#include "game/weapons/grenade.h"

namespace game {
namespace {

// A hit message brings a zone and no point, so the point is worked out from where the victim
// stands on this machine. Both callers make sure that the victim is alive first.
Vec3 hit_point(const Fighter& victim, Zone zone) {
    return zone == Zone::cabeca ? victim.eye_point() : *victim.get_aim_point();
}

}  // namespace

void FightsPart::enter() {
    // Hits between two clients pass through the host, which has seen both of them.
    line().check<HitPerson>(*this, [this](const HitPerson& it, int from, int to) {
        const BotSoldier* victim = match.roll.human(to);
        const Fighter* struck = to == kHost ? Fighter::local() : victim;
        if (!match.runs() || !struck || !may_name(from, it.attacker)) return false;
        // An empty result from weigh makes the check answer false. It must run before count, which
        // needs the zone and the damage that weigh gives back.
        const std::optional<Damage> damage = weigh(from, *struck, to, it.amount, it.damage);
        if (damage && victim) count(*victim, it.amount, damage->force_zone, from, *damage);
        return damage.has_value();
    });
    line().check<GrenadeThrown>(*this, [this](const GrenadeThrown& it, int from, int) {
        BotSoldier* thrower = match.roll.human(from);
        // The thrower must be the sender's own player, so a client cannot throw in the name of a
        // bot or of someone else. The kit is asked last, once the referee has agreed, so a refused
        // throw never reaches lets_go.
        return match.runs() && thrower && it.thrower == from &&
               match.referee.may_throw(from, it.kind, it.from, it.velocity) &&
               Kits::current().lets_go(*thrower, {.type = it.kind, .n = 1});
    });
    take<HumanShot>([this](const HumanShot& it, int from) {
        if (BotSoldier* who = match.roll.human(from)) who->puppet_fire(it.ends);
    });
    take<BotShots>([this](const BotShots& it, int) {
        // Bots and ends are paired by index. A bot whose shot had several ends stands in the list
        // once for each, and fires its puppet that many times.
        for (size_t i = 0; i < it.bots.size(); ++i)
            if (BotSoldier* who = match.roll.bot(size_t(it.bots[i]))) who->puppet_fire({&it.ends[i], 1});
    });
    take<GrenadeThrown>([this](const GrenadeThrown& it, int from) { take_grenade(it, from); });
    take<HitPerson>([this](const HitPerson& it, int from) { take_hit(it, from); });
    take<HitBot>([this](const HitBot& it, int from) { take_bot_hit(it, from); });
    take<ArmorBroke>([](const ArmorBroke&, int) { HudCalls::current().armor_break(); });
    take<ArmorBrokePeer>([](const ArmorBrokePeer&, int) { HudCalls::current().armor_break(); });
    take<EnemyDowned>([](const EnemyDowned&, int) { HudCalls::current().enemy_downed(); });
    take<Killed>([this](const Killed& it, int) { take_kill(it); });
}

void FightsPart::match_loads() {
    // Shots still waiting belong to bots of the match before. Sent now, their indices would point
    // at the bots of the new one.
    shots_ = {};
    Events& events = Events::current();
    tell(events.shot, [this](const Shot& it) { tell_shot(it); });
    tell(events.thrown, [this](const Throw& it) {
        // Replicas throw here too, when take_grenade shows them. Without this test their throws
        // would be told a second time by a machine that does not run them.
        if (net().owns(it.thrower))
            send(GrenadeThrown{match.roll.code_of(&it.thrower), std::string(it.kind), it.from, it.velocity,
                               it.cook});
    });
    constexpr int kForReferee = 1;  // the other subscription tells clients
    const auto seen = [this](const Throw& it) {
        if (is_host()) match.referee.throws(match.roll.code_of(&it.thrower));
    };
    events.thrown.connect(*this, seen, kForReferee);
    events.blast.connect(*this, [this](const Blast& it) {
        if (is_host()) match.referee.goes_off(match.roll.code_of(it.by), it.at, it.reach, it.burns);
    });
    tell(events.armor_broken, [this](const Hurt& it) { tell_of_hit(it, false); });
    tell(events.downed, [this](const Hurt& it) { tell_of_hit(it, true); });
    tell(ModeEvents::current().killed, [this](const Kill& it) {
        if (!is_host()) return;
        // Killed carries its count of the living in the range 0 to 200, so a negative count goes
        // out as 0.
        send(Killed{match.roll.code_of(it.killer), match.roll.code_of(&it.victim), it.headshot,
                    std::string(it.weapon), std::max(it.left, 0), it.comes_back});
    });
}

// --- shots and grenades ------------------------------------------------------------------------------------

void FightsPart::tell_shot(const Shot& shot) {
    if (!net().owns(shot.shooter)) return;
    // The own player's shot leaves at once. Those of bots wait in shots_ until send_states.
    if (&shot.shooter == Fighter::local()) return send(HumanShot{{shot.ends.begin(), shot.ends.end()}});
    const int code = match.roll.code_of(&shot.shooter);
    // Each end takes one entry, so a bot's shot with 8 ends uses 8 of the 80. Ends beyond that are
    // dropped, which costs the clients a visible shot but no damage, since hits travel apart. Code
    // -3 is sent as bot 2.
    for (Vec3 end : shot.ends)
        if (code < 0 && shots_.bots.size() < BotShots::MOST)
            shots_.bots.push_back(-code - 1), shots_.ends.push_back(end);
}

void FightsPart::send_states(int64_t) {
    // The exchange hands over the full lists and leaves empty ones behind, so no shot is sent
    // twice.
    if (!shots_.bots.empty()) send(std::exchange(shots_, {}));
}

void FightsPart::take_grenade(const GrenadeThrown& it, int from) {
    Fighter* thrower = match.roll.node_of(it.thrower);
    if (!thrower || !may_name(from, it.thrower)) return;
    // While people buy nobody throws: it was on its way when the round before ended.
    if (const BombView* bomb = Mode::current().bomb_view(); bomb && bomb->phase == "compra") return;
    repeat([&] {
        if (it.kind == "rocket") {
            // Written as a negation so that a direction that is not a number is turned away along
            // with a zero one: every comparison with NaN is false.
            if (!(glm::length(it.velocity) > 0)) return;
            if (auto* shown = dynamic_cast<Replica*>(thrower)) shown->puppet_fire({});  // its sound and flash
            Grenade::rocket(*thrower, it.from, it.velocity);
        } else if (WeaponData::GRENADES.has(it.kind)) {
            Grenade& thrown = Grenade::throw_from(*thrower, it.kind, it.from, it.velocity, it.cook);
            if (const auto* shown = dynamic_cast<const Bot*>(thrower)) thrown.add_trail(shown->look_nade);
        }
    });
}

// --- hits --------------------------------------------------------------------------------------------------

void FightsPart::pass_on(const Replica& victim, Vec3 feet, float amount, Zone zone, Object* attacker,
                         const Damage& damage) {
    const int code = match.roll.code_of(attacker);
    const auto* by = dynamic_cast<const Placed*>(attacker);
    const SentDamage reduced(damage, zone);
    // A hit dealt on the host is counted here. One that a client deals to another person is
    // counted by the check set up in enter.
    if (is_host()) match.referee.hit(code, victim.net_code), count(victim, amount, zone, code, damage);
    // A person's hit goes straight to that person's machine, with the victim's feet standing in
    // where the attacker has no position. A client sends a bot's hit to the host, code -4 as bot
    // 3. On the host a bot's hit sends nothing.
    if (victim.net_code > 0)
        send(HitPerson{amount, code, reduced, by ? by->world_position() : feet}, victim.net_code);
    else if (!is_host())
        send(HitBot{-victim.net_code - 1, amount, code, reduced});
}

// So that no player bears more hits than anybody can.
void FightsPart::count(const Replica& victim, float amount, Zone zone, int by, const Damage& damage) {
    const auto* who = dynamic_cast<const Fighter*>(&victim);
    // Bots have negative codes and are left out, as are the dead and the shielded. What is counted
    // is the total from split_damage, not the raw amount.
    if (victim.net_code > 0 && who && who->alive && !who->is_shielded())
        match.endurance.hit(victim.net_code,
                            Combat::split_damage(amount, zone, damage, 0, who->max_health).total, by);
}

// No bullet or blade hurts one's own side. Whoever strikes is protected no longer, though no shot was told.
std::optional<Damage> FightsPart::weigh(int from, const Fighter& victim, int code, float amount,
                                        const SentDamage& sent) {
    BotSoldier* by = match.roll.human(from);
    if (!by || is_ally(*by, victim)) return {};
    const std::optional<Damage> damage =
        match.referee.weigh(from, sent, amount, {victim.world_position(), code});
    // Changes the attacker only once the referee has accepted the hit, so a refused claim leaves
    // the spawn shield up.
    if (damage) by->last_shot_time = by->time, by->drop_spawn_shield();
    return damage;
}

void FightsPart::take_hit(const HitPerson& it, int from) {
    auto* me = dynamic_cast<Player*>(Fighter::local());
    if (!me || !me->alive || !may_name(from, it.attacker)) return;
    // The host's damage is taken as sent. Another client's goes through believed, which may give
    // nothing, and then the hit is dropped.
    const std::optional<Damage> damage = from == kHost ? it.damage : believed(it.damage, it.amount, from);
    if (!damage) return;
    Fighter* attacker = match.roll.node_of(it.attacker);
    me->take_damage(it.amount, hit_point(*me, damage->force_zone), attacker, *damage);
    // With no attacker known here, the place sent along tells where the hit came from. It is set
    // after take_damage, so that call cannot overwrite it.
    if (!attacker) me->last_hit_from = it.from, me->last_hit_time = me->time;
}

void FightsPart::take_bot_hit(const HitBot& it, int from) {
    BotSoldier* bot = match.roll.bot(size_t(it.bot));
    if (!bot || !bot->alive || !may_name(from, it.attacker)) return;
    // The damage that weigh returns is the one applied below, its zone included, not the one the
    // client sent.
    const std::optional<Damage> damage = weigh(from, *bot, bot->net_code, it.amount, it.damage);
    if (!damage) return;
    bot->take_damage(it.amount, hit_point(*bot, damage->force_zone), match.roll.node_of(it.attacker),
                     *damage);
}

// The shooter's machine is told what the hit did.
void FightsPart::tell_of_hit(const Hurt& hit, bool downed) {
    const int code = match.roll.code_of(hit.by);
    // Bots and the storm have no machine to tell, and the local player needs no message. Only the
    // victim's owner answers: if person 3 hits person 5, machine 5 tells 3, and machine 3 stays
    // silent about its replica of 5.
    if (code <= 0 || hit.by == Fighter::local() || !net().owns(hit.victim)) return;
    if (downed)
        send(EnemyDowned{}, code);
    else if (is_host())
        send(ArmorBroke{}, code);
    else
        send(ArmorBrokePeer{}, code);
}

// --- deaths ------------------------------------------------------------------------------------------------

void FightsPart::take_kill(const Killed& it) {
    Fighter* victim = match.roll.node_of(it.victim);
    if (!victim) return;
    // The host has counted this player as dead, and would not hear of it any more.
    if (victim == Fighter::local() && victim->alive && Mode::current().royale_view() && !it.comes_back) {
        Damage last;
        last.name = it.weapon, last.storm = true;
        // Goes through take_damage like any hit, with ten times the largest amount a HitPerson may
        // carry, so the player dies by the usual path.
        victim->take_damage(1e6f, victim->world_position(), match.roll.node_of(it.killer), last);
    }
    // A replica falls before the event below is raised, so listeners find it already dead.
    if (auto* replica = dynamic_cast<Replica*>(victim)) replica->puppet_die(false);
    repeat([&] {
        // The killer may be null here, when nobody did it or the code is unknown on this machine.
        // The subscription in match_loads hears this event too, but returns at once on a client.
        ModeEvents::current().killed({.killer = match.roll.node_of(it.killer),
                                      .victim = *victim,
                                      .headshot = it.headshot,
                                      .weapon = it.weapon,
                                      .comes_back = it.comes_back,
                                      .left = it.alive});
    });
}

}  // namespace game
