#include "game/net/parts/requests_part.h"

#include "game/battle_royale/returns.h"
#include "game/core/career/battle_pass.h"
#include "game/net/parts/fights_messages.h"
#include "game/net/parts/requests_messages.h"
#include "game/net/parts/vehicles_messages.h"
#include "game/shared/mode.h"
#include "game/shared/mode_events.h"
#include "game/shared/world_items.h"

namespace game {

// --- a client asks -----------------------------------------------------------------------------------------

void RequestsPart::match_loads() {
    dead_.clear();
    out_.clear();
    untold_.reset();
    let_go_.clear();
    if (net().is_client()) Host::make_current();
    remember_who_is_out();
}

void RequestsPart::want_loot(Fighter&, WorldItem& item) { send(WantLoot{item.net_id}); }
void RequestsPart::drop_item(Fighter&, const LootItem& item, Vec3 place) {
    let_go_.push_back({item, place});
    tell_let_go();
}
void RequestsPart::want_chest(Fighter&, ChestBody& chest) { send(WantChest{chest.net_id}); }
void RequestsPart::want_vehicle(Fighter& who, VehicleBody& car) {
    if (car.net_id < 0) return;
    car.reserved_by = &who;  // so that this player only gets a seat that was asked for
    send(WantVehicle{car.net_id, BattlePass::vehicle_paint(car.kind)});
}
void RequestsPart::want_plant(Fighter&, Vec3 place) { send(WantPlant{place}); }
void RequestsPart::want_defuse(Fighter&) { send(WantDefuse{}); }

void RequestsPart::report_death(Fighter&, const Death& death) {
    untold_ = DeathReport{match.roll.code_of(death.killer),
                          death.headshot,
                          std::string(death.weapon),
                          {death.drops.begin(), death.drops.end()},
                          death.comes_back};
    tell_death();
}

void RequestsPart::tell_let_go() {
    if (let_go_.empty() || !match.tells() || is_host()) return;  // a new host lays them down by itself
    for (DropRequest& it : std::exchange(let_go_, {})) send(std::move(it));
    net().kit_changed();
}

void RequestsPart::tell_death() {
    if (untold_ && match.tells()) send(*std::exchange(untold_, {}));
}

// --- the host answers --------------------------------------------------------------------------------------

void RequestsPart::enter() {
    const auto there = [this](int peer) {
        return match.referee.may_act(peer) ? match.roll.human(peer) : nullptr;
    };
    take<WantLoot>([this](const WantLoot& it, int from) {
        BotSoldier* who = match.roll.human(from);
        auto* item = Things::current().find<WorldItem>(it.id);
        if (who && item && match.referee.may_take(from, *item)) Host::current().want_loot(*who, *item);
    });
    take<WantChest>([this](const WantChest& it, int from) {
        BotSoldier* who = match.roll.human(from);
        auto* chest = Things::current().find<ChestBody>(it.id);
        if (who && chest && match.referee.may_take(from, *chest)) Host::current().want_chest(*who, *chest);
    });
    take<DropRequest>([this](const DropRequest& it, int from) {
        BotSoldier* who = match.roll.human(from);
        // The player may be far from there by now: the mode then lays it at the player's feet, or it would be lost.
        LootItem item = it.item;
        item.largado |= item.type == "weapon";  // or a changed client's empty guns would come back loaded
        if (who && (who->alive || died_just_now(from))) Host::current().drop_item(*who, item, it.pos);
    });
    take<WantPlant>([there](const WantPlant& it, int from) {
        if (BotSoldier* who = there(from)) Host::current().want_plant(*who, it.pos);
    });
    take<WantDefuse>([there](const WantDefuse&, int from) {
        if (BotSoldier* who = there(from)) Host::current().want_defuse(*who);
    });
    take<DeathReport>([this](const DeathReport& it, int from) { take_death(it, from, true); });
}

bool RequestsPart::take_death(const DeathReport& it, int of, bool told) {
    BotSoldier* victim = match.roll.human(of);
    if (!victim) return false;
    Dead& dead = dead_.try_emplace(of, Dead{Mode::current().match_time}).first->second;
    if (std::exchange(dead.reported, true)) return false;
    // Otherwise players could give kills to their friends.
    const int killer = match.referee.may_have_killed(it.killer, of) ? it.killer : 0;
    told ? match.referee.has_died(of) : match.referee.hides(of);
    match.endurance.has_died(of);
    Host::current().report_death(*victim, {match.roll.node_of(killer),
                                           it.headshot,
                                           known_cause(it.weapon),
                                           {it.drops.begin(), it.drops.end()},
                                           it.comes_back});
    return true;
}

// A changed client may go on all the same.
void RequestsPart::remember_who_is_out() {
    ModeEvents::current().killed.connect(*this, [this](const Kill& it) {
        const int who = match.roll.code_of(&it.victim);
        if (!is_host() || !Mode::current().royale_view()) return;
        if (!it.comes_back) out_.insert(who);
        if (const auto dead = dead_.find(who); dead != dead_.end()) dead->second.comes_back = it.comes_back;
    });
}

bool RequestsPart::somebody_returns() const {
    constexpr float kMost = Returns::RES_WAIT + Returns::RES_PUPPET_GRACE;
    return std::ranges::any_of(dead_, [](const auto& it) {
        return it.second.comes_back && Mode::current().match_time - it.second.since < kMost;
    });
}

void RequestsPart::renumber(int before, int now) {
    if (out_.erase(before)) out_.insert(now);
    if (auto dead = dead_.extract(before); !dead.empty()) {
        dead.key() = now;
        dead_.insert(std::move(dead));
    }
}

// A player who closes the game while falling has no second life in the kept record.
void RequestsPart::write(WorldData& world, int whom) {
    const auto dead = dead_.find(whom);
    if (dead != dead_.end() && dead->second.reported) world.away.push_back(whom);
}

bool RequestsPart::died_just_now(int peer) const {
    const auto it = dead_.find(peer);
    return it != dead_.end() && Mode::current().match_time - it->second.since < LAST_WILL;
}

void RequestsPart::send_states(int64_t) {
    if (!is_host()) return tell_let_go(), tell_death();
    if (Fighter* me = Fighter::local())  // that player was a client then
        for (const DropRequest& it : std::exchange(let_go_, {}))
            Host::current().drop_item(*me, it.item, it.pos);
    for (const auto& [peer, who] : match.roll.humans)
        if (who && who->alive)
            dead_.erase(peer);
        else
            dead_.try_emplace(peer, Dead{Mode::current().match_time});
}

}  // namespace game
