/*
 * Stores pictures, reads and writes their pixels as colours, scales them, and makes textures and
 * normal maps from them. A picture is one block of bytes with one or four channels per pixel, held
 * as bytes or as floats, and two small helpers on the format tell which. Free scaling first works
 * out the weights for each axis, then applies them across and then down.
 */
#include "engine/data/image.h"

#include <cstring>

namespace engine {
namespace {

int channels_of(PixelFormat format) {
    return format == PixelFormat::r8 || format == PixelFormat::r32f ? 1 : 4;
}
bool has_bytes(PixelFormat format) { return format == PixelFormat::r8 || format == PixelFormat::rgba8; }
// Adding a half rounds to the nearest step, so 0.5 gives 128; values above 1 end at 255.
uint8_t to_byte(float v) { return v > 0 ? uint8_t(std::min(v, 1.0f) * 255 + 0.5f) : 0; }  // NaN gives 0

// Which pixels of a line a new one covers, and how much each counts.
struct Cover {
    int first;
    std::vector<float> shares;
};

std::vector<Cover> covers(int from, int to) {
    float scale = float(from) / float(to);
    float reach = std::max(scale, 1.0f);  // growing blends between neighbours
    std::vector<Cover> all;
    for (int i = 0; i < to; ++i) {
        float center = (float(i) + 0.5f) * scale - 0.5f;
        int first = std::max(int(std::ceil(center - reach)), 0);
        int last = std::min(int(center + reach), from - 1);
        Cover c{first, {}};
        float sum = 0;
        for (int k = first; k <= last; ++k) {
            c.shares.push_back(std::max(1 - std::abs(float(k) - center) / reach, 0.0f));
            sum += c.shares.back();
        }
        // The shares have to add up to 1 or the brightness would change, above all at the borders,
        // where part of the reach is cut off. Those of the example become 3/7, 3/7 and 1/7.
        for (float& share : c.shares) share /= sum;
        all.push_back(std::move(c));
    }
    return all;
}

}  // namespace

Image::Image(int width, int height, PixelFormat format) : width(width), height(height), format(format) {
    pixels.resize(size_t(width) * size_t(height) * pixel_size());
}

size_t Image::pixel_size() const {
    return size_t(channels_of(format)) * (has_bytes(format) ? 1 : sizeof(float));
}

Color Image::color(int x, int y) const {
    float c[4];
    int channels = channels_of(format);
    for (int k = 0; k < channels; ++k) c[k] = has_bytes(format) ? float(at(x, y)[k]) / 255 : real_at(x, y)[k];
    return channels == 1 ? Color{c[0], c[0], c[0], 1} : Color{c[0], c[1], c[2], c[3]};
}

void Image::set(int x, int y, Color color) {
    float c[4] = {color.r, color.g, color.b, color.a};
    // One channel keeps only the red of the colour. Bytes are clamped to 0..1, floats keep their
    // value.
    for (int k = 0; k < channels_of(format); ++k) {
        if (has_bytes(format)) {
            at(x, y)[k] = to_byte(c[k]);
        } else {
            real_at(x, y)[k] = c[k];
        }
    }
}

Image Image::halved() const {
    // A side of 1 stays 1, and its only line is then counted twice. An odd last line is left out:
    // 5 columns become 2, made from columns 0 to 3.
    Image half(std::max(width / 2, 1), std::max(height / 2, 1), format);
    int channels = channels_of(format);
    for (int y = 0; y < half.height; ++y) {
        int above = 2 * y, below = std::min(above + 1, height - 1);
        for (int x = 0; x < half.width; ++x) {
            int left = 2 * x, right = std::min(left + 1, width - 1);
            for (int k = 0; k < channels; ++k) {
                auto sum = [&](auto value) {
                    return value(left, above) + value(right, above) + value(left, below) +
                           value(right, below);
                };
                if (has_bytes(format)) {
                    // Adding 2 before the division rounds to the nearest: 1, 2, 2 and 2 add up to
                    // 7 and give 2, not 1.
                    half.at(x, y)[k] = uint8_t((sum([&](int i, int j) { return int(at(i, j)[k]); }) + 2) / 4);
                } else {
                    half.real_at(x, y)[k] = sum([&](int i, int j) { return real_at(i, j)[k]; }) / 4;
                }
            }
        }
    }
    return half;
}

Image Image::resized(int new_width, int new_height) const {
    Image out(new_width, new_height, format);
    // With no pixels to weigh, the result keeps the zeros it was made with.
    if (width <= 0 || height <= 0) return out;
    std::vector<Cover> across = covers(width, new_width), down = covers(height, new_height);
    size_t channels = size_t(channels_of(format));
    // It has the new width but still the old height. Floats between the two passes avoid rounding
    // twice.
    std::vector<float> narrow(size_t(new_width) * size_t(height) * channels);  // first across, then down
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < new_width; ++x) {
            const Cover& cover = across[size_t(x)];
            float* sum = &narrow[(size_t(y) * size_t(new_width) + size_t(x)) * channels];
            for (size_t i = 0; i < cover.shares.size(); ++i) {
                int from = cover.first + int(i);
                for (size_t k = 0; k < channels; ++k) {
                    float v = has_bytes(format) ? float(at(from, y)[k]) / 255 : real_at(from, y)[k];
                    sum[k] += v * cover.shares[i];
                }
            }
        }
    }
    for (int y = 0; y < new_height; ++y) {
        const Cover& cover = down[size_t(y)];
        for (int x = 0; x < new_width; ++x) {
            float sum[4] = {};
            for (size_t i = 0; i < cover.shares.size(); ++i) {
                const float* from =
                    &narrow[((size_t(cover.first) + i) * size_t(new_width) + size_t(x)) * channels];
                for (size_t k = 0; k < channels; ++k) sum[k] += from[k] * cover.shares[i];
            }
            out.set(x, y, {sum[0], sum[1], sum[2], sum[3]});
        }
    }
    return out;
}

Image with_four_channels(Image grey) {
    if (grey.format != PixelFormat::r8) return grey;
    Image full(grey.width, grey.height);
    for (size_t p = 0; p < grey.pixels.size(); ++p) {
        std::byte v = grey.pixels[p], *to = &full.pixels[p * 4];
        to[0] = to[1] = to[2] = v, to[3] = std::byte(255);
    }
    return full;
}

bool opaque(const Image& image) {
    // Only rgba8 is searched for alpha. rgba32f counts as not opaque without a look, and an empty
    // rgba8 picture counts as opaque.
    if (image.format != PixelFormat::rgba8) return image.format != PixelFormat::rgba32f;
    for (size_t i = 3; i < image.pixels.size(); i += 4) {
        if (image.pixels[i] != std::byte(255)) return false;
    }
    return true;
}

TexturePtr make_texture(std::string name, Image image, bool srgb, bool repeat) {
    auto texture = std::make_shared<Texture>();
    texture->name = std::move(name);
    texture->image = std::move(image);
    texture->srgb = srgb;
    texture->repeat = repeat;
    return texture;
}

// The slope at a pixel is half the difference of its two neighbours' red, times strength. Flat
// ground gives the normal (0, 0, 1), which is stored as (0.5, 0.5, 1).
Image normal_map(const Image& heights, float strength, bool tiles) {
    Image map(heights.width, heights.height);
    auto height = [&](int x, int y) {
        // Wrapping makes the slopes match across the seam of a tiled picture; otherwise the border
        // pixel stands in for its missing neighbour.
        x = tiles ? pos_mod(x, heights.width) : std::clamp(x, 0, heights.width - 1);
        y = tiles ? pos_mod(y, heights.height) : std::clamp(y, 0, heights.height - 1);
        return heights.color(x, y).r;
    };
    for (int y = 0; y < map.height; ++y) {
        for (int x = 0; x < map.width; ++x) {
            float right = (height(x + 1, y) - height(x - 1, y)) * 0.5f * strength;
            // Rows run downwards, so the pixel above is at y - 1, and green points up the picture.
            float up = (height(x, y - 1) - height(x, y + 1)) * 0.5f * strength;
            Vec3 n = normalise(Vec3(-right, -up, 1)) * 0.5f + 0.5f;
            map.set(x, y, {n.x, n.y, n.z, 1});
        }
    }
    return map;
}

}  // namespace engine
