#pragma once
// A finger that moves along a scroll area moves its contents, whatever it first touched, and the contents run on
// when it leaves.
#include "engine/ui/controls.h"

namespace engine {

class FingerScroll {
public:
    void touch(bool down) { down_ = down; }  // to be called after the click that the touch makes
    void stop() { area_ = nullptr; }
    // Returns the scroll area that a press belongs to, once it has moved so far from `held`; else null.
    ScrollArea* take(Control& held, Vec2 from, Vec2 to);
    bool moves(const Control* held) const { return area_ && held == area_.get(); }
    void move(Vec2 to);
    void let_go() { held_ = false; }
    void frame(float dt);

private:
    static float farthest(const ScrollArea& area);
    void scroll(float to) { area_->scroll_to(std::clamp(to, 0.0f, farthest(*area_))); }

    bool down_ = false, held_ = false;
    Ref<ScrollArea> area_;
    float from_ = 0;              // of the contents, under the finger
    float speed_ = 0, seen_ = 0;  // [pixels/s]; the offset of the last frame
};

}  // namespace engine
