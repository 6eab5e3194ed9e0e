#pragma once
// The tree's own systems: timers and tweens, waiting sequences, the blending of bodies between steps.
#include <memory>
#include <vector>

#include "engine/tree/game.h"
#include "engine/tree/placed.h"
#include "engine/tree/sequence.h"
#include "engine/tree/timing.h"

namespace engine {

class TimeSystem : public System {
public:
    Running add_timer(Object& owner, float seconds, bool repeats, std::function<void()> fn);
    void add_tween(std::shared_ptr<Tween::Plan> plan);
    static Running running(const std::shared_ptr<bool>& alive);
    void add_sequence(Object& owner, Sequence sequence);
    double always() const { return always_; }  // [s] of frames, with those of pauses
    // The sequence that is running right now.
    bool sequence_runs() const { return !advancing_ || advancing_->running(); }
    void animate(float dt) override;
    void frame_end(float dt) override;

private:
    struct Timer {
        Ref<Object> owner;
        float left, period;  // a period of 0 ends it
        std::function<void()> fn;
        std::shared_ptr<bool> alive;
    };
    struct Waiting {
        Ref<Object> owner;
        Sequence sequence;
    };
    void advance(Waiting& waiting);
    std::vector<std::unique_ptr<Timer>> timers_;
    std::vector<std::shared_ptr<Tween::Plan>> tweens_;
    std::vector<std::unique_ptr<Waiting>> sequences_;
    Ref<Object> advancing_;  // the owner of the sequence that is running right now
    double always_ = 0;
};

class Blending : public System {
public:
    void add(Placed& body);
    void step_end() override;

private:
    std::vector<Ref<Placed>> bodies_;
};

}  // namespace engine
