#pragma once
// The weapon in a fighter's hands: the two guns, the knife and the grenades that the fighter carries, and everything
// done with them. A child of the eye that aims it; steps after its holder. One file for each activity:
// weapon_loadout, weapon_accessories, weapon_fire, weapon_reload, weapon_knife, weapon_grenades, weapon_scope.
//
//     Weapon& gun = camera.add<Weapon>(holder, camera);      // with a pistol
//     gun.give_weapon("ak47");
//
// Reserve rounds and grenades are in the backpack `inv`; a gun has only what is in its magazine.
#include <array>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/sound.h"
#include "engine/scene/view.h"
#include "engine/tree/timing.h"
#include "game/core/inventory.h"
#include "game/shared/damage.h"
#include "game/shared/weapon_holder.h"
#include "game/weapons/gun_slot.h"
#include "game/weapons/handling.h"

namespace engine {
class Emitter;
}

namespace game {

class Weapon : public Placed, public Handling {
public:
    static constexpr float SPRINT_TO_FIRE = 0.15f, TAC_SPRINT_TO_FIRE = 0.3f;  // [s]
    static constexpr float MAG_DROP_AT = 0.24f;                                // of a reload
    static constexpr float THROW_SPEED = 17;                                   // [m/s]
    static constexpr int SCOPE_ZOOM_MIN = 2, SCOPE_ZOOM_MAX = 8;               // of the "8x" optic
    static constexpr float BREATH_HOLD = 4;                                    // [s]

    Weapon(WeaponHolder& player, Camera& camera)
        : player(player), camera(camera), puppet(player.is_puppet()) {}

    WeaponHolder& player;
    Camera& camera;     // shots, throws and strokes leave from here
    const bool puppet;  // only shows what a watched bot does
    float puppet_ads = 0;
    Ref<WeaponModel> model;  // null where no camera shows the weapon
    // (the victim is dead; it was in the head, or with the knife from behind).
    Signal<bool, bool> hit_confirmed;

    // --- loadout -------------------------------------------------------------------------------------------
    std::array<std::optional<GunSlot>, 2> slots;
    int _last_gun = 1;  // the gun slot that was in hand last
    Inventory inv;
    bool infinite_grenades = false;
    bool no_knife = false;   // the knife can't be drawn
    bool fire_hold = false;  // no attack until the trigger has been let go

    void give_weapon(std::string_view id);  // into the slot of its kind, and into the hand
    void reset_loadout();
    // Returns what there was no room for: the old gun first.
    std::vector<LootItem> take_weapon(const LootItem& found);
    LootItem take_into_slot(std::string_view id, int rounds, int reserve_rounds, std::string_view optic = {},
                            std::string_view skin = {});
    std::optional<GunSlot> take_gun(int slot);  // takes the gun out of the slot
    void swap_slots();
    void refill_ammo();
    void add_ammo_mags(int count);
    int pickup_slot() const;

    bool can_use(int position) const;
    void switch_to(int position);
    void cycle(int direction = 1);
    void select_grenades();     // draws them, or the next kind
    void _equip(int position);  // at once, without any condition
    void _store_current();      // writes the present rounds into the slot of the gun

    int reserve() const;  // rounds beside the gun in hand
    void set_reserve(int rounds);
    std::map<std::string, int> grenades() const;
    void set_grenades(const std::map<std::string, int>& counts);
    void reset_grenades();
    bool add_grenade(std::string_view kind);
    bool has_grenade(std::string_view kind) const;
    int grenade_count() const;
    std::string _next_grenade() const;  // "" when the player has no other kind

    bool has_weapon(std::string_view id) const;
    std::string primary_id() const;
    std::string current_skin() const { return is_gun() ? gun_skin : ""; }
    float rarity_mult() const;  // on the damage of the gun in hand
    int mag_size() const;
    bool is_auto() const;

    // --- accessories; a slot of -1 is none -----------------------------------------------------------------
    int optic_slot(std::string_view optic, bool allow_swap = true) const;
    int mag_slot(std::string_view kind) const;
    int quick_slot() const;
    std::string attach_optic(std::string_view optic, int slot = -1);  // returns the optic that was there
    std::string detach_optic(int slot);
    bool set_mag(int slot, bool on);
    bool set_quick_mag(int slot, bool on);

    // --- firing --------------------------------------------------------------------------------------------
    float bloom = 0;               // [rad] of recent shots
    float sprint_block = 0;        // [s] until the gun is up again
    float current_spread() const;  // half angle, rad
    float stance_recoil() const;
    struct Kick {
        float up = 0, right = 0;  // [rad]
    };
    static Kick recoil_step(const WeaponDef& def, int shot);  // of the n-th shot of a burst, from 1
    void puppet_shot();

    // The trigger was pulled a moment ago: its shot is still to come, or more may follow. Nobody runs meanwhile.
    bool pulled_lately() const { return is_gun() && pull_.counts > 0; }
    void forget_pull() { pull_ = {}; }
    void lower() {  // for a run that is asked for anew
        if (!pull_.due) forget_pull();
    }

    void start_reload();
    void puppet_reload(bool on);  // false: the fighter has ended it, or thought better of it

    // --- grenades ------------------------------------------------------------------------------------------
    void throw_grenade(std::string_view kind, float power = 1);
    void forget_throw();      // the grenade stays in the hand
    float cook_left() const;  // [s] until the grenade in hand goes off; -1: none does
    // The kind of grenade that flies even if the player dies now; or "".
    std::string leaves_hand() const { return _cook_on ? grenade_kind : _throw_pending; }

    // --- aiming --------------------------------------------------------------------------------------------
    int scope_zoom = SCOPE_ZOOM_MAX;
    float breath = BREATH_HOLD;  // [s] left
    bool holding_breath = false, breath_tired = false;
    bool can_scope_zoom() const;
    void scope_zoom_step(int direction, bool round = false);  // round: from the highest to the lowest
    float ads_fov() const;                                    // degrees, fully aimed
    float ads_time() const;                                   // [s] to aim
    bool uses_breath() const;
    void add_sway(Vec2 motion);

    void enter() override;
    void leave() override;
    void step(float dt) override;
    void frame(float dt) override;

private:
    // --- weapon.cpp ----------------------------------------------------------------------------------------
    Fighter& holder() const { return player.fighter(); }
    Object* world() const { return holder().parent(); }  // effects hang in it
    bool is_active() const;
    bool sprints_or_climbs() const;
    void _physics_weapon(float dt);
    void run_timers(float dt);
    void hand_keys();
    void start_inspection();
    void run_inspection(bool active, float dt);
    void _puppet_physics(float dt);
    void _play_fx(SoundPtr sound, float volume_db = -8, float pitch = 1);

    // --- weapon_loadout.cpp, weapon_accessories.cpp --------------------------------------------------------
    GunSlot* gun_in(int slot);
    const GunSlot* gun_in(int slot) const;
    const GunSlot* gun_in_hand() const { return is_gun() ? gun_in(current) : nullptr; }
    void put_in_hand(int slot);  // with the draw motion
    void _equip_sound();
    void rebuild_model();
    std::array<int, 2> slots_from_hand() const;

    // --- weapon_fire.cpp -----------------------------------------------------------------------------------
    void mind_buttons(bool may_attack, float dt);
    float ready_in() const;  // [s]
    void process_gun(bool may_attack);
    void fire();
    void fire_rocket(const Transform& eye, float spread);
    void fire_bullets(const Transform& eye, float spread);
    Vec3 scattered(const Transform& eye, float spread);
    // Where a thing that leaves the hands begins, so that it is not behind a wall.
    Vec3 before_walls(Vec3 eye, Vec3 start, BodyLayers solid) const;
    void flash();
    void rack_later();
    void kick_back();

    // --- weapon_smoke.cpp ----------------------------------------------------------------------------------
    void _update_barrel_smoke(float dt);

    // --- weapon_reload.cpp ---------------------------------------------------------------------------------
    void begin_reload(float seconds);
    void run_reload(float dt);
    void _finish_reload();
    SoundPtr _reload_sfx(std::string_view part) const;
    void _reload_sounds(float from, float to);
    void reload_marks(float from, float to);
    void _drop_old_mag();

    // --- weapon_knife.cpp ----------------------------------------------------------------------------------
    void _process_knife(float dt, bool may_attack);
    void _start_melee(bool heavy);
    void _knife_hit();

    // --- weapon_grenades.cpp -------------------------------------------------------------------------------
    void _process_nade(float dt, bool may_attack);
    void run_throw(float dt);
    void _start_cook(float power);
    void _release_grenade();
    void _after_throw();
    void _blow_in_hand();
    void use_up_grenade(std::string_view kind);
    void take_kind(std::string_view kind);

    // --- weapon_scope.cpp ----------------------------------------------------------------------------------
    void aim(float target, bool wanted, float dt);
    void _scope_audio();
    void _update_breath(float dt);

    Damage damage_;        // of `def`
    struct Pull {          // the last one of the trigger, or of what knife and grenades have for a second one
        float counts = 0;  // [s] for which it still does
        bool due = false;  // its shot, stroke or throw has not begun
        int64_t step = -1;                 // the last step that saw the buttons
        std::string_view button = "fire";  // or "ads"
    } pull_;
    bool reload_due_ = false;                // asked for, perhaps while the gun was still being drawn
    std::string _throw_pending;              // the kind that the hand is about to let go
    std::optional<int> after_throw_;         // what the player has asked for meanwhile: a hand position
    std::vector<Ref<Object>> _dropped_mags;  // the oldest first
    Ref<Emitter> _barrel_smoke;              // hangs in the world
    struct Sway {
        float clock = 0;
        Vec2 now{0};  // [rad] to the side, up
    } sway_;
    SoundPlayer *shot_player_ = nullptr, *hit_player_ = nullptr, *strike_player_ = nullptr,
                *fx_player_ = nullptr, *zoom_player_ = nullptr;
};

}  // namespace game
