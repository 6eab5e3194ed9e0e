/*
 * Models a shotgun with a sliding stock and offers it as a GLB asset. The layout has the muzzle at
 * negative x, y up and the bore on the x axis, with the tube under the barrel centred at y = -24.5
 * and the stock's tube at y = -4. Neighbouring pieces are made to overlap by a few units, so that
 * joints show no gaps, and details are sized to stand slightly out of the surface that carries
 * them. Moving a surface therefore means moving its details too. Bolt and sights go into named
 * parts, the rest into the body, and model() closes the work.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_benelli() {
    Gun gun("r_benelli");
    int steel = gun.finish(blued()), plastic = gun.finish(black_polymer()), dark = gun.finish(rubber()),
        alloy = gun.finish(anodised({0.036f, 0.037f, 0.039f}));
    int shine = gun.finish(bright_steel()), yellow = gun.finish(brass());

    // The profile starts at radius 9.3 and not on the axis, so the muzzle is an open ring; the
    // dark disc added next closes it, 0.4 behind the rim.
    gun.body(
        lathe({{-545, 9.3f}, {-545, 11}, {-543, 12.4f}, {-500, 12.4f}, {-497, 11}, {-120, 11.6f}, {-20, 14}},
              22),
        steel);
    gun.body(lathe({{-544.6f, 0}, {-544.6f, 9.3f}, {-544, 9.3f}}, 18), dark);
    gun.body(lathe({{-430, 8}, {-428, 12.4f}, {-404, 12.8f}, {-400, 11}, {-40, 11}}, 20, {0, -24.5f, 0}),
             steel);
    gun.body(lathe({{-424, 12}, {-423, 13.8f}, {-410, 13.8f}, {-409, 12}}, 12, {0, -24.5f, 0}), alloy);
    // The clamp holds both tubes. It reaches below the lower one, which ends at -35.5, but stops
    // at height 10, so the top of the barrel, about 11.2 in radius here, shows above it.
    gun.body(extrude(outline({{-394, -36, 6},
                              {-360, -36, 6},
                              {-356, -12, 3},
                              {-362, 10, 6},
                              {-388, 10, 6},
                              {-396, -12, 3}}),
                     -14, 14, 4),
             steel);
    // The two gas pistons.
    for (float side : {1.0f, -1.0f})
        gun.body(lathe({{-356, 5}, {-354, 7}, {-304, 7}, {-302, 5}}, 14, {0, -13, side * 14}), steel);

    // Fore-end, cut for the hand.
    Solid guard = body_along_x({{-318, -13, 50, 40, 15},
                                {-310, -14, 54, 45, 17},
                                {-240, -14, 52, 46, 17},
                                {-150, -14, 52, 46, 17},
                                {-66, -14, 56, 46, 17},
                                {-58, -14, 54, 43, 16}},
                               5);
    gun.body(guard, plastic, 1.1f);
    // Sixteen slanted ribs a side, from -296 to -101. Each is turned about its own centre, given
    // as the third argument; a turn about the origin would throw it far off the fore-end. They
    // stand 0.9 out of the 46 wide guard.
    for (float x = -296; x < -90; x += 13)
        for (float side : {1.0f, -1.0f})
            gun.body(block({x, -16, side * 22.4f}, {6, 26, 3}, 1.3f).turned({0, 0, 1}, 14, {x, -16, 0}),
                     plastic);
    gun.body(
        extrude(outline({{-280, 4, 3}, {-110, 4, 3}, {-110, 10, 3}, {-280, 10, 3}}), -23.4f, 23.4f, 0.8f),
        dark);

    // Receiver with the rail on top.
    Outline section = outline({{-15.5f, -40, 4},
                               {15.5f, -40, 4},
                               {18, -14, 6},
                               {18, 8, 8},
                               {10, 23, 7},
                               {-10, 23, 7},
                               {-18, 8, 8},
                               {-18, -14, 6}},
                              30);
    Solid receiver = bar(section, -62, 176, 2);
    // Port on the -z side with its floor at z = -13. The bolt is 2 smaller each way and its face
    // at -14.5 lies between that floor and the outer wall at -18.
    receiver = cut(receiver, block({24, 3, -19}, {82, 21, 12}));
    // Loading opening from below. The outline starts at -60, well under the receiver's -40, so the
    // cut breaks through, and its roof at -35 leaves a pocket 5 deep.
    receiver = cut(receiver, extrude(outline({{-40, -60}, {56, -60}, {56, -35, 3}, {-40, -35, 3}}), -11, 11));
    gun.body(receiver, alloy, 1.2f);
    // Plate on the roof of that pocket, 1 short of it at either end. Its underside at -36.5 stays
    // above the receiver's edge.
    gun.body(block({8, -35, 0}, {94, 3, 21}, 0.8f), shine);
    gun.body(rail(-56, 92, 29, 21.2f, 9), alloy);
    gun.add("Ferrolho", block({24, 3, -12.5f}, {80, 19, 4}, 0.8f), shine);
    gun.add("Ferrolho",
            lathe({{0, 3.8f}, {14, 3.8f}, {16, 6}, {28, 6.4f}, {30, 5}}, 14)
                .turned({0, 1, 0}, 90)
                .moved({40, 3, -13}),
            steel);
    gun.origin("Ferrolho", {24, 3, -12});
    gun.body(extrude(outline({{64, -20, 3}, {84, -20, 3}, {84, -10, 3}, {64, -10, 3}}), -19.4f, -16, 1),
             steel);
    // The wall narrows downward and is about 16.8 from the middle at height -26, so pins of 17
    // just break the surface. Lower pins would stand out further.
    for (Vec2 at : {Vec2(86, -26), Vec2(150, -26)}) gun.body(pin(at.x, at.y, 17, 3), steel);

    gun.body(extrude(outline({{64, -38}, {190, -38}, {190, -46, 3}, {70, -46, 4}}), -11, 11, 1.5f), plastic);
    gun.body(trigger_guard(84, 168, -44, 29, 12, 3.2f), plastic);
    gun.body(trigger({138, -45, 0}, 21), steel);
    gun.body(extrude(outline({{74, -44, 2}, {84, -44, 2}, {82, -54, 3}, {74, -52, 2}}), -14, -6, 1.2f),
             steel);

    // Stock: a tube with a butt that slides, and the pistol grip.
    gun.body(extrude(outline({{168, -48, 5}, {168, 16, 7}, {196, 16, 7}, {214, 8, 6}, {214, -38, 8}}), -16.5f,
                     16.5f, 4),
             plastic);
    gun.body(ar_grip({190, -42, 0}, 22, 104), plastic, 1.15f);
    // Eight ridges, from -66 to -115. Each row moves back by 2.8 to follow the slant of the grip.
    // The turn is about x = 200 and not the ridge's centre, so lower rows are also lifted: the
    // last, 19.6 behind that point, by about 7.3.
    for (float y = -66; y > -122; y -= 7)
        gun.body(block({200 - (y + 66) * 0.4f, y, 0}, {22, 2.6f, 31}, 1).turned({0, 0, 1}, 22, {200, y, 0}),
                 plastic);
    gun.body(tube(208, 420, 14.5f, 5, 20, 1, {0, -4, 0}), alloy);
    // Raised rings on the bare stretch of tube between the stock block, which ends at 214, and the
    // sliding sleeve, which starts at 298.
    for (float x : {230.0f, 256.0f, 282.0f})
        gun.body(lathe({{x, 13}, {x + 1, 15.4f}, {x + 6, 15.4f}, {x + 7, 13}}, 20, {0, -4, 0}), alloy);
    gun.body(
        body_along_x(
            {{298, -4, 36, 34, 15}, {304, -4, 42, 40, 17}, {520, -4, 42, 40, 17}, {528, -4, 40, 38, 16}}, 5),
        plastic);
    Outline butt = outline({{330, -18, 4},
                            {350, -26, 8},
                            {400, -34, 10},
                            {512, -140, 9},
                            {532, -140, 5},
                            {532, 8, 5},
                            {330, 8, 4}});
    // Passed to extrude as a hole, so it must stay inside butt. Its slanted side follows the
    // butt's lower edge and leaves about 28 of height at x = 428 and 24 at x = 508.
    Outline hole = outline({{428, -32, 6}, {508, -32, 6}, {508, -112, 8}});
    gun.body(extrude(butt, -10, 10, 3.5f, {hole}), plastic);
    gun.body(body_along_x({{526, -62, 160, 30, 12}, {540, -63, 164, 36, 15}, {545, -63, 158, 31, 13}}, 4),
             dark);

    // A sling, gathered below the butt.
    gun.body(sweep(rounded_rect({}, {3.4f, 22}, 1, 90), curve({{452, -78, 0},
                                                               {450, -110, 1},
                                                               {456, -152, 2},
                                                               {474, -180, 1},
                                                               {496, -170, -1},
                                                               {508, -130, 0}},
                                                              5)),
             dark);
    // The sling starts inside the butt, whose edge is near -83 here. This buckle covers it from
    // -88 to -104 and is 27 wide against the strap's 22.
    gun.body(block({452, -96, 0}, {9, 16, 27}, 2), steel);

    // Sights: a blade in front, a ring behind.
    gun.add(
        "FerroMira",
        extrude(outline({{-542, 8}, {-506, 8}, {-512, 20, 4}, {-520, 28, 2}, {-532, 28, 2}, {-540, 18, 4}}),
                -5, 5, 1.4f),
        steel);
    // The post starts at 24, inside the base that rises to 28. Its 40 and the rear ring's 41.5 are
    // set apart from each other; shift both to keep the sights in line.
    gun.add("FerroMira", front_post(-526, 24, 40, 3.4f), steel, 1.5f);
    gun.add("FerroMira", side_ears(-526, 22, 40, 13, 12), steel);
    gun.add("FerroMira",
            extrude(outline({{98, 20}, {142, 20}, {140, 28, 3}, {130, 34, 3}, {110, 34, 3}, {100, 28, 3}}),
                    -11, 11, 1.6f),
            steel);
    gun.add("FerroMira", side_ears(120, 30, 47, 19, 18), steel);
    gun.add("FerroMira", peep(120, 30, 41.5f, 5.4f, 1.7f), steel, 1.5f);
    // Belongs to the loading opening, not the sights: brass lying against the plate there, its
    // lowest face at -38 and so still inside the pocket.
    gun.body(block({4, -37, 0}, {40, 2, 8}), yellow);

    return gun.model(0);
}

static const Asset asset("assets/guns/r_benelli.glb", [] { return write_glb(make_benelli()); });

}  // namespace standin
