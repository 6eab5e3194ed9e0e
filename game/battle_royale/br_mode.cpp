// The start of a battle royale and its turn.
#include "game/battle_royale/br_mode.h"

#include "engine/base/printf_text.h"
#include "engine/base/prof.h"
#include "engine/base/text.h"
#include "engine/scene/graphics.h"
#include "game/battle_royale/game_events.h"
#include "game/battle_royale/parked_vehicles.h"
#include "game/battle_royale/world_shapes.h"
#include "game/core/accents.h"
#include "game/core/career/progress.h"
#include "game/distribution/perf_recorder.h"
#include "game/hud/hud.h"
#include "game/hud/royale_panel.h"
#include "game/match/aquecer_efeitos.h"
#include "game/player/player.h"
#include "game/shared/causes.h"
#include "game/shared/loading.h"
#include "game/shared/makers.h"
#include "game/shared/match_options.h"
#include "game/shared/network.h"
#include "game/shared/weather.h"
#include "game/weapons/weapon.h"
#include "game/worldkit/interior_probes.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

constexpr Color kFire{1, 0.55f, 0.2f}, kCircle{0.85f, 0.7f, 1}, kMoves{1, 0.75f, 0.4f},
    kContract{1, 0.75f, 0.3f}, kDrone{1, 0.35f, 0.3f}, kGold{1, 0.8f, 0.25f}, kNoWayBack{1, 0.45f, 0.3f};

// All of the playing area, and the island beside it where there is one.
float first_radius(const GameMap& map) {
    constexpr float kBeyond = 90;  // [m]
    const float beside = map.island_r > 0 ? glm::length(flat(map.island_c)) + map.island_r + kBeyond : 0;
    return std::max(1.6f * map.half, beside);
}

}  // namespace

// --- the start ---------------------------------------------------------------------------------------------

void BRMode::prepare() {
    resurgence = MatchOptions::current().resurgence;
    world_seed = MAP_SEED;
    content = "br";
    night_lamps = MAX_NIGHT_LIGHTS;
    health_regen = false;
    bullet_drop = wall_climb = shows_gadgets = true;
    bot_habits = BotHabits::royale();
    map_span = 190;
    squads_are_people = lists_ground = bag_for_score = tells_of_chute = true;
    shows_flight = !resurgence;

    choose_season();
    map = Makers::current().map("ilha");
    const bool light = BuiltMap::wants_leve();
    ground = {.kept_as = printf_text(light ? "%s_br_leve" : "%s_br", to_lower(map->map_name)),
              .merge = MERGE_CELL,
              .merge_bodies = MERGE_BODIES,
              .nav_cell = nav::COARSE_CELL,
              .light = light,
              .clients_find_ways = false};
    storm_.emplace(
        Storm::Land{map->half, [this](Vec3 p, float margin) { return map->land_point(p, margin); }},
        first_radius(*map), resurgence);
    returns_.emplace(resurgence);
    items_.make_current();
    Kits::make_current();
}

std::string BRMode::loading_info() const {
    if (Network::current().is_online()) return "Partida online";
    return printf_text("%d jogadores  -  bots de niveis sorteados", MatchOptions::current().bot_count + 1);
}

std::string BRMode::intro_line() const {
    const bool flies = player && player->is_skydiving();  // who joins late lands without a plane
    return printf_text(flies ? "%d jogadores  -  salte do avião com {ESPAÇO|jump}" : "%d jogadores",
                       combatants.size());
}

void BRMode::obey(ModeEvents& events) {
    GameMode::obey(events);
    events.royale_clock.connect(*this, [this](const RoyaleClock& clock) { follow(clock); });
    events.match_ended.connect(*this, [this](Fighter* champion) { end_match(champion); });
    events.loot_given.connect(*this, [this](Fighter& who, const LootItem& item) {
        if (&who == player)
            take_given(item);
        else if (decides())
            belongings_of(who).add(item);
    });
    events.chest_opened.connect(*this, [](ChestBody& chest) {
        if (!decides()) chest.open();
    });
    events.chest_reset.connect(*this, [](ChestBody& chest) {
        if (!decides()) chest.reset();
    });
    obey_events(events);
    events.resurge_closed.connect(*this, [this] {
        returns_->open = false;
        _feed_message("RESSURGIMENTO ENCERRADO: agora morreu, ficou fora!", kNoWayBack);
    });
}

void BRMode::add_to_world() {
    places_ = map->all_places();
    dark_hands = WeatherView::current().is_night;
    storm_look_ = std::make_unique<StormLook>(*this, built().sky_mat);
    surroundings_ = std::make_unique<Surroundings>(*this);
    InteriorProbes::create(world(), map->b->interior_spots);
    if (WeatherView::current().state == "neve") map->freeze_water();
    add_wildlife();
}

void BRMode::add_screens(Layer&, Hud& hud) {
    hud.add_panel<RoyalePanel>();
    PerfRecorder::attach(*this);
}

Sequence BRMode::draw_map() {
    if (plays_here()) Loading::current().set_progress(0.84f, "Desenhando o minimapa");
    if (const char* path = std::getenv("PLAXEN_FP"); path && *path) write_world_shapes(built(), path);
    const int state = int(std::abs(built().fingerprint()) % 1'000'000'000);
    return render_top_map(Vec3(0), map->minimap_half(), printf_text("%s_%d", ground.kept_as, state), ROOFS);
}

Sequence BRMode::show_ahead() {
    constexpr int kMostPlaces = 16;
    std::vector<Vec3> ground;
    for (const MapPlace& place : map->all_places())
        ground.emplace_back(place.pos.x, map->terrain_height(place.pos), place.pos.z);
    return AquecerEfeitos::run(Ref<Placed>(this), std::move(ground), {}, kMostPlaces);
}

void BRMode::spawn_bots() {
    park_vehicles(world(), *map, game().fx_rng);
    add_bots();
    fill_view();  // the others hear of the planes before the first step
}

void BRMode::equip_player() {
    player->weapon->reset_loadout();
    for (const GrenadeKind& it : WeaponData::GRENADES) player->weapon->inv.set_count(it.id, 0);
    player->set_plates(Player::START_PLATES);
    player->armor = 0;
}

void BRMode::take_start(const ClientStart& start) {
    GameMode::take_start(start);
    told_start_ = start;
    loot_zone = {start.loot_zone.pos, start.loot_zone.r};
}

void BRMode::start_match() {
    add_bears();
    if (told_start_) {
        std::vector<Flight> flights;
        for (const RoyaleView::Flight& it : told_start_->planes) flights.push_back({it.pos, it.dir});
        if (!flights.empty()) {
            planes_.take_off(world(), flights, told_start_->my_plane, map->half);
            planes_.correct(told_start_->plane_travel);
        }
    }
    comes_late_ = told_start_ && !planes_.flying();
    if (plays_here()) {
        equip_player();
        if (planes_.flying())
            player->board_plane(planes_.mine(), planes_.my_flight().dir * Flight::JUMP_SPEED);
    }
    if (plays_here()) {
        surroundings_->begin();
        GameEvents::start(*this, built().sky_mat, event_, season_);
    }
    fill_view();
    _feed_message(
        printf_text("Salte do avião com {ESPAÇO|jump}! Clima: %s", WeatherView::current().state_name()),
        NEWS);
}

void BRMode::net_rejoined(const Record& snapshot) {
    GameMode::net_rejoined(snapshot);
    if (snapshot.empty() || snapshot.flag("in_plane")) return;
    comes_late_ = false;
    if (!snapshot.flag("alive")) {
        player->set_inactive();
        return watch_others();
    }
    const Value* pos = snapshot.find("pos");
    const Vec3* place = pos ? pos->as<Vec3>() : nullptr;
    player->respawn_at(place ? *place : player->feet());
    _restore_player(snapshot);
    if (player->height_above_ground() > Player::LOW_CHUTE_MIN)
        player->drop_from_sky();  // the line fell on the way down
}

void BRMode::leave() {
    Graphics::of_current().set_global("storm_burn", 0.0f);
    Graphics::of_current().set_global("storm_radius", 100000.0f);
    GameMode::leave();
}

// --- its turn ----------------------------------------------------------------------------------------------

void BRMode::play(float dt) {
    ProfScope all("modo_fisica");
    {
        ProfScope prof("modo_avioes");
        fly(dt);
        supplies_.step(dt);
    }
    bring_back(match_time);
    advance_storm(dt);
    burn(dt);
    uav_.step(dt, combatants);
    if (decides()) {
        offer_contracts(dt);
        bot_looting_.step(combatants, *this);
    }
    if (plays_here()) surroundings_->step(dt, player->feet());
    tell_of_zone();
    fill_view();
    storm_look_->show(*storm_, view_.next.look, player, plays_here());
    if (decides()) judge_end();
}

void BRMode::advance_storm(float dt) {
    ProfScope prof("modo_tempestade");
    if (!decides()) return storm_->ease(dt);
    const Storm::News news = storm_->step(dt, int(combatants.size()), game().fx_rng);
    tell(news);
    send_events(dt, news);
}

void BRMode::tell(const Storm::News& news) {
    if (news.marked) {
        ++zone_version;
        if (decides() && Storm::PHASES[storm_->phase].move > 0)
            _feed_message("Zona movel! O circulo vai andar pelo mapa - siga a marca!", kMoves);
        else
            _feed_message("Nova zona segura marcada no mapa!", kCircle);
        if (storm_->phase == Returns::REVIDA_LAST_PHASE && player && player->alive && player->has_revida)
            _feed_message("O REVIDA não funciona mais: agora morreu, ficou fora!", kNoWayBack);
    }
    if (news.advances) _feed_message("O fogo está avançando!", kFire);
}

void BRMode::tell_of_zone() {
    constexpr float kAfter = 2;  // [s]
    if (match_time < kAfter || loot_zone.r <= 0 || std::exchange(zone_told_, true)) return;
    _feed_message("Área de loot especial marcada no mapa! 2 baús premium lá.", kGold);
}

void BRMode::follow(const RoyaleClock& clock) {
    if (decides() || state == State::LOADING) return;
    match_time = clock.match_time;
    told_alive_ = clock.alive_count;
    planes_.correct(clock.plane_travel);
    tell(storm_->follow(clock));
    if (std::exchange(comes_late_, false))  // now that this machine knows where the fire is
        bring_back_player(return_spot(*storm_, *map, Returns::By::token, game().fx_rng));
}

void BRMode::take_over() {
    knows_belongings_ = false;
    storm_->go_on();
    arm_raid();
    seat_again();
    for (ChestBody* chest : Things::current().all<ChestBody>())
        chest->opened.connect(*this, [this](ChestBody& it) { _on_chest_opened(it); });
}

// Once a second, each machine for the fighters that it plays. It spares those who come from the plane or come back, but
// nobody outlives the others by leaping off a tower.
void BRMode::burn(float dt) {
    burn_in_ += dt;
    if (burn_in_ < 1) return;
    ProfScope prof("modo_dano_fogo");
    burn_in_ -= 1;
    Damage flames;
    flames.name = cause::storm;
    flames.storm = true;
    const auto fighters = combatants;  // a death may change them
    for (const Ref<Fighter>& one : fighters) {
        if (!one || !one->alive || one->arrives() || is_in_zone(one->world_position())) continue;
        const auto* bot = dynamic_cast<const BotSoldier*>(one.get());
        if (bot && bot->puppet) continue;
        one->take_damage(storm_->damage(), one->world_position() + Vec3(0, 0.5f, 0), nullptr, flames);
        if (one != player) continue;
        zone_hit_at_ = match_time;
        storm_look_->hurt(view_.next.look);
    }
    const bool outside = plays_here() && player->alive && !player->arrives() && !is_in_zone(player->feet());
    storm_look_->breathe(outside && view_.next.look == StormLook::snow);
}

void BRMode::offer_contracts(float dt) {
    constexpr float kAfter = 3;  // [s]
    if (!plays_here() || !player->alive) return;
    if (!contracts_.step(dt, !player->is_skydiving() && match_time > kAfter, game().fx_rng)) return;
    const Contracts::Contract& it = *contracts_.running;
    _feed_message(Accents::fix(printf_text("NOVO CONTRATO: %s - %s (+%d XP)", to_upper(it.name),
                                           printf_text(it.txt, it.goal), it.xp)),
                  kContract);
}

void BRMode::contract_step(std::string_view kind) {
    const Contracts::Contract* fulfilled = contracts_.progress(kind);
    if (!fulfilled) return;
    Progress::add_xp(fulfilled->xp, "contrato " + std::string(fulfilled->name));
    _feed_message(
        Accents::fix(printf_text("CONTRATO CUMPRIDO: %s  +%d XP", to_upper(fulfilled->name), fulfilled->xp)),
        GOOD_NEWS);
}

bool BRMode::start_uav(Fighter& user) {
    uav_.start(user);
    _feed_message(printf_text("VANT no ar! Inimigos no minimapa por %d s", int(Uav::UAV_TIME)), kDrone);
    return true;
}

void BRMode::fill_view() {
    view_.resurgence = resurgence;
    view_.match_time = match_time;
    view_.next = {storm_->next.center, storm_->next.radius, StormLook::look_of(WeatherView::current())};
    view_.storm = *storm();
    view_.phase = storm_->phase, view_.shrinking = storm_->shrinking;
    view_.storm_time_left = storm_->timer, view_.storm_dps = storm_->damage();
    view_.zone_hit_at = zone_hit_at_;
    view_.alive_count = alive_count();
    view_.uav_left = uav_.left, view_.uav_sweep = uav_.sweep / Uav::UAV_SWEEP;
    view_.uav_points = uav_.points;
    view_.contract = {};
    if (const Contracts::Contract* it = contracts_.running)
        view_.contract = {std::string(it->name), std::string(it->txt), it->goal, contracts_.n};
    view_.planes.clear();
    for (size_t i = 0; i < planes_.flights().size(); ++i)
        view_.planes.push_back(
            {planes_.plane(i).position(), planes_.flights()[i].dir, &planes_.plane(i) == planes_.mine()});
    show_events();
    view_.loot_zone = {};
    if (loot_zone_active()) view_.loot_zone = {loot_zone.pos, loot_zone.r};
    view_.plane_travel = planes_.travel();  // to their end, also once they are gone
    view_.resurge_open = resurgence && returns_->open;
    view_.resurge_left = player ? returns_->left(*player, match_time) : -1;
    view_.resurge_safe_left = player ? returns_->safe_left(*player, match_time) : 0;
    view_.last_wave = returns_->last_wave(storm_->phase);
}

}  // namespace game
