#pragma once
// What all fighters did in the last seconds: the kill cam shows it from the killer's eyes, and a kill report keeps
// his way.
#include <deque>
#include <map>
#include <optional>

#include "game/shared/fighter.h"

namespace game {

struct Moment {    // of a fighter
    float at = 0;  // [s] of the recorder's clock
    Vec3 feet{0};
    float yaw = 0, pitch = 0;  // [rad], the pitch upward
    Doing doing;
    Ref<VehicleBody> car;  // at whose wheel he sat

    static Moment of(const Fighter& who, float at);
};
using History = std::deque<Moment>;  // the oldest first

class Recorder : public Object {
public:
    static constexpr float REC_SECONDS = 5;
    static constexpr int REC_HZ = 15;
    static constexpr size_t MOST = size_t(REC_SECONDS * REC_HZ);  // moments of one fighter

    float rec_time = 0;  // [s] of all steps so far

    float now() const { return rec_time + (game().in_step() ? kStep : 0); }  // it takes its own step last
    History until_now(const Object& who) const;             // with this very moment: a deciding shot is in it
    void go_on(const Object& who, History& history) const;  // adds what has come since its end
    static std::optional<Moment> _sample(const History& history, float t);

    void enter() override { set_runs_last(true); }
    void step(float dt) override;

private:
    std::map<uint64_t, History> history_;  // by the fighter's id
    float since_last_ = 0;
};

}  // namespace game
