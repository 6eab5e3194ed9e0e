/*
 * Drives coroutines from outside: co_await leaves a condition or an inner coroutine in the
 * promise, and go() resumes the outer one once that is settled. The functions further down build
 * conditions from frames, time or a finished job.
 */
#include "engine/tree/sequence.h"

#include "engine/base/clock.h"
#include "engine/tree/systems.h"

namespace engine {

namespace {
void go(Sequence::Handle handle, const Ref<Object>& owner) {
    while (!handle.done() && owner) {
        auto& promise = handle.promise();
        if (promise.inner) {
            go(promise.inner, owner);
            if (!promise.inner.done()) return;
            // Cleared before the outer coroutine resumes, because resuming can destroy the awaited
            // Sequence and the frame this handle points to.
            promise.inner = {};
        } else if (promise.ready) {
            if (!promise.ready()) return;
            promise.ready = {};
        } else {
            handle.resume();
        }
    }
}
}  // namespace

void Sequence::advance(const Ref<Object>& owner) {
    if (!done()) go(handle_, owner);
}

Wait frames(int count) {
    int64_t last = Game::current().frame_number() + count;
    return {[last] { return Game::current().frame_number() >= last; }};
}

Wait seconds(float time) {
    auto& clock = Game::current().state<TimeSystem>();
    return {[&clock, left = double(time), before = clock.always()]() mutable {
        double now = clock.always();
        if (clock.sequence_runs()) left -= now - before;
        // Moves on in a pause too, so paused time is not subtracted afterwards.
        before = now;
        return left <= kCountdownEnd;
    }};
}

Wait until(std::function<bool()> condition, float at_most) {
    int64_t end = Clock::milliseconds() + int64_t(double(at_most) * 1000);
    return {[condition = std::move(condition), end] { return condition() || Clock::milliseconds() >= end; }};
}

Wait job(std::function<void()> work) {
    // Shared, so a job that outlasts its waiting coroutine still has a flag to set.
    auto done = std::make_shared<bool>(false);
    Game::current().start_job(std::move(work), [done] { *done = true; });
    return {[done] { return *done; }};
}

void run(Object& owner, Sequence sequence) {
    (owner.inside() ? owner.game() : Game::current())
        .state<TimeSystem>()
        .add_sequence(owner, std::move(sequence));
}

}  // namespace engine
