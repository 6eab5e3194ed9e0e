/*
 * Turns sound files held in memory into 16-bit samples and back, with libsndfile doing the format
 * work through callbacks on a Memory object. read_sound opens the bytes, lets fault_of judge the
 * header before any room is made for samples, reads them and then looks for a loop. write goes the
 * other way for both output formats. The Memory has to outlive the library's handle, since every
 * callback reaches it through the user pointer.
 */
#include "engine/data/sound.h"

#include <fmt/format.h>
#include <sndfile.h>

#include <algorithm>
#include <cstring>

namespace engine {
namespace {

constexpr sf_count_t kMostSamples = 60'000'000;  // about ten minutes of stereo: more is a damaged header
constexpr int kHighestRate = 384'000;

// A file in memory, as the library reads and writes it.
struct Memory {
    std::span<const std::byte> given;
    std::vector<std::byte> written;
    sf_count_t at = 0;

    static Memory& of(void* user) { return *static_cast<Memory*>(user); }
    // While a file is read, `written` stays empty and `given` counts; while one is written,
    // `given` is empty, so the size starts at 0.
    sf_count_t size() const { return sf_count_t(written.empty() ? given.size() : written.size()); }
    static SF_VIRTUAL_IO access() {
        SF_VIRTUAL_IO io{};
        io.get_filelen = [](void* user) { return of(user).size(); };
        io.tell = [](void* user) { return of(user).at; };
        io.seek = [](sf_count_t offset, int whence, void* user) {
            Memory& m = of(user);
            sf_count_t from = whence == SEEK_CUR ? m.at : whence == SEEK_END ? m.size() : 0;
            // Keeping the position between 0 and the size means that read never gets a negative
            // remainder and write never leaves a gap.
            return m.at = std::clamp<sf_count_t>(from + offset, 0, m.size());
        };
        io.read = [](void* to, sf_count_t count, void* user) {
            Memory& m = of(user);
            count = std::clamp<sf_count_t>(count, 0, m.size() - m.at);
            const std::byte* from = m.written.empty() ? m.given.data() : m.written.data();
            if (count > 0) std::memcpy(to, from + m.at, size_t(count));
            m.at += count;
            return count;
        };
        io.write = [](const void* from, sf_count_t count, void* user) {
            Memory& m = of(user);
            // Grows only when the write passes the end. The library goes back to the header once
            // it knows the lengths: 44 bytes written at 0 into 1000 leave 1000, not 44.
            m.written.resize(std::max(m.written.size(), size_t(m.at + count)));
            std::memcpy(m.written.data() + m.at, from, size_t(count));
            m.at += count;
            return count;
        };
        return io;
    }
};

std::vector<std::byte> write(const Sound& sound, int format) {
    Memory memory;
    SF_VIRTUAL_IO io = Memory::access();
    SF_INFO info{};
    info.samplerate = sound.rate, info.channels = sound.channels, info.format = format;
    SNDFILE* out = sf_open_virtual(&io, SFM_WRITE, &info, &memory);
    if (!out) return {};
    // Only whole frames are written: 7 samples in stereo make 3 frames.
    auto frames = sf_count_t(sound.samples.size()) / std::max(sound.channels, 1);
    // The loop belongs to the header, so it is set before the first samples are written.
    if (sound.loop) {
        SF_INSTRUMENT marks{};
        marks.loop_count = 1;
        marks.loops[0].mode = SF_LOOP_FORWARD;
        marks.loops[0].start = uint32_t(sound.loop_begin);
        marks.loops[0].end = uint32_t(sound.loop_end < 0 ? frames : sound.loop_end);
        sf_command(out, SFC_SET_INSTRUMENT, &marks, sizeof marks);
    }
    bool whole = sf_writef_short(out, sound.samples.data(), frames) == frames;
    // Closing completes the header and frees the handle, so it stands first and runs even after a
    // short write. `written` is taken only afterwards.
    whole = sf_close(out) == 0 && whole;
    return whole ? std::move(memory.written) : std::vector<std::byte>{};
}

// A loop that does not lie inside the sound is none.
void read_loop(SNDFILE* in, Sound& sound) {
    SF_INSTRUMENT marks{};
    if (sf_command(in, SFC_GET_INSTRUMENT, &marks, sizeof marks) != SF_TRUE || marks.loop_count < 1) return;
    auto length = uint32_t(sound.samples.size() / size_t(sound.channels));
    uint32_t begin = marks.loops[0].start, end = std::min(marks.loops[0].end, length);
    if (begin >= end) return;
    sound.loop = true;
    sound.loop_begin = int(begin);
    sound.loop_end = end == length ? -1 : int(end);
}

// Gives an empty text for a usable header. The order matters: channels and rate are known to be at
// least 1 before they divide. Stereo may have 60,000,000 / 2 = 30,000,000 frames, which is 625 s
// at 48,000 a second.
std::string fault_of(const SF_INFO& it) {
    if (it.channels < 1 || it.channels > 2)
        return fmt::format("has {} channels, and only one or two are played", it.channels);
    if (it.samplerate < 1 || it.samplerate > kHighestRate)
        return fmt::format("has {} samples a second", it.samplerate);
    if (it.frames > kMostSamples / it.channels)
        return fmt::format("lasts {} s, and at most {} s are played", it.frames / it.samplerate,
                           kMostSamples / it.channels / it.samplerate);
    return it.frames > 0 ? "" : "no usable samples";
}

}  // namespace

Result<Sound> read_sound(std::span<const std::byte> file) {
    Memory memory{file, {}, 0};
    SF_VIRTUAL_IO io = Memory::access();
    SF_INFO info{};
    SNDFILE* in = sf_open_virtual(&io, SFM_READ, &info, &memory);
    // Without a handle, the library reports the error of the last failed opening.
    if (!in) return Error{sf_strerror(nullptr)};
    Sound sound;
    sound.rate = info.samplerate;
    sound.channels = info.channels;
    const std::string fault = fault_of(info);
    if (fault.empty()) {
        sound.samples.resize(size_t(info.frames * info.channels));
        sf_count_t got = sf_readf_short(in, sound.samples.data(), info.frames);
        // The header may promise more frames than the data holds, so the length follows what came;
        // a negative count is taken as none.
        sound.samples.resize(size_t(std::max<sf_count_t>(got, 0) * info.channels));
        read_loop(in, sound);
    }
    sf_close(in);
    if (!fault.empty()) return Error{fault};
    if (sound.samples.empty()) return Error{"no usable samples"};
    return sound;
}

std::vector<std::byte> write_wav(const Sound& sound) {
    return write(sound, SF_FORMAT_WAV | SF_FORMAT_PCM_16);
}

std::vector<std::byte> write_mp3(const Sound& sound) {
    return write(sound, SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III);
}

}  // namespace engine
