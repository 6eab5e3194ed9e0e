#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#include <cstring>
#include <memory>
#include <string_view>

#include "engine/data/image.h"

namespace engine {
namespace {

constexpr int kMostSide = 16384;
constexpr int64_t kMostPixels = int64_t(1) << 26;

enum class Kind { unknown, png, jpeg, hdr };

Kind kind_of(std::span<const std::byte> file) {
    auto begins = [&](std::string_view with) {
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

struct Header {
    IVec2 size;
    int channels;
};

Result<Header> header(std::span<const std::byte> file) {
    if (kind_of(file) == Kind::unknown) return Error{"neither PNG, JPEG nor HDR"};
    if (file.size() > size_t(std::numeric_limits<int>::max())) return Error{"picture file too long"};
    Header h{};
    if (!stbi_info_from_memory(bytes(file), int(file.size()), &h.size.x, &h.size.y, &h.channels)) {
        return Error{std::string("damaged picture: ") + stbi_failure_reason()};
    }
    if (h.size.x <= 0 || h.size.y <= 0 || h.size.x > kMostSide || h.size.y > kMostSide ||
        int64_t(h.size.x) * h.size.y > kMostPixels) {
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
    bool real = kind_of(file) == Kind::hdr, single = !real && h->channels == 1;
    // Deflate packs at most some thousand to one: a short file that promises more is damaged.
    int64_t size = int64_t(h->size.x) * h->size.y * h->channels;
    bool cut = kind_of(file) == Kind::png && size / 1100 > int64_t(file.size());
    if (cut) return Error{"damaged picture: cut off"};

    int width = 0, height = 0, channels = 0;
    void* decoded = real ? static_cast<void*>(stbi_loadf_from_memory(bytes(file), int(file.size()), &width,
                                                                     &height, &channels, 4))
                         : stbi_load_from_memory(bytes(file), int(file.size()), &width, &height, &channels,
                                                 single ? 1 : 4);
    std::unique_ptr<void, void (*)(void*)> held(decoded, stbi_image_free);
    if (!decoded || IVec2(width, height) != h->size) {
        return Error{std::string("damaged picture: ") + (decoded ? "two sizes" : stbi_failure_reason())};
    }
    Image image(width, height, real ? PixelFormat::rgba32f : single ? PixelFormat::r8 : PixelFormat::rgba8);
    std::memcpy(image.pixels.data(), decoded, image.pixels.size());
    return image;
}

std::vector<std::byte> write_png(const Image& image) {
    std::vector<std::byte> out;
    Image b = as_bytes(image);
    int channels = int(b.pixel_size());
    stbi_write_png_to_func(collect, &out, b.width, b.height, channels, b.pixels.data(), b.width * channels);
    return out;
}

std::vector<std::byte> write_jpeg(const Image& image, int quality) {
    std::vector<std::byte> out;
    Image b = as_bytes(image);
    stbi_write_jpg_to_func(collect, &out, b.width, b.height, int(b.pixel_size()), b.pixels.data(), quality);
    return out;
}

}  // namespace engine
