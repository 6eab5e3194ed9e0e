// What closes a road: concrete, wire, cones.
#include "engine/base/exact.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

Bytes make_road_barrier() {
    // Made at the larger of its two sizes.
    Thing it("barreira_concreto", {0.8f, 1.1f, 2.59f});
    // The layers go on in order: concrete, then paint, then age over both, so that dirt and
    // streaks lie on the paint too.
    Finish skin = concrete({0.36f, 0.35f, 0.32f}, 0.8f, 301);
    Finish paint = coated({.color = {0.55f, 0.36f, 0.03f},
                           .gloss = 0.1f,
                           .rust = 0,
                           .chips = 0.9f,
                           .below = {0.3f, 0.29f, 0.27f}},
                          302);
    // Spots are measured in metres though the solid is built in centimetres. The paint covers the
    // last 34 cm at either end, above 48 cm, and stays off spots whose edge value reaches 0.35. At
    // 0.85 some of the concrete still comes through.
    skin = marked(skin, paint, [](const Spot& s) {
        return std::abs(s.position.z) > 0.95f && s.position.y > 0.48f && s.edge < 0.35f ? 0.85f : 0.0f;
    });
    int body = it.finish(aged(skin, {.dirt = 0.5f, .splash = 0.8f, .streaks = 0.8f, .moss = 0.25f}));
    int steel = it.finish(rusty());
    Outline section = outline({{-40, 0},
                               {40, 0},
                               {40, 9},
                               {24, 34, 6},
                               {13, 107, 3},
                               {10, 110},
                               {-10, 110},
                               {-13, 107, 3},
                               {-24, 34, 6},
                               {-40, 9}});
    // The section is drawn in x and y and drawn out along z, which makes the barrier's length of
    // 258.
    Solid s = extrude(section, -129, 129, 1.6f);
    // The cutter is 90 wide against a foot of 80, so it passes out at both sides, and it spans y
    // from -5.5 to 9.5, so no skin is left at the ground. Cut before the solid is added.
    for (float z : {-62.0f, 62.0f})
        s = cut(s, block({0, 2, z}, {90, 15, 34}));  // for the forks that carry it
    it.add(s, body);
    // The loops start at 108, two below the top of the concrete, so their ends are buried in it.
    for (float z : {-50.0f, 50.0f})
        it.add(bent_pipe({{-6, 108, z}, {-6, 111, z}, {6, 111, z}, {6, 108, z}}, 0.8f, 2, 6), steel);
    return it.file();
}
const Asset road(prop("barreira_concreto"), make_road_barrier);

Bytes make_wire_barrier() {
    Thing it("barreira_arame", {2.4f, 1.1f, 0.9f});
    // The grain of the legs runs upward with a lean in z. The bars that lie along x leave the
    // direction at its default.
    int wood =
        it.finish(aged(timber({.along = normalise(Vec3(0, 2, 1)), .grey = 0.75f}, 311), {.dirt = 0.6f}));
    int long_wood = it.finish(aged(timber({.grey = 0.75f}, 312)));
    int wire = it.finish(aged(zinc(313)));
    // At each end two legs cross like an X. They are 7 thick and set 3.5 to either side of x, so
    // they touch without running through each other. Adding 120 keeps the seed positive before it
    // becomes unsigned: x = -100 gives 19 and 21, x = 100 gives 219 and 221.
    for (float x : {-100.0f, 100.0f})
        for (float side : {-1.0f, 1.0f})
            it.add(beam({x + side * 3.5f, 0, -42 * side}, {x + side * 3.5f, 105, 38 * side}, 7, 7, {1, 0, 0},
                        uint32_t(x + 120 + side)),
                   wood);
    // The legs cross at a height of about 55, and this board runs through the crossing to join the
    // two ends.
    it.add(board({0, 52, 0}, {222, 7, 7}, 5), long_wood);
    it.add(beam({-96, 14, -33}, {96, 14, -33}, 5, 5, {0, 0, 1}, 7), long_wood);
    it.add(beam({-96, 14, 33}, {96, 14, 33}, 5, 5, {0, 0, 1}, 8), long_wood);
    // Loose loops of wire with barbs, and strands along the legs.
    std::vector<Vec3> path;
    // Each step turns an eighth of a circle, so 104 steps make 13 loops. Counting to 104 inclusive
    // puts the last point exactly at x = 116.
    for (int i = 0; i <= 104; ++i) {
        double a = i * 0.78539816;
        // The radius wavers between 28 and 38, so the loops look loose; about a middle of 64 they
        // stay between 26 and 102 high.
        float r = 33 + 5 * float(exact::sin(i * 1.7));
        path.push_back(
            {-116 + 232.0f * float(i) / 104, 64 + r * float(exact::cos(a)), r * float(exact::sin(a))});
    }
    it.add(sweep(circle({}, 0.45f, 3), path, {1, 0, 0}), wire, 0.6f);
    // The two end points get no barb, since the direction of the wire is taken from the neighbours
    // on both sides.
    for (size_t i = 1; i + 1 < path.size(); ++i) {
        Vec3 p = path[i], d = normalise(path[i + 1] - path[i - 1]);
        // Swapping x and y of the direction gives a line across the wire. The fixed 0.6 in z keeps
        // the barb from shrinking to nothing where the wire runs straight along z: it then still
        // reaches 1.32 each way, against about 2.57 where the wire has no z part.
        it.add(rod(p - Vec3(d.y, -d.x, 0.6f) * 2.2f, p + Vec3(d.y, -d.x, 0.6f) * 2.2f, 0.35f, 3), wire, 0.6f);
    }
    for (float y : {30.0f, 75.0f, 92.0f})
        for (float side : {-1.0f, 1.0f}) {
            // The slope is that of the legs, 80 across in 105 up, or about 0.76. For side 1 it
            // gives 15.2 at height 30 and -31.9 at 92: past the crossing the strand changes sides
            // with its leg. Change this together with the legs.
            float z = side * (38 - y * 0.76f);
            it.add(pipe(curve({{-103, y, z}, {-40, y - 3, z + 2}, {30, y + 2, z - 2}, {103, y, z}}, 3), 0.35f,
                        3),
                   wire, 0.5f);
        }
    it.hidden = true;
    return it.file();
}
const Asset wire(prop("sf/barreira_arame"), make_wire_barrier);

Bytes make_wall() {
    Thing it("muro_concreto", {3, 1.6f, 0.4f});
    // The text is set at z = 8, the front face of the wall; a thicker or thinner wall needs it
    // moved.
    Finish skin = written(concrete({0.4f, 0.385f, 0.35f}, 0.9f, 321), {0.25f, 0.03f, 0.025f}, "SEM SAÍDA",
                          facing({0, 0, 1}, {-20, 95, 8}), 26, 0.45f);
    int body = it.finish(aged(skin, {.dirt = 0.5f, .splash = 0.8f, .streaks = 0.9f, .moss = 0.35f}));
    int steel = it.finish(rusty());
    // One upper corner is broken off and shows its iron.
    Solid wall = extrude({{-150, 0},
                          {150, 0},
                          {150, 112},
                          {141, 118},
                          {138, 129},
                          {124, 134},
                          {117, 147},
                          {104, 151},
                          {99, 160},
                          {-150, 160}},
                         -8, 8, 1);
    it.add(wall, body);
    // The foot is drawn out along z and then turned a quarter about y, so its length follows the
    // wall and its 40 of width becomes the depth.
    it.add(extrude(outline({{-20, 0}, {20, 0}, {20, 16}, {9, 24}, {-9, 24}, {-20, 16}}), -148, 148, 1)
               .turned({0, 1, 0}, 90),
           body, 0.8f);
    // The bars begin at x = 110, inside the concrete, and run out past the broken edge, which is
    // near x = 140 at the lower bar and 121 at the upper.
    for (float y : {122.0f, 140.0f})
        it.add(pipe(curve({{110, y, 1}, {128, y + 1, 0}, {141, y - 1, 3}, {147, y - 7, 6}}, 3), 0.7f, 5),
               steel);
    it.add(pipe(curve({{112, 140, -2}, {113, 152, -2}, {117, 159, 1}}, 3), 0.7f, 5), steel);
    return it.file();
}
const Asset wall(prop("sf/muro_concreto"), make_wall);

Bytes make_cone() {
    Thing it("cone", {0.38f, 0.7f, 0.38f});
    Finish orange = moulded({0.72f, 0.11f, 0.012f}, 0.5f, 0.8f, 331);
    // Two pale bands, from 25 to 37 cm and from 47 to 56 cm, are picked by height alone and so run
    // right round the cone.
    Finish skin = marked(orange, moulded({0.62f, 0.62f, 0.6f}, 0.4f, 0.9f, 332), [](const Spot& s) {
        float y = s.position.y;
        return (y > 0.25f && y < 0.37f) || (y > 0.47f && y < 0.56f) ? 1.0f : 0.0f;
    });
    int body = it.finish(aged(skin, {.dirt = 0.5f, .splash = 0.6f, .streaks = 0.5f}));
    int foot = it.finish(aged(black_rubber(), {.dirt = 0.6f}));
    // Drawn flat and then tipped by -90 about x, so that the thickness of 3.4 points upward from
    // the ground.
    it.add(extrude(outline({{-19, -19, -4}, {19, -19, -4}, {19, 19, -4}, {-19, 19, -4}}), 0, 3.4f, 0.8f)
               .turned({1, 0, 0}, -90),
           foot, 0.7f);
    // The line starts at 3, a little inside the foot, and at the top turns back down to 50 within
    // the cone, so one looks into a hole and not onto a lid.
    it.add(turned_up({{3, 15},
                      {4.6f, 14.6f},
                      {5.4f, 13.4f},
                      {25, 9.9f},
                      {47, 6},
                      {68, 2.9f},
                      {70, 2.5f},
                      {70, 1.6f},
                      {50, 1}},
                     20),
           body);
    it.image = 512;
    return it.file();
}
const Asset cone(prop("cone"), make_cone);

Bytes make_wet_floor_sign() {
    Thing it("piso_molhado", {0.3f, 0.62f, 0.35f});
    // This is the way the front leaf faces: 0.26 is about the tangent of the 14.5 degrees of lean
    // set further down. Change the two together, or the writing no longer lies along the leaf.
    Vec3 out = normalise(Vec3(0, 0.26f, 1));
    Finish yellow = moulded({0.68f, 0.46f, 0.02f}, 0.4f, 0.7f, 341);
    Finish sign = written(yellow, Vec3(0.02f), "CUIDADO", facing(out, {0, 44, 6}), 3.2f, 0.1f);
    sign = written(sign, Vec3(0.02f), "PISO", facing(out, {0, 16, 13}), 4, 0.1f);
    sign = written(sign, Vec3(0.02f), "MOLHADO", facing(out, {0, 10.5f, 14.5f}), 3.4f, 0.1f);
    sign = marked(sign, moulded(Vec3(0.025f), 0.5f), [](const Spot& s) {  // a man who slips
        // Centimetres, counted from a point 30 above the ground, so the figure can be drawn about
        // zero: his head lies at 37, the floor line at 23.
        Vec2 p(s.position.x * 100, s.position.y * 100 - 30);
        // A limb is what lies within r of a line between two points, a bar 2r thick with round
        // ends. Zero depth keeps the measuring flat.
        auto limb = [&](Vec2 a, Vec2 b, float r) { return distance_to_segment({p, 0}, {a, 0}, {b, 0}) < r; };
        bool man = glm::length(p - Vec2(-4, 7)) < 1.8f || limb({-2.5f, 4.5f}, {1, -0.5f}, 1.4f) ||
                   limb({1, -0.5f}, {6, 2}, 1) || limb({1, -0.5f}, {4, -5}, 1) ||
                   limb({-2, 4}, {-7, 1}, 0.8f) || limb({-2, 4}, {3, 6.5f}, 0.8f) ||
                   limb({-8, -7}, {8, -7}, 0.5f);
        // Surfaces that look away from +z get no figure, though they share its x and y.
        return man && s.normal.z > 0.5f ? 1.0f : 0.0f;
    });
    int body = it.finish(aged(sign, {.dirt = 0.3f, .splash = 0.4f, .streaks = 0.1f}));
    Solid leaf = extrude(outline({{-15, 0, 2},
                                  {-6, 0, 1},
                                  {-5, 2},
                                  {5, 2},
                                  {6, 0, 1},
                                  {15, 0, 2},
                                  {11.5f, 62, 3},
                                  {4, 62, 1},
                                  {3, 59},
                                  {-3, 59},
                                  {-4, 62, 1},
                                  {-11.5f, 62, 3}}),
                         -0.7f, 0.7f, 0.3f);
    float lean = 14.5f;
    // The lean is applied first and the half turn after it, so the second leaf tips the opposite
    // way. With feet at 16 and -16, a leaf of 62 comes in by about 15.5 at the top, and the two
    // almost meet.
    it.copies({Transform{about_axis({1, 0, 0}, radians(-lean)), {0, 0, 16}},
               Transform{from_yaw(kPi) * about_axis({1, 0, 0}, radians(-lean)), {0, 0, -16}}},
              leaf, body);
    it.image = 512;
    return it.file();
}
const Asset wet_floor(prop("sf/piso_molhado"), make_wet_floor_sign);

}  // namespace
}  // namespace standin
