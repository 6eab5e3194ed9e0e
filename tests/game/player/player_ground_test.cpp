#include "tests/game/player/player_test.h"

namespace game {
namespace {

TEST_F(PlayerTest, EveryStanceHasItsPaceAndHeight) {
    struct Case {
        const char* name;
        std::vector<const char*> taps, holds;
        float speed, height, eye;
    };
    const Case cases[] = {
        {"Andando", {}, {}, Player::WALK_SPEED, 1.8f, 1.62f},
        {"Correndo", {}, {"sprint"}, Player::SPRINT_SPEED, 1.8f, 1.62f},
        {"Sprint tatico", {"sprint"}, {"sprint"}, Player::TAC_SPRINT_SPEED, 1.8f, 1.62f},
        {"Agachado", {"crouch"}, {}, Player::CROUCH_SPEED, 1.0f, 0.9f},
        {"Deitado", {"prone"}, {}, Player::PRONE_SPEED, 0.72f, 0.42f},
    };
    for (const Case& it : cases) {
        SCOPED_TRACE(it.name);
        if (player) player->free(), steps(1);
        place();
        hold("move_forward");
        for (const char* action : it.taps) tap(action);
        steps(2);
        for (const char* action : it.holds) hold(action);
        seconds(1);
        EXPECT_EQ(player->get_state_name(), it.name);
        EXPECT_NEAR(speed(), it.speed, 0.01f);
        EXPECT_EQ(player->height(), it.height);
        EXPECT_NEAR(player->head().position().y, it.eye, 0.01f);
        for (const char* action : it.holds) let_go(action);
        let_go("move_forward");
    }
}

TEST_F(PlayerTest, AJumpRises83CentimetresAndHurtsNobody) {
    place();
    tap("jump");
    float top = 0;
    int airborne = 0;
    for (int i = 0; i < 60; ++i) {
        steps(1);
        top = std::max(top, feet().y);
        airborne += !player->is_on_floor();
    }
    EXPECT_NEAR(top, 0.83f, 0.06f);
    EXPECT_NEAR(float(airborne) / 60, 0.67f, 0.04f);
    EXPECT_EQ(player->health, 100);
}

}  // namespace
}  // namespace game
