/*
 * Checks how PoseModifier bends a skeleton for crouching, turned legs, aiming and sitting. A body
 * of sticks is built in code, once standing on y and once on z, and each PoseTest runs on both. A
 * test sets inputs on the modifier, lets frames() run the game, and reads the bones back with the
 * body's own turn undone, so one set of expectations serves both bodies.
 */
#include <gtest/gtest.h>

#include "game/player/body/pose_modifier.h"

namespace game {
namespace {

// What turns a soldier that stands on y into one that stands on z, as some programs write them.
const Mat3 kStandsOn[] = {Mat3(1), Mat3(1, 0, 0, 0, 0, 1, 0, -1, 0)};

// A soldier of sticks that faces +z; every bone's y axis points to the next one.
SkeletonDataPtr sticks(const Mat3& turn) {
    auto data = std::make_shared<SkeletonData>();
    // Takes places in the skeleton's space. The names are stored with a prefix but looked up
    // without it, so these tests also need find() to see past it.
    auto add = [&](std::string name, const char* parent, Vec3 at, Mat3 basis = Mat3(1)) {
        // The root's parent "-" matches no bone, which gives a negative index and leaves its place
        // as it is. Any other parent has to be added first.
        int above = data->find(parent);
        Transform placed{basis, at};
        std::vector<Transform> rest = data->rest_in_skeleton();
        // A rest is relative to the parent: Spine at 1.05 under Hips at 0.95 is stored as 0.1
        // along y.
        data->bones.push_back(
            {"rig:" + name, above, above < 0 ? placed : rest[size_t(above)].inverse() * placed});
    };
    const Mat3 down(1, 0, 0, 0, -1, 0, 0, 0, -1);
    add("Hips", "-", {0, 0.95f, 0});
    add("Spine", "Hips", {0, 1.05f, 0});
    add("Spine1", "Spine", {0, 1.2f, 0});
    add("Spine2", "Spine1", {0, 1.35f, 0});
    add("Head", "Spine2", {0, 1.6f, 0});
    for (float side : {1.0f, -1.0f}) {
        std::string name = side > 0 ? "Left" : "Right";
        // The columns are the bone's axes: y points outward along the arm and z up, and the sign
        // in x keeps the basis right-handed on both sides.
        const Mat3 out(0, 0, side, side, 0, 0, 0, 1, 0);
        add(name + "Arm", "Spine2", {0.2f * side, 1.45f, 0}, out);
        add(name + "ForeArm", (name + "Arm").c_str(), {0.48f * side, 1.45f, 0}, out);
        add(name + "Hand", (name + "ForeArm").c_str(), {0.74f * side, 1.45f, 0}, out);
        add(name + "UpLeg", "Hips", {0.1f * side, 0.9f, 0}, down);
        add(name + "Leg", (name + "UpLeg").c_str(), {0.1f * side, 0.5f, 0}, down);
        add(name + "Foot", (name + "Leg").c_str(), {0.1f * side, 0.08f, 0});
    }
    // Done last, so that turning the root turns the whole body. Any earlier, the children would be
    // reckoned from a turned parent and lose their places.
    data->bones[0].rest = Transform{turn, Vec3(0)} * data->bones[0].rest;
    return data;
}

struct PoseTest : testing::TestWithParam<int> {
    // Members are built in this order, and the skeleton needs both the turn and the game.
    const Mat3 turn = kStandsOn[GetParam()];
    Game game;
    Skeleton& skeleton = game.root().add<Skeleton>(sticks(turn));
    PoseModifier& pose = skeleton.add<PoseModifier>();

    void frames(int count = 1) {
        for (int i = 0; i < count; ++i) game.turn(kStep);
    }
    // As the world sees it, which turns each soldier upright.
    Transform placed(const char* bone) {
        return Transform{turn, Vec3(0)}.inverse() * skeleton.in_skeleton(skeleton.find_bone(bone));
    }
    Vec3 at(const char* bone) { return placed(bone).origin; }
    // Fits the hips, spine, head and feet, whose z axis points forward at rest. The bases of arms
    // and thighs are turned, so their z means something else.
    Vec3 front(const char* bone) { return placed(bone).basis[2]; }
};
INSTANTIATE_TEST_SUITE_P(StandsOn, PoseTest, testing::Values(0, 1));

TEST_P(PoseTest, CrouchKeepsTheFeetOnTheGroundAndBendsKneesForward) {
    // Taken before the first frame, so this is the pose at rest, to which the last lines return.
    Vec3 foot = at("LeftFoot"), head = at("Head");
    for (float amount : {0.4f, 1.0f}) {
        pose.crouch = amount;
        frames();
        EXPECT_NEAR(at("LeftFoot").y, foot.y, 1e-4);
        EXPECT_GT(at("LeftLeg").z, at("LeftUpLeg").z + 0.1f);
        EXPECT_GT(at("LeftLeg").z, at("LeftFoot").z + 0.1f);
        EXPECT_LT(at("Head").y, head.y - 0.1f * amount);
    }
    EXPECT_LT(at("Head").y, 1.3f);
    EXPECT_LT(std::abs(front("LeftFoot").y), 0.05f);  // its sole lies flat
    Vec3 once = at("Head");
    frames(5);
    // Equality is exact because each frame must start from the clip's pose, not from the bent one
    // of the frame before.
    EXPECT_EQ(at("Head"), once);  // nothing adds up
    pose.crouch = 0;
    frames();
    EXPECT_EQ(at("Head"), head);
}

TEST_P(PoseTest, LegsTurnUnderASteadyChest) {
    pose.leg_yaw = 0.6f;
    frames();
    EXPECT_NEAR(yaw_front(front("Hips")), 0.6f, 1e-4);
    EXPECT_NEAR(yaw_front(front("LeftFoot")), 0.6f, 1e-4);
    // The chest hangs from the hips, so the spine has to turn back by the same 0.6 to stay in
    // front.
    EXPECT_NEAR(yaw_front(front("Spine2")), 0, 1e-4);
}

TEST_P(PoseTest, ChestFollowsTheAim) {
    for (float pitch : {0.6f, -0.6f}) {
        pose.aim_pitch = pitch;
        frames();
        EXPECT_NEAR(std::asin(front("Spine2").y), pitch, 1e-4);
        EXPECT_EQ(front("Hips"), Vec3(0, 0, 1));
    }
}

TEST_P(PoseTest, SittingComesBeforeAllElse) {
    pose.sit = 1;
    // Would lower the hips if it counted; they stay at 0.95 because sitting wins.
    pose.crouch = 1;
    frames();
    Vec3 thigh = at("RightLeg") - at("RightUpLeg"), shin = at("RightFoot") - at("RightLeg"),
         arm = at("RightHand") - at("RightForeArm");
    EXPECT_GT(normalise(thigh).z, 0.98f);
    // The body faces +z, so its right side is at negative x: less than zero is outward for the
    // thigh, and more than zero is inward for the forearm.
    EXPECT_LT(thigh.x, 0);  // outward
    EXPECT_LT(normalise(shin).y, -0.97f);
    EXPECT_GT(normalise(arm).z, 0.9f);
    EXPECT_GT(arm.x, 0);  // inward, to the wheel
    EXPECT_NEAR(at("Hips").y, 0.95f, 1e-5);
}

TEST_P(PoseTest, TinyInputsAndLeglessBodiesStayAsTheyAre) {
    pose.leg_yaw = 0.005f;
    // The version rises with changes of the pose, so a rise of one shows that the modifier wrote
    // nothing for so small an angle.
    uint32_t before = skeleton.pose_version();
    frames();
    EXPECT_EQ(skeleton.pose_version(), before + 1);  // the clip's turn alone

    auto fish = std::make_shared<SkeletonData>();
    // Hips and a spine without legs: crouch and lean are set, yet the spine must stay exactly 1 m
    // above the hips.
    fish->bones = {{"Hips", -1, {}}, {"Spine", 0, {Mat3(1), {0, 1, 0}}}};
    Skeleton& other = game.root().add<Skeleton>(fish);
    PoseModifier& idle = other.add<PoseModifier>();
    idle.crouch = 1, idle.lean = 0.4f;
    frames();
    EXPECT_FALSE(idle.has_legs());
    EXPECT_EQ(other.in_skeleton(1).origin, Vec3(0, 1, 0));
}

}  // namespace
}  // namespace game
