#include "game/core/input_setup.h"

#include "engine/files/file_tree.h"
#include "engine/ui/font.h"
#include "game/core/accents.h"
#include "game/core/settings.h"
#include "game/core/sound/made_sounds.h"
#include "game/shared/touch.h"

namespace game {
namespace {

struct InputState {
    Ref<GameInputSounds> service;
    bool pad_active = false;
};
InputState& state() { return Game::current().state<InputState>(); }

void load_font() {
    auto regular = Files::read("assets/fonts/Rajdhani-SemiBold.ttf");
    if (!regular) return;
    auto bold = Files::read("assets/fonts/Rajdhani-Bold.ttf");
    if (auto font = Font::load(std::move(*regular), std::move(bold).value_or({}))) Font::set_standard(font);
}

}  // namespace

void GameInputSounds::enter() {
    set_runs_when_paused(true);
    state().service = this;
    load_font();
    Accents::install();
    Input& input = Input::of_current();
    for (const ActionDef& action : ACTIONS) {
        bool stick = action.pad && action.pad->kind == Binding::Kind::pad_axis && action.pad_label.empty();
        if (!input.has_action(action.id)) input.add_action(action.id, stick ? 0.2f : 0.5f);
    }
    apply_binds();
    input.watch = [this](const InputEvent& event) { watch(event); };
}

void GameInputSounds::ready() {
    auto add_tone = [this](SoundPtr sound, float volume_db) {
        auto player = make<SoundPlayer>();
        player->sound = std::move(sound);
        player->volume_db = volume_db;
        return Ref<SoundPlayer>(&add(std::move(player)));
    };
    hover_ = add_tone(hover_tone(), -18);
    click_ = add_tone(click_tone(), -10);
}

void GameInputSounds::leave() { Input::of_current().watch = {}; }

void GameInputSounds::frame(float dt) { pad_pointer_.frame(dt); }

void GameInputSounds::watch(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    pad_pointer_.watch(event);
    bool pad =
        event.kind == Kind::pad_button || (event.kind == Kind::pad_axis && std::abs(event.strength) > 0.3f);
    bool hand = event.kind == Kind::key || event.kind == Kind::mouse_button ||
                (event.kind == Kind::mouse_motion && glm::length(event.motion) > 2);
    if (event.device < 0 || (!pad && !hand)) return;
    if (std::exchange(state().pad_active, pad) != pad) Accents::clear();
}

bool GameInputSounds::pad_active() { return state().pad_active; }
bool GameInputSounds::fingers_active() { return touch_wanted() && !pad_active(); }

void GameInputSounds::vibrate(float weak, float strong, float seconds) {
    Input& input = Input::of_current();
    if (!pad_active() || !GameSettings::v("pad_vibration").flag() || input.pad_name().empty()) return;
    input.rumble(weak, strong, seconds);
}

void GameInputSounds::play(Ref<SoundPlayer> GameInputSounds::*tone) {
    GameInputSounds* service = state().service.get();
    if (service && service->*tone) (service->*tone)->play();
}

SoundPtr GameInputSounds::hover_tone() {
    return made_sound("_hover", [] {
        return one_shot(samples_of(0.05, 20000, [](double t) { return wave(1500, t) * std::exp(-60 * t); }));
    });
}

SoundPtr GameInputSounds::click_tone() {
    return made_sound("_click", [] {
        auto value = [](double t) { return wave(900 + 500 * t / 0.09, t) * std::exp(-30 * t); };
        return one_shot(samples_of(0.09, 20000, value));
    });
}

void GameInputSounds::hover() { play(&GameInputSounds::hover_); }
void GameInputSounds::click() { play(&GameInputSounds::click_); }

}  // namespace game
