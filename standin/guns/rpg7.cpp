/*
 * Builds the r_rpg7 model, a launcher with its rocket loaded, and registers it as a GLB asset.
 * Tube, guard, grips, sights and strap form the body, while the rocket is assembled under the name
 * Pente so that it can be handled apart from the launcher. Nearly everything is arranged around
 * the tube's axis at y 0 and z 0, with the front toward -x. Hoops carry an inner radius smaller
 * than the surface they sit on, so they are rooted in it.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_rpg7() {
    Gun gun("r_rpg7");
    Vec3 olive{0.062f, 0.068f, 0.03f};
    int steel = gun.finish(parkerised()), tube_paint = gun.finish(painted({0.05f, 0.052f, 0.046f})),
        wood = gun.finish(wood_finish({0.17f, 0.07f, 0.027f}, {0.065f, 0.022f, 0.009f}));
    int green = gun.finish(painted(olive, 91)), plastic = gun.finish(black_polymer()),
        dark = gun.finish(rubber()), shine = gun.finish(bright_steel());
    int band = gun.finish(painted({0.4f, 0.28f, 0.03f}, 92)),
        black_band = gun.finish(painted({0.02f, 0.02f, 0.02f}, 93));

    // The tube, open at both ends, with its venturi and flared rear.
    gun.body(lathe({{-458, 20.4f}, {-460, 22}, {-458, 24}, {-448, 24}, {-446, 22.4f}, {230, 22.4f}, {250, 30},
                    {330, 32},     {392, 31},  {440, 24},  {530, 24},  {560, 28},     {640, 44},    {682, 59},
                    {685, 60},     {684, 56},  {640, 40},  {560, 23},  {420, 20},     {-458, 20.4f}},
                   30),
             tube_paint, 0.9f);
    // The tube is 22.4 thick in radius at the first two bands and 24 at the last, so they stand
    // out 2.6 and 1. The middle band ends at 229.5, just before the tube widens at 230.
    for (float x : {-380.0f, 214.0f, 470.0f})
        gun.body(hoop({{x, 22}, {x + 1.5f, 25}, {x + 14, 25}, {x + 15.5f, 22}}, 21.4f), steel);

    // Wooden heat guard in two halves, held by bands.
    gun.body(hoop({{-196, 24}, {-190, 30}, {-150, 34}, {60, 35}, {150, 34.5f}, {196, 31}, {202, 24}}, 22),
             wood);
    for (float x : {-160.0f, 0.0f, 160.0f}) {
        gun.body(hoop({{x - 7, 33}, {x - 6, 36.4f}, {x + 6, 36.4f}, {x + 7, 33}}, 30), steel);
        gun.body(block({x, -36, 0}, {12, 7, 12}, 1.5f), steel);
    }
    // Where the left hand lies.
    gun.body(hoop({{-440, 23}, {-434, 28.5f}, {-404, 30}, {-388, 30}, {-384, 23}}, 22), plastic);
    // The ridges start at radius 28 inside the sleeve of 30 and rise to 31, so 1 shows.
    for (float x : {-430.0f, -420.0f, -410.0f, -400.0f})
        gun.body(hoop({{x, 28}, {x + 1, 31}, {x + 4, 31}, {x + 5, 28}}, 26), plastic);

    // Trigger group and the second grip behind it.
    gun.body(
        extrude(outline({{-118, -20}, {40, -20}, {32, -46, 6}, {0, -52, 5}, {-82, -52, 6}, {-114, -40, 6}}),
                -12, 12, 3),
        steel, 1.1f);
    gun.body(trigger_guard(-104, -36, -50, 30, 11, 3), steel);
    gun.body(trigger({-62, -51, 0}, 21), steel);
    gun.body(block({12, -58, 0}, {10, 14, 8}, 1.5f), shine);
    // The first row starts 8 above the anchor at y -46, which puts the grip's top well inside the
    // trigger housing, whose floor is at -52.
    gun.body(hung({{-8, 0, 38, 24, 8},
                   {14, 0, 34, 26, 10},
                   {44, 0, 34, 29, 12},
                   {80, -1, 38, 30, 12},
                   {104, -2, 42, 30, 12},
                   {112, -2, 40, 27, 10}},
                  {-36, -46, 0}, 16, 4),
             wood, 1.15f);
    // The negative angle leans this grip the opposite way to the first. Its first row begins 30
    // above the anchor, so the neck runs up through the steel collar added next.
    gun.body(hung({{-30, 0, 36, 22, 8},
                   {10, 0, 32, 25, 10},
                   {44, 0, 32, 27, 12},
                   {80, 0, 36, 28, 12},
                   {88, 0, 34, 25, 10}},
                  {148, -50, 0}, -6, 4),
             wood);
    gun.body(hoop({{136, 24}, {138, 38}, {160, 38}, {162, 24}}, 22), steel);

    // Sights, folded up, and the bracket for a telescope on the left.
    for (float x : {-330.0f, -150.0f}) {
        // At -330 the band lies on the bare tube, so radius 25 is enough. At -150 it must clear
        // the wooden guard, which is 34 there, hence 36.5.
        gun.body(hoop({{x - 9, 22},
                       {x - 8, x < -200 ? 25.0f : 36.5f},
                       {x + 8, x < -200 ? 25.0f : 36.5f},
                       {x + 9, 22}},
                      21.4f),
                 steel);
        gun.body(extrude(outline({{x - 8, 22}, {x + 8, 22}, {x + 5, 50, 3}, {x - 5, 50, 3}}), -5, 5, 1.2f),
                 steel);
    }
    gun.body(block({-330, 52, 0}, {4, 14, 5}, 0.6f), steel);
    gun.body(front_post(-330, 50, 65, 3.6f), steel, 1.5f);
    // The ears reach y 70, 5 above the post's tip at 65, and so enclose it.
    gun.body(side_ears(-330, 48, 70, 17, 10), steel);
    // The leaf is centred on its bracket at x -150 and starts at y 44, 6 below the bracket's top,
    // so the two are joined. The hole leaves a frame 3.5 wide at the sides.
    Solid leaf = bar(outline({{-12, 44}, {12, 44}, {12, 92, 3}, {-12, 92, 3}}), -152, -148, 0.6f,
                     {outline({{-8.5f, 54, 1}, {8.5f, 54, 1}, {8.5f, 84, 4}, {-8.5f, 84, 4}})});
    gun.body(leaf, steel, 1.3f);
    gun.body(extrude(outline({{-60, 8, 2}, {30, 8, 2}, {30, 24, 3}, {-60, 24, 3}}), 33, 40, 2), steel);
    gun.body(sweep(rounded_rect({}, {2.4f, 18}, 0.8f, 90),
                   curve({{-392, -24, 10}, {-300, -74, 16}, {-180, -64, 14}, {-120, -32, 8}}, 6)),
             dark);

    // The loaded rocket, from its tip to the charge that lies hidden in the tube.
    gun.add("Pente", lathe({{-685, 0}, {-684, 6}, {-676, 9}, {-662, 9}, {-660, 11}, {-650, 14}}, 24), shine);
    gun.add("Pente",
            lathe({{-652, 12}, {-640, 19}, {-610, 31}, {-580, 39}, {-560, 42.5f}, {-540, 42.5f}}, 30), green);
    // The green pieces stop at -540 and resume at -532. This band covers -541 to -531 and closes
    // the space between them, so it can't be removed without leaving a hole.
    gun.add("Pente", lathe({{-541, 42.6f}, {-540, 43.2f}, {-532, 43.2f}, {-531, 42.6f}}, 30), band);
    gun.add("Pente", lathe({{-532, 42.5f}, {-522, 42.5f}, {-492, 28}, {-470, 21}, {-462, 19.6f}}, 30), green);
    // Follows the falling cone from slightly above: at -514 the cone is about 38.6 and the band
    // 40.2.
    gun.add("Pente", lathe({{-516, 40}, {-514, 40.2f}, {-509, 38}, {-508, 37}}, 30), black_band);
    // Radius 19.4 must stay below the tube's bore, which is 20.4 at the mouth and narrows toward
    // 20.
    gun.add(
        "Pente",
        lathe({{-464, 19.4f}, {-400, 19.4f}, {-396, 14}, {-330, 14}, {-326, 18}, {-318, 18}, {-315, 12}}, 22),
        steel);

    DressSettings settings;
    settings.drop_hidden = false;  // the tube is open, and the rocket flies alone
    return gun.model(0, settings);
}

// The model is built inside the lambda, so the work is done when the asset calls it and not while
// its arguments are formed.
static const Asset asset("assets/guns/r_rpg7.glb", [] { return write_glb(make_rpg7()); });

}  // namespace standin
