/*
 * Supplies the surface finishes and shared parts of the guns, and gathers them into one model. A
 * finish is a function from a surface spot to paint that holds its own copy of look and seed; the
 * named ones are settings of metal_finish and polymer_finish. The part functions return solids in
 * millimetres. A Gun collects finishes, parts and pivots, where a part needs its finish number
 * first, and model, called last, places them all and hands them to dress.
 */
#include "standin/guns_kit.h"

#include <algorithm>

#include "engine/base/exact.h"
#include "standin/kit/grain.h"

namespace standin {
namespace {

// Spots arrive in metres because model scales by 0.001. This brings them back to the millimetres
// in which the noise scales and outlines are given.
Vec3 mm(const Spot& spot) { return spot.position * 1000.0f; }

// Fine straight lines on a face, broken up along their way; each side of a box has its own.
float scratches(const Spot& spot, float degrees_off, uint32_t seed) {
    Vec3 p = mm(spot), n = glm::abs(spot.normal);
    // Drops the axis the face looks along most and keeps the other two, so lines are not smeared
    // on steep faces. The shifts of 300 and 600 send the other faces to distant parts of the
    // noise.
    Vec2 q = n.z >= n.x && n.z >= n.y ? Vec2(p.x, p.y)
             : n.y >= n.x             ? Vec2(p.x, p.z + 300)
                                      : Vec2(p.y, p.z + 600);
    // The angle is taken in radians: 0.25 gives c = 0.969 and s = 0.25.
    float c = 1 - 0.5f * degrees_off * degrees_off, s = degrees_off;  // small turns
    Vec2 turned{q.x * c - q.y * s, q.x * s + q.y * c};
    // The noise is sampled 20 times more finely across than along, which draws it out into lines;
    // the second sample breaks them into short runs.
    float line = lumps({turned.y * 0.9f, turned.x * 0.045f, 0}, seed),
          gate = lumps({turned.x * 0.06f, turned.y * 0.12f, 5}, seed + 5);
    return smoothstep(0.86f, 0.98f, line) * smoothstep(0.62f, 0.8f, gate);
}

}  // namespace

Finish metal_finish(Look look, uint32_t seed) {
    return [=](const Spot& spot) {
        Vec3 p = mm(spot);
        float broad = layers(p * 0.035f, 3, seed), fine = lumps(p * 0.9f, seed + 20);
        float bitten = layers(p * 0.35f, 3, seed + 30);
        // Bare metal along the edges, in rubbed patches and in scratches.
        float rub =
            spot.edge * 1.4f + (broad - 0.5f) * 1.1f + (bitten - 0.5f) * 0.65f - 0.92f + look.wear * 0.75f;
        // The edge factor keeps this wear off flat faces: at an edge value of 0.12 or less it is
        // zero, whatever the noise says. The last factor caps it by wear, so 0.5 gives at most
        // 0.8.
        float bare = smoothstep(0.0f, 0.35f, rub) * smoothstep(0.12f, 0.4f, spot.edge) *
                     std::min(1.0f, look.wear * 1.6f);
        // Scratches can reach flat faces, which the edge wear cannot. Taking the larger value
        // keeps the two from adding up where they meet.
        bare = std::max(bare,
                        look.wear * 0.55f *
                            std::max(scratches(spot, 0.25f, seed + 40), scratches(spot, -0.6f, seed + 50)));
        float dirt = look.dirt * clamp01(spot.groove * 0.8f + (0.75f - spot.open) * 1.1f) * (0.5f + bitten);
        Paint out;
        Vec3 base = look.color * (0.84f + 0.32f * broad) * (0.93f + 0.14f * fine);
        // Dirt goes on after the bare metal so that it covers worn places too, up to 60 percent.
        out.color = lerp(lerp(base, look.bare, bare), Vec3(0.035f, 0.028f, 0.02f), clamp01(dirt) * 0.6f);
        out.roughness = clamp01(
            lerp(look.roughness + (broad - 0.5f) * 0.22f + (fine - 0.5f) * 0.06f, look.bare_roughness, bare) +
            dirt * 0.25f);
        out.metallic = lerp(lerp(look.metallic, look.bare_metallic, bare), 0.0f, clamp01(dirt) * 0.5f);
        // Worked out in millimetres and turned into metres at the end. Bare spots lie up to 0.03
        // mm lower, as if the coating were gone.
        out.height = (look.grain * (fine - 0.5f) - 0.03f * bare) * 0.001f;
        return out;
    };
}

Finish polymer_finish(Look look, uint32_t seed) {
    return [=](const Spot& spot) {
        Vec3 p = mm(spot);
        float broad = layers(p * 0.03f, 3, seed),
              pores = lumps(p * 0.75f, seed + 9) * 0.6f + lumps(p * 1.3f, seed + 10) * 0.4f;
        // Handled edges turn smooth and a little lighter.
        float rubbed = smoothstep(0.2f, 0.9f, spot.edge + (broad - 0.5f) * 0.8f) * look.wear;
        float dust = look.dirt * clamp01(spot.groove * 0.6f + (0.8f - spot.open)) *
                     (0.4f + layers(p * 0.2f, 2, seed + 15));
        float scuff = scratches(spot, 0.35f, seed + 40) * look.wear * 0.6f;
        Paint out;
        out.color =
            lerp(look.color * (0.88f + 0.24f * broad), look.bare, clamp01(rubbed * 0.5f + scuff * 0.7f));
        out.color = lerp(out.color, Vec3(0.09f, 0.078f, 0.06f), clamp01(dust) * 0.3f);
        out.roughness = clamp01(look.roughness + (pores - 0.5f) * 0.12f - rubbed * 0.16f + dust * 0.15f +
                                (broad - 0.5f) * 0.1f);
        out.metallic = look.metallic;
        // Rubbing flattens the grain along with lowering the roughness, so handled edges look
        // smooth in both ways.
        out.height = look.grain * (pores - 0.5f) * (1 - rubbed * 0.7f) * 0.001f;
        return out;
    };
}

Finish wood_finish(Vec3 light, Vec3 dark, Vec3 grain_along, uint32_t seed) {
    return [=](const Spot& spot) {
        Vec3 p = mm(spot);
        // Splits the point into its way along the grain and the rest across it. grain_along must
        // have length 1, or the rest is not square to the grain.
        float way = glm::dot(p, grain_along);
        Vec3 off = p - grain_along * way;
        // Rings about a heart that lies outside the piece and wanders along it.
        Vec3 drift = Vec3(0, layers(Vec3(way * 0.008f, 0, 0), 2, seed),
                          layers(Vec3(way * 0.008f, 3, 0), 2, seed + 1)) *
                     26.0f;
        float radius = glm::length(off + drift + Vec3(0, 34, 21)) +
                       (layers(p * Vec3(0.012f, 0.06f, 0.06f), 2, seed + 2) - 0.5f) * 9;
        // Gives one ring every 1 / 0.32 = 3.1 mm; the next line keeps just the place within the
        // ring, from 0 to 1.
        float ring = radius * 0.32f;
        ring -= std::floor(ring);
        float late = smoothstep(0.25f, 0.85f, ring) * smoothstep(1.0f, 0.93f, ring);
        Vec3 stretched = off * 1.9f + grain_along * (way * 0.05f);
        float fibres = lumps(stretched, seed + 3),
              pores = smoothstep(0.72f, 0.88f, lumps(off * 3.1f + grain_along * (way * 0.11f), seed + 4));
        float broad = layers(p * 0.02f, 3, seed + 5);
        float worn = smoothstep(0.3f, 1.0f, spot.edge + (broad - 0.5f));
        float dirt = clamp01((0.85f - spot.open) * 1.2f + spot.groove * 0.5f);
        float dent = smoothstep(0.32f, 0.1f, dots(p * 0.045f, seed + 6)) *
                     smoothstep(0.5f, 0.8f, lumps(p * 0.02f, seed + 7));
        Paint out;
        float k = clamp01(late * 0.65f + (fibres - 0.5f) * 0.55f + (0.5f - broad) * 0.7f + 0.15f);
        out.color = lerp(light, dark, k) * (1 - 0.45f * pores);
        out.color = lerp(out.color, light * 1.25f, worn * 0.45f);
        out.color = lerp(out.color, dark * 0.35f, clamp01(dirt * 0.55f + dent * 0.45f));
        out.roughness = clamp01(0.36f + 0.16f * broad + 0.18f * pores + 0.22f * worn + 0.2f * dirt);
        out.height = (-0.05f * pores - 0.02f * late - 0.12f * dent) * 0.001f;
        return out;
    };
}

// Wraps another finish and changes only spots inside area, given in millimetres in the x-y plane,
// on faces turned far enough towards z. With an empty area the loop does not run and the base
// paint comes back as it was.
Finish checkered(Finish base, Outline area, float pitch, float depth) {
    return [=](const Spot& spot) {
        Paint out = base(spot);
        if (std::abs(spot.normal.z) < 0.45f) return out;
        Vec3 p = mm(spot);
        bool in = false;
        float border = 1e9f;
        for (size_t i = 0, k = area.size() - 1; i < area.size(); k = i++) {
            Vec2 a = area[i], b = area[k];
            border = std::min(border, distance_to_segment({p.x, p.y, 0}, {a, 0}, {b, 0}));
            // Even-odd test: each edge crossed by a line from the spot flips in. The first half
            // holds only if the ends differ in y, so the division never meets zero.
            if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (p.y - a.y) / (b.y - a.y) * (b.x - a.x)) in = !in;
        }
        if (!in) return out;
        float u = (p.x + p.y * 0.6f) / pitch, v = (p.x - p.y * 0.6f) / pitch;
        u = std::abs(u - std::floor(u) - 0.5f),
        v = std::abs(v - std::floor(v) - 0.5f);  // 0 in the middle of a diamond
        // peak is 1 in the middle of a diamond and 0 on its lines, where the surface sinks by the
        // full depth. line leaves the outer 0.5 mm of the area plain and fades in up to 1.1 mm.
        float peak = 1 - 2 * std::max(u, v), line = smoothstep(0.5f, 1.1f, border);
        out.height += depth * (peak - 1) * 0.001f * line;
        out.color *= lerp(1.0f, 0.6f + 0.5f * peak, line);
        out.roughness = clamp01(out.roughness + 0.12f * line * (1 - peak));
        return out;
    };
}

Finish parkerised(uint32_t seed) {
    return metal_finish(
        {Vec3(0.052f, 0.053f, 0.056f), 0.5f, 0.75f, 0.02f, Vec3(0.36f, 0.35f, 0.34f), 0.3f, 1, 0.5f, 0.5f},
        seed);
}
Finish blued(uint32_t seed) {
    return metal_finish(
        {Vec3(0.034f, 0.034f, 0.036f), 0.38f, 0.8f, 0.008f, Vec3(0.4f, 0.39f, 0.38f), 0.28f, 1, 0.5f, 0.4f},
        seed);
}
Finish bright_steel(uint32_t seed) {
    return metal_finish({Vec3(0.5f, 0.5f, 0.49f), 0.27f, 1, 0.004f, Vec3(0.62f), 0.2f, 1, 0.4f, 0.5f}, seed);
}
Finish black_polymer(uint32_t seed) {
    return polymer_finish({Vec3(0.02f, 0.02f, 0.021f), 0.62f, 0, 0.05f, Vec3(0.055f), 0.4f, 0, 0.5f, 0.5f},
                          seed);
}
Finish anodised(Vec3 color, uint32_t seed) {
    return metal_finish({color, 0.52f, 0.35f, 0.012f, Vec3(0.55f, 0.55f, 0.56f), 0.35f, 1, 0.35f, 0.4f},
                        seed);
}
Finish rubber(uint32_t seed) {
    return polymer_finish({Vec3(0.014f), 0.85f, 0, 0.04f, Vec3(0.03f), 0.7f, 0, 0.3f, 0.8f}, seed);
}
Finish brass(uint32_t seed) {
    return metal_finish(
        {Vec3(0.62f, 0.42f, 0.16f), 0.3f, 1, 0, Vec3(0.75f, 0.55f, 0.25f), 0.2f, 1, 0.3f, 0.5f}, seed);
}
Finish painted(Vec3 color, uint32_t seed) {
    return metal_finish({color, 0.55f, 0, 0.015f, Vec3(0.3f), 0.35f, 0.9f, 0.45f, 0.5f}, seed);
}

// --- parts
// ---------------------------------------------------------------------------------------------------

Solid body_along_x(const std::vector<Station>& stations, int corner_steps) {
    // Each station becomes a ring of 4 * (corner_steps + 1) points, the same number for each, so
    // that the rings match up in loft. corner_steps must be at least 1, as it is a divisor.
    std::vector<std::vector<Vec3>> sections;
    for (const Station& s : stations) {
        std::vector<Vec3> ring;
        // Staying just under half the shorter side keeps the straight parts from shrinking to
        // nothing: 40 high, 24 wide and round 8 leave half = (4, 12). Sides of 0.02 mm or less
        // would put the clamp's limits in the wrong order.
        float round = std::clamp(s.round, 0.01f, std::min(s.height, s.width) * 0.4999f);
        Vec2 half{s.width / 2 - round, s.height / 2 - round};
        for (int q = 0; q < 4; ++q)
            for (int k = 0; k <= corner_steps; ++k) {
                double a = (q + static_cast<double>(k) / corner_steps) * 1.5707963267948966;
                Vec2 cs{static_cast<float>(exact::cos(a)), static_cast<float>(exact::sin(a))};
                Vec2 corner{q == 0 || q == 3 ? half.x : -half.x, q < 2 ? half.y : -half.y};
                Vec2 p = corner + cs * round;
                ring.push_back({s.x, s.y + p.y, s.z + p.x});
            }
        sections.push_back(ring);
    }
    return loft(sections);
}

// With a lean of 22, a station at x = 92 ends up 34.5 mm behind from and 85.3 mm below it.
Solid hung(const std::vector<Station>& stations, Vec3 from, float lean, int corner_steps) {
    // x downward and y forward become a grip that leans back.
    return body_along_x(stations, corner_steps).turned({0, 0, 1}, -90 + lean).moved(from);
}

Solid rail(float x0, float x1, float top, float width, float base) {
    // The known profile: a neck, two slanted flanks, a flat top; slots every 10 mm.
    float w = width / 2;
    Outline section{{-w * 0.74f, top - base}, {w * 0.74f, top - base}, {w * 0.74f, top - 4.2f},
                    {w, top - 2.6f},          {w, top - 1.6f},         {w * 0.74f, top},
                    {-w * 0.74f, top},        {-w, top - 1.6f},        {-w, top - 2.6f},
                    {-w * 0.74f, top - 4.2f}};
    // This core, up to 3 mm below the top, joins the teeth into one strip and forms the floor of
    // the slots.
    Solid s =
        bar({{-w * 0.73f, top - base}, {w * 0.73f, top - base}, {w * 0.73f, top - 3}, {-w * 0.73f, top - 3}},
            x0, x1);
    // The added 5 makes up for the slot after the last tooth, which so ends 0.2 mm short of x1.
    // From -294 to 188 the sum gives 48.7, hence 49 teeth at a step of 9.94 mm.
    int teeth = std::max(1, round_i((x1 - x0 + 5) / 10));
    float step = (x1 - x0 + 5) / static_cast<float>(teeth);
    for (int i = 0; i < teeth; ++i) {
        float x = x0 + static_cast<float>(i) * step;
        s.add(bar(section, x, x + step - 5.2f));
    }
    return s;
}

Solid screw(Vec3 at, Vec3 out, float radius, bool hex) {
    Solid head = lathe({{-1, radius}, {0.5f, radius}, {0.9f, radius * 0.82f}}, 14);
    Solid slot = hex ? lathe({{0.2f, radius * 0.5f}, {2, radius * 0.5f}}, 6)
                     : block({0.9f, 0, 0}, {1, radius * 3, radius * 0.3f});
    Vec3 x = normalise(out);
    // For a screw that points almost straight up or down, the cross product with the y axis would
    // fade to zero, so x serves as the second axis.
    Mat3 basis = Mat3(x, std::abs(x.y) > 0.9f ? Vec3(1, 0, 0) : glm::cross(Vec3(0, 1, 0), x), Vec3(0));
    basis[2] = glm::cross(basis[0], basis[1]);
    return cut(head, slot).placed({basis, at});
}

Solid pin(float x, float y, float half_width, float radius) {
    Solid s = lathe({{-half_width - 0.5f, radius * 0.8f},
                     {-half_width, radius},
                     {half_width, radius},
                     {half_width + 0.5f, radius * 0.8f}},
                    12);
    return s.turned({0, 1, 0}, 90).moved({x, y, 0});
}

Solid ribs(float x0, float x1, int count, Vec3 size, Vec3 middle, float lean) {
    Solid s;
    for (int i = 0; i < count; ++i) {
        // A single rib goes to the middle, which also avoids dividing by zero.
        float x = lerp(x0, x1, count > 1 ? static_cast<float>(i) / static_cast<float>(count - 1) : 0.5f);
        s.add(block({}, size, std::min(size.x, size.z) * 0.3f)
                  .turned({0, 0, 1}, lean)
                  .moved(middle + Vec3(x, 0, 0)));
    }
    return s;
}

Solid trigger(Vec3 pivot, float length) {
    // A hook that curves forward at its tip.
    std::vector<Vec3> path =
        curve({{2, 2, 0}, {-0.5f, -length * 0.3f, 0}, {-1.5f, -length * 0.62f, 0}, {-5.5f, -length, 0}}, 3);
    std::vector<Vec2> scales;
    // One scale per path point, from 1.25 at the pivot to just above 0.7 at the tip.
    for (size_t i = 0; i < path.size(); ++i)
        scales.push_back({1.25f - 0.55f * static_cast<float>(i) / static_cast<float>(path.size()), 1});
    return sweep(rounded_rect({}, {5, 6.5f}, 1.6f, 45), path, {0, 0, 1}, false, scales).moved(pivot);
}

Solid trigger_guard(float x0, float x1, float y_top, float depth, float width, float thick) {
    // Depth and length both limit the bend: 23 deep and 68 long gives the smaller of 12.65 and 17.
    float r = std::min(depth * 0.55f, (x1 - x0) * 0.25f);
    Outline outer =
        outline({{x0, y_top}, {x0, y_top - depth, r}, {x1, y_top - depth, r * 0.7f}, {x1, y_top}}, 22.5f);
    std::vector<Vec3> path;
    for (Vec2 p : outer) path.push_back({p, 0});
    return sweep(rounded_rect({}, {thick, width}, 0.9f, 90), path);
}

Solid bore(float x, float radius) { return lathe({{x, 0}, {x, radius}, {x + 0.5f, radius}}, 16); }

// Leads the outer profile to the inner radius and back to its start, so the lathe turns a ring
// with an open middle. The profile must not be empty and has to run from one end in x to the
// other.
Solid hoop(std::vector<Vec2> profile, float inner, int sides, Vec3 centre) {
    float x0 = profile.front().x, x1 = profile.back().x;
    profile.insert(profile.begin(), {x0, inner});
    profile.push_back({x1, inner});
    profile.push_back({x0, inner});
    return lathe(profile, sides, centre);
}

Solid cartridge_case(Vec3 at, float length, float radius) {
    return lathe({{0, radius},
                  {-1.2f, radius},
                  {-1.8f, radius * 0.85f},
                  {-2.8f, radius * 0.95f},
                  {-length * 0.82f, radius * 0.93f},
                  {-length * 0.92f, radius * 0.62f},
                  {-length, radius * 0.62f}},
                 12, at);
}

Solid bullet(Vec3 at, float length, float radius) {
    return lathe(
        {{0, radius}, {-length * 0.4f, radius}, {-length * 0.75f, radius * 0.65f}, {-length, radius * 0.15f}},
        12, at);
}

Solid front_post(float x, float y0, float tip, float width) {
    return block({x, (y0 + tip) / 2, 0}, {width * 1.3f, tip - y0, width}, 0.25f);
}

Solid side_ears(float x, float y0, float tip, float gap, float depth) {
    // They lean outward, so that the post stands free between them.
    float top = tip - 3.5f, h = depth / 2;
    Solid ear = extrude(
        outline({{x - h, y0}, {x + h, y0}, {x + h * 0.7f, top, h * 0.5f}, {x - h * 0.7f, top, h * 0.5f}}),
        gap / 2, gap / 2 + 2.4f, 0.5f);
    float mid = lerp(y0, top, 0.55f);
    // The lean starts at 55 percent of the height and adds 0.3 mm per mm: between 50 and 72.5 it
    // starts at 62.4 and reaches 3 mm. The mirror comes last, so that the other ear leans the
    // opposite way.
    return ear.shaped([=](Vec3 p) { return Vec3(p.x, p.y, p.z + std::max(0.0f, p.y - mid) * 0.3f); })
        .with_mirror();
}

Solid peep(float x, float y0, float line, float opening, float ring) {
    Solid s = lathe({{-1.6f, opening},
                     {-1.1f, opening + ring},
                     {1.1f, opening + ring},
                     {1.6f, opening},
                     {-1.6f, opening}},
                    24, {x, line, 0});
    // The stem ends 0.8 mm above foot, within the ring's wall; a ring under about 1.4 mm would let
    // it into the opening. If the base already reaches foot, no stem is made.
    float foot = line - opening - ring * 0.6f;
    if (foot > y0)
        s.add(extrude(
            outline({{x - 6, y0}, {x + 6, y0}, {x + 1.8f, foot + 0.8f, 1}, {x - 1.8f, foot + 0.8f, 1}}),
            -opening * 0.85f, opening * 0.85f, 0.6f));
    return s;
}

Solid magazine(const Magazine& m) {
    auto at = [&](float t, float off) {
        // The slope of the centre line at t, which runs from 0 at the top to 1 at the foot. side
        // is square to it, so off shifts a point across the magazine even where it bends.
        Vec3 along{-m.lean - 2 * m.bend * t, -m.length, 0};
        Vec3 side = normalise(Vec3(-along.y, along.x, 0));
        return m.top + Vec3(-m.lean * t - m.bend * t * t, -m.length * t, 0) + side * off;
    };
    int steps = m.bend > 0 ? 10 : 1;
    std::vector<Vec3> path;
    for (int i = 0; i <= steps; ++i) path.push_back(at(static_cast<float>(i) / static_cast<float>(steps), 0));
    Solid s = sweep(rounded_rect({}, {m.depth, m.width}, m.round, 45), path);
    for (int r = 0; r < m.ribs; ++r) {
        // Spreads the ribs evenly about the centre line: three sit at -0.29, 0 and 0.29 of the
        // depth. A lone rib gets 0, and the max keeps the divisor above zero.
        float off = m.depth * 0.29f * static_cast<float>(2 * r - m.ribs + 1) /
                    static_cast<float>(std::max(m.ribs - 1, 1));
        std::vector<Vec3> rib;
        for (int i = 0; i <= steps; ++i)
            rib.push_back(at(lerp(0.36f, 0.93f, static_cast<float>(i) / static_cast<float>(steps)), off));
        s.add(sweep(outline({{-m.depth * 0.07f, -m.width / 2 - 1.2f, 1},
                             {m.depth * 0.07f, -m.width / 2 - 1.2f, 1},
                             {m.depth * 0.07f, m.width / 2 + 1.2f, 1},
                             {-m.depth * 0.07f, m.width / 2 + 1.2f, 1}},
                            90),
                    rib));
    }
    if (m.plate > 0) {
        // Takes the slope at the foot so that the plate sits square to the curve: lean 4, bend 22
        // and length 152 give atan(48 / 152) = 17.5 degrees.
        float turn = degrees(static_cast<float>(exact::atan2(m.lean + 2 * m.bend, m.length)));
        s.add(block({0, 0, 0}, {m.depth + 5, m.plate, m.width + 3}, std::min(1.5f, m.plate * 0.3f))
                  .turned({0, 0, 1}, -turn)
                  .moved(at(1, 0)));
    }
    return s;
}

// Cuts the same pocket into both sides. half_width must be the body's real half thickness, and the
// extra 5 mm lets the cutter start clear of the surface.
Solid recessed(const Solid& body, const Outline& pocket, float half_width, float depth) {
    return cut(cut(body, extrude(pocket, half_width - depth, half_width + 5)),
               extrude(pocket, -half_width - 5, -half_width + depth));
}

Solid serrated(Solid slide, float x0, float x1, int count, float y0, float y1, float half_width, float depth,
               float lean) {
    // The count must be at least 2, or this divides by zero.
    float step = (x1 - x0) / static_cast<float>(count - 1);
    for (int i = 0; i < count; ++i) {
        Solid groove = block({}, {step * 0.45f, y1 - y0, half_width}, 0)
                           .turned({0, 0, 1}, lean)
                           .moved({x0 + step * static_cast<float>(i), (y0 + y1) / 2, 0});
        // The cutter is half_width thick, so this puts its inner face at half_width - depth: with
        // 12 and 1 it is centred on 17 and spans 11 to 23.
        for (float side : {1.0f, -1.0f})
            slide = cut(slide, groove.moved({0, 0, side * (half_width * 1.5f - depth)}));
    }
    return slide;
}

Solid ar_grip(Vec3 from, float lean, float length) {
    // A swell for the palm, a bulge between the fingers, a flat foot.
    float l = length / 92;
    // length stretches the spacing but not the girth. The first station stays at -6, so the top
    // reaches above from by the same amount on a grip of any length.
    return hung({{-6, 1, 40, 24, 8},
                 {8 * l, 1, 37, 26, 10},
                 {22 * l, 0.5f, 35, 28, 12},
                 {32 * l, 2.5f, 39, 28.5f, 12},
                 {42 * l, 0, 35.5f, 29, 12},
                 {66 * l, -1, 38, 30, 12.5f},
                 {84 * l, -2, 42, 30, 12},
                 {92 * l, -2, 42, 29, 11},
                 {94 * l, -2, 39, 26, 10}},
                from, lean, 4);
}

// --- the whole gun
// -------------------------------------------------------------------------------------------

int Gun::finish(Finish finish) {
    // A finish's place in the list is its number. The list only grows here, so numbers given out
    // earlier stay valid.
    finishes_.push_back(std::move(finish));
    return static_cast<int>(finishes_.size()) - 1;
}

void Gun::add(const std::string& node, const Solid& solid, int finish, float detail) {
    parts_.push_back({node, solid.finished(finish), {}, detail});
}

// Only noted here and matched by name in model, so it may come before or after the parts. A name
// without parts has no effect, and of two for one node the later wins.
void Gun::origin(const std::string& node, Vec3 at) { origins_.push_back({node, at}); }

// Call it once per gun: it moves the stored parts in place, so a second call would lift and turn
// them again.
Model Gun::model(float lift, DressSettings settings) {
    auto place = [&](Vec3 p) {
        p.y += lift;
        // Negating two axes makes a half turn about x; negating one would mirror the gun. The lift
        // is added first, so on a turned gun it ends up pointing down.
        return upside_down ? Vec3(p.x, -p.y, -p.z) : p;
    };
    for (Part& part : parts_) {
        part.solid = part.solid.shaped(place);
        for (const auto& [node, at] : origins_)
            if (node == part.node) part.origin = place(at);
    }
    // Replaces any scale the caller set, since the parts are in millimetres and the finishes count
    // on metres.
    settings.scale = 0.001f;
    return dress(name_, parts_, finishes_, settings);
}

}  // namespace standin
