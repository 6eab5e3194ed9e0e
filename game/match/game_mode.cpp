// How a match comes about, in order, and its turn once it is played.
#include "game/match/game_mode.h"

#include <fmt/format.h>

#include "engine/base/clock.h"
#include "engine/scene/draw_ahead.h"
#include "game/cameras/match_cameras.h"
#include "game/content/loading_screen.h"
#include "game/content/pre_carga.h"
#include "game/content/warm_up.h"
#include "game/content/weapon_portrait.h"
#include "game/core/settings.h"
#include "game/hud/hud.h"
#include "game/hud/inventory_menu.h"
#include "game/hud/pause_menu.h"
#include "game/match/aquecer_efeitos.h"
#include "game/match/night_lights.h"
#include "game/player/body/fp_arms.h"
#include "game/player/body/skins.h"
#include "game/player/player.h"
#include "game/shared/hud_calls.h"
#include "game/shared/loading.h"
#include "game/shared/makers.h"
#include "game/shared/network.h"
#include "game/shared/replication.h"
#include "game/weapons/grenade.h"
#include "game/weapons/hit_effects.h"
#include "game/weapons/viewmodel.h"
#include "game/weapons/weapon.h"
#include "game/worldkit/builder/world_print.h"
#include "game/worldkit/map_render.h"
#include "game/worldkit/scene/built_map.h"
#include "game/worldkit/weather.h"

namespace game {

GameMode::GameMode() { state = State::LOADING; }
GameMode::~GameMode() = default;

bool GameMode::decides() { return !Network::current().is_client(); }
bool GameMode::plays_here() { return !Network::current().dedicated(); }

constexpr int64_t WARM_UP_TIME = 20'000;  // [µs] of a frame behind the loading screen

static void progress(float share, std::string_view stage) { Loading::current().set_progress(share, stage); }

void GameMode::enter() {
    join(Group::game_mode);
    Mode::make_current();
    Rejoin::make_current();
    if (decides()) Host::make_current();

    // Every machine draws the same map, so nothing else may draw in between.
    const Network& net = Network::current();
    game().match_rng.set_state(net.is_online() ? uint64_t(net.match_settings.seed) : game().fx_rng.next());
    prepare();
    map->make_current();
    if (net.is_online()) Replication::current().attach();

    ModeEvents& events = ModeEvents::current();
    events.killed.connect(*this, [this](const Kill& kill) { _feed_kill(kill); });
    events.match_clock.connect(*this, [this](const MatchClock& clock) { take_clock(clock); });
    events.client_start.connect(*this, [this](const ClientStart& it) {
        take_clock(it.clock);
        begin();
    });
    world_ = &add<Placed>();
    world_->name = "Map";
    world_->join(Group::nav_source);
    run(*this, load());
}

Sequence GameMode::load() {
    if (plays_here()) LoadingScreen::create(*this, title(), map->map_name, content).info = loading_info();
    co_await engine::frames(2);
    if (!on_island()) PreCarga::release();
    load_ahead(content);
    if (Graphics::has_display()) {
        read_ahead(FPArms::path_for(Skins::player_skin()));
        const std::string_view first = on_island() ? BuiltMap::SKY_DIR : "";  // an island takes long to build
        co_await until([first] { return all_ahead_loaded(first); }, 30);
    }
    begin_world();
    co_await map->build(*builder_);
    if (Network::current().is_online()) Network::current().world_built(world_print(*builder_));
    progress(0.8f, "Juntando o cenario");
    co_await engine::frames();
    co_await make_world();
    co_await warm_up();
    load_ahead_end();
    co_await draw_map();
    progress(0.88f, "Calculando os caminhos dos bots");
    add_weather();
    add_to_world();
    if (Graphics::has_display()) co_await engine::frames();
    add_player();
    if (Graphics::has_display()) co_await engine::frames();
    if (plays_here()) open_screens();
    if (Graphics::has_display()) co_await engine::frames();
    co_await navigation.bake_navigation(*world_);
    navigation.add_nav_links(builder_->nav_links);  // half of the upper floors have no other way in
    navigation.make_current();
    co_await ready_ground();
    if (decides()) spawn_bots();
    if (plays_here()) co_await show_ahead();
    if (Graphics::has_display())
        co_await until([] { return WeaponPortrait::left() == 0; }, 10);  // for the shop
    gather();
}

void GameMode::begin_world() {
    builder_ = std::make_unique<MapBuilder>(world_seed);
    built_ = std::make_unique<BuiltMap>(*world_, *builder_);
    built_->defer_parts = true;  // without a display nobody needs them
    built_->setup_environment();
    GameSettings::hold_vol_fog(built_->environment, true);
    map->b = builder_.get();
    map->on_progress = progress;
}

// Without a display all comes at once: a match of bots takes the same frames whatever the machine does.
Sequence GameMode::make_world() {
    if (!Graphics::has_display()) {
        built_->flush();
        co_return;
    }
    co_await until([] { return all_ahead_loaded(); }, 30);
    co_await built_->flush_in_turns();
    co_await built_->merge_static();
}

// Nothing that can be fired or thrown holds up the frame that shows it first.
Sequence GameMode::warm_up() {
    HitEffects::warm_effects();
    Grenade::warm_effects();
    if (!Graphics::has_display()) co_return;
    std::vector<std::string_view> all;
    for (const WeaponDef& weapon : WeaponData::DEFS) all.push_back(weapon.id);
    const std::vector<GunJob> jobs = gun_jobs(all);
    int64_t turn = Clock::microseconds();
    for (const GunJob& job : jobs) {
        job.run();
        if (Clock::microseconds() - turn < WARM_UP_TIME) continue;
        co_await engine::frames();
        turn = Clock::microseconds();
    }
    warm_pickups();
    std::vector<std::string_view> guns;
    for (const WeaponDef& weapon : WeaponData::DEFS)
        if (weapon.slot < 2) guns.push_back(weapon.id);
    Viewmodel::warm(guns);
    co_await until([] { return left_to_draw_ahead() == 0; }, 30);
}

Sequence GameMode::render_top_map(Vec3 center, float half, std::string key, float max_y) {
    if (!plays_here() || !Graphics::has_display()) co_return;
    map->top_center = center;
    map->top_half = MapRender::covered_half(half);
    co_await MapRender::render(*world_, {{center.x, center.z}, half, max_y, map->indoor}, std::move(key),
                               map->top_tex);
}

Sequence GameMode::show_ahead() {
    std::vector<Ref<BotSoldier>> bots;
    for (const Ref<Fighter>& one : combatants)
        if (auto* bot = dynamic_cast<BotSoldier*>(one.get())) bots.emplace_back(bot);
    return AquecerEfeitos::run(Ref<Placed>(this), map->spawns, std::move(bots));
}

void GameMode::add_weather() {
    if (map->indoor) return;
    Weather& weather = Weather::create(*built_, *this, night_lamps > 0, first_weather);
    const bool night = weather.is_night;
    BuiltMap::add_fill_lights(*world_, night);
    if (night) setup_night_lights(*world_, night_lamps);
    weather.changed.connect(*this, [this](std::string_view coming) {
        _feed_message(fmt::format("O tempo esta mudando: {}", coming), {0.75f, 0.85f, 1});
    });
}

void GameMode::add_player() {
    const Network& net = Network::current();
    auto made = make<Player>();
    if (net.is_online()) {
        const auto team = net.match_settings.teams.find(net.my_id());
        made->team = team == net.match_settings.teams.end() ? PLAYER_TEAM : team->second;
        made->display_name = net.my_name;
    } else {
        made->team = PLAYER_TEAM;
        made->display_name = "Você";
    }
    const Vec3 place = start_place();
    made->set_position(place);
    made->set_yaw(yaw_forward(-flat(place)));
    player = &add(std::move(made));
    player->set_inactive();
    combatants.emplace_back(player);
    if (!plays_here()) park_server_player();
}

void GameMode::park_server_player() {
    std::erase(combatants, Ref<Fighter>(player));
    player->set_visible(false);
    player->set_position({0, -500, 0});
    auto stop = [](Object& it) {
        it.set_steps(false);
        it.set_frames(false);
        return true;
    };
    stop(*player);
    player->walk(stop);
}

void GameMode::open_screens() {
    Layer& screen = add<Layer>(1);
    Hud& hud = screen.add<Hud>(*player);
    add_screens(screen, hud);
    screen.add<InventoryMenu>(*player);
    screen.add<PauseMenu>();
    add<MatchCameras>(*player);
}

// Everybody waits until the last one has loaded the map.
void GameMode::gather() {
    if (!decides()) {
        loading_text = "Esperando o host comecar...";
        return Replication::current().client_ready();
    }
    Replication::current().host_ready([me = Ref<GameMode>(this)] {
        if (me) me->begin();
    });
}

void GameMode::begin() {
    if (state != State::LOADING) return;
    loading_text.clear();
    state = State::PLAYING;
    GameSettings::release_vol_fog();
    if (decides()) Replication::current().host_started();
    start_match();
}

void GameMode::take_clock(const MatchClock& clock) { match_time = clock.match_time; }

// --- its turn ----------------------------------------------------------------------------------------------

void GameMode::step(float dt) {
    if (state != State::PLAYING) return;
    if (decides() && &Host::current() != this) Host::make_current();  // the old host has gone
    match_time += dt;
    play(dt);
    _prune_feed();
}

void GameMode::frame(float dt) {
    if (state == State::PLAYING && player && HudCalls::present()) prompt_._process_usables(*player, dt);
}

// --- fighters ----------------------------------------------------------------------------------------------

BotSoldier& GameMode::add_bot(std::unique_ptr<BotSoldier> made) {
    made->night = night_lamps > 0 && WeatherView::current().is_night;
    BotSoldier& bot = add(std::move(made));
    combatants.emplace_back(&bot);
    Replication::current().register_bot(bot);
    return bot;
}

// The squared distance to the nearest person [m²]: bots far from all of them may think less often.
float GameMode::nearest_human_dist2(Vec3 point) const {
    float least = kInfinity;
    auto look_at = [&](const Placed& human) {
        const Vec3 way = human.world_position() - point;
        least = std::min(least, glm::dot(way, way));
    };
    if (player && plays_here()) look_at(*player);
    if (!Network::current().is_online()) return least;
    for (const Ref<Fighter>& one : combatants) {
        const auto* remote = dynamic_cast<const BotSoldier*>(one.get());
        if (remote && remote->puppet && remote->net_code > 0 && remote->alive) look_at(*remote);
    }
    return least;
}

}  // namespace game
