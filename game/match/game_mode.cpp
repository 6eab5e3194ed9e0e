// The start of a match, step by step, and what it does in each step of play.
#include "game/match/game_mode.h"

#include "engine/scene/graphics.h"
#include "engine/scene/window.h"
#include "game/content/loading_screen.h"
#include "game/content/map_cache.h"
#include "game/content/portrait_studio.h"
#include "game/content/warm_up.h"
#include "game/core/career/progress.h"
#include "game/core/settings.h"
#include "game/match/start_trail.h"
#include "game/player/player.h"
#include "game/shared/cameras.h"
#include "game/shared/hud_calls.h"
#include "game/shared/loading.h"
#include "game/shared/network.h"
#include "game/shared/replication.h"
#include "game/shared/watchers.h"
#include "game/shared/weather.h"
#include "game/worldkit/builder/world_fingerprint.h"
#include "game/worldkit/scene/built_map.h"

namespace game {

GameMode::GameMode() { state = State::LOADING; }
// First, since a worker may still build it from members of this object.
GameMode::~GameMode() { map.reset(); }

bool GameMode::decides() { return !Network::current().is_client(); }
bool GameMode::plays_here() { return !Network::current().dedicated(); }

static void progress(float share, std::string_view stage) { Loading::current().set_progress(share, stage); }

void GameMode::enter() {
    join(Group::game_mode);
    Mode::make_current();
    Rejoin::make_current();
    if (decides()) Host::make_current();
    Progress::reset_match();  // the one before may have been broken off to start anew

    // Every machine must choose the same map, so nothing else may take random numbers in between.
    const Network& net = Network::current();
    game().match_rng.set_state(net.is_online() ? uint64_t(net.match_settings.seed) : game().fx_rng.next());
    prepare();
    map->make_current();
    if (net.is_online()) Replication::current().attach();

    obey(ModeEvents::current());
    world_ = &add<Placed>();
    world_->name = "Map";
    world_->join(Group::nav_source);
    run(*this, load());
}

void GameMode::obey(ModeEvents& events) {
    events.killed.connect(*this, [this](const Kill& kill) { _feed_kill(kill); });
    events.match_clock.connect(*this, [this](const MatchClock& clock) { take_clock(clock); });
    events.client_start.connect(*this, [this](const ClientStart& start) {
        take_start(start);
        begin();
    });
}

Sequence GameMode::load() {
    if (plays_here()) LoadingScreen::create(*this, title(), map->map_name, content).info = loading_info();
    co_await engine::frames(2);
    co_await read_files();
    begin_world();
    const bool beside = Graphics::has_display() && all_ahead_loaded();  // the menu has read its files
    if (beside) run(*this, warm_up());                                  // while workers build the map
    co_await map->build(*builder_);
    if (Network::current().is_online()) Network::current().world_built(world_fingerprint(*builder_));
    StartTrail trail;
    progress(0.8f, "Juntando o cenario");
    co_await engine::frames();
    trail.done("1º quadro");
    joins_ = true;
    co_await make_world();
    joins_ = false;
    trail.done("merge_static");
    if (!beside) co_await warm_up();
    co_await until([this] { return warm_; });
    load_ahead_end();
    trail.done("warm_guns");
    co_await draw_map();
    trail.done("foto do minimapa");
    progress(0.88f, "Calculando os caminhos dos bots");
    add_weather();
    add_to_world();
    trail.done("clima+bichos+fogo");
    if (Graphics::has_display()) co_await engine::frames();
    add_player();
    if (Graphics::has_display()) co_await engine::frames();
    if (plays_here()) open_screens();
    trail.done("jogador+hud");
    if (Graphics::has_display()) co_await engine::frames();
    if (decides() || ground.clients_find_ways) co_await find_ways();
    trail.done("malha de caminho");
    co_await ready_ground();
    trail.done("warm_common");
    const bool hosts = decides();
    if (hosts) co_await fill_world();
    trail.done("loot e baus");
    if (hosts) spawn_bots();
    trail.done("veiculos, aviao, bots");
    if (plays_here()) co_await show_ahead();
    if (Graphics::has_display())
        co_await until([] { return PortraitStudio::left() == 0; }, 10);  // for the shop's pictures
    if (decides() && !hosts) co_await people_world();                    // the host has died meanwhile
    if (plays_here() && Graphics::has_display()) {                       // its first pictures take long
        constexpr int kFirst = 4;
        Loading::current().show_world();
        co_await engine::frames(kFirst);
    }
    gather();
}

Sequence GameMode::find_ways() {
    const Value stamp = ground.kept_as.empty() ? Value() : List{int64_t(builder_->rng.state()), fingerprint_};
    co_await navigation.bake_navigation(*world_, ground.nav_cell, ground.kept_as, stamp,
                                        MatchNavigation::tiles_with_houses(*builder_));
    navigation.add_nav_links(builder_->nav_links);  // half of the upper floors have no other way in
    navigation.make_current();
    if (!ground.kept_as.empty()) MapCache::prune_old_caches();
}

// Everybody waits until the last one has loaded the map.
void GameMode::gather() {
    if (!decides()) {
        waits_for_host_ = true;
        loading_text = "Esperando o host comecar...";
        return Replication::current().client_ready();
    }
    Host::make_current();  // the one before may have gone while this match loaded
    Replication::current().host_ready([me = Ref<GameMode>(this)] {
        if (me) me->begin();
    });
}

void GameMode::begin() {
    if (state != State::LOADING) return;
    loading_text.clear();
    state = State::PLAYING;
    GameSettings::release_vol_fog();
    Machine::give_room_back();  // loading took much more than it left
    if (decides()) Replication::current().host_started();
    start_match();
}

void GameMode::take_start(const ClientStart& start) { take_clock(start.clock); }
void GameMode::take_clock(const MatchClock& clock) { match_time = clock.match_time; }

// --- its turn ----------------------------------------------------------------------------------------------

void GameMode::step(float dt) {
    if (decides() && &Host::current() != this) succeed_host();
    if (state != State::PLAYING) return;
    match_time += dt;
    play(dt);
    break_of_day();
    _prune_feed();
    if (!decides()) find_ways_ahead();
}

// Bots see as far as people again, and need no lamps.
void GameMode::break_of_day() {
    WeatherView& weather = WeatherView::current();
    if (!weather.is_night || weather.night() >= 0.5f) return;
    weather.is_night = dark_hands = false;
    for (const Ref<Fighter>& one : combatants)
        if (auto* bot = dynamic_cast<BotSoldier*>(one.get())) bot->night = false;
    _feed_message("O dia está nascendo!", {1, 0.75f, 0.45f});
}

// --- the host has gone, and this machine goes on -----------------------------------------------------------

void GameMode::succeed_host() {
    Host::make_current();
    if (state == State::PLAYING) {
        take_over();
        run(*this, find_footing());
    } else if (std::exchange(waits_for_host_, false)) {
        run(*this, begin_instead());
    }
}

// Bots stand until they know their ways.
Sequence GameMode::find_footing() {
    if (!navigation.mesh()) {
        freeze_bots = true;
        if (finds_ways_)
            co_await until([this] { return navigation.mesh() != nullptr; });
        else
            co_await find_ways();
        freeze_bots = false;
    }
    for (const Ref<Fighter>& one : combatants)
        if (auto* bot = dynamic_cast<BotSoldier*>(one.get()); bot && !bot->puppet) bot->find_footing();
}

// On the machine that goes on first if the host is lost, once its player has a quiet moment: this takes a slow machine
// half a minute.
void GameMode::find_ways_ahead() {
    constexpr float kQuiet = 15;  // [s] without a shot or a hit
    if (finds_ways_ || navigation.mesh() || match_time < kQuiet || !Network::current().follows_host()) return;
    if (player->alive && (player->since_damage < kQuiet || player->time - player->last_shot_time < kQuiet ||
                          player->is_skydiving()))
        return;
    finds_ways_ = true;
    run(*this, find_ways());
}

Sequence GameMode::fill_world() {
    if (!navigation.mesh()) co_await find_ways();
    co_await strew();
}

Sequence GameMode::people_world() {
    co_await fill_world();
    spawn_bots();
}

Sequence GameMode::begin_instead() {
    co_await people_world();
    gather();
}

void GameMode::frame(float dt) {
    if (!player || !HudCalls::present()) return;
    if (state == State::PLAYING)
        offers_usable(dt);
    else
        HudCalls::current().interact_text.clear();  // or it would shine through the text at the end
}

// --- fighters ----------------------------------------------------------------------------------------------

BotSoldier& GameMode::add_bot(std::unique_ptr<BotSoldier> made) {
    made->night = night_lamps > 0 && WeatherView::current().is_night;
    BotSoldier& bot = add(std::move(made));
    combatants.emplace_back(&bot);
    Replication::current().register_bot(bot);
    return bot;
}

// The squared distance to the nearest person, or to the fighter that is being watched [m²]: bots far from all may
// think less often.
float GameMode::nearest_human_dist2(Vec3 point) const {
    float least = kInfinity;
    auto look_at = [&](const Placed& human) {
        const Vec3 way = human.world_position() - point;
        least = std::min(least, glm::dot(way, way));
    };
    if (player && plays_here()) look_at(*player);
    if (const Fighter* watched = Cameras::current().watched()) look_at(*watched);
    if (!Network::current().is_online()) return least;
    for (const Ref<Fighter>& one : combatants)
        if (one && one->alive && one != player && is_person(*one)) look_at(*one);
    for (const auto& [who, watched] : Watchers::current().watched)
        if (who && watched) look_at(*watched);
    return least;
}

}  // namespace game
