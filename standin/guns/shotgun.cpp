/*
 * Models a pump shotgun from lathed, extruded and lofted solids, in millimetres, with the muzzle
 * towards -x. Everything is laid out the right way up, and the half turn about the barrel's line
 * is left to gun.model. Only the pump gets a node and a pivot of its own; the other parts are
 * fixed.
 */
#include "standin/guns/kit/gun.h"

namespace standin {

static Model make_shotgun() {
    Gun gun("r_shotgun");
    // This takes effect in gun.model, which negates y and z, so +z still means the left while
    // parts are placed here.
    gun.upside_down = true;
    int steel = gun.finish(blued()), plastic = gun.finish(black_polymer()), dark = gun.finish(rubber()),
        alloy = gun.finish(parkerised());
    int shine = gun.finish(bright_steel());

    // Barrel over the magazine tube, joined by a ring near the front.
    gun.body(lathe({{-570, 9.3f}, {-570, 10.2f}, {-569, 11}, {-120, 11.4f}, {40, 13}}, 22), steel);
    gun.body(lathe({{-569.6f, 0}, {-569.6f, 9.3f}, {-569, 9.3f}}, 18), dark);
    gun.body(lathe({{-548, 9}, {-546, 12}, {-520, 12.6f}, {-516, 11.4f}, {40, 11.4f}}, 20, {0, -26, 0}),
             steel);
    for (float x : {-542.0f, -536.0f, -530.0f})
        gun.body(lathe({{x, 12}, {x + 0.8f, 13.4f}, {x + 3, 13.4f}, {x + 3.8f, 12}}, 20, {0, -26, 0}), steel);
    gun.body(extrude(outline({{-512, -36, 6}, {-490, -36, 6}, {-490, 8, 6}, {-512, 8, 6}}), -13.5f, 13.5f, 4),
             steel);

    // Perforated guard that keeps the hot barrel off the hand.
    Outline over, inner;
    for (int i = 0; i <= 8; ++i) {
        float t = static_cast<float>(i) / 8 * 2 - 1;
        // With t from -1 to 1 the arch falls from 21.5 at the top to 6 at both ends, 18.5 mm out.
        // The fourth power keeps the crown flat and bends the sides down late.
        over.push_back({18.5f * t, 21.5f - 13 * t * t * t * t - 2.5f * t * t});
    }
    // Walking back over the first nine points closes the loop with an inner arch, pulled in to 88
    // percent and dropped 1.8 mm. Without it the outline would be a filled dome and not a thin
    // wall.
    for (int i = 8; i >= 0; --i)
        over.push_back(over[static_cast<size_t>(i)] * Vec2(0.88f, 1) - Vec2(0, 1.8f));
    Solid shield = bar(over, -528, -62, 0.4f);
    // Slots 20 mm long every 31 mm leave bridges of 11 mm. The last of the 14 ends at -85, clear
    // of the guard's end at -62. The turn about x points the cutters up and down through the
    // crown.
    for (float x = -508; x < -80; x += 31)
        shield = cut(
            shield, extrude(outline({{x, -4.5f, -3}, {x + 20, -4.5f, -3}, {x + 20, 4.5f, -3}, {x, 4.5f, -3}}),
                            -30, 30)
                        .turned({1, 0, 0}, -90));
    gun.body(shield, alloy, 1.1f);
    for (float x : {-500.0f, -300.0f, -90.0f}) gun.body(screw({x, 8, 17}, {0, 0.2f, 1}, 2.6f), shine);

    // The pump that the left hand works.
    std::vector<Station> grip;
    for (float x = -252; x <= -74; x += 8.9f) {
        bool low = static_cast<int>((x + 252) / 8.9f) % 2 != 0;
        float end = x < -240 || x > -84 ? 0.88f : 1.0f;
        // Two equal stations 4.5 mm apart make a flat ridge or groove, and the 4.4 mm to the next
        // pair makes the slope between them. At x = -252 the tapered end gives 44 * 0.88 = 38.7;
        // from -234.2 the ridges have the full 44.
        grip.push_back({x, -27, (low ? 40.0f : 44.0f) * end, (low ? 41.0f : 45.5f) * end, 17});
        grip.push_back({x + 4.5f, -27, (low ? 40.0f : 44.0f) * end, (low ? 41.0f : 45.5f) * end, 17});
    }
    gun.add("Bomba", body_along_x(grip, 4), plastic, 1.15f);
    // Runs from x = -80, inside the pump, to 40, inside the receiver. It shares the pump's node so
    // that both move as one.
    gun.add("Bomba", block({-20, -20, 0}, {120, 5, 22}, 1), steel);
    gun.origin("Bomba", {-160, -27, 0});

    // A torch on the right, as far out as the shells on the left: the game centres this gun by its width.
    gun.body(lathe({{-470, 0},
                    {-470, 10},
                    {-472, 10.5f},
                    {-473, 13},
                    {-454, 13},
                    {-448, 10.4f},
                    {-386, 10.4f},
                    {-384, 9},
                    {-378, 9},
                    {-377, 7}},
                   18, {0, -18, -27}),
             alloy);
    for (float x : {-436.0f, -398.0f})
        gun.body(
            extrude(outline({{x, -30, 3}, {x + 12, -30, 3}, {x + 12, -4, 3}, {x, -4, 3}}), -38, -8, 1.5f),
            alloy);

    // Receiver.
    Outline section = outline({{-16.5f, -46, 4},
                               {16.5f, -46, 4},
                               {17.5f, -10, 6},
                               {17.5f, 8, 8},
                               {10, 23, 8},
                               {-10, 23, 8},
                               {-17.5f, 8, 8},
                               {-17.5f, -10, 6}},
                              30);
    Solid receiver = bar(section, 18, 214, 2);
    receiver = cut(receiver, block({86, 3, -18}, {74, 20, 12}));
    receiver = cut(receiver, extrude(outline({{36, -60}, {124, -60}, {124, -40, 3}, {36, -40, 3}}), -11, 11));
    gun.body(receiver, steel, 1.2f);
    gun.body(block({86, 3, -12}, {75, 19, 3}), shine);
    // Its underside at y = -41.5 lies 1.5 mm below the ceiling of the loading cut at -40, so it
    // shows from below.
    gun.body(block({80, -40, 0}, {88, 3, 21}, 0.8f), shine);
    gun.body(extrude(outline({{60, 22}, {190, 22}, {188, 25.5f}, {62, 25.5f}}), -5, 5, 0.6f), alloy);
    for (Vec2 at : {Vec2(140, -30), Vec2(196, -34)}) gun.body(pin(at.x, at.y, 17.6f, 3), alloy);
    gun.body(extrude(outline({{112, -44}, {206, -44}, {206, -52, 3}, {112, -52, 3}}), -10.5f, 10.5f, 1.5f),
             plastic);
    gun.body(trigger_guard(122, 196, -50, 28, 12, 3.2f), plastic);
    gun.body(trigger({166, -51, 0}, 21), steel);
    gun.body(lathe({{0, 3.6f}, {22, 3.6f}}, 12).turned({0, 1, 0}, 90).moved({188, -56, 11}), steel);

    // Side saddle with spare shells on the left.
    int red = gun.finish(polymer_finish(
            {{0.34f, 0.02f, 0.015f}, 0.4f, 0, 0.02f, {0.45f, 0.08f, 0.06f}, 0.4f, 0, 0.4f, 0.4f}, 61)),
        yellow = gun.finish(brass());
    gun.body(extrude(outline({{42, -30, 3}, {164, -30, 3}, {164, 10, 3}, {42, 10, 3}}), 17, 19.5f, 0.7f),
             alloy);
    // A pitch of 23.5 mm leaves 1.5 mm between rims 22 mm across. The rims reach z = 29 + 11 = 40
    // and the torch head -27 - 13 = -40, so a change to one side needs the other to follow.
    for (int i = 0; i < 5; ++i) {
        float x = 56 + 23.5f * static_cast<float>(i);
        gun.body(lathe({{0, 9.4f}, {-1, 10}, {-46, 10}, {-48, 8.5f}}, 14)
                     .turned({0, 0, 1}, -90)
                     .moved({x, -32, 29}),
                 red);
        // The turn by -90 about z sends the lathe's +x down, which puts the rim lowest. At 10.2 mm
        // the brass wraps the 10 mm hull.
        gun.body(lathe({{2, 10.6f}, {0.6f, 11}, {-0.6f, 11}, {-1, 10.2f}, {-11, 10.2f}}, 14)
                     .turned({0, 0, 1}, -90)
                     .moved({x, -33, 29}),
                 yellow);
        gun.body(block({x, -6, 29}, {23, 15, 21.5f}, 5), dark);
    }

    // Stock with a pistol grip.
    gun.body(extrude(outline({{206, -50, 6}, {206, 21, 5}, {218, 21, 8}, {256, 8, 10}, {256, -40, 6}}),
                     -16.5f, 16.5f, 5),
             plastic);
    gun.body(hung({{-10, 2, 50, 30, 12},
                   {10, 2, 42, 30, 13},
                   {34, 1, 38, 32, 14},
                   {62, 0, 40, 33, 14},
                   {92, -2, 45, 33, 14},
                   {100, -2, 44, 31, 13},
                   {103, -2, 40, 27, 11}},
                  {216, -44, 0}, 24, 5),
             plastic, 1.15f);
    // Each rib starts further back as y falls, at 226 for -68 and 247.8 for -120, to follow the
    // grip's lean. They are 33.6 mm wide, so they stand 0.3 mm out where the grip is 33.
    for (float y = -68; y > -122; y -= 6.5f)
        gun.body(
            block({226 - (y + 68) * 0.42f, y, 0}, {24, 2.6f, 33.6f}, 1).turned({0, 0, 1}, 24, {226, y, 0}),
            plastic);
    gun.body(body_along_x({{240, -16, 50, 31, 14},
                           {280, -18, 44, 33, 15},
                           {330, -24, 56, 35, 16},
                           {420, -40, 92, 37, 17},
                           {546, -62, 134, 38, 17}},
                          5),
             plastic);
    gun.body(body_along_x({{544, -62, 136, 38, 17},
                           {560, -63, 138, 40, 18},
                           {567, -64, 136, 38, 17},
                           {570, -64, 128, 32, 14}},
                          5),
             dark);
    gun.body(sweep(circle({}, 1.8f, 8), curve({{0, 0, 0}, {8, -9, 0}, {20, -9, 0}, {28, 0, 0}}, 4))
                 .moved({470, -108, 0}),
             steel);

    return gun.model(0);
}

static const Asset asset("assets/guns/r_shotgun.glb", [] { return write_glb(make_shotgun()); });

}  // namespace standin
