#pragma once
// How soldiers hold themselves off their feet: each is a cycle that runs with the way that is covered.
#include "standin/soldiers/kit/pose.h"

namespace standin {

Pose lying(float phase);     // on both elbows, the gun in front
Pose wounded(float phase);   // pulls itself along
Pose climbing(float phase);  // hand over hand, upright before the rungs
Pose hanging(float phase);   // by both hands, from something overhead
Pose swimming(float phase);  // breaststroke, the head over the water

}  // namespace standin
