/*
 * Shapes and paints a glove around a modelled hand, then lays hard plates and a strap over it. The
 * shapes are distance fields taken from the arm's own hand, and the glove and skin paints ask that
 * hand where a spot lies, so pattern and shape agree. One signed distance both picks leather or
 * fabric and places the seam between them. Finishes are registered before the meshes that carry
 * their numbers.
 */
#include "standin/soldier_gloves.h"

#include <algorithm>

#include "standin/kit/grain.h"
#include "standin/soldier_limb.h"

namespace standin {
namespace {

// Metres past the edge of the leather; below 0 lies the fabric.
float onto_leather(const Hand::Place& at) {
    if (at.digit < 0) {
        float web =
            std::min(at.across - 0.0225f, at.along - 0.026f) * 0.8f;  // between thumb and index finger
        // The larger value wins, so leather covers a spot that is either low enough on the palm
        // side or inside the web by the thumb.
        return std::max(-0.0035f - at.up, web);
    }
    // The min is positive inside the patch; the minus sign turns that inside into fabric and
    // leaves the rest of this digit leather.
    if (at.digit == 4)  // but for a patch on its back
        return -std::min({at.up - 0.2f * at.radius, 0.0078f - std::abs(at.across), at.along - 0.030f,
                          at.length - 0.026f - at.along});
    // Leather is the underside or the last 17 mm. With a radius of 10 mm, a spot at up -5 mm gives
    // -3 + 5 = 2 mm, which is leather.
    return std::max(-0.30f * at.radius - at.up, at.along - (at.length - 0.0170f));
}

// Creases on the side of the palm where joints bend, bunched fabric on the other.
float at_joints(const Hand& hand, const Hand::Place& at) {
    if (at.digit < 0) return 0;
    const Digit& d = hand.digits()[size_t(at.digit)];
    float sum = 0, where = 0;
    // Adding up the first two segment lengths puts where at joints 1 and 2, in the same measure as
    // at.along.
    for (size_t k = 1; k < 3; ++k) {
        where += glm::distance(d.joint[k - 1], d.joint[k]);
        float off = at.along - where, near = std::max(0.0f, 1 - std::abs(off) / 0.0075f);
        if (near <= 0) continue;
        // Creases repeat every 2.7 mm from the joint and fade out at 7.5 mm. One that is 2.7 mm
        // away keeps 0.64 of its depth, one at 5.4 mm keeps 0.28.
        float line = std::abs(off / 0.0027f - std::round(off / 0.0027f));  // 0 in a crease
        sum -= near * smoothstep(0.28f, 0.0f, line) * (at.up < 0 ? 0.00060f : 0.00045f);
    }
    return sum;
}

Paint glove_paint(const Hand& hand, const GloveLook& look, const Spot& spot) {
    Hand::Place at = hand.locate(spot.position);
    // With no fabric the distance is fixed at 1, so the whole glove takes the leather branch and
    // the seam below is skipped.
    float leather = look.fabric > 0 ? onto_leather(at) : 1, along = at.along, round = at.across;
    Paint out;
    if (leather > 0) {
        out = leather_paint(spot, look.leather, look.wear);
        // A second layer on the palm, where the gun rubs.
        if (at.digit < 0 && at.up < 0) {
            // Positive inside a patch 36 mm along the hand and 48 mm across, negative outside; the
            // seam follows its zero line.
            float edge =
                std::min({0.018f - std::abs(at.along - 0.046f), 0.024f - std::abs(at.across + 0.006f)});
            Seam patch;
            patch.add(edge, at.along + at.across);
            out.height += (edge > 0 ? 0.0005f : 0) + patch.height;
            out.color = lerp(out.color * (edge > 0 ? 0.86f : 1.0f), look.thread, patch.thread * 0.6f);
        }
    } else {
        out = cloth_paint(spot, round, along, look.back);
        float v = knit(round, along, 0.0019f);
        out.color *= 0.72f + 0.45f * v;
        out.height += v * 0.00022f;
    }
    float creases = at_joints(hand, at);
    out.height += creases;
    // Creases are zero or negative, so this darkens. A crease 0.0006 deep gives 1 - 0.42 = 0.58 of
    // the colour.
    out.color *= 1 + creases * 700;
    if (look.fabric > 0) {
        Seam seam;
        seam.add(leather, along + round * 0.3f, 0.0021f, 0.0030f);
        out.color = lerp(out.color, look.thread, seam.thread * 0.75f);
        // Darkens the groove of the seam but spares the thread, which would otherwise vanish into
        // it.
        if (seam.height < -0.0002f && seam.thread < 0.3f) out.color *= 0.55f;
        out.height += seam.height;
    }
    return out;
}

Paint bare_paint(const Hand& hand, const Spot& spot) {
    Hand::Place at = hand.locate(spot.position);
    Paint out = skin_paint(spot);
    float creases = at_joints(hand, at) * 0.6f;
    out.height += creases;
    // Green and blue lose more than red, so creases redden. At -0.00036 the factors are about
    // 0.89, 0.82 and 0.80.
    out.color *= Vec3(1) + creases * Vec3(300, 500, 550);
    if (at.digit >= 0 && at.up > 0) {  // the nail
        float tip = at.length - at.along;
        // Positive on the nail: from 2 to 13.5 mm behind the tip and within 5.8 mm of the middle
        // line.
        float nail = std::min({0.0135f - tip, tip - 0.002f, 0.0058f - std::abs(at.across)});
        out.color = lerp(out.color, Vec3(0.50f, 0.30f, 0.22f), smoothstep(0.0f, 0.0008f, nail));
        out.height +=
            smoothstep(0.0f, 0.0006f, nail) * 0.0003f - band(nail, -0.0008f, 0.0002f, 0.0004f) * 0.0003f;
    }
    return out;
}

}  // namespace

void add_glove(ArmBuilder& arm, const GloveLook& look) {
    const Hand& hand = arm.hand();
    // Worn gloves are never smooth.
    auto dents = [](Vec3 p) { return (layers(p * 95.0f, 2, 31) - 0.5f) * 0.0022f; };
    Field glove = hand.whole(), worn = raised(glove, dents, 0.0015f);
    // The look is copied because callers may pass a temporary, as make_swat does. The arm is held
    // by reference, so it must outlive the use of this finish.
    int finish = arm.finish([&arm, look](const Spot& spot) { return glove_paint(arm.hand(), look, spot); });
    if (look.bare_from >= 1) {
        arm.add(ArmBuilder::Follow::hand, glove, finish, 0.0031f, 6400, 1, worn);
        return;
    }
    int skin = arm.finish([&arm](const Spot& spot) { return bare_paint(arm.hand(), spot); });
    auto covered = [&hand, share = look.bare_from](Vec3 p) {
        Hand::Place at = hand.locate(p);
        // Negative where the glove stays. A share of 0.6 on a 70 mm digit cuts it at 42 mm; the
        // fixed -0.02 keeps the palm's surface whole.
        return at.digit < 0 ? -0.02f : at.along - at.length * share;
    };
    Field shell(
        [&hand, glove, covered](Vec3 p) {
            float d = glove(p);
            // The max can only raise d, so a point more than 10 mm outside stays outside, and the
            // costlier locate is skipped there.
            return d > 0.01f ? d : std::max(d, covered(p));
        },
        glove.box());
    arm.add(ArmBuilder::Follow::hand, shell, finish, 0.0031f, 4600, 1, worn);
    HandStyle bare = hand.style();
    // At full bulk the bare digits would share their surface with the glove they come out of.
    bare.bulk *= 0.90f;
    Hand inside(bare);
    std::vector<Field> tips;
    for (int i = 0; i < kDigits; ++i) tips.push_back(inside.digit(i));
    arm.add(ArmBuilder::Follow::hand, join(tips), skin, 0.0029f, 3600);
}

void add_knuckle_guard(ArmBuilder& arm, int finish) {
    const Hand& hand = arm.hand();
    Field glove = hand.whole();
    auto surface = [&](Vec3 p) {  // straight above a point
        p.z = 0.035f;
        // Walks down from above by nine tenths of the remaining distance. Over flat ground 10 mm
        // becomes 1 mm, then 0.1 mm; a point that lands inside gets a negative distance and moves
        // back up.
        for (int i = 0; i < 24; ++i) p.z -= glove(p) * 0.9f;
        return p;
    };
    std::vector<Field> shells, ribs;
    for (int i = 0; i < 4; ++i) {
        const Digit& d = hand.digits()[size_t(i)];
        Vec3 top = surface(d.joint[0] + Vec3(0, -0.0050f, 0)), out = slope(glove, top, 0.003f);
        // The added 1.5 along y keeps the four shells nearly parallel. Even a finger at right
        // angles to y would turn its shell only about 34 degrees.
        Vec3 way = normalise(normalise(d.joint[1] - d.joint[0]) + Vec3(0, 1.5f, 0));
        Vec3 x = normalise(glm::cross(way, out));
        // Columns are width, length and outward normal, so z in the fields below is height above
        // the glove.
        Transform at{Mat3(x, normalise(glm::cross(out, x)), out), top};
        float wide = i == 3 ? 0.0170f : 0.0195f;
        // A low shell, higher over the knuckle itself, with a rib along it.
        shells.push_back(
            placed(join(box_field({0, 0, 0.0008f}, {wide, 0.0275f, 0.0056f}, 0.0026f),
                        egg_field({0, 0.0015f, 0.0020f}, {wide * 0.42f, 0.0115f, 0.0042f}), 0.003f),
                   at));
        for (float off : {-0.0042f, 0.0f, 0.0042f})
            ribs.push_back(placed(
                capsule_field({off, -0.0070f, 0.0052f}, {off, 0.0085f, 0.0056f}, 0.0009f, 0.0009f), at));
    }
    // The shells are joined before the capsules are cut from them, so the blend between neighbours
    // cannot fill the cuts.
    Field plate = cut(join(shells, 0.0035f), join(ribs), 0.0008f);
    arm.add(ArmBuilder::Follow::back_of_hand, plate, finish, 0.0019f, 1500, 1.1f, plate);
}

void add_finger_plates(ArmBuilder& arm, int finish) {
    const Hand& hand = arm.hand();
    std::vector<Field> plates;
    for (int i = 0; i < 4; ++i) {
        const Digit& d = hand.digits()[size_t(i)];
        Vec3 way = normalise(d.joint[1] - d.joint[0]), up = glm::cross(d.across, way);
        for (int k = 0; k < 3; ++k) {  // three ribs a finger
            // Ribs sit at 0.46, 0.61 and 0.76 of the first segment. Each centre lies 1 mm under
            // the finger's surface, so a radius of 2.6 mm leaves about 1.6 mm showing.
            Vec3 at = lerp(d.joint[0], d.joint[1], 0.46f + 0.15f * float(k)) + up * (d.radius[0] - 0.0010f);
            Vec3 half = normalise(d.across) * (0.0052f - 0.0006f * float(k));
            plates.push_back(capsule_field(at - half, at + half, 0.0026f, 0.0026f));
        }
    }
    arm.add(ArmBuilder::Follow::hand, join(plates, 0.0015f), finish, 0.0017f, 900, 1.1f);
}

void add_wrist_strap(ArmBuilder& arm, Vec3 color, int tab_finish) {
    // Strap, loose end and tab are slices of this one shape grown by 2.1, 3.6 and 5.2 mm. Keep
    // that order, or an upper layer sinks into the one below.
    Field wrist = arm.hand().palm();
    constexpr float kMiddle = -0.0165f;
    Field strap =
        common(grown(wrist, 0.0021f), box_field({0, kMiddle, 0}, {0.1f, 0.021f, 0.1f}, 0.001f), 0.0012f);
    // The loose end lies on the back of the wrist, with a tab to pull.
    Field end = common(grown(wrist, 0.0036f),
                       box_field({-0.004f, kMiddle, 0.02f}, {0.036f, 0.0185f, 0.03f}, 0.0025f), 0.0015f);
    Field tab = common(grown(wrist, 0.0052f),
                       box_field({0.0165f, kMiddle, 0.02f}, {0.0125f, 0.0165f, 0.03f}, 0.003f), 0.002f);
    int band_finish = arm.finish([color](const Spot& spot) {
        // Taking the absolute offset mirrors the stitching, so one seam draws two lines, 7.2 mm
        // either side of the middle.
        float round = spot.position.x, off = std::abs(spot.position.y - kMiddle);
        Paint out = cloth_paint(spot, round, spot.position.y, color, 7);
        Seam edge;
        edge.add(off - 0.0072f, round, 0, 0.0030f, 0);
        out.height += edge.height;
        out.color = lerp(out.color, color * 2.2f, edge.thread * 0.5f);
        return out;
    });
    arm.add(ArmBuilder::Follow::hand, strap, band_finish, 0.0028f, 420);
    arm.add(ArmBuilder::Follow::hand, end, band_finish, 0.0024f, 240);
    arm.add(ArmBuilder::Follow::hand, tab, tab_finish, 0.0019f, 220);
}

}  // namespace standin
