#pragma once
// Everything that flies and goes off: hand grenades, rockets, the bombs of an air raid. Each machine flies its own
// copy, and each copy only hurts fighters of that machine.
//     grenade          flight and fuses
//     grenade_blast    the damage of what goes off at once
//     grenade_fire     a molotov's seconds of fire
//     grenade_clouds   smoke that hides, and the flash
//     blast_effects    what an explosion looks and sounds like
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/light.h"
#include "engine/scene/sound.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/fighter.h"

namespace game {

class Grenade : public RigidBody {
public:
    static constexpr float FRAG_RADIUS = GrenadeKind().radius;
    static constexpr float SMOKE_TIME = 16, SMOKE_RADIUS = 4.6f;
    static constexpr float FLASH_RADIUS = 26, FLASH_MAX_TIME = 4;
    static constexpr float FIRE_RADIUS = 3.4f, FIRE_TIME = 7, FIRE_DPS = 40, FIRE_TICK = 0.25f;
    static constexpr float MOLOTOV_MAX_FLIGHT = 3.5f, MOLOTOV_DIRECT = 20, MOLOTOV_DIRECT_R = 1;
    static constexpr float ROCKET_SPEED = 75, ROCKET_DIRECT = 150, ROCKET_DAMAGE = 130, ROCKET_RADIUS = 4.5f,
                           ROCKET_LIFE = 4;
    static constexpr float FLIGHT_DAMPING = 0.1f;  // share of a throw's speed that a second takes
    static constexpr float BOMB_FALL = 1, BOMB_RADIUS = 10, BOMB_DAMAGE = 170;

    std::string kind = "frag";  // of WeaponData::GRENADES; or "rocket", "air_bomb"
    Ref<Fighter> thrower;       // null: an air bomb, or the thrower is gone
    float _t = 0;               // [s] age, with the time that it was held with its pin drawn
    bool _done = false;         // its fuse has run

    // Throws it into the thrower's world. `cook`: [s] that its fuse has burnt already.
    static Grenade& throw_from(Fighter& thrower, std::string_view kind, Vec3 start, Vec3 velocity,
                               float cook = 0);
    static Grenade& rocket(Fighter& shooter, Vec3 start, Vec3 direction);
    static Grenade& air_bomb(Object& parent, Vec3 ground);

    void add_trail(std::string_view look);  // one of RankRewards::GRANADAS; any other id leaves no trail

    static Vec3 aim_velocity(Vec3 from, Vec3 to);             // of a throw that reaches the point
    static const GrenadeKind& row_of(std::string_view kind);  // a frag's for one that is unknown
    static bool cooks(std::string_view kind) { return row_of(kind).set_off == GrenadeKind::SetOff::fuse; }
    static float fuse_of(std::string_view kind) { return row_of(kind).fuse; }
    float danger() const;                                              // [m] within which it hurts
    static std::unique_ptr<Placed> make_model(std::string_view kind);  // in its size, centred
    static void warm_effects();  // makes fire and blasts ready, before the first one needs them

    // What bots keep away from, and what hides fighters.
    static const std::vector<Ref<Grenade>>& live_frags();
    static const std::vector<Ref<Grenade>>& live_fires();
    static bool smoke_blocks(Vec3 a, Vec3 b);
    static bool smoke_near(Vec3 place, float within);

    // An explosion with the size and the sounds of that kind; also for a vehicle that is destroyed.
    static void _explosion_effects(Object& parent, Vec3 point, std::string_view kind);

    void enter() override;
    void step(float dt) override;

private:
    static Grenade& launch(Object& world, std::unique_ptr<Grenade> made, Vec3 start, Vec3 velocity);
    void ready_thrown();
    void ready_rocket();
    void ready_air_bomb();
    void touch();
    bool lies() const;
    void thrown_step();
    void go_off();
    void rocket_step(float dt);
    Vec3 rocket_strikes(Vec3 from, Vec3 to) const;  // kNowhere: nothing
    void leave_puff();

    // --- grenade_blast.cpp ---------------------------------------------------------------------------------
    bool spares(const Object& body) const;  // true for allies of the thrower, though not for the thrower
    static bool is_open(Vec3 from, Vec3 to, const Body* struck);  // bars and fences do not count
    static float height_of(const Object& body);  // [m], lower of a fighter that crouches or lies
    void _direct_hit(float damage, float reach);
    void _explode();

    // --- grenade_fire.cpp ----------------------------------------------------------------------------------
    void _start_fire();
    void go_out();  // in water
    void _fire_effects();
    void _burn(float dt);
    void burn_all();

    // --- grenade_clouds.cpp --------------------------------------------------------------------------------
    void _pop_flash();
    void _pop_smoke();

    bool _burning = false;                               // it has touched something, and goes off at once
    float _fire_left = 0, _fire_tick = 0, _trail_t = 0;  // [s]
    Placed* _bomb_mesh = nullptr;
    PointLight* fire_light_ = nullptr;
};

}  // namespace game
