/*
 * Builds a gun and a paint mask for it, and returns both as bytes in the order in which the Asset
 * at the end lists their two paths. Solids are shaped, then handed to body or to one of three
 * named parts together with a finish number. Those numbers matter twice: they choose the surface,
 * and at the end they decide where the mask lets paint hold. Coordinates are millimetres along the
 * barrel, upward and to the sides.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static std::vector<Bytes> make_m4a1() {
    Gun gun("r_m4a1");
    // These three must be registered before the others: the mask at the end takes every number up
    // to the highest of them as paintable.
    int alloy = gun.finish(anodised({0.038f, 0.039f, 0.042f})), steel = gun.finish(parkerised()),
        plastic = gun.finish(black_polymer());
    int dark = gun.finish(rubber()), shine = gun.finish(bright_steel()), yellow = gun.finish(brass());

    // Muzzle: a birdcage with five slots, then the stepped barrel.
    Solid cage = lathe({{-420, 7.5f}, {-419, 10.6f}, {-392, 11}, {-388, 9.5f}, {-384, 9.5f}}, 20);
    // The blocks are centred 10 mm above the axis, so each opens one wall only. Turned from -72 to
    // 72 degrees they fan over the top and leave the underside closed.
    for (float turn : {-72.0f, -36.0f, 0.0f, 36.0f, 72.0f})
        cage = cut(cage, block({-405, 10, 0}, {19, 10, 3.2f}).turned({1, 0, 0}, turn));
    gun.body(cage, steel);
    gun.body(lathe({{-419.4f, 0}, {-419.4f, 6}, {-419, 6}}, 16), dark);
    gun.body(lathe({{-386, 8.2f}, {-330, 8.2f}, {-328, 7.2f}, {-300, 7.2f}, {-298, 8.2f}, {-205, 8.4f}}, 18),
             steel);

    // Gas block with the front sight tower.
    gun.body(extrude(outline({{-262, -17, 3},
                              {-250, -20, 3},
                              {-222, -15, 4},
                              {-214, -10, 2},
                              {-214, 16, 3},
                              {-222, 21, 2},
                              {-254, 21, 2},
                              {-262, 12, 3}}),
                     -9.5f, 9.5f, 2),
             steel);
    gun.body(rod({-214, 17, 0}, {-190, 17, 0}, 3.2f, 10), steel);
    Solid tower =
        extrude(outline({{-256, 20}, {-219, 20}, {-226, 52, 4}, {-229, 55, 2}, {-246, 55, 2}, {-248, 52, 4}}),
                -5.2f, 5.2f, 1.4f);
    tower =
        cut(tower, extrude(outline({{-247, 26, 2}, {-229, 26, 2}, {-232, 44, 2}, {-243, 44, 2}}), -10, 10));
    gun.add("FerroMira", tower, steel);
    gun.add("FerroMira", side_ears(-237.5f, 53, 70, 11, 15), steel);
    gun.add("FerroMira", front_post(-237.5f, 53, 70, 3.2f), steel, 1.5f);
    gun.body(
        sweep(circle({}, 1.7f, 8),
              curve({{-250, -18, 0}, {-254, -27, 0}, {-246, -31, 0}, {-238, -27, 0}, {-240, -18, 0}}, 4)),
        steel);

    // Round handguard: two halves with ribs and vents, held by a cap and a spring ring.
    gun.body(lathe({{-213, 24}, {-210, 29}, {-204, 29.5f}, {-203, 26}}, 26), steel);
    std::vector<Vec2> ribbed{{-205, 27.5f}};
    // Twelve ribs, the last from -59.5 to -48.5. The profile has to keep growing in x: one more
    // round would reach -36 and fold back behind the closing point at -42.
    for (float x = -197; x < -52; x += 12.5f) {
        ribbed.push_back({x, 30.5f});
        ribbed.push_back({x + 6.5f, 30.8f});
        ribbed.push_back({x + 8, 28.4f});
        ribbed.push_back({x + 11, 28.4f});
    }
    ribbed.push_back({-42, 31});
    // Squeezes the round profile into an oval: a radius of 30.8 becomes 31 above the axis, 33
    // below it and 28.6 to the sides.
    Solid guard = lathe(ribbed, 28).shaped([](Vec3 p) { return Vec3(p.x, p.y * 1.04f - 1, p.z * 0.93f); });
    for (float x = -182; x < -60; x += 25) guard = cut(guard, block({x, 29, 0}, {13, 12, 5}));
    gun.body(guard, plastic, 1.15f);
    gun.body(lathe({{-44, 27}, {-42, 32}, {-34, 33.5f}, {-30, 33.5f}, {-26, 28}}, 28), steel);

    // Upper receiver with the flat rail, the port, the shell deflector and the forward assist.
    Solid upper = bar(outline({{-15, -20, 2},
                               {15, -20, 2},
                               {16, -4, 4},
                               {16, 12, 6},
                               {9.5f, 22, 4},
                               {9.5f, 27},
                               {-9.5f, 27},
                               {-9.5f, 22, 4},
                               {-16, 12, 6},
                               {-16, -4, 4}},
                              30),
                      -29, 168, 1);
    // Cuts from z -20 to -12 through the wall at -16. The bright block added further down has its
    // face at -13.2, just in front of that floor, so the bolt can be seen in the port.
    upper = cut(upper, block({50, 2, -16}, {62, 17, 8}));
    gun.body(upper, alloy, 1.2f);
    gun.body(rail(-28, 166, 32, 21.2f, 6), alloy);
    gun.body(block({50, 2, -12.2f}, {62, 16, 2}), shine);
    gun.body(
        extrude(outline({{20, -10.5f, 1}, {80, -10.5f, 1}, {80, -7, 1}, {20, -7, 1}}), -18.5f, -14, 0.8f),
        steel);  // the cover, open
    gun.body(block({50, -14.5f, -17.2f}, {58, 8, 1.6f}, 0.6f).turned({1, 0, 0}, 6, {50, -11, -17}), steel);
    gun.body(extrude(outline({{84, -6, 2}, {104, -6, 3}, {98, 10, 4}, {84, 11, 2}}), -23, -14, 2.5f), alloy);
    // Turned by 20 degrees instead of 90, the knob points back and slightly outward on the -z
    // side.
    gun.body(lathe({{0, 6}, {14, 6}, {15, 5}, {15, 4.2f}, {22, 4.2f}, {22, 7}, {25, 7}, {26, 5}}, 16)
                 .turned({0, 1, 0}, 20)
                 .moved({104, 1, -18}),
             alloy);

    // Charging handle.
    gun.add("Ferrolho", block({150, 17, 0}, {46, 7, 12}, 1), alloy);
    // Drawn from above, with y as the width, then tipped over: the depth 13.5 to 20.5 becomes y
    // -13.5 to -20.5, and lifting by 34 brings it to 13.5 to 20.5 again, level with the block at
    // 17.
    gun.add("Ferrolho",
            extrude(outline({{168, -22, 3}, {177, -18, 2}, {177, 18, 2}, {168, 22, 3}}), 13.5f, 20.5f, 1.5f)
                .turned({1, 0, 0}, 90)
                .moved({0, 34, 0}),
            alloy);
    gun.origin("Ferrolho", {150, 17, 0});

    // Lower receiver: magazine well, fence, pins, catches.
    Outline side = outline({{-30, -18.5f, 1},
                            {-30, -74, 2},
                            {38, -69, 3},
                            {41, -50, 4},
                            {112, -50, 5},
                            {160, -42, 8},
                            {176, -20, 5},
                            {176, 8, 6},
                            {164, 8, 2},
                            {162, -18.5f, 2}});
    gun.body(extrude(side, -11.8f, 11.8f, 1.2f), alloy, 1.2f);
    Outline well = outline({{-31, -25, 3}, {-31, -75, 2}, {39, -70, 3}, {42, -52, 4}, {42, -25, 3}});
    gun.body(extrude(well, -14.8f, 14.8f, 2.4f), alloy, 1.2f);
    for (float x : {-16.0f, 0.0f, 16.0f}) gun.body(block({x, -62, 0}, {6, 12, 30.4f}, 1.4f), alloy);
    gun.body(pin(-22, -20, 14.8f, 4.2f), steel);
    gun.body(pin(148, -24, 12.8f, 4.2f), steel);
    gun.body(pin(84, -34, 12, 2), steel);
    gun.body(pin(106, -30, 12, 2), steel);
    // The bolt catch.
    gun.body(extrude(outline({{46, -16, 1}, {58, -18, 1}, {58, -36, 2}, {50, -40, 3}, {44, -30, 2}}), 11.5f,
                     15.5f, 1),
             steel);
    // Turning by -90 points a lathed part to +z, and by 90 to -z as for the release below. Both
    // start 11.4 from the middle, inside the 11.8 wall, so they sit without a gap.
    gun.body(lathe({{0, 5.5f}, {3.5f, 5.5f}, {4, 4.8f}}, 16).turned({0, 1, 0}, -90).moved({122, -33, 11.4f}),
             steel);  // selector
    gun.body(extrude(outline({{104, -36, 2}, {123, -37, 2}, {126, -33, 2}, {123, -29, 2}, {104, -31, 2}}),
                     14.5f, 17.5f, 1),
             steel);
    gun.body(lathe({{0, 4.5f}, {5, 4.5f}, {5.6f, 3.8f}}, 14).turned({0, 1, 0}, 90).moved({52, -38, -11.4f}),
             steel);  // magazine release
    gun.body(extrude(outline({{44, -46, 2}, {62, -46, 2}, {62, -30, 3}, {44, -30, 3}}), -13.4f, -11, 1),
             alloy);
    gun.body(trigger_guard(43, 119, -49, 22, 11, 3), alloy);
    gun.body(trigger({90, -49, 0}, 19), steel);
    gun.body(ar_grip({135, -47, 0}, 25, 88), plastic, 1.2f);

    // Buffer tube and the stock that slides on it.
    gun.body(lathe({{172, 16}, {174, 17.5f}, {180, 17.5f}, {182, 15}}, 22, {0, -1, 0}), steel);
    gun.body(tube(178, 372, 14.6f, 4, 20, 1, {0, -1, 0}), alloy);
    gun.body(block({260, -17, 0}, {150, 6, 9}, 1.5f), alloy);
    Outline butt = outline({{262, 17, 6},
                            {262, -18, 4},
                            {286, -24, 8},
                            {330, -26, 12},
                            {398, -104, 7},
                            {414, -104, 4},
                            {418, -60, 10},
                            {418, 17, 6}});
    Outline hole = outline({{346, -27, 5}, {396, -27, 4}, {396, -76, 6}});
    gun.body(extrude(butt, -8, 8, 2.6f, {hole}), plastic, 1.1f);
    // Shares the tube's axis at y -1 and runs on to 418, past the tube's end at 372, which it
    // hides.
    gun.body(body_along_x({{258, -1, 35, 35, 15},
                           {262, -1, 38, 38, 16},
                           {300, -1, 39, 39, 17},
                           {414, -1, 39, 39, 17},
                           {418, -1, 36, 36, 15}},
                          4),
             plastic, 1.1f);
    gun.body(body_along_x({{406, -42, 124, 25, 10}, {417, -42, 126, 31, 13}, {420, -42, 122, 27, 11}}, 3),
             dark);
    for (float y = -92; y < 12; y += 9) gun.body(block({419.2f, y, 0}, {1.6f, 4, 24}, 0.5f), dark);
    gun.body(extrude(outline({{288, -24, 2}, {334, -27, 3}, {330, -35, 3}, {294, -32, 3}}), -6, 6, 1.5f),
             plastic);

    // Straight-curved magazine with its ribs.
    std::vector<Vec3> arc;
    for (int i = 0; i <= 9; ++i) {
        // bend stays 0 for the first 35 percent, then enters squared, so the curve sets in without
        // a kink. At t = 1 it is 0.65 and x is 4 - 3 - 42 * 0.4225 = -16.7.
        float t = static_cast<float>(i) / 9, bend = std::max(0.0f, t - 0.35f);
        arc.push_back({4 - 3 * t - 42 * bend * bend, -22 - 158 * t, 0});
    }
    gun.add("Pente", sweep(rounded_rect({}, {61, 22.5f}, 3, 45), arc), steel);
    for (float off : {-18.0f, 0.0f, 18.0f}) {
        std::vector<Vec3> rib;
        // Begins at the fourth point, y -74.7, about where the well ends, and stops one short of
        // the last to leave room for the floor plate.
        for (size_t i = 3; i + 1 < arc.size(); ++i)
            rib.push_back(arc[i] + Vec3(off, off * 0.12f * static_cast<float>(i) / 9, 0));
        gun.add("Pente", sweep(rounded_rect({}, {8, 24.6f}, 1.6f, 90), rib), steel);
    }
    // The tilt of 17 degrees comes close to the 18.5 of the last stretch of the arc, so the plate
    // closes it nearly square.
    gun.add("Pente", block({}, {66, 6, 25.5f}, 1.5f).turned({0, 0, 1}, -17).moved(arc.back()), plastic);
    gun.add("Pente", cartridge_case({31, -17, 0}, 44, 4.8f), yellow);
    gun.add("Pente", bullet({-12, -17, 0}, 13, 2.8f), yellow);
    gun.origin("Pente", {0, -30, 0});

    // Rear sight at the end of the rail.
    gun.add("FerroMira",
            extrude(outline({{122, 31}, {162, 31}, {160, 42, 3}, {150, 52, 3}, {137, 52, 3}, {124, 42, 4}}),
                    -12.5f, 12.5f, 1.6f),
            alloy);
    gun.add("FerroMira",
            lathe({{0, 6.5f}, {5, 6.5f}, {5.6f, 5.8f}}, 16).turned({0, 1, 0}, 90).moved({143, 44, -12.2f}),
            steel);
    gun.add("FerroMira", side_ears(143, 50, 72, 17, 17), alloy);
    // 1.5 mm above the 70 of the front post, so the two heights belong together.
    gun.add("FerroMira", peep(143, 50, 71.5f, 5, 1.6f), steel, 1.5f);

    // Paint holds on metal and plastic.
    const int painted = std::max({alloy, steel, plastic});
    // Finishes numbered up to painted become white in the mask and the rest black. With numbers 0
    // to 5 handed out in order, painted is 2, so rubber, bright steel and brass stay bare.
    return {write_glb(gun.model(15)),
            gun.mask([=](const Spot&, int finish) { return Vec3(finish <= painted ? 1.0f : 0.0f); })};
}

static const Asset asset({"assets/guns/r_m4a1.glb", "assets/guns/r_m4a1_mascara_tinta.png"}, make_m4a1);

}  // namespace standin
