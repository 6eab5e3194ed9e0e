// Buses that stand about: of the city, of travellers, of a school; and one that burnt out.
#include "standin/cars/kit/car.h"

namespace standin {
namespace {

// Builds four buses with one function, which reads a row of a table and draws in centimetres with
// the front toward +z. The paint is layered first, then a hull is joined from rings and opened for
// windows, doors and wheels, and at last the fittings are hung on it. Two flags choose the
// branches: one sets an engine hood before the driver and moves the front axle under it, the other
// strips glass, lamps and tyres and hollows the hull so that one can walk through. Positions are
// reckoned from the two ends of the body, so a row may change its length without new numbers here.
constexpr Age kRoad{.dirt = 0.45f, .splash = 0.75f, .streaks = 0.4f};

struct Bus {
    const char* name;
    // Width, height and length in metres, while belt and head below are in centimetres.
    Vec3 size;
    Vec3 color, band;
    float belt = 120, head = 245;  // heights of the windows' edges
    // On each side; the same cuts open both.
    int windows = 7;
    bool nose = false;  // the engine stands before the driver
    bool burnt = false;
    const char* text = "";
    // The finishes use this number and the seven after it, so rows need seeds at least eight apart
    // to share no pattern. The table keeps them 20 apart.
    uint32_t seed = 1;
};

Bytes make_bus(const Bus& b) {
    Thing it(b.name, b.size);
    it.image = 1536;
    it.wear = 0.03f;
    it.most = 9000;
    // For the city bus, half is 123, end 575 and front 572. With a nose the body stops 130 short
    // of the end: the school bus has its front at 410 and its end at 540.
    const float half = b.size.x * 50 - 2, end = b.size.z * 50, top = b.size.y * 100, floor = 36,
                front = b.nose ? end - 130 : end - 3, back = -end + 3;
    Finish paint =
        coated({.color = b.color, .gloss = 0.7f, .rust = b.burnt ? 0.9f : 0.3f, .chips = 0.4f}, b.seed);
    // The band goes on before the lettering, so the letters lie over it. A burnt bus needs
    // neither, since its body takes another finish altogether.
    if (!b.burnt) {
        paint = marked(
            paint, coated({.color = b.band, .gloss = 0.7f, .rust = 0.3f, .chips = 0.4f}, b.seed + 1),
            [=](const Spot& s) {
                const float y = s.position.y * 100;
                // With belt 120 and head 245 the stripes run from 86 to 106 and from 251 to 261.
                // The spot comes in metres, hence the factor of 100 above.
                return (y > b.belt - 34 && y < b.belt - 14) || (y > b.head + 6 && y < b.head + 16) ? 1.0f
                                                                                                   : 0.0f;
            });
        paint = written(paint, b.nose ? Vec3(0.02f) : Vec3(0.6f), b.text,
                        facing({1, 0, 0}, {half, b.head + 24, 0}), 15, 0.15f);
        // Written a second time facing -x, so that the words read the right way round from that
        // side too.
        paint = written(paint, b.nose ? Vec3(0.02f) : Vec3(0.6f), b.text,
                        facing({-1, 0, 0}, {-half, b.head + 24, 0}), 15, 0.15f);
    }
    std::vector<std::vector<Vec2>> seams;
    // Eight upright seams part the side into nine equal panels. Their points are (z, y), the side
    // seen flat.
    for (int i = 1; i < 9; ++i) {
        const float z = lerp(back, front, float(i) / 9);
        seams.push_back({{z, floor}, {z, b.belt - 6}});
    }
    const Finish seamed = jointed(paint, seams);
    const int body = it.finish(b.burnt ? burnt(b.seed) : aged(seamed, kRoad)),
              dark = it.finish(aged(moulded(Vec3(0.016f), 0.8f, 0.5f, b.seed + 2), kRoad)),
              glass = it.finish(b.burnt ? burnt(b.seed + 3)
                                        : aged(dark_glass(0.5f), {.dirt = 0.4f, .streaks = 0.3f})),
              rubber = it.finish(b.burnt ? rusty(0.9f, b.seed + 4) : aged(black_rubber(), kRoad)),
              rim = it.finish(aged(
                  coated({.color = Vec3(0.32f), .gloss = 0.4f, .rust = b.burnt ? 0.95f : 0.5f, .chips = 0.5f},
                         b.seed + 5),
                  kRoad)),
              lamp = it.finish(aged(moulded({0.5f, 0.52f, 0.52f}, 0.1f, 0.2f, b.seed + 6), kRoad)),
              red = it.finish(aged(moulded({0.3f, 0.012f, 0.01f}, 0.2f, 0.2f, b.seed + 7), kRoad));

    // Its sides bend in above the belt, and the roof is round.
    auto ring = [&](float z, float in) {
        // A larger inset draws the walls in by that much and the roof by 0.8 of it, while the
        // underside keeps its height. The loft uses this to round off both ends.
        const float w = half - in, t = top - in * 0.8f;
        std::vector<Vec3> points;
        for (Vec2 p : {Vec2(w * 0.97f, floor), Vec2(w, floor + 12), Vec2(w, b.belt), Vec2(w * 0.965f, b.head),
                       Vec2(w * 0.9f, t - 13), Vec2(w * 0.72f, t - 3), Vec2(w * 0.35f, t)})
            points.push_back({p.x, p.y, z});
        // The test comes before the step down, so the index runs from 6 to 0 and the unsigned
        // number never wraps inside the loop.
        for (size_t i = points.size(); i-- > 0;) points.push_back({-points[i].x, points[i].y, z});
        return points;
    };
    Solid hull = loft({ring(back, 7), ring(back + 8, 1), ring(back + 20, 0), ring(front - 24, 0),
                       ring(front - 9, 1.5f), ring(front, 9)});
    // The rear axle is the same distance from the back in every bus; the front one stands beyond
    // the body when there is a nose to carry it.
    const float front_axle = b.nose ? end - 95 : end - 262, rear_axle = back + 300, wheel = 48;
    std::vector<Vec2> places;  // (z, width) of windows
    // The window row stops 175 short of the front, which leaves room for the driver's window and
    // the front door. In the city bus it runs from -527 to 397, so each of 7 windows has 132, of
    // which 13 is pillar.
    const float from = back + 45, to = front - (b.nose ? 70 : 175), each = (to - from) / float(b.windows);
    for (int i = 0; i < b.windows; ++i) places.push_back({from + each * (float(i) + 0.5f), each - 13});
    Solid panes, holes;
    for (Vec2 p : places)
        holes.add(block({0, (b.belt + b.head) / 2, p.x}, {half * 2 + 20, b.head - b.belt - 8, p.y}, 0));
    // Doors on +x.
    const std::vector<float> doors = b.nose    ? std::vector{front - 38}
                                     : b.burnt ? std::vector{front - 92, -20.0f}
                                               : std::vector{front - 75, -20.0f};
    // The block is wider than the bus, so one cut opens the windows of both sides. It stays 4
    // within the belt and the head.
    for (Vec2 p : places)
        hull = cut(hull, block({0, (b.belt + b.head) / 2, p.x}, {half * 2 + 20, b.head - b.belt - 8, p.y}));
    hull = cut(hull, block({0, (b.belt + b.head) / 2 - 2, front}, {half * 1.72f, b.head - b.belt + 8, 60}));
    // The driver's side window, on -x only, as the front door takes that place on +x.
    if (!b.nose)
        hull = cut(hull, block({-half, (b.belt + b.head) / 2, front - 92}, {30, b.head - b.belt - 8, 115}));
    hull = cut(hull, block({0, (b.belt + b.head) / 2 + 14, back}, {half * 1.5f, b.head - b.belt - 40, 40}));
    // The whole bus keeps a sill of 7 under its doors. In the burnt one the cut starts below the
    // hull's underside, so no edge is left to step over.
    const float sill = b.burnt ? floor - 6 : floor + 7,
                door = b.burnt ? 126 : 84;  // one walks into the burnt one
    for (float z : doors)
        hull =
            cut(hull, block({half, (sill + b.head + 1) / 2, z}, {24, b.head + 1 - sill, door}).finished(0));
    // With a nose the front wheels stand under the hood, so their arches are cut there and not
    // from the body. Comparing floats is exact here, as z is a copy of rear_axle.
    for (float z : {front_axle, rear_axle})
        if (!b.nose || z == rear_axle)
            for (float s : {-1.0f, 1.0f})
                hull = cut(hull, lathe({{half - 34, wheel + 9}, {half + 20, wheel + 9}}, 20, {0, wheel, z})
                                     .scaled({s, 1, 1}));
    // The core is 5 narrower on each side through most of its length, which leaves thin walls.
    // Raised by 8 its top comes to 294 against a roof at 290, so it also opens the roof.
    if (b.burnt)
        hull =
            cut(hull, loft({ring(back + 5, 9), ring(back + 20, 5), ring(front - 22, 5), ring(front - 5, 12)})
                          .moved({0, 8, 0}));
    // Takes away the bottom that the raised core left, nearly from wall to wall; the slab added
    // further down becomes the floor, with its top at 34.5.
    if (b.burnt) hull = cut(hull, block({0, floor, 0}, {half * 1.84f, 40, front - back - 40}));
    it.add(hull, body);
    if (b.burnt) {
        // One looks through it at the frames of its seats, and walks between them from door to door.
        for (int i = 0; i < 9; ++i)
            for (float s : {-1.0f, 1.0f}) {
                // Nine rows, from z -457 to 279 in the wreck.
                const float z = back + 90 + float(i) * 92;
                const auto before = [=](float at) { return std::abs(z - at) < door / 2 + 30; };
                // Frames within 93 of a door's middle are left out on the door side only. With a
                // door at -20 that drops the rows at -89 and 3 and keeps the one at 95.
                if (s > 0 && std::ranges::any_of(doors, before)) continue;
                it.add(bent_pipe({{s * 54, floor, z + 20},
                                  {s * 54, 112, z - 6},
                                  {s * 104, 112, z - 6},
                                  {s * 104, floor, z + 20}},
                                 2, 6, 5),
                       rim, 0.4f);
            }
        it.add(block({0, floor - 4, 0}, {half * 1.9f, 5, front - back - 20}), glass, 0.3f);
    } else {
        // One dark glass body a little smaller than the hull serves all the windows: it shows
        // wherever the hull is cut open, and so needs no separate panes.
        Solid inner = loft({ring(back + 5, 9), ring(back + 20, 4), ring(front - 22, 4), ring(front - 5, 12)});
        it.add(inner, glass, 0.7f);
        for (float z : doors) {
            for (float s : {-1.0f, 1.0f}) {
                // Each leaf is 39 wide and set 20.5 from the middle, which leaves a slit of 2
                // between the two. The hole in it shows the glass body behind.
                const float at_z = z + s * 20.5f;
                it.add(
                    cut(block({half - 3, (floor + b.head) / 2 + 4, at_z}, {3, b.head - floor - 8, 39}, 0.6f),
                        block({half - 3, (floor + b.head) / 2 + 8, at_z}, {9, b.head - floor - 60, 27})),
                    dark, 0.8f);
            }
        }
    }
    if (b.nose) {
        // Pairs of z and height along the top of the hood. The first lies 20 behind the body's
        // front, so hood and body overlap without a gap.
        const Vec2 lines[] = {
            {front - 20, 150}, {front + 20, 148}, {end - 22, 136}, {end - 6, 122}, {end, 96}};
        std::vector<std::vector<Vec3>> rings;
        for (Vec2 l : lines) {
            // The last two rings, within 10 of the end, are narrower and blunt the corners.
            const float w = half * (l.x > end - 10 ? 0.8f : 0.86f);
            rings.push_back({{w, floor + 6, l.x},
                             {w, l.y - 16, l.x},
                             {w * 0.84f, l.y, l.x},
                             {-w * 0.84f, l.y, l.x},
                             {-w, l.y - 16, l.x},
                             {-w, floor + 6, l.x}});
        }
        Solid nose = loft(rings);
        // These arches begin 44 in from the side and not 34, because the hood is narrower than the
        // body.
        for (float s : {-1.0f, 1.0f})
            nose =
                cut(nose, lathe({{half - 44, wheel + 9}, {half + 20, wheel + 9}}, 20, {0, wheel, front_axle})
                              .scaled({s, 1, 1}));
        it.add(nose, body);
        it.add(block({0, 92, end - 1}, {112, 44, 4}, 1), dark);
    }
    // Wheels; two in a row behind.
    Solid disc = lathe({{-13, 28}, {11, 28}, {10, 25}, {3, 23}, {2, 14}, {8, 11}, {8.5f, 0}}, 14);
    Solid whole = tyre(wheel, 29, 29, 18);
    std::vector<Transform> four;
    for (float z : {front_axle, rear_axle})
        for (float s : {1.0f, -1.0f}) {
            // Without tyres the discs come down from 48 to 30, so that their rims of radius 28 are
            // near the ground.
            const Vec3 p(s * (half - 18), b.burnt ? 30.0f : wheel, z);
            four.push_back(s > 0 ? at(p) : mirrored_at(p));
        }
    if (!b.burnt) it.copies(four, whole, rubber);
    it.copies(four, disc, rim);
    // Lamps, bumpers, mirrors, the box over the screen.
    const float nose = b.nose ? end : front;
    for (float s : {-1.0f, 1.0f}) {
        if (!b.burnt)
            it.add(block({s * (half - 24), b.nose ? 92.0f : 74.0f, nose - 1}, {25, 17, 5}, 2), lamp);
        if (!b.burnt) it.add(block({s * (half - 16), 92, back}, {13, 32, 4}, 1.5f), red);
        // On a nosed bus the mirrors hang 100 behind the tip, near the windscreen.
        if (!b.burnt)
            it.add(block({s * (half - 5), b.head - 16, nose + (b.nose ? -100.0f : -3.0f)}, {9, 30, 6}, 2),
                   dark, 0.7f);
    }
    it.add(block({0, 50, nose - 2}, {half * 1.9f, 19, 9}, 2), dark, 0.7f),
        it.add(block({0, 50, back + 1}, {half * 1.9f, 19, 9}, 2), dark, 0.7f);
    // Lowered in the burnt bus to a top of 31, below the top of the slab one walks on; at 34 it
    // would reach 45 and stand up through the floor.
    it.add(block({0, b.burnt ? 20.0f : 34.0f, 0}, {half * 1.5f, 22, front - back - 80}), dark, 0.2f);
    return it.file();
}

// The makers below pick rows by their place, so a new row belongs at the end. What a row leaves
// out takes the default in the struct, such as seven windows.
const Bus kBuses[] = {{.name = "onibus_cidade",
                       .size = {2.5f, 3.15f, 11.5f},
                       .color = {0.5f, 0.51f, 0.48f},
                       .band = {0.03f, 0.16f, 0.32f},
                       .text = "METROPOLITANO",
                       .seed = 2601},
                      {.name = "onibus_turismo",
                       .size = {2.55f, 3.5f, 12},
                       .color = {0.06f, 0.12f, 0.2f},
                       .band = {0.5f, 0.3f, 0.04f},
                       .belt = 160,
                       .head = 285,
                       .windows = 6,
                       .text = "EXPRESSO DO SOL",
                       .seed = 2621},
                      {.name = "onibus_escolar",
                       .size = {2.45f, 3.05f, 10.8f},
                       .color = {0.6f, 0.33f, 0.015f},
                       .band = Vec3(0.018f),
                       .windows = 9,
                       .nose = true,
                       .text = "ESCOLAR",
                       .seed = 2641},
                      {.name = "onibus_destruido",
                       .size = {2.5f, 2.9f, 11},
                       .color = {0.3f, 0.3f, 0.28f},
                       .band = {0.1f, 0.1f, 0.1f},
                       .head = 235,
                       .burnt = true,
                       .seed = 2661}};
// The lambda takes no arguments and binds the row, which gives all four the same plain form of
// maker.
const Asset city(prop("pacote/onibus_cidade"), [] { return make_bus(kBuses[0]); });
const Asset coach(prop("pacote/onibus_turismo"), [] { return make_bus(kBuses[1]); });
const Asset school(prop("pacote/onibus_escolar"), [] { return make_bus(kBuses[2]); });
const Asset wreck(prop("pacote/onibus_destruido"), [] { return make_bus(kBuses[3]); });

}  // namespace
}  // namespace standin
