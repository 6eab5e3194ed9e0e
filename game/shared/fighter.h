#pragma once
// Fighters: the player, bots, and the bots that stand for remote people. The match, the HUD, the kill cam and
// the weapons know them by this.
#include <map>
#include <string>
#include <vector>

#include "engine/physics/physics.h"
#include "game/shared/damage.h"

namespace game {

enum class State : uint8_t { NORMAL, SLIDING, MANTLING, ZIPLINE, VEHICLE };  // the numbers travel
enum class SkyState : uint8_t { NONE, PLANE, FREEFALL, CHUTE };

class Fighter : public CharacterBody, public Damageable {
public:
    int team = 0;  // -1 on the training range
    std::string display_name = "Voce";
    bool alive = true, downed = false;
    float health = 100, max_health = 100, armor = 0;
    int kills = 0, deaths = 0;
    float time = 0;              // its own clock, s
    float last_shot_time = -10;  // on that clock
    bool is_crouching = false, is_prone = false;
    bool flashlight_on = false, night_vision_on = false, underwater = false, swimming = false;
    float since_damage = 99;  // s
    bool has_revida = false;  // carries a return token
    State state = State::NORMAL;
    SkyState sky_state = SkyState::NONE;
    Ref<Object> vehicle;                        // that it drives
    std::map<Ref<Object>, float> dealt, taken;  // damage since the last respawn

    bool is_alive() const override { return alive; }
    int get_team() const override { return team; }
    bool is_skydiving() const { return sky_state != SkyState::NONE; }
    virtual bool is_shielded() const { return false; }
    virtual void give_spawn_shield() {}
    virtual bool is_silenced() const { return false; }  // of the gun in hand
    virtual float damage_mult() const { return 1; }     // of its shots and strokes
    virtual void respawn_at(Vec3 place) = 0;
    virtual void set_inactive() = 0;  // out of play
    virtual void teleport_to(Vec3 place) = 0;
    virtual void blind(float /*seconds*/) {}  // by a flash; the player's HUD is told instead
    virtual bool enter_vehicle(Object&) { return false; }
    virtual void exit_vehicle(bool /*forced*/) {}
};

inline bool is_ally(const Damageable& a, const Damageable& b) {
    return a.get_team() >= 0 && a.get_team() == b.get_team();
}

// What can be used by the interact key: doors, ropes, vehicles. They stand in Group::usable.
class Usable {
public:
    virtual ~Usable() = default;
    virtual float usable_dist(
        const Fighter& by) const = 0;  // the nearest wins; infinite while it cannot be used
    virtual std::string use_label(const Fighter& by) const = 0;
    virtual void use(Fighter& by) = 0;
};

}  // namespace game
