#include "game/shared/game_map.h"
#include "game/shared/water.h"
#include "game/weapons/grenade.h"
#include "tests/game/bots/bots_test.h"

namespace game {
namespace {

// Answers when the test says so.
struct SlowNavigation : Navigation {
    std::vector<std::function<void()>> waiting;
    std::vector<Vec3> asked;
    bool budget = true;
    bool take_path_budget() override { return budget; }
    void nav_path_async(const Object&, Vec3 from, Vec3 to, std::function<void(Path)> done, float) override {
        asked.push_back(to);
        waiting.push_back([=] { done({from, to}); });
    }
    void answer() {
        for (auto& it : std::exchange(waiting, {})) it();
    }
};

using Ways = Yard;

TEST_F(Ways, GoesToItsObjective) {
    mode.goal = {12, 0, -9};
    Bot& bot = put(0, {0, 0, 0});
    game.run(5);
    EXPECT_LT(flat_distance(bot.world_position(), mode.goal), 1);
}

TEST_F(Ways, LooksRoundWithoutHasteWhileItKnowsOfNobody) {
    mode.goal = {0, 0, 20};  // behind the bot
    Bot& bot = put(0, {0, 0, 0});
    float fastest = 0;  // [rad/s]
    for (int step = 0; step < 150; ++step) {
        const float before = bot.rotation().y;
        game.run(kStep);
        fastest = std::max(fastest, std::abs(std::remainder(bot.rotation().y - before, 2 * kPi)) * 60);
    }
    EXPECT_LT(fastest, 4.5f);
    EXPECT_GT(bot.forward().z, 0.9f);
}

TEST_F(Ways, ANewerOrderCounts) {
    SlowNavigation nav;
    nav.make_current();
    Bot& bot = put(0, {0, 0, 0});
    bot._go({10, 0, 0});
    bot._go({0, 0, 10});
    nav.answer();
    EXPECT_TRUE(bot.path().empty());
    game.run(kStep);
    nav.answer();
    game.run(kStep);
    ASSERT_EQ(nav.asked.size(), 2u);
    EXPECT_EQ(bot.path().back(), Vec3(0, 0, 10));

    bot._go({5, 0, 0});
    bot._clear_path();
    nav.answer();
    game.run(kStep);
    EXPECT_TRUE(bot._arrived());

    nav.budget = false;
    bot._go({7, 0, 0});
    EXPECT_FALSE(bot._arrived());
    nav.budget = true;
    game.run(kStep);
    EXPECT_EQ(nav.asked.back(), Vec3(7, 0, 0));
}

TEST_F(Ways, AnEnemyTooFarToHuntChangesNoPlans) {
    mode.bot_habits = BotHabits::deathmatch();
    mode.goal = {0, 0, -60};
    Bot& bot = put(0, {0, 0, 0});
    game.run(1);
    mode.asked = 0;
    bot.alert({38, 0, 0});
    game.run(2);
    EXPECT_EQ(mode.asked, 0);
    EXPECT_LT(bot.world_position().z, -10);
}

// No way leads from it: all of them end where it does.
struct RoofNavigation : Navigation {
    float half = 0;  // [m] that the bot can walk there, to each side
    void nav_path_async(const Object& asker, Vec3 from, Vec3 to, std::function<void(Path)> done,
                        float) override {
        const Vec3 end =
            from.y < 1 ? to : Vec3(std::clamp(to.x, -half, half), from.y, std::clamp(to.z, -half, half));
        Game::current().later(asker, [=] { done({from, end}); });
    }
};

TEST_F(Ways, LetsItselfDownFromARoof) {
    RoofNavigation nav;
    nav.make_current();
    float x = 0;
    for (const float half : {2.5f, 16.0f}) {
        nav.half = half - 0.5f;
        wall({2 * half, 4, 2 * half}, {0, 2, 0});
        mode.goal = {x, 0, -50};
        Bot& bot = put(0, {x, 4, 0});
        game.run(90);
        EXPECT_LT(flat_distance(bot.world_position(), mode.goal), 1) << half;
        x += 4;
    }
}

TEST_F(Ways, ClimbsOutOfABin) {
    for (float side : {-1.0f, 1.0f}) {
        wall({0.2f, 1.2f, 3}, {side * 1.5f, 0.6f, 0});
        wall({3, 1.2f, 0.2f}, {0, 0.6f, side * 1.5f});
    }
    mode.goal = {12, 0, -9};
    Bot& bot = put(0, {0, 0, 0});
    game.run(12);
    EXPECT_LT(flat_distance(bot.world_position(), mode.goal), 1);
}

TEST_F(Ways, LetsItsOwnGrenadeGoOff) {
    mode.goal = {0, 0, -40};
    Bot& bot = put(0, {0, 0, 0});
    Grenade::throw_from(bot, "frag", {0, 1.5f, -6}, {0, 0, -3});
    game.run(25);  // the bot runs from it, waits a while and comes back
    EXPECT_EQ(bot.health, 100);
    EXPECT_GT(bot.since_damage, 99);
    EXPECT_LT(flat_distance(bot.world_position(), mode.goal), 1);
}

// However seldom the bot takes a step, it covers the same ground.
TEST_F(Ways, FarBotsAreAsFastAsNearOnes) {
    mode.goal = {0, 0, -60};
    float way[5];
    int i = 0;
    for (float people : {0.0f, 30.0f, 160.0f, 270.0f, 500.0f}) {
        mode.people2 = people * people;
        Bot& bot = put(0, {float(i) * 3, 0, 0});
        game.run(4);
        const Vec3 from = bot.world_position();
        game.run(4);
        way[i++] = glm::distance(from, bot.world_position());
        bot.free();
        game.run(0.1);
    }
    for (float it : way) EXPECT_NEAR(it, 17, 0.6f);
}

TEST_F(Ways, FarBotsWaitNoLongerThanNearOnes) {
    for (float people : {0.0f, 500.0f}) {
        mode.people2 = people * people;
        Bot& bot = put(0, {0, 0, 0});
        mode.goal = {0, 0, 0}, mode.asked = 0;
        game.run(60);
        EXPECT_GT(mode.asked, 10) << people;
        bot.free();
        game.run(0.1);
    }
}

// Its path is coarser than the hill, and the bot does not test every step against the world.
TEST_F(Ways, NobodyWalksIntoAHillFarFromPeople) {
    struct Plateau : GameMap {
        float terrain_height(Vec3) const override { return 30; }
    } map;
    map.make_current();
    const std::vector<Vec3> corners{{-99, 30, -99}, {-99, 30, 99}, {99, 30, 99}, {99, 30, -99}};
    game.root().add<StaticBody>().add_shape(triangle_shape(corners, {0, 1, 2, 0, 2, 3}));
    SlowNavigation navigation;
    navigation.make_current();
    mode.goal = {0, 27, -60};
    mode.people2 = 500 * 500;
    Bot& bot = put(0, {0, 30, 0});
    for (int i = 0; i < 30; ++i) game.run(0.2), navigation.answer();
    EXPECT_LT(bot.world_position().z, -10);
    mode.people2 = 0;
    game.run(1);
    EXPECT_NEAR(bot.world_position().y, 30, 0.1f);
}

TEST_F(Ways, StepsSeldomFarFromPeople) {
    Bot& bot = put(0, {0, 0, 0});
    const struct {
        float people;
        int divisor;
    } kCases[] = {{25, 1}, {25.1f, 2}, {151, 4}, {261, 8}, {401, 16}};
    for (const auto& it : kCases) {
        mode.people2 = it.people * it.people;
        game.run(0.3);
        EXPECT_EQ(bot.update_divisor(), it.divisor) << it.people;
    }
    bot.spectated = true;
    game.run(0.1);
    EXPECT_EQ(bot.update_divisor(), 1);
}

TEST_F(Ways, LandsWhereItWanted) {
    Bot& bot = put(0, {0, 0, 0});
    bot.respawn_at({60, 300, 20});
    bot.drop_from_sky({0, 0, 0});
    game.run(60);
    EXPECT_FALSE(bot.is_skydiving());
    EXPECT_LT(flat_distance(bot.world_position(), {0, 0, 0}), 3);
    EXPECT_NEAR(bot.world_position().y, 0, 0.1f);
}

TEST_F(Ways, ComesDownOnALakeAndSwims) {
    Water::get() = {12, [](Vec3) { return true; }};
    Bot& bot = put(0, {0, 0, 0});
    bot.respawn_at({10, 200, 0});
    bot.drop_from_sky({0, 0, 0});
    for (int i = 0; i < 60 * 60 && bot.is_skydiving(); ++i) game.run(kStep);
    EXPECT_GT(bot.world_position().y, 9);
    game.run(1);
    EXPECT_TRUE(bot.swimming);
}

TEST_F(Ways, SwimsOnThoughItSeesAnEnemy) {
    Water::get() = {2, [](Vec3) { return true; }};
    mode.goal = {0, 0, -90};
    Bot& bot = put(0, {0, 0, 0});
    put(1, {10, 0, -45}, kPi);
    game.run(12);
    EXPECT_LT(bot.world_position().z, -25);
}

TEST_F(Ways, DrivesToAFarObjectiveAndGetsOut) {
    mode.bot_habits = BotHabits::royale();
    mode.goal = {0, 0, -300};
    VehicleBody& car = game.root().add<VehicleBody>();
    car.set_frozen(true);
    Bot& bot = put(0, {0, 0, 3});
    ASSERT_TRUE(bot.enter_vehicle(car));
    EXPECT_EQ(car.driver, &bot);
    game.run(0.5);
    EXPECT_GT(car.throttle, 0.9f);
    car.set_position(mode.goal);
    game.run(0.1);
    EXPECT_FALSE(car.driver);
    EXPECT_FALSE(bot.vehicle);
    EXPECT_TRUE(bot.collides());
}

TEST_F(Ways, BrakesBeforeAWallButForNobody) {
    mode.goal = {0, 0, -300};
    const auto throttle = [this](Vec3 place) {
        VehicleBody& car = game.root().add<VehicleBody>();
        car.add_shape(box_shape({1.9f, 1.15f, 4.7f}), {Mat3(1), {0, 1, 0}});
        car.set_position(place);
        put(0, place + Vec3(0, 0, 5)).enter_vehicle(car);
        for (int i = 0; i < 5; ++i) car.set_velocity({0, 0, -20}), game.run(kStep);
        return car.throttle;
    };
    put(1, {0, 0, -8});
    wall({4, 3, 1}, {20, 1.5f, -20});
    EXPECT_EQ(throttle({0, 0.1f, 0}), 1);
    EXPECT_EQ(throttle({20, 0.1f, 0}), -1);
}

// The person may wait in a passage, or come the other way.
TEST_F(Ways, LetsAPersonOfItsTeamPass) {
    for (float x : {-1.2f, 1.2f}) wall({0.2f, 3, 40}, {x, 1.5f, 0});
    Bot& person = put(0, {0, 0, 6});
    person.puppet = true, person.net_code = 1;
    for (float goal : {0.0f, 12.0f}) {
        Bot& bot = put(0, {0.1f, 0, 0});
        mode.goal = {0.1f, 0, goal};
        Vec3 at{0, 0, 6};
        for (int i = 0; i < 360 && at.z > -4; ++i) {
            const Vec3 next = at - Vec3(0, 0, 3 * kStep);
            if (glm::distance(next, bot.world_position()) > 0.7f || next.z < bot.world_position().z)
                at = next;
            person.set_position(at);
            game.run(kStep);
        }
        EXPECT_LE(at.z, -4) << goal;
        bot.set_inactive();
    }
}

}  // namespace
}  // namespace game
