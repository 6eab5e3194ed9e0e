/*
 * Records drawing calls of a Painter in Strokes, turns them into an image with a raster in
 * software and measures the pixels. White on black makes the red channel a measure of coverage, so
 * shapes can be checked by their area and texts by the columns they reach. The strokes pile up
 * from call to call, so a test that draws several things clears them in between. The text tests
 * also ask the Font directly and compare its measures with what was drawn.
 */
#include "engine/ui/painter.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/ui/font.h"
#include "tests/support/paint_raster.h"

using namespace engine;

namespace {

constexpr Color white{1, 1, 1, 1};

struct PainterTest : testing::Test {
    Strokes strokes;
    // Writes into the strokes above, which have to be declared first.
    Painter paint{strokes};
    Image drawn() const {
        PaintRaster raster(120, 80, {0, 0, 0, 1});
        raster.draw(strokes);
        return raster.image;
    }
    // Sums the red of the pixels, so one that is half covered counts as half. On black this gives
    // the area of white shapes in pixels.
    static double covered(const Image& image) {  // pixels
        double sum = 0;
        for (int y = 0; y < image.height; ++y)
            for (int x = 0; x < image.width; ++x) sum += double(image.color(x, y).r);
        return sum;
    }
};

TEST_F(PainterTest, ShapesCoverTheirAreaWithSoftEdges) {
    // Each half is 40 wide, and its height goes from 10 at the side to 15 in the middle: together
    // 80 * 12.5 = 1000. The reversed copy must give the same area, whichever way round the points
    // run.
    std::vector<Vec2> chevron{{20, 60}, {60, 20}, {100, 60}, {100, 70}, {60, 35}, {20, 70}};  // concave
    std::vector<Vec2> reversed(chevron.rbegin(), chevron.rend());
    struct Row {
        const char* name;
        std::function<void()> draw;
        double area;
    };
    for (const Row& row : std::vector<Row>{
             {"disc",
              [&] {
                  paint.disc({60.3f, 40.7f}, 20, white);
              },
              20 * 20 * kPi},
             {"speck",
              [&] {
                  paint.disc({60.5f, 40.5f}, 1, white);
              },
              kPi},
             {"ring",
              [&] {
                  paint.ring({60, 40}, 20, white, 4);
              },
              2 * kPi * 20 * 4},
             {"half an arc",
              [&] {
                  paint.arc({60, 40}, 20, -kPi / 2, kPi / 2, white, 4);
              },
              kPi * 20 * 4},
             {"chevron", [&] { paint.polygon(chevron, white); }, 80 * (10 + 15) / 2.0},
             {"chevron the other way", [&] { paint.polygon(reversed, white); }, 80 * (10 + 15) / 2.0},
             {"thin sliver",
              [&] {
                  paint.polygon({{10, 10}, {110, 40}, {110, 40.5f}, {10, 10.5f}}, white);
              },
              50},
             {"slanted line",
              [&] {
                  paint.line({10, 10}, {90, 70}, white, 3);
              },
              300},
             {"hairline",
              [&] {
                  paint.line({10, 10}, {90, 70}, white, 0.5f);
              },
              50},
             {"turned rectangle",
              [&] {
                  // The rectangle is centred on the origin, so it turns about its own middle,
                  // which the transform puts at 60, 40.
                  paint.push_transform({60, 40}, 0.4f), paint.rect({-20, -10, 40, 20}, white), paint.pop();
              },
              800},
             {"round box",
              [&] {
                  paint.box({20, 20, 60, 40}, Box{.fill = white, .radius = 10});
              },
              2400 - (4 - kPi) * 100},
         }) {
        strokes.clear();
        row.draw();
        Image image = drawn();
        // The fixed half pixel is there for the speck, whose 3 percent would be less than a tenth
        // of a pixel.
        EXPECT_NEAR(covered(image), row.area, row.area * 0.03 + 0.5) << row.name;
        int between = 0;
        for (int y = 0; y < image.height; ++y)
            for (int x = 0; x < image.width; ++x)
                between += image.color(x, y).r > 0.05f && image.color(x, y).r < 0.95f;
        // The area alone would also fit hard edges. Some pixels have to be partly covered to show
        // that the edges are soft.
        EXPECT_GT(between, 3) << row.name;
    }
}

TEST_F(PainterTest, UprightThingsStandOnWholePixelsAtEveryScale) {
    // These scales put edges between pixels, such as 3 * 0.8 = 2.4. Unlike the slanted shapes
    // above, upright ones must round to whole pixels and have no grey ones. At 2.4 the drawing
    // still fits into the image.
    for (float scale : {0.6f, 0.8f, 1.2f, 2.4f}) {
        strokes.clear();
        paint.rect({10 * scale, 5 * scale, 20 * scale, 0.4f}, white);
        paint.line({10 * scale, 12.3f * scale}, {30 * scale, 12.3f * scale}, white, scale);
        paint.rect_outline({3 * scale, 15 * scale, 21 * scale, 11 * scale}, white, scale);
        Image image = drawn();
        EXPECT_GT(covered(image), 0);
        for (int y = 0; y < image.height; ++y)
            for (int x = 0; x < image.width; ++x) {
                float seen = image.color(x, y).r;
                EXPECT_TRUE(seen < 0.01f || seen > 0.99f) << x << " " << y << " at " << scale;
            }
    }
}

TEST_F(PainterTest, ClipsOpacityAndTransformsNest) {
    paint.push_transform({20, 10});
    paint.push_clip({0, 0, 30, 30});
    // Clips intersect: 0 to 30 and 20 to 70 leave a square from 20 to 30. Moved by the transform
    // it lies at 40 to 50 across and 30 to 40 down, 100 pixels in all, and the two opacities
    // multiply to 0.25.
    paint.push_clip({20, 20, 50, 50});
    paint.push_opacity(0.5f);
    paint.push_opacity(0.5f);
    paint.rect({0, 0, 100, 100}, white);
    // Takes off the two opacities. The clip pushed next meets no part of the square that is left,
    // so the large rectangle must draw nothing.
    paint.pop(), paint.pop();
    paint.push_clip({-40, 0, 10, 10});  // outside of what is left
    paint.rect({-100, -100, 300, 300}, white);
    paint.pop(), paint.pop(), paint.pop(), paint.pop();
    Image image = drawn();
    EXPECT_NEAR(covered(image), 100 * 0.25, 1);
    EXPECT_NEAR(image.color(45, 35).r, 0.25f, 0.01f);
    EXPECT_EQ(image.color(39, 35).r, 0);
}

TEST_F(PainterTest, BordersStayInsideAndKeepTheirWidthAtCutCorners) {
    Box box;
    // The radii begin at the top left and go round, so the second one cuts the top right corner,
    // from 74, 10 to 90, 26.
    box.radius = {0, 16, 0, 16}, box.cut_corners = true;
    box.with_border(2, white);
    paint.box({10, 10, 80, 60}, box);
    Image image = drawn();
    EXPECT_EQ(image.color(9, 30).r, 0);
    EXPECT_EQ(image.color(10, 30).r, 1);
    EXPECT_EQ(image.color(11, 30).r, 1);
    EXPECT_EQ(image.color(12, 30).r, 0);
    float across = 0;  // down through the diagonal at the top right
    // Column 82 lies beyond the end of the top border at 74 and short of the right one, so it
    // meets the diagonal alone. A band 2 wide at 45 degrees measures 2 * sqrt(2), about 2.83,
    // straight down.
    for (int y = 0; y < 30; ++y) across += image.color(82, y).r;
    EXPECT_NEAR(across, 2 * std::sqrt(2.0f), 0.3f);
    EXPECT_EQ(image.color(89, 10).r, 0);
}

TEST_F(PainterTest, PicturesFitCoverOrTile) {
    TexturePtr wide = make_texture("wide", Image(40, 20));
    for (int y = 0; y < 20; ++y)
        for (int x = 0; x < 40; ++x) wide->image.set(x, y, x < 20 ? white : Color{0, 0, 0, 1});
    paint.picture(wide, {0, 0, 40, 40}, {}, Painter::Fit::fitted);
    Image image = drawn();
    // Fitted, the picture keeps its 40 by 20 in the middle of the square, and its white half
    // covers 20 * 20 = 400.
    EXPECT_NEAR(covered(image), 400, 20);
    EXPECT_EQ(image.color(5, 5).r, 0);  // empty above
    strokes.clear();
    paint.picture(wide, {0, 0, 40, 40}, {}, Painter::Fit::covering);
    // Covering doubles it to 80 by 40 and cuts 20 off each side, which leaves 20 * 40 white.
    EXPECT_NEAR(covered(drawn()), 800, 50);
    strokes.clear();
    paint.picture(wide, {0, 0, 80, 40}, {0.5f, 0.5f, 0.5f, 1}, Painter::Fit::tiled);
    // Four tiles hold 4 * 400 = 1600 white pixels, and the tint halves their brightness.
    EXPECT_NEAR(covered(drawn()), 800, 50);
}

// --- texts -------------------------------------------------------------------------------------------------

struct Ink {
    // Starting values beyond both ends, so that the first pixel found replaces them. If nothing
    // was drawn, right stays less than left.
    int left = 10000, right = -1;
    double sum = 0;
};
Ink ink(const Strokes& strokes, int w, int h) {
    PaintRaster raster(w, h, {0, 0, 0, 1});
    raster.draw(strokes);
    Ink found;
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x)
            if (float seen = raster.image.color(x, y).r; seen > 0.02f) {
                found.left = std::min(found.left, x), found.right = std::max(found.right, x);
                found.sum += double(seen);
            }
    return found;
}

TEST(Text, DrawnAsWideAsMeasuredAtEverySize) {
    const Font& font = Font::standard();
    for (int size : {11, 12, 13, 15, 17, 20, 24, 31, 39, 40, 64, 92})
        for (bool bold : {false, true}) {
            std::string text = "HHHHHHHHHHHH";
            Strokes strokes;
            Painter paint(strokes);
            paint.text({20, 100}, text, {.size = size, .bold = bold});
            Ink whole = ink(strokes, 1300, 120);
            strokes.clear();
            paint.text({20, 100}, "H", {.size = size, .bold = bold});
            Ink one = ink(strokes, 1300, 120);
            // From the first letter's left edge to the last one's right edge there are 11 letters and an
            // edge.
            EXPECT_NEAR(whole.right - one.right, font.width(text, size, bold) * 11 / 12, 1.01)
                << size << bold;
        }
}

TEST(Text, PortugueseLettersAndSignsAreThereAndDiffer) {
    const Font& font = Font::standard();
    // U+E000 is in the private use area of Unicode, so it stands here for a letter the font lacks.
    // The accented ones must differ from that glyph in box or advance.
    const Glyph missing = font.glyph(0xE000, 32, false);
    std::string letters = "áàâãçéêíóôõúüÁÀÂÃÇÉÊÍÓÔÕÚº°·∞";
    for (size_t at = 0; at < letters.size();) {
        // Reads a whole UTF-8 letter and moves the position past it, which is why the loop has no
        // step of its own.
        char32_t letter = next_letter(letters, at);
        const Glyph& glyph = font.glyph(letter, 32, false);
        EXPECT_GT(glyph.box.w, 0) << int(letter);
        EXPECT_FALSE(glyph.box == missing.box && glyph.advance == missing.advance) << int(letter);
    }
    // A tilde is no bar: its upper half is not a mirror of its lower one, however small it is.
    for (int size : {14, 16, 20}) {
        Strokes strokes;
        Painter paint(strokes);
        paint.text({2, 40}, "Ã", size, white);
        PaintRaster raster(40, 50, {0, 0, 0, 1});
        raster.draw(strokes);
        int top = 0;
        auto row = [&](int y) {
            std::vector<float> seen;
            for (int x = 0; x < 40; ++x) seen.push_back(raster.image.color(x, y).r);
            return seen;
        };
        auto brightest = [](const std::vector<float>& v) { return *std::ranges::max_element(v); };
        while (brightest(row(top)) < 0.15f) ++top;
        std::vector<float> first = row(top), second = row(top + 1);
        auto middle = [](const std::vector<float>& v) {
            float sum = 0, weighted = 0;
            for (size_t i = 0; i < v.size(); ++i) sum += v[i], weighted += v[i] * float(i);
            // The middle of the ink, weighted by brightness: 0.5 in column 4 and 1 in column 5
            // give 7 / 1.5, about 4.67. This shows shifts of less than a pixel.
            return weighted / sum;
        };
        EXPECT_LT(middle(first) + 0.3f, middle(second)) << size;  // it begins high at the left
    }
}

TEST(Text, HalfClearOutlinesOfNeighboursMakeNoDarkSpots) {
    for (int size : {13, 18, 30}) {
        Strokes strokes;
        Painter paint(strokes);
        Painter::TextStyle style{
            .size = size, .color = white, .outline = 4, .outline_color = {0, 0, 0, 0.5f}};
        paint.text({10, 40}, "CABEÇA AVIÃO til", style);
        PaintRaster raster(400, 60, white);
        raster.draw(strokes);
        float darkest = 1;
        for (int y = 0; y < 60; ++y)
            for (int x = 0; x < 400; ++x) darkest = std::min(darkest, raster.image.color(x, y).r);
        // One layer of half clear black on white leaves 0.5. Where the wide outlines of two
        // letters overlap, painting both would give 0.25.
        EXPECT_NEAR(darkest, 0.5f, 0.03f) << size;
    }
}

TEST(Text, AlignsClipsWrapsAndShortens) {
    const Font& font = Font::standard();
    Strokes strokes;
    Painter paint(strokes);
    paint.text({100, 40}, "HHH", {.size = 20, .align = Align::right, .width = 100});
    Ink right = ink(strokes, 300, 60);
    // The box runs from 100 to 200, so the last column it can ink is 199. The tolerance allows for
    // the empty margin of the letter.
    EXPECT_NEAR(right.right, 199, 3);
    strokes.clear();
    // Sixteen letters are wider than the box, and centred they stick out on both sides, so both
    // ends have to be cut.
    paint.text({100, 40}, "HHHHHHHHHHHHHHHH", {.size = 20, .align = Align::center, .width = 100});
    Ink clipped = ink(strokes, 300, 60);
    EXPECT_GE(clipped.left, 100);
    EXPECT_LE(clipped.right, 200);

    std::string text = "A vida nao volta sozinha\nuse palavrasmuitocompridasparaumalinha";
    auto lines = font.wrap(text, 18, 120);
    std::string joined;
    for (const std::string& line : lines) {
        EXPECT_LE(font.width(line, 18), 120) << line;
        joined += line;
    }
    // Wrapping may drop blanks and line breaks, but the letters must survive in order, even where
    // a word too long for a line was split.
    EXPECT_EQ(replaced(joined, " ", ""), replaced(replaced(text, " ", ""), "\n", ""));
    // An empty text still takes up one line, so a control that counts lines does not shrink to
    // nothing.
    EXPECT_EQ(font.wrap("", 18, 120).size(), 1u);
    EXPECT_LE(font.width(font.shortened("Jogador com nome comprido", 18, 100), 18), 100);
    EXPECT_EQ(font.shortened("Curto", 18, 100), "Curto");
}

TEST(Text, ADamagedFontIsReportedAndTheBuiltInOneServes) {
    ErrorCatcher errors;
    EXPECT_EQ(Font::load(Bytes(1000)), nullptr);
    EXPECT_EQ(Font::load({}), nullptr);
    // One report for each load that failed, the empty data included.
    EXPECT_EQ(errors.lines.size(), 2u);
    EXPECT_GT(Font::standard().width("abc", 16), 10);
}

}  // namespace
