// Tables, cabinets and what stands on them in living rooms and bedrooms.
#include "engine/base/exact.h"
#include "standin/kit/grain.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Makes indoor furniture, and the things lying on or around it, from simple solids. A maker opens
// a Thing with a name and a size in metres, gets a number from finish() for a material, and then
// passes solids in centimetres to add() or copies() under that number, with y counting upwards.
// Finishes therefore come first, and image and crease are set before the closing call. That call
// is text_file() in makers handed to furniture() and file() in those handed to prop(). Variation
// is drawn from seeds written into the code.
const Age kIndoors{.dirt = 0.35f, .splash = 0.12f, .streaks = 0};
constexpr Vec3 kX{1, 0, 0}, kY{0, 1, 0};

// The grain follows the given axis, so a piece asks for one finish per direction: kX for tops and
// rails, kY for legs and posts. Different seeds keep those parts from sharing a pattern.
Finish walnut(Vec3 along, uint32_t seed, float varnish = 0.65f) {
    return aged(timber({{0.24f, 0.125f, 0.06f}, {0.1f, 0.046f, 0.022f}, along, 0, varnish}, seed), kIndoors,
                seed);
}
Finish pine(Vec3 along, uint32_t seed) {
    return aged(timber({{0.46f, 0.29f, 0.14f}, {0.28f, 0.155f, 0.07f}, along, 0, 0.5f}, seed), kIndoors,
                seed);
}

std::vector<Bytes> make_side_table() {
    Thing it("side_table_01", {0.8f, 0.5f, 0.55f});
    int flat = it.finish(walnut(kX, 1001)), up = it.finish(walnut(kY, 1002)),
        brass = it.finish(metal({0.5f, 0.36f, 0.16f}, 0.35f));
    // Positions are centres: 48.6 with a thickness of 2.8 spans 47.2 to 50, the half metre given
    // to the Thing. The carcass below reaches 47.25, so it bites slightly into the top and leaves
    // no slit.
    it.add(block({0, 48.6f, 0}, {80, 2.8f, 55}, 0.7f), flat);
    it.add(block({0, 41, 0}, {70, 12.5f, 45}, 0.4f), flat);
    it.add(block({0, 41, 22.6f}, {58, 9.5f, 1.4f}, 0.5f), flat);
    it.add(ball({0, 41, 24.4f}, {1.5f, 1.5f, 1.5f}, 10), brass, 1.4f);
    it.copies(corners(35, 22, 0),
              loft({{{-1.4f, 0, -1.4f}, {1.4f, 0, -1.4f}, {1.4f, 0, 1.4f}, {-1.4f, 0, 1.4f}},
                    {{-2.6f, 47, -2.6f}, {2.6f, 47, -2.6f}, {2.6f, 47, 2.6f}, {-2.6f, 47, 2.6f}}}),
              up);
    it.add(block({0, 14, 0}, {68, 2, 42}, 0.5f), flat);
    it.image = 512;
    return it.text_file();
}
const Asset side_table(furniture("side_table_01"), make_side_table);

std::vector<Bytes> make_television() {
    Thing it("Television_01", {1.3f, 1.15f, 0.45f});
    int flat = it.finish(walnut(kX, 1011)),
        black = it.finish(aged(moulded(Vec3(0.014f), 0.3f, 0.4f, 1012), kIndoors)),
        screen = it.finish(dark_glass(0.12f, Vec3(0.006f, 0.007f, 0.009f)));
    int white = it.finish(moulded(Vec3(0.45f), 0.4f, 0.3f, 1013)),
        red = it.finish(moulded({0.35f, 0.02f, 0.02f}, 0.5f, 0.3f, 1014));
    it.add(block({0, 41.4f, 0}, {130, 2.6f, 45}, 0.5f), flat);
    it.add(block({0, 9, 0}, {128, 2.4f, 43}, 0.3f), flat);
    for (float x : {-63.5f, -22.0f, 22.0f, 63.5f}) it.add(block({x, 25, -0.5f}, {2.2f, 31, 42}), flat);
    it.add(pane({0, 25, -20}, {126, 32}), flat, 0.4f);
    for (float side : {-1.0f, 1.0f}) {
        it.add(block({side * 43, 25, 20.6f}, {38.5f, 29.5f, 1.8f}, 0.4f), flat);
        it.add(block({side * 27, 25, 22}, {1.4f, 8, 1.2f}, 0.4f), black);
    }
    it.add(block({0, 14, 2}, {36, 6, 28}, 0.8f), black);  // player, and some boxes above it
    for (int i = 0; i < 9; ++i)
        it.add(block({-16 + 1.9f * float(i), 27.5f, 4}, {1.6f, 16.5f, 13}),
               i % 3 == 0   ? white
               : i % 3 == 1 ? red
                            : black,
               0.7f);
    it.copies(corners(58, 17, 0), turned_up({{0, 1.8f}, {8, 2.6f}}, 8), flat);
    // The case front is at z 2.5 and the cutter begins at z 2, which sinks the screen's opening by
    // 0.5. The opening sits 0.8 above the case's centre, leaving a border of 3.05 below and 1.45
    // above. The pane repeats the cutter's centre, width and height, so change them together.
    it.add(cut(block({0, 80, 0}, {119, 70, 5}, 1), block({0, 80.8f, 3}, {115.5f, 65.5f, 2})), black);
    it.add(pane({0, 80.8f, 2}, {115.5f, 65.5f}), screen);
    it.add(block({0, 72, -4}, {70, 38, 6}, 2), black, 0.7f);
    for (float side : {-1.0f, 1.0f})
        it.add(beam({side * 34, 46, 0}, {side * 42, 42.8f, 11}, 3, 1, {0, 0, 1})
                   .add(beam({side * 34, 46, 0}, {side * 42, 42.8f, -11}, 3, 1, {0, 0, 1})),
               black);
    return it.text_file();
}
const Asset television(furniture("Television_01"), make_television);

std::vector<Bytes> make_bed() {
    Thing it("old_bed_frame", {1.5f, 1, 2.05f});
    int flat = it.finish(walnut(kX, 1021, 0.45f)), up = it.finish(walnut(kY, 1022, 0.45f)),
        deep = it.finish(walnut({0, 0, 1}, 1023, 0.45f)), slat = it.finish(pine(kX, 1024));
    Solid knob = turned_up({{0, 2.4f}, {8, 3.6f}, {10, 2.6f}, {12, 3.6f}}, 10);
    // The profile is pairs of height and radius. Lower beads have fixed heights and upper ones
    // count down from the top, so one shape serves both 100 and 62. Heights must keep rising: high
    // - 12 has to stay above 44, and the shorter post gives 50.
    auto post = [&](float x, float z, float high) {
        it.add(turned_up({{0, 2.6f},
                          {12, 3.6f},
                          {14, 2.7f},
                          {16, 3.7f},
                          {40, 3.7f},
                          {42, 2.8f},
                          {44, 3.6f},
                          {high - 12, 3.4f},
                          {high - 10, 2.2f},
                          {high - 7, 3.2f},
                          {high - 2, 2.2f},
                          {high, 0}},
                         10, {x, 0, z}),
               up);
    };
    for (float x : {-71.3f, 71.3f}) post(x, -98.8f, 100), post(x, 98.8f, 62);
    for (float x : {-71.5f, 71.5f}) it.add(board({x, 28, 0}, {2.8f, 17, 196}, 3, 0.1f), deep);
    // The ends: a rail, spindles, a curved board on top.
    auto end = [&](float z, float top) {
        it.add(block({0, 34, z}, {138, 9, 2.6f}, 0.6f), flat);
        it.add(extrude(outline({{-70, top - 16, 1},
                                {70, top - 16, 1},
                                {70, top - 8, 2},
                                {34, top - 4, 20},
                                {0, top + 1, 26},
                                {-34, top - 4, 20},
                                {-70, top - 8, 2}}),
                       -1.4f, 1.4f, 0.6f)
                   .moved({0, 0, z}),
               flat);
        // Spindles start at 38, inside the rail that ends at 38.5, and stop 1 inside the board
        // above. Their thickest point lies 8 below the middle: 58 for a top of 94, 40 for one of
        // 58. At a top of 54 it would fall to 38, the spindle's own foot.
        it.copies(row({-56, 0, z}, {56, 0, z}, 8),
                  turned_up({{38, 1.2f}, {(38 + top) / 2 - 8, 1.8f}, {top - 15, 1.1f}}, 6), up);
    };
    end(-98.8f, 94), end(98.8f, 58);
    for (int i = 0; i < 13; ++i)
        it.add(board({0, 29, -90 + 15.0f * float(i)}, {140, 2, 8}, uint32_t(i + 5)), slat, 0.7f);
    return it.text_file();
}
const Asset bed(furniture("old_bed_frame"), make_bed);

std::vector<Bytes> make_drawers() {
    Thing it("drawer_cabinet", {1.1f, 0.85f, 0.5f});
    int flat = it.finish(walnut(kX, 1031)), up = it.finish(walnut(kY, 1032)),
        brass = it.finish(metal({0.42f, 0.3f, 0.13f}, 0.4f));
    it.add(block({0, 83.4f, 0}, {110, 3.2f, 50}, 0.9f), flat);
    it.add(block({0, 45, -0.8f}, {104, 74, 46}, 0.6f), up);
    it.add(block({0, 7, 0}, {106, 7, 48}, 1.2f), flat);
    it.copies(corners(47, 19, 0), block({0, 2.4f, 0}, {8, 4.8f, 8}, 1), flat);
    // Handles sit at 0.28 of the width from the front's middle: 28 on a front 100 wide, 13.72 on
    // one of 49. The pipe's ends at z 23.4 lie behind the front's face at 23.8, so no gap shows
    // where they meet the wood.
    auto drawer = [&](float x, float y, float wide, float high) {
        it.add(block({x, y, 22.8f}, {wide, high, 2}, 0.7f), flat);
        for (float side : {-0.28f, 0.28f}) {
            float u = x + side * wide;
            it.add(bent_pipe({{u - 4, y, 23.4f}, {u - 4, y - 1, 25}, {u + 4, y - 1, 25}, {u + 4, y, 23.4f}},
                             0.45f, 1, 5),
                   brass);
            it.add(block({u, y + 0.4f, 23.9f}, {10, 2.6f, 0.4f}), brass);
        }
    };
    drawer(-25.5f, 74, 49, 13), drawer(25.5f, 74, 49, 13);
    for (float y : {57.0f, 38.5f, 20.0f}) drawer(0, y, 100, 17);
    return it.text_file();
}
const Asset drawers(furniture("drawer_cabinet"), make_drawers);

std::vector<Bytes> make_round_table() {
    Thing it("round_wooden_table_01", {1.1f, 0.76f, 1.1f});
    int flat = it.finish(walnut(kX, 1041, 0.5f)), up = it.finish(walnut(kY, 1042, 0.5f));
    // The first turning climbs the rim from 72 to 76 and ends at radius 0, which closes the top
    // but leaves the underside open. The second closes it with a flat disc reaching the same
    // radius of 50, so the two edges must stay equal.
    it.add(turned_up({{72, 50}, {72.6f, 54}, {74, 55}, {75.5f, 54.6f}, {76, 54}, {76, 0}}, 32)
               .add(turned_up({{72, 0}, {72, 50}}, 32)),
           flat);
    it.add(turned_up({{66, 34}, {72, 34}}, 24), flat, 0.6f);
    it.add(turned_up({{16, 5},
                      {20, 7},
                      {26, 7.6f},
                      {30, 5},
                      {33, 6.4f},
                      {36, 4.6f},
                      {56, 5.6f},
                      {60, 8},
                      {66, 9},
                      {66, 0}},
                     16),
           up);
    it.copies({at({}, 45), at({}, 135), at({}, 225), at({}, 315)},
              sweep(rounded_rect({}, {6, 5}, 1, 90),
                    curve({{0, 22, 3}, {0, 19, 18}, {0, 8, 32}, {0, 2.6f, 43}}, 3), {1, 0, 0}),
              up);
    return it.text_file();
}
const Asset round_table(furniture("round_wooden_table_01"), make_round_table);

// Books between two ends of a board, some leaning.
void books(Thing& it, const std::vector<int>& covers, float x0, float x1, float y, float z, float depth,
           uint32_t seed) {
    // x is the left edge of the next book. Stopping 5 short of x1 leaves about the thickness of
    // the thickest book, 5.2, so an upright one overshoots by 0.2 at most.
    float x = x0;
    for (int i = 0; x < x1 - 5; ++i) {
        // Hashing the book's index with a separate k gives every property its own draw, whatever
        // the order of the calls. A new property needs an unused k; 1 to 6 are taken.
        auto by = [&](int k) { return unit(cell_bits(i, k, 0, seed)); };
        float thick = 2 + 3.2f * by(1), high = 19 + 9 * by(2), deep = depth * (0.7f + 0.25f * by(3)),
              lean = by(4) > 0.88f ? 9.0f : 0.0f;
        if (by(5) > 0.93f) {
            x += 8;
            continue;
        }
        Solid book = block({thick / 2, high / 2, 0}, {thick, high, deep}, 0);
        // The book turns about its lower left edge and its top swings left by sin 9°, about 0.16
        // of its height. x moves on by that much first, or the top would cut into the book before;
        // a height of 25 needs 4.
        if (lean > 0) book = book.turned({0, 0, 1}, lean), x += high * 0.16f;
        // z is the line of the spines and depth is taken backwards from it, so books of different
        // depth align in front. The 0.999 keeps the index in range if by(6) reaches 1: with six
        // covers 5.994 becomes 5. covers must not be empty.
        it.add(book.moved({x, y, z - deep / 2}), covers[size_t(by(6) * 0.999f * float(covers.size()))], 0.8f);
        x += thick + 0.15f;
    }
}

std::vector<Bytes> make_bookshelf() {
    Thing it("Shelf_01", {1, 1.9f, 0.35f});
    int flat = it.finish(pine(kX, 1051)), up = it.finish(pine(kY, 1052));
    std::vector<int> covers;
    // The red value also makes the seed: 0.2 gives 180 and 0.4 gives 360. A new cover with a red
    // already in the list would repeat a seed.
    for (Vec3 c : {Vec3(0.2f, 0.03f, 0.025f), Vec3(0.03f, 0.06f, 0.13f), Vec3(0.05f, 0.1f, 0.05f),
                   Vec3(0.4f, 0.33f, 0.2f), Vec3(0.08f, 0.05f, 0.035f), Vec3(0.36f, 0.2f, 0.04f)})
        covers.push_back(it.finish(marked(moulded(c, 0.6f, 0.6f, uint32_t(c.x * 900)),
                                          moulded({0.45f, 0.36f, 0.18f}, 0.4f), [](const Spot& s) {
                                              // Bands across the spines. Position is in metres, so
                                              // the factor 28 puts one about every 3.6 cm, some 5
                                              // mm wide. Heights are those of the whole shelf, not
                                              // of one book, so the bands line up between
                                              // neighbours.
                                              float y = s.position.y * 28;
                                              return s.normal.z > 0.7f && std::abs(y - std::round(y)) < 0.07f
                                                         ? 0.7f
                                                         : 0.0f;
                                          })));
    for (float x : {-48.9f, 48.9f}) it.add(board({x, 95, 0}, {2.2f, 190, 35}, 3, 0.05f), up);
    // Upper faces lie 1.1 above these centres, at 8.1, 44.4, 80.7, 117 and 153.3 for the lower
    // five. The books and the pot below stand on those heights as plain numbers, so a new spacing
    // has to be carried over to them by hand.
    for (int i = 0; i < 6; ++i)
        it.add(board({0, 7 + 36.3f * float(i), 0.2f}, {95.6f, 2.2f, 33.5f}, uint32_t(i + 4), 0.05f), flat);
    it.add(pane({0, 96, -16.6f}, {96, 186}), up, 0.5f);
    it.add(pane({0, 95, -17.4f}, {99, 190}, {0, 0, -1}), up, 0.3f);
    books(it, covers, -47, 30, 8.2f, 14, 24, 1053);
    books(it, covers, -20, 47, 44.5f, 14, 24, 1054);
    books(it, covers, -47, 12, 80.8f, 14, 24, 1055);
    books(it, covers, -47, 47, 117, 14, 24, 1056);
    it.add(turned_up({{153.3f, 5}, {158, 8}, {165, 8}, {170, 4}, {173, 4.6f}, {173, 0}}, 14, {-24, 0, 0}),
           it.finish(clay()), 0.8f);
    for (int i = 0; i < 4; ++i)
        it.add(block({16, 154.7f + 3.1f * float(i), 1}, {24 - 2.0f * float(i), 3, 19}), covers[size_t(i)],
               0.8f);
    return it.text_file();
}
const Asset bookshelf(furniture("Shelf_01"), make_bookshelf);

std::vector<Bytes> make_ceiling_lamp() {
    Thing it("modern_ceiling_lamp_01", {0.5f, 0.35f, 0.5f});
    int shade = it.finish(moulded({0.035f, 0.045f, 0.05f}, 0.4f, 0.3f, 1061)),
        black = it.finish(moulded(Vec3(0.02f), 0.5f));
    // Both are rings, thin and open below, or a lid would lie over the bulb.
    it.add(turned_up({{0, 25},
                      {3, 24.4f},
                      {8, 21.5f},
                      {12, 16},
                      {15, 8},
                      {16.5f, 4},
                      {20, 3},
                      {20.5f, 0},
                      {14.8f, 0},
                      {14.6f, 8},
                      {11.6f, 15.8f},
                      {7.7f, 21.1f},
                      {2.8f, 24},
                      {0, 24.7f},
                      {0, 25}},
                     28),
           shade);
    it.plain(turned_up({{14.6f, 0},
                        {14.4f, 8},
                        {11.4f, 15.6f},
                        {7.6f, 20.8f},
                        {2.8f, 23.7f},
                        {0.1f, 24.4f},
                        {0.1f, 24.5f},
                        {2.8f, 23.8f},
                        {7.6f, 20.9f},
                        {11.5f, 15.6f},
                        {14.5f, 8},
                        {14.7f, 0},
                        {14.6f, 0}},
                       28),
             plain_material("dentro", {0.62f, 0.57f, 0.46f}, 0.35f));
    it.add(rod({0, 11, 0}, {0, 15, 0}, 1.6f, 10), black);
    it.add(rod({0, 20, 0}, {0, 34, 0}, 0.4f, 6), black);
    it.add(turned_up({{33, 5.5f}, {34, 6}, {35, 6}, {35, 0}}, 14).add(turned_up({{33, 0}, {33, 5.5f}}, 14)),
           black);
    it.plain(ball({0, 7.5f, 0}, {4, 5, 4}, 12), plain_material("lampada", {0.85f, 0.78f, 0.6f}, 0.3f));
    it.image = 512;
    return it.text_file();
}
const Asset ceiling_lamp(furniture("modern_ceiling_lamp_01"), make_ceiling_lamp);

Bytes make_sideboard() {
    Thing it("comoda_nova", {1.2f, 0.8f, 0.45f});
    int white = it.finish(aged(moulded({0.55f, 0.54f, 0.5f}, 0.35f, 0.4f, 1071), kIndoors)),
        oak = it.finish(pine(kX, 1072)), black = it.finish(moulded(Vec3(0.02f), 0.45f));
    it.add(block({0, 78.4f, 0}, {120, 3.2f, 45}, 0.4f), oak);
    it.add(block({0, 46, -0.8f}, {117, 62, 42}, 0.3f), white);
    for (int i = 0; i < 3; ++i) {
        float x = -38.6f + 38.6f * float(i);
        it.add(block({x, 46, 20.8f}, {37.8f, 60, 1.8f}, 0.35f), i == 1 ? oak : white);
        // The left door has its handle 16 to the right of its middle and the other two 16 to the
        // left, which gives x -22.6, -16 and 22.6.
        it.add(block({x + (i == 0 ? 16 : -16.0f), 60, 22}, {1.2f, 16, 1}, 0.3f), black);
    }
    it.copies(corners(52, 17, 0), beam({0, 16, 0}, {3, 0, 3}, 3.4f, 3.4f), oak);
    return it.file();
}
const Asset sideboard(prop("sf/comoda_nova"), make_sideboard);

Bytes make_rug() {
    Thing it("tapete_persa", {2, 0.056f, 3});
    // A field with a medallion, and borders within borders; pile and thread make it uneven.
    Finish wool = [](const Spot& s) {
        Vec2 p(s.position.x, s.position.z), q = glm::abs(p);
        constexpr Vec3 red{0.2f, 0.022f, 0.02f}, blue{0.022f, 0.032f, 0.075f}, cream{0.42f, 0.33f, 0.2f},
            gold{0.33f, 0.19f, 0.055f};
        // Distance to the nearest edge. 1 and 1.45 are half of the body's 200 by 290, in metres,
        // so a new size must be entered in both places.
        float rim = std::min(1.0f - q.x, 1.45f - q.y);
        auto cell = [](float x) { return std::abs(x - std::floor(x) - 0.5f); };
        Vec3 c;
        if (rim < 0.05f)
            c = blue;
        else if (rim < 0.07f)
            c = cream;
        else if (rim < 0.25f) {  // flowers in a row
            bool side = 1.0f - q.x < 1.45f - q.y;
            // t runs along whichever edge is nearer, 6.2 flowers to the metre, and u goes from -1
            // to 1 across the band, whose middle is at 0.16. d is the distance from a flower's
            // heart, and its rings pick the colour.
            float t = (side ? p.y : p.x) * 6.2f, u = (rim - 0.16f) / 0.09f;
            float d = glm::length(Vec2(cell(t) * 2, u * 0.9f));
            c = d < 0.3f ? cream : d < 0.55f ? red : d < 0.68f ? gold : blue;
        } else if (rim < 0.27f)
            c = cream;
        else if (rim < 0.31f)
            c = cell((p.x + p.y) * 16) < 0.25f ? gold : blue;
        else {
            // m reaches 1 on a diamond 0.5 out in x and 0.85 in z. The cosine of eight times the
            // angle moves the limit v between 0.85 and 0.95, which gives the medallion eight
            // lobes; fixed shares of v nest the colours.
            float m = q.x / 0.5f + q.y / 0.85f,
                  star = float(exact::cos(exact::atan2(double(q.y * 0.6f), double(q.x)) * 8)) * 0.05f;
            float v = 0.9f + star;
            c = m < v * 0.28f   ? cream
                : m < v * 0.45f ? blue
                : m < v * 0.6f  ? gold
                : m < v * 0.93f ? blue
                : m < v         ? cream
                                : red;
            // 0.69 and 1.14 are the half sizes less the 0.31 of borders, so these quarter ovals
            // are centred on the field's corners. They paint over the medallion, and the small
            // flowers go over both.
            float corner = glm::length((Vec2(0.69f, 1.14f) - q) / Vec2(0.42f, 0.55f));
            if (corner < 1) c = corner > 0.93f ? cream : blue;
            Vec2 grid(cell(p.x * 7 + 0.5f), cell(p.y * 7));
            if (glm::length(grid) < 0.17f)
                c = lerp(c, glm::length(grid) < 0.08f ? cream : gold, 0.8f);
            else if (std::abs(grid.x - grid.y) < 0.025f && glm::length(grid) < 0.42f)
                c = lerp(c, gold, 0.5f);
        }
        float worn = layers(s.position * 1.7f, 3, 1081), thread = lumps({p.x * 260, 0, p.y * 260}, 1082);
        Paint out;
        out.color =
            lerp(c, Vec3(0.2f, 0.15f, 0.1f), smoothstep(0.5f, 0.8f, worn) * 0.4f) * (0.7f + 0.5f * thread);
        out.roughness = 0.95f;
        out.height = (thread - 0.5f) * 0.002f;
        return out;
    };
    int pile = it.finish(wool), fringe = it.finish(cloth({0.42f, 0.36f, 0.25f}, 0.2f, 1083));
    // One corner and the middle lie in waves.
    Solid body = divided(block({0, 0.9f, 0}, {200, 1.8f, 290}), 34).shaped([](Vec3 p) {
        float wave = 4.1f * smoothstep(60.0f, 0.0f, glm::length(Vec2(p.x - 96, p.z - 138))) +
                     1.3f * smoothstep(16.0f, 0.0f, std::abs(p.z + 60 + p.x * 0.3f));
        return p + Vec3(0, wave, 0);
    });
    it.add(body, pile);
    for (float z : {-147.5f, 147.5f}) it.add(block({0, 0.3f, z}, {198, 0.6f, 5}), fringe, 0.5f);
    return it.file();
}
const Asset rug(prop("sf/tapete_persa"), make_rug);

Bytes make_toys() {
    Thing it("brinquedos", {0.8f, 0.35f, 0.7f});
    const Vec3 colors[] = {
        {0.5f, 0.03f, 0.025f}, {0.03f, 0.12f, 0.42f}, {0.62f, 0.4f, 0.02f}, {0.04f, 0.24f, 0.06f}};
    int paint[4];
    for (int i = 0; i < 4; ++i)
        paint[i] = it.finish(timber({.along = kX, .varnish = 0.5f, .paint = colors[i], .paint_left = 0.95f},
                                    uint32_t(1091 + i)));
    for (int i = 0; i < 15; ++i) {
        auto by = [&](int k) { return unit(cell_bits(i, k, 0, 1095)); };
        float side = 5 + 2 * by(1);
        // 2.4 radians is about 137.5 degrees, so successive blocks land in widely different
        // directions and don't line up. Their distance from the middle is 12 to 38.
        float a = i * 2.4f, out = 12 + 26 * by(2);
        Vec3 p{float(exact::cos(a)) * out + (i < 4 ? -18 : 0), side / 2, float(exact::sin(a)) * out};
        if (i % 5 == 0) p.y += side;
        it.add(block({}, Vec3(side), 0.5f).turned(kY, by(3) * 90).moved(p), paint[i % 4], 0.8f);
    }
    // A ball in two colours and a sitting bear.
    int ball_skin = it.finish(
        marked(moulded(colors[0], 0.35f, 0.6f), moulded({0.6f, 0.58f, 0.5f}, 0.35f, 0.6f),
               [](const Spot& s) { return std::abs(s.position.y - 0.11f) < 0.022f ? 1.0f : 0.0f; }));
    it.add(ball({26, 11, -12}, Vec3(11), 20), ball_skin);
    int fur = it.finish(aged(cloth({0.2f, 0.105f, 0.04f}, 1.2f, 1096), kIndoors)),
        muzzle = it.finish(cloth({0.4f, 0.27f, 0.14f}, 0.5f, 1097)),
        eye = it.finish(moulded(Vec3(0.01f), 0.15f));
    // Built upright around the origin. Fur, muzzle and face need different finishes and are added
    // apart, so they all go through the same seat transform; moving one without the others would
    // pull the face off the head.
    Solid bear = ball({0, 11, 0}, {8, 10, 7}, 14);
    bear.add(ball({0, 26, 1}, {7, 6.6f, 6.4f}, 14));
    for (float s : {-1.0f, 1.0f}) {
        bear.add(ball({s * 5.4f, 32, 0}, {2.5f, 2.5f, 1.3f}, 8));
        bear.add(ball({s * 9, 15, 4}, {3, 7, 3}, 10).turned({0, 0, 1}, s * 24, {s * 9, 15, 4}));
        bear.add(ball({s * 5.6f, 3.4f, 9}, {3.4f, 3.4f, 7}, 10));
    }
    Transform seat = at({-16, 0, 4}, 24);
    it.add(bear.placed(seat), fur);
    it.add(ball({0, 24.4f, 6.6f}, {3, 2.4f, 2.4f}, 10).placed(seat), muzzle);
    Solid face = ball({0, 25.6f, 9}, {1.1f, 0.8f, 0.7f}, 8);
    for (float s : {-1.0f, 1.0f}) face.add(ball({s * 2.6f, 28, 6.8f}, Vec3(0.8f), 8));
    it.add(face.placed(seat), eye);
    it.image = 512;
    it.crease = 60;
    return it.file();
}
const Asset toys(prop("sf/brinquedos"), make_toys);

}  // namespace
}  // namespace standin
