#pragma once
// Where all fighters are and what they are seen doing, 20 times a second.
#include "game/core/tables/weapon_data.h"
#include "game/net/parts/vehicles_messages.h"

namespace game {

// The sender's own player. `count` rises by one with every twentieth of a second on that machine.
struct HumanState {
    static constexpr Message message =
        Message{"_human_state", Sender::anyone, Delivery::ordered, 1}.at_most(25);
    static constexpr float PITCH_STEP = kPi / 2 / 127;  // [rad]

    uint8_t count = 0;
    Vec3 pos{0};
    float yaw = 0;       // [rad], within half a turn
    int pitch = 0;       // up, in such steps
    uint16_t flags = 0;  // of doing.h
    int weapon = 0;
    int rides = -1;  // the vehicle that the player stands on
    Vec3 spot{0};    // where, in its space
    void fields(Fields& f) {
        f(count, 0, UINT8_MAX);
        f(pos, kFarthest);
        f(yaw, 3.2);
        f(pitch, -127, 127);
        f(flags, 0, UINT16_MAX);
        f(weapon, 0, WeaponData::DEFS.size() - 1);
        f(rides, -1, kMostVehicles);
        if (rides >= 0) f(spot, 10);
    }
};

// The fighter that the sender watches while its own player is dead (watchers.h).
struct Watching {
    static constexpr Message message = Message{"_watching", Sender::client}.at_most(10);
    int whom = 0;
    void fields(Fields& f) { f(whom, INT32_MIN, INT32_MAX); }
};

// Of the host's bots: a BotRecord for each (bot_record.h).
struct BotSnap {
    static constexpr Message message{"_bot_snap", Sender::host, Delivery::ordered, 1};
    uint8_t count = 0;
    Bytes records;
    void fields(Fields& f) {
        f(count, 0, UINT8_MAX);
        f(records, 1100);
    }
};

// People of other machines: only those who matter to the receiver, each after their number.
struct BotSnapParte {
    static constexpr Message message{"_bot_snap_parte", Sender::host, Delivery::ordered, 1};
    uint8_t count = 0;
    Bytes records;
    void fields(Fields& f) {
        f(count, 0, UINT8_MAX);
        f(records, 1100);
    }
};

// --- whose line fell ---------------------------------------------------------------------------------------
struct PeerHeld {  // that player may come back
    static constexpr Message message{"_peer_held", Sender::host};
    int peer = 0;
    void fields(Fields& f) { f(peer, 1, INT32_MAX); }
};
struct PeerLeft {
    static constexpr Message message{"_left", Sender::host};
    int peer = 0;
    void fields(Fields& f) { f(peer, 1, INT32_MAX); }
};

}  // namespace game
