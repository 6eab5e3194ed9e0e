/*
 * Gives the pose at a phase for moves made off one's feet: crawling, climbing, hanging and
 * swimming. Each starts from with_trunk and then sets feet and hands; crawl adds to the trunk's
 * turns, so it has to come after. Movement comes from wave, one full sine over the phase, so phase
 * 1 meets phase 0 and the poses can loop.
 */
#include "standin/soldiers/kit/postures.h"

#include "engine/base/exact.h"

namespace standin {
namespace {

float wave(float phase) { return static_cast<float>(exact::sin(phase * 2 * 3.14159265358979)); }

Pose with_trunk(float hips, Vec3 hips_turn, Vec3 chest_turn, Vec3 head_turn) {
    Pose p;
    p.hips = hips, p.hips_turn = hips_turn, p.chest_turn = chest_turn, p.head_turn = head_turn;
    return p;
}
// The hands as seen from between the shoulders, without a gun.
void take_hold(Pose& p, Vec3 right, Vec3 left) { p.grip = right, p.left_hand = left, p.let_go = 1; }

// One leg is drawn up while the other one pushes.
void crawl(Pose& p, float phase, float far) {
    // At phase 0.25 with far 0.12 the left foot is at -0.78 and the right at -1.02. Hips and chest
    // twist against each other.
    const float s = wave(phase);
    p.left = {{0.17f + 0.05f * s, 0, -0.90f + far * s}, 112, 18};
    p.right = {{-0.17f + 0.05f * s, 0, -0.90f - far * s}, 112, -18};
    p.knees_out = 30;
    p.hips_turn.y += 5 * s, p.chest_turn.y -= 5 * s;
}

}  // namespace

Pose lying(float phase) {
    Pose p = with_trunk(0.13f, {89, 0, 0}, {72, 0, 0}, {8, 0, 0});
    crawl(p, phase, 0.12f);
    p.grip = {-0.08f, 0.25f, -0.02f};
    // Cancels the chest's 72 degrees, so the gun stays level.
    p.aim = {-72, 0, 0};
    p.fore = 0.30f;
    return p;
}

Pose wounded(float phase) {
    Pose p = with_trunk(0.13f, {88, 4, 0}, {70, 8, 4}, {22, 12, 8});
    crawl(p, phase, 0.10f);
    const float s = wave(phase);
    // The right hand reaches ahead as the left leg is drawn up.
    take_hold(p, {-0.26f, 0.26f + 0.10f * s, 0.16f}, {0.24f, 0.22f - 0.10f * s, 0.16f});
    return p;
}

Pose climbing(float phase) {
    const float s = wave(phase);
    Pose p = with_trunk(0.93f, {4, 4 * s, 3 * s}, {2, -4 * s, -3 * s}, {-8, 0, 0});
    p.left = {{0.12f, 0.24f + 0.16f * s, 0.20f}, 8, 6};
    p.right = {{-0.12f, 0.24f - 0.16f * s, 0.20f}, 8, -6};
    p.knees_out = 14;
    // Hand and opposite foot rise together: at phase 0.25 both are at 0.40, the other pair at
    // 0.08.
    take_hold(p, {-0.17f, 0.24f + 0.16f * s, 0.30f}, {0.17f, 0.24f - 0.16f * s, 0.30f});
    return p;
}

Pose hanging(float phase) {
    const float s = wave(phase);
    Pose p = with_trunk(0.955f, {6 + 3 * s, 0, 2 * s}, {-2, 0, 0}, {4, 0, 0});
    p.left = {{0.10f, 0.12f, -0.06f - 0.04f * s}, 38, 8};
    p.right = {{-0.10f, 0.16f, 0.06f - 0.05f * s}, 30, -8};
    take_hold(p, {-0.09f, 0.60f, 0.03f}, {0.09f, 0.60f, 0.03f});
    return p;
}

Pose swimming(float phase) {
    // Starts halfway, is stretched out at phase 0.25 and fully pulled at 0.75.
    const float s = wave(phase), pull = 0.5f - 0.5f * s;  // 0: stretched out ahead
    Pose p = with_trunk(1.28f, {70, 0, 0}, {56 + 6 * s, 0, 0}, {4, 0, 0});
    const float drawn = 0.34f * pull;
    p.left = {{0.12f + 0.16f * pull, 0.97f, -0.80f + drawn}, 128, 14 + 20 * pull};
    p.right = {{-0.12f - 0.16f * pull, 0.97f, -0.80f + drawn}, 128, -14 - 20 * pull};
    p.knees_out = 24;
    const Vec3 ahead{0.10f, 0.48f, 0.16f}, beside{0.44f, 0.16f, 0.16f};
    const Vec3 left = lerp(ahead, beside, pull);
    take_hold(p, {-left.x, left.y, left.z}, left);
    return p;
}

}  // namespace standin
