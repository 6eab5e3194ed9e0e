/*
 * Turns a moving press into scrolling: take() picks the area and notes where its contents are
 * gripped, move() keeps that spot under the finger, and frame() measures the speed while the
 * finger holds and lets the contents run on after let_go().
 */
#include "engine/ui/finger_scroll.h"

#include <algorithm>

namespace engine {
namespace {

constexpr float kSlows = 3.2f;  // a second
constexpr float kLeast = 24;    // [pixels/s]
constexpr float kFollows = 18;  // how fast the measured speed does

float along(const ScrollArea& area, Vec2 v) { return area.horizontal ? v.x : v.y; }
float across(const ScrollArea& area, Vec2 v) { return area.horizontal ? v.y : v.x; }

Vec2 extent(const ScrollArea& area) {
    Vec2 all(0);
    for (const Control* child : area.controls()) all = glm::max(all, child->size());
    return all;
}

}  // namespace

float FingerScroll::farthest(const ScrollArea& area) {
    return std::max(along(area, extent(area)) - along(area, area.size()), 0.0f);
}

ScrollArea* FingerScroll::take(Control& held, Vec2 from, Vec2 to) {
    if (!down_) return nullptr;
    const Vec2 way = to - from;
    // A sideways way passes a vertical area by, so that one further up may take it.
    auto fits = [&](const ScrollArea& area) {
        const bool on_bar = across(area, from - area.on_screen()) >= across(area, extent(area));
        return farthest(area) > 0 && !on_bar && std::abs(along(area, way)) > std::abs(across(area, way));
    };
    auto* area = dynamic_cast<ScrollArea*>(&held);
    if (!area) area = held.nearest_above<ScrollArea>();
    while (area && !fits(*area)) area = area->nearest_above<ScrollArea>();
    if (!area) return nullptr;
    area_ = area, held_ = true;
    speed_ = 0, seen_ = std::min(area->offset(), farthest(*area));
    // Offset 100 and a finger at 300 give 400; at 280 move() then scrolls to 400 - 280 = 120.
    from_ = seen_ + along(*area, to);
    return area;
}

void FingerScroll::move(Vec2 to) { scroll(from_ - along(*area_, to)); }

void FingerScroll::frame(float dt) {
    if (!area_ || dt <= 0) return;
    if (held_) {
        const float now = area_->offset();
        speed_ += ((now - seen_) / dt - speed_) * ease(kFollows, dt);
        seen_ = now;
        return;
    }
    speed_ *= std::exp(-kSlows * dt);
    const float before = area_->offset();
    scroll(before + speed_ * dt);
    // An offset that no longer changes means that an end is reached.
    if (std::abs(speed_) < kLeast || area_->offset() == before) stop();
}

}  // namespace engine
