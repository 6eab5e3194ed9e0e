// The match's sky, sun, air and exposure, before anything is built; the switch to indoors; soft light in
// houses.

#include "engine/scene/environment.h"

#include <cmath>

#include "engine/files/file_tree.h"
#include "engine/scene/graphics.h"
#include "engine/scene/room_light.h"
#include "engine/scene/window.h"
#include "game/core/settings.h"
#include "game/shared/weather.h"
#include "game/worldkit/glass_panes.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

// Takes the match's air away with the match, so that no menu or next scene inherits it.
class MatchAir : public Object {
public:
    EnvironmentPtr air;
    void enter() override { Graphics::of_current().environment = air; }
    void leave() override {
        Graphics& graphics = Graphics::of_current();
        if (graphics.environment == air) graphics.environment = std::make_shared<Environment>();
    }
};

// Daylight that came in by the windows, as the walls of a storey throw it back: what the sky has of it outside, less in
// rain, hardly any at night.
class FillLights : public Placed {
public:
    void add_light(const FillSpot& spot, bool night);
    void frame(float) override {
        const float now = energy();
        if (std::abs(now - shown_) < 0.003f) return;
        shown_ = now;
        for (PointLight* light : find_all<PointLight>()) light->energy = now;
    }

private:
    static float energy() {
        constexpr float kDay = 0.09f, kNight = 0.025f, kRain = 0.45f, kDark = 0.7f;
        const WeatherView& weather = WeatherView::current();
        return lerp(kDay, kNight, clamp01(weather.night() / kDark)) * (1 - kRain * weather.rain());
    }
    float shown_ = energy();
};

void FillLights::add_light(const FillSpot& spot, bool night) {
    RoomLight& light = add<RoomLight>();
    light.color = night ? Color{0.6f, 0.65f, 0.8f} : Color{0.95f, 0.94f, 0.9f};
    light.energy = shown_;
    light.around = 0.75f;
    light.specular = 0;
    light.fog_share = 0;
    light.range = spot.range;
    light.attenuation = 0;  // or what stands near its middle would glow
    light.fade_begin = 45;
    light.fade_length = 15;
    light.set_world_position(spot.pos);
    BuiltMap::keep_in(spot.house, light, 0);
}

EnvironmentPtr make_air(MaterialPtr sky) {
    auto air = std::make_shared<Environment>();
    air->background = Environment::Background::sky;
    air->sky = std::move(sky);
    air->sky_radiance = 128;
    air->ambient_from_sky = 1;
    air->ambient_energy = 1;
    air->exposure = 1;
    air->white = 6.5f;
    air->contrast = 1.1f;
    air->saturation = 1.06f;
    air->auto_exposure = true;
    air->auto_exposure_min = 0.1f;
    air->auto_exposure_max = 4;
    air->auto_exposure_mean = 0.34f;
    air->auto_exposure_speed = 0.6f;
    air->occlusion_radius = 1;
    air->occlusion_strength = 2.2f;
    air->glow_strength = 0.42f;
    air->glow_bloom = 0.05f;
    air->glow_threshold = 1.25f;
    air->fog_color = {0.72f, 0.8f, 0.9f};
    air->fog_sun_scatter = 0.1f;
    air->fog_from_sky = 0.85f;
    air->volumetric_density = 0.0006f;  // of a clear day; the weather changes it
    return air;
}

}  // namespace

Vec3 BuiltMap::toward_sun(float elevation_degrees) {
    float up = radians(elevation_degrees), round = radians(SUN_AZIMUTH);
    return {std::sin(round) * std::cos(up), std::sin(up), -std::cos(round) * std::cos(up)};
}

MaterialPtr BuiltMap::make_sky() {
    auto sky = std::make_shared<Material>();
    sky->program = "sky";
    for (auto [name, file] : {std::pair{"sky_clear", SKY_CLEAR}, std::pair{"sky_over", SKY_OVERCAST},
                              std::pair{"sky_mist", SKY_MIST}}) {
        std::string path = std::string(SKY_DIR) + std::string(file);
        if (Files::exists(path)) sky->set(name, GameSettings::tex(path, false));  // else there is air alone
    }
    return sky;
}

void BuiltMap::setup_environment() {
    // No map inherits the snow or the storm of the last one.
    Graphics::of_current().reset_globals("parallax_on");
    GlassPanes::clear();
    sky_mat = make_sky();
    environment = make_air(sky_mat);
    root.add<MatchAir>().air = environment;
    Graphics::of_current().environment = environment;

    auto sun = make<SunLight>();
    sun->color = {1, 0.95f, 0.88f};
    sun->energy = 3;
    sun_light = &root.add(std::move(sun));
    sun_light->set_local({looking_along(-toward_sun()), Vec3(0)});
    GameSettings::register_environment(environment, sun_light.get());
}

void BuiltMap::indoor_environment() {
    environment->fog_density = 0;
    environment->fog_hold = environment->indoor = true;
    environment->occlusion_radius = 1.8f;
    environment->volumetric = false;
    environment->background = Environment::Background::color;
    environment->background_color = {0.05f, 0.05f, 0.06f};
    environment->ambient = {0.68f, 0.74f, 0.82f};
    environment->ambient_energy = 0.22f;
    environment->ambient_from_sky = 0;
    environment->auto_exposure_mean = 0.26f;  // lamps look bright where the room does not
    environment->contrast = 1.2f;
    environment->auto_exposure_max = 8;  // and a hall is as dim as a night before the eye is used to it
    environment->occlusion = GameSettings::v("ssao").flag();
    sun_light->set_visible(false);
}

void BuiltMap::add_fill_lights(Placed& parent, bool night) {
    if (leve()) return;
    FillLights& lights = parent.add<FillLights>();
    for (const FillSpot& spot : last_spots().fill_spots) lights.add_light(spot, night);
}

void BuiltMap::keep_in(const BuiltHouse& house, PointLight& lamp, float windows) {
    lamp.walls = {house.base + Vec3(0, house.size.y / 2, 0), house.size, house.yaw, windows};
}

}  // namespace game
