// The course of a deathmatch. Where fighters appear stands in tdm_spawns.cpp, the free shop in free_shop.cpp.
#include "game/match/deathmatch/tdm_mode.h"

#include <algorithm>

#include "engine/base/printf_text.h"
#include "engine/input/input.h"
#include "engine/scene/window.h"
#include "game/core/career/progress.h"
#include "game/core/input_setup.h"
#include "game/distribution/perf_recorder.h"
#include "game/hud/duel_panel.h"
#include "game/hud/hud.h"
#include "game/hud/score_table.h"
#include "game/hud/tdm_buy_menu.h"
#include "game/loot/reach.h"
#include "game/maps/played/tdm_map.h"
#include "game/player/player.h"
#include "game/shared/cameras.h"
#include "game/shared/hud_calls.h"
#include "game/shared/makers.h"
#include "game/shared/match_menu.h"
#include "game/shared/match_options.h"
#include "game/shared/matches.h"
#include "game/shared/navigation.h"
#include "game/shared/network.h"
#include "game/shared/weather.h"
#include "game/weapons/weapon.h"
#include "game/worldkit/scene/built_map.h"

namespace game {

// --- the start ---------------------------------------------------------------------------------------------

void TdmMode::prepare() {
    Kits::make_current();
    const Network& net = Network::current();
    const MatchOptions& options = MatchOptions::current();
    gun_game = options.gun_game;
    view_.time_left = time_left;
    money = FREE_MONEY;
    damage_scale = 1 / 0.9f;
    regen_extra_delay = 2;
    bot_habits = BotHabits::deathmatch();
    world_seed = 4242;
    night_lamps = 80;

    const std::vector<std::string_view> pool = TdmMap::arenas();
    std::string arena = net.is_online() ? net.match_settings.tdm_map : options.force_map;
    const std::string_view drawn = pool[game().match_rng.u32() % pool.size()];
    if (arena.empty()) arena = drawn;
    if (std::ranges::find(pool, arena) == pool.end()) arena = "vila";
    content = arena == "vila" ? "tdm" : arena;
    map = Makers::current().map(arena);
}

std::string TdmMode::loading_info() const {
    const int players = MatchOptions::current().tdm_players;
    const std::string rules =
        gun_game ? printf_text("%d jogadores  -  2 abates com cada arma, %d armas para vencer", players,
                               GunGame::STEPS)
                 : printf_text("%d jogadores, cada um por si  -  %d abates vence", players, KILLS_TO_WIN);
    return (Network::current().is_online() ? "Partida online  -  " : "") + rules;
}

void TdmMode::obey(ModeEvents& events) {
    ArenaMode::obey(events);
    events.match_ended.connect(*this, [this](Fighter* who) { end_match_net(who); });
    events.gg_level.connect(*this, [this](const GunGameLevel& level) { take_level(level); });
    events.box_added.connect(*this, [this](const AmmoBox& box) { boxes_.add(*this, box); });
    events.box_taken.connect(*this, [this](int id, Fighter* who) {
        boxes_.remove(id);
        if (who && who == player) AmmoBoxes::_give_ammo(*player);
    });
}

std::string TdmMode::intro_line() const {
    return gun_game ? printf_text("%d abates com cada arma", GunGame::GG_KILLS)
                    : printf_text("cada um por si  -  %d abates vence", KILLS_TO_WIN);
}

Vec3 TdmMode::start_place() { return map->spawns.front() + Vec3(0, 0.1f, 0); }

void TdmMode::add_to_world() { WeatherView::current().set_place_tone(content); }

void TdmMode::add_screens(Layer& screen, Hud& hud) {
    hud.add_panel<DuelPanel>();
    hud.add_panel<ScoreTable>();
    player->weapon->no_knife = gun_game;
    if (!gun_game) screen.add<TdmBuyMenu>(*player).open();
}

Sequence TdmMode::draw_map() {
    constexpr float kRoofs = 20;  // [m]
    const int state = int(built().fingerprint() % 1'000'000'000);
    return render_top_map(Vec3(0), map->view_half, printf_text("tdm_%s_%d", map->map_name, state), kRoofs);
}

Sequence TdmMode::ready_ground() {
    clear_spawns();
    if (navigation.mesh()) map->keep_connected(*navigation.mesh());
    co_return;
}

void TdmMode::spawn_bots() {
    const Network& net = Network::current();
    const int count = net.is_online() ? net.match_settings.bots : MatchOptions::current().tdm_players - 1;
    const std::vector<std::string> names = shuffled_names();
    for (int i = 0; i < count; ++i) {
        auto bot = Makers::current().bot();
        bot->team = i + 1;
        bot->display_name = names[size_t(i) % names.size()];
        if (const int pass = i / int(names.size())) bot->display_name += printf_text(" %d", pass + 1);
        bot->random_level();
        bot->set_weapon(gun_game ? "pistola" : _random_bot_weapon(game().fx_rng));
        bot->molotovs = 1;
        bot->set_position(spawn_point(bot->team));
        BotSoldier& it = add_bot(std::move(bot));
        if (gun_game) ladder_._gg_arm_bot(it);
        it.show_name(false);
    }
    if (!gun_game)
        for (int i = 0; i < AmmoBoxes::MAX_BOXES / 2; ++i) boxes_._spawn_box(_random_spot(), false);
}

void TdmMode::start_match() {
    if (Machine::android || Machine::variable_set("PLAXEN_GRAVAR")) PerfRecorder::attach(*this);
    if (gun_game) {
        // Guests do not know yet where the others stand, and would come all at once: they come a second apart.
        constexpr int kWaves = 3;
        if (!decides()) respawn_timer = float(1 + std::max(player->team - FIRST_GUEST_TEAM, 0) % kWaves);
        choose_weapons();
        if (plays_here()) _try_auto_deploy();
        return _feed_message("Senhor das Armas: 2 abates com cada arma. A arma muda sozinha!", NEWS);
    }
    _feed_message(printf_text(decides() ? "Mata-mata, cada um por si: %d abates vence! Municao so no chao."
                                        : "Mata-mata online, cada um por si: %d abates vence!",
                              KILLS_TO_WIN),
                  NEWS);
    if (plays_here() && !ShopScreen::present()) choose_weapons();
}

void TdmMode::take_clock(const MatchClock& clock) {
    match_time = clock.match_time;
    time_left = clock.time_left;
}

// --- each step ---------------------------------------------------------------------------------------------

void TdmMode::play(float dt) {
    respawn_timer = std::max(respawn_timer - dt, 0.0f);
    time_left = std::max(time_left - dt, 0.0f);
    if (plays_here()) {
        _try_auto_deploy();
        if (gun_game) ladder_._gg_tick(*player, dt);
    }
    boxes_.turn(dt);
    fill_view();
    if (!decides()) return;
    move_objective(dt);
    if (time_left <= 0) return _end_ffa(leader(), "tempo");
    if (!gun_game) boxes_._update_boxes(dt, [this] { return _random_spot(); });
    bring_back_bots(dt, TDM_RESPAWN);
}

void TdmMode::fill_view() {
    view_.gun_game = gun_game;
    view_.time_left = time_left;
    view_.respawn_timer = respawn_timer;
    view_.score_max = score_max();
    view_.leader = leader();
    view_.leader_score = view_.leader ? score_of(*view_.leader) : 0;
    if (!plays_here()) return;  // the rest is about the player of this machine
    view_.score = score_of(*player);
    view_.place = 1;
    for (const Ref<Fighter>& one : combatants)
        if (one && score_of(*one) > view_.score && !has_left(*one)) ++view_.place;
    if (!gun_game) return;
    const GunGame::Rung& rung = ladder_.gg_of(*player);
    view_.ladder.lvl = rung.lvl, view_.ladder.n = rung.n;
    view_.ladder.weapon = GunGame::gg_weapon_name(GunGame::weapon_of(rung));
    const bool last = rung.lvl + 1 >= GunGame::STEPS;
    view_.ladder.next = last ? "" : GunGame::gg_weapon_name(GunGame::weapon_of({rung.lvl + 1}));
}

int TdmMode::score_of(const Fighter& who) {  // the winner stands above the ladder
    return gun_game ? std::min(ladder_.gg_of(who).lvl + 1, GunGame::STEPS) : who.kills;
}

Fighter* TdmMode::leader() {  // of equals, the one who joined first
    Fighter* best = nullptr;
    int most = -1;
    for (const Ref<Fighter>& one : combatants) {
        if (!one) continue;
        const GunGame::Rung rung = gun_game ? ladder_.gg_of(*one) : GunGame::Rung{};
        const int score = gun_game ? 10 * rung.lvl + rung.n : one->kills;
        if (score > most && !has_left(*one)) most = score, best = one.get();
    }
    return best;
}

// --- where bots roam ---------------------------------------------------------------------------------------

void TdmMode::move_objective(float dt) {
    objective_t_ += dt;
    if (objective_t_ < OBJECTIVE_TIME || map->pois.empty()) return;
    objective_t_ = 0;
    zone_index_ = size_t(game().fx_rng.whole(0, int(map->pois.size()) - 1));
    ++zone_version;
}

Vec3 TdmMode::zone_pos() const {
    return map && zone_index_ < map->pois.size() ? map->pois[zone_index_].pos : Vec3(0);
}

ObjectiveSpot TdmMode::get_objective_spot(const Fighter& bot) {
    constexpr double kBoxShare = 0.3, kCrouchShare = 0.5, kSpread = 5;  // the last in [m]
    Rng& rng = game().fx_rng;
    Vec3 place = map->pois.empty() ? Vec3(0) : map->pois[size_t(rng.whole(0, int(map->pois.size()) - 1))].pos;
    if (const auto& boxes = boxes_.boxes(); !boxes.empty() && rng.real() < kBoxShare) {
        const AmmoBoxes::Box& box = boxes[size_t(rng.whole(0, int(boxes.size()) - 1))];
        if (box.node) place = box.node->world_position();
    }
    const float angle = float(rng.real(0, 2 * kPi)), way = float(rng.real(0, kSpread));
    const bool sniper = !bot.weapon_id.empty() && WeaponData::get_def(bot.weapon_id).model == "sniper";
    return {Navigation::current().nav_closest(place + way * from_yaw_forward(angle)),
            sniper && rng.real() < kCrouchShare};
}

// --- deaths ------------------------------------------------------------------------------------------------

// On the floor there, or beside a wall that is in the way: round the fallen player's own eyes its box would hide
// everything.
Vec3 TdmMode::behind(const Fighter& fallen) {
    constexpr float kAway = 0.9f, kAbove = 0.5f, kBelow = 3;  // [m]
    const Vec3 feet = fallen.world_position();
    Vec3 place = feet;
    for (const float turned : {1.0f, 0.75f, -0.75f, 0.5f, -0.5f}) {
        const Vec3 way = from_yaw_forward(fallen.rotation().y + turned * kPi);
        const Vec3 there = before_walls(fallen, feet + kAway * way);
        if (flat_distance(there, feet) > flat_distance(place, feet) + 0.05f) place = there;
    }
    const Hit floor = PhysicsWorld::of_current().ray(place + kAbove * kUp, place - kBelow * kUp,
                                                     {.mask = collision::world, .self = &fallen});
    return floor ? floor.point : feet;
}

void TdmMode::judge(const Kill& kill) {
    if (gun_game) {
        if (ladder_._gg_kill(kill.killer, kill.victim, kill.weapon))
            _end_ffa(dynamic_cast<Fighter*>(kill.killer), "escada");
        return;
    }
    boxes_._spawn_box(behind(kill.victim), true);
    auto* killer = dynamic_cast<Fighter*>(kill.killer);
    if (killer && killer != &kill.victim && killer->kills >= KILLS_TO_WIN) _end_ffa(killer, "abates");
}

void TdmMode::respawn_bot(BotSoldier& bot) {
    if (!gun_game) bot.set_weapon(_random_bot_weapon(game().fx_rng));
    bot.respawn_at(spawn_point(bot.team));
    bot.armor = 0;
    if (gun_game) ladder_._gg_arm_bot(bot);
    bot.give_spawn_shield();
}

void TdmMode::player_died(const Kill&) {
    ++player_deaths;
    kill_run_ = 0;
    groza_life_ = false;
    respawn_timer = TDM_RESPAWN;
    player->weapon->reset_loadout();
    loadout_._restore_loadout(*player->weapon);  // so that the shop shows it as the player's own

    // Each death has its own way back, however long its kill cam takes.
    after(*this, 1, [this, death = player_deaths] {
        Cameras::current().after_kill_cam([me = Ref<TdmMode>(this), death] {
            if (me && me->player_deaths == death && me->state == Mode::State::PLAYING && !me->player->alive)
                me->choose_weapons();
        });
    });
}

void TdmMode::choose_weapons() {
    if (!gun_game && loadout_.empty() && ShopScreen::present()) return ShopScreen::current().open();
    if (!gun_game && loadout_.empty()) buy_weapon("m4a1");
    auto_deploy_ = true;
}

void TdmMode::_try_auto_deploy() {
    const bool busy = !gun_game && player->input_locked();
    if (auto_deploy_ && !busy && can_deploy()) deploy_player();
}

void TdmMode::note_player_kill() {
    if (gun_game || ++kill_run_ != GROZA_STREAK || groza_ready_) return;  // the gun game has no shop
    groza_ready_ = true;
    _feed_message(
        printf_text("%d abates seguidos! A GROZA está liberada na loja no próximo renascer.", GROZA_STREAK),
        {1, 0.8f, 0.3f});
}

void TdmMode::take_level(const GunGameLevel& level) {
    if (!ladder_.take(level)) return;
    if (&level.who == player) {
        ladder_._gg_equip_me(*player);
        const std::string_view weapon = GunGame::weapon_of({level.lvl});
        HudCalls::current().pickup_flash("Nova arma: " + std::string(GunGame::gg_weapon_name(weapon)),
                                         {1, 0.85f, 0.4f});
        GameInputSounds::click();
    } else if (auto* bot = dynamic_cast<BotSoldier*>(&level.who); bot && !bot->puppet) {
        ladder_._gg_arm_bot(*bot);
    }
}

// --- the end -----------------------------------------------------------------------------------------------

void TdmMode::_end_ffa(Fighter* who, std::string_view why) {
    if (state == Mode::State::ENDED) return;
    ended_by = why;
    ModeEvents::current().match_ended(who);
}

std::string TdmMode::climbed(std::string_view name, const Fighter* who) {
    if (time_left >= 1) return printf_text("%s completou as %d armas", name, GunGame::STEPS);
    return printf_text("%s foi mais longe: arma %d de %d", name, who ? score_of(*who) : 0, GunGame::STEPS);
}

void TdmMode::end_match_net(Fighter* who) {
    if (state == Mode::State::ENDED) return;
    state = Mode::State::ENDED;
    champion = who;
    fill_view();
    if (!plays_here()) return;
    ShopScreen::current().close();
    over_.open();

    const bool won = who == player;
    const std::string name = won ? "Voce" : who ? who->display_name : "?";
    const std::string result =
        gun_game ? climbed(name, who) + printf_text("\nVoce chegou na arma %d   Abates: %d   Mortes: %d",
                                                    score_of(*player), player_kills, deaths_in_all())
                 : printf_text("%s venceu com %d abates\nSeus abates: %d   Mortes: %d", name,
                               who ? who->kills : 0, player_kills, deaths_in_all());
    MatchMenu::current().open_end(won ? "VITORIA!" : "DERROTA",
                                  result + "\n\n" + Progress::on_match_end(mode_id(), won));
}

// --- keys --------------------------------------------------------------------------------------------------

bool TdmMode::leftover_input(const InputEvent& event) {
    if (state != Mode::State::PLAYING || gun_game || Screens::current().in_menu() ||
        !Input::of_current().presses(event, "buy_menu"))
        return false;
    if (Screens::current().is_open(Screen::shop)) {
        ShopScreen::current().close();
        auto_deploy_ |= !player->alive;
    } else if (!player->input_locked()) {
        ShopScreen::current().open();
    }
    return true;
}

}  // namespace game
