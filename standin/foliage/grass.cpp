// One card of grass each: blades that grow from the lower edge, the far ones darker and first.
#include <algorithm>

#include "engine/base/exact.h"
#include "engine/base/rng.h"
#include "standin/kit/assets.h"
#include "standin/textures/canvas.h"

namespace standin {
namespace {

constexpr int kWide = 1024, kHigh = 512;

struct Blade {
    Vec2 foot;
    // The foot lies in picture pixels, where y grows downward, so an angle of 0 points up.
    float length, lean, bend, width, depth;  // pixels; lean and bend in radians; depth: 0 behind
    Vec3 color;
};

// Walks up the blade in 14 straight parts, each beginning where the last one ended. Parts are
// stretched by 1.04, so the whole blade comes out 4 % longer than its length.
void draw(Canvas& canvas, const Blade& blade) {
    constexpr int kParts = 14;
    Vec2 from = blade.foot;
    for (int i = 0; i < kParts; ++i) {
        const float t = float(i) / kParts;
        // The bend grows with the square of t: halfway up, a quarter of it has been reached, so
        // the foot stays stiff and the upper part curls.
        const double angle = double(blade.lean + blade.bend * t * t);
        const Vec2 way(float(exact::sin(angle)), -float(exact::cos(angle))),
            to = from + way * (blade.length / kParts * 1.04f);
        // This is half the width. A blade 11 wide starts at 6 pixels and its last part has about
        // 1.8; the added 0.5 keeps the tip from vanishing.
        const float wide = blade.width * (1 - 0.15f * t) * std::sqrt(std::max(1 - t, 0.0f)) * 0.5f + 0.5f;
        canvas.paint(glm::min(from, to) - wide - 1.0f, glm::max(from, to) + wide + 1.0f, [&](Vec2 p) {
            const float along = std::clamp(glm::dot(p - from, way), 0.0f, glm::distance(from, to));
            const Vec2 off = p - from - way * along;
            // Across the blade this runs from -1 to 1, and its sign picks the brighter or the
            // darker half.
            const float side = glm::dot(off, Vec2(-way.y, way.x)) / wide;
            const float rib = 1 - 0.25f * std::exp(-side * side * 30);  // a fold along its middle
            const Vec3 color = blade.color * (0.62f + 0.5f * t) * (side > 0 ? 1.08f : 0.9f) * rib;
            return Vec4(color, std::clamp(wide + 0.5f - glm::length(off), 0.0f, 1.0f));
        });
        from = to;
    }
}

struct Mix {
    int blades;
    float shortest, longest, width;
    float dry;    // share
    float seeds;  // share that carries some
    Vec3 dark, light, straw;
};

// Blades are made first, then sorted, then painted, all from one random row: one more draw
// anywhere changes whatever is drawn after it.
Bytes card(const Mix& mix, uint64_t seed) {
    Rng rng(seed);
    auto any = [&](float a, float b) { return float(rng.real(double(a), double(b))); };
    std::vector<Blade> blades;
    for (int i = 0; i < mix.blades; ++i) {
        Blade it;
        // Thinner and lower at both ends, or tufts would stand there like little walls.
        const float one = any(0.03f, 0.97f), other = any(0.03f, 0.97f);
        // Mixing two draws 70 to 30 crowds the blades toward the middle. The height factor is 1 at
        // x 0.5 and about 0.48 at x 0.03.
        const float x = lerp(one, other, 0.3f), middle = 1 - 0.55f * std::abs(2 * x - 1);
        // Rooted 4 pixels below the picture, so the blunt start stays out of sight.
        it.foot = {x * kWide, float(kHigh) + 4};
        it.length = kHigh * any(mix.shortest, mix.longest) * middle;
        it.lean = any(-0.28f, 0.28f) + (x - 0.5f) * 0.35f;
        it.bend = any(0.15f, 0.95f) * (any(0, 1) < 0.5f ? -1.0f : 1.0f);
        it.width = mix.width * any(0.7f, 1.3f);
        it.depth = any(0, 1);
        const bool dry = any(0, 1) < mix.dry;
        it.color = (dry ? mix.straw : lerp(mix.dark, mix.light, any(0, 1))) * lerp(0.55f, 1.1f, it.depth);
        blades.push_back(it);
    }
    // Later paint covers earlier, so depth must rise along the list.
    std::ranges::stable_sort(blades, {}, &Blade::depth);
    Canvas canvas(kWide, kHigh);
    for (const Blade& it : blades) {
        draw(canvas, it);
        if (any(0, 1) >= mix.seeds) continue;
        // Painted right after its own blade, so nearer blades still cover it.
        Blade stalk = it;  // thin, higher than the others, with grains
        stalk.width = 2.2f, stalk.length = kHigh * any(0.75f, 0.93f), stalk.bend *= 0.35f, stalk.lean *= 0.5f;
        stalk.color = mix.straw;
        draw(canvas, stalk);
        Vec2 at = stalk.foot;
        // Follows the stalk's curve again in 40 steps. Grains begin at k 29, where t is 0.725,
        // which makes 11 of them, leaning to either side in turn.
        for (int k = 0; k < 40; ++k) {
            const float t = float(k) / 40;
            const double angle = double(stalk.lean + stalk.bend * t * t);
            at += Vec2(float(exact::sin(angle)), -float(exact::cos(angle))) * (stalk.length / 40);
            if (t < 0.72f) continue;
            Blade grain{at,   any(9, 15), stalk.lean + (k % 2 ? 0.6f : -0.6f), 0,
                        4.5f, 1,          mix.straw * any(0.8f, 1.15f)};
            draw(canvas, grain);
        }
    }
    return write_png(canvas.image(1, 1));
}

const Asset meadow("assets/realistic/foliage/grama_mistura.png", [] {
    return card({250,
                 0.35f,
                 0.95f,
                 11,
                 0.14f,
                 0.05f,
                 {0.060f, 0.095f, 0.026f},
                 {0.150f, 0.195f, 0.050f},
                 {0.270f, 0.215f, 0.105f}},
                7301);
});
const Asset lawn("assets/realistic/foliage/grama_londres.png", [] {
    return card({390,
                 0.45f,
                 0.85f,
                 9,
                 0.03f,
                 0,
                 {0.075f, 0.130f, 0.045f},
                 {0.150f, 0.225f, 0.075f},
                 {0.240f, 0.210f, 0.110f}},
                7302);
});

}  // namespace
}  // namespace standin
