// In place of sound.cpp in programs that nobody hears: every recording is silence.
#include "engine/data/sound.h"

namespace engine {

Result<Sound> read_sound(std::span<const std::byte>) { return Sound(); }
std::vector<std::byte> write_wav(const Sound&) { return {}; }
std::vector<std::byte> write_mp3(const Sound&) { return {}; }

}  // namespace engine
