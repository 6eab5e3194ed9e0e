/*
 * Builds the r_mark23 model from turned, extruded and cut solids and registers it as a GLB asset.
 * Finishes are requested first, because the shapes added later refer to them by the returned
 * index. Fixed pieces go into the body, while the slide and the magazine with its top round are
 * collected under the names Slide and Pente, which get origins of their own. Gun gathers the
 * pieces until model() yields the result that the asset's lambda writes out. The muzzle points to
 * -x, y is up and +z is the left side.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_mark23() {
    Gun gun("r_mark23");
    int steel = gun.finish(blued(111)), plastic = gun.finish(black_polymer(112)), dark = gun.finish(rubber()),
        shine = gun.finish(bright_steel());
    int green = gun.finish(painted({0.3f, 0.6f, 0.2f}, 113)), yellow = gun.finish(brass());
    int rough = gun.finish(
        checkered(black_polymer(112), {{38, -40}, {74, -40}, {96, -114}, {56, -114}}, 2.8f, 0.35f));

    // Long slide with grooves at both ends.
    Outline section = outline({{-14.2f, -11, 1},
                               {14.2f, -11, 1},
                               {14.2f, 7, 2},
                               {8.5f, 14.5f, 2},
                               {-8.5f, 14.5f, 2},
                               {-14.2f, 7, 2}},
                              45);
    // A bar outline is read as z and y and runs along x, here from -103 to 88; an extrude outline
    // is x and y with a range in z.
    Solid slide = bar(section, -103, 88, 1.4f);
    // The opening spans x -27 to 11 and breaks through the top and the right wall. The bright
    // block in the body ends 0.5 short of it, at -26.5 and 10.5.
    slide = cut(slide, block({-8, 10, -7}, {38, 12, 19}));
    // Starting at -110, ahead of the face at -103, lets the cut break through the front. Radius
    // 8.4 leaves 0.6 around the 7.8 barrel.
    slide = cut(slide, lathe({{-110, 8.4f}, {-60, 8.4f}}, 16));
    slide = serrated(slide, 50, 80, 9, -9, 8, 14.2f, 0.8f, 8);
    slide = serrated(slide, -95, -77, 5, -9, 8, 14.2f, 0.8f, 8);
    gun.add("Slide", slide, steel, 1.3f);
    gun.add("Slide", extrude(outline({{14, 0, 1}, {38, 0, 1}, {38, 5, 1}, {14, 5, 1}}), -15, -13, 0.5f),
            steel);
    gun.add("Slide",
            extrude(outline({{-96, 14}, {-84, 14}, {-85, 21.4f, 1}, {-92, 21.4f, 1}}), -2.1f, 2.1f, 0.4f),
            steel, 1.5f);
    // The blade's sloping rear face lies near x -84.6 at this height, so the dot is rooted in it
    // and stands out about 0.4.
    gun.add("Slide", lathe({{0, 1.3f}, {0.5f, 1.3f}, {0.5f, 0}}, 10).moved({-84.7f, 18.6f, 0}), green);
    // The notch is 4.8 wide against a front blade of 4.2, which leaves 0.3 of light on both sides.
    gun.add(
        "Slide",
        bar({{-10, 14}, {10, 14}, {9, 22}, {2.4f, 22}, {2.4f, 17.4f}, {-2.4f, 17.4f}, {-2.4f, 22}, {-9, 22}},
            78.5f, 87, 0.6f),
        steel, 1.5f);
    for (float z : {-5.8f, 5.8f})
        gun.add("Slide", lathe({{0, 1.2f}, {0.5f, 1.2f}, {0.5f, 0}}, 10).moved({86.8f, 19.4f, z}), green);
    gun.origin("Slide", {-10, 0, 0});

    // Threaded barrel that stands out of the slide.
    gun.body(lathe({{-115, 5.8f}, {-115, 7.2f}, {-114, 7.8f}, {-20, 7.8f}}, 20), steel);
    // Gives five rings, from -113 to -105. They start at radius 7.6, under the barrel's 7.8, so no
    // gap shows, and the last ends at -103.5, just ahead of the slide.
    for (float x = -113; x < -104; x += 2)
        gun.body(lathe({{x, 7.6f}, {x + 0.5f, 8.4f}, {x + 1, 8.4f}, {x + 1.5f, 7.6f}}, 20), steel);
    // A dark disc 0.4 behind the muzzle edge closes the bore, which has no modelled depth.
    gun.body(lathe({{-114.6f, 0}, {-114.6f, 5.8f}, {-114, 5.8f}}, 14), dark);
    gun.body(block({-8, 6, 0}, {37, 15, 19}, 1.5f), shine);

    Solid frame = extrude(outline({{-99, -10, 1},
                                   {-99, -22, 3},
                                   {-56, -25, 4},
                                   {20, -30, 4},
                                   {84, -30, 6},
                                   {104, -17, 3},
                                   {108, -11, 2},
                                   {100, -7, 2},
                                   {90, -10, 1}}),
                          -14.8f, 14.8f, 2.4f);
    frame =
        cut(frame,
            extrude(outline({{-95, -18}, {-58, -18}, {-58, -14.5f}, {-95, -14.5f}}), 13, 20).with_mirror());
    frame = cut(frame, block({-76, -25, 0}, {6, 6, 40}));
    gun.body(frame, plastic, 1.2f);
    Outline guard =
        outline({{-46, -24, 4}, {-46, -58, 5}, {-36, -61, 5}, {2, -59, 10}, {30, -52, 7}, {38, -24, 3}});
    Outline opening = outline({{-38, -29, 6}, {-37, -53, 8}, {0, -52, 10}, {23, -46, 6}, {28, -29, 3}});
    gun.body(extrude(guard, -6.6f, 6.6f, 2.1f, {opening}), plastic, 1.2f);
    gun.body(trigger({4, -26, 0}, 23), steel);
    gun.body(hung({{-3, 2, 54, 27, 8},
                   {6, 1, 50, 29, 11},
                   {22, -0.5f, 47, 31.5f, 13},
                   {36, 1, 50, 32.5f, 14},
                   {54, 1, 49.5f, 33, 14.5f},
                   {76, 0, 49, 33, 14},
                   {96, -1, 53, 33, 13},
                   {99, -1, 51, 30, 12}},
                  {56, -24, 0}, 15, 6),
             rough, 1.25f);
    // Hammer, safety, slide catch.
    gun.body(extrude(outline({{86, -9, 2}, {95, -7, 2}, {107, 6, 3}, {101, 12, 3}, {93, 6, 3}, {84, 0, 2}}),
                     -3.6f, 3.6f, 1),
             steel);
    // Side is +1 for left and -1 for right; it flips both the turn and the offset, so the disc
    // faces outward either way.
    for (float side : {1.0f, -1.0f}) {
        gun.body(
            lathe({{0, 5}, {2.4f, 5}, {3, 4}}, 16).turned({0, 1, 0}, -90 * side).moved({74, -17, side * 14}),
            steel);
        gun.body(
            extrude(outline({{52, -19, 1.5f}, {74, -21, 2.4f}, {77, -16, 2}, {72, -13, 2}, {52, -15, 1.5f}}),
                    16, 18, 0.7f)
                .scaled({1, 1, side}),
            steel);
    }
    gun.body(extrude(outline({{-4, -15, 1}, {34, -15, 1}, {36, -11.4f, 1}, {12, -10, 1}, {-4, -11.6f, 1}}),
                     14.2f, 16.6f, 0.7f),
             steel);
    gun.body(pin(44, -24, 15, 2), steel);
    gun.body(pin(-10, -21, 15, 2), steel);

    // Uses the grip's lean of 15 and its x of 56, so the magazine stays in line inside it; change
    // them together.
    gun.add("Pente", hung({{0, 0, 35, 23, 3}, {98, 0, 35, 23, 3}}, {56, -22, 0}, 15), steel);
    gun.add(
        "Pente",
        hung({{98.5f, -1, 55, 33.5f, 10}, {105, -1, 56, 34, 11}, {107, -1, 51, 30, 10}}, {56, -24, 0}, 15, 4),
        plastic);
    // The case reaches from 68 forward to 46 and the bullet starts at 47, so they overlap by 1 and
    // leave no seam.
    gun.add("Pente", cartridge_case({68, -16, 0}, 22, 5.8f), yellow);
    gun.add("Pente", bullet({47, -16, 0}, 10, 5.4f), yellow);
    gun.origin("Pente", {56, -24, 0});

    return gun.model(0, Gun::small());
}

static const Asset asset("assets/guns/r_mark23.glb", [] { return write_glb(make_mark23()); });

}  // namespace standin
