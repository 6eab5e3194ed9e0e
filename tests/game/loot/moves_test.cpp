// Thousands of things taken, dropped and moved about: none is made, none is lost.
#include <map>

#include "game/core/loot_names.h"
#include "game/hud/backpack_moves.h"
#include "game/loot/ground_items.h"
#include "game/loot/kit.h"
#include "game/shared/host.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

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

    std::map<std::string, int> total() {
        std::map<std::string, int> sum;
        std::vector<LootItem> all = kit::all_of(*player);
        for (Object* it : game.group(Group::loot))
            if (!it->freed()) all.push_back(dynamic_cast<WorldItem&>(*it).item);
        if (player->has_revida) ++sum["revida"];
        for (const LootItem& it : all) {
            if (it.type != "weapon") {
                sum[inv_id(it).empty() ? it.type : inv_id(it)] += inv_count(it);
                continue;
            }
            const WeaponDef& gun = WeaponData::get_def(it.id);
            const int full = it.ammo == LootItem::FULL ? gun.mag : it.ammo;
            ++sum[it.id];
            sum[Inventory::ammo_id(it.id)] += full + it.reserve;
            if (!it.optic.empty() && gun.fixed_optic.empty()) ++sum["optic_" + it.optic];
            if (it.mag) ++sum["mag_" + std::string(WeaponData::mag_kind(it.id))];
        }
        std::erase_if(sum, [](const auto& it) { return it.second == 0; });
        return sum;
    }
};

TEST_F(MovesTest, NoCartridgeIsMadeOrLost) {
    Player& me = place();
    items.make_current();
    host.make_current();
    Rng rng(5);
    for (const char* gun : {"ak47", "awm", "awm_ouro", "shotgun", "mp5", "rpg", "magnum", "groza"})
        items.spawn(world, {},
                    {.type = "weapon",
                     .id = gun,
                     .reserve = 30,
                     .optic = WeaponData::optic_fits(gun, "1x") ? "1x" : "",
                     .mag = gun[0] == 'm'});
    for (const ItemInfo& it : Inventory::ITEMS)
        for (int i = 0; i < 5; ++i) items.spawn(world, {}, from_inv(it.id, it.stack));
    for (const char* type : {"mochila", "mochila", "mochila_militar", "revida", "revida"})
        items.spawn(world, {}, {.type = type});

    const auto before = total();
    BackpackMoves moves(me);
    auto spot = [&] {
        const auto place = BagPlace(rng.whole(1, 5));
        return BagSpot{place, place == BagPlace::mochila ? rng.whole(-1, 19)
                              : place == BagPlace::chao  ? rng.whole(-1, int(moves.ground.size()))
                                                         : rng.whole(0, 1)};
    };
    int done = 0;
    for (int i = 0; i < 10'000; ++i) {
        moves.ground.clear();
        for (WorldItem* it : items.near(me.feet(), BackpackMoves::REACH)) moves.ground.emplace_back(it);
        const BagSpot from = spot(), to = spot();
        if (i % 7 == 0) me.weapon->_equip(rng.whole(0, 2));
        done += moves.do_drop(to, from);
        if (i % 50 == 0) steps(1);
        if (i % 500 > 0) continue;
        ASSERT_EQ(total(), before) << i << ": from " << int(from.place) << " to " << int(to.place);
    }
    EXPECT_EQ(total(), before);
    EXPECT_GT(done, 1000);
}

}  // namespace
}  // namespace game
