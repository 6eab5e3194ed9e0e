#include "game/battle_royale/game_events.h"

#include "game/battle_royale/br_mode.h"
#include "game/shared/weather.h"
#include "tests/game/match/match_test.h"

namespace game {
namespace {

TEST(GameEvents, SeasonsBeginAndEndOnTheirDays) {
    const std::tuple<int, int, std::string_view> days[] = {
        {10, 23, ""},      {10, 24, "halloween"}, {11, 5, "halloween"}, {11, 6, ""}, {12, 14, ""},
        {12, 15, "natal"}, {12, 31, "natal"},     {1, 2, "natal"},      {1, 3, ""},  {6, 15, ""}};
    for (const auto& [month, day, season] : days)
        EXPECT_EQ(GameEvents::season({.month = month, .day = day}), season) << month << '-' << day;
    EXPECT_TRUE(GameEvents::christmas_snow("natal", 0.59));
    EXPECT_FALSE(GameEvents::christmas_snow("natal", 0.6));
    EXPECT_FALSE(GameEvents::christmas_snow("halloween", 0));
}

TEST(GameEvents, OneMatchInFourHasOne) {
    std::map<std::string_view, int> drawn;
    for (int64_t seed = 0; seed < 10000; ++seed) ++drawn[GameEvents::choose(seed * 7919)];
    EXPECT_NEAR(drawn["brasas"], 700, 100);
    EXPECT_NEAR(drawn["eclipse"], 600, 100);
    EXPECT_NEAR(drawn["neve_londres"], 1200, 130);
    EXPECT_NEAR(drawn[""], 7500, 170);
}

struct Clear : BRMode {
    void prepare() override { BRMode::prepare(), first_weather = "sol"; }
};
struct Night : BRMode {
    void prepare() override { BRMode::prepare(), first_weather = "noite"; }
};

// How dark it is so many seconds into the match.
template <class Mode>
struct Eclipse : MatchTest<Mode> {
    std::vector<float> dark_after(std::vector<float> times) {
        MatchOptions::current().event = "eclipse";
        MatchOptions::current().bot_count = 1;
        this->start();
        this->mode->freeze_bots = true;
        for (float& time : times) {
            this->mode->match_time = time;
            this->game.run(2 * kStep);
            time = WeatherView::current().event_dark;
        }
        return times;
    }
};
using EclipseByDay = Eclipse<Clear>;
using EclipseByNight = Eclipse<Night>;

TEST_F(EclipseByDay, ComesAndGoes) {
    const std::vector<float> dark = dark_after({10, 252.5f, 300, 337.5f});
    EXPECT_EQ(dark[0], 0);
    EXPECT_NEAR(dark[1], 0.5f, 0.01f);
    EXPECT_EQ(dark[2], 1);
    EXPECT_NEAR(dark[3], 0.5f, 0.01f);
}

TEST_F(EclipseByNight, IsNotSeenAfterDawnEither) { EXPECT_EQ(dark_after({10, 239, 300})[2], 0); }

}  // namespace
}  // namespace game
