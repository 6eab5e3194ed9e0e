/*
 * Lets the host alone move the balls, while clients overwrite their own positions with what it
 * sends. A client says Hello once connected, and the receiver greets it and notes its name; kicks
 * change a ball's speed on the host, whose step moves the balls and sends Places on every third
 * step.
 */
#pragma once
// A tiny game for several machines: ten balls that the host moves and everybody sees, kicks and shouts about.
#include <map>
#include <string>
#include <vector>

#include "engine/net/net.h"

namespace balls {
using namespace engine;

inline constexpr double kYard = 100;  // [m]

struct Hello {
    static constexpr Message message = Message{"_balls_hello", Sender::stranger}.at_most(1e6f);
    std::string name;
    void fields(Fields& f) { f(name, 32); }
};
struct Places {
    static constexpr Message message{"_balls_places", Sender::host, Delivery::ordered, 2};
    std::vector<Vec3> at;
    void fields(Fields& f) { f(at, 10, kYard); }
};
struct Kick {
    static constexpr Message message = Message{"_balls_kick", Sender::client}.at_most(1e6f);
    int ball = 0;
    Vec3 speed{0};
    void fields(Fields& f) {
        // The range matches the ten entries of speed, which the handler indexes with this number;
        // change both together.
        f(ball, 0, 9);
        f(speed, 20);
    }
};
struct Shout {
    static constexpr Message message = Message{"_balls_shout", Sender::anyone}.at_most(1e6f);
    std::string text;
    void fields(Fields& f) { f(text, 100); }
};

class Yard : public Object {
public:
    std::vector<Vec3> at = std::vector<Vec3>(10), speed = std::vector<Vec3>(10);
    std::map<PeerId, std::string> names;
    std::map<PeerId, std::vector<std::string>> heard;
    int kicks = 0;
    bool host_gone = false;

    static Messenger& net() { return Messenger::of_current(); }

    void enter() override {
        net().on<Hello>(*this, [this](const Hello& it, PeerId from) {
            net().greet(from);
            names[from] = it.name;
        });
        net().on<Places>(*this, [this](const Places& it, PeerId) { at = it.at; });
        net().on<Kick>(*this,
                       [this](const Kick& it, PeerId) { speed[size_t(it.ball)] += it.speed, ++kicks; });
        net().on<Shout>(*this, [this](const Shout& it, PeerId from) { heard[from].push_back(it.text); });
        net().connected.connect(*this, [] { net().send(Hello{"Ana"}); });
        net().host_left.connect(*this, [this] { host_gone = true; });
    }
    // Speed falls by 3 % a step, so a kick of 3 carries a ball 3 * dt / 0.03 = 100 * dt metres in
    // all. Clients return at once and move nothing themselves.
    void step(float dt) override {
        if (!net().is_host()) return;
        for (size_t i = 0; i < at.size(); ++i) {
            at[i] += speed[i] * dt;
            speed[i] *= 0.97f;
        }
        if (game().step_number() % 3 == 0) net().send(Places{at});
    }
};

}  // namespace balls
