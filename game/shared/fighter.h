#pragma once
// Fighters: the player, the bots, and the bots that stand for people on other machines. The match, the HUD, the kill
// cam and the weapons know all of them by this.
#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "engine/physics/physics.h"
#include "game/shared/damage.h"
#include "game/shared/doing.h"
#include "game/shared/vehicle.h"

namespace game {

class Fighter : public CharacterBody, public Damageable, public Doing {
public:
    int team = 0;  // -1 on the training range
    std::string display_name = "Voce";
    float health = 100, max_health = 100, armor = 0;
    int kills = 0, deaths = 0;
    float time = 0;                             // [s] the fighter's own clock
    float since_damage = 99;                    // [s]
    bool has_revida = false;                    // carries a return token
    bool off_roof = false;                      // opened the parachute in an ordinary fall
    Ref<VehicleBody> vehicle;                   // that the fighter drives
    std::map<Ref<Object>, float> dealt, taken;  // damage since the last respawn

    // --- where others aim, and what their bullets meet; by its posture --------------------------------------
    Vec3 eye_point() const { return world_position() + eyes_of(*this, rotation().y); }
    std::optional<Vec3> get_aim_point() const override;
    std::optional<Vec3> get_head_point() const override { return eye_point(); }
    // The body of a fighter who crouches, lies, swims or falls; to be called in each step. The upright one still walks,
    // and stops whoever walks into it.
    void lay_body();

    bool is_alive() const override { return alive; }
    int get_team() const override { return team; }
    bool is_skydiving() const { return sky_state != SkyState::NONE; }
    bool arrives() const { return is_skydiving() && !off_roof; }  // from the plane, or back into the match
    virtual float damage_mult() const { return 1; }  // factor on the damage of its shots and strokes
    virtual void respawn_at(Vec3 place) = 0;
    virtual void set_inactive() = 0;  // out of play
    virtual void teleport_to(Vec3 place) = 0;
    virtual void blind(float /*seconds*/) {}  // by a flash; the player's HUD is told instead
    virtual bool enter_vehicle(VehicleBody&) { return false; }
    virtual void exit_vehicle(bool /*forced*/) {}

    // --- the protection of a return to life: it ends with the first shot, stroke or throw -------------------
    static constexpr float SPAWN_SHIELD = 3;  // [s]
    void give_spawn_shield() { shield_end_ = time + SPAWN_SHIELD; }
    void drop_spawn_shield() { shield_end_ = time; }
    float shield_left() const { return alive ? std::max(shield_end_ - time, 0.0f) : 0; }
    bool is_shielded() const { return shield_left() > 0; }

    // --- for cameras in its place or behind it -------------------------------------------------------------
    bool spectated = false;  // somebody watches: it moves at the full rate

    // The player of this machine.
    static Fighter* local() { return Game::current().scene_state<Local>().fighter.get(); }
    void make_local() { Game::current().scene_state<Local>().fighter = this; }

private:
    float shield_end_ = -10;  // [s] on its own clock
    AnimatedBody* limbs_ = nullptr;
    Shape shape_{};  // that the limbs have
    struct Local {
        Ref<Fighter> fighter;
    };
};

inline bool is_ally(const Damageable& a, const Damageable& b) {
    return a.get_team() >= 0 && a.get_team() == b.get_team();
}

}  // namespace game
