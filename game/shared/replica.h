#pragma once
// A fighter whom another machine plays: here it only shows what that machine tells. The network makes and feeds
// replicas; every bot can be one.
#include <cstdint>
#include <span>
#include <string>

#include "engine/base/math.h"

namespace game {
using namespace engine;

class VehicleBody;

class Replica {
public:
    struct State {  // as the machine that plays it tells it
        Vec3 place{0};
        float yaw = 0, pitch = 0;  // [rad]
        uint16_t flags = 0;        // of doing.h
        int weapon = 0;            // as it travels
    };

    static constexpr float LIES = 1.5f;  // [s] that a dead one lies there at least, whatever is told of it
    virtual ~Replica() = default;
    bool puppet = false;  // another machine plays this one
    int net_code = 0;     // on the wire: a person's peer id, or -(index + 1) of the host's bots
    std::string look;     // skin|outfit|tracer|grenade trail|weapon=skin,...; empty for bots

    virtual void net_hide() {}  // until the first state arrives
    // False: the state has come too late to be shown.
    virtual bool net_push(double /*at, by the clock of this machine (engine/net/late.h)*/, const State&) {
        return true;
    }
    // In the state of that time the fighter stands on a vehicle, at a place in its space.
    virtual void net_rides(double /*at*/, VehicleBody&, Vec3 /*spot*/) {}
    virtual void puppet_fire(std::span<const Vec3> /*ends*/) {}
    virtual void puppet_die(bool /*instant: the body vanishes*/) {}
    virtual void puppet_enter_vehicle(VehicleBody&) {}
    virtual void puppet_exit_vehicle() {}
    virtual bool lies_dead() const { return false; }  // and no state brings it back to life yet
    virtual void net_return() {}     // its machine is back: the next state brings the fighter back to life
    virtual void net_take_over() {}  // this machine is the host now, and the bot thinks for itself
};

}  // namespace game
