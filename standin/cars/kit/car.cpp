/*
 * Builds a whole car from a few lines and numbers. car_body lofts cross-sections along z and cuts
 * the wheel arches, car_cabin stacks level rings into the upper part, and add_car opens the
 * windows, hollows an open car or glazes a closed one, then sets the wheels. The steps share a
 * finish mark on the faces, which add_car exchanges for the caller's skins once the last cut is
 * made. jointed works on the surface instead, darkening a finish by its distance from drawn lines.
 */
#include "standin/cars/kit/car.h"

#include <set>

#include "engine/base/exact.h"

namespace standin {
namespace {

// One level ring of the cabin at height y, with t 0 at the belt and 1 at the roof. The inset draws
// in front, back and flanks alike, so an inner shell is the same call with a larger inset.
std::vector<Vec3> plan(const CarShape::Cabin& c, float y, float t, float inset, float round) {
    float front = lerp(c.front_low, c.front_high, t) - inset, back = lerp(c.back_low, c.back_high, t) + inset;
    float half = lerp(c.half_low, c.half_high, t) - inset;
    std::vector<Vec3> ring;
    // The corner radius shrinks with the inset but stops at 2: round 16 with inset 17 would
    // otherwise give -1.
    for (Vec2 p :
         rounded_rect({0, (front + back) / 2}, {half * 2, front - back}, std::max(round - inset, 2.0f), 45))
        ring.push_back({p.x, y, p.y});
    return ring;
}

}  // namespace

// Extrudes along z and then swaps x and z, which turns an outline in (z, y) into a prism running
// across the car.
Solid across(const Outline& side, float x0, float x1) {
    return extrude(side, x0, x1).placed({Mat3(0, 0, 1, 0, 1, 0, 1, 0, 0), Vec3(0)});
}

// Points must ascend in z and there must be at least one. Before the first point the clamp holds
// the first value, past the last the loop falls through to the last one. With (20, 80.5) and (140,
// 79), z = 121 gives about 79.24.
float along(const std::vector<Vec2>& line, float z) {
    for (size_t i = 1; i < line.size(); ++i)
        if (z <= line[i].x)
            return lerp(line[i - 1].y, line[i].y, clamp01((z - line[i - 1].x) / (line[i].x - line[i - 1].x)));
    return line.back().y;
}

Solid car_body(const CarShape& car) {
    // A section wherever a line bends, and in between.
    std::set<float> places;
    // The set sorts the bends and drops equal ones. Clamping to the ends of the top line keeps the
    // other two from lengthening the body.
    for (const std::vector<Vec2>* line : {&car.top, &car.half, &car.bottom})
        for (Vec2 p : *line) places.insert(std::clamp(p.x, car.top.front().x, car.top.back().x));
    std::vector<float> stations;
    for (float z : places) {
        while (!stations.empty() && z - stations.back() > 26) stations.push_back(stations.back() + 22);
        if (stations.empty() || z - stations.back() > 0.8f) stations.push_back(z);
    }
    std::vector<std::vector<Vec3>> rings;
    for (float z : stations) {
        // Each ring has the same 20 points in the same order: the foot, nine up one side, the
        // crown, nine down the other. Widths are shares of w, heights lie between b and t, and the
        // crown rises 1.9 above t.
        float w = along(car.half, z), t = along(car.top, z), b = along(car.bottom, z), h = t - b;
        const Vec2 right[] = {{0.8f, b},
                              {0.95f, b + h * 0.05f},
                              {0.99f, b + h * 0.24f},
                              {1, b + h * 0.52f},
                              {0.985f, b + h * 0.8f},
                              {0.95f, t - h * 0.07f},
                              {0.89f, t - h * 0.012f},
                              {0.68f, t + 0.8f},
                              {0.34f, t + 1.6f}};
        std::vector<Vec3> ring{{0, b, z}};
        for (Vec2 p : right) ring.push_back({p.x * w, p.y, z});
        ring.push_back({0, t + 1.9f, z});
        // The test comes before the decrement, so the unsigned index visits 8 down to 0 without
        // wrapping.
        for (size_t i = std::size(right); i-- > 0;) ring.push_back({-right[i].x * w, right[i].y, z});
        rings.push_back(ring);
    }
    Solid body = loft(rings);
    for (float axle : {car.front_axle, car.rear_axle}) {
        float w = along(car.half, axle);
        // The arch is centred on the axle at wheel height, 5.5 wider in radius than the wheel, and
        // reaches 27 in from the flank. A tyre's inner side lies its width plus 1.5 in, so widths
        // must stay below 25.5.
        Solid arch = lathe({{w - 27, car.wheel + 5.5f}, {w + 20, car.wheel + 5.5f}}, 22, {0, car.wheel, axle})
                         .finished(1);
        body = cut(cut(body, arch), arch.scaled({-1, 1, 1}));
    }
    return body;
}

Solid car_cabin(const CarShape& car, float inset) {
    const CarShape::Cabin& c = car.cabin;
    // The foot lies 6 below the belt, with t below 0 to match, so the cabin is sunk into the body
    // and no seam opens. The bend takes 7 at most: h = 41 gives 6.56, h = 47.5 gives 7.
    float h = c.roof - c.belt, edge = std::min(7.0f, h * 0.16f), foot = c.belt - 6;
    // The roof runs on from the pillars in a soft bend.
    std::vector<std::vector<Vec3>> rings{plan(c, foot, -6 / h, inset, 12),
                                         plan(c, c.belt + h * 0.5f, 0.5f, inset, 12),
                                         plan(c, c.roof - edge, 1 - edge / h, inset, 13),
                                         plan(c, c.roof - edge * 0.38f, 1, inset + 1.2f, 15),
                                         plan(c, c.roof - edge * 0.08f - inset, 1, inset + 6, 16),
                                         plan(c, c.roof - inset, 1, inset + 17, 16)};
    return loft(rings);
}

void add_car(Thing& it, const CarShape& car, const CarSkins& skins, Wheels wheels,
             const std::vector<Solid>& holes) {
    const CarShape::Cabin& c = car.cabin;
    Solid body = car_body(car), cabin = car_cabin(car);
    float h = c.roof - c.belt;
    // Holes for the glass.
    for (const Outline& window : car.windows) cabin = cut(cabin, across(window, -130, 130));
    // Cuts a trapezoid seen from the front, leaving pillars 8.5 wide at the belt and 7 at the
    // roof. For belt 94 and roof 141.5 it runs from 96 up to 132.5.
    auto screen = [&](bool there, float z0, float z1) {
        if (!there) return;
        float a = c.half_low - 8.5f, b = c.half_high - 7, top = c.roof - std::min(9.0f, h * 0.2f);
        cabin = cut(cabin,
                    extrude(outline({{-a, c.belt + 2, 3}, {a, c.belt + 2, 3}, {b, top, 5}, {-b, top, 5}}, 45),
                            z0, z1));
    };
    float middle = (c.front_high + c.back_high) / 2;
    // Each cut reaches 30 past the screen's slope on either side. On a roof shorter than 60 the
    // middle takes over, so that neither cut runs into the other screen.
    screen(car.windscreen, std::max(middle, c.front_high - 30), c.front_low + 30);
    screen(car.rear_window, c.back_low - 30, std::min(middle, c.back_high + 30));
    if (car.open) {
        // Taking out a shell 3.2 smaller leaves thin walls and roof; the block after it opens the
        // cabin's floor toward the body.
        cabin = cut(cabin, car_cabin(car, 3.2f).finished(2));
        cabin = cut(cabin, block({0, c.belt - 6, (c.front_low + c.back_low) / 2},
                                 {c.half_low * 2 - 8, 20, c.front_low - c.back_low - 14})
                               .finished(2));
        // The trough starts 6 above the underside, leaves flanks about 7 thick and ends 20 above
        // the belt, well clear of the body's top, so that it is open upward.
        float floor = along(car.bottom, 0) + 6, back = c.back_high - 6, front = c.front_low - 12;
        float wide = along(car.half, 0) * 2 - 14;
        body = cut(body, block({0, (floor + c.belt + 20) / 2, (front + back) / 2},
                               {wide, c.belt + 20 - floor, front - back})
                             .finished(2));
    } else {
        // The glass is a whole cabin 1.5 smaller: it shows in the openings and is hidden behind
        // the pillars.
        it.add(car_cabin(car, 1.5f), skins.glass, 0.8f);
    }
    for (const Solid& hole : holes) body = cut(body, hole.finished(2)), cabin = cut(cabin, hole.finished(2));
    // Faces carry their finish: 0 outside, 1 in the arches, 2 within.
    auto skinned = [&](Solid s) {
        // This must follow every cut, since it overwrites the marks 0 to 2 with skin numbers. They
        // have to fit in eight bits.
        for (Solid::Face& f : s.faces)
            f.finish = uint8_t(f.finish == 0 ? skins.body : f.finish == 1 ? skins.under : skins.inside);
        return s;
    };
    it.add(skinned(body), -1);
    it.add(skinned(cabin), -1, 1.1f);

    if (wheels == Wheels::none) return;
    float r = car.wheel, rim = r * 0.62f, w = car.tyre / 2;
    // The profile runs from the inner edge to the hub as (x, radius). It sinks to 0.3 w and rises
    // again to 0.68 w, which makes the dish; the bolts start at 0.55 w, below the face, so they
    // don't float.
    Solid disc = lathe({{-w, rim},
                        {w * 0.85f, rim},
                        {w * 0.8f, rim * 0.9f},
                        {w * 0.35f, rim * 0.82f},
                        {w * 0.3f, rim * 0.55f},
                        {w * 0.62f, rim * 0.42f},
                        {w * 0.68f, rim * 0.22f},
                        {w * 0.5f, 0}},
                       18);
    for (int i = 0; i < 5; ++i)
        disc =
            disc.add(bolt(Vec3(w * 0.55f, rim * 0.32f, 0), {1, 0, 0}, 1).turned({1, 0, 0}, 72.0f * float(i)));
    Solid rubber = tyre(r, car.tyre, rim, 24);
    if (wheels == Wheels::flat) {  // it lies on its flank and the rim sinks
        // The tread is cut off at 5.5 above its lowest point and the flanks bulge by up to 28
        // percent. The wheel is set 5.5 lower below; the two numbers must agree for the flat to
        // lie on the ground. With r = 30.5 both come to 25.
        rubber = rubber.shaped([=](Vec3 p) {
            float down = smoothstep(-rim * 0.55f, -r, p.y);
            return Vec3(p.x * (1 + 0.28f * down), std::max(p.y, -r + 5.5f), p.z);
        });
    }
    auto place = [&](float axle, float side) {
        float sink = wheels == Wheels::flat ? 5.5f : 0;
        // The outer flank stays 1.5 inside the body's side. A bare rim stands on its own edge, so
        // its centre is at rim height. The left side is mirrored to turn the dish outward.
        Vec3 p{side * (along(car.half, axle) - car.tyre / 2 - 1.5f),
               (wheels == Wheels::bare ? rim : r) - sink, axle};
        return side > 0 ? at(p) : mirrored_at(p);
    };
    std::vector<Transform> four;
    for (float axle : {car.front_axle, car.rear_axle})
        for (float side : {1.0f, -1.0f}) four.push_back(place(axle, side));
    if (wheels != Wheels::bare) it.copies(four, rubber, skins.tyre);
    it.copies(four, disc, skins.rim);
}

Solid car_seat(float width, float height) {
    Solid s = cushion({0, 8, 4}, {width, 14, 48}, 5, 1.2f);
    // The back is tilted about its own centre and only then moved, otherwise the turn would also
    // shift it.
    return s.add(
        cushion({}, {width, height, 13}, 5, 1.5f).turned({1, 0, 0}, -14).moved({0, 10 + height / 2, -22}));
}

Finish jointed(Finish base, std::vector<std::vector<Vec2>> side, std::vector<std::vector<Vec2>> top) {
    auto nearest = [](const std::vector<std::vector<Vec2>>& lines, Vec2 p) {
        // 9 means far away: rust ends at 3.2, so a larger distance changes nothing, and an empty
        // list gives no joints.
        float best = 9;
        for (const std::vector<Vec2>& line : lines)
            for (size_t i = 1; i < line.size(); ++i)
                best = std::min(best, distance_to_segment({p, 0}, {line[i - 1], 0}, {line[i], 0}));
        return best;
    };
    // Everything is captured by value, so the finish keeps its lines after the caller's lists are
    // gone.
    return [=](const Spot& s) {
        Paint out = base(s);
        Vec3 p = s.position * 100.0f;
        // Steep faces read the side lines and upward ones the top lines; ends and underside get
        // none. The position is scaled by 100 because the lines are in centimetres.
        float d = std::abs(s.normal.x) > 0.45f ? nearest(side, {p.z, p.y})
                  : s.normal.y > 0.45f         ? nearest(top, {p.x, p.z})
                                               : 9;
        // The edges are given in reverse, so both values grow toward the line. At 0.4 the gap is
        // about 0.65; at 1.8 it is 0 and the rust 0.5, which is then halved.
        float gap = smoothstep(0.55f, 0.3f, d), rust = smoothstep(3.2f, 0.4f, d);
        out.color = lerp(out.color, out.color * Vec3(0.75f, 0.6f, 0.5f), rust * 0.5f);
        out.color = lerp(out.color, Vec3(0.008f), gap);
        out.height -= gap * 0.006f;
        return out;
    };
}

}  // namespace standin
