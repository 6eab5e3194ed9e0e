#pragma once
// The sounds of the storm for a player whom it hurts. The same samples in every run.
#include "engine/data/sound.h"

namespace game::zona_sons {

engine::SoundPtr choque();      // an electric shock, where it rains
engine::SoundPtr respiracao();  // laboured breath, where it snows; loops

}  // namespace game::zona_sons
