#pragma once
// Recorded or computed sounds: 16-bit samples with an optional loop.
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

std::vector<std::byte> write_wav(const Sound& sound);
Result<Sound> read_wav(
    std::span<const std::byte> file);  // 16-bit PCM; other kinds are decoded by the audio folder

}  // namespace engine
