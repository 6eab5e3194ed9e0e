/*
 * Turns short lists of numbers into small solids by lofting, lathing and sweeping, and gathers
 * solids in a Gun that becomes a finished model. Parts and finishes pile up in the Gun first;
 * model then moves the parts in place, fixes the scale, dresses them and divides long edges near
 * the rear. mask dresses the same stored parts once more with other painters, so it depends on
 * what model left behind. The shape helpers keep no state.
 */
#include "standin/guns/kit/gun.h"

#include <algorithm>
#include <map>
#include <utility>

#include "engine/base/exact.h"

namespace standin {

Solid body_along_x(const std::vector<Station>& stations, int corner_steps) {
    std::vector<std::vector<Vec3>> sections;
    for (const Station& s : stations) {
        std::vector<Vec3> ring;
        // The radius stays just under half the shorter side so that half never turns negative: 40
        // high, 36 wide and round 15 give half = (3, 5). The floor of 0.01 keeps corner points
        // apart at round 0.
        float round = std::clamp(s.round, 0.01f, std::min(s.height, s.width) * 0.4999f);
        Vec2 half{s.width / 2 - round, s.height / 2 - round};
        // A ring gets 4 * (corner_steps + 1) points whatever its size, so rings match point for
        // point. A quarter ends at the angle where the next begins, but on another corner; the
        // line between them is the flat side. corner_steps must be at least 1, as it divides.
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
    Solid s =
        bar({{-w * 0.73f, top - base}, {w * 0.73f, top - base}, {w * 0.73f, top - 3}, {-w * 0.73f, top - 3}},
            x0, x1);
    // The last tooth needs no slot after it, hence the added 5. A length of 95 gives 10 teeth at a
    // step of 10, 4.8 long with 5.2 between, and the last ends 0.2 short of x1. Other lengths
    // stretch or shrink the step.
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
    // The slot's long side lies on the second axis. For out = +z that is cross(y, z) = +x, so it
    // runs along the gun. Near the vertical this product would vanish, so x is taken instead.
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
    for (size_t i = 0; i < path.size(); ++i)
        scales.push_back({1.25f - 0.55f * static_cast<float>(i) / static_cast<float>(path.size()), 1});
    return sweep(rounded_rect({}, {5, 6.5f}, 1.6f, 45), path, {0, 0, 1}, false, scales).moved(pivot);
}

Solid trigger_guard(float x0, float x1, float y_top, float depth, float width, float thick) {
    // The corners take r and 0.7 r, together at most 0.425 of the span, so their curves cannot
    // meet. Depth 30 and span 70 give min(16.5, 17.5) = 16.5.
    float r = std::min(depth * 0.55f, (x1 - x0) * 0.25f);
    Outline outer =
        outline({{x0, y_top}, {x0, y_top - depth, r}, {x1, y_top - depth, r * 0.7f}, {x1, y_top}}, 22.5f);
    std::vector<Vec3> path;
    for (Vec2 p : outer) path.push_back({p, 0});
    return sweep(rounded_rect({}, {thick, width}, 0.9f, 90), path);
}

Solid bore(float x, float radius) { return lathe({{x, 0}, {x, radius}, {x + 0.5f, radius}}, 16); }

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
    // Above mid the ear moves out by 0.3 mm for each mm of height. This comes before the mirror,
    // so the copy leans to its own side; done afterwards, both would lean toward +z.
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
    float foot = line - opening - ring * 0.6f;
    if (foot > y0)
        s.add(extrude(
            outline({{x - 6, y0}, {x + 6, y0}, {x + 1.8f, foot + 0.8f, 1}, {x - 1.8f, foot + 0.8f, 1}}),
            -opening * 0.85f, opening * 0.85f, 0.6f));
    return s;
}

Solid magazine(const Magazine& m) {
    auto at = [&](float t, float off) {
        // The centre line is a parabola and along is its direction at t. With lean 6, bend 52 and
        // length 164 the foot is 58 forward, but the line there heads (-110, -164). side is square
        // to that, so off moves across the magazine.
        Vec3 along{-m.lean - 2 * m.bend * t, -m.length, 0};
        Vec3 side = normalise(Vec3(-along.y, along.x, 0));
        return m.top + Vec3(-m.lean * t - m.bend * t * t, -m.length * t, 0) + side * off;
    };
    int steps = m.bend > 0 ? 10 : 1;
    std::vector<Vec3> path;
    for (int i = 0; i <= steps; ++i) path.push_back(at(static_cast<float>(i) / static_cast<float>(steps), 0));
    Solid s = sweep(rounded_rect({}, {m.depth, m.width}, m.round, 45), path);
    for (int r = 0; r < m.ribs; ++r) {
        // Spreads the ribs evenly between -0.29 and 0.29 of the depth: three give -1, 0 and 1
        // times that, and one gives 0 because the divisor is held at 1.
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
        float turn = degrees(static_cast<float>(exact::atan2(m.lean + 2 * m.bend, m.length)));
        s.add(block({0, 0, 0}, {m.depth + 5, m.plate, m.width + 3}, std::min(1.5f, m.plate * 0.3f))
                  .turned({0, 0, 1}, -turn)
                  .moved(at(1, 0)));
    }
    return s;
}

Solid recessed(const Solid& body, const Outline& pocket, float half_width, float depth) {
    // The extra 5 carries the cutter past the side. half_width must be the body's real one: 16.5
    // and depth 1 cut from 15.5 outward, and a thinner body would lose less or nothing.
    return cut(cut(body, extrude(pocket, half_width - depth, half_width + 5)),
               extrude(pocket, -half_width - 5, -half_width + depth));
}

Solid serrated(Solid slide, float x0, float x1, int count, float y0, float y1, float half_width, float depth,
               float lean) {
    // count must be at least 2, as one less than it divides here; the first and last grooves are
    // centred on x0 and x1.
    float step = (x1 - x0) / static_cast<float>(count - 1);
    for (int i = 0; i < count; ++i) {
        Solid groove = block({}, {step * 0.45f, y1 - y0, half_width}, 0)
                           .turned({0, 0, 1}, lean)
                           .moved({x0 + step * static_cast<float>(i), (y0 + y1) / 2, 0});
        // The block is half_width thick, so its middle at 1.5 * half_width - depth puts the inner
        // face at half_width - depth: for 12 and 0.9 it spans 11.1 to 23.1.
        for (float side : {1.0f, -1.0f})
            slide = cut(slide, groove.moved({0, 0, side * (half_width * 1.5f - depth)}));
    }
    return slide;
}

Solid ar_grip(Vec3 from, float lean, float length) {
    // A swell for the palm, a bulge between the fingers, a flat foot.
    float l = length / 92;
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

namespace {

// Starts as a copy of a, so whatever is not averaged below keeps a's value. The tangent's w is a
// sign, which averaging could spoil, so it is taken from a as well.
uint32_t add_middle(Surface& s, uint32_t a, uint32_t b) {
    const uint32_t made = s.copy_vertex(a);
    s.positions[made] = (s.positions[a] + s.positions[b]) * 0.5f;
    if (!s.normals.empty()) s.normals[made] = normalise(s.normals[a] + s.normals[b]);
    if (!s.uv.empty()) s.uv[made] = (s.uv[a] + s.uv[b]) * 0.5f;
    if (!s.tangents.empty())
        s.tangents[made] = Vec4(normalise(Vec3(s.tangents[a] + s.tangents[b])), s.tangents[a].w);
    return made;
}

// The game bends what comes close to the eye, vertex by vertex: a rail of two long triangles would stay straight
// while its screws sink away. So edges behind `from` are short.
void split_long(Surface& s, float from, float longest) {
    // A pass divides an edge once, so passes repeat until one finds nothing to divide: 0.3 with a
    // limit of 0.09 becomes 0.15, then 0.075. longest must be above zero or this would not end.
    for (bool again = true; std::exchange(again, false);) {
        // Triangles that share an edge may name it in opposite order; minmax gives them the same
        // key and so the same new vertex, which keeps the surface from cracking.
        std::map<std::pair<uint32_t, uint32_t>, uint32_t> middles;
        constexpr uint32_t kNone = ~0u;
        auto middle = [&](uint32_t a, uint32_t b) {
            const Vec3 p = s.positions[a], q = s.positions[b];
            if (glm::distance(p, q) <= longest || std::max(p.x, q.x) < from) return kNone;
            again = true;
            const auto [it, is_new] = middles.try_emplace(std::minmax(a, b), 0);
            if (is_new) it->second = add_middle(s, a, b);
            return it->second;
        };
        const std::vector<uint32_t> before = std::exchange(s.indices, {});
        for (size_t i = 0; i + 2 < before.size(); i += 3) {
            uint32_t v[3] = {before[i], before[i + 1], before[i + 2]}, m[3];
            for (size_t k = 0; k < 3; ++k) m[k] = middle(v[k], v[(k + 1) % 3]);
            // m[k] is the middle of the edge from v[k] to the next corner. Dividing one, two or
            // three edges makes two, three or four triangles; rotating v and m together keeps the
            // winding.
            const auto split = 3 - std::ranges::count(m, kNone);
            // Turned so that the undivided edge of two, or the divided one of one, comes where it is looked for.
            while ((split == 1 && m[0] == kNone) || (split == 2 && m[2] != kNone))
                std::rotate(v, v + 1, v + 3), std::rotate(m, m + 1, m + 3);
            if (split == 0) s.add_triangle(v[0], v[1], v[2]);
            if (split == 1) s.add_triangle(v[0], m[0], v[2]), s.add_triangle(m[0], v[1], v[2]);
            if (split >= 2) s.add_triangle(m[0], v[1], m[1]);
            if (split == 2) s.add_triangle(v[0], m[0], m[1]), s.add_triangle(v[0], m[1], v[2]);
            if (split == 3) {
                s.add_triangle(v[0], m[0], m[2]), s.add_triangle(m[2], m[1], v[2]);
                s.add_triangle(m[0], m[1], m[2]);
            }
        }
    }
    s.levels.clear();
}

}  // namespace

int Gun::finish(Finish finish) {
    finishes_.push_back(std::move(finish));
    return static_cast<int>(finishes_.size()) - 1;
}

void Gun::add(const std::string& node, const Solid& solid, int finish, float detail) {
    parts_.push_back({node, solid.finished(finish), {}, detail});
}

// Kept aside until model runs, so it may come before or after the parts it names. The last entry
// for a node wins, and a name without parts has no effect.
void Gun::origin(const std::string& node, Vec3 at) { origins_.push_back({node, at}); }

// Parts are changed where they are stored, so a second call would lift them again. Origins go
// through the same place as the solids: lift first, then the half turn, which negates y and z
// together and so does not mirror.
Model Gun::model(float lift, DressSettings settings) {
    auto place = [&](Vec3 p) {
        p.y += lift;
        return upside_down ? Vec3(p.x, -p.y, -p.z) : p;
    };
    for (Part& part : parts_) {
        part.solid = part.solid.shaped(place);
        for (const auto& [node, at] : origins_)
            if (node == part.node) part.origin = place(at);
    }
    settings.scale = 0.001f;
    dressed_ = settings;
    Model model = dress(name_, parts_, finishes_, settings);
    const Aabb box = model.bounds();
    // Edges are divided in the last 32 percent of the length toward +x, or everywhere if
    // upside_down: for a model from -0.325 to 0.325 the limit is 0.117.
    const float rear = upside_down ? -kInfinity : box.max.x - 0.32f * box.size().x;
    for (ModelNode& node : model.nodes)
        if (node.mesh)
            for (Surface& surface : node.mesh->surfaces) split_long(surface, rear, 0.09f);
    return model;
}

Bytes Gun::mask(const std::function<Vec3(const Spot& spot, int finish)>& paint) const {
    std::vector<Finish> looks;
    for (int i = 0; i < int(finishes_.size()); ++i)
        looks.push_back([=](const Spot& spot) {
            const Vec3 share = glm::clamp(paint(spot, i), 0.0f, 1.0f);
            return Paint{.color = srgb_to_linear(share)};  // as it is stored
        });
    // Needs model first, which has moved parts_ and filled dressed_; the same parts and settings
    // are what let this picture match the model's texture coordinates. It is read from the first
    // surface of the first node.
    const Model model = dress(name_, parts_, std::move(looks), dressed_);
    return write_png(model.nodes.front().mesh->surfaces.front().material->texture("albedo_tex")->image);
}

}  // namespace standin
