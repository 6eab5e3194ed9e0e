#pragma once
#include "engine/ui/controls.h"

namespace game {
using namespace engine;

// One line on every screen while the disk refuses the career, such as a full one. Every half minute it is tried again.
class SaveNotice : public Layer {
public:
    SaveNotice() : Layer(120) {}
    void ready() override;
    void frame(float dt) override;

private:
    static constexpr float AGAIN = 30;  // [s]
    Ref<Label> notice_;
    float since_ = 0;
};

}  // namespace game
