/*
 * Turns device events into named actions that game steps and drawn frames can ask about. push()
 * queues events and events() hands them on one by one: dispatch() offers each to the game and the
 * controls, apply() stores its strength with the bindings it concerns, and note() records the
 * state of the devices. update() compares an action's strength with its dead zone and counts each
 * change for two watchers, one for steps and one for frames. These play the changes back in order,
 * so a click shorter than a step is still seen. before_steps(), step_end() and frame_end() must
 * come in that rhythm, or presses are missed or seen twice.
 */
#include "engine/input/input.h"

#include <algorithm>

#include "engine/base/log.h"

namespace engine {

namespace {

// Waiting clicks of one action; mashing a key during a hitch counts no further.
constexpr int kMostChanges = 8;

// A keyboard has two of some keys. The right one does what the left one is bound to, unless it has a binding of
// its own.
constexpr std::pair<Key, Key> kTwins[] = {{key::right_shift, key::shift}, {key::right_control, key::control}};

}  // namespace

// Works one way only: the right key stands in for the left one, never the reverse. A binding of
// the right key in any action ends this for all actions, not just for the one being asked about.
bool Input::means(int pressed, int bound) const {
    if (pressed == bound) return true;
    if (std::ranges::find(kTwins, std::pair<Key, Key>(pressed, bound)) == std::end(kTwins)) return false;
    const Binding own{Binding::Kind::key, pressed, 1};
    return std::ranges::none_of(actions_, [&](const Action& action) {
        return std::ranges::find(action.bindings, own) != action.bindings.end();
    });
}

// How far an event presses a binding, 0 to 1; -1 if it says nothing about it.
float Input::strength_of(const InputEvent& event, const Binding& binding) const {
    using Kind = InputEvent::Kind;
    switch (binding.kind) {
        case Binding::Kind::key:
            return event.kind == Kind::key && means(event.code, binding.code) ? float(event.pressed) : -1;
        case Binding::Kind::mouse:
            return event.kind == Kind::mouse_button && event.code == binding.code ? float(event.pressed) : -1;
        case Binding::Kind::pad_button:
            return event.kind == Kind::pad_button && event.code == binding.code ? float(event.pressed) : -1;
        case Binding::Kind::pad_axis:
            // With the axis at -0.7, a binding of direction -1 gets 0.7 and one of direction 1
            // gets 0. That 0 is a release, so a stick that swings across lets go of the opposite
            // side.
            return event.kind == Kind::pad_axis && event.code == binding.code
                       ? clamp01(event.strength * float(binding.direction))
                       : -1;
    }
    return -1;
}

InputEvent InputEvent::of_key(Key key, bool pressed, int device) {
    InputEvent event;
    event.kind = Kind::key, event.code = key, event.pressed = pressed, event.device = device;
    return event;
}

InputEvent InputEvent::of_button(int button, bool pressed, Vec2 position, int device) {
    InputEvent event;
    event.kind = Kind::mouse_button, event.code = button, event.pressed = pressed, event.device = device;
    event.position = position;
    return event;
}

InputEvent InputEvent::of_motion(Vec2 position, Vec2 motion, int device) {
    InputEvent event;
    event.kind = Kind::mouse_motion, event.position = position, event.motion = motion, event.device = device;
    return event;
}

InputEvent InputEvent::of_text(std::string text) {
    InputEvent event;
    event.kind = Kind::text, event.text = std::move(text), event.pressed = true;
    return event;
}

// --- what steps and frames see -----------------------------------------------------------------------------

void Input::Watched::advance() {
    if (!seen) return;  // no step has come since
    just_pressed = just_released = false;
    if (changes > 0 && down) down = false, just_released = true, --changes;
    if (changes > 0 && !down) down = true, just_pressed = true, --changes;
    seen = !just_pressed && !just_released;
}

void Input::Watched::finish() {
    seen = true;
    just_pressed = just_released = false;
}

// Comes once a frame, ahead of its steps. If the last frame had no step, the step watcher still
// has its edge unseen and keeps it.
void Input::before_steps() {
    for (Action& action : actions_) action.in_step.advance(), action.in_frame.advance();
}

// Advances right away, as another step may follow in the same frame: the first then sees a click's
// press and the second its release.
void Input::step_end() {
    for (Action& action : actions_) action.in_step.finish(), action.in_step.advance();
}

// Only finishes; the next change for frames is brought out by before_steps().
void Input::frame_end(float) {
    for (Action& action : actions_) action.in_frame.finish();
}

// --- actions -----------------------------------------------------------------------------------------------

float Input::Action::raw() const {
    float most = synthetic;
    for (float strength : held) most = std::max(most, strength);
    return most;
}

Input& Input::of_current() { return Game::current().state<Input>(); }

Input::Action* Input::find(std::string_view name) {
    for (Action& action : actions_)
        if (action.name == name) return &action;
    return nullptr;
}

// Adding a name again changes nothing: the first dead zone and the bindings stay.
void Input::add_action(std::string_view name, float dead_zone) {
    if (find(name)) return;
    Action action;
    action.name = name;
    action.dead_zone = dead_zone;
    actions_.push_back(std::move(action));
}

bool Input::has_action(std::string_view name) const { return find(name) != nullptr; }

void Input::set_bindings(std::string_view name, std::vector<Binding> bindings) {
    Action* action = find(name);
    if (!action) {
        complain("There is no action \"{}\"", name);
        return;
    }
    // `held` runs parallel to `bindings` and must keep the same length, as apply() uses one index
    // for both. It starts at zero, so an action that only a key held down is released by the
    // update below, and repeats of that key do not press it again.
    action->held.assign(bindings.size(), 0);
    action->bindings = std::move(bindings);
    update(*action);
}

const std::vector<Binding>& Input::bindings(std::string_view name) const {
    // Static, because the caller gets a reference that has to outlive the call.
    static const std::vector<Binding> none;
    const Action* action = find(name);
    return action ? action->bindings : none;
}

std::vector<std::string> Input::actions() const {
    std::vector<std::string> names;
    for (const Action& action : actions_) names.push_back(action.name);
    return names;
}

bool Input::pressed(std::string_view name) const {
    const Action* action = find(name);
    // Asks the played back state and not action->down, which may have changed back already.
    return action && seen(*action).down;
}

bool Input::just_pressed(std::string_view name) const {
    const Action* action = find(name);
    return action && seen(*action).just_pressed;
}

bool Input::just_released(std::string_view name) const {
    const Action* action = find(name);
    return action && seen(*action).just_released;
}

float Input::strength(std::string_view name) const {
    const Action* action = find(name);
    if (!action || !seen(*action).down) return 0;
    if (!action->down) return 1;  // a click that is over already
    // The cap keeps the divisor below from reaching zero.
    float zone = std::min(action->dead_zone, 0.99f);
    // raw() includes `synthetic`, so this holds when no binding is stronger, and then the strength
    // counts as it was given. A binding is stretched from the dead zone up to 1: with a zone of
    // 0.2, 0.6 gives 0.5.
    return action->synthetic >= action->raw() ? action->synthetic
                                              : clamp01((action->raw() - zone) / (1 - zone));
}

Vec2 Input::stick(std::string_view left, std::string_view right, std::string_view up,
                  std::string_view down) const {
    auto raw = [&](std::string_view name) {
        const Action* action = find(name);
        // A click that is over already but still being shown counts as a full push, as in
        // strength().
        return !action ? 0 : std::max(action->raw(), !action->down && seen(*action).down ? 1.0f : 0.0f);
    };
    Vec2 v{raw(right) - raw(left), raw(down) - raw(up)};
    const Action* first = find(left);
    // The dead zone of `left` serves for all four and applies to the length, not to each axis, so
    // the direction is kept.
    float zone = first ? std::min(first->dead_zone, 0.99f) : 0, length = glm::length(v);
    if (length <= zone) return Vec2(0);
    // The length is above zero here, thanks to the return before. Two keys give (1, 1) with a
    // length of 1.41, which becomes (0.71, 0.71), so a diagonal is no faster than a straight line.
    return v / length * std::min((length - zone) / (1 - zone), 1.0f);
}

// Tells whether this very event presses the action, without regard to the watchers. An axis is
// compared with its last noted position, so the answer is right only while the event is being
// dispatched, before note() stores the new one.
bool Input::presses(const InputEvent& event, std::string_view name) const {
    if (event.kind == InputEvent::Kind::action) return event.pressed && event.text == name;
    const Action* action = find(name);
    if (!action || event.repeat) return false;
    for (const Binding& binding : action->bindings) {
        float now = strength_of(event, binding);
        if (now < 0) continue;
        // A stick sends many events on its way; only the one that leaves the dead zone presses.
        if (binding.kind != Binding::Kind::pad_axis) return now > 0;
        if (now >= action->dead_zone && raw_strength(binding) < action->dead_zone) return true;
    }
    return false;
}

// Reads what note() stored, which includes presses that somebody took.
float Input::raw_strength(const Binding& binding) const {
    switch (binding.kind) {
        case Binding::Kind::key:
            return float(std::ranges::any_of(keys_, [&](int held) { return means(held, binding.code); }));
        case Binding::Kind::mouse: return float(buttons_.contains(binding.code));
        case Binding::Kind::pad_button: return float(pad_buttons_.contains(binding.code));
        case Binding::Kind::pad_axis: return clamp01(axes_[binding.code] * float(binding.direction));
    }
    return 0;
}

// Unlike pressed(), this looks at the devices themselves, so a key counts even if its press was
// taken. The test against 0 keeps a resting axis from counting when the dead zone is 0.
bool Input::held(std::string_view name) const {
    const Action* action = find(name);
    if (!action) return false;
    if (action->synthetic > 0) return true;
    for (const Binding& binding : action->bindings)
        if (float strength = raw_strength(binding); strength > 0 && strength >= action->dead_zone)
            return true;
    return false;
}

void Input::update(Action& action) {
    constexpr float kKeeps = 0.8f;  // of the dead zone: a finger that trembles there pulls a trigger once
    float raw = action.raw();
    // With a dead zone of 0.5, the action goes down at 0.5 and comes up only below 0.4.
    bool down = action.synthetic > 0 || (raw > 0 && raw >= action.dead_zone * (action.down ? kKeeps : 1.0f));
    if (down == action.down) return;
    action.down = down;
    // Changes are dropped in pairs, from 9 to 7. An odd count means that the shown state differs
    // from action.down, so dropping a single one would leave a watcher stuck in the wrong state.
    for (Watched* watched : {&action.in_step, &action.in_frame})
        if (++watched->changes > kMostChanges) watched->changes -= 2;
}

// --- events ------------------------------------------------------------------------------------------------

void Input::push(InputEvent event) {
    using Kind = InputEvent::Kind;
    if (event.kind == Kind::mouse_motion) {
        // The device reports a warp as a motion of its own, but warp() has queued one already. The
        // first report within 3 of the target is dropped, and -1 then means that none is expected.
        if (event.device >= 0 && warped_to_.x >= 0 && glm::length(event.position - warped_to_) < 3) {
            warped_to_ = Vec2(-1);
            return;
        }
        // A fast mouse reports a thousand times a second: what comes in a row is one motion.
        if (!waiting_.empty() && waiting_.back().kind == Kind::mouse_motion &&
            waiting_.back().device == event.device) {
            // Motions add up while the position is replaced. Only the last waiting event is
            // joined, so a click between two motions keeps its place.
            waiting_.back().motion += event.motion;
            waiting_.back().position = event.position;
            return;
        }
    }
    waiting_.push_back(std::move(event));
}

// Takes effect when events() gets to it, not at once. A strength of 0 is a release.
void Input::press(std::string_view action, float strength) {
    InputEvent event;
    event.kind = InputEvent::Kind::action, event.text = action, event.device = -1;
    event.pressed = strength > 0, event.strength = clamp01(strength);
    push(std::move(event));
}

void Input::release(std::string_view action) { press(action, 0); }

void Input::events() {
    // Handlers may push while this runs, which can move the storage of the queue. The index and
    // the event moved out of it stay valid; a reference or an iterator might not.
    for (size_t i = 0; i < waiting_.size(); ++i) {  // what handlers send comes in the same go
        InputEvent event = std::move(waiting_[i]);
        dispatch(event);
    }
    waiting_.clear();
}

// The order matters: the pointer moves first so that handlers see its new place, and note() comes
// last so that presses() can still compare with the state before. Once somebody has taken the
// event, the controls and the second offer are skipped, but apply() and note() run all the same.
void Input::dispatch(const InputEvent& event) {
    if (event.is_pointer() && pointer_mode_ == Pointer::free) pointer_ = event.position;
    if (watch) watch(event);
    bool taken = game_.offer_input(event, true);
    // A finger that came down as a click ends as one, even if another part of the game takes the fingers by then.
    const bool lifts = event.kind == InputEvent::Kind::touch && !event.pressed;
    if (lifts ||
        (!taken && (event.kind == InputEvent::Kind::touch || event.kind == InputEvent::Kind::touch_drag)))
        click_for(event);
    taken = taken || (controls && controls(event)) || game_.offer_input(event, false);
    apply(event, taken);
    note(event);
}

// Lets one finger act as the left mouse button: the first to come down while `touches_click` is
// set. Other fingers are ignored until it lifts. The motion goes ahead of the button, so that the
// pointer is in place when the click arrives.
void Input::click_for(const InputEvent& touch) {
    bool down = touch.kind == InputEvent::Kind::touch && touch.pressed;
    if (down && touches_click && clicking_finger_ < 0) clicking_finger_ = touch.code;
    if (touch.code != clicking_finger_) return;
    dispatch(InputEvent::of_motion(touch.position, touch.motion, touch.device));
    if (touch.kind == InputEvent::Kind::touch_drag) return;
    if (!down) clicking_finger_ = -1;
    dispatch(InputEvent::of_button(mouse::left, down, touch.position, touch.device));
}

void Input::note(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    auto set = [&](std::set<int>& held) {
        if (event.pressed)
            held.insert(event.code);
        else
            held.erase(event.code);
    };
    if (event.kind == Kind::key) set(keys_);
    if (event.kind == Kind::mouse_button) set(buttons_);
    if (event.kind == Kind::pad_button) set(pad_buttons_);
    // Codes outside the array are ignored.
    if (event.kind == Kind::pad_axis && event.code >= 0 && event.code < int(PadAxis::count))
        axes_[event.code] = event.strength;
}

// A press that somebody took sets nothing; a release always counts, or the action would stay down.
void Input::apply(const InputEvent& event, bool taken) {
    if (event.kind == InputEvent::Kind::action) {
        Action* action = find(event.text);
        // Only a press that would start the action is held back when taken; one that is down
        // already may still change its strength.
        if (!action || (taken && event.strength > 0 && action->synthetic <= 0)) return;
        action->synthetic = event.pressed ? event.strength : 0;
        update(*action);
        return;
    }
    if (event.repeat) return;
    for (Action& action : actions_) {
        for (size_t i = 0; i < action.bindings.size(); ++i) {
            float strength = strength_of(event, action.bindings[i]);
            // Goes by binding: a taken event cannot start one, but an axis that already pushes
            // keeps being followed. Events that say nothing about the binding give -1 and leave it
            // alone.
            if (strength < 0 || (taken && strength > 0 && action.held[i] <= 0)) continue;
            action.held[i] = strength;
            update(action);
        }
    }
}

// Actions come up at once, while the releases for the game and the controls wait in the queue. The
// sets of held codes are emptied only when note() sees those events, so held() may still say yes
// until then. The later releases cause no second change, as the strengths are zero by then.
void Input::release_all() {
    for (Action& action : actions_) {
        std::fill(action.held.begin(), action.held.end(), 0.0f);
        action.synthetic = 0;
        update(action);
    }
    // Whatever got the press must also get a release: a dragged slider, a held button.
    for (int code : keys_) push(InputEvent::of_key(code, false, -1));
    for (int code : buttons_) push(InputEvent::of_button(code, false, pointer_, -1));
    for (int code : pad_buttons_) {
        InputEvent event;
        event.kind = InputEvent::Kind::pad_button, event.code = code, event.device = -1;
        push(std::move(event));
    }
    // Axes get no event of their own and are simply set back to rest.
    std::fill(std::begin(axes_), std::end(axes_), 0.0f);
}

// --- pointer -----------------------------------------------------------------------------------------------

void Input::set_pointer(Pointer mode) {
    if (mode == pointer_mode_) return;
    pointer_mode_ = mode;
    if (device) device->set_pointer(mode);
}

void Input::warp(Vec2 position) {
    // Measured from the pointer as last dispatched; pointer_ itself is not changed here but by the
    // queued motion, and only in free mode.
    Vec2 motion = position - pointer_;
    if (device) {
        // Set ahead of the call, so that a report arriving during it is recognised by push().
        warped_to_ = position;
        device->warp(position);
    }
    push(InputEvent::of_motion(position, motion, -1));
}

std::string Input::key_label(Key key) const {
    // The device's own name for the key comes first; without a device, or if it has none, the
    // general name serves.
    if (device)
        if (std::string label = device->key_label(key); !label.empty()) return label;
    return key_name(key);
}

}  // namespace engine
