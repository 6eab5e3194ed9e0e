#include "engine/tree/sequence.h"

#include "engine/base/clock.h"
#include "engine/base/jobs.h"
#include "engine/tree/systems.h"

namespace engine {

namespace {
void go(Sequence::Handle handle) {
    while (!handle.done()) {
        auto& promise = handle.promise();
        if (promise.inner) {
            go(promise.inner);
            if (!promise.inner.done()) return;
            promise.inner = {};
        }
        if (promise.ready) {
            if (!promise.ready()) return;
            promise.ready = {};
        }
        handle.resume();
    }
}
}  // namespace

void Sequence::advance() {
    if (!done()) go(handle_);
}

Wait frames(int count) {
    int64_t last = Game::current().frame_number() + count;
    return {[last] { return Game::current().frame_number() >= last; }};
}

Wait seconds(float time) {
    double end = Game::current().frame_time() + time - kCountdownEnd;
    return {[end] { return Game::current().frame_time() >= end; }};
}

Wait until(std::function<bool()> condition, float at_most) {
    int64_t end = Clock::milliseconds() + int64_t(double(at_most) * 1000);
    return {[condition = std::move(condition), end] { return condition() || Clock::milliseconds() >= end; }};
}

Wait job(std::function<void()> work) {
    auto done = std::make_shared<bool>(false);
    Jobs::start(std::move(work), [done] { *done = true; });
    return {[done] { return *done; }};
}

void run(Object& owner, Sequence sequence) {
    (owner.inside() ? owner.game() : Game::current()).state<TimeSystem>().add_sequence(owner, std::move(sequence));
}

}  // namespace engine
