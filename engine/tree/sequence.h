#pragma once
// Long work that is spread over frames, such as loading a match: a coroutine owned by an object and cancelled
// with it.
//
//     Sequence Match::load() {
//         co_await frames(2);
//         co_await build_map();          // another sequence
//         co_await until([&] { return nav.ready(); }, 90);
//     }
//     run(*this, load());
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

#include "engine/tree/object.h"

namespace engine {

class Sequence {
public:
    struct promise_type {
        std::function<bool()> ready;  // asked once a frame while it waits; empty: go on
        std::coroutine_handle<promise_type> inner;
        Sequence get_return_object() {
            return Sequence(std::coroutine_handle<promise_type>::from_promise(*this));
        }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { std::terminate(); }
    };
    using Handle = std::coroutine_handle<promise_type>;

    explicit Sequence(Handle handle) : handle_(handle) {}
    Sequence(Sequence&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
    Sequence& operator=(Sequence&& other) noexcept {
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~Sequence() {
        if (handle_) handle_.destroy();
    }

    bool done() const { return !handle_ || handle_.done(); }
    void advance(const Ref<Object>& owner);  // as far as it goes without waiting, while the owner lives

    // Awaiting a sequence runs it inside the awaiting one.
    bool await_ready() const { return false; }
    void await_suspend(Handle outer) { outer.promise().inner = handle_; }
    void await_resume() const {}

private:
    Handle handle_;
};

struct Wait {
    std::function<bool()> ready;
    bool await_ready() const { return false; }
    void await_suspend(Sequence::Handle handle) { handle.promise().ready = std::move(ready); }
    void await_resume() const {}
};
Wait frames(int count = 1);
Wait seconds(float time);  // of frames; stops in a pause if its owner does
Wait until(std::function<bool()> condition, float at_most = 1e9f);  // seconds of running time
// g++ 12 destroys the captures of a lambda twice when it is written inside the co_await: name the job first.
//     Wait done = job([data] { ... });
//     co_await done;
Wait job(std::function<void()>
             work);  // on a worker; it goes on when the owner is gone, so it holds its data by value

void run(Object& owner, Sequence sequence);

}  // namespace engine
