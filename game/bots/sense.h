#pragma once
// Which enemies each bot could see or hear, worked out for many bots at once on all workers. It reads packed copies
// of all fighters and touches no object.
#include <vector>

#include "engine/base/math.h"

namespace game {
using namespace engine;

struct Sensed {  // one of the mode's combatants; flags of 0: dead or gone
    enum : uint8_t {
        ALIVE = 1,
        SKYDIVING = 2,
        SHIELDED = 4,
        SILENCED = 8,
        LIGHT = 16,
        UNDERWATER = 32,
        CROUCHING = 64,
        ON_FLOOR = 128,
    };
    Vec3 pos{0};
    int team = 0;
    uint8_t flags = 0;
    float hspd = 0;      // [m/s] over the ground
    float shot_age = 0;  // [s]
};

struct SenseInput {
    Vec3 pos{0}, fwd{0, 0, -1};
    int team = 0;
    float best = 0;  // [m] that the bot sees
    bool night = false;
    float nv = 0;     // [m] that the bot sees in the dark
    float age = 0;    // [s] since the bot last knew of an enemy
    float quiet = 0;  // [m/s] of the mode's quiet steps, or 0
};

struct Sense {  // whole numbers here are places in the list of all fighters
    struct Candidate {
        int who;
        float distance;  // [m]
    };
    std::vector<Candidate> seen;  // enemies that the bot might see, the nearest first
    int hear = -1;                // the enemy that the bot hears, or -1
    float hear_age = 0;           // [s] that the news counts as old
    int look = -1;                // the enemy whose steps turn the bot's head, or -1
};

// Writes over `out`, whose memory serves again.
void sense(const SenseInput& me, const std::vector<Sensed>& all, Sense& out);

}  // namespace game
