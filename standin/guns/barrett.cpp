/*
 * Models a long scoped rifle from extruded, lathed and cut solids and offers it as a GLB asset. x
 * runs along the gun with the muzzle at the negative end, y is up, and the bore lies on y = 0, z =
 * 0. finish() gives the number a piece is later added with, body() takes pieces without a part
 * name, and add() gathers pieces under names such as Ferrolho or Pente, which also get a point
 * from origin(). Solids must be fully cut before they are handed over, and model() comes last.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_barrett() {
    Gun gun("r_barrett");
    int steel = gun.finish(parkerised()), alloy = gun.finish(anodised({0.046f, 0.046f, 0.044f})),
        plastic = gun.finish(black_polymer()), dark = gun.finish(rubber());
    int shine = gun.finish(bright_steel()), yellow = gun.finish(brass());
    int glass = gun.finish(metal_finish(
        {{0.03f, 0.045f, 0.09f}, 0.05f, 0.6f, 0, {0.03f, 0.04f, 0.08f}, 0.05f, 0.6f, 0, 0.1f}, 72));

    // The arrow-shaped brake, seen from above.
    Outline arrow = outline({{-665, -10, 2},
                             {-650, -14, 2},
                             {-612, -44, 3},
                             {-606, -44, 2},
                             {-612, -20, 3},
                             {-576, -44, 3},
                             {-570, -44, 2},
                             {-572, -14, 3},
                             {-560, -13},
                             {-560, 13},
                             {-572, 14, 3},
                             {-570, 44, 2},
                             {-576, 44, 3},
                             {-612, 20, 3},
                             {-606, 44, 2},
                             {-612, 44, 3},
                             {-650, 14, 2},
                             {-665, 10, 2}});
    // The outline is drawn in x and y, so a quarter turn about x lays it flat: its ±44 becomes
    // width and the ±13 extrusion becomes height.
    gun.body(extrude(arrow, -13, 13, 2).turned({1, 0, 0}, -90), steel, 1.1f);
    // No hole is cut in the brake. This dark disc, 0.4 ahead of its front face at -665, stands for
    // the bore.
    gun.body(lathe({{-665.4f, 0}, {-665.4f, 7.5f}, {-664, 7.5f}}, 16), dark);
    Solid barrel = lathe({{-564, 13}, {-556, 13}, {-554, 14}, {-330, 16}, {-240, 17}, {-10, 17}}, 24);
    // Six flutes, 60 degrees apart. The cutter is set off the axis before it is turned, so it
    // circles the bore. It reaches in to 17.6 - 3.8 = 13.8, while the barrel grows from about 14.4
    // to 16.4 along it, so the grooves deepen from 0.6 to 2.6.
    for (int i = 0; i < 6; ++i)
        barrel = cut(barrel, lathe({{-520, 1}, {-510, 3.8f}, {-290, 3.8f}, {-280, 1}}, 8, {0, 17.6f, 0})
                                 .turned({1, 0, 0}, 60.0f * static_cast<float>(i)));
    gun.body(barrel, steel);

    // Long pressed receiver with round windows toward the front.
    Outline section =
        outline({{-24, -22, 3}, {24, -22, 3}, {25, 20, 6}, {17, 34, 5}, {-17, 34, 5}, {-25, 20, 6}}, 30);
    Solid upper = bar(section, -262, 470, 2.2f);
    // Windows 28 long at a pitch of 46 leave 18 of metal between them. The ±40 cut passes the ±25
    // walls, so they open on both sides.
    for (float x : {-226.0f, -180.0f, -134.0f, -88.0f, -42.0f})
        upper = cut(upper,
                    extrude(outline({{x - 14, -7, 7}, {x + 14, -7, 7}, {x + 14, 9, 7}, {x - 14, 9, 7}}, 30),
                            -40, 40));
    // Hollows the front so that the windows show the barrel. The cut starts ahead of the
    // receiver's end at -262 to leave it open, and stops at -14 so the barrel's last 4 sit in
    // solid metal.
    upper = cut(upper, bar(circle({}, 20, 20), -280, -14));
    // The port is a pocket on the -z side with its floor at z = -18. The bolt added next is 2
    // shorter and 2 lower, and its face at -19.5 stands just clear of that floor.
    upper = cut(upper, block({190, 8, -25}, {118, 26, 14}));
    gun.body(upper, alloy, 1.15f);
    gun.body(rail(-120, 420, 41, 21.2f, 9), alloy);
    gun.add("Ferrolho", block({190, 8, -17}, {116, 24, 5}, 1), shine);
    gun.add(
        "Ferrolho",
        lathe({{0, 5}, {16, 5}, {18, 7.5f}, {34, 8}, {37, 6}}, 14).turned({0, 1, 0}, 90).moved({168, 8, -18}),
        steel);
    gun.origin("Ferrolho", {190, 8, -17});
    // The screws sit on the sloping shoulder, which is about 22.1 from the middle at height 25, so
    // their direction leans upward as well as out.
    for (float x : {-246.0f, 20.0f, 96.0f, 290.0f, 380.0f, 452.0f})
        for (float side : {1.0f, -1.0f})
            gun.body(screw({x, 25, side * 22.5f}, {0, 0.4f, side}, 3.6f, true), steel);

    // Lower half to the butt.
    Outline low = outline({{-40, -20, 2},
                           {-30, -56, 10},
                           {118, -60, 5},
                           {122, -64, 3},
                           {266, -64, 4},
                           {272, -52, 4},
                           {330, -50, 6},
                           {470, -50, 10},
                           {520, -36, 10},
                           {636, -36, 4},
                           {636, 22, 6},
                           {468, 28, 6},
                           {468, -20, 2}});
    // The 21 here is the half width of the extrusion, the face the recess is sunk from; change
    // both together.
    Solid lower = recessed(extrude(low, -21, 21, 3.5f),
                           outline({{490, 10, 6}, {490, -18, 8}, {616, -22, 6}, {616, 10, 6}}), 21, 2);
    gun.body(lower, alloy, 1.1f);
    // Twelve ribs, from -12 to 98, as wide as the gaps between them. At 43.6 across they stand 0.8
    // out of each side of the 42 wide lower.
    for (float x = -12; x < 104; x += 10) gun.body(block({x, -42, 0}, {5, 22, 43.6f}, 1.6f), plastic);
    for (Vec2 at : {Vec2(-20, -30), Vec2(290, -36), Vec2(440, -34), Vec2(486, 0)})
        gun.body(pin(at.x, at.y, 21.6f, 4.5f), steel);
    gun.body(body_along_x(
                 {{470, 32, 14, 34, 6}, {482, 34, 20, 40, 9}, {610, 34, 20, 40, 9}, {622, 32, 14, 34, 6}}, 4),
             plastic);
    gun.body(body_along_x({{632, -24, 116, 34, 12},
                           {650, -25, 124, 44, 17},
                           {661, -25, 124, 44, 17},
                           {665, -25, 114, 36, 14}},
                          5),
             dark);
    // A quarter turn about z makes the lathe's x a height: this post drops from the lower's edge
    // at -36 to -64, inside the foot that follows.
    gun.body(lathe({{-64, 5}, {-36, 5}}, 12).turned({0, 0, 1}, 90).moved({580, 0, 0}), steel);
    gun.body(lathe({{-72, 13}, {-70, 15}, {-62, 15}, {-60, 12}}, 18).turned({0, 0, 1}, 90).moved({580, 0, 0}),
             dark);
    gun.body(trigger_guard(276, 366, -49, 32, 13, 3.4f), alloy);
    gun.body(trigger({342, -50, 0}, 22), steel);
    gun.body(ar_grip({378, -46, 0}, 21, 104), plastic, 1.15f);

    // The top at -30 is hidden in the lower half, whose underside is near -60 here, so no gap
    // shows where the two meet.
    gun.add("Pente",
            extrude(outline({{134, -30, 2}, {132, -178, 5}, {232, -170, 5}, {250, -150, 5}, {250, -30, 2}}),
                    -15, 15, 2.4f),
            steel);
    for (float y : {-88.0f, -112.0f, -136.0f})
        gun.add("Pente", block({188, y, 0}, {84, 7, 32.4f}, 1.6f), steel);
    gun.add("Pente",
            extrude(outline({{128, -176, 2}, {128, -184, 3}, {238, -175, 3}, {238, -167, 2}}), -17, 17, 1.8f),
            dark);
    // The case runs toward the muzzle from 244 for 92, which ends at 152, just where the bullet
    // begins.
    gun.add("Pente", cartridge_case({244, -24, 0}, 92, 9.5f), yellow);
    gun.add("Pente", bullet({152, -24, 0}, 18, 6), yellow);
    gun.origin("Pente", {190, -40, 0});

    // Folded legs alongside the barrel.
    gun.body(extrude(outline({{-262, -40, 5}, {-226, -40, 5}, {-226, -18, 3}, {-262, -18, 3}}), -24, 24, 3),
             steel);
    // side mirrors each leg. The thinner rod starts 20 inside the thicker one, so the pair looks
    // telescoped, and ends 4 inside the foot, which is mirrored by scaling z.
    for (float side : {1.0f, -1.0f}) {
        gun.body(rod({-246, -33, side * 22}, {-420, -31, side * 25}, 6, 12, 1), steel);
        gun.body(rod({-400, -31, side * 25}, {-486, -30, side * 26}, 4.6f, 12, 1), shine);
        gun.body(extrude(outline({{-500, -38, 4}, {-482, -38, 3}, {-482, -22, 3}, {-504, -22, 4}}), 20, 33, 2)
                     .scaled({1, 1, side}),
                 dark);
        gun.body(pin(-246, -32, 27, 5), steel);
    }

    // Telescope in a one-piece mount.
    float axis = 72;
    // Shared offset of the scope's round pieces, its turrets and its origin. The mount's base and
    // posts below use plain heights, so a change of axis has to be carried over to them by hand.
    Vec3 at{0, axis, 0};
    gun.add("Scope",
            lathe({{36, 24.2f},
                   {30, 25},
                   {30, 28},
                   {32, 29},
                   {92, 29},
                   {122, 17.2f},
                   {176, 17.2f},
                   {178, 20},
                   {230, 20},
                   {232, 17.2f},
                   {300, 17.2f},
                   {320, 22},
                   {366, 22},
                   {368, 23},
                   {380, 23},
                   {382, 21},
                   {382, 18.8f},
                   {376, 18}},
                  30, at),
            alloy, 1.2f);
    gun.add("Scope", lathe({{35, 0}, {35, 24}, {36, 24}}, 28, at), glass);
    // Slightly domed toward the eye. The rim at 18.6 reaches into the tube wall, about 18.05
    // there, so no slit is left around it.
    gun.add("Scope", lathe({{376.4f, 18.6f}, {378, 0}}, 28, at), glass);
    // Turrets on top and on both sides. The turn about x has to come before the lift by at; after
    // it, the side ones would swing around the bore and not the scope.
    for (float turn : {0.0f, 90.0f, -90.0f})
        gun.add("Scope",
                lathe({{14, 11}, {21, 11}, {22, 10}, {28, 10}, {29, 9}}, 20)
                    .turned({0, 0, 1}, 90)
                    .moved({204, 0, 0})
                    .turned({1, 0, 0}, turn)
                    .moved(at),
                alloy, 1.2f);
    // Seven grip rings, the last starting at 358. Their feet at 21.4 lie under the eyepiece
    // surface at 22, and their tops stand 0.9 above it.
    for (float x = 322; x < 364; x += 6)
        gun.add("Scope", lathe({{x, 21.4f}, {x + 0.8f, 22.9f}, {x + 3, 22.9f}, {x + 3.8f, 21.4f}}, 26, at),
                dark);
    gun.add("Scope",
            extrude(outline({{132, 40}, {286, 40}, {290, 48, 3}, {282, 54, 2}, {136, 54, 2}, {128, 48, 3}}),
                    -13, 13, 2),
            alloy);
    // The rings close on the two 17.2 stretches of tube, either side of the turret block at 178 to
    // 230. Each post runs from inside the base up into its ring.
    for (float x : {136.0f, 246.0f}) {
        gun.add("Scope", lathe({{x, 16}, {x, 21}, {x + 24, 21}, {x + 24, 16}}, 24, at), alloy);
        gun.add("Scope", extrude(outline({{x, 50}, {x + 24, 50}, {x + 24, 62}, {x, 62}}), -12, 12, 1), alloy);
        for (float side : {1.0f, -1.0f})
            gun.add("Scope", block({x + 12, axis, side * 20}, {22, 8, 5}, 1), alloy);
    }
    gun.origin("Scope", at);

    return gun.model(0);
}

// The function captures nothing, so any call builds the whole gun afresh.
static const Asset asset("assets/guns/r_barrett.glb", [] { return write_glb(make_barrett()); });

}  // namespace standin
