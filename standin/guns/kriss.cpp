/*
 * Builds one gun from extruded outlines, lathed parts and blocks, and hands the finished model to
 * write_glb for its asset path. Solids are cut and recessed first and then given away with a
 * finish number, through body for the main shape or add for a named part. Repeated add calls with
 * one name gather in that part, and origin gives two of the three parts a reference point. Lengths
 * are millimetres, with the muzzle toward -x, y up and z to the sides.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_kriss() {
    Gun gun("r_kriss");
    int plastic = gun.finish(black_polymer()), alloy = gun.finish(anodised({0.04f, 0.041f, 0.044f})),
        steel = gun.finish(parkerised());
    int dark = gun.finish(rubber()), shine = gun.finish(bright_steel()), yellow = gun.finish(brass());

    // The barrel lies low, in line with the hand.
    gun.body(tube(-340, -296, 9.5f, 6, 20, 1.2f), steel);
    // Each ring starts at radius 9, inside the barrel's 9.5, so no gap opens beneath it, and rises
    // to 10.6.
    for (float x : {-334.0f, -326.0f, -318.0f})
        gun.body(lathe({{x, 9}, {x + 0.8f, 10.6f}, {x + 4, 10.6f}, {x + 4.8f, 9}}, 20), steel);
    gun.body(bore(-335, 6.3f), dark);

    // Upper housing with the rail on top.
    Outline high =
        outline({{-306, 14, 3}, {-306, 40, 10}, {-292, 50, 4}, {124, 50, 4}, {140, 40, 6}, {140, 14, 3}});
    Solid upper = extrude(high, -17, 17, 3);
    upper =
        recessed(upper, outline({{-288, 22, 3}, {-150, 22, 3}, {-142, 30, 3}, {-150, 38, 3}, {-288, 38, 3}}),
                 17, 1.6f);
    // Runs from z 12 out past the wall at 17, so the slot opens on the +z side alone; the port cut
    // after it does the same on -z, down to -12.5.
    upper = cut(upper, extrude(outline({{-134, 27, 3}, {-40, 27, 3}, {-40, 35, 3}, {-134, 35, 3}}), 12, 30));
    upper = cut(upper, block({-86, 26, -17}, {56, 16, 9}));
    gun.body(upper, alloy, 1.15f);
    gun.body(block({-87, 31, 10}, {100, 11, 3}), dark);
    // Its face lies at z -13.5, one millimetre in front of the port's floor, so bright metal shows
    // there instead of the housing.
    gun.body(block({-86, 26, -12}, {58, 15, 3}), shine);
    gun.body(rail(-300, 128, 57, 21.2f, 8), alloy);

    gun.add("Ferrolho",
            lathe({{0, 4}, {6, 4}, {8, 6}, {17, 6.5f}, {20, 5.5f}}, 14)
                .turned({0, 1, 0}, -90)
                .moved({-124, 31, 13}),
            steel);
    gun.add("Ferrolho",
            extrude(outline({{-130, 27, 2}, {-104, 27, 2}, {-104, 35, 2}, {-130, 35, 2}}), 13, 18.5f, 1),
            steel);
    gun.origin("Ferrolho", {-124, 31, 13});

    // The large angular lower half, one plate from the barrel to the grip.
    Outline low = outline({{-306, 16, 2},
                           {-306, -16, 4},
                           {-292, -28, 4},
                           {-226, -30, 6},
                           {-186, -52, 8},
                           {-150, -96, 6},
                           {-78, -96, 4},
                           {-66, -84, 4},
                           {-62, -40, 8},
                           {26, -34, 6},
                           {96, -30, 12},
                           {132, -4, 8},
                           {140, 16, 2}});
    // At 18.5 to a side and reaching up to y 16, the lower half overlaps the upper one, which is
    // 17 to a side and starts at y 14, and so covers the joint.
    Solid body = extrude(low, -18.5f, 18.5f, 4);
    body = recessed(body,
                    outline({{-296, -4, 3},
                             {-232, -4, 3},
                             {-188, -34, 4},
                             {-152, -82, 3},
                             {-168, -82, 2},
                             {-200, -44, 5},
                             {-234, -22, 5},
                             {-290, -22, 4}}),
                    18.5f, 1.8f);
    body = recessed(body, outline({{-140, 4, 3}, {-70, 4, 3}, {-76, -28, 4}, {-80, -84, 4}, {-136, -84, 4}}),
                    18.5f, 1.2f);
    gun.body(body, plastic, 1.1f);
    gun.body(
        extrude(outline({{-136, -40, 3}, {-84, -40, 3}, {-86, -80, 3}, {-132, -80, 3}}), -19.4f, 19.4f, 1.5f),
        plastic);
    for (Vec2 at : {Vec2(-298, 4), Vec2(-212, 6), Vec2(-52, 6), Vec2(60, 6), Vec2(128, 4)})
        gun.body(pin(at.x, at.y, 18.8f, 3.6f), steel);
    // Built upright at height 0, then turned over and lowered, so that its teeth point down.
    gun.body(rail(-290, -232, 0, 21.2f, 6).turned({1, 0, 0}, 180).moved({0, -33, 0}), plastic);

    // Guard, trigger, grip.
    gun.body(sweep(rounded_rect({}, {4, 13}, 1.3f, 90),
                   {{-64, -74, 0}, {-58, -80, 0}, {-6, -74, 0}, {14, -62, 0}, {20, -40, 0}}),
             plastic);
    gun.body(trigger({-14, -36, 0}, 22), steel);
    gun.body(hung({{-8, 2, 44, 27, 9},
                   {14, 1, 38, 28, 11},
                   {36, 1, 36, 29.5f, 12},
                   {64, 0, 39, 31, 13},
                   {90, -2, 44, 31, 12},
                   {98, -2, 44, 29, 11},
                   {101, -2, 41, 26, 10}},
                  {36, -34, 0}, 16, 4),
             plastic, 1.15f);
    // The strips slide back 0.28 mm per millimetre of drop, about the tangent of their 16 degree
    // tilt, so the last one starts from x 58.2 and all follow the leaning grip.
    for (float y : {-64.0f, -74.0f, -84.0f, -94.0f, -104.0f})
        gun.body(
            block({47 - (y + 64) * 0.28f, y, 0}, {26, 3.2f, 31.4f}, 1.2f).turned({0, 0, 1}, 16, {47, y, 0}),
            dark);
    // Knobs turn with the sign of side and levers are mirrored by it, so both flanks get the same
    // pair. The knob ends at 21.6 and the lever begins at 21, which joins them.
    for (float side : {1.0f, -1.0f}) {
        gun.body(lathe({{0, 6.5f}, {3, 6.5f}, {3.6f, 5.6f}}, 16)
                     .turned({0, 1, 0}, -90 * side)
                     .moved({22, -16, side * 18}),
                 steel);
        gun.body(extrude(outline({{4, -19, 2}, {23, -20, 3}, {26, -15, 2}, {22, -11, 3}, {4, -14, 2}}), 21,
                         23.4f, 1)
                     .scaled({1, 1, side}),
                 steel);
    }
    gun.body(extrude(outline({{-64, -46, 2}, {-54, -46, 2}, {-54, -60, 3}, {-64, -64, 3}}), -8, 8, 1.5f),
             steel);

    // Stock: a hinge, a slim arm, a kinked butt.
    gun.body(extrude(outline({{134, -4, 3}, {156, -6, 4}, {156, 44, 4}, {134, 44, 3}}), -14, 14, 3), alloy);
    gun.body(pin(146, 20, 15, 4.5f), steel);
    Outline arm = outline(
        {{152, 42, 5}, {152, 2, 5}, {200, 0, 10}, {262, -40, 8}, {306, -78, 6}, {330, -78, 5}, {332, 42, 6}});
    Outline gap = outline({{210, 26, 5}, {212, 12, 6}, {268, -24, 5}, {310, -58, 4}, {312, 26, 5}});
    gun.body(extrude(arm, -9.5f, 9.5f, 3.2f, {gap}), plastic);
    gun.body(body_along_x({{324, -18, 120, 24, 9}, {334, -18, 126, 31, 12}, {340, -18, 120, 27, 11}}, 3),
             dark);

    gun.add("Pente", magazine({{-108, -50, 0}, 134, 37, 26, -6, 0, 2, 6, 4}), steel);
    gun.add("Pente", cartridge_case({-92, -45, 0}, 22, 6), yellow);
    // The case reaches 22 mm forward from -92 to -114, so a bullet set at -113 sits 1 mm inside
    // its mouth.
    gun.add("Pente", bullet({-113, -45, 0}, 9, 5.6f), yellow);
    gun.origin("Pente", {-108, -60, 0});

    gun.add("FerroMira",
            extrude(outline({{-290, 56}, {-262, 56}, {-265, 66, 3}, {-287, 66, 3}}), -11, 11, 1.5f), steel);
    gun.add("FerroMira", side_ears(-276, 60, 78, 15, 15), steel);
    gun.add("FerroMira", front_post(-276, 60, 78, 3.4f), steel, 1.5f);
    gun.add("FerroMira", extrude(outline({{66, 56}, {100, 56}, {97, 67, 3}, {69, 67, 3}}), -11, 11, 1.5f),
            steel);
    gun.add("FerroMira", side_ears(83, 60, 81, 16, 14), steel);
    // The peep's 79.5 sits 1.5 mm above the 78 of the front post; change one and the other has to
    // follow to keep the sights in line.
    gun.add("FerroMira", peep(83, 60, 79.5f, 5.2f, 1.8f), steel, 1.5f);

    return gun.model(45);
}

static const Asset asset("assets/guns/r_kriss.glb", [] { return write_glb(make_kriss()); });

}  // namespace standin
