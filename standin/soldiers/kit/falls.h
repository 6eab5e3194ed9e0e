#pragma once
// How a soldier falls from a given pose, until the body lies still. The hips stay where they are, so feet slide away.
#include "standin/soldiers/kit/pose.h"

namespace standin {

std::vector<Moment> thrown_back(const Pose& from);      // sits down hard and falls onto the back
std::vector<Moment> pitched_forward(const Pose& from);  // arches, goes to the knees and onto the face
std::vector<Moment> spun_round(const Pose& from);       // turned to the left, onto the face
std::vector<Moment> crumpled(const Pose& from);         // all strength gone at once
std::vector<Moment> tipped_over(const Pose& from);      // from a knee onto the back

}  // namespace standin
