// Weapons for nothing: what is picked, alive or dead, is kept for every life until another is picked.
#include <algorithm>

#include "game/match/deathmatch/tdm_mode.h"
#include "game/player/player.h"
#include "game/weapons/weapon.h"

namespace game {

// Measures no distance: outside the gun game any place will do, as long as the player lives.
bool TdmMode::near_own_base() const { return player->alive && !gun_game; }

// Earned by a streak in one life, it can be picked from the next death to the end of the life after it.
bool TdmMode::groza_available() const {
    if (!player) return false;
    // Two flags, because a groza picked while dead belongs to the coming life, and one picked
    // alive to the present one.
    return player->alive ? groza_life_ && near_own_base() : groza_ready_;
}

bool TdmMode::buy_weapon(std::string_view id) {
    Weapon& weapon = *player->weapon;
    if (weapon.has_weapon(id) || (id == "groza" && !groza_available())) return false;
    const int slot = WeaponData::get_def(id).slot;
    weapon._store_current();
    // Copied before give_weapon fills the slot, since the old gun's optic, magazine and rounds are
    // needed below.
    const std::optional<GunSlot> old = weapon.slots[size_t(slot)];
    const int spare = weapon.inv.count(Inventory::ammo_id(id));
    weapon.give_weapon(id);
    if (slot == 0) {  // accessories move over, but a sniper's optic
        // A usual optic of the new gun goes first, then the groza's "1x"; the old optic moves over
        // only if neither applies and it fits.
        if (const auto optic = WeaponData::usual_optic(id); !optic.empty())
            weapon.attach_optic(optic, slot);
        else if (id == "groza")
            weapon.attach_optic("1x", slot);
        else if (old && old->optic != "8x" && WeaponData::optic_fits(id, old->optic))
            weapon.attach_optic(old->optic, slot);
        if (old && old->mag) weapon.set_mag(slot, true);
    }
    // Stops a player from getting fresh magazines by swapping to and fro. A gun put away with 12
    // rounds comes back with 12; with 40 and a magazine of 30 it gets 30, and 10 go on top of the
    // spare rounds. The count is set to 0 on return, as the rounds are in the gun again. A gun new
    // in this life keeps what give_weapon put in.
    if (player->alive) {
        if (old) had_[old->id] = old->ammo;
        if (const auto [gun, is_new] = had_.try_emplace(std::string(id), 0); !is_new) {
            const int loaded = std::exchange(gun->second, 0);
            weapon.ammo = std::min(loaded, weapon.mag_size());
            weapon.set_reserve(spare + loaded - weapon.ammo);
        }
    }
    // Capped before saving, so the stored loadout holds the limited count.
    SavedLoadout::cap_rounds(weapon, std::string(id));
    loadout_._save_loadout(weapon);
    return true;
}

bool TdmMode::buy_grenade(std::string_view kind) {
    if (!player->weapon->add_grenade(kind)) return false;
    loadout_._save_loadout(*player->weapon, true);
    return true;
}

bool TdmMode::buy_optic(std::string_view id) {
    if (!can_buy_optic(id)) return false;
    player->weapon->attach_optic(id, accessory_slot());
    loadout_._save_loadout(*player->weapon);
    return true;
}

bool TdmMode::buy_mag() {
    if (!can_buy_mag()) return false;
    player->weapon->set_mag(accessory_slot(), true);
    loadout_._save_loadout(*player->weapon);
    return true;
}

void TdmMode::drop_item(Fighter& who, const LootItem& item, Vec3 place) {
    // Other fighters' items are ignored, so bots leave no loot by this way.
    if (&who == player) ArenaMode::drop_item(who, item, place);
}

void TdmMode::report_death(Fighter& victim, const Death& death) {
    Death it = death;
    // Works on a copy, as `death` is const. The base class still handles the death, but finds
    // nothing to drop.
    it.drops.clear();
    ArenaMode::report_death(victim, it);
}

void TdmMode::deploy_player() {
    if (!can_deploy()) return;
    auto_deploy_ = false;
    player->respawn_at(spawn_point(player->team));
    player->armor = 0;
    player->set_yaw(spawn_yaw(*player));
    player->_snap_view();
    player->give_spawn_shield();
    player->weapon->fire_hold = true;  // the click on the button fires nothing
    view_.spawned_at = match_time;
    // Moves the right to the groza from the wait into this life. The next deployment overwrites
    // it, so it lasts one life unless earned again.
    groza_life_ = std::exchange(groza_ready_, false);
    had_.clear();
    // Guns carried from the start count as had in this life, so picking one up again later brings
    // no new magazine.
    for (const std::optional<GunSlot>& gun : player->weapon->slots)
        if (gun) had_[gun->id] = 0;
    if (gun_game) ladder_._gg_equip_me(*player);
    if (player->weapon->inv.count("lanterna") == 0) player->weapon->inv.add("lanterna", 1);
    ShopScreen::current().close();
    money = FREE_MONEY;
}

}  // namespace game
