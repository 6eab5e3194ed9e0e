/*
 * Checks that pictures survive writing and reading, that damaged files give an error or a picture
 * of the right size, and that resizing and normal maps come out where they should. PNG must return
 * the same bytes, JPEG may stray a little, and HDR is read from a small file put together by hand.
 * The pictures come from noise with a fixed seed or from ramps whose right value at any pixel can
 * be worked out.
 */
#include "engine/data/image.h"

#include <gtest/gtest.h>

#include "engine/base/rng.h"

namespace engine {
namespace {

// The seed is fixed, so the same size and format give the same picture. Noise fills the alpha
// bytes as well.
Image noise_image(int width, int height, PixelFormat format) {
    Rng rng(5);
    Image image(width, height, format);
    for (std::byte& b : image.pixels) b = std::byte(rng.u32());
    return image;
}

TEST(ImageFiles, PngKeepsEveryPixel) {
    // Colours under a transparent pixel count too: they hold distances.
    for (PixelFormat format : {PixelFormat::rgba8, PixelFormat::r8}) {
        // Odd and unequal sides would show up rows that are padded or sides that are swapped.
        Image image = noise_image(37, 21, format);
        std::vector<std::byte> file = write_png(image);
        Result<Image> back = read_image(file);
        ASSERT_TRUE(back) << back.why();
        EXPECT_EQ(back->format, format);
        EXPECT_EQ(back->pixels, image.pixels);
        EXPECT_EQ(*image_size(file), IVec2(37, 21));
    }
}

TEST(ImageFiles, JpegComesClose) {
    Image image(64, 64);
    for (int y = 0; y < 64; ++y) {
        // Smooth ramps suit JPEG, which would lose far more of a noise picture.
        for (int x = 0; x < 64; ++x) image.set(x, y, {float(x) / 63, float(y) / 63, 0.5f, 1});
    }
    Result<Image> back = read_image(write_jpeg(image, 95));
    ASSERT_TRUE(back) << back.why();
    float worst = 0;
    for (int y = 0; y < 64; ++y) {
        for (int x = 0; x < 64; ++x)
            worst = std::max(worst, glm::length(back->color(x, y).rgb() - image.color(x, y).rgb()));
    }
    EXPECT_LT(worst, 0.08f);
}

// Two rows, one packed in runs and one plain.
std::vector<std::byte> hdr_file() {
    std::string file = "#?RADIANCE\nFORMAT=32-bit_rle_rgbe\n\n-Y 2 +X 8\n";
    // A packed row opens with two 2s and its width in two bytes, high one first: 0 and 8. Then the
    // four channels follow one after another, and a count above 128 repeats the next byte count -
    // 128 times, here 8.
    file += {2, 2, 0, 8};
    for (int value : {128, 64, 0, 132}) file += {char(128 + 8), char(value)};
    for (int x = 0; x < 8; ++x) file += {char(128), char(128), char(128), char(128)};
    auto* begin = reinterpret_cast<const std::byte*>(file.data());
    return {begin, begin + file.size()};
}

TEST(ImageFiles, HdrKeepsBrightLight) {
    Result<Image> image = read_image(hdr_file());
    ASSERT_TRUE(image) << image.why();
    ASSERT_EQ(image->format, PixelFormat::rgba32f);
    // A channel is worth its byte times 2^(exponent - 136). Exponent 132 gives 128 / 16 = 8 and 64
    // / 16 = 4; the plain row has 128 / 256 = 0.5.
    EXPECT_EQ(image->color(7, 0), (Color{8, 4, 0, 1}));
    EXPECT_EQ(image->color(0, 1), (Color{0.5f, 0.5f, 0.5f, 1}));
}

TEST(ImageFiles, DamagedOnesGiveAnError) {
    std::vector<std::byte> png = write_png(noise_image(40, 40, PixelFormat::rgba8));
    std::vector<std::byte> jpeg = write_jpeg(noise_image(40, 40, PixelFormat::rgba8));
    std::vector<std::byte> hdr = hdr_file();
    EXPECT_FALSE(read_image({}));
    for (size_t length = 0; length < hdr.size(); ++length)
        EXPECT_FALSE(read_image(std::span(hdr).first(length)));
    // Twenty bytes end between the width and the height.
    EXPECT_FALSE(read_image(std::span(png).first(20)));
    std::vector<std::byte> huge = png;
    // PNG keeps the width in bytes 16 to 19 and the height in 20 to 23, high byte first. The third
    // byte counts 256 each, so 0x40 there adds 16,384.
    huge[16] = huge[20] = std::byte(0), huge[18] = huge[22] = std::byte(0x40);  // 16,384 pixels a side
    EXPECT_FALSE(read_image(huge));

    Rng rng(1);
    for (int i = 0; i < 4000; ++i) {
        std::vector<std::byte> damaged = i % 3 == 0 ? png : i % 3 == 1 ? jpeg : hdr;
        for (int k = rng.whole(1, 4); k > 0; --k) {
            size_t at = size_t(rng.whole(0, int(damaged.size()) - 1));
            // Half of the hits go to the first 64 bytes, where the headers stand; spread evenly,
            // most would fall into pixel data.
            damaged[rng.whole(0, 1) ? at : at % 64] = std::byte(rng.u32());
        }
        if (rng.whole(0, 3) == 0) damaged.resize(size_t(rng.whole(0, int(damaged.size()))));
        Result<Image> image = read_image(damaged);
        // Some damage goes unnoticed or just changes colours. The buffer must still match the size
        // that the picture claims.
        if (image) {
            EXPECT_EQ(image->pixels.size(),
                      size_t(image->width) * size_t(image->height) * image->pixel_size());
        }
    }
}

TEST(Image, ShrinksAndGrowsWithoutShifting) {
    Image ramp(64, 48);
    for (int y = 0; y < 48; ++y) {
        // A pixel holds the place of its own centre, so after resizing to width w, pixel x should
        // hold (x + 0.5) / w. At 32 pixels a shift by half a pixel would be off by 0.016, more
        // than the 0.01 allowed.
        for (int x = 0; x < 64; ++x) ramp.set(x, y, {(float(x) + 0.5f) / 64, (float(y) + 0.5f) / 48, 0, 1});
    }
    for (IVec2 size : {IVec2(32, 24), IVec2(20, 11), IVec2(128, 96)}) {
        Image other = ramp.resized(size.x, size.y);
        // These points keep away from the borders, where a filter has no neighbours on one side.
        for (IVec2 at : {size / 2, size / 3, size * 2 / 3}) {
            EXPECT_NEAR(other.color(at.x, at.y).r, (float(at.x) + 0.5f) / float(size.x), 0.01f);
            EXPECT_NEAR(other.color(at.x, at.y).g, (float(at.y) + 0.5f) / float(size.y), 0.01f);
        }
    }
    Image half = ramp.halved();
    EXPECT_EQ(half.width, 32);
    EXPECT_NEAR(half.color(10, 10).r, 10.5f / 32, 0.005f);
    Image line(1, 5, PixelFormat::r32f);
    // Five rows halve to two, rounded down, but a side of one stays one and doesn't vanish.
    EXPECT_EQ(line.halved().height, 2);
    EXPECT_EQ(line.halved().width, 1);
}

TEST(Image, NormalMapLeansAwayFromTheSlope) {
    Image heights(8, 8, PixelFormat::r32f);  // rises to the right and up the picture
    for (int y = 0; y < 8; ++y) {
        // Rows count downwards, so the minus sign before y makes the heights rise up the picture.
        for (int x = 0; x < 8; ++x) heights.set(x, y, {float(x - y), 0, 0, 1});
    }
    Color c = normal_map(heights, 1, false).color(4, 4);
    // A slope of 1 both ways gives the normal (-1, -1, 1) / sqrt(3). Stored as half of it plus
    // 0.5, red and green are about 0.21 and blue is 0.79.
    EXPECT_NEAR(c.r, 0.5f - 0.5f / std::sqrt(3.0f), 0.01f);
    EXPECT_NEAR(c.g, 0.5f - 0.5f / std::sqrt(3.0f), 0.01f);
    EXPECT_GT(c.b, 0.7f);
}

}  // namespace
}  // namespace engine
