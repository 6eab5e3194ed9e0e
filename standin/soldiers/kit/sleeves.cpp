/*
 * Dresses an arm piece by piece: sleeve, cuffs, watch, cord and plates. Each piece is modelled as
 * a field or solid, given a finish that paints a spot from its position, and handed to the
 * ArmBuilder with the part of the arm it follows. Lengths are metres, the wrist lies at the origin
 * and the forearm runs toward negative y, so a distance from the wrist appears as -y in the
 * shapes. Shapes and finishes repeat the same measurements, so moving an edge means moving its
 * stitches too.
 */
#include "standin/soldiers/kit/sleeves.h"

#include "standin/kit/grain.h"
#include "standin/soldiers/kit/shapes.h"

namespace standin {
namespace {

using Follow = ArmBuilder::Follow;
using Heap = std::vector<Folds::Fold>;

Heap gather(const std::vector<Heap>& heaps) {
    Heap all;
    for (const Heap& heap : heaps) all.insert(all.end(), heap.begin(), heap.end());
    return all;
}

Field stretch(float from, float to, float round = 0.002f) {  // between two distances from the wrist
    // Distances turn into negative y here: 0.038 to 0.076 gives a box centred on y = -0.057. It is
    // 0.3 wide, enough to reach past the arm on all sides.
    return box_field({0, -(from + to) / 2, 0}, {0.3f, to - from, 0.3f}, round);
}

// The folds are kept beside the two fields because the finish needs them again, to darken the
// cloth exactly where the shape dips.
struct SleeveShape {
    Field body, exact;  // for polygons, and with all its folds
    std::function<float(Vec3)> folds;
};

// from: metres from the wrist where the cloth begins.
SleeveShape shape_sleeve(const ArmBuilder& arm, const SleeveLook& look, float from) {
    // Side is up turned a quarter in the xy plane; the rings above the elbow are shifted along it.
    Vec3 up = arm.up_the_arm(), side{-up.y, up.x, 0};
    std::vector<Ring> rings;
    // Rings that do not lie beyond the start of the cloth are dropped: with from = 0.192 the first
    // one left is at 0.195. Less than 8 cm from the wrist a negative bulk counts as zero, so a
    // slim sleeve is not drawn in there.
    auto below = [&](float y, Vec2 radii, float off = 0, float power = 2) {
        if (y > from)
            rings.push_back(
                {{off, -y, 0}, radii + (y < 0.08f ? std::max(look.bulk, 0.0f) : look.bulk), power});
    };
    // Above the elbow the distance counts from the elbow along the upper arm, as the arm may bend
    // there.
    auto above = [&](float way, Vec2 radii, float off = 0) {
        rings.push_back({arm.elbow() + up * way + side * off, radii + look.bulk, 2});
    };
    below(0.052f, {0.0295f, 0.0350f}, 0, 2.2f), below(0.074f, {0.0325f, 0.0375f}, 0, 2.1f);
    below(0.098f, {0.0415f, 0.0435f}), below(0.145f, {0.0435f, 0.0450f});
    below(0.195f, {0.0475f, 0.0485f}), below(0.238f, {0.0485f, 0.0495f}, -0.004f);
    above(0.03f, {0.0490f, 0.0500f}, -0.002f), above(0.09f, {0.0520f, 0.0530f});
    above(0.17f, {0.0570f, 0.0600f}), above(0.25f, {0.0600f, 0.0640f}), above(0.285f, {0.0560f, 0.0600f});

    // Long slack folds along the forearm, many tight ones where the elbow bends and above the cuff.
    uint32_t s = look.seed;
    Heap large = gather({Folds::strewn(8, 0.09f, 0.22f, 0.5f, 0.019f, 0.0062f, s),
                         Folds::strewn(6, 0.21f, 0.31f, 0.1f, 0.017f, 0.0042f, s + 1),
                         Folds::strewn(4, 0.31f, 0.52f, 0.4f, 0.020f, 0.0050f, s + 2)});
    // The large folds are in this heap too, so the exact shape keeps the folds of the polygons and
    // adds finer ones to them.
    Heap all = gather({large, Folds::strewn(7, 0.080f, 0.115f, 0.05f, 0.0100f, 0.0024f, s + 3),
                       Folds::strewn(10, 0.10f, 0.21f, 0.5f, 0.0110f, 0.0026f, s + 4),
                       Folds::strewn(12, 0.20f, 0.31f, 0.1f, 0.0095f, 0.0020f, s + 5),
                       Folds::strewn(9, 0.31f, 0.52f, 0.4f, 0.0110f, 0.0028f, s + 6)});
    // Folds fade in behind the edge of the cloth, which stays smooth for the cuff: with from =
    // 0.050 there are none up to 0.068 and they have full depth from 0.088 on. The functions hold
    // the arm by reference, so it must live as long as they are called.
    auto folds_of = [&arm, from, depth = look.baggy](const Heap& heap, bool sharp) {
        return [&arm, from, depth, sharp, folds = Folds(heap, ArmBuilder::kGirth)](Vec3 p) {
            Vec2 at = arm.on_sleeve(p);
            return depth * folds(at.x, at.y, sharp) * smoothstep(from + 0.018f, from + 0.038f, at.y);
        };
    };
    Field plain = limb_field(rings, {0, 0, 1});
    std::function<float(Vec3)> folds = folds_of(all, true);
    return {raised(plain, folds_of(large, false), 0.0065f), raised(plain, folds, 0.0085f), folds};
}

int sleeve_finish(ArmBuilder& arm, const SleeveLook& look, std::function<float(Vec3)> folds) {
    // Look and folds are copied into the finish, the arm is not; it has to outlive the paint. On
    // the sleeve, x is the part of a turn round the arm and y the distance from the wrist, so x is
    // multiplied by the girth to get metres.
    return arm.finish([&arm, look, folds = std::move(folds)](const Spot& spot) {
        Vec2 at = arm.on_sleeve(spot.position);
        float round = at.x * ArmBuilder::kGirth;
        // A patch of thicker cloth on the outside of the elbow.
        float u = (at.x - 0.5f) * ArmBuilder::kGirth, v = at.y - 0.235f;
        // Positive inside an ellipse that reaches about 44 mm to either side round the arm and 70
        // mm up and down. The same value places the seam below, so the stitches follow the edge
        // whatever its shape.
        float patch = 0.052f - std::sqrt(u * u * 1.4f + v * v * 0.55f);
        Paint out = cloth_paint(spot, round, at.y, patch > 0 ? look.patch : look.color, 1, 0.0017f);
        // Dirt lies in the creases, the ridges are rubbed.
        out.color *= 1 + std::clamp(folds(spot.position) / 0.004f, -1.0f, 1.0f) * 0.28f;
        if (patch > 0) out.height += 0.0006f;
        Seam seam;
        seam.add(patch, v + u, 0.0030f);
        float under = (at.x - 0.75f) * ArmBuilder::kGirth;  // the long seam, sewn twice
        seam.add(under, at.y, 0.0022f);
        seam.add(under, at.y, 0.0060f, 0.0032f, 0);
        if (look.badge) {
            // Rounding takes the shorter way round, or the badge would break where a turn jumps
            // from 1 to 0: at 0.02 the side is -0.84, which becomes 0.16.
            float side = at.x - 0.86f, x = (side - std::round(side)) * ArmBuilder::kGirth, y = at.y - 0.150f;
            // Distance to the nearest edge of a patch 40 mm wide and 58 mm high, positive within
            // it.
            float inside = std::min(0.020f - std::abs(x), 0.029f - std::abs(y));
            if (inside > 0) {
                // The paint is made anew, so the dirt of the creases does not carry over to the
                // badge.
                out = cloth_paint(spot, round, at.y, look.patch * 1.2f, 3, 0.0024f);
                out.height += 0.0009f;
                // Adding the distance from the middle line bends the stripes into chevrons with
                // the tip toward the elbow, one every 16.5 mm. The mark below also fades out near
                // the edge, to leave a plain border of about 5 mm.
                float stripe = (y + std::abs(x) * 0.75f) / 0.0165f;
                float mark = band(stripe - std::floor(stripe), 0.25f, 0.72f, 0.06f) *
                             smoothstep(0.0045f, 0.0052f, inside);
                out.color =
                    lerp(out.color,
                         Vec3(0.115f, 0.077f, 0.034f) * (0.8f + 0.4f * twill(round, at.y, 0.0016f)), mark);
                out.height += mark * 0.0004f;
            }
            seam.add(inside, x + y, 0.0020f);
        }
        out.height += seam.height;
        out.color = lerp(out.color, out.color * 1.6f + 0.01f, seam.thread * 0.6f);
        // Where the seam pulls the cloth in but no thread covers it, the groove is darkened.
        if (seam.height < -0.0002f && seam.thread < 0.3f) out.color *= 0.65f;
        return out;
    });
}

// A thick band, closed by a tab.
void add_hem(ArmBuilder& arm, const SleeveLook& look, bool with_tab) {
    // A negative bulk is ignored, as for the sleeve near the wrist, so the cuff keeps its least
    // width.
    float b = std::max(look.bulk, 0.0f);
    Field cuff = limb_field({{{0, -0.036f, 0}, {0.0325f + b, 0.0380f + b}, 2.2f},
                             {{0, -0.055f, 0}, {0.0345f + b, 0.0395f + b}, 2.2f},
                             {{0, -0.080f, 0}, {0.0370f + b, 0.0415f + b}, 2.1f}},
                            {0, 0, 1});
    // The hollow for the wrist. It does not grow with the bulk: a bulkier cuff gets a thicker
    // wall, not a wider opening.
    Field room = limb_field(
        {{{0, 0.00f, 0}, {0.0250f, 0.0315f}, 2.2f}, {{0, -0.10f, 0}, {0.0295f, 0.0345f}, 2.1f}}, {0, 0, 1});
    Field ring = cut(common(cuff, stretch(0.038f, 0.076f), 0.002f), room, 0.002f);
    // The tab is cut from the cuff's own shape, grown by 2.4 mm, so it follows the curve and
    // stands out evenly.
    Field tab = common(grown(cuff, 0.0024f),
                       box_field({0.004f, -0.057f, 0.045f}, {0.044f, 0.026f, 0.054f}, 0.004f), 0.0015f);
    int hem = arm.finish([&arm, look](const Spot& spot) {
        Vec2 at = arm.on_sleeve(spot.position);
        Paint out = cloth_paint(spot, at.x * ArmBuilder::kGirth, at.y, look.color * 0.9f);
        Seam seam;
        // Both lines run 4.5 mm inside the edges of the ring, which lie at 0.038 and 0.076.
        for (float line : {0.0425f, 0.0715f}) seam.add(at.y - line, at.x * ArmBuilder::kGirth, 0, 0.0032f, 0);
        out.height += seam.height;
        out.color = lerp(out.color, out.color * 1.6f + 0.01f, seam.thread * 0.6f);
        return out;
    });
    arm.add(Follow::sleeve, ring, hem, 0.0026f, 900, 0.85f);
    if (!with_tab) return;
    int tab_finish = arm.finish([look](const Spot& spot) {
        Vec3 p = spot.position;
        Paint out = cloth_paint(spot, p.x, p.y, look.patch);
        // Centre and half sizes are those of the box that cuts the tab, 44 by 26 mm; change them
        // together.
        float edge = std::min(0.022f - std::abs(p.x - 0.004f), 0.013f - std::abs(p.y + 0.057f));
        Seam seam;
        seam.add(edge, p.x + p.y, 0.0028f, 0.0030f, 0);
        out.height += seam.height;
        out.color = lerp(out.color, out.color * 2.0f + 0.01f, seam.thread * 0.6f);
        return out;
    });
    arm.add(Follow::sleeve, tab, tab_finish, 0.0024f, 300, 0.85f);
}

// Ribbed, over the wrist and the heel of the hand, with a hole for the thumb.
void add_knitted_cuff(ArmBuilder& arm, const SleeveLook& look) {
    // The knit is the hand itself grown by 2.4 mm, kept from y = -0.066 to 0.030. Growing the
    // whole hand wraps the thumb as well, which is why a digit is cut out again.
    Field wrist = grown(arm.hand().whole(), 0.0024f);
    Field hole = arm.hand().digit(4, 0.0045f);
    Field cuff =
        cut(common(wrist, box_field({0, -0.018f, 0}, {0.3f, 0.096f, 0.3f}, 0.002f), 0.0015f), hole, 0.002f);
    int ribs = arm.finish([look](const Spot& spot) {
        Vec3 p = spot.position;
        float round = turns(p.x, p.z) * 0.17f;
        Paint out = cloth_paint(spot, round, p.y, look.color * 0.85f, 19);
        // A triangle wave with one rib every 3 mm, 1 on the ridge and 0 in the furrow. It drives
        // both colour, from 0.62 to 1.17, and height, so light and shape agree.
        float rib = std::abs(round / 0.0030f - std::floor(round / 0.0030f) - 0.5f) * 2;
        out.color *= 0.62f + 0.55f * rib;
        out.height += rib * 0.0007f;
        Seam hem;
        // Sewn 3.5 mm inside the edge at y = 0.030.
        hem.add(0.0265f - p.y, round, 0.0015f, 0.0028f, 0.0004f);
        out.height += hem.height;
        return out;
    });
    arm.add(Follow::hand, cuff, ribs, 0.0028f, 1500);
}

}  // namespace

void add_sleeve(ArmBuilder& arm, const SleeveLook& look, Cuff cuff) {
    constexpr float kBegins = 0.050f;  // inside the cuff, or its end would look out where the wrist bends
    SleeveShape sleeve = shape_sleeve(arm, look, kBegins);
    // Both versions are cut by the same plane, so the polygons and the exact shape end on one
    // line; what lies further from the wrist than kBegins stays.
    for (Field* cloth : {&sleeve.body, &sleeve.exact})
        *cloth = common(*cloth, half_space({0, -kBegins, 0}, {0, 1, 0}, cloth->box()), 0.001f);
    arm.add(Follow::sleeve, sleeve.body, sleeve_finish(arm, look, sleeve.folds), 0.0120f, 0, 0.62f,
            sleeve.exact);
    // A knitted cuff gets the hem as well, without the tab, and comes out from under it.
    if (cuff != Cuff::none) add_hem(arm, look, cuff == Cuff::tab);
    if (cuff == Cuff::knitted) add_knitted_cuff(arm, look);
}

void add_rolled_sleeve(ArmBuilder& arm, const SleeveLook& look) {
    constexpr float kFrom = 0.190f;
    // The cloth begins beneath the first roll, which covers 0.170 to 0.212, so its open end is
    // hidden.
    SleeveShape sleeve = shape_sleeve(arm, look, kFrom + 0.002f);
    int cloth = sleeve_finish(arm, look, sleeve.folds);
    arm.add(Follow::sleeve, sleeve.body, cloth, 0.0100f, 0, 0.55f, sleeve.exact);
    // Turned up twice: two soft rolls that are not quite round.
    auto roll = [&](float at, float thick, uint32_t seed) {
        Field ring = limb_field({{{0, -at + 0.024f, 0}, {0.0455f + thick, 0.0465f + thick}, 2},
                                 {{0, -at - 0.024f, 0}, {0.0485f + thick, 0.0495f + thick}, 2}},
                                {0, 0, 1});
        // Each roll brings its own seed, so the two do not bulge alike.
        auto slack = [seed](Vec3 p) { return (layers(p * 48.0f, 2, seed) - 0.5f) * 0.0060f; };
        return raised(common(ring, stretch(at - 0.021f, at + 0.021f, 0.006f), 0.006f), slack, 0.0035f);
    };
    int hem = arm.finish([&arm, look](const Spot& spot) {
        Vec2 at = arm.on_sleeve(spot.position);
        // The cloth's paler inside.
        Paint out = cloth_paint(spot, at.x * ArmBuilder::kGirth, at.y, look.color * 1.12f, 23);
        Seam seam;
        // The first line is 6 mm inside the lower edge of the inner roll. The second has to lie
        // beyond 0.212, where that roll ends, to be on the outer one.
        for (float line : {0.176f, 0.2155f}) seam.add(at.y - line, at.x * ArmBuilder::kGirth, 0, 0.0032f, 0);
        out.height += seam.height;
        out.color = lerp(out.color, out.color * 1.5f + 0.01f, seam.thread * 0.6f);
        return out;
    });
    // The rolls overlap from 0.201 to 0.212, and the second is 3.5 mm thicker, so it lies on top.
    arm.add(Follow::sleeve, join(roll(0.191f, 0.0020f, 61), roll(0.222f, 0.0055f, 62), 0.003f), hem, 0.0040f,
            1500, 0.8f);

    // The bare forearm: its muscles lie toward the elbow, two tendons at the wrist.
    Field skin_shape = limb_field({{{0, 0.012f, 0}, {0.0160f, 0.0245f}, 2.3f},
                                   {{0, -0.030f, 0}, {0.0178f, 0.0247f}, 2.3f},
                                   {{0, -0.080f, 0}, {0.0245f, 0.0300f}, 2.2f},
                                   {{0.002f, -0.135f, 0.001f}, {0.0330f, 0.0365f}, 2.1f},
                                   {{0.002f, -0.190f, 0.001f}, {0.0390f, 0.0415f}, 2},
                                   {{0, -0.225f, 0}, {0.0400f, 0.0420f}, 2}},
                                  {0, 0, 1});
    // The tendons run beneath the surface of the forearm: at the wrist they reach a depth of
    // 0.0205 where the skin is at about 0.0245. They show through the wide blend of 10 mm with
    // which they are joined to it.
    Field tendons =
        join(capsule_field({0.004f, -0.01f, -0.0175f}, {0.002f, -0.09f, -0.0215f}, 0.0030f, 0.0040f),
             capsule_field({-0.006f, -0.01f, -0.0175f}, {-0.004f, -0.09f, -0.0215f}, 0.0026f, 0.0036f));
    int skin = arm.finish([](const Spot& spot) { return skin_paint(spot); });
    // Skin follows the hand, not the sleeve, and its last ring at 0.225 ends under the rolls,
    // which reach to 0.243.
    arm.add(Follow::hand, join(skin_shape, tendons, 0.010f), skin, 0.0060f, 1300, 0.9f);
}

void add_watch(ArmBuilder& arm) {
    constexpr float kAt = 0.058f;  // metres from the wrist
    // A plain wrist for the strap to be measured on. It reaches 3 cm to either side of the watch,
    // well past the strap, so the strap meets its sides and not its ends.
    Field wrist = limb_field(
        {{{0, -kAt + 0.03f, 0}, {0.0208f, 0.0282f}, 2.3f}, {{0, -kAt - 0.03f, 0}, {0.0240f, 0.0300f}, 2.2f}},
        {0, 0, 1});
    Vec3 top{0, -kAt, 0.0262f}, out{0, 0, 1};
    Field body = join(cylinder_field(top - out * 0.004f, top + out * 0.0065f, 0.0200f, 0.0022f),
                      box_field(top, {0.020f, 0.046f, 0.0070f}, 0.002f), 0.002f);
    // The glass stands 0.5 mm higher than the case, or the case would cover the dial painted on
    // it.
    Field glass = cylinder_field(top, top + out * 0.0070f, 0.0158f, 0.0005f);
    // Two buttons on one side, reaching 2.5 mm out of the round case.
    for (float y : {-0.007f, 0.007f})
        body = join(body, cylinder_field(top + Vec3(0.018f, y, 0.001f), top + Vec3(0.0225f, y, 0.001f),
                                         0.0018f, 0.0005f));
    int rubber = arm.finish([](const Spot& spot) { return rubber_paint(spot, tone::rubber); });
    int dial = arm.finish([top](const Spot& spot) {
        Vec3 q = spot.position - top;
        float r = std::sqrt(q.x * q.x + q.y * q.y), hour = turns(q.x, q.y) * 12;
        // How far the spot is from the nearest hour, times the radius, so that a mark keeps its
        // width toward the rim. A twelfth of a turn is about 0.52 of the radius, so the limit of
        // 0.0009 means nearly 0.5 mm to either side.
        float mark = std::abs(hour - std::round(hour)) * r;
        Paint out;
        out.color = {0.006f, 0.0065f, 0.007f};
        if (r > 0.0118f && r < 0.0145f && mark < 0.0009f) out.color = {0.32f, 0.42f, 0.30f};
        // The direction must have length 1, as 0.60 and 0.80 do, for along and off to be metres. A
        // hand starts 2 mm behind the centre; the longer one ends at 0.0112, short of the marks at
        // 0.0118.
        auto hand = [&](float turn_x, float turn_y, float length, float wide) {
            float along = q.x * turn_x + q.y * turn_y, off = std::abs(q.x * turn_y - q.y * turn_x);
            return along > -0.002f && along < length && off < wide;
        };
        if (hand(0.60f, 0.80f, 0.0078f, 0.0008f) || hand(-0.80f, 0.60f, 0.0112f, 0.0006f))
            out.color = {0.40f, 0.50f, 0.38f};
        return out;
    });
    arm.add(Follow::watch, strap_round(wrist, -kAt - 0.0100f, -kAt + 0.0100f, 0.0026f, 36), rubber);
    arm.add(Follow::watch, body, rubber, 0.0016f, 700, 1.2f);
    arm.add(Follow::watch, glass, dial, 0.0016f, 200, 1.8f);
}

void add_cord(ArmBuilder& arm, Vec3 color) {
    constexpr float kAt = 0.016f;
    Field band_shape =
        common(grown(arm.hand().palm(), 0.0072f), stretch(kAt - 0.0065f, kAt + 0.0065f, 0.003f), 0.003f);
    auto braid = [](Vec3 p) {
        float round = turns(p.x, p.z) * 0.20f, off = (p.y + kAt) / 0.0065f;
        // The distance from the middle of the band shifts the wave, so the strands slant to both
        // sides and meet in the middle. The result lies between -1 and 1 mm.
        float wave = round / 0.0062f + std::abs(off) * 0.9f;
        return (std::abs(wave - std::floor(wave) - 0.5f) * 2 - 0.5f) * -0.0020f;
    };
    int cord = arm.finish([color, braid](const Spot& spot) {
        Vec3 p = spot.position;
        Paint out = cloth_paint(spot, p.x + p.z, p.y, color, 31);
        // The height of the braid becomes light and shade: 1 mm times 500 gives factors from 0.5
        // to 1.5.
        out.color *= 1 + braid(p) * 500;
        return out;
    });
    // The polygons get the smooth band; the braid is in the exact shape alone, made by the
    // function that also paints it.
    arm.add(Follow::watch, band_shape, cord, 0.0024f, 500, 1.1f, raised(band_shape, braid, 0.0012f));
}

void add_vambrace(ArmBuilder& arm, int finish) {
    Field around = limb_field({{{0, -0.050f, 0}, {0.0365f, 0.0410f}, 2.6f},
                               {{0, -0.100f, 0}, {0.0435f, 0.0460f}, 2.6f},
                               {{0, -0.215f, 0}, {0.0520f, 0.0540f}, 2.6f}},
                              {0, 0, 1});
    // Three plates that overlap like scales, open on the inside of the arm; slots and bolts on each.
    std::vector<Field> plates, slots, bolts;
    for (int i = 0; i < 3; ++i) {
        // Plates start every 47 mm and are 53 mm long, so neighbours overlap by 6 mm. They stand
        // 7.6, 5.8 and 4.0 mm off, the one nearest the wrist on top. High follows the arm as it
        // widens, to keep slots and bolts at the surface.
        float from = 0.064f + 0.047f * float(i), middle = from + 0.026f, high = 0.0465f + 0.0052f * float(i);
        Field plate = common(grown(around, 0.0040f + 0.0018f * float(2 - i)),
                             stretch(from, from + 0.053f, 0.003f), 0.003f);
        // The plane is tilted, so the plates reach further round on the side of positive x.
        plates.push_back(
            common(plate, half_space({0, 0, -0.006f}, {-0.25f, 0, -1}, plate.box().grown(0.1f)), 0.003f));
        for (float x : {-0.022f, 0.022f}) {
            slots.push_back(box_field({x, -middle, high}, {0.0055f, 0.026f, 0.02f}, 0.002f));
            bolts.push_back(cylinder_field({x * 1.62f, -middle, high - 0.014f},
                                           {x * 1.70f, -middle, high - 0.0040f}, 0.0036f, 0.0008f));
        }
    }
    // The capsule is longer than what is kept of it, which cuts off its round ends.
    Field ridge = common(capsule_field({0, -0.064f, 0.0440f}, {0, -0.206f, 0.0580f}, 0.0085f, 0.0095f),
                         stretch(0.068f, 0.202f, 0.003f), 0.003f);
    // The slots are cut before ridge and bolts are joined on, so they go through the plates alone.
    arm.add(Follow::forearm, join({cut(join(plates), join(slots), 0.001f), ridge, join(bolts)}, 0.0015f),
            finish, 0.0036f, 2200, 0.9f);
    // At 2.2 mm the straps pass beneath even the lowest plate, one under the first and one under
    // the last, and close the open side of the arm.
    Field straps = join(common(grown(around, 0.0022f), stretch(0.080f, 0.096f, 0.001f), 0.001f),
                        common(grown(around, 0.0022f), stretch(0.172f, 0.188f, 0.001f), 0.001f));
    int web = arm.finish([](const Spot& spot) {
        return cloth_paint(spot, spot.position.x, spot.position.y, tone::dark_cloth, 33);
    });
    arm.add(Follow::forearm, straps, web, 0.0045f, 500, 0.7f);
}

}  // namespace standin
