/*
 * Shapes gloves, and the armour, straps and shafts worn with them, as distance fields around one
 * left hand, and paints them spot by spot. Fields go to arm.add with a finish number, which is
 * either made here through arm.finish or given by the caller. Most shapes start from the builder's
 * Hand, so pieces fit each other by sharing it; the gauntlet's shaft has its own rings. The two
 * hand paints ask Hand::locate where a spot lies and pick leather, fabric, skin, creases and seams
 * from the answer. Lengths are metres, and each public function can be called without the others.
 */
#include "standin/soldiers/kit/gloves.h"

#include <algorithm>

#include "standin/kit/grain.h"
#include "standin/soldiers/kit/shapes.h"

namespace standin {
namespace {

// Metres past the edge of the leather; below 0 lies the fabric.
float onto_leather(const Hand::Place& at) {
    // Leather is whatever lies more than 3.5 mm to the palm side of the middle plane. The web
    // joins it through max, so it stays leather on the back of the hand too.
    if (at.digit < 0) {
        // Between thumb and index finger.
        float web = std::min(at.across - 0.0225f, at.along - 0.026f) * 0.8f;
        return std::max(-0.0035f - at.up, web);
    }
    // The minimum is positive inside the patch, so the sign is turned to make the patch fabric and
    // the rest of the thumb leather.
    if (at.digit == 4)  // but for a patch on its back
        return -std::min({at.up - 0.2f * at.radius, 0.0055f - std::abs(at.across), at.along - 0.030f,
                          at.length - 0.026f - at.along});
    // Leather takes the palm side and the last 17 mm. With radius 0.010, up 0.002 and length
    // 0.094, a spot at along 0.060 gives max(-0.005, -0.017), which is fabric; at along 0.080 the
    // second term is +0.003, which is leather.
    return std::max(-0.30f * at.radius - at.up, at.along - (at.length - 0.0170f));
}

// Creases on the side of the palm where joints bend, bunched fabric on the other.
float at_joints(const Hand& hand, const Hand::Place& at) {
    // Also keeps digit -1 away from the array index below.
    if (at.digit < 0) return 0;
    const Digit& d = hand.digits()[size_t(at.digit)];
    float sum = 0, where = 0;
    for (size_t k = 1; k < 3; ++k) {
        where += glm::distance(d.joint[k - 1], d.joint[k]);
        // Measured from joint k, the effect fades in a straight line to nothing at 7.5 mm. The
        // running sum of bone lengths matches how Hand::locate counts along.
        float off = at.along - where, near = std::max(0.0f, 1 - std::abs(off) / 0.0075f);
        if (near <= 0) continue;
        // Creases repeat every 2.7 mm, so those at 0, 2.7 and 5.4 mm on either side of a joint
        // fall within reach. At 2.7 mm near is 0.64, which makes a palm crease 0.64 * 0.60 = 0.38
        // mm deep.
        float line = std::abs(off / 0.0027f - std::round(off / 0.0027f));  // 0 in a crease
        sum -= near * smoothstep(0.28f, 0.0f, line) * (at.up < 0 ? 0.00060f : 0.00045f);
    }
    // Zero or below: the callers use it as a depth and also scale it into a darkening.
    return sum;
}

Paint glove_paint(const Hand& hand, const GloveLook& look, const Spot& spot) {
    Hand::Place at = hand.locate(spot.position);
    // Without fabric the distance is a constant 1, so the whole glove takes the leather branch and
    // onto_leather is not asked.
    float leather = look.fabric > 0 ? onto_leather(at) : 1, along = at.along, round = at.across;
    Paint out;
    if (leather > 0) {
        out = leather_paint(spot, look.leather, look.wear);
        // A second layer on the palm, where the gun rubs.
        if (at.digit < 0 && at.up < 0) {
            // Positive inside a patch 36 mm long and 48 mm wide, centred at along 0.046 and across
            // -0.006. The raised layer, its darker tone and its stitching all use this one
            // distance and so share a border.
            float edge =
                std::min({0.018f - std::abs(at.along - 0.046f), 0.024f - std::abs(at.across + 0.006f)});
            Seam patch;
            patch.add(edge, at.along + at.across);
            out.height += (edge > 0 ? 0.0005f : 0) + patch.height;
            out.color = lerp(out.color * (edge > 0 ? 0.86f : 1.0f), look.thread, patch.thread * 0.6f);
        }
        // Gloves of one piece are gathered along three ridges on the back.
        if (look.fabric <= 0 && at.digit < 0 && at.up > 0.004f) {
            // Full from 26 to 72 mm past the wrist and gone at 20 and 78 mm, so the ridges run out
            // softly at both ends.
            float ends = smoothstep(0.020f, 0.026f, at.along) * smoothstep(0.078f, 0.072f, at.along);
            for (float x : {0.020f, 0.0f, -0.020f}) {
                // The ridges fan out toward the knuckles: the one at 20 mm lies at 20 * 0.90 = 18
                // mm when along is 40 mm, and at 21 mm when along is 80 mm.
                float off = std::abs(at.across - x * lerp(0.75f, 1.05f, at.along / 0.08f));
                out.height += smoothstep(0.0022f, 0.0006f, off) * ends * 0.0012f;
                Seam seam;
                seam.add(off + 0.0024f, at.along, 0.0050f, 0.0030f, 0);
                out.color = lerp(out.color, look.thread, seam.thread * ends * 0.7f);
            }
        }
    } else {
        out = cloth_paint(spot, round, along, look.back);
        // One knit value drives both tone and relief, so raised stitches are also the lighter
        // ones.
        float v = knit(round, along, 0.0019f);
        out.color *= 0.72f + 0.45f * v;
        out.height += v * 0.00022f;
    }
    float creases = at_joints(hand, at);
    out.height += creases;
    // The deepest palm crease, -0.0006, gives 1 - 0.42 = 0.58 of the brightness. A deeper crease
    // needs a smaller factor here, or the colour could fall below 0.
    out.color *= 1 + creases * 700;
    if (look.fabric > 0) {
        Seam seam;
        // The distance that chose the material also places the seam, which therefore follows the
        // border between leather and fabric wherever onto_leather puts it.
        seam.add(leather, along + round * 0.3f, 0.0021f, 0.0030f);
        out.color = lerp(out.color, look.thread, seam.thread * 0.75f);
        // Darkens the groove beside the stitches but leaves the thread itself bright.
        if (seam.height < -0.0002f && seam.thread < 0.3f) out.color *= 0.55f;
        out.height += seam.height;
    }
    return out;
}

// Skin for the fingertips that a cut glove leaves bare. It uses the same creases as the glove at
// 0.6 of their depth.
Paint bare_paint(const Hand& hand, const Spot& spot) {
    Hand::Place at = hand.locate(spot.position);
    Paint out = skin_paint(spot);
    float creases = at_joints(hand, at) * 0.6f;
    out.height += creases;
    // Green and blue lose more than red, so creases turn reddish. At the deepest, -0.00036, the
    // factors are about 0.89, 0.82 and 0.80.
    out.color *= Vec3(1) + creases * Vec3(300, 500, 550);
    if (at.digit >= 0 && at.up > 0) {  // the nail
        float tip = at.length - at.along;
        // Positive from 2 to 13.5 mm behind the tip and 5.8 mm to either side of the middle. This
        // relies on Place::length reaching to the end of the flesh, not just to the last joint.
        float nail = std::min({0.0135f - tip, tip - 0.002f, 0.0058f - std::abs(at.across)});
        out.color = lerp(out.color, Vec3(0.50f, 0.30f, 0.22f), smoothstep(0.0f, 0.0008f, nail));
        out.height +=
            smoothstep(0.0f, 0.0006f, nail) * 0.0003f - band(nail, -0.0008f, 0.0002f, 0.0004f) * 0.0003f;
    }
    return out;
}

}  // namespace

// Adds either a whole glove or, when bare_from is below 1, a shell cut open at the fingers with
// skin beneath it.
void add_glove(ArmBuilder& arm, const GloveLook& look) {
    const Hand& hand = arm.hand();
    // Worn gloves are never smooth.
    auto dents = [](Vec3 p) { return (layers(p * 95.0f, 2, 31) - 0.5f) * 0.0022f; };
    // The dents exist only in worn, the last argument of arm.add; glove itself stays smooth.
    Field glove = hand.whole(), worn = raised(glove, dents, 0.0015f);
    // look is copied into the finish, while arm is held by reference, so the finish must not be
    // run after the builder is gone.
    int finish = arm.finish([&arm, look](const Spot& spot) { return glove_paint(arm.hand(), look, spot); });
    // The palm's last ring stands at y = -0.052 for a hand of size 1, so a begins of -0.06 or less
    // asks for no cut.
    if (look.bare_from >= 1) {
        if (look.begins > -0.06f)
            glove = common(glove, half_space({0, look.begins, 0}, {0, -1, 0}, glove.box()), 0.001f);
        arm.add(ArmBuilder::Follow::hand, glove, finish, 0.0031f, 5400, 1, worn);
        return;
    }
    int skin = arm.finish([&arm](const Spot& spot) { return bare_paint(arm.hand(), spot); });
    // Above 0 where the glove is taken away. With bare_from 0.6 a default index finger, 94.1 mm
    // long, is cut at 56.5 mm, between its joints at 42 and 67.5 mm. The thumb keeps 0.12 more of
    // its length. The wrist edge is fixed here and does not come from look.begins.
    auto covered = [&hand, share = look.bare_from](Vec3 p) {
        Hand::Place at = hand.locate(p);
        // Cut off before the joint, and behind the wrist.
        return at.digit < 0 ? -0.026f - p.y : at.along - at.length * (at.digit == 4 ? share + 0.12f : share);
    };
    // More than 10 mm outside, the plain distance is returned without calling locate, which has to
    // search all five digits. It can't be larger than the cut shape's value, as max only raises
    // it. The cut removes material, so the old box still holds.
    Field shell(
        [glove, covered](Vec3 p) {
            float d = glove(p);
            return d > 0.01f ? d : std::max(d, covered(p));
        },
        glove.box());
    arm.add(ArmBuilder::Follow::hand, shell, finish, 0.0031f, 4600, 1, worn);
    HandStyle bare = hand.style();
    // Bulk scales radii but moves no joint, so the skin lies inside the glove along the same
    // bones, about 1.1 mm below the surface at the index knuckle.
    bare.bulk *= 0.90f;
    Hand inside(bare);
    std::vector<Field> tips;
    for (int i = 0; i < kDigits; ++i) tips.push_back(inside.digit(i));
    arm.add(ArmBuilder::Follow::hand, join(tips), skin, 0.0029f, 3600);
}

// Lays one shell over each knuckle, melts the four together and carves grooves into them. The
// caller supplies the finish.
void add_knuckle_guard(ArmBuilder& arm, int finish) {
    const Hand& hand = arm.hand();
    Field glove = hand.whole();
    auto surface = [&](Vec3 p) {  // straight above a point
        p.z = 0.035f;
        // Walks down from 35 mm above the wrist plane by 0.9 of the distance left, with x and y
        // fixed. The shorter step guards against overshooting, since blended fields are not exact
        // distances. The start must lie outside the glove.
        for (int i = 0; i < 24; ++i) p.z -= glove(p) * 0.9f;
        return p;
    };
    std::vector<Field> shells, ribs;
    for (int i = 0; i < 4; ++i) {
        const Digit& d = hand.digits()[size_t(i)];
        Vec3 top = surface(d.joint[0] + Vec3(0, -0.0050f, 0)), out = slope(glove, top, 0.003f);
        // Adding 1.5 of straight ahead turns the shells less than the fingers: a little finger
        // spread by 8.5 degrees turns its shell by about 3.4, which keeps neighbours nearly
        // parallel.
        Vec3 way = normalise(normalise(d.joint[1] - d.joint[0]) + Vec3(0, 1.5f, 0));
        Vec3 x = normalise(glm::cross(way, out));
        // Right-handed axes: x across the finger, y along the surface, z straight out of it.
        Transform at{Mat3(x, normalise(glm::cross(out, x)), out), top};
        float wide = i == 3 ? 0.0170f : 0.0195f;
        // A low shell, higher over the knuckle itself, with a rib along it.
        shells.push_back(
            placed(join(box_field({0, 0, 0.0008f}, {wide, 0.0275f, 0.0056f}, 0.0026f),
                        egg_field({0, 0.0015f, 0.0020f}, {wide * 0.42f, 0.0115f, 0.0042f}), 0.003f),
                   at));
        // These are cut out below, not added. The capsules reach down to 5 mm, above the box's top
        // at 3.6 mm, so they groove just the raised egg.
        for (float off : {-0.0042f, 0.0f, 0.0042f})
            ribs.push_back(placed(
                capsule_field({off, -0.0070f, 0.0060f}, {off, 0.0085f, 0.0066f}, 0.0010f, 0.0010f), at));
    }
    // Neighbouring shells stand up to about 3 mm apart, and the 3.5 mm blend closes those gaps
    // into a single piece.
    Field plate = cut(join(shells, 0.0035f), join(ribs), 0.0008f);
    arm.add(ArmBuilder::Follow::back_of_hand, plate, finish, 0.0019f, 1000, 1.1f, plate);
}

void add_finger_plates(ArmBuilder& arm, int finish) {
    const Hand& hand = arm.hand();
    std::vector<Field> plates;
    for (int i = 0; i < 4; ++i) {
        const Digit& d = hand.digits()[size_t(i)];
        Vec3 way = normalise(d.joint[1] - d.joint[0]), up = glm::cross(d.across, way);
        for (int k = 0; k < 3; ++k) {  // three ribs a finger
            // The ribs sit at 0.46, 0.61 and 0.76 of the first bone. Their axis lies 1 mm under
            // the knuckle's radius, so a rib 2.6 mm thick is partly sunk and leaves no gap.
            Vec3 at = lerp(d.joint[0], d.joint[1], 0.46f + 0.15f * float(k)) + up * (d.radius[0] - 0.0010f);
            Vec3 half = normalise(d.across) * (0.0052f - 0.0006f * float(k));
            plates.push_back(capsule_field(at - half, at + half, 0.0026f, 0.0026f));
        }
    }
    arm.add(ArmBuilder::Follow::hand, join(plates, 0.0015f), finish, 0.0017f, 900, 1.1f);
}

// Armour in two parts: a shield that moves with the back of the hand, and separate plates that
// move with the digits.
void add_back_plate(ArmBuilder& arm, int finish) {
    const Hand& hand = arm.hand();
    Field glove = hand.whole();
    Outline plan = outline({{-0.036f, 0.012f, 0.006f},
                            {0.022f, 0.012f, 0.006f},
                            {0.030f, 0.034f, 0.008f},
                            {0.028f, 0.064f, 0.004f},
                            {-0.040f, 0.056f, 0.004f},
                            {-0.044f, 0.034f, 0.008f}},
                           20);
    // The outer face is the glove grown by 5.8 mm, so the shield follows the hand's curve while
    // the outline trims its sides. The rib is grown by 9 mm and stands 3.2 mm higher.
    Field shield = common(grown(glove, 0.0058f), extruded_field(plan, 0.004f, 0.05f, 0.002f), 0.0025f);
    Field rib = common(grown(glove, 0.0090f),
                       extruded_field(outline({{-0.012f, 0.018f, 0.004f},
                                               {0.002f, 0.018f, 0.004f},
                                               {0.006f, 0.058f, 0.003f},
                                               {-0.016f, 0.055f, 0.003f}},
                                              20),
                                      0.004f, 0.05f, 0.002f),
                       0.0025f);
    arm.add(ArmBuilder::Follow::back_of_hand, join(shield, rib, 0.002f), finish, 0.0024f, 1100);
    // A plate on each bone of the fingers.
    std::vector<Field> plates;
    for (int i = 0; i < kDigits; ++i) {
        const Digit& d = hand.digits()[size_t(i)];
        // Fingers get plates on their first two bones, the thumb on its outer two, as its first
        // bone lies in the ball of the palm.
        for (size_t k = i == 4 ? 1 : 0; k < 2 + size_t(i == 4); ++k) {
            Vec3 way = normalise(d.joint[k + 1] - d.joint[k]),
                 side = normalise(d.across - way * glm::dot(d.across, way)), up = glm::cross(side, way);
            float length = glm::distance(d.joint[k], d.joint[k + 1]),
                  r = lerp(d.radius[k], d.radius[k + 1], 0.5f);
            // The first plate sits further out, clear of the shield. On an index bone of 42 mm it
            // is 21.8 mm long, from about 15 to 37 mm, which leaves the joints free to bend.
            Transform at{Mat3(side, way, up),
                         lerp(d.joint[k], d.joint[k + 1], k == 0 ? 0.62f : 0.54f) + up * (r * 0.92f)};
            plates.push_back(
                placed(box_field({}, {r * 1.55f, length * (k == 0 ? 0.52f : 0.66f), 0.0060f}, 0.0022f), at));
        }
    }
    arm.add(ArmBuilder::Follow::hand, join(plates), finish, 0.0021f, 1700);
}

// Adds a shaft widening down the forearm, with rim, strap and buckle. Its rings have fixed sizes
// and ignore the hand's style.
void add_gauntlet(ArmBuilder& arm, const GloveLook& look) {
    std::vector<Ring> rings{{{0, -0.004f, 0}, {0.0245f, 0.0330f}, 2.4f},
                            {{0, -0.030f, 0}, {0.0280f, 0.0345f}, 2.3f},
                            {{0, -0.070f, 0}, {0.0405f, 0.0440f}, 2.1f},
                            {{0, -0.120f, 0}, {0.0490f, 0.0510f}, 2},
                            {{0, -0.165f, 0}, {0.0520f, 0.0540f}, 2}};
    Folds folds(Folds::strewn(9, 0.012f, 0.060f, 0.1f, 0.0085f, 0.0034f, 81), 0.2f);
    Folds slack(Folds::strewn(8, 0.050f, 0.140f, 0.5f, 0.0120f, 0.0034f, 82), 0.28f);
    auto wrinkles = [folds, slack](Vec3 p) {
        return folds(turns(p.x, p.z), -p.y) + slack(turns(p.x, p.z), -p.y);
    };
    // Takes distances down the arm as positive numbers: slab(0.140, 0.150) is centred at y =
    // -0.145.
    auto slab = [](float from, float to) {
        return box_field({0, -(from + to) / 2, 0}, {0.3f, to - from, 0.3f}, 0.002f);
    };
    Field shaft = limb_field(rings, {0, 0, 1});
    Field rim = common(grown(shaft, 0.0026f), slab(0.140f, 0.150f), 0.002f);
    // Smooth and wrinkled shafts pass through the same trimming, so both end at the same edges and
    // carry the same smooth rim.
    auto dressed = [&](const Field& f) { return join(common(f, slab(0.012f, 0.148f), 0.002f), rim, 0.002f); };
    int finish = arm.finish([look](const Spot& spot) {
        Vec3 p = spot.position;
        Paint out = leather_paint(spot, look.leather, look.wear, 5);
        Seam seam;
        // On the thumb's side the distance is a whole metre, which keeps the seam off that half.
        seam.add(p.x < 0 ? p.z : 1.0f, p.y, 0.0022f);  // along the side of the little finger
        seam.add(-0.134f - p.y, turns(p.x, p.z) * 0.3f, 0.001f, 0.0036f, 0.0004f);
        out.height += seam.height;
        out.color = lerp(out.color, look.thread, seam.thread * 0.7f);
        return out;
    });
    arm.add(ArmBuilder::Follow::hand, dressed(shaft), finish, 0.0052f, 2000, 0.85f,
            dressed(raised(shaft, wrinkles, 0.006f)));
    // Held by a strap with its buckle.
    Field strap = common(grown(shaft, 0.0024f), slab(0.030f, 0.047f), 0.001f);
    // The inner box starts 2 mm above the buckle's underside, so it sinks a recess and leaves a
    // floor.
    Field buckle = cut(box_field({-0.004f, -0.0385f, 0.0325f}, {0.024f, 0.024f, 0.0050f}, 0.0015f),
                       box_field({-0.004f, -0.0385f, 0.0350f}, {0.014f, 0.015f, 0.0060f}, 0.001f), 0.0005f);
    int band_finish = arm.finish(
        [look](const Spot& spot) { return leather_paint(spot, look.leather * 0.55f, look.wear, 6); });
    int metal = arm.finish([](const Spot& spot) {
        Paint out;
        out.color =
            lerp(Vec3(0.060f, 0.052f, 0.040f), Vec3(0.26f, 0.23f, 0.18f), smoothstep(0.2f, 0.9f, spot.edge)) *
            lerp(0.5f, 1.0f, spot.open);
        return out;
    });
    arm.add(ArmBuilder::Follow::hand, strap, band_finish, 0.0030f, 500);
    arm.add(ArmBuilder::Follow::hand, buckle, metal, 0.0018f, 260);
}

// Three layers over the wrist, grown by 2.2, 3.6 and 5.2 mm for band, loose end and tab, so no two
// outer faces coincide.
void add_wrist_strap(ArmBuilder& arm, Vec3 color, int tab_finish) {
    Field wrist = arm.hand().palm();
    constexpr float kMiddle = -0.0165f;
    // The loose end lies on the back of the wrist, with a tab to pull.
    Field end = common(grown(wrist, 0.0036f),
                       box_field({-0.004f, kMiddle, 0.02f}, {0.036f, 0.0185f, 0.03f}, 0.0025f), 0.0015f);
    Field tab = common(grown(wrist, 0.0052f),
                       box_field({0.0165f, kMiddle, 0.02f}, {0.0125f, 0.0165f, 0.03f}, 0.003f), 0.002f);
    int band_finish = arm.finish([color](const Spot& spot) {
        constexpr float kFlat = 0.74f, kAround = 0.18f;  // wrists are wider than thick
        const Vec3 p = spot.position;
        // Squeezing x before taking the angle spaces the weave evenly round an oval wrist. Turns
        // then become metres: a quarter turn is 45 mm.
        const float round = turns(p.x * kFlat, p.z) * kAround, off = std::abs(p.y - kMiddle);
        Paint out = cloth_paint(spot, round, spot.position.y, color, 7, 0.0022f);
        Seam edge;
        // off has no sign, so one call gives two stitch lines, 7.2 mm either side of the middle
        // and 3.3 mm inside the edges.
        edge.add(off - 0.0072f, round, 0, 0.0030f, 0);
        out.height += edge.height;
        out.color = lerp(out.color, color * 2.2f, edge.thread * 0.5f);
        return out;
    });
    arm.add(ArmBuilder::Follow::hand, strap_round(wrist, kMiddle - 0.0105f, kMiddle + 0.0105f, 0.0022f),
            band_finish);
    arm.add(ArmBuilder::Follow::hand, end, band_finish, 0.0021f, 320);
    arm.add(ArmBuilder::Follow::hand, tab, tab_finish, 0.0019f, 220);
}

}  // namespace standin
