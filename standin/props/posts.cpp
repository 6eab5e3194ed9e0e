// Posts that carry wires and lamps.
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Builds four posts, each by a maker that a constant ties to its asset path. A maker registers its
// finishes, adds solids in centimetres under the numbers they gave, and returns file(). Shafts,
// shades and insulators are profiles of height and radius turned about an upright axis. Matching
// sides come from mirrored copies or loops over a sign, and lamp glass goes in apart from the
// metal with a plain material, so a lamp's measures are spread over several calls and have to be
// changed together.
Bytes make_utility_pole() {
    Thing it("poste_madeira", {1.6f, 9, 0.3f});
    Timber old{{0.24f, 0.17f, 0.11f}, {0.11f, 0.075f, 0.05f}, {0, 1, 0}, 0.7f, 0, 1.6f};
    int trunk = it.finish(aged(timber(old, 701), {.dirt = 0.4f, .splash = 0.8f, .streaks = 0.5f}));
    // The grain ran upward for the trunk and has to be turned along x before the next call to
    // timber, since the arm lies that way.
    old.along = {1, 0, 0};
    int arm = it.finish(aged(timber(old, 702)));
    int steel = it.finish(aged(zinc(703))),
        brown = it.finish(moulded({0.13f, 0.05f, 0.025f}, 0.15f, 0.2f, 704));
    int grey = it.finish(aged(coated({.color = {0.3f, 0.31f, 0.3f}, .rust = 0.4f}, 705), {.streaks = 0.8f}));
    Solid pole =
        turned_up({{0, 14.5f}, {120, 14}, {300, 13}, {500, 12}, {700, 10.8f}, {893, 9.5f}, {900, 7}}, 12);
    it.add(dented(pole, 0.5f, 60, 3), trunk);
    // The back of the arm is at z 6 while the pole is almost 10 thick at this height, so the arm
    // is let into the wood and does not float before it.
    it.add(board({0, 836, 10}, {160, 11, 8}, 3), arm);
    for (float side : {-1.0f, 1.0f})
        it.add(beam({side * 52, 832, 10.5f}, {0, 778, 11}, 3.6f, 0.8f, {0, 0, 1}), steel);
    Solid insulator =
        turned_up({{0, 1}, {6, 1.2f}, {7, 4}, {10, 4.4f}, {11, 2.6f}, {13, 3.8f}, {16, 3.4f}, {17, 0}}, 10);
    // The feet start at 841 and the arm's top is at 841.5, so they stand half a centimetre in the
    // wood.
    it.copies(row({-72, 841, 10}, {-32, 841, 10}, 2), insulator, brown);
    it.copies(row({32, 841, 10}, {72, 841, 10}, 2), insulator, brown);
    // The lamp hangs round the pole's own axis, so that its light comes from there.
    it.add(
        pipe(curve({{10, 868, 3}, {24, 886, 5}, {20, 903, 6}, {2, 906, 6}}, 4), 1.8f, 7).moved({0, -10, 0}),
        grey);
    it.add(turned_up({{881, 4}, {889, 13}, {890, 14}, {896, 7}, {900, 3}}, 16, {0, 0, 1}), grey);
    MaterialPtr bulb = plain_material("lampada", {0.8f, 0.72f, 0.55f}, 0.2f);
    it.plain(turned_up({{877, 0}, {878, 4.5f}, {883, 5.5f}, {887, 4}}, 12, {0, 0, 1}), bulb);
    // Even irons point left and odd ones right, 40 apart from 260 to 700. They start on the axis,
    // inside the trunk, and stick out further as it thins: about 2 at the bottom, over 4 at the
    // top.
    for (int i = 0; i < 12; ++i)  // irons to climb
        it.add(
            rod({0, 260 + 40.0f * float(i), 0}, {i % 2 ? 15.0f : -15.0f, 262 + 40.0f * float(i), 0}, 0.8f, 5),
            steel);
    // The outline returns to its first point, which closes the band into a ring with an inner
    // wall.
    it.add(turned_up({{640, 11.5f}, {640, 12.7f}, {644, 12.7f}, {644, 11.5f}, {640, 11.5f}}, 12), steel);
    it.wear = 0.03f;
    return it.file();
}
const Asset utility(prop("pacote2/poste_madeira"), make_utility_pole);

Bytes make_double_lamp() {
    Thing it("poste_duplo", {1.4f, 4.9f, 0.3f});
    int iron = it.finish(
        aged(coated({.color = {0.018f, 0.03f, 0.024f}, .gloss = 0.5f, .rust = 0.3f, .chips = 0.5f}, 711),
             {.dirt = 0.4f, .splash = 0.6f}));
    it.add(turned_up({{0, 15},     {6, 15},     {8, 12},     {24, 10.5f}, {28, 12.5f}, {32, 12.5f},
                      {35, 9},     {70, 7},     {74, 8.6f},  {78, 8.6f},  {81, 6},     {240, 4.6f},
                      {243, 6.4f}, {248, 6.4f}, {251, 4.4f}, {420, 3.7f}, {424, 6},    {430, 6},
                      {434, 3.6f}, {462, 3},    {468, 4.4f}, {474, 2},    {486, 0.6f}, {490, 0}},
                     16),
           iron);
    // Only the side toward +x is modelled. The pipe ends upright at x 56, where the cup and lid
    // below are centred too.
    Solid arm = pipe(curve({{0, 424, 0}, {22, 418, 0}, {44, 432, 0}, {56, 452, 0}, {56, 464, 0}}, 5), 2, 7);
    arm.add(
        pipe(curve({{4, 448, 0}, {22, 444, 0}, {32, 430, 0}, {22, 421, 0}, {14, 428, 0}, {20, 434, 0}}, 4),
             1.1f, 5));
    arm.add(turned_up({{449, 5}, {452, 8.5f}, {454, 8.5f}}, 12, {56, 0, 0}));
    arm.add(turned_up({{480, 13.5f}, {481, 14}, {485, 9}, {487, 4}, {490, 1}, {490, 0}}, 12, {56, 0, 0}));
    // The mirrored copy makes the other side. The glass is no part of the arm, as it has another
    // material, so the loop below repeats the 56 and must follow if the arm changes.
    it.copies({Transform(), mirrored_at({0, 0, 0})}, arm, iron);
    MaterialPtr glass = plain_material("lampada", {0.86f, 0.82f, 0.7f}, 0.25f);
    // The glass fills the space between the cup, which ends at 454, and the lid, which starts at
    // 480.
    for (float x : {-56.0f, 56.0f})
        it.plain(turned_up({{454, 8}, {462, 12.4f}, {472, 13.6f}, {480, 13}}, 14, {x, 0, 0}), glass);
    it.wear = 0.02f;
    return it.file();
}
const Asset lamps(prop("pacote2/poste_duplo"), make_double_lamp);

Bytes make_street_lamp() {  // its lantern hangs in a frame, on the pole's own axis
    Thing it("poste", {0.9f, 4.2f, 0.5f});
    int iron = it.finish(
        aged(coated({.color = {0.03f, 0.036f, 0.04f}, .gloss = 0.45f, .rust = 0.35f, .chips = 0.5f}, 731),
             {.dirt = 0.4f, .splash = 0.7f}));
    it.add(turned_up({{0, 13},
                      {5, 13},
                      {7, 10.5f},
                      {20, 9},
                      {24, 10.5f},
                      {28, 10.5f},
                      {31, 7.5f},
                      {88, 6},
                      {92, 7.6f},
                      {96, 7.6f},
                      {99, 5.4f},
                      {310, 4},
                      {314, 6.2f},
                      {320, 6.2f},
                      {324, 3.6f},
                      {334, 2.6f},
                      {338, 0}},
                     16),
           iron);
    // The pole ends at 338 and the lantern starts at 356, so this frame alone joins them. It
    // leaves the pole at 326, passes the lantern at up to 43 from the axis and comes back to it at
    // 414; the mirrored copy closes the loop.
    Solid frame = pipe(
        curve(
            {{2, 326, 0}, {18, 330, 0}, {37, 346, 0}, {43, 370, 0}, {38, 394, 0}, {20, 410, 0}, {0, 414, 0}},
            4),
        1.7f, 8);
    frame.add(pipe(curve({{3, 306, 0}, {15, 312, 0}, {22, 322, 0}, {17, 328, 0}}, 4), 1, 6));
    it.copies({Transform(), mirrored_at({0, 0, 0})}, frame, iron);
    it.add(turned_up({{411, 0}, {411, 3}, {414, 3.4f}, {417, 1.6f}, {420, 0}}, 10), iron);
    // The lantern hangs by this rod, from the top of the frame at 414 down into the lid, whose tip
    // is at 405.
    it.add(rod({0, 401, 0}, {0, 413, 0}, 0.9f, 6), iron);
    it.add(turned_up({{390, 0}, {390, 23}, {391, 24.8f}, {393, 24}, {397, 13}, {401, 5}, {404, 3}, {405, 0}},
                     20),
           iron);
    // The two tests on i give the four corners. A bar stands 6 * 1.414 = 8.5 from the axis below
    // and 14.8 above, just outside glass that widens from 7 to 13.5.
    for (int i = 0; i < 4; ++i) {
        const float x = i % 2 ? 1.0f : -1.0f, z = i < 2 ? 1.0f : -1.0f;
        it.add(rod({x * 6, 361, z * 6}, {x * 10.5f, 390, z * 10.5f}, 0.7f, 5), iron);
    }
    it.add(turned_up({{356, 0}, {357, 3}, {360, 8.5f}, {362, 8.5f}, {362, 0}}, 14), iron);
    it.plain(turned_up({{362, 0}, {362, 7}, {376, 11}, {390, 13.5f}, {390, 0}}, 16),
             plain_material("lampada", {0.86f, 0.8f, 0.66f}, 0.25f));
    it.wear = 0.02f;
    return it.file();
}
const Asset street_lamp(prop("poste"), make_street_lamp);

Bytes make_mast() {  // seen from afar only
    Thing it("ind_poste", {0.5f, 9, 1.5f});
    int grey = it.finish(aged(concrete({0.4f, 0.39f, 0.36f}), {.streaks = 0.8f})),
        steel = it.finish(aged(zinc(721)));
    Outline foot{{-16, -16}, {16, -16}, {16, 16}, {-16, 16}};
    std::vector<std::vector<Vec3>> rings;
    for (float y : {0.0f, 880.0f}) {
        std::vector<Vec3> ring;
        // The foot shrinks from 16 to 8.8 at the top. Taking z as minus y keeps each ring
        // counterclockwise as seen from above.
        for (Vec2 p : foot) ring.push_back({p.x * (y > 0 ? 0.55f : 1), y, -p.y * (y > 0 ? 0.55f : 1)});
        rings.push_back(ring);
    }
    it.add(loft(rings), grey);
    for (float y : {790.0f, 862.0f}) {
        it.add(block({0, y, 0}, {9, 10, 150}, 1), steel);
        for (float z : {-68.0f, -38.0f, 38.0f, 68.0f})
            it.add(
                turned_up({{y + 5, 3}, {y + 12, 5}, {y + 14, 2.5f}, {y + 20, 4}, {y + 24, 1}}, 7, {0, 0, z}),
                grey);
    }
    // The second outline is the drum's underside. It runs from the axis outward, against the
    // direction of the tops, and so faces down.
    it.add(turned_up({{690, 25}, {760, 25}, {764, 20}, {764, 0}}, 12, {0, 0, 0})
               .add(turned_up({{690, 0}, {690, 25}}, 12)),
           steel);
    it.image = 512;
    it.wear = 0.04f;
    return it.file();
}
const Asset mast(prop("sf/ind_poste"), make_mast);

}  // namespace
}  // namespace standin
