#pragma once
// How bots fight in a mode, as plain values. A mode takes the set of its kind (Mode::bot_habits) and may change
// a line of it.
#include "engine/base/math.h"
#include "game/shared/bomb_rounds.h"

namespace game {

struct BotHabits {
    // --- what they see -------------------------------------------------------------------------------------
    float night_view = 1;                   // factor on how far they see in the dark
    float pistol_view = engine::kInfinity;  // [m] while they have no primary weapon: they look for one first
    float reaction = 1;                     // factor on their reaction time

    // --- a fight -------------------------------------------------------------------------------------------
    float engage_range = 0;    // [m] within which bots leave their way for a fight; 0: by weapon and place
    float reach = 0;           // [m] at which bots shoot at least
    float still_from = 28;     // [m] from which an unhurt bot stands still to aim
    bool cover_unhurt = true;  // bots run for cover before anything has hit them
    bool keeps_aim = false;    // a bot on its way faces the enemy that it sees, not where it goes
    float hit_slow = 1;        // factor on their speed after a hit
    float hit_slow_time = 0;   // [s]

    // --- after what they heard -----------------------------------------------------------------------------
    float hunt_within = 25;     // [m] within which bots go after an enemy that they heard
    float hunt_skill = 0.35f;   // from this skill on they do; above 1 no bot leaves its task
    float hunt_from_task = 30;  // [m] that a far hunt may lead away from the objective
    bool calls_out = true;      // a bot that sees an enemy tells its team

    // --- the rest ------------------------------------------------------------------------------------------
    int molotovs = -1;         // that every life begins with; -1: those that are left over
    bool strolls = false;      // a goal out of reach is answered by a few steps anywhere
    bool uniforms = false;     // one look for each side
    bool shield = false;       // bots that come back cannot be hurt for a few seconds
    bool marks_allies = true;  // names over them after a return to life
    bool drives = false;       // bots take cars to a far objective

    static BotHabits deathmatch() {
        BotHabits it;
        it.hunt_within = 40, it.hunt_skill = 0, it.hunt_from_task = -1;
        it.calls_out = false, it.molotovs = 1, it.strolls = it.shield = true;
        return it;
    }
    static BotHabits bomb_rounds() {
        BotHabits it;
        it.night_view = 1.6f, it.reaction = 0.7f;
        it.engage_range = 90, it.reach = 80, it.still_from = 20;
        it.cover_unhurt = false, it.keeps_aim = true;
        it.hit_slow = BOMB_HIT_SLOW, it.hit_slow_time = BOMB_HIT_SLOW_TIME;
        it.hunt_skill = 2, it.strolls = true, it.uniforms = true;
        return it;
    }
    static BotHabits royale() {
        BotHabits it;
        it.pistol_view = 18, it.calls_out = false, it.marks_allies = false, it.drives = true;
        return it;
    }
};

}  // namespace game
