#pragma once
// A bot on its way from the plane to the ground: it falls toward its goal, dives when that is near, and knows when to
// open its parachute.
#include "game/shared/fighter.h"

namespace game {

class Bot;

class BotSkyDrop {
public:
    explicit BotSkyDrop(Bot& bot) : me(bot) {}
    void board(Placed& plane);
    void jump(Vec3 toward);  // out of the plane
    void drop(Vec3 toward);  // from where the bot is
    void step(float dt);
    void end();             // in the air, whatever ends it
    void fall_to_ground();  // at once

    // Of replicas too.
    void show_canopy();
    void lose_canopy(bool into_the_wind);  // false: it is gone at once

private:
    void decide_in_air();
    void review_landing();
    void turn_back();
    void steer_in_air(float dt);
    void open_chute();
    void cut_chute();
    void sway_canopy(Vec3 wished, float dt);
    void probe_ground();
    float solid_below() const;
    void land(Vec3 place);

    Bot& me;
    Ref<Placed> canopy_;
    struct Fall {
        Ref<Placed> plane;
        Vec3 seat{0}, target{0};
        float chute_height = 60;  // [m] above the ground at which it opens; below 0 never
        bool dive = false;
        int cuts = 0;                              // times that the bot let its parachute go: 1 high, 2 low
        bool cuts_high = false, cuts_low = false;  // whether this bot does so at all
        float think = 0, scan = 0,
              probe = 0;            // [s] until it decides, looks at its landing place, feels the ground
        float weave = 0;            // where in its swerving it begins
        float ground = -kInfinity;  // height of the ground when it was last felt
    } fall_;
};

}  // namespace game
