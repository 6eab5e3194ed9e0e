#include <gtest/gtest.h>

#include "engine/anim/anim.h"

using namespace engine;

namespace {

// An arm of three bones along y, 0.3 m each.
SkeletonDataPtr arm() {
    auto data = std::make_shared<SkeletonData>();
    data->bones = {{"rig_Upper", -1, {}}, {"rig_Lower", 0, {Mat3(1), {0, 0.3f, 0}}}, {"rig_Hand", 1, {Mat3(1), {0, 0.3f, 0}}}};
    return data;
}

ClipPtr turning(std::string name, float degrees, bool loop) {
    auto clip = std::make_shared<Clip>();
    clip->name = std::move(name);
    clip->length = 1;
    clip->loop = loop;
    Track track;
    track.node = "Upper";
    track.rotation.times = {0, 1};
    track.rotation.values = {Quat(1, 0, 0, 0), glm::angleAxis(radians(degrees), Vec3(0, 0, 1))};
    clip->tracks.push_back(track);
    return clip;
}

struct Rig {
    Game game;
    Skeleton& skeleton = game.root().add<Skeleton>(arm());
    ClipPlayer& player = skeleton.add<ClipPlayer>();
    Vec3 hand() { return skeleton.in_skeleton(2).origin; }
};

TEST(Animation, ClipsAnswerToTheirShortNameAndBlend) {
    Rig rig;
    rig.player.clips = {turning("Body|Wave", 90, false), turning("x/Still", 0, true)};
    ASSERT_TRUE(rig.player.play("Wave"));
    rig.game.run(0.5);
    EXPECT_NEAR(rig.hand().x, -0.6f * std::sin(radians(45)), 1e-3f);
    rig.player.play("Wave");  // does not restart it
    rig.game.run(0.6);
    EXPECT_NEAR(rig.hand().x, -0.6f, 1e-3f);
    EXPECT_FALSE(rig.player.playing());
    rig.player.play("Still", 0.2f);
    rig.game.run(0.1);
    EXPECT_NEAR(rig.hand().x, -0.6f * std::sin(radians(45)), 0.02f);
    rig.game.run(0.2);
    EXPECT_NEAR(rig.hand().x, 0, 1e-3f);
    EXPECT_FALSE(rig.player.play("None"));
}

struct Lean : Modifier {
    void modify(Skeleton& skeleton, float) override {
        Transform pose = skeleton.pose(0);
        pose.basis = about_axis({1, 0, 0}, radians(30)) * pose.basis;
        skeleton.set_pose(0, pose);
    }
};

TEST(Animation, WhatModifiersWriteDoesNotAddUp) {
    Rig rig;
    rig.skeleton.add<Lean>();
    rig.game.run(0.5);
    EXPECT_NEAR(rig.hand().z, 0.6f * std::sin(radians(30)), 1e-4f);
}

TEST(Animation, HandsReachTheirTargetAndElbowsTurnToThePole) {
    struct { Vec3 target, pole, reached; } cases[] = {
        {{0.2f, 0.3f, 0.1f}, {0, 0, 1}, {0.2f, 0.3f, 0.1f}},
        {{0, 2, 0}, {0, 0, 1}, {0, 0.6f, 0}},      // too far: stretched toward it
        {{0.4f, 0, 0}, {0, 0, -1}, {0.4f, 0, 0}},
    };
    for (const auto& it : cases) {
        Rig rig;
        auto& target = rig.game.root().add<Placed>();
        auto& pole = rig.game.root().add<Placed>();
        target.set_position(it.target);
        pole.set_position(it.pole);
        auto& reach = rig.skeleton.add<TwoBoneReach>();
        reach.root = 0, reach.middle = 1, reach.end = 2;
        reach.target = &target, reach.pole = &pole;
        rig.game.run(0.1);
        EXPECT_NEAR(glm::distance(rig.hand(), it.reached), 0, 2e-3f);
        if (it.target.y > 1) continue;
        EXPECT_GT(rig.skeleton.in_skeleton(1).origin.z * it.pole.z, 0.05f);
    }
}

TEST(Animation, MountsFollowWithoutTheBonesScale) {
    Rig rig;
    auto& mount = rig.skeleton.add<BoneMount>("Hand");
    Transform pose = rig.skeleton.pose(2);
    pose.basis *= 0.001f;
    struct Hide : Modifier {
        Transform pose;
        void modify(Skeleton& skeleton, float) override { skeleton.set_pose(2, pose); }
    };
    rig.skeleton.add<Hide>().pose = pose;
    rig.game.run(0.1);
    EXPECT_NEAR(mount.world_position().y, 0.6f, 1e-5f);
    EXPECT_NEAR(mount.world().scale().x, 1, 1e-4f);
}

}  // namespace
