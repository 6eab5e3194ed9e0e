#pragma once
// A bot as the replica of a fighter whom another machine plays. It decides nothing: it is where the last states put it,
// a tenth of a second late, and shows what they say.
#include <deque>

#include "engine/net/late.h"
#include "engine/scene/particles.h"
#include "game/shared/replica.h"
#include "game/shared/vehicle.h"

namespace game {

class Bot;

class BotReplica {
public:
    explicit BotReplica(Bot& bot) : me(bot) {}
    void hide();                                        // until a state says where it is
    bool push(double at, const Replica::State& state);  // false: it has come too late
    void rides(double at, VehicleBody& car, Vec3 spot);
    void step(float dt);
    void shoots_at(Vec3 point);
    void forget_states() { snaps_.clear(); }  // those that are still to be shown
    void died();
    bool lies_dead() const;
    void may_return() { died_at_ = LONG_AGO; }  // at once, though it has only just died

private:
    void apply_state(const Replica::State& state, float dt);
    void take_posture(const Replica::State& state, float dt);
    void open_doors_ahead() const;
    void take_weapon(int index);
    void revive();
    void glow(bool hot);

    Bot& me;
    struct Snap : Replica::State {
        double at;
        Ref<VehicleBody> on = {};  // the vehicle that the fighter stands on
        Vec3 spot{0};              // where, in its space
    };
    void stand_on(VehicleBody* car);
    static constexpr float LONG_AGO = -100;  // [s]
    std::deque<Snap> snaps_;
    ShownTime shown_;
    Ref<VehicleBody> on_;
    float rare_ = 0;  // [s] that it is shown later still, as its states come rarely
    float died_at_ = LONG_AGO;
    float bot_pitch_ = 0;  // [rad] of its last shot: the states of bots do not say how high they aim
    bool hot_ = false, seen_ = false;
    Emitter* sparks_ = nullptr;
};

}  // namespace game
