#include "game/net/referee.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/physics/physics.h"
#include "game/core/tables/weapon_data.h"

namespace game {
namespace {

using Stands = Referee::Stands;
constexpr int kAna = 5, kBia = 6;

// Ana stands south of a long hill, and may stand on it.
struct RefereeTest : testing::Test {
    Game game;
    Game::Use use{game};
    ErrorCatcher errors;
    Referee referee;

    RefereeTest() {
        Clock::replace(1000);
        auto hill = make<StaticBody>();
        hill->add_shape(box_shape({200, 10, 4}), {Mat3(1), {0, 0, 0}});
        game.root().add(std::move(hill));
        auto fence = make<StaticBody>();
        fence->add_shape(box_shape({6, 4, 0.1f}), {Mat3(1), {50, 0, 9.5f}});
        game.root().add(std::move(fence));
        auto ground = make<StaticBody>();
        ground->add_shape(box_shape({600, 1, 600}), {Mat3(1), {0, -0.5f, 0}});
        game.root().add(std::move(ground));
        game.turn(kStep);
    }
    ~RefereeTest() override { Clock::restore(); }
    void stand(int who, Vec3 at, std::string_view weapon = "pistola", bool alive = true) {
        for (int i = 0; i < 20; ++i) {
            referee.saw(who, {at, alive ? Stands::open : Stands::dead, WeaponData::wire_index(weapon)});
            Clock::advance(0.05);
        }
    }
    bool hits(std::string_view weapon, float amount, Vec3 victim) {
        const SentDamage damage(damage_of(WeaponData::get_def(weapon)), Zone::peito);
        return referee.weigh(kAna, damage, amount, {victim, kBia}).has_value();
    }
};

TEST_F(RefereeTest, BelievesWhatCanBe) {
    struct Case {
        const char* what;
        Vec3 ana, bia;
        const char *holds, *says;
        float amount;
        bool lives, believed;
    };
    const Case cases[] = {
        {"a rifle in the open", {0, 0, 10}, {0, 0, 90}, "ak47", "ak47", 14, true, true},
        {"through the hill", {0, 0, 10}, {0, 0, -40}, "ak47", "ak47", 14, true, false},
        {"through it, at its foot", {0, 0, 2.4f}, {0, 0, -40}, "ak47", "ak47", 14, true, false},
        {"round its corner", {99.7f, 0, 2.4f}, {100, 0, -40}, "ak47", "ak47", 14, true, true},
        {"through it, at a fence", {50, 0, 10}, {50, 0, -40}, "ak47", "ak47", 14, true, false},
        {"over a fence's edge", {50, 0, 10}, {50, 0, 4}, "ak47", "ak47", 14, true, true},
        {"from its top", {0, 5.1f, 0}, {0, 0, -40}, "ak47", "ak47", 14, true, true},
        {"more than it does", {0, 0, 10}, {0, 0, 90}, "ak47", "ak47", 140, true, false},
        {"with another gun", {0, 0, 10}, {0, 0, 90}, "pistola", "awm", 100, true, false},
        {"by a dead one", {0, 0, 10}, {0, 0, 90}, "ak47", "ak47", 14, false, false},
        {"a knife", {0, 0, 10}, {0, 0, 12}, "faca", "faca", 9999, true, true},
        {"a long knife", {0, 0, 10}, {0, 0, 30}, "faca", "faca", 9999, true, false},
        {"too far for shot", {0, 0, 10}, {0, 0, 90}, "shotgun", "shotgun", 12, true, false},
    };
    for (const Case& it : cases) {
        Clock::advance(10);
        referee = {};
        stand(kAna, it.ana, it.holds, it.lives);
        stand(kBia, it.bia);
        EXPECT_EQ(hits(it.says, it.amount, it.bia), it.believed) << it.what;
    }
    EXPECT_LE(errors.lines.size(), std::size(cases));
}

// A wall with a gap as high as two hands, two metres before the eyes.
TEST_F(RefereeTest, BelievesWhoShootsThroughAGapFromAnyPosture) {
    constexpr float kGap = 0.1f;
    const Vec3 ana{0, 0, 50}, bia = ana + Vec3(0, 0, 8);
    auto begin = [&](float eyes) {
        Clock::advance(10);
        referee = {};
        for (int i = 0; i < 20; ++i) {
            referee.saw(kAna, {.feet = ana, .weapon = WeaponData::wire_index("ak47"), .eyes = {0, eyes, 0}});
            Clock::advance(0.05);
        }
        stand(kBia, bia);
    };
    for (int i = 0; const float eyes = shape_of(Posture(i)).eyes; ++i) {
        StaticBody& wall = game.root().add<StaticBody>();
        const float below = eyes - kGap / 2, above = eyes + kGap / 2;
        wall.add_shape(box_shape({20, below, 0.1f}), {Mat3(1), ana + Vec3(0, below / 2, 2)});
        wall.add_shape(box_shape({20, 10, 0.1f}), {Mat3(1), ana + Vec3(0, above + 5, 2)});
        game.turn(kStep);
        begin(eyes);
        EXPECT_TRUE(hits("ak47", 14, bia)) << i;
        begin(eyes > 1 ? 0.5f : 1.5f);
        EXPECT_FALSE(hits("ak47", 14, bia)) << i;
        wall.free();
        game.turn(kStep);
    }
}

// Somebody who leaps to each victim has to wait until there was time to run there.
TEST_F(RefereeTest, DoesNotBelieveWhoIsEverywhere) {
    int believed = 0;
    for (int i = 0; i < 20; ++i) {
        const Vec3 victim{float(i % 2) * 60, 0, 20};
        stand(kBia, victim);
        referee.saw(kAna, {victim, Stands::open, WeaponData::wire_index("faca")});
        believed += hits("faca", 9999, victim);
    }
    EXPECT_LE(believed, 1);
    stand(kAna, {0, 0, 20}, "faca", false);  // Ana has died and begins anew elsewhere
    referee.has_died(kAna);
    Clock::advance(200);
    stand(kAna, {70, 0, 20}, "faca", false);
    stand(kAna, {10, 0, 20}, "faca");
    stand(kBia, {10, 0, 21});
    EXPECT_TRUE(hits("faca", 9999, {10, 0, 21}));
}

// Ana shoots at Bia all the time, and is where others could hit her for a part of it only.
TEST_F(RefereeTest, DoesNotBelieveWhoCannotBeStruck) {
    struct Turn {
        Stands stands;
        Vec3 at;
    };
    const Vec3 here{0, 0, 10}, bia{0, 0, 30}, below{0, -2.3f, 10}, in_hill{0, 0, 1.5f};
    struct Case {
        const char* what;
        std::vector<Turn> turns;  // one for each twentieth of a second, again and again
        int least, most;          // hits of a hundred
    };
    const std::vector<Turn> open(1, {Stands::open, here}), aboard(1, {Stands::hidden, here});
    auto now_and_then = [&](Stands hides, size_t often) {
        std::vector<Turn> turns(often, {hides, here});
        turns[0].stands = Stands::open;
        return turns;
    };
    const Case cases[] = {
        {"in the open", open, 100, 100},
        {"aboard the plane", aboard, 0, 0},
        {"who leaves the plane between two shots", now_and_then(Stands::hidden, 10), 0, 1},
        {"who is dead between two shots", now_and_then(Stands::dead, 10), 0, 10},
        {"in a car", {{Stands::covered, here}}, 0, 0},
        {"below the ground", {{Stands::open, below}}, 0, 0},
        {"in a wall", {{Stands::open, in_hill}}, 0, 0},
        {"who goes to and fro through a floor", {{Stands::open, here}, {Stands::open, below}}, 0, 1},
    };
    for (const Case& it : cases) {
        Clock::advance(100);
        referee = {};
        stand(kBia, bia);
        int believed = 0;
        for (size_t i = 0; i < 200; ++i) {
            const Turn& turn = it.turns[i % it.turns.size()];
            referee.saw(kBia, {bia});
            referee.saw(kAna, {turn.at, turn.stands, WeaponData::wire_index("ak47")});
            if (i % 2) believed += hits("ak47", 14, bia);
            Clock::advance(0.05);
        }
        EXPECT_GE(believed, it.least) << it.what;
        EXPECT_LE(believed, it.most) << it.what;
    }
}

// Ana's line falls, and she is back at once, under another number. That may happen, but not after every shot.
TEST_F(RefereeTest, DoesNotBelieveWhoHidesBehindAFallingLine) {
    const Vec3 ana{0, 0, 10}, bia{0, 0, 30};
    stand(kBia, bia);
    for (int i = 0; i < 20; ++i) stand(kAna, ana, "ak47");
    int believed = 0;
    for (int falls = 0; falls < 20; ++falls) {
        referee.is_away(kAna);
        EXPECT_FALSE(hits("ak47", 14, bia));
        referee.renumber(kAna, kAna + 10);
        referee.renumber(kAna + 10, kAna);
        Clock::advance(0.3);
        referee.saw(kBia, {bia});
        referee.saw(kAna, {ana, Stands::open, WeaponData::wire_index("ak47")});
        believed += hits("ak47", 14, bia);
    }
    EXPECT_EQ(believed, 1);
}

// States get lost on the way round the hill's corner, and up the step of a wall.
TEST_F(RefereeTest, BelievesWhoGoesRoundACorner) {
    const Vec3 bia{110, 0, 0};
    stand(kBia, bia);
    for (const Vec3 at : {Vec3(99, 0, 3), Vec3(100.5f, 0, 1), Vec3(99, 0, 3), Vec3(98, 5, 1)}) {
        stand(kAna, at, "ak47");
        EXPECT_TRUE(hits("ak47", 14, bia)) << at.x << " " << at.y;
    }
}

// A round of bomb rounds begins far from where the one before ended.
TEST_F(RefereeTest, BelievesWhomTheModeHasSentElsewhere) {
    stand(kAna, {-90, 0, 20}, "ak47");
    referee.sends(kAna);
    stand(kAna, {90, 0, 20}, "ak47");
    stand(kBia, {90, 0, 60});
    EXPECT_TRUE(hits("ak47", 14, {90, 0, 60}));
    stand(kAna, {-90, 0, 20}, "ak47");  // and now by herself
    stand(kBia, {-90, 0, 60});
    EXPECT_FALSE(hits("ak47", 14, {-90, 0, 60}));
}

// The dead have not left their place. Somebody who joins a running match is first seen in the middle of the map.
TEST_F(RefereeTest, BelievesWhoBeginsAnewElsewhere) {
    const Vec3 west{-90, 0, 20}, east{90, 0, 20};
    const auto hits_from = [&](Vec3 place) {
        stand(kAna, place, "ak47");
        stand(kBia, place + Vec3(0, 0, 30));
        return hits("ak47", 14, place + Vec3(0, 0, 30));
    };
    referee.joins(kAna);
    EXPECT_TRUE(hits_from(west));
    EXPECT_TRUE(hits_from(east));
    referee.joins(kAna);  // the line fell for a moment
    EXPECT_FALSE(hits_from(west));
    Clock::advance(30);
    EXPECT_TRUE(hits_from(west));
    for (int i = 0; i < 3; ++i) stand(kAna, east, "ak47", false);
    EXPECT_FALSE(hits_from(east));
    Clock::advance(30);
    EXPECT_TRUE(hits_from(east));
    referee.has_died(kAna);
    EXPECT_FALSE(hits("ak47", 14, east + Vec3(0, 0, 30)));
    for (int i = 0; i < 2; ++i) stand(kAna, east, "ak47", false);
    EXPECT_TRUE(hits_from(west));
    EXPECT_FALSE(hits_from(east));
    referee.has_died(kAna);  // the news comes late
    stand(kAna, east, "ak47");
    EXPECT_TRUE(hits_from(east));
}

// The plane puts down over the coast whoever has not jumped, and on a bad line all who fly seem to leap.
TEST_F(RefereeTest, BelievesWhoHasFlownAsSoonAsTheFlightEnds) {
    const Vec3 sea{-90, 0, 20}, coast{90, 0, 20};
    const int gun = WeaponData::wire_index("ak47");
    referee.saw(kAna, {sea, Stands::hidden, gun, true});
    for (int i = 0; i < 200; ++i) {
        Clock::advance(0.05);
        referee.saw(kAna, {coast, Stands::hidden, gun, true});
    }
    EXPECT_TRUE(referee.has_arrived(kAna));
}

// The shot hit a car that has driven behind the hill since, and the tail of another that stands half behind it.
TEST_F(RefereeTest, BelievesAWeaponThatTheModeHasJustGiven) {
    stand(kAna, {0, 0, 10}, "magnum");
    stand(kBia, {0, 0, 30});
    EXPECT_FALSE(hits("mp5", 5, {0, 0, 30}));
    referee.arms(kAna, WeaponData::wire_index("mp5"));
    EXPECT_TRUE(hits("mp5", 5, {0, 0, 30}));
    EXPECT_TRUE(hits("magnum", 5, {0, 0, 30})) << "on its way since before";
}

TEST_F(RefereeTest, BelievesHitsOfCars) {
    const SentDamage shot(damage_of(WeaponData::get_def("ak47")), Zone::none);
    constexpr int kCar = Referee::VEHICLES - 3;
    stand(kAna, {90, 0, 10}, "ak47");
    EXPECT_FALSE(referee.weigh(kAna, shot, 14, {{90, 0, -40}, kCar, 2.5f}));
    stand(kCar, {105, 0, 10});
    stand(kCar, {90, 0, -40});
    EXPECT_TRUE(referee.weigh(kAna, shot, 14, {{90, 0, -40}, kCar, 2.5f}));
    EXPECT_FALSE(referee.weigh(kAna, shot, 14, {{90, 0, 0}, 0, 0.5f}));
    EXPECT_TRUE(referee.weigh(kAna, shot, 14, {{90, 0, 0}, 0, 2.5f}));
}

// She leans out from behind the hill for a twentieth of a second. Whoever tells of nothing but hits through the hill is not
// looked at so closely.
TEST_F(RefereeTest, BelievesAShotThroughAGap) {
    const Vec3 hidden{98, 0, 10}, open{101.5f, 0, 10}, bia{101.5f, 0, -40};
    const auto peeps = [&] {
        for (const Vec3 at : {open, hidden, hidden, hidden, hidden}) {
            referee.saw(kAna, {at, Stands::open, WeaponData::wire_index("ak47")});
            Clock::advance(0.05);
        }
        return hits("ak47", 14, bia);
    };
    stand(kBia, bia);
    stand(kAna, hidden, "ak47");
    EXPECT_TRUE(peeps());
    Clock::advance(10);
    stand(kBia, bia);
    stand(kAna, hidden, "ak47");
    for (int i = 0; i < 15; ++i) {
        EXPECT_FALSE(hits("ak47", 14, bia));
        Clock::advance(0.1);
    }
    EXPECT_FALSE(peeps());
    Clock::advance(10);
    stand(kBia, bia);
    EXPECT_TRUE(peeps());
}

// A bad line may bring the hits of seconds at once, but no more of them than the gun fires.
TEST_F(RefereeTest, CountsShots) {
    int believed = 0;
    for (int second = 0; second < 30; ++second) {
        stand(kAna, {0, 0, 10}, "ak47");
        stand(kBia, {0, 0, 40});
        for (int i = 0; i < 20; ++i)
            believed += hits("ak47", 14, {0, 0, 40});  // it fires 20 in these two seconds
    }
    EXPECT_EQ(believed, 600);
    for (int i = 0; i < 1000; ++i) believed += hits("ak47", 14, {0, 0, 40});
    EXPECT_LT(believed, 640);
    EXPECT_LE(errors.lines.size(), 1u);
}

TEST_F(RefereeTest, KnowsWhoCannotHaveKilled) {
    stand(kAna, {0, 0, 10}, "ak47");
    stand(kBia, {0, 0, 40});
    EXPECT_FALSE(referee.may_have_killed(kAna, kBia));
    EXPECT_TRUE(hits("ak47", 14, {0, 0, 40}));
    EXPECT_TRUE(referee.may_have_killed(kAna, kBia));
    referee.has_died(kBia);
    EXPECT_FALSE(referee.may_have_killed(kAna, kBia));
    EXPECT_FALSE(referee.may_throw(kAna, "frag", {0, 0, 39}, {0, 5, 5}));
    EXPECT_TRUE(referee.may_throw(kAna, "frag", {0, 1.5f, 10}, {0, 5, 5}));
    EXPECT_TRUE(referee.may_have_killed(kAna, kBia));
    referee.goes_off(kAna, {0, 0, 20}, 7);
    Clock::advance(8);
    EXPECT_FALSE(referee.may_have_killed(kAna, kBia)) << "it went off twenty metres from her";
}

TEST_F(RefereeTest, KnowsWhoWasNearABlastOrAFire) {
    stand(kAna, {0, 0, 10});
    stand(kBia, {0, 0, 40});
    referee.goes_off(kAna, {0, 0, 45}, 7);
    Clock::advance(20);  // she has lain there since
    EXPECT_TRUE(referee.may_have_killed(kAna, kBia));
    referee.has_died(kBia);
    referee.goes_off(kAna, {0, 0, 60}, 3.4f, 7);
    Clock::advance(5);
    EXPECT_FALSE(referee.may_have_killed(kAna, kBia));
    referee.saw(kBia, {{0, 0, 58}});  // and now she walks into it
    EXPECT_TRUE(referee.may_have_killed(kAna, kBia));
    referee.takes_over();
    EXPECT_TRUE(referee.may_have_killed(kBia, kAna));
}

}  // namespace
}  // namespace game
