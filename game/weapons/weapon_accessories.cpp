// Optics and magazines on the two guns. The gun in hand is served first.
#include "game/weapons/weapon.h"

namespace game {

std::array<int, 2> Weapon::slots_from_hand() const {
    const int first = is_gun() ? current : _last_gun;
    return {first, 1 - first};
}

// Onto a gun without an optic; else, if it may, in place of another one.
int Weapon::optic_slot(std::string_view optic_id, bool allow_swap) const {
    for (bool swap : {false, true}) {
        if (swap && !allow_swap) break;
        for (int slot : slots_from_hand()) {
            const GunSlot* gun = gun_in(slot);
            if (!gun || !WeaponData::optic_fits(gun->id, optic_id) ||
                !WeaponData::get_def(gun->id).fixed_optic.empty())
                continue;
            if (swap ? gun->optic != optic_id : gun->optic.empty()) return slot;
        }
    }
    return -1;
}

std::string Weapon::attach_optic(std::string_view optic_id, int slot) {
    GunSlot* gun = gun_in(slot < 0 ? slot = optic_slot(optic_id) : slot);
    if (!gun) return {};
    _store_current();
    std::string before = std::exchange(gun->optic, std::string(optic_id));
    if (slot == current) _equip(slot);
    return before;
}

std::string Weapon::detach_optic(int slot) {
    const GunSlot* gun = gun_in(slot);
    if (!gun || gun->optic.empty() || !WeaponData::get_def(gun->id).fixed_optic.empty()) return {};
    return attach_optic("", slot);
}

int Weapon::mag_slot(std::string_view kind) const {
    for (int slot : slots_from_hand()) {
        const GunSlot* gun = gun_in(slot);
        if (gun && !gun->mag && WeaponData::mag_fits(gun->id, kind)) return slot;
    }
    return -1;
}

bool Weapon::set_mag(int slot, bool on) {
    GunSlot* gun = gun_in(slot);
    if (!gun || gun->mag == on || (on && !WeaponData::mag_ext_fits(gun->id))) return false;
    _store_current();
    gun->mag = on;
    const int size = WeaponData::mag_size(gun->id, on);
    if (gun->ammo > size) {
        inv.add(Inventory::ammo_id(gun->id), gun->ammo - size);
        gun->ammo = size;
    }
    if (slot == current) _equip(slot);
    return true;
}

int Weapon::quick_slot() const {
    for (int slot : {is_gun() ? current : 0, 0, 1}) {
        const GunSlot* gun = gun_in(slot);
        if (gun && !gun->quick && WeaponData::mag_ext_fits(gun->id)) return slot;
    }
    return -1;
}

bool Weapon::set_quick_mag(int slot, bool on) {
    GunSlot* gun = gun_in(slot);
    if (!gun || gun->quick == on || (on && !WeaponData::mag_ext_fits(gun->id))) return false;
    gun->quick = on;
    return true;
}

}  // namespace game
