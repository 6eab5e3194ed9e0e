#pragma once
// Playing with the fingers: a stick that floats under the left thumb and can be locked into running, dragging to
// look, a button for each action, and a gun that fires by itself while it points at an enemy. All of it only sends
// the actions and motions that a keyboard and a mouse would send.
#include <map>
#include <string>

#include "engine/input/input.h"
#include "engine/ui/control.h"
#include "game/core/touch_layout.h"

namespace game {

class Player;

class TouchControls : public Control, public TouchLayout {
public:
    static constexpr float LOOK_SENS = 1.15f;
    static constexpr float SPRINT_Y = -0.92f;  // height of the stick at which it is locked
    // In radii of the stick: where its lock is, and how large.
    static constexpr float LOCK_DIST = 2.3f, LOCK_R = 0.75f;
    // [s] that the gun must point at an enemy before it fires, and away before it stops
    static constexpr float AUTO_START = 0.12f, AUTO_STOP = 0.15f;

    explicit TouchControls(Player& player) : player_(player) { pointer = Pointer::ignored; }

    void enter() override;
    void leave() override;
    void frame(float dt) override;
    bool early_input(const InputEvent& event) override;
    void paint(Painter& p) override;

private:
    struct Touch {
        enum class Kind : uint8_t { none, stick, look, button } kind = Kind::none;
        std::string_view id = {}, action = {};
        Vec2 at{0};
    };
    float u() const { return size().y / 100; }
    bool has_pad() const;
    bool wanted_on() const;
    void switch_to(bool on);
    void release_all();
    static void send(std::string_view action, bool pressed);
    bool holds(std::string_view action) const;  // some finger holds it down

    // --- fingers -------------------------------------------------------------------------------------------
    std::vector<TouchButton> buttons() const;  // at the wheel the button that reloads works the lamps
    void touch_down(int finger, Vec2 at);
    void press(Touch& touch, const TouchButton& button);
    void touch_move(Touch& touch, Vec2 to, Vec2 motion);
    void touch_up(int finger);
    void look(Vec2 motion) const;
    bool menu_touch(const InputEvent& event);

    // --- the stick -----------------------------------------------------------------------------------------
    void move_stick(Vec2 finger);
    void unlock();
    void update_stick();
    Vec2 lock_at() const { return stick_.center - Vec2(0, LOCK_DIST * STICK_R * u()); }

    // --- fire by itself ------------------------------------------------------------------------------------
    void auto_fire(float dt);
    bool aims_at_enemy() const;

    void draw_stick(Painter& p) const;
    void draw_lock(Painter& p, bool lit) const;
    Rect menu_button() const;

    Player& player_;
    bool on_ = false, shows_menu_ = false;
    bool fingers_last_ = false;  // the screen was touched after the pad was last used
    std::map<int, Touch> touches_;
    struct Stick {
        Vec2 center{0}, way{0};                     // at most 1 long; -y is ahead
        bool held = false, locked = false;          // locked: the player runs on without a finger
        bool on_lock = false, was_on_lock = false;  // the finger lies on the lock
        bool sprints = false;
    } stick_;
    bool aims_ = false;  // the player has switched aiming on, by a tap
    struct Auto {
        bool fires = false;
        float on = 0, off = 0;  // [s] that an enemy has been in the sights, and out of them
        float pulled_at = -1;   // [s] on the player's clock: frames may be faster than steps
    } auto_;
};

}  // namespace game
