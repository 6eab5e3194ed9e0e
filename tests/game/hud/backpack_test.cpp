#include <map>

#include "game/hud/inventory_menu.h"
#include "game/shared/host.h"
#include "game/shared/match_menu.h"
#include "game/shared/mode.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

struct Ground : WorldItems, Host {
    std::vector<LootItem> dropped;
    void drop_item(Fighter&, const LootItem& item, Vec3) override { dropped.push_back(item); }
};

struct Backpack : PlayerTest {
    Ground ground;
    void fill() {
        again();
        ground.dropped.clear();
        Weapon& weapon = *player->weapon;
        weapon.give_weapon("ak47");
        weapon.give_weapon("magnum");
        weapon.attach_optic("2x", 0);
        weapon.attach_optic("1x", 1);
        weapon.set_mag(0, true);
        weapon.slots[0]->ammo = 45;
        weapon._equip(1);
        weapon.inv.clear();
        weapon.inv.add("optic_4x", 1);
        weapon.inv.add("mag_leve", 1);
        weapon.inv.add("ammo_fuzil", 70);
        while (weapon.inv.add("optic_8x", 1)) {
        }
    }
    // All that there is, wherever it is.
    std::map<std::string, int> total() const {
        std::map<std::string, int> sum;
        auto add = [&](const std::string& id, int n) {
            if (!id.empty() && n > 0) sum[id] += n;
        };
        auto gun = [&](const std::string& id, const std::string& optic, bool mag, int ammo) {
            add(id, 1), add(optic.empty() ? "" : "optic_" + optic, 1), add(Inventory::ammo_id(id), ammo);
            if (mag) add("mag_" + std::string(WeaponData::mag_kind(id)), 1);
        };
        player->weapon->_store_current();
        for (const auto& it : player->weapon->slots)
            if (it) gun(it->id, it->optic, it->mag, it->ammo);
        for (const InventorySlot& it : player->weapon->inv.slots) add(it.id, it.n);
        for (const LootItem& it : ground.dropped)
            it.type == "weapon" ? gun(it.id, it.optic, it.mag, it.ammo) : add(inv_id(it), std::max(it.n, 1));
        return sum;
    }
};

TEST_F(Backpack, NothingIsDoubledOrLostBetweenAnyTwoPlaces) {
    place();
    const BagSpot spots[] = {{BagPlace::mochila, 0}, {BagPlace::mochila, 1},    {BagPlace::mochila, 2},
                             {BagPlace::mochila, 3}, {BagPlace::mochila, -1},   {BagPlace::chao, -1},
                             {BagPlace::arma, 0},    {BagPlace::arma, 1},       {BagPlace::mira, 0},
                             {BagPlace::mira, 1},    {BagPlace::carregador, 0}, {BagPlace::carregador, 1}};
    int done = 0;
    for (bool has_ground : {true, false})
        for (BagSpot from : spots)
            for (BagSpot to : spots) {
                fill();
                ground.WorldItems::step_down();
                if (has_ground) ground.WorldItems::make_current();
                ground.Host::make_current();
                const auto before = total();
                done += BackpackMoves(*player).do_drop(to, from);
                EXPECT_EQ(total(), before) << has_ground << ": from " << int(from.place) << ' ' << from.i
                                           << " to " << int(to.place) << ' ' << to.i;
            }
    EXPECT_GT(done, 40);
}

TEST_F(Backpack, AnOpticFromTheBagChangesPlacesWithTheOneOnTheGun) {
    place();
    fill();
    BackpackMoves moves(*player);
    ASSERT_TRUE(moves.do_drop({BagPlace::arma, 0}, {BagPlace::mochila, 0}));
    EXPECT_EQ(player->weapon->slots[0]->optic, "4x");
    EXPECT_EQ(player->weapon->inv.count("optic_2x"), 1);
    EXPECT_FALSE(moves.can_drop({BagPlace::arma, 0}, {BagPlace::mochila, 1}));  // another kind of magazine
    EXPECT_FALSE(moves.can_drop({BagPlace::arma, 0}, {BagPlace::mochila, 2}));  // rounds
}

TEST_F(Backpack, AMatchThatEndsOverItLeavesThePointerFree) {
    struct Over : Mode, MatchMenu {
        bool is_open() const override { return state == State::ENDED; }
    } match;
    match.Mode::make_current();
    match.MatchMenu::make_current();
    match.state = Mode::State::PLAYING;
    InventoryMenu& menu = game.root().add<Layer>(1).add<InventoryMenu>(place());
    menu.open();
    game.run(0.05);
    EXPECT_TRUE(menu.visible());
    match.state = Mode::State::ENDED;
    game.run(0.05);
    EXPECT_FALSE(menu.visible());
    EXPECT_EQ(Input::of_current().pointer_mode(), Input::Pointer::free);
}

}  // namespace
}  // namespace game
