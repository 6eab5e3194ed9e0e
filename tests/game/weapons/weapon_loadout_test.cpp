/*
 * Checks which guns, rounds and accessories a weapon holds while guns are switched, swapped,
 * picked up and given back. Each test arms a fresh holder, changes the loadout by direct calls or
 * key presses, and reads the held gun back through current, def and ammo. Loaded rounds belong to
 * the gun in its slot, while the reserve is shared by guns that use the same kind of ammunition,
 * so several tests follow both counts. A key press has no effect until the game is stepped.
 */
#include "game/core/settings.h"
#include "game/core/tables/weapon_data.h"
#include "weapon_test.h"

namespace game {
namespace {

TEST_F(WeaponTest, BeginsWithAPistolAndTheFirstGrenades) {
    arm();
    EXPECT_EQ(gun->current, 1);
    EXPECT_EQ(gun->def.id, "pistola");
    EXPECT_EQ(gun->ammo, 17);
    EXPECT_EQ(gun->reserve(), 85);
    for (const auto& [kind, count] : gun->grenades())
        EXPECT_EQ(count, kind == "frag" || kind == "smoke" ? 1 : 0) << kind;
}

TEST_F(WeaponTest, TheMagazineStaysWithItsGun) {
    arm("ak47");
    hold("fire");
    // Seven steps of held fire let off two rounds: 30 - 2 = 28.
    steps(7);
    let_go("fire");
    EXPECT_EQ(gun->ammo, 28);
    gun->switch_to(1);
    EXPECT_EQ(gun->ammo, 17);
    gun->swap_slots();  // the pistol stays in hand
    EXPECT_EQ(gun->current, 0);
    EXPECT_EQ(gun->def.id, "pistola");
    // Gives the last switch time to run out before the next shot.
    seconds(0.5f);
    tap("fire");
    steps(2);
    EXPECT_EQ(gun->ammo, 16);
    gun->switch_to(1);
    EXPECT_EQ(gun->ammo, 28);
    gun->switch_to(0);
    EXPECT_EQ(gun->ammo, 16);
    gun->switch_to(Weapon::KNIFE);
    EXPECT_EQ(gun->ammo, 0);
    // take_gun hands back the gun with the rounds still in it and leaves the slot empty, so the
    // second call for slot 0 returns nothing.
    EXPECT_EQ(gun->take_gun(0)->ammo, 16);
    EXPECT_EQ(gun->current, Weapon::KNIFE);
    EXPECT_EQ(gun->take_gun(1)->ammo, 28);
    EXPECT_FALSE(gun->take_gun(0));
}

TEST_F(WeaponTest, ASilencerIsHeardByItsOwner) {
    arm("ak47");
    // Fires once and looks for a player that is playing the shot sound of gun_id, so the check
    // rests on what is heard and not on a flag of the gun.
    auto shot_like = [this](std::string_view gun_id) {
        tap("fire");
        steps(1);
        const SoundPtr shot = Combat::shot_sound(gun_id);
        return std::ranges::any_of(Hearing::of_current().players(),
                                   [&](const SoundPlayer* it) { return it->sound == shot && it->playing(); });
    };
    EXPECT_TRUE(shot_like("ak47"));
    gun->slots[0]->silencer = true;
    // The silencer was set on the slot directly; equipping the slot again lets the held weapon
    // take it up.
    gun->_equip(0);
    seconds(0.2f);
    EXPECT_TRUE(shot_like("awm_ouro"));
}

TEST_F(WeaponTest, AccessoriesMoveToTheGunThatIsPickedUp) {
    arm("ak47");
    gun->slots[0]->optic = "4x";
    gun->set_mag(0, true);
    gun->ammo = 40;
    const int reserve = gun->reserve();
    // Returns the first item given back, which is the gun that was in the hand.
    auto take = [&](LootItem found) {
        found.type = "weapon";
        return gun->take_weapon(found).front();
    };
    LootItem left = take({.id = "m4a1", .rarity = 2, .reserve = 30});
    // The comparison covers the whole item: optic, larger magazine and reserve must be back at
    // their defaults, since they went over to the new gun.
    EXPECT_EQ(left, (LootItem{.type = "weapon", .id = "ak47", .ammo = 30}));
    EXPECT_EQ(gun->reserve(), reserve + 30 + 10);  // what the smaller magazine does not hold
    EXPECT_EQ(gun->current, 0);
    EXPECT_EQ(gun->optic, "4x");
    EXPECT_EQ(gun->ammo, 30);
    // The larger magazine came along, but the gun keeps the 30 rounds it was found with.
    EXPECT_EQ(gun->mag_size(), 45);
    EXPECT_FLOAT_EQ(gun->rarity_mult(), 1.1f);
    EXPECT_GT(gun->swap_timer, 0);

    // What a gun can't take stays where it was.
    left = take({.id = "shotgun", .ammo = 0});
    // The shotgun takes neither the 4x nor the larger magazine, so both leave with the m4a1.
    EXPECT_EQ(left.optic, "4x");
    EXPECT_TRUE(left.mag);
    EXPECT_EQ(gun->ammo, 6);  // an empty gun is loaded by whoever takes it up
    EXPECT_EQ(gun->optic, "");
    left = take({.id = "awm_ouro"});
    // This optic belongs to the gun itself: it can't be detached, and it doesn't pass to the next
    // gun.
    EXPECT_EQ(gun->optic, "8x");
    EXPECT_EQ(gun->detach_optic(0), "");
    EXPECT_FLOAT_EQ(gun->rarity_mult(), 1.22f);
    left = take({.id = "awm"});
    EXPECT_EQ(left.optic, "");  // built in
    EXPECT_EQ(gun->optic, "");
}

TEST_F(WeaponTest, FindsTheGunThatAnAccessoryFits) {
    arm("ak47");  // and the pistol
    // The pistol doesn't take an 8x, so the rifle is the one choice. A 1x fits both, and then the
    // gun in the hand comes first.
    EXPECT_EQ(gun->optic_slot("8x"), 0);
    EXPECT_EQ(gun->optic_slot("1x"), 0);
    gun->switch_to(1);
    EXPECT_EQ(gun->optic_slot("1x"), 1);
    EXPECT_EQ(gun->attach_optic("1x"), "");
    // The held pistol has an optic now, so the gun with a free mount is preferred.
    EXPECT_EQ(gun->optic_slot("1x"), 0);
    EXPECT_EQ(gun->attach_optic("4x"), "");
    // With false, a gun whose mount is taken doesn't count. Without it the rifle is offered, and
    // attach_optic returns the 4x that had to make room.
    EXPECT_EQ(gun->optic_slot("8x", false), -1);
    EXPECT_EQ(gun->optic_slot("8x"), 0);
    EXPECT_EQ(gun->attach_optic("8x"), "4x");
    EXPECT_EQ(gun->optic_slot("holo"), 1);
    EXPECT_EQ(gun->detach_optic(1), "1x");
    EXPECT_EQ(gun->optic, "");

    EXPECT_EQ(gun->mag_slot("fuzil"), 0);
    EXPECT_EQ(gun->mag_slot("leve"), 1);
    EXPECT_EQ(gun->mag_slot("sniper"), -1);
    EXPECT_EQ(gun->quick_slot(), 1);
    EXPECT_TRUE(gun->set_quick_mag(1, true));
    // The second call changes nothing and says so by returning false.
    EXPECT_FALSE(gun->set_quick_mag(1, true));
    EXPECT_EQ(gun->quick_slot(), 0);
    gun->give_weapon("shotgun");
    EXPECT_FALSE(gun->set_mag(0, true));
    // The shotgun takes no quick magazine and the pistol has one already, so no slot is left.
    EXPECT_EQ(gun->quick_slot(), -1);
}

TEST_F(WeaponTest, RoundsAboveASmallerMagazineGoBack) {
    arm("ak47");
    gun->set_mag(0, true);
    gun->ammo = 40;
    const int reserve = gun->reserve();
    EXPECT_TRUE(gun->set_mag(0, false));
    EXPECT_EQ(gun->ammo, 30);
    EXPECT_EQ(gun->reserve(), reserve + 10);
}

TEST_F(WeaponTest, TheLastGunOfItsKindTakesItsRoundsAlong) {
    arm("ak47");  // 150 "fuzil"
    // Both rifles use "fuzil", so the reserve stays and grows: 150 + 20 = 170. Unlike take_weapon,
    // this call leaves an empty gun empty.
    LootItem left = gun->take_into_slot("m4a1", 0, 20);
    EXPECT_EQ(gun->ammo, 0);
    EXPECT_EQ(left.reserve, 0);
    EXPECT_EQ(gun->reserve(), 170);
    left = gun->take_into_slot("mp5", 30, 10);  // shares the pistol's
    // No gun left uses "fuzil", so all 170 go with the m4a1. The mp5 adds its 10 to the pistol's
    // 85, which makes 95.
    EXPECT_EQ(left.reserve, 170);
    EXPECT_EQ(gun->reserve(), 95);
    left = gun->take_into_slot("awm", 5, 0);  // the pistol still needs them
    EXPECT_EQ(left.reserve, 0);
}

TEST_F(WeaponTest, CyclesThroughWhatIsThere) {
    arm("ak47");
    auto next = [&](int direction = 1) {
        gun->cycle(direction);
        return gun->current;
    };
    EXPECT_EQ(next(), 1);
    EXPECT_EQ(next(), Weapon::KNIFE);
    EXPECT_EQ(next(), 0);
    EXPECT_EQ(next(-1), Weapon::KNIFE);
    EXPECT_EQ(next(-1), 1);
    // Grenades are not a stop in the cycle, but it can start from them.
    gun->switch_to(Weapon::NADES);
    gun->no_knife = true;
    EXPECT_EQ(next(), 0);
    EXPECT_EQ(next(), 1);
    EXPECT_EQ(next(), 0);
}

TEST_F(WeaponTest, TheMenuShowsTheLastLongGun) {
    arm("scar");
    auto shown = [] { return GameSettings::v("menu_gun").text(); };
    EXPECT_EQ(shown(), "scar");
    for (int position : {1, Weapon::KNIFE, Weapon::NADES}) gun->switch_to(position);
    EXPECT_EQ(shown(), "scar");
    // This adds a second holder and points gun at its weapon; the setting must not follow it.
    arm("awm", true);  // a watched bot's
    EXPECT_EQ(shown(), "scar");
}

TEST_F(WeaponTest, ARestockNeverTakesAnythingAway) {
    arm("ak47");
    gun->ammo = 3;
    gun->set_reserve(200);
    gun->refill_ammo();
    EXPECT_EQ(gun->ammo, 30);
    // The magazine is filled from 3 to 30 without drawing on the reserve, and a reserve above the
    // usual 150 is not cut down.
    EXPECT_EQ(gun->reserve(), 200);
    gun->set_reserve(0);
    gun->refill_ammo();
    EXPECT_EQ(gun->reserve(), 150);
    gun->reset_loadout();
    EXPECT_EQ(gun->inv.count("ammo_fuzil"), 0);
    EXPECT_EQ(gun->def.id, "pistola");
}

}  // namespace
}  // namespace game
