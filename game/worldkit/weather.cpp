#include "game/worldkit/weather.h"

#include <numeric>

#include "engine/base/exact.h"
#include "engine/base/hash.h"
#include "engine/base/printf_text.h"
#include "engine/base/prof.h"
#include "engine/scene/environment.h"
#include "engine/scene/graphics.h"
#include "engine/scene/light.h"
#include "game/core/settings.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"

namespace game {
namespace {

constexpr float kSnowTime = 50;  // [s] until the ground is white
constexpr const char* kValues[] = {"weather_night", "weather_rain", "weather_wet", "weather_snow",
                                   "weather_wind"};

// Each change of the sky makes the renderer work out its light anew, so what nobody would see is left out.
void change_to(Material& sky, std::string_view name, float value) {
    if (!sky.find(name) || std::abs(sky.real(name) - value) > 0.002f) sky.set(name, value);
}

}  // namespace

Weather::Course Weather::draw_course(Rng& rng, bool night_ok, std::string_view first) {
    Course it;
    if (night_ok) it.night = rng.real() < NIGHT_CHANCE;
    if (!first.empty()) {
        it.begins = weather_state(first).key;
        it.night = weather_state(first).at_night();
    } else {
        const auto states = weather_states();
        const int all = std::accumulate(states.begin(), states.end(), 0,
                                        [](int sum, const WeatherState& s) { return sum + s.weight; });
        const uint32_t drawn = rng.u32();
        int left = it.night ? -1 : int(drawn % uint32_t(all));
        it.begins = "noite";
        for (const WeatherState& state : states)
            if (left >= 0 && (left -= state.weight) < 0) it.begins = state.key;
    }
    const auto next = weather_state(it.begins).next;
    const bool turns = rng.real() < 0.5;
    if (turns && !next.empty()) it.turns_into = next[rng.u32() % next.size()];
    it.after = float(rng.real(90, 260));
    if (it.begins == "noite") {  // every night ends
        it.turns_into = "amanhecer";
        it.after = float(rng.real(60, 150));
    }
    return it;
}

Weather& Weather::create(const BuiltMap& map, Object& parent, bool night_ok, std::string_view first) {
    auto made = make<Weather>();
    made->air_ = map.environment;
    made->sun_ = map.sun_light;
    made->sky_ = map.sky_mat;
    const Network& net = Network::current();
    const uint64_t seed = net.is_online()
                              ? uint64_t(stable_hash(printf_text("clima%d", int(net.match_settings.seed))))
                              : Game::current().fx_rng.next();
    Rng rng(seed);
    made->course_ = draw_course(rng, night_ok, first);
    return parent.add(std::move(made));
}

void Weather::enter() {
    make_current();
    state = course_.begins;
    is_night = course_.night;
    look_ = weather_state(state).look;
    snow_ = look_.falls.snow;
    effects_ = &add<WeatherEffects>();
    apply();
}

void Weather::leave() {
    for (const char* value : kValues) Graphics::of_current().set_global(value, 0.0f);
}

void Weather::frame(float dt) {
    ProfScope measured("clima");
    // A player who comes back into a match finds the same weather as the others.
    const float before = std::exchange(time_, std::max(time_ + dt, Mode::current().match_time));
    change();
    snow_ = toward(snow_, look_.falls.snow, (time_ - before) / kSnowTime);
    const float share = ease(0.8f, dt);
    for (float PlaceTone::*it : {&PlaceTone::temp, &PlaceTone::sat, &PlaceTone::con, &PlaceTone::green})
        tone_.*it = lerp(tone_.*it, tone_goal_.*it, share);
    if (!Network::current().dedicated()) apply();  // nobody sees it there
}

// At most once in a match.
void Weather::change() {
    std::string_view& next = course_.turns_into;
    if (next.empty() || time_ < course_.after) return;
    const bool begins = blend_ == 0;
    blend_ = clamp01((time_ - course_.after) / (next == "amanhecer" ? DAWN_TIME : BLEND_TIME));
    if (begins && blend_ > 0 && blend_ < 1) changed(weather_state(next).name);
    look_ = blend(weather_state(state).look, weather_state(next).look, smoothstep(0, 1, blend_));
    if (blend_ < 1) return;
    state = next;
    next = {};
    blend_ = 0;
}

ColorGrade Weather::grade() const {
    const ColorGrade& a = weather_state(state).grade;
    const ColorGrade& b = course_.turns_into.empty() ? a : weather_state(course_.turns_into).grade;
    const float t = smoothstep(0, 1, blend_);
    ColorGrade it{lerp(a.temp, b.temp, t) + tone_.temp, lerp(a.sat, b.sat, t) + tone_.sat,
                  lerp(a.con, b.con, t) + tone_.con, lerp(a.lift, b.lift, t), lerp(a.gain, b.gain, t)};
    it.gain.y *= 1 + tone_.green;
    return it;
}

// --- what it does to the world -----------------------------------------------------------------------------

void Weather::apply() {
    color_sky();
    color_air();
    tell_surfaces();
    effects_->show(look_);
}

void Weather::color_sky() {
    const WeatherLook::Sky& sky = look_.sky;
    const float flash = effects_->flash();
    if (sky_) {
        change_to(*sky_, "w_over", sky.over);
        change_to(*sky_, "w_mist", sky.mist);
        change_to(*sky_, "energy", sky.energy);
        change_to(*sky_, "drift", 0.001f + 0.003f * look_.falls.wind);
        change_to(*sky_, "sun_strength", sky.disc);
        change_to(*sky_, "flash", flash);
        change_to(*sky_, "night", sky.night);
        change_to(*sky_, "stars", sky.stars);
        change_to(*sky_, "vol_clouds", GameSettings::v("quality").whole() == 3);
        change_to(*sky_, "cloud_cover", 0.42f + 0.3f * sky.over);
    }
    if (!sun_) return;
    sun_->energy = (look_.sun.energy + 2 * flash) * (1 - 0.85f * event_dark);
    sun_->color = look_.sun.color;
    sun_->shadow_opacity = look_.sun.shadow;
    const Vec3 toward = BuiltMap::toward_sun(look_.sun.height);
    if (glm::distance(sun_->world().basis[2], toward) > 1e-4f)
        sun_->set_local({looking_along(-toward), Vec3(0)});
}

void Weather::color_air() {
    if (!air_) return;
    const WeatherLook::Air& air = look_.air;
    const float view = std::max(float(GameSettings::v("view_distance").real()), 1.0f);
    air_->ambient_energy = air.ambient + 1.5f * effects_->flash();
    air_->exposure = air.exposure;
    // The eye never gets so used to a night that it looks like day, nor to snow that it looks grey.
    constexpr float kDay = 0.34f, kEvening = 0.27f, kNight = 0.08f, kSnow = 0.5f, kEclipse = 0.12f;
    const float low = smoothstep(30, 10, look_.sun.height), dark = clamp01(look_.sky.night / 0.75f);
    air_->auto_exposure_mean = lerp(lerp(lerp(kDay, kEvening, low), kSnow, snow_), kNight, dark * dark);
    air_->auto_exposure_mean = lerp(air_->auto_exposure_mean, kEclipse, event_dark);
    constexpr float kMost = 4, kMostAtNight = 6;  // or walls that the moon does not reach are black
    air_->auto_exposure_max = lerp(kMost, kMostAtNight, dark);
    air_->fog_color = air.fog_color;
    // Thick weather lies low, and from above the island is seen on every machine: that is where players choose their
    // landing. What is large is drawn that far with any setting.
    constexpr float kLow = 60, kHigh = 220, kClear = 0.4f;  // [m]; half the fog of a clear day
    constexpr float kViewFromAbove = 500;                   // [m]
    const Camera* camera = Graphics::of_current().camera.get();
    const float high = camera ? smoothstep(kLow, kHigh, camera->world_position().y) : 0,
                fog = lerp(air.fog, std::min(air.fog, kClear), high);
    air_->fog_density = 0.9f / lerp(view, std::max(view, kViewFromAbove), high) * fog;
    // Of the usual measure a third: light gathers more strongly in our air, and a sunny day would turn grey.
    constexpr float kThinner = 0.36f;
    air_->volumetric_density = kThinner * (0.0004f + 0.0016f * fog);
    air_->volumetric_color = air.fog_color.lightened(0.15f);
}

void Weather::tell_surfaces() {
    Graphics& graphics = Graphics::of_current();
    const WeatherLook::Falls& falls = look_.falls;
    const float values[] = {look_.sky.night, falls.rain, falls.wet, snow_, falls.wind};
    for (size_t i = 0; i < std::size(values); ++i) graphics.set_global(kValues[i], values[i]);
    const float turn = 0.65f + 0.6f * std::sin(0.013f * time_);  // it swings slowly
    graphics.set_global("wind_dir", Vec2(std::cos(turn), std::sin(turn)));
}

}  // namespace game
