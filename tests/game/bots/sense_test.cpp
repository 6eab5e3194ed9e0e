#include "game/bots/sense.h"

#include <gtest/gtest.h>

namespace game {
namespace {

constexpr uint8_t kWalks = Sensed::ALIVE | Sensed::ON_FLOOR;

Sensed enemy(Vec3 pos, uint8_t flags = kWalks, float speed = 0, float shot_age = 100) {
    return {pos, 1, flags, speed, shot_age};
}
SenseInput me() { return {.best = 90, .nv = 32, .age = 100}; }
Sense of(const SenseInput& input, const std::vector<Sensed>& all) {
    Sense out;
    sense(input, all, out);
    return out;
}

TEST(Senses, SeesAheadAndFeelsWhoIsNear) {
    const struct {
        Vec3 at;
        uint8_t flags;
        bool night, seen;
    } kCases[] = {
        {{0, 0, -60}, kWalks, false, true},
        {{0, 0, -95}, kWalks, false, false},
        {{0, 0, 20}, kWalks, false, false},  // behind the bot
        {{0, 0, 11}, kWalks, false, true},
        {{0, 0, -40}, kWalks, true, false},
        {{0, 0, -40}, kWalks | Sensed::LIGHT, true, true},
        {{0, 0, -5}, kWalks | Sensed::UNDERWATER, false, false},
        {{0, 0, -5}, kWalks | Sensed::SHIELDED, false, false},
        {{0, 0, -5}, kWalks | Sensed::SKYDIVING, false, false},
        {{0, 0, -5}, 0, false, false},
    };
    for (const auto& it : kCases) {
        SenseInput input = me();
        input.night = it.night;
        EXPECT_EQ(of(input, {enemy(it.at, it.flags)}).seen.size(), size_t(it.seen))
            << it.at.z << " " << it.flags + 0;
    }
}

TEST(Senses, TheNearestComesFirst) {
    const Sense out =
        of(me(), {enemy({0, 0, -30}), enemy({0, 0, -10}), enemy({0, 0, -20}), enemy({1, 0, -10})});
    std::vector<int> order;
    for (const auto& it : out.seen) order.push_back(it.who);
    EXPECT_EQ(order, (std::vector<int>{1, 3, 2, 0}));
}

TEST(Senses, HearsShotsAndSteps) {
    const struct {
        const char* what;
        Sensed who;
        float quiet, age;
        int hear;
        float hear_age;
        int look;
    } kCases[] = {
        {"shot", enemy({0, 0, 44}, kWalks, 0, 0.1f), 0, 100, 0, 2, -1},
        {"silenced", enemy({0, 0, 12}, kWalks | Sensed::SILENCED, 0, 0.1f), 0, 100, -1, 100, -1},
        {"known", enemy({0, 0, 44}, kWalks, 0, 0.1f), 0, 0.9f, -1, 0.9f, -1},
        {"run", enemy({0, 0, 10}, kWalks, 4), 0, 100, 0, 2.7f, 0},
        {"crouched", enemy({0, 0, 10}, kWalks | Sensed::CROUCHING, 4), 0, 100, -1, 100, -1},
        {"in the air", enemy({0, 0, 10}, Sensed::ALIVE, 4), 0, 100, -1, 100, -1},
        {"loud where steps are quiet", enemy({0, 0, 21}, kWalks, 3.2f), 3, 100, 0, 2, -1},
        {"quiet there", enemy({0, 0, 5}, kWalks, 2.9f), 3, 100, -1, 100, -1},
    };
    for (const auto& it : kCases) {
        SenseInput input = me();
        input.quiet = it.quiet, input.age = it.age;
        const Sense out = of(input, {it.who});
        EXPECT_EQ(out.hear, it.hear) << it.what;
        EXPECT_FLOAT_EQ(out.hear_age, it.hear_age) << it.what;
        EXPECT_EQ(out.look, it.look) << it.what;
    }
}

}  // namespace
}  // namespace game
