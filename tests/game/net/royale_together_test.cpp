// Battle royale on three machines: cars, chests, things and signs are the same everywhere.
#include "game/battle_royale/supply_flights.h"
#include "game/bots/bot.h"
#include "game/hud/backpack_moves.h"
#include "game/loot/kit.h"
#include "game/net/parts/fighters_messages.h"
#include "game/net/parts/fighters_part.h"
#include "game/net/parts/fights_messages.h"
#include "game/net/parts/vehicles_messages.h"
#include "game/shared/events.h"
#include "game/shared/host.h"
#include "game/shared/mode_events.h"
#include "game/shared/things.h"
#include "game/shared/world_items.h"
#include "game/vehicles/vehicle.h"
#include "game/weapons/grenade.h"
#include "tests/game/loot/counted.h"
#include "tests/game/net/played.h"
#include "tests/support/temp_folder.h"

namespace game {
namespace {

struct Royale : Played, testing::Test {
    Royale() : Played(Matches::island) {
        play(2, "br");
        for (auto& it : machines) EXPECT_EQ(me(*it).sky_state, SkyState::PLANE) << "left behind";
        for (auto& it : machines)
            it->in([&] {
                Mode::current().freeze_bots = true;
                const float x = it->address == LocalNet::FIRST ? 0 : it.get() == &ana ? 8 : 16;
                me(*it).respawn_at(Vec3(x, GameMap::current().terrain_height({x, 0, 0}), 0));
            });
        run(2);
    }
    VehicleBody& car(Machine& on, int number = 0) {
        return *on.in([&] { return wire(on).roll.vehicle(number); });
    }
    int park(std::string_view kind, Vec3 at) {  // one more, for all
        const int number = int(wire(host()).roll.vehicles.size());
        for (auto& on : machines)
            on->in([&] {
                Vehicle& made = Vehicle::spawn(mode(*on), kind, at, 0);
                made.net_id = number;
                wire(*on).roll.vehicles.emplace_back(&made);
            });
        return number;
    }
    Vec3 plain_in_the_sky() {  // on which nothing stands in the way
        const Vec3 place(0, 60, 0);
        for (auto& on : machines)
            on->in([&] {
                StaticBody& plain = mode(*on).add<StaticBody>();
                plain.add_shape(box_shape({600, 1, 600}));
                plain.set_position(place - Vec3(0, 0.5f, 0));
            });
        return place;
    }
    template <class T>
    T* thing(Machine& on, int id) {
        return on.in([&] { return Things::current().find<T>(id); });
    }
    void enter(Machine& who, int number) {
        who.in([&] {
            me(who).teleport_to(car(who, number).exit_point());
            return true;
        });
        run(0.6);
        wire(host()).referee = {};  // nobody leaps like that
        who.in([&] { car(who, number).use(me(who)); });
        run(0.6);
        for (int i = 0; i < 20 && !me(who).vehicle; ++i) run(0.1);  // the line may lose a word
    }
};

TEST_F(Royale, ACarIsDrivenByOneAndSeenByAll) {
    run(1);
    ASSERT_GT(wire(host()).roll.vehicles.size(), 0u);
    enter(ana, 0);
    ASSERT_EQ(me(ana).vehicle, &car(ana));
    for (auto& on : machines) {
        EXPECT_EQ(car(*on).net_owner, ana.net->my_id());
        EXPECT_EQ(seen(*on, ana).vehicle, &car(*on));
    }
    bia.in([&] { car(bia).use(me(bia)); });  // it is taken
    run(0.5);
    EXPECT_FALSE(me(bia).vehicle);

    const Vec3 from = car(ana).world_position();
    ana.in([] { Input::of_current().press("move_forward"); });
    run(3);
    ana.in([] { Input::of_current().release("move_forward"); });
    EXPECT_GT(glm::distance(car(ana).world_position(), from), 1);  // something may stand before it
    run(4);
    for (auto& on : machines)
        EXPECT_LT(glm::distance(car(*on).world_position(), car(ana).world_position()), 0.5f);

    ana.in([&] { me(ana).exit_vehicle(true); });
    run(0.6);
    for (auto& on : machines) EXPECT_FALSE(car(*on).driver);
    enter(bia, 0);
    for (auto& on : machines) EXPECT_EQ(car(*on).net_owner, bia.net->my_id());

    // Whoever drives when the host dies drives on.
    Machine& next = host().net->next_host_name() == "Ana" ? ana : bia;
    kill(host());
    run(19);
    ASSERT_TRUE(next.net->is_host());
    for (Machine* on : {&ana, &bia}) {
        EXPECT_EQ(me(bia).vehicle, &car(bia));
        EXPECT_EQ(car(*on).net_owner, bia.net->my_id());
        EXPECT_EQ(car(*on).driver, &seen(*on, bia));
        EXPECT_LT(glm::distance(car(*on).world_position(), car(bia).world_position()), 0.5f);
    }
}

TEST_F(Royale, ADriverKnowsHowDamagedTheCarIs) {
    run(1);
    enter(ana, 0);
    const float whole = car(ana).health;
    host().in([&] { car(host()).take_damage(200, car(host()).world_position(), nullptr, {}); });
    run(1);
    for (auto& on : machines) EXPECT_EQ(car(*on).health, whole - 200) << on->net->my_name;
}

// A driver who gets out while nobody hears of it stands beside it on all screens, and stays there.
TEST_F(Royale, WhoGetsOutWhileTheLineIsDownIsOut) {
    for (const bool falls : {false, true}) {
        run(1);
        enter(ana, 0);
        ASSERT_EQ(me(ana).vehicle, &car(ana));
        line.silence(ana.address);
        run(Net::SILENCE + 2);
        EXPECT_TRUE(ana.net->reconnecting());
        ana.in([&] { me(ana).exit_vehicle(false); });
        run(1);
        if (falls) line.cut(ana.net->my_id());
        line.silence(ana.address, false);
        run(6);
        EXPECT_FALSE(ana.net->reconnecting());
        for (auto& on : machines) {
            EXPECT_FALSE(car(*on).driver) << on->net->my_name << falls;
            EXPECT_FALSE(seen(*on, ana).vehicle) << on->net->my_name << falls;
        }
    }
}

// The car has gone on with her, and the host sees it leap.
TEST_F(Royale, WhoDrivesOnWhileHerLineIsDownIsBelieved) {
    const int number = park("carro", plain_in_the_sky());
    run(1);
    enter(ana, number);
    ASSERT_EQ(me(ana).vehicle, &car(ana, number));
    line.silence(ana.address);
    run(Net::SILENCE + 2);
    line.cut(ana.net->my_id());
    const Vec3 from = car(host(), number).world_position();
    ana.in([&] { car(ana, number).set_world({Mat3(1), from + Vec3(0, 2, -100)}); });
    run(1);
    line.silence(ana.address, false);
    for (int i = 0; i < 60 && car(host(), number).net_owner != ana.net->my_id(); ++i) run(0.1);
    run(1);
    EXPECT_GT(glm::distance(car(host(), number).world_position(), from), 80);
    EXPECT_TRUE(host().in([&] { return wire(host()).referee.has_arrived(Referee::VEHICLES - number); }));
}

// The host lets it roll to a stop, and others see that and may take it.
TEST_F(Royale, TheCarOfWhoeverIsAwayIsInOnePlace) {
    const int number = park("carro", plain_in_the_sky());
    run(1);
    enter(ana, number);
    ana.in([&] { car(ana, number).set_velocity({0, 0, -12}); });
    run(0.5);
    line.silence(ana.address);
    run(12);
    EXPECT_FALSE(car(bia, number).driver);
    EXPECT_LT(glm::distance(car(bia, number).world_position(), car(host(), number).world_position()), 0.5f);
    enter(bia, number);
    EXPECT_EQ(me(bia).vehicle, &car(bia, number));
    line.silence(ana.address, false);
    run(8);
    for (auto& on : machines) {
        EXPECT_EQ(car(*on, number).driver, &seen(*on, bia)) << on->net->my_name;
        EXPECT_FALSE(seen(*on, ana).vehicle) << on->net->my_name;
    }
}

// The player runs on meanwhile: the place where it fell is far from where the host sees the player.
TEST_F(Royale, NothingThatIsDroppedOnABadLineIsLost) {
    run(1);
    line.silence(ana.address);
    run(1);
    const auto lies = [&](Machine& on) {
        return on.in([] { return Things::current().all<WorldItem>().size(); });
    };
    const size_t before = lies(host());
    ana.in([&] {
        Host::current().drop_item(me(ana), {.type = "armor", .n = 1, .largado = true}, me(ana).feet());
        me(ana).teleport_to(me(ana).feet() + Vec3(0, 0, 9));
    });
    run(0.5);
    line.silence(ana.address, false);
    run(2);
    for (auto& on : machines) EXPECT_EQ(lies(*on), before + 1) << on->net->my_name;
}

// A gun that she has just dropped, or let go while nobody heard her, is there once: on the ground.
TEST_F(Royale, NobodyHasTwiceWhatWasDroppedBeforeTheGameWasClosed) {
    TempFolder folder;
    const auto turns = [&](int count) {  // hers alone, whose files are kept
        engine::Machine::set_development_run(false);
        for (int i = 0; i < count; ++i) ana.game.turn(kStep);
        engine::Machine::set_development_run(true);
    };
    const auto drop = [&] {
        ana.in([&] {
            me(ana).weapon->slots[0].reset();
            kit::drop(me(ana), {.type = "weapon", .id = "awm"});
        });
    };
    const auto lie = [&](Machine& on) {
        return on.in([] {
            return std::ranges::count_if(Things::current().all<WorldItem>(),
                                         [](const WorldItem* it) { return it->item.id == "awm"; });
        });
    };
    const auto give = [&] {
        host().in(
            [&] { ModeEvents::current().loot_given(seen(host(), ana), {.type = "weapon", .id = "awm"}); });
        run(1);
        turns(200);
    };
    const auto before = lie(host());
    give();
    line.cut(ana.net->my_id());
    run(0.1);
    ASSERT_TRUE(ana.net->reconnecting());
    drop();
    run(4);
    EXPECT_EQ(lie(host()), before + 1);

    give();
    drop();
    turns(3);
    run(0.5);
    kill(ana);
    run(1);
    Machine& again = add("");
    again.in([&] { EXPECT_EQ(again.net->rejoin_saved(), 0); });
    const auto plays = [] { return Mode::present() && Mode::current().state == Mode::State::PLAYING; };
    for (int i = 0; i < 600 && !again.in(plays); ++i) run(0.1);
    ASSERT_TRUE(again.in(plays));
    EXPECT_EQ(lie(host()), before + 2);
    EXPECT_FALSE(me(again).weapon->slots[0]);
}

TEST_F(Royale, AGunThatIsShotEmptyComesBackFromTheGroundEmpty) {
    const LootItem launcher{.type = "weapon", .id = "rpg"};
    host().in([&] { ModeEvents::current().loot_given(seen(host(), ana), launcher); });
    run(1);
    ana.in([&] {
        Weapon& weapon = *me(ana).weapon;
        ASSERT_TRUE(weapon.has_weapon("rpg"));
        EXPECT_GT(std::exchange(weapon.ammo, 0), 0);
        BackpackMoves(me(ana)).do_drop({BagPlace::chao}, {BagPlace::arma, weapon.current});
        EXPECT_FALSE(weapon.has_weapon("rpg"));
    });
    run(2);
    ana.in([&] {
        const auto things = Things::current().all<WorldItem>();
        const auto mine = std::ranges::find(things, "rpg", [](const WorldItem* it) { return it->item.id; });
        ASSERT_NE(mine, things.end());
        Host::current().want_loot(me(ana), **mine);
    });
    run(2);
    EXPECT_TRUE(me(ana).weapon->has_weapon("rpg"));
    EXPECT_EQ(me(ana).weapon->ammo, 0);
}

// Nobody who comes back is kept out because too much lies about.
TEST_F(Royale, ATableOfThingsMayHaveAnyLength) {
    constexpr size_t kMany = WorldData::MOST_LOOT + 300;
    run(1);
    kill(bia);
    line.cut(ana.net->my_id());
    run(0.1);
    host().in([&] {
        for (size_t i = 0; i < kMany; ++i)
            Host::current().drop_item(me(host()), {.type = "frag", .n = 1, .largado = true},
                                      me(host()).feet());
    });
    run(6);
    ASSERT_FALSE(ana.net->reconnecting());
    const auto lying = [&](Machine& on) {
        return on.in([] { return Things::current().all<WorldItem>().size(); });
    };
    EXPECT_GT(lying(host()), kMany);
    EXPECT_EQ(lying(ana), lying(host()));
}

// The last host had told her of a thing, and the next one has not heard of it.
TEST_F(Royale, ANumberThatIsGivenTwiceMeansTheSameThingEverywhere) {
    run(1);
    const auto first = [&](Machine& on) {
        return on.in([] { return Things::current().all<WorldItem>().front(); });
    };
    const int id = first(host())->net_id;
    ASSERT_EQ(first(ana)->net_id, id);
    first(ana)->item = {.type = "frag", .n = 7};
    line.cut(ana.net->my_id());
    run(4);
    EXPECT_EQ(thing<WorldItem>(ana, id)->item, thing<WorldItem>(host(), id)->item);
}

// The host knows how much it still stands, and its driver dies on the machine that plays the driver.
TEST_F(Royale, ACarIsHitAndBlownUpForAll) {
    run(1);
    enter(bia, 0);
    ASSERT_EQ(me(bia).vehicle, &car(bia));
    stand(ana, car(ana).world()(Vec3(0, 0.3f, -9)));
    const auto shoot_bonnet = [&] {
        ana.in([&] {
            const Vec3 eye = *me(ana).get_head_point(), bonnet = car(ana).world()(Vec3(0, 0.8f, -2));
            Combat::fire({.shooter = me(ana), .eye = eye, .directions = {normalise(bonnet - eye)}},
                         damage_of(WeaponData::get_def("ak47")));
        });
        run(0.5);
    };
    const float before = car(host()).health;
    shoot_bonnet();
    EXPECT_LT(car(host()).health, before);
    EXPECT_GT(car(host()).health, before - 50) << "counted twice";
    car(host()).health = 1;
    shoot_bonnet();
    run(1);
    EXPECT_FALSE(me(bia).alive);
    for (auto& on : machines) {
        EXPECT_FALSE(car(*on).alive);
        EXPECT_FALSE(car(*on).driver);
        EXPECT_EQ(seen(*on, ana).kills, 1);
    }
}

// Whoever throws it, and whoever has driven the car last.
TEST_F(Royale, AnExplosionTearsEveryCarApartAlike) {
    const Vec3 plain = plain_in_the_sky();
    find(ana, "rpg");
    host().in([&] {
        for (const char* it : {"frag", "frag", "frag"})
            ModeEvents::current().loot_given(seen(host(), ana), {.type = it, .n = 1});
        ModeEvents::current().loot_given(seen(host(), ana), {.type = "ammo", .id = "foguete", .n = 3});
    });
    run(1);
    int cars = 0;
    for (const bool rocket : {false, true}) {
        std::vector<int> losses;
        for (Machine* by : {&host(), &ana})
            for (Machine* owner : {&host(), &ana}) {
                const Vec3 place = plain + Vec3(30.0f * float(cars++), 0.5f, 0);
                const int number = park("buggy", place);
                for (auto& on : machines)
                    on->in([&] { car(*on, number).set_net_owner(owner->net->my_id()); });
                by->in([&] { me(*by).teleport_to(place + Vec3(0, 0, 6)), me(*by).health = 1000; });
                run(1.5);
                wire(host()).referee = {};
                run(0.3);
                const float whole = car(host(), number).health;
                by->in([&] {
                    const Vec3 from = me(*by).eye_point() - Vec3(0, 0, 1);
                    if (rocket)
                        Grenade::rocket(me(*by), from,
                                        normalise(car(*by, number).world()({0, 0.8f, 0}) - from));
                    else
                        Grenade::throw_from(me(*by), "frag", from, {0, 0, -3}, 2);
                });
                run(2.5);
                const auto& shown = dynamic_cast<const Bot&>(seen(bia, *by));
                EXPECT_TRUE(!rocket || shown.last_shot_time > shown.time - 3) << "no sound, no flash";
                losses.push_back(int(whole - car(host(), number).health));
                EXPECT_GT(losses.back(), 100) << rocket << by->net->my_name << owner->net->my_name;
                EXPECT_NEAR(losses.back(), losses.front(), 20)
                    << rocket << by->net->my_name << owner->net->my_name;
            }
    }
}

TEST_F(Royale, TheRiderOfAJetSkiIsShotByWhoeverSeesHer) {
    const int number = park("jetski", plain_in_the_sky());
    enter(bia, number);
    ASSERT_EQ(me(bia).vehicle, &car(bia, number));
    for (Machine* by : {&ana, &host()}) {
        const float aside = by == &ana ? 0 : 2;  // or one shoots the other
        stand(*by, car(*by, number).world()(Vec3(aside, 0.3f, -9)));
        const float before = me(bia).health;
        by->in([&] {
            const Vec3 eye = *me(*by).get_head_point(), chest = *seen(*by, bia).get_aim_point();
            Combat::fire({.shooter = me(*by), .eye = eye, .directions = {normalise(chest - eye)}},
                         damage_of(WeaponData::get_def("ak47")));
        });
        run(0.6);
        EXPECT_LT(me(bia).health, before) << by->net->my_name;
    }
    EXPECT_EQ(wire(host()).referee.refused.size(), 0u);
}

// Each sees the car and her a little later than her own machine does, and a fast car is metres on by then.
TEST_F(Royale, WhoStandsOnAnothersCarRidesAlongOnAllMachines) {
    const Vec3 place = plain_in_the_sky();
    const int number = park("carro", place);
    enter(ana, number);
    ASSERT_EQ(me(ana).vehicle, &car(ana, number));
    bia.in([&] { me(bia).teleport_to(car(bia, number).world()(Vec3(0, 1.2f, -1.9f))); });
    run(1);
    const auto stands = [&](Machine& on) {
        return car(on, number).world().inverse()(seen(on, bia).world_position());
    };
    const Vec3 before = stands(bia);
    ana.in([] { Input::of_current().press("move_forward"); });
    run(4);
    EXPECT_GT(car(ana, number).forward_speed(), 15) << "nothing holds it back";
    EXPECT_TRUE(me(bia).alive);
    for (auto& on : machines) EXPECT_LT(glm::distance(stands(*on), before), 0.5f) << on->net->my_name;

    bia.in([] { Input::of_current().press("jump"), Input::of_current().release("jump"); });
    constexpr float kGains = 3;  // [m] at most on her in the air; left behind she would be at 15
    float highest = 0;
    for (int i = 0; i < 20; ++i) {
        run(0.05);
        for (auto& on : machines)
            EXPECT_LT(flat_distance(stands(*on), before), kGains) << on->net->my_name << i;
        highest = std::max(highest, stands(ana).y - before.y);
    }
    EXPECT_GT(highest, 0.7f);
}

// As on a rope under which a car is parked.
TEST_F(Royale, WhoIsHighAboveTheCarBelowIsStillSeen) {
    const int number = park("carro", {0, GameMap::current().terrain_height({}) + 0.5f, 30});
    run(2);
    const auto stand_at = [&](float high) {
        bia.in([&] { me(bia).teleport_to(car(bia, number).world()(Vec3(0, high, -1.9f))); });
    };
    stand_at(1.2f);
    run(1);
    ASSERT_EQ(me(bia).floor(), &car(bia, number));
    stand_at(18);
    run(0.4);
    EXPECT_GT(seen(host(), bia).world_position().y, car(host(), number).world_position().y + 12);
}

TEST_F(Royale, NobodyShootsWithAGunThatTheHostNeverGave) {
    const Vec3 here = me(host()).feet();
    stand(ana, here + Vec3(0, 0, 6));
    ana.in([&] { me(ana).weapon->give_weapon("awm"); });
    run(5);  // until the rifle before is forgotten
    const auto hurts = [&] {
        const float before = host().in([&] { return me(host()).health = 100; });
        shoot(ana, host(), "awm");
        run(1);
        return me(host()).health < before;
    };
    EXPECT_FALSE(hurts());
    find(ana, "awm");
    EXPECT_TRUE(hurts());
}

TEST_F(Royale, ACarKillsWhomItRunsOverAndNobodyElse) {
    const Vec3 place = plain_in_the_sky();
    const int number = park("carro", place);
    stand(host(), place + Vec3(100, 0, 0));
    stand(bia, place + Vec3(0, 0, -25));
    enter(ana, number);
    ASSERT_EQ(me(ana).vehicle, &car(ana, number));
    wire(host()).referee = {};

    ana.in([] { Input::of_current().press("move_forward"); });
    for (int i = 0; i < 80 && me(bia).alive; ++i) run(0.1);
    run(1);
    EXPECT_FALSE(me(bia).alive);
    EXPECT_EQ(seen(host(), ana).kills, 1);
    EXPECT_EQ(wire(host()).referee.refused.size(), 0u);

    // Now it says that it is beside the host, and runs over the host's player too.
    Damage blow;
    blow.name = car(ana, number).display_name();
    car(ana, number).net_owner = kHost;  // or it would tell the truth as well
    for (int i = 0; i < 20; ++i) {
        ana.in([&] {
            Messenger& line = Messenger::of_current();
            const Vec3 there = me(host()).feet() + Vec3(-3, 0, 0.2f * float(i));
            line.send(VehState{uint8_t(i), number, {Mat3(1), there}});
            line.send(HitPerson{9999, ana.net->my_id(), SentDamage(blow, Zone::peito), there}, kHost);
        });
        run(0.05);
    }
    run(0.5);
    EXPECT_TRUE(me(host()).alive);
}

// Each machine moves one of the two cars, and sees the other come on until it hears of the crash.
TEST_F(Royale, TwoWhoDriveAtEachOtherLoseWhatAWallCosts) {
    const Vec3 plain = plain_in_the_sky();
    const int number[] = {park("carro", plain + Vec3(0, 0, 12)), park("carro", plain - Vec3(0, 0, 12))};
    Machine* drivers[] = {&ana, &bia};
    for (int i : {0, 1}) enter(*drivers[i], number[i]);
    for (const float speed : {14.0f, 20.0f}) {
        float before[2];
        for (int i : {0, 1}) {
            before[i] = car(host(), number[i]).health;
            drivers[i]->in([&] {
                car(*drivers[i], number[i])
                    .set_world({from_yaw(i ? kPi : 0), plain + Vec3(0, 0.5f, i ? -6 : 6)});
                car(*drivers[i], number[i]).snap();
            });
        }
        run(0.5);
        for (int step = 1; step <= 4; ++step) {  // more at once would be a crash
            for (int i : {0, 1})
                drivers[i]->in([&] {
                    car(*drivers[i], number[i]).set_velocity({0, 0, speed * float(step * (i ? 1 : -1)) / 4});
                });
            run(kStep * 1.5);
        }
        run(4);
        for (int i : {0, 1}) {
            const float lost = before[i] - car(host(), number[i]).health, wall = (speed - 5) * 20;
            EXPECT_GT(lost, wall / 2) << speed;
            EXPECT_LT(lost, wall * 1.1f) << speed;
            EXPECT_TRUE(me(*drivers[i]).alive);
        }
    }
}

// Only the machine that moves the car can get it out of the way.
TEST_F(Royale, ACrateFromTheAirBuriesNobodysCar) {
    run(1);
    const Vec3 place(0, GameMap::current().terrain_height({}), 0);
    const int number = park("carro", place + Vec3(0, 0.5f, 0));
    for (auto& on : machines) on->in([&] { car(*on, number).set_net_owner(ana.net->my_id()); });
    run(1);
    for (auto& on : machines)
        on->in([&] {
            ChestRecord crate = SupplyFlights::crate_for(place + Vec3(0.3f, 0, 0));
            crate.pos.y = place.y + 12, crate.ground_y = place.y;
            WorldItems::current().spawn_chest(mode(*on), crate);
        });
    run(8);
    for (auto& on : machines)
        EXPECT_GT(flat_distance(car(*on, number).world_position(), place), 1) << on->net->my_name;
}

// All bots would stand for as long as it takes to find them.
TEST_F(Royale, TheNextHostKnowsTheWaysOfBots) {
    const Machine& next = ana.net->follows_host() ? ana : bia;
    EXPECT_NE(ana.net->follows_host(), bia.net->follows_host());
    run(20);
    for (auto& on : machines)
        EXPECT_EQ(mode(*on).navigation.mesh() != nullptr, on.get() == &next || on->net->is_host());
}

// The machine of one of the two is the next host.
TEST_F(Royale, WhatIsDroppedWhileTheHostIsLostLiesThereAfterwards) {
    const auto guns = [&](Machine& on) {
        return on.in([] {
            return std::ranges::count_if(Things::current().all<WorldItem>(),
                                         [](const WorldItem* it) { return it->item.id == "awm"; });
        });
    };
    for (Machine* it : {&ana, &bia}) find(*it, "awm");
    const auto before = guns(ana);
    kill(host());
    run(7);
    for (Machine* it : {&ana, &bia})
        it->in([&] {
            me(*it).weapon->slots[0].reset();
            kit::drop(me(*it), {.type = "weapon", .id = "awm"});
        });
    run(40);
    EXPECT_NE(ana.net->is_host(), bia.net->is_host());
    for (Machine* it : {&ana, &bia}) EXPECT_EQ(guns(*it), before + 2) << it->net->my_name;
}

TEST_F(Royale, ACrashBendsTheSheetAlikeOnAllMachines) {
    run(1);
    enter(bia, 0);
    const MeshPtr body = make_mesh(sphere_surface(2, 32, 16));
    for (auto& on : machines)
        on->in([&] { dynamic_cast<Vehicle&>(car(*on)).model->add<MeshObject>(body).name = "body"; });
    const auto sheet = [&](Machine& on) {
        return dynamic_cast<Vehicle&>(car(on)).model->find<MeshObject>("body")->mesh()->surfaces[0].positions;
    };
    auto& hers = dynamic_cast<Vehicle&>(car(bia));
    for (const float speed : {18.0f, 0.0f}) {
        bia.in([&] { hers.set_velocity(speed * -hers.world().basis[2]); });
        run(0.05);
    }
    run(1);
    EXPECT_NE(sheet(bia), body->surfaces[0].positions);
    for (auto& on : machines)
        for (size_t i = 0; i < sheet(bia).size(); ++i)
            ASSERT_LT(glm::distance(sheet(*on)[i], sheet(bia)[i]), 0.001f) << on->net->my_name;
}

TEST_F(Royale, WhatAChestHoldsLiesOnEveryMachineUntilSomebodyTakesIt) {
    int id = 0;
    host().in([&] {
        for (const ChestBody* it : Things::current().all<ChestBody>())
            if (!id && !it->is_open && !it->falling()) id = it->net_id;
    });
    ASSERT_TRUE(id);
    ana.in([&] { me(ana).teleport_to(before(*thing<ChestBody>(ana, id))); });
    run(0.6);
    wire(host()).referee = {};  // nobody leaps like that
    const auto things = [&](Machine& on) {
        std::vector<int> ids;
        on.in([&] {
            for (const WorldItem* it : Things::current().all<WorldItem>()) ids.push_back(it->net_id);
        });
        return ids;
    };
    const std::vector<int> before = things(host());
    EXPECT_EQ(things(ana), before);
    ana.in([&] { Host::current().want_chest(me(ana), *thing<ChestBody>(ana, id)); });
    run(2);  // the line may lose it once or twice
    const std::vector<int> after = things(host());
    EXPECT_GT(after.size(), before.size());
    for (auto& on : machines) {
        EXPECT_TRUE(thing<ChestBody>(*on, id)->is_open);
        EXPECT_EQ(things(*on), after);
    }
    ana.in([&] { Host::current().want_loot(me(ana), *thing<WorldItem>(ana, after.back())); });
    run(0.8);
    for (auto& on : machines) EXPECT_FALSE(thing<WorldItem>(*on, after.back()));
}

// What the game kept a moment ago says that the player lives.
TEST_F(Royale, WhoClosesTheGameInAFallComesBackDead) {
    const auto fell = [&](Machine& who) {
        return host().in([&] {
            return std::ranges::count(wire(host()).all_that_stands(who.net->my_id()).away, who.net->my_id());
        });
    };
    EXPECT_EQ(fell(ana), 0);
    ana.in([&] { me(ana).take_damage(9999, me(ana).feet() + kUp, nullptr, {}); });
    run(1);
    EXPECT_EQ(fell(ana), 1);
    EXPECT_EQ(fell(bia), 0);
}

// Bots fight on, but nobody has to wait for them.
TEST_F(Royale, AnotherMatchMayBeginOnceTheOthersAreOut) {
    EXPECT_FALSE(host().net->can_rematch());
    for (Machine* it : {&ana, &bia}) {
        EXPECT_FALSE(host().net->can_rematch());
        it->in([&] { me(*it).take_damage(9999, me(*it).feet() + kUp, nullptr, {}); });
        run(1);
    }
    EXPECT_EQ(mode(host()).state, Mode::State::PLAYING);
    EXPECT_TRUE(host().net->can_rematch());
}

TEST_F(Royale, NoCartridgeOfAClientIsMadeOrLost) {
    const Vec3 place = ana.in([&] { return me(ana).feet(); });
    host().in([&] {
        for (const LootItem& it : some_of_everything()) Host::current().drop_item(me(host()), it, place);
    });
    run(2);
    const auto total = [&](Machine& ground) {  // what lies there, as that machine has it
        const WorldItems& things = ground.in([]() -> const WorldItems& { return WorldItems::current(); });
        return ana.in([&] { return counted(me(ana), things, place); });
    };
    const Sum before = total(host());
    Rng rng(5);
    BackpackMoves moves(me(ana));
    int done = 0;
    for (int i = 1; i <= 10'000; ++i) {
        ana.in([&] {
            moves.look_around();
            if (i % 7 == 0) me(ana).weapon->_equip(rng.whole(0, 2));
            const BagSpot from = any_spot(rng, moves), to = any_spot(rng, moves);
            done += moves.do_drop(to, from);
        });
        if (i % 8 == 0) run(kStep);
        if (i % 2500 > 0) continue;
        run(2);  // until all is told
        ASSERT_EQ(total(host()), before) << i;
        ASSERT_EQ(total(ana), before) << i;
    }
    EXPECT_GT(done, 1000);
}

// Nobody is told how many live once the match is over.
TEST_F(Royale, AllKnowThatOneIsLeftInTheEnd) {
    const auto die = [&](Machine& on, auto&& who) {
        on.in([&] {
            who.take_damage(9999, who.world_position(), nullptr, damage_of(WeaponData::get_def("ak47")));
        });
    };
    run(5);  // until nothing protects them
    for (const Ref<Fighter>& one : host().in([]() -> Mode& { return Mode::current(); }).combatants)
        if (dynamic_cast<BotSoldier*>(one.get()) && !dynamic_cast<BotSoldier&>(*one).puppet)
            die(host(), *one);
    run(1);
    die(bia, me(bia));
    run(1);
    die(ana, me(ana));
    while (mode(bia).state == Mode::State::PLAYING) {  // the last clock she hears is from before that death
        RoyaleClock late;
        late.match_time = mode(bia).match_time, late.alive_count = 2;
        bia.in([&] { ModeEvents::current().royale_clock(late); });
        run(kStep * 1.5);
    }
    run(1);
    for (auto& on : machines) {
        EXPECT_EQ(mode(*on).state, Mode::State::ENDED) << on->net->my_name;
        EXPECT_EQ(mode(*on).royale_view()->alive_count, 1) << on->net->my_name;
    }
}

TEST_F(Royale, SignsCarryTheNameOfWhoGaveThem) {
    std::vector<std::string> heard;
    bia.in([&] {
        Events::current().marked.connect(mode(bia), [&](const Marker& it) {
            heard.push_back(std::string(it.kind) + " \"" + std::string(it.label) + "\" of " +
                            std::string(it.by));
        });
    });
    for (const char* label : {"Rui", "COMPRE NA LOJA"})
        ana.in([&] { Events::current().marked({{3, 1, 3}, "inimigo", label, "Rui"}); });
    run(0.5);
    EXPECT_EQ(heard, (std::vector<std::string>{"inimigo \"Rui\" of Ana", "inimigo \"\" of Ana"}));
}

// All read of what somebody died.
TEST_F(Royale, NobodyWritesTextsOfTheirOwnIntoTheNews) {
    std::vector<std::string> read;
    host().in([&] {
        ModeEvents::current().killed.connect(*host().net,
                                             [&](const Kill& it) { read.emplace_back(it.weapon); });
    });
    ana.in([&] { Messenger::of_current().send(DeathReport{0, false, "COMPRE NA LOJA", {}, false}); });
    bia.in([&] { Messenger::of_current().send(DeathReport{0, false, "Queda", {}, false}); });
    run(1);
    EXPECT_EQ(std::set(read.begin(), read.end()), (std::set<std::string>{"", "Queda"}));
}

// Her hits count where the host sees her, so the others see her there too, also from afar, whatever number her states have.
TEST_F(Royale, NobodyIsSeenByTheHostAlone) {
    std::map<float, int> seen;  // by height
    bia.in([&] {
        Messenger::of_current().on<HumanState>(*bia.net,
                                               [&](const HumanState& it, int) { ++seen[it.pos.y]; });
    });
    wire(ana).pause_net();
    const int not_her_turn = FightersPart::FAR_EVERY + 1 - bia.net->my_id() % FightersPart::FAR_EVERY;
    for (const float there : {55.0f, 2 * FightersPart::NEAR})
        for (int i = 0; i < 40; ++i) {
            const HumanState state{uint8_t(not_her_turn), {0, there, 0}, 0, 0, NF_ALIVE};
            ana.in([&] { Messenger::of_current().send(state, kHost); });
            run(0.05);
        }
    run(0.5);
    EXPECT_GT(seen[55], 24);  // some are lost, or overtaken
    EXPECT_GT(seen[2 * FightersPart::NEAR], 1);
    EXPECT_LT(seen[2 * FightersPart::NEAR], 10);
}

// Where bots wanted to jump only their host knew. They come down all the same, and not in a heap.
TEST(PlaneWithoutHost, BotsJumpAll) {
    Room room(Matches::island);
    Machine& ana = room.join("Ana");
    room.play(8, "br");
    room.kill(room.host());
    const auto bots = [&] {
        std::vector<const Fighter*> all;
        for (const Ref<Fighter>& one : Mode::current().combatants)
            if (const auto* bot = dynamic_cast<const BotSoldier*>(one.get()); bot && !bot->puppet)
                all.push_back(bot);
        return all;
    };
    for (int i = 0; i < 90; ++i) {
        ana.in([] { Mode::current().freeze_bots = true; });
        room.run(1);
    }
    ASSERT_TRUE(ana.net->is_host());
    ana.in([&] {
        const std::vector<const Fighter*> down = bots();
        ASSERT_EQ(down.size(), 8u);
        std::set<std::pair<int, int>> places;  // [m]
        for (const Fighter* one : down) {
            EXPECT_TRUE(one->alive && !one->is_skydiving()) << one->display_name;
            places.insert({int(one->world_position().x), int(one->world_position().z)});
        }
        EXPECT_GT(places.size(), 3u);  // no heap
    });
}

// The others began without her, and the planes have gone.
TEST(SlowMachine, DropsInOnceItsMapStands) {
    Room room(Matches::island);
    Machine& ana = room.join("Ana");
    room.start(2, "br");
    const auto until_playing = [&](Machine& it) {
        for (int turns = 0; turns < 4000; ++turns) {
            if (it.in([] { return Mode::current().state == Mode::State::PLAYING; })) return true;
            room.run(0.1);
        }
        return false;
    };
    ana.dead = true;
    ASSERT_TRUE(until_playing(room.host()));
    room.host().in([] {
        Mode::current().freeze_bots = true;
        // Far from the bear.
        Fighter::local()->respawn_at({0, GameMap::current().terrain_height(Vec3(0)), 0});
    });
    room.run(70);
    ana.dead = false;
    ASSERT_TRUE(until_playing(ana));
    room.run(2);
    const Fighter& her = *ana.in(Fighter::local);
    EXPECT_TRUE(her.alive && her.is_skydiving());
    room.run(60);
    EXPECT_TRUE(her.alive && !her.is_skydiving())
        << int(her.sky_state) << " at " << her.world_position().y << ", " << her.velocity.y;
    EXPECT_EQ(room.host().in([] { return Mode::current().royale_view()->alive_count; }), 4);
}

}  // namespace
}  // namespace game
