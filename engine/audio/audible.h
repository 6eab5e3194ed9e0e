#pragma once
// Works out which voices can be heard now, and how.
#include <vector>

#include "engine/scene/sound.h"

namespace engine {

struct AudibleVoice {
    const SoundPlayer::Voice* voice;
    float gain = 1;  // linear
    float high = 1;  // share that is left of the tones at kHighTones
    float pitch = 1;
    Vec3 place{0};  // in the listener's space; 0: the sound comes from everywhere
    bool placed = false;
};

constexpr float kHighTones = 5000;  // [Hz] fixed by the card's low-pass

std::vector<AudibleVoice> audible_voices(Game& game);

}  // namespace engine
