#pragma once
// How people are seen to move on other machines than their own: how far behind, and how smoothly.
#include <map>
#include <string>
#include <vector>

#include "game/net/roll.h"

namespace game {

class SeenMoving {
public:
    void look(const Roll& roll, double now);  // after each frame of a machine that is the current one
    void print() const;

private:
    struct True {  // as that person's own machine has them
        Vec3 at{0};
        float speed = 0;        // [m/s]
        double runs_since = 0;  // [s]
    };
    struct Shown {
        Vec3 at{0};
        double when = 0;
    };
    struct Share {  // of frames, in which somebody is seen to stand still or to leap
        int frames = 0, still = 0, leaps = 0;
    };
    void look_at_bots(const Roll& roll, double now);

    std::map<size_t, True> bots_;  // of the host
    std::map<std::pair<int, size_t>, Shown> shown_bots_;
    std::map<std::string, Share> bot_shares_;  // by how far away
    std::map<int, True> people_;
    std::map<std::pair<int, int>, Shown> shown_;  // by the machine that shows the person, and the person
    std::vector<float> behind_;                   // [m]
    double seconds_ = 0;                          // that somebody was seen to run
    int frames_ = 0, uneven_ = 0, jumps_ = 0, freezes_ = 0;
};

}  // namespace game
