/*
 * Dresses an arm in a sleeve of folded cloth, closed by a cuff with a tab. The cloth is one limb
 * from the wrist past the elbow, raised by folds twice: coarse ones shape the mesh, and a second
 * field with the fine ones added goes along as its relief. The finishes paint by position, mostly
 * in the coordinates of on_sleeve(), turns round the arm and distance up it, so folds, seams and
 * patch line up. Each finish is registered before the shape that refers to its number.
 */
#include "standin/soldier_sleeves.h"

#include "standin/kit/grain.h"
#include "standin/soldier_limb.h"

namespace standin {
namespace {

using Heap = std::vector<Folds::Fold>;

// Merges the heaps into one height function over the sleeve. It keeps a reference to arm, so the
// arm has to outlive any field made from it.
std::function<float(Vec3)> folds_of(const ArmBuilder& arm, const std::vector<Heap>& heaps, float depth,
                                    bool sharp = true) {
    Heap all;
    for (const Heap& heap : heaps) all.insert(all.end(), heap.begin(), heap.end());
    Folds folds(all, ArmBuilder::kGirth);
    return [&arm, folds, depth, sharp](Vec3 p) {
        Vec2 at = arm.on_sleeve(p);
        // The folds fade in from 0.070 to 0.090 up the sleeve and have half their depth at 0.080,
        // so the cloth lies flat beneath most of the cuff, which ends at 0.076.
        return depth * folds(at.x, at.y, sharp) * smoothstep(0.070f, 0.090f, at.y);
    };
}

}  // namespace

void add_sleeve(ArmBuilder& arm, const SleeveLook& look) {
    Vec3 up = arm.up_the_arm(), side{-up.y, up.x, 0};
    auto on = [&](float way, Vec2 radii, float off = 0) {
        // Rings past the elbow are given by their distance up the upper arm; off shifts them
        // sideways, within the plane in which the arm bends.
        return Ring{arm.elbow() + up * way + side * off, radii, 2};
    };
    std::vector<Ring> rings{{{0, -0.052f, 0}, {0.0295f, 0.0350f}, 2.2f},
                            {{0, -0.074f, 0}, {0.0325f, 0.0375f}, 2.1f},
                            {{0, -0.098f, 0}, {0.0415f, 0.0435f}, 2},
                            {{0, -0.145f, 0}, {0.0435f, 0.0450f}, 2},
                            {{0, -0.195f, 0}, {0.0475f, 0.0485f}, 2},
                            {{-0.004f, -0.238f, 0}, {0.0485f, 0.0495f}, 2},
                            on(0.03f, {0.0490f, 0.0500f}, -0.002f),
                            on(0.09f, {0.0520f, 0.0530f}),
                            on(0.17f, {0.0570f, 0.0600f}),
                            on(0.25f, {0.0600f, 0.0640f}),
                            on(0.285f, {0.0560f, 0.0600f})};
    // Long slack folds along the forearm, many tight ones where the elbow bends and above the cuff.
    uint32_t s = look.seed;
    // Each heap takes a seed of its own, from s to s + 6. Two sleeves whose seeds are less than 7
    // apart would share some of them.
    std::vector<Heap> large{Folds::strewn(6, 0.09f, 0.21f, 0.5f, 0.016f, 0.0052f, s),
                            Folds::strewn(6, 0.21f, 0.31f, 0.1f, 0.017f, 0.0055f, s + 1),
                            Folds::strewn(4, 0.31f, 0.52f, 0.4f, 0.020f, 0.0050f, s + 2)};
    std::vector<Heap> small{Folds::strewn(7, 0.080f, 0.115f, 0.05f, 0.0075f, 0.0026f, s + 3),
                            Folds::strewn(10, 0.10f, 0.21f, 0.5f, 0.0085f, 0.0026f, s + 4),
                            Folds::strewn(12, 0.20f, 0.31f, 0.1f, 0.0085f, 0.0030f, s + 5),
                            Folds::strewn(9, 0.31f, 0.52f, 0.4f, 0.0110f, 0.0028f, s + 6)};
    // The relief repeats the coarse folds, so that it agrees with the mesh and differs from it
    // only by the fine ones.
    small.insert(small.end(), large.begin(), large.end());
    Field plain = limb(rings, {0, 0, 1});
    Field body = raised(plain, folds_of(arm, large, look.baggy, false), 0.0065f);
    int cloth = arm.finish([&arm, look](const Spot& spot) {
        Vec2 at = arm.on_sleeve(spot.position);
        float round = at.x * ArmBuilder::kGirth;
        // A patch of thicker cloth on the outside of the elbow.
        float u = (at.x - 0.5f) * ArmBuilder::kGirth, v = at.y - 0.235f;
        // Positive inside an ellipse that reaches about 0.044 round the arm and 0.070 along it,
        // and 0 on its edge. The same value therefore chooses the cloth and places the seam.
        float patch = 0.052f - std::sqrt(u * u * 1.4f + v * v * 0.55f);
        Paint out = cloth_paint(spot, round, at.y, patch > 0 ? look.patch : look.color);
        if (patch > 0) out.height += 0.0006f;
        Seam seam;
        seam.add(patch, v + u, 0.0030f);
        float under = (at.x - 0.75f) * ArmBuilder::kGirth;  // the long seam
        seam.add(under, at.y, 0.0022f);
        seam.add(under, at.y, 0.0060f, 0.0032f, 0);
        out.height += seam.height;
        // With thread at 1 the colour goes 60% of the way to the lighter one: 0.1 becomes 0.142.
        out.color = lerp(out.color, out.color * 1.6f + 0.01f, seam.thread * 0.6f);
        // Darkens the groove beside the stitches but leaves the thread itself light.
        if (seam.height < -0.0002f && seam.thread < 0.3f) out.color *= 0.65f;
        return out;
    });
    arm.add(ArmBuilder::Follow::sleeve, body, cloth, 0.0100f, 0, 0.62f,
            raised(plain, folds_of(arm, small, look.baggy), 0.0085f));

    // The cuff is a thick band, closed by a tab.
    Field cuff = limb({{{0, -0.036f, 0}, {0.0325f, 0.0380f}, 2.2f},
                       {{0, -0.055f, 0}, {0.0345f, 0.0395f}, 2.2f},
                       {{0, -0.080f, 0}, {0.0365f, 0.0410f}, 2.1f}},
                      {0, 0, 1});
    // The hollow for the wrist. It runs from 0 to -0.10, beyond both ends of the cuff, so that the
    // cut goes right through.
    Field room = limb({{{0, 0.00f, 0}, {0.0250f, 0.0315f}, 2.2f}, {{0, -0.10f, 0}, {0.0295f, 0.0345f}, 2.1f}},
                      {0, 0, 1});
    // Takes distances down the forearm as positive numbers: 0.038 to 0.076 becomes a box round y =
    // -0.057. It hides the slab() of soldier_limb.h within this function.
    auto slab = [](float from, float to) {
        return box_field({0, -(from + to) / 2, 0}, {0.2f, to - from, 0.2f}, 0.002f);
    };
    // The limb reaches past the slab at both ends, so its rounded caps are cut off and the band
    // gets straight edges.
    Field ring = cut(common(cuff, slab(0.038f, 0.076f), 0.002f), room, 0.002f);
    // Cut from the cuff grown by 0.0024, so the tab follows the curve of the band and stands that
    // much proud of it.
    Field tab = common(grown(cuff, 0.0024f),
                       box_field({0.012f, -0.057f, 0.03f}, {0.050f, 0.026f, 0.05f}, 0.004f), 0.0015f);
    int hem = arm.finish([&arm, look](const Spot& spot) {
        Vec2 at = arm.on_sleeve(spot.position);
        Paint out = cloth_paint(spot, at.x * ArmBuilder::kGirth, at.y, look.color * 0.9f);
        Seam seam;
        // Two rows of stitches, each 0.0045 inside an edge of the band, which runs from 0.038 to
        // 0.076. They have to move along with those limits.
        for (float line : {0.0425f, 0.0715f}) seam.add(at.y - line, at.x * ArmBuilder::kGirth, 0, 0.0032f, 0);
        out.height += seam.height;
        out.color = lerp(out.color, out.color * 1.6f + 0.01f, seam.thread * 0.6f);
        return out;
    });
    int tab_finish = arm.finish([look](const Spot& spot) {
        Vec3 p = spot.position;
        Paint out = cloth_paint(spot, p.x, p.y, look.patch);
        // The distance to the nearest edge of the tab. Centre and half sizes repeat the box the
        // tab was cut from, 0.050 by 0.026 round (0.012, -0.057), so both must change together.
        float edge = std::min(0.025f - std::abs(p.x - 0.012f), 0.013f - std::abs(p.y + 0.057f));
        Seam seam;
        seam.add(edge, p.x + p.y, 0.0028f, 0.0030f, 0);
        out.height += seam.height;
        out.color = lerp(out.color, out.color * 2.0f + 0.01f, seam.thread * 0.6f);
        return out;
    });
    arm.add(ArmBuilder::Follow::sleeve, ring, hem, 0.0028f, 1100, 0.85f);
    arm.add(ArmBuilder::Follow::sleeve, tab, tab_finish, 0.0026f, 260, 0.85f);
}

}  // namespace standin
