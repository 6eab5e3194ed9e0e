#pragma once
// Recorded or computed sounds: 16-bit samples with an optional loop, and the files that hold them.
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/base/result.h"

namespace engine {

struct Sound {
    std::string name;
    std::vector<int16_t> samples;  // interleaved when stereo
    int rate = 22050;              // samples a second
    int channels = 1;
    bool loop = false;
    int loop_begin = 0, loop_end = -1;  // in samples of one channel; -1 is the end
    float seconds() const {
        return rate > 0 && channels > 0 ? float(samples.size()) / float(rate * channels) : 0;
    }
};
using SoundPtr = std::shared_ptr<Sound>;

Result<Sound> read_sound(std::span<const std::byte> file);  // WAV, MP3 or Ogg, mono or stereo
std::vector<std::byte> write_wav(const Sound& sound);
std::vector<std::byte> write_mp3(const Sound& sound);  // without the loop; empty when it can't be written

}  // namespace engine
