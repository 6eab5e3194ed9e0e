/*
 * Checks that a RifleRig eases toward the place and turn its owner's inputs ask for, and that a
 * kick jumps in at once and dies away.
 */
#include "game/player/body/rifle_rig.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(RifleRig, SettlesWhereItsOwnerWantsTheGun) {
    Game game;
    Game::Use use{game};
    Placed& body = game.root().add<Placed>();
    RifleRig& rig = RifleRig::attach(body, nullptr, make<GunModel>());
    auto settle = [&] {
        // Two seconds at 60 frames, enough for the easing to end.
        for (int i = 0; i < 120; ++i) rig.frame(1 / 60.0f);
    };
    auto expect = [&](Vec3 at, Vec3 turn) {
        EXPECT_LT(glm::distance(rig.position(), at), 1e-3f);
        EXPECT_LT(glm::distance(rig.rotation(), turn), 1e-3f);
    };
    rig.pitch = 1.4f;
    settle();
    // A pitch of 1.4 turns the gun by no more than 1.
    expect(RifleRig::AIM_POS, {1, 0, 0});
    rig.low = rig.raise = 1;  // a lowered gun is not raised
    settle();
    expect(RifleRig::LOW_POS, {-0.55f, 0.35f, -0.15f});
    rig.low = rig.raise = rig.pitch = 0;
    rig.away = {0, -0.5f, 0};
    settle();
    expect(RifleRig::AIM_POS - Vec3(0, 0.5f, 0), Vec3(0));
    rig.kick = 0.1f;
    rig.frame(1 / 60.0f);
    // After one frame 0.09 of the kick is left: that far back, and twice that as a turn.
    expect(RifleRig::AIM_POS + Vec3(0, -0.5f, 0.09f), {0.18f, 0, 0});
    for (int i = 0; i < 10; ++i) rig.frame(1 / 60.0f);
    EXPECT_EQ(rig.kick, 0);
}

}  // namespace
}  // namespace game
