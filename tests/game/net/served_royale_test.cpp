// Battle royale on a server that nobody plays on: it must see the people as well as they see each other.
#include "game/shared/host.h"
#include "game/shared/things.h"
#include "game/shared/world_items.h"
#include "game/weapons/weapon.h"
#include "tests/game/net/played.h"

namespace game {
namespace {

struct ServedRoyale : Room, testing::Test {
    Machine* ana = nullptr;

    ServedRoyale() : Room(Matches::island) {
        host().in([&] {
            host().net->leave();
            host().net->serve_over(line.host(), "br", 2, 1);
        });
        ana = &join("Ana");
        run(31);
        const auto plays = [](Machine& it) {
            return it.in([] { return Mode::present() && Mode::current().state == Mode::State::PLAYING; });
        };
        for (int i = 0; i < 3000 && !(plays(host()) && plays(*ana)); ++i) run(0.1);
        EXPECT_TRUE(plays(*ana));
        host().in([] { Mode::current().freeze_bots = true; });
        ana->in([&] { me().respawn_at({0, GameMap::current().terrain_height(Vec3(0)), 0}); });
        run(1);
    }
    Player& me() { return dynamic_cast<Player&>(*ana->in(Fighter::local)); }
    NetGame& wire(Machine& it) {
        return it.in([]() -> NetGame& { return dynamic_cast<NetGame&>(Replication::current()); });
    }
    void go_to(Vec3 place) {
        ana->in([&] { me().teleport_to(place); });
        run(1);
        wire(host()).referee = {};  // nobody leaps like that
    }
    template <class T>
    T* thing(int id) {
        return ana->in([&] { return Things::current().find<T>(id); });
    }
};

TEST_F(ServedRoyale, APersonTakesThingsOpensChestsAndDrives) {
    int item = 0, chest = 0;
    host().in([&] {
        for (const WorldItem* it : Things::current().all<WorldItem>())
            if (it->item.type == "bandage") item = it->net_id;
        for (const ChestBody* it : Things::current().all<ChestBody>())
            if (!it->is_open && !it->falling()) chest = it->net_id;
    });
    ASSERT_TRUE(item && chest);
    go_to(thing<WorldItem>(item)->world_position());
    const int had = me().weapon->inv.count("bandage");
    ana->in([&] {
        if (auto* it = thing<WorldItem>(item)) Host::current().want_loot(me(), *it);
    });
    run(1);
    EXPECT_GT(me().weapon->inv.count("bandage"), had);

    go_to(thing<ChestBody>(chest)->world_position() + Vec3(0, 0.3f, 1));
    ana->in([&] { Host::current().want_chest(me(), *thing<ChestBody>(chest)); });
    run(1);
    EXPECT_TRUE(thing<ChestBody>(chest)->is_open);

    VehicleBody& car = *ana->in([&] { return wire(*ana).roll.vehicle(0); });
    go_to(car.exit_point());
    ana->in([&] { car.use(me()); });
    run(1);
    EXPECT_EQ(me().vehicle, &car);
}

// The server counts a person as gone who tells it nothing for a minute.
TEST_F(ServedRoyale, TheMatchGoesOnWhileAPersonLives) {
    run(90);
    EXPECT_EQ(ana->game.scene_name(), "br");
    EXPECT_TRUE(host().game.scene());
}

}  // namespace
}  // namespace game
