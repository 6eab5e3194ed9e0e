// What people bring to the beach.
#include "engine/base/exact.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

constexpr Age kSand{.dirt = 0.35f, .splash = 0.4f, .streaks = 0.2f};

// Stripes across x, each so wide (metres).
Finish striped(Finish base, Vec3 color, float wide, int axis = 0) {
    // The lambdas hold copies of the base and the numbers, so the finish outlives this call. The
    // axis is 0 for x, 2 for z.
    return marked(
        base,
        [=](const Spot& s) {
            // The base is asked first and its brightness carried into the new colour, so weave and
            // shade show through the stripe. A grey of 0.6 gives a factor of 0.6 * 1.8 + 0.2 =
            // 1.28. The rest of the paint stays as the base made it.
            Paint out = base(s);
            out.color = color * (glm::dot(out.color, Vec3(0.6f)) + 0.2f);
            return out;
        },
        [=](const Spot& s) {
            // The distance to the nearest whole multiple runs from 0 to 0.5, and below 0.25 counts
            // as stripe. So wide covers one stripe and one gap: 0.12 gives 6 cm of each, with a
            // stripe centred on zero. It must not be zero.
            return std::abs(s.position[axis] / wide - std::round(s.position[axis] / wide)) < 0.25f ? 1.0f
                                                                                                   : 0.0f;
        });
}

Bytes make_chair() {
    Thing it("praia_cadeira", {0.65f, 0.85f, 1.1f});
    // The grain is set along z because the wood is used for the arm rests, which lie that way.
    const int tube = it.finish(aged(metal(Vec3(0.5f), 0.35f, 0.6f, 2201), kSand)),
              web =
                  it.finish(aged(striped(cloth(Vec3(0.6f), 0.3f, 2202), {0.05f, 0.3f, 0.5f}, 0.12f), kSand)),
              wood = it.finish(aged(timber({.along = {0, 0, 1}, .grey = 0.3f}, 2203), kSand));
    // From the front edge over the dip of the seat up to the head.
    const Vec3 front(0, 32, 46), dip(0, 25, -8), head(0, 83, -50);
    // Both sides come from one set of points by the sign of x. The legs stand at 31.2, just
    // outside the frame's 30, and the arm rest sinks half a centimetre into the tube that bears
    // it.
    for (float x : {-30.0f, 30.0f}) {
        const Vec3 side(x, 0, 0);
        it.add(bent_pipe({front + side, dip + side, head + side}, 1.4f, 6, 7), tube);
        it.add(bent_pipe({{x * 1.04f, 46, 20}, {x * 1.04f, 46, 26}, {x * 1.04f, 1.5f, 42}}, 1.3f, 4, 7),
               tube);
        it.add(bent_pipe({{x * 1.04f, 46, -20}, {x * 1.04f, 42, -24}, {x * 1.04f, 1.5f, -46}}, 1.3f, 4, 7),
               tube);
        it.add(block({x * 1.04f, 48, 0}, {4.5f, 2.4f, 50}, 0.8f), wood);
    }
    // These bars tie the two sides together at the front, at the head and at both pairs of feet.
    // Front and head are the constants the frame uses, so the bars follow if those move.
    for (Vec3 p : {front, head, Vec3(0, 1.5f, 42), Vec3(0, 1.5f, -46)})
        it.add(rod({-31, p.y, p.z}, {31, p.y, p.z}, 1.4f, 7), tube);
    // Half the width is 28.5, which just fits between the side tubes: they stand at 30 and are 1.4
    // in radius.
    const Outline sheet{{-28.5f, -0.6f}, {28.5f, -0.6f}, {28.5f, 0.6f}, {-28.5f, 0.6f}};
    it.add(
        sweep(sheet, curve({front + Vec3(0, 1, 0), {0, 24, 18}, dip, {0, 47, -27}, head + Vec3(0, 0, 1)}, 5),
              {0, 0.8f, 0.6f}),
        web);
    it.crease = 60;
    it.image = 512;
    return it.file();
}
const Asset chair(prop("pacote/praia_cadeira"), make_chair);

Bytes make_umbrella() {
    Thing it("praia_guarda_sol", {2.4f, 2.25f, 2.4f});
    const int pole = it.finish(aged(metal(Vec3(0.6f), 0.3f, 0.4f, 2211), kSand));
    const Finish canvas = cloth(Vec3(0.62f), 0.5f, 2212);
    // The colour is worked out from the angle about the pole, so the fields need no materials of
    // their own. The 0.12 moves the centre toward +x, the way the tilt carries the roof.
    const int cover = it.finish(aged(
        [=](const Spot& s) {
            Paint out = canvas(s);
            const float a =
                float(exact::atan2(double(s.position.x - 0.12f), double(s.position.z))) / (2 * kPi) * 8;
            // The angle runs from -4 to 4 in eighths of a turn. Adding 8 makes it positive and,
            // being even, leaves the order of colours alone: -0.5 becomes 7.5 and is red, 0.5
            // becomes 8.5 and is pale.
            const bool red = (floor_i(double(a + 8)) & 1) != 0;
            out.color *= red ? Vec3(0.9f, 0.1f, 0.07f) : Vec3(1, 0.95f, 0.8f);
            return out;
        },
        kSand));
    // Built upright and then tilted by the same -5 degrees as the roof; the two angles must agree.
    Solid whole = rod({0, 0, 0}, {0, 218, 0}, 1.8f, 8);
    it.add(whole.turned({0, 0, 1}, -5), pole);
    // Eight fields between the ribs, which sag a little; seen from both sides.
    Solid roof;
    constexpr int kRibs = 8;
    // The first pass makes the upper skin, the second the same skin 0.8 lower and facing down.
    // Each takes sixteen half fields, so that even steps fall on a rib and odd ones between two.
    for (int side = 0; side < 2; ++side)
        for (int i = 0; i < kRibs * 2; ++i) {
            const double a = kPi * i / kRibs, b = kPi * (i + 1) / kRibs;
            // Between ribs the cloth is drawn in to 0.955 of the radius and hangs lower by 0.03 of
            // it: at radius 116 that is about 3.5 down. Neighbouring strips ask for the same angle
            // and step, so their edges meet.
            auto point = [&](double angle, int at, float r, float y) {
                const float in = at % 2 ? 0.955f : 1;  // between two ribs
                return Vec3(float(exact::sin(angle)) * r * in,
                            y - (at % 2 ? r * 0.03f : 0) - float(side) * 0.8f,
                            float(exact::cos(angle)) * r * in);
            };
            constexpr Vec2 kLine[] = {{0, 222}, {45, 214}, {85, 196}, {116, 172}, {117, 158}};
            for (size_t k = 0; k + 1 < std::size(kLine); ++k) {
                // Taken before the four points go in, so it is the number of the first of them. At
                // the tip the radius is zero, and the first two points fall together.
                const auto n = uint32_t(roof.points.size());
                roof.points.insert(roof.points.end(), {point(a, i, kLine[k].x, kLine[k].y),
                                                       point(b, i + 1, kLine[k].x, kLine[k].y),
                                                       point(b, i + 1, kLine[k + 1].x, kLine[k + 1].y),
                                                       point(a, i, kLine[k + 1].x, kLine[k + 1].y)});
                // The order of corners decides which way a face looks: the upper skin is wound to
                // face outward, the lower one the other way round.
                if (side == 0)
                    roof.faces.push_back({n, n + 2, n + 1}), roof.faces.push_back({n, n + 3, n + 2});
                else
                    roof.faces.push_back({n, n + 1, n + 2}), roof.faces.push_back({n, n + 2, n + 3});
            }
        }
    it.hidden = true;
    it.add(roof.turned({0, 0, 1}, -5), cover);
    it.wear = 0.004f;
    return it.file();
}
const Asset umbrella(prop("pacote/praia_guarda_sol"), make_umbrella);

Bytes make_cooler() {
    Thing it("praia_isopor", {0.6f, 0.42f, 0.4f});
    const int foam = it.finish(aged(written(moulded(Vec3(0.72f), 0.9f, 0.6f, 2221), {0.03f, 0.12f, 0.4f},
                                            "GELO", facing({0, 0, 1}, {0, 9, 16}), 13, 0.1f),
                                    kSand)),
              blue = it.finish(aged(cloth({0.03f, 0.12f, 0.3f}, 0.3f, 2222), kSand));
    it.add(block({0, 16, 0}, {54, 32, 35}, 2), foam);
    // The lid rests on the box at 32 and stands out 2 beyond it on each side.
    it.add(block({0, 36.5f, 0}, {58, 9, 39}, 2), foam);
    // The ends of the rope start at 26, inside the box wall at 27, and its middle hangs clear at
    // 29.6.
    for (float x : {-1.0f, 1.0f})  // its rope
        it.add(pipe(curve({{x * 26, 25, -9},
                           {x * 29.3f, 19, -6},
                           {x * 29.6f, 17, 0},
                           {x * 29.3f, 19, 6},
                           {x * 26, 25, 9}},
                          3),
                    0.9f, 6),
               blue, 0.5f);
    it.image = 512;
    return it.file();
}
const Asset cooler(prop("pacote/praia_isopor"), make_cooler);

Bytes make_towel() {
    Thing it("praia_toalha", {0.95f, 0.00951f, 1.85f});
    const Finish base = cloth(Vec3(0.55f), 0.5f, 2231);
    // Stripes across the length come first, then red bands over them on the last 8.5 cm at either
    // end. The later mark covers the earlier one.
    const int skin = it.finish(
        aged(marked(striped(base, {0.62f, 0.3f, 0.03f}, 0.16f, 2), cloth({0.5f, 0.06f, 0.05f}, 0.5f, 2232),
                    [](const Spot& s) { return std::abs(s.position.z) > 0.84f ? 1.0f : 0.0f; }),
             {.dirt = 0.15f, .splash = 0}));
    it.add(block({0, 0.475f, 0}, {95, 0.951f, 185}), skin);
    it.image = 512;
    it.wear = 0.004f;
    return it.file();
}
const Asset towel(prop("pacote/praia_toalha"), make_towel);

Bytes make_radio() {
    Thing it("praia_radio", {0.48f, 0.3f, 0.17f});
    const int body = it.finish(aged(moulded({0.05f, 0.055f, 0.06f}, 0.4f, 0.6f, 2241), kSand)),
              silver = it.finish(metal(Vec3(0.5f), 0.3f, 0.4f, 2242)),
              cone = it.finish(moulded(Vec3(0.014f), 0.8f, 0.3f, 2243)),
              red = it.finish(moulded({0.4f, 0.03f, 0.02f}, 0.3f, 0.3f, 2244));
    it.add(block({0, 12, 0}, {48, 24, 15}, 2), body);
    // A lathe's line gives the distance along x, then the radius. Turning by -90 about y points it
    // to the front, and moving comes last, or the turn would swing it out of place. The ring
    // starts at 6, inside the case, whose front is at 7.5.
    for (float x : {-15.0f, 15.0f}) {
        it.add(lathe({{7, 0}, {7.2f, 3}, {7.4f, 7.6f}, {8.3f, 8}, {8.4f, 9}, {6, 9}}, 20)
                   .turned({0, 1, 0}, -90)
                   .moved({x, 11, 0}),
               silver);
        it.add(lathe({{7.5f, 2.2f}, {8.6f, 1.8f}, {8.6f, 0}}, 12).turned({0, 1, 0}, -90).moved({x, 11, 0}),
               cone);
    }
    it.add(block({0, 14, 7.6f}, {10, 7, 1}, 0.4f), cone),
        it.add(block({0, 6.5f, 7.7f}, {11, 3, 1.4f}, 0.3f), silver);
    // Four knobs, 3 apart and centred on x = 0; the last is red. They start at z = 7, inside the
    // case.
    for (int i = 0; i < 4; ++i)
        it.add(rod({-4.5f + 3.0f * float(i), 20.5f, 7}, {-4.5f + 3.0f * float(i), 20.5f, 8.4f}, 1, 8),
               i == 3 ? red : silver, 0.5f);
    it.add(bent_pipe({{-21, 22, 0}, {-21, 29.2f, 0}, {21, 29.2f, 0}, {21, 22, 0}}, 0.8f, 3, 7), silver);
    it.image = 512;
    return it.file();
}
const Asset radio(prop("pacote/praia_radio"), make_radio);

Bytes make_ball() {
    Thing it("praia_bola", {0.35f, 0.35f, 0.35f});
    const Finish base = moulded(Vec3(0.6f), 0.3f, 0.3f, 2251);
    const int skin = it.finish(aged(
        [=](const Spot& s) {
            constexpr Vec3 kFields[] = {{1.1f, 0.1f, 0.06f}, {1.1f, 1.1f, 1.05f},  {0.06f, 0.25f, 0.9f},
                                        {1.1f, 1.1f, 1.05f}, {1.1f, 0.75f, 0.06f}, {1.1f, 1.1f, 1.05f}};
            Paint out = base(s);
            const Vec3 p = s.position - Vec3(0, 0.175f, 0);
            // The fields run round the x axis. The sum goes from 3 to 9, so it is safe to turn
            // into an index, and both ends give 3 after the remainder, which closes the seam.
            const float a = float(exact::atan2(double(p.y), double(p.z))) / (2 * kPi) * 6 + 6;
            // Near the two poles, where the fields would run to points, a pale cap takes their
            // place. The colours multiply the base, so 1.1 on a grey of 0.6 gives 0.66.
            out.color *= std::abs(p.x) > 0.168f ? Vec3(1.1f) : kFields[size_t(floor_i(double(a))) % 6];
            return out;
        },
        {.dirt = 0.15f, .splash = 0.3f}));
    it.add(ball({0, 17.5f, 0}, Vec3(17.5f), 20), skin);
    it.image = 512;
    it.crease = 70;
    return it.file();
}
const Asset beach_ball(prop("pacote/praia_bola"), make_ball);

}  // namespace
}  // namespace standin
