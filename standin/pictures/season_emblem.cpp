// The season's emblem: an ember in a steel shield.
#include <array>
#include <span>

#include "standin/kit/assets.h"
#include "standin/textures/canvas.h"

namespace standin {
namespace {

// Draws the emblem as three layers on one canvas, each over the last: the shield with its rim,
// then the flame, then the bright heart of the flame. Each layer asks inside() for a signed
// distance in pixels, positive within the outline, and turns it into cover, light or glow.
// smooth() rounds the flame and the heart once before painting, while the shield keeps its
// straight edges.
constexpr int kWide = 480, kHigh = 580;

// Pixels inside a closed outline.
float inside(std::span<const Vec2> outline, Vec2 p) {
    // Squared until the return, so one root serves the whole outline.
    float nearest = 1e9f;
    bool in = false;
    // k trails i and starts at the last point, so the closing edge is measured too. Two equal
    // neighbours would divide zero by zero below.
    for (size_t i = 0, k = outline.size() - 1; i < outline.size(); k = i++) {
        const Vec2 a = outline[i], b = outline[k], way = b - a, to = p - a;
        const Vec2 off = to - way * clamp01(glm::dot(to, way) / glm::dot(way, way));
        nearest = std::min(nearest, glm::dot(off, off));
        // An edge that crosses this row to the right of p flips the answer. The unequal test also
        // rules out level edges, so way.y is not zero here.
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + way.x * (p.y - a.y) / way.y) in = !in;
    }
    return in ? std::sqrt(nearest) : -std::sqrt(nearest);
}

// A smooth outline through a few points.
template <size_t N>
std::vector<Vec2> smooth(const std::array<Vec2, N>& points) {
    std::vector<Vec2> out;
    for (size_t i = 0; i < N; ++i) {
        const Vec2 a = points[(i + N - 1) % N], b = points[i], c = points[(i + 1) % N],
                   d = points[(i + 2) % N];
        // A Catmull-Rom piece from b to c. t stops at 0.9 because the next piece begins at c
        // itself; a repeat would give inside() an edge without length.
        for (int k = 0; k < 10; ++k) {
            const float t = float(k) / 10;
            out.push_back(0.5f * (2.0f * b + (c - a) * t + (2.0f * a - 5.0f * b + 4.0f * c - d) * t * t +
                                  (3.0f * b - a - 3.0f * c + d) * t * t * t));
        }
    }
    return out;
}

constexpr std::array kShield{Vec2(240, 14),  Vec2(330, 62),  Vec2(452, 66),  Vec2(452, 300),
                             Vec2(420, 410), Vec2(350, 500), Vec2(240, 568), Vec2(130, 500),
                             Vec2(60, 410),  Vec2(28, 300),  Vec2(28, 66),   Vec2(150, 62)};
constexpr std::array kFlame{Vec2(258, 116), Vec2(300, 208), Vec2(352, 300), Vec2(340, 396), Vec2(240, 462),
                            Vec2(142, 398), Vec2(132, 306), Vec2(168, 238), Vec2(192, 292), Vec2(222, 220)};
constexpr std::array kHeart{Vec2(246, 268), Vec2(276, 326), Vec2(288, 378), Vec2(240, 436),
                            Vec2(194, 380), Vec2(204, 336), Vec2(226, 342)};

Bytes emblem() {
    Canvas canvas(kWide, kHigh);
    const TileNoise wear{9201, 12, 14, 5, 0.6f}, heat{9202, 5, 7, 4, 0.55f};
    const std::vector<Vec2> flame = smooth(kFlame), heart = smooth(kHeart);
    auto paint = [&](auto brush) { canvas.paint(Vec2(0), {kWide, kHigh}, brush); };
    auto shield = [](Vec2 p) { return inside(kShield, p); };

    paint([&](Vec2 p) {  // a rim of hot steel round a dark field
        const float in = shield(p);
        if (in < -1) return Vec4(0);
        // Measured across 4 pixels, so a level top edge has slope.y 4 and gets 0.5 + 0.11 * 4 =
        // 0.94, a level bottom edge 0.06.
        const Vec2 slope{shield(p + Vec2(2, 0)) - shield(p - Vec2(2, 0)),
                         shield(p + Vec2(0, 2)) - shield(p - Vec2(0, 2))};
        const float worn = wear.at(p.x / float(kWide), p.y / float(kHigh)),
                    lit = 0.5f + 0.11f * (0.5f * slope.x + slope.y);
        Vec3 color = Vec3(0.95f, 0.42f, 0.1f) * std::max(lit + 0.12f * worn, 0.06f);
        if (in > 20) color = Vec3(0.012f, 0.013f, 0.016f);
        if (in > 26) {
            const float near = std::exp(-glm::length((p - Vec2(240, 350)) / Vec2(1, 1.2f)) / 105);
            color = Vec3(0.03f, 0.034f, 0.042f) * (1 + 0.35f * worn) + Vec3(0.5f, 0.12f, 0.02f) * near;
        }
        return Vec4(color, clamp01(in + 0.5f));
    });
    paint([&](Vec2 p) {
        const float in = inside(flame, p);
        // At 60 pixels out the glow is down to 0.4 * exp(-60 / 13), about 0.004.
        if (in < -60) return Vec4(0);
        const float up = (460 - p.y) / 340;
        const Vec3 color = lerp(Vec3(1, 0.3f, 0.03f), Vec3(0.75f, 0.07f, 0.01f), clamp01(up)) *
                           (1 + 0.25f * heat.at(p.x / float(kWide), p.y / float(kHigh)));
        return Vec4(color, in < 0 ? 0.4f * std::exp(in / 13) : 1);
    });
    paint([&](Vec2 p) {
        const float in = inside(heart, p);
        return Vec4(lerp(Vec3(1, 0.75f, 0.3f), Vec3(1, 0.45f, 0.08f), clamp01((436 - p.y) / 170)),
                    in < 0 ? 0.5f * std::exp(in / 9) : 1);
    });
    return write_png(canvas.image(1, 1));
}

const Asset picture("assets/ui/emblema_temporada.png", emblem);

}  // namespace
}  // namespace standin
