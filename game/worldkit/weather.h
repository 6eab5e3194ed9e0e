#pragma once
// The weather of a match outdoors: how it begins, into what it may change, and what that does to the sky, the sun,
// the air and all surfaces. weather_effects.h has rain, snow, thunder and their like.
#include "engine/base/rng.h"
#include "engine/tree/object.h"
#include "game/worldkit/weather_effects.h"
#include "game/worldkit/weather_states.h"

namespace game {

class Weather : public Object, public WeatherView {
public:
    static constexpr float NIGHT_CHANCE = 0.3f, BLEND_TIME = 45, DAWN_TIME = 160;  // the last two in seconds

    // To be called after the map is built. `first`: the state to begin with; empty: chosen at random, the same on
    // all machines of a match.
    static Weather& create(const BuiltMap& map, Object& parent, bool night_ok, std::string_view first = {});
    struct Course {                           // chosen at random at the beginning
        std::string_view begins, turns_into;  // the second: empty if it stays
        float after = 0;                      // [s]
        bool night = false;
    };
    static Course draw_course(Rng& rng, bool night_ok, std::string_view first);

    const WeatherLook& look() const { return look_; }  // of this moment

    std::string state_name() const override { return std::string(weather_state(state).name); }
    float rain() const override { return look_.falls.rain; }
    float night() const override { return look_.sky.night; }
    float snow_ground() const override { return snow_; }
    ColorGrade grade() const override;
    void set_place_tone(std::string_view kind) override { tone_goal_ = place_tone(kind); }

    void enter() override;
    void leave() override;
    void frame(float dt) override;

private:
    void change();
    void apply();
    void color_sky();
    void color_air();
    void tell_surfaces();

    std::shared_ptr<Environment> air_;
    Ref<SunLight> sun_;
    MaterialPtr sky_;
    Course course_;
    WeatherLook look_{};
    float time_ = 0, blend_ = 0;  // [s], 0 to 1
    float snow_ = 0;
    PlaceTone tone_, tone_goal_;
    WeatherEffects* effects_ = nullptr;
};

}  // namespace game
