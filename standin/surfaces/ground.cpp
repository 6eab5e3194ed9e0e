/*
 * Makes ground, road and rock surfaces, with one function to a surface. The soil kinds start with
 * Soil::shape for the height and a coat of Soil::color, then strew stones, blades or leaves over
 * it layer by layer, and darken the hollows with shade once everything lies in place. Asphalt,
 * snow, cliff and sand work pixel by pixel from noise instead and darken their own hollows while
 * painting. At the end each of these functions is handed to a SurfaceSet; nothing here calls them
 * directly.
 */
#include "engine/base/exact.h"
#include "engine/base/rng.h"
#include "standin/textures/surface_set.h"

namespace standin {
namespace {

constexpr int kSide = SurfaceMaps::kSide;

// Lays count things about; thing(rng, middle, way) draws one.
template <class Thing>
void strew(uint64_t seed, int count, Thing thing) {
    // Each call has its own generator, so changing one layer leaves the others where they are.
    // Within a layer thing() draws from the same rng, so one more draw in it moves all that come
    // after.
    Rng rng(seed);
    for (int i = 0; i < count; ++i) {
        // Separate statements fix the order of the draws; as arguments of one call they could be
        // evaluated in either order.
        float x = float(rng.real(0, kSide));
        float y = float(rng.real(0, kSide));
        double angle = rng.real(0, 6.283);
        thing(rng, Vec2(x, y), Vec2(float(exact::cos(angle)), float(exact::sin(angle))));
    }
}

// A blade, needle or stalk: thin, round, pointed at its far end.
void blade(SurfaceMaps& m, Vec2 at, Vec2 way, float length, float width, float lift, Vec3 root, Vec3 tip) {
    // The blade's middle is at the given point. Its length and width are whole ones and are halved
    // for lay, whereas pebble and leaf pass their size as a half length.
    lay(m, at, way, length / 2, width / 2, [&](float along, float across) {
        // t runs from 0 at the root to 1 at the tip. The cube keeps the blade wide for long and
        // then closes it fast: 0.875 of the width half way, 0.27 at t = 0.9.
        float t = (along + 1) / 2, taper = 1 - t * t * t;
        if (std::fabs(across) > taper) return Lying{};
        return Lying{lift * (0.3f + 0.7f * t) * (1 - 0.4f * across * across),
                     lerp(root, tip, t) * (1 - 0.3f * std::fabs(across))};
    });
}

void pebble(SurfaceMaps& m, Vec2 at, Vec2 way, float size, float slim, float high, Vec3 color) {
    lay(m, at, way, size, size * slim, [&](float along, float across) {
        float r = along * along + across * across;
        float corner = std::max(std::fabs(along), std::fabs(across));
        // Mixing in the square's distance fills out the corners: along the diagonal the stone
        // reaches 0.79 on each axis, where a circle stops at 0.71.
        r = 0.6f * r + 0.4f * corner * corner;
        return r < 1 ? Lying{high * std::sqrt(1 - r), color * (0.86f + 0.14f * (1 - r))} : Lying{};
    });
}

void leaf(SurfaceMaps& m, Vec2 at, Vec2 way, float size, float high, Vec3 color) {
    lay(m, at, way, size, size * 0.52f, [&](float along, float across) {
        // Zero at both ends and wider towards the stalk: 0.84 at along = -0.5 against 0.66 at 0.5.
        float edge = (1 - along * along) * (1 - 0.25f * along);
        if (std::fabs(across) > edge) return Lying{};
        float rib = ramp(0.16f, 0.0f, std::fabs(across));
        float curl = 0.4f + 0.6f * across * across;
        return Lying{high * curl, color * (0.92f + 0.3f * rib - 0.15f * std::fabs(across))};
    });
}

// One draw for all three channels keeps the colour on the line between a and b instead of giving
// stray hues.
Vec3 between(Rng& rng, Vec3 a, Vec3 b) { return lerp(a, b, float(rng.real())); }

// Soil: crumbs of all sizes.
struct Soil {
    // Height and colour read the same clods, crumbs and grain, so raised crumbs come out lighter
    // than the dips between them. The five patterns take five seeds in a row, s to s + 4.
    TileNoise swell, clods, crumbs, tone;
    Grain grain;
    explicit Soil(uint32_t s)
        : swell{s, 6, 6, 4},
          clods{s + 1, 30, 30, 5, 0.62f},
          crumbs{s + 2, 130, 130, 3, 0.7f},
          tone{s + 3, 11, 11, 5, 0.62f},
          grain{s + 4, kSide, 0.3f} {}
    void shape(SurfaceMaps& m, float rough) const {
        // fill sets the height anew, so shape has to come before anything else that changes it.
        // rough scales the clods, crumbs and grain but leaves the broad swell alone.
        m.height.fill([&](float u, float v) {
            return 0.012f * swell.at(u, v) + rough * (0.009f * clods.at(u, v) + 0.004f * crumbs.at(u, v));
        });
        m.height.change([&](float h, int x, int y) { return h + 0.0009f * rough * grain.at(x, y); });
    }
    Vec3 color(float u, float v, int x, int y, Vec3 base) const {
        return base * (1 + 0.2f * tone.at(u, v) + 0.4f * clods.at(u, v) + 0.25f * crumbs.at(u, v) +
                       0.12f * grain.at(x, y));
    }
};

// Call it once, after the last thing is laid: it multiplies the colour already there, so a second
// call would darken twice. deepest is the share of light left where m.open is 0.
void shade(SurfaceMaps& m, float deepest) {
    m.find_open();
    m.paint([&](float, float, int x, int y) { return m.color(x, y) * lerp(deepest, 1.0f, m.open.at(x, y)); });
}

void asphalt(SurfaceMaps& m) {
    TileNoise swell{801, 5, 5, 4}, worn_at{802, 22, 22, 5, 0.62f}, cloud{803, 9, 9, 5, 0.62f},
        bitumen{804, 140, 140, 3, 0.7f};
    TileCells large{805, 250, 250}, small{806, 430, 430};
    Grain grain{807, kSide, 0.2f};
    Sheet stone(kSide), tone(kSide);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
            TileCells::Hit a = large.at(u, v), b = small.at(u, v);
            // A large chip hides the small ones under it. About 55% of the large cells hold one,
            // and it is cut off at 0.46, before its ramp has reached 0, which leaves a sharp rim.
            bool big = unit(a.id) < 0.55f && a.first < 0.46f;
            stone.at(x, y) = big ? ramp(0.52f, 0.2f, a.first)
                                 : 0.7f * ramp(0.6f, 0.2f, b.first) * float(unit(b.id) < 0.6f);
            // The id alone has already decided whether there is a chip, so a tone taken from it
            // would stay below 0.55 for large ones. Times 7 gives a fresh number from the same id.
            tone.at(x, y) = unit((big ? a.id : b.id) * 7);
        }
    });
    m.height.fill([&](float u, float v) { return 0.003f * swell.at(u, v) + 0.0009f * bitumen.at(u, v); });
    m.height.change(
        [&](float h, int x, int y) { return h + 0.0026f * stone.at(x, y) + 0.0005f * grain.at(x, y); });
    m.find_open();
    m.paint([&](float u, float v, int x, int y) {
        float worn = 0.45f + 0.55f * ramp(-0.4f, 0.4f, worn_at.at(u, v)), t = tone.at(x, y);
        Vec3 chip = lerp(Vec3(0.10f, 0.1f, 0.095f), Vec3(0.23f, 0.215f, 0.175f), t * t);
        Vec3 c = lerp(Vec3(0.062f, 0.062f, 0.058f), chip, worn * stone.at(x, y));
        c *= 1 + 0.14f * cloud.at(u, v) + 0.1f * worn_at.at(u, v) + 0.16f * grain.at(x, y);
        return c * lerp(0.5f, 1.0f, m.open.at(x, y));
    });
    m.roughness.fill([&](float u, float v) { return 0.88f + 0.07f * worn_at.at(u, v); });
}

void forest_floor(SurfaceMaps& m) {
    Soil soil(821);
    soil.shape(m, 1);
    m.paint([&](float u, float v, int x, int y) { return soil.color(u, v, x, y, {0.1f, 0.066f, 0.038f}); });
    strew(822, 900, [&](Rng& rng, Vec2 at, Vec2 way) {
        float size = float(rng.real(1.5, 5));
        pebble(m, at, way, size, 0.8f, size * 0.0018f,
               between(rng, {0.16f, 0.13f, 0.1f}, {0.24f, 0.2f, 0.15f}));
    });
    strew(823, 30000, [&](Rng& rng, Vec2 at, Vec2 way) {  // needles
        float length = float(rng.real(9, 20));
        Vec3 color = between(rng, {0.24f, 0.14f, 0.06f}, {0.13f, 0.075f, 0.038f});
        blade(m, at, way, length, 1.5f, 0.004f, color, color * 1.15f);
    });
    strew(824, 1500, [&](Rng& rng, Vec2 at, Vec2 way) {
        float size = float(rng.real(5, 10));
        leaf(m, at, way, size, 0.006f, between(rng, {0.25f, 0.15f, 0.06f}, {0.11f, 0.07f, 0.04f}));
    });
    strew(825, 420, [&](Rng& rng, Vec2 at, Vec2 way) {  // twigs
        float length = float(rng.real(18, 60));
        Vec3 color = between(rng, {0.17f, 0.12f, 0.08f}, {0.09f, 0.06f, 0.04f});
        blade(m, at, way, length, 3.2f, 0.008f, color, color);
    });
    strew(826, 2600, [&](Rng& rng, Vec2 at, Vec2 way) {  // a little green
        float length = float(rng.real(6, 15));
        blade(m, at, way, length, 2, 0.008f, {0.07f, 0.08f, 0.025f}, {0.13f, 0.16f, 0.045f});
    });
    shade(m, 0.25f);
    m.roughness.fill([&](float u, float v) { return 0.93f + 0.05f * soil.tone.at(u, v); });
}

// Layers of blades, the lowest dark and brown, the highest bright.
void grass(SurfaceMaps& m, uint64_t seed, int count, Vec3 dark, Vec3 bright, Vec3 dry, double dry_share,
           double longest) {
    // Whole-number division drops the rest: 76000 blades make six layers of 12666. The layers use
    // seeds seed to seed + 5, so the caller's next strew has to start beyond them.
    constexpr int kLayers = 6;
    for (int layer = 0; layer < kLayers; ++layer) {
        // up goes from 0 to 1, which needs at least two layers. The light rises with it from 0.45
        // to 1.1 and the lift from 0.004 to 0.011.
        float up = float(layer) / (kLayers - 1);
        strew(seed + uint64_t(layer), count / kLayers, [&](Rng& rng, Vec2 at, Vec2 way) {
            float length = float(rng.real(0.45, 1) * longest);
            float width = float(rng.real(1.4, 2.3));
            bool withered = rng.real() < dry_share;
            Vec3 color = between(rng, withered ? dry * 0.8f : dark, withered ? dry * 1.2f : bright) *
                         (0.45f + 0.65f * up);
            blade(m, at, way, length, width, 0.004f + 0.007f * up, color * 0.6f, color * 1.2f);
        });
    }
}

void mown_grass(SurfaceMaps& m) {
    Soil soil(841);
    soil.shape(m, 0.5f);
    m.paint([&](float u, float v, int x, int y) { return soil.color(u, v, x, y, {0.05f, 0.045f, 0.018f}); });
    grass(m, 842, 90000, {0.09f, 0.13f, 0.022f}, {0.17f, 0.23f, 0.045f}, {0.3f, 0.25f, 0.1f}, 0.1, 30);
    shade(m, 0.3f);
    m.roughness.fill([&](float u, float v) { return 0.84f + 0.08f * soil.tone.at(u, v); });
}

void dry_ground(SurfaceMaps& m) {
    Soil soil(861);
    soil.shape(m, 0.9f);
    m.paint([&](float u, float v, int x, int y) { return soil.color(u, v, x, y, {0.2f, 0.145f, 0.085f}); });
    strew(862, 1500, [&](Rng& rng, Vec2 at, Vec2 way) {
        float size = float(rng.real(1.2, 5));
        pebble(m, at, way, size, 0.75f, size * 0.0016f,
               between(rng, {0.27f, 0.22f, 0.16f}, {0.18f, 0.145f, 0.11f}));
    });
    grass(m, 863, 26000, {0.16f, 0.14f, 0.05f}, {0.22f, 0.2f, 0.07f}, {0.4f, 0.31f, 0.15f}, 0.75, 26);
    shade(m, 0.35f);
    m.roughness.fill([&](float u, float v) { return 0.93f + 0.05f * soil.tone.at(u, v); });
}

void trodden_dirt(SurfaceMaps& m) {
    Soil soil(881);
    soil.shape(m, 0.55f);
    TileNoise hard_at{885, 9, 9, 5, 0.62f}, print{886, 26, 26, 3, 0.6f};
    // This comes after shape, whose fill would wipe it out. Prints show only where the ground is
    // soft: in full where hard_at is below -0.3, not at all above 0.2.
    m.height.change([&](float h, int x, int y) {
        float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
        return h + 0.004f * print.at(u, v) * ramp(0.2f, -0.3f, hard_at.at(u, v));
    });
    m.paint([&](float u, float v, int x, int y) {
        return soil.color(u, v, x, y, {0.24f, 0.165f, 0.1f}) *
               (1 + 0.13f * ramp(-0.2f, 0.4f, hard_at.at(u, v)));
    });
    strew(887, 3800, [&](Rng& rng, Vec2 at, Vec2 way) {
        double share = rng.real();
        // The cube makes fine gravel common and big stones rare: a draw of 0.5 gives about 1.5,
        // and 5.9 is the limit.
        float size = 0.9f + 5 * float(share * share * share);
        float slim = float(rng.real(0.6, 0.95));
        pebble(m, at, way, size, slim, size * 0.0011f,
               between(rng, {0.33f, 0.26f, 0.18f}, {0.2f, 0.155f, 0.115f}));
    });
    strew(888, 700, [&](Rng& rng, Vec2 at, Vec2 way) {
        float length = float(rng.real(7, 24));
        blade(m, at, way, length, 1.7f, 0.003f, {0.28f, 0.21f, 0.12f}, {0.36f, 0.28f, 0.16f});
    });
    shade(m, 0.4f);
    m.roughness.fill([&](float u, float v) { return 0.94f + 0.05f * soil.tone.at(u, v); });
}

void snow(SurfaceMaps& m) {
    TileNoise drift{901, 6, 4, 4, 0.45f}, wind{902, 16, 34, 4, 0.55f}, clumps{903, 80, 80, 4, 0.62f};
    Grain grain{904, kSide, 0.35f};
    m.height.fill([&](float u, float v) {
        return 0.02f * drift.at(u, v) + 0.0055f * wind.at(u, v) + 0.0022f * clumps.at(u, v);
    });
    m.height.change([&](float h, int x, int y) { return h + 0.0005f * grain.at(x, y); });
    m.find_open();
    m.paint([&](float u, float v, int x, int y) {
        float g = grain.at(x, y);
        // A crystal flashes.
        float light = 0.76f + 0.025f * clumps.at(u, v) + 0.012f * g + (g > 1.35f ? 0.14f : 0.0f);
        float deep = 1 - m.open.at(x, y);
        // Red fades most and blue least, so hollows turn blue: at deep = 1 the factors are 0.5,
        // 0.66 and 0.91.
        return light * Vec3(1 - 0.5f * deep, 1 - 0.34f * deep, 1.03f - 0.12f * deep);
    });
    m.roughness.fill([&](float u, float v) { return 0.72f + 0.1f * clumps.at(u, v); });
}

void burnt_ground(SurfaceMaps& m) {
    Soil soil(921);
    soil.shape(m, 0.9f);
    TileNoise ash_at{922, 7, 7, 6, 0.68f}, ash{923, 90, 90, 4, 0.65f};
    m.paint([&](float u, float v, int x, int y) {
        Vec3 c = soil.color(u, v, x, y, {0.03f, 0.026f, 0.023f});
        // Coarse patches choose the place and fine ash breaks up their borders. Even at full
        // white, 0.64 of the burnt soil's colour remains.
        float white = ramp(-0.2f, 0.75f, ash_at.at(u, v) + 0.5f * ash.at(u, v));
        return lerp(c, Vec3(0.15f, 0.14f, 0.132f) * (1 + 0.4f * ash.at(u, v)), 0.36f * white);
    });
    strew(924, 900, [&](Rng& rng, Vec2 at, Vec2 way) {  // charcoal
        float size = float(rng.real(2, 7));
        float slim = float(rng.real(0.3, 0.8));
        pebble(m, at, way, size, slim, size * 0.0016f,
               between(rng, {0.012f, 0.011f, 0.011f}, {0.04f, 0.037f, 0.035f}));
    });
    strew(925, 900, [&](Rng& rng, Vec2 at, Vec2 way) {
        float length = float(rng.real(12, 55));
        blade(m, at, way, length, 2.6f, 0.006f, {0.02f, 0.018f, 0.017f}, {0.07f, 0.06f, 0.055f});
    });
    shade(m, 0.35f);
}

// Rock breaks along its layers: ledges with flat faces and steep, sharp edges.
float ledges(float height, int steps) {
    // floor parts the height into whole ledges and a rest from 0 to 1, for negative heights too.
    // The rest stays nearly flat up to 0.62 and then climbs steeply: 0.3 at 5 steps is 1.5, short
    // of the climb, and gives 1.09 / 5.9 = 0.185.
    float h = height * float(steps), whole = std::floor(h);
    return (whole + ramp(0.62f, 0.98f, h - whole) + 0.18f * (h - whole)) / (float(steps) * 1.18f);
}

void cliff(SurfaceMaps& m) {
    TileNoise walls{941, 4, 5, 6, 0.5f}, slabs{942, 9, 16, 5, 0.55f}, chips{943, 26, 44, 4, 0.6f},
        rough{944, 70, 90, 4, 0.65f}, tilt{948, 3, 3, 2};
    TileNoise stain{945, 7, 5, 6, 0.6f}, lichen_at{946, 24, 24, 6, 0.66f}, runs{947, 60, 6, 2, 0.6f};
    TileNoise split{949, 5, 4, 5, 0.5f}, split2{950, 8, 3, 5, 0.5f};
    Grain grain{951, kSide, 0.3f};
    Sheet crack(kSide), layer(kSide);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
            float a = walls.at(u, v) + 0.1f * slabs.at(u, v), b = slabs.at(u, v) + 0.4f * tilt.at(u, v),
                  c = chips.at(u, v);
            // A crack runs where a noise crosses a level, 0 for split and 0.1 for split2, so long
            // thin lines form without being drawn.
            float thin = std::min(std::fabs(split.at(u, v)) * 1.0f, std::fabs(split2.at(u, v) - 0.1f) * 1.2f);
            // Read with u and v swapped, tilt serves as a second pattern that lets the cracks fade
            // out over parts of the face.
            crack.at(x, y) = ramp(0.016f, 0.003f, thin) * ramp(-0.1f, 0.3f, tilt.at(v, u));
            layer.at(x, y) = ledges(a, 5);
            m.height.at(x, y) = 0.16f * layer.at(x, y) + 0.055f * ledges(b, 4) + 0.014f * ledges(c, 3) +
                                0.004f * rough.at(u, v) - 0.01f * crack.at(x, y);
        }
    });
    m.height.change([&](float h, int x, int y) { return h + 0.001f * grain.at(x, y); });
    m.find_open(0.8f);
    Sheet relief = m.relief(0.05f);
    m.paint([&](float u, float v, int x, int y) {
        float bed = layer.at(x, y) * 5;
        // Rounding down gives a whole band of rock one random tone. The step through int matters,
        // because a negative float cast straight to unsigned is undefined.
        float tone = unit(scramble(uint32_t(int(std::floor(bed + 0.3f)) + 40), 0, 952));
        Vec3 c = lerp(Vec3(0.20f, 0.13f, 0.08f), Vec3(0.28f, 0.17f, 0.09f), tone);
        c *= 1 + 0.25f * rough.at(u, v) + 0.2f * chips.at(u, v) + 0.25f * stain.at(u, v) +
             0.12f * grain.at(x, y);
        c *= 1 + 0.3f * std::clamp(relief.at(x, y) / 0.02f, -1.0f, 1.0f);  // bleached where it stands out
        c *= 1 - 0.15f * crack.at(x, y) - 0.2f * ramp(0.05f, 0.5f, runs.at(u, v));
        c = lerp(c, Vec3(0.24f, 0.215f, 0.15f), 0.3f * ramp(0.2f, 0.5f, lichen_at.at(u, v)));
        return c * lerp(0.35f, 1.0f, m.open.at(x, y));
    });
    m.roughness.fill([&](float u, float v) { return 0.87f + 0.08f * rough.at(u, v); });
}

// Short grass that has seen a dry summer, with leaves blown over it.
void leafy_lawn(SurfaceMaps& m) {
    Soil soil(961);
    soil.shape(m, 0.7f);
    m.paint([&](float u, float v, int x, int y) { return soil.color(u, v, x, y, {0.17f, 0.12f, 0.055f}); });
    grass(m, 962, 76000, {0.22f, 0.19f, 0.05f}, {0.36f, 0.31f, 0.1f}, {0.47f, 0.33f, 0.15f}, 0.45, 22);
    strew(969, 1500, [&](Rng& rng, Vec2 at, Vec2 way) {
        float size = float(rng.real(5, 11));
        // This colour is drawn even for the one leaf in five that turns yellow, so each leaf takes
        // the same number of draws.
        Vec3 color = between(rng, {0.46f, 0.27f, 0.08f}, {0.27f, 0.13f, 0.05f});
        leaf(m, at, way, size, 0.014f, rng.real() < 0.2 ? Vec3(0.5f, 0.37f, 0.1f) : color);
    });
    shade(m, 0.35f);
    m.roughness.fill([&](float u, float v) { return 0.88f + 0.07f * soil.tone.at(u, v); });
}

// Stones that water has rounded, large ones sunk between many small ones, sand in the gaps.
void river_bed(SurfaceMaps& m) {
    Soil soil(971);
    soil.shape(m, 0.6f);
    m.paint([&](float u, float v, int x, int y) { return soil.color(u, v, x, y, {0.17f, 0.135f, 0.09f}); });
    constexpr Vec3 kKinds[] = {
        {0.24f, 0.22f, 0.18f}, {0.15f, 0.145f, 0.135f}, {0.3f, 0.24f, 0.17f}, {0.2f, 0.15f, 0.11f}};
    auto stones = [&](uint64_t seed, int count, double least, double most) {
        strew(seed, count, [&](Rng& rng, Vec2 at, Vec2 way) {
            float size = float(rng.real(least, most));
            float slim = float(rng.real(0.6, 0.95));
            float light = float(rng.real(0.7, 1.25));
            // The 4 has to match the number of kinds; a larger one would read past the end of the
            // array.
            Vec3 color = kKinds[rng.next() % 4] * light;
            pebble(m, at, way, size, slim, size * 0.0019f, color);
        });
    };
    stones(972, 9000, 2, 6), stones(973, 2600, 6, 15), stones(974, 260, 15, 34), stones(975, 5000, 1.5, 5);
    shade(m, 0.25f);
    m.roughness.fill([&](float u, float v) { return 0.62f + 0.12f * soil.tone.at(u, v); });
}

// Fine sand in the ripples that wind leaves, with a few bits of shell.
void beach_sand(SurfaceMaps& m) {
    TileNoise drift{981, 5, 5, 4}, bend{982, 6, 6, 3}, tone{983, 9, 9, 5, 0.6f}, fine{984, 150, 150, 3, 0.7f},
        trodden{985, 22, 22, 4, 0.55f};
    Grain grain{986, kSide, 0.15f};
    m.height.fill([&](float u, float v) {
        // 22 and 3 have to stay whole numbers: one turn of the tile then adds whole ripples, and
        // the pattern meets at the edges. The bend only sways the crests.
        const float along = 22 * v + 3 * u + 1.1f * bend.at(u, v), wave = along - std::floor(along);
        // Up over 0.68 of the length and down over the rest, with no jump between: wave at 0.34
        // and at 0.84 both give 0.5.
        const float ripple = wave < 0.68f ? wave / 0.68f : (1 - wave) / 0.32f;  // steep on the lee side
        return 0.01f * drift.at(u, v) + 0.0045f * ripple * ramp(-0.35f, 0.25f, drift.at(v, u)) +
               0.004f * trodden.at(u, v) + 0.0006f * fine.at(u, v);
    });
    m.height.change([&](float h, int x, int y) { return h + 0.0004f * grain.at(x, y); });
    m.find_open(0.8f);
    m.paint([&](float u, float v, int x, int y) {
        const float g = grain.at(x, y);
        Vec3 c = Vec3(0.5f, 0.4f, 0.26f) * (1 + 0.1f * tone.at(u, v) + 0.07f * fine.at(u, v) + 0.08f * g);
        if (g > 1.3f) c = lerp(c, {0.72f, 0.66f, 0.55f}, 0.5f);
        if (g < -1.35f) c *= 0.62f;
        return c * lerp(0.6f, 1.0f, m.open.at(x, y));
    });
    // The shells come after the hollows are darkened, and no shade call follows, so their colour
    // is not dimmed by m.open.
    strew(987, 90, [&](Rng& rng, Vec2 at, Vec2 way) {
        float size = float(rng.real(1.5, 4));
        pebble(m, at, way, size, 0.7f, size * 0.001f,
               between(rng, {0.75f, 0.68f, 0.58f}, {0.5f, 0.36f, 0.26f}));
    });
    m.roughness.fill([&](float u, float v) { return 0.9f + 0.05f * tone.at(u, v); });
}

// The number after the name is the tile's width in metres; the three in braces are a mean colour
// in percent, 10.5 standing for 0.105.
const SurfaceSet road("asphalt_02", 4, {10.5f, 10.4f, 9.2f}, asphalt);
const SurfaceSet forest("forest_ground_04", 3.5f, {14.7f, 10.4f, 5.9f}, forest_floor);
const SurfaceSet lawn("grass_acg_04", 2.5f, {12.0f, 15.4f, 3.1f}, mown_grass);
const SurfaceSet leafy("leafy_grass", 4, {31.4f, 23.2f, 10.2f}, leafy_lawn);
const SurfaceSet rock("rock_face_03", 4, {23.2f, 14.5f, 8.3f}, cliff);
// The terrain's own layers; their means are free.
const SurfaceSet meadow("ground_acg_37", 3, {21.0f, 16.5f, 8.5f}, dry_ground);
const SurfaceSet dirt("chao_terra", 3, {23.0f, 16.0f, 10.0f}, trodden_dirt);
const SurfaceSet fresh_snow("snow_02", 3, {74.0f, 77.0f, 81.0f}, snow);
const SurfaceSet bed("river_small_rocks", 3, {19.0f, 16.0f, 12.0f}, river_bed);
const SurfaceSet sand("praia_areia", 3, {47.0f, 38.0f, 25.0f}, beach_sand);
const SurfaceSet burnt("burned_ground_01", 3, {5.6f, 5.0f, 4.6f}, burnt_ground);

}  // namespace
}  // namespace standin
