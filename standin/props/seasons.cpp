// What some weeks of the year put up: a carved pumpkin with a candle in it, and a Christmas tree with gifts below.
#include "engine/base/exact.h"
#include "standin/kit/grain.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Models a carved pumpkin and a decorated tree out of formulas, with the scatter drawn from
// cell_bits and fixed seeds instead of a running random state. Surfaces that take light go in
// through finish() and add(); glowing parts carry their own material and go in through plain().
// The pumpkin cuts its face and places its light from the same outlines, so the two stay in step.
// The tree hangs its baubles and lamps by the same reach and sag that shape its branches, so a
// change to one formula has to be carried to the others.
Vec3 around(double angle, float radius = 1, float height = 0) {
    return {radius * float(exact::cos(angle)), height, radius * float(exact::sin(angle))};
}

// One colour serves as both surface and emission. The energy is a multiplier that may exceed 1;
// callers here pass 2.4 to 5.
MaterialPtr glowing(std::string name, Vec3 color, float energy) {
    MaterialPtr it = plain_material(std::move(name), color, 0.5f);
    it->set("emission_color", Color{color.x, color.y, color.z});
    it->set("emission_energy", double(energy));
    return it;
}

// --- the pumpkin -------------------------------------------------------------------------------------------

constexpr int kRibs = 11;
constexpr float kRound = 27, kHalf = 21;  // [cm] across and high

// A ball whose ribs meet at both ends, where it is drawn in.
Solid pumpkin(float scale) {
    return ball({}, Vec3(1), 66).shaped([scale](Vec3 p) {
        const double angle = exact::atan2(double(p.z), double(p.x));
        const float across = float(exact::hypot(double(p.x), double(p.z)));
        // The absolute cosine of the half angle repeats every 2 pi / 11, which gives eleven ribs
        // and lets the pattern close at the seam where atan2 jumps from pi to -pi.
        const float rib = std::abs(float(exact::cos(kRibs * angle / 2)));
        // The square root keeps the crests broad and the grooves narrow: the radius runs from 23.2
        // in a groove to 27 on a crest.
        const float wide = kRound * (0.86f + 0.14f * std::sqrt(rib));
        // The input is a unit ball, so across runs from 0 on the axis to 1 at the waist. Within
        // 0.42 of the axis the height is pressed in, most at the pole: 21 * 0.66 = 13.9 in place
        // of 21.
        const float end = std::max(1 - across / 0.42f, 0.0f);
        return scale * Vec3(p.x * wide, p.y * kHalf * (1 - 0.34f * end * end), p.z * wide);
    });
}

// Eyes, nose and mouth in cm about the pumpkin's middle, not its foot; whoever uses them must move
// them up by kHalf. Each outline runs counterclockwise seen from the front.
std::vector<Outline> face() {
    return {{{-12.5f, 3}, {-3.5f, 2}, {-6.5f, 10}},
            {{3.5f, 2}, {12.5f, 3}, {6.5f, 10}},
            {{-2, -2.5f}, {2, -2.5f}, {0, 1}},
            {{-14, -3.5f},
             {-9.5f, -10},
             {-5, -12},
             {5, -12},
             {9.5f, -10},
             {14, -3.5f},
             {9, -6.6f},
             {7.2f, -4.6f},
             {5, -7.6f},
             {0, -8.2f},
             {-3.2f, -8},
             {-5, -5.6f},
             {-7, -7.2f}}};
}

Bytes make_pumpkin() {
    Thing it("ld_abobora", {0.55f, 0.5f, 0.55f});
    const Finish skin = [](const Spot& s) {
        const float spots = layers(s.position * 38.0f, 3, 871);
        // Less open places count as folds and darken: with spots at 0 the darker colour is reached
        // in full once open falls to 0.375.
        const float fold = 1 - s.open;
        Paint out;
        out.color =
            lerp(Vec3(0.52f, 0.14f, 0.012f), Vec3(0.33f, 0.07f, 0.008f), clamp01(1.6f * fold + 0.5f * spots));
        out.roughness = 0.38f + 0.2f * spots;
        out.height = 0.0004f * layers(s.position * 160.0f, 2, 872);
        return out;
    };
    const Finish flesh = [](const Spot& s) {
        Paint out;
        out.color = Vec3(0.72f, 0.4f, 0.08f) * (0.8f + 0.3f * layers(s.position * 90.0f, 2, 873));
        out.roughness = 0.6f;
        return out;
    };
    const int orange = it.finish(skin), cut_face = it.finish(flesh);
    const int stalk = it.finish(stone({{0.16f, 0.15f, 0.06f}, {0.06f, 0.06f, 0.02f}, 0.5f, 0.3f, 0}, 874));
    const Vec3 middle(0, kHalf, 0);
    // The finish is set before cutting, so the skin keeps orange while the walls of the holes
    // bring their own from the cutting shape.
    Solid shell = pumpkin(1).finished(orange).moved(middle);
    // The cutters run from z = 14 out to 40, well past the front at 27. They leave pockets with a
    // floor at 14, as the body behind is solid.
    for (const Outline& hole : face())
        shell = cut(shell, extrude(hole, 14, 40).finished(cut_face).moved(middle));
    // No single index fits here, hence -1: the faces already carry the two finishes given above.
    it.add(shell, -1, 1.2f);
    // The stalk starts at 34, a little below the pressed-in top at 21 + 13.9 = 34.9, so no gap
    // shows at its foot.
    it.add(sweep(circle({}, 2.6f, 7), curve({{0, 34, 0}, {0.5f, 40, 0.3f}, {3, 45, 0}, {6, 47, -1}}, 3),
                 {0, 0, 1}, false, {{1.5f, 1.5f}, {1, 1}, {0.8f, 0.8f}, {0.9f, 0.9f}}),
           stalk);
    // The candle is not seen, but all that it shines on.
    const MaterialPtr light = glowing("vela", {1, 0.42f, 0.06f}, 2.6f);
    for (const Outline& hole : face())
        it.plain(extrude(inset(hole, -0.2f), 13.6f, 14.4f).moved(middle), light);
    it.image = 512;
    it.hidden = true;
    it.crease = 50;
    return it.file();
}
const Asset carved(prop("mapas/ld_abobora"), make_pumpkin);

// --- the tree ----------------------------------------------------------------------------------------------

constexpr float kTop = 372, kLowest = 55;  // [cm] of its branches
constexpr int kTiers = 15;
// The golden angle, about 137.5 degrees. Stepping by it keeps neighbours in a sequence from lining
// up above one another.
constexpr double kGolden = 2.39996;  // [rad]

// [cm] of a branch there.
float reach_at(float height) { return 14 + 106 * (kTop - height) / (kTop - kLowest); }

// Needles stand off to both sides of a twig, in flat sprays that hang a little.
Solid branch(float length, uint32_t seed) {
    Solid s;
    const auto twig = [&s](Vec3 foot, Vec3 tip, float wide) {
        // The small z in the second vector keeps the cross product from vanishing for a twig that
        // points straight up, where normalise would have nothing to scale.
        const Vec3 side = normalise(glm::cross(tip - foot, Vec3(0, 1, 0.01f))) * wide;
        const Vec3 middle = lerp(foot, tip, 0.45f);
        // Read before the points go in, so that it is the index of the first new one. Points 0 to
        // 3 run round the rim and point 4 is the raised middle.
        const auto first = uint32_t(s.points.size());
        s.points.insert(s.points.end(),
                        {foot, middle + side - Vec3(0, wide * 0.4f, 0), tip,
                         middle - side - Vec3(0, wide * 0.4f, 0), middle + Vec3(0, wide * 0.35f, 0)});
        for (uint32_t i = 0; i < 4; ++i) {
            const uint32_t a = first + i, b = first + (i + 1) % 4;
            // Each triangle is stored twice with opposite winding, so the thin spray shows from
            // above and below.
            s.faces.push_back({a, b, first + 4});
            s.faces.push_back({b, a, first + 4});
        }
    };
    const int pairs = 3 + int(length / 16);
    for (int i = 0; i < pairs; ++i) {
        // The sag grows with the square of t and would reach 0.16 of the length at the tip. The
        // main twig below ends at that depth, and along_the_tree drops its places by the same
        // share.
        const float t = 0.12f + 0.8f * float(i) / float(pairs), sag = -0.16f * t * t * length;
        // Side twigs shorten towards the tip: on a branch of 120 they go from about 51 at t = 0.12
        // to 24 at t = 0.84.
        const float out = (1 - 0.75f * t) * 0.42f * length + 5;
        for (const float side : {-1.0f, 1.0f}) {
            const float off = 0.85f + 0.3f * unit(cell_bits(i, side > 0, 0, seed));
            const Vec3 foot(t * length, sag, 0);
            twig(foot, foot + Vec3(0.75f * out, -0.2f * out, side * out) * off, 5.5f);
        }
    }
    twig({0, 0, 0}, {length, -0.16f * length, 0}, 7);
    return s;
}

// A place on the tree in cm, with random bits of its own. Baubles pick their colour by them; lamps
// leave them unread.
struct Hung {
    Vec3 at;
    uint32_t bits;
};
std::vector<Hung> along_the_tree(int count, double turns, float in) {
    std::vector<Hung> all;
    for (int i = 0; i < count; ++i) {
        // The half step keeps items off both ends, and the power of 1.3 shifts them down to where
        // the tree is wider: item 31 of 64 hangs at 179 instead of 206.
        const float height = lerp(kLowest + 8, kTop - 18, std::pow((float(i) + 0.5f) / float(count), 1.3f));
        all.push_back({around(turns * i, reach_at(height) * in, height - 0.16f * reach_at(height)),
                       cell_bits(i, count, 0, 875)});
    }
    return all;
}

Solid star(float radius) {
    Outline points;
    for (int i = 0; i < 10; ++i) {
        // The offset of 2.5 steps puts point 0 at 90 degrees. Even points have the full radius, so
        // a long tip stands upright.
        const double angle = 2 * kPi * (i + 2.5) / 10;
        const float r = i % 2 ? 0.42f * radius : radius;
        points.emplace_back(r * float(exact::cos(angle)), r * float(exact::sin(angle)));
    }
    return plate(points, 4, 1.5f);
}

void add_gifts(Thing& it) {
    struct Gift {
        Vec3 at, size;
        float turn;
        Vec3 paper, ribbon;
    };
    constexpr Vec3 kRed{0.5f, 0.02f, 0.025f}, kGreen{0.02f, 0.16f, 0.05f}, kGold{0.6f, 0.38f, 0.06f},
        kWhite{0.7f, 0.68f, 0.62f}, kBlue{0.03f, 0.08f, 0.3f};
    constexpr Gift GIFTS[] = {
        {{58, 0, 42}, {44, 30, 34}, 20, kRed, kGold},     {{-50, 0, 56}, {36, 24, 46}, -35, kGreen, kRed},
        {{4, 0, 74}, {28, 38, 28}, 8, kWhite, kRed},      {{-72, 0, -12}, {34, 34, 34}, 50, kBlue, kWhite},
        {{62, 0, -38}, {50, 18, 34}, -20, kGold, kGreen}, {{-16, 0, -72}, {40, 28, 30}, 75, kRed, kWhite}};
    uint32_t seed = 880;
    for (const Gift& gift : GIFTS) {
        const Transform place = at(gift.at, gift.turn);
        const Vec3 size = gift.size, middle(0, size.y / 2, 0);
        const int paper = it.finish(moulded(gift.paper, 0.4f, 0.1f, ++seed));
        const int ribbon = it.finish(moulded(gift.ribbon, 0.25f, 0.05f, ++seed));
        it.add(block(middle, size, 0.6f).placed(place), paper, 0.7f);
        // Adding 5 - size.z makes the band exactly 5 wide, while the other sides stand 0.4 proud
        // of the paper. A gift of 44 x 30 x 34 gets bands of 44.8 x 30.8 x 5 and 5 x 30.8 x 34.8.
        it.add(block(middle, size + Vec3(0.8f, 0.8f, 5 - size.z), 0.2f).placed(place), ribbon, 0.6f);
        it.add(block(middle, size + Vec3(5 - size.x, 0.8f, 0.8f), 0.2f).placed(place), ribbon, 0.6f);
        for (const float turn : {35.0f, 145.0f, 215.0f, 325.0f})
            it.add(ball({5, 0, 0}, {5, 2.6f, 2.2f}, 8)
                       .turned({0, 1, 0}, turn)
                       .moved({0, size.y + 2.4f, 0})
                       .placed(place),
                   ribbon, 0.5f);
    }
}

Bytes make_tree() {
    Thing it("ld_arvore_natal", {2.5f, 4, 2.5f});
    const Finish needles = [](const Spot& s) {
        const float tone = layers(s.position * 14.0f, 3, 876);
        Paint out;
        out.color =
            lerp(Vec3(0.012f, 0.06f, 0.016f), Vec3(0.04f, 0.16f, 0.035f), tone) * (0.5f + 0.5f * s.open);
        out.roughness = 0.95f;
        out.height = 0.002f * layers(s.position * 220.0f, 2, 877);
        return out;
    };
    const int green = it.finish(needles), trunk = it.finish(bark());
    it.add(turned_up({{0, 0}, {0, 8}, {60, 6.5f}, {kTop, 1.5f}, {kTop, 0}}, 10), trunk, 0.5f);
    // Counts on across the tiers and is never reset, so each branch draws different bits from
    // cell_bits.
    int number = 0;
    for (int tier = 0; tier < kTiers; ++tier) {
        const float height = lerp(kLowest, kTop - 6, float(tier) / (kTiers - 1)), length = reach_at(height);
        // The lowest tier, with a reach of 120, gets 14 branches; the top one, with a reach of 16,
        // gets 7.
        const int branches = 6 + int(length / 14);
        for (int i = 0; i < branches; ++i, ++number) {
            const uint32_t bits = cell_bits(number, 3, 0, 878);
            // The random part is at most 0.4 of a step, so branches of one tier keep their order
            // round the trunk.
            const float turn =
                360.0f * (float(i) + 0.4f * unit(bits)) / float(branches) + 137.5f * float(tier);
            // Multiplying the bits gives further draws from one number; unsigned overflow simply
            // wraps.
            const float long_as = length * (0.86f + 0.18f * unit(bits * 77));
            const float hangs = lerp(-20.0f, 6.0f, unit(bits * 131)), up = 20 * unit(bits * 31) - 10;
            it.add(branch(long_as, bits)
                       .turned({0, 0, 1}, hangs)
                       .moved({0, height + up, 0})
                       .turned({0, 1, 0}, turn),
                   green, 0.25f);
        }
    }
    const Vec3 colors[] = {
        {0.55f, 0.015f, 0.02f}, {0.75f, 0.45f, 0.06f}, {0.62f, 0.64f, 0.68f}, {0.03f, 0.1f, 0.42f}};
    int glass[std::size(colors)];
    for (size_t i = 0; i < std::size(colors); ++i)
        glass[i] = it.finish(metal(colors[i], 0.16f, 0, 890 + uint32_t(i)));
    // The centre lies 5 below the place and the radius is 4.6, so a bauble hangs just under its
    // point.
    for (const Hung& one : along_the_tree(64, kGolden, 0.82f))
        it.add(ball(one.at - Vec3(0, 5, 0), Vec3(4.6f), 10), glass[one.bits % std::size(colors)], 0.4f);
    const MaterialPtr warm = glowing("luzes", {1, 0.72f, 0.34f}, 5),
                      gold = glowing("estrela", {1, 0.78f, 0.28f}, 2.4f);
    Solid lamps;
    // At 0.31 rad from lamp to lamp, 150 of them wind about 7.4 times round the tree like one
    // string.
    for (const Hung& one : along_the_tree(150, 0.31, 0.88f))
        lamps.add(ball(one.at + Vec3(0, 2, 0), Vec3(1.5f), 6));
    it.plain(lamps, warm);
    it.plain(star(19).moved({0, kTop + 12, 0}), gold);
    add_gifts(it);
    it.most = 40000;
    it.hidden = true;
    it.crease = 60;
    return it.file();
}
const Asset lit_tree(prop("mapas/ld_arvore_natal"), make_tree);

}  // namespace
}  // namespace standin
