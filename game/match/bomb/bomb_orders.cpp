// How plans change in a round, and the bots' hands at the charge.
#include "game/bots/bot_numbers.h"
#include "game/match/bomb/bomb_mode.h"
#include "game/match/bomb/bomb_tactics.h"

namespace game {
namespace {

float way_to(const Fighter& who, Vec3 place) { return glm::distance(who.world_position(), place); }

}  // namespace

void BombTactics::play(float dt) {
    const std::string& phase = mode_.round().phase;
    if (phase != "jogo" && phase != "plantada") return;
    for (BotSoldier* bot : mode_.own_bots()) {
        if (!bot->alive) continue;
        if (phase == "jogo" && mode_.is_attacker(*bot))
            attack(*bot, dt);
        else if (phase == "jogo")
            keep_watch(*bot);
        else if (phase == "plantada" && mode_.is_attacker(*bot))
            _hear_defuse(*bot);
        else if (phase == "plantada")
            defend_late(*bot, dt);
    }
    if (phase == "jogo") rotate_defenders();
}

// --- the attack --------------------------------------------------------------------------------------------

void BombTactics::attack(BotSoldier& bot, float dt) {
    constexpr float kArrived = 5, kThrow = 26, kStands = 1.5f;  // [m], [m], [m/s]
    const auto found = _plans.find(bot.id());
    if (found == _plans.end()) return;
    Plan& plan = found->second;
    if (plan.on_way() && way_to(bot, mode_.plan().waypoints.at(plan.route[plan.stage])) < kArrived) {
        ++plan.stage;
        bot._back_to_objective();
    }
    if (mode_.can_plant(bot) && !bot.target() && glm::length(bot.velocity) < kStands)
        return _bot_progress(bot, "armar", dt, BombRules::PLANT_TIME);
    _bot_action.erase(bot.id());

    const BombView& round = mode_.round();
    if (round.bomb_state == "chao" && !_bomb_smoked && way_to(bot, round.bomb_pos) < kThrow &&
        closest_attacker() == &bot && somewhere(_bomb_danger()))
        _bomb_smoked = bot.smoke_at(round.bomb_pos);
}

void BombTactics::_bot_progress(BotSoldier& bot, std::string_view kind, float dt, float total) {
    Work& work = _bot_action[bot.id()];
    if (work.kind != kind) work = {kind};
    work.t += dt;
    bot.work(0.25f);
    if (work.t < total - kCountdownEnd) return;
    _bot_action.erase(bot.id());
    if (kind == "armar")
        mode_.plant_bomb(bot, bot.world_position());
    else
        mode_.defuse_bomb(bot);
}

// Attackers who lose two of their team at a site try the other, once.
void BombTactics::switch_site(float now) {
    constexpr float kLately = 25, kNear = 32, kTimeLeft = 45;  // [s], [m], [s]
    if (_switched || mode_.alive_on(mode_.attackers()) < 2 || mode_.round().phase_t < kTimeLeft) return;
    const auto lost = std::ranges::count_if(_deaths, [&](const Death& it) {
        return it.team == mode_.attackers() && now - it.t < kLately &&
               glm::distance(it.at, center(_target_site)) < kNear;
    });
    if (lost < 2) return;
    _switched = true;
    _target_site = other_site(_target_site);
    const Fighter* me = Fighter::local();
    if (me && mode_.is_attacker(*me))
        mode_._feed_message("Seu time vai trocar para o bombsite " + _target_site + "!", {1, 0.85f, 0.4f});
    for (BotSoldier* bot : mode_.own_bots()) {
        if (!bot->alive || !mode_.is_attacker(*bot)) continue;
        _plans[bot->id()] = {_target_site};
        bot->_back_to_objective();
    }
}

// --- the defence -------------------------------------------------------------------------------------------

// The bot looks where attackers come from.
void BombTactics::keep_watch(BotSoldier& bot) const {
    constexpr float kQuiet = 6, kThere = 2.5f;  // [s], [m]
    const auto plan = _plans.find(bot.id());
    if (plan == _plans.end() || !somewhere(plan->second.watch)) return;
    if (bot.target() || bot.since_threat() < kQuiet || bot.since_damage < kQuiet) return;
    if (way_to(bot, plan->second.spot) < kThere) bot.alert(plan->second.watch);
}

void BombTactics::send(BotSoldier& bot, const std::string& site) {
    Plan plan{.site = site};
    post(plan, site);
    _plans[bot.id()] = plan;
    bot._back_to_objective();
}

// Two attackers on a site draw most of the defence, once.
void BombTactics::rotate_defenders() {
    constexpr double kShare = 0.75;
    if (_rotated) return;
    for (const std::string site : {"A", "B"}) {
        const auto there = std::ranges::count_if(mode_.combatants, [&](const Ref<Fighter>& one) {
            return one && one->alive && mode_.is_attacker(*one) &&
                   mode_.map->site_at(one->world_position()) == site;
        });
        if (there < 2) continue;
        _rotated = true;
        if (holds(site).empty()) return;
        for (BotSoldier* bot : mode_.own_bots())
            if (bot->alive && !mode_.is_attacker(*bot) && Game::current().fx_rng.real() < kShare)
                send(*bot, site);
        return;
    }
}

void BombTactics::reinforce(const std::string& site) {
    int sent = 0;
    if (holds(site).empty()) return;
    for (BotSoldier* bot : mode_.own_bots())
        if (sent < 2 && bot->alive && !mode_.is_attacker(*bot) && site_of(*bot) != site)
            send(*bot, site), ++sent;
}

// --- a death -----------------------------------------------------------------------------------------------

void BombTactics::_team_learns(const Kill& kill) {
    constexpr float kHeard = 40;  // [m]
    const BombView& round = mode_.round();
    if (round.phase != "jogo" && round.phase != "plantada") return;
    auto* killer = dynamic_cast<Fighter*>(kill.killer);
    const Vec3 at = kill.victim.world_position();
    const Vec3 from = killer && killer != &kill.victim ? killer->world_position() : at;
    _deaths.push_back({from, at, round.round_elapsed, kill.victim.team, killer});
    for (BotSoldier* bot : mode_.own_bots())
        if (bot->alive && bot->team == kill.victim.team && way_to(*bot, at) < kHeard) bot->alert(from);
    if (round.phase != "jogo") return;
    if (mode_.is_attacker(kill.victim)) {
        switch_site(round.round_elapsed);
    } else if (const std::string site(mode_.map->site_at(at)); !site.empty()) {
        reinforce(site);
    }
}

// --- a lying charge ----------------------------------------------------------------------------------------

void BombTactics::charge_fell() {
    constexpr float kHeard = 35;  // [m]
    _bomb_smoked = false;
    for (BotSoldier* bot : mode_.own_bots())
        if (bot->alive && !mode_.is_attacker(*bot) && way_to(*bot, mode_.round().bomb_pos) < kHeard)
            bot->alert(mode_.round().bomb_pos);
}

BotSoldier* BombTactics::closest_attacker() const {
    BotSoldier* best = nullptr;
    float least = kInfinity;
    for (BotSoldier* bot : mode_.own_bots()) {
        if (!bot->alive || !mode_.is_attacker(*bot)) continue;
        const float way = way_to(*bot, mode_.round().bomb_pos);
        if (way < least) least = way, best = bot;
    }
    return best;
}

Vec3 BombTactics::_bomb_danger() const {
    constexpr float kLately = 12, kNear = 6;  // [s], [m]
    for (auto it = _deaths.rbegin(); it != _deaths.rend(); ++it) {
        if (mode_.round().round_elapsed - it->t > kLately) break;
        if (it->killer && it->killer->alive && glm::distance(it->at, mode_.round().bomb_pos) < kNear)
            return it->killer->world_position();
    }
    return kNowhere;
}

// --- a burning fuse ----------------------------------------------------------------------------------------

void BombTactics::charge_planted() {
    _plans.clear();
    _bot_action.clear();
    _plan_bots();
    for (BotSoldier* bot : mode_.own_bots())
        if (bot->alive) bot->_back_to_objective();
}

float BombTactics::_defuse_need(const Fighter& bot) const {
    return mode_.purse(bot).kit ? BombRules::DEFUSE_KIT_TIME : BombRules::DEFUSE_TIME;
}

BotSoldier* BombTactics::_defuser() const {
    constexpr float kKitCounts = 8;  // [m]
    BotSoldier* best = nullptr;
    float least = kInfinity;
    for (BotSoldier* bot : mode_.own_bots()) {
        if (!bot->alive || mode_.is_attacker(*bot)) continue;
        const float way = way_to(*bot, mode_.round().bomb_pos) - (mode_.purse(*bot).kit ? kKitCounts : 0);
        if (way < least) least = way, best = bot;
    }
    return best;
}

void BombTactics::defend_late(BotSoldier& bot, float dt) {
    constexpr float kReach = 1.8f;  // [m]
    const float left = mode_.round().phase_t, need = _defuse_need(bot),
                way = way_to(bot, mode_.round().bomb_pos);
    const bool alone = mode_.alive_on(mode_.attackers()) == 0;
    if (!bot.target() && !bot.advances() && _defuser() == &bot &&
        (alone || left < need + way / BotNumbers::RUN_SPEED + 4 || bot.since_threat() > 4))
        bot._back_to_objective();
    const bool calm =
        !bot.target() && bot.since_damage > 1 && (bot.since_threat() > 2.5f || left < need + 1.5f || alone);
    const auto begun = _bot_action.find(bot.id());
    const float done = begun != _bot_action.end() && begun->second.kind == "desarmar" ? begun->second.t : 0;
    if (way < kReach && calm && left >= need - done - 0.2f)
        _bot_progress(bot, "desarmar", dt, need);
    else
        _bot_action.erase(bot.id());
}

bool BombTactics::somebody_defuses() const {
    return mode_.round().action_kind == "desarmar" ||
           std::ranges::any_of(_bot_action, [](const auto& it) { return it.second.kind == "desarmar"; });
}

// Two attackers go after a defender whom they hear at the charge.
void BombTactics::_hear_defuse(BotSoldier& bot) {
    constexpr float kHeard = 45, kThere = 5;  // [m]
    if (!somebody_defuses()) return void(_pushed.erase(bot.id()));
    const Vec3 charge = mode_.round().bomb_pos;
    const float way = way_to(bot, charge);
    if (way > kHeard || bot.target()) return;
    bot.alert(charge);
    if (_pushed.contains(bot.id()) || _pushed.size() >= 2 || way < kThere) return;
    _pushed.insert(bot.id());
    bot.hunt(Navigation::current().nav_closest(charge), 6);
}

}  // namespace game
