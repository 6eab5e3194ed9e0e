/*
 * Turns a carried gun into an item and back. The choice of single shots and the pause until the
 * next shot are lost on the way.
 */
#include "game/weapons/gun_slot.h"

#include "game/core/tables/weapon_data.h"

namespace game {

LootItem as_item(const GunSlot& gun) {
    // A built-in optic is not written to the item, as as_gun() takes it from the weapon's table
    // again.
    const bool built_in = !WeaponData::get_def(gun.id).fixed_optic.empty();
    return {.type = "weapon",
            .id = gun.id,
            .rarity = gun.rarity.value_or(0),
            .ammo = gun.ammo,
            .optic = built_in ? "" : gun.optic,
            .skin = gun.skin,
            .mag = gun.mag,
            .silencer = gun.silencer};
}

GunSlot as_gun(const LootItem& item) {
    const WeaponDef& def = WeaponData::get_def(item.id);
    GunSlot gun{.id = item.id,
                .ammo = item.ammo == LootItem::FULL ? def.mag : item.ammo,
                .optic = std::string(def.fixed_optic),
                .mag = item.mag && WeaponData::mag_ext_fits(item.id),
                .skin = item.skin,
                .rarity = item.rarity,
                .silencer = item.silencer};
    // A built-in optic wins; the item's own is used only if there is none and it fits.
    if (gun.optic.empty() && WeaponData::optic_fits(item.id, item.optic)) gun.optic = item.optic;
    return gun;
}

void put_down(const GunSlot& gun, std::vector<LootItem>& things) {
    things.push_back(as_item(gun));
    if (gun.quick) things.push_back({.type = "quick"});
}

}  // namespace game
