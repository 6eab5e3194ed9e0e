/*
 * Each maker here captures its settings by value and returns a function that turns a spot on a
 * surface into paint: color, roughness, metallic and height. The function works from the spot's
 * position in millimetres, so one seed gives one pattern across the whole piece with no texture
 * layout. Two general makers, for metal and for polymer, mix noise with edge, groove and openness
 * to place wear and dirt, and the named finishes only fill in their numbers. Wood builds its own
 * rings and pores, and checkering runs another finish first and then cuts into its result.
 */
#include "standin/kit/finishes.h"

#include "standin/kit/grain.h"

namespace standin {
namespace {

// Noise factors below therefore read as cells per millimetre: p * 0.9f gives lumps about 1.1 mm
// across.
Vec3 mm(const Spot& spot) { return spot.position * 1000.0f; }

// Fine straight lines on a face, broken up along their way; each side of a box has its own.
float scratches(const Spot& spot, float degrees_off, uint32_t seed) {
    // The strongest axis of the normal picks the plane to draw in, so lines are not smeared down a
    // side. The shifts by 300 and 600 move the other two planes to different parts of the noise.
    Vec3 p = mm(spot), n = glm::abs(spot.normal);
    Vec2 q = n.z >= n.x && n.z >= n.y ? Vec2(p.x, p.y)
             : n.y >= n.x             ? Vec2(p.x, p.z + 300)
                                      : Vec2(p.y, p.z + 600);
    // The angle enters as radians: 0.25 gives c = 0.97 and s = 0.25, a turn of about 14 degrees.
    float c = 1 - 0.5f * degrees_off * degrees_off, s = degrees_off;  // small turns
    Vec2 turned{q.x * c - q.y * s, q.x * s + q.y * c};
    // Cells of the line noise are about 1.1 mm wide and 22 mm long, which makes the streaks. The
    // gate has broader cells and a seed of its own, so it breaks them up independently.
    float line = lumps({turned.y * 0.9f, turned.x * 0.045f, 0}, seed),
          gate = lumps({turned.x * 0.06f, turned.y * 0.12f, 5}, seed + 5);
    return smoothstep(0.86f, 0.98f, line) * smoothstep(0.62f, 0.8f, gate);
}

}  // namespace

// The offsets added to the seed keep the noises unrelated. layers() uses up one seed per octave
// and scratches() also takes seed + 5, so a new noise needs an offset clear of those ranges.
Finish metal_finish(Look look, uint32_t seed) {
    return [=](const Spot& spot) {
        Vec3 p = mm(spot);
        float broad = layers(p * 0.035f, 3, seed), fine = lumps(p * 0.9f, seed + 20);
        float bitten = layers(p * 0.35f, 3, seed + 30);
        // Bare metal along the edges, in rubbed patches and in scratches.
        float rub =
            spot.edge * 1.4f + (broad - 0.5f) * 1.1f + (bitten - 0.5f) * 0.65f - 0.92f + look.wear * 0.75f;
        // The edge factor holds this term at 0 on flats whatever the noise says, and the last
        // factor caps it by wear. With edge 1, both noises at 0.5 and wear 0.5, rub is 0.855 and
        // bare becomes 0.8.
        float bare = smoothstep(0.0f, 0.35f, rub) * smoothstep(0.12f, 0.4f, spot.edge) *
                     std::min(1.0f, look.wear * 1.6f);
        // The larger value wins instead of the sum, so a scratch crossing a worn edge cannot push
        // bare above 1.
        bare = std::max(bare,
                        look.wear * 0.55f *
                            std::max(scratches(spot, 0.25f, seed + 40), scratches(spot, -0.6f, seed + 50)));
        // An exposed flat (groove 0, open 1) gives -0.275 before the clamp and so stays free of
        // dirt. The last factor reaches 1.5, which is why dirt is clamped again where it is used
        // as a blend.
        float dirt = look.dirt * clamp01(spot.groove * 0.8f + (0.75f - spot.open) * 1.1f) * (0.5f + bitten);
        Paint out;
        Vec3 base = look.color * (0.84f + 0.32f * broad) * (0.93f + 0.14f * fine);
        // Dirt is laid over the bare metal, so worn spots in a corner still get dirty.
        out.color = lerp(lerp(base, look.bare, bare), Vec3(0.035f, 0.028f, 0.02f), clamp01(dirt) * 0.6f);
        out.roughness = clamp01(
            lerp(look.roughness + (broad - 0.5f) * 0.22f + (fine - 0.5f) * 0.06f, look.bare_roughness, bare) +
            dirt * 0.25f);
        out.metallic = lerp(lerp(look.metallic, look.bare_metallic, bare), 0.0f, clamp01(dirt) * 0.5f);
        // The noise is centred on 0, so grain leaves the mean surface where it was, while bare
        // spots sink by up to 0.03 mm. The last factor turns millimetres into metres.
        out.height = (look.grain * (fine - 0.5f) - 0.03f * bare) * 0.001f;
        return out;
    };
}

// Of the worn-state values only look.bare is read here, as the tint of handled and scuffed spots;
// metallic stays constant.
Finish polymer_finish(Look look, uint32_t seed) {
    return [=](const Spot& spot) {
        Vec3 p = mm(spot);
        // The two weights add up to 1, so pores keeps the mean of 0.5 that the subtractions below
        // count on.
        float broad = layers(p * 0.03f, 3, seed),
              pores = lumps(p * 0.75f, seed + 9) * 0.6f + lumps(p * 1.3f, seed + 10) * 0.4f;
        // Handled edges turn smooth and a little lighter.
        float rubbed = smoothstep(0.2f, 0.9f, spot.edge + (broad - 0.5f) * 0.8f) * look.wear;
        float dust = look.dirt * clamp01(spot.groove * 0.6f + (0.8f - spot.open)) *
                     (0.4f + layers(p * 0.2f, 2, seed + 15));
        float scuff = scratches(spot, 0.35f, seed + 40) * look.wear * 0.6f;
        Paint out;
        out.color =
            lerp(look.color * (0.88f + 0.24f * broad), look.bare, clamp01(rubbed * 0.5f + scuff * 0.7f));
        out.color = lerp(out.color, Vec3(0.09f, 0.078f, 0.06f), clamp01(dust) * 0.3f);
        out.roughness = clamp01(look.roughness + (pores - 0.5f) * 0.12f - rubbed * 0.16f + dust * 0.15f +
                                (broad - 0.5f) * 0.1f);
        out.metallic = look.metallic;
        // Rubbing flattens the grain, down to 30 percent of its depth where rubbed is 1.
        out.height = look.grain * (pores - 0.5f) * (1 - rubbed * 0.7f) * 0.001f;
        return out;
    };
}

Finish wood_finish(Vec3 light, Vec3 dark, Vec3 grain_along, uint32_t seed) {
    return [=](const Spot& spot) {
        Vec3 p = mm(spot);
        float way = glm::dot(p, grain_along);
        // What remains is the part across the grain. This split holds only if grain_along has
        // length 1.
        Vec3 off = p - grain_along * way;
        // Rings about a heart that lies outside the piece and wanders along it.
        Vec3 drift = Vec3(0, layers(Vec3(way * 0.008f, 0, 0), 2, seed),
                          layers(Vec3(way * 0.008f, 3, 0), 2, seed + 1)) *
                     26.0f;
        // The fixed shift puts the heart about 40 mm from the origin, and the noise bends the
        // radius by up to 4.5 mm either way.
        float radius = glm::length(off + drift + Vec3(0, 34, 21)) +
                       (layers(p * Vec3(0.012f, 0.06f, 0.06f), 2, seed + 2) - 0.5f) * 9;
        float ring = radius * 0.32f;
        // Only the place within a ring is kept. Rings are about 3.1 mm apart: a radius of 40 gives
        // 12.8, so 0.8 of the way through its ring.
        ring -= std::floor(ring);
        // Darkens slowly and falls off over the last 7 percent, so it is 0 on both sides of the
        // wrap and leaves no jump.
        float late = smoothstep(0.25f, 0.85f, ring) * smoothstep(1.0f, 0.93f, ring);
        // Scaled far less along the grain than across it, which draws lumps of about 0.5 mm out to
        // 20 mm.
        Vec3 stretched = off * 1.9f + grain_along * (way * 0.05f);
        float fibres = lumps(stretched, seed + 3),
              pores = smoothstep(0.72f, 0.88f, lumps(off * 3.1f + grain_along * (way * 0.11f), seed + 4));
        float broad = layers(p * 0.02f, 3, seed + 5);
        float worn = smoothstep(0.3f, 1.0f, spot.edge + (broad - 0.5f));
        float dirt = clamp01((0.85f - spot.open) * 1.2f + spot.groove * 0.5f);
        // A dent is full within about 2.2 mm of a strewn point and gone by 7 mm; the second noise
        // drops many of them, so they come in groups.
        float dent = smoothstep(0.32f, 0.1f, dots(p * 0.045f, seed + 6)) *
                     smoothstep(0.5f, 0.8f, lumps(p * 0.02f, seed + 7));
        Paint out;
        float k = clamp01(late * 0.65f + (fibres - 0.5f) * 0.55f + (0.5f - broad) * 0.7f + 0.15f);
        out.color = lerp(light, dark, k) * (1 - 0.45f * pores);
        // Worn edges are lightened before dirt and dents darken them; the other order would
        // brighten the dirt.
        out.color = lerp(out.color, light * 1.25f, worn * 0.45f);
        out.color = lerp(out.color, dark * 0.35f, clamp01(dirt * 0.55f + dent * 0.45f));
        out.roughness = clamp01(0.36f + 0.16f * broad + 0.18f * pores + 0.22f * worn + 0.2f * dirt);
        out.height = (-0.05f * pores - 0.02f * late - 0.12f * dent) * 0.001f;
        return out;
    };
}

// The area, pitch and depth are in millimetres, and pitch must not be 0 because it divides.
Finish checkered(Finish base, Outline area, float pitch, float depth) {
    return [=](const Spot& spot) {
        Paint out = base(spot);
        // Faces tilted more than about 63 degrees away from the z axis keep the base finish. The
        // absolute value lets both sides through.
        if (std::abs(spot.normal.z) < 0.45f) return out;
        Vec3 p = mm(spot);
        bool in = false;
        float border = 1e9f;
        // k trails i by one, so each pass takes one side of the closed area. An empty area runs no
        // pass and leaves the base untouched.
        for (size_t i = 0, k = area.size() - 1; i < area.size(); k = i++) {
            Vec2 a = area[i], b = area[k];
            border = std::min(border, distance_to_segment({p.x, p.y, 0}, {a, 0}, {b, 0}));
            // Counts crossings of a ray towards larger x. Comparing both ends with the same >
            // counts a shared corner once and skips level sides, which would divide by 0.
            if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (p.y - a.y) / (b.y - a.y) * (b.x - a.x)) in = !in;
        }
        if (!in) return out;
        // Two slanted sets of lines cross into diamonds one pitch wide in x and pitch / 0.6 tall
        // in y: 2.4 by 4 mm by default.
        float u = (p.x + p.y * 0.6f) / pitch, v = (p.x - p.y * 0.6f) / pitch;
        // 0 in the middle of a diamond.
        u = std::abs(u - std::floor(u) - 0.5f), v = std::abs(v - std::floor(v) - 0.5f);
        // peak runs from 1 at a diamond's middle to 0 on its lines. line fades the pattern in
        // between 0.5 and 1.1 mm inside the border.
        float peak = 1 - 2 * std::max(u, v), line = smoothstep(0.5f, 1.1f, border);
        // peak - 1 is never positive, so the pattern only cuts in and the tips keep the height of
        // the base.
        out.height += depth * (peak - 1) * 0.001f * line;
        out.color *= lerp(1.0f, 0.6f + 0.5f * peak, line);
        out.roughness = clamp01(out.roughness + 0.12f * line * (1 - peak));
        return out;
    };
}

// The values follow the order of the fields in Look, here and in the finishes below; reordering
// that struct would change them without an error.
Finish parkerised(uint32_t seed) {
    return metal_finish(
        {Vec3(0.052f, 0.053f, 0.056f), 0.5f, 0.75f, 0.02f, Vec3(0.36f, 0.35f, 0.34f), 0.3f, 1, 0.5f, 0.5f},
        seed);
}
Finish blued(uint32_t seed) {
    return metal_finish(
        {Vec3(0.034f, 0.034f, 0.036f), 0.38f, 0.8f, 0.008f, Vec3(0.4f, 0.39f, 0.38f), 0.28f, 1, 0.5f, 0.4f},
        seed);
}
Finish bright_steel(uint32_t seed) {
    return metal_finish({Vec3(0.5f, 0.5f, 0.49f), 0.27f, 1, 0.004f, Vec3(0.62f), 0.2f, 1, 0.4f, 0.5f}, seed);
}
Finish black_polymer(uint32_t seed) {
    return polymer_finish({Vec3(0.02f, 0.02f, 0.021f), 0.62f, 0, 0.05f, Vec3(0.055f), 0.4f, 0, 0.5f, 0.5f},
                          seed);
}
Finish anodised(Vec3 color, uint32_t seed) {
    return metal_finish({color, 0.52f, 0.35f, 0.012f, Vec3(0.55f, 0.55f, 0.56f), 0.35f, 1, 0.35f, 0.4f},
                        seed);
}
Finish rubber(uint32_t seed) {
    return polymer_finish({Vec3(0.014f), 0.85f, 0, 0.04f, Vec3(0.03f), 0.7f, 0, 0.3f, 0.8f}, seed);
}
Finish brass(uint32_t seed) {
    return metal_finish(
        {Vec3(0.62f, 0.42f, 0.16f), 0.3f, 1, 0, Vec3(0.75f, 0.55f, 0.25f), 0.2f, 1, 0.3f, 0.5f}, seed);
}
// Metallic is 0 for the paint and 0.9 for what lies under it, so worn edges turn to metal.
Finish painted(Vec3 color, uint32_t seed) {
    return metal_finish({color, 0.55f, 0, 0.015f, Vec3(0.3f), 0.35f, 0.9f, 0.45f, 0.5f}, seed);
}

}  // namespace standin
