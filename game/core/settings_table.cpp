#include "game/core/settings.h"
#include "game/core/settings_state.h"

namespace game {
namespace {

using Row = std::pair<std::string_view, Value>;

Record record(std::initializer_list<Row> rows) {
    Record made;
    for (const auto& [key, value] : rows) made[key] = value;
    return made;
}

Record preset(int shadows, int antialiasing, bool ssao, bool glow, int grass, double view_distance,
              bool low_textures, bool gi, bool vol_fog, bool ssr, bool post_fx) {
    return record({{"shadows", shadows},
                   {"antialiasing", antialiasing},
                   {"ssao", ssao},
                   {"glow", glow},
                   {"grass", grass},
                   {"view_distance", view_distance},
                   {"low_textures", low_textures},
                   {"gi", gi},
                   {"vol_fog", vol_fog},
                   {"ssr", ssr},
                   {"post_fx", post_fx}});
}

}  // namespace

const std::array<Record, 6> GameSettings::PRESETS = {
    //     shadows, aa, ssao,  glow,  grass, view, light, gi,    fog,   ssr,   lens
    preset(1, 1, false, false, 0, 250.0, false, false, false, false, false),
    preset(2, 2, true, true, 1, 350.0, false, false, false, false, true),
    preset(3, 3, true, true, 2, 500.0, false, false, true, true, true),
    preset(3, 3, true, true, 3, 800.0, false, true, true, true, true),
    Record(),
    preset(1, 1, false, false, 1, 220.0, true, false, false, false, false),
};

const Record GameSettings::ANDROID_PRESET = record({
    {"quality", LEVE},
    {"shadows", 1},
    {"antialiasing", 1},
    {"ssao", false},
    {"glow", false},
    {"grass", 0},
    {"view_distance", 180.0},
    {"low_textures", false},
    {"gi", false},
    {"vol_fog", false},
    {"ssr", false},
    {"post_fx", false},
    {"render_scale", 1.0},
    {"max_fps", 0},
    {"gun_sharpen", false},
    {"color_grade", true},
    {"map_sharpen", 1},
    {"dyn_res", true},
});

Record default_settings() {
    return record({
        {"window_mode", 0},  // 0 window, 1 borderless, 2 exclusive
        {"resolution", 1},   // of RESOLUTIONS
        {"vsync", true},
        {"max_fps", 0},   // of FPS_LIMITS
        {"show_fps", 0},  // 0 off, 1 the rate, 2 all figures
        {"render_scale", 1.0},
        {"quality", 2},
        {"shadows", 3},       // 0 off to 3 high
        {"antialiasing", 3},  // 0 none, 1 FXAA, 2 and 3 MSAA 2x and 4x, 4 temporal
        {"ssao", true},
        {"glow", true},
        {"grass", 2},
        {"view_distance", 500.0},  // [m]
        {"fov", 80.0},             // degrees, across a 4:3 picture
        {"mouse_sensitivity", 1.0},
        {"ads_sensitivity", 1.0},
        {"invert_y", false},
        {"master_volume", 0.8},
        {"music_volume", 0.5},
        {"pad_sensitivity", 1.0},
        {"pad_ads_sensitivity", 0.7},
        {"pad_invert_y", false},
        {"pad_vibration", true},
        {"pad_assist", true},
        {"binds", Record()},
        {"hud_clean", true},
        {"player_skin", "skins/jogador"},  // never offered: a player who hasn't chosen gets the usual one
        {"knife_model", "r_faca2"},
        {"blood", true},
        {"low_textures", false},
        {"gi", false},
        {"vol_fog", true},
        {"ssr", true},
        {"post_fx", true},
        {"gun_sharpen", true},
        {"color_grade", true},
        {"map_sharpen", 1},            // 0 off to 3 strong
        {"auto_quality_done", false},  // the first run has chosen by memory and kind of adapter
        {"auto_vram_done", false},     // and by video memory
        {"auto_perf", true},
        {"dyn_res", true},
        {"touch_sensitivity", 1.0},
        {"auto_fire", true},
        {"touch_layout", Record()},
        {"menu_gun", "ak47"},    // the last one held, for the hangar
        {"auto_perf_steps", 0},  // that the quality guard has gone down
        {"android_preset", 0},   // version that was last applied
    });
}

}  // namespace game
