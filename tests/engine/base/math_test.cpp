/*
 * Pins down the conventions of the math helpers: which way angles turn, in which order rotations
 * combine, and what happens to degenerate input. Rotations are mostly checked by what they do to a
 * direction or by comparing bases, since different angles can describe the same turn. The later
 * tests cover boxes, scalar helpers and values stepped over time, where rounding errors and long
 * steps matter.
 */
#include "engine/base/math.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

void expect_near(Vec3 a, Vec3 b, float by = 1e-6f) {
    EXPECT_LT(glm::length(a - b), by)
        << a.x << " " << a.y << " " << a.z << " against " << b.x << " " << b.y << " " << b.z;
}

}  // namespace

TEST(Rotation, TriplesTurnTheWayTheyAreNamed) {
    Vec3 front = from_euler({0.3f, 0, 0}) * kForward;
    EXPECT_GT(front.y, 0);                                            // pitch tips the front up
    expect_near(from_euler({0, kPi / 2, 0}) * kForward, {-1, 0, 0});  // yaw turns left
    EXPECT_LT((from_euler({0, 0, 0.3f}) * kUp).x, 0);                 // roll leans the top to the left
    // R = Ry * Rx * Rz
    Mat3 parts = from_yaw(0.7f) * about_axis({1, 0, 0}, -0.4f) * about_axis({0, 0, 1}, 1.1f);
    // The triple lists pitch, yaw and roll, but by the product above roll acts on a vector first,
    // then pitch, then yaw.
    Mat3 whole = from_euler({-0.4f, 0.7f, 1.1f});
    for (int i = 0; i < 3; ++i) expect_near(whole[i], parts[i]);
}

TEST(Rotation, TriplesComeBackFromABasisAlsoStraightUp) {
    // At a pitch of plus or minus a quarter turn, yaw and roll turn about the same line, so many
    // triples give one basis. That is why bases are compared and not the angles.
    for (Vec3 e : {Vec3(0.2f, -2.5f, 0.9f), Vec3(-1.4f, 3, -3), Vec3(kPi / 2, 1, 0), Vec3(-kPi / 2, -2, 0)}) {
        // The scale must not disturb the angles read back; it is multiplied in again for the
        // comparison.
        Mat3 scaled = from_euler(e) * 2.5f;
        Mat3 again = from_euler(to_euler(scaled));
        for (int i = 0; i < 3; ++i) expect_near(again[i] * 2.5f, scaled[i], 2e-3f);
    }
}

TEST(Rotation, YawsComeBackFromTheirDirections) {
    for (float yaw : {-3.0f, -1.0f, 0.0f, 0.5f, 2.0f}) {
        EXPECT_FLOAT_EQ(yaw_forward(from_yaw_forward(yaw)), yaw);
        EXPECT_FLOAT_EQ(yaw_front(from_yaw_front(yaw)), yaw);
        expect_near(from_yaw(yaw) * kForward, from_yaw_forward(yaw));
        expect_near(from_yaw(yaw) * -kForward, from_yaw_front(yaw));
    }
    EXPECT_FLOAT_EQ(compass({1, 0, 0}), kPi / 2);
    // West is three quarters of a turn, not minus one quarter: the compass does not go negative
    // here.
    EXPECT_FLOAT_EQ(compass({-1, 0, 0}), kPi * 3 / 2);
}

TEST(Rotation, LooksAlongAnyDirection) {
    // Straight up and down, and almost down, are the cases where an upright reference is parallel
    // to the direction and their cross product vanishes.
    for (Vec3 d : {Vec3(1, 2, 3), Vec3(0, 5, 0), Vec3(0, -1, 0), Vec3(1e-5f, -1, 0), Vec3(0, 0, 1)}) {
        Mat3 m = looking_along(d);
        expect_near(m * kForward, normalise(d), 1e-5f);
        // A determinant of 1 rules out a mirrored or stretched basis.
        EXPECT_NEAR(glm::determinant(m), 1, 1e-5f);
    }
    EXPECT_GT((looking_along({1, 2, 3}) * kUp).y, 0);
    EXPECT_EQ(looking_along(Vec3(0)), Mat3(1));
}

TEST(Rotation, BlendKeepsScalesAndMirrors) {
    Transform a{from_euler({0, 0.2f, 0}) * Mat3(2), {0, 0, 0}},
        b{from_euler({0, 1.2f, 0}) * Mat3(4), {10, 0, 0}};
    // Halfway means yaw 0.7, scale 3 and x = 5. Averaging the matrices number by number would
    // shrink the first column to a length of about 2.68.
    Transform half = blend(a, b, 0.5f);
    expect_near(half.basis[0], (from_yaw(0.7f) * Mat3(3))[0], 1e-5f);
    EXPECT_EQ(half.origin, Vec3(5, 0, 0));
}

TEST(Boxes, TheBoxRoundATurnedBoxHoldsItsCorners) {
    Transform t{from_euler({0.5f, 1, 2}), {3, -2, 8}};
    Aabb box{{-1, -2, -3}, {4, 5, 6}}, corners;
    // The three bits of i choose the low or high end of each axis: i = 5 gives the corner (4, -2,
    // 6).
    for (int i = 0; i < 8; ++i) corners.add(t(Vec3(i & 1 ? 4 : -1, i & 2 ? 5 : -2, i & 4 ? 6 : -3)));
    expect_near(box.moved_by(t).min, corners.min, 1e-5f);
    expect_near(box.moved_by(t).max, corners.max, 1e-5f);
    // A default box is empty and has to stay so when moved.
    EXPECT_TRUE(Aabb{}.moved_by(t).empty());
}

TEST(Scalars, RampsAndBlends) {
    EXPECT_EQ(smoothstep(2, 4, 3.0f), 0.5f);
    // Edges in falling order work too: (1 - 4) / (2 - 4) is 1.5, held to 1, and for 9 it is -2.5,
    // held to 0.
    EXPECT_EQ(smoothstep(4, 2, 1.0f), 1.0f);  // falls
    EXPECT_EQ(smoothstep(4, 2, 9.0f), 0.0f);
    // Equal edges would divide by zero; the value at the edge counts as past it.
    EXPECT_EQ(smoothstep(2, 2, 2.0f), 1.0f);
    static_assert(std::is_same_v<decltype(lerp(0, 1, 0.5f)), float> &&
                  std::is_same_v<decltype(lerp(0, 1.0, 0.5f)), double>);
    // The weight is not held to 0..1, so 1.5 goes on beyond the end.
    EXPECT_EQ(lerp(0, 10, 1.5f), 15);
    EXPECT_EQ(toward(1.0f, 5.0f, 3), 4);
    // A step longer than the way left stops at the goal.
    EXPECT_EQ(toward(5.0f, 1.0f, 30), 1);
    EXPECT_NEAR(angle_blend(3, -3, 0.5f), kPi, 1e-5);  // over the seam, not through 0
    // Both ends coincide, so there is no direction to project on and the distance to the point is
    // left.
    EXPECT_EQ(distance_to_segment({0, 3, 4}, Vec3(0), Vec3(0)), 5);
    EXPECT_EQ(normalise(Vec3(0)), Vec3(0));
}

TEST(Scalars, RoundingsDifferOnPurpose) {
    EXPECT_EQ(trunc_i(-1.5), -1);
    EXPECT_EQ(floor_i(-1.5), -2);
    EXPECT_EQ(round_i(-1.5), -2);
    EXPECT_EQ(round_up(-1.5), -1);
    // The % of C++ would give -1 here.
    EXPECT_EQ(pos_mod(-1, 5), 4);
    // 0.7 * 3 is 2.0999999999999996 as a double and ten times that stays below 21, whereas 10 *
    // 0.7 * 3 reaches 21.
    EXPECT_EQ(trunc_i(10 * (0.7 * 3)), 20);  // not 21: products are taken in the order written
}

TEST(Scalars, VolumesInDecibels) {
    // Silence has a floor of -80 instead of minus infinity.
    EXPECT_EQ(to_db(0), -80);
    EXPECT_FLOAT_EQ(to_db(10), 20);
    EXPECT_FLOAT_EQ(from_db(-20), 0.1f);
}

TEST(Countdown, AGunOf600ShotsAMinuteFires600) {
    float left = 0;
    int shots = 0;
    // 3600 steps of 1/60 s are one minute, and 0.1 s between shots is six steps. If rounding left
    // a sliver above zero after the sixth, the gun would fire at each seventh step, about 514
    // times.
    for (int step = 0; step < 3600; ++step) {
        countdown(left, 1 / 60.0f);
        if (left <= 0) ++shots, left = 60.0f / 600;
    }
    EXPECT_EQ(shots, 600);
}

TEST(Springs, SurviveAHitch) {
    Spring kick;
    kick.speed = 5;
    // The step of 0.4 is 24 times the usual 1/60. Carried on at speed 5 in one go, the value would
    // reach 2.
    kick.advance(0, 420, 30, 0.4f);
    EXPECT_LT(std::abs(kick.value), 0.2f);
    for (int i = 0; i < 120; ++i) kick.advance(1, 420, 30, 1 / 60.0f);
    EXPECT_NEAR(kick.value, 1, 1e-3);
}
