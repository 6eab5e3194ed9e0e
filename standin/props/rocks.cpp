// Three boulders, from pebble to cliff, a fallen trunk and a wall of sandbags.
#include "engine/base/exact.h"
#include "standin/kit/field.h"
#include "standin/kit/grain.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// A ball cut by planes, as stone breaks, with its corners worn round.
Solid boulder(Vec3 size, uint32_t seed, int planes, float round) {
    std::vector<std::pair<Vec3, float>> cuts;
    for (int i = 0; i < planes; ++i) {
        auto one = [&](int k) { return unit(cell_bits(i, k, 1, seed)); };
        Vec3 n = normalise(Vec3(one(0) * 2 - 1, one(1) * 1.35f - 0.25f, one(2) * 2 - 1));
        cuts.push_back({n, 0.38f + 0.1f * one(3)});
    }
    cuts.push_back({Vec3(0, -1, 0), 0.3f});  // it lies on a broad foot
    Vec3 half = size * 0.5f;
    Field field(
        [=](Vec3 p) {
            Vec3 q = (p - Vec3(0, half.y, 0)) / size;
            // The farthest plane counts, and softly those that are near to it.
            float most = -9, sum = 0;
            for (const auto& [n, away] : cuts) most = std::max(most, glm::dot(q, n) - away);
            for (const auto& [n, away] : cuts) {
                float behind = (glm::dot(q, n) - away - most) / round;
                if (behind > -8) sum += float(exact::exp(double(behind)));
            }
            float d = most + round * float(exact::log(double(sum)));
            d += (layers(q * 4.5f, 3, seed) - 0.5f) * 0.07f;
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
    // Bark in long plates, bare wood where it came off and at the ends.
    Finish bark = [](const Spot& s) {
        Vec3 p = s.position;
        float plate = dots({p.x * 5.5f, p.y * 19, p.z * 19}, 831), mid = layers(p * 16.0f, 3, 832),
              fine = lumps(p * 190.0f, 833);
        float gap = smoothstep(0.5f, 0.75f, plate + (mid - 0.5f) * 0.3f);
        Paint out;
        out.color = lerp(Vec3(0.15f, 0.115f, 0.08f), Vec3(0.045f, 0.033f, 0.024f), gap) *
                    (0.7f + 0.6f * mid) * (0.85f + 0.3f * fine);
        out.roughness = 0.95f;
        out.height = -gap * 0.012f + mid * 0.004f;
        return out;
    };
    Finish wood = timber({{0.36f, 0.24f, 0.14f}, {0.17f, 0.1f, 0.055f}, {1, 0, 0}, 0.7f, 0, 1.5f}, 834);
    Finish skin = marked(bark, wood, [](const Spot& s) {
        float off = smoothstep(0.6f, 0.64f, layers(s.position * Vec3(1.6f, 5, 5), 3, 835));
        return std::max(off, smoothstep(0.75f, 0.85f, std::abs(s.normal.x)));
    });
    int all = it.finish(aged(skin, {.dirt = 0.4f, .splash = 0.6f, .streaks = 0.2f, .moss = 0.62f}));
    std::vector<Vec3> path;
    std::vector<Vec2> scales;
    for (int i = 0; i <= 15; ++i) {
        float t = float(i) / 15, x = -156 + 300 * t;
        path.push_back({x, 21 - 3 * t + 2.4f * float(exact::sin(t * 7.0)), 3 * float(exact::sin(t * 5.0))});
        scales.push_back(Vec2(1.12f - 0.36f * t + (t > 0.92f ? 0.0f : 0.04f * float(exact::sin(t * 23.0)))));
    }
    it.node = "tronco";
    it.add(dented(sweep(circle({}, 19.5f, 14), path, {0, 1, 0}, false, scales), 2.2f, 26, 5), all);
    for (Vec3 stub : {Vec3(-40, 10, 1), Vec3(45, 8, -1), Vec3(90, 12, 0.6f)}) {
        Vec3 from{stub.x, 24, stub.z * 8}, to = from + Vec3(6, 15 + stub.y, stub.z * 17);
        it.add(pipe(curve({from, lerp(from, to, 0.6f) + Vec3(2, 0, 0), to}, 2), 4.2f, 7), all);
    }
    it.node = "raizes";
    for (int i = 0; i < 9; ++i) {
        double a = i * 0.698 + 0.2;
        Vec3 out{0, float(exact::cos(a)), float(exact::sin(a))};
        float reach = 24 + 7 * unit(cell_bits(i, 3, 0, 836));
        if (out.y < -0.5f) reach *= 0.75f;
        Vec3 from = path[0] + out * 9.0f + Vec3(8, 0, 0),
             mid = path[0] + out * (reach * 0.65f) + Vec3(-2, 0, 0),
             to = path[0] + out * reach + Vec3(-7, 0, 0);
        std::vector<Vec3> root = curve({from, mid, to}, 3);
        std::vector<Vec2> thin;
        for (size_t k = 0; k < root.size(); ++k)
            thin.push_back(Vec2(1.3f - 0.9f * float(k) / float(root.size() - 1)));
        Vec3 side = normalise(glm::cross(to - from, Vec3(1, 0, 0)));
        it.add(sweep(circle({}, 6, 7), root, side, false, thin), all);
    }
    it.wear = 0.03f;
    return it.file();
}
const Asset log(prop("tronco_caido"), make_log);

Bytes make_sandbags() {
    Thing it("sack_trench", {0.9f, 1.1f, 3.16f});
    Finish jute = cloth({0.33f, 0.255f, 0.155f}, 1.4f, 841);
    Finish other = [=](const Spot& s) {
        Paint out = jute(s);
        out.color *= 0.78f + 0.4f * unit(cell_bits(s.part, 3, 4, 842));
        return out;
    };
    int sack = it.finish(aged(other, {.dirt = 0.55f, .splash = 0.7f, .streaks = 0.3f, .moss = 0.12f}));
    // Five courses, laid like bricks, two sacks deep at the foot.
    uint32_t n = 0;
    for (int course = 0; course < 5; ++course) {
        float y = 11.5f + 21.8f * float(course);
        int count = course % 2 ? 6 : 7;
        std::vector<float> rows = course < 2   ? std::vector<float>{-22, 22}
                                  : course < 4 ? std::vector<float>{-12, 12}
                                               : std::vector<float>{0};
        for (float x : rows)
            for (int i = 0; i < count; ++i) {
                ++n;
                auto by = [&](int k) { return unit(cell_bits(int(n), k, 0, 843)) * 2 - 1; };
                float z = (float(i) - float(count - 1) / 2) * 45.5f;
                if (course % 2 == 0 && std::abs(z) > 130) z *= 0.985f;
                Solid s = cushion({}, {course < 4 ? 39.0f : 42.0f, 22, 49}, 8, 1.6f, 4);
                s = s.shaped([&](Vec3 p) {  // sags over what lies below, with its ends pinched
                    float end = std::abs(p.z) / 24.5f;
                    return Vec3(p.x * (1 - 0.16f * end * end),
                                p.y * (1 - 0.34f * end * end * end) - 1.6f * end * end, p.z);
                });
                it.add(s.turned({0, 1, 0}, by(1) * 6)
                           .turned({0, 0, 1}, by(2) * 4)
                           .moved({x + by(3) * 1.6f, y + by(4) * 0.5f, z}),
                       sack);
            }
    }
    it.crease = 70;
    it.hidden = false;
    return it.file();
}
const Asset sandbags("assets/toon_shooter/sack_trench.glb", make_sandbags);

}  // namespace
}  // namespace standin
