#include "standin/textures/surface_set.h"

namespace standin {
namespace {

// Old willow: corky ridges that part and meet again round deep furrows, each broken into plates.
void bark(SurfaceMaps& m) {
    constexpr int kSide = SurfaceMaps::kSide;
    TileNoise stagger{89, 13, 2, 2}, lean{91, 7, 4, 4, 0.5f}, bend{92, 22, 10, 4, 0.55f},
        rough{93, 70, 40, 5, 0.65f}, fibre{94, 200, 22, 3, 0.6f};
    TileNoise moss_at{95, 9, 6, 6, 0.65f}, tone{96, 16, 9, 5, 0.6f}, flakes{97, 50, 60, 4, 0.6f};
    TileCells ridges{98, 24, 7, 0.95f}, plates{99, 52, 42, 1};
    Grain grain{90, kSide, 0.3f};

    Sheet ridge(kSide), split(kSide), plate_tone(kSide);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
            float bu = u + 0.026f * lean.at(u, v) + 0.011f * bend.at(u, v),
                  bv = v + 0.02f * bend.at(u + 0.4f, v) + 0.16f * stagger.at(u, v);
            TileCells::Hit r = ridges.at(bu, bv);
            ridge.at(x, y) = ramp(0.02f, 0.27f, r.border + 0.07f * rough.at(u, v));
            TileCells::Hit p = plates.at(bu + 0.006f * flakes.at(u, v), bv + 0.008f * flakes.at(u + 0.5f, v));
            split.at(x, y) = ramp(0.1f, 0.0f, p.border) * ramp(0.25f, 0.7f, ridge.at(x, y));
            plate_tone.at(x, y) = unit(p.id);
        }
    });
    m.height.fill([&](float u, float v) { return 0.0026f * rough.at(u, v) + 0.0012f * fibre.at(u, v); });
    m.height.change([&](float h, int x, int y) {
        float r = ridge.at(x, y);
        h += 0.014f * r - 0.0022f * split.at(x, y) + 0.0022f * plate_tone.at(x, y) * r;
        return h + 0.0005f * grain.at(x, y);
    });
    m.find_open(0.8f);
    Sheet relief = m.relief(0.012f);
    m.paint([&](float u, float v, int x, int y) {
        float top = clamp01(0.5f + relief.at(x, y) / 0.006f);
        Vec3 c = lerp(Vec3(0.026f, 0.015f, 0.009f), Vec3(0.082f, 0.057f, 0.038f),
                      top * (0.4f + 0.6f * ridge.at(x, y)));
        c *= 1 + 0.3f * (plate_tone.at(x, y) - 0.5f) + 0.3f * fibre.at(u, v) + 0.3f * tone.at(u, v) +
             0.14f * grain.at(x, y);
        float moss = ramp(0.08f, 0.5f, moss_at.at(u, v) + 0.12f * rough.at(u, v)) * top;
        c = lerp(c, Vec3(0.066f, 0.068f, 0.034f) * (1 + 0.4f * rough.at(u, v)), 0.45f * moss);
        c *= 1 - 0.45f * split.at(x, y);
        return c * lerp(0.3f, 1.0f, m.open.at(x, y));
    });
    m.roughness.fill([&](float u, float v) { return 0.92f + 0.06f * rough.at(u, v); });
}

const SurfaceSet set("bark_willow", 1.5f, {5.6f, 3.7f, 2.4f}, bark);

}  // namespace
}  // namespace standin
