#pragma once
// What all fighters did in the last seconds: the kill cam shows it through the killer's eyes, and a kill report
// keeps the killer's way.
#include <deque>
#include <map>
#include <optional>

#include "game/shared/fighter.h"

namespace game {

struct Moment {    // what a fighter did at one moment
    float at = 0;  // [s] of the recorder's clock
    Vec3 feet{0};
    float yaw = 0, pitch = 0;  // [rad], the pitch upward
    Doing doing;
    Ref<VehicleBody> car;  // the car that the fighter drove

    static Moment of(const Fighter& who, float at);
};
using History = std::deque<Moment>;  // the oldest first

class Recorder : public Object {
public:
    static constexpr float REC_SECONDS = 5;
    static constexpr int REC_HZ = 15;
    static constexpr size_t MOST = size_t(REC_SECONDS * REC_HZ);  // moments of one fighter

    float rec_time = 0;  // [s] of all steps so far

    // The recorder takes its own step last.
    float now() const { return rec_time + (game().in_step() ? kStep : 0); }
    History until_now(const Object& who) const;  // up to this very moment, so that the deciding shot is in it
    // Adds what has happened since the end of `history`.
    void go_on(const Object& who, History& history) const;
    static std::optional<Moment> _sample(const History& history, float t);

    void enter() override { set_runs_last(true); }
    void step(float dt) override;

private:
    std::map<uint64_t, History> history_;  // by the fighter's id
    float since_last_ = 0;
};

}  // namespace game
