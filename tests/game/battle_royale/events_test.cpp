// What the match itself sends, in whole matches on a small flat map.
#include "game/battle_royale/air_raid.h"
#include "game/battle_royale/br_mode.h"
#include "game/loot/chest.h"
#include "tests/game/match/match_test.h"

namespace game {
namespace {

// The fixture records what ModeEvents sends, so the tests can compare the times and numbers of
// planes and raids with the phases of the circle.
struct EventsTest : MatchTest<BRMode> {
    std::vector<SupplyFlight> flights;
    std::vector<float> raids;  // [s] of the match

    // The options are set before start(). The listeners are connected after the first 5 s, so
    // flights and raids list what comes later. Both fighters are then put on the ground 10 m
    // apart, and the bot is frozen.
    void begin(bool resurgence = false) {
        MatchOptions::current().bot_count = 1;
        MatchOptions::current().resurgence = resurgence;
        start();
        mode->freeze_bots = true;
        game.run(5);  // both planes are gone
        mode->player->respawn_at({5, 0.1f, 5});
        dynamic_cast<BotSoldier&>(fighter(1)).respawn_at({-5, 0.1f, 5});
        ModeEvents& events = ModeEvents::current();
        events.supply_started.connect(
            *mode, [this](const SupplyFlight& it) { flights.push_back(it); }, 1);
        events.raid_started.connect(
            *mode, [this](const Raid&) { raids.push_back(mode->match_time); }, 1);
    }
    const RoyaleView& view() { return *mode->royale_view(); }
    std::vector<SupplyDrop*> crates() {
        std::vector<SupplyDrop*> all;
        for (Object* it : game.group(Group::supply_drop)) all.push_back(dynamic_cast<SupplyDrop*>(it));
        return all;
    }
    // The phase is looked at once per second, so a caller may be up to a second late. The limit of
    // 1000 s keeps a match that is already over from looping forever.
    void until_phase(int phase) {
        for (int i = 0; i < 1000 && view().phase < phase; ++i) game.run(1);
        ASSERT_EQ(view().phase, phase) << mode->ended_by << " has won after " << mode->match_time;
    }
};

TEST_F(EventsTest, CratesComeWithTheSecondAndThirdCircleAndRaidsWithTheSecond) {
    begin();
    until_phase(1);
    EXPECT_TRUE(raids.empty());
    const float marked = mode->match_time;
    game.run(0.1);
    ASSERT_EQ(flights.size(), 1u);
    ASSERT_EQ(view().supplies.size(), 1u) << "the maps show where it will come down";
    EXPECT_FALSE(view().supplies[0].opened);

    game.run(10);
    ASSERT_EQ(crates().size(), 1u);
    SupplyDrop& crate = *crates()[0];
    EXPECT_TRUE(crate.falling());
    // In spite of its name this gives crates that can still be opened: null while the crate falls,
    // the crate once it has landed, null again after open().
    EXPECT_EQ(mode->open_supply_near(crate.world_position()), nullptr);
    game.run(45);
    EXPECT_FALSE(crate.falling());
    EXPECT_LT(flat_distance(crate.world_position(), flights[0].target), 0.01f);
    EXPECT_NEAR(crate.world_position().y, 0, 0.01f);
    EXPECT_EQ(mode->open_supply_near(Vec3(0)), &crate);

    crate.open();
    EXPECT_EQ(mode->open_supply_near(Vec3(0)), nullptr);
    std::map<std::string, int> spilled;
    for (const WorldItem* it : WorldItems::current().near(crate.world_position(), 4))
        ++spilled[it->item.type];
    for (const char* type : {"weapon", "vant", "revida", "seringa"}) EXPECT_GE(spilled[type], 1) << type;

    ASSERT_EQ(raids.size(), 1u);
    // The raid follows the phase change by a delay; marked may be up to a second late, hence the
    // limits of 19 and 51.
    EXPECT_GE(raids[0] - marked, 19);
    EXPECT_LE(raids[0] - marked, 51);
    until_phase(2);
    game.run(20);
    EXPECT_EQ(flights.size(), 2u);
    // The next phase brings a second plane but no further raid.
    EXPECT_EQ(raids.size(), 1u);
}

TEST_F(EventsTest, OneSupplyPlaneWaitsForTheOther) {
    begin();
    until_phase(1);
    game.run(0.1);
    // Phase 1 has just sent a plane, so this request has to wait: after 5 s there is still one
    // flight, after 10 s there are two.
    mode->_start_supply();
    game.run(5);
    EXPECT_EQ(flights.size(), 1u);
    game.run(5);
    EXPECT_EQ(flights.size(), 2u);
}

TEST_F(EventsTest, ARaidIsOnTheMapUntilItsLastBomb) {
    begin();
    until_phase(0);
    mode->start_raid();
    game.run(0.1);
    EXPECT_GT(view().raid.r, 0);
    // With the 0.1 s from before, this ends just after warning and bombing are over.
    game.run(AirRaid::WARNING + AirRaid::BOMBING);
    EXPECT_EQ(view().raid.r, 0);
}

TEST_F(EventsTest, InResurgenceAThirdOfTheOpenChestsIsFullAgain) {
    begin(true);
    until_phase(0);
    while (Chest::closed().size() > 8) Chest::closed().back()->free(), game.run(kStep);
    // The list is kept, as opened chests drop out of Chest::closed().
    const std::vector<Chest*> chests = Chest::closed();
    ASSERT_EQ(chests.size(), 8u);
    for (Chest* it : chests) it->open();
    game.run(145);
    EXPECT_TRUE(Chest::closed().empty());
    game.run(10);
    // A third of 8 is 2.67, which is rounded down to 2. Between 145 s and 155 s the chests fill
    // again.
    EXPECT_EQ(Chest::closed().size(), 2u);
}

}  // namespace
}  // namespace game
