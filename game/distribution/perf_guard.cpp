/*
 * Measures the frames of a running match and lightens the graphics when the machine falls behind.
 * Each frame() places the notice, then runs adapt() and guard(), which fill separate windows of
 * time and act only when one is full. guard() has baixar() change a setting and count its progress
 * in "auto_perf_steps", while adapt() changes only the scale in use, through factor_. ready() has
 * to run first, since it creates the notice and sets the first wait.
 */
#include "game/distribution/perf_guard.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/files/value_text.h"
#include "engine/scene/frame_work.h"
#include "engine/scene/graphics.h"
#include "engine/scene/window.h"
#include "game/core/accents.h"
#include "game/core/settings.h"
#include "game/shared/mode.h"
#include "game/shared/notes.h"
#include "game/shared/screens.h"
#include "game/shared/touch.h"

namespace game {
namespace {

constexpr float kSettling = 15;  // [s] after loading, a pause or another window: never measured
constexpr float kNotice = 5;     // [s]
constexpr float kFactorStep = 0.05f;
constexpr int kCalmWindows = 3;
constexpr float kKeepsUp = 0.95f;    // of the monitor's rate, which systems tell in whole numbers
constexpr float kFastEnough = 1000;  // frames a second

bool playing() {
    return !Machine::development_run() && !Game::current().paused && Mode::present() &&
           Mode::current().state == Mode::State::PLAYING;
}

bool makes_lighter(const GuardStep& step) {
    const Value& now = GameSettings::v(step.key);
    if (step.key == "antialiasing") return now.whole() >= 2 && now.whole() <= 4;  // 0 is off: lighter than 1
    // A switch only counts when it is on and the step turns it off.
    if (now.as<bool>()) return now.flag() && !step.lighter.flag();
    return step.lighter.real() < now.real();
}

}  // namespace

// "auto_perf_steps" counts along this order, so moving an entry changes what a stored count means.
// Where a key comes twice, the lighter value has to come later, or the other would never be taken.
const std::array<GuardStep, 10> PerfGuard::DEGRAUS = {{
    {"vol_fog", false, "neblina volumetrica"},
    {"ssr", false, "reflexos"},
    {"antialiasing", 1, "suavizacao mais leve"},
    {"shadows", 2, "sombras medias"},
    {"grass", 1, "menos grama"},
    {"ssao", false, "sombra de contato"},
    {"view_distance", 300.0, "menor distancia de visao"},
    {"render_scale", 0.85, "resolucao em 85%"},
    {"shadows", 1, "sombras baixas"},
    {"render_scale", 0.7, "resolucao em 70%"},
}};

// Where the frame's own work is unknown, its whole duration counts as work. 240 frames in 8 s with
// 10 ms of work each are 30 shown but 240 / 2.4 = 100 possible. On a 30 Hz monitor 30 is above
// 28.5, so the result is raised to 1000. The window empties itself whenever it gives a rate.
float PerfGuard::RateWindow::add(float dt, float length) {
    const float own = static_cast<float>(Game::current().state<FrameWork>().seconds);
    time += dt;
    work += own > 0 ? std::min(own, dt) : dt;
    ++frames;
    if (time < length) return 0;
    const float shown = static_cast<float>(frames) / time, possible = static_cast<float>(frames) / work;
    const float monitor = static_cast<float>(Window::of_current().refresh_rate());
    *this = {};
    // Some drivers wait for the monitor amid the work, so a machine that keeps up with it is never called slow.
    return shown > kKeepsUp * monitor && monitor > 0 ? std::max(possible, kFastEnough) : possible;
}

void PerfGuard::ready() {
    wait_ = kSettling;
    Label& notice = add<Label>("", ui()->font_size(18));
    notice.outline = std::max(2.0f, 4 * ui()->menu_scale());
    notice.outline_color = {0, 0, 0, 1};
    notice.place({24, 24, 0, 0});
    notice.set_visible(false);
    Notes::current().add(notice);
    notice_ = &notice;
}

void PerfGuard::frame(float) {
    // By the clock, or it would help the slowest machines last. One that has slept is not slow.
    constexpr double kAwake = 1;  // [s]
    const float dt = float(std::min(game().turn_length(), kAwake));
    const bool has_room = Screens::current().may_draw_hud();  // otherwise it waits
    // The time runs only while the notice can be seen, so it isn't used up behind another screen.
    if (has_room) notice_left_ = std::max(notice_left_ - dt, 0.0f);
    notice_->set_visible(has_room && notice_left_ > 0);
    float top = touch_wanted() ? 0.47f * ui()->window.y : 24;  // a phone has its map in the corner
    // Moves the notice below each visible note that begins above its lower edge: from 24 with a
    // height of 20, a note at 30 that is 18 high pushes it to 48.
    for (const Ref<Control>& note : Notes::current().all)      // and the frame rate may stand there
        if (note && note != notice_ && note->visible_on_screen() && note->rect().y < top + notice_->rect().h)
            top = std::max(top, note->rect().y + note->rect().h);
    if (notice_->rect().y != top) notice_->place({24, top, 0, 0});
    watch_card(_ativo() || _dyn_ativo());
    adapt(dt);
    guard(dt);
}

void PerfGuard::watch_card(bool on) {
    // The counter is shared, so it may change only when the wish does: once up and once down,
    // however often this is called.
    if (on != std::exchange(watches_card_, on)) Graphics::of_current().gpu_watchers += on ? 1 : -1;
}

// --- settings, one at a time ---------------------------------------------------------------------------

bool PerfGuard::_ativo() {
    // Custom quality counts as the player's own choice only while no step has been taken; after
    // the first one the guard goes on.
    bool own_choice = GameSettings::v("quality").whole() == GameSettings::CUSTOM &&
                      GameSettings::v("auto_perf_steps").whole() == 0;
    bool seen = Window::of_current().focused || !Graphics::has_display();
    return playing() && GameSettings::v("auto_perf").flag() && !own_choice && seen;
}

// Nothing is measured during a wait. The first step thus comes after 15 + 8 s of play at the
// earliest, and the next at least 5 + 8 s later.
void PerfGuard::guard(float dt) {
    if (!_ativo()) {
        window_ = {};
        wait_ = std::max(wait_, kSettling);
    } else if (wait_ > 0) {
        wait_ -= dt;
    } else if (float rate = window_.add(dt, JANELA); rate > 0 && rate < ALVO_FPS) {
        baixar();
    }
}

std::string_view PerfGuard::baixar() {
    Value& taken = GameSettings::values()["auto_perf_steps"];
    const int64_t count = static_cast<int64_t>(DEGRAUS.size());
    // Clamped, since the stored count may lie outside the table.
    for (int64_t i = std::clamp<int64_t>(taken.whole(), 0, count); i < count; ++i) {
        const GuardStep& step = DEGRAUS[static_cast<size_t>(i)];
        if (!makes_lighter(step)) continue;
        // Skipped steps count as taken too: from 2, with antialiasing off and shadows at 3, the
        // shadows become 2 and the count 4.
        taken = i + 1;
        GameSettings::set_value(step.key, step.lighter);
        wait_ = ESPERA;
        notice_left_ = kNotice;
        notice_->set_text("Jogo lento: " + std::string(step.description));
        say("Guarda de desempenho: {} ({} = {})", step.description, step.key, write_value(step.lighter));
        return step.description;
    }
    // No step is left, so later calls end at once with an empty name.
    taken = count;
    return {};
}

// --- the size of the picture ---------------------------------------------------------------------------

bool PerfGuard::_dyn_ativo() { return playing() && GameSettings::v("dyn_res").flag(); }

void PerfGuard::adapt(float dt) {
    if (!_dyn_ativo()) {
        short_window_ = {};
        if (factor_ < 1) _dyn_aplica(1);
        return;
    }
    float rate = short_window_.add(dt, 1);
    if (rate <= 0) return;
    bool fast = rate > DYN_ALTO && factor_ < 1;
    // One window that isn't fast starts the count again. Rates between the two limits change
    // nothing, which keeps the size from swinging back and forth.
    calm_ = fast ? calm_ + 1 : 0;
    // The small margin is for rounding, as steps of 0.05 may not land exactly on DYN_MIN. Going
    // down takes a second a step, going up three.
    if (rate < DYN_BAIXO && factor_ > DYN_MIN + 0.001f) {
        _dyn_aplica(std::max(factor_ - kFactorStep, DYN_MIN));
    } else if (calm_ == kCalmWindows) {
        calm_ = 0;
        _dyn_aplica(std::min(factor_ + kFactorStep, 1.0f));
    }
}

// Writes to the graphics options and not to the setting, so the player's value stays: 0.85 with a
// factor of 0.9 draws at 0.765.
void PerfGuard::_dyn_aplica(float factor) {
    factor_ = factor;
    float own = static_cast<float>(GameSettings::v("render_scale").real());
    Graphics::of_current().options.render_scale = own * factor;
}

}  // namespace game
