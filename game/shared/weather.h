#pragma once
// The weather of the match. Training and indoor arenas have none: a clear day without a grade.
#include <string>
#include <string_view>

#include "engine/tree/timing.h"
#include "game/shared/seam.h"

namespace game {

struct ColorGrade {
    float temp = 0;  // above 0 warmer
    float sat = 1, con = 1;
    Vec3 lift{0}, gain{1};  // added to the darks, multiplied into the lights
};

class WeatherView : public Seam<WeatherView> {
public:
    virtual ~WeatherView() = default;
    std::string state = "sol";         // "sol", "chuva", "neve", "noite", ...
    bool is_night = false;             // until the mode declares it day
    float event_dark = 0;              // 0 to 1, written by an eclipse
    Signal<std::string_view> changed;  // the name of what is coming

    virtual std::string state_name() const { return "Ensolarado"; }
    virtual float rain() const { return 0; }         // 0 to 1, as are the next two
    virtual float night() const { return 0; }        // how dark it is
    virtual float snow_ground() const { return 0; }  // how much snow lies
    virtual ColorGrade grade() const { return {}; }
    virtual void set_place_tone(std::string_view /*kind*/) {}  // of an arena or a place; "" is neutral
};

}  // namespace game
