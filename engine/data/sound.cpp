#include "engine/data/sound.h"

#include <algorithm>
#include <cstring>
#include <string_view>

namespace engine {
namespace {

constexpr size_t kSamplerHeader = 36, kSamplerLoop = 24;

// RIFF numbers are little-endian on every machine.
void put(std::vector<std::byte>& out, uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) out.push_back(std::byte(value >> (8 * i)));
}
void put(std::vector<std::byte>& out, std::string_view text) {
    for (char c : text) out.push_back(std::byte(c));
}
uint32_t number(std::span<const std::byte> from, size_t at, int bytes) {
    uint32_t value = 0;
    for (int i = 0; i < bytes; ++i) value |= uint32_t(from[at + size_t(i)]) << (8 * i);
    return value;
}
bool says(std::span<const std::byte> from, size_t at, std::string_view word) {
    return from.size() >= at + word.size() && std::memcmp(from.data() + at, word.data(), word.size()) == 0;
}

}  // namespace

std::vector<std::byte> write_wav(const Sound& sound) {
    auto data_size = uint32_t(sound.samples.size() * 2);
    uint32_t loop_size = sound.loop ? uint32_t(8 + kSamplerHeader + kSamplerLoop) : 0;
    std::vector<std::byte> out;
    out.reserve(44 + data_size + loop_size);
    put(out, "RIFF"), put(out, 36 + data_size + loop_size, 4), put(out, "WAVE");
    put(out, "fmt "), put(out, 16, 4), put(out, 1, 2), put(out, uint32_t(sound.channels), 2);
    put(out, uint32_t(sound.rate), 4), put(out, uint32_t(sound.rate * sound.channels * 2), 4);
    put(out, uint32_t(sound.channels * 2), 2), put(out, 16, 2);
    if (sound.loop) {
        int length = int(sound.samples.size()) / std::max(sound.channels, 1);
        int end = sound.loop_end < 0 ? length : sound.loop_end;
        put(out, "smpl"), put(out, loop_size - 8, 4);
        const uint32_t head[9] = {0, 0, 0, 0, 0, 0, 0, 1, 0};  // one loop
        const uint32_t one[6] = {0, 0, uint32_t(sound.loop_begin), uint32_t(std::max(end - 1, 0)), 0, 0};
        for (uint32_t value : head) put(out, value, 4);
        for (uint32_t value : one) put(out, value, 4);
    }
    put(out, "data"), put(out, data_size, 4);
    for (int16_t sample : sound.samples) put(out, uint16_t(sample), 2);
    return out;
}

Result<Sound> read_wav(std::span<const std::byte> file) {
    if (!says(file, 0, "RIFF") || !says(file, 8, "WAVE")) return Error{"not a WAV file"};
    Sound sound;
    bool described = false, filled = false;
    for (size_t at = 12; at + 8 <= file.size();) {
        size_t size = number(file, at + 4, 4);
        std::span<const std::byte> part = file.subspan(at + 8);
        part = part.first(std::min(size, part.size()));  // a cut file plays as far as it goes
        if (says(file, at, "fmt ")) {
            if (part.size() < 16) return Error{"WAV without a format"};
            uint32_t kind = number(part, 0, 2);
            if (kind == 0xfffe && part.size() >= 26) kind = number(part, 24, 2);
            sound.channels = int(number(part, 2, 2));
            uint32_t rate = number(part, 4, 4);
            if (kind != 1 || number(part, 14, 2) != 16) return Error{"not 16-bit PCM"};
            bool possible = (sound.channels == 1 || sound.channels == 2) && rate >= 1 && rate <= 384000;
            if (!possible) return Error{"WAV with an impossible format"};
            sound.rate = int(rate);
            described = true;
        } else if (says(file, at, "data") && described && !filled) {
            size_t frame = size_t(sound.channels) * 2;
            sound.samples.resize(part.size() / frame * size_t(sound.channels));
            size_t i = 0;
            for (int16_t& sample : sound.samples) sample = int16_t(number(part, 2 * i++, 2));
            filled = true;
        } else if (says(file, at, "smpl") && part.size() >= kSamplerHeader + kSamplerLoop &&
                   number(part, 28, 4) > 0) {
            sound.loop = true;
            sound.loop_begin = int(std::min(number(part, kSamplerHeader + 8, 4), 0x7ffffffeu));
            sound.loop_end = int(std::min(number(part, kSamplerHeader + 12, 4), 0x7ffffffeu)) + 1;
        }
        at += 8 + std::min(size + (size & 1), file.size());
    }
    if (!filled) return Error{"WAV without sound"};
    int length = int(sound.samples.size()) / sound.channels;
    sound.loop_end = sound.loop_end < 0 ? -1 : std::min(sound.loop_end, length);
    if (sound.loop && (sound.loop_end == length)) sound.loop_end = -1;
    if (sound.loop && sound.loop_begin >= (sound.loop_end < 0 ? length : sound.loop_end)) {
        sound.loop = false, sound.loop_begin = 0, sound.loop_end = -1;
    }
    return sound;
}

}  // namespace engine
