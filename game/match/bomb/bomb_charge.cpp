// What happens to the charge. The host decides it; take_event carries it out on every machine.
#include <numeric>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "game/core/career/progress.h"
#include "game/match/bomb/bomb_mode.h"
#include "game/player/player.h"
#include "game/shared/causes.h"
#include "game/shared/hud_calls.h"
#include "game/worldkit/post_fx.h"

namespace game {

Fighter* BombMode::carrier() const {
    return view_.bomb_state == "carregada" ? view_.bomb_carrier.get() : nullptr;
}

bool BombMode::can_plant(const Fighter& who) const {
    return view_.phase == "jogo" && carrier() == &who && who.alive && is_in_zone(who.world_position());
}

bool BombMode::can_defuse(const Fighter& who) const {
    return view_.phase == "plantada" && who.alive && !is_attacker(who) &&
           glm::distance(who.world_position(), view_.bomb_pos) < DEFUSE_DIST;
}

// --- the host decides --------------------------------------------------------------------------------------

static void announce(const BombEvent& event) { ModeEvents::current().bomb_event(event); }

void BombMode::_place_start_bomb() {
    const auto& spawns = plan().spawns_t;
    const Vec3 middle =
        std::accumulate(spawns.begin(), spawns.end(), Vec3(0)) / float(std::max<size_t>(spawns.size(), 1));
    announce({"chao_inicio", navigation.nav_closest(middle)});
}

void BombMode::pick_up_bomb() {
    if (view_.bomb_state != "chao") return;
    for (const Ref<Fighter>& one : combatants)
        if (one && one->alive && is_attacker(*one) &&
            glm::distance(one->world_position(), view_.bomb_pos) < PICK_BOMB_DIST)
            return announce({"carregada", Vec3(0), one.get()});
}

// The charge is where its carrier is, and falls when the carrier is dead or gone, whatever the reason.
void BombMode::keep_carried() {
    if (view_.bomb_state != "carregada") return;
    const Fighter* who = carrier();
    if (who && who->alive)
        view_.bomb_pos = who->world_position();
    else if (decides() && view_.phase == "jogo")
        _drop_bomb(view_.bomb_pos);
}

void BombMode::_drop_bomb(Vec3 place) {
    announce({"chao", navigation.nav_closest(place)});
    tactics_.charge_fell();
}

void BombMode::want_plant(Fighter& who, Vec3) {  // the place counts at which this machine sees the fighter
    if (can_plant(who)) plant_bomb(who, who.world_position());
}

void BombMode::want_defuse(Fighter& who) {
    constexpr float kFarthest = 3.5f;  // [m]: people on other machines are seen a little late
    if (who.alive && !is_attacker(who) && glm::distance(who.world_position(), view_.bomb_pos) <= kFarthest)
        defuse_bomb(who);
}

// From the edge of a container it falls down to where it can be defused.
Vec3 BombMode::in_reach(Vec3 place) const {
    constexpr float kReach = 1;  // [m]
    const Vec3 ground = navigation.nav_closest(place);
    return glm::distance(ground, place) < kReach ? place : ground;
}

void BombMode::plant_bomb(Fighter& planter, Vec3 place) {
    if (view_.phase != "jogo") return;
    std::string_view at = map->site_at(place);
    if (at.empty())
        at = glm::distance(place, plan().sites.at("A").center) <
                     glm::distance(place, plan().sites.at("B").center)
                 ? "A"
                 : "B";
    announce({"plantada", in_reach(place), &planter, at});
    tactics_.charge_planted();
}

void BombMode::defuse_bomb(Fighter& defuser) {
    if (view_.phase != "plantada") return;
    announce({"desarmada", view_.bomb_pos, &defuser, view_.bomb_site});
    _end_round(defenders(), "desarmada");
}

void BombMode::_explode() {
    announce({"explodiu", view_.bomb_pos, nullptr, view_.bomb_site});
    _end_round(attackers(), "explodiu");
}

// --- every machine carries it out --------------------------------------------------------------------------

void BombMode::take_event(const BombEvent& event) {
    if (event.kind == "chao_inicio" || event.kind == "chao")
        lies(event);
    else if (event.kind == "carregada")
        is_carried(event);
    else if (event.kind == "plantada")
        is_planted(event);
    else if (event.kind == "desarmada")
        is_defused(event);
    else if (event.kind == "explodiu")
        explodes(event);
}

void BombMode::lies(const BombEvent& event) {
    view_.bomb_state = "chao";
    view_.bomb_carrier = nullptr;
    view_.bomb_pos = event.pos;
    charge_.show(*this, event.pos, false);
    if (event.kind == "chao") _feed_message("A C4 caiu no chao!", {1, 0.6f, 0.3f});
}

void BombMode::is_carried(const BombEvent& event) {
    view_.bomb_state = "carregada";
    view_.bomb_carrier = event.who;
    charge_.hide();
    if (event.who && event.who == player)
        HudCalls::current().pickup_flash("Voce pegou a C4", {1, 0.5f, 0.3f});
}

void BombMode::is_planted(const BombEvent& event) {
    view_.bomb_state = "plantada";
    view_.bomb_carrier = nullptr;
    view_.bomb_pos = event.pos;
    view_.bomb_site = event.site;
    _planted_this_round = true;
    charge_.show(*this, event.pos, true);
    take_phase({"plantada", BOMB_TIME});
    _feed_message(printf_text("A BOMBA FOI ARMADA NO BOMBSITE %s!", event.site), {1, 0.35f, 0.25f});
    if (!event.who) return;
    plays_.of(*event.who).plant = true;
    pay(event.who, PLANT_REWARD);
    if (event.who == player) Progress::on_bomb_event("plant");
}

void BombMode::is_defused(const BombEvent& event) {
    view_.bomb_state = "desarmada";
    _feed_message(printf_text("%s DESARMOU A BOMBA!", event.who ? to_upper(event.who->display_name) : "?"),
                  {0.4f, 0.75f, 1});
    if (!event.who) return;
    plays_.of(*event.who).defuse = true;
    pay(event.who, DEFUSE_REWARD);
    if (event.who == player) Progress::on_bomb_event("defuse");
}

// Each machine hurts the fighters that it plays.
void BombMode::explodes(const BombEvent& event) {
    constexpr float kFelt = 50;  // [m]
    view_.bomb_state = "explodiu";
    view_.bomb_pos = event.pos;
    charge_.hide();
    const Vec3 center = event.pos + Vec3(0, 0.4f, 0);
    ChargeLook::blast(*this, center);
    if (plays_here() && glm::distance(player->feet(), center) < kFelt) {
        player->shake(0.12f);
        PostFX::suppress(1);
    }
    Damage blast;
    blast.name = cause::charge;
    blast.ignore_armor = true;
    for (const Ref<Fighter>& one : std::vector(combatants)) {
        const auto* bot = dynamic_cast<const BotSoldier*>(one.get());
        if (!one || !one->alive || (bot && bot->puppet)) continue;
        const float away = glm::distance(one->world_position(), center);
        if (away > BOMB_R) continue;
        const float amount =
            away < BOMB_KILL_R ? 999 : lerp(110.0f, 10.0f, (away - BOMB_KILL_R) / (BOMB_R - BOMB_KILL_R));
        one->take_damage(amount, *one->get_aim_point(), nullptr, blast);
    }
}

}  // namespace game
