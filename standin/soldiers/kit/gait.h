#pragma once
// Walking, running and creeping in any direction. A foot that stands moves at exactly the speed of the
// ground.
#include "standin/soldiers/kit/pose.h"

namespace standin {

// How the gun is held.
void hold_aimed(Pose& pose);   // the stock in the shoulder
void hold_low(Pose& pose);     // before the belly, the muzzle toward the ground at the left
void hold_ready(Pose& pose);   // the stock near the shoulder, the muzzle a little down
void hold_across(Pose& pose);  // close to the chest, for running

struct Gait {
    float speed, length;               // [m/s, seconds for both steps]
    float toward = 0;                  // degrees to the left of straight ahead
    float strike = 0;                  // phase at which the left foot strikes
    float stance = 0.6f;               // share of the time that a foot is on the ground
    float hips = 0.92f, bob = 0.016f;  // metres
    float lift = 0.10f, kick = 20;     // of the foot in the air: metres, degrees
    // Degrees that the heel is up as the foot leaves and meets the ground.
    float heel_off = 32, heel_strike = -14;
    float lean = 5, sway = 4, twist = 6;  // degrees
    bool runs = false;
    void (*hold)(Pose&) = hold_ready;
};
Gait walk(float toward, float strike);
Gait run(float toward, float strike);
Gait sneak(float toward, float strike);

Pose step(const Gait& gait, float phase);

}  // namespace standin
