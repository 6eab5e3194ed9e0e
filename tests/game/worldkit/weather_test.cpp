/*
 * Checks the weather from the draw of its course to what it leaves in the scene. The first tests
 * call draw_course() alone with seeded generators; the fixture's tests build a map, create a
 * Weather on it and step time by hand through frame() or game.run(). Results are read from the
 * Weather, from WeatherView, from the graphics' global parameters and from the sun and the
 * emitters. setup_environment() comes before Weather::create() in each of them.
 */
#include "game/worldkit/weather.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "engine/scene/environment.h"
#include "engine/scene/graphics.h"
#include "engine/scene/light.h"
#include "game/core/settings.h"
#include "game/shared/mode.h"
#include "game/shared/water.h"

namespace game {
namespace {

TEST(WeatherCourse, DaysAndNightsComeAsOftenAsTheyShould) {
    std::map<std::string_view, int> days, with_nights;
    constexpr int kTimes = 20000;
    for (int i = 0; i < kTimes; ++i) {
        // Both generators start from the same seed, so the two draws differ only in whether nights
        // are let in.
        Rng one{uint64_t(i)}, other{uint64_t(i)};
        const Weather::Course day = Weather::draw_course(one, false, {}),
                              any = Weather::draw_course(other, true, {});
        EXPECT_FALSE(day.night);
        ++days[day.begins];
        ++with_nights[any.begins];
        EXPECT_EQ(any.night, any.begins == "noite");
        if (any.night) {
            EXPECT_EQ(any.turns_into, "amanhecer");
            EXPECT_TRUE(any.after >= 60 && any.after < 150) << any.after;
        }
        if (day.begins == "tarde") {
            EXPECT_EQ(day.turns_into, "");
        }
    }
    // 0.34 of 20000 is 6800, so 6500 to 7100 pass. The seeds are fixed.
    EXPECT_NEAR(days["sol"], 0.34 * kTimes, 300);
    EXPECT_NEAR(days["neve"], 0.11 * kTimes, 300);
    EXPECT_EQ(days.size(), 6u);
    EXPECT_NEAR(with_nights["noite"], 0.3 * kTimes, 300);
}

TEST(WeatherCourse, AForcedBeginningKeepsAllOtherDraws) {
    Rng rng(5), same(5);
    const Weather::Course snow = Weather::draw_course(rng, true, "neve");
    EXPECT_EQ(snow.begins, "neve");
    EXPECT_FALSE(snow.night);
    // A forced beginning must still use up the number that would have chosen it, so one is thrown
    // away here. The next one decides whether the weather turns: below 0.5 it does.
    same.next();
    EXPECT_EQ(snow.turns_into.empty(), same.real() >= 0.5);
    EXPECT_TRUE(Weather::draw_course(rng, true, "noite_chuva").night);
}

// The members are built in the order they stand in and destroyed in reverse. The Use therefore
// comes before of_current() is asked, and the match before the map that is built on it.
class WeatherTest : public testing::Test {
protected:
    Game game;
    Game::Use use{game};
    GameSettings& settings = game.root().add<GameSettings>();
    Placed& match = game.root().add<Placed>();
    MapBuilder b;
    BuiltMap map{match, b};
    Graphics& graphics = Graphics::of_current();

    // A parameter that isn't there reads as 0, so an expected 0 can't tell "reset" from "never
    // set".
    float value(const char* name) {
        const Param* it = graphics.global(name);
        return it ? std::get<float>(*it) : 0;
    }
};

TEST_F(WeatherTest, ANightTurnsIntoDawnAndSaysSoOnce) {
    map.setup_environment();
    Weather& weather = Weather::create(map, match, true, "noite");
    std::vector<std::string> news;
    weather.changed.connect(match, [&](std::string_view name) { news.emplace_back(name); });
    EXPECT_TRUE(WeatherView::current().is_night);
    // The y of a unit direction is the sine of its height: 26 degrees give about 0.438.
    EXPECT_NEAR(map.sun_light->world().basis[2].y, std::sin(radians(26)), 1e-4f);
    float passed_half = 0;
    for (int i = 0; i < 320; ++i) {
        const float before = weather.night();
        weather.frame(1);
        if (before >= 0.5f && weather.night() < 0.5f) passed_half = float(i);
    }
    EXPECT_EQ(news, std::vector<std::string>{"Amanhecer"});
    EXPECT_EQ(weather.state, "amanhecer");
    // passed_half stays 0 if night() never falls through one half, so this also fails when dawn
    // doesn't come.
    EXPECT_GT(passed_half, 60 + 80);
    EXPECT_NEAR(map.sun_light->world().basis[2].y, std::sin(radians(7)), 1e-4f);
    EXPECT_NEAR(value("weather_night"), 0.3f, 1e-4f);
}

TEST_F(WeatherTest, WhoeverComesBackFindsTheDayThatHasBroken) {
    map.setup_environment();
    Mode late;
    late.make_current();
    // Set before create(), and far beyond the 150 that the first test allows a night to last, so
    // the turn already lies in the past and must not be announced.
    late.match_time = 400;
    Weather& weather = Weather::create(map, match, true, "noite");
    std::vector<std::string> news;
    weather.changed.connect(match, [&](std::string_view name) { news.emplace_back(name); });
    weather.frame(0.1f);
    EXPECT_EQ(weather.state, "amanhecer");
    EXPECT_LT(weather.night(), 0.5f);
    EXPECT_TRUE(news.empty());
}

TEST_F(WeatherTest, RainWetsAndDimsAndGoesWithItsMatch) {
    map.setup_environment();
    // The weather hangs on an object of its own, so that freeing this one ends the weather while
    // the map stays.
    Object& mode = match.add<Object>();
    const Weather& weather = Weather::create(map, mode, true, "chuva");
    EXPECT_EQ(value("weather_wet"), 1);
    EXPECT_EQ(value("weather_rain"), 1);
    EXPECT_LT(map.sun_light->energy, 0.2f);
    EXPECT_EQ(WeatherView::current().state_name(), "Chuva");
    int falling = 0;
    for (Emitter* it : mode.find_all<Emitter>()) falling += it->active();
    EXPECT_EQ(falling, 3);  // drops, near drops, splashes
    (void)weather;
    mode.free_now();
    for (const char* name : {"weather_wet", "weather_rain", "weather_wind"})
        EXPECT_EQ(value(name), 0) << name;
    EXPECT_FALSE(WeatherView::present());
}

TEST_F(WeatherTest, NoRainFallsUnderWater) {
    map.setup_environment();
    Weather::create(map, match, true, "chuva");
    Camera& camera = match.add<Camera>();
    camera.make_current();
    Water::get() = {-1, [](Vec3) { return true; }};
    // Runs a step before counting, so that a camera moved just before has taken effect.
    auto seen = [&] {
        game.run(kStep);
        const std::vector<Emitter*> all = match.find_all<Emitter>();
        return std::ranges::count_if(all, [](const Emitter* it) { return it->active() && it->visible(); });
    };
    EXPECT_EQ(seen(), 3);
    camera.set_position({0, -2, 0});
    EXPECT_EQ(seen(), 0);
}

TEST_F(WeatherTest, APlaceColoursTheWeatherSlowly) {
    map.setup_environment();
    Weather& weather = Weather::create(map, match, false, "sol");
    const ColorGrade before = weather.grade();
    weather.set_place_tone("londres");
    weather.frame(0.1f);
    EXPECT_LT(weather.grade().temp, before.temp);
    // A tenth of a second may shift the tone by less than 0.1; ten more seconds must bring nearly
    // the whole 0.4.
    EXPECT_GT(weather.grade().temp, before.temp - 0.1f);
    for (int i = 0; i < 100; ++i) weather.frame(0.1f);
    EXPECT_NEAR(weather.grade().temp, before.temp - 0.4f, 0.01f);
}

}  // namespace
}  // namespace game
