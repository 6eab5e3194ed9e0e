// The bear of the caves, the dog that sits before lone houses, and the lion of stone.
#include "engine/base/exact.h"
#include "standin/animals/kit/beast.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// A tooth or a claw, from its root to its point.
Solid fang(Vec3 root, Vec3 point, float thick, Vec3 bends = {}) {
    // The middle point lies 55 percent of the way to the tip and is then shifted by bends, so a
    // claw can arch upward while a tooth, with the default of zero, stays straight.
    const std::vector<Vec3> way = curve({root, lerp(root, point, 0.55f) + bends, point}, 2);
    std::vector<Vec2> thin;
    // The width falls with the square of the way along: 1.03 at the root, about 0.79 halfway and
    // 0.06 at the tip. The tooth thus stays stout for long, and its last ring does not shrink to a
    // single point. The curve must yield at least two points, or the divisor is zero.
    for (size_t i = 0; i < way.size(); ++i)
        thin.push_back(Vec2(1.03f - 0.97f * float(i * i) / float((way.size() - 1) * (way.size() - 1))));
    const Vec3 along = normalise(point - root);
    // The reference direction must not run parallel to the tooth, so one that is steep in y takes
    // z in its place.
    return sweep(circle({}, thick, 6), way, std::abs(along.y) > 0.7f ? Vec3(0, 0, 1) : Vec3(0, 1, 0), false,
                 thin);
}

// Its mouth stands open.
Beast bear() {
    Beast b;
    b.name = "urso";
    // Body, neck and head overlap along z so that no gap opens between them: the body ends at 0.78
    // while the neck starts at 0.50, and the neck ends at 1.00 while the head starts at 0.98.
    b.body = {{{0, 0.92f, -1.02f}, {0.14f, 0.16f}}, {{0, 0.93f, -0.90f}, {0.34f, 0.33f}},
              {{0, 0.92f, -0.60f}, {0.46f, 0.45f}}, {{0, 0.90f, -0.15f}, {0.49f, 0.48f}},
              {{0, 0.98f, 0.28f}, {0.46f, 0.50f}},  {{0, 1.02f, 0.58f}, {0.37f, 0.44f}},
              {{0, 1.00f, 0.78f}, {0.22f, 0.30f}}};
    b.neck = {{{0, 1.04f, 0.50f}, {0.32f, 0.37f}},
              {{0, 1.12f, 0.80f}, {0.27f, 0.30f}},
              {{0, 1.20f, 1.00f}, {0.225f, 0.24f}}};
    b.head = {{{0, 1.24f, 0.98f}, {0.20f, 0.20f}},
              {{0, 1.24f, 1.14f}, {0.205f, 0.20f}},
              {{0, 1.205f, 1.27f}, {0.135f, 0.115f}},
              {{0, 1.185f, 1.39f}, {0.105f, 0.078f}},
              {{0, 1.18f, 1.455f}, {0.085f, 0.062f}}};
    b.front = {{0.29f, 0.80f, 0.48f}, {0.30f, 0.42f, 0.44f}, {0.29f, 0, 0.47f}, {0.25f, 0.145f, 0.135f}};
    b.hind = {{0.28f, 0.78f, -0.66f}, {0.30f, 0.40f, -0.76f}, {0.29f, 0, -0.66f}, {0.29f, 0.15f, 0.135f}};
    b.tail = {{0, 1.06f, -1.06f}, {0, 0.98f, -1.13f}};
    b.tail_radius = 0.06f;
    // The lower jaw is a limb of its own. At the back its top, 1.11 + 0.09 = 1.20, reaches into
    // the skull; near z = 1.40 it is only about 1.02, while the muzzle's underside is near 1.11,
    // which leaves the gap of the mouth.
    const Field jaw = limb_field({{{0, 1.11f, 1.12f}, {0.12f, 0.09f}},
                                  {{0, 1.045f, 1.27f}, {0.092f, 0.052f}},
                                  {{0, 0.985f, 1.40f}, {0.068f, 0.036f}}});
    const Field sides = mirrored(join(egg_field({0.165f, 1.42f, 1.04f}, {0.065f, 0.07f, 0.032f}),
                                      egg_field({0.085f, 1.345f, 1.215f}, {0.062f, 0.026f, 0.05f}), 0.01f));
    const Field hump = egg_field({0, 1.34f, 0.34f}, {0.30f, 0.20f, 0.32f});  // over its shoulders
    b.more = join({hump, sides, jaw}, 0.02f);
    b.shag = 0.03f;
    b.eyes = {{0.098f, 1.292f, 1.272f, 0.017f}};
    b.iris = {0.10f, 0.035f, 0.008f};
    // Unlike the eyes, which are listed for the left alone, teeth and claws are added here for
    // both sides.
    for (int side : {-1, 1}) {
        const auto x = float(side);
        // The upper fang comes down to 1.05 and the lower one rises to 1.08, so they overlap in
        // height. The lower stands about 2.5 cm further back, which lets them pass each other.
        b.ivory.add(fang({x * 0.056f, 1.135f, 1.42f}, {x * 0.052f, 1.05f, 1.43f}, 0.013f))
            .add(fang({x * 0.046f, 1.0f, 1.395f}, {x * 0.046f, 1.08f, 1.405f}, 0.011f));
        for (int i = 0; i < 3; ++i) {
            const float in = x * (0.012f + 0.012f * float(i));
            b.ivory
                .add(fang({in, 1.125f, 1.475f - 0.006f * float(i)}, {in, 1.09f, 1.475f - 0.006f * float(i)},
                          0.007f))
                .add(fang({x * 0.075f, 1.125f, 1.28f + 0.04f * float(i)},
                          {x * 0.075f, 1.09f, 1.28f + 0.04f * float(i)}, 0.010f));
        }
        // Four claws at x = 0.205, 0.261, 0.317 and 0.373 straddle the paw, whose middle is at
        // 0.29. The outer two sit 3 cm further back to follow its round front, and the tips end 8
        // mm above the ground.
        for (int i = 0; i < 4; ++i) {
            const float at = x * (0.205f + 0.056f * float(i)), out = i == 0 || i == 3 ? -0.03f : 0.0f;
            b.ivory.add(fang({at, 0.075f, 0.625f + out}, {at, 0.008f, 0.745f + out}, 0.015f, {0, 0.018f, 0}))
                .add(fang({at, 0.065f, -0.475f + out}, {at, 0.008f, -0.395f + out}, 0.013f, {0, 0.012f, 0}));
        }
    }
    b.cell = 0.02f, b.triangles = 6000, b.image = 1024;
    b.skin = [](const Spot& s) {
        const Vec3 p = s.position;
        // The noise runs about four times finer across x than along y and z, which draws it out
        // into strands. The edges for low are given from high to low, so it grows from 0 at 0.75 m
        // to 1 at 0.15 m and darkens the legs.
        const float tips = layers(p * Vec3(90, 22, 22), 3, 2741), low = smoothstep(0.75f, 0.15f, p.y);
        Vec3 color = lerp(Vec3(0.026f, 0.013f, 0.007f), Vec3(0.075f, 0.038f, 0.017f), tips);
        color = lerp(color, Vec3(0.14f, 0.095f, 0.055f) * (0.4f + tips),  // grizzled over the shoulders
                     0.5f * smoothstep(1.25f, 1.5f, p.y) * smoothstep(1.0f, 0.6f, p.z));
        color = lerp(color, Vec3(0.014f, 0.009f, 0.006f), 0.75f * low);
        if (p.z > 1.2f) color = lerp(color, Vec3(0.11f, 0.066f, 0.036f), smoothstep(1.24f, 1.36f, p.z));
        // This shade surrounds the eye set in b.eyes, so the two positions have to be moved
        // together.
        if (near(p, {0.10f, 1.29f, 1.26f}, 0.045f)) color *= 0.3f;
        // Inside the mouth the roof faces down and the floor faces up. The sloping line tells them
        // apart: at z = 1.2 it lies at y = 1.113, and a surface counts if it faces down above that
        // or up below it. The underside of the jaw faces down below the line and so keeps its fur.
        const bool nose = near(p, {0, 1.215f, 1.525f}, 0.046f),
                   palate = p.z > 1.17f && p.y < 1.15f && p.y > 0.98f && std::abs(p.x) < 0.078f &&
                            std::abs(s.normal.y) > 0.35f &&
                            (s.normal.y < 0) == (p.y > 1.155f - 0.07f * (p.z - 0.6f));
        Paint out = hair(s, color, 0.9f);
        out.height = 0.006f * tips;
        // Nose and palate are set after hair, since its strands and relief would otherwise show on
        // wet skin.
        if (nose) out.color = Vec3(0.008f), out.roughness = 0.25f, out.height = 0;
        if (palate) out.color = Vec3(0.13f, 0.018f, 0.016f), out.roughness = 0.3f, out.height = 0;
        return out;
    };
    return b;
}

const Asset bear_file("assets/custom/bichos/urso.glb", [] {
    // The walk covers 0.9 * 1.05 = 0.945 m a cycle, its feet striking a quarter apart. In the run
    // the hind feet stand from 0 to 0.39 and the front ones from 0.42 to 0.81, so the bear is off
    // the ground twice a cycle, the longer time from 0.81 to 1.
    return hunting(bear(), {0.9f, 1.05f, 0.64f, 0.10f, {0, 0.25f, 0.5f, 0.75f}, 0.018f, 1.6f},
                   {4.5f, 0.52f, 0.27f, 0.24f, {0, 0.42f, 0.12f, 0.54f}, 0.05f, 6}, 52, 1.55f);
});

// The rings themselves hold the sitting pose: the body climbs from 0.07 m at the rump to 0.25 m at
// the chest, and the hind feet lie forward of the hips. No gait is given.
Beast dog() {
    Beast b;
    b.name = "cachorro";
    b.body = {{{0, 0.070f, -0.130f}, {0.045f, 0.050f}},
              {{0, 0.095f, -0.100f}, {0.068f, 0.075f}},
              {{0, 0.155f, -0.045f}, {0.064f, 0.070f}},
              {{0, 0.215f, 0.005f}, {0.056f, 0.064f}},
              {{0, 0.250f, 0.035f}, {0.044f, 0.050f}}};
    b.neck = {{{0, 0.240f, 0.025f}, {0.042f, 0.046f}}, {{0, 0.305f, 0.052f}, {0.033f, 0.036f}}};
    b.head = {{{0, 0.335f, 0.045f}, {0.036f, 0.036f}},
              {{0, 0.340f, 0.080f}, {0.040f, 0.037f}},
              {{0, 0.322f, 0.118f}, {0.023f, 0.021f}},
              {{0, 0.316f, 0.150f}, {0.017f, 0.015f}}};
    b.front = {
        {0.036f, 0.200f, 0.040f}, {0.036f, 0.100f, 0.046f}, {0.036f, 0, 0.050f}, {0.024f, 0.014f, 0.015f}};
    b.hind = {
        {0.054f, 0.085f, -0.070f}, {0.062f, 0.035f, -0.085f}, {0.064f, 0, -0.020f}, {0.030f, 0.02f, 0.016f}};
    b.tail = {{0, 0.050f, -0.165f}, {0.02f, 0.016f, -0.225f}, {0.07f, 0.014f, -0.270f}};
    b.tail_radius = 0.012f;
    b.more =
        mirrored(join(egg_field({0.058f, 0.070f, -0.045f}, {0.030f, 0.058f, 0.070f}),  // the folded thigh
                      egg_field({0.042f, 0.335f, 0.055f}, {0.009f, 0.032f, 0.018f}), 0.004f));
    b.eyes = {{0.0205f, 0.3475f, 0.1075f, 0.0065f}};
    // The ears are only 18 mm thick, too little for the default cell of 14 mm to shape well.
    b.cell = 0.0045f, b.triangles = 3000;
    b.skin = [](const Spot& s) {
        const Vec3 p = s.position;
        const float blot = layers(p * 11.0f + Vec3(1, 4, 0), 2, 2751);
        Vec3 color = lerp(Vec3(0.42f, 0.25f, 0.11f), Vec3(0.3f, 0.16f, 0.065f), blot);
        // Half the width of the pale bib, with a ragged edge. Where the noise gives 0.5 it is 21
        // mm, and above y = 0.27 it shrinks by 1.6 mm for each millimetre of height, closing near
        // 0.283.
        const float wide = 0.010f + 0.022f * layers(p * 60.0f, 2, 2752) - 1.6f * std::max(p.y - 0.27f, 0.0f);
        const bool chest = p.z > 0.02f && std::abs(p.x) < wide && p.y > 0.1f;
        if (chest || p.y < 0.022f || (p.z > 0.12f && p.y < 0.312f)) color = {0.62f, 0.54f, 0.43f};
        if (near(p, {0.045f, 0.33f, 0.055f}, 0.03f)) color *= 0.55f;
        if (near(p, {0, 0.322f, 0.168f}, 0.010f)) color = Vec3(0.008f);
        return hair(s, color);
    };
    return b;
}
const Asset dog_file(prop("sf/cachorro"), [] { return sitting(dog()); });

// On its plinth, which ends at height 0.
const Asset stone_lion(prop("pacote2/leao"), [] {
    Beast b;
    b.name = "leao";
    b.body = {{{0, 1.08f, -1.02f}, {0.10f, 0.14f}}, {{0, 1.08f, -0.90f}, {0.25f, 0.28f}},
              {{0, 1.06f, -0.55f}, {0.28f, 0.31f}}, {{0, 1.06f, -0.05f}, {0.27f, 0.30f}},
              {{0, 1.12f, 0.40f}, {0.33f, 0.39f}},  {{0, 1.16f, 0.70f}, {0.24f, 0.32f}}};
    b.neck = {{{0, 1.22f, 0.45f}, {0.38f, 0.44f}},
              {{0, 1.42f, 0.66f}, {0.41f, 0.44f}},
              {{0, 1.55f, 0.80f}, {0.36f, 0.39f}}};
    b.head = {{{0, 1.58f, 0.88f}, {0.22f, 0.24f}},
              {{0, 1.58f, 1.06f}, {0.20f, 0.21f}},
              {{0, 1.50f, 1.20f}, {0.165f, 0.155f}},
              {{0, 1.47f, 1.29f}, {0.14f, 0.125f}}};
    b.front = {{0.22f, 0.95f, 0.50f}, {0.22f, 0.45f, 0.52f}, {0.22f, 0, 0.62f}, {0.17f, 0.105f, 0.125f}};
    b.hind = {{0.20f, 0.98f, -0.72f}, {0.22f, 0.46f, -0.92f}, {0.22f, 0, -0.74f}, {0.20f, 0.10f, 0.12f}};
    b.tail = {{0, 1.16f, -1.10f}, {0, 0.75f, -1.32f}, {0, 0.30f, -1.26f}};
    b.tail_radius = 0.045f, b.tuft = 0.14f;
    const Field plinth = join(box_field({0, -0.33f, 0}, {1.0f, 0.54f, 2.9f}, 0.02f),
                              join(box_field({0, -0.03f, 0}, {1.14f, 0.10f, 3.06f}, 0.02f),
                                   box_field({0, -0.62f, 0}, {1.2f, 0.12f, 3.12f}, 0.02f)));
    // Locks that run back from its face.
    const Field mane = raised(
        join({egg_field({0, 1.56f, 0.80f}, {0.40f, 0.42f, 0.24f}),
              egg_field({0, 1.28f, 0.72f}, {0.33f, 0.40f, 0.30f}),
              egg_field({0, 1.42f, 0.46f}, {0.34f, 0.36f, 0.30f})},
             0.08f),
        [](Vec3 p) {
            // The angle is measured from straight up, so its jump from pi to -pi falls below the
            // head. The factor 11 is whole so that the locks meet there; 11.3 would leave a seam.
            // The z term twists them as they run back.
            const double round = exact::atan2(double(p.x), double(p.y - 1.45f));
            const double lock = exact::sin(round * 11 + 5 * double(p.z));
            return 0.05f * float(std::abs(lock)) - 0.02f;
        },
        0.05f);
    const Field nose =
        limb_field({{{0, 1.67f, 1.10f}, {0.07f, 0.06f}, 3}, {{0, 1.56f, 1.36f}, {0.075f, 0.05f}, 3}});
    b.more =
        join({plinth, mane, nose, mirrored(egg_field({0.20f, 1.83f, 0.97f}, {0.07f, 0.08f, 0.045f}))}, 0.02f);
    b.cell = 0.026f, b.triangles = 7000, b.image = 1024;
    b.skin = [](const Spot& s) {
        const Vec3 p = s.position;
        const float stain = layers(p * Vec3(5, 1.4f, 5), 3, 2761), grain = layers(p * 90.0f, 2, 2762);
        // Outside the mane the value is 0.5, which makes the brightness factor below exactly 1 and
        // the relief even.
        const float mane =
            p.y > 0.8f && p.z > 0.2f && p.z < 0.98f ? layers(p * Vec3(16, 5, 16), 2, 2763) : 0.5f;
        Paint out;
        out.color =
            lerp(Vec3(0.30f, 0.285f, 0.25f), Vec3(0.16f, 0.155f, 0.135f), stain) * (0.8f + 0.3f * grain);
        out.color *= (0.55f + 0.45f * s.open) * (0.75f + 0.5f * mane);
        // The statue has no eye balls, so dark stone stands in for them.
        if (near(p, {0.105f, 1.64f, 1.215f}, 0.035f)) out.color *= 0.45f;
        out.roughness = 0.9f;
        out.height = 0.03f * mane + 0.0015f * grain;
        return out;
    };
    return still(b, {1.5f, 2.6f, 3.4f});
});

}  // namespace
}  // namespace standin
