#pragma once
// Rain with its splashes, snow and dust round the camera, lightning, thunder and wind.
#include "engine/scene/particles.h"
#include "engine/scene/sound.h"
#include "game/worldkit/weather_states.h"

namespace game {

class WeatherEffects : public Object {
public:
    float flash() const { return flash_; }  // of lightning, 0 to 1.2
    void show(const WeatherLook& look);

    static SoundPtr rain_noise();  // loops; also the wind of a free fall

    void enter() override;
    void frame(float dt) override;

private:
    void strike();
    void show_sounds(const WeatherLook& look);

    Emitter *rain_ = nullptr, *near_rain_ = nullptr, *splashes_ = nullptr, *snow_ = nullptr,
            *motes_ = nullptr;
    MaterialPtr drops_, near_drops_, rings_;
    SoundPlayer *rain_sound_ = nullptr, *thunder_ = nullptr, *wind_ = nullptr;
    bool recorded_thunder_ = false;
    float flash_ = 0, next_bolt_ = 20;  // the second: [s]
    float falling_ = 0;                 // rain, 0 to 1
};

}  // namespace game
