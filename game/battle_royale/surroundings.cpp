#include "game/battle_royale/surroundings.h"

#include <algorithm>

#include "game/core/sound/made_sounds.h"
#include "game/core/sound/sfx.h"
#include "game/shared/water.h"
#include "game/shared/weather.h"

namespace game {

constexpr float SEA_FAR = -46, SEA_NEAR = -11, SILENT = -60;  // [dB]

Surroundings::Surroundings(Placed& match)
    : match_(match), places_(GameMap::current().all_places()), sea_goal_(SILENT) {}

void Surroundings::step(float dt, Vec3 place) {
    constexpr float kEvery = 0.6f, kFades = 10;  // [s], [dB/s]
    if (sea_) sea_->volume_db = toward(sea_->volume_db, sea_goal_, kFades * dt);
    look_in_ -= dt;
    if (look_in_ > 0) return;
    look_in_ = kEvery;
    look_round(place);
}

void Surroundings::look_round(Vec3 place) {
    constexpr float kAround = 1.25f;         // of a place's radius
    constexpr float kLoud = 6, kHeard = 90;  // [m] from the shore
    const auto here = std::ranges::find_if(
        places_, [&](const MapPlace& it) { return flat_distance(it.pos, place) < kAround * it.r; });
    WeatherView::current().set_place_tone(here == places_.end() ? "" : here->kind);

    const GameMap& map = GameMap::current();
    if (!map.has_coast()) return;
    const float near = 1 - smoothstep(kLoud, kHeard, map.shore_dist(place));
    sea_goal_ = Water::get().water_test ? lerp(SEA_FAR, SEA_NEAR, near) : SILENT;
    if (sea_ || sea_goal_ <= SEA_FAR) return;
    const SoundPtr waves = Sfx::stream("eventos/mar_loop");
    if (!waves) return;
    sea_ = &match_.add<SoundPlayer>();
    sea_->sound = looped(waves);
    sea_->volume_db = SEA_FAR;
    sea_->play();
}

}  // namespace game
