#pragma once
// What covers the arm from the wrist to the shoulder.
#include "standin/soldiers/kit/arm.h"
#include "standin/soldiers/kit/cloth.h"

namespace standin {

struct SleeveLook {
    Vec3 color = tone::cloth;
    Vec3 patch = tone::dark_cloth;  // over the elbow and on the tab of the cuff
    float baggy = 1;                // how deep the folds are
    float bulk = 0;                 // metres thicker all round
    uint32_t seed = 10;
    bool badge = false;  // chevrons on the forearm, where one sees them
};
enum class Cuff { tab, knitted, none };  // knitted ones reach onto the hand
void add_sleeve(ArmBuilder& arm, const SleeveLook& look, Cuff cuff = Cuff::tab);
// Turned up to below the elbow, the forearm bare.
void add_rolled_sleeve(ArmBuilder& arm, const SleeveLook& look);

void add_watch(ArmBuilder& arm);
void add_cord(ArmBuilder& arm, Vec3 color);      // braided, round the wrist
void add_vambrace(ArmBuilder& arm, int finish);  // plates on the forearm

}  // namespace standin
