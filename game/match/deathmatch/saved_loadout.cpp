#include "game/match/deathmatch/saved_loadout.h"

#include <algorithm>

#include "game/weapons/weapon.h"

namespace game {

void SavedLoadout::_save_loadout(const Weapon& weapon, bool new_grenades) {
    for (size_t i = 0; i < guns_.size(); ++i) {
        const auto& gun = weapon.slots[i];
        if (gun && gun->id == "groza") continue;  // earned for one life
        guns_[i].reset();
        if (gun) guns_[i] = Gun{gun->id, gun->optic, gun->mag, gun->quick};
    }
    if (new_grenades || !saved_) grenades_ = weapon.grenades();
    saved_ = true;
}

void SavedLoadout::_restore_loadout(Weapon& weapon) const {
    if (!saved_) return;
    for (int slot : {1, 0}) {  // the primary ends in hand
        const auto& gun = guns_[size_t(slot)];
        if (!gun) continue;
        weapon.give_weapon(gun->id);
        if (gun->id != "pistola") cap_rounds(weapon, gun->id);
        if (!gun->optic.empty() && gun->optic != WeaponData::get_def(gun->id).fixed_optic)
            weapon.attach_optic(gun->optic, slot);
        if (gun->mag) weapon.set_mag(slot, true);
        if (gun->quick) weapon.set_quick_mag(slot, true);
    }
    weapon.set_grenades(grenades_);
}

void SavedLoadout::cap_rounds(Weapon& weapon, const std::string& id) {
    const std::string rounds = Inventory::ammo_id(id);
    weapon.inv.set_count(rounds, std::min(weapon.inv.count(rounds), 2 * WeaponData::get_def(id).mag));
}

}  // namespace game
