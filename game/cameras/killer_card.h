#pragma once
// Shows who has killed the player, with what, and how much health the killer has left.
#include "engine/ui/control.h"

namespace game {
using namespace engine;

class DeathCam;

class KillerCard : public Control {
public:
    explicit KillerCard(const DeathCam& cam) : cam_(cam) { pointer = Pointer::ignored; }
    void animate(float) override { repaint(); }
    void paint(Painter& p) override;

private:
    const DeathCam& cam_;
};

}  // namespace game
