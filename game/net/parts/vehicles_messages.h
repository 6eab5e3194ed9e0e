#pragma once
// Vehicles: one machine moves each of them, the others follow. The host decides who drives, and how much damage they
// take.
#include "game/net/parts/world_data.h"
#include "game/net/sent_damage.h"

namespace game {

inline constexpr int kMostVehicles = 200;

struct VehState {
    static constexpr Message message =
        Message{"_veh_state", Sender::anyone, Delivery::ordered, 3}.at_most(100);
    uint8_t count = 0;  // as in HumanState
    int vehicle = 0;
    Transform place;
    void fields(Fields& f) {
        f(count, 0, UINT8_MAX);
        f(vehicle, 0, kMostVehicles);
        f(place, kFarthest);
    }
};

struct WantVehicle {
    static constexpr Message message = Message{"_want_vehicle", Sender::client}.at_most(kPresses);
    int vehicle = 0;
    std::string paint;
    void fields(Fields& f) {
        f(vehicle, 0, kMostVehicles);
        f(paint, 32);
    }
};

struct VehDriver {
    static constexpr Message message = Message{"_veh_driver", Sender::anyone}.at_most(kPresses);
    int vehicle = 0, driver = 0, owner = kHost;
    std::string paint;  // empty: its own colour
    void fields(Fields& f) {
        f(vehicle, 0, kMostVehicles);
        f(driver, INT32_MIN, INT32_MAX);
        f(owner, kHost, INT32_MAX);
        f(paint, 32);
    }
};

struct VehDent {
    static constexpr Message message = Message{"_veh_dent", Sender::anyone}.at_most(20);
    int vehicle = 0;
    Vec3 at{0};  // in the vehicle's space
    float strength = 0;
    void fields(Fields& f) {
        f(vehicle, 0, kMostVehicles);
        f(at, 20);
        f(strength, 1);
    }
};

struct VehHit {
    static constexpr Message message = Message{"_veh_hit", Sender::client}.at_most(40);
    int vehicle = 0;
    float amount = 0;
    int attacker = 0;
    SentDamage damage;
    Vec3 at{0};  // in the vehicle's space
    void fields(Fields& f) {
        f(vehicle, 0, kMostVehicles);
        f(amount, 1e5);
        f(attacker, INT32_MIN, INT32_MAX);
        f(damage);
        f(at, 20);
    }
};

struct VehLights {
    static constexpr Message message = Message{"_veh_lights", Sender::anyone}.at_most(kPresses);
    int vehicle = 0;
    bool on = false;
    void fields(Fields& f) {
        f(vehicle, 0, kMostVehicles);
        f(on);
    }
};

struct VehHealth {  // for its smoke, and for the panel of whoever drives it
    static constexpr Message message{"_veh_health", Sender::host};
    int vehicle = 0;
    float health = 0;
    void fields(Fields& f) {
        f(vehicle, 0, kMostVehicles);
        f(health, 1000);
    }
};

struct VehBoom {
    static constexpr Message message{"_veh_boom", Sender::host};
    int vehicle = 0;
    int by = 0;  // the fighter who gets the kill if the driver dies
    void fields(Fields& f) {
        f(vehicle, 0, kMostVehicles);
        f(by, INT32_MIN, INT32_MAX);
    }
};

}  // namespace game
