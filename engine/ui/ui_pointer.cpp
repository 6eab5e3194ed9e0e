// The second stage of input: what the pointer, the focused control and a drag make of events.
#include <algorithm>

#include "engine/ui/finger_scroll.h"

namespace engine {

namespace {
constexpr float kDragAfter = 6;  // pixels of a 720 line screen, before a press becomes a drag
}

// Children are tried before the control itself and from the last to the first, since the last is
// painted on top. Those outside its rectangle are found too unless it clips, just as paint shows
// them.
Control* Controls::find(Control& control, Vec2 at, Vec2 corner) {
    if (!control.visible_ || control.opacity_ <= 0) return nullptr;
    corner += Vec2(control.rect_.x, control.rect_.y);
    bool inside = Rect{corner.x, corner.y, control.rect_.w, control.rect_.h}.contains(at);
    if (control.clips && !inside) return nullptr;
    for (size_t i = control.children().size(); i-- > 0;)
        if (auto* child = dynamic_cast<Control*>(control.children()[i]))
            if (Control* found = find(*child, at, corner - control.scrolled_)) return found;
    // A control that ignores the pointer or is not running lets it through to what lies behind.
    return inside && control.pointer != Pointer::ignored && control.running() ? &control : nullptr;
}

Control* Controls::at_pointer() const {
    Control* found = nullptr;
    for (size_t i = tops_.size(); i-- > 0 && !found;) found = find(*tops_[i], pointer_, Vec2(0));
    return found;
}

void Controls::meet(Control* control) {
    // Null with hovered controls left is not the same as no change: under_ turns null when its
    // control is freed, and those around it still have to be told.
    if (under_ == control && (control || hovered_.empty())) return;
    under_ = control;
    still_ = 0;
    // under_ and hovered_ are complete before the first callback, so one that leads back here
    // starts from the new state.
    std::vector<Ref<Control>> before = std::exchange(hovered_, {});
    for (Control* c = control; c; c = c->above_)
        if (c->pointer != Pointer::ignored) hovered_.push_back(c);
    std::vector<Ref<Control>> now = hovered_;  // a callback may free any of them, or move things
    auto change = [](Ref<Control>& c, bool on) {
        if (!c || c->hovered_ == on) return;
        c->hovered_ = on;
        c->hover_changed();
        if (!c) return;
        if (on)
            c->pointer_entered();
        else
            c->pointer_left();
    };
    // Controls are left from the inside out and entered from the outside in.
    for (auto& c : before)
        if (std::ranges::find(now, c) == now.end()) change(c, false);
    for (size_t i = now.size(); i-- > 0;) change(now[i], true);
}

void Controls::let_go() {
    // held_ is emptied first, so that press_lost finds nothing held.
    if (Ref<Control> held = std::exchange(held_, {})) held->press_lost();
}

bool Controls::handle(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    if (event.is_pointer()) {
        // Once the pointer is captured, a drag ends without a drop, a press is lost and the event
        // stays unused.
        if (game_.state<Input>().pointer_mode() == Input::Pointer::captured) {
            if (drag_) end_drag(false);
            let_go();
            return false;
        }
        arrange();  // a rebuilt menu may be clicked before it was painted
        return event.kind == Kind::mouse_motion ? pointer_moved(event) : button(event);
    }
    if (event.kind == Kind::touch) game_.state<FingerScroll>().touch(event.pressed);
    if (event.kind != Kind::key && event.kind != Kind::text) return false;
    Control* focus = focus_.get();
    if (!focus) return false;
    // A control that is hidden or not running loses the focus at the next key or text, which then
    // stays unused.
    if (!focus->visible_on_screen() || !focus->running()) {
        focus->give_up_focus();
        return false;
    }
    return focus->key_event(event);
}

bool Controls::pointer_moved(const InputEvent& event) {
    pointer_ = event.position;
    if (held_ && (!held_->visible_on_screen() || !held_->running())) let_go();
    // 6 pixels up to a height of 720, 12 at 1440.
    float far = kDragAfter * std::max(window.y / 720, 1.0f);
    FingerScroll& finger = game_.state<FingerScroll>();
    if (held_ && !drag_ && !drag_refused_ && held_button_ == mouse::left &&
        glm::length(pointer_ - pressed_at_) > far) {
        // Tried once for each press. If a drag begins, held_ is empty afterwards; if not, a scroll
        // area may take the press over, and the control that had it is told of the loss.
        drag_refused_ = !begin_drag();
        if (ScrollArea* area = held_ ? finger.take(*held_, pressed_at_, pointer_) : nullptr) {
            let_go();
            held_ = area;
        }
    }
    if (drag_) {
        // The result is not needed yet; the call lets the controls under the pointer answer
        // can_drop for its new place.
        drop_target();
        return true;
    }
    // The held control gets the motion even if the pointer has left its rectangle.
    if (held_) {
        if (finger.moves(held_.get()))
            finger.move(pointer_);
        else
            held_->pointer_event(event, pointer_ - held_->on_screen());
        return true;
    }
    meet(at_pointer());
    for (Ref<Control> c = under_; c; c = c->above_) {
        if (c->pointer == Pointer::ignored) continue;
        // The handler may free its own control, so c is tested before its pointer is read; that
        // counts as used.
        if (c->pointer_event(event, pointer_ - c->on_screen()) || !c || c->pointer == Pointer::stops)
            return true;
    }
    return false;
}

bool Controls::button(const InputEvent& event) {
    if (!event.pressed) {
        // Only the button that began the press can end it.
        if (event.is_wheel() || event.code != held_button_) return false;
        held_button_ = 0;
        game_.state<FingerScroll>().let_go();
        if (drag_) {
            end_drag(true);
            return true;
        }
        Ref<Control> held = std::exchange(held_, {});
        if (!held) return false;
        held->pointer_event(event, event.position - held->on_screen());
        return true;
    }
    if (event.position != pointer_) {
        // A press at a new place counts as a motion first, so that pointer_, hovering and a
        // running drag fit it.
        InputEvent motion = InputEvent::of_motion(event.position, event.position - pointer_, event.device);
        pointer_moved(motion);
    }
    if (!held_ && !drag_) meet(at_pointer());
    still_ = 0;
    game_.state<FingerScroll>().stop();
    if (drag_ || (held_ && !event.is_wheel())) return true;  // a second button meanwhile
    if (Control* focus = focus_.get(); focus && !event.is_wheel() && !(under_ && under_->is_below(*focus)))
        focus->give_up_focus();
    bool stopped = false;
    for (Ref<Control> c = under_; c; c = c->above_) {
        if (c->pointer == Pointer::ignored) continue;
        bool taken = c->pointer_event(event, event.position - c->on_screen());
        // The control is gone, so the press is used but nothing is held.
        if (!c) return true;
        // The wheel climbs on past a control that stops the pointer, so that a list around it can
        // still scroll. If nobody takes it, it counts as used all the same.
        if (event.is_wheel()) {
            if (taken) return true;
            stopped |= c->pointer == Pointer::stops;
            continue;
        }
        // A control that stops the pointer holds the press even if its handler declined it; what
        // is around it hears nothing.
        if (!taken && c->pointer != Pointer::stops) continue;
        held_ = c, held_button_ = event.code, pressed_at_ = event.position, drag_refused_ = false;
        return true;
    }
    return stopped;
}

// --- drag and drop -----------------------------------------------------------------------------------------

namespace {

// Collects the controls before the first visit, since a visit may free some of them or change the
// tree.
template <class Visit>
void each_below(Control& control, const Visit& visit) {
    std::vector<Ref<Control>> all{&control};
    control.walk([&](Object& object) {
        if (auto* it = dynamic_cast<Control*>(&object)) all.push_back(it);
        return true;
    });
    for (auto& it : all)
        if (it) visit(*it);
}

}  // namespace

// Asks the held control and then those around it, up to one that stops the pointer. They get the
// place of the press, as the pointer has moved on since.
bool Controls::begin_drag() {
    for (Ref<Control> c = held_; c; c = c->above_) {
        Control::Drag drag = c->drag_from(pressed_at_ - c->on_screen());
        if (drag) {
            drag.source = c;
            drag_ = std::move(drag);
            // drag_ is filled before the press is let go, so press_lost already runs within the
            // drag.
            let_go();
            for (const Ref<Control>& top : std::vector<Ref<Control>>(tops_.begin(), tops_.end()))
                if (top) each_below(*top, [&](Control& it) { it.drag_began(drag_); });
            return true;
        }
        if (c->pointer == Pointer::stops) break;
    }
    return false;
}

// The innermost control that accepts the drag wins; one that stops the pointer and declines ends
// the search.
Control* Controls::drop_target() const {
    for (Control* c = at_pointer(); c; c = c->above_) {
        if (c->pointer == Pointer::ignored) continue;
        if (c->can_drop(drag_, pointer_ - c->on_screen())) return c;
        if (c->pointer == Pointer::stops) break;
    }
    return nullptr;
}

void Controls::end_drag(bool drops) {
    // The target is sought while drag_ is still filled, as can_drop gets it. Then drag_ is
    // emptied, so drop and drag_ended run with no drag under way, and drag_ended comes last, with
    // or without a drop.
    Ref<Control> target = drops ? drop_target() : nullptr;
    Control::Drag drag = std::exchange(drag_, {});
    if (target) target->drop(drag, pointer_ - target->on_screen());
    for (const Ref<Control>& top : std::vector<Ref<Control>>(tops_.begin(), tops_.end()))
        if (top) each_below(*top, [](Control& it) { it.drag_ended(); });
}

}  // namespace engine
