/*
 * Adds heads and what is worn on them to a standing body, in the body's own metres: y is height,
 * the face looks toward +z, and mirrored gives both sides from one. Every function builds distance
 * fields, combines or trims them, and hands them to body.add with a finish and the part of the
 * body they follow. Pieces that must fit closely grow the figure's skull by a few millimetres, so
 * these offsets decide what lies over what. Finishes come from the Kit, from the caller, or are
 * painted here by position, so moving a shape means moving the numbers in its paint as well.
 */
#include "standin/soldiers/kit/heads.h"

#include "standin/kit/grain.h"
#include "standin/soldiers/kit/shapes.h"

namespace standin {
namespace {

using Follow = Figure::Follow;

}  // namespace

// The skull itself serves as the knitted surface, melted into a ring of cloth round the neck.
void add_balaclava(BodyBuilder& body, const Kit&) {
    Field face = body.figure.skull();
    // The noise changes faster along y than around the head, so the dents are wider than they are
    // high.
    auto dents = [](Vec3 p) { return (layers(p * Vec3(40, 70, 40), 2, 91) - 0.5f) * 0.004f; };
    Field scarf = torus_field({0, 1.520f, -0.006f}, {0, 1, 0.18f}, 0.058f, 0.026f);
    int knitted = body.finish([](const Spot& spot) {
        Vec3 p = spot.position;
        Paint out = cloth_paint(spot, p.x + p.z, p.y, tone::webbing * 0.8f, 12, 0.0035f);
        // Adding part of z keeps the stitches running at the sides of the head, where x hardly
        // changes and the pattern would be drawn out into streaks.
        float v = knit(p.x + p.z * 0.6f, p.y, 0.004f);
        out.color *= 0.75f + 0.4f * v;
        out.height += v * 0.0003f;
        return out;
    });
    // Follows the neck because the scarf is part of the same piece. The dents are only in the copy
    // passed last.
    body.add(Follow::neck, join(face, scarf, 0.012f), knitted, 0.0095f, 560, false, 1.2f,
             raised(join(face, scarf, 0.012f), dents, 0.003f));
}

void add_goggles(BodyBuilder& body, const Kit& kit) {
    Field face = body.figure.skull();
    // A piece of the skull's surface lifted by more, cut out by a box that reaches from z = 0.02
    // forward.
    auto window = [&](float more, float wide, float low, float high) {
        return common(grown(face, more),
                      box_field({0, (low + high) / 2, 0.10f}, {wide, high - low, 0.16f}, 0.016f), 0.006f);
    };
    Field frame = window(0.022f, 0.168f, 1.654f, 1.722f);
    // Smaller than the frame by 10 mm at each side and 8 mm above and below, and 4 mm further out,
    // so the glass shows inside a rubber border.
    Field lens = window(0.026f, 0.148f, 1.662f, 1.714f);
    // Ends at z = 0.08 and so overlaps the frame, which begins at z = 0.02; the two join without a
    // gap.
    Field strap = common(common(grown(face, 0.024f), slab(1.676f, 1.702f, 0.002f), 0.002f),
                         box_field({0, 1.69f, -0.03f}, {0.4f, 0.1f, 0.22f}, 0), 0);
    body.add(Follow::head, join(frame, strap, 0.003f), kit.rubber, 0.0080f, 300, false, 1.2f);
    body.add(Follow::head, lens, kit.glass, 0.0070f, 180, false, 1.4f);
}

// Builds a painted shell with rails, a mount on the brow and a chin strap, all following the head.
void add_helmet(BodyBuilder& body, const Kit& kit) {
    Vec3 c{0, 1.708f, -0.010f};
    Field dome = egg_field(c, {0.1060f, 0.1330f, 0.1280f});
    // A second, wider but lower egg set back by 14 mm fills out the rear of the dome.
    dome = join(dome, egg_field(c + Vec3(0, 0.004f, -0.014f), {0.1070f, 0.1240f, 0.1210f}), 0.01f);
    // The rim rises over the ears and falls toward the neck.
    Field cap = common(dome, half_space({0, 1.716f, 0.06f}, {0, -1, 0.10f}, dome.box().grown(0.1f)), 0.004f);
    Field back = common(dome,
                        common(half_space({0, 1.650f, 0}, {0, -1, 0}, dome.box().grown(0.1f)),
                               half_space({0, 0, -0.052f}, {0, 0.35f, 1}, dome.box().grown(0.1f)), 0.01f),
                        0.004f);
    Field shell = join(cap, back, 0.012f);
    int painted = body.finish([](const Spot& spot) {
        Vec3 p = spot.position;
        Paint out = cloth_paint(spot, p.x, p.z, tone::webbing * 1.5f, 15, 0.0050f);
        // Borrows the cloth's pattern but flattens its relief to 0.3, so it reads as a hard
        // painted surface.
        out.height *= 0.3f;
        // Panels of hook tape on the crown and at the sides.
        Vec2 top{std::abs(p.x), p.z + 0.01f};
        // Positive inside any panel: max joins the crown's, 72 by 140 mm, with the pair at the
        // sides, 44 mm high and 80 mm long. The tone, height and roughness below depend on its
        // sign.
        float panel = std::max(std::min(0.036f - top.x, 0.070f - std::abs(top.y)),
                               std::min({std::abs(p.x) - 0.062f, 0.022f - std::abs(p.y - 1.772f),
                                         0.040f - std::abs(p.z + 0.01f)}));
        if (panel > 0) out.color *= 0.55f, out.height += 0.0007f;
        out.roughness = panel > 0 ? 0.95f : 0.72f;
        // Edges are lightened a little, as paint wears there first.
        out.color += Vec3(0.02f) * smoothstep(0.4f, 0.95f, spot.edge);
        return out;
    });
    body.add(Follow::head, shell, painted, 0.0100f, 620, false, 1.3f);
    Field rail = mirrored(join(tipped(box_field({0.1085f, 1.730f, -0.012f}, {0.012f, 0.022f, 0.120f}, 0.003f),
                                      {0.1085f, 1.730f, -0.012f}, {1, 0, 0}, 6),
                               ball_field({0.109f, 1.722f, 0.050f}, 0.009f)));
    Field shroud = join(tipped(box_field({0, 1.772f, 0.110f}, {0.046f, 0.050f, 0.014f}, 0.004f),
                               {0, 1.772f, 0.110f}, {1, 0, 0}, -24),
                        box_field({0, 1.760f, 0.122f}, {0.026f, 0.020f, 0.016f}, 0.003f));
    body.add(Follow::head, join(rail, shroud), kit.hard, 0.0060f, 250, false, 1.2f);
    // The box is wider than the head, so what it shares with the grown skull is a thin band that
    // closes under the chin and follows the face.
    Field chin = common(
        grown(body.figure.skull(), 0.0045f),
        tipped(box_field({0, 1.645f, 0.012f}, {0.3f, 0.2f, 0.017f}, 0), {0, 1.645f, 0.012f}, {1, 0, 0}, -14),
        0.001f);
    // The slab removes the band's upper part, which would otherwise run over the crown.
    body.add(Follow::head, common(chin, slab(1.55f, 1.705f), 0), kit.rubber, 0.0068f, 130);
}

// Two cups and one microphone, which sits at the +x side only as the boom is not mirrored.
void add_headset(BodyBuilder& body, const Kit& kit) {
    // Hearing protection below the rim, with its microphone.
    Field cups =
        mirrored(join(cylinder_field({0.078f, 1.668f, -0.008f}, {0.112f, 1.668f, -0.008f}, 0.037f, 0.010f),
                      box_field({0.108f, 1.668f, -0.008f}, {0.014f, 0.046f, 0.034f}, 0.006f), 0.004f));
    // The arm starts 33 mm from the axis of a cup with a radius of 37 mm, so its end is hidden
    // inside. The second, thicker capsule is the microphone.
    Field boom = join(capsule_field({0.098f, 1.648f, 0.018f}, {0.066f, 1.622f, 0.088f}, 0.0032f, 0.0032f),
                      capsule_field({0.066f, 1.622f, 0.088f}, {0.050f, 1.620f, 0.098f}, 0.0075f, 0.0075f));
    body.add(Follow::head, join(cups, boom), kit.hard, 0.0072f, 340, false, 1.2f);
}

// A bare face modelled and painted here, not taken from the figure's skull. The paint finds lips,
// brows and beard by fixed coordinates, so changes to the fields below must be carried over to it.
void add_bearded_face(BodyBuilder& body) {
    Field skull = join({egg_field({0, 1.700f, -0.006f}, {0.0765f, 0.1020f, 0.0970f}),
                        egg_field({0, 1.634f, 0.024f}, {0.0570f, 0.0560f, 0.0630f}),
                        capsule_field({0, 1.49f, -0.016f}, {0, 1.62f, -0.004f}, 0.060f, 0.055f)},
                       0.030f);
    Field cheeks = mirrored(egg_field({0.034f, 1.662f, 0.062f}, {0.022f, 0.017f, 0.020f}));
    Field brow =
        mirrored(capsule_field({0.010f, 1.7065f, 0.0870f}, {0.046f, 1.7060f, 0.0660f}, 0.0070f, 0.0060f));
    Field nose = join(capsule_field({0, 1.698f, 0.0880f}, {0, 1.660f, 0.1060f}, 0.0065f, 0.0095f),
                      mirrored(ball_field({0.0105f, 1.6580f, 0.0970f}, 0.0068f)), 0.008f);
    // Two rolls whose edges meet near y = 1.626, where the paint draws the dark line of the mouth.
    Field lips = join(
        capsule_field({-0.013f, 1.6300f, 0.0835f}, {0.013f, 1.6300f, 0.0835f}, 0.0046f, 0.0046f),
        capsule_field({-0.010f, 1.6218f, 0.0830f}, {0.010f, 1.6218f, 0.0830f}, 0.0054f, 0.0054f), 0.004f);
    Field chin = egg_field({0, 1.597f, 0.0700f}, {0.026f, 0.018f, 0.020f});
    Vec3 ear{0.0790f, 1.672f, -0.006f};
    Field ears = mirrored(tipped(egg_field(ear, {0.0075f, 0.0310f, 0.0185f}), ear, {0, 1, 0}, 22));
    // Blends shrink from 30 mm for the skull's parts to 10 mm for the lips. A wide blend this late
    // would melt the small features into the face.
    Field face = join(join(join(skull, cheeks, 0.028f), join(brow, chin), 0.018f), join(nose, ears), 0.012f);
    face = join(face, lips, 0.010f);
    int skin = body.finish([](const Spot& spot) {
        Vec3 p = spot.position;
        // The absolute x paints both halves alike. front is 0 behind z = 0.074 and keeps the
        // mouth's colour off the rest of the head.
        float side = std::abs(p.x), front = smoothstep(0.074f, 0.080f, p.z);
        Paint out = skin_paint(spot, tone::skin * 0.92f);
        out.height *= 2;
        // Redder where the blood is near: the nose, the cheeks, the lips.
        float warm =
            smoothstep(0.030f, 0.0f, glm::distance(p, Vec3(0, 1.660f, 0.105f))) * 0.5f +
            smoothstep(0.026f, 0.0f, glm::distance(Vec3(side, p.y, p.z), Vec3(0.040f, 1.662f, 0.075f))) *
                0.35f;
        out.color *= lerp(Vec3(1), Vec3(1.10f, 0.80f, 0.76f), clamp01(warm));
        // Full within 8 mm of the lips' middle and 18 mm to either side, then fading out. The
        // beard uses 1 - mouth, so no hair grows on the lips.
        float mouth =
            smoothstep(0.0105f, 0.0080f, std::abs(p.y - 1.626f)) * smoothstep(0.023f, 0.018f, side) * front;
        out.color = lerp(out.color, Vec3(0.180f, 0.068f, 0.050f), mouth * 0.45f);
        out.color *= 1 - 0.75f * smoothstep(0.0018f, 0.0f, std::abs(p.y - 1.6262f)) *
                             smoothstep(0.021f, 0.017f, side) * front;
        // A short full beard with its moustache, eyebrows, and what shows of the hair below the cap.
        float from =
            1.648f + 0.040f * smoothstep(0.045f, 0.066f, side) - 0.006f * smoothstep(0.0f, 0.020f, side);
        // Fades in over 10 mm below that edge and out again down the neck. Higher up it may reach
        // 10 mm further back, toward the ears.
        float beard = smoothstep(from, from - 0.010f, p.y) * smoothstep(1.552f, 1.572f, p.y) *
                      smoothstep(0.004f, 0.020f, p.z + 0.010f * smoothstep(1.60f, 1.66f, p.y)) * (1 - mouth);
        // Adding 1 behind z = -0.04 passes the width test at any x, so hair closes across the back
        // of the head while in front of that it keeps to the sides.
        float hair = smoothstep(1.655f, 1.675f, p.y) * smoothstep(0.022f, 0.008f, p.z) *
                     smoothstep(0.060f, 0.066f, side + (p.z < -0.04f ? 1.0f : 0.0f));
        // The middle line falls outward by 0.05 of the distance: 1.710 at the nose, 1.708 at 40
        // mm.
        float eyebrow = smoothstep(0.0055f, 0.0030f, std::abs(p.y - 1.7100f + side * 0.05f)) *
                        smoothstep(0.050f, 0.042f, side) * smoothstep(0.008f, 0.013f, side) *
                        smoothstep(0.04f, 0.06f, p.z);
        // Noise stretched more than five times along y, which looks like hanging hair.
        float strands = lumps(Vec3(p.x * 900, p.y * 160, p.z * 900), 93);
        // Taking the largest, not the sum, keeps places where beard and hair overlap from growing
        // denser. The strands thin it unevenly, so skin shows through.
        float fur = clamp01(std::max({beard, hair, eyebrow}) * (0.72f + 0.7f * strands));
        out.color = lerp(out.color, Vec3(0.040f, 0.021f, 0.011f) * (0.5f + strands), fur);
        out.height += fur * strands * 0.0012f;
        out.roughness = lerp(0.52f, 0.85f, fur);
        return out;
    });
    body.add(Follow::neck, common(face, slab(1.502f, 1.83f), 0.002f), skin, 0.0052f, 1900, false, 1.8f);
}

// Lenses and frame are cut from one curved egg, so they share its bend round the face.
void add_sunglasses(BodyBuilder& body, const Kit& kit) {
    // Two lenses on a curve round the face, thin temples to the ears.
    Field bow = egg_field({0, 1.6920f, 0.006f}, {0.0830f, 0.1500f, 0.0980f});
    Vec3 eye{0.0330f, 1.6920f, 0.09f};
    Field windows = mirrored(tipped(box_field(eye, {0.0560f, 0.0360f, 0.12f}, 0.015f), eye, {0, 0, 1}, -5));
    Field bridge = join(box_field({0, 1.7065f, 0.08f}, {0.124f, 0.0062f, 0.10f}, 0.002f),
                        box_field({0, 1.6990f, 0.1f}, {0.018f, 0.0070f, 0.06f}, 0.002f));
    Field temples =
        mirrored(capsule_field({0.0700f, 1.7040f, 0.0500f}, {0.0800f, 1.6980f, -0.0120f}, 0.0026f, 0.0022f));
    // Keeps just the part in front of z = 0.045; the rest of the egg would run through the head.
    body.add(Follow::head,
             common(common(bow, windows, 0.0012f), half_space({0, 0, 0.045f}, {0, 0, -1}, bow.box()), 0.001f),
             kit.glass, 0.0046f, 420, false, 1.8f);
    // Grown by 1.6 mm, the frame stands proud of the lenses instead of sharing their surface. The
    // temples start at z = 0.050, inside the frame's rear edge at 0.045, and so hold on to it.
    body.add(Follow::head,
             join(common(common(grown(bow, 0.0016f), bridge, 0.001f),
                         half_space({0, 0, 0.045f}, {0, 0, -1}, bow.box()), 0.001f),
                  temples),
             kit.rubber, 0.0036f, 420, false, 1.2f);
}

// A dome cut flat at the brow, a button on top and a curved peak, all in one cloth finish.
void add_cap(BodyBuilder& body) {
    Field dome = common(egg_field({0, 1.712f, -0.010f}, {0.0855f, 0.1030f, 0.1060f}),
                        slab(1.7150f, 1.90f, 0.002f), 0.004f);
    Field button = ball_field({0, 1.8140f, -0.010f}, 0.006f);
    // The peak bends down at its sides.
    Field peak(
        [](Vec3 p) {
            // Distance from a bent sheet 5.2 mm thick. At x = 0.07 it lies 3.2 * 0.0049 = 15.7 mm
            // lower than in the middle.
            float sheet = std::abs(p.y - (1.7260f - 3.2f * p.x * p.x - 0.20f * (p.z - 0.08f))) - 0.0026f;
            // An oval outline 98 mm deep from z = 0.062 and about 82 mm to each side.
            float edge = glm::length(Vec2(p.x * 1.20f, p.z - 0.062f)) - 0.0980f;
            // Height above a sloping sheet overstates the distance to it, and weighting x does the
            // same for the outline. The factors bring both back under the true distance, so steps
            // toward the surface can't jump through. The last term ends the peak inside the dome.
            return std::max({sheet * 0.75f, edge * 0.8f, 0.070f - p.z});
        },
        {{-0.095f, 1.68f, 0.060f}, {0.095f, 1.745f, 0.170f}});
    int cloth = body.finish([](const Spot& spot) {
        Vec3 p = spot.position;
        Paint out = cloth_paint(spot, p.x, p.z, tone::cloth * 1.1f, 17, 0.0034f);
        // Six panels sewn together, and a piece of tape for a badge.
        float turn = turns(p.x, p.z + 0.010f) * 6,
              off = std::abs(turn - std::round(turn)) * glm::length(Vec2(p.x, p.z + 0.010f)) * 1.05f;
        // The peak stays below this height, so the panel seams keep off it although it has the
        // same finish. off is in metres: a sixth of a turn is about 1.05 times the radius.
        if (p.y > 1.732f) {
            out.height -= smoothstep(0.0024f, 0.0f, off) * 0.0012f;
            out.color *= 1 - 0.35f * smoothstep(0.0022f, 0.0f, off);
        }
        // A patch of 52 by 31 mm on the front. Its outer 1.6 mm is lighter and serves as a border.
        float badge = std::min(0.026f - std::abs(p.x), 0.0155f - std::abs(p.y - 1.766f));
        if (badge > 0 && p.z > 0)
            out.color = tone::dark_cloth * (badge < 0.0016f ? 1.6f : 1.0f), out.height += 0.0008f;
        return out;
    });
    body.add(Follow::head, join(dome, button), cloth, 0.0085f, 520, false, 1.4f);
    body.add(Follow::head, peak, cloth, 0.0034f, 420, false, 1.2f);
}

// A rubber face piece over the skull, with eyepieces, a filter on one cheek and a valve in the
// middle.
void add_gas_mask(BodyBuilder& body, const Kit& kit) {
    Field face = body.figure.skull();
    Aabb around = face.box().grown(0.1f);
    Field window = common(box_field({0, 1.664f, 0.10f}, {0.150f, 0.150f, 0.17f}, 0.030f),
                          half_space({0, 0, 0.012f}, {0, 0, -1}, around), 0.004f);
    // Lies 10 mm over the skull. add_hood hollows itself out by 12 mm, so raising this figure uses
    // up the 2 mm between them.
    Field rubber = common(grown(face, 0.0100f), window, 0.010f);
    Field snout = join(capsule_field({0, 1.634f, 0.070f}, {0, 1.620f, 0.116f}, 0.036f, 0.028f),
                       capsule_field({0, 1.665f, 0.096f}, {0, 1.700f, 0.092f}, 0.018f, 0.012f), 0.014f);
    // The eyepieces look slightly outward; mirrored turns the other one the opposite way.
    Vec3 out = normalise(Vec3(0.30f, 0.02f, 1)), eye{0.0345f, 1.6960f, 0.0960f};
    Field sockets = mirrored(cylinder_field(eye - out * 0.028f, eye + out * 0.0050f, 0.0295f, 0.004f));
    // The sockets are solid, so the glass is seen only because it reaches 1.2 mm further out. Its
    // radius is 6.5 mm smaller, which leaves the socket's rim round it.
    Field glasses = mirrored(cylinder_field(eye - out * 0.020f, eye + out * 0.0062f, 0.0230f, 0.002f));
    body.add(Follow::head, join(join(rubber, snout, 0.012f), sockets, 0.006f), kit.rubber, 0.0062f, 1000,
             false, 1.5f);
    body.add(Follow::head, glasses, kit.glass, 0.0058f, 200, false, 1.5f);
    // The filter hangs at the left cheek, a valve before the mouth.
    Vec3 side = normalise(Vec3(0.62f, -0.34f, 0.70f)), at{0.030f, 1.616f, 0.104f};
    // A can 66 mm long pointing outward, down and forward, with a band that stands 2.5 mm proud.
    // It is not mirrored.
    Field filter = join(cylinder_field(at, at + side * 0.066f, 0.0400f, 0.005f),
                        cylinder_field(at + side * 0.018f, at + side * 0.030f, 0.0425f, 0.002f));
    int tin = body.finish([](const Spot& spot) {  // painted olive, chipped
        Vec3 p = spot.position;
        // Noise added to the edge value breaks up the line of wear, so chips gather along edges
        // without tracing them evenly. Bare spots also turn partly metallic.
        float chips = smoothstep(0.3f, 0.8f, spot.edge + (layers(p * 90.0f, 3, 95) - 0.5f));
        Paint paint;
        paint.color = lerp(Vec3(0.046f, 0.050f, 0.022f) * (0.7f + 0.6f * layers(p * 30.0f, 2, 96)),
                           Vec3(0.16f, 0.14f, 0.10f), chips);
        paint.color *= lerp(0.5f, 1.0f, spot.open);
        paint.roughness = 0.5f, paint.metallic = 0.5f * chips;
        return paint;
    });
    body.add(Follow::head, filter, tin, 0.0062f, 300, false, 1.3f);
    body.add(Follow::head, cylinder_field({0, 1.617f, 0.120f}, {0, 1.613f, 0.152f}, 0.0190f, 0.004f),
             kit.hard, 0.0058f, 120, false, 1.2f);
}

// Head, neck and pointed crown form one cloth with the cape, which is then opened at the face and
// hollowed.
void add_hood(BodyBuilder& body, const Kit& kit) {
    Field round_head = join(egg_field({0, 1.706f, -0.024f}, {0.1160f, 0.1380f, 0.1330f}),
                            capsule_field({0, 1.50f, -0.030f}, {0, 1.66f, -0.030f}, 0.105f, 0.098f), 0.05f);
    // A pointed crown, open before the face; its cape lies on the shoulders.
    Field crown =
        join(round_head, capsule_field({0, 1.755f, -0.045f}, {0, 1.785f, -0.075f}, 0.058f, 0.030f), 0.05f);
    Field cape = limb_field({{{0, 1.545f, -0.020f}, {0.115f, 0.110f}, 2.2f},
                             {{0, 1.490f, -0.018f}, {0.170f, 0.122f}, 2.3f},
                             {{0, 1.430f, -0.012f}, {0.215f, 0.142f}, 2.4f}});
    auto slack = [](Vec3 p) {
        // Folding the noise about its middle gives 0 wherever it crosses one half, which draws
        // narrow creases between broad swells. The result runs from -3.3 to +2.2 mm, within the 6
        // mm given to raised.
        float pleats = std::abs(layers(Vec3(p.x * 24, p.y * 9, p.z * 24), 2, 97) * 2 - 1);
        return (smoothstep(0.0f, 0.35f, pleats) - 0.6f) * 0.0055f;
    };
    Field all = raised(common(join(crown, cape, 0.03f), slab(1.415f, 1.95f, 0.003f), 0.004f), slack, 0.006f);
    // Cut after the wrinkles are applied, so the rim of the opening and the hollow stay smooth.
    Field open = cut(all, egg_field({0, 1.668f, 0.130f}, {0.0790f, 0.1120f, 0.1250f}), 0.010f);
    open = cut(open, grown(body.figure.skull(), 0.0120f), 0.004f);  // hollow enough to show the mask
    body.add(Follow::neck, open, kit.cloth, 0.0080f, 2400, false, 1.1f);
}

// Runs from the back of the head over the shoulder to the chest. It follows the vest, so turning
// the head does not swing it through the body.
void add_braid(BodyBuilder& body) {
    auto at = [](Vec3 p, float thick) { return Ring{p, {thick, thick * 0.85f}, 2}; };
    Field tail = limb_field({at({0.018f, 1.645f, -0.108f}, 0.021f), at({0.062f, 1.575f, -0.116f}, 0.022f),
                             at({0.100f, 1.525f, -0.060f}, 0.022f), at({0.106f, 1.475f, 0.060f}, 0.021f),
                             at({0.102f, 1.395f, 0.144f}, 0.020f), at({0.098f, 1.300f, 0.170f}, 0.015f),
                             at({0.098f, 1.262f, 0.172f}, 0.009f)});
    // Where it hangs, three strands lie over each other like the grains of an ear.
    auto plait = [](Vec3 p) {
        // off runs from about -1 to 1 across the braid. One half is shifted by half of the 26 mm
        // period and both slant with |off|, so the strands alternate left and right.
        float off = (p.x - 0.101f) / 0.019f,
              way = p.y / 0.026f + (off > 0 ? 0.5f : 0.0f) + std::abs(off) * 0.55f;
        float t = way - std::floor(way);
        // A bump in each period, 0.5 above and below zero before scaling. That is 2.75 mm either
        // way, so the 3 mm passed to raised has to grow along with it.
        return (4 * t * (1 - t) - 0.5f) * 0.0055f;
    };
    int hair = body.finish([plait](const Spot& spot) {
        Paint out;
        float strand = lumps(spot.position * Vec3(900, 170, 900), 101);
        // The same plait darkens the grooves and lightens the ridges, with factors from 0.56 to
        // 1.44.
        out.color = Vec3(0.060f, 0.026f, 0.012f) * (0.5f + strand) * (1 + 160 * plait(spot.position));
        out.color *= lerp(0.55f, 1.0f, spot.open);
        out.height = strand * 0.0008f, out.roughness = 0.5f;
        return out;
    });
    body.add(Follow::vest, raised(tail, plait, 0.003f), hair, 0.0055f, 900, false, 1.3f);
}

// Covers the whole head. plate is the caller's finish for the hard parts; visor and filters take
// theirs from the kit.
void add_closed_helmet(BodyBuilder& body, const Kit& kit, int plate) {
    Field dome = egg_field({0, 1.706f, -0.008f}, {0.1080f, 0.1350f, 0.1320f});
    Field jaw = egg_field({0, 1.630f, 0.030f}, {0.0880f, 0.0860f, 0.0980f});
    Field shell = common(join(dome, jaw, 0.035f), slab(1.560f, 1.90f, 0.010f), 0.010f);
    Vec3 chin{0, 1.600f, 0.125f};
    Field guard = tipped(box_field(chin, {0.085f, 0.052f, 0.040f}, 0.012f), chin, {1, 0, 0}, -14);
    // A strip 50 mm wide over the middle of the dome, 8.5 mm higher than the rest.
    Field crest =
        common(grown(dome, 0.0085f), box_field({0, 1.76f, -0.02f}, {0.050f, 0.30f, 0.30f}, 0.010f), 0.006f);
    Field ears =
        mirrored(join(cylinder_field({0.085f, 1.672f, -0.012f}, {0.120f, 1.672f, -0.012f}, 0.036f, 0.006f),
                      box_field({0.112f, 1.700f, -0.040f}, {0.016f, 0.030f, 0.090f}, 0.005f), 0.004f));
    // A visor from temple to temple.
    Field window = common(box_field({0, 1.686f, 0.12f}, {0.190f, 0.050f, 0.20f}, 0.016f),
                          half_space({0, 0, 0.030f}, {0, 0, -1}, shell.box().grown(0.1f)), 0.002f);
    // The cutter reaches 20 mm beyond the shell, far enough to clear the crest as well as the dome
    // from the visor's opening.
    Field body_field = cut(join({join(shell, crest, 0.004f), guard, ears}, 0.006f),
                           common(grown(shell, 0.02f), window), 0.003f);
    body.add(Follow::head, body_field, plate, 0.0080f, 1700, false, 1.4f);
    // Set back by 3.5 mm and running 8 mm behind the opening's edge on all sides, so no gap shows
    // around the glass.
    body.add(Follow::head, common(grown(shell, -0.0035f), grown(window, 0.008f), 0.002f), kit.glass, 0.0080f,
             320, false, 1.5f);
    Field filters =
        mirrored(cylinder_field({0.046f, 1.598f, 0.100f}, {0.062f, 1.590f, 0.128f}, 0.0170f, 0.003f));
    body.add(Follow::head, filters, kit.rubber, 0.0062f, 200, false, 1.2f);
}

}  // namespace standin
