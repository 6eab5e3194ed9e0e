/*
 * Moves loot items between the ground and a player's kit. `take` asks `can_take`, then `put_away`
 * sends the item to a gun slot, the backpack, a flag, a mount on a gun or the bag, and what found
 * no room is returned. Things that get replaced leave through `drop`, which marks them and hands
 * them to `Host`. `can_take` and `put_away` look at the same kinds separately, so a kind with a
 * place of its own needs a branch in both. `all_of` goes the other way and lists the whole kit as
 * items.
 */
#include "game/loot/kit.h"

#include "game/core/career/battle_pass.h"
#include "game/core/loot_names.h"
#include "game/core/sound/sfx.h"
#include "game/player/player.h"
#include "game/shared/host.h"
#include "game/shared/hud_calls.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/weapons/weapon.h"

namespace game {

std::string pickup_sound(const LootItem& item) {
    if (item.type == "weapon") {
        const std::string_view family = WeaponData::get_def(item.id).model;
        return family == "pistol"   ? "eventos/pegar_arma_p"
               : family == "sniper" ? "eventos/pegar_arma_g"
                                    : "eventos/pegar_arma_m";
    }
    if (item.type == "ammo") return "eventos/pegar_municao";
    if (WeaponData::GRENADES.has(item.type)) return "eventos/pegar_granada";
    return "eventos/pegar_acessorio";
}

namespace kit {
namespace {

int slots_with(const BackpackKind& bag) { return Inventory::SLOTS + bag.extra_slots; }

void take_gun(Player& me, LootItem item) {
    item.skin = BattlePass::skin_for(item.id);  // the player's own, whatever skin the gun had before
    item.rarity = rarity_of(item.id, item.rarity);
    for (const LootItem& left : me.weapon->take_weapon(item)) drop(me, left);
}

// False means that nothing was mounted; `put_away` then tries the bag, so a sight that fits no gun
// is still kept.
bool mount(Weapon& weapon, const LootItem& item) {
    if (item.type == "optic") {
        const int slot = weapon.optic_slot(item.id, false);
        if (slot >= 0) weapon.attach_optic(item.id, slot);
        return slot >= 0;
    }
    if (item.type == "mag") return weapon.set_mag(weapon.mag_slot(mag_kind_of(item)), true);
    return item.type == "quick" && weapon.set_quick_mag(weapon.quick_slot(), true);
}

// Returns the item itself when nothing fits and an empty one when all of it does. With 30 rounds
// and room for 20, `add` takes 20 and a new item of 10 comes back, which keeps the `largado` mark
// of the old one.
LootItem into_bag(Inventory& bag, const LootItem& item) {
    const std::string id = inv_id(item);
    if (id.empty()) return {};
    const int n = inv_count(item), taken = bag.add(id, n);
    if (taken == 0) return item;
    if (taken == n) return {};
    LootItem left = from_inv(id, n - taken);
    left.largado = item.largado;
    return left;
}

void change_backpack(Player& me, std::string_view kind) {
    // Copied before `grow` changes what is worn, since the old backpack is dropped by this name
    // afterwards.
    const std::string worn(me.weapon->inv.backpack());
    me.weapon->inv.grow(kind);
    if (!worn.empty()) drop(me, {.type = worn});
}

LootItem put_away(Player& me, const LootItem& item) {
    Weapon& weapon = *me.weapon;
    if (item.type == "weapon")
        take_gun(me, item);
    else if (Inventory::BACKPACKS.has(item.type))
        change_backpack(me, item.type);
    else if (item.type == "revida")
        me.has_revida = true;
    else if (!mount(weapon, item))
        return into_bag(weapon.inv, item);
    return {};
}

}  // namespace

std::vector<LootItem> all_of(Player& me) {
    Weapon& weapon = *me.weapon;
    weapon._store_current();
    std::vector<LootItem> things;
    for (const auto& gun : weapon.slots)
        if (gun) put_down(*gun, things);
    for (const InventorySlot& slot : weapon.inv.slots)
        if (!slot.empty()) things.push_back(from_inv(slot.id, slot.n));
    if (const std::string_view bag = weapon.inv.backpack(); !bag.empty())
        things.push_back({.type = std::string(bag)});
    return things;
}

std::vector<LootItem> left_by(Player& me) {
    std::vector<LootItem> things = all_of(me);
    const auto thrown = std::ranges::find(things, me.weapon->leaves_hand(), &LootItem::type);
    // One piece less of the first item of that type: 3 grenades become 2, and a single one goes
    // from the list.
    if (thrown != things.end() && --thrown->n == 0) things.erase(thrown);
    return things;
}

bool can_take(const Player& me, const LootItem& item) {
    const Weapon& weapon = *me.weapon;
    if (item.type == "weapon") return true;
    if (item.type == "quick") return weapon.quick_slot() >= 0;
    if (item.type == "revida") return !me.has_revida && Mode::current().tokens_work();
    // Only a backpack that brings more slots than there are now is taken; an equal or smaller one
    // stays on the ground.
    if (const BackpackKind* bag = Inventory::BACKPACKS.find(item.type))
        return weapon.inv.capacity < slots_with(*bag);
    if (item.type == "optic" && weapon.optic_slot(item.id, false) >= 0) return true;
    if (item.type == "mag" && weapon.mag_slot(mag_kind_of(item)) >= 0) return true;
    const std::string id = inv_id(item);
    return !id.empty() && weapon.inv.space_for(id) > 0;
}

LootItem take(Player& me, const LootItem& item) {
    // Handing back the whole item tells the caller that nothing changed; no flash or sound
    // follows.
    if (!me.alive || !can_take(me, item)) return item;
    const LootItem left = put_away(me, item);
    HudCalls::current().pickup_flash(label_of(item), color_of(item));
    Sfx::play_at(&me, me.feet() + kUp, Sfx::stream(pickup_sound(item)), -3, luck(0.97f, 1.03f), 18);
    return left;
}

// The item is a copy, so the mark does not reach the caller's own. With `right` and `ahead` as
// perpendicular unit vectors it falls 1 m from the feet, since 0.64 + 0.36 = 1.
void drop(Player& me, LootItem item) {
    item.largado = true;
    Host::current().drop_item(me, item, me.feet() + 0.8f * me.right() + 0.6f * me.ahead());
}

}  // namespace kit
}  // namespace game
