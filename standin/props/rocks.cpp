// Three boulders, from pebble to cliff, a fallen trunk and a wall of sandbags.
#include "engine/base/exact.h"
#include "standin/kit/field.h"
#include "standin/kit/grain.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// A ball cut by planes, as stone breaks, with its corners worn round.
Solid boulder(Vec3 size, uint32_t seed, int planes, float round) {
    // Each cut is a direction and its distance from the centre, in shares of the boulder's size.
    std::vector<std::pair<Vec3, float>> cuts;
    for (int i = 0; i < planes; ++i) {
        auto one = [&](int k) { return unit(cell_bits(i, k, 1, seed)); };
        // The height part runs from -0.25 to 1.1, so most cuts fall on the sides and top; the
        // underside has its own plane below.
        Vec3 n = normalise(Vec3(one(0) * 2 - 1, one(1) * 1.35f - 0.25f, one(2) * 2 - 1));
        cuts.push_back({n, 0.38f + 0.1f * one(3)});
    }
    cuts.push_back({Vec3(0, -1, 0), 0.3f});  // it lies on a broad foot
    Vec3 half = size * 0.5f;
    Field field(
        [=](Vec3 p) {
            // Dividing by the size lets the same cuts serve any proportions; the centre is half
            // the height above the ground.
            Vec3 q = (p - Vec3(0, half.y, 0)) / size;
            // The farthest plane counts, and softly those that are near to it.
            float most = -9, sum = 0;
            for (const auto& [n, away] : cuts) most = std::max(most, glm::dot(q, n) - away);
            for (const auto& [n, away] : cuts) {
                // Taking off the largest value first keeps each exponent at or below 0, so nothing
                // overflows, and the farthest plane itself adds exactly 1, so the logarithm is at
                // least 0. Where two planes tie, the surface is worn by round * ln 2, about 0.012
                // for a `round` of 0.018. `round` must be above 0.
                float behind = (glm::dot(q, n) - away - most) / round;
                if (behind > -8) sum += float(exact::exp(double(behind)));
            }
            float d = most + round * float(exact::log(double(sum)));
            d += (layers(q * 4.5f, 3, seed) - 0.5f) * 0.07f;
            // Goes back from shares to centimetres by the shortest side, which does not overstate
            // the distance to a plane in any direction; 0.8 lowers it further.
            return d * std::min({size.x, size.y, size.z}) * 0.8f;
        },
        {Vec3(-size.x, -size.y * 0.3f, -size.z), Vec3(size.x, size.y * 1.5f, size.z)});
    return mesh(field, std::max(size.x, size.z) / 34, 900);
}

Bytes make_rock(const char* name, Vec3 size, uint32_t seed, int planes, float round, Stone look) {
    Thing it(name, size);
    Vec3 cm = size * 100.0f;
    Solid s = boulder(cm, seed, planes, round);
    Aabb box = s.bounds();
    // The cuts leave the boulder smaller than was asked, so its box is stretched to the exact
    // size, with its foot at y 0 and its middle on the axis. The box must be measured before this.
    s = s.shaped([=](Vec3 p) { return (p - box.min) / box.size() * cm - Vec3(cm.x / 2, 0, cm.z / 2); });
    it.add(s, it.finish(aged(stone(look, seed),
                             {.dirt = 0.3f, .splash = 0.25f, .streaks = 0.25f, .moss = 0.22f}, seed)));
    it.crease = 62;
    it.wear = 0.04f;
    return it.file();
}
const Asset a(prop("rocha_a"), [] { return make_rock("rocha_a", {1.17f, 1, 1.6f}, 803, 15, 0.018f, {}); });
const Asset b(prop("rocha_b"), [] {
    return make_rock("rocha_b", {1.28f, 1, 1.75f}, 811, 22, 0.03f,
                     {.light = {0.36f, 0.325f, 0.28f}, .dark = {0.15f, 0.13f, 0.11f}});
});
const Asset c(prop("rocha_c"), [] {
    return make_rock("rocha_c", {1.9f, 1, 1.4f}, 827, 17, 0.022f,
                     {.light = {0.31f, 0.3f, 0.285f}, .dark = {0.12f, 0.115f, 0.11f}});
});

Bytes make_log() {
    Thing it("tronco_caido", {3.2f, 0.55f, 0.6f});
    // Bare wood shows where the bark came off and at the ends.
    Finish wood = timber({{0.36f, 0.24f, 0.14f}, {0.17f, 0.1f, 0.055f}, {1, 0, 0}, 0.7f, 0, 1.5f}, 834);
    Finish skin = marked(bark({1, 0, 0}, 831), wood, [](const Spot& s) {
        // The noise is sampled about three times more slowly along x, so bare patches are long in
        // the direction of the trunk. Faces that look along x, the sawn ends, turn to wood
        // whatever the noise says.
        float off = smoothstep(0.6f, 0.64f, layers(s.position * Vec3(1.6f, 5, 5), 3, 835));
        return std::max(off, smoothstep(0.75f, 0.85f, std::abs(s.normal.x)));
    });
    int all = it.finish(aged(skin, {.dirt = 0.4f, .splash = 0.6f, .streaks = 0.2f, .moss = 0.62f}));
    std::vector<Vec3> path;
    std::vector<Vec2> scales;
    for (int i = 0; i <= 15; ++i) {
        float t = float(i) / 15, x = -156 + 300 * t;
        path.push_back({x, 21 - 3 * t + 2.4f * float(exact::sin(t * 7.0)), 3 * float(exact::sin(t * 5.0))});
        // The radius falls from about 21.8 at the butt to 14.8 at the thin end. The swelling is
        // left out for the last two rings.
        scales.push_back(Vec2(1.12f - 0.36f * t + (t > 0.92f ? 0.0f : 0.04f * float(exact::sin(t * 23.0)))));
    }
    it.node = "tronco";
    it.add(dented(sweep(circle({}, 19.5f, 14), path, {0, 1, 0}, false, scales), 2.2f, 26, 5), all);
    for (Vec3 stub : {Vec3(-40, 10, 1), Vec3(45, 8, -1), Vec3(90, 12, 0.6f)}) {
        // The z of a stub is its lean to the side: 1 starts it 8 off the middle and ends it 25
        // off. It starts at height 24, inside the trunk, so its foot is hidden.
        Vec3 from{stub.x, 24, stub.z * 8}, to = from + Vec3(6, 15 + stub.y, stub.z * 17);
        it.add(pipe(curve({from, lerp(from, to, 0.6f) + Vec3(2, 0, 0), to}, 2), 4.2f, 7), all);
    }
    it.node = "raizes";
    for (int i = 0; i < 9; ++i) {
        // 0.698 is a ninth of a turn, so the roots go evenly round the butt.
        double a = i * 0.698 + 0.2;
        Vec3 out{0, float(exact::cos(a)), float(exact::sin(a))};
        float reach = 24 + 7 * unit(cell_bits(i, 3, 0, 836));
        // The butt's middle is 21 above the ground. A root of 31 straight down would go 10 under;
        // at three quarters it goes just over 2.
        if (out.y < -0.5f) reach *= 0.75f;
        // A root starts 8 inside the trunk, which hides its thick end, and finishes 7 beyond the
        // butt.
        Vec3 from = path[0] + out * 9.0f + Vec3(8, 0, 0),
             mid = path[0] + out * (reach * 0.65f) + Vec3(-2, 0, 0),
             to = path[0] + out * reach + Vec3(-7, 0, 0);
        std::vector<Vec3> root = curve({from, mid, to}, 3);
        std::vector<Vec2> thin;
        for (size_t k = 0; k < root.size(); ++k)
            thin.push_back(Vec2(1.3f - 0.9f * float(k) / float(root.size() - 1)));
        // A root always moves away from the axis, so its way is not parallel to x and this cross
        // product has a length.
        Vec3 side = normalise(glm::cross(to - from, Vec3(1, 0, 0)));
        it.add(sweep(circle({}, 6, 7), root, side, false, thin), all);
    }
    it.wear = 0.03f;
    return it.file();
}
const Asset log(prop("tronco_caido"), make_log);

// A full sack that lies along z: six-sided, its ends pinched where it is sewn. What touches its neighbours is left out:
// the underside, and the lower half of the side toward -x.
Solid sack(float wide, float high, float length, bool leans) {
    // The cross-section goes counterclockwise from the lower right, so the edge from the last
    // point back to the first is the underside.
    constexpr Vec2 kRound[] = {{0.33f, -0.5f}, {0.5f, -0.04f},  {0.3f, 0.46f},
                               {-0.3f, 0.46f}, {-0.5f, -0.04f}, {-0.33f, -0.5f}};
    std::vector<std::vector<Vec3>> rings;
    // x is the place along the sack, y the share of the width and z that of the height. For a sack
    // of 44 by 24 by 56 the first ring is at -28, three quarters as wide and half as high.
    for (const Vec3 ring :
         {Vec3(-0.5f, 0.74f, 0.5f), Vec3(-0.3f, 1, 1), Vec3(0.3f, 1, 1), Vec3(0.5f, 0.74f, 0.5f)}) {
        std::vector<Vec3>& points = rings.emplace_back();
        for (const Vec2 p : kRound)
            points.push_back(
                {p.x * wide * ring.y, (p.y * ring.z - 0.06f * (1 - ring.z)) * high, ring.x * length});
    }
    Solid s = loft(rings);
    // Only faces go; the points stay, so the indices of the faces that are left still hold.
    std::erase_if(s.faces, [&](const Solid::Face& f) {
        const Vec3 a = s.points[f.a], b = s.points[f.b], c = s.points[f.c];
        const Vec3 out = normalise(glm::cross(b - a, c - a));
        return out.y < -0.8f || (leans && out.x < -0.6f && out.y < 0);
    });
    return s;
}

Bytes make_sandbags() {
    Thing it("sack_trench", {0.9f, 1.1f, 3.16f});
    Finish jute = cloth({0.3f, 0.235f, 0.15f}, 1.6f, 841);
    Finish woven = [=](const Spot& s) {
        Paint out = jute(s);
        // Two noises, one stretched sideways and one upward, are multiplied, which gives crossing
        // threads.
        const float weave =
            lumps(s.position * Vec3(90, 260, 90), 844) * lumps(s.position * Vec3(260, 90, 260), 845);
        out.color *= (0.66f + 0.4f * unit(cell_bits(s.part, 3, 4, 842))) * (0.75f + weave);
        out.height += 0.0016f * weave;
        return out;
    };
    int skin = it.finish(aged(woven, {.dirt = 0.75f, .splash = 0.8f, .streaks = 0.45f, .moss = 0.12f}));
    // Five courses, laid like bricks, two sacks deep but for the last. They collide as they are drawn, so there are few
    // triangles; a handful of sacks is painted and lies in many places.
    constexpr int kPainted = 9;
    // Hidden-sided sacks are dealt into nine groups by n * 5 % 9, which sends neighbours to
    // different groups (0, 5, 1, 6 and so on), so the same painted sack does not lie next to
    // itself in a row.
    std::vector<Transform> places[kPainted], whole;
    int n = 0;
    for (int course = 0; course < 5; ++course)
        for (int side = 0; side < (course < 4 ? 2 : 1); ++side)
            for (int i = 0, count = course % 2 ? 5 : 6; i < count; ++i, ++n) {
                auto by = [&](int k) { return unit(cell_bits(n, k, 0, 843)) * 2 - 1; };
                // Each course steps 2.6 inward, from 22.5 at the bottom to 14.7, and the last lies
                // in the middle. Rows of six and five are both centred, which shifts the joints by
                // half a step, 26.25.
                const float out = course == 4 ? 0 : 22.5f - 2.6f * float(course);
                const Vec3 middle{out + by(3) * 1.2f, 11 + 21.7f * float(course) + by(4) * 0.4f,
                                  (float(i) - float(count - 1) / 2) * 52.5f};
                // The second row is turned by half a turn as well as mirrored in place, so that
                // the side toward -x, where the sack is open, faces the other row.
                const Transform t{from_yaw(radians(180.0f * float(side) + by(1) * 5)) *
                                      about_axis({0, 0, 1}, radians(by(2) * 3)),
                                  side ? middle * Vec3(-1, 1, 1) : middle};
                // The top course and the ends of each row can be seen from the inner side, so they
                // get the sack that keeps both its sides.
                const bool seen = course == 4 || i == 0 || i == count - 1;
                (seen ? whole : places[size_t(n * 5 % kPainted)]).push_back(t);
            }
    for (const std::vector<Transform>& some : places) it.copies(some, sack(44, 24, 56, true), skin);
    it.copies(whole, sack(45, 24, 56, false), skin);
    it.crease = 75;
    it.most = 990;
    return it.file();
}
const Asset sandbags("assets/toon_shooter/sack_trench.glb", make_sandbags);

}  // namespace
}  // namespace standin
