#pragma once
// The rules of the fight: hit detection, hitscan bullets, damage. Every bullet and every stroke of a knife goes
// through here, whatever deals it.
//
// A bullet flies until it strikes. The body that it strikes works out from the bullet's line which of its zones that
// was (`hit_zone`), and shares the damage out between armour and health (`split_damage`).
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/physics/physics.h"
#include "game/core/sound/combat_sounds.h"
#include "game/shared/fighter.h"
#include "game/weapons/hit_effects.h"

namespace game {

struct ShotResult {
    Vec3 end{0};             // where the bullet stopped
    bool hit = false;        // it has struck something
    bool target = false;     // that was a body that can be hurt, even an ally's
    Vec3 normal{0};          // of the first surface struck
    DamageResult result{};   // of the first body; empty for allies
    DamageResult pierced{};  // of a second one behind it
};

struct MeleeResult {
    bool hit = false;
    bool target = false;  // a living enemy
    DamageResult result{};
    bool backstab = false;
    Vec3 pos{0}, normal{0};
    Ref<Placed> body;  // what was struck
};

struct ArmorSplit {
    float armor = 0, health = 0;  // to take away
    float total = 0;              // what counts as dealt
};

struct Volley {  // one pull of the trigger
    static constexpr size_t TRACERS = 3;

    Fighter& shooter;
    Vec3 eye;                         // where the bullets leave from
    std::vector<Vec3> directions;     // one for each bullet
    std::optional<Vec3> muzzle = {};  // where the tracers leave from; none: they are not seen here
    std::string_view look = {};       // of the tracers
    size_t tracers = TRACERS;         // of its first bullets; others are told of as many
};

class Combat : public CombatSounds, public HitEffects {
public:
    static constexpr float HEAD_RADIUS = 0.14f;  // [m]
    static constexpr float DROP_G = 9.8f;
    static constexpr float DROP_STEP = 60;        // [m] of a falling bullet's way
    static constexpr float DROP_MIN_RANGE = 100;  // [m] bullets of guns with less range fly straight
    static constexpr int MAX_SOFT_LAYERS = 3;

    // --- attacks -------------------------------------------------------------------------------------------
    static std::vector<ShotResult> fire(const Volley& volley, const Damage& damage);
    // Shows a shot of another machine: its tracers, and balls that the bullets kick.
    static void show_shot(Fighter& shooter, Vec3 muzzle, std::span<const Vec3> ends,
                          std::string_view look = {});
    static ShotResult fire_bullet(Fighter& shooter, Vec3 from, Vec3 dir, const Damage& def);
    static MeleeResult melee(Fighter& attacker, Vec3 from, Vec3 dir, float reach, float damage,
                             float back_damage, const Damage& def);

    // --- what a hit does -----------------------------------------------------------------------------------
    // `feet` is the body's place on the ground, `hips` a height of the world.
    static Zone hit_zone(Vec3 hit, Vec3 head, Vec3 feet, float hips);
    // The same for a fighter whose trunk and legs are not upright.
    static Zone bent_zone(Vec3 hit, Vec3 head, const Fighter& body);
    static bool is_head_hit(Vec3 hit, Vec3 head);
    static ArmorSplit split_damage(float amount, Zone zone, const Damage& damage, float armor,
                                   float max_health);
    // Takes the damage from armour and health; true when that breaks the armour.
    static bool wear_down(Fighter& victim, const ArmorSplit& split, const Damage& damage);
    static float base_damage(const Damage& damage);
    static float zone_mult(const Damage& damage, Zone zone);
    static float damage_at(const Damage& damage, float distance);  // before zone and armour
    // Direction of the bullet that is being applied; zero for everything else, such as blasts and knives.
    static Vec3 shot_dir();

    // --- the way of a bullet -------------------------------------------------------------------------------
    // What bullets, blades and glances meet. Fighters are met where their trunk and legs are, and not where they would
    // stand. A car's cab is open, and only blades strike its bars.
    static Hit meet(Vec3 from, Vec3 to, const Query& query, bool blade = false);
    static float drop_at(const Damage& def, float distance);  // [m] below the line of the barrel
    static std::vector<Vec3> bullet_path(Vec3 from, Vec3 dir, const Damage& def);

    // --- who is who ----------------------------------------------------------------------------------------
    static Placed& owner_of(Body& body);  // the fighter, or thing, for whom a hit on this body counts
    static bool is_ally(const Object& a, const Object& b);
    static float mode_damage_scale();
};

}  // namespace game
