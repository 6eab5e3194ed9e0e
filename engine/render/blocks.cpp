#include "engine/render/blocks.h"

#include <stb/stb_dxt.h>

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {

namespace {

constexpr int kSmallest = 64;  // pixels: others are hardly worth it

void pack_block(uint8_t* to, const uint8_t (&rgba)[64], Shows shows, bool alpha) {
    uint8_t changed[64];
    switch (shows) {
        case Shows::colors: stb_compress_dxt_block(to, rgba, alpha, STB_DXT_HIGHQUAL); return;
        case Shows::relief:
            for (int i = 0; i < 16; ++i) changed[2 * i] = rgba[4 * i], changed[2 * i + 1] = rgba[4 * i + 1];
            stb_compress_bc5_block(to, changed);
            return;
        case Shows::numbers:
            for (int i = 0; i < 16; ++i) {
                const uint8_t* from = &rgba[4 * i];
                changed[4 * i] = from[0], changed[4 * i + 1] = 0, changed[4 * i + 2] = from[2];
                changed[4 * i + 3] = from[1];
            }
            stb_compress_dxt_block(to, changed, 1, STB_DXT_HIGHQUAL);
    }
}

std::vector<uint8_t> pack_level(const Image& image, Shows shows, bool alpha) {
    size_t size = shows == Shows::colors && !alpha ? 8 : 16;
    int across = (image.width + 3) / 4, down = (image.height + 3) / 4;
    std::vector<uint8_t> bytes(size_t(across) * size_t(down) * size);
    uint8_t* to = bytes.data();
    for (int by = 0; by < down; ++by)
        for (int bx = 0; bx < across; ++bx, to += size) {
            uint8_t block[64];
            for (int i = 0; i < 16; ++i) {
                int x = std::min(bx * 4 + i % 4, image.width - 1),
                    y = std::min(by * 4 + i / 4, image.height - 1);
                std::copy_n(image.at(x, y), 4, &block[4 * i]);
            }
            pack_block(to, block, shows, alpha);
        }
    return bytes;
}

}  // namespace

Image halved_as_light(const Image& image) {
    constexpr int kSteps = 4096;
    static const std::array<float, 256> light = [] {
        std::array<float, 256> all;
        for (int i = 0; i < 256; ++i) all[size_t(i)] = std::pow(float(i) / 255, 2.2f);
        return all;
    }();
    static const std::array<uint8_t, kSteps + 1> seen = [] {
        std::array<uint8_t, kSteps + 1> all;
        for (int i = 0; i <= kSteps; ++i)
            all[size_t(i)] = uint8_t(std::pow(float(i) / kSteps, 1 / 2.2f) * 255 + 0.5f);
        return all;
    }();
    Image half(std::max(image.width / 2, 1), std::max(image.height / 2, 1));
    for (int y = 0; y < half.height; ++y)
        for (int x = 0; x < half.width; ++x) {
            int left = 2 * x, right = std::min(left + 1, image.width - 1), above = 2 * y,
                below = std::min(above + 1, image.height - 1);
            const uint8_t* of[4] = {image.at(left, above), image.at(right, above), image.at(left, below),
                                    image.at(right, below)};
            uint8_t* to = half.at(x, y);
            for (int k = 0; k < 3; ++k) {
                float sum = light[of[0][k]] + light[of[1][k]] + light[of[2][k]] + light[of[3][k]];
                to[k] = seen[size_t(sum * (kSteps / 4.0f) + 0.5f)];
            }
            to[3] = uint8_t((of[0][3] + of[1][3] + of[2][3] + of[3][3] + 2) / 4);
        }
    return half;
}

bool card_takes_blocks() {
    return epoxy_is_desktop_gl() && epoxy_has_gl_extension("GL_EXT_texture_compression_s3tc") &&
           (epoxy_has_gl_extension("GL_EXT_texture_sRGB") || epoxy_gl_version() >= 30);
}

int64_t upload(GLenum target, const std::vector<Blocks>& layers) {
    int64_t sum = 0;
    GLenum format = layers[0].format;
    for (size_t i = 0; i < layers[0].levels.size(); ++i) {
        const Blocks::Level& level = layers[0].levels[i];
        auto size = GLsizei(level.bytes.size());
        if (target == GL_TEXTURE_2D) {
            glCompressedTexImage2D(target, GLint(i), format, level.width, level.height, 0, size,
                                   level.bytes.data());
        } else {
            std::vector<uint8_t> all;
            for (const Blocks& layer : layers)
                all.insert(all.end(), layer.levels[i].bytes.begin(), layer.levels[i].bytes.end());
            glCompressedTexImage3D(target, GLint(i), format, level.width, level.height,
                                   GLsizei(layers.size()), 0, GLsizei(all.size()), all.data());
        }
        sum += int64_t(size) * int64_t(layers.size());
    }
    if (format == GL_COMPRESSED_RGBA_S3TC_DXT5_EXT) {  // numbers, see pack_block
        glTexParameteri(target, GL_TEXTURE_SWIZZLE_G, GL_ALPHA);
        glTexParameteri(target, GL_TEXTURE_SWIZZLE_A, GL_ONE);
    }
    return sum;
}

Blocks pack(const Image& image, Shows shows) {
    Blocks out;
    bool alpha = !opaque(image);
    if (image.format != PixelFormat::rgba8 || std::min(image.width, image.height) < kSmallest ||
        (alpha && shows != Shows::colors))
        return out;
    if (shows == Shows::relief)
        out.format = GL_COMPRESSED_RG_RGTC2;
    else if (shows == Shows::numbers)
        out.format = GL_COMPRESSED_RGBA_S3TC_DXT5_EXT;
    else
        out.format = alpha ? GL_COMPRESSED_SRGB_ALPHA_S3TC_DXT5_EXT : GL_COMPRESSED_SRGB_S3TC_DXT1_EXT;
    Image level = image;
    for (;;) {
        out.levels.push_back({level.width, level.height, pack_level(level, shows, alpha)});
        if (level.width == 1 && level.height == 1) return out;
        level = shows == Shows::colors ? halved_as_light(level) : level.halved();
    }
}

}  // namespace engine
