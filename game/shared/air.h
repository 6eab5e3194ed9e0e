#pragma once
// What the picture asks of the weather and the storm.
#include "engine/base/math.h"

namespace game {
using namespace engine;

struct ColorGrade {
    float temp = 0;  // above 0 warmer
    float sat = 1, con = 1;
    Vec3 lift{0}, gain{1};  // added to the darks, multiplied into the lights
};

class WeatherView {
public:
    virtual ~WeatherView() = default;
    virtual float rain() const = 0;  // 0 to 1
    virtual ColorGrade grade() const = 0;
};

struct StormView {
    Vec3 center{0};
    float radius = 100000;  // m
    int look = 0;           // 0 fire, 1 snow, 2 rain
};

}  // namespace game
