/*
 * Models a rifle in sand-coloured alloy and polymer, in millimetres, with the muzzle towards -x, y
 * up and +z on the left. The finishes come first, because gun.finish hands back the number that
 * later parts are painted with. Fixed parts go in through gun.body, while the handle, the magazine
 * and the sights go under named nodes. gun.model closes the work, and the Asset ties the result to
 * a file path through a function that builds it when called.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_scarl() {
    Gun gun("r_scarl");
    Vec3 sand{0.2f, 0.143f, 0.082f};
    // Hardly metallic at 0.1 over bare metal at 0.9, so that worn edges read as alloy under a sand
    // coat.
    int alloy = gun.finish(
        metal_finish({sand, 0.56f, 0.1f, 0.02f, {0.42f, 0.4f, 0.38f}, 0.4f, 0.9f, 0.35f, 0.5f}, 41));
    int plastic =
        gun.finish(polymer_finish({sand * 0.93f, 0.66f, 0, 0.05f, sand * 1.5f, 0.5f, 0, 0.5f, 0.7f}, 42));
    int steel = gun.finish(parkerised()), dark = gun.finish(rubber()),
        black = gun.finish(anodised({0.035f, 0.035f, 0.038f}));
    int shine = gun.finish(bright_steel()), yellow = gun.finish(brass());

    // Brake with three prongs, barrel, gas block.
    Solid prongs = lathe({{-430, 8}, {-429, 11}, {-398, 11.5f}, {-394, 9}, {-388, 9}}, 20);
    // Each 3.4 mm slab passes through the axis and opens two slots facing each other, so turns of
    // 60 degrees space the gaps evenly. The slab ends at x = -401, and the uncut metal behind it
    // holds the fingers together.
    for (float turn : {0.0f, 60.0f, 120.0f})
        prongs = cut(prongs, block({-416, 0, 0}, {30, 30, 3.4f}).turned({1, 0, 0}, turn));
    gun.body(prongs, steel);
    gun.body(lathe({{-400, 8.4f}, {-330, 8.4f}, {-328, 7.4f}, {-300, 7.4f}, {-298, 9}, {-190, 9}}, 18),
             steel);
    gun.body(extrude(outline({{-328, -13, 4}, {-294, -13, 2}, {-294, 30, 2}, {-316, 30, 5}, {-328, 14, 4}}),
                     -12, 12, 2.4f),
             steel);
    gun.body(lathe({{-336, 0}, {-336, 5.5f}, {-328, 6.5f}, {-320, 6.5f}}, 14, {0, 20, 0}), steel);

    // One long receiver of drawn alloy, its rail from end to end.
    Outline section = outline({{-17, -20, 2},
                               {17, -20, 2},
                               {20.5f, -10, 4},
                               {20.5f, 14, 5},
                               {14, 29, 3},
                               {11, 34, 1},
                               {-11, 34, 1},
                               {-14, 29, 3},
                               {-20.5f, 14, 5},
                               {-20.5f, -10, 4}},
                              30);
    Solid upper = bar(section, -296, 190, 1.6f);
    upper = cut(upper, block({52, 3, -20}, {66, 17, 12}));
    // Two cuts per window, each stopping 14 mm from the middle, leave a solid core instead of a
    // hole right through.
    for (float x : {-242.0f, -202.0f, -162.0f, -122.0f})
        upper = cut(
            cut(upper,
                extrude(outline({{x - 13, 5, 4}, {x + 13, 5, 4}, {x + 13, 13, 4}, {x - 13, 13, 4}}), 14, 30)),
            extrude(outline({{x - 13, 5, 4}, {x + 13, 5, 4}, {x + 13, 13, 4}, {x - 13, 13, 4}}), -30, -14));
    upper =
        cut(upper, extrude(outline({{-66, 1, 3.4f}, {96, 1, 3.4f}, {96, 8, 3.4f}, {-66, 8, 3.4f}}), 16, 30));
    gun.body(upper, alloy, 1.15f);
    // Its face at z = -14.5 stands 0.5 mm out from the port's floor at -14. Any deeper and the
    // bright plate would vanish inside the receiver.
    gun.body(block({52, 3, -13}, {64, 15, 3}), shine);
    gun.body(block({15, 4.5f, 14}, {164, 9, 2.5f}), dark);
    // The base reaches down to 40 - 6.5 = 33.5, half a millimetre into the receiver's top at 34,
    // so no gap shows.
    gun.body(rail(-294, 188, 40, 21.2f, 6.5f), alloy);
    gun.body(recessed(extrude(outline({{-296, -16, 2},
                                       {-294, -38, 6},
                                       {-262, -42, 6},
                                       {-112, -42, 6},
                                       {-84, -30, 8},
                                       {-84, -16, 2}}),
                              -18.5f, 18.5f, 4.5f),
                      outline({{-276, -25, 3}, {-276, -32, 3}, {-124, -32, 3}, {-124, -25, 3}}), 18.5f, 1.5f),
             plastic, 1.1f);
    // Made with its top at 0, so that the quarter turn about x swings that face outward and the
    // move alone sets it at 26.5. The foot then lies at 26.5 - 7 = 19.5, inside the 20.5 mm wall.
    for (float side : {90.0f, -90.0f})
        gun.body(
            rail(-286, -216, 0, 21.2f, 7).turned({1, 0, 0}, side).moved({0, -6, side > 0 ? 26.5f : -26.5f}),
            alloy);
    for (float x : {-284.0f, -182.0f, -84.0f, 8.0f, 120.0f, 176.0f})
        gun.body(screw({x, 20, 18.6f}, {0, 0.25f, 1}, 3, true), steel);

    // Handle on the left, its bolt behind the port.
    gun.add("Ferrolho",
            lathe({{0, 4}, {12, 4}, {14, 6}, {24, 6.5f}, {27, 5.5f}}, 14)
                .turned({0, 1, 0}, -90)
                .moved({-58, 4.5f, 15}),
            steel);
    gun.add("Ferrolho", block({-50, 4.5f, 17.5f}, {26, 6, 5}, 1), steel);
    // The pivot matches the spot the handle is moved to, so the two must change together. Its
    // height of 4.5 is the middle of the slot cut from y = 1 to 8.
    gun.origin("Ferrolho", {-58, 4.5f, 15});

    // Lower half: well, guard, grip.
    Outline low = outline({{-46, -18, 1},
                           {-46, -34, 4},
                           {-40, -78, 2},
                           {34, -72, 3},
                           {37, -50, 4},
                           {104, -50, 5},
                           {160, -44, 9},
                           {176, -30, 6},
                           {178, -18, 1}});
    gun.body(extrude(low, -14, 14, 2), plastic, 1.15f);
    Outline well = outline({{-45, -26, 3}, {-40, -79, 2}, {35, -73, 3}, {38, -50, 4}, {38, -26, 3}});
    // This shell stands 3.2 mm proud of the 14 mm lower half. Its pocket goes down to 17.2 - 1.4 =
    // 15.8, so the part beneath does not break through.
    gun.body(recessed(extrude(well, -17.2f, 17.2f, 3),
                      outline({{-30, -36, 4}, {24, -36, 4}, {24, -62, 4}, {-27, -65, 4}}), 17.2f, 1.4f),
             plastic, 1.15f);
    gun.body(trigger_guard(38, 106, -49, 23, 12, 3.4f), plastic);
    gun.body(trigger({80, -49, 0}, 20), steel);
    gun.body(ar_grip({118, -47, 0}, 22, 92), plastic, 1.15f);
    for (Vec2 at : {Vec2(-34, -25), Vec2(60, -34), Vec2(92, -32), Vec2(164, -28)})
        gun.body(pin(at.x, at.y, 14.4f, 3), steel);
    // Turning by -90 * side points the disc outward on either face, and scaling z by side mirrors
    // the lever. The lever starts at 16.5, within the disc that runs from 13.8 to 17.4, so the two
    // join.
    for (float side : {1.0f, -1.0f}) {
        gun.body(lathe({{0, 6}, {3, 6}, {3.6f, 5.2f}}, 16)
                     .turned({0, 1, 0}, -90 * side)
                     .moved({118, -34, side * 13.8f}),
                 black);
        gun.body(
            extrude(
                outline({{102, -37, 2}, {120, -38, 2.4f}, {122, -34, 2}, {118, -30, 2.4f}, {102, -32, 2}}),
                16.5f, 19, 0.9f)
                .scaled({1, 1, side}),
            black);
    }
    gun.body(lathe({{0, 5}, {4, 5}, {4.6f, 4.2f}}, 14).turned({0, 1, 0}, 90).moved({46, -40, -13.8f}), black);

    // The boot-shaped stock on its hinge, with a cheek piece that can rise.
    gun.body(extrude(outline({{182, -30, 3}, {204, -32, 3}, {204, 28, 4}, {182, 30, 3}}), -17, 17, 2.5f),
             plastic);
    gun.body(pin(194, -2, 18, 4), steel);
    Outline boot = outline({{200, 24, 4},
                            {200, -30, 6},
                            {262, -34, 10},
                            {316, -50, 16},
                            {372, -104, 10},
                            {412, -112, 8},
                            {420, -98, 5},
                            {420, 22, 5}});
    Solid stock = recessed(extrude(boot, -17, 17, 4),
                           outline({{232, 4, 4},
                                    {232, -22, 5},
                                    {286, -26, 8},
                                    {340, -58, 8},
                                    {370, -88, 5},
                                    {398, -94, 5},
                                    {398, -4, 5}}),
                           17, 2.2f);
    gun.body(stock, plastic);
    gun.body(body_along_x(
                 {{246, 24, 16, 34, 7}, {252, 26, 20, 37, 9}, {386, 26, 20, 37, 9}, {394, 24, 16, 34, 7}}, 4),
             plastic);
    gun.body(
        extrude(outline({{300, -22, 4}, {322, -30, 4}, {334, -24, 4}, {318, -12, 4}}), -18.6f, 18.6f, 1.2f),
        black);
    gun.body(body_along_x({{418, -44, 132, 29, 11}, {426, -45, 134, 33, 13}, {430, -45, 128, 29, 11}}, 3),
             dark);
    gun.body(sweep(rounded_rect({}, {3, 9}, 1, 90), {{204, -12, 19}, {224, -12, 19}}), steel);

    gun.add("Pente", magazine({{-2, -30, 0}, 152, 60, 22.5f, 4, 22, 3, 5}), steel);
    gun.add("Pente", cartridge_case({27, -25, 0}, 44, 4.8f), yellow);
    // The bullet's base at x = -16 lies one millimetre inside the case, whose mouth is at 27 - 44
    // = -17. The mouth's radius of 0.62 * 4.8 = 2.98 takes the 2.8 mm bullet.
    gun.add("Pente", bullet({-16, -25, 0}, 13, 2.8f), yellow);
    gun.origin("Pente", {-2, -34, 0});

    // Folding sights, standing.
    gun.add(
        "FerroMira",
        extrude(outline({{-266, 32}, {-232, 32}, {-234, 46, 3}, {-242, 60, 2}, {-256, 60, 2}, {-264, 46, 3}}),
                -9, 9, 1.5f),
        steel);
    gun.add("FerroMira", side_ears(-249, 50, 76, 14, 15), steel);
    gun.add("FerroMira", front_post(-249, 50, 76, 3.4f), steel, 1.5f);
    gun.add("FerroMira",
            extrude(outline({{112, 39}, {154, 39}, {152, 48, 2}, {142, 56, 3}, {128, 56, 3}, {114, 48, 2}}),
                    -12, 12, 1.5f),
            black);
    gun.add("FerroMira",
            lathe({{0, 6}, {5, 6}, {5.6f, 5}}, 16).turned({0, 1, 0}, 90).moved({136, 49, -11.6f}), black);
    // The opening's centre at 77.5 is 1.5 mm above the tip of the front post at 76, so a change to
    // one height needs the other to follow.
    gun.add("FerroMira", peep(134, 54, 77.5f, 5.2f, 1.8f), black, 1.5f);

    // Heights above are written without this lift of 43 mm: the magazine's pivot at -34 lands at
    // 9.
    return gun.model(43);
}

static const Asset asset("assets/guns/r_scarl.glb", [] { return write_glb(make_scarl()); });

}  // namespace standin
