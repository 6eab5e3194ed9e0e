/*
 * Builds a rifle with a telescope from turned, extruded and cut solids and writes it as one model
 * file. The muzzle is at negative x, y is up, and barrel and bolt share the line where y and z are
 * 0. Solids go to the body or to one of three named objects, for bolt, magazine and telescope, and
 * each of those gets an origin. Cuts are made before a solid is added.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_awm() {
    Gun gun("r_awm");
    Vec3 olive{0.047f, 0.054f, 0.03f};
    int green = gun.finish(polymer_finish({olive, 0.6f, 0, 0.05f, olive * 1.9f, 0.45f, 0, 0.5f, 0.7f}, 71));
    int steel = gun.finish(parkerised()), alloy = gun.finish(anodised({0.036f, 0.037f, 0.04f})),
        dark = gun.finish(rubber()), shine = gun.finish(bright_steel());
    int glass = gun.finish(metal_finish(
        {{0.03f, 0.045f, 0.09f}, 0.05f, 0.6f, 0, {0.03f, 0.04f, 0.08f}, 0.05f, 0.6f, 0, 0.1f}, 72));

    // Brake with side ports, heavy fluted barrel.
    Solid brake = lathe({{-585, 7}, {-585, 11.6f}, {-583, 13}, {-530, 13}, {-526, 10.5f}, {-520, 10.5f}}, 22);
    // The cutter spans z -20 to 20 and the brake's radius is 13, so each port passes through both
    // sides.
    for (float x : {-572.0f, -558.0f, -544.0f})
        brake = cut(
            brake, extrude(outline({{x - 4, -5, 2}, {x + 4, -5, 2}, {x + 4, 5, 2}, {x - 4, 5, 2}}), -20, 20));
    gun.body(brake, steel);
    // A dark disc 0.4 behind the muzzle face fills the opening of radius 7, so it reads as a bore.
    gun.body(lathe({{-584.6f, 0}, {-584.6f, 7}, {-584, 7}}, 16), dark);
    Solid barrel = lathe({{-524, 9.4f}, {-250, 11}, {-120, 13.4f}, {-30, 15.4f}}, 24);
    // Six flutes 60 degrees apart, starting at 30, so none lies on top. The cutter sits 13.4 off
    // the axis and reaches in to 10, so it bites only where the barrel is thicker, from about x
    // -421, and is some 2.2 deep by -186. Offsetting it before the turn carries it round the
    // barrel.
    for (int i = 0; i < 6; ++i)
        barrel = cut(barrel, lathe({{-492, 1}, {-484, 3.4f}, {-186, 3.4f}, {-178, 1}}, 8, {0, 13.4f, 0})
                                 .turned({1, 0, 0}, 60.0f * static_cast<float>(i) + 30));
    gun.body(barrel, steel);

    // Action: a flat-sided alloy body with a rail for other optics.
    Outline section =
        outline({{-16, -14, 4}, {16, -14, 4}, {17.5f, 2, 5}, {11, 16, 4}, {-11, 16, 4}, {-17.5f, 2, 5}}, 30);
    Solid action = bar(section, -34, 206, 2);
    // Opens the right side in to z -7. The bolt's radius is 9.4, so it shows in the port.
    action = cut(action, block({76, 8, -16}, {92, 18, 18}));
    gun.body(action, alloy, 1.2f);
    gun.body(rail(-26, 196, 21, 21.2f, 7), alloy);

    // The bolt and its handle.
    gun.add("Ferrolho",
            lathe({{30, 8},
                   {31, 9.4f},
                   {196, 9.4f},
                   {198, 11},
                   {222, 11},
                   {227, 10},
                   {230, 7.5f},
                   {231.6f, 4},
                   {232, 0}},
                  20),
            shine);
    gun.add("Ferrolho", rod({192, 0, -8}, {196, -16, -36}, 4.4f, 12), steel);
    gun.add("Ferrolho", ball({197, -21, -44}, {9.5f, 9.5f, 9.5f}, 16), steel);
    // Lies on the bolt's axis, so turning about x or sliding along it keeps the bolt centred.
    gun.origin("Ferrolho", {190, 0, 0});

    // Chassis: fore-end, thumbhole grip and butt as one shell in two halves.
    Outline shell = outline({{-196, -8, 4},  {-200, -26, 8}, {-180, -42, 12}, {40, -48, 8},   {62, -52, 4},
                             {140, -52, 5},  {150, -44, 4},  {196, -44, 10},  {206, -60, 10}, {228, -128, 10},
                             {238, -134, 6}, {266, -132, 9}, {276, -118, 10}, {284, -86, 22}, {318, -76, 14},
                             {420, -98, 20}, {520, -124, 8}, {556, -124, 5},  {556, 6, 8},    {300, 8, 14},
                             {262, -4, 10},  {206, -6, 3}});
    Outline thumb =
        outline({{250, -26, 12}, {262, -62, 12}, {288, -66, 14}, {330, -56, 10}, {326, -26, 12}}, 15);
    Solid chassis = extrude(shell, -21, 21, 7, {thumb});
    chassis =
        recessed(chassis, outline({{-150, -18, 4}, {-150, -32, 5}, {-20, -36, 5}, {-20, -20, 4}}), 21, 1.8f);
    chassis = recessed(
        chassis, outline({{372, -14, 6}, {372, -72, 12}, {500, -102, 8}, {526, -102, 6}, {526, -14, 6}}), 21,
        1.6f);
    gun.body(chassis, green, 1.1f);
    // Only the screw at 344 is raised to y -4; the others sit at -13.
    for (float x : {-166.0f, -90.0f, -8.0f, 160.0f, 214.0f, 344.0f, 538.0f})
        for (float side : {1.0f, -1.0f})
            gun.body(screw({x, x > 300 && x < 400 ? -4.0f : -13.0f, side * 20.6f}, {0, 0, side}, 3.2f, true),
                     alloy);
    // Nine ridges from y -72 to -120. x goes from 236 to 250.4 to follow the grip's slope, and
    // 43.4 over the shell's 42 leaves them 0.7 proud on each side.
    for (float y = -72; y > -122; y -= 6)
        gun.body(block({236 - (y + 72) * 0.3f, y, 0}, {22, 2.6f, 43.4f}, 1), green);
    gun.body(body_along_x(
                 {{300, 8, 18, 34, 8}, {312, 13, 28, 39, 12}, {430, 13, 28, 39, 12}, {442, 8, 18, 34, 8}}, 4),
             green);  // cheek piece
    for (float x : {330.0f, 410.0f})
        gun.body(lathe({{-6, 5}, {6, 5}}, 12).turned({0, 0, 1}, 90).moved({x, -3, 0}), alloy);
    // Spacers 5 long set 6 apart leave a groove of 1 between them.
    for (float x : {557.0f, 563.0f})
        gun.body(body_along_x({{x, -59, 131, 39, 14}, {x + 5, -59, 131, 39, 14}}, 4), alloy);
    gun.body(body_along_x({{568, -59, 133, 40, 15}, {580, -60, 135, 42, 17}, {585, -60, 127, 36, 14}}, 5),
             dark);
    // Built facing up, flipped, then lowered. Lowering first would let the flip carry it to y 50.
    gun.body(rail(-186, -60, 0, 21.2f, 12).turned({1, 0, 0}, 180).moved({0, -50, 0}), alloy);

    // Spike under the butt, half drawn in.
    gun.body(extrude(outline({{474, -134, 4}, {506, -134, 4}, {506, -108}, {474, -104}}), -12, 12, 3), alloy);
    gun.body(lathe({{-152, 7}, {-130, 7}}, 14).turned({0, 0, 1}, 90).moved({490, 0, 0}), steel);
    gun.body(
        lathe({{-159, 12}, {-157, 14}, {-151, 14}, {-149, 12}}, 18).turned({0, 0, 1}, 90).moved({490, 0, 0}),
        dark);

    gun.body(trigger_guard(148, 206, -44, 28, 12, 3), steel);
    gun.body(trigger({186, -44, 0}, 21), steel);
    gun.add("Pente",
            extrude(outline({{64, -20, 2}, {66, -84, 4}, {138, -80, 4}, {138, -20, 2}}), -13, 13, 2.2f),
            steel);
    gun.add("Pente",
            extrude(outline({{62, -82, 2}, {62, -88, 3}, {141, -84, 3}, {141, -77, 2}}), -14.5f, 14.5f, 1.4f),
            dark);
    gun.add("Pente", block({100, -64, 0}, {50, 5, 27.4f}, 1.2f), steel);
    gun.origin("Pente", {100, -24, 0});

    // Telescope. Its own object: the widest bell gives the height of its axis.
    float axis = 50;
    // Tube, lenses, rings and turrets follow this point. The mounts' feet, 18 to 38, and clamp
    // screws at 24 have fixed heights, so a new axis needs those changed too.
    Vec3 at{0, axis, 0};
    gun.add("Scope",
            lathe({{-87, 24.2f},
                   {-92, 24.8f},
                   {-92, 27},
                   {-90, 28},
                   {-40, 28},
                   {-12, 17},
                   {30, 17},
                   {32, 19},
                   {84, 19},
                   {86, 17},
                   {152, 17},
                   {170, 21.5f},
                   {214, 21.5f},
                   {216, 22.5f},
                   {226, 22.5f},
                   {228, 21},
                   {228, 18.6f},
                   {223, 18}},
                  30, at),
            alloy, 1.2f);
    gun.add("Scope", lathe({{-88, 0}, {-88, 24}, {-87, 24}}, 28, at), glass);
    gun.add("Scope", lathe({{223.4f, 18.4f}, {225, 0}}, 28, at), glass);
    for (float turn : {0.0f, 90.0f, -90.0f}) {
        // Built along x, stood up, moved to x 58, then turned to the top or a side. The lift comes
        // last, because the turn is about the line y 0. It starts at 14, inside the tube's 19, so
        // the joint is hidden.
        Solid turret = lathe({{14, 10.5f}, {20, 10.5f}, {21, 9.5f}, {27, 9.5f}, {28, 8.5f}}, 20)
                           .turned({0, 0, 1}, 90)
                           .moved({58, 0, 0})
                           .turned({1, 0, 0}, turn)
                           .moved(at);
        gun.add("Scope", turret, alloy, 1.2f);
    }
    // Seven rings, at 172 to 208. Their edges sink below the eyepiece's radius of 21.5 and their
    // crowns stand 0.9 above it.
    for (float x = 172; x < 212; x += 6)
        gun.add("Scope", lathe({{x, 21}, {x + 0.8f, 22.4f}, {x + 3, 22.4f}, {x + 3.8f, 21}}, 26, at), dark);
    // Each ring starts at radius 16, inside the tube's 17, and its foot reaches y 38, past the
    // ring's lowest point at 29.5, so the parts join without gaps.
    for (float x : {6.0f, 116.0f}) {
        gun.add("Scope", lathe({{x, 16}, {x, 20.5f}, {x + 20, 20.5f}, {x + 20, 16}}, 24, at), alloy);
        gun.add("Scope",
                extrude(outline({{x, 18, 1}, {x + 20, 18, 1}, {x + 20, 38}, {x, 38}}), -13, 13, 1.5f), alloy);
        for (float side : {1.0f, -1.0f})
            gun.add("Scope", block({x + 10, axis, side * 19.5f}, {18, 8, 5}, 1), alloy);
        gun.add("Scope", lathe({{0, 5}, {7, 5}}, 6).turned({0, 1, 0}, -90).moved({x + 10, 24, 12}), steel);
    }
    gun.origin("Scope", at);

    return gun.model(0);
}

// The lambda turns the Model into bytes: one path, one buffer. Being static, the name does not
// clash with the asset of another gun.
static const Asset asset("assets/guns/r_awm.glb", [] { return write_glb(make_awm()); });

}  // namespace standin
