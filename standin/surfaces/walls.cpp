/*
 * Makes two wall finishes and a woven cloth. Each painter completes the height, calls find_open
 * and then sets colour and roughness; the metal map is not written. What ties the maps together
 * differs: the plaster gathers dirt by the relief of its finished height, the painted wall sinks
 * and darkens at the same filled spots, and the cloth takes its shade from whichever thread lies
 * on top.
 */
#include "engine/base/rng.h"
#include "standin/textures/surface_set.h"

namespace standin {
namespace {

constexpr int kSide = SurfaceMaps::kSide;

// Sand and lime thrown on and drawn flat: grains stand out, the trowel leaves arcs, rain leaves streaks.
void outside_plaster(SurfaceMaps& m) {
    TileNoise bend{601, 7, 7, 3}, bend2{602, 7, 7, 3}, arcs{603, 70, 16, 3, 0.6f}, swell{604, 6, 6, 4},
        lumps{605, 120, 120, 3, 0.7f};
    TileNoise thin_at{606, 12, 12, 6, 0.62f}, cloud{607, 8, 8, 5, 0.62f}, blotch{608, 28, 28, 5, 0.65f},
        runs{609, 70, 6, 4, 0.6f};
    TileCells stones{610, 240, 240};
    Grain sand{611, kSide, 0.35f};
    // This mask flattens the grains to 0.35 of their height, lowers the wall by up to 0.7 mm and
    // lightens its colour, so a rubbed place looks rubbed in each map that shows it.
    auto thin = [&](float u, float v) { return ramp(0.16f, 0.4f, thin_at.at(u, v)); };  // rubbed down
    m.height.fill([&](float u, float v) {
        // Reading arcs at a shifted place bends its straight strokes; the stones are read
        // unshifted and stay round.
        float bu = u + 0.06f * bend.at(u, v), bv = v + 0.06f * bend2.at(u, v);
        TileCells::Hit s = stones.at(u, v);
        // About four cells in ten carry a grain, chosen by the cell's id; the rest add nothing.
        float stone = unit(s.id) < 0.4f ? ramp(0.5f, 0.05f, s.first) : 0;
        float rough = 0.0013f * lumps.at(u, v) + 0.0018f * stone;
        return 0.003f * swell.at(u, v) + 0.0019f * arcs.at(bu, bv) + rough * lerp(1.0f, 0.35f, thin(u, v)) -
               0.0007f * thin(u, v);
    });
    m.height.change([&](float h, int x, int y) { return h + 0.0006f * sand.at(x, y); });
    m.find_open();
    // Taken once the height is final, since paint judges hollows by it.
    Sheet relief = m.relief(0.02f);
    m.paint([&](float u, float v, int x, int y) {
        float light = 1 + 0.1f * cloud.at(u, v) + 0.24f * blotch.at(u, v) + 0.07f * sand.at(x, y);
        light *= 1 - 0.12f * ramp(0.0f, 0.5f, runs.at(u, v)) + 0.1f * thin(u, v);
        // Dirt gathers in hollows: a relief of -0.0013 gives 0.5 and costs 13 % of the light,
        // while anything above zero is clamped to 0.
        float dirt = clamp01(-relief.at(x, y) / 0.0026f);
        light *= 1 - 0.26f * dirt;
        float warm = cloud.at(u + 0.3f, v) + 0.6f * dirt;
        return light * Vec3(0.273f * (1 + 0.03f * warm), 0.247f, 0.199f * (1 - 0.07f * warm)) *
               lerp(0.6f, 1.0f, m.open.at(x, y));
    });
    m.roughness.fill([&](float u, float v) { return 0.92f + 0.05f * blotch.at(u, v); });
}

// Rolled paint on smooth plaster: the roller's grain, filled spots, faint marks of things that touched it.
void inside_wall(SurfaceMaps& m) {
    TileNoise roller{621, 190, 150, 3, 0.65f}, swell{622, 5, 5, 3}, strokes{623, 30, 5, 4, 0.6f},
        cloud{624, 18, 18, 5, 0.62f};
    TileNoise marks{625, 34, 22, 5, 0.66f};
    Grain grain{626, kSide, 0.4f};
    Sheet filled(kSide);
    // A running generator: another draw inside the loop would move all the spots after it.
    Rng rng(627);
    for (int i = 0; i < 26; ++i) {
        float x = float(rng.real(0, kSide));
        float y = float(rng.real(0, kSide));
        float size = float(rng.real(2, 7));
        draw_max(filled, {{x, y}, {x + size, y}, size, size, 0.7f, 0.7f});
    }
    // Blurred before either use, so a spot has no hard rim in height or colour. With 0.7 drawn at
    // most, it sinks by no more than 0.7 * 0.5 = 0.35 mm.
    filled = filled.blurred(1.5f);
    m.height.fill([&](float u, float v) {
        return 0.00032f * roller.at(u, v) + 0.0012f * swell.at(u, v) + 0.00014f * strokes.at(u, v);
    });
    m.height.change(
        [&](float h, int x, int y) { return h - 0.0005f * filled.at(x, y) + 0.00007f * grain.at(x, y); });
    m.find_open(1.5f);
    m.paint([&](float u, float v, int x, int y) {
        float touched = ramp(0.2f, 0.6f, marks.at(u, v));
        float light = 1 + 0.045f * cloud.at(u, v) + 0.035f * strokes.at(u, v) + 0.02f * grain.at(x, y) -
                      0.07f * touched;
        return light * (1 - 0.06f * filled.at(x, y)) * Vec3(0.41f, 0.369f, 0.353f - 0.015f * touched);
    });
    m.roughness.fill(
        [&](float u, float v) { return 0.74f + 0.07f * cloud.at(u, v) + 0.05f * strokes.at(u, v); });
}

// Plain weave. The threads of one direction dive under those of the other.
void cloth(SurfaceMaps& m) {
    // Has to be even: thread 204 is thread 0 of the next turn, and both must go over and under
    // alike.
    constexpr int kThreads = 204;  // five pixels each
    TileNoise thick_x{641, 5, 60, 3, 0.6f}, thick_y{642, 60, 5, 3, 0.6f}, fold{643, 5, 4, 4},
        fade{644, 8, 8, 5, 0.62f}, dirt{645, 20, 20, 5, 0.66f};
    Grain fluff{646, kSide, 0.3f};
    // 0 at both sides, 1 in the middle, 0.75 a quarter of the way in.
    auto arch = [](float t) { return 1 - 4 * (t - 0.5f) * (t - 0.5f); };  // over a thread's width
    Sheet warp(kSide);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
            // thick_y changes fast across u and slowly along v, so it makes an upright thread
            // wander gently; thick_x does the same for level ones.
            float a = u * kThreads + 0.25f * thick_y.at(u, v), b = v * kThreads + 0.25f * thick_x.at(u, v);
            float ia = std::floor(a), ib = std::floor(b), ta = a - ia, tb = b - ib;
            // Compared with 0 and not with 1 because the noise can push a thread number to -1 at
            // the border, and -1 % 2 is -1.
            bool over = (int(ia) + int(ib)) % 2 == 0;
            // In the middle of a crossing the upper thread reaches 1 and the lower sinks to 0.55 -
            // 0.45 = 0.1. Where arch(tb) is 0 the upright factors are 0.6 and 0.55, so the thread
            // passes from over to under almost without a step.
            float upright = arch(ta) * (over ? 0.6f + 0.4f * arch(tb) : 0.55f - 0.45f * arch(tb));
            float level = arch(tb) * (over ? 0.55f - 0.45f * arch(ta) : 0.6f + 0.4f * arch(ta));
            warp.at(x, y) = upright > level ? 1.0f : 0.0f;
            // The higher thread hides the lower, so their maximum is the surface, and warp
            // remembers for paint which one it was.
            m.height.at(x, y) = 0.00075f * std::max(upright, level) + 0.0016f * fold.at(u, v);
        }
    });
    m.height.change([&](float h, int x, int y) { return h + 0.00008f * fluff.at(x, y); });
    m.find_open(0.8f);
    m.paint([&](float u, float v, int x, int y) {
        float thread = warp.at(x, y) > 0.5f ? thick_y.at(u, v) : thick_x.at(u, v);
        float light = 1 + 0.13f * thread + 0.1f * fade.at(u, v) + 0.09f * dirt.at(u, v) +
                      0.07f * fluff.at(x, y) + 0.05f * warp.at(x, y);
        return light * Vec3(0.269f, 0.249f, 0.228f) * lerp(0.35f, 1.0f, m.open.at(x, y));
    });
    m.roughness.fill([&](float u, float v) { return 0.9f + 0.05f * dirt.at(u, v); });
}

// In all three sets the triple is a hundred times the base colour in the painter, here 0.273,
// 0.247 and 0.199.
const SurfaceSet plaster("white_plaster_02", 3.5f, {27.3f, 24.7f, 19.9f}, outside_plaster);
const SurfaceSet paint("painted_plaster_wall", 3, {41.0f, 36.9f, 35.3f}, inside_wall);
const SurfaceSet fabric("fabric_acg", 1.2f, {26.9f, 24.9f, 22.8f}, cloth);

}  // namespace
}  // namespace standin
