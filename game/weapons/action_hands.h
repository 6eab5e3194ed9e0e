#pragma once
// Hands that are busy with something other than the weapon: they pull the body over a ledge, steer a fall or a
// parachute, heal, arm or defuse the charge, swim. Each set is built when it is first needed.
#include <string>
#include <string_view>

#include "engine/tree/placed.h"

namespace game {
using namespace engine;

class Weapon;
struct HandPose;

class ActionHands {
public:
    // Most sets stay still in view, under the weapon; those of the sky follow `held`, the pose of what is in
    // hand.
    ActionHands(Weapon& weapon, Placed& held) : weapon_(weapon), held_(held) {}

    void update(float dt);
    bool busy() const;  // the weapon is out of the way

private:
    struct Set {  // a hand on each side
        Placed *root = nullptr, *right = nullptr, *left = nullptr;
        Placed* hand(int side) const { return side > 0 ? right : left; }
        void show(bool on) const {
            if (root) root->set_visible(on);
        }
        void drop();
    };
    Set make_set(Placed& parent, Vec3 right) const;

    // --- action_hands.cpp ----------------------------------------------------------------------------------
    void _update_mantle_hands();
    void _build_mantle_hands();
    void _update_sky_hands(float dt);
    void _build_sky_hands(std::string_view mode);
    void _update_swim_hands(float dt);
    void build_swim_hands();

    // --- action_hands_heal.cpp -----------------------------------------------------------------------------
    void _update_heal_hands(float dt);
    void _build_heal_hands(const std::string& kind);
    void build_plate();
    void build_pills();
    void build_injector();
    void heal_arms(std::initializer_list<HandPose> poses);
    void fit_plate(float p);
    void take_pill(float p);
    void inject(float p);

    // --- action_hands_charge.cpp ---------------------------------------------------------------------------
    void build_arming();
    void build_defusing();
    void build_charge(Vec3 at, Color lit);
    void build_wires();
    void build_pliers();
    void arm_charge(float p);
    void defuse_charge(float p);

    Weapon& weapon_;
    Placed& held_;
    Set mantle_, sky_, swim_;
    std::string _sky_mode;  // "fall", "chute", or empty
    float _sky_t = 0, _swim_t = 0;

    Placed* heal_root_ = nullptr;
    std::string _heal_mode;
    struct HealParts {
        Placed *c4 = nullptr, *screen = nullptr, *finger = nullptr;
        Placed *pliers = nullptr, *jaws[2] = {};
        struct Wire {
            Placed *whole = nullptr, *cut = nullptr;
        } wires[3];
        Placed *plate = nullptr, *bottle = nullptr, *pill = nullptr, *pill_hand = nullptr;
        Placed *injector = nullptr, *plunger = nullptr;
    } parts_;
};

}  // namespace game
