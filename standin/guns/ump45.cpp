/*
 * Models a submachine gun with a polymer housing and an open folding stock, in millimetres, with
 * the muzzle towards -x and +z on the left. The housing is one extruded side view into which
 * grooves, port and slot are cut in turn, each step working on the solid the last one gave. The
 * handle, magazine and sights go into named nodes, and gun.model finishes the set once all parts
 * are in.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_ump45() {
    Gun gun("r_ump45");
    int plastic = gun.finish(black_polymer()), steel = gun.finish(parkerised()), dark = gun.finish(rubber());
    int shine = gun.finish(bright_steel()), yellow = gun.finish(brass());

    gun.body(tube(-345, -300, 9, 6, 18, 1), steel);
    gun.body(lathe({{-334, 9}, {-333, 11}, {-328, 11}, {-327, 9}}, 18), steel);
    // Set 5 mm behind the muzzle and, at 6.2 mm, a touch wider than the tube's 6 mm opening, so
    // that no gap shows round it.
    gun.body(bore(-340, 6.2f), dark);

    // Square upper housing with long grooves; rails above and below.
    Outline side = outline({{-312, -16, 6},
                            {-236, -16, 7},
                            {-222, -33, 5},
                            {-118, -33, 6},
                            {-96, -18, 4},
                            {148, -18, 4},
                            {152, -10, 3},
                            {152, 26, 6},
                            {130, 40, 4},
                            {-300, 40, 5},
                            {-312, 30, 6}});
    Solid upper = extrude(side, -23, 23, 5);
    // The 23 given to recessed has to equal the housing's half thickness; the groove floors then
    // lie at 23 - 1.8 = 21.2.
    for (float y : {-8.0f, 2.0f})
        upper = recessed(upper, outline({{-296, y, 2}, {-138, y, 2}, {-138, y + 5, 2}, {-296, y + 5, 2}}), 23,
                         1.8f);
    upper = recessed(upper, outline({{-84, 20, 3}, {120, 20, 3}, {120, 30, 3}, {-84, 30, 3}}), 23, 1.6f);
    upper = cut(upper, block({-20, 9, -22}, {58, 20, 10}));
    upper =
        cut(upper, extrude(outline({{-262, 18, 3}, {-146, 18, 3}, {-146, 26, 3}, {-262, 26, 3}}), 15, 40));
    gun.body(upper, plastic, 1.1f);
    // Its face at z = -17.5 stands 0.5 mm out from the port's floor at -17, so the bright plate is
    // what the port shows.
    gun.body(block({-20, 9, -16}, {57, 19, 3}), shine);
    gun.body(block({-204, 22, 13}, {120, 11, 2.5f}), dark);
    gun.body(rail(-96, 88, 46, 21.2f, 6.5f), plastic);
    // Half a turn about x hangs the rail with its top face down at y = -37. Its foot at -29 is
    // sunk 4 mm into the housing's underside at -33.
    gun.body(rail(-212, -130, 0, 21.2f, 8).turned({1, 0, 0}, 180).moved({0, -37, 0}), plastic);
    for (float x : {-288.0f, -110.0f, 138.0f}) gun.body(pin(x, 12, 23.2f, 3.4f), steel);

    gun.add("Ferrolho",
            lathe({{0, 4.5f}, {8, 4.5f}, {10, 6.5f}, {20, 7}, {23, 6}}, 14)
                .turned({0, 1, 0}, -90)
                .moved({-246, 22, 16}),
            steel);
    gun.add("Ferrolho", block({-238, 22, 18.5f}, {30, 7, 5}, 1), steel);
    gun.origin("Ferrolho", {-246, 22, 16});

    // Well, trigger housing and grip are one piece.
    Outline low = outline({{-104, -16, 1},
                           {-102, -84, 4},
                           {-54, -84, 4},
                           {-48, -46, 4},
                           {30, -46, 6},
                           {84, -44, 12},
                           {112, -28, 8},
                           {118, -16, 1}});
    gun.body(extrude(low, -17.5f, 17.5f, 3), plastic, 1.1f);
    // The pocket's floor at 20.5 - 1.5 = 19 stays outside the 17.5 mm body within, which would
    // otherwise show through.
    gun.body(
        recessed(
            extrude(outline({{-105, -20, 3}, {-103, -86, 3}, {-52, -86, 3}, {-47, -40, 5}, {-47, -20, 3}}),
                    -20.5f, 20.5f, 3),
            outline({{-94, -34, 4}, {-60, -34, 4}, {-62, -72, 4}, {-94, -72, 4}}), 20.5f, 1.5f),
        plastic, 1.1f);
    gun.body(trigger_guard(-50, 26, -44, 26, 13, 4), plastic);
    gun.body(trigger({-8, -45, 0}, 21), steel);
    gun.body(extrude(outline({{-52, -50, 2}, {-44, -50, 2}, {-42, -66, 3}, {-50, -72, 3}}), -7, 7, 1.5f),
             steel);
    gun.body(ar_grip({30, -42, 0}, 20, 96), plastic, 1.15f);
    for (float side : {1.0f, -1.0f}) {
        gun.body(
            lathe({{0, 8}, {2.5f, 8}, {3, 7}}, 18).turned({0, 1, 0}, -90 * side).moved({40, -30, side * 17}),
            plastic);
        gun.body(extrude(outline({{22, -32, 2}, {42, -34, 3}, {45, -29, 2}, {40, -25, 3}, {22, -27, 2}}),
                         19.6f, 22.4f, 1)
                     .scaled({1, 1, side}),
                 plastic);
        // Three marks at y = -24, -30 and -36, the middle one in brass to tell it from its
        // neighbours.
        for (int i = 0; i < 3; ++i)
            gun.body(lathe({{0, 0}, {0, 1.1f}, {0.3f, 1.1f}}, 8)
                         .turned({0, 1, 0}, -90 * side)
                         .moved({60, -24 - 6.0f * static_cast<float>(i), side * 17.5f}),
                     i == 1 ? yellow : shine);
    }

    // Folding stock, open: two struts and a tall butt.
    gun.body(extrude(outline({{146, -20, 3}, {168, -22, 4}, {168, 30, 5}, {146, 34, 4}}), -15, 15, 3),
             plastic);
    gun.body(pin(158, 4, 16, 4.5f), steel);
    Outline frame = outline({{164, 26, 5},
                             {164, -16, 6},
                             {190, -24, 8},
                             {306, -104, 8},
                             {334, -108, 5},
                             {338, -100, 4},
                             {338, 28, 6}});
    Outline gap = outline({{190, 10, 5}, {190, -6, 6}, {316, -86, 5}, {318, 10, 6}});
    // Passing the gap as a hole leaves an upper and a lower strut, and a 20 mm upright between x =
    // 318 and 338.
    gun.body(extrude(frame, -10.5f, 10.5f, 3.5f, {gap}), plastic);
    gun.body(body_along_x({{330, -39, 138, 24, 9}, {339, -39, 142, 31, 12}, {345, -39, 136, 27, 11}}, 3),
             dark);
    // Thirteen ribs from y = -100 to 20 reach x = 345.3, which is 0.3 mm past the pad's back face.
    for (float y = -100; y < 26; y += 10) gun.body(block({344.4f, y, 0}, {1.8f, 4.5f, 24}, 0.5f), dark);

    gun.add("Pente", magazine({{-76, -28, 0}, 172, 36, 29, 6, 0, 2, 6, 4}), plastic);
    // The discs follow the magazine's lean of 6 mm over its length of 172: at y = -100, x is -76 -
    // 72 * 6 / 172 = -78.5. This straight-line sum holds only while the magazine has no bend.
    for (float y : {-100.0f, -122.0f, -144.0f, -166.0f})
        gun.add("Pente",
                lathe({{0, 0}, {0, 1.6f}, {0.4f, 1.6f}}, 8)
                    .turned({0, 1, 0}, -90)
                    .moved({-76 - (-28 - y) * 6 / 172, y, 14.6f}),
                dark);
    gun.add("Pente", cartridge_case({-62, -23, 0}, 22, 6), yellow);
    gun.add("Pente", bullet({-83, -23, 0}, 9, 5.6f), yellow);
    gun.origin("Pente", {-76, -30, 0});

    // Hooded post in front, a notch behind.
    gun.add(
        "FerroMira",
        extrude(outline({{-308, 39}, {-262, 39}, {-268, 52, 5}, {-276, 58, 3}, {-296, 58, 3}, {-304, 50, 5}}),
                -9, 9, 2),
        plastic);
    gun.add("FerroMira", side_ears(-286, 54, 79, 15, 22), plastic);
    gun.add("FerroMira", front_post(-286, 54, 79, 3.4f), steel, 1.5f);
    gun.add("FerroMira",
            extrude(outline({{18, 45}, {54, 45}, {54, 56, 3}, {44, 66, 4}, {28, 66, 4}, {18, 56, 4}}), -11.5f,
                    11.5f, 2),
            plastic);
    gun.add("FerroMira", lathe({{0, 7}, {5, 7}, {5.6f, 6}}, 16).turned({0, 1, 0}, 90).moved({36, 57, -11}),
            steel);
    // The opening's centre at 80.5 is 1.5 mm above the post's tip at 79, so the two heights belong
    // together.
    gun.add("FerroMira", peep(36, 64, 80.5f, 5, 2), plastic, 1.5f);

    // Parts and pivots rise alike by 60 mm; the handle's pivot goes from y = 22 to 82.
    return gun.model(60);
}

static const Asset asset("assets/guns/r_ump45.glb", [] { return write_glb(make_ump45()); });

}  // namespace standin
