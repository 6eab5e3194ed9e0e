// The animals of pens and river banks.
#include "standin/animals/kit/beast.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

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
    b.head = {{{0, 1.33f, 0.92f}, {0.10f, 0.11f}},
              {{0, 1.30f, 1.02f}, {0.115f, 0.125f}},
              {{0, 1.20f, 1.16f}, {0.085f, 0.095f}},
              {{0, 1.10f, 1.28f}, {0.078f, 0.08f}},
              {{0, 1.07f, 1.32f}, {0.06f, 0.06f}}};
    b.front = {{0.17f, 0.86f, 0.42f}, {0.165f, 0.44f, 0.43f}, {0.165f, 0, 0.40f}, {0.115f, 0.058f, 0.05f}};
    b.hind = {{0.17f, 0.90f, -0.58f}, {0.17f, 0.50f, -0.72f}, {0.17f, 0, -0.64f}, {0.15f, 0.062f, 0.052f}};
    b.tail = {{0, 1.18f, -0.88f}, {0, 0.95f, -0.97f}, {0, 0.62f, -0.97f}};
    b.tail_radius = 0.02f, b.tuft = 0.11f;
    const Field sides =
        mirrored(join({egg_field({0.20f, 1.36f, 0.92f}, {0.10f, 0.04f, 0.035f}),
                       capsule_field({0.07f, 1.41f, 0.94f}, {0.14f, 1.50f, 0.96f}, 0.024f, 0.010f)},
                      0.01f));
    b.more = join(sides, egg_field({0, 0.60f, -0.42f}, {0.13f, 0.12f, 0.16f}), 0.02f);
    b.skin = [](const Spot& s) {
        const Vec3 p = s.position;
        const float blot = layers(p * 2.3f + Vec3(3, 0, 1), 2, 2711);
        Vec3 color = blot > 0.5f ? Vec3(0.035f, 0.026f, 0.02f) : Vec3(0.55f, 0.51f, 0.45f);
        if (p.y < 0.07f || (p.y > 1.42f && std::abs(p.x) < 0.17f))
            color = {0.1f, 0.085f, 0.07f};  // hooves, horns
        if (near(p, {0.02f, 1.07f, 1.31f}, 0.095f) || near(p, {0, 0.57f, -0.42f}, 0.13f))
            color = {0.42f, 0.22f, 0.18f};
        if (near(p, {0.10f, 1.29f, 1.05f}, 0.022f)) color = Vec3(0.006f);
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
    b.head = {{{0, 0.53f, 0.43f}, {0.11f, 0.125f}},
              {{0, 0.51f, 0.53f}, {0.10f, 0.105f}},
              {{0, 0.45f, 0.63f}, {0.06f, 0.062f}},
              {{0, 0.43f, 0.70f}, {0.048f, 0.048f}},
              {{0, 0.43f, 0.725f}, {0.05f, 0.05f}}};
    b.front = {{0.11f, 0.36f, 0.24f}, {0.11f, 0.17f, 0.25f}, {0.11f, 0, 0.235f}, {0.08f, 0.042f, 0.034f}};
    b.hind = {{0.11f, 0.38f, -0.32f}, {0.115f, 0.19f, -0.38f}, {0.115f, 0, -0.34f}, {0.10f, 0.044f, 0.035f}};
    b.tail = {{0, 0.54f, -0.50f}, {0.03f, 0.57f, -0.55f}, {0.01f, 0.52f, -0.58f}, {-0.02f, 0.55f, -0.60f}};
    b.tail_radius = 0.011f;
    b.more = mirrored(egg_field({0.085f, 0.645f, 0.47f}, {0.05f, 0.075f, 0.016f}));
    b.cell = 0.009f;
    b.skin = [](const Spot& s) {
        const Vec3 p = s.position;
        Vec3 color = lerp(Vec3(0.52f, 0.29f, 0.22f), Vec3(0.3f, 0.2f, 0.13f),
                          smoothstep(0.34f, 0.1f, p.y + 0.2f * layers(p * 7.0f, 2, 2721)));
        if (p.y < 0.035f) color = {0.07f, 0.055f, 0.045f};
        if (near(p, {0.018f, 0.435f, 0.735f}, 0.013f) || near(p, {0.078f, 0.555f, 0.56f}, 0.013f))
            color = Vec3(0.01f);
        return hair(s, color, 0.75f);
    };
    return b;
}

const Asset cow_file("assets/custom/bichos/vaca.glb", [] {
    return living(cow(), {0.9f, 1.25f, 0.64f, 0.11f, {0, 0.25f, 0.5f, 0.75f}, 0.008f, 1},
                  {4.5f, 0.52f, 0.34f, 0.2f, {0, 0.42f, 0.12f, 0.54f}, 0.035f, 4}, 78);
});
const Asset pig_file("assets/custom/bichos/porco.glb", [] {
    return living(pig(), {0.9f, 0.62f, 0.6f, 0.05f, {0, 0.25f, 0.5f, 0.75f}, 0.005f, 1.4f},
                  {4.5f, 0.3f, 0.28f, 0.09f, {0, 0.42f, 0.12f, 0.54f}, 0.02f, 5}, 46);
});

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
    b.head = {{{0, 0.49f, 0.31f}, {0.085f, 0.09f}},
              {{0, 0.49f, 0.42f}, {0.088f, 0.088f}},
              {{0, 0.47f, 0.53f}, {0.075f, 0.078f}},
              {{0, 0.46f, 0.59f}, {0.06f, 0.066f}}};
    b.front = {{0.10f, 0.28f, 0.16f}, {0.10f, 0.13f, 0.17f}, {0.10f, 0, 0.16f}, {0.06f, 0.034f, 0.03f}};
    b.hind = {{0.11f, 0.28f, -0.28f}, {0.115f, 0.14f, -0.34f}, {0.115f, 0, -0.28f}, {0.09f, 0.04f, 0.032f}};
    b.tail = {{0, 0.36f, -0.50f}, {0, 0.35f, -0.51f}};
    b.more = mirrored(egg_field({0.062f, 0.578f, 0.35f}, {0.018f, 0.026f, 0.012f}));
    b.cell = 0.009f;
    b.skin = [](const Spot& s) {
        Vec3 color =
            lerp(Vec3(0.2f, 0.11f, 0.05f), Vec3(0.13f, 0.085f, 0.05f), smoothstep(0.3f, 0.1f, s.position.y));
        if (near(s.position, {0.075f, 0.52f, 0.44f}, 0.013f) ||
            near(s.position, {0.02f, 0.475f, 0.645f}, 0.011f))
            color = Vec3(0.008f);
        return hair(s, color);
    };
    return still(b, {0.45f, 0.6f, 1.1f});
});

const Asset cat(prop("sf/gato"), [] {
    Beast b;
    b.name = "gato";
    b.body = {{{0, 0.185f, -0.15f}, {0.03f, 0.035f}},
              {{0, 0.185f, -0.11f}, {0.052f, 0.056f}},
              {{0, 0.18f, 0}, {0.055f, 0.058f}},
              {{0, 0.185f, 0.08f}, {0.048f, 0.052f}},
              {{0, 0.19f, 0.12f}, {0.03f, 0.04f}}};
    b.neck = {{{0, 0.195f, 0.09f}, {0.036f, 0.04f}}, {{0, 0.225f, 0.135f}, {0.034f, 0.035f}}};
    b.head = {{{0, 0.24f, 0.13f}, {0.036f, 0.036f}},
              {{0, 0.243f, 0.16f}, {0.042f, 0.038f}},
              {{0, 0.232f, 0.195f}, {0.022f, 0.02f}},
              {{0, 0.23f, 0.205f}, {0.012f, 0.011f}}};
    b.front = {{0.03f, 0.15f, 0.085f}, {0.03f, 0.075f, 0.08f}, {0.03f, 0, 0.085f}, {0.025f, 0.014f, 0.014f}};
    b.hind = {
        {0.033f, 0.15f, -0.09f}, {0.034f, 0.07f, -0.125f}, {0.034f, 0, -0.10f}, {0.036f, 0.016f, 0.014f}};
    b.tail = {{0, 0.205f, -0.15f}, {0, 0.215f, -0.19f}, {0, 0.25f, -0.215f}, {0, 0.285f, -0.215f}};
    b.tail_radius = 0.011f;
    b.more = mirrored(limb_field(
        {{{0.024f, 0.265f, 0.15f}, {0.016f, 0.007f}}, {{0.028f, 0.298f, 0.147f}, {0.002f, 0.002f}}}));
    b.cell = 0.004f, b.triangles = 2600;
    b.skin = [](const Spot& s) {
        const Vec3 p = s.position;
        const float stripe = band(
            std::abs(p.z * 24 - std::round(p.z * 24)) + 0.16f * layers(p * 30.0f, 2, 2731), 0.28f, 1, 0.12f);
        Vec3 color = lerp(Vec3(0.42f, 0.2f, 0.07f), Vec3(0.2f, 0.08f, 0.025f), stripe);
        if (p.y < 0.02f || (p.y < 0.16f && std::abs(p.x) < 0.02f)) color = {0.5f, 0.44f, 0.36f};
        if (near(p, {0.019f, 0.247f, 0.196f}, 0.007f)) color = {0.1f, 0.22f, 0.03f};
        if (near(p, {0, 0.234f, 0.216f}, 0.006f)) color = {0.4f, 0.12f, 0.1f};
        return hair(s, color);
    };
    return still(b, {0.2f, 0.3f, 0.45f});
});

}  // namespace
}  // namespace standin
