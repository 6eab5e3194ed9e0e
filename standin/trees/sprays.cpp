// Three tea trees, two palms and a fern: bark on their limbs, sprays of leaves on cards.
#include "engine/base/exact.h"
#include "standin/scenery/thing.h"
#include "standin/textures/cloud.h"

namespace standin {
namespace {

// Keeps no state: two calls differ by i, k or the seed alone. Callers therefore give each
// independent choice about a leaf or limb its own k or seed; the same three numbers used twice
// bring the same value again.
float chance(int i, int k, uint32_t seed) { return unit(scramble(uint32_t(i), uint32_t(k), seed)); }
Vec3 turned_about(Vec3 v, Vec3 axis, double angle) { return about_axis(axis, float(angle)) * v; }

// --- pictures of leaves

struct Leaf {
    // way must have length 1, since draw() measures along the leaf by a dot product with it. Rows
    // count downward, so {sin, -cos} of angle 0 points up the picture.
    Vec2 foot, way;  // pixels
    float length, width;
    Vec3 color;
};

// Lays a leaf over what is there; its edge is one pixel soft.
void draw(Image& image, const Leaf& l, IVec2 from, IVec2 to) {
    Vec2 tip = l.foot + l.way * l.length, side{-l.way.y, l.way.x};
    // The box around foot and tip, widened by the full width and one pixel for the soft edge. Cut
    // to from and to below, it keeps a long leaf out of the neighbouring picture.
    Vec2 low = glm::min(l.foot, tip) - l.width - 1.0f, high = glm::max(l.foot, tip) + l.width + 1.0f;
    for (int y = std::max(from.y, int(low.y)); y < std::min(to.y, int(high.y) + 1); ++y)
        for (int x = std::max(from.x, int(low.x)); x < std::min(to.x, int(high.x) + 1); ++x) {
            Vec2 d = Vec2(x, y) + 0.5f - l.foot;
            float t = glm::dot(d, l.way) / l.length, u = glm::dot(d, side);
            if (t < 0 || t > 1) continue;
            // Half the width at t, in pixels: round at the foot, a point at the tip, widest near a
            // third of the length. There sqrt(0.34) * 2.1 / 2 * 0.67 + 0.08 gives 0.49 of the
            // width, so a leaf of width 8 reaches 3.9 pixels to either side.
            float half = l.width / 2 * std::sqrt(std::max(0.0f, t * 1.02f)) * 2.1f * (1 - t) +
                         l.width * 0.12f * (1 - t);
            float cover = clamp01(half - std::abs(u) + 0.5f);
            if (cover <= 0) continue;
            float vein = smoothstep(1.1f, 0.2f, std::abs(u)) * 0.3f, lit = u > 0 ? 1.08f : 0.9f;
            Color before = image.color(x, y);
            Vec3 c = linear_to_srgb(glm::clamp(l.color * (lit + vein) * (0.85f + 0.3f * t), 0.0f, 1.0f));
            // Colours are stored without alpha multiplied in, hence the division below. Over an
            // empty pixel with cover 0.5, alpha becomes 0.5 and the colour c * 0.5 / 0.5 = c, so
            // the black of clear() doesn't darken the edge.
            float alpha = cover + before.a * (1 - cover);
            Vec3 mixed = (c * cover + before.rgb() * (before.a * (1 - cover))) / std::max(alpha, 1e-4f);
            image.set(x, y, {mixed.x, mixed.y, mixed.z, alpha});
        }
}

Image clear(int width, int height) {
    Image image(width, height);
    std::fill(image.pixels.begin(), image.pixels.end(), std::byte(0));
    return image;
}

// Four sprays of narrow leaves, each in a quarter; the twig comes in from below.
Image tea_sprays() {
    constexpr int kSide = 1024, kCell = 512;
    Image image = clear(kSide, kSide);
    for (int cell = 0; cell < 4; ++cell) {
        // Three pixels stay free on each side of a cell, six between two sprays. Cell 3 runs from
        // 515 up to, but not including, 1021 in both directions.
        IVec2 from(cell % 2 * kCell + 3, cell / 2 * kCell + 3), to = from + kCell - 6;
        Vec2 corner(from);
        auto leaf = [&](Vec2 at, double angle, int i, float young) {
            float tone = chance(i, 1, 20 + uint32_t(cell));
            Vec3 green = lerp(Vec3(0.05f, 0.1f, 0.024f), Vec3(0.19f, 0.27f, 0.06f),
                              clamp01(young * 0.55f + tone * 0.5f));
            if (tone > 0.96f) green = {0.28f, 0.2f, 0.06f};
            draw(image,
                 {at,
                  {float(exact::sin(angle)), -float(exact::cos(angle))},
                  30 + 20 * chance(i, 2, 21),
                  8,
                  green},
                 from, to);
        };
        // One twig from the foot to the tip, others to both sides of it, leaves along all of them.
        auto at_twig = [&](float t) {
            // t = 0 lies at 0.985 of the cell, near its lower edge, where card() has its foot; t =
            // 1 lies at 0.185. The cell in the phase gives the four twigs different sways.
            return corner + Vec2(kCell * (0.5f + 0.07f * float(exact::sin(t * 4 + cell))),
                                 kCell * (0.985f - 0.8f * t));
        };
        // Twenty leaf shapes end to end. Each tapers to nothing, so it is drawn 1.6 times as long
        // as its span and the next one covers its thin end. The width falls from 8.5 to 2.8.
        for (int k = 0; k < 20; ++k) {
            Vec2 a = at_twig(float(k) / 20), b = at_twig(float(k + 1) / 20);
            draw(image,
                 {a,
                  normalise(b - a),
                  glm::distance(a, b) * 1.6f,
                  8.5f - 0.3f * float(k),
                  {0.11f, 0.07f, 0.04f}},
                 from, to);
        }
        // Numbers the leaves of one cell. It starts again in the next cell, where tones still
        // differ because their seed holds the cell, while the lengths come back in the same order.
        int count = 0;
        for (int twig = 0; twig < 17; ++twig) {  // of many lengths: even ones would outline one large leaf
            float t = 0.1f + 0.05f * float(twig);
            double a = (twig % 2 ? 1 : -1) * (1.15 - 0.5 * t + 0.3 * (chance(twig, cell, 5) - 0.5));
            Vec2 way{float(exact::sin(a)), -float(exact::cos(a))}, foot = at_twig(t);
            float length = kCell * (0.4f - 0.22f * t) * (0.45f + 0.8f * chance(twig, cell, 7));
            draw(image, {foot, way, length, 5, {0.12f, 0.08f, 0.04f}}, from, to);
            int leaves = 4 + int(length / 27);
            for (int i = 0; i < leaves; ++i) {
                // The shift of 0.7 keeps leaves off the fork: of eight, the first sits at 0.09 and
                // the last at 0.96 of the twig. The leaf after the loop closes the end.
                float s = (float(i) + 0.7f) / float(leaves);
                ++count;
                leaf(foot + way * (length * s), a + (i % 2 ? 1 : -1) * (0.45 + 0.5 * chance(count, 3, 8)),
                     count, s);
            }
            leaf(foot + way * length, a, ++count, 1);
        }
        for (int i = 0; i < 9; ++i)
            leaf(at_twig(0.8f + 0.024f * float(i)), (i % 2 ? 1 : -1) * 0.6, ++count, 1);
    }
    bleed_colors(image, 2, 2);
    return image;
}

// A frond along x: green on the upper half of the picture, dry on the lower one.
Image palm_fronds() {
    constexpr int kWide = 1024, kHigh = 512;
    Image image = clear(kWide, kHigh);
    for (int dry = 0; dry < 2; ++dry) {
        IVec2 from(2, dry * 256 + 2), to(kWide - 2, dry * 256 + 254);
        float middle = 128.0f + 256.0f * float(dry);
        for (int i = 0; i < 150; ++i)
            for (float side : {-1.0f, 1.0f}) {
                float t = 0.1f + 0.89f * float(i) / 150,
                      tone = chance(i, side > 0 ? 1 : 2, 31 + uint32_t(dry));
                // A dry frond has gaps. The leaflets left out are those of the highest tone, so
                // the palest dry colours don't occur.
                if (dry && tone > 0.72f) continue;
                float reach = 150 * std::sqrt(std::max(0.0f, 1 - t * t * 0.9f)) * smoothstep(0.03f, 0.3f, t) *
                              (0.86f + 0.2f * tone);
                double a = 0.55 + 0.5 * t + (tone - 0.5) * 0.12;
                Vec3 c =
                    dry ? lerp(Vec3(0.2f, 0.12f, 0.05f), Vec3(0.36f, 0.25f, 0.12f), tone)
                        : lerp(Vec3(0.05f, 0.11f, 0.02f), Vec3(0.19f, 0.27f, 0.05f), tone * 0.7f + t * 0.3f);
                Vec2 way{float(exact::cos(a)), side * float(exact::sin(a))};
                draw(image,
                     {{20 + t * 985, middle},
                      way,
                      std::min(reach, (1010 - 20 - t * 985) / std::max(way.x, 0.05f) + 20),
                      9.5f,
                      c},
                     from, to);
            }
        // The rib is set, not blended, so it must follow the leaflets to cover their feet. It
        // narrows from 6.7 pixels on either side to 1.2.
        for (int x = 6; x < 1000; ++x)
            for (int y = -6; y <= 6; ++y) {
                float half = 5.5f * (1 - float(x) / 1000) + 1.2f;
                if (std::abs(float(y)) > half) continue;
                Vec3 c = linear_to_srgb((dry ? Vec3(0.2f, 0.13f, 0.06f) : Vec3(0.2f, 0.22f, 0.06f)) *
                                        (1 - 0.4f * std::abs(float(y)) / half));
                image.set(x, int(middle) + y, {c.x, c.y, c.z, 1});
            }
    }
    bleed_colors(image, 1, 2);
    return image;
}

MaterialPtr leaf_material(const char* name, Image image) {
    MaterialPtr m = make_material({}, 0.62f);
    m->name = name;
    m->blend = Blend::alpha;
    m->two_sided = true;
    m->set("albedo_tex", make_texture(std::string(name) + "_cor", std::move(image), true, false));
    return m;
}

// --- trees

struct Crown {
    Surface leaves;
    Vec3 middle;  // metres: light wraps the crown as a whole
    void vertex(Vec3 p, Vec2 uv) {
        leaves.positions.push_back(p);
        // Normals point away from the middle of the crown and a little up, whichever way the card
        // itself faces, so neighbouring cards shade alike.
        leaves.normals.push_back(normalise(p - middle + Vec3(0, 0.5f, 0)));
        leaves.uv.push_back(uv);
    }
    // A card that hangs on a twig: its foot, the way to its tip, its side; bent in the middle.
    void card(Vec3 foot, Vec3 up, Vec3 side, int cell) {
        if (glm::dot(glm::cross(side, up), foot + up * 0.5f - middle) < 0)
            side = -side;  // its front looks outward
        uint32_t first = uint32_t(leaves.positions.size());
        // The quarter of the picture for this cell. Below, 1 - r / 2 lays the foot of the card on
        // the lower edge of that quarter, where tea_sprays() starts its twig.
        Vec2 uv(float(cell % 2) * 0.5f, float(cell / 2) * 0.5f);
        // Weighted by r * r / 4 below: a card 1 m long drops by 0 at the foot, 3 cm in the middle
        // and 12 cm at the tip.
        Vec3 sag = Vec3(0, -0.12f * glm::length(up), 0);
        for (int r = 0; r < 3; ++r)
            for (int c = 0; c < 2; ++c)
                vertex(foot + up * (float(r) / 2) + side * (float(c) - 0.5f) + sag * (float(r * r) / 4),
                       uv + Vec2(float(c), 1 - float(r) / 2) * 0.5f);
        for (uint32_t r : {0u, 2u})
            leaves.add_triangle(first + r, first + r + 2, first + r + 1),
                leaves.add_triangle(first + r + 1, first + r + 2, first + r + 3);
    }
};

struct Tree {
    const char* file;
    // metres; make_tea_tree() goes over to centimetres, with size.y * 100 for the height and
    // size.x * 50 for half the width.
    Vec3 size;
    float trunk;  // cm, radius
    int limbs;
    float card;  // [m]
    uint32_t seed;
};

// Wood is built in centimetres and goes into the Thing; leaves are kept in metres, hence the
// factor 0.01 wherever a point on the wood passes to the crown. The leaves are moved out at the
// end, so all sprays must come before.
Bytes make_tea_tree(const Tree& t) {
    Thing it(t.file, t.size);
    it.rooted = true;
    it.image = 512;
    it.wear = 0.02f;
    // Bark that peels in long strips.
    TileNoise strip{t.seed, 9, 3, 4};
    Finish bark = [=](const Spot& s) {
        float a = float(exact::atan2(double(s.position.x), double(s.position.z))) / (2 * kPi),
              k = strip.at(a, s.position.y * 0.3f);
        Paint out;
        out.color = lerp(Vec3(0.24f, 0.19f, 0.14f), Vec3(0.08f, 0.06f, 0.045f), smoothstep(-0.1f, 0.45f, k)) *
                    (0.6f + 0.4f * s.open);
        out.roughness = 0.95f;
        // The same step as in the colour, so the dark places are also the deep ones.
        out.height = -0.006f * smoothstep(-0.1f, 0.45f, k);
        return out;
    };
    int skin = it.finish(aged(bark, {.dirt = 0.2f, .splash = 0.5f, .streaks = 0.2f, .moss = 0.25f}));
    float high = t.size.y * 100, wide = t.size.x * 50;
    Crown crown{{}, {0, t.size.y * 0.66f, 0}};
    crown.leaves.material = leaf_material("folhas", tea_sprays());
    int leaf = 0;
    // Sprays lie like scales on the crown: each looks outward, some more, some less.
    auto spray = [&](Vec3 tip, Vec3 way) {  // centimetres
        for (int k = 0; k < 5; ++k, ++leaf) {
            // Uses k from i to i + 2. any(1) takes 1 to 3, any(4) takes 4 to 6 and the size takes
            // 7, so they share no number.
            auto any = [&](int i) {
                return Vec3(chance(leaf, i, t.seed), chance(leaf, i + 1, t.seed),
                            chance(leaf, i + 2, t.seed)) -
                       0.5f;
            };
            Vec3 out = normalise(normalise(tip * 0.01f - crown.middle + Vec3(0, 0.4f, 0)) + any(1) * 1.1f);
            Vec3 up = normalise(way) + any(4) * 2.4f + Vec3(0, 0.1f, 0);
            // Taking away the part along out leaves up square to it, so the card faces out and its
            // side, their cross product, has the full size.
            up = normalise(up - out * glm::dot(up, out));
            float size = t.card * (0.8f + 0.45f * chance(leaf, 7, t.seed));
            crown.card(tip * 0.01f - up * (size * 0.35f) + out * (size * 0.1f), up * size,
                       glm::cross(up, out) * size, leaf % 4);
        }
    };
    auto limb = [&](const std::vector<Vec3>& through, float r0, float r1, int sides) {
        std::vector<Vec3> path = curve(through, 3);
        std::vector<Vec2> scales;
        // The circle already has radius r0, so these are factors of it: for the trunk from 1 down
        // to 0.25. The path needs at least two points, or the division is by zero.
        for (size_t i = 0; i < path.size(); ++i)
            scales.push_back(Vec2(lerp(r0, r1, float(i) / float(path.size() - 1)) / r0));
        Vec3 across = normalise(glm::cross(path.back() - path.front(), Vec3(0.3f, 0.2f, 1)));
        it.add(sweep(circle({}, r0, sides), path, across, false, scales), skin,
               r0 > t.trunk * 0.6f ? 1.0f : 0.6f);
    };
    // The trunk wanders a little; limbs leave it from a third of its height on and climb outward.
    auto trunk_at = [&](float y) {
        // The sway grows with height, from 0 at the ground to at most 9 cm at the full height.
        // Limbs and top sprays ask the same function for their feet, so they follow the trunk.
        return Vec3(float(exact::sin(double(y) / high * 5.1 + t.seed)) * 9 * y / high, y,
                    float(exact::cos(double(y) / high * 4.3 + t.seed)) * 9 * y / high);
    };
    limb({{0, -6, 0},
          trunk_at(high * 0.2f),
          trunk_at(high * 0.45f),
          trunk_at(high * 0.65f),
          trunk_at(high * 0.8f)},
         t.trunk, t.trunk * 0.25f, 9);
    spray(trunk_at(high * 0.78f), {0, 1, 0}), spray(trunk_at(high * 0.72f), {0.3f, 1, 0.2f});
    // Each limb carries five sprays of five cards; with the ten cards at the top the old tree has
    // 17 * 25 + 10 = 435. s divides by limbs - 1, so a tree needs at least two limbs.
    for (int i = 0; i < t.limbs; ++i) {
        float s = float(i) / float(t.limbs - 1), y = high * lerp(0.34f, 0.74f, s);
        // The golden angle, about 137.5 degrees: it spreads the limbs around the trunk whatever
        // their number, and keeps each well apart from the next one up.
        double a = i * 2.39996 + t.seed;
        Vec3 out{float(exact::cos(a)), 0, float(exact::sin(a))};
        float reach = wide * (0.7f - 0.38f * s * s) * (0.8f + 0.25f * chance(i, 7, t.seed)),
              rise = high * (0.15f + 0.05f * chance(i, 8, t.seed));
        Vec3 from = trunk_at(y), mid = from + out * (reach * 0.5f) + Vec3(0, rise * 0.7f, 0),
             to = from + out * reach + Vec3(0, rise, 0);
        limb({from, mid, to}, t.trunk * (0.42f - 0.2f * s), t.trunk * 0.08f, 5);
        for (int k = 0; k < 5; ++k) {
            float u = 0.42f + 0.145f * float(k);
            Vec3 p = u < 0.5f ? lerp(from, mid, u * 2) : lerp(mid, to, u * 2 - 1);
            Vec3 way =
                turned_about(out, {0, 1, 0}, (k % 2 ? 1 : -1) * (0.5 + 0.6 * chance(i, 10 + k, t.seed))) +
                Vec3(0, 0.45f, 0);
            float twig = reach * (k == 4 ? 0.1f : 0.3f);
            Vec3 end = p + way * twig;
            // Short twigs get no wood, but still their spray. A limb that reaches 100 cm has twigs
            // of 30 cm and a last one of 10 cm without a rod.
            if (twig > 14) it.add(rod(p, end, t.trunk * 0.05f + 0.4f, 3), skin, 0.3f);
            spray(end, way);
        }
    }
    it.hidden = true;
    it.plain(std::move(crown.leaves));
    return it.file();
}
const Asset old_tree(prop("arvore_cha_a"), [] {
    return make_tea_tree({"arvore_cha_a", {5.2f, 7.88f, 5.2f}, 17, 17, 0.92f, 1801});
});
const Asset middle_tree(prop("arvore_cha_m"), [] {
    return make_tea_tree({"arvore_cha_m", {4.2f, 6.01f, 4.2f}, 12, 14, 0.8f, 1811});
});
const Asset young_tree(prop("arvore_cha_y"), [] {
    return make_tea_tree({"arvore_cha_y", {2.8f, 3.78f, 2.8f}, 6.5f, 11, 0.6f, 1821});
});

struct Palm {
    const char* file;
    Vec3 size;
    std::vector<Vec3> trunk;  // centimetres
    float radius;
    int fronds;
    // Green fronds have this length plus up to 0.35 m; the dry ones don't use it.
    float longest;  // [m]
    uint32_t seed;
};

Bytes make_palm(const Palm& palm) {
    Thing it(palm.file, palm.size);
    it.rooted = true;
    it.image = 512;
    it.wear = 0.02f;
    TileNoise rough{palm.seed, 14, 30, 3};
    Finish bark = [=](const Spot& s) {
        // There are 7.5 rings to a unit of height, and ring is the place within one, from 0 to 1.
        // Leaving the noise aside, at height 0.8 ring is 0 and the scar is full; at 1.0 ring is
        // 0.5 and there is none.
        float rings = s.position.y * 7.5f + rough.at(s.position.x, s.position.z) * 0.1f,
              ring = rings - std::floor(rings);
        float a = float(exact::atan2(double(s.position.x), double(s.position.z))) / (2 * kPi),
              k = rough.at(a, s.position.y * 0.4f);
        Paint out;
        float scar = smoothstep(0.16f, 0.05f, ring);
        out.color = lerp(Vec3(0.27f, 0.23f, 0.18f), Vec3(0.1f, 0.08f, 0.06f),
                         clamp01(scar * 0.8f + k * 0.5f + 0.1f)) *
                    (0.6f + 0.4f * s.open);
        out.roughness = 0.95f;
        out.height = -0.008f * scar - 0.002f * k;
        return out;
    };
    int skin = it.finish(aged(bark, {.dirt = 0.25f, .splash = 0.5f, .streaks = 0.3f}));
    int nut = it.finish(moulded({0.16f, 0.12f, 0.035f}, 0.5f, 0.6f, palm.seed + 1)),
        husk = it.finish(cloth({0.16f, 0.1f, 0.05f}, 1, palm.seed + 2));
    std::vector<Vec3> path = curve(palm.trunk, 4);
    std::vector<Vec2> scales;
    // The foot flares: with radius 15 the first ring has 22.5 cm, the second 18, and the rest
    // narrow toward 11.
    for (size_t i = 0; i < path.size(); ++i)
        scales.push_back(Vec2(i == 0 ? 1.5f : i == 1 ? 1.2f : 1.05f - 0.3f * float(i) / float(path.size())));
    it.add(sweep(circle({}, palm.radius, 11), path, {0, 0, 1}, false, scales), skin);
    Vec3 head = path.back();
    it.add(cushion(head + Vec3(0, 8, 0), {34, 46, 34}, 12, 2), husk, 0.7f);
    for (int i = 0; i < 7; ++i) {
        double a = i * 0.9 + 0.3;
        it.add(ball(head + Vec3(float(exact::cos(a)) * 24, -10 - 9 * chance(i, 1, palm.seed + 3),
                                float(exact::sin(a)) * 24),
                    {10, 12, 10}, 9),
               nut, 0.8f);
    }
    // The middle lies 0.9 m below the head, so the normals near the head point up and out.
    Crown crown{{}, head * 0.01f - Vec3(0, 0.9f, 0)};
    crown.leaves.material = leaf_material("folhas", palm_fronds());
    auto frond = [&](int i, float rise, float length, bool dry) {
        double a = i * 2.39996;
        Vec3 out{float(exact::cos(a)), 0, float(exact::sin(a))}, side{-out.z, 0, out.x};
        constexpr int kParts = 7;
        // Half the width in metres, and the row of the rib in palm_fronds(). With 0.245 to either
        // side, v stays between 0.005 and 0.495 on a green frond, clear of the dry half.
        float half = dry ? 0.36f : 0.5f, v = dry ? 0.75f : 0.25f;
        Vec3 p = head * 0.01f + Vec3(0, 0.22f, 0);
        double lean = rise, bend = dry ? 0.1 : 0.2 + 0.05 * chance(i, 3, palm.seed + 4);
        uint32_t first = uint32_t(crown.leaves.positions.size());
        for (int k = 0; k <= kParts; ++k) {
            Vec3 way = out * float(exact::cos(lean)) + Vec3(0, float(exact::sin(lean)), 0),
                 up = normalise(glm::cross(side, way));
            if (up.y < 0) up = -up;
            for (int c = -1; c <= 1; ++c)  // leaflets droop from the rib
                crown.vertex(
                    p + side * (half * float(c)) -
                        Vec3(0, std::abs(float(c)) * half * (dry ? 0.9f : 0.35f + 0.06f * float(k)), 0),
                    {float(k) / kParts, v + 0.245f * float(c)});
            p += way * (length / kParts);
            // The frond bends more the farther out it is. With rise 1.35 and bend 0.2 the first
            // part points steeply up; the seventh, after six turns that sum to 1.8, points down at
            // -0.45 radians.
            lean -= bend + 0.04 * k;
        }
        for (uint32_t k = 0; k < kParts; ++k)
            for (uint32_t c = 0; c < 2; ++c) {
                uint32_t q = first + k * 3 + c;
                crown.leaves.add_triangle(q, q + 3, q + 1), crown.leaves.add_triangle(q + 1, q + 3, q + 4);
            }
    };
    for (int i = 0; i < palm.fronds; ++i)
        frond(i, lerp(1.35f, 0.05f, float(i) / float(palm.fronds - 1)),
              palm.longest + 0.35f * chance(i, 2, palm.seed + 4), false);
    // i goes on from the green fronds, which run from almost upright to almost level, so the dry
    // ones continue the same spiral. Their negative rise lets them hang from the start.
    for (int i = palm.fronds; i < palm.fronds + 6; ++i)
        frond(i, -0.75f - 0.3f * chance(i, 4, palm.seed + 4), 1.9f, true);
    it.plain(std::move(crown.leaves));
    return it.file();
}
const Asset palm(prop("pacote/arvore_coqueiro_b"), [] {
    return make_palm({"arvore_coqueiro_b",
                      {5.2f, 9, 5.2f},
                      {{0, -5, 0}, {-30, 160, 6}, {-62, 380, 10}, {-48, 600, 2}, {-8, 745, 0}},
                      15,
                      24,
                      2.95f,
                      1831});
});
const Asset tall_palm(prop("pacote/arvore_coqueiro_a"), [] {
    return make_palm({"arvore_coqueiro_a",
                      {6, 11, 6},
                      {{0, -5, 0}, {14, 200, -5}, {34, 470, -12}, {26, 740, -6}, {4, 925, 0}},
                      14,
                      27,
                      3.35f,
                      1841});
});

// --- ferns

// One frond along x: feathers on both sides of a thin rib, each of them a row of small leaves.
Image fern_frond() {
    constexpr int kWide = 512, kHigh = 256;
    Image image = clear(kWide, kHigh);
    const IVec2 from(2, 2), to(kWide - 2, kHigh - 2);
    constexpr int kFeathers = 26;
    for (int i = 0; i < kFeathers; ++i)
        for (float side : {-1.0f, 1.0f}) {
            const float t = 0.06f + 0.92f * float(i) / kFeathers, tone = chance(i, side > 0 ? 1 : 2, 1852);
            // The sine lengthens the feathers until t = 0.46 while the second factor shortens them
            // toward the tip: 42 pixels for the first, 16 for the last.
            const float reach = 118 * float(exact::sin(double(std::min(1.0f, t * 1.9f + 0.12f)) * kPi / 2)) *
                                (1 - t * t * 0.97f);
            const double a = 1.25 - 0.45 * double(t) + 0.1 * double(tone - 0.5f);
            const Vec2 foot{6 + t * 500, 128}, way{float(exact::cos(a)), side * float(exact::sin(a))};
            const Vec3 green =
                lerp(Vec3(0.045f, 0.1f, 0.018f), Vec3(0.15f, 0.25f, 0.045f), 0.35f * t + 0.65f * tone);
            const int leaves = std::max(2, int(reach / 7));
            for (int k = 0; k < leaves; ++k)
                for (float s : {-1.0f, 1.0f}) {
                    const float u = float(k) / float(leaves);
                    // Square to the feather on the side of s, plus 0.55 of its own direction so
                    // that the leaves lean toward its tip. That has length 1.14 and draw() needs
                    // 1, hence normalise().
                    const Vec2 out{way.x * 0.55f - s * way.y, way.y * 0.55f + s * way.x};
                    draw(image,
                         {foot + way * (reach * u), normalise(out), 13 * (1 - 0.75f * u) + 2, 6, green}, from,
                         to);
                }
            draw(image, {foot, way, reach, 3.5f, green * 1.15f}, from, to);
        }
    draw(image, {{4, 128}, {1, 0}, 500, 7, {0.13f, 0.13f, 0.035f}}, from, to);
    bleed_colors(image, 1, 1);
    return image;
}

// Placed by the thousand: twelve fronds of three folded pieces each.
Bytes make_fern() {
    // Their number keeps the plant small: each frond has four rows of three vertices and twelve
    // triangles, which makes 144 of each in all.
    constexpr int kFronds = 12, kParts = 3;
    Thing it("arvore_samambaia", {0.95f, 0.55f, 0.95f});
    it.rooted = true;
    Crown crown{{}, {0, -0.3f, 0}};
    crown.leaves.material = leaf_material("folhas", fern_frond());
    for (int i = 0; i < kFronds; ++i) {
        const double a = i * 2.39996;
        const Vec3 out{float(exact::cos(a)), 0, float(exact::sin(a))}, side{-out.z, 0, out.x};
        const float length = 0.58f + 0.08f * chance(i, 1, 1853);
        double lean = lerp(1.55f, 1.25f, float(i) / (kFronds - 1));
        Vec3 p = out * 0.01f;
        const auto first = uint32_t(crown.leaves.positions.size());
        for (int k = 0; k <= kParts; ++k) {
            for (int c = -1; c <= 1; ++c)
                crown.vertex(p + side * (0.13f * float(c)) - Vec3(0, 0.035f * std::abs(float(c)), 0),
                             {float(k) / kParts, 0.5f + 0.49f * float(c)});
            p += (out * float(exact::cos(lean)) + Vec3(0, float(exact::sin(lean)), 0)) * (length / kParts);
            // Radians per part: a frond that starts at 1.55 goes on with 0.95 and 0.35, so it
            // arches over without pointing down.
            lean -= 0.6;
        }
        for (uint32_t k = 0; k < kParts; ++k)
            for (uint32_t c = 0; c < 2; ++c) {
                const uint32_t q = first + k * 3 + c;
                crown.leaves.add_triangle(q, q + 3, q + 1), crown.leaves.add_triangle(q + 1, q + 3, q + 4);
            }
    }
    it.plain(std::move(crown.leaves));
    return it.file();
}
const Asset fern(prop("pacote2/arvore_samambaia"), make_fern);

}  // namespace
}  // namespace standin
