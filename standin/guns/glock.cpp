/*
 * Models a compact pistol and offers it as a GLB asset. The slide, with both sights on it, and the
 * magazine are named parts; the barrel, chamber, frame and grip form the body. The slide is
 * hollowed at the muzzle and opened at the port so that these fixed pieces show through it. The
 * bore is the x axis, with the muzzle at the negative end. Grip, magazine and floor plate hang
 * from x = 52 at the same rake of 17 degrees, and have to be changed together.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_glock() {
    Gun gun("r_glock");
    int steel = gun.finish(parkerised(101)), plastic = gun.finish(black_polymer(102)),
        dark = gun.finish(rubber()), shine = gun.finish(bright_steel());
    int white = gun.finish(painted({0.75f, 0.75f, 0.7f}, 103)), yellow = gun.finish(brass());
    // Same base polymer as the frame, with checkering over a field that slants back 20 to 24 in a
    // drop of 74, in step with the rake of the grip.
    int rough =
        gun.finish(checkered(black_polymer(102), {{36, -34}, {70, -34}, {94, -108}, {56, -108}}, 2.6f, 0.3f));

    // Slide: square, with a chamfered top.
    Outline section = outline({{-12.8f, -9.5f, 0.8f},
                               {12.8f, -9.5f, 0.8f},
                               {12.8f, 8.5f, 1.5f},
                               {9, 12.5f, 1.2f},
                               {-9, 12.5f, 1.2f},
                               {-12.8f, 8.5f, 1.5f}},
                              45);
    Solid slide = bar(section, -104, 86, 1.2f);
    // Reaches past the top at 12.5 and the -z wall at 12.8, so the port opens upward and to one
    // side.
    slide = cut(slide, block({-8, 9, -6}, {34, 10, 17}));
    // Clears a channel of radius 7.6 for the barrel, which has 6.8 and pokes out 1 ahead of the
    // slide. The channel starts before the face to break through it.
    slide = cut(slide, lathe({{-110, 7.6f}, {-60, 7.6f}}, 16));
    // 12.8 is the slide's half width; if the section gets wider, this has to follow or the grooves
    // miss the surface.
    slide = serrated(slide, 52, 79, 8, -8, 9, 12.8f, 0.7f);
    gun.add("Slide", slide, steel, 1.3f);
    gun.add("Slide", block({85, 1, 0}, {4, 17, 20}, 1.2f), plastic);
    gun.add("Slide", extrude(outline({{11, 0, 1}, {28, 0, 1}, {28, 4, 1}, {11, 4, 1}}), -13.6f, -12, 0.4f),
            steel);
    // Sights: three white points.
    gun.add("Slide",
            extrude(outline({{-98, 12}, {-89, 12}, {-90, 18.4f, 1}, {-95, 18.4f, 1}}), -1.9f, 1.9f, 0.4f),
            steel, 1.5f);
    // The profile ends on the axis, which closes the side facing back to the eye. The dot is half
    // sunk: the blade's rear face is at about -89.6 here, the dot ends at -89.2.
    gun.add("Slide", lathe({{0, 1.2f}, {0.5f, 1.2f}, {0.5f, 0}}, 10).moved({-89.7f, 16, 0}), white);
    gun.add("Slide",
            bar({{-9, 12},
                 {9, 12},
                 {8, 18.8f},
                 {2.2f, 18.8f},
                 {2.2f, 14.6f},
                 {-2.2f, 14.6f},
                 {-2.2f, 18.8f},
                 {-8, 18.8f}},
                78, 85, 0.5f),
            steel, 1.5f);
    // Each dot is centred on the metal beside the notch, between 2.2 and roughly 8.3 from the
    // middle, and stands 0.3 behind the sight.
    for (float z : {-5.2f, 5.2f})
        gun.add("Slide", lathe({{0, 1.1f}, {0.5f, 1.1f}, {0.5f, 0}}, 10).moved({84.8f, 16.4f, z}), white);
    // Middle of the slide's length: (-104 + 86) / 2 = -9.
    gun.origin("Slide", {-9, 0, 0});

    gun.body(lathe({{-105, 4.8f}, {-105, 6}, {-104.3f, 6.8f}, {-20, 6.8f}}, 20), shine);
    gun.body(lathe({{-104.6f, 0}, {-104.6f, 4.8f}, {-104, 4.8f}}, 14), dark);
    gun.body(block({-8, 5, 0}, {33, 13, 17}, 1.5f), shine);  // the chamber, seen through the port

    // Frame, guard and grip in one piece.
    Solid frame = extrude(outline({{-95, -9, 1},
                                   {-95, -18, 3},
                                   {-50, -22, 5},
                                   {20, -26, 3},
                                   {78, -26, 6},
                                   {98, -14, 3},
                                   {101, -9.6f, 2},
                                   {96, -7, 2},
                                   {88, -9, 1}}),
                          -13.2f, 13.2f, 2);
    // Slot across the underside. The frame's lower edge is near -20 here and the cut goes up to
    // -17.5, so it is about 2.5 deep; 40 across clears both sides.
    frame = cut(frame, block({-72, -21, 0}, {4.5f, 7, 40}));
    gun.body(frame, plastic, 1.2f);
    Outline guard =
        outline({{-42, -20, 4}, {-41, -50, 6}, {-34, -53, 5}, {2, -52, 9}, {28, -46, 7}, {36, -20, 3}});
    // Hole for the finger. It has to stay within guard, where it leaves a bow 6 to 7 thick at the
    // front and below.
    Outline opening = outline({{-35, -25, 5}, {-34, -47, 7}, {0, -46, 9}, {22, -41, 6}, {27, -25, 3}});
    gun.body(extrude(guard, -5.8f, 5.8f, 1.9f, {opening}), plastic, 1.2f);
    gun.body(trigger({4, -22, 0}, 21), plastic);
    gun.body(hung({{-6, 3, 52, 25, 8},
                   {4, 1, 47, 26.5f, 10},
                   {18, -0.5f, 44, 28.5f, 12},
                   {30, 1, 47, 29.5f, 13},
                   {44, 1.5f, 46.5f, 30, 13.5f},
                   {60, 0.5f, 46.5f, 30, 13.5f},
                   {78, -0.5f, 46, 30, 13},
                   {94, -0.5f, 49, 30, 12},
                   {97, -0.5f, 48, 28, 11}},
                  {52, -20, 0}, 17, 6),
             rough, 1.25f);
    for (float side : {1.0f, -1.0f})
        gun.body(extrude(outline({{12, -13, 1}, {38, -13, 1}, {40, -10, 1}, {12, -10, 1}}), 12.8f, 15, 0.6f)
                     .scaled({1, 1, side}),
                 steel);
    // 13.4 against the frame's half width of 13.2 lets the pin ends stand out by 0.2.
    gun.body(pin(0, -16, 13.4f, 1.6f), steel);
    gun.body(pin(24, -18, 13.4f, 1.6f), steel);
    // Turning by -90 about y points the button to +z, away from the side with the port.
    gun.body(lathe({{0, 4}, {2.2f, 4}, {2.8f, 3}}, 12).turned({0, 1, 0}, -90).moved({33, -36, 12.6f}),
             plastic);

    // Thinner than the grip, so it is hidden inside. The floor plate below starts at a drop of
    // 96.5, just before the grip ends at 97, and closes the joint.
    gun.add("Pente", hung({{0, 0, 33, 21, 3}, {98, 0, 33, 21, 3}}, {52, -18, 0}, 17), steel);
    gun.add(
        "Pente",
        hung({{96.5f, -1, 51, 30.5f, 9}, {103, -1, 52, 31, 10}, {105, -1, 48, 27, 9}}, {52, -20, 0}, 17, 4),
        plastic);
    gun.add("Pente", cartridge_case({62, -13, 0}, 18, 4.8f), yellow);
    // The case runs forward from 62 to 44, so the bullet starts 1 inside it.
    gun.add("Pente", bullet({45, -13, 0}, 10, 4.4f), yellow);
    gun.origin("Pente", {52, -20, 0});

    return gun.model(0, Gun::small());
}

static const Asset asset("assets/guns/r_glock.glb", [] { return write_glb(make_glock()); });

}  // namespace standin
