/*
 * Builds a rifle from simple solids and returns three buffers: the model and two masks of skin
 * patterns. The barrel lies along x with the muzzle at the negative end, y is up and the right
 * side is at negative z. Finishes are registered first, and each solid is then added with the
 * number of its finish. Fixed solids go to the body, while sights, bolt and magazine go in under
 * names of their own. Neighbouring solids often overlap a little, which hides the joins.
 */
#include "standin/guns/kit/gun.h"
#include "standin/guns/kit/paint_fields.h"

namespace standin {

static std::vector<Bytes> make_ak47() {
    Gun gun("r_ak47");
    int steel = gun.finish(blued()), dark = gun.finish(parkerised()),
        wood = gun.finish(wood_finish({0.165f, 0.058f, 0.022f}, {0.058f, 0.017f, 0.007f}));
    int bright = gun.finish(bright_steel()), hollow = gun.finish(rubber());

    // Barrel, slanted brake, gas block, rod.
    gun.body(tube(-438, -412, 11, 5, 20, 1).shaped([](Vec3 p) {
        // The rear end lies beyond -425 and stays square. At the muzzle the shift grows with
        // height: at y 11 a point moves 1.8 forward, at y -11 it moves 2.2 back.
        if (p.x < -425) p.x -= p.y * 0.18f - 0.2f;  // cut at a slant
        return p;
    }),
             dark);
    gun.body(lathe({{-414, 8.6f}, {-411, 8.6f}, {-411, 7.6f}, {-90, 8.6f}}, 18), steel);
    gun.body(bore(-432, 6), hollow);
    gun.body(rod({-396, -13, 0}, {-250, -13, 0}, 2.4f, 8, 0.6f), dark);
    Solid block_front = extrude(outline({{-340, -15, 4},
                                         {-306, -15, 3},
                                         {-300, -9, 2},
                                         {-296, 8, 3},
                                         {-282, 21, 3},
                                         {-282, 35, 5},
                                         {-296, 35, 4},
                                         {-322, 10, 4},
                                         {-340, 10, 4}}),
                                -10, 10, 2.2f);
    gun.body(block_front, steel);
    gun.body(tube(-345, -338, 11, 7, 18, 1), steel);
    gun.body(lathe({{-284, 10.5f}, {-266, 10.5f}, {-264, 9.5f}, {-240, 9.5f}}, 18, {0, 27, 0}), steel);

    // Front sight: base on the barrel, two ears and the post between them.
    gun.body(
        extrude(
            outline(
                {{-416, -13, 3}, {-378, -13, 4}, {-378, 13, 4}, {-384, 22, 3}, {-408, 22, 3}, {-416, 13, 4}}),
            -11, 11, 2),
        steel);
    gun.body(extrude(outline({{-402, -24, 2}, {-390, -24, 2}, {-386, -12}, {-408, -12}}), -4, 4, 1), steel);
    Solid ears =
        extrude(outline({{-409, 20}, {-385, 20}, {-389, 44, 5}, {-391, 67, 5}, {-403, 67, 5}, {-405, 44, 5}}),
                -3.2f, 3.2f, 1);
    // One ear is shaped, then mirrored to make the other. It is thinned to 0.7 and set out at z
    // 9.2; above y 52 it leans inward by 0.16 per unit, which makes 2.4 at the tip, y 67.
    gun.add("FerroMira",
            ears.shaped([](Vec3 p) {
                    return Vec3(p.x, p.y, p.z * 0.7f + 9.2f - std::max(0.0f, p.y - 52) * 0.16f);
                })
                .with_mirror(),
            steel);
    gun.add("FerroMira", block({-397, 28, 0}, {18, 12, 17}, 1.5f), steel);
    gun.add("FerroMira",
            lathe({{32, 3.6f}, {42, 3.6f}, {44, 1.15f}, {68.3f, 1.0f}}, 12)
                .turned({0, 0, 1}, 90)
                .moved({-397, 0, 0}),
            dark);

    // Handguards.
    gun.body(body_along_x({{-274, -3, 35, 37, 13},
                           {-268, -3.5f, 38, 41, 14},
                           {-190, -3.5f, 40, 47, 15},
                           {-120, -4, 41, 45, 15},
                           {-92, -4, 41, 42, 14}},
                          4),
             wood, 1.1f);
    // Stations read x, centre height, height, width and corner size, and follow one another along
    // x.
    Solid upper = body_along_x({{-262, 26, 26, 27, 12.5f},
                                {-256, 26, 28, 30, 13.5f},
                                {-130, 26, 28, 31, 13.5f},
                                {-112, 26, 27, 30, 13}},
                               5);
    for (float x : {-232.0f, -200.0f, -168.0f}) (void)x;
    gun.body(upper, wood, 1.1f);
    gun.body(body_along_x({{-281, -2, 38, 39, 14}, {-272, -2, 40, 42, 15}}, 4), steel);
    // These are dark blocks set into the seam, not holes.
    for (float side : {-1.0f, 1.0f})  // vents between the two halves
        for (float x : {-236.0f, -202.0f, -168.0f})
            gun.body(block({x, 14.5f, side * 20.2f}, {22, 4.5f, 6}, 1), hollow);

    // Rear sight block and leaf.
    gun.body(extrude(outline({{-112, -18, 2},
                              {-44, -18, 2},
                              {-40, 20, 3},
                              {-40, 42, 3},
                              {-78, 42, 3},
                              {-86, 38, 3},
                              {-112, 38, 4}}),
                     -14.5f, 14.5f, 2.5f),
             steel);
    gun.add("FerroMira",
            extrude(outline({{-74, 42}, {-36, 42}, {-36, 47}, {-64, 52, 4}, {-74, 52, 2}}), -9, 9, 1.2f),
            steel);
    gun.add("FerroMira", extrude(outline({{-74, 51}, {-8, 57}, {-8, 60.5f}, {-74, 55}}), -6.5f, 6.5f, 0.8f),
            dark);
    gun.add("FerroMira", block({-52, 56, 0}, {11, 7, 19}, 1.2f), dark);
    // The notch is 4 wide with its floor at 64.5. The front post is 2 wide at its tip, y 68.3, so
    // it shows inside the notch and below the leaf's top at 70. bar runs along x, so the outline's
    // first number is z here.
    Outline leaf = {{-9, 57},      {9, 57},        {9, 70},     {2.0f, 70},
                    {2.0f, 64.5f}, {-2.0f, 64.5f}, {-2.0f, 70}, {-9, 70}};
    gun.add("FerroMira", bar(leaf, -14, -8, 0.6f), dark);

    // Receiver with its dimple, rivets and stamped cover.
    Outline side = outline({{-46, -24, 2}, {172, -24, 3}, {190, -14, 4}, {190, 17, 3}, {-46, 17, 2}});
    Solid receiver = extrude(side, -15.5f, 15.5f, 1.6f);
    // The cutter reaches in to z 14.7 from a side at 15.5, which makes a dimple 0.8 deep.
    receiver = cut(receiver, block({-5, -2, 16.2f}, {52, 13, 3}));
    receiver = cut(receiver, block({-5, -2, -16.2f}, {52, 13, 3}));
    // A pocket in the right side only, with its floor at z -10. The carrier added later fills z
    // -15.5 to -6.5 and would be buried without this cut.
    receiver = cut(receiver, block({72, 14, -14}, {96, 11, 8}));
    gun.body(receiver, dark, 1.2f);
    std::vector<Station> cover;
    // Only the last station, 187, takes the smaller numbers, so the cover keeps its section up to
    // 182 and closes down over the final 5.
    for (float x : {-40.0f, 20.0f, 100.0f, 168.0f, 182.0f, 187.0f})
        cover.push_back({x, x > 184 ? 20.0f : 25.0f, x > 184 ? 18.0f : 31.0f, x > 184 ? 24.0f : 31.5f,
                         x > 184 ? 9.0f : 13.5f});
    gun.body(body_along_x(cover, 5), dark, 1.2f);
    // The end stations are smaller than the cover, 30 high against 31, so the rib's edges sink in
    // while its crest stands 1.1 above.
    for (float x : {28.0f, 62.0f, 96.0f, 130.0f})
        gun.body(body_along_x({{x - 5, 25, 30, 30, 13},
                               {x - 2.5f, 25, 33.2f, 33.6f, 14.5f},
                               {x + 2.5f, 25, 33.2f, 33.6f, 14.5f},
                               {x + 5, 25, 30, 30, 13}},
                              5),
                 dark, 1.2f);
    gun.body(block({188, 26, 0}, {6, 8, 10}, 1.5f), steel);
    // 15.8 against the receiver's half-width of 15.5 leaves the heads 0.3 proud.
    for (Vec2 at : {Vec2(-36, 6), Vec2(-36, -14), Vec2(44, -16), Vec2(62, -16), Vec2(160, -6), Vec2(176, 4),
                    Vec2(176, -12)})
        gun.body(pin(at.x, at.y, 15.8f, 2.6f), steel);
    for (Vec2 at : {Vec2(92, -4), Vec2(118, -4)}) gun.body(pin(at.x, at.y, 15.9f, 3.2f), bright);

    // Bolt carrier with its handle, seen through the port on the right.
    gun.add("Ferrolho", block({68, 15, -11}, {92, 11, 9}, 1.5f), bright);
    gun.add("Ferrolho",
            extrude(outline({{34, 10, 2}, {50, 10, 3}, {48, 20, 3}, {34, 20, 2}}), -24, -13, 1.2f), steel);
    gun.add("Ferrolho",
            lathe({{0, 3.6f}, {12, 4.2f}, {17, 5.2f}, {21, 4.6f}, {22.5f, 2}}, 14)
                .turned({0, 1, 0}, 76)
                .moved({41, 15.5f, -20}),
            steel);
    gun.origin("Ferrolho", {68, 15, -11});

    // Selector lever along the right side.
    gun.body(
        extrude(
            outline(
                {{36, -4, 1}, {118, -9, 3}, {128, -3, 5}, {122, 6, 4}, {112, 4, 2}, {60, 2, 2}, {36, 3, 1}}),
            -18.2f, -16, 0.7f),
        steel);
    gun.body(block({42, -1, -19.5f}, {9, 4, 4}, 1), steel);

    // Trigger, guard, catch.
    gun.body(trigger_guard(34, 116, -22, 33, 12, 2.4f), steel);
    gun.body(trigger({92, -22, 0}, 24), bright);
    gun.body(extrude(outline({{26, -22}, {36, -22}, {38, -42, 3}, {30, -46, 2}}), -6, 6, 1), steel);

    // Pistol grip.
    gun.body(hung({{-4, 2, 36, 26, 8},
                   {10, 1, 34, 27, 9},
                   {34, 0, 33, 29, 11},
                   {62, -1, 35, 30, 12},
                   {88, -2, 40, 30, 12},
                   {95, -2, 38, 27, 10}},
                  {139, -20, 0}, 22, 4),
             wood, 1.2f);

    // Stock with its steel plate.
    gun.body(body_along_x({{184, -4, 36, 29, 7},
                           {204, -6, 37, 30, 10},
                           {240, -12, 42, 32, 13},
                           {300, -25, 58, 35, 15},
                           {370, -41, 80, 37, 16},
                           {431, -54, 101, 38, 16}},
                          4),
             wood);
    gun.body(
        body_along_x({{430, -54, 103, 39.5f, 16}, {435, -54, 103, 39.5f, 16}, {438, -54, 98, 34, 14}}, 4),
        steel);
    gun.body(block({188, -5, 0}, {12, 33, 27}, 2), dark);
    gun.body(sweep(circle({}, 1.6f, 8), curve({{0, 0, -9}, {6, 0, -16}, {16, 0, -16}, {22, 0, -9}}, 5))
                 .turned({1, 0, 0}, 90)
                 .moved({322, -52, 0}),
             steel);

    // Curved magazine with pressed ribs.
    std::vector<Vec3> arc;
    // Eleven points on a parabola: y falls evenly while x bends toward the muzzle, from (2, -8)
    // through (-15.5, -91) halfway to (-62, -174).
    for (int i = 0; i <= 10; ++i) {
        float t = static_cast<float>(i) / 10;
        arc.push_back({2 - 58 * t * t - 6 * t, -8 - 166 * t, 0});
    }
    Solid magazine = sweep(rounded_rect({}, {62, 25}, 5, 45), arc);
    gun.add("Pente", magazine, dark);
    for (float off : {-17.0f, 0.0f, 17.0f}) {
        std::vector<Vec3> rib;
        // Starts at y -57.8, below the receiver, and stops one point short of the end, so a
        // neighbour exists on both sides.
        for (size_t i = 3; i + 1 < arc.size(); ++i) {
            // The line between the two neighbours gives the arc's direction. A quarter turn of it
            // points across the magazine, so each rib keeps a constant distance from the arc.
            Vec3 along = normalise(arc[std::min(i + 1, arc.size() - 1)] - arc[i - 1]);
            rib.push_back(arc[i] + Vec3(-along.y, along.x, 0) * off);
        }
        // At 27.6 against the magazine's 25, one solid stands 1.3 proud on both sides.
        gun.add("Pente", sweep(rounded_rect({}, {7, 27.6f}, 1.3f, 90), rib), dark);
    }
    Vec3 end = arc.back();
    // The turn of 35 degrees sets the plate nearly square to the arc, which ends about 36 degrees
    // off straight down. It has to come before the move.
    gun.add("Pente",
            extrude(outline({{-34, -4, 2}, {34, -4, 2}, {34, 4, 2}, {-34, 4, 2}}), -14.5f, 14.5f, 1.5f)
                .turned({0, 0, 1}, -35)
                .moved(end),
            dark);
    gun.origin("Pente", {0, -20, 0});

    // The order must match the three paths given to asset below. Each mask packs three patterns
    // into one Vec3 and ignores its second argument.
    return {write_glb(gun.model(62)),
            gun.mask([](const Spot& s, int) { return Vec3(crosses(s), flowing_blots(s), blotches(s)); }),
            gun.mask([](const Spot& s, int) { return Vec3(camouflage(s), bands(s), blossoms(s)); })};
}

static const Asset asset({"assets/guns/r_ak47.glb", "assets/guns/r_ak47_mascara_skins.png",
                          "assets/guns/r_ak47_mascara_skins2.png"},
                         make_ak47);

}  // namespace standin
