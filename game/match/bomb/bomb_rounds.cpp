// A round: all fighters at their spawns to buy, then the fight, then its result for a moment.
#include <fmt/format.h>

#include "engine/base/printf_text.h"
#include "game/core/career/progress.h"
#include "game/match/bomb/bomb_mode.h"
#include "game/player/player.h"
#include "game/shared/cameras.h"
#include "game/weapons/grenade.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr std::string_view kPhases[] = {"compra", "jogo", "plantada", "fim"};  // in their order

struct Ending {
    std::string_view reason, text;
};
constexpr Ending kEndings[] = {{"eliminados", "%s eliminou o outro time"},
                               {"explodiu", "A BOMBA EXPLODIU"},
                               {"desarmada", "BOMBA DESARMADA"},
                               {"tempo", "O TEMPO ACABOU"}};

}  // namespace

// --- its beginning -----------------------------------------------------------------------------------------

void BombMode::start_round() {
    let_go_.clear();
    BombRound round{view_.round_no + 1, view_.attackers};
    round.halftime = view_.round_no == HALF_ROUNDS;
    if (round.halftime) {
        round.attackers = view_.attackers = 1 - view_.attackers;
        loss_streak = {};
    }
    round.places = send_to_spawns(round.halftime);
    ModeEvents::current().bomb_round(round);
    send_bots_shopping();
    tactics_.begin_round();
    _place_start_bomb();
}

// Bots are sent; people only learn their places.
std::vector<BombRound::Place> BombMode::send_to_spawns(bool halftime) {
    std::vector<BombRound::Place> people;
    size_t taken[2] = {};
    for (const Ref<Fighter>& one : combatants) {
        if (!one) continue;
        const auto& spawns = _side_spawns(one->team);
        const Vec3 spawn = spawns[taken[side(one->team)]++ % spawns.size()];
        const Vec3 place = navigation.nav_closest(spawn) + Vec3(0, 0.1f, 0);
        auto* bot = dynamic_cast<BotSoldier*>(one.get());
        if (bot && !bot->puppet)
            send_bot(*bot, place, halftime);
        else
            people.push_back({one.get(), place});
    }
    return people;
}

void BombMode::send_bot(BotSoldier& bot, Vec3 place, bool halftime) {
    if (halftime) purse(bot) = {};
    if (halftime || !bot.alive) {
        bot.set_weapon("pistola");
        bot.armor = 0;
        purse(bot).kit = false;
    }
    if (bot.alive) {
        bot.go_on_at(place);
    } else {
        bot.has_lantern = false;
        bot.respawn_at(place);
    }
    bot.set_yaw(_face_yaw(place));
}

void BombMode::take_round(const BombRound& round) {
    if (round.round <= view_.round_no) return;  // a late message
    view_.round_no = round.round;
    view_.attackers = round.attackers;
    view_.bomb_state = round.carrier ? "carregada" : "chao";
    view_.bomb_carrier = round.carrier;
    _planted_this_round = false;
    charge_.hide();
    if (round.halftime)
        _feed_message(printf_text("TROCA DE LADO! Agora seu time está %s.", on_side(player->team)),
                      {1, 0.85f, 0.3f});
    Vec3 own = kNowhere;
    for (const BombRound::Place& place : round.places)
        if (place.who == player) own = place.pos;
    if (!somewhere(own)) own = navigation.nav_closest(_side_spawns(player->team).front()) + Vec3(0, 0.1f, 0);
    _round_begin_local(own, round.halftime);
}

void BombMode::_round_begin_local(Vec3 own_spawn, bool halftime) {
    view_.phase = "compra";
    view_.phase_t = FREEZE_TIME;
    view_.round_elapsed = 0;
    view_.round_banner = {};
    stop_hold();
    freeze_bots = true;
    _clear_drops();
    // Nobody can run from what still flies or burns.
    for (Grenade* it : find_all<Grenade>()) it->free();
    _kill_ammo.clear();
    plays_.clear();
    Cameras::current().stop_spectating();
    if (!plays_here()) return;

    for (const Ref<Fighter>& one : combatants)
        if (auto* bot = dynamic_cast<BotSoldier*>(one.get()); bot && bot->team == player->team)
            bot->show_ally_mark();
    _round_spawn = own_spawn;
    player->weapon->forget_throw();
    if (halftime) money = BOMB_START_MONEY;
    if (halftime || !player->alive) {
        player->weapon->reset_loadout();
        player->armor = 0;
        view_.has_kit = false;
    }
    if (player->alive) {
        player->teleport_to(own_spawn);
        player->health = player->max_health;
    } else {
        player->respawn_at(own_spawn);
    }
    player->set_yaw(_face_yaw(own_spawn));
    player->_snap_view();
    player->move_frozen = true;
    if (!ShopScreen::present())
        buy_for_player();
    else if (!Screens::current().is_open(
                 Screen::chat))  // the shop would cover a message that is being written
        ShopScreen::current().open();
}

float BombMode::_face_yaw(Vec3 from) const {  // toward the middle between the sites
    return yaw_forward(0.5f * (plan().sites.at("A").center + plan().sites.at("B").center) - from);
}

// --- the fight ---------------------------------------------------------------------------------------------

void BombMode::_go_live() {
    ModeEvents::current().bomb_phase({"jogo", ROUND_TIME});
    for (BotSoldier* bot : own_bots())
        if (bot->alive) bot->_back_to_objective();
}

bool BombMode::is_late(int round, std::string_view phase) const {
    const auto place = [](std::string_view it) { return std::ranges::find(kPhases, it) - kPhases; };
    return round < view_.round_no || (round == view_.round_no && place(phase) < place(view_.phase));
}

void BombMode::take_phase(const BombPhase& phase) {
    if (is_late(view_.round_no, phase.phase)) return;
    view_.phase = phase.phase;
    view_.phase_t = phase.time;
    if (phase.phase != "jogo") return;
    freeze_bots = false;
    if (!plays_here()) return;
    player->move_frozen = false;
    ShopScreen::current().close();
}

void BombMode::take_bomb_clock(const BombClock& clock) {  // of the host, on a client
    if (clock.round_no > view_.round_no) return;          // it has overtaken the news that the round begins
    if (is_late(clock.round_no, clock.phase)) return;
    if (clock.phase != view_.phase && clock.phase != "fim") take_phase({clock.phase, clock.phase_t});
    std::ranges::copy(clock.score, view_.score);
    view_.attackers = clock.attackers;
    view_.phase_t = clock.phase_t;
    view_.round_elapsed = clock.round_elapsed;
}

void BombMode::_check_elimination() {
    if (view_.phase != "jogo" && view_.phase != "plantada") return;
    if (alive_on(defenders()) == 0)
        _end_round(attackers(), "eliminados");
    else if (alive_on(attackers()) == 0 && view_.phase == "jogo")
        _end_round(defenders(), "eliminados");
}

// --- its end -----------------------------------------------------------------------------------------------

void BombMode::_end_round(int winning, std::string_view reason) {
    if (view_.phase == "fim" || state != Mode::State::PLAYING) return;
    BombRoundEnd end{winning, reason, {}, {view_.score[0], view_.score[1]}};
    ++end.score[winning];
    std::ranges::copy(settle_round(winning, reason), end.reward);
    ModeEvents::current().bomb_round_end(end);
}

void BombMode::_round_end_local(const BombRoundEnd& end) {
    const bool won = end.winner == player->team;
    const auto* ending = std::ranges::find(kEndings, end.reason, &Ending::reason);
    const std::string text =
        ending == std::end(kEndings) ? "" : printf_text(ending->text, side_name(end.winner));
    ended_by = ending == std::end(kEndings) ? "" : ending->reason;
    std::ranges::copy(end.score, view_.score);
    view_.phase = "fim";
    view_.phase_t = END_DELAY;
    freeze_bots = false;
    stop_hold();
    player->move_frozen = false;
    view_.round_banner = {.winner = end.winner,
                          .title = won ? "SEU TIME VENCEU O ROUND" : "SEU TIME PERDEU O ROUND",
                          .text = text,
                          .best = plays_._best_play(end.winner, alive_on(end.winner))};
    const int own = side(player->team);
    if (plays_here()) {
        if (won) Progress::on_bomb_event("round");
        const bool waited = end.reason == "tempo" && player->alive && is_attacker(*player);
        _add_money(waited ? 0 : end.reward[own]);
    }
    _feed_message(
        printf_text("Round %d: %s  (%d x %d)", view_.round_no, text, end.score[own], end.score[1 - own]),
        won ? Color{1, 0.9f, 0.5f} : Color{1, 0.55f, 0.45f});
}

void BombMode::_after_round() {
    const auto& score = view_.score;
    if (std::max(score[0], score[1]) < ROUNDS_TO_WIN) return start_round();
    ModeEvents::current().bomb_match_end(score[0] > score[1] ? 0 : 1);
}

// --- who comes into a running round ------------------------------------------------------------------------

void BombMode::join_running(const BombView& now) {
    const bool had_kit = view_.has_kit;
    view_ = now;
    view_.has_kit = had_kit;
    view_.action_kind.clear(), view_.action_progress = 0;
    view_.round_banner = {};
    if (now.bomb_state == "chao" || now.bomb_state == "plantada")
        charge_.show(*this, now.bomb_pos, now.bomb_state == "plantada");
    for (const Ref<Fighter>& one : combatants)
        if (auto* bot = dynamic_cast<BotSoldier*>(one.get()); bot && bot->team == player->team)
            bot->show_ally_mark();
    _wait_next_round();
    _feed_message("Voce volta a jogar no proximo round", GOOD_NEWS);
}

void BombMode::net_rejoined(const Record& snapshot) {
    ArenaMode::net_rejoined(snapshot);
    _wait_next_round();
}

void BombMode::_wait_next_round() {
    stop_hold();
    player->move_frozen = false;
    if (player->alive) player->set_inactive();
    ShopScreen::current().close();
    if (!Cameras::current().watched()) Cameras::current().spectate();
}

}  // namespace game
