/*
 * Tells a picture's kind by its first bytes, checks its size against fixed limits and only then
 * decodes it into an Image; the other way, it encodes an Image as PNG or JPEG into a vector of
 * bytes. image_size and read_image both begin with header(), so whatever the first refuses, the
 * second refuses too, with the same words. From there HDR goes to read_hdr, PNG and JPEG to
 * stb_image. The writers bring real numbers down to bytes first and let collect gather what the
 * encoder hands over.
 */
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#include <cstring>
#include <memory>
#include <string_view>

#include "engine/data/image_hdr.h"

namespace engine {
namespace {

// Both limits are needed: two sides of 16384 alone would allow 2^28 pixels. A picture of 16384 by
// 4096 has exactly 2^26 and still passes.
constexpr int kMostSide = 16384;
constexpr int64_t kMostPixels = int64_t(1) << 26;

enum class Kind { unknown, png, jpeg, hdr };

Kind kind_of(std::span<const std::byte> file) {
    auto begins = [&](std::string_view with) {
        // The size is compared first, so memcmp stays inside the file. A file that holds nothing
        // but the signature counts as unknown.
        return file.size() > with.size() && std::memcmp(file.data(), with.data(), with.size()) == 0;
    };
    if (begins("\x89PNG\r\n\x1a\n")) return Kind::png;
    if (begins("\xff\xd8\xff")) return Kind::jpeg;
    if (begins("#?RADIANCE") || begins("#?RGBE")) return Kind::hdr;
    return Kind::unknown;
}

const stbi_uc* bytes(std::span<const std::byte> file) {
    return reinterpret_cast<const stbi_uc*>(file.data());
}

// The decoder writes past its tables when a code table names more than 256 codes, and goes over the whole
// picture once for every scan that the file names.
bool sound_jpeg(std::span<const std::byte> jpeg) {
    // Past the end it gives 0, so tables that run off the file need no check of their own.
    auto byte = [&](size_t i) { return i < jpeg.size() ? int(jpeg[i]) : 0; };
    size_t at = 2;
    int scans = 0;
    while (at + 4 <= jpeg.size()) {
        int marker = byte(at + 1);
        // The markers d0 to d9 have no length behind them, and ff 00 is a pixel byte. After ff ff
        // one step is taken, so that the second ff may begin a marker.
        bool begins = byte(at) == 0xff && marker != 0 && marker != 0xff && (marker < 0xd0 || marker > 0xd9);
        if (!begins) {  // compressed pixels, or stuffing
            ++at;
            continue;
        }
        // The length counts its own two bytes. With ff c4 00 1f at 20, end is 20 + 2 + 31 = 53.
        size_t end = at + 2 + size_t(byte(at + 2) * 256 + byte(at + 3));
        if (marker == 0xda && ++scans > 64) return false;
        if (marker == 0xc4) {
            // A table is one byte of class and number, 16 counts, then the codes. In the example
            // above a table of 12 codes begins at 24 and the next would begin at 24 + 17 + 12 =
            // 53, which is the end.
            for (size_t table = at + 4; table < end;) {
                int codes = 0;
                for (size_t i = 1; i <= 16; ++i) codes += byte(table + i);
                if (codes > 256) return false;
                table += 17 + size_t(codes);
            }
        }
        at = std::max(end, at + 2);
    }
    return true;
}

struct Header {
    Kind kind;
    IVec2 size{0};
    // Stays 0 for HDR, which read_image sends on before it uses this.
    int channels = 0;
};

std::string_view text(std::span<const std::byte> file) {
    return {reinterpret_cast<const char*>(file.data()), file.size()};
}

Result<Header> header(std::span<const std::byte> file) {
    Header h{kind_of(file)};
    if (h.kind == Kind::unknown) return Error{"neither PNG, JPEG nor HDR"};
    // stb_image takes lengths as int; the casts below rely on this check.
    if (file.size() > size_t(std::numeric_limits<int>::max())) return Error{"picture file too long"};
    if (h.kind == Kind::jpeg && !sound_jpeg(file)) return Error{"damaged picture: bad tables"};
    if (h.kind == Kind::hdr) {
        // A header that read_hdr_header does not accept leaves the size at 0, and the check for no
        // size below catches it.
        h.size = read_hdr_header(text(file)).size;
    } else if (!stbi_info_from_memory(bytes(file), int(file.size()), &h.size.x, &h.size.y, &h.channels)) {
        return Error{std::string("damaged picture: ") + stbi_failure_reason()};
    }
    if (h.size.x <= 0 || h.size.y <= 0) return Error{"damaged picture: no size"};
    if (h.size.x > kMostSide || h.size.y > kMostSide || int64_t(h.size.x) * h.size.y > kMostPixels) {
        return Error{"picture too large"};
    }
    return h;
}

// Bytes for the writers, which know no other numbers.
Image as_bytes(const Image& image) {
    if (image.format == PixelFormat::r8 || image.format == PixelFormat::rgba8) return image;
    Image out(image.width, image.height,
              image.format == PixelFormat::r32f ? PixelFormat::r8 : PixelFormat::rgba8);
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) out.set(x, y, image.color(x, y));
    }
    return out;
}

// Quicker than the usual 8, and hardly larger.
[[maybe_unused]] const int png_effort = stbi_write_png_compression_level = 5;

// The encoder may call this several times for one picture, so each piece is added behind the last.
void collect(void* list, void* data, int size) {
    auto* out = static_cast<std::vector<std::byte>*>(list);
    auto* begin = static_cast<const std::byte*>(data);
    out->insert(out->end(), begin, begin + size);
}

}  // namespace

Result<IVec2> image_size(std::span<const std::byte> file) {
    Result<Header> h = header(file);
    if (!h) return Error{h.why()};
    return h->size;
}

Result<Image> read_image(std::span<const std::byte> file) {
    Result<Header> h = header(file);
    if (!h) return Error{h.why()};
    if (h->kind == Kind::hdr) return read_hdr(read_hdr_header(text(file)));
    // Both packed kinds save at most some thousand to one: a short file that promises more is damaged.
    int64_t size = int64_t(h->size.x) * h->size.y * h->channels;
    // 1024 by 1024 pixels of four channels are 4194304 bytes, so a file below 3813 bytes is
    // refused before memory is taken for its pixels.
    if (size / 1100 > int64_t(file.size())) return Error{"damaged picture: cut off"};

    // Whatever has more than one channel is widened to four, as there is no format for two or
    // three; stb_image makes missing alpha opaque.
    int width = 0, height = 0, channels = 0, wanted = h->channels == 1 ? 1 : 4;
    std::unique_ptr<stbi_uc, void (*)(void*)> decoded(
        stbi_load_from_memory(bytes(file), int(file.size()), &width, &height, &channels, wanted),
        stbi_image_free);
    if (!decoded) return Error{std::string("damaged picture: ") + stbi_failure_reason()};
    // The limits were checked on the header's size, so they hold for the decoded pixels only if
    // both sizes agree.
    if (IVec2(width, height) != h->size) return Error{"damaged picture: two sizes"};
    Image image(width, height, wanted == 1 ? PixelFormat::r8 : PixelFormat::rgba8);
    std::memcpy(image.pixels.data(), decoded.get(), image.pixels.size());
    return image;
}

std::vector<std::byte> write_png(const Image& image) {
    std::vector<std::byte> out;
    Image b = as_bytes(image);
    int channels = int(b.pixel_size());
    // Rows follow each other without gaps: 100 pixels of rgba8 make a stride of 400 bytes.
    stbi_write_png_to_func(collect, &out, b.width, b.height, channels, b.pixels.data(), b.width * channels);
    return out;
}

std::vector<std::byte> write_jpeg(const Image& image, int quality) {
    std::vector<std::byte> out;
    Image b = as_bytes(image);
    // JPEG has no alpha; the encoder passes over the fourth channel.
    stbi_write_jpg_to_func(collect, &out, b.width, b.height, int(b.pixel_size()), b.pixels.data(), quality);
    return out;
}

}  // namespace engine
