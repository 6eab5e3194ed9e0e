#pragma once
// A finger that moves along a scroll area takes its contents along, whatever it came down on, and lets them run
// on when it leaves.
#include "engine/ui/controls.h"

namespace engine {

class FingerScroll {
public:
    void touch(bool down) { down_ = down; }  // after the click that it makes
    void stop() { area_ = nullptr; }
    // Does a press on `held` that has moved so far belong to an area around it? It is returned.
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
