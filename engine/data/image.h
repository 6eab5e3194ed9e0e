#pragma once
// Pictures in memory, readable on the CPU. A Texture is a picture with the way it is sampled; the renderer finds
// what it has made of one by its address.
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/result.h"

namespace engine {

enum class PixelFormat : uint8_t { r8, rgba8, r32f, rgba32f };

struct Image {
    int width = 0, height = 0;
    PixelFormat format = PixelFormat::rgba8;
    std::vector<std::byte> pixels;  // rows from the top

    Image() = default;
    Image(int width, int height, PixelFormat format = PixelFormat::rgba8);
    size_t pixel_size() const;
    uint8_t* at(int x, int y) {
        return reinterpret_cast<uint8_t*>(pixels.data()) +
               (size_t(y) * size_t(width) + size_t(x)) * pixel_size();
    }
    const uint8_t* at(int x, int y) const { return const_cast<Image*>(this)->at(x, y); }
    float* real_at(int x, int y) { return reinterpret_cast<float*>(at(x, y)); }
    const float* real_at(int x, int y) const { return const_cast<Image*>(this)->real_at(x, y); }
    Color color(int x, int y) const;  // as stored; one channel alone gives r, g and b
    void set(int x, int y, Color c);  // bytes are rounded and clamped
    Image halved() const;             // the next mip level: sides are halved downward, to 1 at least
    Image resized(int new_width, int new_height) const;
};
bool opaque(const Image& image);        // no part of it is transparent
Image with_four_channels(Image image);  // grey ones get r, g and b alike

// PNG, JPEG and Radiance HDR. The pixels of a PNG stay as they stand in the file, since some hold distances.
// Pictures of one channel keep one channel; HDR gives rgba32f.
Result<Image> read_image(std::span<const std::byte> file);
Result<IVec2> image_size(std::span<const std::byte> file);  // without reading the pixels
std::vector<std::byte> write_png(const Image& image);       // r8 and rgba8; real numbers are cut to bytes
std::vector<std::byte> write_jpeg(const Image& image, int quality = 90);

struct Texture {
    std::string name;
    Image image;
    bool srgb = true;  // colours; false for normals, masks and measures
    bool repeat = true;
    bool mipmaps = true;
    bool smooth = true;
    // It comes from a file and never changes: graphics cards may store it a little less exactly.
    bool may_lose = false;
    int64_t revision = 0;  // raise it after changing the image
    // The first and last row changed by each revision; if all are noted, only those rows are read.
    std::vector<IVec2> changed_rows;
};
using TexturePtr = std::shared_ptr<Texture>;

TexturePtr make_texture(std::string name, Image image, bool srgb = true, bool repeat = true);
// A normal map (green points up in the picture) from heights; strength is the height of white in pixels.
Image normal_map(const Image& heights, float strength, bool tiles = true);

}  // namespace engine
