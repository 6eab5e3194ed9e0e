#pragma once
#include "engine/data/sound.h"

namespace game {

// The crackle of burning ground: 3 s that loop.
engine::SoundPtr fire_sound();

}  // namespace game
