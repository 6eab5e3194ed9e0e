#pragma once
#include "engine/anim/anim.h"

namespace game {
using namespace engine;

// Turns a hand where it is, in the skeleton's space. The forearm takes a share of the roll, so that no wrist is wrung.
void turn_hand(Skeleton& skeleton, int fore_arm, int hand, const Mat3& wanted);

}  // namespace game
