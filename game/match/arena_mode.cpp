#include "game/match/arena_mode.h"

#include "engine/input/input.h"
#include "game/player/player.h"
#include "game/shared/screens.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

struct OpticPrice {
    std::string_view id;
    int price;
};
constexpr OpticPrice kOpticPrices[] = {{"1x", 300}, {"holo", 350}, {"2x", 550}, {"4x", 800}, {"8x", 1100}};

struct Share {
    double below;  // of a random number from 0 to 1
    std::string_view weapon;
};
constexpr Share kBotWeapons[] = {{0.22, "ak47"}, {0.4, "m4a1"},     {0.52, "scar"},    {0.65, "ump45"},
                                 {0.77, "mp5"},  {0.85, "shotgun"}, {0.91, "benelli"}, {1, "awm"}};

}  // namespace

void ArenaMode::enter() {
    Shop::make_current();
    items_.make_current();
    GameMode::enter();
}

// The shop only opens near the own base, and closes anywhere.
bool ArenaMode::leftover_input(const InputEvent& event) {
    if (state != Mode::State::PLAYING || !player->alive || Screens::current().in_menu() ||
        !Input::of_current().presses(event, "buy_menu"))
        return false;
    if (Screens::current().is_open(Screen::shop))
        ShopScreen::current().close();
    else if (near_own_base() && !player->input_locked())
        ShopScreen::current().open();
    return true;
}

// --- the shop ----------------------------------------------------------------------------------------------

bool ArenaMode::buy_weapon(std::string_view id) {
    const int price = WeaponData::get_def(id).price;
    if (player->weapon->has_weapon(id) || money < price) return false;
    money -= price;
    player->weapon->give_weapon(id);
    return true;
}

bool ArenaMode::buy_armor() {
    if (player->armor >= Player::MAX_ARMOR || money < ARMOR_PRICE) return false;
    money -= ARMOR_PRICE;
    player->armor = Player::MAX_ARMOR;
    return true;
}

bool ArenaMode::buy_grenade(std::string_view kind) {
    const int price = WeaponData::GRENADES[kind].price;
    if (money < price || !player->weapon->add_grenade(kind)) return false;
    money -= price;
    return true;
}

bool ArenaMode::buy_ammo() {
    if (money < AMMO_PRICE) return false;
    money -= AMMO_PRICE;
    player->weapon->refill_ammo();
    return true;
}

int ArenaMode::optic_price(std::string_view id) const {
    for (const OpticPrice& optic : kOpticPrices)
        if (optic.id == id) return optic.price;
    return 0;
}

// The slot of the gun in hand, or of the last one that was; the other slot where that one is empty.
int ArenaMode::accessory_slot() const {
    const Weapon& weapon = *player->weapon;
    const int slot = weapon.is_gun() ? weapon.current : weapon._last_gun;
    return weapon.slots[size_t(slot)] ? slot : 1 - slot;
}

bool ArenaMode::can_buy_optic(std::string_view id) const {
    const auto& gun = player->weapon->slots[size_t(accessory_slot())];
    return gun && money >= optic_price(id) && WeaponData::optic_fits(gun->id, id) && gun->optic != id &&
           WeaponData::get_def(gun->id).fixed_optic.empty();
}

bool ArenaMode::buy_optic(std::string_view id) {
    if (!can_buy_optic(id)) return false;
    money -= optic_price(id);
    player->weapon->attach_optic(id, accessory_slot());
    return true;
}

bool ArenaMode::can_buy_mag() const {
    const auto& gun = player->weapon->slots[size_t(accessory_slot())];
    return gun && money >= mag_price() && WeaponData::mag_ext_fits(gun->id) && !gun->mag;
}

bool ArenaMode::buy_mag() {
    if (!can_buy_mag()) return false;
    money -= mag_price();
    return player->weapon->set_mag(accessory_slot(), true);
}

bool ArenaMode::can_deploy() const {
    return state == Mode::State::PLAYING && !player->alive && respawn_timer <= 0;
}

// --- bots --------------------------------------------------------------------------------------------------

std::string_view ArenaMode::_random_bot_weapon(Rng& rng) {
    const double draw = rng.real();
    for (const Share& share : kBotWeapons)
        if (draw < share.below) return share.weapon;
    return "awm";
}

void ArenaMode::bring_back_bots(float dt, float wait) {
    std::erase_if(fallen_, [](const Fallen& it) { return !it.who || it.who->alive; });
    for (const Ref<Fighter>& one : combatants) {
        if (!one || one->alive) continue;
        auto* bot = dynamic_cast<BotSoldier*>(one.get());
        if (!bot || bot->puppet) continue;
        const auto it = std::ranges::find_if(fallen_, [&](const Fallen& other) { return other.who == bot; });
        if (it == fallen_.end())
            fallen_.push_back({bot, wait});
        else if (countdown(it->left, dt))
            respawn_bot(*bot);
    }
}

}  // namespace game
