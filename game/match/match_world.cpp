// The world of a match: from the map's records to what stands there, the picture of it from above, and its weather.
#include <fmt/format.h>

#include "engine/base/clock.h"
#include "engine/scene/graphics.h"
#include "engine/scene/window.h"
#include "game/content/warm_up.h"
#include "game/core/settings.h"
#include "game/match/game_mode.h"
#include "game/match/night_lights.h"
#include "game/shared/loading.h"
#include "game/worldkit/map_render.h"
#include "game/worldkit/scene/built_map.h"
#include "game/worldkit/weather.h"

namespace game {

void GameMode::begin_world() {
    BuiltMap::set_leve(ground.light);
    builder_ = std::make_unique<MapBuilder>(world_seed);
    built_ = std::make_unique<BuiltMap>(*world_, *builder_);
    built_->defer_parts = true;  // without a display nobody needs them
    built_->join_bodies = ground.merge_bodies;
    built_->setup_environment();
    GameSettings::hold_vol_fog(built_->environment, true);
    map->b = builder_.get();
    map->on_progress = [this](float share, std::string_view stage) {
        Loading::current().set_progress(share, stage);
        if (Graphics::has_display()) built_->begin_ground();
    };
}

// Without a display all comes at once: a match of bots takes the same frames whatever the machine does.
Sequence GameMode::make_world() {
    if (Graphics::has_display()) {
        co_await until([] { return all_ahead_loaded(); }, 30);
        co_await built_->merge_static(ground.merge);
    } else {
        built_->flush();
    }
    if (ground.merge_bodies > 0) {
        const int64_t began = Clock::milliseconds();
        const BuiltMap::MergedBodies joined = built_->merge_bodies(ground.merge_bodies);
        if (Machine::variable_set("PLAXEN_TEMPOS"))
            fmt::print("  [tempo] juntar colisoes: {} corpos viraram {} ({} ms)\n", joined.candidates,
                       joined.made, Clock::milliseconds() - began);
    }
    if (ground.kept_as.empty()) co_return;
    fingerprint_ = built_->fingerprint();
}

Sequence GameMode::render_top_map(Vec3 center, float half, std::string key, float max_y) {
    if (!plays_here() || !Graphics::has_display()) co_return;
    map->top_center = center;
    map->top_half = MapRender::covered_half(half);
    co_await MapRender::render(*world_, {{center.x, center.z}, half, max_y, map->indoor}, std::move(key),
                               map->top_tex);
}

void GameMode::add_weather() {
    if (map->indoor) return;
    Weather& weather = Weather::create(*built_, *this, night_lamps > 0, first_weather);
    const bool night = weather.is_night;
    BuiltMap::add_fill_lights(*world_, night);
    if (night) setup_night_lights(*world_, night_lamps);
    weather.changed.connect(*this, [this](std::string_view coming) {
        _feed_message(fmt::format("O tempo está mudando: {}", coming), {0.75f, 0.85f, 1});
    });
}

}  // namespace game
