/*
 * Builds the r_mp5 model and registers it as a GLB asset. Barrel, handguard, receiver, grip and
 * stock are added to the body, while the sights, the cocking lever and the magazine are gathered
 * under the names FerroMira, Ferrolho and Pente. FerroMira is filled in two places, at the front
 * and again at the end, so both sights belong to one named part. The shapes share one frame, with
 * the barrel axis on y 0 and z 0, the muzzle toward -x and the left side at +z. Neighbouring
 * solids overlap slightly, so a moved piece can open a gap next to it.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_mp5() {
    Gun gun("r_mp5");
    int steel = gun.finish(parkerised()), plastic = gun.finish(black_polymer()), dark = gun.finish(rubber());
    int shine = gun.finish(bright_steel()), yellow = gun.finish(brass());

    // Barrel with its three lugs; the tube of the cocking lever above.
    gun.body(lathe({{-340, 5}, {-340, 7.4f}, {-338.5f, 8.4f}, {-286, 8.4f}, {-284, 9.5f}, {-110, 9.5f}}, 18),
             steel);
    // The lug is placed once above the barrel and then turned about the barrel's own axis, so the
    // move must come before the turn. It covers heights 7.1 to 10.1 over a radius of 8.4: 1.3 is
    // sunk and 1.7 stands out.
    for (float turn : {0.0f, 120.0f, 240.0f})
        gun.body(block({-326, 8.6f, 0}, {8, 3, 6}, 0.8f).turned({1, 0, 0}, turn), steel);
    gun.body(lathe({{-339.5f, 0}, {-339.5f, 5}, {-339, 5}}, 14), dark);
    gun.body(lathe({{-322, 0}, {-322, 8}, {-319, 10.5f}, {-60, 10.5f}}, 20, {0, 25, 0}), steel);

    // Front sight: a bridge over both tubes that carries a ring, open at the top where the post's tip stands.
    gun.body(
        extrude(
            outline(
                {{-321, -10, 4}, {-291, -10, 4}, {-289, 20, 4}, {-292, 36, 4}, {-319, 36, 4}, {-322, 20, 4}}),
            -10.5f, 10.5f, 3),
        steel);
    Outline wide = circle({0, 57}, 15, 30), inner = circle({0, 57}, 11.4f, 30);
    Solid hoop = bar(wide, -311, -300, 1.2f, {inner});
    // The notch reaches down to y 67, below the inner top of the ring at 68.4, so it really opens
    // the ring. Its 20 along x exceeds the ring's 11.
    hoop = cut(hoop, block({-305, 72, 0}, {20, 10, 11}));
    gun.add("FerroMira", hoop, steel, 1.3f);
    gun.add("FerroMira",
            extrude(outline({{-317, 34}, {-294, 34}, {-298, 46, 3}, {-313, 46, 3}}), -7, 7, 1.5f), steel);
    // x -305.5 is the middle of the ring, which runs from -311 to -300. The post ends at y 73, 1
    // above the ring's outer top, and needs the notch to pass through.
    gun.add("FerroMira", front_post(-305.5f, 44, 73, 2.8f), steel, 1.5f);

    // Lever on the left, folded forward.
    gun.add("Ferrolho",
            lathe({{0, 4}, {12, 4}, {14, 6.5f}, {30, 7}, {33, 5.5f}}, 14)
                .turned({0, 1, 0}, -62)
                .moved({-262, 26, 8}),
            plastic);
    gun.add("Ferrolho", block({-262, 25, 9}, {14, 9, 5}, 1.5f), steel);
    // Same point as the lever is moved to above; if the lever shifts, this must follow.
    gun.origin("Ferrolho", {-262, 26, 8});

    // Wide handguard, grooved.
    Solid guard = body_along_x({{-286, 0, 44, 34, 14},
                                {-280, -2, 52, 42, 17},
                                {-230, -4, 57, 47, 19},
                                {-150, -4, 57, 47, 19},
                                {-114, -2, 52, 43, 16},
                                {-108, -1, 48, 40, 14}},
                               5);
    // Clears a channel for the upper tube: z -10.5 to 10.5 matches its radius, and y 19 lies below
    // its centre at 25. In x the cut overruns both ends of the guard.
    guard = cut(guard, block({-200, 30, 0}, {260, 22, 21}));
    gun.body(guard, plastic, 1.15f);
    // Eleven ribs on each side, from -262 to -142. The first two turn by 5 degrees and the last by
    // 4 to follow the taper at the ends; multiplying by side mirrors the angle.
    for (float x = -262; x < -130; x += 12)
        for (float side : {1.0f, -1.0f})
            gun.body(block({x, -8, side * 22.6f}, {5, 26, 3}, 1.3f)
                         .turned({0, 1, 0},
                                 side * (x < -238   ? -5.0f
                                         : x > -150 ? 4.0f
                                                    : 0.0f),
                                 {x, 0, side * 22}),
                     plastic);

    // Pressed receiver: a tube above, straight sides below, with its bead.
    Outline section = outline({{-12.5f, -24, 3},
                               {12.5f, -24, 3},
                               {12.5f, 2, 3},
                               {17, 12, 5},
                               {17, 25, 9},
                               {9, 37, 8},
                               {-9, 37, 8},
                               {-17, 25, 9},
                               {-17, 12, 5},
                               {-12.5f, 2, 3}},
                              30);
    Solid receiver = bar(section, -112, 172, 1.2f);
    // A pocket 5 deep in the right wall, from z -17 to -12. The bright block added next has its
    // face at -12.5 and so covers the pocket's floor.
    receiver = cut(receiver, block({-24, 20, -17}, {58, 17, 10}));
    gun.body(receiver, steel, 1.2f);
    gun.body(block({-24, 20, -11}, {60, 16, 3}), shine);
    gun.body(sweep(rounded_rect({}, {4, 2.4f}, 1, 90), {{-100, 6, 14}, {164, 6, 14}}).with_mirror(), steel);
    // The bands are 35.5 wide around a receiver of 34 and reach y 38 over its top at 37, so they
    // show as thin raised straps.
    for (float x : {66.0f, 82.0f}) gun.body(block({x, 28, 0}, {6, 20, 35.5f}, 3), steel);
    gun.body(pin(-100, -14, 12.8f, 4), steel);
    gun.body(extrude(outline({{-86, -22, 1}, {-84, -54, 3}, {-30, -54, 3}, {-28, -22, 1}}), -13.5f, 13.5f, 2),
             steel, 1.1f);
    gun.body(extrude(outline({{-28, -40, 2}, {-18, -42, 2}, {-16, -62, 3}, {-24, -66, 3}, {-29, -56, 2}}), -8,
                     8, 1.5f),
             steel);

    // Trigger housing and grip, with the coloured dots of the fire modes.
    gun.body(extrude(outline({{-30, -20, 1},
                              {-28, -44, 4},
                              {20, -46, 4},
                              {34, -50, 5},
                              {100, -46, 10},
                              {126, -34, 6},
                              {130, -20, 1}}),
                     -15, 15, 3),
             plastic, 1.15f);
    gun.body(trigger_guard(-27, 34, -44, 26, 13, 3.6f), plastic);
    gun.body(trigger({4, -45, 0}, 21), steel);
    gun.body(hung({{-6, 1, 42, 27, 9},
                   {12, 1, 37, 27, 11},
                   {34, 1, 36, 29, 12.5f},
                   {58, 0, 38, 30, 13},
                   {84, -2, 43, 31, 13},
                   {92, -3, 44, 29, 12},
                   {95, -3, 41, 26, 11}},
                  {42, -46, 0}, 19, 5),
             plastic, 1.15f);
    for (float side : {1.0f, -1.0f}) {
        // The disc starts 0.4 inside the housing wall at z 15 and ends at 18.2, where it meets the
        // lever that begins at 17.6.
        gun.body(lathe({{0, 7}, {3, 7}, {3.6f, 6}}, 18)
                     .turned({0, 1, 0}, -90 * side)
                     .moved({50, -34, side * 14.6f}),
                 plastic);
        gun.body(extrude(outline({{30, -36, 2}, {51, -38, 3}, {55, -33, 2}, {50, -28, 3}, {30, -31, 2}}),
                         17.6f, 20.4f, 1)
                     .scaled({1, 1, side}),
                 plastic);
        // Going down, the marks sit at y -27, -33 and -39 and grow in length from 4 to 7 to 10.
        // The first is bright steel, the others brass.
        for (int i = 0; i < 3; ++i)
            gun.body(block({70, -27 - 6.0f * static_cast<float>(i), side * 15},
                           {4 + 3.0f * static_cast<float>(i), 2.4f, 0.8f}),
                     i == 0 ? shine : yellow);
    }

    // Fixed stock.
    gun.body(extrude(outline({{166, -26, 4}, {184, -26, 4}, {184, 38, 8}, {166, 40, 6}}), -17.5f, 17.5f, 3),
             plastic);
    // Rows give x, centre height, height, width and corner size. The top edge falls just from 35
    // to 24 while the lower edge drops from -23 to -92, which makes the deep butt.
    gun.body(body_along_x({{180, 6, 58, 32, 12},
                           {200, 4, 54, 33, 14},
                           {222, 0, 52, 33, 15},
                           {262, -12, 74, 33, 15},
                           {316, -30, 108, 34, 15},
                           {332, -34, 116, 34, 15}},
                          5),
             plastic);
    // Begins 2 before the stock's end at 332 and is slightly taller, so the pad wraps the edge
    // instead of meeting it face to face.
    gun.body(body_along_x({{330, -34, 117, 34, 15}, {337, -34, 118, 35, 15}, {340, -34, 112, 30, 13}}, 4),
             dark);
    gun.body(sweep(circle({}, 1.8f, 8), curve({{0, 0, 0}, {8, -8, 0}, {18, -8, 0}, {26, 0, 0}}, 4))
                 .moved({262, -48, 0}),
             steel);

    gun.add("Pente", magazine({{-57, -30, 0}, 154, 42, 20, 2, 34, 2, 4, 3}), steel);
    gun.add("Pente", cartridge_case({-40, -25, 0}, 19, 4.9f), yellow);
    gun.add("Pente", bullet({-58, -25, 0}, 10, 4.4f), yellow);
    gun.origin("Pente", {-57, -34, 0});

    // Drum sight behind.
    gun.add("FerroMira", extrude(outline({{32, 35}, {64, 35}, {63, 48, 3}, {34, 48, 3}}), -10, 10, 1.6f),
            steel);
    // A turn of 78 degrees stands the drum nearly upright, leaning 12 degrees to the rear. Its
    // foot at y 47 is 1 below the top of the mount.
    gun.add("FerroMira",
            lathe({{0, 12}, {1.2f, 13}, {9, 13}, {10, 12}}, 20).turned({0, 0, 1}, 78).moved({50, 47, 0}),
            steel);
    gun.add("FerroMira", peep(52, 56, 74.5f, 5.4f, 2.2f), steel, 1.5f);

    return gun.model(60);
}

static const Asset asset("assets/guns/r_mp5.glb", [] { return write_glb(make_mp5()); });

}  // namespace standin
