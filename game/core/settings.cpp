#include "game/core/settings.h"

#include <algorithm>
#include <cassert>
#include <cmath>

#include "engine/base/log.h"
#include "engine/base/printf_text.h"
#include "engine/files/config_file.h"
#include "engine/files/file_tree.h"
#include "game/core/settings_state.h"
#include "game/core/sound/music.h"
#include "game/shared/user_data.h"

namespace game {
namespace {

constexpr const char *kFile = "settings.cfg", *kBroken = "settings_quebrado.cfg";

ConfigFile file_of(const Record& values) {
    ConfigFile file;
    for (const auto& [key, value] : values) file.set("settings", std::get<std::string>(key), value);
    return file;
}

// A setting keeps its kind: 90 becomes 90.0 where a real stands, anything else is refused.
bool take(Value& setting, const Value& value) {
    if (value.as<double>() && !std::isfinite(value.real())) return false;
    bool widened = setting.as<double>() && value.as<int64_t>();
    if (!widened && !value.same_kind(setting)) return false;
    setting = widened ? Value(value.real()) : value;
    return true;
}

// The next save would end what a person has written there and only mistyped.
void keep_broken(const std::string& fault) {
    complain("{}: {}", kFile, fault);
    if (!keeps_user_data()) return;
    if (UserFiles::copy(kFile, kBroken) || UserFiles::rename(kFile, kBroken))
        complain("It is kept as {}", kBroken);
}

void load(Record& values) {
    const Result<std::string> text = UserFiles::read_text(kFile);
    if (!text) {
        if (UserFiles::exists(kFile)) keep_broken("cannot be read");
        return;
    }
    std::string fault;
    const ConfigFile file = ConfigFile::readable_part(*text, fault);
    const Record* stored = file.section("settings");
    for (auto& [key, value] : values) {
        const auto& name = std::get<std::string>(key);
        const Value* own = stored ? stored->find(name) : nullptr;
        if (own && !take(value, *own) && fault.empty()) fault = name + " is of another kind";
    }
    if (!fault.empty()) keep_broken(fault);
    if (!stored) return;
    // A picture that the card cannot hold would keep the player from ever mending it.
    Value& scale = values["render_scale"];
    scale = std::clamp(scale.real(), 0.5, 1.5);
    int64_t quality = values["quality"].whole();
    if (quality < 0 || quality >= static_cast<int64_t>(GameSettings::PRESETS.size())) return;
    for (const auto& [key, value] : GameSettings::PRESETS[static_cast<size_t>(quality)]) {
        const auto& name = std::get<std::string>(key);
        if (!stored->has(name)) values[name] = value;
    }
}

void copy_into(Record& values, const Record& preset) {
    for (const auto& [key, value] : preset) values[std::get<std::string>(key)] = value;
}

void save_and_apply(std::string_view changed = {}) {
    GameSettings::apply_all(changed);
    SettingsState::get().changed = true;
}

}  // namespace

SettingsState& SettingsState::get() {
    SettingsState& state = Game::current().state<SettingsState>();
    if (!std::exchange(state.loaded, true)) load(state.values);
    return state;
}

SettingsState::~SettingsState() {
    if (changed && keeps_user_data()) file_of(values).save(kFile);
}

void SettingsState::frame_end(float) {  // a slider changes its setting in every frame
    if (std::exchange(changed, false) && keeps_user_data()) file_of(values).save_later(kFile);
}

const Value& GameSettings::v(std::string_view key) {
    const Value* value = SettingsState::get().values.find(key);
    assert(value);
    return *value;
}

Record& GameSettings::values() { return SettingsState::get().values; }

void GameSettings::set_value(std::string_view key, const Value& value) {
    SettingsState& state = SettingsState::get();
    assert(state.values.has(key));
    Value& setting = state.values[key];
    Value before = setting;
    [[maybe_unused]] bool fits = take(setting, value);
    assert(fits);
    if (state.applying && setting == before) return;
    if (PRESETS[LEVE].has(key)) state.values["quality"] = CUSTOM;
    save_and_apply(key);
}

void GameSettings::apply_preset(int quality) {
    Record& values = GameSettings::values();
    values["quality"] = quality;
    values["auto_perf_steps"] = 0;
    if (quality >= 0 && quality <= LEVE) copy_into(values, PRESETS[static_cast<size_t>(quality)]);
    save_and_apply();
}

void GameSettings::save_settings() {
    SettingsState& state = SettingsState::get();
    state.changed = false;
    if (keeps_user_data()) file_of(state.values).save_later(kFile);
}

void GameSettings::on_changed(const Object& subscriber, std::function<void(std::string_view)> callback) {
    SettingsState& state = SettingsState::get();
    if (state.service) state.notify.connect(subscriber, std::move(callback));
}

void GameSettings::enter() {
    set_runs_when_paused(true);
    SettingsState::get().service = this;
    if (Graphics::has_display() && !Machine::development_run()) choose_first_quality(MachineFacts::read());
    apply_all();
}

void GameSettings::ready() { add<Music>(); }

// --- the first run -------------------------------------------------------------------------------------

namespace {

bool first_time(std::string_view mark) {
    SettingsState& state = SettingsState::get();
    if (state.values[mark].flag()) return false;
    state.values[mark] = true;
    state.changed = true;
    return true;
}

void choose_on_android() {
    first_time("auto_quality_done");
    first_time("auto_vram_done");
    SettingsState& state = SettingsState::get();
    if (state.values["android_preset"].whole() >= GameSettings::ANDROID_PRESET_V) return;
    state.values["android_preset"] = GameSettings::ANDROID_PRESET_V;
    state.values["auto_perf_steps"] = 0;
    copy_into(state.values, GameSettings::ANDROID_PRESET);
    state.changed = true;
}

void choose_by_kind(const MachineFacts& machine) {
    if (!first_time("auto_quality_done")) return;
    if (!machine.integrated_adapter && (machine.memory <= 0 || machine.memory >= 9)) return;
    say("Maquina modesta (pouca RAM ou placa integrada): qualidade Leve");
    GameSettings::apply_preset(GameSettings::LEVE);
}

void choose_by_video_memory(double size) {
    if (!first_time("auto_vram_done")) return;
    print_line(printf_text("Memoria da placa de video: %.1f GB", size));
    int64_t quality = GameSettings::v("quality").whole();
    if (size <= 0 || quality > 3) return;
    if (size <= 2.5)
        GameSettings::apply_preset(GameSettings::LEVE);
    else if (size <= 4.5 && quality >= 2)
        GameSettings::apply_preset(1);
}

}  // namespace

double GameSettings::vram_cached() { return static_cast<double>(Machine::video_memory) / (1 << 30); }

MachineFacts MachineFacts::read() {
    MachineFacts machine;
    machine.android = Machine::android;
    machine.integrated_adapter = Machine::integrated_adapter;
    machine.memory = static_cast<double>(Machine::physical_memory()) / (1 << 30);
    machine.video_memory = GameSettings::vram_cached();
    return machine;
}

void GameSettings::choose_first_quality(const MachineFacts& machine) {
    if (machine.android) {
        choose_on_android();
    } else {
        choose_by_kind(machine);
        choose_by_video_memory(machine.video_memory);
    }
}

}  // namespace game
