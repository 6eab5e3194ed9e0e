#pragma once
// Sounds of the fight that are made in code, for files that must not know the weapons. `Combat` inherits them.
#include "engine/data/sound.h"

namespace game {
using namespace engine;

class CombatSounds {
public:
    static SoundPtr make_wav(std::vector<int16_t> samples, int rate);  // one channel, not looping
    static SoundPtr killmark_sound(bool headshot);                     // a recording where there is one
    static SoundPtr boom_sound();
    static SoundPtr tick_sound();
};

}  // namespace game
