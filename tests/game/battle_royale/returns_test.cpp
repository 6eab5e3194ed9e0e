#include "game/battle_royale/returns.h"

#include <gtest/gtest.h>

#include "game/shared/bot.h"

namespace game {
namespace {

using By = Returns::By;

struct ReturnsTest : testing::Test {
    Game game;
    Game::Use use{game};
    BotSoldier& who = game.root().add<BotSoldier>();
};

TEST_F(ReturnsTest, EachDeathHasItsWayBack) {
    struct Case {
        std::string_view what;
        bool resurgence, token;
        float time;
        int phase;
        float back_since;  // [s]; -1: never away
        By by;
    };
    constexpr Case cases[] = {
        {"plain", false, false, 100, 1, -1, By::nobody},
        {"plain with a token", false, true, 100, 5, -1, By::token},
        {"too late for tokens", false, true, 100, 6, -1, By::nobody},
        {"resurgence", true, false, 100, 1, -1, By::resurgence},
        {"again too soon", true, false, 100, 1, 70, By::nobody},
        {"again too soon, with a token", true, true, 100, 1, 70, By::token},
        {"again", true, false, 131, 1, 70, By::resurgence},
    };
    for (const Case& it : cases) {
        Returns returns(it.resurgence);
        who.has_revida = it.token;
        if (it.back_since >= 0) returns.set_safe(who, it.back_since);
        EXPECT_EQ(returns.claim(who, it.time, it.phase), it.by) << it.what;
        EXPECT_EQ(who.has_revida, it.token && it.by != By::token) << it.what;
    }
}

TEST_F(ReturnsTest, TheyCloseOnceAndWhoWaitsStillComesBack) {
    Returns returns(true);
    returns.wait(who, returns.claim(who, 10, 2), 10);
    EXPECT_TRUE(returns.last_wave(2));
    EXPECT_TRUE(returns.closes(3));
    EXPECT_FALSE(returns.closes(3));
    EXPECT_EQ(returns.claim(who, 11, 3), By::nobody);
    EXPECT_TRUE(returns.waits(who));
    EXPECT_TRUE(returns.take_due(21.9f).empty());
    EXPECT_EQ(returns.take_due(22).size(), 1u);
    EXPECT_FALSE(returns.waits(who));
}

TEST_F(ReturnsTest, AnotherMachineHasALittleLongerToBringBackItsOwn) {
    Returns returns(true);
    who.puppet = true, who.alive = false;
    returns.wait(who, By::resurgence, 0);
    EXPECT_TRUE(returns.take_due(17).empty());
    EXPECT_TRUE(returns.waits(who));
    EXPECT_TRUE(returns.take_due(18.1f).empty());
    EXPECT_FALSE(returns.waits(who));
}

}  // namespace
}  // namespace game
