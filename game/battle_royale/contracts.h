#pragma once
// Small tasks for the player, one after another, that pay experience.
#include <optional>
#include <string_view>

#include "engine/base/rng.h"

namespace game {
using namespace engine;

class Contracts {
public:
    static constexpr int CONTRACT_MAX = 3;  // in a match
    struct Contract {
        std::string_view name, kind;  // "abates", "baus"
        int goal, xp;
        std::string_view txt;
    };
    static constexpr Contract CONTRACTS[] = {{"Caçador", "abates", 3, 1500, "Abata %d inimigos"},
                                             {"Saqueador", "baus", 5, 1000, "Abra %d baús"},
                                             {"Predador", "abates", 5, 2600, "Abata %d inimigos"},
                                             {"Explorador", "baus", 8, 1600, "Abra %d baús"}};

    const Contract* running = nullptr;
    int n = 0;     // counted towards its goal
    int done = 0;  // contracts that have been fulfilled

    // True when a contract has just been offered. `ready`: the player stands on the ground.
    bool step(float dt, bool ready, Rng& rng) {
        if (running || done >= CONTRACT_MAX) return false;
        if (!wait_ && ready) wait_ = done ? 6.0f : 0.5f;
        if (!wait_ || (*wait_ -= dt) > 0) return false;
        wait_.reset();
        running = &CONTRACTS[rng.whole(0, int(std::size(CONTRACTS)) - 1)];
        n = 0;
        return true;
    }
    // Returns the contract that this fulfilled, or null.
    const Contract* progress(std::string_view kind) {
        if (!running || running->kind != kind || ++n < running->goal) return nullptr;
        ++done;
        return std::exchange(running, nullptr);
    }

private:
    std::optional<float> wait_;  // [s] until the next is offered
};

}  // namespace game
