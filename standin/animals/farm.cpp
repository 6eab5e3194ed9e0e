// The animals of pens and river banks.
#include "standin/animals/kit/beast.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Drawn in metres, with the hooves at y 0, the head towards +z and the middle plane at x 0. Legs,
// eyes, ears and horns are given at +x only. Ears and horns are doubled here, legs and eyes when
// the beast is built, so a value at -x would land on the wrong side of its twin.
Beast cow() {
    Beast b;
    b.name = "vaca";
    b.body = {{{0, 1.10f, -0.86f}, {0.09f, 0.11f}}, {{0, 1.06f, -0.76f}, {0.22f, 0.24f}},
              {{0, 1.01f, -0.50f}, {0.29f, 0.30f}}, {{0, 0.95f, -0.10f}, {0.33f, 0.35f}},
              {{0, 0.96f, 0.24f}, {0.30f, 0.35f}},  {{0, 1.02f, 0.48f}, {0.24f, 0.31f}},
              {{0, 1.05f, 0.64f}, {0.14f, 0.22f}}};
    b.neck = {{{0, 1.08f, 0.46f}, {0.15f, 0.24f}},
              {{0, 1.16f, 0.70f}, {0.125f, 0.19f}},
              {{0, 1.28f, 0.93f}, {0.10f, 0.14f}}};
    b.head = {{{0, 1.34f, 0.92f}, {0.11f, 0.11f}},          {{0, 1.31f, 1.02f}, {0.125f, 0.125f}},
              {{0, 1.21f, 1.16f}, {0.098f, 0.10f}},         {{0, 1.12f, 1.27f}, {0.092f, 0.088f}, 2.6f},
              {{0, 1.09f, 1.325f}, {0.092f, 0.078f}, 2.8f}, {{0, 1.08f, 1.345f}, {0.08f, 0.062f}, 2.8f}};
    b.front = {{0.17f, 0.86f, 0.42f}, {0.165f, 0.44f, 0.43f}, {0.165f, 0, 0.40f}, {0.115f, 0.058f, 0.05f}};
    b.hind = {{0.17f, 0.90f, -0.58f}, {0.17f, 0.50f, -0.72f}, {0.17f, 0, -0.64f}, {0.15f, 0.062f, 0.052f}};
    b.tail = {{0, 1.18f, -0.88f}, {0, 0.95f, -0.97f}, {0, 0.62f, -0.97f}};
    b.tail_radius = 0.02f, b.tuft = 0.11f;
    const Field sides =
        mirrored(join({limb_field({{{0.10f, 1.37f, 0.92f}, {0.02f, 0.02f}},
                                   {{0.17f, 1.365f, 0.915f}, {0.05f, 0.016f}},
                                   {{0.25f, 1.34f, 0.92f}, {0.045f, 0.012f}},
                                   {{0.30f, 1.325f, 0.925f}, {0.012f, 0.008f}}},
                                  {0, 1, 0.3f}),
                       capsule_field({0.07f, 1.41f, 0.94f}, {0.14f, 1.50f, 0.96f}, 0.024f, 0.010f)},
                      0.01f));
    // The egg under the belly spans y 0.48 to 0.72, so its top sinks into the trunk. The skin
    // colours it by a ball round nearly the same point, so move both together.
    b.more = join(sides, egg_field({0, 0.60f, -0.42f}, {0.13f, 0.12f, 0.16f}), 0.02f);
    b.eyes = {{0.108f, 1.295f, 1.075f, 0.024f}};
    // Later lines paint over earlier ones, so the order runs from the broad patches to the small
    // marks. If the face rule came last, it would cover the muzzle, nostrils and mouth, which all
    // lie within its limits.
    b.skin = [](const Spot& s) {
        const Vec3 p = s.position;
        const float blot = layers(p * 2.3f + Vec3(3, 0, 1), 2, 2711), side = std::abs(p.x);
        constexpr Vec3 kDark(0.035f, 0.026f, 0.02f), kWhite(0.55f, 0.51f, 0.45f);
        Vec3 color = blot > 0.5f ? kDark : kWhite;
        // The blaze reaches 0.035 to either side where the noise is 0 and 0.065 where it is 1,
        // which frays its edge. Behind z 1.0 the head stays dark.
        if (p.z > 0.86f && p.y > 0.9f)  // a blaze down its dark face
            color = side < 0.035f + 0.03f * layers(p * 16.0f, 2, 2712) && p.z > 1.0f ? kWhite : kDark;
        // The horn ends at about x 0.15, so the limit of 0.17 takes it in and leaves out the outer
        // ear.
        if (p.y < 0.07f || (p.y > 1.42f && side < 0.17f)) color = {0.1f, 0.085f, 0.07f};  // hooves, horns
        if (p.z > 1.265f || near(p, {0, 0.57f, -0.42f}, 0.13f)) color = {0.36f, 0.20f, 0.17f};
        if (near(p, {0.045f, 1.115f, 1.40f}, 0.02f) || (p.z > 1.3f && std::abs(p.y - 1.045f) < 0.006f))
            color = Vec3(0.03f, 0.015f, 0.012f);
        return hair(s, color);
    };
    return b;
}

Beast pig() {
    Beast b;
    b.name = "porco";
    b.body = {{{0, 0.47f, -0.50f}, {0.07f, 0.08f}},   {{0, 0.46f, -0.42f}, {0.16f, 0.17f}},
              {{0, 0.44f, -0.20f}, {0.205f, 0.215f}}, {{0, 0.43f, 0.05f}, {0.21f, 0.22f}},
              {{0, 0.45f, 0.26f}, {0.17f, 0.19f}},    {{0, 0.47f, 0.36f}, {0.10f, 0.13f}}};
    b.neck = {{{0, 0.48f, 0.22f}, {0.15f, 0.17f}},
              {{0, 0.50f, 0.36f}, {0.135f, 0.15f}},
              {{0, 0.52f, 0.45f}, {0.12f, 0.13f}}};
    b.head = {{{0, 0.535f, 0.42f}, {0.12f, 0.13f}},
              {{0, 0.525f, 0.50f}, {0.11f, 0.118f}},
              {{0, 0.485f, 0.575f}, {0.08f, 0.082f}},
              {{0, 0.465f, 0.62f}, {0.062f, 0.058f}},
              {{0, 0.46f, 0.65f}, {0.056f, 0.052f}}};
    b.front = {{0.11f, 0.36f, 0.24f}, {0.11f, 0.17f, 0.25f}, {0.11f, 0, 0.235f}, {0.08f, 0.042f, 0.034f}};
    b.hind = {{0.11f, 0.38f, -0.32f}, {0.115f, 0.19f, -0.38f}, {0.115f, 0, -0.34f}, {0.10f, 0.044f, 0.035f}};
    // The points swing out to x 0.03 and back to -0.02, which makes the curl. A single bone
    // carries the whole tail, so the curl keeps its shape in the clips.
    b.tail = {{0, 0.54f, -0.50f}, {0.03f, 0.57f, -0.55f}, {0.01f, 0.52f, -0.58f}, {-0.02f, 0.55f, -0.60f}};
    b.tail_radius = 0.011f;
    const Field ears = mirrored(limb_field({{{0.07f, 0.60f, 0.435f}, {0.035f, 0.02f}},
                                            {{0.10f, 0.645f, 0.47f}, {0.058f, 0.012f}},
                                            {{0.125f, 0.675f, 0.52f}, {0.042f, 0.010f}},
                                            {{0.135f, 0.68f, 0.575f}, {0.008f, 0.007f}}},
                                           {0.25f, -0.75f, 0.6f}));
    const Field jowls = mirrored(egg_field({0.065f, 0.45f, 0.46f}, {0.05f, 0.07f, 0.085f}));
    b.more =
        join({ears, jowls, cylinder_field({0, 0.46f, 0.645f}, {0, 0.455f, 0.68f}, 0.061f, 0.012f)}, 0.01f);
    b.eyes = {{0.086f, 0.555f, 0.545f, 0.012f}};
    // The cell sets more than the fineness of the mesh: the large parts melt together over 3.2
    // cells, here about 0.029, so a coarser value also rounds off the folds between them.
    b.cell = 0.009f;
    b.skin = [](const Spot& s) {
        const Vec3 p = s.position;
        // The edges stand in falling order, so mud is full below 0.1 and gone above 0.36. The
        // noise lifts the height before the test: at y 0.05 with noise 0.5 the value is 0.2, which
        // gives about 0.67 of mud.
        const float mud = smoothstep(0.36f, 0.1f, p.y + 0.3f * layers(p * 7.0f, 2, 2721));
        Vec3 color = lerp(Vec3(0.55f, 0.31f, 0.25f), Vec3(0.22f, 0.14f, 0.085f), mud);
        color = lerp(color, Vec3(0.42f, 0.17f, 0.14f),  // where skin shows: ears, snout
                     p.z > 0.64f || p.y > 0.655f ? 0.8f : 0.25f * layers(p * 14.0f, 2, 2722));
        if (p.y < 0.035f) color = {0.07f, 0.055f, 0.045f};
        if (near(p, {0.022f, 0.458f, 0.682f}, 0.0145f)) color = Vec3(0.02f, 0.008f, 0.007f);
        // The mouth is a slanted line, not a level one: its middle lies at y 0.423 at z 0.50 and
        // falls to 0.399 at z 0.66. It darkens the colour below it instead of replacing it, so mud
        // still shows through.
        if (p.z > 0.50f && p.z < 0.66f && std::abs(p.y - 0.405f - 0.15f * (0.62f - p.z)) < 0.005f)
            color *= 0.3f;  // the mouth
        return hair(s, color, 0.75f);
    };
    return b;
}

// The four strikes belong to the hind and front foot at +x, then the hind and front foot at -x.
// Walking spaces them evenly; running sets both hind feet down at 0 and 0.12 and both front feet
// at 0.42 and 0.54. The neck goes down 78 degrees to graze, and 1.45 is the height at which the
// animal is shown.
const Asset cow_file("assets/custom/bichos/vaca.glb", [] {
    return living(cow(), {0.9f, 1.0f, 0.62f, 0.10f, {0, 0.25f, 0.5f, 0.75f}, 0.008f, 1},
                  {4.5f, 0.48f, 0.27f, 0.2f, {0, 0.42f, 0.12f, 0.54f}, 0.035f, 4}, 78, 1.45f);
});
const Asset pig_file("assets/custom/bichos/porco.glb", [] {
    return living(pig(), {0.9f, 0.5f, 0.6f, 0.05f, {0, 0.25f, 0.5f, 0.75f}, 0.005f, 1.4f},
                  {4.5f, 0.27f, 0.25f, 0.09f, {0, 0.42f, 0.12f, 0.54f}, 0.02f, 5}, 46, 0.78f);
});

// It has no bones or clips. It is stretched to its final box only after it has been dressed, so
// the limits in the skin refer to the shape as drawn here, not to the finished size.
const Asset capybara(prop("sf/capivara"), [] {
    Beast b;
    b.name = "capivara";
    b.body = {{{0, 0.36f, -0.46f}, {0.08f, 0.09f}},
              {{0, 0.35f, -0.38f}, {0.16f, 0.16f}},
              {{0, 0.34f, -0.15f}, {0.20f, 0.20f}},
              {{0, 0.35f, 0.10f}, {0.185f, 0.195f}},
              {{0, 0.37f, 0.24f}, {0.12f, 0.15f}}};
    b.neck = {{{0, 0.38f, 0.14f}, {0.13f, 0.15f}},
              {{0, 0.44f, 0.26f}, {0.11f, 0.12f}},
              {{0, 0.48f, 0.33f}, {0.095f, 0.105f}}};
    b.head = {{{0, 0.495f, 0.29f}, {0.088f, 0.092f}},
              {{0, 0.51f, 0.37f}, {0.084f, 0.092f}, 2.5f},
              {{0, 0.495f, 0.47f}, {0.072f, 0.092f}, 3},
              {{0, 0.48f, 0.56f}, {0.066f, 0.088f}, 3.4f},
              {{0, 0.475f, 0.60f}, {0.056f, 0.076f}, 3.4f}};
    b.front = {{0.10f, 0.28f, 0.16f}, {0.10f, 0.13f, 0.17f}, {0.10f, 0, 0.16f}, {0.06f, 0.034f, 0.03f}};
    b.hind = {{0.11f, 0.28f, -0.28f}, {0.115f, 0.14f, -0.34f}, {0.115f, 0, -0.28f}, {0.09f, 0.04f, 0.032f}};
    b.tail = {{0, 0.36f, -0.50f}, {0, 0.35f, -0.51f}};
    b.more = mirrored(join(egg_field({0.066f, 0.602f, 0.315f}, {0.016f, 0.026f, 0.018f}),
                           egg_field({0.07f, 0.555f, 0.415f}, {0.016f, 0.018f, 0.026f}), 0.004f));  // brows
    b.eyes = {{0.080f, 0.548f, 0.425f, 0.012f}};
    b.cell = 0.008f, b.triangles = 4200;
    b.skin = [](const Spot& s) {
        const Vec3 p = s.position;
        // The noise is sampled far more coarsely along z, so its grains are about 9 mm across and
        // 38 mm long and read as strands that run along the body.
        const float bristles = layers(p * Vec3(110, 110, 26), 2, 2724), back = smoothstep(0.22f, 0.5f, p.y);
        Vec3 color =
            lerp(Vec3(0.20f, 0.125f, 0.065f), Vec3(0.135f, 0.07f, 0.032f), back) * (0.45f + 1.1f * bristles);
        // The darkening starts from nothing at z 0.47, the same place as the test, so no seam
        // shows there; from z 0.6 on it is 80 percent.
        if (p.z > 0.47f)
            color = lerp(color, Vec3(0.05f, 0.032f, 0.022f), smoothstep(0.47f, 0.6f, p.z) * 0.8f);
        if (p.y < 0.03f) color = Vec3(0.03f, 0.022f, 0.018f);
        if (near(p, {0.026f, 0.525f, 0.655f}, 0.013f) ||
            (p.z > 0.56f && std::abs(p.y - 0.445f) < 0.0045f))  // nostrils, mouth
            color = Vec3(0.006f);
        Paint out = hair(s, color);
        // The same noise drives colour and height, so the bright strands are also the raised ones.
        out.height = 0.004f * bristles;
        return out;
    };
    return still(b, {0.45f, 0.6f, 1.1f});
});

Beast cat() {
    Beast b;
    b.name = "gato";
    b.body = {{{0, 0.195f, -0.135f}, {0.032f, 0.038f}},
              {{0, 0.192f, -0.10f}, {0.052f, 0.057f}},
              {{0, 0.186f, 0}, {0.053f, 0.056f}},
              {{0, 0.19f, 0.075f}, {0.046f, 0.052f}},
              {{0, 0.195f, 0.11f}, {0.032f, 0.042f}}};
    b.neck = {{{0, 0.205f, 0.085f}, {0.036f, 0.04f}}, {{0, 0.235f, 0.13f}, {0.034f, 0.035f}}};
    b.head = {{{0, 0.25f, 0.12f}, {0.038f, 0.038f}},
              {{0, 0.252f, 0.15f}, {0.047f, 0.041f}},
              {{0, 0.242f, 0.18f}, {0.032f, 0.028f}},
              {{0, 0.236f, 0.195f}, {0.020f, 0.016f}}};
    b.front = {
        {0.028f, 0.16f, 0.085f}, {0.029f, 0.08f, 0.078f}, {0.029f, 0, 0.085f}, {0.024f, 0.0115f, 0.0115f}};
    b.hind = {
        {0.031f, 0.16f, -0.095f}, {0.032f, 0.075f, -0.13f}, {0.032f, 0, -0.105f}, {0.034f, 0.0125f, 0.0115f}};
    // It carries its tail to one side.
    b.tail = {
        {0, 0.215f, -0.15f}, {0.03f, 0.215f, -0.20f}, {0.08f, 0.23f, -0.232f}, {0.128f, 0.262f, -0.222f}};
    b.tail_radius = 0.011f;
    b.more = mirrored(limb_field({{{0.024f, 0.269f, 0.14f}, {0.019f, 0.007f}},
                                  {{0.029f, 0.286f, 0.138f}, {0.011f, 0.005f}},
                                  {{0.033f, 0.300f, 0.137f}, {0.002f, 0.002f}}}));
    b.eyes = {{0.0205f, 0.2565f, 0.1815f, 0.0085f}};
    b.iris = {0.16f, 0.22f, 0.03f};
    // Blends shrink with the cell, to about 0.013 between the large parts. The lower legs are only
    // about 0.012 in radius, so the wide blends of a larger animal would swallow them.
    b.cell = 0.004f, b.triangles = 2600;
    b.skin = [](const Spot& s) {
        const Vec3 p = s.position;
        // Stripes follow whatever this value is. On the trunk it is z, so they ring the body; on
        // the head it is x, so they run lengthwise.
        const float along = p.z > 0.11f ? p.x * 1.6f : p.z;  // down the forehead
        // The distance to the nearest whole number goes from 0 to 0.5 and back, so a stripe
        // returns every 1/26 m, about 38 mm, and every 24 mm across the head. At z 0.0192 the
        // product is 0.5, the middle between two whole numbers. The two noises then make the edges
        // ragged.
        const float stripe = band(std::abs(along * 26 - std::round(along * 26)) +
                                      0.3f * layers(p * 12.0f, 2, 2733) + 0.2f * layers(p * 30.0f, 2, 2731),
                                  0.34f, 1, 0.12f);
        Vec3 color = lerp(Vec3(0.36f, 0.17f, 0.06f), Vec3(0.15f, 0.055f, 0.016f), stripe);
        const bool muzzle = p.z > 0.183f && p.y < 0.243f,
                   bib = p.y < 0.2f && p.z > 0.08f && std::abs(p.x) < 0.018f;
        if (p.y < 0.022f || muzzle || bib) color = {0.55f, 0.49f, 0.41f};
        if (near(p, {0, 0.2445f, 0.2115f}, 0.0055f)) color = {0.35f, 0.10f, 0.09f};
        return hair(s, color);
    };
    return b;
}
const Asset cat_file(prop("sf/gato"), [] {
    return roaming(cat(), {0.9f, 0.32f, 0.6f, 0.03f, {0, 0.25f, 0.5f, 0.75f}, 0.003f, 1},
                   {4.5f, 0.16f, 0.25f, 0.04f, {0, 0.42f, 0.12f, 0.54f}, 0.012f, 6}, 40, 0.3f);
});

}  // namespace
}  // namespace standin
