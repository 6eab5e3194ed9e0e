#include "game/match/weapon_pickup.h"

#include <fmt/format.h>

#include "engine/scene/drawable.h"
#include "game/content/assets.h"
#include "game/shared/fighter.h"
#include "game/weapons/weapon.h"

namespace game {

void WeaponPickup::enter() {
    Area::enter();
    const WeaponDef& def = WeaponData::get_def(weapon_id);
    auto gun = Assets::gun(def, def.length * 1.6f);
    gun->set_position({0, 1, 0});
    gun_ = &add(std::move(gun));

    auto label = make<WorldText>();
    label->text = fmt::format("{}\n(encoste para pegar)", def.name);
    label->font_size = 40;
    label->pixel_size = 0.006f;
    label->outline = 8;
    label->change().range = {
        .end = 12, .end_margin = 2, .fades = true};  // or those of a whole counter pile up
    label->facing = Facing::camera;
    label->set_position({0, 1.8f, 0});
    add(std::move(label));

    // Deep enough to reach players who lean on the counter on which it lies.
    add_shape(box_shape({1.2f, 2, 1.7f}), {Mat3(1), {0, 1, 0}});
    entered.connect(*this, [this](Body& who) { touched(who); });
}

void WeaponPickup::frame(float dt) {
    constexpr float kTurn = 1.5f;  // [rad/s]
    if (gun_) gun_->set_yaw(std::remainder(gun_->rotation().y + kTurn * dt, 2 * kPi));
}

void WeaponPickup::touched(Body& who) {
    if (&who != Fighter::local()) return;
    auto* weapon = who.find<Weapon>();
    if (!weapon) return;
    if (weapon->has_weapon(weapon_id)) return weapon->refill_ammo();  // it was shot empty
    // Rounds of guns that were put back would fill the backpack, and the new gun's would find no room.
    const std::string fits = Inventory::ammo_id(weapon_id);
    const std::optional<GunSlot>& kept = weapon->slots[size_t(1 - WeaponData::get_def(weapon_id).slot)];
    for (const ItemInfo& item : Inventory::ITEMS) {
        const bool fired = item.id == fits || (kept && item.id == Inventory::ammo_id(kept->id));
        if (item.id.starts_with("ammo_") && !fired) weapon->inv.set_count(item.id, 0);
    }
    weapon->give_weapon(weapon_id);
}

}  // namespace game
