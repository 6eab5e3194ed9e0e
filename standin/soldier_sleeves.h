#pragma once
// Sleeves: what covers the arm from the wrist to the shoulder.
#include "standin/soldier_arm.h"
#include "standin/soldier_cloth.h"

namespace standin {

struct SleeveLook {
    Vec3 color = tone::cloth;
    Vec3 patch = tone::dark_cloth;  // over the elbow and on the tab of the cuff
    float baggy = 1;                // how deep the folds are
    uint32_t seed = 10;
};
void add_sleeve(ArmBuilder& arm, const SleeveLook& look);

}  // namespace standin
