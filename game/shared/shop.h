#pragma once
// The shop of a mode with money. The shop's screens show and ask; only the mode decides, charges and hands out.
// Every buy_ answers whether the purchase happened.
#include <string>
#include <string_view>

#include "game/shared/seam.h"

namespace game {

class Shop : public Seam<Shop> {
public:
    virtual ~Shop() = default;
    static constexpr int ARMOR_PRICE = 1000, AMMO_PRICE = 300, MAG_PRICE = 600;  // of arenas
    int money = 0;
    float respawn_timer = 0;                              // [s] until the dead player may come back
    virtual bool near_own_base() const { return false; }  // the shop is open only there

    virtual bool buy_weapon(std::string_view /*id*/) { return false; }
    virtual bool buy_armor() { return false; }
    virtual bool buy_grenade(std::string_view /*kind*/) { return false; }
    virtual bool buy_optic(std::string_view /*id*/) { return false; }
    virtual bool buy_mag() { return false; }
    virtual bool buy_ammo() { return false; }
    virtual int armor_price() const { return ARMOR_PRICE; }
    virtual int ammo_price() const { return AMMO_PRICE; }
    virtual int optic_price(std::string_view) const { return 0; }
    virtual int mag_price() const { return MAG_PRICE; }
    virtual int accessory_slot() const { return 0; }  // slot of the gun that takes optics and magazines
    virtual bool can_buy_optic(std::string_view) const { return false; }
    virtual bool can_buy_mag() const { return false; }
    virtual bool can_deploy() const { return false; }  // back into the match
    virtual void deploy_player() {}

    // --- bomb rounds ---------------------------------------------------------------------------------------
    virtual bool has_kit() const { return false; }  // for defusing
    virtual bool buy_kit() { return false; }
    virtual bool buy_flashlight() { return false; }
    virtual bool buy_quick_mag() { return false; }
    virtual bool can_buy_quick_mag() const { return false; }
    virtual bool can_buy_ammo() const { return false; }
    virtual std::string ammo_weapon_id() const { return {}; }

    virtual bool groza_available() const { return false; }  // deathmatch: earned by a streak of kills
};

// What bomb rounds sell, and what they pay.
struct BombGoods {
    static constexpr int VEST = 100;  // points of armour
    static constexpr int VEST_PRICE = 650, KIT_PRICE = 400, LANTERN_PRICE = 50, AMMO_MAG_PRICE = 50,
                         BOMB_QUICK_PRICE = 1500;
    static constexpr float BUY_TIME = 25;                          // [s] of the round
    static constexpr float DEFUSE_TIME = 10, DEFUSE_KIT_TIME = 5;  // [s]
    static constexpr int kill_reward(std::string_view family) {
        return family == "smg"       ? 600
               : family == "shotgun" ? 900
               : family == "sniper"  ? 100
               : family == "knife"   ? 1500
                                     : 300;
    }
};

// The screen that shows the shop. Without one the mode chooses for the player.
class ShopScreen : public Seam<ShopScreen> {
public:
    virtual ~ShopScreen() = default;
    virtual void open() {}
    virtual void close() {}
};

}  // namespace game
