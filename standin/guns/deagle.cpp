/*
 * Models a heavy pistol whose barrel is fixed and offers it as a GLB asset. The barrel, frame and
 * grip go into the body, while the slide behind the barrel and the magazine are named parts with
 * origins of their own. The bore is the x axis with the muzzle at the negative end. Grip and
 * magazine hang from points near x = 64 with the same rake of 15 degrees, and the checkering and
 * grip screws repeat that slant in plain coordinates, so a change of rake touches them all.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_deagle() {
    Gun gun("r_deagle");
    int steel = gun.finish(bright_steel(121)),
        satin = gun.finish(metal_finish(
            {{0.4f, 0.4f, 0.395f}, 0.42f, 1, 0.01f, {0.6f, 0.6f, 0.59f}, 0.25f, 1, 0.4f, 0.6f}, 122));
    // Corners of the checkered field, in side view. It moves back 20 to 22 over a drop of 76,
    // close to the grip's rake: 76 * tan 15 is about 20.4.
    int grip = gun.finish(checkered(rubber(), {{42, -42}, {84, -42}, {106, -118}, {62, -118}}, 3, 0.4f));
    int dark = gun.finish(parkerised()), black = gun.finish(painted({0.015f, 0.015f, 0.015f}, 123)),
        yellow = gun.finish(brass());

    // The fixed barrel: tall and square, a roof above with a slotted rib.
    Outline section = outline({{-15.5f, -19, 1.5f},
                               {15.5f, -19, 1.5f},
                               {15.5f, 2, 2},
                               {7.5f, 15, 1.5f},
                               {-7.5f, 15, 1.5f},
                               {-15.5f, 2, 2}},
                              45);
    Solid barrel = bar(section, -140, 6, 1.6f);
    // The bore is really cut, from 10 ahead of the face so that it opens cleanly. The black disc
    // that closes it sits 2 inside and has radius 7.2 against 7, so its rim is buried in the wall.
    barrel = cut(barrel, lathe({{-150, 7}, {-100, 7}}, 18));
    // Bevels the lower front edge: the slanted side takes about 3.4 off the face at -140 and runs
    // out at the underside near -132.4.
    barrel = cut(barrel, extrude(outline({{-150, -30}, {-150, -11}, {-132, -19.2f}, {-132, -30}}), -30, 30));
    barrel =
        recessed(barrel, outline({{-122, -4, 2}, {-16, -4, 2}, {-16, -8, 2}, {-122, -8, 2}}), 15.5f, 0.9f);
    gun.body(barrel, steel, 1.3f);
    gun.body(lathe({{-138, 0}, {-138, 7.2f}, {-137.5f, 7.2f}}, 18), black);
    // Thirteen rib pieces, each 5.6 long with a slot of 3.4 before the next. They start at 13.6,
    // sunk into the roof at 15.
    for (float x = -112; x < 0; x += 9)
        gun.body(bar(outline({{-7.6f, 13.6f}, {7.6f, 13.6f}, {6.8f, 17, 0.8f}, {-6.8f, 17, 0.8f}}), x,
                     x + 5.6f, 0.5f),
                 steel);

    // Slide: the tall block behind the barrel.
    Outline rear = outline(
        {{-16, -19, 1.5f}, {16, -19, 1.5f}, {16, 4, 2}, {9, 16, 2.5f}, {-9, 16, 2.5f}, {-16, 4, 2}}, 45);
    Solid slide = bar(rear, 7.5f, 114, 1.8f);
    // The cut reaches above the top and past the -z wall, so the port opens on both. Behind it
    // shows the satin block added later to the body, which therefore isn't part of the slide.
    slide = cut(slide, block({28, 11, -8}, {38, 14, 20}));
    slide = serrated(slide, 72, 104, 8, -14, 6, 16, 0.9f, 12);
    gun.add("Slide", slide, steel, 1.3f);
    // Rear sight, with a notch 5.2 wide. The front blade is 4.6 wide, which leaves 0.3 of light on
    // either side. It sits on the fixed barrel and so goes into the body, not here.
    gun.add("Slide",
            bar({{-11, 15},
                 {11, 15},
                 {9.6f, 23.4f},
                 {2.6f, 23.4f},
                 {2.6f, 18.4f},
                 {-2.6f, 18.4f},
                 {-2.6f, 23.4f},
                 {-9.6f, 23.4f}},
                92, 103, 0.7f),
            dark, 1.5f);
    gun.add("Slide", extrude(outline({{48, -4, 1}, {66, -4, 1}, {66, 1, 1}, {48, 1, 1}}), -17, -15, 0.5f),
            dark);
    // Built for +z and mirrored by scaling z. It starts at 15.4, inside the slide's wall at 16.
    for (float side : {1.0f, -1.0f})
        gun.add("Slide",
                extrude(outline({{70, -15, 2}, {92, -14, 3}, {95, -8, 2}, {86, -6, 3}, {70, -10, 2}}), 15.4f,
                        18.6f, 1)
                    .scaled({1, 1, side}),
                dark);
    gun.origin("Slide", {60, 0, 0});
    gun.body(block({28, 7, 0}, {38, 16, 20}, 1.5f), satin);
    gun.body(extrude(outline({{-134, 14}, {-118, 14}, {-120, 22.4f, 1.5f}, {-127, 22.4f, 1.5f}}), -2.3f, 2.3f,
                     0.5f),
             dark, 1.5f);

    // Frame and its large guard.
    gun.body(extrude(outline({{-72, -17, 1},
                              {-72, -27, 4},
                              {-50, -31, 5},
                              {70, -36, 4},
                              {104, -34, 7},
                              {124, -22, 4},
                              {126, -17, 2},
                              {118, -14, 2},
                              {112, -18, 1}}),
                     -15, 15, 2.2f),
             steel, 1.2f);
    Outline guard =
        outline({{-52, -28, 3}, {-50, -62, 4}, {-40, -66, 4}, {6, -64, 12}, {34, -56, 7}, {42, -28, 3}});
    // Must lie inside guard, which it pierces. Its top at -34 is just under the frame, so the
    // trigger hangs in clear space.
    Outline opening = outline({{-42, -34, 6}, {-40, -58, 9}, {4, -57, 12}, {27, -50, 6}, {32, -34, 3}});
    gun.body(extrude(guard, -6.4f, 6.4f, 1.9f, {opening}), steel, 1.2f);
    gun.body(trigger({8, -31, 0}, 24), satin);
    gun.body(
        extrude(outline({{108, -17, 2}, {120, -13, 2}, {139, 2, 3}, {133, 8, 3}, {116, 1, 3}, {106, -8, 2}}),
                -4, 4, 1.1f),
        satin);
    gun.body(extrude(outline({{-6, -27, 1}, {30, -27, 1}, {32, -22.4f, 1}, {10, -21, 1}, {-6, -23, 1}}),
                     14.6f, 17, 0.8f),
             dark);

    // Grip: steel front and back, wrapped by rubber.
    gun.body(hung({{-2, 2, 54, 25, 7},
                   {8, 1, 51, 29, 11},
                   {24, 0, 50, 34, 14},
                   {40, 1.5f, 52, 35.5f, 15},
                   {60, 1, 52, 36, 15.5f},
                   {82, 0, 52, 36, 15},
                   {98, -1, 56, 35, 13},
                   {101, -1, 53, 32, 12}},
                  {64, -30, 0}, 15, 6),
             grip, 1.2f);
    // The lower screw is 16 further back for a drop of 60, which keeps both on the raked line of
    // the grip.
    for (Vec2 at : {Vec2(66, -46), Vec2(82, -106)})
        for (float side : {1.0f, -1.0f}) gun.body(screw({at.x, at.y, side * 17.4f}, {0, 0, side}, 3), satin);

    // The magazine body is narrower than the grip and stays hidden in it. What shows is the floor
    // plate, which starts at a drop of 100.5, half a unit before the grip ends at 101.
    gun.add("Pente", hung({{0, 0, 40, 22, 3}, {100, 0, 40, 22, 3}}, {64, -28, 0}, 15), dark);
    gun.add("Pente",
            hung({{100.5f, -1, 57, 34.5f, 10}, {107, -1, 58, 35, 11}, {109, -1, 54, 31, 10}}, {64, -30, 0},
                 15, 4),
            dark);
    gun.add("Pente", cartridge_case({78, -22, 0}, 30, 6.6f), yellow);
    // The case ends at 78 - 30 = 48, so the bullet begins 2 inside it.
    gun.add("Pente", bullet({50, -22, 0}, 11, 6.2f), yellow);
    gun.origin("Pente", {64, -30, 0});

    return gun.model(0, Gun::small());
}

static const Asset asset("assets/guns/r_deagle.glb", [] { return write_glb(make_deagle()); });

}  // namespace standin
