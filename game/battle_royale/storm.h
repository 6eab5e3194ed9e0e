#pragma once
// The circle of fire that closes over the island: it waits, shrinks onto the next circle, and so on until nothing is
// left. It knows how the land lies and nothing else of the match.
//
//     Storm storm({half, land_point}, 1300, false);
//     const Storm::News news = storm.step(dt, fighters, rng);      // who decides
//     storm.follow(clock), storm.ease(dt);                         // who is told
#include <functional>

#include "engine/base/rng.h"
#include "game/shared/mode_events.h"

namespace game {

class Storm {
public:
    struct Phase {
        float wait, shrink;  // [s]
        float radius;        // [m] that it shrinks to
        float damage;        // a second, outside
        float move;          // [m] from circle to circle; 0: the next one lies within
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
        Vec3 any_point(Rng& rng, float within = 1) const;  // of its radius
    };
    Circle now, next;
    int phase = -1;   // -1: no circle is marked yet
    float timer = 0;  // [s] left of the wait or the shrink
    bool shrinking = false;

    float damage() const { return phase < 0 ? 1 : PHASES[phase].damage; }  // a second
    bool is_clear(Vec3 p, float margin = FIRE_MARGIN) const {
        return now.holds(p, std::min(margin, 0.3f * now.radius));
    }
    Vec3 edge_toward(Vec3 p) const;  // a few metres within the fire
    float reaches(Vec3 p) const;     // [s] until it burns there; FOREVER in the next circle

    struct News {
        bool marked = false;    // a new circle
        bool advances = false;  // the fire moves now
        bool closed = false;    // it has reached its circle
    };
    News step(float dt, int entered, Rng& rng);  // so many fighters entered the match
    // Of the host. What is shown eases toward it.
    News follow(const StormClock& clock);
    void ease(float dt);
    void go_on();  // whoever followed decides from now on

private:
    float pace() const { return resurgence_ ? RES_ZONE_SPEED : 1; }
    float shrunk() const;  // 0 to 1
    bool mark_next(int entered, Rng& rng);
    Vec3 pick_center(float radius, float move, Rng& rng) const;
    Vec3 within_square(Vec3 p, float limit) const;

    Land land_;
    bool resurgence_;
    Circle from_;  // where the fire stood when it began to move
    Circle told_;
    bool heard_ = false;
};

}  // namespace game
