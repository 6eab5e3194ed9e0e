// What the settings do to sound, window and picture.
#include <algorithm>

#include "engine/scene/sound.h"
#include "engine/scene/window.h"
#include "game/core/settings_state.h"
#include "game/core/sound/music.h"

namespace game {
namespace {

// Render details that depend on the quality alone and have no key of their own in the settings
// table; apply_picture picks the row by quality.
struct QualityLook {
    float detail_error;  // pixels
    float parallax;      // relief of surfaces near the camera
    int occlusion;
    bool roughness_limiter;
};
// By quality.
constexpr QualityLook kLooks[] = {
    {1.5f, 0, 0, false}, {1.5f, 0, 1, false}, {1.0f, 1, 1, true},
    {0.6f, 1, 2, true},  {1.5f, 0, 2, true},  {1.5f, 0, 0, false},
};
// In pixels; replaces the row's detail_error wherever the render kind is phone, whatever the
// quality.
constexpr float kPhoneDetailError = 8;

// Clamps to 0..most, so that the result can index a table or be cast to an enum: with most = 5 a
// stored 9 gives 5 and a stored -1 gives 0.
int whole(std::string_view key, int most) {
    return static_cast<int>(std::clamp<int64_t>(GameSettings::v(key).whole(), 0, most));
}
bool flag(std::string_view key) { return GameSettings::v(key).flag(); }
float real(std::string_view key) { return static_cast<float>(GameSettings::v(key).real()); }

void apply_sound() {
    Hearing::of_current().main().volume_db = to_db(real("master_volume"));
    Music::set_volume(real("music_volume"));
}

void apply_window(SettingsState& state) {
    if (!Graphics::has_display()) return;
    Window& window = Window::of_current();
    int cap = GameSettings::FPS_LIMITS[whole("max_fps", std::size(GameSettings::FPS_LIMITS) - 1)];
    // With vsync and no chosen limit a cap is set all the same, at the refresh rate but not below
    // 120: a 60 Hz screen gets 120, a 144 Hz one gets 144. A rate of 30 or less leaves the picture
    // uncapped.
    if (flag("vsync") && cap == 0 && window.refresh_rate() > 30) cap = std::max(window.refresh_rate(), 120);
    window.set_frame_cap(cap);

    window.set_vsync(flag("vsync"));
    const std::pair wanted(GameSettings::v("window_mode").whole(), GameSettings::v("resolution").whole());
    // exchange stores the new pair and returns the old one, so the mode is set only when one of
    // the two differs from last time. Without this, a change of some other setting would set the
    // window mode again. The empty optional of the first call equals no pair.
    if (std::exchange(state.window, wanted) == wanted || Machine::android) return;  // phones are always full
    IVec2 size = GameSettings::RESOLUTIONS[whole("resolution", std::size(GameSettings::RESOLUTIONS) - 1)];
    window.set_mode(static_cast<Window::Mode>(whole("window_mode", 2)), size);
}

void apply_picture(Record& values) {
    // Corrects the stored value itself, and has to come before antialiasing is read below: whole()
    // would turn a 7 into 4, which is temporal, not into 3.
    if (values["antialiasing"].whole() > 4) values["antialiasing"] = 3;
    const QualityLook& look = kLooks[whole("quality", GameSettings::LEVE)];
    int shadows = whole("shadows", 3);

    Graphics& graphics = Graphics::of_current();
    GraphicsOptions& options = graphics.options;
    options.render_scale = real("render_scale");
    options.antialiasing = static_cast<Antialiasing>(whole("antialiasing", 4));
    // A smaller picture is enlarged from several frames, and their edges are smooth by then.
    if (options.render_scale < 0.99f && Graphics::render_kind() == RenderKind::desktop)
        options.antialiasing = Antialiasing::temporal;
    options.shadow_map = shadows == 0 ? 1024 : shadows == 1 ? 2048 : 4096;
    options.shadow_softness = shadows;
    options.detail_error =
        Graphics::render_kind() == RenderKind::phone ? kPhoneDetailError : look.detail_error;
    options.occlusion_quality = look.occlusion;
    options.roughness_limiter = look.roughness_limiter;
    options.sharpen_weapon = flag("gun_sharpen");
    graphics.set_global("parallax_on", look.parallax);
}

void apply_sun(SunLight& sun) {
    constexpr float kRange[] = {0, 70, 120, 130};  // [m]
    int shadows = whole("shadows", 3);
    bool ultra = whole("quality", GameSettings::LEVE) == 3;
    sun.shadows = shadows > 0;
    sun.shadow_blur = shadows == 3 ? 1.6f : 1.0f;
    // Level 1 reaches 70 m, level 2 120 m and level 3 130 m, or 165 m at quality 3.
    sun.shadow_distance = shadows == 3 && ultra ? 165 : kRange[shadows];
    sun.cascades = shadows == 3 ? 4 : 2;
    sun.splits[0] = 0.08f;
    sun.splits[1] = 0.2f;
    sun.splits[2] = 0.48f;
    sun.blend_splits = ultra;
}

void apply_environment(Environment& air) {
    int quality = whole("quality", GameSettings::LEVE);
    air.occlusion = flag("ssao");
    air.glow = flag("glow");
    air.sky_radiance = quality == 2 || quality == 3 ? 256 : 128;
    air.indirect = quality == 3;
    // The fog thins as the view grows: 500 m gives 0.0018, 180 m gives 0.005. The max keeps a
    // distance of zero from dividing by zero.
    air.fog_density = air.indoor ? 0 : 0.9f / std::max(real("view_distance"), 1.0f);
    air.reflections = flag("ssr");
    // Checks the hold as well, so that a setting changed while a map loads does not bring the fog
    // back early.
    air.volumetric = flag("vol_fog") && !air.fog_hold;
    air.volumetric_anisotropy = 0.3f;
    air.volumetric_length = 90;
    air.global_illumination = flag("gi");
}

void apply_lit(const SettingsState::Lit& lit) {
    EnvironmentPtr air = lit.environment.lock();
    // has_sun tells an environment that was registered without a sun from one whose sun has gone
    // since; the latter is skipped, like an environment that no longer exists.
    if (!air || (lit.has_sun && !lit.sun)) return;
    apply_environment(*air);
    if (lit.sun) apply_sun(*lit.sun);
}

// One round. The key is taken out first, so that a subscriber that changes a setting during notify
// can leave its own for the next round. Volume keys touch only the sound, an empty key touches
// everything. Environments are served even without the service, while window, picture and
// subscribers wait for it.
void apply_once(SettingsState& state) {
    const std::string key = std::exchange(state.what_changed, "");
    const bool sound = key.ends_with("_volume");
    if (sound || key.empty()) apply_sound();
    if (!sound)
        for (const auto& lit : state.environments) apply_lit(lit);
    if (!state.service) return;
    if (!sound) {
        apply_window(state);
        apply_picture(state.values);
    }
    // Comes last, so that subscribers find the change already applied.
    state.notify(key);
}

}  // namespace

void GameSettings::apply_all(std::string_view changed) {
    constexpr int kMostRounds = 4;  // subscribers may change settings, but not for ever
    SettingsState& state = SettingsState::get();
    // A subscriber that changes several settings in one round leaves no single key to tell.
    state.what_changed = state.apply_again && state.what_changed != changed ? "" : changed;
    state.apply_again = true;
    // A call from within a round ends here: it has left its key and apply_again, and the loop of
    // the outer call picks them up instead of recursing.
    if (state.applying) return;
    state.applying = true;
    // Clearing apply_again before each round lets a request made during that round start another.
    // One made in the fourth round stays pending and is merged into the next call.
    for (int i = 0; i < kMostRounds && std::exchange(state.apply_again, false); ++i) apply_once(state);
    state.applying = false;
}

void GameSettings::register_environment(const EnvironmentPtr& environment, SunLight* sun) {
    auto& all = SettingsState::get().environments;
    std::erase_if(all, [](const auto& lit) { return lit.environment.expired(); });
    all.push_back({environment, sun, sun != nullptr});
    // The new environment gets the present settings at once, without waiting for a change.
    apply_lit(all.back());
}

void GameSettings::hold_vol_fog(const EnvironmentPtr& environment, bool on) {
    if (!environment) return;
    environment->fog_hold = on;
    // Takes effect directly, with no call to apply_all; when the hold ends, the player's vol_fog
    // decides again.
    environment->volumetric = !on && flag("vol_fog");
}

void GameSettings::release_vol_fog() {
    for (const auto& lit : SettingsState::get().environments) {
        EnvironmentPtr air = lit.environment.lock();
        // Indoor environments keep their hold.
        if (air && air->fog_hold && !air->indoor) hold_vol_fog(air, false);
    }
}

float GameSettings::cam_fov(float setting) {
    float across = radians(setting < 0 ? real("fov") : setting);
    // A 4:3 picture is 0.75 times as high as wide, and it is the tangent of the half angle that
    // scales with size, not the angle: 80 degrees across give about 64.4 upright.
    return degrees(2 * std::atan(std::tan(across / 2) * 0.75f));
}

float GameSettings::cam_far() { return real("view_distance") + 100; }

void GameSettings::keep_far(Camera& camera) {
    camera.far = cam_far();
    // The camera itself is the subscriber, so the callback ends with it and the captured reference
    // is not used after that.
    on_changed(camera, [&camera](std::string_view key) {
        if (concerns(key, "view_distance")) camera.far = cam_far();
    });
}

}  // namespace game
