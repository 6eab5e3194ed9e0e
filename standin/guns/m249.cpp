/*
 * Assembles a belt-fed gun, from muzzle to stock, out of solids that are shaped first and then
 * handed over with a finish number. The body takes the main shape, while Ferrolho gathers the bolt
 * handle and Pente the ammunition box with its belt, each with its own origin. The parts are
 * placed by plain millimetre coordinates that rely on each other, so moving the receiver, the
 * cover or the box means moving what sits on it.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_m249() {
    Gun gun("r_m249");
    Vec3 olive{0.05f, 0.055f, 0.032f};
    int steel = gun.finish(parkerised()), alloy = gun.finish(painted({0.045f, 0.045f, 0.044f})),
        plastic = gun.finish(black_polymer()), dark = gun.finish(rubber());
    int green = gun.finish(polymer_finish({olive, 0.62f, 0, 0.05f, olive * 2.0f, 0.45f, 0, 0.6f, 0.8f}, 81)),
        yellow = gun.finish(brass()), shine = gun.finish(bright_steel());
    int copper = gun.finish(
        metal_finish({{0.5f, 0.22f, 0.1f}, 0.3f, 1, 0, {0.6f, 0.3f, 0.15f}, 0.25f, 1, 0.3f, 0.4f}, 82));

    // Each block is 30 mm tall and centred on the axis, so it cuts both walls: three turns of 60
    // degrees give six slots. They span x -529 to -505 and leave the rim at -535 whole.
    Solid hider = lathe({{-535, 7}, {-534, 10.5f}, {-496, 11.5f}, {-490, 9.5f}}, 20);
    for (int i = 0; i < 3; ++i)
        hider =
            cut(hider, block({-517, 0, 0}, {24, 30, 3.2f}).turned({1, 0, 0}, 60.0f * static_cast<float>(i)));
    gun.body(hider, steel);
    gun.body(lathe({{-534.6f, 0}, {-534.6f, 6}, {-534, 6}}, 14), dark);
    gun.body(lathe({{-492, 9.5f}, {-380, 9.5f}, {-378, 10.5f}, {-200, 11.5f}, {-60, 14}}, 20), steel);
    gun.body(lathe({{-372, 7}, {-368, 10}, {-330, 10}, {-326, 8.6f}, {-40, 8.6f}}, 18, {0, -28, 0}), steel);
    // Spans y -40 to 12 and so ties the barrel at height 0 to the tube that runs below it at -28.
    gun.body(
        extrude(
            outline(
                {{-366, -40, 6}, {-334, -40, 6}, {-332, -8, 3}, {-338, 12, 5}, {-360, 12, 5}, {-368, -8, 3}}),
            -12, 12, 4),
        steel);

    // Heat guard over the barrel with its rows of slots.
    Solid shield = body_along_x(
        {{-318, 8, 22, 30, 10}, {-312, 9, 26, 33, 11}, {-92, 9, 28, 36, 11}, {-86, 8, 24, 33, 10}}, 4);
    // Seven slots, starting from -300 to -132, each 18 mm long with 10 mm left between them. The
    // cutter's 30 to a side exceeds the shield's 18, so it opens both flanks at once.
    for (float x = -300; x < -110; x += 28)
        shield = cut(shield,
                     extrude(outline({{x, 5, 3}, {x + 18, 5, 3}, {x + 18, 12, 3}, {x, 12, 3}}, 45), -30, 30));
    gun.body(shield, alloy, 1.1f);

    // Fore-end, ribbed; folded legs below it.
    gun.body(body_along_x({{-266, -32, 44, 44, 12},
                           {-258, -33, 52, 52, 14},
                           {-70, -34, 54, 55, 14},
                           {-62, -33, 48, 50, 12}},
                          4),
             plastic, 1.1f);
    for (float x = -244; x < -80; x += 12)
        for (float side : {1.0f, -1.0f}) gun.body(block({x, -36, side * 27}, {5, 28, 3}, 1.2f), plastic);
    for (float side : {1.0f, -1.0f}) {
        // The thinner rod begins 20 mm before the thicker one ends and lies almost on its line, so
        // the leg looks telescoped.
        gun.body(rod({-300, -46, side * 14}, {-120, -62, side * 17}, 5.4f, 12, 1), steel);
        gun.body(rod({-140, -60, side * 17}, {-74, -66, side * 18}, 4.2f, 12, 1), shine);
        gun.body(block({-66, -67, side * 18}, {18, 12, 13}, 3), dark);
    }
    gun.body(extrude(outline({{-318, -54, 4}, {-290, -54, 4}, {-290, -30, 3}, {-318, -30, 3}}), -20, 20, 3),
             steel);

    // Receiver and feed cover with a rail.
    Outline side = outline({{-66, -30, 2},
                            {-66, 18, 3},
                            {262, 18, 3},
                            {272, 8, 4},
                            {272, -44, 4},
                            {250, -52, 4},
                            {20, -52, 3},
                            {0, -30, 3}});
    Solid receiver = extrude(side, -23, 23, 2);
    receiver = recessed(receiver, outline({{60, 4, 3}, {60, -22, 3}, {236, -22, 3}, {236, 4, 3}}), 23, 1.4f);
    // Reaches from z -28 to -20 and so sinks 3 mm into the -z wall alone.
    receiver = cut(receiver, block({120, -9, -24}, {70, 18, 8}));
    gun.body(receiver, alloy, 1.15f);
    for (Vec2 at : {Vec2(-52, -6), Vec2(16, -40), Vec2(60, -42), Vec2(140, -42), Vec2(226, -42),
                    Vec2(258, -8), Vec2(258, -34)})
        gun.body(pin(at.x, at.y, 23.4f, 3.4f), steel);
    gun.body(extrude(outline({{-44, 16}, {190, 16}, {194, 30, 4}, {180, 44, 6}, {-30, 44, 6}, {-46, 32, 5}}),
                     -28, 28, 5),
             alloy, 1.1f);
    for (float side : {1.0f, -1.0f}) gun.body(block({70, 30, side * 28}, {170, 4, 2.4f}, 0.8f), alloy);
    gun.body(rail(-20, 176, 51, 21.2f, 9), alloy);
    // Sticks out to z 42, beyond the cover's 28, and its top at y 19 lies just under the belt's
    // last point at 23.
    gun.body(block({-4, 16, 31}, {78, 6, 22}, 1.5f), steel);  // feed tray
    gun.body(extrude(outline({{190, 20, 2}, {214, 20, 2}, {208, 36, 4}, {196, 38, 3}}), -12, 12, 2), steel);

    gun.add("Ferrolho", extrude(outline({{40, -4, 2}, {96, -4, 2}, {96, 6, 2}, {40, 6, 2}}), -29, -23, 1.4f),
            steel);
    gun.add("Ferrolho",
            lathe({{0, 4}, {10, 4}, {12, 6.5f}, {28, 7}, {31, 5.5f}}, 14)
                .turned({0, 1, 0}, 90)
                .moved({52, 1, -27}),
            steel);
    // The middle of the slide plate, which spans x 40 to 96, y -4 to 6 and z -29 to -23.
    gun.origin("Ferrolho", {68, 1, -26});

    // Carrying handle, turned to the right of the middle line.
    gun.body(extrude(outline({{-92, -6, 3}, {-76, -6, 3}, {-78, 58, 4}, {-92, 62, 4}}), -40, -34, 1.6f),
             steel);
    gun.body(rod({-84, 0, -16}, {-84, 0, -38}, 6, 14, 1), steel);
    // The last value, -37, sets the sections sideways, over the middle of the post between -40 and
    // -34.
    gun.body(body_along_x({{-190, 60, 14, 14, 6, -37},
                           {-184, 60, 20, 19, 8, -37},
                           {-96, 60, 20, 19, 8, -37},
                           {-78, 60, 16, 14, 6, -37}},
                          4),
             plastic);

    // Grip and trigger.
    gun.body(extrude(outline({{98, -50}, {250, -50}, {244, -62, 5}, {104, -62, 5}}), -14, 14, 2.5f), alloy);
    gun.body(trigger_guard(110, 206, -60, 34, 13, 3.4f), steel);
    gun.body(trigger({178, -61, 0}, 23), steel);
    gun.body(hung({{-8, 2, 42, 28, 9},
                   {14, 1, 37, 29, 11},
                   {36, 1, 36, 31, 13},
                   {66, 0, 39, 32, 13},
                   {94, -2, 44, 32, 13},
                   {102, -2, 43, 30, 12},
                   {105, -2, 39, 26, 10}},
                  {226, -58, 0}, 20, 5),
             plastic, 1.15f);
    // Ten ribs. The factor 0.36 is close to the tangent of the 20 degree tilt, so their middles
    // wander back with the grip, from x 235 to about 258.
    for (float y = -82; y > -146; y -= 7)
        gun.body(block({235 - (y + 82) * 0.36f, y, 0}, {23, 2.8f, 33}, 1).turned({0, 0, 1}, 20, {235, y, 0}),
                 plastic);

    // Stock.
    Outline stock = outline({{266, 14, 5},
                             {266, -46, 8},
                             {300, -48, 12},
                             {360, -52, 14},
                             {440, -104, 12},
                             {516, -112, 6},
                             {520, 10, 8},
                             {300, 16, 10}});
    gun.body(
        recessed(
            extrude(stock, -17, 17, 5),
            outline(
                {{330, -2, 8}, {330, -32, 8}, {372, -36, 10}, {444, -84, 8}, {496, -90, 6}, {498, -6, 8}}),
            17, 2.5f),
        plastic);
    gun.body(body_along_x({{514, -50, 122, 34, 13}, {528, -51, 126, 40, 16}, {535, -51, 120, 34, 14}}, 4),
             dark);
    for (float y = -104; y < 4; y += 10) gun.body(block({534.6f, y, 0}, {1.8f, 4.5f, 30}, 0.5f), dark);

    // Ammunition box on the left, its belt climbing into the feed tray.
    Solid box = extrude(outline({{-50, -66, 6}, {-50, -194, 8}, {76, -194, 8}, {76, -66, 6}}), -30, 50, 5);
    // The box reaches from z -30 to 50, but the recess is measured as 40 from the middle plane, so
    // the box is centred for that step and moved back afterwards.
    box = recessed(box.moved({0, 0, -10}),
                   outline({{-36, -82, 6}, {-36, -178, 6}, {62, -178, 6}, {62, -82, 6}}), 40, 2.2f)
              .moved({0, 0, 10});
    gun.add("Pente", box, green);
    gun.add("Pente", extrude(outline({{-54, -60, 4}, {-54, -72, 4}, {80, -72, 4}, {80, -60, 4}}), -32, 52, 3),
            green);
    gun.add("Pente", extrude(outline({{-20, -48, 3}, {-20, -62, 1}, {50, -62, 1}, {50, -48, 3}}), -20, 20, 2),
            green);
    // 81.6 mm against the box's 80 leaves the bands 0.8 mm proud on either side.
    for (float x : {-20.0f, 13.0f, 46.0f})
        gun.add("Pente", block({x, -130, 10}, {7, 92, 81.6f}, 1.6f), green);
    gun.add("Pente", extrude(outline({{4, -96, 4}, {22, -96, 4}, {22, -112, 4}, {4, -112, 4}}), 49, 54, 1.5f),
            steel);
    std::vector<Vec3> belt =
        curve({{12, -62, 42}, {12, -40, 47}, {12, -16, 49}, {12, 6, 45}, {12, 20, 34}, {12, 23, 20}}, 3);
    // The first point is skipped because it lies at y -62, inside the lid. Each later one carries
    // a case from +22 to -22 mm along x, a bullet set 1 mm into its mouth and a wider link round
    // the case.
    for (size_t i = 1; i < belt.size(); ++i) {
        gun.add("Pente", cartridge_case(belt[i] + Vec3(22, 0, 0), 44, 4.7f), yellow);
        gun.add("Pente", bullet(belt[i] + Vec3(-21, 0, 0), 14, 2.9f), copper);
        gun.add("Pente", lathe({{-1, 5}, {-0.4f, 5.7f}, {9, 5.7f}, {9.6f, 5}}, 8, belt[i] + Vec3(2, 0, 0)),
                steel);
    }
    // Centred on the box in x and z, at the height of the lid's top.
    gun.origin("Pente", {13, -60, 10});

    return gun.model(0);
}

static const Asset asset("assets/guns/r_m249.glb", [] { return write_glb(make_m249()); });

}  // namespace standin
