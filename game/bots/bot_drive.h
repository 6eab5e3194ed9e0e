#pragma once
// A bot whose goal is far away drives there: to a free car, along the roads, and out again near the goal.
#include <vector>

#include "game/shared/navigation.h"
#include "game/shared/vehicle.h"

namespace game {

class Bot;

class BotDriving {
public:
    explicit BotDriving(Bot& bot) : me(bot) {}
    void choose_habits();              // once, as the bot enters the match
    bool _vehicle_think();             // true: the bot is on its way to a car and decides nothing else
    void forget_vehicle();             // the car that the bot was on its way to
    void board(VehicleBody& car);      // to drive it
    void take_seat(VehicleBody& car);  // also as a replica, which another machine drives
    void leave_seat();
    void _seat();           // moves the bot to where its seat is now
    void _drive(float dt);  // a step at the wheel
    void end(bool forced);  // forced: the bot goes nowhere yet

private:
    bool walk_to_vehicle();
    bool wants_to_drive();
    VehicleBody* free_vehicle() const;
    void renew_route(float dt);
    bool gets_out() const;
    void steer(float dt);
    void mind_obstacles(VehicleBody& car, float path);
    void _drive_path_ready(Navigation::Path path, Vec3 to);
    static std::vector<Vec3> _road_route(Vec3 from, Vec3 to);

    Bot& me;
    Ref<VehicleBody> goal_;  // reserved; the bot walks to it
    float check_ = 0;        // [s] until the bot looks for a car again
    int lover_ = -1;         // 1 likes to drive, 0 never does, -1 has not been asked
    Vec3 offset_{0};         // from the middle of the zone to where the bot wants to go, at most 1 long
    float stop_ = 60;        // [m] from the end of the way at which the bot gets out
    float hips_ = 0.9f;      // [m] above the bot's feet
    struct Trip {
        std::vector<Vec3> path;
        size_t next = 0;                           // point of the path
        float repath = 0, stuck = 0, reverse = 0;  // [s]
        float clear = 0;                           // [s] until the bot looks again whether the way is free
        int fails = 0;                             // times that the car got stuck
        Vec3 dest{0};
    } trip_;
};

}  // namespace game
