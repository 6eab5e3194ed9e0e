#pragma once
// The input service: the game's actions with their keys, the gamepad's pointer in menus, rumble, and the two
// tones of the interface. One object, made before the first screen.
#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/input.h"
#include "engine/scene/sound.h"
#include "game/core/pad_pointer.h"
#include "game/core/tables/catalogue.h"

namespace game {
using namespace engine;

struct ActionDef {
    std::string_view id;
    std::string_view label;        // on the page of keys; empty: not there
    std::array<Key, 2> keys = {};  // 0: none
    int mouse = 0;
    std::optional<Binding> pad = {};  // fixed
    std::string_view pad_label = {};
};

class GameInputSounds : public Object {
public:
    static const Catalogue<ActionDef> ACTIONS;
    static const std::span<const ActionDef> ACTION_NAMES;  // that players may rebind, in the page's order

    // --- keys and mouse buttons; the first of an action is the main one ------------------------------------
    static std::vector<Binding> default_binds(std::string_view action);
    static std::vector<Binding> binds_of(std::string_view action);
    static void apply_binds();
    // Replaces the first key of that action. Returns the label of another action that has the same key, or "".
    static std::string_view set_bind(std::string_view action, Binding bind);
    static void reset_binds();
    static std::string bind_name(Binding bind);
    // For prompts: the gamepad's button while one is used, the word on the button on a touch screen.
    static std::string key_of(std::string_view action);

    static bool pad_active();                                      // the player is using a gamepad
    static bool fingers_active();                                  // the player plays on a touch screen
    static bool can_press(std::string_view action);                // gamepads and touch screens lack some
    static void vibrate(float weak, float strong, float seconds);  // 0 to 1

    static void hover();
    static void click();
    static SoundPtr hover_tone();
    static SoundPtr click_tone();

    void enter() override;
    void ready() override;
    void leave() override;
    void frame(float dt) override;
    bool early_input(const InputEvent& event) override { return pad_pointer_.takes(event); }

private:
    void watch(const InputEvent& event);
    static void play(Ref<SoundPlayer> GameInputSounds::*tone);

    Ref<SoundPlayer> hover_, click_;
    PadPointer pad_pointer_;
};

}  // namespace game
