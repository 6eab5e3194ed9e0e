#pragma once
// What hurts a body, and what came of it. Every body that can be hurt takes a Damage and answers a DamageResult.
#include <optional>
#include <string>
#include <string_view>

#include "engine/tree/placed.h"
#include "game/core/tables/zone_damage.h"

namespace engine {
class Body;
}

namespace game {
using namespace engine;

struct WeaponDef;

enum class Zone : uint8_t { none, cabeca, peito, bracos, pernas };  // where a body was hit

struct Damage {
    std::string name;               // name of the weapon, as shown; or "Fogo", "Queda", ...
    std::optional<ZoneDamage> dmg;  // of one bullet by zone
    float damage = 0;               // where there is no dmg
    float head_mult = 1;
    std::string model;       // weapon family
    bool head_kill = false;  // a hit in the head kills outright
    bool ignore_armor = false;
    bool storm = false;        // all of it goes to health, and never puts a fighter down
    bool sniper_bomb = false;  // a sniper's bullet in bomb rounds
    bool non_lethal = false;   // leaves at least 1 health
    bool melee = false;
    bool blast = false;      // of a grenade or rocket: it throws bodies, and tears cars apart
    bool penetrate = false;  // the bullet goes on to a second body
    bool silenced = false;
    Zone force_zone = Zone::none;  // the zone that was hit, where the hit's place does not decide it
    Vec3 fling{0};                 // [m/s] that it gives a body that it kills
    float range = 0, range_near = 0, range_far = 0, min_mult = 1;  // [m, m, m, factor]
};
Damage damage_of(const WeaponDef& weapon);

struct DamageResult {
    bool hurt = false;  // false: the hit had no effect at all
    bool killed = false, headshot = false;
    bool downed = false;  // went down with a syringe instead of dying
    bool vehicle = false;
    Zone zone = Zone::none;
    explicit operator bool() const { return hurt; }
};

class Damageable {
public:
    virtual ~Damageable() = default;
    // `attacker` is what dealt it, or null; `at` is a point of the world.
    virtual DamageResult take_damage(float amount, Vec3 at, Object* attacker, const Damage& damage) = 0;
    virtual bool is_alive() const = 0;
    virtual int get_team() const { return -1; }  // equal teams of 0 or more are allies
    virtual std::optional<Vec3> get_aim_point() const { return {}; }
    virtual std::optional<Vec3> get_head_point() const { return {}; }
    // A lean or head box that belongs to it.
    virtual const engine::Body* extra_hit_body() const { return nullptr; }
};

}  // namespace game
