// What money buys: the player in the shop, bots by chance and by how rich their team is.
#include "game/match/bomb/bomb_mode.h"
#include "game/player/player.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

int price(std::string_view weapon) { return WeaponData::get_def(weapon).price; }

}  // namespace

// --- the player --------------------------------------------------------------------------------------------

bool BombMode::near_own_base() const {
    if (!player->alive || view_.phase == "fim") return false;
    if (view_.phase == "compra") return true;
    if (view_.round_elapsed > BUY_TIME) return false;
    const auto& spawns = _side_spawns(player->team);
    Vec3 middle(0);
    for (Vec3 spawn : spawns) middle += spawn / float(spawns.size());
    return glm::distance(player->feet(), middle) < BUY_RADIUS + BUY_PER_SPAWN * float(spawns.size());
}

bool BombMode::buy_weapon(std::string_view id) {
    Weapon& weapon = *player->weapon;
    if (!near_own_base() || weapon.has_weapon(id) || money < price(id)) return false;
    money -= price(id);
    const std::string rounds = Inventory::ammo_id(id);
    const int had = weapon.inv.count(rounds);
    weapon.give_weapon(id);
    weapon.inv.set_count(rounds, had);  // rounds are bought apart
    if (const auto optic = WeaponData::usual_optic(id); !optic.empty()) weapon.attach_optic(optic, 0);
    return true;
}

bool BombMode::buy_armor() {
    if (!near_own_base() || player->armor >= VEST || money < VEST_PRICE) return false;
    money -= VEST_PRICE;
    player->armor = VEST;
    return true;
}

bool BombMode::buy_kit() {
    if (!near_own_base() || is_attacker(*player) || view_.has_kit || money < KIT_PRICE) return false;
    money -= KIT_PRICE;
    return view_.has_kit = true;
}

bool BombMode::buy_flashlight() {
    Inventory& inv = player->weapon->inv;
    if (!near_own_base() || inv.count("lanterna") > 0 || money < LANTERN_PRICE) return false;
    if (inv.add("lanterna", 1) == 0) return false;
    money -= LANTERN_PRICE;
    return true;
}

bool BombMode::buy_grenade(std::string_view kind) { return near_own_base() && ArenaMode::buy_grenade(kind); }

bool BombMode::can_buy_optic(std::string_view id) const {
    return near_own_base() && ArenaMode::can_buy_optic(id);
}
bool BombMode::can_buy_mag() const { return near_own_base() && ArenaMode::can_buy_mag(); }

bool BombMode::can_buy_quick_mag() const {
    const auto& gun = player->weapon->slots[size_t(accessory_slot())];
    return near_own_base() && gun && money >= BOMB_QUICK_PRICE && WeaponData::mag_ext_fits(gun->id) &&
           !gun->quick;
}

bool BombMode::buy_quick_mag() {
    if (!can_buy_quick_mag()) return false;
    money -= BOMB_QUICK_PRICE;
    return player->weapon->set_quick_mag(accessory_slot(), true);
}

std::string BombMode::ammo_weapon_id() const {
    for (const auto& gun : player->weapon->slots)
        if (gun && WeaponData::get_def(gun->id).mag > 0) return gun->id;
    return {};
}

bool BombMode::can_buy_ammo() const {
    return near_own_base() && money >= AMMO_MAG_PRICE && !ammo_weapon_id().empty();
}

bool BombMode::buy_ammo() {
    if (!can_buy_ammo()) return false;
    const std::string gun = ammo_weapon_id();
    if (player->weapon->inv.add(Inventory::ammo_id(gun), WeaponData::get_def(gun).mag) == 0) return false;
    money -= AMMO_MAG_PRICE;
    return true;
}

void BombMode::buy_for_player() {
    constexpr int kMagazines = 3;
    if (player->weapon->primary_id().empty())
        for (std::string_view gun : {is_attacker(*player) ? "ak47" : "m4a1", "ump45"})
            if (money >= price(gun) + VEST_PRICE && buy_weapon(gun)) break;
    buy_armor();
    buy_kit();
    const std::string gun = ammo_weapon_id();
    while (!gun.empty() &&
           player->weapon->inv.count(Inventory::ammo_id(gun)) < kMagazines * WeaponData::get_def(gun).mag &&
           buy_ammo()) {
    }
}

// --- bots --------------------------------------------------------------------------------------------------

// A team saves or buys together.
void BombMode::send_bots_shopping() {
    constexpr int kPoor = 2600;
    int money[2] = {}, size[2] = {};
    for (const BotSoldier* bot : own_bots())
        money[side(bot->team)] += purse(*bot).money, ++size[side(bot->team)];
    for (BotSoldier* bot : own_bots()) _bot_buy(*bot, money[side(bot->team)] / size[side(bot->team)] < kPoor);
}

void BombMode::_bot_buy(BotSoldier& bot, bool team_is_poor) {
    constexpr int kFragPrice = 300;
    Rng& rng = game().fx_rng;
    auto chance = [&](double share) { return rng.real() < share; };
    const bool pistols = view_.round_no == 1 || view_.round_no == HALF_ROUNDS + 1;
    const bool eco = !pistols && team_is_poor && !bot.has_primary();

    Purse& has = purse(bot);
    int& m = has.money;
    if (pistols && !bot.has_primary()) {
        constexpr int kMagnum = 700;
        if (chance(0.3) && m >= kMagnum) bot.set_weapon("magnum"), m -= kMagnum;
    } else if (!eco && !bot.has_primary()) {
        if (const std::string_view gun = bot_gun(bot, m); !gun.empty())
            bot.set_weapon(gun, WeaponData::usual_optic(gun)), m -= price(gun);
    }
    if (bot.armor < VEST && m >= VEST_PRICE && (!eco || m >= 2000)) bot.armor = VEST, m -= VEST_PRICE;
    if (!is_attacker(bot) && !has.kit && m >= KIT_PRICE + 300 && !pistols) has.kit = true, m -= KIT_PRICE;
    if (m >= kFragPrice && chance(0.6)) bot.frags = 1, m -= kFragPrice;
    const int molotov = WeaponData::GRENADES["molotov"].price;
    if (m >= molotov && chance(0.25)) bot.molotovs = 1, m -= molotov;
    if (bot.night && !bot.has_lantern && m >= LANTERN_PRICE && chance(0.85))
        bot.has_lantern = true, m -= LANTERN_PRICE;
}

// The first gun that the bot can pay beside a vest, and that chance lets it want.
std::string_view BombMode::bot_gun(const BotSoldier& bot, int has) {
    Rng& rng = game().fx_rng;
    const std::string_view rifle = is_attacker(bot) ? "ak47" : "m4a1";
    if (has >= price("awm") + VEST_PRICE && rng.real() < 0.12) return "awm";
    if (has >= price("scar") + VEST_PRICE + KIT_PRICE && rng.real() < 0.25) return "scar";
    if (has >= price(rifle) + VEST_PRICE) return rifle;
    if (has >= 2400 + VEST_PRICE && rng.real() < 0.2) return "benelli";
    constexpr std::string_view kCheap[] = {"ump45", "ump45", "mp5", "mp5", "shotgun"};
    return has >= 1700 + VEST_PRICE ? kCheap[rng.whole(0, 4)] : "";
}

}  // namespace game
