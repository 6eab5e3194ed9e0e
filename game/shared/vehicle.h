#pragma once
// Cars and jet-skis, as drivers, guns and the other machines know them. A driver boards by its own enter_vehicle(),
// which calls set_driver(), and then writes the three controls in every step.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/physics/physics.h"
#include "game/shared/damage.h"
#include "game/shared/usable.h"

namespace game {

// Sizes and places in its own space [m]: x to the right, front toward -z, the ground under its middle at 0.
struct VehicleFit {
    Vec3 box{1.9f, 1.15f, 4.7f};  // size of the box that collides, and of the footprint
    float box_y = 1;              // height of the box's middle
    float com_y = 0.55f;          // centre of mass
    std::vector<Vec3> wheels;     // the middle of each
    std::vector<Vec3> floats;     // points where water carries it
    float radius = 0;             // of a wheel
    Vec3 seat{-0.42f, 0.95f, 0.25f};
    Vec3 exit{-2, 0, 0.2f};
    float cam_dist = 7.5f, cam_h = 2.6f;
    struct Box {
        Vec3 size, center;
    };
    std::optional<Box> cab;  // on top of the box
};

class VehicleBody : public RigidBody, public Damageable, public Usable {
public:
    std::string kind = "carro";  // or "jetski"
    bool alive = true;           // false: a wreck
    float health = 650, max_health = 650;

    // --- driving -------------------------------------------------------------------------------------------
    Ref<Fighter> driver;
    Ref<Fighter> reserved_by;  // a bot that is on its way to it
    float throttle = 0;        // -1 to 1, forward positive
    float steer = 0;           // -1 to 1, to the right positive
    bool handbrake = false;
    bool lights_on = false;
    virtual void set_driver(Fighter* who);  // null: nobody drives it any more
    virtual void set_lights(bool on);
    virtual Transform seat_transform() const { return world(); }
    virtual Transform seat_transform_interpolated() const { return world(); }  // as it is drawn
    VehicleFit fit;
    // Its place in the shapes. People run into the cab and stand on its bars, but above the doors it is open: bullets and
    // glances pass.
    int open_cab = -1;
    // No fighter takes the seat that is down, falls from the sky or drives already. The host asks this too.
    bool may_board(const Fighter& who) const;
    bool has_occupant(const Fighter& who) const { return driver == &who; }
    Vec3 exit_point() const { return world()(fit.exit); }
    float speed() const { return glm::length(velocity()); }  // [m/s]
    float forward_speed() const { return glm::dot(velocity(), forward()); }
    virtual std::string_view display_name() const { return "Carro 4x4"; }
    virtual bool is_water_only() const { return false; }
    virtual bool drowned() const { return false; }  // it can no longer be driven

    // --- its looks -----------------------------------------------------------------------------------------
    Color paint_color{-1, 0, 0};  // red below 0: none
    virtual void paint_skin(std::string_view /*id*/) {}
    virtual void dent(Vec3 /*in its own space*/, float /*strength, 0 to 1*/) {}

    // --- on several machines: one of them drives it, the others follow -------------------------------------
    int net_id = -1, net_owner = 1;
    virtual void set_net_owner(int peer) { net_owner = peer; }
    // Where its own machine had it, dated by the clock of this one (engine/net/late.h).
    virtual void net_push(double /*at*/, const Transform&) {}
    virtual void _destroy();

    DamageResult take_damage(float, Vec3, Object*, const Damage&) override { return {}; }
    bool is_alive() const override { return alive; }
    float usable_dist(const Fighter&) const override { return kInfinity; }
    std::string use_label(const Fighter&) const override {
        return "[F] Dirigir " + std::string(display_name());
    }
    void use(Fighter&) override {}

    void enter() override;
    void leave() override;
    static const std::vector<VehicleBody*>& all();  // all vehicles of the match, wrecks too, the oldest first
};

}  // namespace game
