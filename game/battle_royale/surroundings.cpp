#include "game/battle_royale/surroundings.h"

#include <algorithm>

#include "game/core/sound/made_sounds.h"
#include "game/core/sound/sfx.h"
#include "game/shared/water.h"
#include "game/shared/weather.h"

namespace game {

constexpr float SEA_FAR = -46, SEA_NEAR = -11, SILENT = -60;  // [dB]

Surroundings::Surroundings(Placed& match) : match_(match), places_(GameMap::current().all_places()) {}

void Surroundings::begin() {
    birds_.player = Sfx::start_ambience(match_);
    if (!birds_.player) return;
    birds_near_ = birds_.player->volume_db;
    birds_.player->volume_db = SILENT;  // the match begins in a plane
}

void Surroundings::step(float dt, Vec3 place) {
    constexpr float kEvery = 0.6f, kFades = 10;  // [s], [dB/s]
    for (Loop* it : {&birds_, &sea_})
        if (it->player) it->player->volume_db = toward(it->player->volume_db, it->goal, kFades * dt);
    look_in_ -= dt;
    if (look_in_ > 0) return;
    look_in_ = kEvery;
    look_round(place);
}

void Surroundings::look_round(Vec3 place) {
    constexpr float kAround = 1.25f;  // of a place's radius
    const auto here = std::ranges::find_if(
        places_, [&](const MapPlace& it) { return flat_distance(it.pos, place) < kAround * it.r; });
    WeatherView::current().set_place_tone(here == places_.end() ? "" : here->kind);
    listen(place);
}

// Who flies hears neither the trees nor the shore below.
void Surroundings::listen(Vec3 place) {
    constexpr float kLoud = 6, kHeard = 90;  // [m]
    auto near = [](float distance) { return 1 - smoothstep(kLoud, kHeard, distance); };
    const GameMap& map = GameMap::current();
    const float height = place.y - map.terrain_height(place);
    birds_.goal = lerp(SILENT, birds_near_, near(height));

    if (!map.has_coast()) return;
    const float close = near(std::hypot(map.shore_dist(place), height));
    sea_.goal = Water::get().water_test ? lerp(SEA_FAR, SEA_NEAR, close) : SILENT;
    if (sea_.player || sea_.goal <= SEA_FAR) return;
    const SoundPtr waves = Sfx::stream("eventos/mar_loop");
    if (!waves) return;
    sea_.player = &match_.add<SoundPlayer>();
    sea_.player->sound = looped(waves);
    sea_.player->volume_db = SEA_FAR;
    sea_.player->play();
}

}  // namespace game
