#pragma once
// The training range: every weapon, dummies to shoot at and a course to run, without a match.
#include "engine/tree/placed.h"
#include "engine/tree/sequence.h"

namespace game {
using namespace engine;

class Training : public Placed {
public:
    void enter() override;

private:
    Sequence load();  // behind the loading screen
    void build_range();
    void add_targets();
    void add_weapons();
    void add_player();
    void warm_up();
};

}  // namespace game
