#pragma once
#include <string>
#include <vector>

#include "engine/data/sound.h"

namespace gallery {

struct NamedSound {
    std::string name;
    engine::SoundPtr sound;
};
std::vector<NamedSound> sounds_made_in_code();  // all that the game computes

}  // namespace gallery
