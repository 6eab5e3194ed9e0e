/*
 * Builds a soldier's clothes and equipment as solid shapes round the bare figure and hands them to
 * a BodyBuilder. Kit comes first: it registers the shared finishes with the builder and keeps
 * their numbers, which are valid for that builder alone. Each add function then grows, cuts and
 * joins shapes taken from the figure's torso and limbs, and adds them with what they follow, a
 * finish and a budget of triangles. Layers are kept apart by how far each is grown from the body,
 * so a change to one thickness affects what lies over and under it.
 */
#include "standin/soldiers/kit/gear.h"

#include "standin/kit/grain.h"
#include "standin/soldiers/kit/shapes.h"

namespace standin {
namespace {

using Follow = Figure::Follow;

// Folds round a limb that hangs from a joint.
std::function<float(Vec3)> wrinkles(Vec3 from, Vec3 way, std::vector<std::vector<Folds::Fold>> heaps,
                                    float girth, bool sharp) {
    std::vector<Folds::Fold> all;
    for (auto& heap : heaps) all.insert(all.end(), heap.begin(), heap.end());
    // The frame of the limb: for one that hangs straight down, side is +x and front is +z. A limb
    // along x would leave side with no length to normalise.
    way = normalise(way);
    Vec3 side = normalise(Vec3(1, 0, 0) - way * way.x), front = glm::cross(way, side);
    // Captured by value, because the returned function outlives this call; the folds are set up
    // once here and not for each point.
    return [=, folds = Folds(all, girth)](Vec3 p) {
        // Points of the right side are folded over to the left, so a single limb's frame serves
        // both and their wrinkles mirror each other.
        Vec3 q = Vec3(std::abs(p.x), p.y, p.z) - from;
        return folds(turns(glm::dot(q, side), glm::dot(q, front)), glm::dot(q, way), sharp);
    };
}

// Rows of webbing, sewn down every few centimetres.
Paint webbing_paint(const Spot& spot, Vec3 color) {
    Vec3 p = spot.position;
    // Runs across the face: along z where the surface looks sideways, along x elsewhere, so that
    // the stitches don't smear.
    float u = std::abs(spot.normal.x) > std::abs(spot.normal.z) ? p.z : p.x;
    Paint out = cloth_paint(spot, u, p.y, color, 8, 0.0055f);
    // Both repeat every 38 mm. The strap fills 0.20 to 0.86 of a row, about 25 mm, and the
    // stitched groove is 3 mm wide.
    float row = p.y / 0.038f - std::floor(p.y / 0.038f), column = u / 0.038f - std::floor(u / 0.038f);
    float strap = band(row, 0.20f, 0.86f, 0.05f);
    // Rows are found by height, which hardly changes across a flat top or bottom; there they would
    // become broad blotches.
    bool upright = std::abs(spot.normal.y) < 0.6f;
    if (upright) {
        out.height += strap * 0.0016f - strap * band(column, 0.46f, 0.54f, 0.05f) * 0.0010f;
        out.color *= lerp(0.72f, 1.12f, strap);
    }
    out.color += Vec3(0.012f) * smoothstep(0.3f, 0.9f, spot.edge);
    return out;
}

Paint worn_leather(const Spot& spot) {
    Paint out = leather_paint(spot, Vec3(0.0225f, 0.0135f, 0.0079f), 0.9f);
    // The edges are given high to low, so dust is strongest near the ground and gone at 0.16 m.
    // This relies on positions being those of the standing figure.
    float dust = smoothstep(0.16f, 0.01f, spot.position.y) * layers(spot.position * 40.0f, 2, 72);
    out.color = lerp(out.color, Vec3(0.12f, 0.078f, 0.040f), dust * 0.32f);
    return out;
}

// Laces cross the tongue, dark on the leather.
constexpr float kFirstLace = 0.150f, kLastLace = 0.268f;
// middle is the x of the left ankle; the absolute value of p.x lets the same paint serve the right
// boot.
Paint boot_paint(const Spot& spot, float middle) {
    Paint out = worn_leather(spot);
    const Vec3 p = spot.position;
    // Row 0 is the first lace and row 6 the last, 19.7 mm apart, at the heights where add_boots
    // starts its seven laces. At y = 0.170 the row is 1.02 and off is 0.02, well within a lace.
    // Change the spacing here and there together.
    const float row = (p.y - kFirstLace) / ((kLastLace - kFirstLace) / 6),
                off = std::abs(row - std::round(row));
    const float across = std::abs(std::abs(p.x) - middle);
    // Leaves plain leather beyond half a row past the end laces and on whatever doesn't face
    // forward, so no laces appear on the heel.
    if (row < -0.5f || row > 6.5f || spot.normal.z < 0.2f) return out;
    const float lace = smoothstep(0.30f, 0.18f, off) * smoothstep(0.027f, 0.024f, across);
    // A spot 27 mm from the middle, just where the lace fades out, on each side of each row.
    const float eyelet =
        smoothstep(0.0045f, 0.0030f, std::abs(across - 0.027f)) * smoothstep(0.24f, 0.16f, off);
    out.color =
        lerp(lerp(out.color, Vec3(0.007f, 0.006f, 0.005f), lace), Vec3(0.10f, 0.085f, 0.055f), eyelet);
    out.height += 0.0012f * lace;
    return out;
}

}  // namespace

// The finishes are stored in the builder and used after this constructor has returned, which is
// why the colours are captured by value. Construct the Kit before calling an add function that
// takes one.
Kit::Kit(BodyBuilder& body, Vec3 cloth_color, Vec3 web_color) {
    cloth = body.finish([=](const Spot& spot) {
        Vec3 p = spot.position;
        // Trousers are darker than the shirt: tinted alike by the team, both would look like pyjamas.
        const Vec3 here = cloth_color * lerp(0.42f, 1.0f, smoothstep(1.0f, 1.02f, p.y));
        Paint out = cloth_paint(spot, p.x, p.y, here, 1, 0);
        // A zip down the chest, a seam down each leg, one round the top of the sleeves.
        float side = std::abs(p.x), line = 1;
        // line is the distance to the nearest seam, and its start of 1 m means none is near. The
        // tests run in order and a later one wins, so the sleeve seam replaces the zip's distance
        // near the shoulder.
        if (p.y > 1.04f && p.z > 0) line = side;
        // The added metre puts the inner side of the leg out of reach, leaving the seam on the
        // outside only.
        if (p.y < 0.95f) line = std::abs(p.z + 0.004f) + (side > 0.1f ? 0.0f : 1.0f);
        // The seam slants with height: it lies at 0.168 m from the middle at y = 1.44 and at 0.158
        // m at y = 1.40.
        if (p.y > 1.30f && side > 0.12f) line = std::abs(side - 0.168f - (p.y - 1.44f) * 0.25f);
        Seam seam;
        seam.add(line, p.y, 0.0050f, 0.0075f, 0.0012f);
        out.height += seam.height;
        // Darkest within 0.6 mm of the seam and back to the plain colour at 2.4 mm.
        out.color *= 1 - 0.40f * smoothstep(0.0024f, 0.0006f, line);
        float dust = smoothstep(0.55f, 0.05f, p.y) * layers(p * 20.0f, 2, 71);
        out.color = lerp(out.color, Vec3(0.17f, 0.115f, 0.065f), dust * 0.35f);
        return out;
    });
    web = body.finish([=](const Spot& spot) { return webbing_paint(spot, web_color); });
    hard = body.finish([](const Spot& spot) {  // moulded shells
        Paint out = rubber_paint(spot, Vec3(0.020f, 0.020f, 0.021f), 9);
        out.roughness = 0.48f;
        return out;
    });
    rubber = body.finish([](const Spot& spot) { return rubber_paint(spot, tone::rubber * 1.3f); });
    leather = body.finish(worn_leather);
    metal = body.finish([](const Spot& spot) {
        Paint out;
        // Edges are up to nearly five times brighter than flat parts, while enclosed spots fall to
        // half, which makes small metal parts readable.
        out.color =
            lerp(Vec3(0.030f), Vec3(0.14f), smoothstep(0.3f, 0.9f, spot.edge)) * lerp(0.5f, 1.0f, spot.open);
        out.roughness = 0.42f, out.metallic = 0.6f;
        return out;
    });
    glass = body.finish([](const Spot& spot) {
        Paint out;
        // The sky in it, from below to above.
        float up = smoothstep(-0.6f, 0.7f, spot.normal.y + 0.25f * spot.normal.x);
        out.color = lerp(Vec3(0.004f, 0.0045f, 0.006f), Vec3(0.030f, 0.012f, 0.004f), up);
        out.roughness = 0.08f;
        return out;
    });
}

// Two versions of the same trousers are made: rough, with the large folds, is the solid, and
// exact_leg, with the fine folds added, is passed as its relief. Both share the large folds, so
// the relief sits where the solid bulges. Both legs are in the shape already, hence no pairing in
// add.
void add_trousers(BodyBuilder& body, const Kit& kit, uint32_t s) {
    const Figure& f = body.figure;
    Field seat = limb_field({{{0, 1.045f, 0.002f}, {0.157f, 0.116f}, 2.4f},
                             {{0, 0.97f, -0.004f}, {0.174f, 0.130f}, 2.4f},
                             {{0, 0.895f, -0.010f}, {0.166f, 0.126f}, 2.3f}});
    // Bloused over the boots.
    Field blouse = egg_field(lerp(f.knee, f.ankle, 0.58f) + Vec3(0, 0, -0.004f), {0.068f, 0.075f, 0.073f});
    Field plain = join(f.left_leg(0.012f), blouse, 0.04f);
    // The pocket and its flap are tipped about the same point by the same angle, which keeps the
    // flap on the pocket.
    Field pocket = tipped(box_field({0.168f, 0.715f, 0.004f}, {0.036f, 0.180f, 0.140f}, 0.014f),
                          {0.176f, 0.715f, 0}, {0, 0, 1}, 2.0f);
    Field flap = tipped(box_field({0.172f, 0.792f, 0.004f}, {0.036f, 0.048f, 0.146f}, 0.008f),
                        {0.176f, 0.715f, 0}, {0, 0, 1}, 2.0f);
    // Three groups of folds along the leg, measured from the hip; the knee lies about 0.42 m down,
    // within the second. Each group gets its own offset from s, so that no two are strewn alike.
    auto heaps = [&](float more) {
        return std::vector{Folds::strewn(6, 0.02f, 0.22f, 0.35f, 0.034f, 0.0075f * more, s),
                           Folds::strewn(7, 0.34f, 0.52f, 0.08f, 0.032f, 0.0072f * more, s + 1),
                           Folds::strewn(5, 0.52f, 0.70f, 0.3f, 0.032f, 0.0070f * more, s + 2)};
    };
    auto fine = heaps(1);
    fine.push_back(Folds::strewn(12, 0.30f, 0.55f, 0.1f, 0.019f, 0.0036f, s + 3));
    fine.push_back(Folds::strewn(12, 0.52f, 0.72f, 0.25f, 0.019f, 0.0038f, s + 4));
    fine.push_back(Folds::strewn(8, -0.05f, 0.20f, 0.3f, 0.020f, 0.0036f, s + 5));
    Vec3 way = f.ankle - f.hip;
    Field rough = raised(plain, wrinkles(f.hip, way, heaps(1), 0.46f, false), 0.012f);
    Field exact_leg = raised(plain, wrinkles(f.hip, way, fine, 0.46f, true), 0.016f);
    auto dressed = [&](const Field& leg) {
        // Pocket and flap go on before the mirroring, so both legs get them. The seat spans the
        // middle and is joined afterwards.
        Field one = join(join(leg, pocket, 0.010f), flap, 0.002f);
        // The cut at 0.205 m hides the cuffs inside the boots, which reach 0.290 m; the one at
        // 1.04 m lies under the shirt's hem at 1.00 m.
        return common(join(mirrored(one), seat, 0.035f), slab(0.205f, 1.04f), 0.004f);
    };
    body.add(Follow::trousers, dressed(rough), kit.cloth, 0.017f, 2300, false, 1, dressed(exact_leg));
}

// sleeves is the length of the sleeve in metres from the shoulder along the arm, which measures
// 0.547 m to the wrist. Up to 0.5 the sleeve counts as rolled, and a band and bare skin are added;
// above that it is long and nothing else is needed.
void add_shirt(BodyBuilder& body, const Kit& kit, float sleeves, uint32_t s) {
    const Figure& f = body.figure;
    Field sleeve = f.left_arm(0.010f);
    auto heaps = [&](float more) {
        return std::vector{Folds::strewn(6, 0.04f, 0.22f, 0.4f, 0.024f, 0.0070f * more, s),
                           Folds::strewn(6, 0.22f, 0.34f, 0.08f, 0.022f, 0.0075f * more, s + 1),
                           Folds::strewn(5, 0.36f, 0.50f, 0.3f, 0.020f, 0.0060f * more, s + 2)};
    };
    auto fine = heaps(1);
    fine.push_back(Folds::strewn(12, 0.06f, 0.24f, 0.3f, 0.016f, 0.0030f, s + 3));
    fine.push_back(Folds::strewn(14, 0.24f, 0.48f, 0.2f, 0.016f, 0.0030f, s + 4));
    auto dressed = [&](bool sharp, std::vector<std::vector<Folds::Fold>> list) {
        Field arm =
            raised(sleeve, wrinkles(f.shoulder, f.down_the_arm, std::move(list), 0.34f, sharp), 0.011f);
        Vec3 end = f.shoulder + f.down_the_arm * sleeves;
        // The direction given to half_space points out of the part that stays, so this keeps the
        // arm from the shoulder to end.
        arm = common(arm, half_space(end, f.down_the_arm, sleeve.box().grown(0.2f)), 0.003f);
        // The torso already spans both sides, so only the arm is mirrored before they are joined.
        return common(join(grown(f.torso(), 0.006f), mirrored(arm), 0.03f), slab(1.00f, 1.575f), 0.004f);
    };
    body.add(Follow::shirt, dressed(false, heaps(1)), kit.cloth, 0.0165f, 2100, false, 0.9f,
             dressed(true, fine));
    if (sleeves > 0.5f) return;
    // Rolled up: a thick band, and the bare arm below it.
    Vec3 end = f.shoulder + f.down_the_arm * sleeves, up = -f.down_the_arm;
    // Gives the half spaces an extent; the margin of 0.2 m keeps its borders away from the arm.
    Aabb around = sleeve.box().grown(0.2f);
    // Two opposed cuts leave a band of 50 mm that ends where the sleeve does. At 17 mm it stands
    // out over the sleeve's 10 mm.
    Field roll = common(common(f.left_arm(0.017f), half_space(end, -up, around), 0.006f),
                        half_space(end + up * 0.050f, up, around), 0.006f);
    body.add(Follow::shirt, roll, kit.cloth, 0.0095f, 240, true);
    // Starts 30 mm above the end of the sleeve, so the roll covers the edge of the skin and no gap
    // shows when the arm bends.
    Field bare = common(f.left_arm(-0.001f), half_space(end + up * 0.03f, up, around), 0.002f);
    // Registered only for rolled sleeves, so a soldier with long ones carries no finish for bare
    // arms.
    int skin = body.finish([](const Spot& spot) { return skin_paint(spot, tone::skin * 0.92f); });
    body.add(Follow::shirt, bare, skin, 0.0100f, 340, true);
}

// Makes the left boot only and has add pair it. Leather, rim and sole are separate solids because
// a solid takes one finish.
void add_boots(BodyBuilder& body, const Kit& kit) {
    const Figure& f = body.figure;
    Vec3 a = f.ankle, t = f.toe;
    Field shaft = limb_field({{a + Vec3(0, 0.205f, 0.004f), {0.053f, 0.059f}, 2},
                              {a + Vec3(0, 0.11f, 0.003f), {0.047f, 0.054f}, 2},
                              {a + Vec3(0, 0.03f, 0.004f), {0.043f, 0.052f}, 2.1f},
                              {a + Vec3(0, -0.03f, 0.002f), {0.042f, 0.050f}, 2.2f}});
    Field foot = limb_field({{a + Vec3(0, -0.040f, -0.026f), {0.040f, 0.040f}, 2.4f},
                             {a + Vec3(0.001f, -0.026f, 0.030f), {0.043f, 0.048f}, 2.4f},
                             {a + Vec3(0.005f, -0.034f, 0.090f), {0.046f, 0.036f}, 2.4f},
                             {t + Vec3(0, 0.004f, 0.010f), {0.049f, 0.030f}, 2.5f},
                             {t + Vec3(0.001f, 0.002f, 0.048f), {0.043f, 0.027f}, 2.5f}});
    Field tongue =
        capsule_field(a + Vec3(0, 0.19f, 0.050f), a + Vec3(0.002f, 0.005f, 0.072f), 0.018f, 0.017f);
    // Cut to 0.290 m, well above the trousers' lower end, so the two overlap.
    Field upper = common(join(join(shaft, foot, 0.03f), tongue, 0.014f), slab(0.020f, 0.290f), 0.004f);
    // Laces over the tongue.
    std::vector<Field> laces;
    for (int i = 0; i < 7; ++i) {
        // k runs from 0 at the lowest lace to 1 at the top one. The lowest is moved 12 mm forward,
        // where the tongue slopes out toward the foot.
        float k = float(i) / 6, y = lerp(kFirstLace, kLastLace, k),
              z = lerp(0.052f, 0.047f, k) + (i == 0 ? 0.012f : 0);
        // Every other lace climbs by 10 mm toward the outside and the rest fall, so they zigzag.
        // They reach 24 mm to either side, as far as the painted lace keeps its full strength.
        laces.push_back(capsule_field({a.x - 0.024f, y, z}, {a.x + 0.024f, y + (i & 1 ? 0.010f : -0.010f), z},
                                      0.0035f, 0.0035f));
    }
    // A padded collar, a round cap on the ankle, and a rim of leather all round above the sole.
    const Field collar = common(grown(shaft, 0.005f), slab(0.262f, 0.288f, 0.004f), 0.004f);
    // Cut out of a slightly thicker boot, so the cap follows the ankle's surface and rises only
    // 4.5 mm; the egg's centre lies 44 mm to the outside.
    const Field cap = common(grown(upper, 0.0045f),
                             egg_field(a + Vec3(0.044f, 0.012f, 0.002f), {0.022f, 0.034f, 0.030f}), 0.003f);
    const Field shod = join(join(upper, collar, 0.003f), cap, 0.003f);
    // The boot needs a finish of its own, as its laces are placed from the ankle. kit.leather has
    // none.
    const int leather = body.finish([middle = a.x](const Spot& spot) { return boot_paint(spot, middle); });
    // The laces are only in the relief: with a radius of 3.5 mm they are thinner than the solid's
    // cell of 9.5 mm.
    body.add(Follow::boot, shod, leather, 0.0095f, 700, true, 1.1f, join(shod, join(laces), 0.002f));
    // Grown 8.5 mm against the sole's 6 mm, so the rim stands out 2.5 mm beyond it.
    const Field welt = common(grown(upper, 0.0085f), slab(0.031f, 0.040f, 0.002f), 0.002f);
    body.add(Follow::boot, welt, kit.leather, 0.0085f, 160, true);
    Field tread = common(grown(upper, 0.0060f), slab(0.0f, 0.034f, 0.002f), 0.002f);
    body.add(Follow::boot, tread, kit.rubber, 0.0085f, 260, true);
}

void add_gloves(BodyBuilder& body, const Kit& kit) {
    const Figure& f = body.figure;
    HandStyle loose;
    // The fingers close a little more from one entry to the next, the first angle going from -38
    // to -54, which keeps the hand from looking like a flat paddle.
    loose.curl = {Vec3{-38, -46, -24}, Vec3{-48, -54, -28}, Vec3{-52, -58, -30}, Vec3{-54, -60, -32}};
    loose.thumb_turn = {0, -12, -16};
    Hand hand(loose);
    Field glove = placed(hand.whole(0.0008f), f.left_hand());
    body.add(Follow::glove, glove, kit.leather, 0.0062f, 560, true, 1.1f);
    // The slab cuts in the hand's own space, so it must come before placed; afterwards the same
    // numbers would be heights above the ground.
    Field strap =
        placed(common(grown(hand.palm(), 0.0035f), slab(-0.034f, -0.008f, 0.002f), 0.002f), f.left_hand());
    body.add(Follow::glove, strap, kit.rubber, 0.0065f, 90, true);
}

// The shell follows the knee stiffly, while the straps follow the trousers and bend with the leg.
void add_knee_pads(BodyBuilder& body, const Kit& kit) {
    Vec3 k = body.figure.knee;
    // Starts 20 mm out where the trousers' leg has 12, so the pad clears the cloth; the shell adds
    // another 16 mm and the straps 4.
    Field leg = body.figure.left_leg(0.020f);
    Field shell =
        common(grown(leg, 0.016f), egg_field(k + Vec3(0, 0.000f, 0.075f), {0.062f, 0.098f, 0.060f}), 0.008f);
    Field cap = egg_field(k + Vec3(0, 0.006f, 0.086f), {0.042f, 0.052f, 0.022f});
    body.add(Follow::knee, join(shell, cap, 0.010f), kit.hard, 0.0095f, 200, true);
    Field straps = join(common(grown(leg, 0.004f), slab(k.y - 0.078f, k.y - 0.046f), 0.002f),
                        common(grown(leg, 0.004f), slab(k.y + 0.050f, k.y + 0.080f), 0.002f));
    body.add(Follow::trousers, straps, kit.rubber, 0.0105f, 150, true, 0.7f);
}

void add_elbow_pads(BodyBuilder& body, const Kit& kit) {
    const Figure& f = body.figure;
    // Points almost straight back, with a slight tilt at right angles to the arm, to set the pad
    // on the point of the elbow.
    Vec3 out = normalise(glm::cross(f.down_the_arm, Vec3(0, 0, 1)) * 0.15f + Vec3(0, 0, -1));
    Field shell =
        common(f.left_arm(0.025f), egg_field(f.elbow + out * 0.046f, {0.050f, 0.058f, 0.042f}), 0.008f);
    body.add(Follow::elbow, shell, kit.hard, 0.0095f, 110, true);
}

void add_plate_carrier(BodyBuilder& body, const Kit& kit) {
    Field trunk = body.figure.torso();
    // The layers grow from the same torso: shirt 6 mm, waistband 13, shoulder straps 26, plates
    // 34. Keep that order, or a lower layer comes through the one above.
    Field jacket = grown(trunk, 0.013f);
    // Front and back panels, cut to a shooter's shoulders; a band round the waist joins them.
    Outline cut_out = outline({{-0.150f, 1.085f, 0.02f},
                               {0.150f, 1.085f, 0.02f},
                               {0.150f, 1.270f, 0.02f},
                               {0.118f, 1.345f, 0.03f},
                               {0.112f, 1.430f, 0.02f},
                               {0.058f, 1.430f, 0.02f},
                               {0.050f, 1.395f, 0.02f},
                               {-0.050f, 1.395f, 0.02f},
                               {-0.058f, 1.430f, 0.02f},
                               {-0.112f, 1.430f, 0.02f},
                               {-0.118f, 1.345f, 0.03f},
                               {-0.150f, 1.270f, 0.02f}},
                              30);
    // The outline is drawn from the front and pushed through from z = -0.3 to 0.3, so one cut
    // shapes both the chest panel and the back panel.
    Field plates = common(grown(trunk, 0.034f), extruded_field(cut_out, -0.3f, 0.3f, 0.004f), 0.012f);
    Field waist = common(jacket, slab(1.095f, 1.262f, 0.006f), 0.006f);
    Field straps = common(
        grown(trunk, 0.026f),
        mirrored(extruded_field(outline({{0.056f, 1.36f}, {0.114f, 1.36f}, {0.114f, 1.60f}, {0.056f, 1.60f}}),
                                -0.3f, 0.3f, 0.004f)),
        0.006f);
    body.add(Follow::vest, join({plates, waist, straps}, 0.004f), kit.web, 0.0135f, 1250, false, 1.1f);

    // Three magazine pouches, their tops open on the magazines.
    std::vector<Field> pouches, magazines;
    for (float x : {-0.083f, 0.0f, 0.083f}) {
        // Follows the curve of the chest: at x = 0.083 the pouch turns by 15.8 degrees and sits at
        // z = 0.154, 12 mm further back than the middle one.
        float turn = x * 190, z = 0.166f - std::abs(x) * 0.14f;
        Vec3 at{x, 1.165f, z};
        // Pouch and magazine are turned about the same point, so a magazine stays in its pouch.
        auto put = [&](const Field& f) { return tipped(f, at, {0, 1, 0}, turn); };
        pouches.push_back(
            put(join(box_field(at, {0.074f, 0.118f, 0.038f}, 0.007f),
                     box_field(at + Vec3(0, -0.020f, 0.004f), {0.078f, 0.020f, 0.040f}, 0.006f), 0.002f)));
        // The magazine spans 1.212 to 1.258 m and the pouch ends at 1.224, so 12 mm are sunk in
        // and 34 mm show.
        magazines.push_back(put(box_field(at + Vec3(0, 0.070f, -0.002f), {0.060f, 0.046f, 0.024f}, 0.004f)));
    }
    body.add(Follow::vest, join(pouches), kit.web, 0.0100f, 480);
    body.add(Follow::vest, join(magazines), kit.hard, 0.0095f, 120);
    // A radio on the left shoulder blade's side, a pouch for papers, a first-aid kit, a pack for water.
    Field radio = join(box_field({0.142f, 1.290f, 0.098f}, {0.050f, 0.105f, 0.036f}, 0.006f),
                       capsule_field({0.152f, 1.34f, 0.092f}, {0.158f, 1.470f, 0.078f}, 0.0062f, 0.0052f));
    body.add(Follow::vest, radio, kit.hard, 0.0070f, 160);
    Field papers = join(box_field({-0.020f, 1.322f, 0.160f}, {0.150f, 0.070f, 0.026f}, 0.007f),
                        box_field({-0.020f, 1.346f, 0.163f}, {0.156f, 0.026f, 0.028f}, 0.005f));
    Field aid = box_field({0.055f, 1.155f, -0.172f}, {0.150f, 0.110f, 0.060f}, 0.016f);
    // The tube leaves the top of the pack and comes forward over the left shoulder.
    Field water =
        join(box_field({0, 1.300f, -0.170f}, {0.190f, 0.220f, 0.050f}, 0.022f),
             capsule_field({0.07f, 1.41f, -0.15f}, {0.085f, 1.47f, -0.07f}, 0.007f, 0.007f), 0.004f);
    body.add(Follow::vest, join({papers, aid, water}), kit.web, 0.0110f, 420);
}

void add_chest_rig(BodyBuilder& body, const Kit& kit) {
    Field trunk = body.figure.torso();
    // At 14 mm the rig lies over the shirt's 6 mm; the straps take 1 mm more, and both are joined
    // into one solid.
    Field waist = common(grown(trunk, 0.014f), slab(1.125f, 1.245f, 0.006f), 0.005f);
    Outline strap = outline({{0.078f, 1.20f}, {0.112f, 1.20f}, {0.104f, 1.60f}, {0.066f, 1.60f}});
    Field straps = common(grown(trunk, 0.015f), mirrored(extruded_field(strap, -0.3f, 0.3f, 0.003f)), 0.004f);
    std::vector<Field> pouches;
    for (int i = 0; i < 4; ++i) {
        float x = -0.117f + 0.078f * float(i);
        // A parabola for the curve of the chest: the inner pouches at x = 0.039 sit at z = 0.149,
        // the outer ones at 0.117 sit at 0.126. Their turn grows with x as well, 10 and 30
        // degrees.
        Vec3 at{x, 1.180f, 0.152f - 1.9f * x * x};
        Field pouch = join(box_field(at, {0.070f, 0.128f, 0.040f}, 0.008f),
                           box_field(at + Vec3(0, 0.044f, 0.003f), {0.074f, 0.046f, 0.044f}, 0.007f), 0.002f);
        pouches.push_back(tipped(pouch, at, {0, 1, 0}, x * 260));
    }
    body.add(Follow::vest, join({waist, straps}, 0.004f), kit.web, 0.0130f, 900);
    body.add(Follow::vest, join(pouches), kit.web, 0.0100f, 620, false, 1.1f);
    Vec3 at{0.150f, 1.300f, 0.085f};
    Field radio = join(tipped(box_field(at, {0.046f, 0.100f, 0.034f}, 0.006f), at, {0, 1, 0}, 30),
                       capsule_field({0.160f, 1.345f, 0.078f}, {0.168f, 1.480f, 0.060f}, 0.0062f, 0.0052f));
    body.add(Follow::vest, radio, kit.hard, 0.0070f, 170);
}

void add_rucksack(BodyBuilder& body, const Kit& kit) {
    Field sack = join(box_field({0, 1.270f, -0.205f}, {0.300f, 0.360f, 0.140f}, 0.050f),
                      box_field({0, 1.215f, -0.285f}, {0.220f, 0.190f, 0.070f}, 0.028f), 0.012f);
    Field lid = box_field({0, 1.440f, -0.205f}, {0.310f, 0.070f, 0.165f}, 0.030f);
    Field roll = capsule_field({-0.150f, 1.060f, -0.190f}, {0.150f, 1.060f, -0.190f}, 0.052f, 0.052f);
    // Taking away 0.5 lets the cloth sink as well as swell. The lower factor for y stretches the
    // creases upright.
    auto slack = [](Vec3 p) { return (layers(p * Vec3(16, 9, 16), 3, 98) - 0.5f) * 0.016f; };
    std::vector<Field> belts;
    for (float x : {-0.085f, 0.085f}) {
        // A solid box through the whole sack, of which only what stands out is seen: its back lies
        // at z = -0.325, 5 mm behind the outer pocket. Its top is level with the lid.
        belts.push_back(box_field({x, 1.255f, -0.240f}, {0.024f, 0.44f, 0.170f}, 0.030f));
        // Loops round the bedroll, 4 mm thicker than its radius of 52 mm.
        belts.push_back(
            cylinder_field({x - 0.012f, 1.060f, -0.190f}, {x + 0.012f, 1.060f, -0.190f}, 0.056f, 0.002f));
    }
    body.add(Follow::vest, raised(join(sack, lid, 0.004f), slack, 0.009f), kit.cloth, 0.0140f, 760, false,
             0.9f);
    // Kept apart from the sack because it has another finish.
    body.add(Follow::vest, raised(roll, slack, 0.009f), kit.leather, 0.0140f, 260, false, 0.7f);
    body.add(Follow::vest, join(belts), kit.web, 0.0120f, 420, false, 0.7f);
    Outline strap = outline({{0.070f, 1.22f}, {0.118f, 1.22f}, {0.112f, 1.60f}, {0.064f, 1.60f}});
    // The same 26 mm as the plate carrier's shoulder straps, and 11 mm outside those of the chest
    // rig.
    Field straps = common(grown(body.figure.torso(), 0.026f),
                          mirrored(extruded_field(strap, -0.3f, 0.3f, 0.004f)), 0.006f);
    body.add(Follow::vest, straps, kit.web, 0.0125f, 420, false, 0.8f);
}

// plate is the number of a finish registered with this same builder; no Kit is needed. The trunk
// plates form one solid that follows the vest, while those on the limbs are paired and follow
// shirt or trousers, so they move with the arm or leg beneath.
void add_armour(BodyBuilder& body, int plate) {
    const Figure& f = body.figure;
    Field trunk = f.torso();
    Aabb around = trunk.box().grown(0.2f);
    // Chest and back in two steps, with a ridge down the middle.
    Outline chest = outline({{-0.150f, 1.235f, 0.02f},
                             {-0.060f, 1.190f, 0.02f},
                             {0.060f, 1.190f, 0.02f},
                             {0.150f, 1.235f, 0.02f},
                             {0.155f, 1.350f, 0.02f},
                             {0.112f, 1.445f, 0.02f},
                             {0.050f, 1.425f, 0.02f},
                             {-0.050f, 1.425f, 0.02f},
                             {-0.112f, 1.445f, 0.02f},
                             {-0.155f, 1.350f, 0.02f}},
                            30);
    Outline belly = outline({{-0.125f, 1.075f, 0.02f},
                             {0.125f, 1.075f, 0.02f},
                             {0.140f, 1.215f, 0.01f},
                             {-0.140f, 1.215f, 0.01f}},
                            30);
    // Stands 14 mm out over the belly plate. The chest outline starts at 1.190 m and the belly's
    // ends at 1.215, so the step between them leaves no gap.
    Field upper = common(grown(trunk, 0.052f), extruded_field(chest, -0.3f, 0.3f, 0.006f), 0.012f);
    Field lower = common(grown(trunk, 0.038f), extruded_field(belly, -0.3f, 0.3f, 0.006f), 0.010f);
    // The box covers only z from 0 to 0.4, which keeps the ridge off the back.
    Field ridge =
        common(grown(trunk, 0.064f), box_field({0, 1.31f, 0.2f}, {0.050f, 0.180f, 0.4f}, 0.008f), 0.006f);
    Field pack =
        join(box_field({0, 1.300f, -0.190f}, {0.200f, 0.240f, 0.075f}, 0.018f),
             mirrored(cylinder_field({0.060f, 1.210f, -0.215f}, {0.060f, 1.400f, -0.215f}, 0.030f, 0.008f)),
             0.005f);
    body.add(Follow::vest, join({upper, lower, ridge, pack}, 0.004f), plate, 0.0125f, 1900, false, 1.1f);

    // Cuts a plate from a thickened limb: the egg sets its outline, and the half space removes
    // what lies more than 30 mm behind the egg's centre, so the plate covers only the side that
    // looks toward out.
    auto facing = [&](const Field& limb_shape, Vec3 at, Vec3 size, Vec3 out) {
        // The extent was taken from the trunk; a further metre lets it reach the shins as well.
        return common(common(limb_shape, egg_field(at, size), 0.006f),
                      half_space(at - out * 0.030f, -out, around.grown(1)), 0.004f);
    };
    Vec3 side = normalise(Vec3(0.80f, 0.60f, 0.05f));
    Field pauldron = facing(f.left_arm(0.036f), f.shoulder + f.down_the_arm * 0.055f + side * 0.045f,
                            {0.100f, 0.105f, 0.110f}, side);
    body.add(Follow::shirt, pauldron, plate, 0.0105f, 420, true);
    Vec3 forearm = lerp(f.elbow, f.wrist, 0.48f);
    // Made without facing, so it can close all the way round the forearm.
    Field bracer = common(f.left_arm(0.023f), egg_field(forearm, {0.090f, 0.100f, 0.090f}), 0.006f);
    body.add(Follow::shirt, bracer, plate, 0.0105f, 420, true);
    Field leg = f.left_leg(0.036f);
    // The thigh plate is centred near y = 0.721 and the shin plate near 0.320, both moved forward
    // so that they cover the front.
    Vec3 thigh = lerp(f.hip, f.knee, 0.48f) + Vec3(0.030f, 0, 0.070f),
         shin = lerp(f.knee, f.ankle, 0.44f) + Vec3(0, 0, 0.060f), front{0, 0, 1};
    body.add(Follow::trousers, facing(leg, thigh, {0.085f, 0.130f, 0.080f}, normalise(Vec3(0.35f, 0, 1))),
             plate, 0.0110f, 420, true);
    body.add(Follow::trousers, facing(leg, shin, {0.070f, 0.135f, 0.070f}, front), plate, 0.0110f, 420, true);
}

void add_belt(BodyBuilder& body, const Kit& kit) {
    Field hips = limb_field({{{0, 1.06f, 0.002f}, {0.158f, 0.118f}, 2.4f},
                             {{0, 1.00f, -0.002f}, {0.170f, 0.126f}, 2.4f},
                             {{0, 0.95f, -0.006f}, {0.178f, 0.134f}, 2.4f}});
    // Covers 0.992 to 1.040 m, which hides the overlap of the shirt's hem at 1.00 with the
    // trousers' top at 1.04.
    Field belt = common(grown(hips, 0.012f), slab(0.992f, 1.040f), 0.003f);
    Field buckle = box_field({0, 1.016f, 0.138f}, {0.060f, 0.040f, 0.014f}, 0.004f);
    body.add(Follow::hips,
             join({belt, box_field({0.165f, 0.990f, 0.050f}, {0.045f, 0.090f, 0.070f}, 0.012f),
                   box_field({0.110f, 0.985f, -0.130f}, {0.120f, 0.100f, 0.055f}, 0.016f),
                   box_field({-0.095f, 0.992f, -0.132f}, {0.080f, 0.080f, 0.045f}, 0.012f)}),
             kit.web, 0.0115f, 420, false, 0.9f);
    // A solid of its own, for the metal finish.
    body.add(Follow::hips, buckle, kit.metal, 0.0075f, 60);
    // A pistol in its holster on the right thigh.
    Vec3 at{-0.205f, 0.800f, 0.010f};
    // The holster and the grip lean about the same point, so the pistol stays in its holster.
    auto lean = [&](const Field& f) { return tipped(f, at, {0, 0, 1}, -3); };
    Field holster =
        lean(join(box_field(at, {0.034f, 0.165f, 0.060f}, 0.010f),
                  box_field(at + Vec3(0.012f, 0.055f, 0), {0.020f, 0.150f, 0.095f}, 0.008f), 0.004f));
    // The grip is first tipped by 18 degrees against the holster and then leans with it; the order
    // matters, as its pivot is given in the upright position.
    Field grip = lean(tipped(box_field(at + Vec3(-0.002f, 0.108f, -0.030f), {0.028f, 0.092f, 0.042f}, 0.008f),
                             at + Vec3(0, 0.08f, 0), {1, 0, 0}, -18));
    Field leg = mirrored(body.figure.left_leg(0.019f));
    // The mirrored leg contains both legs. The half space keeps x below -0.01, the right one, so
    // the strap goes round the holster's thigh only.
    Field band_field = common(common(leg, slab(0.755f, 0.790f, 0.003f), 0.002f),
                              half_space({-0.01f, 0, 0}, {1, 0, 0}, leg.box().grown(0.1f)), 0.002f);
    // Not paired, since there is one pistol; it follows the thigh stiffly, so the holster doesn't
    // bend with the cloth.
    body.add(Follow::thigh, join(holster, band_field), kit.hard, 0.0100f, 260);
    body.add(Follow::thigh, grip, kit.rubber, 0.0080f, 90);
}

}  // namespace standin
