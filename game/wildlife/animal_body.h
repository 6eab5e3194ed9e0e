#pragma once
// One animal of the farm or of a house: where it is and what it is about to do. Bullets and cars fell it, and fighters
// bump into the large ones; blades, blasts and fire do nothing to it.
#include "engine/physics/physics.h"
#include "game/shared/damage.h"
#include "game/shared/game_map.h"

namespace game {

class AnimalLook;
class Fighter;

struct AnimalKind {
    std::string_view id;
    int in_pen;            // how many a pen holds
    float wander, flight;  // [m/s]
    Vec3 box;              // [m] width, height, length
    static const AnimalKind& of(std::string_view id);
};

class AnimalBody : public StaticBody, public Damageable {
public:
    static constexpr float CAT_REACH = 2.8f;  // [m] from its spot

    AnimalBody(const AnimalKind& kind, AnimalPen home);

    const AnimalKind& kind;
    const AnimalPen pen;  // a cat's is the floor round its spot
    bool alive = true;
    float panic = 0;  // [s] left of its flight
    Vec3 dir{0, 0, 1};
    float walk = 0;              // [s] until it chooses anew
    bool moving = false;         // it has chosen to walk
    AnimalLook* look = nullptr;  // without a display there is none

    void _step_animal(float dt, const GameMap& map, bool seen);
    void flee(Vec3 from);
    void give_way(const Fighter& to);  // small ones do, and nobody stumbles over them
    bool is_small() const { return kind.box.y < 0.5f; }

    DamageResult take_damage(float amount, Vec3 at, Object* attacker, const Damage& damage) override;
    bool is_alive() const override { return alive; }
    int get_team() const override { return -99; }  // nobody's ally

private:
    bool is_cat() const { return kind.id == "gato"; }
    Vec3 in_pen(Vec3 way) const { return from_yaw(-pen.yaw) * way; }
    Vec3 way_home(Vec3 at) const;  // the next point of the way, in the pen's frame
    void keep_off_fence();
    bool keep_off_things(float way);  // false: it stands in a corner
    float run(float dt);
    float wander(float dt);
    bool walk_on(float way, const GameMap& map);  // false: it turns back
    void hit_animal(Vec3 fling);

    float beside_ = -kForgets;  // [s] that it still goes along the thing in its way
    float side_ = 1;            // the side on which it passes that thing
    static constexpr float kForgets = 2;
};

}  // namespace game
