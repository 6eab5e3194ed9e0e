#pragma once
// The weapon in hand at the bottom right, the other gun, and the row of gadgets above them.
#include <string>
#include <string_view>
#include <vector>

#include "game/hud/hud_paint.h"

namespace game {

class Player;

struct GadgetView {
    std::string_view item;  // "faca" is the knife
    std::string key;        // label under it
    int count = 1;
    bool active = false;
};

struct WeaponView {
    enum class Hand : uint8_t { gun, knife, grenade } hand = Hand::gun;
    std::string_view name;
    int ammo = 0, magazine = 0, reserve = 0;
    bool automatic = false;  // the gun fires on while the trigger is held, as it is set now
    bool can_be_automatic = false;
    bool reloading = false;
    bool has_rarity = false;
    Color rarity;
    TexturePtr portrait;
    int grenades = 0;
    bool endless_grenades = false;
    struct Other {  // the gun slot that is not in hand
        int number = 2;
        std::string_view name;  // empty: no gun
        int ammo = 0, magazine = 0;
    } other;
    std::vector<GadgetView> gadgets;
    float cook_left = -1;  // [s] until the grenade in hand goes off; -1: none does
};
void fill(WeaponView& view, const Player& player);
void draw_weapon_panel(const HudPaint& hud, const WeaponView& weapon, float gadget_alpha);
void draw_fuse(const HudPaint& hud, float cook_left);

}  // namespace game
