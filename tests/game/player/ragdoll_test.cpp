/*
 * Checks that a soldier's skeleton handed to Ragdoll falls, keeps its shape, comes to rest and
 * freezes. The fixture makes its game current, lays a floor with its top at y = 0 and builds
 * soldiers bone by bone. Ragdoll::start takes a skeleton over and Ragdoll::stop gives it back to
 * its own pose. In between the game has to run, since the fall happens step by step. The number of
 * bodies falling is shared by all of them and limited.
 */
#include "game/player/body/ragdoll.h"

#include <gtest/gtest.h>

#include "game/shared/bot.h"
#include "game/shared/mode.h"

namespace game {
namespace {

struct RagdollTest : testing::Test {
    Game game;
    // Declared after the game it makes current and before the constructor's body, which already
    // adds to that game.
    Game::Use use{game};
    RagdollTest() {
        StaticBody& ground = game.root().add<StaticBody>();
        ground.add_shape(box_shape({100, 1, 100}));
        // Half of the box's height of 1, so its upper face is at y = 0.
        ground.set_position({0, -0.5f, 0});
    }

    // A soldier's bones, each with its y axis toward its child.
    static SkeletonDataPtr bones(int count = 100, float unit = 1) {
        struct At {
            const char* name;
            const char* parent;
            Vec3 at, along;
        };
        const Vec3 down{0, -1, 0}, out{1, 0, 0};
        std::vector<At> all{
            {"Hips", "", {0, 0.95f, 0}, kUp},        {"Spine", "Hips", {0, 1.03f, 0}, kUp},
            {"Spine2", "Spine", {0, 1.28f, 0}, kUp}, {"Neck", "Spine2", {0, 1.5f, 0}, kUp},
            {"Head", "Neck", {0, 1.58f, 0}, kUp},    {"HeadTop_End", "Head", {0, 1.8f, 0}, kUp}};
        for (const float side : {1.0f, -1.0f}) {
            const bool left = side > 0;
            auto add = [&](const char* l, const char* r, const char* pl, const char* pr, Vec3 at,
                           Vec3 along) {
                // Mirrors the place and the direction, so each limb is written once, for the left
                // side.
                at.x *= side, along.x *= side;
                all.push_back({left ? l : r, left ? pl : pr, at, along});
            };
            add("LeftUpLeg", "RightUpLeg", "Hips", "Hips", {0.1f, 0.9f, 0}, down);
            add("LeftLeg", "RightLeg", "LeftUpLeg", "RightUpLeg", {0.1f, 0.48f, 0}, down);
            add("LeftFoot", "RightFoot", "LeftLeg", "RightLeg", {0.1f, 0.08f, 0}, {0, 0, 1});
            add("LeftArm", "RightArm", "Spine2", "Spine2", {0.18f, 1.45f, 0}, out);
            add("LeftForeArm", "RightForeArm", "LeftArm", "RightArm", {0.46f, 1.45f, 0}, out);
            add("LeftHand", "RightHand", "LeftForeArm", "RightForeArm", {0.72f, 1.45f, 0}, out);
        }
        auto data = std::make_shared<SkeletonData>();
        std::vector<Transform> placed;
        for (const At& it : all) {
            // Parents come before children in the list, so a cut still leaves a whole chain: 5
            // gives hips, spine, chest, neck and head, without limbs.
            if (int(data->bones.size()) == count) break;
            // Must not be parallel to the bone, or the cross product below would be zero. Feet
            // point along z and take x instead.
            const Vec3 side = std::abs(it.along.z) > 0.5f ? Vec3(1, 0, 0) : Vec3(0, 0, 1);
            const Transform here{Mat3(glm::cross(it.along, side), it.along, side), it.at * unit};
            // An empty parent name marks the root, whose rest is its place itself; the others are
            // stored relative to their parent.
            const int parent = *it.parent ? data->find(it.parent) : -1;
            data->bones.push_back(
                {it.name, parent, parent < 0 ? here : placed[size_t(parent)].inverse() * here});
            placed.push_back(here);
        }
        return data;
    }
    Skeleton& soldier(Vec3 at, float unit = 1) {  // of the model's file, in metres
        Placed& body = game.root().add<Placed>();
        body.set_position(at);
        // The bones are built 1 / unit times as large, so the units cancel out and every soldier
        // has 0.95 of the listed size. With unit 0.01 the hips lie at 95 in the file and at 95 *
        // 0.0095 = 0.9025 m in the world.
        body.set_scale(0.95f * unit);
        return body.add<Skeleton>(bones(100, 1 / unit));
    }
    static Vec3 place(const Skeleton& it, const char* bone) { return it.in_world(it.find_bone(bone)).origin; }
};

TEST_F(RagdollTest, FallsWholeAndComesToLie) {
    for (const float unit : {1.0f, 0.01f, 3.0f}) {
        SCOPED_TRACE(unit);
        Skeleton& it = soldier({0, 0, 0}, unit);
        // 0.42 * 0.95, about 0.4 m. It is compared after each step, so a joint that gives way for
        // a moment is caught too.
        const float thigh = glm::distance(place(it, "LeftUpLeg"), place(it, "LeftLeg"));
        ASSERT_TRUE(Ragdoll::start(&it, Vec3(0, 0, -2), place(it, "Spine2")));
        for (int i = 0; i < 300; ++i) {
            game.run(kStep);
            ASSERT_NEAR(glm::distance(place(it, "LeftUpLeg"), place(it, "LeftLeg")), thigh, 0.03f);
        }
        EXPECT_LT(place(it, "Head").y, 0.6f);
        const Vec3 hips = place(it, "Hips");
        game.run(1.5);
        EXPECT_TRUE(it.frozen);
        // A body that has frozen no longer counts as falling.
        EXPECT_EQ(Ragdoll::falling(), 0);
        // Freezing must not make a body jump that already lay still.
        EXPECT_LT(glm::distance(place(it, "Hips"), hips), 0.03f);
        EXPECT_GT(hips.y, 0);

        Ragdoll::stop(&it);
        game.run(kStep);
        EXPECT_FALSE(it.frozen);
        // The standing pose is back: the head's 1.58 * 0.95 is about 1.5 m.
        EXPECT_NEAR(place(it, "Head").y, 1.5f, 0.01f);
    }
}

TEST_F(RagdollTest, OnlySixFallAtOnceAndNobodyStaysInTheAir) {
    std::vector<Skeleton*> all;
    for (int i = 0; i < 7; ++i) {
        // The first hangs 40 m up and has had a mere six steps to fall when the seventh starts. It
        // is the one that has to make room, and it must be set down on the ground before it
        // freezes.
        all.push_back(&soldier({float(i) * 2, i == 0 ? 40.0f : 0, 0}));
        game.run(kStep);
        ASSERT_TRUE(Ragdoll::start(all.back(), Vec3(0)));
    }
    EXPECT_EQ(Ragdoll::falling(), Ragdoll::MAX_ACTIVE);
    EXPECT_TRUE(all[0]->frozen);
    EXPECT_LT(place(*all[0], "Hips").y, 1);
}

TEST_F(RagdollTest, ALongFallEndsOnTheGround) {
    Skeleton& it = soldier({0, 250, 0});
    ASSERT_TRUE(Ragdoll::start(&it, Vec3(0), {}, {0, -30, 10}));
    // Long enough for the fall and for coming to rest afterwards.
    game.run(12);
    EXPECT_TRUE(it.frozen);
    EXPECT_LT(place(it, "Hips").y, 0.5f);
}

TEST_F(RagdollTest, WhoWalksOverABodyDoesNotKickItAbout) {
    struct Match : Placed, Mode {
        // Makes the match the current mode as soon as it enters the game.
        void enter() override { make_current(); }
    };
    Match& match = game.root().add<Match>();
    BotSoldier& walker = match.add<BotSoldier>();
    match.combatants.emplace_back(&walker);
    Skeleton& it = soldier({0, 0, 0});
    ASSERT_TRUE(Ragdoll::start(&it, Vec3(0, 0, -2), place(it, "Spine2")));
    game.run(2.5);
    const Vec3 lay = place(it, "Hips");
    // Starts 4 m to the side, with lay.y taken off to put the feet on the floor.
    walker.set_position(lay - Vec3(4, lay.y, 0));
    for (int i = 0; i < 90; ++i) {
        // 5 m/s over 90 steps of 1/60 s is 7.5 m, from 4 m before the body to about 3.5 m past it.
        // Off the floor, each step adds 0.2 m/s of fall.
        walker.velocity = {5, walker.is_on_floor() ? 0 : walker.velocity.y - 0.2f, 0};
        walker.move(kStep);
        game.run(kStep);
    }
    // Shows that the walker really came across, without which a body at rest would prove nothing.
    EXPECT_GT(walker.world_position().x, lay.x + 2);
    EXPECT_LT(glm::distance(place(it, "Hips"), lay), 0.1f);
}

TEST_F(RagdollTest, RefusesWhatIsNoSoldier) {
    EXPECT_FALSE(Ragdoll::start(nullptr, Vec3(0)));
    Skeleton& half = game.root().add<Skeleton>(bones(5));
    EXPECT_FALSE(Ragdoll::start(&half, Vec3(0)));
    game.run(kStep);
    // A refusal must leave nothing behind on the skeleton.
    EXPECT_TRUE(half.children().empty());
    EXPECT_FALSE(half.frozen);
}

}  // namespace
}  // namespace game
