// A clay pot with a small plant and a vase with flowers.
#include "engine/base/exact.h"
#include "standin/kit/grain.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// A bent leaf from its foot to its tip, seen from both sides.
Solid leaf(Vec3 foot, Vec3 tip, float wide, float sag) {
    // The slight z in the upward vector keeps the cross product from vanishing for a leaf that
    // points straight up. Foot and tip must differ, or there is no direction to work from.
    Vec3 way = tip - foot, side = normalise(glm::cross(way, Vec3(0, 1, 0.01f))) * wide * 0.5f;
    Solid s;
    constexpr float kWidth[] = {0.15f, 0.85f, 1, 0.55f, 0.02f};
    for (int i = 0; i < 5; ++i) {
        float t = float(i) / 4;
        // The leaf arches and then droops: for a sag of 4 the middle rises by 2 and the end comes
        // out 4 below the tip that was asked for.
        Vec3 p = foot + way * t + Vec3(0, sag * 4 * t * (1 - t) - sag * t, 0);
        // Three points to a row, left, middle and right, with the middle lowered so that the leaf
        // folds along its rib.
        s.points.insert(s.points.end(), {p - side * kWidth[i], p - Vec3(0, wide * 0.12f * kWidth[i], 0),
                                         p + side * kWidth[i]});
    }
    for (uint32_t i = 0; i < 4; ++i)
        for (uint32_t k : {i * 3, i * 3 + 1}) {
            // Each quad is laid twice with opposite winding, which is what makes the leaf visible
            // from both sides.
            s.faces.push_back({k, k + 1, k + 4}), s.faces.push_back({k, k + 4, k + 3});
            s.faces.push_back({k, k + 4, k + 1}), s.faces.push_back({k, k + 3, k + 4});
        }
    return s;
}

// Gives a finish for leaves and, with other colours, for petals. The tone is one per part, while
// `mid` varies over the surface; together they decide where it browns. With a tone of 1 that
// starts at a `mid` of 0.5, with a tone of 0 only near 1.17.
Finish green(Vec3 color, uint32_t seed) {
    return [=](const Spot& s) {
        float tone = unit(cell_bits(s.part, 1, 2, seed)), mid = layers(s.position * 45.0f, 2, seed);
        Paint out;
        out.color = color * (0.6f + 0.5f * tone + 0.35f * mid) * (0.55f + 0.45f * s.open);
        out.color = lerp(out.color, Vec3(0.22f, 0.17f, 0.05f),
                         smoothstep(0.7f, 0.85f, mid * 0.6f + tone * 0.4f) * 0.6f);
        out.roughness = 0.5f;
        return out;
    };
}

Bytes make_pot() {
    Thing it("vaso_barro", {0.42f, 0.45f, 0.42f});
    int pot = it.finish(aged(clay(), {.dirt = 0.4f, .splash = 0.5f, .streaks = 0.4f, .moss = 0.15f}));
    int soil = it.finish(stone({{0.07f, 0.05f, 0.035f}, {0.03f, 0.02f, 0.014f}, 0.3f, 0.2f, 0}, 851));
    int plant = it.finish(green({0.07f, 0.15f, 0.03f}, 852));
    // Inside the rim the outline stops at a floor at 20, so the pot is hollow only down to where
    // the soil lies.
    it.add(turned_up({{0, 0},
                      {0, 10},
                      {1, 10.6f},
                      {18, 14.6f},
                      {18.6f, 16},
                      {23, 16.6f},
                      {23.4f, 15.6f},
                      {20, 14.4f},
                      {20, 0}},
                     22),
           pot, 1.2f);
    it.add(turned_up({{20, 14.4f}, {21.5f, 7}, {21.8f, 0}}, 12), soil);
    for (int i = 0; i < 26; ++i) {
        auto by = [&](int k) { return unit(cell_bits(i, k, 0, 853)); };
        // The golden angle, about 137.5 degrees, spreads the leaves evenly without lining them up.
        double a = i * 2.39996;
        // The first 18 leaves reach 8 to 25 out and stay below about 42; the last eight keep
        // within 16 and rise to between 41 and 49, which fills the middle.
        float out = 8 + 17 * by(1) * (i < 18 ? 1.0f : 0.45f),
              up = 32 + 17 * (i < 18 ? by(2) * 0.6f : 0.55f + by(2) * 0.45f);
        Vec3 way{float(exact::cos(a)), 0, float(exact::sin(a))};
        it.add(leaf(way * 1.5f + Vec3(0, 21, 0), way * out + Vec3(0, up, 0), 4.6f + 2 * by(3), 4 + 4 * by(4)),
               plant, 0.8f);
    }
    it.hidden = true;
    it.crease = 60;
    it.image = 512;
    return it.file();
}
const Asset pot(prop("vaso_barro"), make_pot);

Bytes make_vase() {
    Thing it("vaso_flor", {0.35f, 0.7f, 0.35f});
    Finish glaze = moulded({0.06f, 0.13f, 0.2f}, 0.12f, 0.15f, 861);
    Finish bands = marked(glaze, moulded({0.55f, 0.5f, 0.4f}, 0.15f, 0.15f, 862), [](const Spot& s) {
        float y = s.position.y;
        // Nine whole waves fit in one turn, so the band meets itself where the angle jumps from pi
        // to -pi. Another count must be whole too.
        float wave = 0.012f * float(exact::sin(exact::atan2(double(s.position.z), double(s.position.x)) * 9));
        return std::abs(y - 0.27f) < 0.004f || std::abs(y - 0.1f) < 0.004f ||
                       std::abs(y - 0.185f - wave) < 0.009f
                   ? 1.0f
                   : 0.0f;
    });
    int vase = it.finish(bands), stem = it.finish(green({0.06f, 0.13f, 0.03f}, 863));
    int petals[3] = {it.finish(green({0.62f, 0.07f, 0.09f}, 864)),
                     it.finish(green({0.75f, 0.62f, 0.5f}, 865)),
                     it.finish(green({0.7f, 0.34f, 0.03f}, 866))};
    it.add(turned_up({{0, 0},
                      {0, 6},
                      {1, 6.4f},
                      {4, 7.4f},
                      {12, 10.6f},
                      {19, 11},
                      {26, 8},
                      {31, 4.9f},
                      {33, 4.8f},
                      {36, 6.6f},
                      {36, 5.8f},
                      {30, 4},
                      {30, 0}},
                     22),
           vase, 1.3f);
    for (int i = 0; i < 11; ++i) {
        auto by = [&](int k) { return unit(cell_bits(i, k, 0, 867)); };
        double a = i * 2.39996;
        Vec3 way{float(exact::cos(a)), 0, float(exact::sin(a))};
        // Three heads stay near the axis and the rest spread 9 to 17 out. The next line lowers a
        // head by 0.8 for each centimetre out, so the bunch is domed.
        float out = i < 3 ? 2 + 3 * by(1) : 9 + 8 * by(1);
        Vec3 head = way * out + Vec3(0, 71 - out * 0.8f - 5 * by(2), 0);
        it.add(
            pipe(curve({way * 1.6f + Vec3(0, 30, 0), way * (out * 0.5f) + Vec3(0, 48, 0), head}, 2), 0.3f, 4),
            stem, 0.4f);
        Solid flower;
        // The lean grows with the distance: about 9 degrees for a head 2 out and 54 for one 17
        // out. The flower is built round z, which the transform turns to this direction.
        Vec3 up = normalise(way * (out * 0.08f) + Vec3(0, 1, 0));
        Transform place{facing(up).basis, head};
        for (int ring = 0; ring < 2; ++ring)
            for (int k = 0; k < 7; ++k) {
                // 0.8976 is a seventh of a turn. The second ring is shifted by half a petal, and
                // is shorter and steeper.
                double b = (k + ring * 0.5) * 0.8976;
                Vec3 d{float(exact::cos(b)), float(exact::sin(b)), 0};
                flower.add(leaf(d * 0.3f,
                                d * (3.6f - 1.3f * float(ring)) + Vec3(0, 0, 0.9f + 1.3f * float(ring)), 2,
                                0.2f));
            }
        it.add(flower.placed(place), petals[i % 3], 0.8f);
        it.add(leaf(way * (out * 0.35f) + Vec3(0, 40, 0), way * (out + 3) + Vec3(0, 45 + 6 * by(4), 0), 4, 3),
               stem, 0.7f);
    }
    it.hidden = true;
    it.crease = 60;
    it.image = 512;
    return it.file();
}
const Asset vase(prop("sf/vaso_flor"), make_vase);

}  // namespace
}  // namespace standin
