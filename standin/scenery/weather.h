#pragma once
// Finishes of things that stand in rooms and streets: what they are made of, and what sun, rain and people
// did to it. Colours are linear, sizes in metres.
#include <functional>
#include <string>
#include <vector>

#include "standin/kit/dress.h"

namespace standin {

// Dust, splashes, streaks and moss over any finish: what stands together has stood in the same weather.
struct Age {
    float dirt = 0.5f;     // in corners and on top
    float splash = 0.5f;   // at the foot
    float streaks = 0.4f;  // that ran down
    float moss = 0;
    float foot = 0;  // height of the ground
};
Finish aged(Finish base, Age age = {}, uint32_t seed = 1);

struct Coat {
    Vec3 color{0.3f};
    float gloss = 0.5f;               // 0 chalky, 1 new
    float rust = 0.3f;                // 0 none, 1 eaten through
    float chips = 0.4f;               // along edges
    Vec3 below{0.16f, 0.15f, 0.14f};  // primer or bare metal in fresh chips
};
Finish coated(Coat coat, uint32_t seed = 2);  // painted sheet and steel
Finish rusty(float old = 0.7f, uint32_t seed = 3);
Finish zinc(uint32_t seed = 4);
Finish metal(Vec3 color, float roughness, float scratched = 0.4f, uint32_t seed = 5);

struct Timber {
    Vec3 light{0.42f, 0.28f, 0.15f}, dark{0.22f, 0.13f, 0.065f};
    Vec3 along{1, 0, 0};
    float grey = 0;     // 1: years of rain
    float varnish = 0;  // 0 raw, 1 polished
    float size = 1;     // of the grain
    Vec3 paint{0};      // over it, where paint_left is more than 0
    float paint_left = 0;
};
Finish timber(Timber timber, uint32_t seed = 6);

// Plastic, enamel, lacquer.
Finish moulded(Vec3 color, float roughness = 0.45f, float used = 0.5f, uint32_t seed = 7);
Finish cloth(Vec3 color, float fold = 1, uint32_t seed = 8);
Finish old_leather(Vec3 color, uint32_t seed = 9);
Finish concrete(Vec3 color = Vec3(0.34f, 0.33f, 0.31f), float worn = 0.5f, uint32_t seed = 10);
struct Stone {
    Vec3 light{0.33f, 0.31f, 0.28f}, dark{0.13f, 0.12f, 0.11f};
    float rough = 1;  // depth of its relief
    float size = 1;
    float lichen = 0.3f;
};
Finish stone(Stone stone, uint32_t seed = 11);
Finish bark(Vec3 along = {0, 1, 0}, uint32_t seed = 17);  // of an old oak, with its furrows along the trunk
Finish clay(Vec3 color = Vec3(0.36f, 0.13f, 0.06f), uint32_t seed = 12);
Finish carton(uint32_t seed = 13);
Finish dark_glass(float dusty = 0.4f, Vec3 color = Vec3(0.012f, 0.015f, 0.017f), uint32_t seed = 14);
Finish black_rubber(uint32_t seed = 15);
Finish burnt(uint32_t seed = 16);  // sheet metal after a fire: ash, bare rust, a rest of paint

// Letters of that height in paint, written in x and y of `at` (both in centimetres) about its origin.
Finish written(Finish base, Vec3 color, std::string text, Transform at, float height, float worn = 0.4f);
// Nail heads at these points (centimetres), with the rust that runs out of them.
Finish nailed(Finish base, std::vector<Vec3> nails);
// Another finish where mask is above 0: stripes, labels, writing.
Finish marked(Finish base, Finish mark, std::function<float(const Spot&)> mask);

}  // namespace standin
