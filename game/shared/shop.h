#pragma once
// The shop of a mode with money. The shop's screens show and ask; the mode alone decides, charges and hands
// out. Every buy_ answers whether the purchase happened.
#include <string>
#include <string_view>

#include "game/shared/seam.h"

namespace game {

class Shop : public Seam<Shop> {
public:
    virtual ~Shop() = default;
    int money = 0;
    float respawn_timer = 0;                              // [s] until the dead player may come back
    virtual bool near_own_base() const { return false; }  // it is open

    virtual bool buy_weapon(std::string_view /*id*/) { return false; }
    virtual bool buy_armor() { return false; }
    virtual bool buy_grenade(std::string_view /*kind*/) { return false; }
    virtual bool buy_optic(std::string_view /*id*/) { return false; }
    virtual bool buy_mag() { return false; }
    virtual bool buy_ammo() { return false; }
    virtual int armor_price() const { return 1000; }
    virtual int ammo_price() const { return 300; }
    virtual int optic_price(std::string_view) const { return 0; }
    virtual int mag_price() const { return 600; }
    virtual int accessory_slot() const { return 0; }  // whose gun takes optics and magazines
    virtual bool can_buy_optic(std::string_view) const { return false; }
    virtual bool can_buy_mag() const { return false; }
    virtual bool can_deploy() const { return false; }  // back into the match
    virtual void deploy_player() {}

    // --- bomb rounds ---------------------------------------------------------------------------------------
    virtual bool buy_kit() { return false; }
    virtual bool buy_flashlight() { return false; }
    virtual bool buy_quick_mag() { return false; }
    virtual bool can_buy_quick_mag() const { return false; }
    virtual bool can_buy_ammo() const { return false; }
    virtual std::string ammo_weapon_id() const { return {}; }

    virtual bool groza_available() const { return false; }  // deathmatch
};

// The screen on which it is shown. Without one the mode chooses for the player.
class ShopScreen : public Seam<ShopScreen> {
public:
    virtual ~ShopScreen() = default;
    virtual void open() {}
    virtual void close(bool /*capture the mouse*/ = true) {}
    virtual bool is_open() const { return false; }
};

}  // namespace game
