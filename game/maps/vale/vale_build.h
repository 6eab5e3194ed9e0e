#pragma once
// Builds the valley, step by step:
//
//     ValeBuild build(builder, vale);
//     for (const ValeStep& step : VALE_STEPS) step.build(build);
#include <span>
#include <string_view>

#include "game/maps/land/land_build.h"
#include "game/maps/vale/vale.h"

namespace game {

class ValeBuild : public LandBuild {
public:
    ValeBuild(MapBuilder& builder, Vale& vale) : LandBuild(builder, vale) {}

    void carve();  // the river's course, what burnt, the ground
    void strips();
};

struct ValeStep {
    float share;  // share of the whole build that is done before this step
    std::string_view text;
    void (*build)(ValeBuild&);
};
extern const std::span<const ValeStep> VALE_STEPS;

}  // namespace game
