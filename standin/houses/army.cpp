// Buildings of the army: barracks, a control post with a room that sees all round, headquarters.
#include "standin/houses/kit/furnishings.h"

namespace standin {
namespace {

// Builds three army buildings from plain measurements and hands each builder over as a function.
// Looks gathers the materials the three share, and storey and parapet draw outer walls with them;
// each builder then adds floors, inner walls, stairs and furniture, calls finish once nothing more
// is to come, and returns the bytes of thing.file(). The order of the fields matters: r must be
// set before the materials that ask it for a look, and those before the Faces put together from
// them. Looks holds r by reference, so the Rooms must outlive it.
struct Looks {  // what all three are built of
    explicit Looks(Rooms& r) : r(r) {}
    Rooms& r;
    MaterialPtr wall = r.look("reboco", {0.52f, 0.52f, 0.4f}), band = r.look("reboco", {0.29f, 0.31f, 0.22f}),
                inner = r.look("parede", {0.68f, 0.7f, 0.6f}),
                concrete = r.look("concreto", {0.56f, 0.55f, 0.5f}),
                tiles = r.look("ladrilho", {0.55f, 0.55f, 0.5f}),
                steel = r.look("pintura", {0.22f, 0.25f, 0.2f}), roof = r.look("metal", {0.36f, 0.4f, 0.33f}),
                dark = r.look("pintura", {0.13f, 0.14f, 0.14f}),
                red = r.look("pintura", {0.55f, 0.1f, 0.07f});
    Rooms::Faces outside{wall, inner, concrete}, within{inner, inner, steel};
};

// A storey whose foot is painted darker, so high.
constexpr float kBand = 95;
// gaps has one list for each side: front (+z), right (+x), back (-z), left (-x). A gap is measured
// from the corner where its side begins, so on the back it counts from the +x end: with half.x at
// 700, a gap at 110 begins at x = 590.
void storey(const Looks& it, Vec2 half, float foot, float high, float thick,
            const std::array<std::vector<Gap>, 4>& gaps, bool corner_posts = true) {
    it.r.round(-half, half, foot, high, thick, it.outside, gaps);
    const Vec3 corners[] = {
        {-half.x, foot, half.y}, {half.x, foot, half.y}, {half.x, foot, -half.y}, {-half.x, foot, -half.y}};
    for (size_t i = 0; i < 4; ++i) {
        // The corners go round in the order that makes this cross product point outwards: on the
        // front way is +x and out is +z, on the right way is -z and out is +x. Reversed, the band
        // would sink into the wall.
        const Vec3 a = corners[i], b = corners[(i + 1) % 4], way = normalise(b - a),
                   out = glm::cross(way, kUp);
        for (const Gap& gap : gaps[i]) it.r.casing(a, b, gap, it.steel, 7, 2.5f);
        // The band runs on between the doors.
        std::vector<Gap> doors;
        // Only a gap that reaches the ground breaks the band. Its top is 83 above the foot, and
        // the lowest window sill here is at 95, so it passes under the windows.
        for (const Gap& gap : gaps[i])
            if (gap.low < 1) doors.push_back(gap);
        // The pieces are laid from one end to the other, and done is right only if the doors come
        // in rising order.
        std::ranges::sort(doors, {}, &Gap::from);
        float done = 0;
        const float length = glm::distance(a, b);
        auto piece = [&](float from, float to) {
            // Drops slivers, and also the negative length that comes out when a door starts right
            // at a corner or two doors nearly touch.
            if (to - from < 2) return;
            // Set 1.2 in front of the wall, since two faces in one plane would flicker.
            it.r.quad(a + way * from + out * 1.2f, way * (to - from), Vec3(0, kBand - 12, 0), out, it.band);
        };
        // The 7 is the width of the casing, which the band must not run under. On the front of the
        // barracks the door takes 625 to 775, so the pieces are 0 to 618 and 782 to 1400.
        for (const Gap& gap : doors) piece(done, gap.from - 7), done = gap.from + gap.wide + 7;
        piece(done, length);
        // Centred on the corner, so a post stands out by 8 on both sides and covers the ends of
        // the bands that meet there.
        if (corner_posts) it.r.block(a + Vec3(0, high / 2, 0), {16, high, 16}, it.concrete);
    }
}

// Both faces get the outer wall's material, because the inner one is seen from the open roof too.
void parapet(const Looks& it, Vec2 half, float foot, float high, float thick) {
    it.r.round(-half, half, foot, high, thick, {it.wall, it.wall, it.concrete}, {}, true);
}

Bytes make_barracks() {
    // The size is in metres and the measures below in hundredths: 2 * 700 plus an overhang of 25
    // at both ends is 1450, or 14.5. Change x, z or the overhang and this must follow.
    Thing thing("militar_baixo", {14.5f, 5.14f, 11});
    thing.rooted = true;
    Rooms r(thing);
    Furnishings put(r);
    Looks it(r);
    constexpr float x = 700, z = 525, foot = 14, thick = 18, eaves = 326, ridge = 506, hall = 165, wall = 14;
    r.floor({-x - 4, -z - 4}, {x + 4, z + 4}, foot, foot, it.tiles, it.concrete);
    const Gap door{x - 75, 150, 0, 222}, back_door{x - 65, 130, 0, 222};
    // A Gap is start, width, height of the sill, height of the opening. 112 + 110 = 222, so
    // windows and doors end on one line.
    auto window = [](float from) { return Gap{from, 120, 112, 110}; };
    storey(it, {x, z}, foot, eaves - foot, thick,
           {{{window(110), window(370), door, window(910), window(1170)},
             {window(160), window(770)},
             {window(110), window(370), back_door, window(910), window(1170)},
             {window(160), window(770)}}});
    // A floor is given by its top and its thickness downwards. This ceiling has its underside at
    // 326 - 8 = 318, and so the inner walls are 318 - 14 = 304 high.
    r.floor({-x + thick, -z + thick}, {x - thick, z - thick}, eaves, 8, it.inner, it.inner);
    r.roof(-x, x, {.profile = {{-z, eaves}, {0, ridge}, {z, eaves}}, .along_x = true, .overhang = 25},
           it.roof, it.steel, it.outside, thick);
    r.block({0, ridge + 3, 0}, {2 * x + 44, 7, 34}, it.roof);
    // A roof over the door, on two posts.
    r.beam({0, foot + 268, z}, {0, foot + 246, z + 22}, {250, 8}, it.roof);
    // Left they sleep; right they write, and keep their things.
    const float in_x = x - thick, in_z = z - thick, high = eaves - 8 - foot;
    // The two hall walls run in opposite directions, so that each has its face on the hall's edge
    // and its thickness in the room behind. As 335 = 200 + 135, the second door is as far from its
    // end as the first from the other, and the doors of both walls face each other.
    r.wall({-hall, foot, in_z}, {-hall, foot, -in_z}, high, wall, it.within,
           {{200, 135, 0, 220}, {2 * in_z - 335, 135, 0, 220}});
    r.wall({hall, foot, -in_z}, {hall, foot, in_z}, high, wall, it.within,
           {{200, 135, 0, 220}, {2 * in_z - 335, 135, 0, 220}});
    // Half the wall's 14 is 7, so starting there centres it on z = 0, between the two doors of the
    // hall wall; each room gets one.
    r.wall({hall + wall, foot, 7}, {in_x, foot, 7}, high, wall, it.within);
    for (float at : {-215.0f, -72.0f, 72.0f, 215.0f}) put.bunk({-in_x + 100, foot, at}, 90);
    // At angle 0 furniture has its back to -z; at 90 to -x, at 180 to +z, at -90 to +x. These
    // stand against the room's side of the hall wall, hence the wall's thickness in the sum.
    put.lockers({-hall - wall - 25, foot, 0}, -90, 5);
    put.table({-375, foot, 0}, 90, {170, 75, 75});
    put.desk({430, foot, 165}, 0, 160, 1), put.chair({430, foot, 95}, 0);
    put.shelf({260, foot, 24}, 0, 130, 190);
    put.lockers({440, foot, -50}, 180, 6);
    put.rack({in_x - 34, foot, -190}, -90);
    put.lamp({0, eaves - 8, 200}, 26), put.lamp({0, eaves - 8, -200}, 26);
    put.picture({-hall + 2, foot + 165, 0}, 90, {120, 80}, {0.55f, 0.53f, 0.4f});
    r.finish();
    return thing.file();
}
const Asset barracks(prop("sf/militar_baixo"), make_barracks);

Bytes make_control() {
    Thing thing("militar_controle", {16.4f, 7.69f, 11});
    thing.rooted = true;
    Rooms r(thing);
    Furnishings put(r);
    Looks it(r);
    constexpr float x = 810, z = 540, foot = 14, thick = 20, roof = 332, slab = 20, hall = 215, wall = 14;
    r.floor({-x - 6, -z - 6}, {x + 6, z + 6}, foot, foot, it.tiles, it.concrete);
    // The back is counted from +x, so way lies at x = -250 to -380: it leads into the left room
    // and keeps clear of the stairs on the right.
    const Gap door{x - 80, 160, 0, 222}, way{x + 250, 130, 0, 222};
    auto window = [](float from, float wide = 150) { return Gap{from, wide, 117, 105}; };
    storey(it, {x, z}, foot, roof - slab - foot, thick,
           {{{window(130), window(400), door, window(1070), window(1340)},
             {window(180), window(750)},
             {window(130), way, window(1340)},
             {window(180), window(750)}}});
    // A terrace, and on it the room that sees all round.
    const Hole well{{60, -200}, {212, 218}};
    r.floor({-x - 10, -z - 10}, {x + 10, z + 10}, roof, slab, it.concrete, it.inner, {well});
    parapet(it, {x + 6, z + 6}, roof, 92, 16);
    constexpr float up = roof + 278;
    // The corners of the upper room in x and z. They must enclose the whole stairwell, as the
    // stairs come up inside it.
    const Vec2 low(-300, -350), high(300, 250);
    auto pane = [](float from, float wide) { return Gap{from, wide, 105, 113}; };
    const Gap out{40, 130, 0, 218};
    // Each side is 600 long. Three panes of 175 from 25, 212 and 400 leave narrow posts between
    // them; on the front the door takes the place of the first.
    r.round(low, high, roof, up - roof, 16, it.outside,
            {{{out, pane(200, 180), pane(395, 180)},
              {pane(25, 175), pane(212, 175), pane(400, 175)},
              {pane(25, 175), pane(212, 175), pane(400, 175)},
              {pane(25, 175), pane(212, 175), pane(400, 175)}}});
    r.casing({low.x, roof, high.y}, {high.x, roof, high.y}, out, it.steel, 7, 2.5f);
    r.box({low.x - 45, up, low.y - 45}, {high.x + 45, up + 18, high.y + 45}, it.concrete);
    r.box({low.x - 49, up + 18, low.y - 49}, {high.x + 49, up + 24, high.y + 49}, it.band);
    // The stairs start at z = 230 and run 430 towards -z, so they end at -200, exactly the far
    // edge of the well. Their run and the hole must change together.
    r.stairs({136, foot, 230}, {0, 0, -1}, 152, roof - foot, 430, it.concrete, it.inner);
    // Guards on three sides of the well. The side at z = -200 stays open, for there one steps off
    // the stairs.
    r.box({52, roof, -200}, {60, roof + 100, 218}, it.steel),
        r.box({52, roof, 218}, {212, roof + 100, 226}, it.steel);
    r.box({212, roof, -200}, {220, roof + 100, 226}, it.steel);
    // Masts with their aerials, and a dish.
    r.block({-190, up + 24 + 58, -240}, {7, 116, 7}, it.dark),
        r.block({-190, up + 118, -240}, {90, 4, 4}, it.dark);
    r.block({-190, up + 92, -240}, {64, 4, 4}, it.dark),
        r.block({180, up + 24 + 68, -180}, {6, 136 - 1, 6}, it.red);
    // Tilted while still at the origin and only then moved; the other way round the tilt would
    // swing it away from its stand.
    r.add(turned_up({{0, 0}, {4, 30}, {16, 58}, {19, 60}, {8, 30}, {4, 0}}, 12)
              .turned({1, 0, 0}, 50)
              .moved({60, up + 50, 60}),
          it.concrete);
    r.block({60, up + 40, 50}, {8, 34, 8}, it.dark);
    r.block({-650, roof + 45, -380}, {150, 90, 110}, it.steel),
        r.block({-650, roof + 92, -380}, {120, 5, 80}, it.dark);

    const float in_x = x - thick, in_z = z - thick, tall = roof - slab - foot;
    const Gap one{180, 140, 0, 220}, two{2 * in_z - 320, 140, 0, 220};
    r.wall({-hall, foot, in_z}, {-hall, foot, -in_z}, tall, wall, it.within, {one, two});
    r.wall({hall, foot, -in_z}, {hall, foot, in_z}, tall, wall, it.within, {one, two});
    // The chairs stand at 0.45 of the desks' distance, z = 58.5 and -58.5, so the two who sit
    // there have their backs to each other.
    for (float at : {-130.0f, 130.0f}) {
        put.desk({-520, foot, at}, at > 0 ? 180.0f : 0.0f, 230, 3);
        put.chair({-520, foot, at * 0.45f}, at > 0 ? 0.0f : 180.0f);
    }
    put.rack({-in_x + 32, foot, 0}, 90), put.rack({-in_x + 32, foot, -66}, 90),
        put.rack({-in_x + 32, foot, 66}, 90);
    put.lockers({in_x - 25, foot, 0}, -90, 6);
    put.table({480, foot, 0}, 0, {220, 78, 120});
    // Its underside is at 78.5, half a unit above the table's 78, so that the two surfaces don't
    // share a plane.
    r.block({480, foot + 79.5f, 0}, {170, 2, 90}, r.look("liso", {0.62f, 0.63f, 0.48f}));  // a map on it
    put.picture({hall + wall + 1, foot + 165, 0}, 90, {190, 110}, {0.4f, 0.5f, 0.42f});
    put.desk({-246, roof, -80}, 90, 220, 3), put.chair({-180, roof, -80}, -90);
    put.rack({-252, roof, -296}, 0);
    r.finish();
    return thing.file();
}
const Asset control(prop("sf/militar_controle"), make_control);

Bytes make_headquarters() {
    Thing thing("militar_hq", {17, 6.65f, 13.2f});
    thing.rooted = true;
    Rooms r(thing);
    Furnishings put(r);
    Looks it(r);
    constexpr float x = 835, z = 645, foot = 14, thick = 20, upper = 326, slab = 20, top = 620, hall = 260,
                    wall = 14;
    r.floor({-x - 6, -z - 6}, {x + 6, z + 6}, foot, foot, it.tiles, it.concrete);
    const Gap door{x - 110, 220, 0, 230}, back_door{x + 90, 130, 0, 230};
    auto window = [](float from) { return Gap{from, 130, 95, 135}; };
    const std::vector<Gap> side{window(150), window(580), window(1010)};
    // No corner posts: the pilasters below run through both storeys, and a post's front would lie
    // in their plane, z + 8.
    storey(it, {x, z}, foot, upper - slab - foot, thick,
           {{{window(120), window(370), door, window(1170), window(1420)},
             side,
             {window(120), window(370), back_door, window(1420)},
             side}},
           false);
    // These walls begin at the underside of the upper floor, where the lower ones end, and hide
    // the slab's edge. Sills are therefore measured from 306: 95 + slab puts them at 421, which is
    // 95 above the floor one stands on.
    r.round({-x, -z}, {x, z}, upper - slab, top - slab - upper + slab, thick, it.outside,
            {{{{120, 130, 95 + slab, 130},
               {370, 130, 95 + slab, 130},
               {x - 150, 300, 95 + slab, 130},
               {1170, 130, 95 + slab, 130},
               {1420, 130, 95 + slab, 130}},
              {{150, 130, 95 + slab, 130}, {1010, 130, 95 + slab, 130}},
              {{120, 130, 95 + slab, 130}, {1420, 130, 95 + slab, 130}},
              {{150, 130, 95 + slab, 130}, {1010, 130, 95 + slab, 130}}}});
    for (float s : {-1.0f, 1.0f}) {
        r.block({0, upper - 12, s * (z + 4)}, {2 * x + 16, 22, 12}, it.concrete);
        r.block({s * (x + 4), upper - 12, 0}, {12, 22, 2 * z}, it.concrete);
        for (float at : {-x + 8, -hall - 10.0f, hall + 10.0f, x - 8})
            r.block({at, (foot + top) / 2, s * (z + 3)}, {30, top - foot, 10}, it.concrete);
    }
    // The hall is open up to the roof; a gallery and the stairs lead round it.
    const float in_x = x - thick, in_z = z - thick;
    const Hole open{{-hall + 20.0f, 250}, {hall - 20.0f, in_z}}, well{{100, -235}, {hall, 195}};
    r.floor({-in_x, -in_z}, {in_x, in_z}, upper, slab, it.tiles, it.inner, {open, well});
    r.floor({-x - 10, -z - 10}, {x + 10, z + 10}, top, slab, it.concrete, it.inner);
    parapet(it, {x + 5, z + 5}, top, 45, 18);
    r.stairs({180, foot, 200}, {0, 0, -1}, 158, upper - foot, 435, it.concrete, it.inner);
    auto rail = [&](Vec3 a, Vec3 b) {
        for (float y : {50.0f, 100.0f}) r.beam(a + Vec3(0, y, 0), b + Vec3(0, y, 0), {5, 5}, it.steel);
        // At least one span, or a short rail would divide by zero in the loop. A rail of 480 gives
        // 2 spans and 3 posts, 240 apart.
        const int posts = std::max(1, round_i(glm::distance(a, b) / 200));
        for (int i = 0; i <= posts; ++i)
            r.block(lerp(a, b, float(i) / float(posts)) + Vec3(0, 50, 0), {5, 100, 5}, it.steel);
    };
    rail({-hall + 20, upper, 245}, {hall - 20, upper, 245});
    // The rail follows two sides of the well; the hall wall closes the third, and the end at z =
    // -235 is left free for the stairs.
    rail({96, upper, -235}, {96, upper, 195}), rail({96, upper, 199}, {hall, upper, 199});
    const Gap one{180, 140, 0, 220}, two{2 * in_z - 380, 140, 0, 220};
    for (float y : {foot, upper}) {
        const float high = y < 100 ? upper - slab - foot : top - slab - upper;
        // Upstairs the front door of this wall would open over the hole in the floor, at z = 305
        // to 445. It is moved back to z = 5 to -135, where there is gallery to stand on.
        r.wall({-hall, y, in_z}, {-hall, y, -in_z}, high, wall, it.within,
               y < 100 ? std::vector{one, two} : std::vector{{two.from - 250, 140, 0, 220}, two});
        // The second door would lie at z = 245 to 385, over the open hall, so the upper storey has
        // only the one at the back.
        r.wall({hall, y, -in_z}, {hall, y, in_z}, high, wall, it.within,
               y < 100 ? std::vector{one, two} : std::vector{one});
        for (float s : {-1.0f, 1.0f}) {
            if (y > 100) break;
            // Both halves run towards +x, so that their thickness falls on the same side and they
            // stay in line.
            const float a = s < 0 ? -in_x : hall + wall, b = s < 0 ? -hall - wall : in_x;
            r.wall({a, y, 7}, {b, y, 7}, high, wall, it.within);
        }
    }
    // The entrance: a roof on columns, the desk of the guard, the flag.
    r.box({-190, upper - 40, z}, {190, upper - 20, z + 10}, it.concrete);
    put.desk({-150, foot, 60}, 180, 170, 1);
    put.picture({-hall + 1, foot + 180, 60}, 90, {170, 110}, {0.1f, 0.32f, 0.16f});
    r.block({-230, foot + 120, -80}, {5, 240, 5}, it.dark),
        r.block({-228, foot + 190, -52}, {2, 80, 52}, it.red);
    put.desk({-560, foot, 300}, 180, 190, 2), put.desk({560, foot, 300}, 180, 190, 2);
    put.shelf({-560, foot, 25}, 0, 190, 200), put.lockers({560, foot, 34}, 0, 4);
    put.table({-560, foot, -310}, 0, {300, 76, 120});
    put.chair({-560, foot, -215}, 180);
    put.rack({330, foot, -36}, 180);
    put.bunk({-in_x + 100, upper, -280}, 90);
    put.desk({560, upper, -300}, 0, 200, 1);
    r.finish();
    return thing.file();
}
const Asset headquarters(prop("sf/militar_hq"), make_headquarters);

}  // namespace
}  // namespace standin
