#pragma once
// The circle of fire that closes over the island: it waits, shrinks onto the next circle, and so on until nothing is
// left. It knows how the land lies and nothing else of the match.
//
//     Storm storm({half, land_point}, 1300, false);
//     const Storm::News news = storm.step(dt, fighters, rng);      // offline and on the host
//     storm.follow(clock), storm.ease(dt);                         // on a client
#include <functional>

#include "engine/base/rng.h"
#include "game/shared/mode_events.h"

namespace game {

class Storm {
public:
    struct Phase {
        float wait, shrink;  // [s]
        float radius;        // [m] that it shrinks to
        float damage;        // health a second, outside the circle
        // [m] from the middle of one circle to that of the next; 0: the next one lies within the last
        float move;
    };
    static constexpr Phase PHASES[] = {{120, 180, 560, 2, 0}, {100, 150, 400, 3, 150}, {75, 110, 280, 5, 130},
                                       {60, 85, 190, 7, 110}, {50, 70, 120, 9, 90},    {45, 55, 75, 12, 70},
                                       {35, 45, 40, 15, 50},  {30, 35, 18, 18, 30},    {25, 30, 0, 24, 0}};
    static constexpr int LAST = int(std::size(PHASES)) - 1;
    static constexpr float FIRST_WAIT = 90, RES_FIRST_WAIT = 20;  // [s] until the first circle is marked
    static constexpr float RES_ZONE_SPEED = 0.6f;                 // factor on all times in resurgence
    static constexpr float FOREVER = 9999;                        // [s] left after the last phase
    static constexpr float FIRE_MARGIN = 4;                       // [m]

    struct Land {
        float half = 600;  // [m]
        std::function<Vec3(Vec3, float margin)> land_point = [](Vec3 p, float) { return p; };
    };
    Storm(Land land, float radius, bool resurgence);

    struct Circle {
        Vec3 center{0};
        float radius = 0;  // [m]
        bool holds(Vec3 p, float margin = 0) const { return flat_distance(p, center) < radius - margin; }
        Vec3 any_point(Rng& rng, float within = 1) const;  // `within`: share of the radius
    };
    Circle now, next;
    int phase = -1;   // -1: no circle is marked yet
    float timer = 0;  // [s] left of the wait or the shrink
    bool shrinking = false;

    // Health a second, outside the circle.
    float damage() const { return phase < 0 ? 1 : PHASES[phase].damage; }
    bool is_clear(Vec3 p, float margin = FIRE_MARGIN) const {
        return now.holds(p, std::min(margin, 0.3f * now.radius));
    }
    Vec3 edge_toward(Vec3 p) const;  // a few metres within the fire

    struct News {
        bool marked = false;    // a new circle has been chosen
        bool advances = false;  // the fire begins to move
        bool closed = false;    // the fire has reached its circle
    };
    News step(float dt, int entered, Rng& rng);  // `entered`: number of fighters that entered the match
    // Takes the host's clock. The circle that is shown then moves there softly.
    News follow(const RoyaleClock& clock);
    void ease(float dt);
    void go_on();  // this machine, which followed the host until now, is the host

private:
    float pace() const { return resurgence_ ? RES_ZONE_SPEED : 1; }
    float shrunk() const;  // 0 to 1: how far the fire has moved
    bool mark_next(int entered, Rng& rng);
    Vec3 pick_center(float radius, float move, Rng& rng) const;
    Vec3 within_square(Vec3 p, float limit) const;

    Land land_;
    bool resurgence_;
    Circle from_;  // the circle from which the fire began to move
    Circle told_;
    bool heard_ = false;
};

}  // namespace game
