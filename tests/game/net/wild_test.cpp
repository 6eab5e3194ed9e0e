// A bear and a football on two machines: both show them where the host has them.
#include "game/battle_royale/ball.h"
#include "game/battle_royale/br_mode.h"
#include "game/loot/chest.h"
#include "game/vehicles/vehicle.h"
#include "game/weapons/combat.h"
#include "game/weapons/weapon.h"
#include "game/wildlife/bear.h"
#include "tests/game/net/room.h"

namespace game {
namespace {

// Puts one bear and one ball at known places on a flat map and lets two machines, the host and
// Ana, play on it. Each test moves something on one machine and then compares the bear or ball on
// both. The host decides where they are and Ana's machine shows it, so time must run between an
// act and its check. The coordinates in the tests follow from the lair at (20, 20) and the ball at
// (-20, -20).
struct WildIsland : FlatMap {
    Sequence build(MapBuilder& b) override {
        found.bear_lairs = {{20, 0, 20}};
        found.balls = {{-20, 0.6f, -20}};
        return FlatMap::build(b);
    }
};

struct WildTest : testing::Test {
    Room room{Matches::real};
    Machine& ana = room.join("Ana");

    // The map maker has to be replaced on both machines before play() starts the match, or they
    // would not build this island. The players then stand ten metres apart, and the bots that are
    // no puppets go to (-35, 35), about 57 m from the lair.
    WildTest() {
        for (Machine* it : {&room.host(), &ana})
            it->in([] {
                Makers::current().map = [](std::string_view) { return std::make_unique<WildIsland>(); };
            });
        room.play(1, "br");
        for (Machine* it : {&room.host(), &ana})
            it->in([&] {
                Mode::current().freeze_bots = true;
                mode(*it).player->respawn_at({it == &ana ? -5.0f : 5.0f, 0.1f, -30});
                for (const Ref<Fighter>& one : mode(*it).combatants)  // or a bot would open the bear's chest
                    if (auto* bot = dynamic_cast<BotSoldier*>(one.get()); bot && !bot->puppet)
                        bot->respawn_at({-35, 0.1f, 35});
            });
        room.run(1);
    }
    static BRMode& mode(Machine& it) { return dynamic_cast<BRMode&>(*it.game.scene()); }
    static Bear& bear(Machine& it) {
        // at(0) throws when the machine has no bear, so a missing one shows as a failure at once.
        // The list is read inside in(), as each machine has its own.
        return it.in([]() -> Bear& { return *Bear::all().at(0); });
    }
    static Ball& ball(Machine& it) {
        return it.in([]() -> Ball& { return *Ball::all().at(0); });
    }
    // Sets the position directly instead of pressing keys: 4 seconds make 240 even steps, the last
    // of which lands on the goal. The room runs after each one, so the host sees her under way.
    void walk(Machine& who, Vec3 to, float seconds) {  // in a straight line
        Player& player = *mode(who).player;
        const Vec3 from = player.feet();
        for (int i = 1; i <= int(seconds * 60); ++i) {
            who.in([&] { player.set_position(lerp(from, to, float(i) / (seconds * 60))); });
            room.run(kStep * 1.5);
        }
    }
};

TEST_F(WildTest, WhoeverIsStruckHasSeenTheBearAndMayKillIt) {
    // This ends 8 m short of the lair on both axes, about 11 m from it; from there the bear has to
    // come to her.
    walk(ana, {12, 0.1f, 12}, 8);
    float nearest = 100;
    const Player& player = *mode(ana).player;
    while (player.health == player.max_health && nearest > 0) {
        // Measured before the room runs on, so at the end it holds the distance just before the
        // step in which she was struck.
        nearest = flat_distance(bear(ana).world_position(), player.feet());
        room.run(kStep * 1.5);
        ASSERT_LT(ana.game.time(), 300);
    }
    EXPECT_TRUE(bear(ana).awake);
    EXPECT_LT(nearest, 3.5f) << "it stood before her on her own screen";
    EXPECT_LT(glm::distance(bear(ana).world_position(), bear(room.host()).world_position()), 1.5f);

    const Damage sniper = damage_of(WeaponData::get_def("barrett"));
    room.find(ana, "barrett");
    // Nobody leaps as walk() does.
    room.host().in([] { dynamic_cast<NetGame&>(Replication::current()).referee = {}; });
    room.run(0.4);
    for (int i = 0; i < 12 && bear(ana).alive; ++i) {
        ana.in([&] {
            // Her health is restored before each shot, or the bear could end the test first.
            // Twelve shots of 90 deal 1080 at most.
            mode(ana).player->health = 100;
            // She strikes the bear of her own machine; that the host's bear dies too is what the
            // checks below are for.
            bear(ana).take_damage(90, *bear(ana).get_aim_point(), mode(ana).player, sniper);
        });
        room.run(0.3);
    }
    room.run(1);
    for (Machine* it : {&room.host(), &ana}) {
        EXPECT_FALSE(bear(*it).alive);
        it->in([&] {
            const Vec3 lies = bear(*it).world_position();
            const auto& closed = Chest::closed();
            EXPECT_TRUE(std::ranges::any_of(closed, [&](const Chest* chest) {
                return glm::distance(chest->world_position(), lies) < 3;
            }));
        });
        const auto& feed = mode(*it).kill_feed;
        EXPECT_TRUE(std::ranges::any_of(
            feed, [](const KillFeedEntry& line) { return line.message == "Ana abateu o URSO da caverna!"; }));
    }
}

TEST_F(WildTest, WhoeverRunsIntoTheBallMovesItForAll) {
    room.run(3);
    const Vec3 before = ball(ana).world_position();
    EXPECT_LT(glm::distance(before, ball(room.host()).world_position()), 0.02f);
    // Her line from (-5, -30) crosses x = -20 at about z = -20.3, so it leads right through the
    // ball.
    walk(ana, {-22, 0.1f, -19}, 4);
    room.run(2);
    EXPECT_GT(glm::distance(before, ball(ana).world_position()), 2);
    // The ball gets time to come to rest, as a rolling one may lag behind on her screen by more
    // than the 0.1 m allowed.
    room.run(8);
    EXPECT_LT(glm::distance(ball(ana).world_position(), ball(room.host()).world_position()), 0.1f);
}

TEST_F(WildTest, WhoeverShootsTheBallMovesItForAll) {
    room.run(3);
    const Vec3 before = ball(ana).world_position();
    walk(ana, {-20, 0.1f, -26}, 4);
    // The line loses packets, and shots are told once.
    for (int shot = 0; shot < 20 && ball(room.host()).world_position().z - before.z < 2; ++shot) {
        const Vec3 there = ball(ana).world_position();
        ana.in([&] {
            Player& player = *mode(ana).player;
            const Vec3 eye = *player.get_head_point();
            Combat::fire({player, eye, {normalise(there - eye)}, eye},
                         damage_of(WeaponData::get_def("ak47")));
        });
        // Checked before the room runs again: firing must not move her ball, which waits for word
        // from the host.
        EXPECT_EQ(there, ball(ana).world_position()) << "hers only shows it";
        room.run(2);
    }
    EXPECT_GT(ball(room.host()).world_position().z - before.z, 2);
    EXPECT_GT(ball(ana).world_position().z - before.z, 2);
}

TEST_F(WildTest, ACarDrivesItAheadForAll) {
    room.run(3);
    const Vec3 before = ball(ana).world_position();
    room.host().in([&] {
        // The car exists because of the host alone and starts 7 m from the ball, facing it along
        // falling z; the check then looks at the ball on Ana's machine.
        Vehicle& car = Vehicle::spawn(mode(room.host()), "carro", {-20, 0, -13}, 0);  // past the chests
        car.set_driver(mode(room.host()).player);
        car.throttle = 1;
    });
    room.run(4);
    EXPECT_LT(ball(ana).world_position().z, before.z - 3);
}

}  // namespace
}  // namespace game
