#include "game/shared/seam.h"

#include <gtest/gtest.h>

#include <memory>

#include "game/shared/bot.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"

namespace game {
namespace {

struct Online : Network {
    bool is_online() const override { return true; }
};

TEST(Seam, WhoeverCameLastAnswersToTheEnd) {
    Game game;
    Game::Use use(game);
    // With no mode registered, current() still answers, with a damage_scale of 1, so callers need
    // no check.
    EXPECT_FALSE(Mode::present());
    EXPECT_EQ(Mode::current().damage_scale, 1);
    auto first = std::make_unique<Mode>();
    first->make_current();
    {
        Mode second;
        second.damage_scale = 2;
        second.make_current();
        first.reset();  // it has given way already
        EXPECT_EQ(Mode::current().damage_scale, 2);
    }
    EXPECT_FALSE(Mode::present());
    EXPECT_EQ(Mode::current().damage_scale, 1);
}

TEST(Seam, AMatchEndsWithItsSceneAndTheConnectionDoesNot) {
    // Declared before the game, so destroyed after it: the mode stops being current through the
    // scene change, not through its destructor.
    Mode mode;  // both outlive the game, too
    Online network;
    Game game;
    Game::Use use(game);
    game.register_scene("menu", [] { return make<Object>(); });
    mode.make_current();
    network.make_current();
    game.change_scene("menu");
    game.turn(kStep);
    EXPECT_FALSE(Mode::present());
    EXPECT_TRUE(Network::current().is_online());
}

TEST(Doing, TravelsInAFewBits) {
    Doing it;
    EXPECT_EQ(net_flags(it), NF_ALIVE);
    it.sky_state = SkyState::CHUTE;
    // Lying down alone is set here, yet NF_CROUCH is expected beside NF_LIE.
    it.is_prone = it.flashlight_on = true;
    it.streak = HOT_STREAK;
    EXPECT_EQ(net_flags(it), NF_ALIVE | NF_CROUCH | NF_LIE | NF_CHUTE | NF_LIGHT | NF_HOT);
    it = {};
    it.alive = false, it.flashlight_on = true;  // a dead man's light is out
    EXPECT_EQ(net_flags(it), 0);
}

// Whatever another machine sends, a fighter holds itself in one way, and tells the same on.
TEST(Doing, TakesAnyFlags) {
    // The counter is an int because a uint16_t would wrap at UINT16_MAX and never end the loop.
    for (int flags = 0; flags <= UINT16_MAX; ++flags) {
        Doing it;
        take_flags(it, uint16_t(flags));
        ASSERT_GT(shape_of(it).eyes, 0) << flags;
        ASSERT_LE(std::abs(it.lean), 1) << flags;
        Doing again;
        take_flags(again, net_flags(it));
        ASSERT_EQ(posture_of(again), posture_of(it)) << flags;
    }
}

TEST(BotSoldier, TheStandInDiesOnceAndTheModeLearnsIt) {
    Game game;
    Game::Use use(game);
    struct Counting : Mode {
        int kills = 0;
        void on_kill(Object*, Fighter&, bool, std::string_view) override { ++kills; }
    } mode;
    mode.make_current();
    auto& bot = game.root().add<BotSoldier>();
    EXPECT_FALSE(bot.take_damage(60, {}, nullptr, {}).killed);
    EXPECT_TRUE(bot.take_damage(60, {}, nullptr, {}).killed);
    // Here the whole result must be false, not just killed: the dead take no further hit.
    EXPECT_FALSE(bot.take_damage(60, {}, nullptr, {}));
    EXPECT_EQ(mode.kills, 1);
    bot.respawn_at({1, 0, 0});
    EXPECT_TRUE(bot.alive);
}

}  // namespace
}  // namespace game
