#pragma once
// Finishes of things that people make and carry: steel, polymer, wood, rubber, paint, with the wear of years.
// Sizes are in millimetres.
#include "standin/kit/dress.h"

namespace standin {

struct Look {
    Vec3 color{0.03f};  // linear
    float roughness = 0.5f;
    float metallic = 0;
    float grain = 0;  // depth of the moulded or blasted grain, in mm
    Vec3 bare{0.3f};  // what shows where edges are worn
    float bare_roughness = 0.35f;
    float bare_metallic = 0;
    float wear = 0.5f;  // 0 new, 1 carried for years
    float dirt = 0.5f;
};
Finish metal_finish(Look look, uint32_t seed = 1);
Finish polymer_finish(Look look, uint32_t seed = 2);
Finish wood_finish(Vec3 light, Vec3 dark, Vec3 grain_along = {1, 0, 0}, uint32_t seed = 3);

Finish parkerised(uint32_t seed = 11);  // dark grey steel, worn bright at its edges
Finish blued(uint32_t seed = 12);       // smoother, nearly black steel
Finish bright_steel(uint32_t seed = 13);
Finish black_polymer(uint32_t seed = 14);
Finish anodised(Vec3 color, uint32_t seed = 15);
Finish rubber(uint32_t seed = 16);
Finish brass(uint32_t seed = 17);
Finish painted(Vec3 color, uint32_t seed = 18);  // over steel
// Diamond checkering over an area of both sides, drawn in x and y.
Finish checkered(Finish base, Outline area, float pitch = 2.4f, float depth = 0.35f);

}  // namespace standin
