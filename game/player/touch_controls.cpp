/*
 * Turns fingers on the screen into presses of the game's named actions. early_input() gives each
 * finger a role when it goes down, as stick, button or look, and keeps it in touches_ until it
 * lifts. frame() then decides whether the controls are on, and if so feeds the stick's direction
 * to the movement actions and runs the automatic fire. Whatever was pressed has to be released
 * again, so release_all() reads the same state that the presses left behind. paint() draws from
 * that state too.
 */
#include "game/player/touch_controls.h"

#include <algorithm>

#include "engine/scene/graphics.h"
#include "engine/ui/font.h"
#include "engine/ui/shades.h"
#include "game/core/settings.h"
#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/shared/match_menu.h"
#include "game/shared/mode.h"
#include "game/shared/screens.h"
#include "game/shared/shop.h"
#include "game/weapons/combat.h"
#include "game/weapons/sight.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr Color kAmber{1, 0.75f, 0.3f};

// An action and its direction on the screen, where y points down and forward is therefore -1.
// update_stick() projects the stick on it: a stick at (0.6, -0.8) gives move_right 0.6 and
// move_forward 0.8, and the opposite ways clamp to 0.
struct Way {
    std::string_view action;
    Vec2 along;
};
constexpr Way kWays[] = {
    {"move_left", {-1, 0}}, {"move_right", {1, 0}}, {"move_forward", {0, -1}}, {"move_back", {0, 1}}};

}  // namespace

void TouchControls::enter() {
    set_runs_when_paused(true);  // a pause has to let go of everything
    fill_parent();
}

void TouchControls::leave() {
    release_all();
    // release_all() has already set on_ to false, so switch_to(false) would return early and not
    // give the clicks back.
    Input::of_current().touches_click = true;
}

void TouchControls::send(std::string_view action, bool pressed) {
    Input::of_current().press(action, pressed ? 1 : 0);
}

bool TouchControls::holds(std::string_view action) const {
    return std::ranges::any_of(touches_, [&](const auto& it) { return it.second.action == action; });
}

// --- on and off --------------------------------------------------------------------------------------------

// Some phones report gamepads that nobody has: one that is not used gives way to the fingers.
bool TouchControls::has_pad() const { return !Input::of_current().pad_name().empty() && !fingers_last_; }

bool TouchControls::wanted_on() const { return !has_pad() && player_.can_act(); }

// Keeps on_, the player's touch_active and touches_click in step. While the controls are on,
// touches do not count as clicks.
void TouchControls::switch_to(bool on) {
    if (on == on_) return;
    on_ = player_.touch_active = on;
    Input::of_current().touches_click = !on;
    if (!on) release_all();
}

// The releases come first, as touches_, stick_, aims_ and auto_ are the record of what is still
// pressed. Clearing them earlier would leave actions held down.
void TouchControls::release_all() {
    for (const Way& way : kWays) send(way.action, false);
    for (const auto& [finger, touch] : touches_)
        if (!touch.action.empty()) send(touch.action, false);
    if (stick_.sprints) send("sprint", false);
    if (aims_) send("ads", false);
    if (auto_.fires) send("fire", false);
    touches_.clear();
    stick_ = {};
    aims_ = false;
    auto_ = {};
    player_.touch_active = on_ = false;
}

void TouchControls::frame(float dt) {
    // With no pad reported the memory of fingers is dropped, so a pad that appears later takes
    // over until the next touch.
    if (Input::of_current().pad_name().empty()) fingers_last_ = false;
    shows_menu_ = !player_.alive && !has_pad() && !Screens::current().in_menu();
    switch_to(wanted_on());
    if (on_) {
        update_stick();
        player_.touch_assist(dt);
        auto_fire(dt);
    }
    set_visible(on_ || shows_menu_);
    repaint();
}

// --- fingers -----------------------------------------------------------------------------------------------

bool TouchControls::early_input(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    // A stick axis has to pass 0.3 before it counts as use of the pad, so a slight drift does not
    // hide the controls.
    if (event.device >= 0 &&
        (event.kind == Kind::pad_button || (event.kind == Kind::pad_axis && std::abs(event.strength) > 0.3f)))
        fingers_last_ = false;
    if (event.kind != Kind::touch && event.kind != Kind::touch_drag) return false;
    fingers_last_ = true;
    if (!on_ && event.pressed && wanted_on()) switch_to(true);  // a pad had hidden them: this finger counts
    if (!on_) return shows_menu_ && menu_touch(event);
    if (event.kind == Kind::touch_drag) {
        // Looked up without inserting: a finger that was already down when release_all() cleared
        // the list has no entry, and its drags are ignored until it touches anew.
        const auto found = touches_.find(event.code);
        if (found != touches_.end()) touch_move(found->second, event.position, event.motion);
    } else if (event.pressed) {
        touch_down(event.code, event.position);
    } else {
        touch_up(event.code);
    }
    return true;
}

std::vector<TouchButton> TouchControls::buttons() const {
    std::vector<TouchButton> all = TouchLayout::layout(size(), ShopScreen::present());
    if (!player_.vehicle) return all;
    const auto reload = std::ranges::find(all, std::string_view("reload"), &TouchButton::id);
    // The id stays "reload", so a finger that holds the button still lights it up after the player
    // gets into a vehicle.
    if (reload != all.end()) reload->action = "flashlight", reload->label = "FAROL";
    return all;
}

// The order decides who gets the finger: a locked stick's lock first, then the buttons, then the
// stick, and looking around takes the rest. A second finger in the stick's area also looks, since
// the stick is held by one at a time.
void TouchControls::touch_down(int finger, Vec2 at) {
    constexpr float kLockMargin = 1.3f, kMargin = 1.15f;
    touch_up(finger);  // its end may have been lost
    Touch& touch = touches_[finger];
    touch.at = at;
    if (stick_.locked && glm::distance(at, lock_at()) <= kLockMargin * LOCK_R * STICK_R * u())
        return unlock();
    for (const TouchButton& button : buttons())
        if (button.meets(at, kMargin)) return press(touch, button);
    if (!stick_area(size()).contains(at) || stick_.held) {
        touch.kind = Touch::Kind::look;
        return;
    }
    touch.kind = Touch::Kind::stick;
    const bool sprints = stick_.sprints;
    // The middle of the stick goes where the finger lands, and an earlier lock ends. sprints is
    // carried over because update_stick() compares against it: if it were reset, the release of
    // "sprint" could be left out.
    stick_ = {.center = at, .held = true, .sprints = sprints};
}

// The automatic and toggle buttons leave touch.action empty, so lifting the finger sends nothing
// and aiming stays on until the next tap. Other buttons store their action in the touch, so
// touch_up() releases what was pressed even if the button has changed its action meanwhile.
void TouchControls::press(Touch& touch, const TouchButton& button) {
    touch.kind = Touch::Kind::button;
    touch.id = button.id;
    if (button.kind == TouchButton::Kind::automatic)
        return GameSettings::set_value("auto_fire", !GameSettings::v("auto_fire").flag());
    if (button.kind == TouchButton::Kind::toggle) {
        aims_ = !aims_;
        if (aims_) unlock();
        return send(button.action, aims_);
    }
    touch.action = button.action;
    send(button.action, true);
}

void TouchControls::touch_move(Touch& touch, Vec2 to, Vec2 motion) {
    touch.at = to;
    if (touch.kind == Touch::Kind::stick) move_stick(to);
    // The finger on the fire button also turns the view, so the player can follow a target while
    // shooting.
    if (touch.kind == Touch::Kind::look || touch.id == "fire") look(motion);
}

void TouchControls::touch_up(int finger) {
    const auto found = touches_.find(finger);
    if (found == touches_.end()) return;
    const Touch touch = found->second;
    // Erased before holds() is asked, so that only other fingers count below. The copy above keeps
    // its data.
    touches_.erase(found);
    if (touch.kind == Touch::Kind::stick) {
        // Lifting the finger on the lock leaves the stick pushed fully forward. Anywhere else it
        // goes back to the middle.
        stick_.locked = stick_.on_lock;
        stick_.held = stick_.on_lock = stick_.was_on_lock = false;
        stick_.way = Vec2(0, stick_.locked ? -1 : 0);
    }
    // An action stays pressed while another finger holds it, and "fire" also while the automatic
    // fire is shooting.
    const bool goes_on = holds(touch.action) || (touch.action == "fire" && auto_.fires);
    if (!touch.action.empty() && !goes_on) send(touch.action, false);
}

void TouchControls::look(Vec2 motion) const {
    const float factor = LOOK_SENS * float(GameSettings::v("touch_sensitivity").real());
    Input& input = Input::of_current();
    input.push(InputEvent::of_motion(input.pointer(), motion * factor, -1));
}

// The dead have one button left, which opens the menu.
// Beside the shop, or below the news.
Rect TouchControls::menu_button() const {
    const float top = MatchMenu::other_menu() ? 3 : 42;
    return {size().x - 30 * u(), top * u(), 26 * u(), 10 * u()};
}

bool TouchControls::menu_touch(const InputEvent& event) {
    constexpr float kAfter = 0.15f;  // [s]
    if (event.kind != InputEvent::Kind::touch || !menu_button().grown(2 * u()).contains(event.position))
        return false;
    if (!event.pressed)
        after(*this, kAfter, [this] {
            // Asked again after the wait, as the player may be alive or in a menu by then. The
            // press and release that follow make one complete stroke.
            if (!shows_menu_) return;
            send("toggle_mouse", true);
            send("toggle_mouse", false);
        });
    return true;
}

// --- the stick ---------------------------------------------------------------------------------------------

void TouchControls::move_stick(Vec2 finger) {
    constexpr float kFloats = 1.6f;  // [radii] behind the finger the middle comes along
    const float r = STICK_R * u();
    Vec2 way = (finger - stick_.center) / r;
    // Lengths here are in stick radii. Besides a circle around the lock, a finger pushed up past
    // LOCK_DIST - LOCK_R counts while it is within 1.2 radii sideways, so overshooting the lock
    // still works.
    stick_.on_lock = glm::distance(finger, lock_at()) <= 1.3f * LOCK_R * r ||
                     (way.y < LOCK_R - LOCK_DIST && std::abs(way.x) < 1.2f);
    if (stick_.on_lock) {
        stick_.way = {0, -1};
        return;
    }
    // A finger 2 radii to the right pulls the middle 0.4 radii along, so that turning back takes
    // effect sooner. Beyond 0.7 upwards the middle stays put, which lets the finger gain distance
    // towards the lock.
    if (glm::length(way) > kFloats && way.y > -0.7f) {
        stick_.center = finger - kFloats * r * normalise(way);
        way = kFloats * normalise(way);
    }
    // Proportional inside the ring and cut to length 1 outside it. The lower bound of 1 also keeps
    // a finger exactly in the middle from dividing by zero.
    stick_.way = way / std::max(glm::length(way), 1.0f);
}

void TouchControls::unlock() {
    // A stick under a finger keeps its direction; a free one would otherwise go on running
    // forward.
    if (std::exchange(stick_.locked, false) && !stick_.held) stick_.way = Vec2(0);
}

void TouchControls::update_stick() {
    constexpr float kLeast = 0.08f;
    Input& input = Input::of_current();
    // Follows the input, so the toggle goes off when "ads" has been released by something else.
    aims_ = aims_ && input.held("ads");
    if (input.pressed("ads")) unlock();
    for (const Way& it : kWays) {
        const float strength = clamp01(glm::dot(stick_.way, it.along));
        input.press(it.action, strength > kLeast ? strength : 0);
    }
    const bool sprints = stick_.way.y < SPRINT_Y || stick_.locked || stick_.on_lock;
    const bool lost = sprints && !input.held("sprint");  // the window was left meanwhile
    // Sent on a change, or when the input has lost a sprint that should still be held, and not in
    // every frame.
    if (std::exchange(stick_.sprints, sprints) != sprints || lost) send("sprint", sprints);
    // Fires once when the finger reaches the lock. The next line clears the memory when it slides
    // off, so coming back counts again.
    if (stick_.on_lock && !std::exchange(stick_.was_on_lock, stick_.on_lock)) player_.touch_tac_sprint();
    stick_.was_on_lock = stick_.on_lock;
}

// --- fire by itself ----------------------------------------------------------------------------------------

void TouchControls::auto_fire(float dt) {
    // One of the two timers runs while the other is held at 0. Fire starts after AUTO_START of
    // unbroken aim and stops after AUTO_STOP of unbroken loss, so a target lost for a moment does
    // not interrupt it.
    const bool wants = GameSettings::v("auto_fire").flag() && aims_at_enemy();
    auto_.on = wants ? auto_.on + dt : 0;
    auto_.off = wants ? 0 : auto_.off + dt;
    if (!auto_.fires && wants && auto_.on >= AUTO_START) {
        auto_.fires = true;
        send("fire", true);
    } else if (auto_.fires && !wants && auto_.off >= AUTO_STOP) {
        auto_.fires = false;
        // A finger on the button keeps the trigger pulled after the automatic fire has ended.
        if (!holds("fire")) {
            send("fire", false);
            player_.weapon->forget_pull();
        }
    }
    const Weapon& weapon = *player_.weapon;
    // The exchange stands last, so the time is noted only when a shot is due. It also allows one
    // pull for each value of the player's clock, even if several frames share it.
    if (auto_.fires && !weapon.is_auto() && weapon.ammo > 0 && weapon.fire_cooldown <= 0 &&
        std::exchange(auto_.pulled_at, player_.time) != player_.time) {
        send("fire", false);  // each of its shots asks for a pull of its own
        send("fire", true);
    }
}

bool TouchControls::aims_at_enemy() const {
    constexpr float kFarthest = 250, kUnknown = 100;  // [m]
    const Weapon& weapon = *player_.weapon;
    const Ref<Camera>& camera = Graphics::of_current().camera;
    if (!camera || !weapon.is_gun() || player_.is_skydiving() || player_.vehicle || weapon.ads < 0.5f)
        return false;
    // A weapon with range 0 is given 100 m, and one that reaches 400 m is cut to 250 m.
    const float reach = std::min(weapon.def.range > 0 ? weapon.def.range : kUnknown, kFarthest);
    const Vec3 eye = camera->world_position();
    const Hit hit = PhysicsWorld::of_current().ray(
        eye, eye + reach * camera->forward(),
        {.mask = collision::world | collision::bullets | collision::doors, .self = &player_});
    if (!hit) return false;
    const Placed& owner = Combat::owner_of(*hit.body);
    const auto* enemy = dynamic_cast<const Damageable*>(&owner);
    const auto* fighter = dynamic_cast<const Fighter*>(&owner);
    const auto* car = dynamic_cast<const VehicleBody*>(&owner);
    // The ray stops at the first thing it meets, so a wall in between yields an owner that is no
    // enemy. The casts give null for other types: the null test of enemy must come first, and the
    // tests for an empty car or a skydiver apply just to owners of those types.
    return enemy && owner.is_in(Group::damageable) && enemy->is_alive() && !is_ally(player_, *enemy) &&
           !(car && !car->driver) && !(fighter && fighter->is_skydiving()) &&
           Sight::sees_at(player_, owner, hit.point);
}

// --- what is seen ------------------------------------------------------------------------------------------

void TouchControls::paint(Painter& p) {
    if (!on_) {
        const Rect r = menu_button();
        const bool over_shop = MatchMenu::other_menu();  // whose texts would shine through
        p.rect(r, {0.05f, 0.06f, 0.08f, over_shop ? 1 : 0.75f});
        p.rect_outline(r, PLAXEN, 2);
        const int letters = int(4.5f * u());
        p.text({r.x, Font::standard().baseline(r.y, r.h, letters)}, "MENU",
               {.size = letters, .align = Align::center, .width = r.w});
        return;
    }
    draw_stick(p);
    const bool fires_itself = GameSettings::v("auto_fire").flag();
    const bool reads_map = Screens::current().is_open(Screen::map);
    for (const TouchButton& button : buttons()) {
        if (reads_map && button.action != "map_big") continue;  // it would cover the map
        const bool touched =
            std::ranges::any_of(touches_, [&](const auto& it) { return it.second.id == button.id; });
        // A button lights up under a finger, or without one while its toggle or setting is on.
        const bool lit = touched || (button.kind == TouchButton::Kind::toggle && aims_) ||
                         (button.kind == TouchButton::Kind::automatic && fires_itself);
        button.draw(p, u(), lit ? TouchButton::Look{0.38f, 0.75f} : TouchButton::Look{});
    }
}

void TouchControls::draw_stick(Painter& p) const {
    const bool live = stick_.held || stick_.locked;
    const Vec2 middle = live ? stick_.center : resting_stick(size());
    const float r = STICK_R * u();
    p.disc(middle, r, white(live ? 0.1f : 0.05f));
    p.ring(middle, r, white(live ? 0.35f : 0.18f), 2);
    // The way is at most 1 long, so the knob's middle stays within the ring.
    p.disc(middle + r * stick_.way, 4.5f * u(), white(live ? 0.45f : 0.2f));

    // The lock appears once the stick is pushed more than 0.6 forward, before it can be reached,
    // and the text below moves up to make room for it.
    const bool lit = stick_.locked || stick_.on_lock, shows = lit || (live && stick_.way.y < -0.6f);
    if (shows) draw_lock(p, lit);
    if (!stick_.sprints || player_.vehicle) return;
    const float top = shows ? lock_at().y - LOCK_R * r : middle.y - r;
    const std::string text = std::string(player_.is_tac_sprinting ? "SUPER CORRIDA" : "CORRENDO") +
                             (stick_.locked ? " (TRAVADO)" : "");
    p.text({middle.x - 4 * r, top - 2 * u()}, text,
           {.size = int(3 * u()),
            .color = kAmber,
            .outline = 3,
            .outline_color = black(0.5f),
            .align = Align::center,
            .width = 8 * r});
}

void TouchControls::draw_lock(Painter& p, bool lit) const {
    const Vec2 at = lock_at();
    const float r = LOCK_R * STICK_R * u();
    const Color color = lit ? kAmber : white(1);
    if (!stick_.locked)
        p.line(stick_.center - Vec2(0, STICK_R * u()), at + Vec2(0, r), color.with_alpha(0.2f), 2);
    p.disc(at, r, color.with_alpha(lit ? 0.3f : 0.12f));
    p.ring(at, r, color.with_alpha(lit ? 0.8f : 0.35f), 2);
    const float k = 0.3f * r;  // a padlock
    p.rect({at.x - k, at.y - 0.2f * k, 2 * k, 1.5f * k}, color.with_alpha(0.8f));
    // With y pointing down, the half circle from pi to 2 pi is the upper one, the shackle.
    p.arc(at - Vec2(0, 0.2f * k), 0.65f * k, kPi, 2 * kPi, color.with_alpha(0.8f), 0.3f * k);
}

}  // namespace game
