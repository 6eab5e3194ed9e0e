/*
 * Paints upright boards, once as weathered planks and once as a worn floor. For a pixel, board_at
 * finds the board and the place on it in metres, and wood_at turns that into a ring position, a
 * knot and a sideways drift. A first pass stores masks made from these; height, find_open, colour
 * and roughness follow in that order. Later passes call board_at again for each board's tone and
 * lift, which works because it hashes the board's number instead of drawing from a running
 * generator, so the same u and v give the same board.
 */
#include "engine/base/exact.h"
#include "standin/textures/surface_set.h"

namespace standin {
namespace {

// Upright boards side by side, over one turn of the picture.
struct Boards {
    // Matches the second argument of the SurfaceSet, 2 and 2.2 below. Distances on a board come
    // from this value and not from m.metres, so change the two together.
    float metres;  // side of the picture
    int count;
    uint32_t seed;
    // Each side moves by up to half of this, so it must stay below 1 for the sides to keep their
    // order. 0.36 gives widths from 0.64 to 1.36 of the mean.
    float uneven;   // differences of width, as a share
    float spacing;  // metres between rings
    float knots;    // chance of each of up to three on a board
};

// Where a point lies on its board. Each board is cut once a turn; the cut hides that its grain does not join.
struct Board {
    uint32_t id;
    float across;  // metres from its middle
    float half;    // half of its width, metres
    float along;   // metres below its upper end
    float length;
    float to_side() const { return half - std::fabs(across); }
    // Counts from the nearer end, so whatever is placed by it appears at both ends.
    float to_end() const { return std::min(along, length - along); }
};

Board board_at(const Boards& all, float u, float v) {
    // Left side of board i, in mean widths. Hashing the wrapped number gives the board past the
    // last one the same side as board 0, which closes the turn.
    auto side = [&](int i) {
        return float(i) + all.uneven * (unit(scramble(uint32_t(pos_mod(i, all.count)), 1, all.seed)) - 0.5f);
    };
    float x = u * float(all.count) + 0.5f;  // no joint at the picture's edge
    int i = int(std::floor(x));
    // Sides stray by less than half a board, so one step is enough. If side(4) is 4.1, x = 4.05
    // belongs to board 3.
    if (x < side(i))
        --i;
    else if (x >= side(i + 1))
        ++i;
    uint32_t id = uint32_t(pos_mod(i, all.count));
    float board = all.metres / float(all.count), width = (side(i + 1) - side(i)) * board;
    // Each board is cut at a height of its own. With the cut at 0.3, v = 0.1 gives t = -0.2; its
    // fraction 0.8 means 1.6 m along a 2 m board.
    float t = v - unit(scramble(id, 2, all.seed));
    return {id, (x - (side(i + 1) + side(i)) / 2) * board, width / 2, (t - std::floor(t)) * all.metres,
            all.metres};
}

// Old rings cut open by the saw: arches in the middle of a board, straight lines at its sides.
struct Wood {
    float ring;   // 0 to 1 from one dark line to the next
    float knot;   // 1 in a knot
    float drift;  // how far the grain leans aside, metres: cracks follow it
};

Wood wood_at(const Boards& all, const Board& b) {
    uint32_t h = scramble(b.id, 3, all.seed);
    // Seeded by the board's hash, so neighbours differ while all pixels of one board read the same
    // curves.
    TileNoise sway{h, 3, 2, 3, 0.45f}, depth{h + 9, 2, 2, 2};
    float t = b.along / all.metres * 0.93f;
    float drift = 0.012f * sway.at(0.5f, t) + 0.0022f * TileNoise{h + 5, 3, 11, 2}.at(0.3f, t);
    float pith = (unit(h) - 0.5f) * 0.12f;
    float below = 0.035f + 0.06f * unit(h * 3) + 0.045f * depth.at(0.2f, t);
    float x = b.across + drift - pith;
    // Distance from a pith lying below metres under the face. Mid-board the radius follows below
    // fully, but at x = 0.08 and below = 0.06 it is 0.1 and follows by a factor of 0.6. As below
    // wanders along the board, the rings therefore arch near the pith and run straighter at the
    // sides.
    float radius = std::sqrt(x * x + below * below);
    float knot = 0, heart = 0;
    for (uint32_t k = 0; k < 3; ++k) {
        uint32_t s = scramble(b.id, 10 + k, all.seed);
        if (unit(s) > all.knots) continue;
        float dx = b.across - (unit(s * 5) - 0.5f) * b.half * 1.3f;
        // Keeps knots between 15 and 85 % of the length, away from the cut where they would be
        // sliced off.
        float dy = (b.along - (0.15f + 0.7f * unit(s * 7)) * all.metres);
        float size = 0.006f + 0.008f * unit(s * 11);
        // The 0.55 makes a knot about 1.35 times as tall as it is wide.
        float d = std::sqrt(dx * dx + dy * dy * 0.55f) / size;
        float push = float(exact::exp(double(-(dx * dx * 0.9f + dy * dy * 0.12f) / (size * size * 3.2f))));
        // Shifts the rings in opposite ways left and right of the knot. The sign flips at dx = 0,
        // where the ramp is 0, so the flip leaves no seam.
        radius += (dx > 0 ? 1.0f : -1.0f) * 0.35f * size * push * ramp(0.2f, 1.2f, std::fabs(dx) / size);
        knot = std::max(knot, ramp(1.15f, 0.75f, d));
        // The knot's own rings, 3.1 to one size. The limit of 1.3 lies beyond the 1.15 where knot
        // fades out, so heart is set wherever the blend below uses it.
        heart = d < 1.3f ? d * 3.1f : heart;
    }
    float spacing = all.spacing * (0.8f + 0.4f * unit(h * 13));
    float rings = lerp(radius / spacing, heart, knot);
    // Dropping the whole part drops the ring's number: a radius of 0.1 m at a spacing of 0.0073 is
    // 13.7 rings, so ring = 0.7.
    return {rings - std::floor(rings), knot, drift};
}

void planks(SurfaceMaps& m) {
    constexpr int kSide = SurfaceMaps::kSide;
    constexpr Boards boards{2, 13, 71, 0.36f, 0.0073f, 0.5f};
    TileNoise fibre{31, 330, 9, 3, 0.6f}, split_at{32, 100, 2, 4, 0.45f}, split_where{33, 40, 5, 3},
        ragged_at{39, 60, 40, 4, 0.6f};
    TileNoise wear{34, 26, 9, 5, 0.62f}, streak{35, 90, 3, 4, 0.6f}, stain{36, 22, 12, 5, 0.6f};
    Grain grain{37, kSide, 0.3f};

    Sheet late(kSide), knots(kSide), splits(kSide), gaps(kSide), nails(kSide), rust(kSide);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
            Board b = board_at(boards, u, v);
            Wood w = wood_at(boards, b);
            // Darkens slowly up to 0.93 of a ring and is back at 0 by 1, so there is a sharp edge
            // on one side but no jump where ring wraps.
            late.at(x, y) = ramp(0.25f, 0.95f, w.ring) * ramp(1.0f, 0.93f, w.ring);
            knots.at(x, y) = w.knot;

            // Cracks keep to the grain and to their board.
            float at = u + w.drift / boards.metres + 0.37f * float(b.id);
            // A crack is where this noise passes zero. Its lookup adds the drift, turned from
            // metres into turns, and a shift by the board's id, so cracks lean with the grain and
            // break at the joints.
            float line = std::fabs(split_at.at(at, v));
            // Adds up to 0.35 in the last 25 cm, which makes boards split more at their ends.
            float where = split_where.at(u, v) + 0.35f * ramp(0.25f, 0.0f, b.to_end());
            splits.at(x, y) = ramp(0.045f, 0.01f, line) * ramp(-0.05f, 0.3f, where) * (1 - w.knot);

            float ragged = 0.0012f * fibre.at(u, v) + 0.0035f * ragged_at.at(u, v);
            gaps.at(x, y) = std::max(ramp(0.0042f, 0.0016f, b.to_side() + ragged),
                                     ramp(0.0036f, 0.0014f, b.to_end() + ragged));

            // The fabs and to_end fold a board onto one quarter, so a single formula sets four
            // nails: 0.55 of the half width from the middle and 32 mm from either end.
            float nail_x = std::fabs(b.across) - b.half * 0.55f, nail_y = b.to_end() - 0.032f;
            float d = std::sqrt(nail_x * nail_x + nail_y * nail_y);
            nails.at(x, y) = ramp(0.0056f, 0.0036f, d);
            // Away from an end is down in the upper half but up in the lower, so the test turns
            // round at 1 m, half of these 2 m boards. It has to follow boards.metres.
            bool below = b.along > 1 ? nail_y < 0 : nail_y > 0;
            // Shrinking the distance under a nail stretches its rust: it reaches 0.02 / 0.14,
            // about 0.14 m down, against 0.02 m up.
            float run = below ? std::fabs(nail_y) * 0.14f : std::fabs(nail_y);
            rust.at(x, y) = ramp(0.02f, 0.002f, std::sqrt(nail_x * nail_x + run * run));
        }
    });

    m.height.fill([&](float u, float v) {
        Board b = board_at(boards, u, v);
        // Up to 4 mm of lift plus a tilt of at most 0.015, which is 1.2 mm at 8 cm from the
        // middle. The 71 repeats boards.seed.
        float lift =
            0.004f * unit(scramble(b.id, 4, 71)) + b.across * 0.03f * (unit(scramble(b.id, 5, 71)) - 0.5f);
        float edge = clamp01(1 - b.to_side() / 0.006f);
        return lift - 0.0022f * edge * edge + 0.0007f * fibre.at(u, v);
    });
    m.height.change([&](float h, int x, int y) {
        h += 0.001f * late.at(x, y) + 0.0009f * knots.at(x, y) - 0.0032f * splits.at(x, y);
        // Comes after rings and cracks because a gap replaces the height with a floor at -8 mm;
        // added earlier, their relief would show in its bottom.
        h = lerp(h, -0.008f, gaps.at(x, y));
        return h + 0.0007f * nails.at(x, y) + 0.0002f * grain.at(x, y);
    });
    m.find_open(1.3f);

    m.paint([&](float u, float v, int x, int y) {
        Board b = board_at(boards, u, v);
        uint32_t h = scramble(b.id, 6, 71);
        float grey =
            0.42f + 0.65f * wear.at(u, v) + 0.2f * (unit(h) - 0.5f) + 0.25f * ramp(0.03f, 0.0f, b.to_end());
        grey = clamp01(grey + 0.35f * streak.at(u, v));
        Vec3 brown = lerp(Vec3(0.085f, 0.05f, 0.031f), Vec3(0.105f, 0.058f, 0.03f), unit(h * 3));
        Vec3 silver{0.125f, 0.108f, 0.092f};
        Vec3 c = lerp(brown, silver, grey) * (0.93f + 0.14f * unit(h * 7));
        c *= 1 + 0.5f * fibre.at(u, v) + 0.4f * streak.at(u + 0.5f, v) + 0.3f * stain.at(u, v);
        // The greyer the wood, the weaker its rings: at grey = 1 they count for 0.6.
        c *= lerp(1.12f, 0.66f, late.at(x, y) * (1 - 0.4f * grey));
        c = lerp(c, Vec3(0.034f, 0.018f, 0.01f) * (1.3f - 0.6f * late.at(x, y)), 0.8f * knots.at(x, y));
        c = lerp(c, c * Vec3(0.95f, 0.5f, 0.3f), 0.75f * rust.at(x, y));
        // Nails go on after the rust, which would otherwise tint them.
        c = lerp(c, Vec3(0.045f, 0.024f, 0.015f), nails.at(x, y));
        c *= (1 - 0.75f * splits.at(x, y)) * (1 - 0.9f * gaps.at(x, y)) * (1 + 0.1f * grain.at(x, y));
        return c * lerp(0.45f, 1.0f, m.open.at(x, y));
    });
    m.roughness.fill([&](float u, float v) { return 0.86f + 0.08f * wear.at(u, v); });
    m.roughness.change(
        [&](float r, int x, int y) { return lerp(r, 0.6f, nails.at(x, y)) - 0.06f * late.at(x, y); });
    m.metal.change([&](float, int x, int y) { return 0.5f * nails.at(x, y); });
}

// Narrow boards of a floor: tight joints, worn varnish, darker where feet don't go.
void floor_boards(SurfaceMaps& m) {
    constexpr int kSide = SurfaceMaps::kSide;
    // 2.2 / 22 makes boards of 0.1 m on average, and 0.04 lets them vary from 96 to 104 mm.
    constexpr Boards boards{2.2f, 22, 171, 0.04f, 0.0046f, 0.16f};
    TileNoise fibre{131, 360, 8, 3, 0.6f}, streak{132, 130, 4, 4, 0.6f}, worn_at{133, 17, 14, 5, 0.62f},
        pores{134, 480, 30, 1};
    TileNoise scuff_at{135, 40, 30, 4, 0.65f};
    Grain grain{136, kSide, 0.3f};
    Sheet late(kSide), knots(kSide), joints(kSide), worn(kSide);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
            Board b = board_at(boards, u, v);
            Wood w = wood_at(boards, b);
            late.at(x, y) = ramp(0.2f, 0.95f, w.ring) * ramp(1.0f, 0.92f, w.ring);
            knots.at(x, y) = w.knot;
            // Plain distances without ragged noise, unlike the planks, so the joints stay straight
            // and fine.
            joints.at(x, y) =
                std::max(ramp(0.0026f, 0.0006f, b.to_side()), ramp(0.0024f, 0.0006f, b.to_end()));
            worn.at(x, y) = ramp(-0.1f, 0.45f, worn_at.at(u, v) + 0.25f * scuff_at.at(u, v));
        }
    });
    m.height.fill([&](float u, float v) {
        Board b = board_at(boards, u, v);
        float edge = clamp01(1 - b.to_side() / 0.0045f);
        return 0.0006f * unit(scramble(b.id, 4, 171)) - 0.0005f * edge * edge + 0.00012f * fibre.at(u, v);
    });
    m.height.change([&](float h, int x, int y) {
        // Rings rise in proportion to wear, so unworn varnish stays smooth over them.
        return h - 0.0026f * joints.at(x, y) + 0.00015f * late.at(x, y) * worn.at(x, y);
    });
    m.find_open(1.2f);
    m.paint([&](float u, float v, int x, int y) {
        Board b = board_at(boards, u, v);
        uint32_t h = scramble(b.id, 6, 171);
        Vec3 c = lerp(Vec3(0.30f, 0.118f, 0.034f), Vec3(0.26f, 0.095f, 0.026f), unit(h));
        c *= 0.93f + 0.14f * unit(h * 7);
        c *= 1 + 0.24f * fibre.at(u, v) + 0.22f * streak.at(u, v) + 0.04f * grain.at(x, y);
        c *= lerp(1.1f, 0.74f, late.at(x, y)) * (1 - 0.22f * ramp(0.2f, 0.6f, pores.at(u, v)));
        c = lerp(c, Vec3(0.07f, 0.022f, 0.008f), 0.75f * knots.at(x, y));
        float bare = worn.at(x, y);
        // Wear moves the colour by just 0.28 towards bare wood; the roughness below shows it much
        // more strongly.
        c = lerp(c, Vec3(0.29f, 0.165f, 0.085f) * (1 + 0.25f * fibre.at(u, v)), 0.28f * bare);
        return c * (1 - 0.82f * joints.at(x, y)) * lerp(0.6f, 1.0f, m.open.at(x, y));
    });
    // Sets the roughness outright, with no fill before it: 0.42 on varnish, 0.72 where worn, and
    // up to 0.2 more in the joints.
    m.roughness.change([&](float, int x, int y) {
        return lerp(0.42f, 0.72f, worn.at(x, y)) + 0.05f * grain.at(x, y) + 0.2f * joints.at(x, y);
    });
}

const SurfaceSet floors("wood_floor_worn", 2.2f, {25.5f, 10.0f, 2.9f}, floor_boards);
const SurfaceSet set("weathered_planks", 2, {8.2f, 5.8f, 4.4f}, planks);

}  // namespace
}  // namespace standin
