// The player's keys. The settings hold them as {action: [{"k": key}, {"m": mouse button}, ...]}; an action
// that isn't there has its defaults.
#include <algorithm>

#include "engine/base/text.h"
#include "game/core/accents.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/core/touch_layout.h"

namespace game {
namespace {

Binding key_bind(Key key) { return {Binding::Kind::key, key, 1}; }
Binding mouse_bind(int button) { return {Binding::Kind::mouse, button, 1}; }

// Counterpart of read. Expects keys and mouse buttons, since whatever isn't a key is written as
// "m"; pad controls aren't saved but come from ACTIONS in apply_binds.
Value written(const std::vector<Binding>& binds) {
    List list;
    for (Binding bind : binds) {
        Record one;
        one[bind.kind == Binding::Kind::key ? "k" : "m"] = bind.code;
        list.push_back(std::move(one));
    }
    return list;
}

// Entries that aren't records, or have neither "k" nor "m", are skipped, so the result may be
// shorter than the list or empty.
std::vector<Binding> read(const List& list) {
    std::vector<Binding> binds;
    for (const Value& value : list) {
        const Record* one = value.as<Record>();
        if (!one) continue;
        if (one->has("k"))
            binds.push_back(key_bind(static_cast<int>(one->whole("k"))));
        else if (one->has("m"))
            binds.push_back(mouse_bind(static_cast<int>(one->whole("m"))));
    }
    return binds;
}

void store(Record binds) {
    GameSettings::set_value("binds", binds);
    // Has to follow set_value, because apply_binds reads the binds back from the settings.
    GameInputSounds::apply_binds();
    Accents::clear();
}

struct KeyName {
    Key key;
    std::string_view name;
};
constexpr KeyName kKeyNames[] = {
    // of keys that write nothing, where a layout may give them in English
    {key::space, "Espaço"},
    {key::escape, "Esc"},
    {key::enter, "Enter"},
    {key::right, "Direita"},
    {key::left, "Esquerda"},
    {key::down, "Baixo"},
    {key::up, "Cima"},
    {key::control, "Ctrl"},
    {key::shift, "Shift"},
    {key::alt, "Alt"},
    {key::right_control, "Ctrl dir."},
    {key::right_shift, "Shift dir."},
    {key::right_alt, "Alt Gr"},
};

std::string label_of(Key key) {
    for (const KeyName& known : kKeyNames) {
        if (known.key == key) return std::string(known.name);
    }
    return Input::of_current().key_label(key);
}

std::string_view mouse_name(int button) {
    switch (button) {
        case mouse::left: return "Mouse esq.";
        case mouse::right: return "Mouse dir.";
        case mouse::middle: return "Mouse meio";
        case mouse::wheel_up: return "Rodinha cima";
        case mouse::wheel_down: return "Rodinha baixo";
        case mouse::extra1: return "Mouse 4";
        case mouse::extra2: return "Mouse 5";
        default: return "Mouse";
    }
}

}  // namespace

// Keys come before the mouse button, which matters because key_of shows the first bind and
// set_bind replaces it: "ping" has G first, then the middle button. An unknown action gives an
// empty list.
std::vector<Binding> GameInputSounds::default_binds(std::string_view action) {
    std::vector<Binding> binds;
    const ActionDef* def = ACTIONS.find(action);
    if (!def) return binds;
    for (Key key : def->keys) {
        // A 0 marks a slot without a key.
        if (key) binds.push_back(key_bind(key));
    }
    if (def->mouse) binds.push_back(mouse_bind(def->mouse));
    return binds;
}

std::vector<Binding> GameInputSounds::binds_of(std::string_view action) {
    const Record* saved = GameSettings::v("binds").as<Record>();
    const Value* own = saved ? saved->find(action) : nullptr;
    const List* list = own ? own->as<List>() : nullptr;
    // A saved list counts even when it is empty, which leaves the action without a key. The
    // defaults step in when there is no entry or it isn't a list.
    return list ? read(*list) : default_binds(action);
}

void GameInputSounds::apply_binds() {
    Input& input = Input::of_current();
    for (const ActionDef& def : ACTIONS) {
        std::vector<Binding> binds = binds_of(def.id);
        // Added after the player's binds and taken from the table, so changing or emptying the
        // keys leaves the pad control in place.
        if (def.pad) binds.push_back(*def.pad);
        input.set_bindings(def.id, std::move(binds));
    }
}

// Replaces the first bind and keeps the rest: crouch on C and Ctrl, set to V, becomes V and Ctrl.
// The bind is stored even if another action has it; the label of the first such action is
// returned, here "Visao noturna" with default keys, or an empty text if there is none.
std::string_view GameInputSounds::set_bind(std::string_view action, Binding bind) {
    std::vector<Binding> binds = binds_of(action);
    // front() needs an element, and an action whose saved list is empty has none.
    if (binds.empty()) binds.push_back(bind);
    binds.front() = bind;
    const Record* saved = GameSettings::v("binds").as<Record>();
    // Copies the whole record, since store replaces the setting and the other actions' binds would
    // be lost otherwise.
    Record all = saved ? *saved : Record();
    all[action] = written(binds);
    store(std::move(all));

    for (const ActionDef& other : ACTION_NAMES) {
        if (other.id == action) continue;
        std::vector<Binding> theirs = binds_of(other.id);
        if (std::find(theirs.begin(), theirs.end(), bind) != theirs.end()) return other.label;
    }
    return {};
}

// With an empty record no action has an entry, so binds_of gives the defaults for all of them.
void GameInputSounds::reset_binds() { store({}); }

std::string GameInputSounds::bind_name(Binding bind) {
    return bind.kind == Binding::Kind::key ? label_of(bind.code) : std::string(mouse_name(bind.code));
}

// The pad is asked first, then the touch buttons. With neither active the answer is true, even for
// an action without a key.
bool GameInputSounds::can_press(std::string_view action) {
    const ActionDef* def = ACTIONS.find(action);
    if (pad_active()) return def && !def->pad_label.empty();
    return !fingers_active() || !TouchLayout::label_of(action).empty();
}

// Follows the device in use: "heal" gives "ESQ" with a pad. An action without a pad label or touch
// button falls through to the name of its first key or mouse button, and to "?" if it has none.
std::string GameInputSounds::key_of(std::string_view action) {
    const ActionDef* def = ACTIONS.find(action);
    if (def && pad_active() && !def->pad_label.empty()) return std::string(def->pad_label);
    if (const std::string_view button = TouchLayout::label_of(action); fingers_active() && !button.empty())
        return std::string(button);
    std::vector<Binding> binds = binds_of(action);
    return binds.empty() ? "?" : to_upper(bind_name(binds.front()));
}

}  // namespace game
