#pragma once
// A soldier whom the machine plays, as the modes see it: what they give it, what they order, what they ask. Makers
// (makers.h) makes the real one; this one alone stands where it is put and can be shot.
#include "game/shared/fighter.h"
#include "game/shared/replica.h"

namespace game {

class BotSoldier : public Fighter, public Replica {
public:
    // --- given before it enters or between rounds ----------------------------------------------------------
    bool night = false;  // the match is played in the dark
    int frags = 1, smokes = 1, molotovs = 0, bandages = 0, plates = 0;
    // What these are: the kind that the bot took last.
    std::string_view blast_kind = "frag", smoke_kind = "smoke", fire_kind = "molotov";
    bool has_lantern = false, has_syringe = false;
    int rarity = 0;  // of its gun, if the bot has found that one
    float damage_factor = 0.7f, base_damage_mult = 0.7f;
    virtual void random_level() {}
    virtual void show_name(bool /*on*/) {}
    virtual void show_ally_mark() {}
    virtual void set_weapon(std::string_view id, std::string_view optic_id = "?",
                            std::string_view skin = {}) {
        weapon_id = id, optic = optic_id == "?" ? "" : optic_id, gun_skin = skin;
    }
    virtual std::string_view in_hand() const { return weapon_id; }
    virtual void set_special(std::string_view /*"faca", "molotov", "granada" or ""*/) {}  // in gun game
    bool has_primary() const;

    // --- from the sky --------------------------------------------------------------------------------------
    virtual void board_plane(Placed& /*plane*/) {}
    virtual void jump_from_plane(Vec3 /*toward*/) {}
    virtual void drop_from_sky(Vec3 /*toward*/) {}

    // The same life in a new round: healed, with all that the bot has, and without its last enemy.
    virtual void go_on_at(Vec3 place) { teleport_to(place), health = max_health; }
    virtual void find_footing() {}  // a bot that hangs in the air or in the ground is put where one can walk

    // --- orders --------------------------------------------------------------------------------------------
    virtual void _back_to_objective() {}  // the bot asks the mode anew where to go
    virtual void alert(Vec3 /*danger*/) {}
    virtual void hunt(Vec3 /*place*/, float /*seconds*/) {}
    // False: the bot has no smoke left, or has just thrown some.
    virtual bool smoke_at(Vec3) { return false; }
    virtual void work(float /*seconds*/) {}  // stands still, crouched, with busy hands

    // --- how it is doing -----------------------------------------------------------------------------------
    virtual Fighter* target() const { return nullptr; }
    virtual float since_threat() const { return 1000; }  // [s]
    virtual bool advances() const { return true; }       // the bot neither fights nor hides

    float damage_mult() const override { return damage_factor; }
    DamageResult take_damage(float amount, Vec3 at, Object* attacker, const Damage& damage) override;
    void respawn_at(Vec3 place) override;
    void set_inactive() override;
    void teleport_to(Vec3 place) override { set_position(place); }
};

// A person of another machine who will not come back: only the body is left, and the name in the list.
inline bool has_left(const Fighter& who) {
    const auto* bot = dynamic_cast<const BotSoldier*>(&who);
    return bot && bot->puppet && bot->net_code == 0;
}

// Whether a person plays this fighter, here or on another machine.
inline bool is_person(const Fighter& who) {
    const auto* bot = dynamic_cast<const BotSoldier*>(&who);
    return !bot || (bot->puppet && bot->net_code > 0);
}

}  // namespace game
