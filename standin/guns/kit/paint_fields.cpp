/*
 * Turns the position and normal of a spot on a gun into one number per pattern. Crosses, bands and
 * blossoms are laid out on a flat view of the gun, while the other three sample layered noise in
 * space and pass it through evenly to stretch its crowded middle.
 */
#include "standin/guns/kit/paint_fields.h"

#include "engine/base/exact.h"
#include "standin/kit/grain.h"

namespace standin {
namespace {

// Layers of lumps crowd round their middle.
float evenly(float lumpy, float spread) { return smoothstep(0.5f - spread, 0.5f + spread, lumpy); }

Vec2 seen(const Spot& s) {  // from the side or from above, metres
    return std::abs(s.normal.z) > 0.5f ? Vec2(s.position.x, s.position.y)
                                       : Vec2(s.position.x, s.position.z * 1.5f);
}

}  // namespace

// Works much like a signed distance in metres: in is positive inside an arm, 0 on its outline and
// negative outside. Dividing by 12 mm puts the outline at 0.5, so 3 mm inside gives 0.75 and 6 mm
// outside gives 0.
float crosses(const Spot& s) {
    struct Cross {
        Vec2 middle;
        float length, across, half_width;
    };
    // The longer arm points to the muzzle.
    constexpr Cross kCrosses[] = {{{0.3f, 0.03f}, 0.17f, 0.075f, 0.008f},
                                  {{0.04f, 0.062f}, 0.15f, 0.052f, 0.006f},
                                  {{-0.2f, 0.07f}, 0.1f, 0.04f, 0.005f}};
    if (std::abs(s.normal.z) < 0.35f) return 0.2f;
    const Vec2 p{s.position.x, s.position.y};
    float in = -1;
    for (const Cross& it : kCrosses) {
        const Vec2 d = p - it.middle;
        const float flare = 1 + 0.9f * std::abs(d.x) / it.length,
                    flare_up = 1 + 1.2f * std::abs(d.y) / it.across;
        const float along = std::min(it.half_width * flare - std::abs(d.y), it.length / 2 - std::abs(d.x)),
                    up = std::min(it.half_width * flare_up - std::abs(d.x - it.length * 0.16f),
                                  it.across / 2 - std::abs(d.y));
        in = std::max({in, along, up});
    }
    return clamp01(0.5f + in / 0.012f);
}

float flowing_blots(const Spot& s) {
    const Vec3 p = s.position;
    const float aside = layers(p * 16.0f, 2, 3301) - 0.5f;
    return evenly(layers(Vec3(p.x * 9 + aside * 2.2f, p.y * 21 + aside * 3.5f, p.z * 17), 2, 3302), 0.29f);
}

float blotches(const Spot& s) { return evenly(layers(s.position * Vec3(17, 22, 22), 2, 3311), 0.28f); }

float camouflage(const Spot& s) {
    return evenly(layers(s.position * Vec3(10, 17, 17), 3, 3321, 0.4f), 0.26f);
}

float bands(const Spot& s) {
    const Vec2 p = seen(s);
    const float at = p.x * 4.2f + p.y * 3.4f + 0.12f * layers(s.position * 12.0f, 2, 3331);
    return std::abs(2 * (at - std::floor(at)) - 1);
}

float blossoms(const Spot& s) {
    constexpr float kCell = 0.046f;  // [m]
    const Vec2 p = seen(s) / kCell;
    const IVec2 cell(int(std::floor(p.x)), int(std::floor(p.y)));
    // Capped at 0.42, below the 0.46 where petals start, so the leaves can never outrank a flower.
    float best = 0.42f * evenly(layers(s.position * 42.0f, 2, 3341), 0.3f);
    // Neighbours must be searched too: a middle lies at most 0.25 off its cell's centre and a
    // flower reaches 0.52, so it can spill 0.27 of a cell over the border, but not past the next
    // cell.
    for (int y = -1; y <= 1; ++y)
        for (int x = -1; x <= 1; ++x) {
            const IVec2 at = cell + IVec2(x, y);
            const uint32_t id = cell_bits(at.x, at.y, 0, 3342);
            const Vec2 middle = Vec2(at) + 0.5f + 0.5f * Vec2(unit(id * 3) - 0.5f, unit(id * 5) - 0.5f),
                       d = p - middle;
            const float size = 0.3f + 0.22f * unit(id * 7), far = glm::length(d);
            if (far > size) continue;
            const double turn = exact::atan2(double(d.y), double(d.x)) + double(unit(id * 11)) * 6.3;
            // The cosine's absolute value repeats every 72 degrees, hence five petals, and the
            // jump of a full turn in atan2 leaves it unchanged, so no seam shows.
            const float petal = size * (0.62f + 0.38f * float(std::fabs(exact::cos(2.5 * turn))));
            const float in = 1 - far / petal;  // five petals round a bright heart
            if (in > 0)
                best = std::max(best, far < size * 0.2f ? 0.95f : 0.46f + 0.26f * smoothstep(0, 0.35f, in));
        }
    return best;
}

}  // namespace standin
