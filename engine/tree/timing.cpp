/*
 * Runs timers, tweens and sequences for their owners. Timers and tweens advance in animate(),
 * sequences in frame_end(). A shared alive flag links each timer or tween to its Running handles:
 * stop() clears it, the loops skip what is cleared, and removal waits until a loop is over, so
 * callbacks may stop or add entries while it runs.
 */
#include "engine/tree/timing.h"

#include <algorithm>

#include "engine/tree/systems.h"

namespace engine {

void Running::stop() {
    // The lock fails once the timer or tween is gone, so a late stop() does nothing.
    if (auto alive = alive_.lock()) *alive = false;
}
bool Running::active() const {
    auto alive = alive_.lock();
    return alive && *alive;
}

float curve(Curve kind, float t) {
    t = clamp01(t);
    float u = 1 - t;
    switch (kind) {
        case Curve::linear: return t;
        case Curve::sine_in_out: return 0.5f - 0.5f * std::cos(kPi * t);
        case Curve::sine_out: return std::sin(kPi / 2 * t);
        case Curve::quad_in: return t * t;
        case Curve::quad_out: return 1 - u * u;
        case Curve::cubic_out: return 1 - u * u * u;
        // Overshoots before it settles: at t = 0.5 it gives about 1.09, and at t = 1 exactly 1.
        case Curve::back_out: return 1 - u * u * (2.70158f * u - 1.70158f);
        case Curve::bounce_out: {
            constexpr float n = 7.5625f, d = 2.75f;
            // Four parabolas that meet at height 1. The first reaches it at t = 1 / 2.75, the
            // second dips to 0.75 at t = 1.5 / 2.75, and the later dips are shallower.
            if (t < 1 / d) return n * t * t;
            if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
            if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
            return t -= 2.625f / d, n * t * t + 0.984375f;
        }
    }
    return t;
}

struct Tween::Plan {
    struct Step {
        float seconds, delay;
        Curve kind;
        std::function<void(float, bool)> set;
        bool beside;  // runs with the one before
        bool begun = false, ended = false;
    };
    Ref<Object> owner;
    std::vector<Step> steps;
    size_t first = 0;   // of the steps that run now
    float elapsed = 0;  // since they began
    float next_delay = 0;
    bool next_beside = false, loops = false;
    std::shared_ptr<bool> alive = std::make_shared<bool>(true);

    void advance(float dt) {
        elapsed += dt;
        // One turn handles one group: a step and those beside it. A long frame can finish several
        // groups. The flag and owner are tested again because a callback may end either.
        while (*alive && owner && first < steps.size()) {
            size_t end = first + 1;
            while (end < steps.size() && steps[end].beside) ++end;
            float longest = 0;
            bool all_ended = true;
            for (size_t i = first; i < end && *alive && owner; ++i) {
                Step& s = steps[i];
                // Ended steps count too, as the whole group's length is subtracted from elapsed
                // afterwards.
                longest = std::max(longest, s.delay + s.seconds);
                if (s.ended) continue;
                if (elapsed + 1e-6f < s.delay) {
                    all_ended = false;
                    continue;
                }
                // A step without length goes straight to its end, which also avoids dividing by
                // zero.
                float t = s.seconds > 0 ? clamp01((elapsed - s.delay) / s.seconds) : 1;
                s.ended = t >= 1;
                all_ended = all_ended && s.ended;
                s.set(curve(s.kind, t), !std::exchange(s.begun, true));
            }
            if (!all_ended) return;
            // The excess passes to the next group: if 0.4 s steps end at elapsed 0.5, the next
            // group starts 0.1 s in.
            elapsed -= longest;
            first = end;
            if (first < steps.size() || !loops) continue;
            first = 0;
            for (Step& s : steps) s.begun = s.ended = false;
            // Without this return, a loop of zero length would never leave the while.
            if (longest <= 0) return;  // a loop that takes no time goes once a frame
        }
        *alive = false;
    }
};

Tween::Tween(Object& owner) : plan_(std::make_shared<Plan>()) {
    // The plan is registered before it has steps, and advancing an empty plan ends it. Add the
    // steps before the next animate().
    plan_->owner = &owner;
    (owner.inside() ? owner.game() : Game::current()).state<TimeSystem>().add_tween(plan_);
}
Tween& Tween::step(float seconds, Curve kind, std::function<void(float, bool)> set) {
    plan_->steps.push_back({seconds, std::exchange(plan_->next_delay, 0.0f), kind, std::move(set),
                            std::exchange(plan_->next_beside, false)});
    return *this;
}
Tween& Tween::with() { return plan_->next_beside = true, *this; }
Tween& Tween::delay(float seconds) { return plan_->next_delay = seconds, *this; }
Tween& Tween::wait(float seconds) {
    return step(seconds, Curve::linear, [](float, bool) {});
}
Tween& Tween::then(std::function<void()> fn) {
    return step(0, Curve::linear, [fn](float, bool) { fn(); });
}
Tween& Tween::loop() { return plan_->loops = true, *this; }
Running Tween::running() const { return TimeSystem::running(plan_->alive); }

Running after(Object& owner, float seconds, std::function<void()> then) {
    return (owner.inside() ? owner.game() : Game::current())
        .state<TimeSystem>()
        .add_timer(owner, seconds, false, std::move(then));
}
Running every(Object& owner, float seconds, std::function<void()> then) {
    return (owner.inside() ? owner.game() : Game::current())
        .state<TimeSystem>()
        .add_timer(owner, seconds, true, std::move(then));
}

Running TimeSystem::running(const std::shared_ptr<bool>& alive) {
    Running handle;
    handle.alive_ = alive;
    return handle;
}

Running TimeSystem::add_timer(Object& owner, float seconds, bool repeats, std::function<void()> fn) {
    auto timer = std::make_unique<Timer>(
        Timer{&owner, seconds, repeats ? seconds : 0, std::move(fn), std::make_shared<bool>(true)});
    Running handle = running(timer->alive);
    timers_.push_back(std::move(timer));
    return handle;
}

void TimeSystem::add_tween(std::shared_ptr<Tween::Plan> plan) { tweens_.push_back(std::move(plan)); }

void TimeSystem::add_sequence(Object& owner, Sequence sequence) {
    auto waiting = std::make_unique<Waiting>(Waiting{&owner, std::move(sequence)});
    // Runs at once up to the first wait that is not met; a sequence that finishes here is never
    // stored.
    advance(*waiting);
    if (!waiting->sequence.done()) sequences_.push_back(std::move(waiting));
}

void TimeSystem::advance(Waiting& waiting) {
    // A sequence may start another through run(), so the outer owner is put back afterwards for
    // sequence_runs().
    Ref<Object> outer = std::exchange(advancing_, waiting.owner);
    waiting.sequence.advance(waiting.owner);
    advancing_ = outer;
}

void TimeSystem::animate(float dt) {
    always_ += dt;
    for (size_t i = 0, count = timers_.size(); i < count;
         ++i) {  // those added meanwhile begin with the next frame
        // The reference survives a callback that adds timers, because the vector holds pointers
        // and only those move.
        Timer& timer = *timers_[i];
        if (!*timer.alive || !timer.owner || !timer.owner->running()) continue;
        timer.left -= dt;
        if (timer.left > kCountdownEnd) continue;
        // Keeps the overshoot: with a period of 0.1 and left at -0.03, the next call is due in
        // 0.07. A timer further behind stays at 0 and fires once a frame. A single timer is
        // already inactive when its function runs.
        if (timer.period > 0)
            timer.left = std::max(timer.left + timer.period, 0.0f);
        else
            *timer.alive = false;
        timer.fn();
    }
    std::erase_if(timers_, [](const auto& t) { return !*t->alive || !t->owner; });
    for (size_t i = 0, count = tweens_.size(); i < count; ++i) {
        // A copy of the pointer, since a callback that creates a tween may reallocate the vector.
        auto plan = tweens_[i];
        if (*plan->alive && plan->owner && plan->owner->running()) plan->advance(dt);
    }
    std::erase_if(tweens_, [](const auto& p) { return !*p->alive || !p->owner; });
}

void TimeSystem::frame_end(float) {
    // Unlike the loops in animate(), this one does not ask whether the owner is running: in a
    // pause other waits go on, and seconds() holds its own count.
    for (size_t i = 0, count = sequences_.size(); i < count; ++i)
        if (sequences_[i]->owner) advance(*sequences_[i]);
    std::erase_if(sequences_, [](const auto& w) { return !w->owner || w->sequence.done(); });
}

}  // namespace engine
