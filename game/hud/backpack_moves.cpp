#include "game/hud/backpack_moves.h"

#include "game/core/input_setup.h"
#include "game/loot/kit.h"
#include "game/loot/reach.h"
#include "game/player/player.h"
#include "game/shared/host.h"
#include "game/shared/hud_calls.h"
#include "game/shared/mode.h"
#include "game/shared/touch.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr std::string_view kOptic = "optic_", kMag = "mag_";

// Without either of them a thing would be gone.
bool ground_takes() { return WorldItems::present() && Host::present(); }

}  // namespace

void BackpackMoves::look_around() {
    ground.clear();
    if (!Mode::current().lists_ground) return;
    for (WorldItem* item : WorldItems::current().near(player_.world_position(), REACH))
        if (can_touch(player_, *item)) ground.emplace_back(item);
}

const GunSlot* BackpackMoves::gun(int slot) const {
    if (slot < 0 || slot > 1) return nullptr;
    const auto& it = player_.weapon->slots[size_t(slot)];
    return it ? &*it : nullptr;
}

// --- dragging ----------------------------------------------------------------------------------------------

std::string BackpackMoves::_dragged_id(BagSpot from) const {
    const auto& slots = player_.weapon->inv.slots;
    if (from.place == BagPlace::mochila)
        return from.i >= 0 && from.i < int(slots.size()) ? slots[size_t(from.i)].id : "";
    const GunSlot* it = gun(from.i);
    if (!it) return "";
    if (from.place == BagPlace::mira && !it->optic.empty()) return std::string(kOptic) + it->optic;
    if (from.place == BagPlace::carregador && it->mag)
        return std::string(kMag) + std::string(WeaponData::mag_kind(it->id));
    return "";
}

bool BackpackMoves::fits(int slot, std::string_view id) const {
    const GunSlot* it = gun(slot);
    if (!it) return false;
    if (id.starts_with(kOptic))
        return WeaponData::optic_fits(it->id, id.substr(kOptic.size())) &&
               WeaponData::get_def(it->id).fixed_optic.empty();
    return id.starts_with(kMag) && !it->mag && WeaponData::mag_kind(it->id) == id.substr(kMag.size());
}

bool BackpackMoves::can_drop(BagSpot to, BagSpot from) const {
    using enum BagPlace;
    const bool part = from.place == mira || from.place == carregador;
    if (from.place == none || (from.place == mochila && _dragged_id(from).empty())) return false;
    if (from.place == arma && !gun(from.i)) return false;
    switch (to.place) {
        case mochila:
            if (from.place == mochila) return to.i >= 0 && to.i != from.i;
            return from.place == chao || (part && !_dragged_id(from).empty());
        case chao: return from.place != chao && ground_takes();
        case arma:
            if (from.place == arma) return to.i != from.i;
            return from.place == chao || fits(to.i, _dragged_id(from));
        default: return false;
    }
}

bool BackpackMoves::do_drop(BagSpot to, BagSpot from) {
    using enum BagPlace;
    if (!can_drop(to, from)) return false;
    GameInputSounds::click();
    if (from.place == chao) {
        _on_pick_ground(from.i);
    } else if (to.place == mochila) {
        if (from.place == mochila)
            player_.weapon->inv.move_slot(from.i, to.i);
        else
            from.place == mira ? _on_detach_optic(from.i) : _on_detach_mag(from.i);
    } else if (to.place == chao) {
        if (from.place == mochila)
            _on_drop_slot(from.i);
        else if (from.place == arma)
            _drop_gun(from.i);
        else if (const std::string id = take_part(from); !id.empty())
            _drop(from_inv(id, 1));
    } else if (from.place == arma) {
        player_.weapon->swap_slots();
    } else {
        _equip_dragged(_dragged_id(from), from, to.i);
    }
    return true;
}

std::string BackpackMoves::take_part(BagSpot from) {
    const std::string id = _dragged_id(from);
    const bool off =
        from.place == BagPlace::mira ? !player_.weapon->detach_optic(from.i).empty() : take_mag_off(from.i);
    return off ? id : "";
}

void BackpackMoves::_equip_dragged(std::string_view id, BagSpot from, int slot) {
    const std::string replaced = gun(slot)->optic;
    if (from.place == BagPlace::mira && from.i != slot && !replaced.empty() && !room_for(kOptic, replaced))
        return;
    const bool came =
        from.place == BagPlace::mochila ? player_.weapon->inv.remove(id, 1) == 1 : !take_part(from).empty();
    if (came) mount(id, slot);
}

void BackpackMoves::mount(std::string_view id, int slot) {
    if (id.starts_with(kMag)) {
        player_.weapon->set_mag(slot, true);
        return;
    }
    const std::string before = player_.weapon->attach_optic(id.substr(kOptic.size()), slot);
    if (!before.empty()) _stash(std::string(kOptic) + before);
}

void BackpackMoves::_drop_gun(int slot) {
    const std::optional<GunSlot> it = player_.weapon->take_gun(slot);
    if (!it) return;
    std::vector<LootItem> things;
    put_down(*it, things);
    for (const LootItem& thing : things) _drop(thing);
}

// --- clicks ------------------------------------------------------------------------------------------------

bool BackpackMoves::_on_use_slot(int i) {
    const std::string id = _dragged_id({BagPlace::mochila, i});
    if (id.empty()) return false;
    GameInputSounds::click();
    if (id == "vant") return player_.use_uav();
    // Phones and gamepads have no keys for these two.
    if (id == "lanterna" && !GameInputSounds::can_press("flashlight"))
        player_.flashlight_on = !player_.flashlight_on;
    if (id == "visao_noturna" && !GameInputSounds::can_press("night_vision"))
        player_.night_vision_on = !player_.night_vision_on;
    if (id == "bandage" || id == "plate" || id == "medkit") return player_.start_heal(id);
    Weapon& weapon = *player_.weapon;
    int slot = -1;
    if (id.starts_with(kOptic)) slot = weapon.optic_slot(id.substr(kOptic.size()));
    if (id.starts_with(kMag)) slot = weapon.mag_slot(id.substr(kMag.size()));
    if (slot >= 0 && weapon.inv.remove(id, 1) == 1) mount(id, slot);
    return false;
}

void BackpackMoves::_on_drop_slot(int i) {
    if (!ground_takes()) return;
    const InventorySlot slot = player_.weapon->inv.take_slot(i);
    if (slot.empty()) return;
    _drop(from_inv(slot.id, slot.n));
    GameInputSounds::click();
}

void BackpackMoves::_on_detach_optic(int slot) { take_into_bag({BagPlace::mira, slot}); }

void BackpackMoves::_on_detach_mag(int slot) { take_into_bag({BagPlace::carregador, slot}); }

void BackpackMoves::take_into_bag(BagSpot part) {
    if (!room_for("", _dragged_id(part))) return;
    if (const std::string id = take_part(part); !id.empty()) _stash(id);
}

void BackpackMoves::_on_pick_ground(int row) {
    if (row < 0 || row >= int(ground.size()) || !ground[size_t(row)]) return;
    GameInputSounds::click();
    WorldItem& thing = *ground[size_t(row)];
    if (kit::can_take(player_, thing.item)) return Host::current().want_loot(player_, thing);
    HudCalls::current().pickup_flash("Mochila cheia", {1, 0.4f, 0.35f});
}

// --- what has no room --------------------------------------------------------------------------------------

// Rounds that the smaller magazine does not hold go into the bag, and those that don't fit there to the ground.
bool BackpackMoves::take_mag_off(int slot) {
    Weapon& weapon = *player_.weapon;
    const GunSlot* it = gun(slot);
    if (!it || !it->mag) return false;
    weapon._store_current();
    const std::string ammo = Inventory::ammo_id(it->id);
    const int over = it->ammo - WeaponData::mag_size(it->id, false);
    const int lost = over - weapon.inv.space_for(ammo);
    if (lost > 0 && !ground_takes()) return false;
    if (!weapon.set_mag(slot, false)) return false;
    if (lost > 0) _drop(from_inv(ammo, lost));
    return true;
}

bool BackpackMoves::room_for(std::string_view kind, std::string_view id) const {
    return ground_takes() || player_.weapon->inv.space_for(std::string(kind) + std::string(id)) > 0;
}

void BackpackMoves::_stash(std::string_view id) {
    if (player_.weapon->inv.add(id, 1) == 0) _drop(from_inv(id, 1));
}

// Marked as let go, so that plain goods do not come along again by themselves.
void BackpackMoves::_drop(const LootItem& item) { kit::drop(player_, item); }

}  // namespace game
