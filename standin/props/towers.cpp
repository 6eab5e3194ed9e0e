// What is seen from afar: towers, masts, a tank on its saddles; and two lamps of towns.
#include "engine/base/exact.h"
#include "standin/kit/grain.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Models tall or large structures from a few shared parts: a tapering lattice, a ring of turned
// copies and this common weathering. Most of the work goes into one side or one segment, which is
// then copied round the vertical axis, so a segment has to meet its neighbour exactly at the
// edges. Sizes handed to Thing and heights seen by finishes are in metres, while shapes are in
// centimetres. Parts that touch are mostly made to overlap by a few centimetres, so heights that
// belong together should be changed together.
constexpr Age kOpen{.dirt = 0.35f, .splash = 0.6f, .streaks = 0.9f};

// Equal turns about the vertical axis, starting at 0: a count of 4 gives 0, 90, 180 and 270
// degrees. A count of 0 gives an empty list.
std::vector<Transform> round(int count) {
    std::vector<Transform> places;
    for (int i = 0; i < count; ++i) places.push_back(at({}, 360.0f / float(count) * float(i)));
    return places;
}

// Four legs that lean inward, with rings and crosses between them; half widths at both ends.
void lattice(Thing& it, float foot, float head, float low, float high, int fields, float thick, int skin,
             float detail = 0.6f) {
    // Half width at height y, in a straight line from low at the foot to high at the head. The two
    // heights must differ, or this divides by zero. For the watch tower (20 to 1090, 205 to 138)
    // it is 191.6 at 234, the top of the first of five fields.
    auto half = [&](float y) { return lerp(low, high, (y - foot) / (head - foot)); };
    Solid side;  // the one that faces +z; the other three are copies
    // Just the leg at the -x corner; the copies turned by 90 degrees supply the other three.
    // Adding the +x leg as well would double each of them.
    side.add(beam({-low, foot, low}, {-high, head, high}, thick, thick));
    for (int i = 0; i < fields; ++i) {
        const float a = lerp(foot, head, float(i) / float(fields)),
                    b = lerp(foot, head, float(i + 1) / float(fields)), wa = half(a), wb = half(b);
        side.add(beam({-wa, a, wa}, {wb, b, wb}, thick * 0.5f, thick * 0.5f))
            .add(beam({wa, a, wa}, {-wb, b, wb}, thick * 0.5f, thick * 0.5f));
        // One ring at the top of each field, the last at the head. There is none at the foot.
        side.add(beam({-wb, b, wb}, {wb, b, wb}, thick * 0.6f, thick * 0.6f));
    }
    it.copies(round(4), side, skin, detail);
}

Bytes make_watch_tower() {
    Thing it("torre_neve", {5, 15, 5});
    it.image = 1024;
    it.wear = 0.04f;
    it.most = 2900;
    const int steel = it.finish(aged(
                  coated({.color = {0.12f, 0.14f, 0.13f}, .gloss = 0.2f, .rust = 0.6f, .chips = 0.6f}, 2501),
                  kOpen)),
              planks = it.finish(aged(timber({.along = {1, 0, 0}, .grey = 0.7f, .size = 1.6f}, 2502), kOpen)),
              roof = it.finish(aged(
                  coated({.color = {0.16f, 0.07f, 0.05f}, .gloss = 0.2f, .rust = 0.6f, .chips = 0.4f}, 2503),
                  kOpen)),
              foot = it.finish(aged(concrete(), kOpen));
    it.copies(corners(205, 205), block({0, 12, 0}, {46, 24, 46}), foot, 0.5f);
    // Starts at 20 while the footings reach 24, so the legs stand 4 deep in the concrete.
    lattice(it, 20, 1090, 205, 138, 5, 13, steel);
    // The middle of the floor, which is 14 thick; its upper face is at 1107. The cabin, roof,
    // railing and lamp are measured from here, but the lattice and the ladder have heights of
    // their own and must be changed by hand.
    constexpr float deck = 1100;
    // The cutter is 40 high and so goes right through the floor. It opens a hatch from x = -235 to
    // -145 and z = 105 to 195.
    it.add(cut(block({0, deck, 0}, {500, 14, 500}), block({-190, deck, 150}, {90, 40, 90})), planks, 0.5f);
    it.copies(round(4), block({0, deck - 18, 160}, {470, 20, 14}), steel, 0.4f);
    // The cabin is open above the waist; its door lies towards the hatch.
    constexpr float half = 150;
    // Turns of 90, 180 and 0 put this wall on the +x, -z and +z sides. The fourth side needs a
    // shorter one.
    it.copies({at({}, 90), at({}, 180), at({}, 0)}, block({0, deck + 57, half}, {300, 100, 7}), planks);
    // This wall covers z = -150 to 10, so the doorway is the rest, from 10 to 150, beside the
    // hatch.
    it.add(block({-half, deck + 57, -70}, {7, 100, 160}), planks, 0.7f);
    it.copies(corners(half, half), block({0, deck + 130, 0}, {11, 250, 11}), planks, 0.6f);
    // Three rings of four corners in the same order, so that the sides do not twist: eaves 14
    // thick, then a slope up to a top 20 wide.
    it.add(
        loft({{{-200, deck + 248, 200},
               {200, deck + 248, 200},
               {200, deck + 248, -200},
               {-200, deck + 248, -200}},
              {{-200, deck + 262, 200},
               {200, deck + 262, 200},
               {200, deck + 262, -200},
               {-200, deck + 262, -200}},
              {{-10, deck + 380, 10}, {10, deck + 380, 10}, {10, deck + 380, -10}, {-10, deck + 380, -10}}}),
        roof, 0.6f);
    // Four corners make three stretches; the true at the end closes the loop with the fourth.
    it.add(
        railing({{-243, deck + 7, 243}, {243, deck + 7, 243}, {243, deck + 7, -243}, {-243, deck + 7, -243}},
                100, 250, 2.4f, true),
        steel, 0.4f);
    // Stands at the outer edge of the hatch and rises 83 above the floor, which gives a hold when
    // stepping off.
    it.add(ladder(1190, 46, 45, 2.6f, 4).turned({0, 1, 0}, 0).moved({-190, 0, 197}), steel, 0.5f);
    it.add(
        turned_up({{deck + 185, 0}, {deck + 187, 17}, {deck + 212, 17}, {deck + 214, 0}}, 12, {110, 0, 170}),
        steel, 0.5f);  // its lamp
    return it.file();
}
const Asset watch_tower(prop("pacote2/torre_neve"), make_watch_tower);

Bytes make_water_tower() {
    Thing it("torre_agua", {9, 24, 9});
    it.image = 1536;
    it.wear = 0.07f;
    it.most = 2900;
    Finish white =
        coated({.color = {0.44f, 0.45f, 0.43f}, .gloss = 0.25f, .rust = 0.55f, .chips = 0.3f}, 2511);
    white = marked(white,
                   coated({.color = {0.34f, 0.05f, 0.03f}, .gloss = 0.3f, .rust = 0.5f, .chips = 0.3f}, 2512),
                   [](const Spot& s) { return band(s.position.y, 19.7f, 20.5f, 0.03f); });
    const int tank = it.finish(aged(white, kOpen)),
              steel = it.finish(aged(
                  coated({.color = {0.3f, 0.32f, 0.32f}, .gloss = 0.2f, .rust = 0.65f, .chips = 0.6f}, 2513),
                  kOpen)),
              foot = it.finish(aged(concrete(), kOpen));
    it.copies(corners(395, 395), block({0, 20, 0}, {105, 40, 105}), foot, 0.4f);
    lattice(it, 36, 1560, 395, 232, 4, 30, steel);
    // A tank with a round floor and a pointed roof, painted as one of eight equal fields.
    Solid field;
    // Pairs of {height, radius} from the lowest point of the floor to the tip of the roof. Both
    // ends have radius 0, which closes the tank.
    const Vec2 profile[] = {{1450, 0},   {1462, 130}, {1500, 255}, {1560, 330}, {1610, 352},
                            {2080, 352}, {2086, 372}, {2094, 372}, {2290, 40},  {2296, 0}};
    for (Vec2 p : profile)
        for (int i = 0; i <= 3; ++i) {
            // Four points per row, from -22.5 to 22.5 degrees. The eight copies are 45 degrees
            // apart, so their edge points fall together.
            const double a = kPi / 4 * (i / 3.0 - 0.5);
            field.points.push_back({p.y * float(exact::sin(a)), p.x, p.y * float(exact::cos(a))});
        }
    for (uint32_t r = 0; r + 1 < std::size(profile); ++r)
        for (uint32_t i = 0; i < 3; ++i) {
            // Rows hold four points, so a + 4 lies straight above a. For r = 1 and i = 2, a is 6
            // and the triangles are 6, 7, 11 and 6, 11, 10, counterclockwise seen from outside. At
            // both ends one triangle of each pair shrinks to nothing, as the radius is 0.
            const uint32_t a = r * 4 + i;
            field.faces.push_back({a, a + 1, a + 5}), field.faces.push_back({a, a + 5, a + 4});
        }
    it.copies(round(8), field, tank);
    // Ends at 1460, where the tank's floor at radius 34 is at about 1453, so the top of the pipe
    // is hidden inside.
    it.add(turned_up({{0, 34}, {1460, 34}}, 10), steel, 0.4f);  // the pipe
    it.copies(round(4), block({0, 1592, 405}, {830, 7, 90}), steel, 0.4f);
    it.add(railing({{-446, 1596, 446}, {446, 1596, 446}, {446, 1596, -446}, {-446, 1596, -446}}, 105, 460, 3,
                   true),
           steel, 0.4f);
    // The tilt makes the ladder follow the lattice: it goes from z = 405 at the foot to about 243
    // at the top, while the lattice narrows from 395 to 232.
    it.add(ladder(1600, 50, 60, 3, 4).turned({1, 0, 0}, -5.8f).moved({0, 0, 405}), steel, 0.4f);
    it.add(rod({0, 2290, 0}, {0, 2400, 0}, 5, 5), steel, 0.4f);
    return it.file();
}
const Asset water_tower(prop("pacote2/torre_agua"), make_water_tower);

Bytes make_rusty_tank() {
    Thing it("tanque_ferrugem", {3.4f, 3.6f, 8});
    it.wear = 0.05f;
    it.most = 2900;
    const int rust = it.finish(
                  aged(coated({.color = {0.28f, 0.27f, 0.23f}, .gloss = 0.05f, .rust = 0.95f, .chips = 0.5f},
                              2521),
                       kOpen)),
              steel = it.finish(aged(rusty(0.8f, 2522), kOpen)), foot = it.finish(aged(concrete(), kOpen));
    constexpr float r = 145, y = 190;
    // Pairs of {distance along the tank, radius}. The ends are domed in three steps, and the loop
    // below inserts three raised bands in rising order, as the profile must run from one end to
    // the other.
    std::vector<Vec2> hull{{-398, 0}, {-394, 70}, {-376, 122}, {-350, r}};
    for (float x : {-175.0f, 0.0f, 175.0f})
        hull.insert(hull.end(), {{x - 5, r}, {x - 4, r + 3}, {x + 4, r + 3}, {x + 5, r}});
    hull.insert(hull.end(), {{350, r}, {376, 122}, {394, 70}, {398, 0}});
    // The lathe works along x; the turn lays the tank along z. With its axis at 190 and a radius
    // of 145 it spans heights from 45 to 335.
    it.add(lathe(hull, 24).turned({0, 1, 0}, 90).moved({0, y, 0}), rust);
    for (float z : {-230.0f, 230.0f}) {
        it.add(cut(block({0, 70, z}, {300, 140, 46}),
                   lathe({{-60, r + 1}, {60, r + 1}}, 24).turned({0, 1, 0}, 90).moved({0, y, z})),
               foot, 0.7f);
        it.add(block({0, 8, z}, {340, 16, 80}), foot, 0.4f);
    }
    // The manhole starts at 329 because the round hull, 38 off its middle line, has already fallen
    // to 329.9. Starting at the crown's 335 would leave gaps at the sides.
    it.add(turned_up({{y + r - 6, 38}, {348, 38}, {350, 46}, {357, 46}, {358, 0}}, 14, {0, 0, 120}), steel);
    it.add(ladder(345, 42, 33, 2.2f, 4).turned({0, 1, 0}, 90).moved({158, 0, -60}), steel, 0.5f);
    it.add(bent_pipe({{0, 70, 398}, {0, 70, 360}, {0, 40, 340}, {60, 40, 340}}, 9, 14, 8), steel, 0.6f);
    it.add(railing({{-60, y + r - 8, -330}, {-60, y + r - 8, 330}}, 26, 330, 2), steel, 0.4f);
    return it.file();
}
const Asset rusty_tank(prop("pacote2/tanque_ferrugem"), make_rusty_tank);

Bytes make_radio_mast() {
    Thing it("torre_antenas", {3, 18, 3});
    it.wear = 0.04f;
    it.most = 5000;
    const Finish red = coated({.color = {0.42f, 0.05f, 0.03f}, .gloss = 0.3f, .rust = 0.4f, .chips = 0.4f},
                              2531),
                 white = coated({.color = Vec3(0.5f), .gloss = 0.3f, .rust = 0.4f, .chips = 0.4f}, 2532);
    const int steel = it.finish(aged(marked(white, red,
                                            [](const Spot&s) {
                                                // Bands of 2.25 m, red where the number is odd: 1 m
                                                // falls in band 0 and is white, 3 m in band 1 and is
                                                // red. Height alone decides, so the bands run on
                                                // from the lattice into the pole on top.
                                                return pos_mod(floor_i(double(s.position.y / 2.25f)), 2)
                                                           ? 1.0f
                                                           : 0.0f;
                                            }),
                                     kOpen)),
              dish = it.finish(aged(moulded(Vec3(0.55f), 0.5f, 0.5f, 2533), kOpen)),
              dark = it.finish(aged(zinc(2534), kOpen)), foot = it.finish(aged(concrete(), kOpen));
    it.add(block({0, 12, 0}, {210, 24, 210}), foot, 0.4f);
    lattice(it, 20, 1560, 62, 30, 9, 8, steel);
    for (auto [y, yaw] :
         {std::pair(1180.0f, 20.0f), std::pair(1320.0f, 200.0f), std::pair(1430.0f, 110.0f)}) {
        // The profile climbs the outside to the rim at 57 and comes back down the inside, which
        // makes a shell with thickness instead of a bare sheet.
        const Solid bowl = turned_up(
            {{0, 0}, {2, 18}, {8, 38}, {20, 56}, {22, 57}, {20, 54}, {10, 36}, {4, 16}, {3, 0}}, 18);
        // The bowl is tipped to open towards +z, moved out to 58 and then swung about the mast.
        // The yaw must come last, or the dish would turn on the spot and not go round. The rod
        // takes the same yaw to stay on the dish's axis.
        it.add(bowl.turned({1, 0, 0}, 90).moved({0, y, 58}).turned({0, 1, 0}, yaw), dish);
        it.add(rod({0, y, 34}, {0, y, 96}, 2.4f, 6).turned({0, 1, 0}, yaw), dark, 0.5f);
    }
    // Begins 10 below the head of the lattice at 1560, so the pole is rooted in it.
    it.add(rod({0, 1550, 0}, {0, 1800, 0}, 4, 6), steel, 0.5f);
    for (float y : {1600.0f, 1650.0f, 1700.0f, 1745.0f}) {
        it.add(rod({-75, y, 0}, {75, y, 0}, 1.6f, 4), dark, 0.4f);
        it.add(rod({0, y + 15, -75}, {0, y + 15, 75}, 1.6f, 4), dark, 0.4f);
    }
    for (float s : {-1.0f, 1.0f}) it.add(block({s * 36, 1500, 0}, {14, 130, 22}, 2), dish, 0.5f);
    it.add(block({0, 80, 95}, {80, 120, 46}, 1), dark, 0.6f);
    it.add(block({0, 22, 0}, {300, 3, 300}), foot, 0.2f);
    return it.file();
}
const Asset radio_mast(prop("pacote2/torre_antenas"), make_radio_mast);

Bytes make_gothic_lamp() {
    Thing it("poste_gotico", {0.5f, 4.5f, 0.5f});
    it.wear = 0.02f;
    const int iron = it.finish(aged(
        coated({.color = Vec3(0.016f, 0.017f, 0.018f), .gloss = 0.45f, .rust = 0.4f, .chips = 0.5f}, 2541),
        {.dirt = 0.4f, .splash = 0.7f}));
    it.add(
        turned_up({{0, 24},  {8, 24},   {10, 19},    {30, 15},  {34, 18},  {40, 18}, {43, 13},    {88, 9},
                   {94, 12}, {100, 12}, {104, 7.5f}, {200, 6},  {205, 9},  {211, 9}, {215, 5.5f}, {372, 4.2f},
                   {377, 8}, {383, 8},  {386, 4},    {392, 11}, {395, 11}, {395, 0}},
                  12),
        iron);
    // Ribs that rise like buttresses.
    for (int i = 0; i < 4; ++i)
        it.add(extrude(outline({{6, 30, 0}, {22, 10, 2}, {20, 40, 3}, {12, 70, 3}, {7, 110, 0}}), -1.6f, 1.6f,
                       0.4f)
                   .turned({0, 1, 0}, 90.0f * float(i)),
               iron, 0.6f);
    Solid bars;
    // The bars lean out from radius 10 to 15, and the six-sided glass inside goes from 9 to 14, so
    // it stays behind them all the way up. Bars and glass end at 432 and 431, within the roof that
    // starts at 430.
    for (int i = 0; i < 6; ++i)
        bars.add(rod({10, 395, 0}, {15, 432, 0}, 0.9f, 4).turned({0, 1, 0}, 60.0f * float(i)));
    it.add(bars, iron, 0.5f);
    it.add(turned_up({{430, 0}, {430, 17}, {433, 18}, {437, 9}, {441, 4}, {443, 4.6f}, {445, 1.6f}, {450, 0}},
                     12),
           iron);
    it.plain(turned_up({{395, 0}, {395, 9}, {431, 14}, {431, 0}}, 6),
             plain_material("lampada", {0.88f, 0.76f, 0.52f}, 0.25f), 20);
    return it.file();
}
const Asset gothic_lamp(prop("pacote2/poste_gotico"), make_gothic_lamp);

Bytes make_city_lamp() {
    Thing it("poste_cidade", {1.8f, 7.2f, 0.35f});
    it.wear = 0.03f;
    it.rooted = false;
    const int steel = it.finish(
        aged(coated({.color = {0.2f, 0.21f, 0.22f}, .gloss = 0.5f, .rust = 0.2f, .chips = 0.3f}, 2551),
             {.dirt = 0.3f, .splash = 0.7f}));
    it.add(
        turned_up({{0, 17}, {3, 17}, {4, 11}, {60, 10.5f}, {64, 9}, {690, 5.5f}, {706, 5.5f}, {706, 0}}, 14),
        steel);
    // Two arms; their lamps meet on the pole.
    for (float s : {-1.0f, 1.0f}) {
        it.add(pipe(curve({{0, 640, 0}, {s * 30, 684, 0}, {s * 84, 712, 0}}, 5), 2.8f, 7), steel, 0.7f);
        it.add(block({s * 50, 709, 0}, {74, 8, 28}, 3), steel, 0.8f);
        // The light is centred at 704 and 3 thick, so its upper 0.5 is sunk into the housing,
        // whose underside is at 705.
        it.plain(block({s * 50, 704, 0}, {62, 3, 21}), plain_material("lampada", {0.9f, 0.86f, 0.74f}, 0.3f));
    }
    // The cap covers the pole's end at 706. Its radius of 15 also takes in the inner ends of the
    // housings, which start 13 from the axis.
    it.add(turned_up({{702, 0}, {702, 15}, {712, 14}, {720, 5}, {720, 0}}, 14), steel, 0.7f);
    return it.file();
}
const Asset city_lamp(prop("pacote2/poste_cidade"), make_city_lamp);

}  // namespace
}  // namespace standin
