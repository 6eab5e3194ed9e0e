// Sheds and halls that stand open: a workshop, a barn, an industrial hall.
#include "standin/houses/kit/rooms.h"

namespace standin {
namespace {

// The sizes given to Thing are in units a hundred times larger than the coordinates below. The
// ridge cap tops out at 432 for the 4.32 here, and z = 305 plus the roof's overhang of 20 makes
// 325, half of 6.5. Keep them in step when the building changes.
Bytes make_workshop() {
    Thing it("barracao", {7.5f, 4.32f, 6.5f});
    it.rooted = true;
    Rooms r(it);
    const MaterialPtr sheet = r.look("metal", {0.45f, 0.52f, 0.53f}),
                      roof = r.look("metal", {0.5f, 0.36f, 0.3f}),
                      steel = r.look("pintura", {0.2f, 0.23f, 0.25f}),
                      floor = r.look("concreto", {0.55f, 0.54f, 0.5f}),
                      wood = r.look("madeira", {0.5f, 0.38f, 0.25f}),
                      red = r.look("pintura", {0.55f, 0.12f, 0.08f});
    constexpr float x = 355, z = 305, foot = 12, eaves = 300, ridge = 424, thick = 8;
    r.floor({-x - 5, -z - 5}, {x + 5, z + 5}, foot, foot, floor, floor);
    const Rooms::Faces walls{sheet, sheet, steel};
    // A Gap holds the distance along the wall from its first corner, the width, the sill above the
    // wall's foot and the height. The gate starts at 355 - 130 = 225 on a wall 710 long, so it is
    // centred. The back windows cover 110 to 240 and 470 to 600, leaving 110 at both ends.
    const Gap gate{x - 130, 260, 0, 250}, side{190, 150, 120, 90}, back{110, 130, 130, 80},
        back_right{470, 130, 130, 80};
    // The walls come in the order front, right, back, left, walking round the plan. The same side
    // gap therefore spans z = 115 to -35 on the right wall but -115 to 35 on the left.
    r.round({-x, -z}, {x, z}, foot, eaves - foot, thick, walls,
            {{{gate}, {side}, {back, back_right}, {side}}});
    // The casings repeat the gaps on their own, so their two corners must run in the direction in
    // which round walks that wall. Swapped corners would put the frame of an off-centre gap at the
    // mirrored place, away from its hole.
    r.casing({-x, foot, z}, {x, foot, z}, gate, steel, 10, 4);
    r.casing({x, foot, z}, {x, foot, -z}, side, steel, 6, 3);
    r.casing({-x, foot, -z}, {-x, foot, z}, side, steel, 6, 3);
    for (const Gap& gap : {back, back_right}) r.casing({x, foot, -z}, {-x, foot, -z}, gap, steel, 6, 3);
    r.roof(-z, z, {.profile = {{-x, eaves}, {0, ridge}, {x, eaves}}, .thick = 8, .overhang = 20}, roof, sheet,
           walls, thick);
    r.block({0, ridge + 5, 0}, {34, 6, 2 * z + 42}, roof);
    // What holds it.
    for (float at : {-z + 14, -100.0f, 100.0f, z - 14}) {
        for (float s : {-1.0f, 1.0f}) {
            // The half width of 5 stays outside the product with s, so the first corner remains
            // the lower one on both sides: -347 to -337 on the left, 337 to 347 on the right.
            r.box({s * (x - 13) - 5, foot, at - 5}, {s * (x - 13) + 5, eaves, at + 5}, steel);
            r.beam({s * (x - 10), eaves - 6, at}, {0, ridge - 8, at}, {8, 12}, steel);
        }
        r.beam({-x + 10, eaves - 8, at}, {x - 10, eaves - 8, at}, {6, 8}, steel);
    }
    // The gate hangs on a rail and stands open.
    r.block({120, foot + 262, z + 7}, {500, 7, 7}, steel);
    // The opening ends at x = 130, so the leaf hangs clear to its right. Its top at foot + 258
    // stays just under the rail, whose underside is at foot + 258.5.
    r.box({140, foot + 6, z + 5}, {345, foot + 258, z + 10}, red);
    for (float y : {60.0f, 200.0f}) r.block({242, foot + y, z + 12}, {205, 10, 3}, steel);
    // A bench along the back wall, with what lies on it; a shelf; a lamp.
    constexpr float bench = -z + 42;
    // A block is given by its centre and full size. The top surface thus lies at foot + 89.5, and
    // whatever stands on the bench has its height worked out from there.
    r.block({0, foot + 86, bench}, {250, 7, 62}, wood);
    for (float s : {-1.0f, 1.0f}) r.block({s * 112, foot + 41, bench}, {9, 82, 54}, wood);
    r.block({0, foot + 22, bench}, {215, 4, 50}, wood);
    r.block({-70, foot + 102, bench - 6}, {46, 24, 24}, red),
        r.block({62, foot + 98, bench}, {16, 18, 30}, steel);
    r.block({62, foot + 110, bench}, {10, 7, 40}, steel);
    r.block({50, foot + 34, bench}, {52, 20, 36}, steel);
    r.block({0, foot + 175, -z + 20}, {220, 4, 24}, wood);
    // Odd items are 6 taller, so their centre rises by 3 and the undersides stay level: 186 - 9
    // and 189 - 12 both give 177, the top of the shelf.
    for (int i = 0; i < 5; ++i)
        r.block({-86 + 42.0f * float(i), foot + 186 + float(i % 2) * 3, -z + 19},
                {18, 18 + float(i % 2) * 6, 17}, i % 2 ? red : steel);
    r.block({0, eaves - 20, 0}, {130, 6, 14}, steel);
    it.plain(block({0, eaves - 24, 0}, {122, 3, 9}), plain_material("lampada", {0.9f, 0.9f, 0.84f}, 0.4f));
    // Gutters and their pipes.
    for (float s : {-1.0f, 1.0f}) {
        r.block({s * (x + 15), eaves - 9, 0}, {11, 8, 2 * z + 30}, steel);
        // Taking 16 off the length and 8 off the centre shortens the pipe at its upper end only.
        // It runs from 12 to 284, just below the gutter.
        r.block({s * (x + 5), (foot + eaves) / 2 - 8, -z + 20}, {8, eaves - foot - 16, 8}, steel);
    }
    // The makers here share this order: the last piece goes in, then finish, then file.
    r.finish();
    return it.file();
}
const Asset workshop(prop("sf/barracao"), make_workshop);

Bytes make_barn() {
    Thing it("celeiro_madeira", {11, 7.33f, 15});
    it.rooted = true;
    Rooms r(it);
    const MaterialPtr red = r.look("madeira", {0.47f, 0.11f, 0.07f}),
                      white = r.look("madeira", {0.82f, 0.8f, 0.74f}),
                      raw = r.look("madeira", {0.42f, 0.32f, 0.22f}),
                      roof = r.look("metal", {0.42f, 0.4f, 0.38f}),
                      earth = r.look("concreto", {0.42f, 0.37f, 0.3f}),
                      hay = r.look("folhas", {0.66f, 0.53f, 0.25f});
    // The roof breaks at the knee: it climbs 205 over the first 195 from the eaves, then only 140
    // over the remaining 330 to the ridge. The rims, rafters and ties below reuse these numbers
    // and follow when they change.
    constexpr float x = 525, z = 722, foot = 10, eaves = 380, knee_x = 330, knee = 585, ridge = 725,
                    thick = 12;
    r.floor({-x - 4, -z - 4}, {x + 4, z + 4}, foot, foot, earth, earth);
    const Rooms::Faces walls{red, raw, white};
    const Gap gate{x - 200, 400, 0, 345}, back{x - 65, 130, 0, 225};
    std::vector<Gap> sides;
    for (float at : {230.0f, 670.0f, 1110.0f}) sides.push_back({at, 95, 140, 95});
    // Sill and height add up to 370, which is exactly eaves - foot, so this opening reaches the
    // top of the wall and has no room to grow upwards. Its sill is 26 above the loft floor.
    const Gap loft{x - 70, 140, 298, 72};
    r.round({-x, -z}, {x, z}, foot, eaves - foot, thick, walls, {{{gate}, sides, {back, loft}, sides}});
    // Taken in this order the corners follow round's walk, so that a gap's distance is counted
    // from the same end in both calls.
    const Vec3 fl(-x, foot, z), fr(x, foot, z), br(x, foot, -z), bl(-x, foot, -z);
    r.casing(fl, fr, gate, white, 16, 4);
    r.casing(br, bl, back, white, 12, 3), r.casing(br, bl, loft, white, 10, 3);
    for (const Gap& gap : sides) r.casing(fr, br, gap, white, 10, 3), r.casing(bl, fl, gap, white, 10, 3);
    const std::vector<Vec2> profile{{-x, eaves}, {-knee_x, knee}, {0, ridge}, {knee_x, knee}, {x, eaves}};
    r.roof(-z, z, {.profile = profile, .thick = 8, .overhang = 25}, roof, raw, {red, raw, white}, thick);
    for (float s : {-1.0f, 1.0f})
        for (float side : {-1.0f, 1.0f}) {  // corners in white, and the rims of the gables
            r.block({s * (x - 6), (foot + eaves) / 2, side * (z - 6)}, {20, eaves - foot, 20}, white);
            const float at = side * (z + 24);
            // The rim starts 14 outside the wall and 14 below the eaves, which carries the lower
            // slope on over the overhang.
            r.beam({s * (x + 14), eaves - 14, at}, {s * knee_x, knee + 2, at}, {4, 20}, white);
            r.beam({s * knee_x, knee + 2, at}, {0, ridge + 2, at}, {4, 20}, white);
        }
    // A small door over the gate, from which hay was let down, and its beam.
    r.block({0, 520, z + 4}, {130, 130, 6}, raw);
    for (float s : {-1.0f, 1.0f}) r.block({s * 62, 520, z + 8}, {12, 142, 5}, white);
    for (float y : {455.0f, 585.0f}) r.block({0, y, z + 8}, {136, 12, 5}, white);
    r.beam({-58, 462, z + 8}, {58, 578, z + 8}, {4, 11}, white);
    // The wings of the gate stand open against the wall.
    for (float s : {-1.0f, 1.0f}) {
        // Since a and b already carry the sign, insets towards the middle of the wing are written
        // a + s * n and b - s * n. On the left that turns -222 into -229, still inwards.
        const float a = s * 222, b = s * 422, middle = (a + b) / 2, out = z + 8;
        r.block({middle, foot + 174, out}, {196, 334, 6}, red);
        for (float y : {14.0f, 174.0f, 334.0f}) r.block({middle, foot + y, out + 5}, {196, 14, 4}, white);
        for (float at : {a + s * 7, b - s * 7}) r.block({at, foot + 174, out + 5}, {14, 320, 4}, white);
        r.beam({a + s * 10, foot + 22, out + 5}, {b - s * 10, foot + 168, out + 5}, {4, 12}, white);
        r.beam({b - s * 10, foot + 182, out + 5}, {a + s * 10, foot + 328, out + 5}, {4, 12}, white);
    }
    // Posts along the walls carry the roof.
    for (float at : {-470.0f, -235.0f, 0.0f, 235.0f, 470.0f}) {
        for (float s : {-1.0f, 1.0f}) {
            // The post goes 10 above the eaves, past the point where the rafter starts, so the
            // joint is covered.
            r.box({s * (x - 24) - 10, foot, at - 10}, {s * (x - 24) + 10, eaves + 10, at + 10}, raw);
            r.beam({s * (x - 24), eaves, at}, {s * (knee_x - 10), knee - 12, at}, {12, 16}, raw);
            r.beam({s * (knee_x - 5), knee - 12, at}, {0, ridge - 12, at}, {12, 16}, raw);
        }
        r.beam({-knee_x + 20, knee - 20, at}, {knee_x - 20, knee - 20, at}, {12, 16}, raw);
    }
    // The hay loft over the back. Its stairs keep off the walls, where the roof is low.
    constexpr float loft_at = foot + 272, edge = -250, run = 390, stair = 325;
    r.floor({-x + thick, -z + thick}, {x - thick, edge}, loft_at, 14, raw, raw);
    // The stairs climb towards -z and must end at the loft's edge: they start at -250 + 390 = 140
    // and use up the whole run. Their outer side is at x = 400, where the roof line is about 229
    // above the loft; beside the wall it would be only about 110.
    r.stairs({stair, foot, edge + run}, {0, 0, -1}, 150, loft_at - foot, run, raw, raw);
    for (float y : {50.0f, 95.0f}) {
        // The rail stops 78 to either side of the stairs' middle, leaving 156 for stairs 150 wide.
        // The posts at stair - 82 and stair + 82 close the cut ends.
        r.box({-x + thick, loft_at + y - 4, edge - 9}, {stair - 78, loft_at + y + 4, edge - 4}, raw);
        r.box({stair + 78, loft_at + y - 4, edge - 9}, {x - thick, loft_at + y + 4, edge - 4}, raw);
    }
    for (float at : {-500.0f, -250.0f, 0.0f, stair - 82, stair + 82})
        r.block({at, loft_at + 50, edge - 8}, {9, 100, 9}, raw);
    // The posts end under the loft floor, not in it: 14 is the floor's thickness, so they run from
    // 10 to 268.
    for (float at : {-200.0f, 140.0f})
        r.block({at, (foot + loft_at) / 2 - 7, edge - 12}, {18, loft_at - foot - 14, 18}, raw);
    // Bales.
    auto bale = [&](Vec3 at, bool turned) {
        // The point passed in is the middle of the underside, so a bale is placed by the height of
        // what it lies on. A second layer goes 49 up, one more than a bale's height.
        r.block(at + Vec3(0, 24, 0), turned ? Vec3(48, 48, 98) : Vec3(98, 48, 48), hay);
    };
    for (int i = 0; i < 3; ++i)
        bale({-460 + 0.0f, loft_at + 49 * float(i % 2), -640 + 52.0f * float(i)}, false);
    // The upper bale lies across the joint of the two below: they cover x = -380 to -332 and -324
    // to -276, and it covers -349 to -301.
    bale({-356, loft_at, -660}, true), bale({-300, loft_at, -655}, true),
        bale({-325, loft_at + 49, -655}, true);
    bale({430, loft_at, -668}, false), bale({436, loft_at, -616}, false),
        bale({432, loft_at + 49, -642}, false);
    bale({-466, foot, 60}, true), bale({-466, foot, 165}, true), bale({-464, foot + 49, 110}, true);
    r.finish();
    return it.file();
}
const Asset barn(prop("celeiro_madeira"), make_barn);

Bytes make_hall() {
    Thing it("galpao_industrial", {16, 9.71f, 22});
    it.rooted = true;
    Rooms r(it);
    const MaterialPtr sheet = r.look("metal", {0.36f, 0.47f, 0.52f}),
                      roof = r.look("metal", {0.5f, 0.5f, 0.48f}),
                      steel = r.look("pintura", {0.5f, 0.33f, 0.1f}),
                      dark = r.look("pintura", {0.16f, 0.18f, 0.19f}),
                      base = r.look("concreto", {0.56f, 0.55f, 0.52f}),
                      deck = r.look("metal", {0.4f, 0.4f, 0.4f}),
                      brick = r.look("tijolo", {0.5f, 0.28f, 0.2f}),
                      wood = r.look("madeira", {0.5f, 0.38f, 0.25f});
    constexpr float x = 775, z = 1075, foot = 14, plinth = 114, eaves = 700, ridge = 958, thick = 14;
    r.floor({-x - 6, -z - 6}, {x + 6, z + 6}, foot, foot, base, base);
    const Vec2 low(-x, -z), high(x, z);
    // Brick to the chest, sheet above.
    const Gap gate{x - 260, 520, 0, 470}, door{x + 290, 120, 0, 225}, back{x - 260, 150, 0, 240};
    // Cuts a gap down to the slice of wall between two heights and counts its sill from the bottom
    // of that slice. The gate, 0 to 470, becomes 0 to 100 in the brick and 0 to 370 in the sheet
    // above. The gap must reach into the slice, or the height comes out zero or negative.
    auto part = [](Gap gap, float from, float to) {
        const float a = std::max(gap.low, from), b = std::min(gap.low + gap.high, to);
        return Gap{gap.from, gap.wide, a - from, b - a};
    };
    constexpr float up = plinth - foot, wall = eaves - plinth;
    std::vector<Gap> band;
    // Sills here count from the plinth, not from the floor, because the band belongs to the upper
    // wall alone. The last window ends at 1625 + 410 = 2035 of 2150.
    for (int i = 0; i < 4; ++i) band.push_back({110 + 505.0f * float(i), 410, 330, 150});
    const Gap way{1500, 130, 0, 230};  // in the right wall
    std::vector<Gap> right = band;
    // The door overlaps two windows along the wall, but its upper part ends 130 above the plinth,
    // well under their sill at 330. The 1000 merely exceeds the wall's 586, so the gap's own top
    // decides.
    right.push_back(part(way, up, 1000));
    const Rooms::Faces below{brick, brick, base}, above{sheet, sheet, dark};
    r.round(low, high, foot, up, thick, below,
            {{{part(gate, 0, up), part(door, 0, up)}, {part(way, 0, up)}, {part(back, 0, up)}, {}}}, true);
    // Both rounds share one outline, and the doors are cut in both at the same distances, so the
    // two halves of an opening meet at the plinth. The left wall has windows only and is whole in
    // the brick.
    r.round(low, high, plinth, wall, thick - 4, above,
            {{{part(gate, up, 1000), part(door, up, 1000)}, right, {part(back, up, 1000)}, band}});
    const Vec3 fl(-x, foot, z), fr(x, foot, z), br(x, foot, -z), bl(-x, foot, -z);
    // The casings take the uncut gaps from the floor, so a frame runs unbroken past the plinth.
    for (const Gap& gap : {gate, door}) r.casing(fl, fr, gap, steel, 14, 3);
    r.casing(fr, br, way, steel, 12, 3), r.casing(br, bl, back, steel, 12, 3);
    // Bars in the windows.
    for (float s : {-1.0f, 1.0f})
        for (const Gap& gap : band) {
            // Distances run towards -z on the right wall and towards +z on the left. The first
            // window thus goes from 965 to 555 on one side and from -965 to -555 on the other.
            const float from = s > 0 ? z - gap.from : -z + gap.from, way_z = -s;
            for (int i = 0; i <= 4; ++i)
                r.block({s * (x - 5), plinth + 405, from + way_z * 410 * float(i) / 4}, {6, 150, 6}, dark);
            for (float y : {330.0f, 405.0f, 480.0f})
                r.block({s * (x - 5), plinth + y, from + way_z * 205}, {6, 6, 410}, dark);
        }
    r.roof(-z, z, {.profile = {{-x, eaves}, {0, ridge}, {x, eaves}}, .thick = 10, .overhang = 25}, roof,
           sheet, above, thick - 4);
    // Frames of steel.
    for (int i = 0; i < 5; ++i) {
        // Five frames need four intervals; the 24 at both ends keeps the outer ones inside the end
        // walls, at -1051 and 1051.
        const float at = -z + 24 + (2 * z - 48) * float(i) / 4;
        for (float s : {-1.0f, 1.0f}) {
            r.box({s * (x - 34) - 14, foot, at - 9}, {s * (x - 34) + 14, eaves - 4, at + 9}, steel);
            r.beam({s * (x - 26), eaves - 18, at}, {0, ridge - 20, at}, {14, 28}, steel);
        }
        r.beam({-x + 40, eaves - 12, at}, {x - 40, eaves - 12, at}, {6, 8}, dark);
    }
    for (float s : {-1.0f, 1.0f})
        r.block({s * (x - 62), 560, 0}, {20, 30, 2 * z - 60}, steel);  // the crane's rails
    // The bridge reaches x = 720 on both sides and so ends over the rails, which cover 703 to 723.
    // Trolley, cable and hook overlap in height; move them together.
    r.block({0, 592, 260}, {2 * x - 110, 46, 30}, steel), r.block({-150, 555, 260}, {80, 40, 60}, dark);
    r.block({-150, 470, 260}, {5, 140, 5}, dark), r.block({-150, 392, 260}, {22, 22, 12}, steel);
    // An upper floor over the back, with stairs along the wall.
    constexpr float deck_at = foot + 320, edge = -560;
    r.floor({-x + thick, -z + thick}, {x - thick, edge}, deck_at, 16, deck, deck);
    constexpr float run = 450;
    // As in the barn, start and run must bring the top step to the edge: -560 + 450 = -110. The
    // stairs fill x = 570 to 720, just short of the steel columns at 727.
    r.stairs({x - 130, foot, edge + run}, {0, 0, -1}, 150, deck_at - foot, run, deck, dark);
    const float stair = x - 205;  // the rail ends beside the stairs
    for (float y : {52.0f, 104.0f})
        r.block({(-x + stair) / 2, deck_at + y, edge - 5}, {stair + x - 30, 6, 6}, steel);
    for (int i = 0; i <= 7; ++i)
        r.block({lerp(-x + 20, stair - 3, float(i) / 7), deck_at + 52, edge - 5}, {6, 104, 6}, steel);
    // The 16 is the deck's thickness, so the columns stop at its underside, at 318.
    for (float at : {-420.0f, 0.0f, 420.0f})
        r.block({at, (foot + deck_at) / 2 - 8, edge - 20}, {22, deck_at - foot - 16, 22}, steel);
    // On it stand shelves and a desk.
    for (float at : {-560.0f, -330.0f}) {
        for (float y : {10.0f, 75.0f, 140.0f, 200.0f})
            r.block({at, deck_at + y, -z + 50}, {190, 5, 55}, dark);
        for (float s : {-1.0f, 1.0f}) r.block({at + s * 92, deck_at + 102, -z + 50}, {6, 204, 55}, dark);
        // The boxes are set by hand from the boards: 32 - 19 = 13 stands just over the lowest
        // board's top at 12.5, and 97 - 19 = 78 over the next at 77.5.
        r.block({at - 40, deck_at + 32, -z + 50}, {70, 38, 45}, wood),
            r.block({at + 38, deck_at + 97, -z + 50}, {80, 38, 45}, wood);
        r.block({at - 20, deck_at + 155, -z + 50}, {60, 24, 45}, wood);
    }
    r.block({120, deck_at + 74, -z + 70}, {170, 6, 80}, wood);
    for (float s : {-1.0f, 1.0f}) r.block({120 + s * 76, deck_at + 36, -z + 70}, {10, 72, 72}, dark);
    r.block({100, deck_at + 96, -z + 52}, {52, 34, 8}, dark);
    r.finish();
    return it.file();
}
const Asset hall(prop("galpao_industrial"), make_hall);

}  // namespace
}  // namespace standin
