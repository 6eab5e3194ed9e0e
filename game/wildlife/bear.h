#pragma once
// The cave bear: it sleeps at its lair, wakes when a fighter comes near or hurts it, chases the fighter, and goes
// home when that one is far from the lair. It fights, but stands in no match's list: nobody wins against it, and it
// never wins.
//
//     Bear& bear = Bear::spawn(match, lair);          // on every machine, in the order of the map's lairs
//     bear.died.connect(*this, [](Bear& it) { ... });
//
// The host's bears think; those of clients show what the host tells of them (BearState).
#include "engine/scene/sound.h"
#include "engine/tree/timing.h"
#include "game/shared/fighter.h"

namespace game {

class BearLook;

struct BearState {  // as the host sends it
    Vec3 pos{0};
    float yaw = 0, health = 0;
    bool awake = false;
    int swipes = 0;             // so far
    Fighter* killer = nullptr;  // of a dead one
};

class Bear : public Fighter {
public:
    static constexpr float MAX_HEALTH = 600;
    static constexpr float AGGRO = 14;    // [m] within which a fighter wakes it
    static constexpr float LEASH = 34;    // [m] from the lair, and 8 more: there it gives up
    static constexpr float SPEED = 6.8f;  // [m/s]
    static constexpr float SWIPE_DMG = 38;
    static constexpr float SWIPE_RANGE = 2.4f;  // [m]
    static constexpr float SWIPE_CD = 1.1f;     // [s]

    static Bear& spawn(Object& mode, Vec3 point);
    static const std::vector<Bear*>& all();  // of the match, dead ones too
    // A fighter who stood there, or `more` metres nearer, would wake a bear.
    static bool wakes_at(Vec3 place, float more = 0);
    static SoundPtr _roar_sound();
    static void warm();  // makes everything that the first bear needs

    Bear();
    Vec3 lair{0};
    bool awake = false;
    Signal<Bear&> died;
    Ref<Object> hoard;  // the chest beside a dead one

    BearState state() const;
    void follow(const BearState& told);

    std::optional<Vec3> get_aim_point() const override;
    std::optional<Vec3> get_head_point() const override;
    const Body* extra_hit_body() const override { return hit_box_; }
    DamageResult take_damage(float amount, Vec3 at, Object* attacker, const Damage& damage) override;
    void respawn_at(Vec3) override {}
    void set_inactive() override {}
    void teleport_to(Vec3 place) override;

    void enter() override;
    void leave() override;
    void step(float dt) override;
    void frame(float dt) override;

private:
    void leave_vehicles();
    void choose_target();
    void walk(float dt);
    void move_feet(float dt);
    bool is_deep(Vec3 way) const;  // true: the sea is a step ahead
    bool behind_wall(const Fighter& one) const;
    void swipe();
    void show_swipe();
    void roar();
    void _wake();
    void _die(Object* attacker);
    void fall_dead();

    Ref<Fighter> target_;
    Ref<Object> killer_;
    float swipe_in_ = 0;  // [s]
    int swipes_ = 0;
    std::optional<BearState> told_;
    // The body that walks for the bear and is as wide as it; fighters' bodies are thin.
    CharacterBody* feet_ = nullptr;
    StaticBody* hit_box_ = nullptr;
    BearLook* look_ = nullptr;
    SoundPlayer3D* roar_ = nullptr;
};

}  // namespace game
