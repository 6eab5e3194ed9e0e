/*
 * Works out heights and colours for what covers a soldier. Folds adds up separate ridges on a
 * limb's unrolled surface, with the place round the limb given in turns. The patterns are waves or
 * noise that the paint functions mix into colour and height. In those functions a spot's open
 * value darkens the hollows, and its edge value, where used, drives the wear. Steel starts from
 * the paint of rubber, and skin borrows the pores of leather. Seam gathers its result over
 * repeated calls.
 */
#include "standin/soldiers/kit/cloth.h"

#include "standin/kit/grain.h"

namespace standin {

// The polynomial covers only an eighth of a turn, as t is the smaller part over the larger; the
// lines after it mirror the result into the other octants. For (0, -1), t is 0, a becomes 0.25 and
// the result is 0.75. A vector of almost no length gives 0.
float turns(float x, float y) {
    float ax = std::abs(x), ay = std::abs(y), high = std::max(ax, ay);
    if (high < 1e-12f) return 0;
    float t = std::min(ax, ay) / high, t2 = t * t;
    float a =
        t * (0.159151f +
             t2 * (-0.052939f + t2 * (0.030803f + t2 * (-0.018531f + t2 * (0.00838f - t2 * 0.0018655f)))));
    if (ay > ax) a = 0.25f - a;
    if (x < 0) a = 0.5f - a;
    return y < 0 ? 1 - a : a;
}

std::vector<Folds::Fold> Folds::strewn(int count, float from, float to, float slant, float width,
                                       float height, uint32_t seed) {
    std::vector<Fold> out;
    for (int i = 0; i < count; ++i) {
        auto draw = [&](int k) { return unit(cell_bits(i, k, 0, seed)); };
        // Each fold's middle gets its own slice of the length, so the folds can't all gather in
        // one place: of 4 folds from 0 to 0.4 m, the second lies between 0.1 and 0.2.
        Vec2 middle{draw(0), lerp(from, to, (float(i) + draw(1)) / float(count))};
        // With slant 0 a fold spans 0.16 to 0.42 of a turn and 1 to 2.5 cm along the limb; with
        // slant 1 it spans no turn at all and 5 to 12.5 cm along.
        float round = lerp(0.16f, 0.42f, draw(2)) * (1 - slant),
              along = lerp(0.02f, 0.05f, draw(3)) * (0.25f + slant);
        float side = draw(4) < 0.5f ? -1.0f : 1.0f;
        Vec2 half{round / 2, side * along};
        out.push_back({middle - half, middle + half, width * lerp(0.7f, 1.3f, draw(5)),
                       height * lerp(0.55f, 1.1f, draw(6))});
    }
    return out;
}

float Folds::operator()(float turn, float along, bool sharp) const {
    float sum = 0;
    for (const Fold& f : folds_) {
        float off = along - (f.from.y + f.to.y) / 2;
        // A fold reaches 1.6 widths from its line, the same limit as for far below, so this test
        // on the length alone drops no fold that would count.
        if (std::abs(off) > std::abs(f.to.y - f.from.y) / 2 + f.width * 1.6f) continue;
        Vec2 d = f.to - f.from;
        d.x *= girth_;
        float du = turn - f.from.x;
        // The ends of a fold may lie outside 0 to 1, so du is brought within half a turn of its
        // middle. For a fold from 0.9 to 1.1 and a turn of 0.05, du goes from -0.85 to 0.15.
        du -= std::floor(du - (f.to.x - f.from.x) / 2 + 0.5f);  // the nearest way round
        Vec2 q{du * girth_, along - f.from.y};
        float t = clamp01(glm::dot(q, d) / std::max(glm::dot(d, d), 1e-12f));
        float far = glm::length(q - d * t) / f.width;
        if (far >= 1.6f) continue;
        // A sharp crease between two soft ridges, fading at its ends.
        float taper = 1 - (2 * t - 1) * (2 * t - 1) * 0.8f, x = far / 1.6f;
        // Falls from 1 at x = 0.32 to 0 at x = 1, so a fold ends without a step. On the middle
        // line, before the taper, the sharp form gives -0.45 of the height and the soft one 0.5.
        float ridge = smoothstep(1.0f, 0.32f, x);
        sum += f.height * taper *
               (sharp ? ridge * smoothstep(0.0f, 0.40f, x) * 0.95f - smoothstep(0.32f, 0.0f, x) * 0.45f
                      : ridge * 0.5f);
    }
    return sum;
}

namespace {
// Peaks at whole numbers and reaches 0 halfway between them.
float wave(float x) {  // 0 to 1, period 1
    float t = x - std::floor(x);
    t = std::abs(t * 2 - 1);
    return t * t * (3 - 2 * t);
}
}  // namespace

float twill(float u, float v, float pitch) {
    float slanted = wave((u + v) / pitch), threads = wave((u - v * 0.9f) / (pitch * 0.8f));
    return slanted * 0.7f + threads * 0.3f;
}

float knit(float u, float v, float pitch) {
    // Every second row is shifted by half a stitch. Rounding down keeps the rows alternating below
    // zero, where truncation would make one row of -0.5 and 0.5.
    float row = v / pitch, x = u / pitch + (int(std::floor(row)) & 1 ? 0.5f : 0.0f);
    return wave(x) * 0.6f + wave(row) * 0.4f;
}

float leather(Vec3 p, uint32_t seed) {
    // The creases run where the noise crosses one half: there the folded value is 0, which leaves
    // a thin low line.
    float cells = dots(p * 900.0f, seed), creases = std::abs(layers(p * 260.0f, 2, seed + 3) * 2 - 1);
    return clamp01(cells) * 0.55f + smoothstep(0.0f, 0.14f, creases) * 0.45f;
}

// Adds to what earlier calls left, so one Seam can take several lines in any order: heights sum
// up, while thread keeps the largest value.
void Seam::add(float off, float along, float beside, float pitch, float depth) {
    float groove = off / 0.0008f;
    if (std::abs(groove) < 2) height -= depth * std::max(0.0f, 1 - groove * groove * 0.25f);
    float row = (off - beside) / 0.00055f;
    if (std::abs(row) > 1.6f) return;
    float t = along / pitch - std::floor(along / pitch);
    // The thread is full from 12 to 66 percent of each pitch and gone from 78 percent on. Where it
    // is gone, the row sinks by up to 0.3 mm instead of rising by 0.45 mm.
    float dash = smoothstep(0.0f, 0.12f, t) * smoothstep(0.78f, 0.66f, t);
    float round = std::max(0.0f, 1 - row * row);
    thread = std::max(thread, dash * smoothstep(0.0f, 0.5f, round));
    height += dash * round * 0.00045f - (1 - dash) * round * 0.0003f;
}

Paint cloth_paint(const Spot& spot, float u, float v, Vec3 color, uint32_t seed, float pitch) {
    Vec3 p = spot.position;
    // Pitch 0 must not reach twill, which divides by it. The fixed 0.5 keeps a middling
    // brightness, and the weave's part of the height vanishes because it is multiplied by pitch.
    float broad = layers(p * 26.0f, 3, seed), fine = lumps(p * (pitch > 0 ? 0.8f / pitch : 180.0f), seed + 5),
          weave = pitch > 0 ? twill(u, v, pitch) : 0.5f;
    // A coarser thread every few millimetres keeps it from tearing.
    float rip = std::max(band(u / 0.0052f - std::floor(u / 0.0052f), 0, 0.14f, 0.1f),
                         band(v / 0.0052f - std::floor(v / 0.0052f), 0, 0.14f, 0.1f));
    Paint out;
    float worn = smoothstep(0.15f, 0.8f, spot.edge + (broad - 0.5f) * 0.6f);
    out.color =
        color * (0.78f + 0.40f * broad) * (0.84f + 0.26f * weave - 0.05f * rip) * (0.90f + 0.20f * fine);
    out.color *= lerp(0.42f, 1.0f, smoothstep(0.25f, 0.95f, spot.open)) * (1 + 0.25f * worn);
    out.roughness = 0.9f;
    out.height = weave * 0.12f * pitch + rip * 0.00003f + (broad - 0.5f) * 0.0004f;
    return out;
}

Paint leather_paint(const Spot& spot, Vec3 color, float wear, uint32_t seed) {
    Vec3 p = spot.position;
    float broad = layers(p * 38.0f, 3, seed), grain = leather(p, seed);
    float rubbed = smoothstep(0.35f, 0.9f, spot.edge * 0.6f + broad * 0.9f) * wear;
    Paint out;
    out.color = color * (0.7f + 0.55f * broad) * (0.72f + 0.36f * grain);
    // The small constant lightens even nearly black leather, which a factor alone would hardly
    // change: 0.0105 becomes about 0.034 before the blend. A wear of 0 turns the rubbing off.
    out.color = lerp(out.color, color * 2.1f + Vec3(0.012f, 0.010f, 0.008f), rubbed * 0.6f);
    out.color *= lerp(0.4f, 1.0f, smoothstep(0.2f, 0.9f, spot.open));
    out.roughness = lerp(0.62f, 0.48f, rubbed) + (1 - grain) * 0.12f;
    out.height = grain * 0.00016f;
    return out;
}

Paint steel_paint(const Spot& spot, uint32_t seed) {
    // The height of the rubber paint stays; only colour and roughness are replaced below.
    Paint out = rubber_paint(spot, Vec3(0.0130f, 0.0200f, 0.0310f), seed);
    float worn =
        smoothstep(0.35f, 0.85f, spot.edge + (layers(spot.position * 70.0f, 3, seed + 1) - 0.5f) * 0.7f);
    out.color = lerp(out.color, Vec3(0.085f, 0.125f, 0.190f), worn * 0.8f);
    out.roughness = lerp(0.42f, 0.30f, worn);
    return out;
}

Paint skin_paint(const Spot& spot, Vec3 color, uint32_t seed) {
    Vec3 p = spot.position;
    float broad = layers(p * 42.0f, 3, seed), pores = leather(p * 0.8f, seed),
          veins = layers(p * 18.0f, 2, seed + 9);
    Paint out;
    out.color = color * (0.82f + 0.30f * broad) * (0.90f + 0.12f * pores);
    out.color = lerp(out.color, out.color * Vec3(1.06f, 0.86f, 0.84f), smoothstep(0.45f, 0.65f, veins));
    // Red is dimmed less than green and blue, so hollows turn warm and not grey.
    out.color *= lerp(Vec3(0.50f, 0.36f, 0.34f), Vec3(1), smoothstep(0.2f, 0.9f, spot.open));
    out.roughness = 0.55f;
    out.height = pores * 0.00010f + (broad - 0.5f) * 0.0004f;
    return out;
}

Paint rubber_paint(const Spot& spot, Vec3 color, uint32_t seed) {
    Vec3 p = spot.position;
    float broad = layers(p * 45.0f, 3, seed), pores = lumps(p * 1500.0f, seed + 2);
    float scuffed = smoothstep(0.3f, 0.95f, spot.edge + (broad - 0.5f) * 0.9f);
    Paint out;
    out.color = lerp(color * (0.8f + 0.5f * broad), Vec3(0.032f), scuffed * 0.6f);
    out.color *= lerp(0.5f, 1.0f, smoothstep(0.2f, 0.9f, spot.open));
    out.roughness = 0.55f + 0.15f * pores;
    out.height = pores * 0.00006f;
    return out;
}

}  // namespace standin
