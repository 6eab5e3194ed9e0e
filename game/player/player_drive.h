#pragma once
// The player at the wheel: sits in the seat, steers the car by keys, and is shown by a camera that follows behind.
#include "game/player/activity.h"
#include "game/shared/vehicle.h"

namespace game {

class Driving : public Activity {
public:
    explicit Driving(Player& player) : Activity(player, Turn::busy) {}
    bool get_in(VehicleBody& car);
    void get_out(bool forced);  // forced: the player takes none of the car's speed along
    bool just_changed() const;
    void look(float yaw, float pitch);  // turns the camera by so much
    // To be called in every step, whatever the player does: lets go of the car that was just left.
    void update_ghost(float dt);

    bool step(float dt, Vec2) override;
    bool place_camera(float dt) override;
    void end() override { get_out(true); }
    std::string_view name() const override { return seated_ ? "Dirigindo" : ""; }

private:
    void follow_seat();
    void show_body(bool seated);
    void seat_body() const;
    void pass_through(VehicleBody* car);  // lets the player through the car that was just left
    void push_out(Vec3 half, float dt);

    bool seated_ = false;
    float changed_ = -10;                     // [s] on the player's clock
    float hips_ = 0.9f;                       // [m] above the feet
    float yaw_ = 0, pitch_ = 0, looked_ = 0;  // of the camera; [s] since the player last turned it
    float heading_ = 0, reach_ = 0;  // direction that the camera follows; [m] that it stays behind the car
    Ref<VehicleBody> ghost_;
    float ghost_t_ = 0;
};

}  // namespace game
