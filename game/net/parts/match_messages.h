/*
 * Defines what the host tells clients about the course of a match: clocks that are repeated, and
 * single events such as the start of a round, a win or a step on the ladder. Each message names
 * its sender and delivery and lists its values in fields, with the limits they must keep. The bomb
 * clock is described once and shared by the regular message and the one for latecomers.
 */
#pragma once
// How far a match of any kind is, and what its rules decide.
#include "game/net/parts/world_data.h"
#include "game/shared/mode_events.h"

namespace game {

// --- four times a second -----------------------------------------------------------------------------------
struct TdmWorld {
    static constexpr Message message{"_tdm_world", Sender::host, Delivery::ordered, 2};
    float time = 0, time_left = 0;  // [s]
    void fields(Fields& f) {
        // The limit bounds the size, not the sign: messages that cannot bear a negative number,
        // such as HitPerson, refuse it themselves.
        f(time, 1e6);
        f(time_left, 1e6);
    }
};

struct BombWorld {
    static constexpr Message message{"_bomb_world", Sender::host, Delivery::ordered, 2};
    BombClock clock;
    void fields(Fields& f) { fields_of(clock, f); }
    // Static and apart from fields so that BombSync can describe the same clock. A value added
    // here enters both messages.
    static void fields_of(BombClock& it, Fields& f) {
        f(it.phase, 16);
        f(it.phase_t, 1e6);
        f(it.round_elapsed, 1e6);
        f(it.score[0], 0, 100);
        f(it.score[1], 0, 100);
        // Zero is allowed here, while RoundBegins counts from 1.
        f(it.round_no, 0, 100);
        f(it.attackers, 0, 1);
    }
};

struct RoyaleWorld {
    static constexpr Message message{"_world", Sender::host, Delivery::ordered, 2};
    RoyaleClock clock;
    void fields(Fields& f) {
        constexpr double kWidest = 1e6;  // [m] of the circle before the first one
        f(clock.match_time, 1e6);
        // Both circles go out with the same four values, the current one first. The height of a
        // centre is not sent.
        for (StormView* it : {&clock.storm, &clock.next}) {
            f(it->center.x, kFarthest);
            f(it->center.z, kFarthest);
            f(it->radius, kWidest);
            f(it->look, 0, 2);
        }
        f(clock.storm_time_left, 1e6);
        f(clock.plane_travel, kFarthest);
        // The phase may be -1, so it must be checked before it serves as an index.
        f(clock.phase, -1, 100);
        f(clock.shrinking);
        f(clock.alive_count, 0, 200);
    }
};

// --- battle royale -----------------------------------------------------------------------------------------
struct YouWin {
    // Names no winner, so it makes sense only to the machine it is sent to.
    static constexpr Message message{"_you_win", Sender::host};
    void fields(Fields&) {}
};
struct ResurgeClosed {  // from now on a death is final
    static constexpr Message message{"_resurge_closed", Sender::host};
    void fields(Fields&) {}
};

// --- deathmatch and gun game -------------------------------------------------------------------------------
struct TdmEnd {
    static constexpr Message message{"_tdm_end", Sender::host};
    int champion = 0;
    void fields(Fields& f) { f(champion, INT32_MIN, INT32_MAX); }
};

struct GgLevel {  // a fighter's step on the ladder
    static constexpr Message message{"_gg_level", Sender::host};
    int who = 0, lvl = 0, n = 0;
    void fields(Fields& f) {
        // The whole range of int is open because bots have negative codes.
        f(who, INT32_MIN, INT32_MAX);
        f(lvl, 0, 100);
        f(n, 0, 100);
    }
};

// --- bomb rounds -------------------------------------------------------------------------------------------
struct RoundBegins {
    static constexpr Message message{"_bomb_round", Sender::host};
    int round = 1, attackers = 0;
    Vec3 spawn{0};  // where the receiver begins; zero: it chooses by itself
    bool halftime = false;
    int carrier = 0;
    void fields(Fields& f) {
        f(round, 1, 100);
        f(attackers, 0, 1);
        // Since zero means that the receiver chooses, a spawn at the exact origin cannot be sent.
        f(spawn, kFarthest);
        f(halftime);
        f(carrier, INT32_MIN, INT32_MAX);
    }
};

struct PhaseBegins {
    static constexpr Message message{"_bomb_phase", Sender::host};
    std::string phase;
    float time = 0;  // [s]
    void fields(Fields& f) {
        f(phase, 16);
        f(time, 1e6);
    }
};

struct RoundEnds {
    static constexpr Message message{"_bomb_end", Sender::host};
    int winner = 0;
    std::string reason;
    int reward[2] = {}, score[2] = {};
    void fields(Fields& f) {
        // Either 0 or 1, so a round without a winner cannot be expressed.
        f(winner, 0, 1);
        f(reason, 16);
        // Both rewards come before both scores, each pair in the order of its index.
        for (int& it : reward) f(it, 0, 100000);
        for (int& it : score) f(it, 0, 100);
    }
};

struct BombMatchEnd {
    static constexpr Message message{"_bomb_match_end", Sender::host};
    int winner = 0;
    void fields(Fields& f) { f(winner, 0, 1); }
};

// One message serves several happenings, told apart by kind, so a new kind needs no new message as
// long as its name fits the limit of 16.
struct ChargeEvent {
    static constexpr Message message{"_bomb_event", Sender::host};
    std::string kind;
    Vec3 pos{0};
    int who = 0;
    std::string site;
    void fields(Fields& f) {
        f(kind, 16);
        f(pos, kFarthest);
        f(who, INT32_MIN, INT32_MAX);
        f(site, 4);
    }
};

struct BombSync {  // to a client that comes into a running round
    static constexpr Message message{"_bomb_sync", Sender::host};
    BombClock clock;
    std::string state, site;
    Vec3 pos{0};
    int carrier = 0;
    void fields(Fields& f) {
        // The clock comes first, exactly as in BombWorld. What follows is the bomb's own state,
        // which the regular clock message does not carry.
        BombWorld::fields_of(clock, f);
        f(state, 16);
        f(site, 4);
        f(pos, kFarthest);
        f(carrier, INT32_MIN, INT32_MAX);
    }
};

}  // namespace game
