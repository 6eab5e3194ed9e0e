// Houses that somebody lives in: of two storeys, of wood with a porch, a large old one.
#include "standin/houses/kit/furnishings.h"

namespace standin {
namespace {

// Builds three dwellings in the same manner: outer walls by Rooms::round, floors with a hole where
// stairs come up, inner walls, roof, then furniture. Measures are fixed numbers that lean on one
// another, so gaps, stairs, wells and furniture have to be moved together. Each builder ends with
// finish and returns its file, and an Asset below it ties that builder to its key. This first
// house has two storeys with the same plan, a hall in the middle and rooms to its left and right.
Bytes make_furnished() {
    Thing it("casa_interior1", {10, 7.17f, 9});
    it.rooted = true;
    Rooms r(it);
    Furnishings put(r);
    const MaterialPtr plaster = r.look("reboco", {0.78f, 0.66f, 0.47f}),
                      inner = r.look("parede", {0.8f, 0.78f, 0.71f}),
                      trim = r.look("madeira", {0.75f, 0.73f, 0.68f}),
                      stone = r.look("pedra", {0.55f, 0.52f, 0.47f}),
                      boards = r.look("assoalho", {0.5f, 0.34f, 0.2f}),
                      tiles = r.look("ladrilho", {0.7f, 0.68f, 0.62f}),
                      roof = r.look("telha", {0.6f, 0.3f, 0.2f}),
                      wood = r.look("madeira", {0.42f, 0.29f, 0.18f}),
                      green = r.look("madeira", {0.16f, 0.3f, 0.25f});
    // low_wall is the clear height below: 296 less the 16 of the upper floor and the 14 of the
    // foot, 266.
    constexpr float x = 470, z = 420, foot = 14, thick = 16, upper = 296, eaves = 562, ridge = 709,
                    hall = 150, wall = 12, low_wall = upper - 16 - foot;
    const Rooms::Faces outside{plaster, inner, trim}, within{inner, inner, trim};
    r.floor({-x - 4, -z - 4}, {x + 4, z + 4}, foot, foot, boards, stone);
    r.block({0, foot / 2, z + 40}, {190, foot, 78}, stone);  // a step before the door

    const Gap door{x - 65, 130, 0, 217}, back_door{x + 4, 120, 0, 217};
    // Paired windows mirror each other: left leaves 110 before it, and right, at 2 * x - 230,
    // leaves 110 after its 120. Sill and height add up to 217, the top of the doors.
    const Gap left{110, 120, 92, 125}, right{2 * x - 230, 120, 92, 125}, one{90, 110, 92, 125},
        two{2 * z - 200, 110, 92, 125}, middle{x - 50, 100, 92, 125}, small{2 * x - 200, 110, 92, 125},
        far{100, 110, 92, 125};
    r.round({-x, -z}, {x, z}, foot, upper - foot, thick, outside,
            {{{left, door, right}, {one, two}, {far, back_door, small}, {one, two}}});
    r.round({-x, -z}, {x, z}, upper, eaves - upper, thick, outside,
            {{{left, middle, right}, {one, two}, {far, middle, small}, {one, two}}});
    const Vec3 corners[] = {{-x, 0, z}, {x, 0, z}, {x, 0, -z}, {-x, 0, -z}};
    // side counts as round does: front, right, back, left. The modulo brings the left side back to
    // the first corner. y is added because the corners lie at 0 and serve both storeys.
    auto openings = [&](int side, float y, const std::vector<Gap>& gaps) {
        const Vec3 a = corners[side] + Vec3(0, y, 0), b = corners[(side + 1) % 4] + Vec3(0, y, 0);
        for (const Gap& gap : gaps) r.casing(a, b, gap, trim, 9, 3);
    };
    openings(0, foot, {left, door, right}), openings(0, upper, {left, middle, right});
    openings(1, foot, {one, two}), openings(1, upper, {one, two}), openings(3, foot, {one, two});
    // Of the back only the door gets a casing; its windows are left bare on both storeys.
    openings(3, upper, {one, two}), openings(2, foot, {back_door});
    // Shutters stand open on the front.
    for (float y : {foot, upper})
        for (const Gap& gap : {left, right})
            for (float s : {-1.0f, 1.0f})
                r.block({-x + gap.from + 60 + s * 101, y + 154, z + 4}, {58, 127, 5}, green);
    // The door's leaf stands open inside.
    r.block({65 + 6, foot + 108, z - thick - 62}, {5, 214, 120}, green);

    // The upper floor, with the stairs along the hall.
    const Hole well{{0, -240}, {hall, 148}};
    // The well reaches to the hall's right wall and ends at z = -240, where the stairs do: they
    // start at 150 and run 390.
    r.floor({-x + thick, -z + thick}, {x - thick, z - thick}, upper, 16, boards, inner, {well});
    r.floor({-x + thick, -z + thick}, {x - thick, z - thick}, eaves, 10, inner, inner);
    r.stairs({hall - 75, foot, 150}, {0, 0, -1}, 150, upper - foot, 390, wood, trim);
    // Two guards are enough. The hall wall closes the right side of the well, and the far end must
    // stay open to step off the stairs.
    r.box({-6, upper, -240}, {0, upper + 95, 148}, trim),
        r.box({-6, upper, 148}, {hall, upper + 95, 154}, trim);
    // Rooms on both sides of it.
    const float inside = z - thick;
    // Gaps of the left wall count from the front, those of the right wall from the back, as the
    // walls run in opposite directions. Between the outer walls there are 808, so 102 on the left
    // answers to 808 - 102 - 140 = 566 on the right, and the doors face each other.
    const Gap front_left{102, 140, 0, 215}, back_left{646, 140, 0, 215};
    const Gap front_right{566, 140, 0, 215}, back_right{22, 140, 0, 215};
    for (float y : {foot, upper}) {
        // y is either foot (14) or upper (296), so 100 tells the storeys apart. Each wall stops at
        // the underside of the ceiling over it.
        const float high = y < 100 ? low_wall : eaves - 10 - upper;
        r.wall({-hall, y, inside}, {-hall, y, -inside}, high, wall, within, {front_left, back_left});
        r.wall({hall, y, -inside}, {hall, y, inside}, high, wall, within, {back_right, front_right});
    }
    // The profile is given as pairs of z and height, from the back eaves over the ridge to the
    // front eaves.
    r.roof(-x, x, {.profile = {{-z, eaves}, {0, ridge}, {z, eaves}}, .along_x = true, .overhang = 30}, roof,
           wood, outside, thick);
    // The chimney spans 615 to 705. Where it is lowest, at z = -211, the roof is at about 635, so
    // its foot is hidden under the slope.
    r.block({-260, 660, -180}, {62, 90, 62}, r.look("tijolo", {0.5f, 0.27f, 0.2f}));
    // A roof over the door.
    r.beam({-95, foot + 262, z + 34}, {95, foot + 262, z + 34}, {70, 7}, roof);
    // Struts from the wall out to foot + 258, just under the little roof, whose line is at foot +
    // 262.
    for (float s : {-1.0f, 1.0f}) r.beam({s * 84, foot + 205, z}, {s * 84, foot + 258, z + 55}, {6, 7}, wood);

    // Below: where one sits, and where one cooks.
    put.rug({-300, foot, 0}, {210, 170}, {0.42f, 0.18f, 0.14f});
    put.sofa({-410, foot, 0}, 90, 200, {0.24f, 0.33f, 0.38f});
    put.table({-290, foot, 0}, 90, {95, 40, 50});
    put.shelf({-180, foot, -40}, -90, 130, 190);
    put.picture({-453, foot + 165, 0}, 90, {80, 54}, {0.3f, 0.4f, 0.42f});
    // A sheet of 1 laid on the boards, so that tiles and boards don't share a plane. What stands
    // in the kitchen is put at foot + 1 for the same reason.
    r.floor({hall + wall, -inside}, {x - thick, inside}, foot + 1, 1, tiles, tiles);
    put.kitchen({x - thick - 31, foot + 1, 0}, -90, 250);
    put.table({232, foot + 1, -20}, 0, {85, 75, 110});
    // The table reaches from z = -75 to 35; each chair stands 29 off its edge and looks at the
    // other.
    put.chair({232, foot + 1, -104}, 0), put.chair({232, foot + 1, 64}, 180);
    put.lamp({-75, upper - 16, 220}, 34);
    // Above: where one sleeps.
    put.bed({-352, upper, 0}, 90, 140, {0.5f, 0.42f, 0.3f});
    put.wardrobe({-194, upper, 0}, -90, 130);
    put.bed({352, upper, -40}, -90, 90, {0.2f, 0.3f, 0.42f});
    put.desk({420, upper, 110}, -90, 110, 1);
    put.shelf({180, upper, -60}, 90, 110, 170);
    r.finish();
    return it.file();
}
const Asset furnished(prop("sf/casa_interior1"), make_furnished);

Bytes make_wooden() {
    // The plan is not centred, but the whole is: the back eaves reach -445 - 30 = -475 and the
    // porch roof about 474, which makes the depth of 9.5.
    Thing it("casa_americana", {11, 5.96f, 9.5f});
    it.rooted = true;
    Rooms r(it);
    Furnishings put(r);
    const MaterialPtr boards = r.look("madeira", {0.66f, 0.72f, 0.72f}),
                      inner = r.look("parede", {0.76f, 0.74f, 0.66f}),
                      white = r.look("madeira", {0.85f, 0.84f, 0.8f}),
                      floor = r.look("assoalho", {0.52f, 0.36f, 0.22f}),
                      roof = r.look("ardosia", {0.3f, 0.31f, 0.33f}),
                      wood = r.look("madeira", {0.45f, 0.33f, 0.22f}),
                      stone = r.look("tijolo", {0.46f, 0.27f, 0.2f});
    constexpr float x = 520, back = -445, front = 262, foot = 10, thick = 16, eaves = 300, ridge = 588,
                    deck = 460, split = -70, wall = 12;
    // The ridge belongs over the middle of the walls, z = -91.5, not over the origin, because the
    // porch takes up the front.
    const float middle = (front + back) / 2;
    const Rooms::Faces outside{boards, inner, white}, within{inner, inner, white};
    // One slab carries both house and porch, so one walks out of the door without a step. The
    // porch is what lies beyond the front wall, from 262 to 460.
    r.floor({-x, back}, {x, deck}, foot, foot, floor, wood);
    const Gap door{x - 65, 130, 0, 218}, left{120, 170, 80, 135}, right{2 * x - 290, 170, 80, 135},
        back_door{150, 120, 0, 215}, back_left{2 * x - 290, 130, 95, 115}, back_middle{x + 20, 90, 125, 80},
        side{140, 120, 90, 125}, other{470, 120, 90, 125};
    r.round({-x, back}, {x, front}, foot, eaves - foot, thick, outside,
            {{{left, door, right}, {side, other}, {back_door, back_middle, back_left}, {side, other}}});
    const Vec3 corners[] = {{-x, foot, front}, {x, foot, front}, {x, foot, back}, {-x, foot, back}};
    auto openings = [&](int at, const std::vector<Gap>& gaps) {
        for (const Gap& gap : gaps) r.casing(corners[at], corners[(at + 1) % 4], gap, white, 10, 3);
    };
    openings(0, {left, door, right}), openings(1, {side, other}), openings(2, {back_door, back_left});
    openings(3, {side, other});
    // Each post covers the corner where two walls of boards meet, standing out by 9 on both sides.
    for (Vec3 p : corners) r.block({p.x, (foot + eaves) / 2, p.z}, {18, eaves - foot, 18}, white);
    r.floor({-x + thick, back + thick}, {x - thick, front - thick}, eaves, 8, inner, inner);
    r.roof(-x, x,
           {.profile = {{back, eaves}, {middle, ridge}, {front, eaves}}, .along_x = true, .overhang = 30},
           roof, wood, outside, thick);
    // The shaft starts at 420, well below the slope, and ends inside its cap, which is wider by 5
    // on each side.
    r.block({330, 505, middle - 60}, {74, 170, 74}, stone),
        r.block({330, 582, middle - 60}, {84, 14, 84}, stone);

    // The porch: posts, a rail, its own roof.
    r.beam({0, 283, front}, {0, 247, deck + 14}, {2 * x + 40, 8}, roof);
    r.beam({-x, 240, deck - 14}, {x, 240, deck - 14}, {12, 14}, white);
    // The posts go up to 236, a little into the beam that lies at 240, so no gap shows between
    // them. The middle pair, at 95 and -95, leaves the way to the door free.
    for (float at : {-x + 8, -260.0f, -95.0f, 95.0f, 260.0f, x - 8})
        r.block({at, (foot + 236) / 2, deck - 14}, {12, 236 - foot, 12}, white);
    // The front rail is drawn in halves, from 95 out to the corner, which leaves an opening of 190
    // before the door. The side rails stop 10 short of wall and front edge.
    for (float s : {-1.0f, 1.0f}) {
        for (float y : {foot + 18, foot + 82}) {
            r.block({s * (95 + x) / 2, y, deck - 14}, {x - 95, 6, 7}, white);
            r.block({s * (x - 8), y, (front + deck) / 2}, {7, 6, deck - front - 20}, white);
        }
        // Eleven bars from 125 in steps of 36, the last at 485; one more would stand at 521,
        // beyond the porch. They reach from foot + 20 to foot + 80, just into both rails.
        for (int i = 0; i < 11; ++i)
            r.block({s * (125 + 36.0f * float(i)), foot + 50, deck - 14}, {4, 60, 4}, white);
    }
    put.sofa({-330, foot, front + 45}, 0, 150, {0.5f, 0.45f, 0.34f});

    // One room before, three behind it.
    const float end = back + thick;
    r.wall({x - thick, foot, split}, {-x + thick, foot, split}, eaves - 8 - foot, wall, within,
           {{112, 140, 0, 215}, {430, 140, 0, 215}, {752, 140, 0, 215}});
    const float rooms = split - wall;
    for (float at : {-90.0f, 150.0f})
        r.wall({at, foot, rooms}, {at, foot, end}, eaves - 8 - foot, wall, within);
    put.rug({-250, foot, 70}, {230, 170}, {0.25f, 0.3f, 0.27f});
    put.sofa({-440, foot, 70}, 90, 190, {0.45f, 0.25f, 0.17f});
    put.table({-300, foot, 70}, 90, {90, 42, 55});
    put.shelf({-150, foot, split + 18}, 0, 120, 185);
    put.table({330, foot, 95}, 0, {150, 75, 85});
    put.chair({290, foot, 30}, 0), put.chair({370, foot, 30}, 0), put.chair({330, foot, 160}, 180);
    put.kitchen({320, foot, end + 31}, 0, 250);
    put.bed({-160, foot, -322}, 0, 95, {0.32f, 0.4f, 0.47f});
    put.wardrobe({-446, foot, split - 42}, 180, 110);
    r.block({95, foot + 28, end + 100}, {75, 56, 165}, r.look("liso", {0.85f, 0.85f, 0.83f}));  // a bath
    r.block({-30, foot + 20, end + 34}, {38, 40, 56}, r.look("liso", {0.85f, 0.85f, 0.83f}));
    put.lamp({0, eaves - 8, 90}, 40);
    r.finish();
    return it.file();
}
const Asset wooden(prop("casa_americana"), make_wooden);

// The game shows it a sixth smaller: all that one passes is so much larger here.
Bytes make_manor() {
    Thing it("casa_velha", {20, 8.5f, 13});
    it.rooted = true;
    Rooms r(it);
    Furnishings put(r);
    const MaterialPtr plaster = r.look("reboco", {0.62f, 0.57f, 0.48f}),
                      stone = r.look("pedra", {0.5f, 0.47f, 0.42f}),
                      inner = r.look("parede", {0.62f, 0.57f, 0.47f}),
                      trim = r.look("pedra", {0.62f, 0.58f, 0.5f}),
                      boards = r.look("assoalho", {0.4f, 0.27f, 0.17f}),
                      wood = r.look("madeira", {0.34f, 0.25f, 0.17f}),
                      roof = r.look("telha", {0.45f, 0.26f, 0.19f}),
                      tiles = r.look("ladrilho", {0.5f, 0.45f, 0.4f});
    constexpr float x = 970, z = 620, foot = 12, thick = 28, upper = 336, eaves = 640, ridge = 842,
                    hall = 235, wall = 18;
    // The two outer sets differ only in their first material, so the storeys change from stone to
    // plaster on the outside and look alike within.
    const Rooms::Faces outside{plaster, inner, trim}, base{stone, inner, trim}, within{inner, inner, wood};
    r.floor({-x - 6, -z - 6}, {x + 6, z + 6}, foot, foot, tiles, stone);
    // The back door is counted from the +x end and lies at x = 140 to -10, beside the stairs,
    // which take -234 to -62.
    const Gap door{x - 85, 170, 0, 262}, back_door{x - 140, 150, 0, 262};
    // 95 + 167 = 262, the height of the doors, so all openings end level.
    auto window = [](float from, float wide = 120) { return Gap{from, wide, 95, 167}; };
    // On a front of 1940 the windows pair off: 120 with 1700 and 430 with 1390. The lists can thus
    // serve the back as well, which is counted from the other end. above has a window where front
    // has the door, and is used on both long sides upstairs.
    const std::vector<Gap> front{window(120), window(430), door, window(1390), window(1700)},
        above{window(120), window(430), window(x - 60), window(1390), window(1700)},
        side{window(180), window(560), window(940)},
        behind{window(120), window(430), back_door, window(1390), window(1700)};
    // The ground floor is of stone.
    r.round({-x, -z}, {x, z}, foot, upper - foot, thick, base, {{front, side, behind, side}});
    r.round({-x, -z}, {x, z}, upper, eaves - upper, thick, outside, {{above, side, above, side}});
    const Vec3 corners[] = {{-x, 0, z}, {x, 0, z}, {x, 0, -z}, {-x, 0, -z}};
    auto sill = [&](int at, float y, const Gap& gap) {
        r.casing(corners[at] + Vec3(0, y, 0), corners[(at + 1) % 4] + Vec3(0, y, 0), gap, trim, 15, 4);
    };
    // Front and sides get stone casings here; side 2, the back, gets none.
    for (const Gap& gap : front) sill(0, foot, gap);
    for (const Gap& gap : above) sill(0, upper, gap);
    for (const Gap& gap : side)
        sill(1, foot, gap), sill(1, upper, gap), sill(3, foot, gap), sill(3, upper, gap);
    // Boards are nailed over two windows, and shutters hang beside others.
    for (float y : {120.0f, 165.0f, 212.0f})
        r.beam({-x + 420, foot + y, z + 5}, {-x + 562, foot + y + 14, z + 5}, {5, 22}, wood);
    // The shutters hang on both sides of a window's centre: 180 is its start at 120 plus half its
    // width. The numbers are written out, so they don't follow if the windows are moved.
    for (float s : {-1.0f, 1.0f}) {
        r.block({-x + 180 + s * 98, upper + 172, z + 5}, {64, 155, 6}, wood);
        r.block({-x + 1760 + s * 98, upper + 172, z + 5}, {64, 155, 6}, wood);
        r.block({-x + 1450 + s * 98, foot + 172, z + 5}, {64, 155, 6}, wood);
    }
    // A ledge just under the line where stone gives way to plaster, on the front alone. It starts
    // 2 inside the wall, so its back is not seen.
    r.block({0, upper - 10, z + 4}, {2 * x + 8, 18, 12}, trim, Rooms::back);

    const float in_x = x - thick, in_z = z - thick;
    const Hole well{{-hall, -250}, {-60, 195}};
    r.floor({-in_x, -in_z}, {in_x, in_z}, upper, 22, boards, wood, {well});
    r.floor({-in_x, -in_z}, {in_x, in_z}, eaves, 12, wood, inner);
    // From z = 200 with a run of 450 the stairs end at -250, the far edge of the well. They are
    // 172 wide, a little less than the 175 of the hole.
    r.stairs({-148, foot, 200}, {0, 0, -1}, 172, upper - foot, 450, wood, wood);
    // The hall's left wall guards the third side, and the end at -250 stays open as the way out.
    r.box({-60, upper, -250}, {-52, upper + 105, 195}, wood),
        r.box({-hall, upper, 195}, {-52, upper + 105, 203}, wood);
    // Wings on both sides of the hall; the left one has two rooms.
    const Gap one{130, 160, 0, 262}, two{2 * in_z - 290, 160, 0, 262};
    for (float y : {foot, upper}) {
        const float high = y < 100 ? upper - 22 - foot : eaves - 12 - upper;
        r.wall({-hall, y, in_z}, {-hall, y, -in_z}, high, wall, within, {one, two});
        r.wall({hall, y, -in_z}, {hall, y, in_z}, high, wall, within, {one, two});
        // Below only: the left wing is parted at z = 0, the 9 being half the wall's thickness,
        // while upstairs it stays one room. The door, 300 along, joins the two rooms.
        if (y < 100) r.wall({-in_x, y, 9}, {-hall - wall, y, 9}, high, wall, within, {{300, 160, 0, 262}});
    }
    r.roof(-x, x, {.profile = {{-z, eaves}, {0, ridge}, {z, eaves}}, .along_x = true, .overhang = 30}, roof,
           wood, outside, thick);
    // The chimneys begin at 685, between the attic floor at 640 and the slope, which is at about
    // 788 over their lower edge. The open foot therefore stays out of sight.
    for (float at : {-700.0f, 700.0f}) r.block({at, 765, -120}, {90, 160, 90}, stone, Rooms::below);

    put.table({-600, foot, 330}, 0, {270, 88, 120});
    // Both chairs stand on the window side of the table, whose edge is at z = 390, and look back
    // into the room.
    for (float at : {-670.0f, -530.0f}) put.chair({at, foot, 425}, 180);
    put.kitchen({-600, foot, -in_z + 34}, 0, 320);
    put.wardrobe({-890, foot, -250}, 90, 150, 220);
    put.rug({560, foot, 0}, {380, 300}, {0.4f, 0.15f, 0.12f});
    put.sofa({480, foot, -200}, 0, 230, {0.34f, 0.2f, 0.14f});
    put.shelf({660, foot, -in_z + 17}, 0, 190, 235);
    // The fireplace.
    r.block({275, foot + 70, 0}, {40, 140, 190}, stone), r.block({262, foot + 205, 0}, {24, 130, 120}, stone);
    put.bed({-820, upper, 330}, 90, 150, {0.4f, 0.3f, 0.25f});
    put.wardrobe({-500, upper, in_z - 32}, 180, 150, 220);
    put.bed({820, upper, 0}, -90, 160, {0.45f, 0.36f, 0.22f});
    put.desk({560, upper, in_z - 40}, 180, 170, 0);
    r.finish();
    return it.file();
}
// The key here has no "sf/" before the name, as with the wooden house, while the first house has
// it; the name given to Thing never carries it.
const Asset manor(prop("casa_velha"), make_manor);

}  // namespace
}  // namespace standin
