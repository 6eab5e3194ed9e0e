// Thousands of things taken, dropped and moved about: none is made, none is lost.
#include "game/hud/backpack_moves.h"
#include "game/loot/ground_items.h"
#include "game/shared/host.h"
#include "tests/game/loot/counted.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

// Moves loot at random between the ground and the spots of one player's backpack, and checks that
// the sum of it all stays the same. The fixture's host turns drops into ground items and offers
// pickups to the player's kit, and total() counts both sides. The item list and the host are made
// current before the first move, because the moves act through them.
struct MovesTest : PlayerTest {
    struct Decider : Host {
        MovesTest& test;
        explicit Decider(MovesTest& test) : test(test) {}
        void want_loot(Fighter&, WorldItem& thing) override {
            if (const LootItem left = kit::take(*test.player, thing.item))
                thing.item = left;
            else
                thing.free();
        }
        void drop_item(Fighter&, const LootItem& item, Vec3 at) override {
            test.items.spawn(test.world, at, item);
        }
    } host{*this};
    GroundItems items;

    Sum total() { return counted(*player, items, {}); }
};

TEST_F(MovesTest, NoCartridgeIsMadeOrLost) {
    Player& me = place();
    items.make_current();
    host.make_current();
    Rng rng(5);
    for (const LootItem& it : some_of_everything()) items.spawn(world, {}, it);

    const auto before = total();
    BackpackMoves moves(me);
    int done = 0;
    for (int i = 0; i < 10'000; ++i) {
        // Listed anew in each round, since the move before may have freed or added items.
        moves.ground.clear();
        for (WorldItem* it : items.near(me.feet(), BackpackMoves::REACH)) moves.ground.emplace_back(it);
        const BagSpot from = any_spot(rng, moves), to = any_spot(rng, moves);
        if (i % 7 == 0) me.weapon->_equip(rng.whole(0, 2));
        done += moves.do_drop(to, from);
        if (i % 50 == 0) steps(1);
        // Compared at 0, 500 and so on up to 9500; the check after the loop covers the last 499
        // rounds.
        if (i % 500 > 0) continue;
        ASSERT_EQ(total(), before) << i << ": from " << int(from.place) << " to " << int(to.place);
    }
    EXPECT_EQ(total(), before);
    EXPECT_GT(done, 1000);
}

}  // namespace
}  // namespace game
