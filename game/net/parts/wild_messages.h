#pragma once
// The bears and the football, which the host moves.
#include "game/net/parts/world_data.h"
#include "game/net/sent_damage.h"

namespace game {

struct BallSnap {
    static constexpr Message message{"_ball_snap", Sender::host, Delivery::ordered, 2};
    int ball = 0;
    Vec3 pos{0};
    Quat rotation{1, 0, 0, 0};
    void fields(Fields& f) {
        f(ball, 0, 15);
        f(pos, kFarthest);
        f(rotation);
    }
};

struct BearSnap {
    static constexpr Message message{"_bear_snap", Sender::host, Delivery::ordered, 2};
    int bear = 0;
    Vec3 pos{0};
    float yaw = 0;     // [rad], within half a turn
    float health = 0;  // 0: it is dead
    bool awake = false;
    uint8_t swipes = 0;  // counts up for ever
    int killer = 0;
    void fields(Fields& f) {
        f(bear, 0, 15);
        f(pos, kFarthest);
        f(yaw, 3.2);
        f(health, 1000);
        f(awake);
        f(swipes, 0, UINT8_MAX);
        f(killer, INT32_MIN, INT32_MAX);
    }
};

struct BearHoard {  // the chest that lies beside a dead bear
    static constexpr Message message{"_bear_hoard", Sender::host};
    WorldData::Chest chest;
    void fields(Fields& f) { f(chest); }
};

struct HitBear {
    static constexpr Message message = Message{"_hit_bear", Sender::client}.at_most(40);
    int bear = 0;
    float amount = 0;
    SentDamage damage;
    void fields(Fields& f) {
        f(bear, 0, 15);
        f(amount, 1e5);
        f(damage);
    }
};

}  // namespace game
