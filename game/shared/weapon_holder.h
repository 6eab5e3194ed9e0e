#pragma once
// What a weapon asks of its holder: the player, or the spectator's stand-in for a watched bot.
#include <string>
#include <string_view>

#include "game/shared/fighter.h"

namespace game {

class WeaponHolder {
public:
    virtual ~WeaponHolder() = default;

    virtual Fighter& fighter() = 0;  // shooter, thrower and attacker; gives place, team, clock and stance
    const Fighter& fighter() const { return const_cast<WeaponHolder*>(this)->fighter(); }
    virtual Placed& head() = 0;  // the sway of the breath turns it up and down
    virtual bool can_act() const = 0;
    virtual bool _pressed(std::string_view action) const = 0;
    // [rad, rad, share that stays].
    virtual void add_recoil(float /*pitch*/, float /*yaw*/, float /*kept*/) {}
    virtual void shake(float /*amount*/) {}
    virtual bool is_puppet() const { return false; }

    bool is_sprinting = false, is_tac_sprinting = false;
    float bob_t = 0;     // phase of the head's bob, rad
    float mantle_t = 0;  // 0 to 1 while MANTLING
    Vec3 mantle_ledge{0};
    std::string heal_kind = "bandage";
    float heal_timer = 0, heal_total = 2.5f;  // [s]
    bool is_healing() const { return heal_timer > 0; }
    std::string action_anim;   // of the hands: "armar", "desarmar"
    float action_p = 0;        // 0 to 1
    bool move_frozen = false;  // no attack while the hands are busy
};

}  // namespace game
