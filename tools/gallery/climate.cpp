#include "tools/gallery/climate.h"

#include "engine/scene/environment.h"
#include "game/match/night_lights.h"
#include "game/worldkit/post_fx.h"
#include "game/worldkit/weather.h"

using namespace game;

void gallery::Climate::enter() {
    if (!PostFX::instance()) add<PostFX>();  // a player brings one
}

void gallery::Climate::change(const std::string& state) {
    if (now_) now_->free();
    now_ = &add<Placed>();
    const Weather& weather = Weather::create(map_, *now_, true, state);
    BuiltMap::add_fill_lights(*now_, weather.is_night);
    constexpr int kLamps = 320;  // as on the island
    if (weather.is_night) setup_night_lights(*now_, kLamps);
    // The new sky's light comes over fifty pictures, but at once where it has another size.
    int& size = map_.environment->sky_radiance;
    size = size == 128 ? 256 : 128;
}
