#pragma once
// For looking closely at any scene, in the gallery's window and in snapshots:
//     F5 freeze   F6 one step while frozen   F7 a quarter of the speed   F8 collision shapes   F9 name what
//     is slow
#include <utility>

#include "engine/tree/game.h"

namespace tools {

class Looker : public engine::Object {
public:
    // How much of the time that has passed the game is given.
    double pace(double seconds) {
        if (frozen_) return std::exchange(one_step_, false) ? double(engine::kStep) : 0;
        return slow_ ? seconds / 4 : seconds;
    }
    void enter() override { set_runs_when_paused(true); }
    bool early_input(const engine::InputEvent& event) override;

private:
    void show_shapes();
    bool frozen_ = false, one_step_ = false, slow_ = false, shapes_ = false;
};

}  // namespace tools
