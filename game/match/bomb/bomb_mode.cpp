// The course of the match. A round stands in bomb_rounds.cpp.
#include "game/match/bomb/bomb_mode.h"

#include "engine/base/printf_text.h"
#include "engine/input/input.h"
#include "game/core/career/progress.h"
#include "game/core/teams.h"
#include "game/hud/bomb_buy_menu.h"
#include "game/hud/bomb_panel.h"
#include "game/hud/hud.h"
#include "game/hud/score_table.h"
#include "game/player/player.h"
#include "game/shared/makers.h"
#include "game/shared/match_menu.h"
#include "game/shared/match_options.h"
#include "game/shared/network.h"
#include "game/shared/weather.h"
#include "game/weapons/weapon.h"

namespace game {

// --- the start ---------------------------------------------------------------------------------------------

void BombMode::prepare() {
    const Network& net = Network::current();
    Kits::make_current();
    Teams::show_sides_of(team_of_player());
    money = BOMB_START_MONEY;
    damage_scale = 1 / 0.9f;
    health_regen = false;
    quiet_speed = 3;
    armor_bars = 2;
    sniper_bomb = true;
    bot_habits = BotHabits::bomb_rounds();
    world_seed = 5151;
    night_lamps = 80;
    view_.phase_t = FREEZE_TIME;
    view_.bomb_state = "carregada";

    layout_ = net.is_online() ? net.match_settings.bomb_map : MatchOptions::current().map_id;
    const std::string_view drawn = BOMB_LAYOUTS[game().match_rng.u32() % BOMB_LAYOUTS.size()];
    if (std::ranges::find(BOMB_LAYOUTS, layout_) == BOMB_LAYOUTS.end()) layout_ = drawn;
    content = layout_;
    map = Makers::current().map(layout_);
}

std::string BombMode::loading_info() const {
    return (Network::current().is_online() ? "Partida online  -  " : "") +
           printf_text("5 contra 5  -  melhor de %d rounds", MAX_ROUNDS);
}

void BombMode::obey(ModeEvents& events) {
    ArenaMode::obey(events);
    events.bomb_round.connect(*this, [this](const BombRound& round) { take_round(round); });
    events.bomb_phase.connect(*this, [this](const BombPhase& phase) { take_phase(phase); });
    events.bomb_clock.connect(*this, [this](const BombClock& clock) { take_bomb_clock(clock); });
    events.bomb_round_end.connect(*this, [this](const BombRoundEnd& end) { _round_end_local(end); });
    events.bomb_event.connect(*this, [this](const BombEvent& event) { take_event(event); });
    events.bomb_match_end.connect(*this, [this](int winning) { end_match_bomb(winning); });
    events.bomb_joined.connect(*this, [this](const BombView& now) { join_running(now); });
    events.loot_given.connect(*this, [this](Fighter& who, const LootItem& item) {
        if (&who != player) return;
        // The player may have died since asking for it.
        if (const LootItem left = net_apply_item(item))
            Host::current().drop_item(who, left, who.world_position());
    });
}

std::string BombMode::intro_line() const { return printf_text("você está %s", on_side(player->team)); }

void BombMode::add_to_world() { WeatherView::current().set_place_tone(layout_); }

Vec3 BombMode::start_place() { return plan().spawns_t.front() + Vec3(0, 0.1f, 0); }

// Neither the charge nor a bot ends on a roof that nobody climbs.
Sequence BombMode::ready_ground() {
    navigation.keep_to(plan().spawns_t.front());
    co_return;
}

void BombMode::add_screens(Layer& screen, Hud& hud) {
    player->cs_move = true;
    hud.add_panel<BombPanel>();
    hud.add_panel<ScoreTable>();
    screen.add<BombBuyMenu>(*player);
}

void BombMode::_spawn_bots() {
    const Network& net = Network::current();
    view_.attackers = net.is_online() ? 0 : game().fx_rng.whole(0, 1);
    int places[2] = {TEAM_SIZE, TEAM_SIZE};
    for (const Ref<Fighter>& one : combatants) --places[side(one->team)];
    if (net.is_online())
        for (const auto& [peer, team] : net.match_settings.teams)
            if (peer != net.my_id()) --places[side(team)];

    const std::vector<std::string> names = shuffled_names();
    size_t name = 0;
    for (int team : {0, 1})
        for (int i = 0; i < places[team]; ++i) {
            const auto& spawns = _side_spawns(team);
            auto bot = Makers::current().bot();
            bot->team = team;
            bot->display_name = names[name++ % names.size()];
            bot->random_level();
            bot->set_weapon("pistola");
            bot->set_position(spawns[size_t(i) % spawns.size()] + Vec3(0, 0.1f, 0));
            add_bot(std::move(bot)).show_name(team == player->team);
        }
}

void BombMode::start_match() {
    if (!decides()) return;
    _feed_message(printf_text("Modo Bomba em %s: melhor de %d, primeiro a %d rounds vence!", map->map_name,
                              MAX_ROUNDS, ROUNDS_TO_WIN),
                  NEWS);
    start_round();
}

// --- each step ---------------------------------------------------------------------------------------------

void BombMode::play(float dt) {
    constexpr float kTether = 4;  // [m] from the own spawn while buying
    run_clock(dt);
    keep_carried();
    if (view_.phase == "plantada") charge_.tick(*this, view_.phase_t, dt);
    if (plays_here()) {
        hold_step(dt);
        if (view_.phase == "compra" && player->alive && somewhere(_round_spawn) &&
            flat_distance(player->feet(), _round_spawn) > kTether)
            player->teleport_to(_round_spawn);
    }
    if (decides()) {
        tactics_.play(dt);
        decide();
    }
    view_.action_hint = plays_here() ? action_hint() : "";
    tense = view_.phase == "plantada";
}

void BombMode::run_clock(float dt) {
    if (view_.round_banner.winner >= 0) view_.round_banner.t += dt;
    view_.phase_t = std::max(view_.phase_t - dt, 0.0f);
    if (view_.phase == "jogo" || view_.phase == "plantada") view_.round_elapsed += dt;
}

void BombMode::decide() {
    const bool over = view_.phase_t <= kCountdownEnd;
    if (view_.phase == "compra") {
        if (over) _go_live();
    } else if (view_.phase == "jogo") {
        pick_up_bomb();
        _bot_pickups();
        _check_elimination();  // somebody may have left
        if (over) _end_round(defenders(), "tempo");
    } else if (view_.phase == "plantada") {
        _check_elimination();
        if (over) _explode();
    } else if (over) {
        _after_round();
    }
}

void BombMode::frame(float dt) {
    ArenaMode::frame(dt);
    if (state != Mode::State::PLAYING || !plays_here()) return;
    _player_pickup_tick();
    _kill_ammo_tick();
}

// --- the sides ---------------------------------------------------------------------------------------------

int BombMode::alive_on(int team) const {
    return int(std::ranges::count_if(
        combatants, [&](const Ref<Fighter>& one) { return one && one->alive && one->team == team; }));
}

std::vector<BotSoldier*> BombMode::own_bots() const {
    std::vector<BotSoldier*> bots;
    for (const Ref<Fighter>& one : combatants)
        if (auto* bot = dynamic_cast<BotSoldier*>(one.get()); bot && !bot->puppet) bots.push_back(bot);
    return bots;
}

const std::vector<Vec3>& BombMode::_side_spawns(int team) const {
    return side(team) == attackers() ? plan().spawns_t : plan().spawns_ct;
}

bool BombMode::can_spectate(const Fighter& who) const { return who.team == player->team; }

// --- the objective -----------------------------------------------------------------------------------------

std::string_view BombMode::zone_name() const {
    if (view_.phase != "plantada") return map->map_name;
    return view_.bomb_site == "A" ? "Bombsite A" : "Bombsite B";
}

Vec3 BombMode::zone_pos() const {
    return view_.phase == "plantada" ? view_.bomb_pos : plan().sites.at(tactics_._target_site).center;
}

Vec3 BombMode::zone_pos_for(const Fighter& bot) const {
    return view_.phase == "plantada" ? view_.bomb_pos : plan().sites.at(tactics_.site_of(bot)).center;
}

// --- the end -----------------------------------------------------------------------------------------------

void BombMode::end_match_bomb(int winning) {
    if (state == Mode::State::ENDED) return;
    state = Mode::State::ENDED;
    freeze_bots = true;
    winner = winning;
    if (!plays_here()) return;
    ShopScreen::current().close();
    over_.open();
    player->move_frozen = false;
    const bool won = winning == player->team;
    const int own = side(player->team);
    MatchMenu::current().open_end(
        won ? "VITORIA!" : "DERROTA",
        printf_text("Placar final: %d x %d (mapa %s)\nSeus abates: %d   Mortes: %d", view_.score[own],
                    view_.score[1 - own], map->map_name, player_kills, deaths_in_all()) +
            "\n\n" + Progress::on_match_end(mode_id(), won));
}

}  // namespace game
