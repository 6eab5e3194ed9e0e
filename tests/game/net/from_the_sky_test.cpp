// Crates from the air and air raids are the same on every machine.
#include "game/battle_royale/air_raid.h"
#include "game/battle_royale/br_mode.h"
#include "game/shared/weather.h"
#include "game/weapons/grenade.h"
#include "tests/game/net/room.h"

namespace game {
namespace {

struct FromTheSky : testing::Test {
    Room room{Matches::real};
    Machine& ana = room.join("Ana");

    FromTheSky() { room.play(1, "br"); }
    static BRMode& mode(Machine& it) { return dynamic_cast<BRMode&>(*it.game.scene()); }
    static ChestBody* crate(Machine& it) {
        const auto all = it.game.group(Group::supply_drop);
        return all.empty() ? nullptr : dynamic_cast<ChestBody*>(all.front());
    }
};

TEST_F(FromTheSky, ACrateComesDownForAllAndWhoeverIsThereOpensIt) {
    room.host().in([&] {
        mode(room.host()).freeze_bots = true;  // or Ana is shot before it comes down
        mode(room.host())._start_supply();
    });
    room.run(1);
    const auto& marks = mode(ana).royale_view()->supplies;
    ASSERT_EQ(marks.size(), 1u);
    EXPECT_EQ(marks[0].target, mode(room.host()).royale_view()->supplies[0].target);
    room.run(50);
    ChestBody *here = crate(room.host()), *there = crate(ana);
    ASSERT_TRUE(here && there);
    EXPECT_EQ(here->net_id, there->net_id);
    EXPECT_EQ(here->world_position(), there->world_position());
    EXPECT_FALSE(there->falling());

    ana.in([&] {
        Player& player = *mode(ana).player;
        player.respawn_at(there->world_position() + Vec3(1.5f, 0, 0));
    });
    room.run(0.5);
    // Nobody leaps like that.
    room.host().in([] { dynamic_cast<NetGame&>(Replication::current()).referee = {}; });
    room.run(0.2);
    ana.in([&] { Host::current().want_chest(*mode(ana).player, *there); });
    room.run(1);
    EXPECT_TRUE(here->is_open);
    EXPECT_TRUE(there->is_open);
    for (Machine* it : {&room.host(), &ana})
        it->in([&] { EXPECT_GE(WorldItems::current().near(there->world_position(), 4).size(), 7u); });
}

TEST_F(FromTheSky, TheSameBombsFallEverywhere) {
    room.host().in([&] { mode(room.host()).start_raid(); });
    std::vector<Vec3> fallen[2];
    Machine* machines[] = {&room.host(), &ana};
    for (int i = 0; i < int((AirRaid::WARNING + AirRaid::BOMBING + 2) * 10); ++i) {
        room.run(0.1);
        for (size_t m = 0; m < 2; ++m)
            for (Grenade* bomb : machines[m]->game.scene()->find_all<Grenade>())
                if (std::ranges::find(fallen[m], bomb->world_position()) == fallen[m].end())
                    fallen[m].push_back(bomb->world_position());
    }
    EXPECT_EQ(fallen[0], fallen[1]);
    EXPECT_FALSE(fallen[0].empty());
}

TEST(Season, IsThatOfTheHost) {
    Room room{Matches::real};
    Machine& ana = room.join("Ana");
    room.host().in([] { MatchOptions::current().season = "natal"; });
    ana.in([] { MatchOptions::current().season = "halloween"; });
    room.play(1, "br");
    EXPECT_EQ(ana.net->match_settings.season, "natal");
    const auto sky = [](Machine& it) { return it.in([] { return WeatherView::current().state; }); };
    EXPECT_EQ(sky(room.host()), sky(ana));
}

}  // namespace
}  // namespace game
