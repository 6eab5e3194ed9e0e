/*
 * Turns a hand to a wanted basis about a fixed wrist, and passes part of the roll along the arm to
 * the forearm.
 */
#include "game/player/body/wrist.h"

namespace game {
namespace {

// The roll about an axis that a rotation contains.
float roll_about(Vec3 axis, const Mat3& rotation) {
    const Quat q = glm::quat_cast(rotation);
    // Doubling the half angle can give 350 degrees where -10 is meant; the difference from 0
    // brings it back to the short way.
    return angle_difference(0, 2 * std::atan2(glm::dot(Vec3(q.x, q.y, q.z), axis), q.w));
}

}  // namespace

void turn_hand(Skeleton& skeleton, int fore_arm, int hand, const Mat3& wanted) {
    constexpr float kShare = 0.55f;
    const Vec3 wrist = skeleton.in_skeleton(hand).origin;
    Transform fore = skeleton.in_skeleton(fore_arm);
    const Vec3 along = normalise(wrist - fore.origin);
    const Mat3 straight = orthonormalised(fore.basis * skeleton.rest(hand).basis);
    const float roll = roll_about(along, orthonormalised(wanted) * glm::transpose(straight));
    // Of a roll of 40 degrees from the rest pose the forearm takes 22, which leaves 18 at the
    // wrist.
    fore.basis = about_axis(along, kShare * roll) * fore.basis;
    skeleton.set_in_skeleton(fore_arm, fore);
    // Set after the forearm, its parent, whose turn would otherwise carry the hand along.
    skeleton.set_in_skeleton(hand, {wanted, wrist});
}

}  // namespace game
