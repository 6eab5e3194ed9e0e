#pragma once
// At the wheel: he sits, his keys are the car's, and a camera follows behind it.
#include "game/player/activity.h"
#include "game/shared/vehicle.h"

namespace game {

class Driving : public Activity {
public:
    explicit Driving(Player& player) : Activity(player, Turn::busy) {}
    bool get_in(VehicleBody& car);
    void get_out(bool forced);  // forced: he takes none of its speed along
    bool just_changed() const;
    void look(float yaw, float pitch);  // turns the camera by so much
    void update_ghost(float dt);        // in every step, whatever he does: of the car that he has just left

    bool step(float dt, Vec2) override;
    bool place_camera(float dt) override;
    void end() override { get_out(true); }
    std::string_view name() const override { return seated_ ? "Dirigindo" : ""; }

private:
    void follow_seat();
    void show_body(bool seated);
    void seat_body() const;
    void pass_through(VehicleBody* car);  // the one that he has just left
    void push_out(Vec3 half, float dt);

    bool seated_ = false;
    float changed_ = -10;                     // [s] on his clock
    float hips_ = 0.9f;                       // [m] above his feet
    float yaw_ = 0, pitch_ = 0, looked_ = 0;  // of the camera; s since he turned it
    float heading_ = 0, reach_ = 0;           // that it follows; m behind the car
    Ref<VehicleBody> ghost_;
    float ghost_t_ = 0;
};

}  // namespace game
