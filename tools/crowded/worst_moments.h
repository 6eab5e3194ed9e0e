#pragma once
// Somebody who presses anything, and to whom everything happens at once: kills while dying, news while the shop opens,
// shots through a scope beside a door, swims, falls and burning cars.
#include "engine/base/rng.h"
#include "game/shared/network.h"

namespace game {

class Player;

class WorstMoments : public Object {
public:
    explicit WorstMoments(uint64_t seed);
    void step(float dt) override;
    float at_most = 0.5f;  // [s] between two things that happen

private:
    struct Line : Network {  // to people, so that there is a chat, and a line that may fall
        bool is_online() const override { return true; }
        bool is_host() const override { return true; }
        int room_size() const override { return 3; }
        int ping_ms() const override { return 87; }
        bool reconnecting() const override { return lost; }
        int retry_seconds() const override { return 23; }
        std::string next_host_name() const override { return "Gaviao Real"; }
        bool lost = false;
    };
    void press_keys();
    void happen(Player& me);
    void befall(Player& me);
    void go_somewhere(Player& me);
    void tell_news();
    void be_told();
    bool chance(double of) { return rng_.real() < of; }

    Rng rng_;
    Line line_;
    float next_in_ = 0;  // [s]
};

}  // namespace game
