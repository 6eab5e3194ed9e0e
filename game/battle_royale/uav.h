#pragma once
// The small drone that shows enemies on the maps: a sweep every few seconds marks where they stood.
#include <vector>

#include "game/shared/fighter.h"

namespace game {

class Uav {
public:
    static constexpr float UAV_TIME = 30, UAV_SWEEP = 2.5f;  // [s]
    float left = 0, sweep = 0;                               // [s]
    std::vector<Vec3> points;

    void start(Fighter& user) { left = UAV_TIME, sweep = 0, owner_ = &user; }
    void step(float dt, const std::vector<Ref<Fighter>>& fighters) {
        if (left <= 0) return;
        left -= dt, sweep -= dt;
        if (left <= 0) return left = 0, points.clear();
        if (sweep > 0) return;
        sweep = UAV_SWEEP;
        points.clear();
        const int team = owner_ ? owner_->team : -99;
        for (const Ref<Fighter>& it : fighters)
            if (it && it != owner_ && it->alive && it->team != team) points.push_back(it->world_position());
    }

private:
    Ref<Fighter> owner_;
};

}  // namespace game
