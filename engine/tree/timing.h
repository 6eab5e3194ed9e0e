#pragma once
// Timers, tweens and notifications. Timers and tweens belong to an object and end with it; they run in frames, and
// stop in a pause unless their object runs on.
#include <cassert>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/math.h"
#include "engine/tree/object.h"

namespace engine {

// A handle on a timer or tween; letting it go does not stop it.
class Running {
public:
    void stop();
    bool active() const;

private:
    friend class TimeSystem;
    std::weak_ptr<bool> alive_;
};

Running after(Object& owner, float seconds, std::function<void()> then);
Running every(Object& owner, float seconds, std::function<void()> then);

enum class Curve : uint8_t {
    linear,
    sine_in_out,
    sine_out,
    quad_in,
    quad_out,
    cubic_out,
    back_out,
    bounce_out
};
float curve(Curve kind, float t);

// Steps one after another; the ones added with `with` run beside the one before.
//     Tween(door).to(0.4f, Curve::sine_in_out, [&] { return door.yaw; }, [&](float yaw) { door.set_yaw(yaw);
//     })
//                .wait(1).then([&] { door.close(); });
class Tween {
public:
    explicit Tween(Object& owner);
    // From the value that is there when the step begins, to `target`: numbers, vectors, colours.
    template <class T>
    Tween& to(float seconds, Curve kind, T target, std::function<T()> get, std::function<void(T)> set) {
        return step(seconds, kind, [=, from = T()](float t, bool first) mutable {
            if (first) from = get();
            set(lerp(from, target, t));
        });
    }
    // Calls set(0 to 1) along the curve.
    Tween& run(float seconds, Curve kind, std::function<void(float)> set) {
        return step(seconds, kind, [set](float t, bool) { set(t); });
    }
    Tween& with();                // the next step runs beside the last one
    Tween& delay(float seconds);  // for the next step alone
    Tween& wait(float seconds);
    Tween& then(std::function<void()> fn);
    Tween& loop();  // for ever
    Running running() const;

private:
    Tween& step(float seconds, Curve kind, std::function<void(float, bool)> set);
    friend class TimeSystem;
    struct Plan;
    std::shared_ptr<Plan> plan_;
};

// A notification with several subscribers. A subscription ends when either side is gone, and the same key
// takes a callback once.
template <class... A>
class Signal {
public:
    void connect(const Object& subscriber, std::function<void(A...)> fn, int key = 0) {
        assert(!connected(subscriber, key));  // twice by mistake: the second would never be heard
        subscribers_.push_back({Ref<Object>(const_cast<Object*>(&subscriber)), key, std::move(fn)});
    }
    bool connected(const Object& subscriber, int key = 0) const {
        for (const auto& s : subscribers_)
            if (s.who == &subscriber && s.key == key) return true;
        return false;
    }
    void disconnect(const Object& subscriber) {
        std::erase_if(subscribers_, [&](const auto& s) { return s.who == &subscriber; });
    }
    bool empty() const { return subscribers_.empty(); }
    void operator()(A... arguments) {
        std::erase_if(subscribers_, [](const auto& s) { return !s.who; });
        auto now = subscribers_;  // a callback may connect, disconnect or end the signal's owner
        for (auto& s : now)
            if (s.who) s.fn(arguments...);
    }

private:
    struct Subscriber {
        Ref<Object> who;
        int key;
        std::function<void(A...)> fn;
    };
    std::vector<Subscriber> subscribers_;
};

}  // namespace engine
