/*
 * Builds a wall of concrete cast between boards: height first, then colour and roughness. Cracks,
 * wear and pores go into sheets beforehand, because both the height and the paint read them. The
 * paint also needs the relief of the finished height, to find the hollows where dirt gathers.
 * Fixed seeds give the same wall on each run.
 */
#include "engine/base/exact.h"
#include "engine/base/rng.h"
#include "standin/textures/surface_set.h"

namespace standin {
namespace {

// Hairline cracks keep their heading, kink, thin out and fork now and then.
void crack(Sheet& sheet, Rng& rng, Vec2 at, float heading, float width, int steps) {
    // The kink is added to the fixed heading, not to the last angle, so a crack wanders but keeps
    // its course. Shrinking by 1/steps leaves about a third of the width at the end: 0.875 to the
    // 8th power is 0.34.
    for (int i = 0; i < steps; ++i) {
        double angle = double(heading) + rng.normal() * 0.55;
        float length = float(rng.real(2.5, 8));
        Vec2 to = at + length * Vec2(float(exact::cos(angle)), float(exact::sin(angle)));
        float thinner = width * (1 - 1.0f / float(steps));
        draw_max(sheet, {at, to, width, thinner, 1, 1});
        at = to, width = thinner;
        // One draw settles both whether to fork and to which side. A branch gets half the
        // remaining steps, and nothing forks with 8 or fewer left, so the recursion ends: 34, 17,
        // 8.
        double fork = rng.real();
        if (fork < 0.03 && steps - i > 8) {
            float aside = fork < 0.015 ? 0.9f : -0.9f;
            crack(sheet, rng, at, heading + aside, width * 0.8f, (steps - i) / 2);
        }
    }
}

// Boards of formwork, two on a tile: the joints between them, and the holes of the ties that held them.
struct Formwork {
    float joint = 0, hole = 0, tone = 1;
};
Formwork formwork(float u, float v) {
    constexpr float kMetres = 3.5f, kUpright = 0.37f, kLying = 0.21f;
    // remainder gives the distance to the nearest line, so points across the tile's edge are
    // measured the short way: from 0.97 to 0.37 is 0.4 of a turn, not 0.6.
    auto away = [](float a, float b, float turn) {  // metres, round the tile's edge
        return std::fabs(std::remainder(a - b, turn)) * kMetres;
    };
    const float joint = std::min(away(u, kUpright, 1), away(v, kLying, 0.5f));  // 8 mm wide
    // Three columns of ties a board, in two rows.
    const float x = away(u, kUpright + 1 / 6.0f, 1 / 3.0f), y = away(v, kLying + 0.125f, 0.25f);
    const bool upper = std::remainder(v - kLying - 0.25f, 1.0f) < 0;
    return {ramp(0.0062f, 0.0026f, joint), ramp(0.0145f, 0.009f, std::sqrt(x * x + y * y)),
            upper ? 0.965f : 1.03f};
}

void concrete(SurfaceMaps& m) {
    Sheet cracks(SurfaceMaps::kSide);
    Rng rng(8);
    for (int i = 0; i < 14; ++i) {
        float x = float(rng.real(0, SurfaceMaps::kSide));
        float y = float(rng.real(0, SurfaceMaps::kSide));
        float heading = float(rng.real(0, 6.28));
        int steps = rng.whole(8, 34);
        crack(cracks, rng, {x, y}, heading, 0.7f, steps);
    }

    TileNoise bend{21, 8, 8, 4}, bend2{22, 8, 8, 4};
    TileNoise swell{1, 5, 5, 4}, trowel{2, 30, 70, 4, 0.6f}, clusters{4, 11, 11, 3},
        wear_at{6, 10, 10, 6, 0.62f};
    TileCells pits{5, 210, 210}, holes{7, 64, 64};
    Grain sand{3, SurfaceMaps::kSide, 0.35f};
    auto worn = [&](float u, float v) {
        return ramp(0.02f, 0.3f, wear_at.at(u + 0.02f * bend.at(u, v), v + 0.02f * bend2.at(u, v)));
    };
    auto hole = [&](const TileCells& cells, float u, float v, float chance, float smallest, float largest) {
        TileCells::Hit p = cells.at(u, v);
        // With chance 0.3 and clusters at 0, pick is above 0 only for draws over 0.7, and size
        // then runs from 0 to 1. Squaring it makes small holes the common ones.
        float pick = unit(p.id) - 1 + chance * (1 + 1.2f * clusters.at(u, v));  // most cells have none
        if (pick <= 0) return 0.0f;
        float size = pick / chance;
        float radius = lerp(smallest, largest, size * size);
        return ramp(radius, radius * 0.4f, p.first);
    };
    Sheet wear(SurfaceMaps::kSide), pores(SurfaceMaps::kSide);
    wear.fill(worn);
    pores.fill([&](float u, float v) {
        // The larger of the two counts, not their sum, so a pit inside a hole does not deepen it.
        return std::max(0.6f * hole(pits, u, v, 0.3f, 0.15f, 0.42f), hole(holes, u, v, 0.2f, 0.05f, 0.2f));
    });
    m.height.fill([&](float u, float v) { return 0.0009f * swell.at(u, v) + 0.0005f * trowel.at(u, v); });
    m.height.change([&](float h, int x, int y) {
        const float worn_here = wear.at(x, y), pixel = 1.0f / float(SurfaceMaps::kSide);
        const Formwork boards = formwork((float(x) + 0.5f) * pixel, (float(y) + 0.5f) * pixel);
        h += lerp(0.0003f, 0.0007f, worn_here) * sand.at(x, y) - 0.0006f * worn_here;
        h -= 0.004f * boards.joint + 0.01f * boards.hole;
        return h - 0.005f * pores.at(x, y) - 0.003f * cracks.at(x, y);
    });
    m.find_open();

    Sheet hollow = m.relief(0.016f);
    TileNoise cloud{11, 6, 6, 5, 0.6f}, blotch{12, 20, 20, 5, 0.65f}, runs{13, 60, 7, 4, 0.6f},
        run_at{14, 9, 9, 3};
    TileNoise salt_at{15, 13, 13, 6, 0.65f}, warmth{17, 9, 9, 5, 0.6f};
    Grain speckle{16, SurfaceMaps::kSide, 0.15f};
    m.paint([&](float u, float v, int x, int y) {
        float bu = u + 0.035f * bend.at(u, v), bv = v + 0.035f * bend2.at(u, v);
        const Formwork boards = formwork(u, v);
        float light = boards.tone * (1 + 0.05f * cloud.at(bu, bv) + 0.12f * blotch.at(bu, bv));
        float damp = ramp(-0.05f, 0.5f, runs.at(u, v)) * ramp(-0.2f, 0.4f, run_at.at(u, v));
        float salt = ramp(0.1f, 0.42f, salt_at.at(bu, bv));
        float s = speckle.at(x, y);
        light *= 1 - 0.065f * damp + 0.055f * salt;
        light *= (1 - 0.3f * boards.joint) * (1 - 0.45f * boards.hole);
        // Grains beyond 0.85 get an extra push in their own direction: 1.25 adds 0.125, -1.25
        // takes as much away.
        light *= 1 + lerp(0.05f, 0.08f, wear.at(x, y)) * s + 0.25f * std::max(0.0f, std::fabs(s) - 0.85f) * s;
        light *= 1 - 0.04f * wear.at(x, y);
        // Lying 0.0014 below the surroundings gives half the dirt; raised places get none.
        float dirt = clamp01(-hollow.at(x, y) / 0.0028f);
        light *= (1 - 0.45f * dirt) * (1 - 0.45f * cracks.at(x, y));
        float warm = 0.2f * warmth.at(bu, bv) + 0.3f * dirt - 0.14f * salt + 0.12f * wear.at(x, y);
        return light * Vec3(0.268f * (1 + 0.09f * warm), 0.239f, 0.163f * (1 - 0.2f * warm));
    });
    m.roughness.fill([&](float u, float v) { return 0.88f + 0.04f * blotch.at(u, v); });
}

// The 3.5 has to match kMetres in formwork(), which turns fractions of the tile into metres.
const SurfaceSet set("concrete_wall_008", 3.5f, {26.8f, 23.9f, 16.3f}, concrete);

}  // namespace
}  // namespace standin
