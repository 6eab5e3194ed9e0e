#pragma once
// Everything that drives: the car on four springs, the jet-ski on four floats. vehicle.cpp gives the order of the
// step, which only the machine that owns the vehicle runs, and only while it is awake: a parked one is frozen and
// costs nothing.
//     vehicle_kinds    the numbers of each kind
//     vehicle_forces   springs, tyres, water, steering
//     vehicle_crash    what it runs into and over, and its dents
//     vehicle_damage   hits, and the end
//     vehicle_look     lamps, paint, the engine's sound and spray
//     vehicle_fire     smoke and flames of a damaged car
//
//     Vehicle::spawn(match, "carro", beside_the_road, yaw, red);
#include <array>

#include "engine/net/late.h"
#include "engine/scene/particles.h"
#include "engine/scene/sound.h"
#include "game/shared/fighter.h"
#include "game/vehicles/vehicle_kinds.h"

namespace game {

class VehicleSkinFx;

class Vehicle : public VehicleBody {
public:
    static const Catalogue<VehicleDef> DEFS;
    static constexpr float SUSP_REST = 0.3f;    // [m] of a spring's mount above the wheel's middle
    static constexpr float SUSP_STATIC = 0.1f;  // [m] that its own weight presses a spring together
    static constexpr float SUSP_DROOP = 0.25f;  // [m] that a wheel sinks in the air
    static constexpr float MAX_STEER = 0.55f;   // [rad] of the front wheels
    static constexpr float MARK_STEP = 0.9f;    // [m] between tyre marks
    static constexpr float RUN_OVER_SPEED = 6, RUN_OVER_DAMAGE = 9999;
    static constexpr float BLAST_RADIUS = 9, BLAST_DAMAGE = 110, BLAST_EDGE = 15;
    static constexpr float CRASH_MIN = 7;  // [m/s] lost in a step
    static constexpr float CRASH_DAMAGE = 20;
    static constexpr int MAX_DENTS = 8;
    static constexpr float BURNS = 0.35f;  // below this share of its health

    const VehicleDef* def = nullptr;  // its row of the table; `fit` is its own
    Placed* model = nullptr;

    static Vehicle& spawn(Object& parent, std::string_view kind, Vec3 place, float yaw,
                          Color paint = {-1, 0, 0});
    static float hip_height(const Placed& soldier);  // [m] above the feet, to seat the soldier

    // --- driving -------------------------------------------------------------------------------------------
    void set_driver(Fighter* who) override;
    Transform seat_transform() const override { return seat_->world(); }
    Transform seat_transform_interpolated() const override { return seat_->drawn(); }
    std::string_view display_name() const override { return def ? def->name : "Carro 4x4"; }
    bool is_water_only() const override { return kind == "jetski"; }
    bool drowned() const override;
    float usable_dist(const Fighter& by) const override;
    void use(Fighter& by) override;

    // --- looks ---------------------------------------------------------------------------------------------
    std::vector<MaterialPtr> paint_mats;  // of the last paint
    void set_lights(bool on) override;
    void paint(Color color, float metal = -1, float rough = -1, bool solid = false);
    void paint_skin(std::string_view id) override;  // of BattlePass::CAR_PAINTS
    static MaterialPtr puff_material(Color color);  // of its smoke, spray and dust

    // --- harm ----------------------------------------------------------------------------------------------
    Ref<Object> last_attacker;  // gets the kill if the driver dies with the vehicle
    int get_team() const override { return driver ? driver->get_team() : -1; }
    std::optional<Vec3> get_aim_point() const override { return world()({0, fit.box_y, 0}); }
    DamageResult take_damage(float amount, Vec3 at, Object* attacker, const Damage& damage) override;
    Zone driver_zone(Vec3 hit) const;  // which part of the driver a hit there strikes
    void crash(float loss, Vec3 before);
    void dent(Vec3 at, float strength) override;
    void _destroy() override;

    // --- several machines ----------------------------------------------------------------------------------
    bool is_remote() const;
    void set_net_owner(int peer) override;
    void net_push(double at, const Transform& place) override;

    void enter() override;
    void step(float dt) override;
    void frame(float dt) override;

private:
    // --- vehicle.cpp ---------------------------------------------------------------------------------------
    void add_model();
    void measure_model();
    void add_shapes();
    void add_rider();
    void lean_with_ground();
    void wake_up();
    void follow_owner(float dt);
    Vec3 told_velocity() const;  // of a remote one
    void stand_at(Vec3 place);   // upright and still
    void right_itself(float dt);
    bool back_from_below();  // true: that took the step
    void come_to_rest(float dt);

    // --- vehicle_forces.cpp --------------------------------------------------------------------------------
    void push_wheels(float dt, float forward);
    void push_floats(float forward);
    void push_off(float forward);
    bool before_cliff() const;
    void work_free(float dt, float forward);
    void steer_body(float dt, float forward);
    void stay_upright();
    void pose(float dt, float forward);
    Hit below(Vec3 mount, Vec3 way) const;
    float tyre_grip(float dt);

    // --- vehicle_crash.cpp ---------------------------------------------------------------------------------
    void meet_walls();
    void notice_crash(float dt);
    const Vehicle* remote_that_stops(Vec3 lost) const;
    void meet_animals(Vec3 moves);
    void ram(Fighter& bear);
    bool carries(const Fighter& who) const;
    void run_over(float dt);

    // --- vehicle_damage.cpp --------------------------------------------------------------------------------
    void blast(Vec3 from, Object* by);
    void become_wreck();

    // --- vehicle_look.cpp ----------------------------------------------------------------------------------
    void add_effects();
    void add_lamps();
    void sound_engine(float forward);

    struct Wheel {
        Vec3 pos;  // its middle at rest
        Placed* node = nullptr;
        Vec3 base{0};  // where the model has it
        float spin = 0;
        float comp = SUSP_STATIC;  // [m] that its spring is pressed together
        bool front() const { return pos.z < 0; }
    };
    std::vector<Wheel> wheels_;
    float stiffness_ = 0, damping_ = 0;     // [N/m, N s/m] of a spring
    int wheels_down_ = 0, floats_wet_ = 0;  // in this step
    float steering_ = 0;                    // follows `steer`
    float lean_ = 0;                        // [rad] of the jet-ski
    float idle_t_ = 0, flip_t_ = 0;         // [s]
    float look_in_ = 0;                     // [s] until it looks again at the ground under it
    bool on_soft_ground_ = false;
    Vec3 home_{0};  // where it last stood parked

    Placed *seat_ = nullptr, *bar_ = nullptr;
    AnimatedBody* rider_ = nullptr;  // where shots find the driver
    Mat3 bar_rest_{1};
    Vec3 bar_axis_{0, 1, 0};

    struct Impact {
        struct Moment {
            Vec3 velocity, place;
        };
        std::optional<Moment> before;  // the last step; none after a jump or a rest
        float wait = 0;                // [s]
        int dents = 0;
    } impact_;
    struct Victim {
        Ref<Fighter> who;
        float left;  // [s]
    };
    std::vector<Victim> victims_;
    Ref<Fighter> last_driver_;
    float last_driver_t_ = 0;  // [s] for which the driver who has just got out is not hurt by it

    SoundPlayer3D* engine_ = nullptr;
    Placed* lamps_ = nullptr;
    Emitter* wake_ = nullptr;
    Ref<VehicleSkinFx> skin_fx_;
    Vec3 marked_ = kNowhere;  // the place up to which its tyres have left marks

    struct Snap {
        double at;
        Transform place;
    };
    std::vector<Snap> snaps_;  // states from its owner, the oldest first
    ShownTime shown_;
    float held_t_ = 0;  // [s] that the driver has tried in vain to move it; below 0: for so long it is helped
};

}  // namespace game
