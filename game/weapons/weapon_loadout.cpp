// What is carried, and what of it is in hand.
#include <algorithm>

#include "game/core/career/battle_pass.h"
#include "game/core/loot_names.h"
#include "game/core/settings.h"
#include "game/core/sound/sfx.h"
#include "game/weapons/combat.h"
#include "game/weapons/weapon.h"

namespace game {

const GunSlot* Weapon::gun_in(int slot) const {
    return (slot == 0 || slot == 1) && slots[size_t(slot)] ? &*slots[size_t(slot)] : nullptr;
}
GunSlot* Weapon::gun_in(int slot) { return const_cast<GunSlot*>(std::as_const(*this).gun_in(slot)); }

// --- putting something in hand -----------------------------------------------------------------------------

void Weapon::_store_current() {
    if (GunSlot* gun = is_gun() ? gun_in(current) : nullptr) gun->ammo = ammo, gun->pause = fire_cooldown;
}

void Weapon::_equip(int position) {
    if (_cook_on && position != NADES) {  // its pin is out: it has to go
        _cook_on = false;
        throw_grenade(grenade_kind, _cook_power);
    }
    current = position;
    after_throw_.reset();
    reload_due_ = false;
    scope_zoom = SCOPE_ZOOM_MAX;
    if (const GunSlot* gun = gun_in_hand()) {
        _last_gun = position;
        def = WeaponData::get_def(gun->id);
        if (!puppet && def.model != "pistol") GameSettings::values()["menu_gun"] = gun->id;
        def.silenced |= gun->silencer;
        ammo = gun->ammo;
        fire_cooldown = gun->pause;
        optic = gun->optic;
        gun_skin = gun->skin;
    } else {
        def = WeaponData::get_def(position == KNIFE ? "faca" : "granada");
        ammo = 0;
        fire_cooldown = 0;
        optic.clear();
        gun_skin.clear();
    }
    damage_ = damage_of(def);
    reloading = false;
    shots_fired = 0;
    forget_pull();
    bloom = 0;
    _melee_t = 0;
    rebuild_model();
    _equip_sound();
}

void Weapon::put_in_hand(int slot) {
    _equip(slot);
    swap_timer = SWAP_TIME;
}

void Weapon::rebuild_model() {
    hand_empty = false;
    if (model) model->rebuild();
}

void Weapon::_equip_sound() {
    if (!shot_player_ || is_holding_grenade()) return;
    shot_player_->volume_db = -9;
    if (is_melee()) {
        shot_player_->sound = Combat::knife_sound("swing");
        return;
    }
    const std::string_view gun = Sfx::heard_as(def.id, def.silenced);
    SoundPtr recorded = Sfx::gun(gun);
    shot_player_->sound = recorded ? recorded : Combat::shot_sound(gun);
    shot_player_->volume_db += Sfx::gun_db(gun);
}

bool Weapon::can_use(int position) const {
    if (position == KNIFE) return !no_knife;
    if (position == NADES) return infinite_grenades || grenade_count() > 0;
    return gun_in(position);
}

// While a grenade is held ready or thrown, the hands take up nothing else: they do so once it has gone.
void Weapon::switch_to(int position) {
    const bool throws = throw_timer > 0 || _cook_on;
    if (throws) after_throw_ = position;
    if (throws || position == current || !can_use(position)) return;
    _store_current();
    put_in_hand(position);
}

void Weapon::cycle(int direction) {
    const int from = is_holding_grenade() ? _last_gun : current;
    for (int i = 1; i <= 2; ++i) {
        const int position = pos_mod(from + direction * i, 3);
        if (can_use(position)) return switch_to(position);
    }
}

// --- guns come and go --------------------------------------------------------------------------------------

void Weapon::give_weapon(std::string_view id) {
    _store_current();
    const WeaponDef& gun = WeaponData::get_def(id);
    slots[size_t(gun.slot)] = GunSlot{.id = std::string(id),
                                      .ammo = gun.mag,
                                      .optic = std::string(gun.fixed_optic),
                                      .skin = BattlePass::skin_for(id)};
    inv.add(Inventory::ammo_id(id), gun.reserve);
    _equip(gun.slot);
}

void Weapon::reset_loadout() {
    forget_throw();
    throw_timer = 0;
    slots = {};
    current = _last_gun = 1;
    grenade_kind = "frag";
    inv.capacity = Inventory::SLOTS;
    inv.clear();
    reset_grenades();
    give_weapon("pistola");
}

int Weapon::pickup_slot() const {
    if (!slots[0]) return 0;
    if (!slots[1]) return 1;
    return is_gun() ? current : _last_gun;
}

std::vector<LootItem> Weapon::take_weapon(const LootItem& found) {
    _store_current();
    const int slot = pickup_slot();
    std::optional<GunSlot> old = slots[size_t(slot)];
    GunSlot taken = as_gun(found);
    // What somebody has shot empty and let go of stays so, or two guns on the ground would never run dry.
    if (taken.ammo == 0 && !found.largado) taken.ammo = WeaponData::get_def(taken.id).mag;
    std::vector<LootItem> left;
    if (old) {  // its accessories move over where they fit, and the hand rests as after the old one's shot
        taken.pause = old->pause;
        const bool fixed = !WeaponData::get_def(old->id).fixed_optic.empty();
        if (taken.optic.empty() && !fixed && WeaponData::optic_fits(taken.id, old->optic))
            std::swap(taken.optic, old->optic);
        if (!taken.mag && old->mag && WeaponData::mag_fits(taken.id, WeaponData::mag_kind(old->id)))
            std::swap(taken.mag, old->mag);
    }
    auto keep_rounds = [&](std::string_view gun, int rounds) {
        const std::string id = Inventory::ammo_id(gun);
        if (const int over = rounds - inv.add(id, rounds); over > 0) left.push_back(from_inv(id, over));
    };
    if (old) {
        const int over = old->ammo - WeaponData::mag_size(old->id, old->mag);
        if (over > 0) old->ammo -= over;
        put_down(*old, left);
        if (over > 0) keep_rounds(old->id, over);
    }
    if (found.reserve > 0) keep_rounds(found.id, found.reserve);
    slots[size_t(slot)] = std::move(taken);
    put_in_hand(slot);
    return left;
}

LootItem Weapon::take_into_slot(std::string_view id, int rounds, int reserve_rounds,
                                std::string_view with_optic, std::string_view skin) {
    const WeaponDef& gun = WeaponData::get_def(id);
    const int slot = gun.slot;
    _store_current();
    const std::optional<GunSlot> old = slots[size_t(slot)];
    slots[size_t(slot)] =
        GunSlot{.id = std::string(id),
                .ammo = rounds,
                .optic = std::string(gun.fixed_optic.empty() ? with_optic : gun.fixed_optic),
                .skin = std::string(skin),
                .pause = old ? old->pause : 0};
    const std::string rounds_item = Inventory::ammo_id(id);
    inv.add(rounds_item, reserve_rounds);
    put_in_hand(slot);
    if (!old) return {};

    LootItem item = as_item(*old);
    // The last gun of its kind takes its rounds along.
    const std::string old_rounds = Inventory::ammo_id(old->id);
    const GunSlot* other = gun_in(1 - slot);
    if (old_rounds != rounds_item && !(other && Inventory::ammo_id(other->id) == old_rounds))
        item.reserve = inv.remove(old_rounds, inv.count(old_rounds));
    return item;
}

std::optional<GunSlot> Weapon::take_gun(int slot) {
    _store_current();
    if (!gun_in(slot)) return {};
    std::optional<GunSlot> gun = std::move(slots[size_t(slot)]);
    slots[size_t(slot)].reset();
    if (current == slot) _equip(gun_in(1 - slot) ? 1 - slot : KNIFE);
    return gun;
}

void Weapon::swap_slots() {
    _store_current();
    std::swap(slots[0], slots[1]);
    if (is_gun()) current = 1 - current;
    _last_gun = 1 - _last_gun;
}

// --- rounds ------------------------------------------------------------------------------------------------

int Weapon::reserve() const { return gun_in_hand() ? inv.count(Inventory::ammo_id(def.id)) : 0; }

void Weapon::set_reserve(int rounds) {
    if (gun_in_hand()) inv.set_count(Inventory::ammo_id(def.id), std::max(rounds, 0));
}

int Weapon::mag_size() const {
    const GunSlot* gun = gun_in_hand();
    return gun ? WeaponData::mag_size(gun->id, gun->mag) : def.mag;
}

void Weapon::refill_ammo() {
    _store_current();
    for (std::optional<GunSlot>& gun : slots) {
        if (!gun) continue;
        gun->ammo = WeaponData::mag_size(gun->id, gun->mag);
        const std::string rounds = Inventory::ammo_id(gun->id);
        inv.set_count(rounds, std::max(inv.count(rounds), WeaponData::get_def(gun->id).reserve));
    }
    _equip(current);
}

void Weapon::add_ammo_mags(int count) {
    for (const std::optional<GunSlot>& gun : slots)
        if (gun) inv.add(Inventory::ammo_id(gun->id), count * WeaponData::get_def(gun->id).mag);
}

// --- questions ---------------------------------------------------------------------------------------------

bool Weapon::has_weapon(std::string_view id) const {
    return std::ranges::any_of(slots, [&](const auto& gun) { return gun && gun->id == id; });
}
std::string Weapon::primary_id() const { return slots[0] ? slots[0]->id : ""; }

float Weapon::rarity_mult() const {
    const GunSlot* gun = gun_in_hand();
    return gun ? RARITY_DAMAGE[rarity_of(gun->id, gun->rarity)] : 1;
}

bool Weapon::is_auto() const {
    const GunSlot* gun = gun_in_hand();
    return gun && def.automatic && !gun->semi;
}

}  // namespace game
