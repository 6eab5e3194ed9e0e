#include "game/net/endurance.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "game/player/body/player_rules.h"
#include "game/shared/doing.h"

namespace game {
namespace {

using P = PlayerRules;
constexpr int kAna = 5;
constexpr Vec3 kInFire{200, 0, 0}, kSafe{0, 0, 0};

struct EnduranceTest : testing::Test {
    Game game;
    Game::Use use{game};
    Endurance host;
    Kits::Remedies found{.plates = P::START_PLATES};
    float fire = 0;  // hit points a second
    int turns = 0;

    EnduranceTest() { Clock::replace(1000, 1000); }
    ~EnduranceTest() override { Clock::restore(); }
    void turn() {  // a twentieth of a second
        if (turns++ % 5 == 0) host.sees_fire({.center = kSafe, .radius = 100}, fire);
        Clock::advance(0.05);
    }
    bool tells(Vec3 at, int flags = NF_ALIVE) { return host.can_be(kAna, at, uint16_t(flags), found); }
    // [s] that a machine which never dies is believed.
    double lasts(Vec3 at, int flags, double most) {
        for (double time = 0; time < most; time += 0.05) {
            turn();
            if (!tells(at, flags)) return time;
        }
        return most;
    }
};

// Stands in the fire and heals as fast as hands can, with everything that is found on the way.
struct Honest {
    float health = 100, hands = 0, due = 0;
    int pills = 0, medkits = 0;
    bool with_kit = false;

    void live(float dt, float fire) {
        if (hands > 0 && (hands -= dt) <= 0)
            health = with_kit ? 100 : std::min(health + P::BANDAGE_HEAL, 100.0f);
        if (hands <= 0 && health < 100 && pills + medkits > 0) {
            with_kit = medkits > 0 && (pills == 0 || fire * P::MEDKIT_TIME < health);
            --(with_kit ? medkits : pills);
            hands = with_kit ? P::MEDKIT_TIME : P::BANDAGE_TIME;
        }
        if ((due += dt) >= 1) due -= 1, health -= fire;
    }
};

TEST_F(EnduranceTest, WhoHealsInTheFireLivesAsLongAsThatGoes) {
    struct Case {
        const char* what;
        float fire;
        int pills, medkits, found_later;  // one pill every ten seconds
        float speed, loss;                // of a slow machine, of its line
        double gone_after;                // [s] once nobody can live any more
    };
    const Case cases[] = {{"empty hands", 2, 0, 0, 0, 1, 0, 70},
                          {"the last fire, a full backpack", 24, 10, 2, 0, 1, 0, 40},
                          {"the same on a slow machine and a bad line", 24, 10, 2, 0, 0.5f, 0.3f, 90},
                          {"lives on what lies in the fire", 3, 10, 2, 60, 1, 0, 300},
                          {"the same on a slow machine", 3, 10, 2, 60, 0.4f, 0.1f, 800}};
    for (const Case& it : cases) {
        SCOPED_TRACE(it.what);
        Rng rng;
        host = {};
        fire = it.fire;
        found = {.pills = it.pills, .medkits = it.medkits, .plates = 2};
        Honest ana{.pills = it.pills, .medkits = it.medkits};
        for (int i = 0; i < 100; ++i) turn();  // the fire is there
        int later = it.found_later;
        for (int i = 0; ana.health > 0; ++i) {
            turn();
            ana.live(0.05f * it.speed, it.fire);
            if (i % 200 == 199 && later > 0 && ana.pills < 10) --later, ++ana.pills, ++found.pills;
            const bool sends =
                int(float(i) * it.speed) != int(float(i + 1) * it.speed) && rng.real() >= it.loss;
            ASSERT_TRUE(ana.health <= 0 || !sends || tells(kInFire)) << "after " << i / 20 << " s";
        }
        EXPECT_LT(lasts(kInFire, NF_ALIVE, 1000), it.gone_after);
    }
}

TEST_F(EnduranceTest, ChangedClientsDieToo) {
    fire = 5;
    EXPECT_EQ(lasts(kSafe, NF_ALIVE, 600), 600);
    EXPECT_LT(lasts(kInFire, NF_ALIVE, 600), 50);
    host.has_died(kAna);
    EXPECT_LT(lasts(kInFire, NF_ALIVE | NF_CHUTE, 600), 200) << "nobody flies so long";
    host.has_died(kAna);
    EXPECT_EQ(lasts(kSafe, 0, 60), 60) << "has not begun to live yet";
    EXPECT_TRUE(tells(kSafe));  // the last state comes after the news of the death
    lasts(kSafe, 0, 60);
    EXPECT_EQ(lasts(kSafe, NF_ALIVE, 5), 5);
    EXPECT_TRUE(tells(kSafe, 0)) << "the news of the next death is on its way";
    EXPECT_LT(lasts(kSafe, 0, 600), 11) << "nor lies dead without a word";

    host.has_died(kAna);
    int hits = 0;
    for (; tells(kSafe); ++hits) {
        host.hit(kAna, 14, 6);
        for (int i = 0; i < 10; ++i) turn();
    }
    EXPECT_LT(hits, 40) << "a rifle kills whoever has two plates with 15";
    EXPECT_EQ(host.last_attacker(kAna), 6);
    host.renumber(6, 8);
    EXPECT_EQ(host.last_attacker(kAna), 8) << "who has come back under another number";
}

// What finds no room in the backpack comes back to the ground a moment later.
TEST_F(EnduranceTest, WhoTakesUpWhatSeveralDeadHadIsBelieved) {
    found = {.pills = 10, .medkits = 2, .plates = 4};
    const Kits::Remedies full = found;
    for (int deaths = 0; deaths < 6; ++deaths) {
        found.pills += 10, found.medkits += 2, found.plates += 5;
        lasts(kSafe, NF_ALIVE, 0.3);
        found = full;
        lasts(kSafe, NF_ALIVE, 0.3);
    }
    for (int i = 0; i < 30; ++i) host.hit(kAna, 14, 6);  // about half of what the player can bear with that
    EXPECT_EQ(lasts(kSafe, NF_ALIVE, 60), 60);
    for (int i = 0; i < 90; ++i) host.hit(kAna, 14, 6);
    EXPECT_LT(lasts(kSafe, NF_ALIVE, 60), 6) << "nobody bears more for having found it";
}

// With a syringe the player gets up again, however hard the hits were.
TEST_F(EnduranceTest, WhoIsPickedUpOrComesBackIsBelieved) {
    found.syringes = 1;
    for (int i = 0; i < 20; ++i) host.hit(kAna, 100, 6);
    EXPECT_EQ(lasts(kSafe, NF_ALIVE | NF_DOWN, 6), 6);
    for (int i = 0; i < 14; ++i) host.hit(kAna, 14, 6);
    EXPECT_EQ(lasts(kSafe, NF_ALIVE, 60), 60);
    for (int i = 0; i < 20; ++i) host.hit(kAna, 100, 6);
    EXPECT_LT(lasts(kSafe, NF_ALIVE | NF_DOWN, 60), 6) << "there was only one";

    // Bots went on shooting at whoever stood there, and nothing of it arrived.
    host.has_died(kAna);
    for (int i = 0; i < 50; ++i) host.hit(kAna, 30, 6);
    host.renumber(kAna, kAna + 1), host.renumber(kAna + 1, kAna);
    EXPECT_EQ(lasts(kSafe, NF_ALIVE, 60), 60);
}

}  // namespace
}  // namespace game
