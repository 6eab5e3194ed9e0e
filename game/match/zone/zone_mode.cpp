// The course of zone control. Where its bots go stands in zone_spots.cpp.
#include "game/match/zone/zone_mode.h"

#include "engine/base/printf_text.h"
#include "engine/input/input.h"
#include "game/core/career/progress.h"
#include "game/core/teams.h"
#include "game/hud/buy_menu.h"
#include "game/hud/hud.h"
#include "game/hud/score_table.h"
#include "game/hud/zone_panel.h"
#include "game/player/player.h"
#include "game/shared/makers.h"
#include "game/shared/match_menu.h"
#include "game/shared/match_options.h"
#include "game/shared/weather.h"
#include "game/weapons/weapon.h"

namespace game {

// --- the start ---------------------------------------------------------------------------------------------

void ZoneMode::prepare() {
    money = START_MONEY;
    world_seed = game().match_rng.next();
    content = "zona";
    map = Makers::current().map("vale");
    zone_index_ = game().match_rng.whole(0, int(map->pois.size()) - 1);
    view_.zone_timer = ZONE_DURATION;
}

std::string ZoneMode::loading_info() const {
    return printf_text("3 equipes de %d  -  500 pontos vence", MatchOptions::current().team_size);
}

void ZoneMode::add_to_world() {
    rings_ = &add<ZoneRings>();
    show_zone();
}

Vec3 ZoneMode::start_place() { return map->bases[PLAYER_TEAM] + Vec3(0, 0.1f, 0); }

void ZoneMode::add_screens(Layer& screen, Hud& hud) {
    hud.add_panel<ZonePanel>();
    hud.add_panel<ScoreTable>();
    screen.add<BuyMenu>(*player).open();
}

void ZoneMode::spawn_bots() {
    const std::vector<std::string> names = shuffled_names();
    size_t name = 0;
    for (int team = 0; team < TEAM_COUNT; ++team) {
        const int count = MatchOptions::current().team_size - (team == PLAYER_TEAM && plays_here());
        for (int i = 0; i < count; ++i) {
            auto bot = Makers::current().bot();
            bot->team = team;
            bot->display_name = names[name++ % names.size()];
            bot->random_level();
            bot->set_weapon(_random_bot_weapon(game().fx_rng));
            bot->armor = _random_bot_armor();
            bot->set_position(spawn_point(team));
            add_bot(std::move(bot)).show_name(team == PLAYER_TEAM);
        }
    }
}

void ZoneMode::start_match() {
    _feed_message(
        printf_text("A zona está em %s! Clima: %s", zone_name(), WeatherView::current().state_name()), NEWS);
    if (plays_here() && !ShopScreen::present()) deploy_player();
}

// --- each step ---------------------------------------------------------------------------------------------

void ZoneMode::play(float dt) {
    respawn_timer = std::max(respawn_timer - dt, 0.0f);
    if (plays_here() && !player->alive && !ShopScreen::present()) deploy_player();
    move_zone(dt);
    tick_ += dt;
    if (tick_ >= SCORE_INTERVAL - kCountdownEnd) {
        tick_ -= SCORE_INTERVAL;
        _score_tick();
    }
    show_zone();
    bring_back_bots(dt, RESPAWN_TIME);
}

void ZoneMode::move_zone(float dt) {
    const int places = int(map->pois.size());
    view_.zone_timer -= dt;
    if (view_.zone_timer <= ZONE_WARNING && next_zone_index_ < 0 && places > 1) {
        next_zone_index_ = (zone_index_ + game().fx_rng.whole(1, places - 1)) % places;
        _feed_message(
            printf_text("A zona vai para %s em %ds", place(next_zone_index_).name, int(ZONE_WARNING)), NEWS);
    }
    if (view_.zone_timer > 0) return;
    view_.zone_timer = ZONE_DURATION;
    if (next_zone_index_ < 0) return;
    zone_index_ = std::exchange(next_zone_index_, -1);
    ++zone_version;
    _feed_message(printf_text("A zona se moveu para %s!", zone_name()), NEWS);
}

void ZoneMode::show_zone() {
    const bool announced = next_zone_index_ >= 0;
    view_.next_zone_name = announced ? place(next_zone_index_).name : "";
    view_.next_zone_pos = announced ? place(next_zone_index_).pos : kNowhere;
    rings_->show(zone_pos(), zone_owner, view_.next_zone_pos);
}

bool ZoneMode::within(Vec3 point, float radius) const {
    constexpr float kTall = 12;  // [m]
    return flat_distance(point, zone_pos()) < radius && std::abs(point.y - zone_pos().y) < kTall;
}

void ZoneMode::_score_tick() {
    bool inside[TEAM_COUNT] = {}, hot[TEAM_COUNT] = {};
    int teams = 0, last = -1;
    for (const Ref<Fighter>& one : combatants) {
        if (!one || !one->alive || one->team < 0 || one->team >= TEAM_COUNT ||
            !is_in_zone(one->world_position()))
            continue;
        if (!std::exchange(inside[one->team], true)) ++teams, last = one->team;
        hot[one->team] |= is_in_hot(one->world_position());
    }
    view_.zone_hot = teams == 1 && hot[last];
    zone_owner = teams == 0 ? -1 : teams > 1 ? -2 : last;
    if (teams != 1) return;
    const int points = hot[last] ? 2 : 1;
    if (last == PLAYER_TEAM && player->alive && is_in_zone(player->feet()))
        money += ZONE_TICK_REWARD * points;
    add_score(last, float(points));
}

void ZoneMode::add_score(int team, float points) {
    if (state != Mode::State::PLAYING) return;
    float& score = view_.scores[team];
    score = std::round((score + points) * 100) / 100;
    if (score < SCORE_TO_WIN) return;
    score = SCORE_TO_WIN;
    _end_match(team);
}

// --- deaths and returns ------------------------------------------------------------------------------------

void ZoneMode::judge(const Kill& kill) {
    auto* killer = dynamic_cast<Fighter*>(kill.killer);
    if (!killer || killer == &kill.victim || is_ally(*killer, kill.victim)) return;
    if (killer == player) money += KILL_REWARD + kill.headshot * HEADSHOT_BONUS;
    if (killer->team >= 0 && killer->team < TEAM_COUNT)
        add_score(killer->team, is_in_zone(killer->world_position()) ? ZONE_KILL_POINTS : KILL_POINTS);
}

void ZoneMode::player_died(const Kill&) {
    constexpr float kShopAfter = 1.2f;  // [s]; over the kill cam
    ++player_deaths;
    respawn_timer = RESPAWN_TIME;
    player->weapon->reset_loadout();
    player->armor = 0;
    after(*this, kShopAfter, [this, death = player_deaths] {
        if (state == Mode::State::PLAYING && !player->alive && player_deaths == death)
            ShopScreen::current().open();
    });
}

void ZoneMode::respawn_bot(BotSoldier& bot) {
    bot.respawn_at(spawn_point(bot.team));
    bot.armor = _random_bot_armor();
}

float ZoneMode::_random_bot_armor() { return 50 * float(game().fx_rng.whole(0, 2)); }

Vec3 ZoneMode::spawn_point(int team) {
    const float angle = float(game().fx_rng.real(0, 2 * kPi)), way = float(game().fx_rng.real(2, 8));
    const Vec3 point = map->bases[size_t(team)] + way * from_yaw_forward(angle);
    return (state == Mode::State::LOADING ? point : navigation.nav_closest(point)) + Vec3(0, 0.1f, 0);
}

bool ZoneMode::near_own_base() const {
    return glm::distance(player->feet(), map->bases[PLAYER_TEAM]) < BASE_BUY_RADIUS;
}

void ZoneMode::deploy_player() {
    if (!can_deploy()) return;
    player->respawn_at(spawn_point(PLAYER_TEAM));
    player->set_yaw(yaw_forward(zone_pos() - player->feet()));
    player->_snap_view();
    ShopScreen::current().close();
}

// --- the end -----------------------------------------------------------------------------------------------

void ZoneMode::_end_match(int team) {
    state = Mode::State::ENDED;
    winner = team;
    ended_by = Teams::team_name(team);
    if (!plays_here()) return;
    ShopScreen::current().close();
    over_.open();
    const bool won = team == PLAYER_TEAM;
    MatchMenu::current().open_end(
        won ? "VITORIA!" : "DERROTA",
        printf_text("Equipe %s venceu com %d pontos\nSeus abates: %d   Mortes: %d", Teams::team_name(team),
                    int(SCORE_TO_WIN), player_kills, deaths_in_all()) +
            "\n\n" + Progress::on_match_end(mode_id(), won));
}

}  // namespace game
