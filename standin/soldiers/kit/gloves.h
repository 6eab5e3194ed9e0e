#pragma once
// Gloves and what is fixed to them.
#include "standin/soldiers/kit/arm.h"
#include "standin/soldiers/kit/cloth.h"

namespace standin {

struct GloveLook {
    Vec3 leather = tone::dark_leather;
    Vec3 back{0.030f, 0.030f, 0.031f};  // stretch fabric on the back of the hand
    Vec3 thread{0.150f, 0.100f, 0.048f};
    float wear = 0.8f;       // 0 new, 1 used for years
    float fabric = 1;        // 0: all of it is leather
    float bare_from = 1;     // share of each finger that is covered; below 1 the tips are bare
    float begins = -0.045f;  // metres past the wrist; what lies below a cuff would come through it
};
void add_glove(ArmBuilder& arm, const GloveLook& look);
void add_knuckle_guard(ArmBuilder& arm, int finish);  // one moulded piece over all four
void add_finger_plates(ArmBuilder& arm, int finish);
void add_back_plate(ArmBuilder& arm, int finish);           // armour on the back of the hand and the fingers
void add_gauntlet(ArmBuilder& arm, const GloveLook& look);  // the glove's wide shaft, over the sleeve
void add_wrist_strap(ArmBuilder& arm, Vec3 color, int tab_finish);

}  // namespace standin
