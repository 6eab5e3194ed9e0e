// Branches as leaf cards show them: four different ones a picture, each with its stem at the lower middle.
#include "standin/foliage/kit/sprays.h"

#include <algorithm>

#include "engine/base/exact.h"
#include "engine/base/rng.h"
#include "standin/textures/canvas.h"

namespace standin {
namespace {

constexpr int kSide = 1024, kCell = kSide / 2;  // a cell shows about 2 m

// The turn is a share of a full circle: 0.25 gives (1, 0). Up is minus y, since y grows downward
// in the picture.
Vec2 toward(float turn) {  // 0 up, a quarter to the right
    double angle = double(turn) * 2 * 3.14159265358979;
    return {float(exact::sin(angle)), -float(exact::cos(angle))};
}
// A quarter turn from the given way: for one that points up it gives the right-hand side.
Vec2 beside(Vec2 way) { return {-way.y, way.x}; }

struct Twig {
    Vec2 from;
    float turn, length, bend;  // bend: turns until its end
    float width;
    // Adds up straight parts, each pointing as the twig does at that part's middle, and takes the
    // last one in proportion. At t 0.3, 2.4 of the 8 parts count: two whole ones and 0.4 of the
    // third. At t 0 it returns the start.
    Vec2 at(float t) const {
        Vec2 p = from;
        constexpr int kParts = 8;
        for (int i = 0; i < kParts && float(i) < t * kParts; ++i)
            p += toward(turn + bend * (float(i) + 0.5f) / kParts) *
                 (length / kParts * std::min(1.0f, t * kParts - float(i)));
        return p;
    }
    float turn_at(float t) const { return turn + bend * t; }
};

// Cut so short that its leaves end inside the cell.
Twig within_cell(Twig twig, Vec2 corner) {
    constexpr float kRoom = 26;
    // Each try keeps 85 % of the length, so after 12 about 14 % is left, and that is taken as it
    // is. The bend stays the same, so a shortened twig curves more tightly. Only the tip is
    // tested, not the way to it.
    for (int i = 0; i < 12; ++i) {
        Vec2 tip = twig.at(1) - corner;
        if (tip.x > kRoom && tip.y > kRoom && tip.x < kCell - kRoom && tip.y < kCell - kRoom) break;
        twig.length *= 0.85f;
    }
    return twig;
}

void draw_twig(Canvas& canvas, const Twig& twig, Vec3 bark) {
    constexpr int kParts = 10;
    for (int i = 0; i < kParts; ++i) {
        Vec2 a = twig.at(float(i) / kParts), b = twig.at(float(i + 1) / kParts);
        // Half the width, tapering in steps: the last of the ten parts keeps 37 % of the first
        // one's.
        float wide = twig.width * (1 - 0.7f * float(i) / kParts) / 2;
        canvas.paint(glm::min(a, b) - wide - 1.0f, glm::max(a, b) + wide + 1.0f, [&](Vec2 p) {
            Vec2 way = b - a;
            // Clamping to the part's two ends rounds them, which closes the joints where the twig
            // bends.
            float t = std::clamp(glm::dot(p - a, way) / std::max(glm::dot(way, way), 1e-4f), 0.0f, 1.0f);
            Vec2 off = p - a - way * t;
            float side = glm::dot(off, beside(glm::normalize(way))) / std::max(wide, 0.5f);
            // The bark is lighter on one side than on the other, which makes the flat stroke look
            // round; on a twig that points up, the right side is the dark one.
            return Vec4(bark * (1 - 0.35f * side), clamp01(wide + 0.5f - glm::length(off)));
        });
    }
}

struct Leaf {
    Vec2 at;  // where it sits on its twig
    float turn, length, width;
    float light;  // how it is turned to the sky
    float depth;  // 0 behind the branch, 1 before it
    // Curl, colour and wear follow from this number, so painting a leaf takes no draws from the
    // spray's random row.
    uint32_t id;
};

// One side of a leaf is turned to the light, the other away from it; the sun shines through both.
void draw_leaf(Canvas& canvas, const Leaf& leaf) {
    // The painted square reaches 0.62 of the length from the leaf's middle, more than the half it
    // needs lengthwise, which leaves room for curl.
    Vec2 way = toward(leaf.turn), side = beside(way), middle = leaf.at + way * leaf.length * 0.5f;
    float reach = leaf.length * 0.62f;
    float curl = (unit(leaf.id * 7) - 0.5f) * 0.35f;
    // x: 0 stalk to 1 tip; y: -1 to 1 from edge to edge; z: pixels inside the edge.
    auto place = [&](Vec2 p) {
        Vec2 d = p - leaf.at;
        float t = glm::dot(d, way) / leaf.length, s = glm::dot(d, side);
        // Bows the middle line sideways, by nothing at stalk and tip and most halfway: a curl of
        // 0.175 moves a leaf 30 long by about 1.3 pixels.
        s -= curl * leaf.length * t * (1 - t);
        // The first 14 % is a stalk of about half a pixel to each side. The -9 puts points before
        // the stalk or past the tip far outside, so they get no cover.
        if (t <= 0.14f) return Vec3(t, 0, t < 0 ? -9.0f : 0.55f - std::fabs(s));  // the stalk
        float blade = (t - 0.14f) / 0.86f;
        // The root makes the blade swell quickly and the factor 1 - blade closes it at the tip. It
        // is widest about a third of the way along, at roughly 1.1 times half the leaf's width.
        float wide =
            leaf.width / 2 * 1.75f * std::sqrt(std::max(0.0f, blade)) * (1 - blade) * (1.55f + 0.35f * blade);
        return Vec3(t, s / std::max(wide, 0.4f), blade > 1 ? -9.0f : wide - std::fabs(s));
    };
    Vec2 drop{1.6f, 3.2f};  // its shadow on what lies behind
    // Shading must come before the leaf's own paint, so that it darkens what is already there and
    // not the leaf itself. Box and test point are moved by the same drop.
    canvas.shade(middle - reach + drop, middle + reach + drop,
                 [&](Vec2 p) { return 1 - 0.42f * linear_ramp(-2.5f, 2.0f, place(p - drop).z); });
    Vec3 young(0.170f, 0.205f, 0.050f), old(0.088f, 0.140f, 0.040f), worn(0.210f, 0.165f, 0.050f);
    Vec3 own = lerp(old, young, unit(leaf.id * 3));
    // About one leaf in twenty is mostly worn brown.
    if (unit(leaf.id * 5) < 0.05f) own = lerp(own, worn, 0.7f);
    canvas.paint(middle - reach, middle + reach, [&](Vec2 p) {
        Vec3 at = place(p);
        float cover = clamp01(at.z + 0.5f);
        if (cover <= 0) return Vec4(0);
        float rib = ramp(1.1f, 0.2f, std::fabs(at.y) * leaf.width * 0.5f);
        // Veins are stripes over the length, about six and a half of them. Taking 1.6 times the
        // distance from the middle rib slants them toward the tip on both halves, by about a
        // quarter of the length at the edge.
        float vein = std::fabs(at.x * 6.5f - std::fabs(at.y) * 1.6f);
        vein = ramp(0.24f, 0.05f, std::fabs(vein - std::floor(vein) - 0.5f));
        // The light comes from the upper left, so which half is lit depends on where the leaf
        // points.
        bool lit = glm::dot(side * at.y, Vec2(-0.5f, -0.8f)) > 0;
        float light = leaf.light * (lit ? 1.13f : 0.86f) * (0.88f + 0.2f * at.x);
        Vec3 c = own * light * (1 + 0.12f * vein) + Vec3(0.05f, 0.06f, 0.02f) * (rib * 0.7f);
        return Vec4(c, cover);
    });
}

// Builds the stem, then 13 branches, then 6 twigs on each branch, 92 in all, and sets leaves along
// them. A twig's place in the list tells its kind: 0 is the stem, those below branches grow from
// it, the rest grow from branches.
void broad_spray(Canvas& canvas, Vec2 corner, uint64_t seed) {
    Rng rng(seed);
    auto draw = [&](float a, float b) { return float(rng.real(double(a), double(b))); };
    std::vector<Twig> twigs;
    std::vector<Leaf> leaves;
    Twig stem{corner + Vec2(kCell * 0.5f, kCell - 2.0f), draw(-0.02f, 0.02f), kCell * 0.74f,
              draw(-0.05f, 0.05f), 7};
    twigs.push_back(stem);
    constexpr int kBranches = 13;
    for (int i = 0; i < kBranches; ++i) {
        // Branches leave the stem on alternate sides from t 0.07 to 0.95. Lower ones are longer
        // and stand out further, which gives the spray its tapering outline.
        float t = 0.07f + 0.88f * float(i) / (kBranches - 1), hand = i % 2 ? 1.0f : -1.0f;
        float long_ = kCell * lerp(0.47f, 0.20f, t) * draw(0.85f, 1.1f);
        float out = lerp(0.20f, 0.09f, t) * draw(0.8f, 1.2f);
        // The bend runs against the side it grows to, so a branch turns back toward the stem's
        // direction.
        twigs.push_back(within_cell(
            {stem.at(t), stem.turn_at(t) + hand * out, long_, -hand * draw(0.02f, 0.07f), 3.6f}, corner));
    }
    // Taken before more are added, so that the new twigs do not branch in their turn.
    size_t branches = twigs.size();
    for (size_t b = 1; b < branches; ++b)
        for (int i = 0; i < 6; ++i) {
            Twig from = twigs[b];
            float t = 0.10f + 0.16f * float(i), hand = i % 2 ? 1.0f : -1.0f;
            twigs.push_back(within_cell({from.at(t), from.turn_at(t) + hand * draw(0.09f, 0.16f),
                                         from.length * draw(0.26f, 0.42f), -hand * draw(0, 0.06f), 2},
                                        corner));
        }
    for (size_t k = 0; k < twigs.size(); ++k) {
        const Twig& twig = twigs[k];
        // At least 2, so the division by count - 1 below holds. The stem, about 379 pixels long,
        // gets 41.
        int count = int(twig.length / 9.5f) + 2;
        for (int i = 0; i < count; ++i) {
            // Leaves the lower end bare. On the stem the sum reaches 1.1 and is cut to 1, so its
            // last five leaves crowd at the tip.
            float t = std::min(1.0f, (k == 0         ? 0.25f
                                      : k < branches ? 0.12f
                                                     : 0.15f) +
                                         0.85f * float(i) / float(count - 1));
            float hand = i % 2 ? 1.0f : -1.0f;
            Leaf leaf;
            leaf.at = twig.at(t);
            // The last leaf points ahead along the twig, the others stand off to alternate sides.
            leaf.turn =
                twig.turn_at(t) + (i + 1 == count ? 0 : hand * draw(0.08f, 0.19f)) + draw(-0.03f, 0.03f);
            leaf.length = draw(25, 37), leaf.width = leaf.length * draw(0.42f, 0.62f);
            // Leaves further forward are also brighter, so the spray gains depth without real
            // light.
            leaf.depth = draw(0, 1), leaf.light = lerp(0.62f, 1.2f, leaf.depth) * draw(0.9f, 1.1f);
            leaf.id = uint32_t(rng.next());
            // Nothing is cut at the cell's edge.
            Vec2 tip = leaf.at + toward(leaf.turn) * leaf.length - corner;
            if (tip.x < 4 || tip.y < 4 || tip.x > kCell - 4 || tip.y > kCell - 4) continue;
            leaves.push_back(leaf);
        }
    }
    std::stable_sort(leaves.begin(), leaves.end(),
                     [](const Leaf& a, const Leaf& b) { return a.depth < b.depth; });
    // The rear half is painted before the wood and the front half after it, so the branches run
    // through the foliage.
    size_t behind = leaves.size() / 2;
    for (size_t i = 0; i < behind; ++i) draw_leaf(canvas, leaves[i]);
    for (const Twig& twig : twigs) draw_twig(canvas, twig, {0.075f, 0.058f, 0.036f});
    for (size_t i = behind; i < leaves.size(); ++i) draw_leaf(canvas, leaves[i]);
}

// Twigs like bottle brushes.
void needle_spray(Canvas& canvas, Vec2 corner, uint64_t seed) {
    Rng rng(seed);
    auto draw = [&](float a, float b) { return float(rng.real(double(a), double(b))); };
    std::vector<Twig> twigs;
    Twig stem{corner + Vec2(kCell * 0.5f, kCell - 2.0f), draw(-0.015f, 0.015f), kCell * 0.86f,
              draw(-0.04f, 0.04f), 6.5f};
    twigs.push_back(stem);
    // With 7 twigs on each branch this comes to 145 twigs, the stem included.
    constexpr int kBranches = 18;
    for (int i = 0; i < kBranches; ++i) {
        float t = 0.05f + 0.92f * float(i) / (kBranches - 1), hand = i % 2 ? 1.0f : -1.0f;
        twigs.push_back(
            within_cell({stem.at(t), stem.turn_at(t) + hand * lerp(0.185f, 0.10f, t) * draw(0.88f, 1.12f),
                         kCell * lerp(0.46f, 0.12f, t) * draw(0.9f, 1.08f), -hand * draw(0.02f, 0.07f), 3.6f},
                        corner));
    }
    size_t branches = twigs.size();
    for (size_t b = 1; b < branches; ++b)
        for (int i = 0; i < 7; ++i) {
            Twig from = twigs[b];
            float t = 0.22f + 0.105f * float(i), hand = i % 2 ? 1.0f : -1.0f;
            twigs.push_back(within_cell(
                {from.at(t), from.turn_at(t) + hand * draw(0.09f, 0.15f),
                 from.length * lerp(0.46f, 0.2f, t) * draw(0.8f, 1.2f), -hand * draw(0, 0.05f), 1.8f},
                corner));
        }
    struct Needle {
        Vec2 from, to;
        float depth;
        Vec3 color;
    };
    std::vector<Needle> needles;
    for (size_t k = 0; k < twigs.size(); ++k) {
        const Twig& twig = twigs[k];
        // Drawn once for each twig, so its needles share a tone.
        float fresh = draw(0, 1);
        // About two needles a pixel, fewer on the stem: a branch of 200 pixels tries 420.
        int count = int(twig.length * (k == 0 ? 0.7f : 2.1f));
        for (int i = 0; i < count; ++i) {
            // Each needle falls at random within its own slot, so they are uneven but leave no
            // large gaps.
            float t = std::min(1.0f, (k == 0 ? 0.3f : 0.06f) + (float(i) + draw(0, 1)) / float(count));
            float hand = i % 2 ? 1.0f : -1.0f, spread = draw(0.03f, 0.17f) * lerp(1.0f, 0.55f, t);
            float long_ = draw(11, 18) * lerp(1.0f, 0.75f, t);
            Needle n;
            n.from = twig.at(t), n.to = n.from + toward(twig.turn_at(t) + hand * spread) * long_;
            Vec2 tip = n.to - corner;
            if (tip.x < 3 || tip.y < 3 || tip.x > kCell - 3 || tip.y > kCell - 3) continue;
            // Needles that splay widely are pushed back, by up to 0.255, and those close to the
            // twig tend to lie in front.
            n.depth = draw(0, 1) - spread * 1.5f;
            n.color = lerp(Vec3(0.050f, 0.090f, 0.040f), Vec3(0.125f, 0.170f, 0.062f),
                           clamp01(0.5f * fresh + 0.5f * t)) *
                      lerp(0.5f, 1.35f, clamp01(n.depth + 0.2f)) * draw(0.85f, 1.15f);
            if (draw(0, 1) < 0.015f) n.color = {0.17f, 0.105f, 0.045f};
            needles.push_back(n);
        }
    }
    std::stable_sort(needles.begin(), needles.end(),
                     [](const Needle& a, const Needle& b) { return a.depth < b.depth; });
    auto stroke = [&](const Needle& n) {
        Vec2 way = n.to - n.from;
        // Needles are at least about 8 pixels long, so this does not divide by zero.
        float inverse = 1 / glm::dot(way, way);
        canvas.paint(glm::min(n.from, n.to) - 1.5f, glm::max(n.from, n.to) + 1.5f, [&](Vec2 p) {
            float t = clamp01(glm::dot(p - n.from, way) * inverse);
            float off = glm::length(p - n.from - way * t);
            // Half the thickness falls from 1.25 to 0.9 pixels toward the tip, while the colour
            // brightens.
            return Vec4(n.color * (0.8f + 0.4f * t), clamp01(1.25f - 0.35f * t - off));
        });
    };
    // Two fifths go behind the wood, the rest before it.
    size_t behind = needles.size() * 2 / 5;
    for (size_t i = 0; i < behind; ++i) stroke(needles[i]);
    for (const Twig& twig : twigs) draw_twig(canvas, twig, {0.095f, 0.062f, 0.036f});
    for (size_t i = behind; i < needles.size(); ++i) stroke(needles[i]);
}

// Calls the given painter for the cells left to right, upper row first. Cell 3 begins at (512,
// 512), and each cell adds its number to the seed so that no two use the same one.
Image sprays(void (*spray)(Canvas&, Vec2, uint64_t), uint64_t seed) {
    Canvas canvas(kSide, kSide);
    for (int i = 0; i < 4; ++i)
        spray(canvas, Vec2(float(i % 2), float(i / 2)) * float(kCell), seed + uint64_t(i));
    return canvas.image(2, 2);
}

}  // namespace

Image needle_sprays() { return sprays(needle_spray, 7100); }
Image broad_sprays() { return sprays(broad_spray, 7200); }

}  // namespace standin
