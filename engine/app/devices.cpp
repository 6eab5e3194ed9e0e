/*
 * Turns SDL's events into InputEvents and pushes them into the Input given at construction, which
 * reaches the mouse, the text input and one game controller through its `device` pointer. Each
 * call of take() translates one event; positions leave it in pixels of the drawable, and warp()
 * converts them back to window units. The Input is only borrowed and must outlive this object,
 * whose destructor still uses it, while the open controller is owned here.
 */
#include "engine/app/devices.h"

namespace engine {

InputDevices::InputDevices(Input& input, SDL_Window* window) : input_(input), window_(window) {
    input_.device = this;
    for (int i = 0; i < SDL_NumJoysticks(); ++i) open_pad(i);
    SDL_StopTextInput();  // composing accents would hold back the keys of the game
}

InputDevices::~InputDevices() {
    // Another device may have registered itself since, and its pointer must stay.
    if (input_.device == this) input_.device = nullptr;
    if (pad_) SDL_GameControllerClose(pad_);
}

void InputDevices::open_pad(int index) {
    // While one pad is open all others are ignored, so the loops over all joysticks stop at the
    // first that opens.
    if (pad_ || !SDL_IsGameController(index)) return;  // sensors and virtual devices are no pads
    pad_ = SDL_GameControllerOpen(index);
}

Key InputDevices::key_of(SDL_Scancode code) {
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z) return 'A' + (code - SDL_SCANCODE_A);
    if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9) return '1' + (code - SDL_SCANCODE_1);
    // SDL numbers the 0 after the 9, so it falls outside the range above.
    if (code == SDL_SCANCODE_0) return '0';
    if (code == SDL_SCANCODE_SPACE) return key::space;
    if (code == SDL_SCANCODE_AC_BACK) return key::escape;  // a phone's own way back
    return key::usb(code);                                 // these numbers are the USB usages
}

SDL_Scancode InputDevices::scancode_of(Key key) {
    if (key >= 'A' && key <= 'Z') return SDL_Scancode(SDL_SCANCODE_A + (key - 'A'));
    if (key >= '1' && key <= '9') return SDL_Scancode(SDL_SCANCODE_1 + (key - '1'));
    if (key == '0') return SDL_SCANCODE_0;
    if (key == key::space) return SDL_SCANCODE_SPACE;
    // Undoes the offset of the keys stored by usage: 4136 gives scancode 40, the return key.
    // Numbers below 4096 that matched nothing above have no scancode.
    return key >= 4096 ? SDL_Scancode(key - 4096) : SDL_SCANCODE_UNKNOWN;
}

// The system may count a window in larger units than pixels.
Vec2 InputDevices::pixels_a_unit() const {
    int w = 0, h = 0, wide = 0, high = 0;
    SDL_GetWindowSize(window_, &w, &h);
    SDL_GL_GetDrawableSize(window_, &wide, &high);
    // A window of 800 x 600 units with 1600 x 1200 pixels gives 2. If a size is 0, the factor 1
    // avoids a division by zero here and in warp().
    return w > 0 && h > 0 && wide > 0 && high > 0 ? Vec2(wide, high) / Vec2(w, h) : Vec2(1);
}

void InputDevices::take(const SDL_Event& event) {
    InputEvent it;
    switch (event.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            it.kind = InputEvent::Kind::key;
            it.code = key_of(event.key.keysym.scancode);
            it.pressed = event.type == SDL_KEYDOWN;
            it.repeat = event.key.repeat != 0;
            break;
        case SDL_TEXTINPUT:
            it.kind = InputEvent::Kind::text;
            it.text = event.text.text;
            break;
        case SDL_MOUSEMOTION:
            it.kind = InputEvent::Kind::mouse_motion;
            it.position = Vec2(event.motion.x, event.motion.y) * pixels_a_unit();
            it.motion = {event.motion.xrel, event.motion.yrel};
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            constexpr int ours[] = {
                0, mouse::left, mouse::middle, mouse::right, mouse::extra1, mouse::extra2};
            // SDL counts buttons from 1, so entry 0 only fills the gap; buttons beyond the fifth
            // are dropped.
            if (event.button.button >= std::size(ours)) return;
            it.kind = InputEvent::Kind::mouse_button;
            it.code = ours[event.button.button];
            it.pressed = event.type == SDL_MOUSEBUTTONDOWN;
            it.double_click = event.button.clicks == 2;
            it.position = Vec2(event.button.x, event.button.y) * pixels_a_unit();
            break;
        }
        case SDL_MOUSEWHEEL: {
            int turns = event.wheel.y;
            it.kind = InputEvent::Kind::mouse_button;
            it.code = turns > 0 ? mouse::wheel_up : mouse::wheel_down;
            it.position = Vec2(event.wheel.mouseX, event.wheel.mouseY) * pixels_a_unit();
            // A wheel has no held state, so each notch becomes a press and a release: -2 pushes
            // four events of wheel_down. A purely sideways turn has y = 0 and pushes none.
            for (int i = 0; i < std::abs(turns); ++i)
                for (bool down : {true, false}) {
                    it.pressed = down;
                    input_.push(it);
                }
            return;
        }
        // Here `which` is an index among the joysticks, but on removal it is an instance id, hence
        // the different comparison below.
        case SDL_CONTROLLERDEVICEADDED: open_pad(event.cdevice.which); return;
        case SDL_CONTROLLERDEVICEREMOVED:
            if (pad_ && SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(pad_)) == event.cdevice.which) {
                SDL_GameControllerClose(pad_);
                // Must be cleared before the loop, since open_pad() does nothing while a pad is
                // set. Another pad that is still plugged in then takes over.
                pad_ = nullptr;
                for (int i = 0; i < SDL_NumJoysticks(); ++i) open_pad(i);
            }
            return;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP: {
            // The library's order is ours up to the right arrow of the cross.
            if (event.cbutton.button >= int(PadButton::count)) return;
            it.kind = InputEvent::Kind::pad_button;
            it.code = event.cbutton.button;
            it.pressed = event.type == SDL_CONTROLLERBUTTONDOWN;
            break;
        }
        case SDL_CONTROLLERAXISMOTION:
            if (event.caxis.axis >= int(PadAxis::count)) return;
            it.kind = InputEvent::Kind::pad_axis;
            it.code = event.caxis.axis;
            // The axis runs from -32768 to 32767, so the lowest value would give slightly less
            // than -1 without the limit.
            it.strength = std::max(float(event.caxis.value) / 32767, -1.0f);
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERUP:
        case SDL_FINGERMOTION: {
            int w, h;
            SDL_GL_GetDrawableSize(window_, &w, &h);
            it.kind = event.type == SDL_FINGERMOTION ? InputEvent::Kind::touch_drag : InputEvent::Kind::touch;
            it.code = int(event.tfinger.fingerId);
            it.pressed = event.type == SDL_FINGERDOWN;
            // SDL gives fingers as shares of the window, from 0 to 1: 0.5 on 1600 pixels is 800.
            // So the drawable's size is the factor, not pixels_a_unit().
            it.position = Vec2(event.tfinger.x, event.tfinger.y) * Vec2(w, h);
            it.motion = Vec2(event.tfinger.dx, event.tfinger.dy) * Vec2(w, h);
            break;
        }
        default: return;
    }
    // Reached only by cases that filled in one whole event; the others have returned.
    input_.push(std::move(it));
}

void InputDevices::set_pointer(Input::Pointer mode) {
    SDL_SetRelativeMouseMode(mode == Input::Pointer::captured ? SDL_TRUE : SDL_FALSE);
}
void InputDevices::warp(Vec2 position) {
    position /= pixels_a_unit();
    SDL_WarpMouseInWindow(window_, int(position.x), int(position.y));
}
void InputDevices::rumble(float weak, float strong, float seconds) {
    if (pad_)
        SDL_GameControllerRumble(pad_, Uint16(strong * 65535), Uint16(weak * 65535), Uint32(seconds * 1000));
}
std::string InputDevices::key_label(Key key) {
    // The scancode names a place on the keyboard, the keycode what the current layout puts there:
    // 'Q' is labelled "A" on a French one.
    SDL_Keycode code = SDL_GetKeyFromScancode(scancode_of(key));
    bool prints = code > SDLK_SPACE && code != SDLK_DELETE && !(code & SDLK_SCANCODE_MASK);
    return prints ? SDL_GetKeyName(code) : "";  // the others are called the same on every keyboard
}
void InputDevices::set_typing(bool on, Rect where) {
    SDL_Rect at{int(where.x), int(where.y), int(where.w), int(where.h)};
    SDL_SetTextInputRect(&at);
    // SDL_TEXTINPUT events arrive only while this is on; the rectangle tells the system where to
    // show its composing aids.
    on ? SDL_StartTextInput() : SDL_StopTextInput();
}
std::string InputDevices::pad_name() {
    const char* name = pad_ ? SDL_GameControllerName(pad_) : nullptr;
    // SDL may return null for a pad without a name, from which no string can be made.
    return name ? name : "";
}

}  // namespace engine
