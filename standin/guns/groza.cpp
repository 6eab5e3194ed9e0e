/*
 * Builds one long gun from solids in millimetres and ties it to its output path. Finishes are
 * registered first, as the later calls take their numbers; then fixed solids go into "Body", and
 * the nodes Ferrolho, FerroMira and Pente collect what is kept apart from it. Neighbouring solids
 * often reach a few millimetres into one another instead of being joined, so moving one means
 * checking those around it. The last step lifts the whole drawing by 60.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_groza() {
    Gun gun("r_groza");
    int steel = gun.finish(parkerised()), plastic = gun.finish(black_polymer()), alloy = gun.finish(blued()),
        dark = gun.finish(rubber());
    int shine = gun.finish(bright_steel()), yellow = gun.finish(brass());

    // Barrel and a short brake; the shroud reaches nearly to its end.
    Solid brake = lathe({{-325, 7.5f}, {-324, 11.5f}, {-300, 12}, {-296, 10}}, 20);
    for (float x : {-318.0f, -308.0f}) brake = cut(brake, block({x, 6, 0}, {5, 7, 40}));
    gun.body(brake, steel);
    gun.body(lathe({{-324.2f, 0}, {-324.2f, 6}, {-324, 6}}, 14), dark);
    gun.body(lathe({{-302, 9}, {-120, 10}}, 18), steel);

    // Round shroud with slots, and a thick fore-end below for the hand.
    Solid shroud = body_along_x(
        {{-306, 3, 40, 36, 15}, {-300, 3, 44, 40, 17}, {-150, 3, 46, 42, 18}, {-142, 3, 46, 42, 18}}, 5);
    // Five slots start at -286, -260, -234, -208 and -182, with 9 mm left between them. The
    // extrusion from -40 to 40 exceeds the shroud's width of at most 42, so both sides are opened
    // at once.
    for (float x = -286; x < -160; x += 26)
        shroud = cut(
            shroud,
            extrude(outline({{x, 8, 3.4f}, {x + 17, 8, 3.4f}, {x + 17, 15, 3.4f}, {x, 15, 3.4f}}), -40, 40));
    gun.body(shroud, plastic, 1.1f);
    // Stations follow each other along x. The loop adds ten grooves of four stations: full at x,
    // 1.5 mm narrower on both sides from x + 2 to x + 5, full again at x + 7. The last ends at
    // -185, before the closing station at -146.
    std::vector<Station> fore{{-317, -25, 24, 30, 9}, {-311, -26, 29, 36, 12}};
    for (float x = -300; x < -180; x += 12) {  // rings for the fingers
        fore.push_back({x, -26, 30, 37, 12});
        fore.push_back({x + 2, -26, 27.5f, 34, 11});
        fore.push_back({x + 5, -26, 27.5f, 34, 11});
        fore.push_back({x + 7, -26, 30, 37, 12});
    }
    fore.push_back({-146, -25, 30, 37, 12});
    gun.body(body_along_x(fore, 4), plastic, 1.1f);

    // Receiver to the very end, with the stamped cover of its kind.
    Solid receiver =
        extrude(outline({{-150, -28, 3}, {300, -30, 4}, {306, -20, 4}, {306, 20, 4}, {-150, 20, 3}}), -16.5f,
                16.5f, 2);
    // The 16.5 must match the receiver's extrusion of -16.5 to 16.5, since the pocket is measured
    // from that face; here it reaches in to 15.5.
    receiver =
        recessed(receiver, outline({{-116, -16, 3}, {-34, -16, 3}, {-34, -4, 3}, {-116, -4, 3}}), 16.5f, 1);
    receiver = recessed(receiver, outline({{94, -6, 4}, {136, -6, 4}, {136, 6, 4}, {94, 6, 4}}), 16.5f, 1.2f);
    receiver =
        recessed(receiver, outline({{190, -18, 3}, {268, -18, 3}, {268, -6, 3}, {190, -6, 3}}), 16.5f, 1);
    gun.body(receiver, steel, 1.2f);
    gun.body(sweep(circle({}, 1.7f, 8), curve({{0, 0, 0}, {5, -8, 0}, {16, -8, 0}, {21, 0, 0}}, 4))
                 .moved({276, -29, 0}),
             steel);
    std::vector<Station> cover;
    for (float x : {-146.0f, 40.0f, 296.0f, 303.0f})
        cover.push_back({x, x > 300 ? 21.0f : 24.0f, x > 300 ? 20.0f : 31.0f, x > 300 ? 26.0f : 33.0f,
                         x > 300 ? 9.0f : 13.5f});
    Solid lid = cut(body_along_x(cover, 5), block({150, 18, -18}, {88, 14, 12}));
    gun.body(lid, alloy, 1.1f);
    gun.body(block({150, 18, -10}, {90, 13, 3}), shine);
    // These rings start at 30 by 31, just under the cover's 31 by 33, so their ends are hidden in
    // it and the 33.4 by 35 middle stands out.
    for (float x : {210.0f, 236.0f, 262.0f})
        gun.body(body_along_x({{x - 5, 24, 30, 31, 13},
                               {x - 2.5f, 24, 33.4f, 35, 14.5f},
                               {x + 2.5f, 24, 33.4f, 35, 14.5f},
                               {x + 5, 24, 30, 31, 13}},
                              5),
                 alloy);
    gun.body(
        body_along_x(
            {{302, -8, 78, 34, 12}, {314, -10, 92, 37, 13}, {322, -10, 92, 37, 13}, {325, -10, 86, 32, 12}},
            4),
        dark);
    for (float y = -50; y < 34; y += 9) gun.body(block({324.6f, y, 0}, {1.6f, 4, 28}, 0.5f), dark);
    for (Vec2 at :
         {Vec2(-130, -14), Vec2(-130, 8), Vec2(60, -20), Vec2(170, -20), Vec2(284, -14), Vec2(284, 6)})
        gun.body(pin(at.x, at.y, 16.9f, 2.8f), steel);

    gun.add("Ferrolho", block({150, 18, -13}, {60, 10, 5}, 1), shine);
    gun.add("Ferrolho",
            lathe({{0, 3.6f}, {10, 4.2f}, {15, 5.4f}, {20, 4.8f}, {22, 2}}, 14)
                .turned({0, 1, 0}, 80)
                .moved({118, 18, -15}),
            steel);
    // Both solids named Ferrolho get this origin, which is the block's middle; if the block is
    // moved, this must follow.
    gun.origin("Ferrolho", {150, 18, -13});

    // Carrying handle: two posts and a bar with the sight groove.
    gun.body(
        extrude(
            outline(
                {{-136, 34, 2}, {-112, 34, 2}, {-104, 50, 5}, {-108, 56, 3}, {-134, 56, 3}, {-140, 44, 5}}),
            -8, 8, 2),
        steel);
    // The posts start at 34, below the cover's top of 39.5, and end above 51.5, where the bar
    // begins, so no gap opens at either end.
    gun.body(extrude(outline({{10, 34, 2}, {38, 34, 2}, {34, 52, 4}, {8, 56, 3}}), -8, 8, 2), steel);
    gun.body(body_along_x(
                 {{-146, 58, 10, 18, 4}, {-142, 58, 13, 22, 5}, {36, 58, 13, 22, 5}, {42, 58, 10, 18, 4}}, 4),
             plastic, 1.1f);
    gun.add("FerroMira",
            extrude(outline({{-140, 62}, {-114, 62}, {-118, 70, 3}, {-136, 70, 3}}), -7, 7, 1.4f), steel);
    gun.add("FerroMira", side_ears(-127, 66, 80, 13, 13), steel);
    gun.add("FerroMira", front_post(-127, 66, 80, 2.8f), steel, 1.5f);
    gun.add("FerroMira", extrude(outline({{8, 62}, {36, 62}, {34, 70, 3}, {10, 70, 3}}), -9, 9, 1.4f), steel);
    gun.add("FerroMira", peep(23, 68, 81.5f, 4.8f, 1.8f), steel, 1.5f);

    // Grip ahead of the magazine.
    gun.body(extrude(outline({{-72, -26, 1}, {-68, -40, 4}, {46, -40, 4}, {50, -26, 1}}), -14, 14, 2), steel);
    gun.body(trigger_guard(-68, 2, -38, 30, 13, 3), steel);
    gun.body(trigger({-34, -38, 0}, 22), steel);
    gun.body(hung({{-6, 1, 38, 26, 9},
                   {12, 1, 34, 27, 10},
                   {36, 0, 34, 29, 12},
                   {66, -1, 38, 30, 12},
                   {92, -2, 42, 30, 12},
                   {98, -2, 40, 27, 10}},
                  {-3, -36, 0}, 18, 4),
             plastic, 1.2f);
    // Five ribs follow the slanted grip: from y -58 to -86 the centre moves from x 3 to 11.4, and
    // the blocks are tipped by the grip's own 18 degrees.
    for (float y = -58; y > -92; y -= 7)
        gun.body(block({3 - (y + 58) * 0.3f, y, 0}, {22, 2.6f, 30}, 1).turned({0, 0, 1}, 18, {3, y, 0}),
                 plastic);
    gun.body(
        extrude(outline({{14, 2, 2}, {70, -2, 3}, {78, 4, 4}, {72, 10, 3}, {14, 8, 2}}), 16.4f, 18.8f, 0.8f),
        steel);

    // The foot ends 6 + 52 = 58 mm forward of the top and 164 below it, at x 54, y -186. The top
    // at -22 lies inside the receiver, whose underside is near -29.
    gun.add("Pente", magazine({{112, -22, 0}, 164, 60, 25.5f, 6, 52, 3, 6, 4}), steel);
    // The case runs from 138 to 100 and the bullet starts at 101, so its base is 1 mm inside the
    // mouth.
    gun.add("Pente", cartridge_case({138, -17, 0}, 38, 5.6f), yellow);
    gun.add("Pente", bullet({101, -17, 0}, 15, 3.8f), yellow);
    gun.origin("Pente", {112, -30, 0});

    return gun.model(60);
}

static const Asset asset("assets/guns/r_groza.glb", [] { return write_glb(make_groza()); });

}  // namespace standin
