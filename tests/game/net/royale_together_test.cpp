// Battle royale on three machines: cars, chests, things and signs are the same everywhere.
#include "game/shared/events.h"
#include "game/shared/host.h"
#include "game/shared/things.h"
#include "game/shared/world_items.h"
#include "tests/game/net/played.h"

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
        who.in([&] { car(who, number).use(me(who)); });
        run(0.6);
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
    EXPECT_GT(glm::distance(car(ana).world_position(), from), 3);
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

TEST_F(Royale, WhatAChestHoldsLiesOnEveryMachineUntilSomebodyTakesIt) {
    int id = 0;
    host().in([&] {
        for (const ChestBody* it : Things::current().all<ChestBody>())
            if (!id && !it->is_open && !it->falling()) id = it->net_id;
    });
    ASSERT_TRUE(id);
    ana.in([&] { me(ana).teleport_to(thing<ChestBody>(ana, id)->world_position() + Vec3(0, 0.3f, 1)); });
    run(0.6);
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
    run(0.8);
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

TEST_F(Royale, SignsCarryTheNameOfWhoGaveThem) {
    std::vector<std::string> heard;
    bia.in([&] {
        Events::current().marked.connect(mode(bia), [&](const Marker& it) {
            heard.push_back(std::string(it.kind) + " of " + std::string(it.by));
        });
    });
    ana.in([&] { Events::current().marked({{3, 1, 3}, "inimigo", "", "Rui"}); });
    run(0.5);
    EXPECT_EQ(heard, std::vector<std::string>{"inimigo of Ana"});
}

}  // namespace
}  // namespace game
