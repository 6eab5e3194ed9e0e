/*
 * Decodes a whole sound file held in memory into 16-bit samples by means of libsndfile. The
 * library pulls its bytes through the callbacks of reading(), which share a Reader as their
 * position in the file.
 */
#include <sndfile.h>

#include <cstring>

#include "engine/audio/audio.h"

namespace engine {

namespace {

// Borrows the bytes, which must stay alive until sf_close().
struct Reader {
    std::span<const std::byte> file;
    sf_count_t at = 0;
};

constexpr sf_count_t kMostSamples = 60'000'000;  // about ten minutes of stereo: more is a damaged header

SF_VIRTUAL_IO reading() {
    SF_VIRTUAL_IO io{};
    io.get_filelen = [](void* user) { return sf_count_t(static_cast<Reader*>(user)->file.size()); };
    io.seek = [](sf_count_t offset, int whence, void* user) {
        auto& r = *static_cast<Reader*>(user);
        sf_count_t from = whence == SEEK_CUR ? r.at : whence == SEEK_END ? sf_count_t(r.file.size()) : 0;
        // Kept within the file, so that the subtraction in `read` never goes negative.
        return r.at = std::clamp<sf_count_t>(from + offset, 0, sf_count_t(r.file.size()));
    };
    io.read = [](void* to, sf_count_t count, void* user) {
        auto& r = *static_cast<Reader*>(user);
        // At the end of the file this becomes 0, which tells the library that nothing is left.
        count = std::clamp<sf_count_t>(count, 0, sf_count_t(r.file.size()) - r.at);
        std::memcpy(to, r.file.data() + r.at, size_t(count));
        r.at += count;
        return count;
    };
    io.write = [](const void*, sf_count_t, void*) { return sf_count_t(0); };
    io.tell = [](void* user) { return static_cast<Reader*>(user)->at; };
    return io;
}

}  // namespace

Result<Sound> decode_sound(std::span<const std::byte> file) {
    SF_VIRTUAL_IO io = reading();
    Reader reader{file};
    SF_INFO info{};
    SNDFILE* in = sf_open_virtual(&io, SFM_READ, &info, &reader);
    if (!in) return Error{sf_strerror(nullptr)};
    Sound sound;
    sound.rate = info.samplerate;
    sound.channels = info.channels;
    // Checked before the resize, so that a header's false length cannot demand huge memory.
    bool usable = info.channels >= 1 && info.channels <= 2 && info.frames > 0 &&
                  info.frames * info.channels <= kMostSamples;
    if (usable) {
        sound.samples.resize(size_t(info.frames * info.channels));
        sf_count_t got = sf_readf_short(in, sound.samples.data(), info.frames);
        // A file cut short yields fewer frames than its header promises: 900 stereo frames read of
        // 1000 leave 1800 samples.
        sound.samples.resize(size_t(std::max<sf_count_t>(got, 0) * info.channels));
    }
    sf_close(in);
    // Tested after closing, so that failure releases the handle too.
    if (!usable || sound.samples.empty()) return Error{"no usable samples"};
    return sound;
}

}  // namespace engine
