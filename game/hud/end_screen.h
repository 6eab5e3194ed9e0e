#pragma once
// The banner of a match that is decided: gold with rising sparks for a victory, red for a defeat.
#include <string>

#include "engine/ui/control.h"

namespace game {
using namespace engine;

class EndScreen : public Control {
public:
    EndScreen();
    void setup(std::string title, bool victory);  // begins it anew
    void animate(float dt) override;
    void paint(Painter& p) override;

private:
    std::string title_;
    bool won_ = false;
    float t_ = 0;  // [s]
};

}  // namespace game
