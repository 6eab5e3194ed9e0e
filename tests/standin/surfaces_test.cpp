/*
 * Checks pictures of the pack by their pixels. Surfaces named in the manifest with a mean colour
 * must repeat without a visible seam and average to that colour in linear light. Sheets of leaves
 * and decals must be transparent along the left and right sides of their cells.
 */
#include <gtest/gtest.h>

#include <array>
#include <regex>

#include "engine/data/image.h"
#include "tests/standin/manifest.h"

namespace {

using namespace engine;
using namespace standin_test;

// The mean difference between neighbours inside the picture, and across its edges.
struct Joins {
    double inside = 0, across = 0;
};
// Takes the picture as square, since n serves both as the number of lines and as their length.
Joins joins(const Image& image, bool upright) {
    Joins out;
    int n = image.width;
    // `upright` swaps the roles of x and y: false compares two columns along row i, true two rows
    // along column i.
    auto step = [&](int i, int a, int b) {
        const uint8_t* p = upright ? image.at(i, a) : image.at(a, i);
        const uint8_t* q = upright ? image.at(i, b) : image.at(b, i);
        return std::abs(p[0] - q[0]) + std::abs(p[1] - q[1]) + std::abs(p[2] - q[2]);
    };
    for (int i = 0; i < n; ++i) {
        out.across += step(i, n - 1, 0);
        // Starts at 7 and goes by 8, so 1024 pixels have 127 such joins, the n / 8 - 1 that the
        // sum is divided by. Compression leaves small steps there, which makes it a fair measure
        // for the edge.
        for (int a = 7; a + 1 < n; a += 8)
            out.inside += step(i, a, a + 1) / double(n / 8 - 1);  // at the packer's blocks
    }
    return out;
}

TEST(StandinPack, SurfacesTileAndKeepTheirMeanColour) {
    std::regex mean_text("Mean linear colour ([0-9.]+) / ([0-9.]+) / ([0-9.]+) %");
    std::array<float, 256> light;
    // One entry for each 8-bit level, so that no pixel needs a conversion of its own.
    for (int i = 0; i < 256; ++i) light[size_t(i)] = srgb_to_linear(Vec3(float(i) / 255)).r;
    int seen = 0;
    for (const Row& row : manifest()) {
        std::smatch mean;
        if (!std::regex_search(row.expected, mean, mean_text) || read_made(row.files[0]).empty()) continue;
        ++seen;
        for (const std::string& file : row.files) {
            Result<Image> image = read_image(read_made(file));
            ASSERT_TRUE(image) << file << ": " << image.why();
            EXPECT_EQ(image->width, image->height) << file;
            EXPECT_GE(image->width, 1024) << file;
            for (bool upright : {false, true}) {
                Joins j = joins(*image, upright);
                // Both sums run over all lines, so adding the width allows one level per line; a
                // flat picture would otherwise have a limit of zero.
                EXPECT_LT(j.across, 2 * j.inside + image->width)
                    << file << (upright ? " top and bottom" : " left and right");
            }
        }
        // Only the row's first file carries the colour. The loop above has already asserted that
        // it can be read.
        Image colors = *read_image(read_made(row.files[0]));
        std::array<double, 3> sum{};
        for (int y = 0; y < colors.height; ++y)
            for (int x = 0; x < colors.width; ++x)
                for (size_t i = 0; i < 3; ++i) sum[i] += double(light[colors.at(x, y)[i]]);
        for (int i = 0; i < 3; ++i) {
            float want = std::stof(mean[size_t(i) + 1]);
            // One percent of the wanted value: 20 accepts 19.8 to 20.2.
            EXPECT_NEAR(float(sum[size_t(i)] / (colors.width * colors.height)) * 100, want, 0.01f * want)
                << row.files[0] << " channel " << i;
        }
    }
    // Keeps the test from passing when the rows or their files are absent.
    EXPECT_GE(seen, 7);
}

// What reaches over its cell appears as a stray line beside another leaf or decal.
TEST(StandinPack, CellsOfPicturesAreClearAtTheirSides) {
    struct Case {
        const char* file;
        int columns, rows;
    };
    for (const Case& c : {Case{"foliage/folhas_pinheiro.png", 2, 2},
                          {"foliage/folhas_largas.png", 2, 2},
                          {"textures/fx_parede.png", 4, 2}}) {
        Result<Image> image = read_image(read_made(std::string("assets/realistic/") + c.file));
        ASSERT_TRUE(image) << c.file << ": " << image.why();
        int wide = image->width / c.columns;
        for (int x = 0; x < image->width; ++x) {
            // Looks at the first and last pixel column of each cell: 0, 255, 256, 511 and so on
            // for cells 256 wide.
            if (x % wide != 0 && x % wide != wide - 1) continue;
            int seen = 0;
            for (int y = 0; y < image->height; ++y) seen += image->at(x, y)[3] > 8;
            EXPECT_EQ(seen, 0) << c.file << " column " << x;
        }
    }
}

}  // namespace
