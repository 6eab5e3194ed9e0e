#pragma once
// Events come in three stages, and the first taker wins:
//     early       key capture, touch routing, chat        Object::early_input
//     controls    pointer and focused text                engine/ui
//     leftovers   mouse look, shortcuts of the match      Object::leftover_input
// A press that nobody took sets its actions. "Just pressed" is true in exactly one step and, separately, in
// exactly one frame, and for that long the action counts as pressed, however short the click was.
#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/tree/game.h"

namespace engine {

// Physical keys as settings store them: letters, digits and Space are their character codes, the others 4096
// plus their USB usage number.
using Key = int;
namespace key {
constexpr Key usb(int usage) { return 4096 + usage; }
inline constexpr Key space = 32;
inline constexpr Key enter = usb(40), escape = usb(41), backspace = usb(42), tab = usb(43), minus = usb(45),
                     equal = usb(46), comma = usb(54), period = usb(55), slash = usb(56), caps_lock = usb(57),
                     f1 = usb(58), f11 = usb(68), f12 = usb(69), insert = usb(73), home = usb(74),
                     page_up = usb(75), del = usb(76), end = usb(77), page_down = usb(78), right = usb(79),
                     left = usb(80), down = usb(81), up = usb(82), pad_enter = usb(88), control = usb(224),
                     shift = usb(225), alt = usb(226), right_control = usb(228), right_shift = usb(229),
                     right_alt = usb(230);
}  // namespace key
std::string key_name(Key key);  // of the key itself, whatever the layout: "W", "Space", "Page Up"

namespace mouse {  // as settings store them
inline constexpr int left = 1, right = 2, middle = 3, wheel_up = 4, wheel_down = 5, extra1 = 8, extra2 = 9;
}

enum class PadButton : uint8_t {
    a,
    b,
    x,
    y,
    back,
    guide,
    start,
    left_stick,
    right_stick,
    left_shoulder,
    right_shoulder,
    up,
    down,
    left,
    right,
    count
};
enum class PadAxis : uint8_t { left_x, left_y, right_x, right_y, left_trigger, right_trigger, count };

struct InputEvent {
    enum class Kind : uint8_t {
        key,
        mouse_button,
        mouse_motion,
        pad_button,
        pad_axis,
        text,
        touch,
        touch_drag,
        action
    };
    Kind kind = Kind::key;
    bool pressed = false;  // the wheel sends press and release at once
    bool repeat = false;   // of a held key
    bool double_click = false;
    int code = 0;        // Key, mouse button, PadButton, PadAxis, index of the touch
    int device = 0;      // negative: made by the game itself, so that it does not count as use of a pad
    float strength = 1;  // of a pad's axis (-1 to 1) or an action (0 to 1)
    Vec2 position{0};    // pointer or finger, in pixels of the window
    Vec2 motion{0};      // raw pixels
    std::string text;    // typed, or the name of the action

    bool is_key(Key key) const { return kind == Kind::key && code == key; }
    bool is_button(int button) const { return kind == Kind::mouse_button && code == button; }
    bool is_wheel() const { return is_button(mouse::wheel_up) || is_button(mouse::wheel_down); }
    bool is_pointer() const { return kind == Kind::mouse_button || kind == Kind::mouse_motion; }

    // For tests, tools and what the game sends itself.
    static InputEvent of_key(Key key, bool pressed, int device = 0);
    static InputEvent of_button(int button, bool pressed, Vec2 position, int device = 0);
    static InputEvent of_motion(Vec2 position, Vec2 motion, int device = 0);
    static InputEvent of_text(std::string text);
};

struct Binding {
    enum class Kind : uint8_t { key, mouse, pad_button, pad_axis };
    Kind kind = Kind::key;
    int code = 0;
    int direction = 1;  // of an axis
    bool operator==(const Binding&) const = default;
};

class Input : public System {
public:
    explicit Input(Game& game) : game_(game) {}
    static Input& of_current();

    // --- actions -------------------------------------------------------------------------------------------
    void add_action(std::string_view name, float dead_zone = 0.5f);  // of sticks and triggers
    bool has_action(std::string_view name) const;
    void set_bindings(std::string_view name, std::vector<Binding> bindings);
    const std::vector<Binding>& bindings(std::string_view name) const;
    std::vector<std::string> actions() const;  // in the order of adding

    // As the current step sees them or, outside of steps, the current frame.
    bool pressed(std::string_view action) const;
    bool just_pressed(std::string_view action) const;
    bool just_released(std::string_view action) const;
    float strength(std::string_view action) const;  // 0 to 1
    // A stick made of four actions, at most 1 long, with one dead zone round its middle.
    Vec2 stick(std::string_view left, std::string_view right, std::string_view up,
               std::string_view down) const;
    void release_all();  // when the window loses its focus, and when input is locked

    // For event handlers: whether this event presses the action. Repeats of a held key do not.
    bool presses(const InputEvent& event, std::string_view action) const;
    // Something bound to the action is held down, even if a menu took the press.
    bool held(std::string_view action) const;
    bool key_held(Key key) const { return keys_.contains(key); }
    bool button_held(int mouse_button) const { return buttons_.contains(mouse_button); }
    float axis(PadAxis axis) const { return axes_[size_t(axis)]; }
    std::string pad_name() const { return device ? device->pad_name() : ""; }  // empty without a pad

    // --- events --------------------------------------------------------------------------------------------
    void push(InputEvent event);  // from the window, a pad, touch, a test; taken in the next turn
    void press(std::string_view action, float strength = 1);  // synthetic, along the same road
    void release(std::string_view action);
    std::function<void(const InputEvent&)> watch;  // sees every event before the first stage, and takes none
    std::function<bool(const InputEvent&)> controls;  // the second stage; set by engine/ui
    bool touches_click = true;  // the first finger acts as the mouse, unless early input took it

    // --- pointer, rumble -----------------------------------------------------------------------------------
    // The device side does these, and they are remembered here. Without a display the pointer counts as captured.
    enum class Pointer : uint8_t { free, captured };
    Vec2 pointer() const { return pointer_; }
    void set_pointer(Pointer mode);
    Pointer pointer_mode() const { return pointer_mode_; }
    bool captured() const { return pointer_mode_ == Pointer::captured || !device; }
    void warp(Vec2 position);  // controls see it as motion made by the game
    void rumble(float weak, float strong, float seconds) {
        if (device) device->rumble(weak, strong, seconds);
    }
    std::string key_label(Key key) const;  // of the current layout at that physical position
    // A text line has the focus: the system composes accents, a phone shows its keyboard.
    void set_typing(bool on, Rect where) {
        if (device) device->set_typing(on, where);
    }

    struct Device {  // the window's side; none without a display
        virtual ~Device() = default;
        virtual void set_pointer(Pointer) {}
        virtual void warp(Vec2) {}
        virtual void rumble(float, float, float) {}
        virtual std::string key_label(Key) { return {}; }
        virtual std::string pad_name() { return {}; }
        virtual void set_typing(bool, Rect) {}
    };
    Device* device = nullptr;

    void events() override;
    void before_steps() override;
    void step_end() override;
    void frame_end(float) override;

private:
    // An action as steps see it, and as frames see it. Changes wait here until steps, or frames, have seen each of
    // them.
    struct Watched {
        bool down = false, just_pressed = false, just_released = false;
        bool seen = true;
        int changes = 0;  // presses and releases by turns
        void advance();
        void finish();
    };
    struct Action {
        std::string name;
        float dead_zone;
        std::vector<Binding> bindings;
        std::vector<float> held;  // how far each binding is pressed, the dead zone included
        float synthetic = 0;
        bool down = false;
        Watched in_step, in_frame;
        float raw() const;
    };
    void dispatch(const InputEvent& event);
    void click_for(const InputEvent& touch);
    void note(const InputEvent& event);
    void apply(const InputEvent& event, bool taken);
    void update(Action& action);
    bool means(int pressed, int bound) const;  // keys
    float strength_of(const InputEvent& event, const Binding& binding) const;
    float raw_strength(const Binding& binding) const;  // as the devices stand now
    const Watched& seen(const Action& action) const {
        return game_.in_step() ? action.in_step : action.in_frame;
    }
    Action* find(std::string_view name);
    const Action* find(std::string_view name) const { return const_cast<Input*>(this)->find(name); }

    Game& game_;
    std::vector<Action> actions_;
    std::vector<InputEvent> waiting_;
    std::set<int> keys_, buttons_, pad_buttons_;
    float axes_[size_t(PadAxis::count)] = {};
    int clicking_finger_ = -1;
    Vec2 pointer_{0};
    Vec2 warped_to_{-1};  // the window reports our own warp as motion too
    Pointer pointer_mode_ = Pointer::free;
};

}  // namespace engine
