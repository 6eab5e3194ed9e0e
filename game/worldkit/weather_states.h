#pragma once
// The kinds of weather: their light, air and colours, and the weather that may follow them.
#include <span>
#include <string_view>

#include "game/shared/weather.h"
#include "game/worldkit/scene/built_map.h"

namespace game {

struct WeatherLook {  // all of it blends into the next one
    struct Sun {
        float energy;
        Color color;
        float shadow;                            // opacity
        float height = BuiltMap::SUN_ELEVATION;  // [degrees]
    } sun;
    struct Sky {
        float energy, disc, over = 0, mist = 0, night = 0, stars = 0;
    } sky;
    struct Air {
        float ambient, exposure, fog;  // the last: times that of a clear day
        Color fog_color;
    } air;
    struct Falls {  // 0 to 1
        float wet = 0, snow = 0, rain = 0, flakes = 0, wind = 0;
    } falls;
};
WeatherLook blend(const WeatherLook& a, const WeatherLook& b, float t);

struct WeatherState {
    std::string_view key, name;
    WeatherLook look;
    ColorGrade grade;
    int weight = 0;  // how likely a match begins with it
    std::span<const std::string_view> next = {};
    bool at_night() const { return look.sky.night > 0; }
};
std::span<const WeatherState> weather_states();
const WeatherState& weather_state(std::string_view key);  // "sol" for an unknown key

struct PlaceTone {  // added to the colours of the weather
    float temp = 0, sat = 0, con = 0, green = 0;
};
PlaceTone place_tone(std::string_view kind);  // neutral for an empty kind

}  // namespace game
