/*
 * Tests clips, modifiers and the two-bone reach on one small skeleton. Each clip holds the root at
 * a fixed x, so x() shows directly how far a fade has come: halfway between left and right is 0.
 * The tests start clips or add modifiers, let the game run for some steps and then read the poses.
 */
#include "engine/anim/anim.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// An arm of three bones, each 1 m above the last; its clips hold the lowest at a place of their own.
struct ArmTest : testing::Test {
    Game game;
    SkeletonDataPtr data = std::make_shared<SkeletonData>();
    Skeleton* arm = nullptr;
    ClipPlayer* player = nullptr;

    ArmTest() {
        Transform up{Mat3(1), {0, 1, 0}};
        data->bones = {{"Rig:Root", -1, {}}, {"Rig:Middle", 0, up}, {"Rig:End", 1, up}};
        Placed& model = game.root().add<Placed>();
        arm = &model.add<Skeleton>(data);
        player = &model.add<ClipPlayer>();
        for (auto [name, x] :
             {std::pair("A|left", -1.0f), std::pair("A|right", 1.0f), std::pair("A|far", 3.0f)}) {
            auto clip = std::make_shared<Clip>();
            clip->name = name, clip->length = 1, clip->loop = true;
            // The track says Root and the bone Rig:Root, and the clip A|left is played as left:
            // the tests need the parts in front to be ignored. A single key holds the place for
            // the whole clip.
            clip->tracks.push_back({"Root", {{0}, {Vec3(x, 0, 0)}, false}, {}, {}});
            player->clips.push_back(clip);
        }
    }
    float x() const { return arm->pose(0).origin.x; }
};

TEST_F(ArmTest, ClipsFadeWithoutAJumpEvenWhenOneIsCutOff) {
    player->play("left");
    game.run(kStep);
    EXPECT_EQ(x(), -1);  // in its first frame
    player->play("right", 0.2f);
    game.run(0.1);
    EXPECT_NEAR(x(), 0, 0.01f);
    player->play("far", 0.2f);
    float before = x();
    // An even fade from about 0 to 3 in 12 steps moves 0.25 at a time, so a jump at the cut would
    // break the limit of 0.5.
    for (int i = 0; i < 12; ++i) {
        game.run(kStep);
        EXPECT_GT(x(), before);
        EXPECT_LT(x(), before + 0.5f);
        before = x();
    }
    EXPECT_NEAR(x(), 3, 1e-4f);
}

// As a bot does that cannot make up its mind.
TEST_F(ArmTest, ManyClipsThatAreCutOffCostNoMoreThanAFew) {
    player->play("left");
    game.run(kStep);
    float before = x();
    for (int i = 0; i < 600; ++i) {
        player->play(i % 2 ? "left" : "right", 0.2f);
        game.run(kStep);
        ASSERT_LT(std::abs(x() - before), 0.3f) << i;
        before = x();
    }
    // The player's own list holds each clip once, which leaves room for six more holders after 600
    // cut fades.
    EXPECT_LE(player->clips[0].use_count() + player->clips[1].use_count(), 8);
    player->play("far", 0.2f);
    game.run(0.3);
    EXPECT_NEAR(x(), 3, 1e-4f);
}

struct Raises : Modifier {
    void modify(Skeleton& skeleton, float) override {
        Transform it = skeleton.pose(0);
        it.origin.y += 1;
        skeleton.set_pose(0, it);
    }
};
struct Reader : Object {
    Skeleton* arm;
    std::vector<float> in_steps, in_frames;
    explicit Reader(Skeleton* arm) : arm(arm) {}
    void step(float) override { in_steps.push_back(arm->pose(0).origin.y); }
    void frame(float) override { in_frames.push_back(arm->pose(0).origin.y); }
};

TEST_F(ArmTest, StepsAndFramesReadTheLastFinishedPose) {
    arm->add<Raises>();
    Reader& reader = game.root().add<Reader>(arm);
    player->play("left");
    game.run(3 * kStep);
    // The first step and the first frame come before the raised pose is finished. After that it
    // stays at 1: the raise is added to a fresh pose and doesn't pile up.
    EXPECT_EQ(reader.in_steps, (std::vector<float>{0, 1, 1}));
    EXPECT_EQ(reader.in_frames, (std::vector<float>{0, 1, 1}));
}

TEST_F(ArmTest, TwoBonesReachTheirTargetAndBendTowardThePole) {
    Placed& target = game.root().add<Placed>();
    Placed& pole = game.root().add<Placed>();
    TwoBoneReach& reach = arm->add<TwoBoneReach>();
    reach.root = 0, reach.middle = 1, reach.end = 2, reach.target = &target, reach.pole = &pole;
    // All within the 2 m that two bones of 1 m can span; each is tried with the pole on either
    // side in z.
    for (Vec3 at : {Vec3(1, 0.5f, 0), Vec3(0, -1, 0.8f), Vec3(0.2f, 0.1f, 0)})
        for (float side : {-1.0f, 1.0f}) {
            target.set_position(at);
            pole.set_position(at * 0.5f + Vec3(0, 0, 5 * side));
            game.run(kStep);
            EXPECT_NEAR(glm::length(arm->in_skeleton(2).origin - at), 0, 1e-3f);
            EXPECT_GT((arm->in_skeleton(1).origin.z - at.z * 0.5f) * side, 0);
        }
    target.set_position({9, 0, 0});
    game.run(kStep);
    EXPECT_NEAR(glm::length(arm->in_skeleton(2).origin - Vec3(2, 0, 0)), 0, 0.01f);  // as far as it goes
}

}  // namespace
