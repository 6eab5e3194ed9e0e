/*
 * Bakes repeating noise into a cube of numbers, paints lit volumes into square picture cells and
 * spreads colour into clear pixels. SpaceNoise does its work in the constructor; at only reads the
 * result. paint_cloud first fills a grid of sunlight from the top layer down, then follows each
 * pixel's ray from front to back, asking puff what is there and the grid how much sun arrives.
 * bleed_colors belongs after the painting, since it judges by finished bytes and paint_cloud
 * overwrites all four bytes of a pixel.
 */
#include "standin/textures/cloud.h"

#include <array>

#include "engine/base/exact.h"
#include "standin/textures/sheet.h"

namespace standin {

namespace {

// Sixteen hash values share twelve edges, so x + y, -x + y, -y + z and -y - z each turn up twice.
float lean(uint32_t hash, float x, float y, float z) {  // along one of the twelve edges of a cube
    switch (hash & 15) {
        case 0:
        case 12: return x + y;
        case 1:
        case 14: return -x + y;
        case 2: return x - y;
        case 3: return -x - y;
        case 4: return x + z;
        case 5: return -x + z;
        case 6: return x - z;
        case 7: return -x - z;
        case 8: return y + z;
        case 9:
        case 13: return -y + z;
        case 10: return y - z;
        default: return -y - z;
    }
}

float octave(Vec3 p, int cells, uint32_t seed) {  // cells: a power of two
    float fx = std::floor(p.x), fy = std::floor(p.y), fz = std::floor(p.z);
    float x = p.x - fx, y = p.y - fy, z = p.z - fz;
    // A negative floor becomes a large unsigned number whose low bits still wrap rightly: with 8
    // cells, -1 & 7 is 7. The mask works only for powers of two.
    uint32_t wrap = uint32_t(cells - 1), ix = uint32_t(int(fx)), iy = uint32_t(int(fy)),
             iz = uint32_t(int(fz));
    // The first and second derivatives of this curve are 0 at both ends, so neighbouring cells
    // join without a crease.
    float sx = x * x * x * (x * (x * 6 - 15) + 10), sy = y * y * y * (y * (y * 6 - 15) + 10);
    float sz = z * z * z * (z * (z * 6 - 15) + 10);
    auto corner = [&](uint32_t i, uint32_t j, uint32_t k) {
        uint32_t h = scramble((ix + i) & wrap, (iy + j) & wrap, seed + ((iz + k) & wrap) * 0x9e3779b9u);
        return lean(h, x - float(i), y - float(j), z - float(k));
    };
    auto row = [&](uint32_t j, uint32_t k) { return lerp(corner(0, j, k), corner(1, j, k), sx); };
    return lerp(lerp(row(0, 0), row(1, 0), sy), lerp(row(0, 1), row(1, 1), sy), sz);
}

uint8_t stored(float linear) {
    float c = std::clamp(linear, 0.0f, 1.0f);
    // The sRGB curve: straight near black, a power above. Linear 0.5 gives 0.735 and so byte 188.
    float s = c <= 0.0031308f ? c * 12.92f : 1.055f * float(exact::pow(double(c), 1 / 2.4)) - 0.055f;
    return uint8_t(s * 255 + 0.5f);
}

}  // namespace

SpaceNoise::SpaceNoise(uint32_t seed, Kind kind, int cells, int octaves, float gain)
    : v_(size_t(kSide) * kSide * kSide) {
    each_row(kSide, [&](int z) {
        for (int y = 0; y < kSide; ++y) {
            for (int x = 0; x < kSide; ++x) {
                float sum = 0, weight = 1, total = 0;
                for (int i = 0; i < octaves; ++i) {
                    int n = cells << i;
                    // n doubles with each octave, by default 8, 16, 32 and 64, so whole cells fit
                    // the cube and its sides join. At 128 the samples would fall on lattice
                    // corners, where the noise is 0.
                    float v = octave(Vec3(float(x), float(y), float(z)) * (float(n) / kSide), n,
                                     seed + uint32_t(i) * 131u);
                    sum += weight * (kind == billow ? std::min(1.0f, 1.6f * std::fabs(v)) : v);
                    total += weight;
                    weight *= gain;
                }
                v_[(size_t(z) * kSide + size_t(y)) * kSide + size_t(x)] = sum / total;
            }
        }
    });
}

float SpaceNoise::at(Vec3 p) const {
    p = p * float(kSide);
    Vec3 f = glm::floor(p), d = p - f;
    constexpr size_t wrap = kSide - 1;
    // Masking also wraps negative positions: -0.25 becomes -32 and then 96, the same place as
    // 0.75.
    size_t x0 = size_t(int(f.x)) & wrap, y0 = size_t(int(f.y)) & wrap, z0 = size_t(int(f.z)) & wrap;
    size_t x1 = (x0 + 1) & wrap, y1 = (y0 + 1) & wrap, z1 = (z0 + 1) & wrap;
    auto row = [&](size_t y, size_t z) {
        const float* line = &v_[(z * kSide + y) * kSide];
        return line[x0] + (line[x1] - line[x0]) * d.x;
    };
    return lerp(lerp(row(y0, z0), row(y1, z0), d.y), lerp(row(y0, z1), row(y1, z1), d.y), d.z);
}

Vec3 heat_color(float heat) {
    float h = clamp01(heat);
    // Red rises first, then green, then blue: heat 0.5 gives about (0.93, 0.16, 0.008), heat 1
    // gives (1, 0.62, 0.42).
    return {ramp(0.0f, 0.6f, h), 0.62f * h * ramp(0.1f, 0.9f, h), 0.42f * h * h * ramp(0.4f, 1.0f, h)};
}

void paint_cloud(Image& image, int left, int top, int side, const std::function<Puff(Vec3)>& puff,
                 const CloudLight& light) {
    constexpr int kGrid = 56, kSteps = 56;
    // How much sunlight reaches each cell of a coarse grid, from above and a little from the left and the
    // front.
    std::vector<float> open(size_t(kGrid) * kGrid * kGrid, 1.0f);
    auto cell = [&](int x, int y, int z) -> float& {
        return open[(size_t(y) * kGrid + size_t(z)) * kGrid + size_t(x)];
    };
    float step = 2.0f / kGrid;
    auto middle = [&](int i) { return (float(i) + 0.5f) * step - 1; };
    // A layer takes its light from the one above it, so y must run downward; the top layer keeps
    // its 1.
    for (int y = kGrid - 2; y >= 0; --y)
        for (int z = 0; z < kGrid; ++z)
            for (int x = 0; x < kGrid; ++x) {
                float above = 0.5f * cell(x, y + 1, z) + 0.3f * cell(std::max(0, x - 1), y + 1, z) +
                              0.2f * cell(x, y + 1, std::min(kGrid - 1, z + 1));
                // Density is taken on the border to the layer above. With 1 % of the light or less
                // left, puff is not asked and the rest passes on unchanged.
                float density =
                    above > 0.01f ? puff({middle(x), middle(y) + step / 2, middle(z)}).density : 0;
                // Density 10 with shadow 0.6 over a step of 2 / 56 lets through exp(-0.214), about
                // 0.81.
                cell(x, y, z) = above * float(exact::exp(double(-density * light.shadow * step)));
            }
    auto sun_at = [&](Vec3 p) {
        // The reverse of middle. The upper limit of 54.999 keeps the + 1 neighbours below within
        // the last cell, 55.
        Vec3 g = glm::clamp((p + 1.0f) / step - 0.5f, Vec3(0), Vec3(kGrid - 1.001f));
        int x = int(g.x), y = int(g.y), z = int(g.z);
        float fx = g.x - float(x), fy = g.y - float(y), fz = g.z - float(z);
        auto row = [&](int j, int k) { return lerp(cell(x, j, k), cell(x + 1, j, k), fx); };
        return lerp(lerp(row(y, z), row(y, z + 1), fz), lerp(row(y + 1, z), row(y + 1, z + 1), fz), fy);
    };

    for (int row = 0; row < side; ++row) {
        for (int column = 0; column < side; ++column) {
            float x = (float(column) + 0.5f) / float(side) * 2 - 1,
                  y = 1 - (float(row) + 0.5f) / float(side) * 2;
            float through = 1, length = 2.0f / kSteps;
            float start = unit(scramble(uint32_t(column), uint32_t(row), 5));  // hides the steps
            Vec3 sum{0};
            for (int i = 0; i < kSteps && through > 0.01f; ++i) {
                Vec3 p{x, y, 1 - (float(i) + start) * length};
                Puff here = puff(p);
                if (here.density <= 0) continue;
                // Density 10 takes about 0.30 of the light in one step, so two such steps leave
                // through at 0.49.
                float taken = 1 - float(exact::exp(double(-here.density * length)));
                Vec3 shine = light.smoke * (light.sun * sun_at(p) + light.sky * (0.75f + 0.25f * y));
                if (here.heat > 0) shine += heat_color(here.heat) * (light.glow * here.heat);
                sum += shine * (taken * through);
                through *= 1 - taken;
            }
            float alpha = 1 - through;
            uint8_t* to = image.at(left + column, top + row);
            // sum is already weighed by cover, and the division gives back the plain colour. At
            // almost no alpha the divisor is too close to 0, so black is taken.
            Vec3 color = alpha > 0.002f ? sum / alpha : Vec3(0);
            for (int i = 0; i < 3; ++i)
                to[i] = stored(1 - float(exact::exp(double(-color[i]))));  // as film does
            to[3] = uint8_t(std::clamp(alpha, 0.0f, 1.0f) * 255 + 0.5f);
        }
    }
}

void bleed_colors(Image& image, int columns, int rows) {
    int w = image.width / columns, h = image.height / rows;
    Jobs::each(size_t(columns * rows), [&](size_t cell) {
        // A job stays inside its own cell, so no colour crosses into a neighbouring picture.
        int x0 = int(cell) % columns * w, y0 = int(cell) / columns * h;
        // Means of ever larger squares, weighed by alpha; the smallest that holds anything gives the colour.
        for (int size = 2; size <= std::max(w, h) * 2; size *= 2) {
            // size ends above the longer side, at 128 for a cell of 64 pixels, so the last round
            // sees the whole cell as one square and any colour in it reaches the farthest clear
            // pixel.
            for (int y = 0; y < h; y += size) {
                for (int x = 0; x < w; x += size) {
                    std::array<int64_t, 3> sum{};
                    int64_t weight = 0;
                    int bottom = std::min(y + size, h), right = std::min(x + size, w);
                    bool clear = false;
                    for (int j = y; j < bottom; ++j)
                        for (int i = x; i < right; ++i) {
                            const uint8_t* p = image.at(x0 + i, y0 + j);
                            // A seen pixel weighs at least 64, one filled in an earlier round 1
                            // and an empty one 0, so real colours outweigh borrowed ones.
                            int64_t share = p[3] ? int64_t(p[3]) * 64 : (p[0] | p[1] | p[2] ? 1 : 0);
                            clear |= share == 0;
                            for (size_t c = 0; c < 3; ++c) sum[c] += share * p[c];
                            weight += share;
                        }
                    // Either nothing is empty or there is no colour to give; the second test also
                    // keeps a zero weight out of the division.
                    if (!clear || !weight) continue;
                    for (int j = y; j < bottom; ++j)
                        for (int i = x; i < right; ++i) {
                            uint8_t* p = image.at(x0 + i, y0 + j);
                            if (p[3] || (p[0] | p[1] | p[2])) continue;
                            // At least 1, because a fill of pure black would count as empty in the
                            // next round.
                            for (size_t c = 0; c < 3; ++c)
                                p[c] = uint8_t(std::max<int64_t>(1, sum[c] / weight));
                        }
                }
            }
        }
    });
}

}  // namespace standin
