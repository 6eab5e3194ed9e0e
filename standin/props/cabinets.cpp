// Machines and boxes on walls, yards and roofs.
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// A triangle with a bolt of lightning, about the origin of `at`.
Finish high_voltage(Finish base, Transform at, float size) {
    // `at` is in centimetres but a Spot's position is in metres, so the origin is scaled by 0.01
    // before the inverse is taken. Without that the sign would land a hundred times too far out.
    Transform back = Transform{at.basis, at.origin * 0.01f}.inverse();
    auto place = [=](const Spot& s) {
        // From here one unit is `size` centimetres: at size 13, a spot 6.5 cm above the origin has
        // q.y 0.5.
        Vec3 q = back(s.position) * (100 / size);
        // Drops spots more than 0.4 units off the sign's plane, 5.2 cm at size 13, and surfaces
        // turned more than 60 degrees from it, so the sign does not come out on the back or the
        // sides.
        if (std::abs(q.z) > 0.4f || (back.basis * s.normal).z < 0.5f) return 0;
        // The largest of the distances to the three edges, negative inside; the absolute x folds
        // the two slanted edges into one. The base is at y -0.5 and the tip at y 1, where 1 * 0.5
        // - 0.5 gives 0.
        float d = std::max(-q.y - 0.5f, q.y * 0.5f + std::abs(q.x) * 0.866f - 0.5f);
        if (d > 0) return 0;
        auto near = [&](Vec2 a, Vec2 b) {
            return distance_to_segment({q.x, q.y, 0}, {a, 0}, {b, 0}) < 0.045f;
        };
        bool bolt = near({0.06f, 0.42f}, {-0.09f, 0}) || near({-0.09f, 0}, {0.09f, 0.02f}) ||
                    near({0.09f, 0.02f}, {-0.03f, -0.36f});
        // 0 is off the sign, 1 the yellow field, 2 the border and the bolt. The border is 0.08
        // units wide, about 1 cm at size 13.
        return d > -0.08f || bolt ? 2 : 1;
    };
    Finish yellow = moulded({0.66f, 0.43f, 0.02f}, 0.5f, 0.6f), black = moulded(Vec3(0.015f), 0.5f, 0.6f);
    // Yellow covers codes 1 and 2 and black then goes over it at 2, so the two calls cannot change
    // places.
    return marked(marked(base, yellow, [=](const Spot& s) { return place(s) > 0 ? 0.95f : 0.0f; }), black,
                  [=](const Spot& s) { return place(s) > 1 ? 0.95f : 0.0f; });
}

// The row is centred on `centre`: five slats 2.6 apart lie at -5.2, -2.6, 0, 2.6 and 5.2. A slat
// is tilted while it is still at the origin and moved afterwards, so it leans about its own
// middle.
Solid louvres(Vec3 centre, float width, int count, float step) {
    Solid s;
    for (int i = 0; i < count; ++i)
        s.add(block({}, {width, 1.4f, 1.2f}, 0.3f)
                  .turned({1, 0, 0}, 30)
                  .moved(centre + Vec3(0, step * (float(i) - float(count - 1) / 2), 0)));
    return s;
}

Bytes make_street_cabinet() {
    Thing it("caixa_luz", {0.6f, 0.9f, 0.28f});
    Finish grey =
        coated({.color = {0.27f, 0.28f, 0.27f}, .gloss = 0.35f, .rust = 0.35f, .chips = 0.55f}, 601);
    int paint = it.finish(
        aged(high_voltage(grey, at({12, 62, 12}), 13), {.dirt = 0.5f, .splash = 0.5f, .streaks = 0.8f}));
    int steel = it.finish(metal(Vec3(0.4f), 0.45f));
    it.add(block({0, 43, -1.5f}, {56, 86, 25}, 0.8f), paint);
    // The profile is drawn with x as depth. The turn by -90 brings x to +z, so the edge 90 high is
    // at the back and the roof falls to 86.5 in front. It is 60 wide over a body of 56.
    it.add(extrude({{-14, 84.5f}, {13.5f, 84.5f}, {13.5f, 86.5f}, {-14, 90}}, -30, 30, 0.4f)
               .turned({0, 1, 0}, -90),
           paint);
    it.add(block({0, 43, 11.4f}, {51, 79, 1.6f}, 0.5f), paint);
    it.add(louvres({0, 72, 12.3f}, 26, 5, 2.6f), paint);
    it.add(louvres({0, 14, 12.3f}, 26, 4, 2.6f), paint);
    it.add(block({-21, 45, 12.8f}, {3.2f, 9, 1.6f}, 0.5f), steel);
    for (float y : {14.0f, 70.0f}) it.add(rod({26.6f, y - 4, 11.6f}, {26.6f, y + 4, 11.6f}, 0.9f, 8), steel);
    return it.file();
}
const Asset street_cabinet(prop("caixa_luz"), make_street_cabinet);

Bytes make_switch_cabinet() {
    Thing it("caixa_luz_nova", {0.5f, 0.7f, 0.2f});
    Finish pale = coated({.color = {0.47f, 0.47f, 0.44f}, .gloss = 0.6f, .rust = 0.15f, .chips = 0.4f}, 611);
    // At size 11 the sign runs from y 44.5 to 61, which keeps it on the door, whose top is at
    // 62.5.
    int paint = it.finish(
        aged(high_voltage(pale, at({0, 50, 9}), 11), {.dirt = 0.4f, .splash = 0.1f, .streaks = 0.4f}));
    int black = it.finish(moulded(Vec3(0.02f), 0.4f)), red = it.finish(moulded({0.4f, 0.02f, 0.015f}, 0.35f)),
        steel = it.finish(aged(zinc(612)));
    it.add(block({0, 33, -1.3f}, {50, 62, 17}, 1), paint);
    it.add(block({0, 33, 8}, {47, 59, 1.8f}, 0.7f), paint);
    it.add(block({-19.5f, 33, 9}, {3, 8, 1.8f}, 0.6f), black);
    // Profile points are height, then radius, and the last radius of 0 closes the end. The quarter
    // turn about x points the knob out of the door.
    it.add(turned_up({{0, 4}, {1, 4}, {1.2f, 2.2f}, {3.2f, 2}, {3.2f, 0}}, 16)
               .turned({1, 0, 0}, 90)
               .moved({9, 26, 7}),
           red, 1.3f);
    it.add(block({9, 26, 9.6f}, {1.6f, 6.5f, 1}, 0.3f), red);
    // These start 2 cm below the top of the box at 64, so no gap shows where they enter.
    for (float x : {-12.0f, 6.0f}) it.add(rod({x, 62, -2}, {x, 70, -2}, 1.8f, 10), steel);
    for (float x : {-12.0f, 6.0f}) it.add(turned_up({{63, 2.8f}, {66, 2.8f}}, 6, {x, 0, -2}), steel);
    it.add(rod({-8, 0, -3}, {-8, 4, -3}, 1.8f, 10), steel);
    it.image = 512;
    return it.file();
}
const Asset switch_cabinet(prop("sf/caixa_luz_nova"), make_switch_cabinet);

Bytes make_air_conditioner() {
    Thing it("ar_condicionado", {0.85f, 0.6f, 0.34f});
    int white = it.finish(
        aged(coated({.color = {0.52f, 0.5f, 0.44f}, .gloss = 0.3f, .rust = 0.4f, .chips = 0.4f}, 621),
             {.dirt = 0.55f, .splash = 0.4f, .streaks = 0.85f}));
    int dark = it.finish(moulded(Vec3(0.02f), 0.6f, 0.4f, 622)), fins = it.finish(metal(Vec3(0.25f), 0.5f));
    Solid body = block({0, 31, 0}, {82, 56, 30}, 1.2f);
    // The cutter runs from z 9 to 20 and the front is at 15: the well is 6 cm deep, and no skin is
    // left over its mouth.
    body = cut(body, lathe({{9, 21}, {20, 21}}, 28).turned({0, 1, 0}, -90).moved({-13, 31, 0}));
    it.add(body, white);
    // Lies 0.2 in front of the well's floor so that the two do not share a plane. Its corners
    // reach 28.3 from the middle, past the well's radius of 21, and are hidden in the casing.
    it.add(pane({-13, 31, 9.2f}, {40, 40}), dark, 0.4f);
    Solid blades;
    // A blade is first pitched 24 degrees about its own length, along x, and then swung to its
    // place round the hub. The other way round, the pitch would differ from blade to blade.
    for (int i = 0; i < 5; ++i)
        blades.add(extrude(outline({{1, -2}, {18, -7, 3}, {19, 3, 3}, {1, 3}}), -0.4f, 0.4f)
                       .turned({1, 0, 0}, 24)
                       .turned({0, 0, 1}, 72.0f * float(i)));
    blades.add(lathe({{-2, 4.5f}, {2, 4}, {2.6f, 0}}, 12).turned({0, 1, 0}, -90));
    it.add(blades.moved({-13, 31, 11.5f}), dark);
    // The guard: rings and spokes.
    for (float r : {7.0f, 12.0f, 17.0f, 21.6f}) {
        std::vector<Vec3> ring;
        // The outermost ring, at 21.6, lies just beyond the well's radius of 21, so it rests over
        // the casing and not over the hole.
        for (Vec2 p : circle({-13, 31}, r, 20)) ring.push_back({p, 15.6f});
        it.add(sweep(circle({}, 0.35f, 4), ring, {0, 0, 1}, true), white);
    }
    // Four rods across the full width, 2 * 21.6, make eight spokes. The third argument of turned()
    // is the pivot; it must be the fan's centre, or the rods would swing about the origin.
    for (int i = 0; i < 4; ++i)
        it.add(rod({-34.6f, 31, 15.9f}, {8.6f, 31, 15.9f}, 0.35f, 4)
                   .turned({0, 0, 1}, 45.0f * float(i), {-13, 31, 0}),
               white);
    it.add(louvres({28, 31, 15.2f}, 18, 13, 3.4f), white);
    for (int i = 0; i < 14; ++i)
        it.add(block({-41.4f, 31, -11 + 1.7f * float(i)}, {0.7f, 48, 0.4f}), fins, 0.5f);
    it.add(bent_pipe({{42, 18, -6}, {46, 18, -6}, {46, 4, -6}, {46, 4, -15}}, 1.1f, 3, 6), dark);
    for (float x : {-28.0f, 28.0f}) it.add(block({x, 1.6f, 0}, {4, 3.4f, 34}, 0.4f), fins);
    return it.file();
}
const Asset air_conditioner(prop("ar_condicionado"), make_air_conditioner);

Bytes make_generator() {
    Thing it("gerador", {1.5f, 1.05f, 0.8f});
    Finish yellow =
        coated({.color = {0.5f, 0.26f, 0.015f}, .gloss = 0.45f, .rust = 0.35f, .chips = 0.65f}, 631);
    // Written before aged() is applied, so the dirt and streaks go over the letters as well as the
    // paint.
    yellow = written(yellow, Vec3(0.02f), "DIESEL 12 KVA", facing({0, 0, 1}, {-39, 78, 35}), 4.6f, 0.25f);
    int paint = it.finish(aged(yellow, {.dirt = 0.55f, .splash = 0.5f, .streaks = 0.6f}));
    int frame = it.finish(aged(
        coated({.color = Vec3(0.03f), .gloss = 0.35f, .rust = 0.45f, .chips = 0.85f}, 632), {.dirt = 0.6f}));
    int dark = it.finish(moulded(Vec3(0.018f), 0.55f)), steel = it.finish(rusty(0.4f)),
        red = it.finish(moulded({0.4f, 0.02f, 0.01f}, 0.4f));
    int pale = it.finish(moulded(Vec3(0.5f), 0.3f, 0.2f));
    for (float z : {-34.0f, 34.0f}) it.add(block({0, 4, z}, {150, 8, 7}, 0.8f), frame);
    for (float x : {-60.0f, 0.0f, 60.0f}) it.add(block({x, 6, 0}, {7, 5, 66}, 0.6f), frame);
    // The front is at z 34 and the cutter starts at 32, which leaves a recess 2 cm deep for the
    // dark pane and the slats before it.
    it.add(cut(block({-22, 52, 0}, {100, 84, 68}, 2), block({-40, 38, 36}, {48, 34, 8})), paint);
    it.add(pane({-40, 38, 32.2f}, {48, 34}), dark, 0.4f);
    it.add(louvres({-40, 38, 34}, 47, 9, 3.6f), paint);
    it.add(block({-22, 95, 0}, {102, 3, 70}, 1), paint);
    // The panel with its dials.
    it.add(block({9, 58, 34.3f}, {28, 44, 1.6f}, 0.5f), dark);
    // The rim stands out 1.4 and the face sinks to 1 in the middle. The lathe's axis is x, so the
    // turn by -90 makes the dial look to +z.
    for (float x : {3.0f, 15.0f})
        it.add(lathe({{0, 4.6f}, {1.4f, 4.6f}, {1.4f, 3.9f}, {1, 0}}, 16)
                   .turned({0, 1, 0}, -90)
                   .moved({x, 70, 35}),
               pale, 1.5f);
    for (float x : {2.0f, 9.0f, 16.0f})
        it.add(lathe({{0, 1.6f}, {1.8f, 1.4f}, {1.8f, 0}}, 10).turned({0, 1, 0}, -90).moved({x, 56, 35}), red,
               1.3f);
    for (float x : {1.0f, 9.0f, 17.0f})
        it.add(lathe({{0, 2.8f}, {1.4f, 2.8f}, {1.4f, 1.6f}, {0.3f, 0}}, 12)
                   .turned({0, 1, 0}, -90)
                   .moved({x, 45, 35}),
               dark, 1.3f);
    // The engine's end: cooler, tank, exhaust.
    it.add(block({51, 46, 0}, {38, 56, 56}, 2), frame);
    // The first is at y 22 and the last at 22 + 4.4 * 11 = 70.4. They start at x 69.8, just inside
    // the block's face at 70.
    for (int i = 0; i < 12; ++i) it.add(block({71, 22 + 4.4f * float(i), 0}, {2.4f, 1.2f, 52}), steel, 0.6f);
    it.add(cushion({52, 84, 0}, {36, 18, 58}, 6, 1), paint);
    it.add(turned_up({{92, 4}, {95, 4}, {95, 0}}, 12, {52, 0, 12}), dark);
    it.add(lathe({{-15, 5}, {-14, 7}, {14, 7}, {15, 5}}, 14, {36, 90, -22}), steel);
    // Begins at x 50, inside the drum that ends at 51, so the joint stays closed.
    it.add(bent_pipe({{50, 90, -22}, {62, 90, -22}, {62, 105, -22}}, 2.6f, 7, 8), steel);
    it.copies({at({0, 0, 37}), mirrored_at({0, 0, -37}, 2)},
              bent_pipe({{-73, 8, 0}, {-73, 101, 0}, {73, 101, 0}, {73, 8, 0}}, 2, 12, 8), frame);
    for (float x : {-73.0f, 73.0f}) it.add(rod({x, 98, -37}, {x, 98, 37}, 1.9f, 8), frame);
    return it.file();
}
const Asset generator(prop("gerador"), make_generator);

Bytes make_extinguisher() {
    Thing it("extintor", {0.17f, 0.5f, 0.2f});
    Finish red = coated({.color = {0.42f, 0.015f, 0.01f}, .gloss = 0.8f, .rust = 0.05f, .chips = 0.3f}, 641);
    // The label is a band from 16 to 28 cm up, in metres here. On a body of radius 8 cm, z above
    // 3.5 cm takes in about 64 degrees to either side of the front.
    Finish label = marked(red, moulded({0.6f, 0.57f, 0.48f}, 0.4f, 0.3f), [](const Spot& s) {
        return s.position.z > 0.035f && std::abs(s.position.y - 0.22f) < 0.06f ? 1.0f : 0.0f;
    });
    int body =
        it.finish(aged(written(written(label, Vec3(0.03f), "ABC", facing({0, 0, 1}, {0, 24.5f, 7}), 3, 0),
                               Vec3(0.3f, 0.02f, 0.02f), "PÓ 6 KG", facing({0, 0, 1}, {0, 19, 7}), 1.8f, 0),
                       {.dirt = 0.2f, .splash = 0.1f, .streaks = 0}));
    int black = it.finish(moulded(Vec3(0.015f), 0.5f)), steel = it.finish(metal(Vec3(0.45f), 0.3f));
    it.add(turned_up({{0, 7.2f},
                      {1, 7.6f},
                      {2, 7.4f},
                      {2.4f, 8},
                      {33, 8},
                      {37, 6.8f},
                      {39.5f, 3.6f},
                      {40, 2.2f},
                      {42, 2.2f}},
                     22),
           body);
    // Starts 1 cm below the neck's open end at 42 and is wider than it, which covers the end.
    it.add(turned_up({{41, 2.6f}, {44, 2.6f}, {44.5f, 2}, {45, 0}}, 12), steel);
    // Two levers on one hinge.
    it.add(block({}, {2.4f, 1.2f, 15}, 0.4f).turned({1, 0, 0}, 10).moved({0, 45.4f, 3.6f}), black);
    it.add(block({}, {2.4f, 1.2f, 16}, 0.4f).turned({1, 0, 0}, -5).moved({0, 48.4f, 4}), black);
    it.add(block({0, 46.2f, -3}, {2, 5, 2.6f}, 0.5f), black);
    it.add(lathe({{0, 1.9f}, {1, 1.9f}, {1, 0}}, 12).moved({2.4f, 43, 0}), steel);
    it.add(
        pipe(curve({{-2, 43, 0}, {-7, 43, 1}, {-8.2f, 34, 2}, {-8.6f, 18, 2}, {-8.4f, 10, 2}}, 4), 0.9f, 7),
        black);
    // The nozzle reaches up to 12 and the hose ends at 10, so 2 cm of hose are inside it.
    it.add(turned_up({{6, 1.7f}, {12, 1}}, 10, {-8.4f, 0, 2}), black);
    it.image = 512;
    return it.file();
}
const Asset extinguisher(prop("sf/extintor"), make_extinguisher);

}  // namespace
}  // namespace standin
