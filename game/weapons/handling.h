#pragma once
// What a pair of hands is doing with a weapon: the whole state that its drawing follows. `Weapon` writes it, in
// steps; everything that shows the weapon only reads it. Times in seconds; those called "timer" run down to 0.
#include <memory>
#include <optional>
#include <string>

#include "engine/tree/placed.h"
#include "game/core/tables/weapon_data.h"

namespace game {

struct Handling {
    static constexpr int KNIFE = 2, NADES = 3;  // hand positions; 0 and 1 are the guns
    static constexpr float SWAP_TIME = 0.35f;
    static constexpr float INSPECT_TIME = 4.4f;
    static constexpr float LIGHT_TIME = 0.45f, HEAVY_TIME = 0.95f;  // of the knife
    // Share of the stroke at which the blade strikes.
    static constexpr float LIGHT_HIT = 0.3f, HEAVY_HIT = 0.45f;
    static constexpr float THROW_TIME = 0.7f;
    static constexpr float RELEASE = 0.32f;      // share of the throw at which the hand lets go
    static constexpr int CLOSED_SCOPE_ZOOM = 4;  // from this zoom on the eye looks through the tube
    static constexpr float SCOPE_IN = 0.7f;      // share of aiming at which it does

    // --- in hand -------------------------------------------------------------------------------------------
    int current = 1;
    WeaponDef def;  // `silenced` is also true with a silencer screwed on
    std::string optic, gun_skin;
    int ammo = 0;  // in the magazine
    std::string grenade_kind = "frag";
    bool hand_empty = false;  // the grenade has left the hand
    float swap_timer = 0;     // [s] left of drawing the weapon
    float ads = 0;            // 0 at the hip, 1 aimed

    // --- shots ---------------------------------------------------------------------------------------------
    float fire_cooldown = 0;  // [s] until the next shot; goes on below 0
    int shots_fired = 0;      // of the burst
    Spring kick;              // 0 at rest, at most 0.16
    float _flash_timer = 0;   // [s] for which the muzzle flash is seen
    float _heat = 0;          // of the barrel, 0 to 30: it smokes
    float _barrel_glow = 0;   // 0 to 1: skins that glow
    int streak = 0;           // kills since the last death

    // --- reload --------------------------------------------------------------------------------------------
    bool reloading = false;
    float reload_timer = 0, _reload_total = 1;
    bool _reload_empty = false;  // it began with an empty magazine
    int _shells_to_load = 0;     // of a shotgun
    float reload_progress() const { return reloading ? 1 - reload_timer / _reload_total : 0; }

    float inspect_t = 0;  // left of looking the weapon over

    // --- knife ---------------------------------------------------------------------------------------------
    float _melee_t = 0, _melee_total = 1;
    bool _melee_heavy = false;
    int _slash_dir = 1;  // side of the stroke, by turns 1 and -1

    // --- grenades ------------------------------------------------------------------------------------------
    bool _cook_on = false;  // the grenade is held ready to be thrown
    float _cook_t = 0, _cook_power = 1;
    float throw_timer = 0, _throw_power = 1;

    // --- whose arms they are -------------------------------------------------------------------------------
    std::string arms_skin;          // empty: the local player's
    std::string arms_outfit = "?";  // "?": the local player's; empty: none
    int arms_team = -1;             // -1: the holder's

    bool is_gun() const { return current < KNIFE; }
    bool is_melee() const { return current == KNIFE; }
    bool is_holding_grenade() const { return current == NADES; }
    bool is_scoped() const {
        return is_gun() && ads > SCOPE_IN && WeaponData::optic_zoom(optic) >= CLOSED_SCOPE_ZOOM;
    }
};

// Moments that come once each, however long a frame takes.
enum class HandMark : uint8_t {
    magazine_falls,  // at 0.24 of a reload; guns with a magazine only, like the next two
    magazine_home,   // 0.65
    action_worked,   // 0.88
    inspect_check,   // at 0.87 of an inspection the magazine is pushed home again
};

// The weapon as the eye behind it sees it. One hangs under each weapon that a camera shows; tests and servers have
// none.
class WeaponModel : public Placed {
public:
    virtual void rebuild() = 0;  // another weapon is in hand, or another part on the gun
    virtual void shot() {}
    virtual void mark(HandMark) {}
    virtual void add_sway(Vec2) {}  // the view was turned by so many pixels of the mouse
    virtual std::optional<Vec3> muzzle() const { return {}; }  // in the world
    // Where bullets went: their tracers leave the muzzle as it will stand in this frame, after the kick of the shot.
    virtual void trace(std::vector<Vec3> /*ends*/, std::string /*look*/) {}
    struct Magazine {
        std::unique_ptr<Placed> model;  // a copy, its origin where the part has its own
        Aabb bounds;                    // its own
        Transform at;                   // in the world
    };
    // An empty `model`: the gun has no separate magazine.
    virtual Magazine copy_magazine() const { return {}; }
};

}  // namespace game
