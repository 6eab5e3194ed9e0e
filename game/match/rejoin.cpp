// What a player has, as a record that brings the player back into a match after a dropped connection. It comes from
// a file, so every entry is checked.
#include "game/match/game_mode.h"
#include "game/player/player.h"
#include "game/shared/shop.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

Value packed(const std::optional<GunSlot>& gun) {
    if (!gun) return {};
    Record it;
    it["id"] = gun->id;
    it["ammo"] = gun->ammo;
    it["optic"] = gun->optic;
    it["mag"] = gun->mag;
    it["skin"] = gun->skin;
    if (gun->rarity) it["rarity"] = *gun->rarity;
    it["silencer"] = gun->silencer;
    it["quick"] = gun->quick;
    it["semi"] = gun->semi;
    return it;
}

std::optional<GunSlot> unpacked_gun(const Record& it) {
    const std::string id = it.text("id");
    if (!WeaponData::DEFS.has(id) || WeaponData::get_def(id).slot > 1) return {};
    GunSlot gun{.id = id};
    gun.mag = it.flag("mag") && WeaponData::mag_ext_fits(id);
    gun.ammo = std::clamp(int(it.whole("ammo")), 0, WeaponData::mag_size(id, gun.mag));
    gun.optic = WeaponData::get_def(id).fixed_optic;
    if (gun.optic.empty() && WeaponData::optic_fits(id, it.text("optic"))) gun.optic = it.text("optic");
    if (const std::string skin = it.text("skin"); !WeaponData::skin_name(skin).empty()) gun.skin = skin;
    if (it.has("rarity")) gun.rarity = rarity_of(id, int(it.whole("rarity")));
    gun.silencer = it.flag("silencer");
    gun.quick = it.flag("quick");
    gun.semi = it.flag("semi");
    return gun;
}

void unpack(const List& from, Inventory& inv) {
    inv.capacity = std::clamp(int(from.size()), Inventory::SLOTS, Inventory::MAX_SLOTS);
    inv.clear();
    for (size_t i = 0; i < from.size() && i < inv.slots.size(); ++i) {
        const Record& it = from[i].record();
        const std::string id = it.text("id");
        if (Inventory::ITEMS.has(id))
            inv.slots[i] = {id, std::clamp(int(it.whole("n")), 1, Inventory::info(id).stack)};
    }
}

}  // namespace

Record GameMode::rejoin_snapshot() {
    if (!player) return {};
    Weapon& weapon = *player->weapon;
    weapon._store_current();
    Record it;
    it["alive"] = player->alive;
    it["in_plane"] = player->sky_state == SkyState::PLANE;
    it["pos"] = player->feet();
    it["health"] = player->health;
    it["armor"] = player->armor;
    it["slots"] = List{packed(weapon.slots[0]), packed(weapon.slots[1])};
    it["current"] = weapon.current;
    List items;
    for (const InventorySlot& slot : weapon.inv.slots) {
        Record item;
        if (!slot.empty()) item["id"] = slot.id, item["n"] = slot.n;
        items.emplace_back(std::move(item));
    }
    it["inv"] = std::move(items);
    it["kills"] = player_kills;
    it["deaths"] = player_deaths;
    it["revida"] = player->has_revida;
    if (Shop::present()) it["money"] = Shop::current().money;
    return it;
}

void GameMode::net_rejoined(const Record& snapshot) {
    player_kills = int(snapshot.whole("kills"));
    player_deaths = int(snapshot.whole("deaths"));
    if (Shop::present() && snapshot.has("money")) Shop::current().money = int(snapshot.whole("money"));
    _feed_message("Voce voltou para a partida", GOOD_NEWS);
}

void GameMode::_restore_player(const Record& snapshot) {
    if (snapshot.has("slots")) {
        Weapon& weapon = *player->weapon;
        const List& guns = snapshot.list("slots");
        for (size_t i = 0; i < weapon.slots.size(); ++i)
            weapon.slots[i] = i < guns.size() ? unpacked_gun(guns[i].record()) : std::nullopt;
        unpack(snapshot.list("inv"), weapon.inv);
        weapon.current = Weapon::KNIFE;  // what was in hand has gone: nothing is put back into a slot
        const int held = std::clamp(int(snapshot.whole("current", 1)), 0, Weapon::NADES);
        weapon._equip(weapon.can_use(held) ? held : Weapon::KNIFE);
    }
    player->health = std::clamp(float(snapshot.real("health", player->max_health)), 1.0f, player->max_health);
    player->armor = std::clamp(float(snapshot.real("armor")), 0.0f, float(Player::MAX_ARMOR));
    player->has_revida = snapshot.flag("revida");
}

}  // namespace game
