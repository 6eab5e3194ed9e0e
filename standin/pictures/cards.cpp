// The cards of the play page: posters of one hand, dark figures before a glowing sky.
#include <algorithm>

#include "standin/kit/assets.h"
#include "standin/textures/canvas.h"
#include "standin/textures/lettering.h"

namespace standin {
namespace {

constexpr float kWide = 600, kHigh = 900;  // pixels; y grows downward

// --- shapes, as pixels from the edge; positive inside --------------------------------------------------------

float box(Vec2 p, Vec2 center, Vec2 half, float round = 0) {
    // Inside, the last term of the result is negative and so adds the distance to the nearest
    // side: in the middle of half (68, 165) with round 14, d is (-54, -151) and the result 14 + 54
    // = 68. Outside, the length takes over. The corners are rounded within half, so the box
    // doesn't grow.
    const Vec2 d = glm::abs(p - center) - half + round;
    return round - glm::length(glm::max(d, Vec2(0))) - std::min(std::max(d.x, d.y), 0.0f);
}
float limb(Vec2 p, Vec2 a, Vec2 b, float from, float to) {  // thick at one end, thin at the other
    const Vec2 way = b - a;
    // t is the nearest point on the way from a to b, held within it, which rounds both ends. a and
    // b must differ, as the squared length of way divides.
    const float t = clamp01(glm::dot(p - a, way) / glm::dot(way, way));
    return lerp(from, to, t) - glm::length(p - a - way * t);
}
float disc(Vec2 p, Vec2 center, float radius) { return radius - glm::length(p - center); }
float ring(Vec2 p, Vec2 center, float radius, float half) {
    return half - std::fabs(glm::length(p - center) - radius);
}
// The largest depth wins, which joins the shapes. std::min, used further down, keeps only what two
// shapes share.
template <class... Shapes>
float any(Shapes... shapes) {
    return std::max({shapes...});
}

// A rifle from its muzzle at (0, 0) to its stock at (1, 0), in its own length.
float rifle(Vec2 p) {
    // Here y grows downward, and depths are in lengths of the rifle. Whoever draws it divides p by
    // a length and multiplies the result by the same, which makes pixels again.
    return any(
        box(p, {0.16f, 0}, {0.16f, 0.009f}), box(p, {0.02f, 0}, {0.02f, 0.016f}),
        box(p, {0.36f, 0.004f}, {0.12f, 0.025f}, 0.01f), box(p, {0.58f, 0.01f}, {0.12f, 0.035f}, 0.01f),
        limb(p, {0.52f, 0.03f}, {0.47f, 0.18f}, 0.027f, 0.024f),
        limb(p, {0.66f, 0.03f}, {0.7f, 0.13f}, 0.022f, 0.019f),
        limb(p, {0.68f, 0.01f}, {0.98f, 0.03f}, 0.02f, 0.042f),
        box(p, {0.56f, -0.045f}, {0.045f, 0.018f}, 0.008f), box(p, {0.22f, -0.025f}, {0.006f, 0.022f}));
}
float pistol(Vec2 p) {
    return any(box(p, {0.15f, 0}, {0.15f, 0.028f}, 0.006f),
               limb(p, {0.24f, 0.02f}, {0.28f, 0.14f}, 0.032f, 0.03f),
               ring(p, {0.185f, 0.05f}, 0.03f, 0.006f));
}
float scattergun(Vec2 p) {
    return any(box(p, {0.32f, -0.006f}, {0.32f, 0.011f}), box(p, {0.3f, 0.018f}, {0.22f, 0.009f}),
               box(p, {0.32f, 0.018f}, {0.08f, 0.022f}, 0.01f),
               box(p, {0.66f, 0.006f}, {0.08f, 0.03f}, 0.01f),
               limb(p, {0.72f, 0.01f}, {0.99f, 0.05f}, 0.024f, 0.045f));
}
float long_rifle(Vec2 p) {
    return any(box(p, {0.22f, 0}, {0.22f, 0.007f}), box(p, {0.02f, 0}, {0.024f, 0.014f}),
               limb(p, {0.4f, 0.014f}, {0.72f, 0.012f}, 0.02f, 0.03f),
               box(p, {0.54f, -0.05f}, {0.11f, 0.014f}, 0.01f),
               box(p, {0.45f, -0.05f}, {0.02f, 0.021f}, 0.008f), box(p, {0.57f, 0.05f}, {0.035f, 0.022f}),
               limb(p, {0.7f, 0.02f}, {0.73f, 0.1f}, 0.02f, 0.017f),
               limb(p, {0.72f, 0.01f}, {0.98f, 0.035f}, 0.02f, 0.038f));
}

// A soldier who stands at (0, 0), 1 tall, with his rifle before him; y upward.
float soldier(Vec2 p) {
    auto turned = [](Vec2 q, float by) {
        return Vec2(q.x * std::cos(by) + q.y * std::sin(by), -q.x * std::sin(by) + q.y * std::cos(by));
    };
    // The rifle is turned by 0.42, about 24 degrees: its muzzle is at (-0.21, 0.49) and, 0.46
    // long, its stock ends near (0.21, 0.68). Its y is flipped below, because the soldier's grows
    // upward.
    const Vec2 gun = turned(p - Vec2(-0.21f, 0.49f), 0.42f) / 0.46f;
    const float head =
        any(disc(p, {0, 0.915f}, 0.05f), std::min(disc(p, {0, 0.93f}, 0.064f), p.y - 0.915f),
            box(p, {0, 0.918f}, {0.068f, 0.009f}, 0.006f), box(p, {0, 0.85f}, {0.034f, 0.04f}));
    const float trunk =
        any(limb(p, {0, 0.77f}, {0, 0.66f}, 0.104f, 0.098f), box(p, {0, 0.69f}, {0.1f, 0.1f}, 0.03f),
            limb(p, {-0.08f, 0.795f}, {0.08f, 0.795f}, 0.05f, 0.05f),
            box(p, {0, 0.535f}, {0.09f, 0.055f}, 0.03f));
    const float arms = any(limb(p, {-0.13f, 0.785f}, {-0.185f, 0.64f}, 0.043f, 0.036f),
                           limb(p, {-0.185f, 0.64f}, {-0.08f, 0.55f}, 0.035f, 0.028f),
                           limb(p, {0.13f, 0.785f}, {0.2f, 0.665f}, 0.043f, 0.036f),
                           limb(p, {0.2f, 0.665f}, {0.1f, 0.62f}, 0.035f, 0.028f));
    const float legs = any(limb(p, {-0.05f, 0.5f}, {-0.085f, 0.28f}, 0.062f, 0.046f),
                           limb(p, {-0.085f, 0.28f}, {-0.1f, 0.04f}, 0.045f, 0.032f),
                           limb(p, {0.05f, 0.5f}, {0.095f, 0.28f}, 0.062f, 0.046f),
                           limb(p, {0.095f, 0.28f}, {0.115f, 0.04f}, 0.045f, 0.032f),
                           limb(p, {-0.1f, 0.022f}, {-0.145f, 0.016f}, 0.026f, 0.018f),
                           limb(p, {0.115f, 0.022f}, {0.16f, 0.016f}, 0.026f, 0.018f));
    return any(head, trunk, arms, legs, 0.46f * rifle({gun.x, -gun.y}));
}

// --- the hand ------------------------------------------------------------------------------------------------

struct Poster {
    Vec3 glow;  // the light behind everything
    Canvas canvas{int(kWide), int(kHigh)};

    // A brush gives a colour and, in w, how much of it covers what was painted before. So the
    // cards paint from back to front: sky first, as it fills the whole canvas, and file last.
    template <class Brush>
    void paint(Brush brush) {
        canvas.paint(Vec2(0), {kWide, kHigh}, brush);
    }
    void sky(Vec2 light, float reach, uint32_t seed) {
        const TileNoise clouds{seed, 3, 6, 6, 0.55f};
        paint([&](Vec2 p) {
            // The glow falls to 0.37 of its strength at reach pixels beside the light, and to 0.14
            // at twice that. Height counts only 0.85, so the glow stretches a little up and down.
            const float near = std::exp(-glm::length((p - light) * Vec2(1, 0.85f)) / reach);
            const float cloud = clouds.at(p.x / kWide, p.y / kHigh);
            const Vec3 night = lerp(Vec3(0.004f, 0.006f, 0.012f), glow * 0.05f, p.y / kHigh);
            return Vec4(night + glow * near * (0.62f + 0.34f * cloud), 1);
        });
    }
    void ridge(float height, float rough, uint32_t seed, float mist) {
        const TileNoise line{seed, 3, 1, 6, 0.5f};
        paint([&](Vec2 p) {
            // The noise is read along one line, so a column of pixels has one crest. Below the
            // crest the ridge covers what lies behind it, and its mist fades over 260 pixels.
            const float top = height - rough * line.at(p.x / kWide, 0.5f);
            const Vec3 color =
                lerp(Vec3(0.003f, 0.004f, 0.006f), glow * 0.3f, mist * ramp(260.0f, 0.0f, p.y - top));
            return Vec4(color, clamp01(p.y - top));
        });
    }
    // A dark figure with the light of the sky on its edges. `shape` gives pixels inside.
    template <class Shape>
    void figure(Shape shape, Vec2 light, Vec3 body = Vec3(0.005f, 0.006f, 0.009f), float rim = 5) {
        paint([&](Vec2 p) {
            const float in = shape(p);
            if (in < -1) return Vec4(0);
            // Depth falls toward the edge, so these differences point out of the figure. An edge
            // is lit as far as it faces the light, and less the deeper the pixel lies, down to
            // nothing at rim.
            const Vec2 out{shape(p - Vec2(1, 0)) - shape(p + Vec2(1, 0)),
                           shape(p - Vec2(0, 1)) - shape(p + Vec2(0, 1))};
            const float lit =
                std::max(glm::dot(normalise(out), normalise(light - p)), 0.0f) * ramp(rim, 0.0f, in);
            return Vec4(body + glow * 1.25f * lit, clamp01(in + 0.5f));
        });
    }
    void stand(Vec2 feet, float tall, Vec2 light, bool mirrored = false) {
        figure(
            [=](Vec2 p) {
                // The soldier is 1 tall with y upward, so p is measured in heights from the feet
                // and y is flipped. Times tall, the depth is in pixels again, which figure needs
                // for its edges and rim.
                const Vec2 at = (p - feet) / tall;
                return tall * soldier({mirrored ? -at.x : at.x, -at.y});
            },
            light, Vec3(0.005f, 0.006f, 0.009f), 0.012f * tall);
    }
    template <class Shape>
    void shine(Shape shape, Vec3 color, float halo) {  // a lamp: bright, with a halo round it
        paint([&](Vec2 p) {
            const float in = shape(p);
            // Just outside, the colour covers half, and halo pixels away only 0.5 * 0.37 = 0.18.
            const float around = in < 0 ? 0.5f * std::exp(in / halo) : 1;
            return Vec4(color, clamp01(std::max(in + 0.5f, around)));
        });
    }
    Bytes file() {
        const TileNoise grain{77, 300, 450, 2, 0.7f};
        // This changes what is already painted, so it comes after the brushes. The middle keeps
        // its light, and the corners, where off is 0.5 both ways, keep 1 - 0.7 * 0.5 = 0.65,
        // before the grain.
        canvas.shade(Vec2(0), {kWide, kHigh}, [&](Vec2 p) {
            const Vec2 off = (p - Vec2(kWide, kHigh) / 2.0f) / Vec2(kWide, kHigh);
            return (1 - 0.7f * glm::dot(off, off)) * (1 + 0.05f * grain.at(p.x / kWide, p.y / kHigh));
        });
        return write_png(canvas.image(1, 1));
    }
};

Bytes battle_royale() {
    Poster it{{1.0f, 0.34f, 0.07f}};
    const Vec2 sun{330, 560};
    it.sky(sun, 230, 11);
    it.shine([&](Vec2 p) { return disc(p, sun, 74); }, {1, 0.62f, 0.3f}, 26);
    it.ridge(590, 120, 12, 0.8f);
    it.ridge(680, 90, 13, 0.4f);
    auto chute = [&](Vec2 at, float size) {
        it.figure(
            [=](Vec2 p) {
                const Vec2 q = (p - at) / size;
                const float dome =
                    std::min(disc(q * Vec2(1, 1.25f), {0, 0}, 1), -q.y - 0.05f + 0.08f * std::cos(9 * q.x));
                const float man = any(limb(q, {0, 1.2f}, {0, 1.5f}, 0.1f, 0.07f), disc(q, {0, 1.08f}, 0.08f));
                const float lines = any(limb(q, {-0.93f, -0.1f}, {0, 1.15f}, 0.012f, 0.012f),
                                        limb(q, {0.93f, -0.1f}, {0, 1.15f}, 0.012f, 0.012f),
                                        limb(q, {0.3f, -0.1f}, {0, 1.15f}, 0.012f, 0.012f));
                return size * any(dome, man, lines);
            },
            sun);
    };
    chute({180, 330}, 88);
    chute({440, 250}, 52);
    chute({330, 440}, 34);
    it.figure(
        [](Vec2 p) {  // the transport
            const Vec2 q = (p - Vec2(300, 130)) / 150.0f;
            return 150 * any(limb(q, {-0.9f, 0.02f}, {0.75f, 0}, 0.07f, 0.11f),
                             limb(q, {-0.2f, -0.05f}, {0.35f, -0.05f}, 0.03f, 0.03f),
                             limb(q, {-0.92f, 0}, {-1.02f, -0.3f}, 0.05f, 0.04f),
                             limb(q, {0.05f, 0.05f}, {-0.14f, 0.16f}, 0.05f, 0.03f));
        },
        sun);
    return it.file();
}

Bytes resurgence() {
    Poster it{{0.1f, 0.62f, 0.66f}};
    const Vec2 light{300, 400};
    it.sky(light, 210, 21);
    it.shine(  // the way back
        [&](Vec2 p) {
            const Vec2 d = p - light;
            const float turn = std::atan2(d.y, d.x);
            const float band = ring(p, light, 205, 13);
            // y grows downward, so these angles lie up and to the right. There the depth is held
            // at -12 or less: no band, but with a halo of 16 still a glow of up to 0.24.
            const float gap = turn > -0.95f && turn < -0.45f ? -12.0f : 100.0f;
            const Vec2 tip = light + 205.0f * Vec2(std::cos(-0.95f), std::sin(-0.95f));
            // along is the way the ring runs at tip, clockwise, and across stands square to it.
            // The arrow begins 4 pixels behind tip, 44 wide to each side, and closes to a point 40
            // ahead.
            const Vec2 q = p - tip, along(0.81f, 0.58f), across(-0.58f, 0.81f);
            const float ahead = glm::dot(q, along), side = std::fabs(glm::dot(q, across));
            const float arrow = std::min(ahead + 4, 40 - ahead - side);
            return any(std::min(band, gap), arrow);
        },
        {0.55f, 0.95f, 0.95f}, 16);
    it.ridge(720, 60, 22, 0.5f);
    it.stand({300, 800}, 610, light);
    return it.file();
}

Bytes deathmatch() {
    Poster it{{1.0f, 0.12f, 0.06f}};
    const Vec2 sun{300, 390};
    it.sky(sun, 230, 31);
    it.shine([&](Vec2 p) { return disc(p, sun, 150); }, {1, 0.3f, 0.16f}, 30);
    const TileNoise roofs{33, 14, 1, 1, 0.5f};
    it.paint([&](Vec2 p) {  // a town
        // The noise is read at the middle of columns 42 pixels wide, so a roof is flat over its
        // column: x from 84 to 126 reads at 105. fabs keeps the roofs at 600 or higher up.
        const float top = 600 - 130 * std::fabs(roofs.at((std::floor(p.x / 42) + 0.5f) * 42 / kWide, 0.5f));
        return Vec4(it.glow * 0.09f * ramp(240.0f, 0.0f, p.y - top), clamp01(p.y - top));
    });
    // The rifles point away from each other: the first muzzle is near x 67, the mirrored one near
    // 549.
    it.stand({185, 800}, 560, sun);
    it.stand({425, 820}, 590, sun, true);
    return it.file();
}

Bytes gun_game() {
    Poster it{{1.0f, 0.55f, 0.1f}};
    const Vec2 light{300, 250};
    it.sky(light, 280, 41);
    float (*const guns[])(Vec2) = {long_rifle, rifle, scattergun, pistol};
    for (int i = 0; i < 4; ++i) {
        // The pistol's shape fills only about 0.3 of its length, so it comes to 760 * 0.3 = 228
        // pixels, while the others take about 470.
        const float length = i == 3 ? 760.0f : 470.0f, y = 170 + 135 * float(i);
        const Vec2 muzzle{i == 3 ? 190.0f : 65.0f, y};
        const Vec3 gold = lerp(Vec3(0.85f, 0.47f, 0.1f), Vec3(0.1f, 0.05f, 0.015f), float(i) / 3.4f);
        it.figure([=](Vec2 p) { return length * guns[i]((p - muzzle) / length); }, light, gold, 7);
    }
    return it.file();
}

Bytes bomb() {
    Poster it{{0.95f, 0.3f, 0.05f}};
    const Vec2 light{300, 380};
    it.sky(light, 170, 51);
    const Vec3 red{1, 0.07f, 0.03f};
    for (int i = 0; i < 3; ++i) {  // blocks with their wrapping
        const Vec2 at{150 + 150 * float(i), 430};
        it.figure([=](Vec2 p) { return box(p, at, {68, 165}, 14); }, {300, 100}, {0.07f, 0.055f, 0.03f}, 9);
    }
    for (float y : {330.0f, 545.0f})
        it.figure(
            [=](Vec2 p) {
                return box(p, {300, y}, {232, 17}, 4);
            },
            {300, 100}, {0.012f, 0.012f, 0.014f}, 4);
    for (int i = 0; i < 4; ++i) {
        // The bend is 0 for the first wire, about 35 to the right for the second, as much to the
        // left for the third and almost none for the fourth.
        const float x = 175 + 80 * float(i), bend = 40 * std::sin(float(i) * 2.1f);
        const Vec3 color = i % 2 ? Vec3(0.5f, 0.03f, 0.02f) : Vec3(0.03f, 0.12f, 0.4f);
        it.paint([=](Vec2 p) {
            // t goes from 0 at y 175 to 1 at 345, on the upper strap. 3.1 is nearly pi, so a wire
            // bows out most in the middle and is back near x at its end.
            const float t = (p.y - 175) / 170, at = x + bend * std::sin(3.1f * t);
            return Vec4(color * (0.7f + 0.05f * (5 - std::fabs(p.x - at))),
                        t < 0 || t > 1 ? 0 : clamp01(6 - std::fabs(p.x - at)));
        });
    }
    it.figure(
        [](Vec2 p) {
            return box(p, {300, 435}, {150, 66}, 12);
        },
        {300, 100}, {0.014f, 0.015f, 0.018f}, 5);
    it.paint([](Vec2 p) { return Vec4(0.03f, 0.002f, 0.002f, clamp01(box(p, {300, 435}, {128, 46}, 6))); });
    const Lettering clock("00:07", 62, 5);
    const Vec2 corner{300 - clock.width() / 2, 404};
    it.shine([&](Vec2 p) { return clock.at(p - corner); }, red, 7);
    return it.file();
}

Bytes online() {
    Poster it{{0.12f, 0.4f, 1.0f}};
    const Vec2 middle{300, 360};
    it.sky(middle, 230, 61);
    constexpr float kRadius = 215;
    it.paint([&](Vec2 p) {  // the globe with its lines
        const Vec2 q = (p - middle) / kRadius;
        const float far = glm::dot(q, q);
        if (far > 1) return Vec4(0);
        // z is how far the globe's front stands out toward the viewer; beyond the disc its root
        // would be of a negative number, hence the return before. Latitude and longitude are taken
        // after a tilt of about 20 degrees, with 0.94 and 0.34 as cosine and sine. The clamp holds
        // rounding errors within what asin takes.
        const float z = std::sqrt(1 - far), lat = std::asin(std::clamp(q.y * 0.94f - z * 0.34f, -1.0f, 1.0f)),
                    lon = std::atan2(q.x, z * 0.94f + q.y * 0.34f) + 0.4f;
        auto line = [](float angle) { return std::fabs(std::remainder(angle, 0.3927f)); };
        // Meridians run together toward the poles, so their angle is scaled by cos(lat) to keep
        // the lines equally wide.
        const float grid = ramp(0.022f, 0.006f, line(lat)) + ramp(0.022f, 0.006f, line(lon) * std::cos(lat));
        const float rim = std::pow(far, 5.0f);
        return Vec4(Vec3(0.006f, 0.014f, 0.04f) + it.glow * (0.42f * std::min(grid, 1.0f) + 0.6f * rim), 1);
    });
    const Vec2 places[] = {{190, 270}, {385, 235}, {430, 420}, {245, 455}, {320, 330}};
    // With k below i each pair is joined once, in 10 lines. The discs come after and lie over the
    // ends.
    for (int i = 0; i < 5; ++i)
        for (int k = 0; k < i; ++k)
            it.shine([&](Vec2 p) { return limb(p, places[i], places[k], 1.1f, 1.1f); }, {0.5f, 0.75f, 1},
                     2.5f);
    for (Vec2 at : places) it.shine([&](Vec2 p) { return disc(p, at, 10); }, {1, 0.62f, 0.3f}, 9);
    for (int i = 0; i < 3; ++i)
        it.stand({150 + 150 * float(i), i == 1 ? 880.0f : 850.0f}, i == 1 ? 330.0f : 290.0f, middle, i == 2);
    return it.file();
}

Bytes training() {
    Poster it{{0.75f, 0.72f, 0.6f}};
    const Vec2 middle{300, 350};
    it.sky({300, 120}, 240, 71);
    it.paint([&](Vec2 p) {  // lanes that run away
        // 0 at the horizon and 1 at the lower edge, where lanes are 60 and 560 pixels wide. The
        // brush runs above the horizon too, and there the max keeps the divisor at 60.
        const float down = (p.y - 560) / 340;
        const float lane = std::fabs(std::remainder((p.x - 300) / (60 + 500 * std::max(down, 0.0f)), 1.0f));
        const float line = ramp(0.03f, 0.012f, lane) * 0.14f;
        return Vec4(Vec3(0.02f, 0.021f, 0.023f) + line * it.glow, clamp01(p.y - 560));
    });
    it.figure([](Vec2 p) { return any(box(p, {210, 610}, {8, 190}), box(p, {390, 610}, {8, 190})); }, middle);
    // From the largest to the smallest, with radii 205, 163, 121, 79 and 37, since a later disc
    // hides the middle of the one before.
    for (int i = 0; i < 5; ++i) {
        const float radius = 205 - 42 * float(i);
        const Vec3 color = i == 4  ? Vec3(0.9f, 0.2f, 0.04f)
                           : i % 2 ? Vec3(0.03f, 0.032f, 0.036f)
                                   : Vec3(0.55f, 0.52f, 0.45f);
        it.paint(
            [=](Vec2 p) { return Vec4(color * (1.15f - 0.0009f * p.y), clamp01(disc(p, middle, radius))); });
    }
    // A grey rim goes first, fading out 7 pixels from the hole, and then the dark hole over it.
    for (Vec2 hole : {Vec2(318, 338), Vec2(282, 372), Vec2(345, 392), Vec2(300, 296), Vec2(228, 330)}) {
        it.paint([=](Vec2 p) { return Vec4(Vec3(0.25f), 0.6f * ramp(-7.0f, 0.0f, disc(p, hole, 9))); });
        it.paint([=](Vec2 p) { return Vec4(Vec3(0.002f), clamp01(disc(p, hole, 9))); });
    }
    return it.file();
}

// What is handed over is the function, not its picture, so these lines themselves paint nothing.
const Asset br("assets/ui/card_br.png", battle_royale);
const Asset back("assets/ui/card_resurgencia.png", resurgence);
const Asset tdm("assets/ui/card_tdm.png", deathmatch);
const Asset senhor("assets/ui/card_senhor.png", gun_game);
const Asset bomba("assets/ui/card_bomba.png", bomb);
const Asset friends("assets/ui/card_online.png", online);
const Asset treino("assets/ui/card_treino.png", training);

}  // namespace
}  // namespace standin
