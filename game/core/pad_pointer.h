#pragma once
// In menus a gamepad drives the mouse: the left stick moves the pointer, A clicks, B is Escape, the right
// stick scrolls.
#include "engine/input/input.h"

namespace game {
using namespace engine;

class PadPointer {
public:
    static constexpr float CURSOR_SPEED = 900;  // pixels a second at full deflection

    void watch(const InputEvent& event);
    // A and B press no action of the player's in a menu, or whoever closes it with B would crouch at once.
    static bool takes(const InputEvent& event) {
        return event.kind == InputEvent::Kind::pad_button && event.pressed && in_menu() &&
               (event.code == int(PadButton::a) || event.code == int(PadButton::b));
    }
    // B, as menus get it. Escape opens the pause menu over a shop or the backpack; whoever presses B wants to leave them.
    static bool steps_back(const InputEvent& event) {
        return event.is_key(key::escape) && event.pressed && event.device == MADE;
    }
    void frame(float dt);

private:
    static constexpr int MADE = -1;  // device of events that are no sign of a hand on mouse or keyboard

    static bool in_menu();
    static InputEvent mouse_event(int button, bool pressed);
    void send(bool& sent, bool pressed);
    void move(Vec2 stick, float dt);
    void scroll(float stick, float dt);

    bool click_ = false, escape_ = false;  // held down, as the game's own events
    Vec2 at_{0};                           // with fractions: the window only knows whole pixels
    float until_scroll_ = 0;
};

}  // namespace game
