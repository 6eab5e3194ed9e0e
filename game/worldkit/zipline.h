#pragma once
// A cable that sags between two roofs, or a rope from a roof to the ground. Using one begins the player's ride,
// which takes its way and its speeds from here.
#include <string>

#include "game/shared/fighter.h"
#include "game/shared/usable.h"

namespace game {

class Zipline : public Placed, public Usable {
public:
    static constexpr float SPEED = 13, SPEED_UP = 15,
                           SPEED_DOWN = 18;             // [m/s] on a cable; up and down a rope
    static constexpr float HANG = 1.95f;                // [m] from the cable to the rider's feet
    static constexpr float ARM_H = 2.2f, ARM_L = 1.4f;  // [m] of the pulley above and before the post's foot
    static constexpr float SAG = 0.035f;                // of the length
    static constexpr float VIEW_RANGE = 420;            // [m]

    static std::unique_ptr<Zipline> make(Vec3 from, Vec3 to);
    // From a post's tip down to the ground; `roof` is where the rider stands at the top.
    static std::unique_ptr<Zipline> rope(Vec3 tip, float ground, Vec3 roof);

    Vec3 a{0}, b{0};  // the tips, in the world; a rope's top and its lower end
    bool vertical = false;
    Vec3 roof{0};  // of a rope

    Vec3 point_at(float t) const;  // 0 at a to 1 at b
    int near_end(Vec3 from) const;
    // Of a rope: on the roof where its post stands.
    bool on_roof(Vec3 feet) const { return feet.y > a.y - ARM_H - 1; }
    Vec3 end_pos(int end) const { return end == 0 ? a : b; }

    float usable_dist(const Fighter& by) const override;
    bool is_looked_at(const Transform& eye) const override;
    std::string use_label(const Fighter& by) const override;
    void use(Fighter& by) override;
    void enter() override;

private:
    float distance_from(Vec3 feet) const;
    bool behind_wall(const Fighter& by) const;
    void add_post(Vec3 tip, Vec3 toward);
};

}  // namespace game
