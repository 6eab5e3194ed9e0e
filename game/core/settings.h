#pragma once
// The player's settings: one table that is kept in "settings.cfg" and applied to window, picture and sound.
#include <array>
#include <functional>
#include <string>
#include <string_view>

#include "engine/files/value.h"
#include "engine/scene/graphics.h"

namespace game {
using namespace engine;

struct MachineFacts {  // the facts by which the first run chooses its quality
    bool android = false;
    bool integrated_adapter = false;
    double memory = 0, video_memory = 0;  // GiB; 0 unknown
    static MachineFacts read();
};

class GameSettings : public Object {  // one, made before the first screen
public:
    static constexpr IVec2 RESOLUTIONS[] = {
        {1280, 720}, {1600, 900}, {1920, 1080}, {2560, 1440}, {3840, 2160}};
    static constexpr int FPS_LIMITS[] = {0, 60, 120, 144, 165, 240};  // 0: no cap
    static constexpr std::string_view QUALITY_NAMES[] = {"Baixo", "Medio",         "Alto",
                                                         "Ultra", "Personalizado", "Leve (notebook)"};
    static constexpr int CUSTOM = 4, LEVE = 5;
    static const std::array<Record, 6> PRESETS;  // by quality; that of CUSTOM is empty
    static const Record ANDROID_PRESET;
    static constexpr int ANDROID_PRESET_V = 3;

    static const Value& v(std::string_view key);  // the key must exist
    static Record& values();  // a value that is written directly is saved with the next save
    static void set_value(std::string_view key, const Value& value);
    static void apply_preset(int quality);
    // `changed`: applies what depends on that key; empty: everything.
    static void apply_all(std::string_view changed = {});
    static void save_settings();
    // Calls back after every change, for as long as the subscriber lives; once for each subscriber. The key is empty
    // when many settings have changed at once.
    static void on_changed(const Object& subscriber, std::function<void(std::string_view key)> callback);
    static bool concerns(std::string_view changed, std::string_view key) {
        return changed.empty() || changed == key;
    }

    static void register_environment(const EnvironmentPtr& environment, SunLight* sun);
    static void hold_vol_fog(const EnvironmentPtr& environment, bool on);  // while a map loads
    static void release_vol_fog();

    static TexturePtr tex(std::string_view path, bool srgb = true);  // half the size with light textures
    // Vertical degrees. The setting (without an argument the player's own) is the width of a 4:3 picture.
    static float cam_fov(float setting = -1);
    static float cam_far();                // [m]: cameras see a little farther than the setting says
    static void keep_far(Camera& camera);  // from now on it sees that far, also when the setting changes
    static double vram_cached();           // GiB

    static void choose_first_quality(const MachineFacts& machine);

    void enter() override;
    void ready() override;
};

}  // namespace game
