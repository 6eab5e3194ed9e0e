// An armoured four-wheeler. The game paints it anew by the names of its materials, so its shape must tell all.
#include "standin/cars/kit/car.h"

namespace standin {
namespace {

// Draws an armoured car as one solid model, in centimetres, with its front toward +z.
// Cross-sections listed from tail to nose are joined into a hull, and the wheel arches are cut out
// of it before it is added. Plates, slits and fittings are then laid on the flanks and the
// windscreen by slopes worked out from the same cross-sections, so a change to those numbers must
// be carried into the later ones by hand. The material name set last holds for the pieces added
// after it, which makes the order of the blocks matter.
struct Station {
    float z, bottom, knee, belt, top, half, half_top;
};

Bytes make_armoured() {
    Thing it("blindado", {2.55f, 2.46f, 5.9f});
    it.crease = 25;
    Age age{.dirt = 0.6f, .splash = 0.7f, .streaks = 0.5f};
    // The numbers that finish gives back are what later calls to add and copies take; 1401 and
    // 1402 seed two different patterns of wear.
    int paint = it.finish(aged(
        coated({.color = {0.3f, 0.23f, 0.12f}, .gloss = 0.15f, .rust = 0.25f, .chips = 0.7f}, 1401), age));
    int rubber = it.finish(aged(black_rubber(), {.dirt = 0.8f})),
        iron = it.finish(
            aged(coated({.color = Vec3(0.04f), .gloss = 0.3f, .rust = 0.4f, .chips = 0.8f}, 1402), age));

    it.material = "Pintura";
    std::vector<std::vector<Vec3>> rings;
    // The drop from top 206 at z 112 to 152 at z 164 is the sloping windscreen.
    for (const Station& s : {Station{-284, 96, 112, 130, 186, 108, 82},
                             {-276, 78, 108, 132, 202, 117, 88},
                             {-60, 68, 106, 134, 206, 120, 90},
                             {112, 66, 106, 134, 206, 120, 90},
                             {164, 66, 106, 133, 152, 120, 98},
                             {256, 74, 104, 121, 129, 115, 97},
                             {284, 92, 102, 108, 114, 102, 88}}) {
        std::vector<Vec3> ring;
        // Half a ring, from the underside up to the roof. The second loop walks it backwards with
        // x negated, so each ring has eight points in one unbroken round, and each point meets its
        // fellow in the next ring.
        const Vec2 right[] = {
            {s.half * 0.5f, s.bottom}, {s.half, s.knee}, {s.half, s.belt}, {s.half_top, s.top}};
        for (Vec2 p : right) ring.push_back({p, s.z});
        for (int i = 3; i >= 0; --i) ring.push_back({-right[i].x, right[i].y, s.z});
        rings.push_back(ring);
    }
    Solid hull = loft(rings);
    // Cylinders of radius 66 about the wheel centres leave 10 round a tyre of radius 56. They
    // reach from x 67 to 157, so they break through the flank at 120 but leave the middle of the
    // hull whole.
    for (float axle : {172.0f, -166.0f})
        for (float side : {-1.0f, 1.0f})
            hull = cut(hull, lathe({{-45, 66}, {45, 66}}, 16, {side * 112, 56, axle}));
    it.add(hull, paint);
    // Doors, hatches and plates that were bolted on; slits with thick frames.
    Vec3 lean = normalise(Vec3(72, 30, 0));
    // The flank leans in from x 120 at y 134 to x 90 at y 206, 30 across for 72 up, hence the
    // normal (72, 30, 0). At y 170 the formula gives x 105.
    auto on_side = [&](float z, float y) { return facing(lean, {120 - (y - 134) * 30 / 72, y, z}); };
    auto plate = [&](float z, float wide, float y, float high) {
        Solid s = extrude(outline({{-wide / 2, -high / 2, -5},
                                   {wide / 2, -high / 2, -5},
                                   {wide / 2, high / 2, -5},
                                   {-wide / 2, high / 2, -5}}),
                          -1, 2, 0.6f);
        // The second transform mirrors the placed plate to the other flank, so one call makes a
        // pair.
        Transform t = on_side(z, y);
        it.copies({t, mirrored_at({}) * t}, s, paint);
    };
    plate(64, 78, 170, 62), plate(-38, 96, 170, 62), plate(-160, 110, 170, 62);
    // Below the belt the flank is upright, so these need no lean; their backs sink 0.9 into it and
    // leave no gap.
    it.copies({at({120, 0, 0}), mirrored_at({-120, 0, 0})},
              block({0.6f, 118, 64}, {3, 26, 78}, 0.8f).add(block({0.6f, 118, -40}, {3, 24, 92}, 0.8f)),
              paint);
    // A disc drawn flat is turned to face up. Its base at 205 lies 1 below the roof at 206.
    Solid roof = extrude(circle({}, 44, 16), 0, 6, 1).turned({1, 0, 0}, -90).moved({0, 205, -20});
    it.add(roof, paint);
    for (int i = 0; i < 6; ++i) {  // shields round the hatch
        // The shield at 240 degrees is left out, which opens the ring toward the rear on the -x
        // side.
        if (i == 4) continue;
        // Turned about the origin first and moved to z -20 after, so that the shields circle the
        // hatch and not the middle of the car. Their tops reach 246, the height given to the
        // Thing.
        it.add(block({0, 227, 40}, {42, 38, 2.4f}, 0.5f)
                   .turned({0, 1, 0}, 60.0f * float(i), {0, 0, 0})
                   .moved({0, 0, -20}),
               paint);
    }
    it.add(block({0, 209, -190}, {62, 5, 54}, 1.2f), paint);
    it.add(block({0, 130, 212}, {110, 4, 62}, 1), paint);
    for (float s : {-1.0f, 1.0f}) {
        it.add(block({s * 74, 112, 278}, {26, 18, 16}, 2), paint);  // lamps within their boxes
        // Over the front wheels.
        it.add(block({s * 106, 88, 176}, {30, 4, 150}, 1).moved({0, 40, -4}), paint);
        // The front pair ends up at y 128 and z 172 after its move. Both pairs have their
        // undersides at 126, above the arches, which end at 122.
        it.add(block({s * 106, 128, -170}, {30, 4, 150}, 1), paint);
        it.add(block({s * 92, 150, -292}, {22, 50, 5}, 1), paint);
    }
    it.add(block({0, 156, -282}, {96, 66, 5}, 1), paint);

    it.material = "Ferro";
    // From z 112 to 164 the screen falls 54 over 52, so (0, 52, 54) stands square to it.
    Vec3 ahead = normalise(Vec3(0, 52, 54));
    // The pane is 2 larger each way than the hole in its frame, so its edges are hidden in the
    // frame.
    for (float s : {-1.0f, 1.0f})
        it.add(extrude(rounded_rect({}, {68, 34}, 3, 90), -1, 2.2f, 0.8f, {rounded_rect({}, {58, 24}, 2, 90)})
                   .add(pane({0, 0, 0.5f}, {60, 26}))
                   .placed(facing(ahead, {s * 40, 180, 139})),
               iron);
    // The frame starts 1.5 out from the flank while the plates reach 2, so it is rooted in the
    // plate. Each z passed below must keep the slit, 40 wide, within one of the three plates.
    auto slit = [&](float z) {
        Transform t = on_side(z, 178);
        it.copies(
            {t, mirrored_at({}) * t},
            extrude(rounded_rect({}, {40, 20}, 3, 90), 1.5f, 4.5f, 0.8f, {rounded_rect({}, {30, 11}, 2, 90)})
                .add(pane({0, 0, 3}, {32, 13})),
            iron);
    };
    slit(66), slit(-38), slit(-130), slit(-190);
    for (float s : {-1.0f, 1.0f}) {
        // Turning by -90 about y brings the lathe's +x end to +z, so the lamp looks forward from
        // the face of its box at 286.
        it.add(lathe({{0, 7}, {2, 7}, {1, 5}, {0, 0}}, 12).turned({0, 1, 0}, -90).moved({s * 74, 112, 286}),
               iron);
        it.add(bent_pipe({{s * 117, 150, 128}, {s * 124, 160, 140}, {s * 124, 178, 140}}, 1.4f, 4, 6)
                   .add(block({s * 121, 184, 140}, {11, 20, 3}, 1)),
               iron);
        it.add(rod({s * 119, 84, -60}, {s * 119, 84, 70}, 3.2f, 7), iron);  // steps
        for (float z : {-58.0f, 68.0f}) it.add(rod({s * 104, 92, z}, {s * 119, 84, z}, 2.2f, 6), iron);
        for (float z : {30.0f, -85.0f})
            it.add(bent_pipe({{s * 121, 124, z}, {s * 125, 124, z}, {s * 125, 142, z}, {s * 117, 142, z}}, 1,
                             1.5f, 5),
                   iron);
        it.add(lathe({{-6, 6}, {6, 6}}, 10).turned({0, 1, 0}, 90).moved({s * 80, 88, 287}), iron);
    }
    it.add(block({0, 86, 287}, {200, 16, 7}, 1.5f), iron);
    it.add(rod({96, 160, -236}, {96, 225, -246}, 4.5f, 9), iron);
    it.add(rod({0, 62, 172}, {0, 62, -166}, 8, 8)
               .add(rod({-92, 56, 172}, {92, 56, 172}, 8, 8))
               .add(rod({-92, 56, -166}, {92, 56, -166}, 8, 8)),
           iron, 0.4f);

    std::vector<Transform> four;
    // The wheels at -x are mirrored, not just moved, so that the dished side of the disc looks
    // outward on both sides.
    for (float axle : {172.0f, -166.0f})
        for (float s : {1.0f, -1.0f})
            four.push_back(s > 0 ? at({109, 56, axle}) : mirrored_at({-109, 56, axle}));
    Solid disc = lathe({{-15, 31}, {13, 31}, {12, 28}, {5, 26}, {4, 17}, {10, 14}, {11, 7}, {9, 0}}, 18);
    for (int i = 0; i < 8; ++i)
        disc.add(bolt(Vec3(5, 21, 0), {1, 0, 0}, 1.8f).turned({1, 0, 0}, 45.0f * float(i)));
    it.copies(four, disc, iron);
    it.material = "Pneu";
    Solid rubber_shape = tyre(56, 33, 30, 26);
    // 26 lugs a side stand 13.8 degrees apart; those at +x are half a step on, so the two rows
    // interlock.
    for (int i = 0; i < 26; ++i)  // lugs
        for (float s : {-1.0f, 1.0f})
            rubber_shape.add(block({s * 8.5f, 56, 0}, {13, 3.4f, 5})
                                 .turned({1, 0, 0}, (float(i) + (s > 0 ? 0.5f : 0.0f)) * 360 / 26));
    it.copies(four, rubber_shape, rubber);
    it.add(tyre(44, 24, 24, 20).turned({0, 1, 0}, 90).moved({-52, 152, -294}), rubber);
    return it.file();
}
const Asset armoured(prop("blindado"), make_armoured);

}  // namespace
}  // namespace standin
