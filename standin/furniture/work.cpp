// Kitchens, offices and stores.
#include "standin/kit/grain.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Light wear shared by pieces in every maker here but the whiteboard, so a change shifts them
// together. The stove's enamel and plates and the kitchen worktop pass their own values instead.
const Age kIndoors{.dirt = 0.4f, .splash = 0.15f, .streaks = 0.05f};
constexpr Vec3 kX{1, 0, 0}, kY{0, 1, 0};

// The Thing takes its size in metres while the shapes are in centimetres: 0.6 matches a body 60
// wide. Heights count up from the floor at y 0 and fronts face +z. finish returns the number that
// add needs, so finishes come before shapes.
std::vector<Bytes> make_stove() {
    Thing it("electric_stove", {0.6f, 0.9f, 0.6f});
    int enamel = it.finish(
        aged(coated({.color = {0.56f, 0.55f, 0.5f}, .gloss = 0.8f, .rust = 0.2f, .chips = 0.35f}, 1101),
             {.dirt = 0.55f, .splash = 0.3f, .streaks = 0.25f}));
    int black = it.finish(aged(moulded(Vec3(0.015f), 0.35f, 0.6f, 1102), kIndoors)),
        glass = it.finish(dark_glass(0.35f)), steel = it.finish(metal(Vec3(0.45f), 0.3f));
    int plate = it.finish(aged(metal(Vec3(0.07f), 0.6f, 0.5f, 1103), {.dirt = 0.7f}));
    it.add(block({0, 44, -1}, {60, 82, 57}, 0.8f), enamel);
    it.add(block({0, 1.5f, -2}, {55, 3, 50}, 0), black);
    it.add(block({0, 85.6f, -1}, {60, 1.8f, 58}, 0.5f), enamel);
    for (float x : {-14.0f, 14.0f})
        for (float z : {-13.0f, 12.0f}) {
            // Plates on one diagonal are large. At (-14, -13) and (14, 12) the product is positive
            // and r is 10.5; at the other two corners it is negative and r is 8.2.
            float r = x * z > 0 ? 10.5f : 8.2f;
            // Profile points are height, then radius. The skirt starts at 86, inside the hob whose
            // top is 86.5, so no gap shows, and the last radius of 0 closes the plate.
            it.add(
                turned_up(
                    {{86, r + 1}, {87, r + 0.6f}, {87, r}, {88.4f, r}, {88.7f, r - 1}, {88.1f, 2}, {88, 0}},
                    20, {x, 0, z}),
                plate, 1.2f);
        }
    it.add(block({0, 88, -28.5f}, {60, 4, 3}, 0.5f), enamel);
    it.add(block({0, 76, 28}, {58, 11, 2.4f}, 0.7f), black);
    for (int i = 0; i < 5; ++i) {
        float x = -22 + 11.0f * float(i);
        // lathe builds along x, so the knob is turned to point along +z and only then moved;
        // moving first would swing its position too. Its base at z 29 lies inside the panel face
        // at 29.2.
        it.add(
            lathe({{0, 2.5f}, {2.2f, 2.1f}, {2.6f, 1.6f}, {2.6f, 0}}, 12).turned(kY, -90).moved({x, 76, 29}),
            steel, 1.4f);
    }
    // The cutter starts at z 29.4 and runs out past the door's face at 30.1, which leaves a recess
    // 0.7 deep instead of a hole.
    it.add(cut(block({0, 44, 28.5f}, {57, 50, 3.2f}, 0.8f),
               extrude(rounded_rect({0, 43}, {40, 27}, 2.5f, 45), 29.4f, 40)),
           enamel);
    // The glass is 0.4 larger than the recess in width and height, so its edges are buried. Its
    // front at 29.5 clears the recess floor by 0.1, so the two faces do not coincide.
    it.add(extrude(rounded_rect({0, 43}, {40.4f, 27.4f}, 2.5f, 45), 28.6f, 29.5f), glass);
    it.add(bent_pipe({{-24, 64, 29.5f}, {-24, 64, 33}, {24, 64, 33}, {24, 64, 29.5f}}, 1, 2, 7), steel);
    it.add(block({0, 10, 28.3f}, {57, 14, 2.4f}, 0.7f), enamel);
    return it.text_file();
}
// The maker is handed over as a function, not called here. Names from furniture() go with makers
// returning text_file(), a list of buffers; names from prop() go with makers returning file(), a
// single one.
const Asset stove(furniture("electric_stove"), make_stove);

std::vector<Bytes> make_steel_desk() {
    Thing it("metal_office_desk", {1.5f, 0.76f, 0.75f});
    int paint = it.finish(aged(coated({.color = {0.15f, 0.175f, 0.165f},
                                       .gloss = 0.45f,
                                       .rust = 0.2f,
                                       .chips = 0.6f,
                                       .below = Vec3(0.3f)},
                                      1111),
                               kIndoors));
    int top = it.finish(aged(moulded({0.2f, 0.185f, 0.15f}, 0.5f, 0.9f, 1112), kIndoors)),
        steel = it.finish(metal(Vec3(0.42f), 0.35f));
    it.add(block({0, 74.3f, 0}, {150, 3.4f, 75}, 0.8f), top);
    // One sits on the +z side: drawers open toward it, a sheet closes the far side.
    auto pedestal = [&](float x, std::vector<float> highs) {
        it.add(block({x, 39, 0}, {40, 67, 66}, 0.5f), paint);
        float y = 71;
        // Drawers stack downward from y 71, each taking its height off y. Fronts are 1 lower than
        // their share to leave a gap: a first drawer of 13 is centred at 64.5 and spans 58.5 to
        // 70.5.
        for (float high : highs) {
            it.add(block({x, y - high / 2, 33.6f}, {38, high - 1, 1.8f}, 0.5f), paint);
            it.add(block({x, y - high / 2 + 1, 35.2f}, {12, 2, 1.6f}, 0.5f), steel);
            y -= high;
        }
    };
    // Both lists add up to 64, so either stack ends at y 7, above the pedestal's bottom at 5.5.
    // Keep that sum when changing heights.
    pedestal(-52, {13, 13, 38}), pedestal(52, {21, 21, 22});
    it.add(block({0, 51, -30}, {66, 42, 1.4f}), paint);
    it.add(block({0, 68.5f, 12}, {64, 8, 46}, 0.5f), paint);
    it.add(block({0, 68.5f, 35.4f}, {12, 2, 1.4f}, 0.4f), steel);
    for (float x : {-66.0f, -38.0f, 38.0f, 66.0f})
        for (float z : {-28.0f, 28.0f}) it.add(block({x, 2.8f, z}, {4, 5.6f, 4}), steel, 0.6f);
    return it.text_file();
}
const Asset steel_desk(furniture("metal_office_desk"), make_steel_desk);

struct Goods {
    int carton, tape, blue, red, green, tin;
};
Goods goods(Thing& it, uint32_t seed) {
    // Six seeds are used, seed to seed + 5, so 1122 takes up to 1127 and other finishes should
    // stay outside. Braces evaluate left to right, which fixes the order of registration; the
    // entries must follow the field order of Goods.
    return {it.finish(aged(carton(seed), kIndoors)),
            it.finish(moulded({0.4f, 0.33f, 0.2f}, 0.5f, 0.5f, seed + 1)),
            it.finish(moulded({0.03f, 0.09f, 0.2f}, 0.45f, 0.7f, seed + 2)),
            it.finish(moulded({0.3f, 0.03f, 0.02f}, 0.45f, 0.7f, seed + 3)),
            it.finish(moulded({0.05f, 0.12f, 0.06f}, 0.5f, 0.7f, seed + 4)),
            it.finish(metal(Vec3(0.36f), 0.4f, 0.4f, seed + 5))};
}

// Cartons, tubs and tins on a board from x0 to x1 with so much room above.
void stock(Thing& it, const Goods& g, float x0, float x1, float y, float room, float depth, uint32_t seed) {
    float x = x0;
    // Twelve is only a ceiling. The narrowest item takes 14 plus a gap of 2, so even the longest
    // board stocked here, 116, is full after seven at most.
    for (int i = 0; i < 12; ++i) {
        // A draw depends on the item, the slot k and the seed alone, so the same call stocks a
        // board the same way each time. Give a new trait its own k, or it will vary in step with
        // another.
        auto by = [&](int k) { return unit(cell_bits(i, k, 0, seed)); };
        // With draws from 0 to 1, items are 14 to 36 wide and fill 45 to 90 percent of the room: a
        // room of 36 gives heights of 16.2 to 32.4.
        float wide = 14 + 22 * by(1), high = room * (0.45f + 0.45f * by(2)),
              deep = depth * (0.6f + 0.3f * by(3));
        // The first item that does not fit ends the row; no narrower one is tried, so the right
        // end may stay bare.
        if (x + wide > x1) break;
        Vec3 foot{x + wide / 2, y, (by(4) - 0.5f) * 4};
        float kind = by(5);
        if (kind < 0.55f) {
            // Built round the origin so that the turn, up to 5 degrees either way, spins the
            // carton in place. The move then lifts it by half its height to stand on the board.
            it.add(block({}, {wide - 1, high, deep}, 0.3f)
                       .turned(kY, by(6) * 10 - 5)
                       .moved(foot + Vec3(0, high / 2, 0)),
                   g.carton);
            // Draw 6 is used again on purpose, so the tape turns with its carton. Being 0.3
            // longer, it stands 0.15 proud at both ends.
            it.add(
                block({}, {5, 0.3f, deep + 0.3f}).turned(kY, by(6) * 10 - 5).moved(foot + Vec3(0, high, 0)),
                g.tape, 0.6f);
        } else if (kind < 0.8f) {
            int color = by(7) < 0.4f ? g.blue : by(7) < 0.7f ? g.red : g.green;
            // The tub is 0.6 of high. The cutter spans 0.15 to 0.85 of high, so it leaves a floor
            // and breaks out through the top; being 2.5 narrower, it leaves walls of 1.25.
            it.add(cut(block(foot + Vec3(0, high * 0.3f, 0), {wide, high * 0.6f, deep}, 1),
                       block(foot + Vec3(0, high * 0.5f, 0), {wide - 2.5f, high * 0.7f, deep - 2.5f})),
                   color);
        } else {
            float r = std::min(wide, deep) * 0.33f;
            it.add(
                turned_up({{0, r}, {high * 0.7f, r}, {high * 0.72f, r * 0.94f}, {high * 0.72f, 0}}, 14, foot),
                by(7) < 0.5f ? g.tin : g.blue);
        }
        x += wide + 2 + 5 * by(8);
    }
}

std::vector<Bytes> make_steel_shelves() {
    Thing it("steel_frame_shelves_01", {1, 1.85f, 0.45f});
    int steel = it.finish(
        aged(coated({.color = {0.17f, 0.18f, 0.19f}, .gloss = 0.4f, .rust = 0.35f, .chips = 0.6f}, 1121),
             kIndoors));
    Goods g = goods(it, 1122);
    it.copies(corners(46.4f, 18.9f, 0), angle_iron({3.6f, 0, 3.6f}, {3.6f, 185, 3.6f}, 3.6f, 0.4f, 180),
              steel);
    // Centres of boards 0.8 thick. The stock calls below repeat the first four heights plus 0.4 to
    // reach the upper face, 12 becoming 12.4, so change both together.
    const float boards[] = {12, 55, 98, 141, 180};
    for (float y : boards) {
        it.add(block({0, y, 0}, {98, 0.8f, 43}), steel);
        for (float z : {-21.4f, 21.4f}) it.add(block({0, y - 1.3f, z}, {98, 3.2f, 0.6f}), steel);
    }
    for (float side : {-1.0f, 1.0f})
        it.add(beam({-48 * side, 14, -22}, {48 * side, 178, -22}, 2.6f, 0.4f, {0, 0, 1}), steel, 0.6f);
    stock(it, g, -44, 46, 12.4f, 36, 36, 5), stock(it, g, -44, 46, 55.4f, 36, 36, 6),
        stock(it, g, -44, 46, 98.4f, 36, 36, 8);
    stock(it, g, -20, 46, 141.4f, 30, 34, 9);
    return it.text_file();
}
const Asset steel_shelves(furniture("steel_frame_shelves_01"), make_steel_shelves);

Bytes make_store_rack() {
    Thing it("prateleira_metal", {1.3f, 1.9f, 0.45f});
    int post = it.finish(
        aged(coated({.color = {0.03f, 0.07f, 0.16f}, .gloss = 0.5f, .rust = 0.25f, .chips = 0.6f}, 1131),
             kIndoors));
    int bar = it.finish(
        aged(coated({.color = {0.5f, 0.17f, 0.02f}, .gloss = 0.5f, .rust = 0.25f, .chips = 0.6f}, 1132),
             kIndoors));
    int wood = it.finish(aged(timber({.grey = 0.1f}, 1133), kIndoors));
    Goods g = goods(it, 1134);
    it.copies(corners(62.5f, 20, 0), block({0, 95, 0}, {5, 190, 5}, 0.5f).add(block({0, 0.5f, 0}, {5, 1, 5})),
              post);
    // Here the number is the upper face: the wood is 1.6 thick and centred 0.8 lower, so the stock
    // calls take 10, 72 and 134 without an offset. The level at 187 has bars but no board.
    for (float y : {10.0f, 72.0f, 134.0f, 187.0f}) {
        for (float z : {-19.5f, 19.5f}) it.add(block({0, y - 3.4f, z}, {120, 6, 3.4f}, 0.5f), bar);
        if (y < 180) it.add(board({0, y - 0.8f, 0}, {124, 1.6f, 42}, uint32_t(y), 0.1f), wood);
    }
    for (float x : {-62.5f, 62.5f})
        for (int i = 0; i < 4; ++i)
            it.add(beam({x, 14 + 42.0f * float(i), i % 2 ? 18.0f : -18.0f},
                        {x, 54 + 42.0f * float(i), i % 2 ? -18.0f : 18.0f}, 2, 1, kX),
                   post, 0.6f);
    // The third level gets less room, 42, so its goods reach 134 + 37.8 = 171.8 at most and stay
    // below the top bars, which begin at 180.6.
    stock(it, g, -58, 58, 10, 50, 38, 3), stock(it, g, -58, 58, 72, 50, 38, 4),
        stock(it, g, -58, 58, 134, 42, 38, 12);
    return it.file();
}
const Asset rack(prop("sf/prateleira_metal"), make_store_rack);

Bytes make_kitchen() {
    Thing it("armario_cozinha", {1.8f, 2.05f, 0.62f});
    int front = it.finish(aged(moulded({0.5f, 0.5f, 0.44f}, 0.4f, 0.6f, 1141), kIndoors)),
        body = it.finish(aged(moulded({0.42f, 0.4f, 0.35f}, 0.5f, 0.5f, 1142), kIndoors));
    int top = it.finish(aged(stone({{0.2f, 0.19f, 0.18f}, {0.05f, 0.05f, 0.05f}, 0, 0.15f, 0}, 1143),
                             {.dirt = 0.3f, .splash = 0})),
        steel = it.finish(metal(Vec3(0.5f), 0.28f, 0.8f, 1144)), dark = it.finish(moulded(Vec3(0.03f), 0.5f));
    int tiles = it.finish(marked(
        moulded({0.5f, 0.52f, 0.5f}, 0.15f, 0.3f, 1145), moulded({0.2f, 0.18f, 0.15f}, 0.9f, 0.3f),
        [](const Spot& s) {
            // Dividing by 0.15 makes a tile one unit, so joints lie at whole numbers and the
            // nearer axis decides. Within 0.02, or 3 mm, it is joint: x 0.151 gives 1.007, a
            // joint; x 0.2 gives 1.33, tile unless y is near a line.
            Vec2 p = Vec2(s.position.x, s.position.y) / 0.15f;
            return std::min(std::abs(p.x - std::round(p.x)), std::abs(p.y - std::round(p.y))) < 0.02f ? 1.0f
                                                                                                      : 0.0f;
        }));
    it.add(block({0, 5, -2}, {178, 10, 52}), dark, 0.4f);
    it.add(block({0, 48, -1}, {180, 76, 56}), body, 0.6f);
    Solid counter =
        cut(block({0, 88, 0}, {180, 4, 62}, 0.5f),
            extrude(rounded_rect({34, 2}, {56, 36}, 6, 45), -10, 10).turned(kX, -90).moved({0, 88, 0}));
    it.add(counter, top);
    Solid sink = loft({{{7, 90.2f, 21}, {61, 90.2f, 21}, {61, 90.2f, -17}, {7, 90.2f, -17}},
                       {{10, 74, 18}, {58, 74, 18}, {58, 74, -14}, {10, 74, -14}}},
                      false);
    // Swapping two corners reverses the side a face is seen from. Do it before the bottom is
    // added, because that pane already faces up.
    for (Solid::Face& f : sink.faces) std::swap(f.b, f.c);  // seen from within
    // The bottom is 50 by 34 against a lower ring of 48 by 32, so it runs 1 past the walls and
    // hides the seam.
    it.add(sink.add(pane({34, 74, 2}, {50, 34}, kY)), steel);
    it.add(bent_pipe({{34, 90, -22}, {34, 116, -22}, {34, 118, -4}, {34, 110, 0}}, 1.3f, 7, 8)
               .add(rod({44, 90, -22}, {44, 96, -22}, 1.6f, 8))
               .add(rod({24, 90, -22}, {24, 96, -22}, 1.6f, 8)),
           steel);
    for (int i = 0; i < 4; ++i) {
        float x = -67.5f + 45.0f * float(i);
        if (i == 0) {
            // Three drawers at a pitch of 25 fill 11.7 to 85.3, the same span as the doors of the
            // other bays, so their edges line up.
            for (int k = 0; k < 3; ++k) {
                it.add(block({x, 73.5f - 25.0f * float(k), 28}, {43.6f, 23.6f, 2}, 0.4f), front);
                it.add(bent_pipe({{x - 7, 78 - 25.0f * float(k), 29},
                                  {x - 7, 78 - 25.0f * float(k), 31},
                                  {x + 7, 78 - 25.0f * float(k), 31},
                                  {x + 7, 78 - 25.0f * float(k), 29}},
                                 0.5f, 1, 5),
                       steel);
            }
        } else {
            it.add(block({x, 48.5f, 28}, {43.6f, 73.6f, 2}, 0.4f), front);
            // Odd bays carry the handle on the right, even ones on the left. Bays 1 and 2 get
            // theirs at -5.5 and 5.5 and so read as a pair of doors.
            float h = x + (i % 2 ? 17 : -17.0f);
            it.add(bent_pipe({{h, 62, 29}, {h, 62, 31}, {h, 76, 31}, {h, 76, 29}}, 0.5f, 1, 5), steel);
        }
    }
    it.add(pane({0, 117, -30.6f}, {180, 56}), tiles, 0.8f);
    it.add(pane({0, 102, -31}, {180, 204}, {0, 0, -1}), body, 0.2f);
    it.add(block({0, 175, -14}, {180, 60, 34}, 0.4f), body, 0.7f);
    for (int i = 0; i < 4; ++i) {
        float x = -67.5f + 45.0f * float(i), h = x + (i % 2 ? 17 : -17.0f);
        it.add(block({x, 175, 4}, {43.6f, 58.6f, 2}, 0.4f), front);
        it.add(bent_pipe({{h, 150, 5}, {h, 150, 7}, {h, 164, 7}, {h, 164, 5}}, 0.5f, 1, 5), steel);
    }
    it.add(turned_up({{90, 8}, {102, 9.4f}, {103, 9.4f}, {103, 8}, {103, 0}}, 16, {-40, 0, -8})
               .add(rod({-50, 99, -8}, {-57, 100, -8}, 1, 6)),
           steel);
    return it.file();
}
const Asset kitchen(prop("sf/armario_cozinha"), make_kitchen);

Bytes make_office_desk() {
    Thing it("mesa_office", {1.5f, 1.15f, 0.75f});
    int wood = it.finish(
            aged(timber({{0.4f, 0.27f, 0.15f}, {0.28f, 0.175f, 0.09f}, kX, 0, 0.4f}, 1151), kIndoors)),
        white = it.finish(aged(coated({.color = Vec3(0.5f), .gloss = 0.6f, .rust = 0}, 1152), kIndoors));
    int black = it.finish(aged(moulded(Vec3(0.018f), 0.45f, 0.5f, 1153), kIndoors)),
        paper = it.finish(moulded(Vec3(0.55f), 0.85f, 0.2f));
    // The picture is placed by position in the whole piece, in metres, not relative to the screen.
    // If the monitor moves, these numbers must move with it.
    Finish windows = marked(
        dark_glass(0.1f, {0.02f, 0.035f, 0.06f}), moulded({0.3f, 0.33f, 0.36f}, 0.2f, 0), [](const Spot& s) {
            Vec2 p(s.position.x, s.position.y);
            bool window = p.x > -0.2f && p.x < 0.08f && p.y > 0.8f && p.y < 0.97f;
            float line = p.y * 70 - std::floor(p.y * 70);
            // How strongly the lighter finish shows: 0.9 in the top strip, 0.35 in marks, 0.75
            // elsewhere in the window, 0 outside. Rows are 1/70 high and marks fall only in their
            // upper half: y 0.91 gives 63.7, so line is 0.7 and a mark is possible. Rounding y
            // down keeps marks even across a row.
            return window
                       ? (p.y > 0.955f                                                               ? 0.9f
                          : line > 0.5f && lumps({p.x * 40, std::floor(p.y * 70) * 3, 0}, 3) > 0.35f ? 0.35f
                                                                                                     : 0.75f)
                       : 0.0f;
        });
    int screen = it.finish(windows);
    Finish plain_keys = moulded(Vec3(0.022f), 0.5f);
    // Runs the plain finish first and replaces only colour and height, so the rest of the paint is
    // kept. Keys follow a grid of 1.9 cm in x and z, with gaps sunk along its lines.
    int keys = it.finish([=](const Spot& s) {
        Paint out = plain_keys(s);
        Vec2 p = Vec2(s.position.x, s.position.z) / 0.019f;
        bool gap = std::min(std::abs(p.x - std::round(p.x)), std::abs(p.y - std::round(p.y))) < 0.09f;
        out.color = gap ? Vec3(0.008f) : Vec3(0.045f);
        out.height = gap ? -0.002f : 0;
        return out;
    });
    constexpr float top = 74;
    it.add(block({0, top - 1.3f, 0}, {150, 2.6f, 75}, 0.4f), wood);
    for (float x : {-68.0f, 68.0f}) {
        it.add(bent_pipe({{x, 1, -33}, {x, top - 3, -33}, {x, top - 3, 33}, {x, 1, 33}}, 2, 3, 8), white);
    }
    it.add(block({0, 52, -31}, {130, 34, 1.4f}), white, 0.6f);
    it.add(block({46, 36, 2}, {38, 62, 56}, 0.5f), white);
    for (int i = 0; i < 3; ++i)
        it.add(block({46, 57 - 20.5f * float(i), 30.4f}, {36.5f, 19.6f, 1.4f}, 0.4f), white);
    it.add(block({-6, top + 26, -14}, {54, 30, 3}, 0.8f), black);
    // Lies 0.1 in front of the monitor's face at -12.5, so the two do not share a plane.
    it.add(pane({-6, top + 26.4f, -12.4f}, {51.6f, 27.4f}), screen, 1.5f);
    it.add(block({-6, top + 8, -17}, {5, 16, 3}).add(block({-6, top + 0.5f, -15}, {22, 1, 17}, 0.3f)), black);
    it.add(block({-6, top + 1, 12}, {45, 1.6f, 15}, 0.4f), keys, 1.4f);
    it.add(ball({24, top + 1, 12}, {3, 1.8f, 5}, 10), black);
    it.add(block({-52, top + 0.4f, 4}, {21, 0.8f, 30}).turned(kY, 12, {-52, 0, 4}), paper);
    it.add(turned_up({{top, 3.6f}, {top + 9, 4}, {top + 9, 3.5f}, {top + 5, 3.3f}, {top + 5, 0}}, 14,
                     {34, 0, -16}),
           it.finish(moulded({0.4f, 0.05f, 0.03f}, 0.2f)));
    return it.file();
}
const Asset office_desk(prop("sf/mesa_office"), make_office_desk);

Bytes make_whiteboard() {
    Thing it("quadro_branco", {1.6f, 1.1f, 0.06f});
    // Distance from p to a chain of points: a and b step along together and the nearest segment
    // wins. The list must hold at least one point, since b starts one past a; a single point gives
    // 1e9.
    auto line = [](Vec2 p, std::initializer_list<Vec2> points) {
        float best = 1e9f;
        for (const Vec2 *a = points.begin(), *b = a + 1; b != points.end(); ++a, ++b)
            best = std::min(best, distance_to_segment({p, 0}, {*a, 0}, {*b, 0}));
        return best;
    };
    Finish board = moulded(Vec3(0.6f, 0.61f, 0.6f), 0.12f, 0.5f, 1161);
    auto drawn = [=](int colour) {
        return [=](const Spot& s) {  // a plan: a house, an arrow, a circle; smudges of what was there before
            Vec2 p = Vec2(s.position.x, s.position.y) * 100.0f +
                     Vec2(lumps(s.position * 14.0f, 4), lumps(s.position * 14.0f, 5)) * 1.2f;
            float d = colour == 0 ? std::min(line(p, {{-58, 40}, {-58, 72}, {-22, 72}, {-22, 40}, {-58, 40}}),
                                             line(p, {{-40, 40}, {-40, 58}, {-22, 58}}))
                      : colour == 1 ? std::min(line(p, {{-14, 56}, {6, 66}, {26, 58}}),
                                               line(p, {{18, 66}, {26, 58}, {16, 54}}))
                                    : std::abs(glm::length(p - Vec2(42, 54)) - 12);
            // The edges run high to low, so ink is full up to 0.45 and gone at 0.75; d 0.6 gives
            // half, 0.45 after the factor of 0.9. The test on the normal keeps ink on the front
            // face.
            return smoothstep(0.75f, 0.45f, d) * 0.9f * (s.normal.z > 0.8f ? 1.0f : 0.0f);
        };
    };
    // Each step wraps the board from the step before, so later ink lies over earlier, and only the
    // final result is registered.
    board = marked(board, moulded({0.03f, 0.04f, 0.09f}, 0.4f), drawn(0));
    board = marked(board, moulded({0.4f, 0.03f, 0.03f}, 0.4f), drawn(1));
    board = marked(board, moulded({0.03f, 0.16f, 0.07f}, 0.4f), drawn(2));
    board = written(board, {0.03f, 0.04f, 0.1f}, "PLANO B", facing({0, 0, 1}, {-36, 88, 3}), 8, 0.1f);
    board = written(board, {0.4f, 0.03f, 0.03f}, "14.30 !", facing({0, 0, 1}, {42, 84, 3}), 7, 0.1f);
    int white = it.finish(board), frame = it.finish(metal(Vec3(0.45f), 0.4f)),
        pens = it.finish(moulded({0.3f, 0.03f, 0.03f}, 0.4f));
    it.add(block({0, 56, -1}, {156, 106, 1.6f}), white);
    for (float y : {4.0f, 109.0f}) it.add(block({0, y, 0}, {160, 2, 3}, 0.5f), frame);
    for (float x : {-79.0f, 79.0f}) it.add(block({x, 56, 0}, {2, 106, 3}, 0.5f), frame);
    it.add(block({0, 2.5f, 1.6f}, {70, 0.8f, 5}, 0.2f).add(block({0, 3.4f, 3.9f}, {70, 1.6f, 0.4f})), frame);
    // Pens of radius 0.7 at height 3.6 rest on 2.9, the tray's upper face.
    for (float x : {-20.0f, -4.0f}) it.add(rod({x, 3.6f, 2}, {x + 12, 3.6f, 2}, 0.7f, 6), pens);
    return it.file();
}
const Asset whiteboard(prop("sf/quadro_branco"), make_whiteboard);

}  // namespace
}  // namespace standin
