#include "standin/scenery/weather.h"

#include "standin/kit/grain.h"

namespace standin {
namespace {

const Vec3 kDirt{0.085f, 0.066f, 0.045f}, kRust{0.17f, 0.062f, 0.022f}, kFreshRust{0.33f, 0.12f, 0.035f},
    kOldRust{0.055f, 0.028f, 0.018f}, kMoss{0.05f, 0.07f, 0.018f};

// Runs of water: narrow, long, on upright faces only.
float runs(const Spot& s, uint32_t seed) {
    float upright = smoothstep(0.75f, 0.35f, std::abs(s.normal.y));
    Vec3 p = s.position;
    float narrow = lumps({p.x * 34, p.y * 1.1f, p.z * 34}, seed) * 0.6f +
                   lumps({p.x * 90, p.y * 2.5f, p.z * 90}, seed + 1) * 0.4f;
    return upright * smoothstep(0.56f, 0.8f, narrow);
}

// A place of its own in the noise for every part: no two boards are the same.
Vec3 own(const Spot& s, uint32_t seed) {
    uint32_t h = cell_bits(s.part, 17, 3, seed);
    return s.position + Vec3(unit(h), unit(h * 0x9e3779b1u), unit(h * 0x85ebca77u)) * 7.0f;
}
float own_tone(const Spot& s, uint32_t seed) { return unit(cell_bits(s.part, 5, 9, seed)); }

// Long thin marks of what rubbed along, in two directions, some here and many there.
float scratches(const Spot& s, uint32_t seed) {
    Vec3 p = s.position;
    float here = smoothstep(0.5f, 0.72f, layers(p * 2.6f, 2, seed + 3));
    if (here <= 0) return 0;
    Vec3 a{p.x * 9 + p.y * 3, p.y * 300 - p.x * 60, p.z * 9 + p.y * 3},
        b{p.x * 240 + p.y * 90, p.y * 12, p.z * 240};
    return here *
           std::max(smoothstep(0.84f, 0.93f, lumps(a, seed)), smoothstep(0.86f, 0.95f, lumps(b, seed + 1)));
}

Vec3 rust_color(Vec3 p, uint32_t seed) {
    float k = layers(p * 31.0f, 4, seed, 0.65f), l = lumps(p * 210.0f, seed + 4);
    Vec3 c = lerp(kOldRust, kRust, smoothstep(0.34f, 0.6f, k));
    return lerp(c, kFreshRust, smoothstep(0.56f, 0.78f, k * 0.65f + l * 0.35f) * 0.75f) * (0.7f + 0.6f * l);
}

}  // namespace

Finish aged(Finish base, Age age, uint32_t seed) {
    return [=](const Spot& s) {
        Paint out = base(s);
        Vec3 p = s.position;
        float broad = layers(p * 2.3f, 3, seed + 1), fine = layers(p * 19.0f, 3, seed + 2);
        float corners = clamp01(s.groove * 0.7f + (0.72f - s.open) * 1.25f) * (0.45f + fine);
        float top =
            smoothstep(0.55f, 0.95f, s.normal.y) * smoothstep(0.35f, 0.75f, broad * 0.5f + fine * 0.5f);
        float height = p.y - age.foot;
        float foot =
            smoothstep(0.34f, 0.0f, height - (broad - 0.5f) * 0.3f) * smoothstep(0.2f, 0.8f, fine + 0.2f);
        float dirt = clamp01(age.dirt * (corners * 0.9f + top * 0.55f) + age.splash * foot * 0.8f);
        float run = age.streaks * runs(s, seed + 3) * (0.35f + broad * 0.8f);
        // A film of dust that rain has washed off here and there.
        float film =
            clamp01(age.dirt * (0.12f + 0.75f * smoothstep(0.38f, 0.72f, broad * 0.6f + fine * 0.4f)));
        out.color = lerp(out.color, out.color * 0.6f + kDirt * 0.4f, film * 0.8f);
        out.roughness = lerp(out.roughness, 0.85f, film * 0.6f);
        out.color = lerp(out.color, out.color * Vec3(0.38f, 0.35f, 0.31f), clamp01(run));
        out.color = lerp(out.color, kDirt * (0.7f + 0.6f * fine), dirt * 0.8f);
        out.roughness = lerp(out.roughness, 0.95f, clamp01(dirt + run * 0.5f));
        out.metallic *= 1 - dirt;
        if (age.moss > 0) {
            float damp =
                smoothstep(0.2f, 0.9f, s.normal.y * 0.5f + 0.4f) + s.groove * 0.5f + (1 - s.open) * 0.6f;
            float grown = smoothstep(
                0.62f, 0.8f, (broad * 0.6f + fine * 0.4f) + (damp - 0.6f) * 0.35f + (age.moss - 0.5f) * 0.5f);
            out.color = lerp(out.color, kMoss * (0.5f + fine), grown * 0.85f);
            out.roughness = lerp(out.roughness, 1.0f, grown);
            out.height += grown * 0.0015f * fine;
        }
        return out;
    };
}

Finish coated(Coat coat, uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position;
        float broad = layers(p * 1.9f, 3, seed), mid = layers(p * 13.0f, 4, seed + 5, 0.6f),
              fine = lumps(p * 190.0f, seed + 9), clouds = layers(p * 5.3f, 3, seed + 17);
        // Paint leaves edges first, then spots that spread; rust follows and runs down from them.
        float loss = s.edge * (0.55f + coat.chips * 0.9f) + (mid - 0.5f) * 1.25f + (broad - 0.5f) * 0.7f +
                     s.groove * 0.35f * coat.rust + (fine - 0.5f) * 0.22f;
        float chip = smoothstep(0.0f, 0.05f, loss - (1.05f - coat.chips * 0.5f));
        float to_rust = loss - (1.18f - coat.rust * 1.05f);
        float eaten = smoothstep(0.0f, 0.08f, to_rust), halo = smoothstep(-0.22f, 0.05f, to_rust) * coat.rust;
        float run = runs(s, seed + 11) * coat.rust * smoothstep(0.35f, 0.7f, broad);
        float scratch = scratches(s, seed + 21) * coat.chips;
        Vec3 rust = rust_color(p, seed + 13);
        Paint out;
        // The sun bleaches what faces it, in clouds; hands and rain leave it darker elsewhere.
        float faded = clamp01((1.1f - coat.gloss) * smoothstep(0.25f, 0.95f, s.normal.y * 0.4f + clouds));
        Vec3 base = coat.color * (0.62f + 0.56f * lerp(broad, clouds, 0.5f));
        float grey = (base.x + base.y + base.z) / 3;
        base = lerp(base, Vec3(grey + 0.015f), 0.12f + faded * 0.22f);
        out.color = lerp(base, lerp(base * 1.3f + 0.05f, coat.below, 0.45f), scratch * 0.7f);
        out.color = lerp(out.color, coat.below * (0.8f + 0.4f * fine), chip);
        out.color = lerp(out.color, lerp(out.color, kRust, 0.6f) * 0.8f, clamp01(halo * 0.55f + run * 0.65f));
        out.color = lerp(out.color, rust, eaten);
        out.roughness =
            clamp01(lerp(0.62f - coat.gloss * 0.38f + (clouds - 0.5f) * 0.3f + faded * 0.2f + scratch * 0.15f,
                         0.9f, eaten) +
                    run * 0.2f);
        out.metallic = 0.6f * chip * (1 - eaten);
        // Sheet is never quite flat: knocks, and paint that rust lifts.
        out.height = (-0.25f * chip + eaten * (fine - 0.3f) * 0.7f + halo * 0.2f - scratch * 0.1f) * 0.001f +
                     (lumps(p * 4.1f, seed + 23) - 0.5f) * 0.007f + (mid - 0.5f) * 0.0004f;
        return out;
    };
}

Finish rusty(float old, uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position;
        float mid = layers(p * 9.0f, 4, seed), fine = lumps(p * 150.0f, seed + 9);
        Paint out;
        out.color = rust_color(p, seed + 2) * lerp(1.25f, 0.8f, old) * (0.75f + 0.5f * mid);
        float flakes = smoothstep(0.55f, 0.62f, mid);
        out.color = lerp(out.color, kOldRust * 1.3f, flakes * 0.6f);
        out.color = lerp(out.color, kFreshRust * 0.8f, runs(s, seed + 5) * 0.35f);
        out.roughness = 0.88f + 0.1f * fine;
        out.metallic = 0.12f * (1 - old);
        out.height = (flakes * 0.9f + fine * 0.5f) * 0.001f;
        return out;
    };
}

Finish zinc(uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position;
        float flake = unit(cell_bits(floor_i(double(p.x * 70 + lumps(p * 60.0f, seed) * 2)),
                                     floor_i(double(p.y * 70 + lumps(p * 60.0f, seed + 1) * 2)),
                                     floor_i(double(p.z * 70)), seed));
        float broad = layers(p * 3.0f, 3, seed + 2);
        Paint out;
        float white = smoothstep(0.55f, 0.75f, broad) * 0.6f;
        out.color =
            lerp(Vec3(0.36f, 0.37f, 0.38f) * (0.85f + 0.25f * flake), Vec3(0.44f, 0.44f, 0.43f), white);
        float rust = smoothstep(0.78f, 0.95f, s.edge * 0.5f + layers(p * 11.0f, 3, seed + 7));
        out.color = lerp(out.color, kRust, clamp01(rust + runs(s, seed + 4) * 0.25f) * 0.8f);
        out.metallic = 0.75f * (1 - white) * (1 - rust);
        out.roughness = 0.42f + 0.12f * flake + 0.3f * white + 0.3f * rust;
        return out;
    };
}

Finish metal(Vec3 color, float roughness, float scratched, uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position;
        float broad = layers(p * 4.0f, 3, seed), fine = lumps(p * 260.0f, seed + 3);
        float brushed = lumps({p.x * 18, p.y * 420, p.z * 18}, seed + 5);
        Paint out;
        out.color = color * (0.88f + 0.24f * broad);
        out.metallic = 1;
        out.roughness = clamp01(roughness + (broad - 0.5f) * 0.25f + (brushed - 0.5f) * 0.1f * scratched +
                                (1 - s.open) * 0.2f);
        out.height = (fine - 0.5f) * 0.00004f * scratched;
        return out;
    };
}

Finish timber(Timber t, uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = own(s, seed) / t.size;
        float tone = own_tone(s, seed);
        float way = glm::dot(p, t.along);
        Vec3 off = p - t.along * way;
        // Knots push the grain aside.
        Vec3 cell = off * 7.0f + t.along * (way * 2.1f);
        float knot = dots(cell, seed + 1);
        float knots = smoothstep(0.24f, 0.1f, knot) * smoothstep(0.45f, 0.6f, lumps(cell * 0.5f, seed + 12));
        Vec3 bend = Vec3(lumps(off * 5.0f + t.along * (way * 0.9f), seed + 2)) * 0.03f;
        bend += Vec3(smoothstep(0.55f, 0.1f, knot)) * 0.012f;
        Vec3 q = off + bend - t.along * glm::dot(bend, t.along);
        auto grain = [&](float across, float length, uint32_t k) {
            return lumps(q * across + t.along * (way * length), seed + k);
        };
        float rings = grain(46, 0.7f, 3), fibres = grain(190, 3.5f, 4), fine = grain(520, 9, 5);
        float late = smoothstep(0.42f, 0.72f, rings);
        float split =
            smoothstep(0.84f, 0.92f, grain(75, 0.8f, 6)) * (0.25f + 0.75f * t.grey) * (1 - t.varnish);
        float worn = smoothstep(0.25f, 0.9f, s.edge + (fibres - 0.5f) * 0.7f);
        Paint out;
        Vec3 c = lerp(t.light, t.dark,
                      clamp01(late * 0.6f + (fibres - 0.5f) * 0.5f + (fine - 0.5f) * 0.25f + 0.12f));
        c *= 0.78f + 0.44f * tone;
        // Rain takes the colour out from above and from outside.
        float grey = clamp01(t.grey * (0.55f + 0.6f * s.open * lumps(p * 5.0f, seed + 7)) +
                             (tone - 0.5f) * 0.2f * t.grey);
        float light = (c.x + c.y + c.z) / 3;
        c = lerp(c, Vec3(1.08f, 1.0f, 0.9f) * (light * 0.85f + 0.035f), grey);
        // Across the trunk one sees its rings, and the cracks between them.
        float end = smoothstep(0.75f, 0.92f, std::abs(glm::dot(s.normal, t.along)));
        if (end > 0) {
            Vec3 middle = off - Vec3(0.11f, 0.09f, 0.13f) + Vec3(lumps(off * 16.0f, seed + 14)) * 0.012f;
            float ring = glm::length(middle - t.along * glm::dot(middle, t.along)) * 190;
            Vec3 cut = lerp(t.light, t.dark, 0.35f + 0.4f * std::abs(ring - std::floor(ring) - 0.5f)) *
                       (0.62f + 0.3f * tone + 0.25f * lumps(off * 330.0f, seed + 15));
            c = lerp(c, lerp(cut, Vec3((cut.x + cut.y + cut.z) / 3), t.grey * 0.7f), end);
        }
        c = lerp(c, t.dark * 0.35f, knots * 0.7f * (1 - end));
        c = lerp(c, c * 0.22f, split);
        c = lerp(c, c * 1.25f, worn * 0.4f * (1 - t.varnish * 0.5f));
        out.roughness = lerp(0.82f, 0.3f, t.varnish) + (fibres - 0.5f) * 0.12f + worn * 0.15f * t.varnish;
        out.height =
            (-0.5f * late - 0.5f * (fibres - 0.5f)) * 0.0005f * (1 - t.varnish * 0.8f) - split * 0.0018f;
        if (t.paint_left > 0) {
            float lost = s.edge * 0.75f + (layers(p * 9.0f, 3, seed + 8) - 0.5f) * 1.5f +
                         (grain(60, 2, 9) - 0.5f) * 0.8f;
            float left = smoothstep(0.06f, 0.0f, lost - t.paint_left + 0.35f);
            c = lerp(c, t.paint * (0.85f + 0.3f * fibres), left);
            out.roughness = lerp(out.roughness, 0.55f, left);
            out.height += left * 0.0004f;
        }
        out.color = c;
        out.roughness = clamp01(out.roughness);
        return out;
    };
}

Finish moulded(Vec3 color, float roughness, float used, uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position;
        float broad = layers(p * 3.0f, 3, seed), mid = layers(p * 30.0f, 2, seed + 3),
              fine = lumps(p * 330.0f, seed + 6);
        float scuff =
            smoothstep(0.62f, 0.85f, lumps({p.x * 25, p.y * 160, p.z * 25}, seed + 7) * 0.55f + mid * 0.5f) *
            used;
        float rubbed = smoothstep(0.3f, 1.0f, s.edge + (mid - 0.5f)) * used;
        Paint out;
        float grey = (color.x + color.y + color.z) / 3;
        float bleached = used * (0.2f * broad + 0.22f * smoothstep(0.2f, 1.0f, s.normal.y + broad - 0.5f));
        out.color =
            lerp(color, Vec3(grey * 1.1f + 0.02f), bleached) * (0.8f + 0.4f * lerp(broad, mid, 0.35f));
        float scratch = scratches(s, seed + 21) * used;
        out.color = lerp(out.color, out.color * 1.25f + 0.035f,
                         clamp01(scuff * 0.5f + rubbed * 0.45f + scratch * 0.7f));
        out.roughness = clamp01(roughness + (broad - 0.5f) * 0.16f + scuff * 0.25f + (fine - 0.5f) * 0.05f);
        out.height = (fine - 0.5f) * 0.00006f - scuff * 0.00008f;
        return out;
    };
}

Finish cloth(Vec3 color, float fold, uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position;
        float broad = layers(p * 3.4f, 3, seed), mid = layers(p * 24.0f, 2, seed + 2);
        float thread =
            lumps(p * 430.0f, seed + 5) * 0.6f + lumps({p.x * 130, p.y * 620, p.z * 130}, seed + 6) * 0.4f;
        float creases = layers({p.x * 7 + p.y * 3, p.y * 5, p.z * 7 - p.y * 3}, 3, seed + 7),
              wrinkle = std::abs(layers({p.x * 17, p.y * 25 + p.x * 6, p.z * 17}, 2, seed + 8) - 0.5f);
        Paint out;
        out.color = color * (0.74f + 0.3f * broad + 0.24f * thread) * (0.86f + 0.28f * s.open);
        out.color = lerp(out.color, out.color * 1.35f + 0.01f, smoothstep(0.3f, 1.0f, s.edge) * 0.35f);
        out.color = lerp(out.color, Vec3(0.1f, 0.075f, 0.05f),
                         smoothstep(0.62f, 0.8f, mid * 0.5f + broad * 0.5f) * 0.25f);
        out.roughness = 0.93f;
        out.height = (thread - 0.5f) * 0.0006f + (creases - 0.5f) * 0.012f * fold -
                     smoothstep(0.07f, 0.0f, wrinkle) * 0.005f * std::max(fold - 1.1f, 0.0f);
        return out;
    };
}

Finish old_leather(Vec3 color, uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position;
        float broad = layers(p * 3.2f, 3, seed), pores = dots(p * 240.0f, seed + 1),
              crack = dots(p * 55.0f, seed + 2);
        float worn = smoothstep(0.35f, 1.0f, s.edge * 0.8f + broad * 0.7f + s.normal.y * 0.15f - 0.2f);
        float fine = smoothstep(0.62f, 0.78f, crack) * worn;
        Paint out;
        out.color = color * (0.72f + 0.5f * broad);
        out.color = lerp(out.color, out.color * 1.7f + Vec3(0.02f, 0.012f, 0.006f), worn * 0.5f);
        out.color *= 1 - 0.45f * fine;
        out.roughness = clamp01(0.44f + 0.2f * pores - 0.1f * worn + 0.25f * fine);
        out.height = -pores * 0.00016f - fine * 0.0004f + (layers(p * 9.0f, 2, seed + 8) - 0.5f) * 0.006f;
        return out;
    };
}

Finish concrete(Vec3 color, float worn, uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position;
        float broad = layers(p * 1.6f, 4, seed), mid = layers(p * 14.0f, 3, seed + 4),
              fine = lumps(p * 210.0f, seed + 8);
        float hole = dots(p * 26.0f, seed + 9);
        float pit = smoothstep(0.16f, 0.09f, hole) * smoothstep(0.4f, 0.6f, lumps(p * 6.0f, seed + 10));
        float split = std::abs(layers(p * 2.7f, 4, seed + 12) - 0.5f);
        float crack =
            smoothstep(0.006f, 0.0015f, split) * smoothstep(0.5f, 0.62f, lumps(p * 1.1f, seed + 13)) * worn;
        float broken = smoothstep(0.6f, 0.85f, s.edge * 0.8f + (mid - 0.5f) * 1.3f + worn * 0.25f);
        Paint out;
        out.color = color * (0.72f + 0.56f * broad) * (0.9f + 0.2f * fine);
        out.color = lerp(out.color, color * Vec3(1.12f, 1.05f, 0.95f) * (0.7f + 0.6f * mid), broken * 0.7f);
        out.color *= 1 - 0.55f * std::max(pit, crack);
        out.roughness = 0.86f + 0.1f * fine;
        out.height = (fine - 0.5f) * 0.0008f + (mid - 0.5f) * 0.0016f - pit * 0.003f - crack * 0.003f -
                     broken * mid * 0.004f;
        return out;
    };
}

Finish stone(Stone st, uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position / st.size;
        float broad = layers(p * 1.7f, 4, seed), mid = layers(p * 9.0f, 5, seed + 4, 0.62f),
              fine = layers(p * 120.0f, 2, seed + 8);
        // Layers that lie aslant; where they part, a crack runs, and softer ones are washed out.
        float level = (p.y + p.x * 0.25f + mid * 0.09f + broad * 0.05f) * 11;
        float bed = lumps({p.x * 1.5f, level, p.z * 1.5f}, seed + 9);
        float crack = smoothstep(0.05f, 0.0f, std::abs(bed - 0.36f)) *
                      smoothstep(0.45f, 0.62f, layers(p * Vec3(2.3f, 5, 2.3f), 2, seed + 13));
        float pit = smoothstep(0.24f, 0.12f, dots(p * 21.0f, seed + 16)) * smoothstep(0.5f, 0.65f, broad);
        Paint out;
        out.color = lerp(st.dark, st.light, clamp01(broad * 0.8f + mid * 0.75f + bed * 0.3f - 0.45f));
        // Iron in the stone, and what algae left where it stays damp.
        out.color = lerp(out.color, out.color * Vec3(1.25f, 0.95f, 0.7f),
                         smoothstep(0.52f, 0.7f, layers(p * 3.1f, 3, seed + 17)) * 0.6f);
        out.color *= lerp(1.0f, 0.62f, runs(s, seed + 18) * smoothstep(0.4f, 0.6f, broad));
        out.color *= (0.72f + 0.56f * fine) * (1 - 0.6f * std::max(crack, pit)) * (0.5f + 0.5f * s.open);
        out.color = lerp(out.color, st.light * 1.2f, smoothstep(0.4f, 1.0f, s.edge + (mid - 0.5f)) * 0.35f);
        float spot = smoothstep(0.42f, 0.3f, dots(p * 9.0f, seed + 14) + (mid - 0.5f) * 0.35f) *
                     smoothstep(0.55f, 0.7f, layers(p * 2.6f, 3, seed + 15));
        out.color = lerp(out.color, Vec3(0.3f, 0.3f, 0.22f) * (0.5f + 0.8f * fine), spot * st.lichen);
        out.roughness = 0.88f + 0.1f * fine;
        out.height = ((mid - 0.5f) * 0.034f + (bed - 0.5f) * 0.009f + (fine - 0.5f) * 0.0022f -
                      crack * 0.009f - pit * 0.004f) *
                     st.rough * st.size;
        return out;
    };
}

Finish bark(Vec3 along, uint32_t seed) {
    return [=](const Spot& s) {
        const Vec3 p = s.position;
        const float way = glm::dot(p, along);
        const Vec3 off = p - along * way;
        const float mid = layers(p * 21.0f, 3, seed + 4),
                    fine = lumps(off * 260.0f + along * (way * 40), seed + 5);
        // Furrows part and meet again; between them the ridges are cracked across.
        auto furrow = [&](float across, float length, float wide, uint32_t k) {
            const Vec3 q = off * across + along * (way * length) + Vec3(mid * 0.35f);
            return smoothstep(wide, 0.0f, std::abs(lumps(q, seed + k) - 0.5f));
        };
        const float deep = std::max(furrow(24, 3.2f, 0.13f, 1), 0.7f * furrow(47, 6, 0.12f, 2)),
                    across = furrow(12, 34, 0.06f, 3) * 0.5f, gap = clamp01(deep + across * (1 - deep));
        Paint out;
        const Vec3 ridge =
            lerp(Vec3(0.125f, 0.098f, 0.072f), Vec3(0.2f, 0.175f, 0.145f), mid) * (0.72f + 0.5f * fine);
        out.color = lerp(ridge, Vec3(0.032f, 0.024f, 0.018f), gap * 0.9f);
        out.roughness = 0.96f;
        out.height = -0.011f * gap + 0.003f * mid + 0.0012f * fine;
        return out;
    };
}

Finish clay(Vec3 color, uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position;
        float broad = layers(p * 8.0f, 3, seed), fine = lumps(p * 260.0f, seed + 2),
              turns = lumps({0, p.y * 190, 0}, seed + 3);
        Paint out;
        out.color = color * (0.75f + 0.4f * broad + 0.15f * fine);
        float lime = smoothstep(0.55f, 0.8f, layers(p * 13.0f, 3, seed + 5));
        out.color = lerp(out.color, Vec3(0.5f, 0.45f, 0.4f), lime * 0.35f);
        out.color = lerp(out.color, color * 1.5f, smoothstep(0.5f, 1.0f, s.edge) * 0.4f);
        out.roughness = 0.85f;
        out.height = (turns - 0.5f) * 0.0006f + (fine - 0.5f) * 0.0003f;
        return out;
    };
}

Finish carton(uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position;
        float tone = own_tone(s, seed);
        float broad = layers(own(s, seed) * 3.0f, 3, seed), fine = lumps(p * 300.0f, seed + 2);
        float flutes = lumps({p.x * 8, p.y * 160, p.z * 8}, seed + 3);
        float soft = smoothstep(0.3f, 1.0f, s.edge + (broad - 0.5f));
        Paint out;
        out.color = Vec3(0.4f, 0.265f, 0.145f) * (0.8f + 0.25f * tone) * (0.82f + 0.3f * broad + 0.1f * fine);
        out.color = lerp(out.color, Vec3(0.52f, 0.38f, 0.24f), soft * 0.45f);
        float damp = smoothstep(0.62f, 0.7f, layers(p * 4.5f, 3, seed + 7));
        out.color *= 1 - 0.28f * damp;
        out.roughness = 0.9f;
        out.height = (flutes - 0.5f) * 0.0003f + (broad - 0.5f) * 0.004f;
        return out;
    };
}

Finish dark_glass(float dusty, Vec3 color, uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position;
        float broad = layers(p * 3.0f, 3, seed), fine = lumps(p * 120.0f, seed + 2);
        float dust = clamp01(
            dusty * (0.05f + smoothstep(0.35f, 0.85f, broad) * 0.7f + (1 - s.open) * 1.1f + s.groove * 0.8f) +
            runs(s, seed + 3) * std::max(dusty - 0.2f, 0.0f) * 0.5f);
        Paint out;
        out.color = lerp(color, Vec3(0.17f, 0.15f, 0.12f) * (0.8f + 0.4f * fine), dust * 0.65f);
        out.roughness = lerp(0.06f, 0.75f, clamp01(dust * 1.1f));
        return out;
    };
}

Finish black_rubber(uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position;
        float broad = layers(p * 9.0f, 3, seed), fine = lumps(p * 300.0f, seed + 2);
        Paint out;
        out.color = lerp(Vec3(0.018f), Vec3(0.06f, 0.055f, 0.05f), clamp01(broad * 0.7f + s.edge * 0.3f)) *
                    (0.85f + 0.3f * fine);
        out.roughness = 0.85f + 0.1f * broad;
        out.height = (fine - 0.5f) * 0.0002f;
        return out;
    };
}

Finish burnt(uint32_t seed) {
    return [=](const Spot& s) {
        Vec3 p = s.position;
        float broad = layers(p * 1.1f, 3, seed), mid = layers(p * 7.0f, 5, seed + 4, 0.62f),
              fine = layers(p * 90.0f, 2, seed + 8);
        // The hottest sheet is bare and rusts at once, evenly; white ash lies on what is level, soot low down, within
        // and above each opening that flames came out of.
        Vec3 rust = lerp(Vec3(0.085f, 0.036f, 0.02f), Vec3(0.2f, 0.085f, 0.038f), mid * 0.7f + fine * 0.3f) *
                    (0.7f + 0.6f * fine);
        Vec3 bluish = Vec3(0.12f, 0.115f, 0.115f) * (0.7f + 0.5f * fine);  // scale that the heat left
        Vec3 ash = Vec3(0.3f, 0.285f, 0.265f) * (0.6f + 0.6f * mid);
        Vec3 soot = Vec3(0.024f, 0.022f, 0.021f) * (0.7f + 0.8f * fine);
        Paint out;
        float k = broad * 0.62f + mid * 0.38f;
        out.color = lerp(rust, bluish, smoothstep(0.44f, 0.66f, k) * 0.85f);
        out.color =
            lerp(out.color, ash, smoothstep(0.7f, 1.0f, s.normal.y) * smoothstep(0.4f, 0.66f, mid) * 0.55f);
        out.color = lerp(out.color, soot, smoothstep(0.5f, 0.34f, k + (p.y - 0.6f) * 0.12f) * 0.85f);
        out.color = lerp(out.color, soot * 1.4f, clamp01((0.62f - s.open) * 1.7f));
        out.color = lerp(out.color, kFreshRust * 0.7f, runs(s, seed + 5) * 0.35f);
        out.roughness = 0.9f;
        out.metallic = 0.05f;
        out.height = (mid - 0.5f) * 0.002f + (fine - 0.5f) * 0.0008f + (broad - 0.5f) * 0.012f;
        return out;
    };
}

Finish nailed(Finish base, std::vector<Vec3> nails) {
    return [=](const Spot& s) {
        Paint out = base(s);
        for (Vec3 nail : nails) {
            Vec3 d = s.position - nail * 0.01f;
            if (glm::dot(d, d) > 0.0025f) continue;
            float head = smoothstep(0.0042f, 0.003f, glm::length(d));
            float run = smoothstep(0.006f, 0.001f, glm::length(Vec2(d.x, d.z))) *
                        smoothstep(-0.045f, 0.0f, d.y) * (d.y < 0 ? 1.0f : 0.0f);
            out.color = lerp(out.color, out.color * Vec3(0.42f, 0.3f, 0.24f), run * 0.7f);
            out.color = lerp(out.color, Vec3(0.09f, 0.06f, 0.045f), head);
            out.height -= head * 0.001f;
        }
        return out;
    };
}

Finish marked(Finish base, Finish mark, std::function<float(const Spot&)> mask) {
    return [=](const Spot& s) {
        float k = clamp01(mask(s));
        if (k <= 0) return base(s);
        Paint b = base(s), m = mark(s);
        return Paint{lerp(b.color, m.color, k), lerp(b.roughness, m.roughness, k),
                     lerp(b.metallic, m.metallic, k), lerp(b.height, m.height, k)};
    };
}

}  // namespace standin
