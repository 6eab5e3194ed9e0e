/*
 * Derives openness and relief from the heights and turns a finished surface into three images.
 * find_open reads the heights and writes open, so it comes after the last change of height and
 * before packed_image, which otherwise finds the initial 1. Colours pass through the tables of
 * Curve, whereas normals and the packed shares are stored as plain numbers. Heights and distances
 * are in metres, and pixel() converts between them and the grid.
 */
#include "standin/textures/surface_maps.h"

#include <array>

#include "engine/base/exact.h"

namespace standin {

namespace {

struct Curve {  // linear light to the stored byte and back
    std::array<uint8_t, 4096> to;
    std::array<float, 256> from;
    Curve() {
        for (int i = 0; i < 256; ++i) {
            double s = i / 255.0;
            from[size_t(i)] = float(s <= 0.04045 ? s / 12.92 : exact::pow((s + 0.055) / 1.055, 2.4));
        }
        int byte = 0;
        for (int i = 0; i < 4096; ++i) {
            // Takes the middle of each light step and the byte whose decoded light is nearest.
            // Light only rises, so byte never has to go back and one sweep fills the table.
            float light = (float(i) + 0.5f) / 4096;
            while (byte < 255 && light > (from[size_t(byte)] + from[size_t(byte) + 1]) / 2) ++byte;
            to[size_t(i)] = uint8_t(byte);
        }
    }
    // The clamp sends light of 1 and more to the last entry and negative light to the first.
    uint8_t stored(float light) const { return to[size_t(std::clamp(int(light * 4096), 0, 4095))]; }
};

const Curve& curve() {
    // Built once on first use; C++ guards this even when several threads arrive together.
    static const Curve c;
    return c;
}

uint8_t byte_of(float share) { return uint8_t(std::clamp(int(share * 255 + 0.5f), 0, 255)); }

void store(uint8_t* to, uint8_t r, uint8_t g, uint8_t b) { to[0] = r, to[1] = g, to[2] = b, to[3] = 255; }

}  // namespace

void SurfaceMaps::find_open(float strength) {
    constexpr std::array<IVec2, 8> ways{
        {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}}};
    constexpr std::array<int, 8> steps{1, 2, 3, 5, 8, 12, 18, 26};
    open.change([&](float, int x, int y) {
        float here = height.at(x, y), light = 0;
        for (size_t w = 0; w < ways.size(); ++w) {
            // Odd entries of ways are diagonals, whose steps are longer by the root of 2. Starting
            // at 0 makes ground that only falls away count as fully open.
            float step = pixel() * (w % 2 ? 1.41421356f : 1.0f), steepest = 0;
            for (int s : steps)
                steepest = std::max(steepest, (height.wrapped(x + ways[w].x * s, y + ways[w].y * s) - here) /
                                                  (step * float(s)));
            steepest *= strength;
            // The cosine of the angle up to the horizon: a rise of 1 in 1 leaves 0.71 of that
            // direction.
            light += 1 / std::sqrt(1 + steepest * steepest);
        }
        return light / float(ways.size());
    });
}

Sheet SurfaceMaps::relief(float reach) const {
    // blurred wants pixels: on a side of 2 metres, a reach of 0.1 is 51.2 of them.
    Sheet around = height.blurred(reach / pixel());
    return around.change([&](float value, int x, int y) { return height.at(x, y) - value; });
}

Image SurfaceMaps::color_image(Vec3 mean) const {
    Vec3 gain{1};
    for (int round = 0; round < 6; ++round) {  // bright pixels are cut off, so one step is not enough
        std::array<double, 3> sum{};
        for (const Vec3& c : colors)
            for (int i = 0; i < 3; ++i)
                sum[size_t(i)] += double(curve().from[curve().stored(c[i] * gain[i])]);
        // The mean is measured on the bytes that would be stored, so clipping and rounding count.
        // A mean of 0.25 where 0.3 is wanted multiplies the gain by 1.2, and the next round
        // measures what that achieved.
        for (int i = 0; i < 3; ++i) gain[i] *= mean[i] / float(sum[size_t(i)] / double(colors.size()));
    }
    Image out(kSide, kSide);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            Vec3 c = colors[size_t(y) * kSide + size_t(x)] * gain;
            store(out.at(x, y), curve().stored(c.r), curve().stored(c.g), curve().stored(c.b));
        }
    });
    return out;
}

Image SurfaceMaps::normal_image(float relief_scale) const {
    Image out(kSide, kSide);
    // The weights below add up to 4 on each side, two pixels apart. A slope of 1 thus gives a
    // difference of 8 * pixel(), and run brings it back to 1.
    float run = relief_scale / (8 * pixel());
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            auto h = [&](int dx, int dy) { return height.wrapped(x + dx, y + dy); };
            float right = h(1, -1) + 2 * h(1, 0) + h(1, 1) - h(-1, -1) - 2 * h(-1, 0) - h(-1, 1);
            float down = h(-1, 1) + 2 * h(0, 1) + h(1, 1) - h(-1, -1) - 2 * h(0, -1) - h(1, -1);
            // Flat ground gives (0.5, 0.5, 1), stored as 128, 128, 255.
            Vec3 n = normalise(Vec3(-right * run, down * run, 1)) * 0.5f + 0.5f;  // rows run downward, y up
            store(out.at(x, y), byte_of(n.x), byte_of(n.y), byte_of(n.z));
        }
    });
    return out;
}

Image SurfaceMaps::packed_image() const {
    Image out(kSide, kSide);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x)
            store(out.at(x, y), byte_of(open.at(x, y)), byte_of(roughness.at(x, y)), byte_of(metal.at(x, y)));
    });
    return out;
}

Vec3 mean_light(const Image& colors) {
    std::array<double, 3> sum{};
    for (int y = 0; y < colors.height; ++y)
        for (int x = 0; x < colors.width; ++x)
            for (size_t i = 0; i < 3; ++i) sum[i] += double(curve().from[colors.at(x, y)[i]]);
    double pixels = double(colors.width) * colors.height;
    return {float(sum[0] / pixels), float(sum[1] / pixels), float(sum[2] / pixels)};
}

}  // namespace standin
