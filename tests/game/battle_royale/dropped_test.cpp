// Where things come to lie that somebody lets go of or leaves at death, and what is under a crate from the air.
#include "game/battle_royale/br_mode.h"
#include "game/core/loot_names.h"
#include "game/loot/chest.h"
#include "game/loot/kit.h"
#include "game/loot/reach.h"
#include "game/shared/hud_calls.h"
#include "game/vehicles/vehicle.h"
#include "game/worldkit/door.h"
#include "tests/game/match/match_test.h"

namespace game {
namespace {

// Matches on bare ground with one wall, where what lies about is cleared away first, so that a
// test can count the things it causes itself.
struct Dropped : MatchTest<BRMode> {
    struct Walls : FlatMap {
        Sequence build(MapBuilder& b) override {
            // The top of the ground is at -0.5 + 0.5 = 0, so heights in the tests are heights
            // above it. The wall fills x from 20.4 to 20.6 and z from -5 to 5.
            b.box({0, -0.5f, 0}, {80, 1, 80}, MapBuilder::GRASS);
            b.box({20.5f, 1.5f, 0}, {0.2f, 3, 10}, MapBuilder::GRASS);
            co_return;
        }
    };
    Dropped() {
        Makers::current().map = [](std::string_view) { return std::make_unique<Walls>(); };
        MatchOptions::current().bot_count = 3;
    }
    // Call it after changing MatchOptions, since it starts the match. The four fighters are set 10
    // m apart at x = -30, -20, -10 and 0, out of each other's way. Loot and chests are then freed,
    // and one step runs before the test gets the match.
    BRMode& land() {
        BRMode& match = start();
        match.freeze_bots = true;
        for (size_t i = 0; i < match.combatants.size(); ++i)
            fighter(i).respawn_at(Vec3(10 * float(i) - 30, 0.1f, -20));
        game.run(0.2);
        for (WorldItem* it : Things::current().all<WorldItem>()) it->free();
        for (ChestBody* it : Things::current().all<ChestBody>()) it->free();
        game.run(kStep);
        return match;
    }
    static std::vector<WorldItem*> things() { return Things::current().all<WorldItem>(); }
    // The cast is to a reference, so it throws if something other than a Vehicle is made.
    Vehicle& park(Vec3 at) { return dynamic_cast<Vehicle&>(Vehicle::spawn(*mode, "carro", at, 0, Color{})); }
};

TEST_F(Dropped, WhatSomebodyLeavesInTheSkyLiesBelow) {
    BRMode& match = land();
    // From 60 m up, anything left at the height of the body would fail the check below.
    fighter(1).set_position({0, 60, 0});
    kill(fighter(1), match.player);
    EXPECT_GT(things().size(), 1u);
    for (const WorldItem* it : things()) EXPECT_LT(it->world_position().y, 0.1f) << it->item.type;
}

TEST_F(Dropped, WhoHadALauncherLeavesNoMoreRocketsThanItsCrateHeld) {
    BRMode& match = land();
    WorldItems::current().spawn(match, fighter(1).world_position(), {.type = "weapon", .id = "rpg"});
    // The frozen bot gets a second to take the launcher at its feet; without it in hand the death
    // would prove nothing.
    game.run(1);
    ASSERT_EQ(dynamic_cast<BotSoldier&>(fighter(1)).weapon_id, "rpg") << "bots fight for what crates hold";
    kill(fighter(1), match.player);
    const auto all = things();
    const auto rockets = std::ranges::find(all, "foguete", [](const WorldItem* it) { return it->item.id; });
    ASSERT_NE(rockets, all.end());
    // The count is that of the whole stack, not the number of things on the ground.
    EXPECT_EQ(inv_count((*rockets)->item), 4);
}

TEST_F(Dropped, WhatTheDeadLeaveOnARoofStaysThere) {
    BRMode& match = land();
    StaticBody& house = match.add<StaticBody>();
    house.add_shape(box_shape({6, 5, 6}));
    house.set_position({0, 2.5f, 0});
    // The roof reaches to 3 in x and z and its top is at 2.5 + 2.5 = 5. He stands 0.2 m from two
    // edges, so things spread around him without regard to the roof would land beyond it.
    fighter(1).respawn_at({2.8f, 5.01f, 2.8f});
    const std::vector<LootItem> all(12, {.type = "armor"});
    for (const LootItem& it : all)
        Host::current().want_loot(fighter(1),
                                  *WorldItems::current().spawn(match, fighter(1).world_position(), it));
    game.run(kStep);
    // The death is reported directly with a list of drops, the same twelve that he was given just
    // before.
    Host::current().report_death(fighter(1), {.weapon = {}, .drops = all});
    EXPECT_GE(things().size(), 12u);
    for (const WorldItem* it : things()) EXPECT_NEAR(it->world_position().y, 5, 0.1f);
}

TEST_F(Dropped, WhatIsDroppedAtAWallCanBeTakenAgain) {
    Player& me = *land().player;
    me.respawn_at({20, 0.01f, 0});
    // Yaws from 0 to 6.0 in steps of 0.5 make 13 drops, some of them towards the wall, which is
    // 0.4 m away.
    for (float yaw = 0; yaw < 2 * kPi; yaw += 0.5f) {
        me.set_yaw(yaw);
        game.run(kStep);
        kit::drop(me, {.type = "armor"});
    }
    EXPECT_EQ(things().size(), 13u);
    for (const WorldItem* it : things()) EXPECT_TRUE(can_touch(me, *it)) << it->world_position().x;
    // Now he is on the other side of the wall, still near the things but with the wall in between.
    me.set_position({20.9f, 0, 0});
    game.run(1);
    EXPECT_EQ(nearest_interactable(me), nullptr) << "nobody reaches through it";
}

TEST_F(Dropped, NothingStaysInTheAirWhereACarWas) {
    BRMode& match = land();
    Player& me = *match.player;
    me.respawn_at({0, 0.01f, 0});
    Vehicle& car = park({1.5f, 0.2f, -0.6f});
    // One thing is dropped beside the car and one from its seat, so both the car's body in front
    // and the raised seat could leave something hanging in the air.
    kit::drop(me, {.type = "armor"});
    car.use(me);
    game.run(0.5);
    ASSERT_TRUE(me.vehicle);
    kit::drop(me, {.type = "armor"});
    ASSERT_EQ(things().size(), 2u);
    for (const WorldItem* it : things()) EXPECT_LT(it->world_position().y, 0.1f);
}

// With the key that also opens the car's door.
TEST_F(Dropped, WhoGetsOutTakesNothingWithTheSameKey) {
    BRMode& match = land();
    Player& me = *match.player;
    Vehicle& car = park({0, 0.1f, 0});
    me.respawn_at(car.exit_point());
    car.use(me);
    game.run(1);
    ASSERT_TRUE(me.vehicle);
    // The gun lies where the player will step out, so the press that opens the door has it within
    // reach a moment later. Only a second press may take it.
    WorldItems::current().spawn(match, car.exit_point(), {.type = "weapon", .id = "ak47"});
    press("interact");
    game.run(0.3);
    EXPECT_FALSE(me.vehicle);
    EXPECT_FALSE(me.weapon->has_weapon("ak47"));
    game.run(1);
    press("interact");
    EXPECT_TRUE(me.weapon->has_weapon("ak47"));
}

// Somebody who flees has no time for a gun that lies before the door.
TEST_F(Dropped, TheKeyServesTheDoorInTheCrosshairBeforeAThingThatAddsNothing) {
    BRMode& match = land();
    Player& me = *match.player;
    Weapon& weapon = *me.weapon;
    weapon.take_weapon({.type = "weapon", .id = "ak47"});
    // 220 is the limit that the text of one case names, so further rounds add nothing.
    weapon.inv.set_count("ammo_fuzil", 220);
    me.respawn_at({0.7f, 0.01f, 1.2f});
    me.set_yaw(0);
    // The door is in front of a level look and the thing lies on the floor before it. Pitch 0 thus
    // meets the door and -1.2, about 69 degrees down, the thing.
    Door& door = match.add(Door::make({0.5f, 0.36f, 0.24f}));
    auto& text = HudCalls::current().interact_text;
    struct Case {
        LootItem thing;
        float pitch;
        std::string_view offered;
    };
    const LootItem gun{.type = "weapon", .id = "m4a1"}, rounds{.type = "ammo", .id = "fuzil", .n = 40},
        token{.type = "revida"};
    // A gun that could only be swapped and rounds over the limit give way to the door at a level
    // look, and are served when looked at. The token adds something, so it goes before the door
    // even at a level look.
    for (const Case& it : {Case{gun, 0, "[F] Abrir porta"},
                           {gun, -1.2f, "[F] Trocar"},
                           {rounds, 0, "[F] Abrir porta"},
                           {rounds, -1.2f, "(limite: 220)"},
                           {token, 0, "[F] Pegar"}}) {
        SCOPED_TRACE(it.thing.type + " " + std::to_string(it.pitch));
        // The Ref is tested before the free below, because the key press may have taken the thing
        // by then.
        const Ref<WorldItem> lies = WorldItems::current().spawn(match, {0.7f, 0, 0.7f}, it.thing);
        me.head().set_rotation({it.pitch, 0, 0});
        game.run(0.3);
        EXPECT_NE(text.find(it.offered), std::string::npos) << text;
        press("interact");
        EXPECT_EQ(door.is_open, it.offered == "[F] Abrir porta");
        // The door is shut again and all things are removed, also a gun put down in a swap, so
        // that the next case starts alike.
        door.close();
        game.run(0.5);
        if (lies) lies->free();
        for (WorldItem* left : things()) left->free();
        game.run(0.1);
    }
}

TEST_F(Dropped, NobodyIsOfferedAnythingOnceTheMatchIsOver) {
    BRMode& match = land();
    WorldItems::current().spawn(match, match.player->feet(), {.type = "weapon", .id = "ak47"});
    game.run(0.2);
    EXPECT_NE(HudCalls::current().interact_text, "");
    // With all three bots dead the player is the last one alive, which ends the match. The gun
    // still lies at the feet, so an empty text is due to the end.
    for (size_t i = 1; i <= 3; ++i) kill(fighter(i), match.player);
    game.run(1);
    ASSERT_EQ(match.state, Mode::State::ENDED);
    EXPECT_EQ(HudCalls::current().interact_text, "");
}

TEST_F(Dropped, ACrateFromTheAirPressesNoCarIntoTheGround) {
    BRMode& match = land();
    // Once with an empty car and once with the player at the wheel, at two places 10 m apart so
    // that the first car and crate are not in the way.
    for (const bool driven : {false, true}) {
        Vehicle& car = park({driven ? 10.0f : 0.0f, 0.1f, 20});
        if (driven) {
            match.player->respawn_at({10, 0.01f, 17.3f});
            car.set_driver(nullptr);
            match.player->enter_vehicle(car);
        }
        game.run(0.5);
        // The crate starts 12 m above the car and a little off its centre, which would tip the car
        // as well as press it down.
        Chest::place(match, {.pos = car.position() + Vec3(0.3f, 12, 0.5f), .kind = "drop", .ground_y = 0});
        game.run(6);
        EXPECT_GT(car.position().y, -0.1f);
        EXPECT_LT(car.position().y, 0.5f);
        // The car's up axis may lean by about 11 degrees, as the cosine of that is 0.98.
        EXPECT_GT(car.world().basis[1].y, 0.98f);
    }
}

// Also beside a wall, where one side has no room.
TEST_F(Dropped, ACrateFromTheAirPressesNobodyIntoTheGround) {
    BRMode& match = land();
    // At 19.4 the face of the wall is 1 m from the middle of the crate, so there is hardly room on
    // that side.
    for (const float x : {0.0f, 19.4f})
        for (int i = 0; i < 25; ++i) {
            // The 25 rounds form a grid of 5 by 5 from -0.8 to 0.8 m: i = 7 gives x = 0.4 * (2 -
            // 2) = 0 and z = 0.4 * (1 - 2) = -0.4. The bot gets the mirrored place, so both are
            // under the crate at once.
            const Vec3 crate(x, 0, 0), aside(0.4f * float(i % 5 - 2), 0.01f, 0.4f * float(i / 5 - 2));
            match.player->respawn_at(crate + aside);
            fighter(1).respawn_at(crate - aside + Vec3(0.1f, 0.02f, 0));
            ChestBody& drop = Chest::place(match, {.pos = crate + 7.0f * kUp, .kind = "drop", .ground_y = 0});
            game.run(2);
            for (const size_t who : {0, 1}) {
                const Vec3 at = fighter(who).world_position() - crate;
                EXPECT_NEAR(at.y, 0, 0.05f) << who << " at " << aside.x << ' ' << aside.z;
                // Being outside along one axis is enough to be beside the square crate.
                EXPECT_GT(std::max(std::abs(at.x), std::abs(at.z)), SupplyDrop::SIZE.x / 2);
            }
            drop.free();
            game.run(0.1);
        }
}

TEST_F(Dropped, WhoComesBackHasOnlyWhatIsGivenThen) {
    // This has to come before land(), which starts the match.
    MatchOptions::current().resurgence = true;
    land();
    auto& bot = dynamic_cast<BotSoldier&>(fighter(1));
    bot.set_weapon("ak47");
    // Each value differs from what is expected after the return, so one that survives the death
    // shows up.
    bot.rarity = 4, bot.bandages = 5, bot.damage_factor = 3;
    kill(bot, mode->player);
    game.run(Returns::RES_WAIT + 1);
    ASSERT_TRUE(bot.alive);
    EXPECT_EQ(bot.weapon_id, "pistola");
    EXPECT_EQ(bot.bandages, 0);
    EXPECT_EQ(bot.rarity, 0);
    EXPECT_EQ(bot.damage_factor, bot.base_damage_mult);
}

}  // namespace
}  // namespace game
