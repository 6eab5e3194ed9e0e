#include "game/core/pad_pointer.h"

#include "engine/scene/graphics.h"

namespace game {
namespace {

constexpr float kRest = 0.18f;
constexpr float kScrollRest = 0.4f;
constexpr float kScrollEvery = 0.09f;  // [s]
constexpr float kRounding = 1.5f;      // pixels

}  // namespace

InputEvent PadPointer::mouse_event(int button, bool pressed) {
    return InputEvent::of_button(button, pressed, Input::of_current().pointer(), MADE);
}

void PadPointer::watch(const InputEvent& event) {
    if (event.kind != InputEvent::Kind::pad_button) return;
    if (event.code == static_cast<int>(PadButton::a)) send(click_, event.pressed && in_menu());
    if (event.code == static_cast<int>(PadButton::b)) send(escape_, event.pressed && in_menu());
}

void PadPointer::frame(float dt) {
    if (in_menu()) {
        Input& input = Input::of_current();
        move({input.axis(PadAxis::left_x), input.axis(PadAxis::left_y)}, dt);
        scroll(input.axis(PadAxis::right_y), dt);
    } else {  // the press has closed the menu: its release must not go missing in play
        send(click_, false);
        send(escape_, false);
    }
}

bool PadPointer::in_menu() {
    Input& input = Input::of_current();
    return !input.pad_name().empty() && !input.captured();
}

void PadPointer::send(bool& sent, bool pressed) {
    if (std::exchange(sent, pressed) == pressed) return;
    bool click = &sent == &click_;
    Input::of_current().push(click ? mouse_event(mouse::left, pressed)
                                   : InputEvent::of_key(key::escape, pressed, MADE));
}

void PadPointer::move(Vec2 stick, float dt) {
    float deflection = glm::length(stick);
    if (deflection <= kRest) return;
    Input& input = Input::of_current();
    if (glm::distance(input.pointer(), at_) >= kRounding) at_ = input.pointer();
    at_ += stick * deflection * CURSOR_SPEED * dt;
    at_ = glm::clamp(at_, Vec2(0), Vec2(Graphics::of_current().window - 1));
    input.warp(at_);
}

void PadPointer::scroll(float stick, float dt) {
    until_scroll_ -= dt;
    if (std::abs(stick) <= kScrollRest || until_scroll_ > kCountdownEnd) return;
    until_scroll_ = kScrollEvery;
    int wheel = stick < 0 ? mouse::wheel_up : mouse::wheel_down;
    for (bool pressed : {true, false}) Input::of_current().push(mouse_event(wheel, pressed));
}

}  // namespace game
