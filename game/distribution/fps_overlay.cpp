/*
 * Shows the frame rate in a corner label, or a block of figures on frames, processor, card and
 * memory, depending on "show_fps". frame() does the work: it records each frame's real duration in
 * a ring, and once UPDATE seconds have gathered it rewrites the label from the frames counted in
 * that time. figures() adds the engine's counters and worst_frame() to the rate.
 */
#include "game/distribution/fps_overlay.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/physics/physics.h"
#include "engine/scene/graphics.h"
#include "engine/scene/window.h"
#include "game/core/accents.h"
#include "game/core/settings.h"
#include "game/shared/notes.h"

namespace game {
namespace {

constexpr int kOff = 0, kRate = 1;  // of "show_fps"; above them all figures

Color color_of(float rate) {
    if (rate >= 55) return {0.75f, 1.0f, 0.6f};
    return rate >= 30 ? Color{1.0f, 0.85f, 0.4f} : Color{1.0f, 0.45f, 0.4f};
}

double ms(int64_t microseconds) { return static_cast<double>(microseconds) / 1000; }
// A shift by 20 divides by 1,048,576 and rounds down, so 1,572,864 bytes show as 1.
int mib(int64_t bytes) { return static_cast<int>(bytes >> 20); }

}  // namespace

void FpsOverlay::ready() {
    Label& label = add<Label>("", ui()->font_size(15));
    label.outline = std::max(2.0f, 4 * ui()->menu_scale());
    label.outline_color = {0, 0, 0, 0.9f};
    label.translated = false;  // it changes all the time: only the words are looked up
    label.place({10, 8, 0, 0});
    Notes::current().add(label);
    label_ = &label;
}

void FpsOverlay::watch_gpu(bool on) {
    // gpu_watchers is a shared count. Comparing with the previous state changes it only on a
    // switch, although this is called in each frame.
    if (on != std::exchange(watches_gpu_, on)) Graphics::of_current().gpu_watchers += on ? 1 : -1;
}

void FpsOverlay::frame(float dt) {
    int mode = static_cast<int>(GameSettings::v("show_fps").whole());
    label_->set_visible(mode > kOff);
    watch_gpu(mode > kRate);

    int64_t now = Clock::microseconds();
    // The first frame has no predecessor and yields 0, which is kept out of the history.
    const int64_t took = last_clock_ ? now - last_clock_ : 0;  // the game's own time is cut in long frames
    if (took) times_[next_++ % HISTORY] = static_cast<float>(ms(took));
    last_clock_ = now;
    // Returns only after the duration is stored, so the history is already running when the
    // display is switched on.
    if (mode <= kOff) return;

    // Over a full screen menu it makes way for the heading and the way back.
    const float top =
        Graphics::of_current().covered > 0 ? ui()->window.y - 11 * float(ui()->font_size(15)) : 8;
    if (label_->rect().y != top) label_->place({10, top, 0, 0});
    ++frames_;
    // The larger of the two counts: if dt is cut to 0.05 s in a frame that took 200 ms, 0.2 s is
    // added and the rate isn't flattered.
    time_ += std::max(dt, static_cast<float>(ms(took)) / 1000);
    if (time_ < UPDATE) return;
    // 30 frames in 0.5 s give 60. Both counters return to 0 here for the next span.
    float rate = static_cast<float>(std::exchange(frames_, 0)) / std::exchange(time_, 0);
    label_->set_color(color_of(rate));
    label_->set_text(mode == kRate ? printf_text("%d FPS", round_i(rate)) : figures(rate));
}

// Works on a copy, because sorting times_ itself would break the ring's order. nth_element puts
// only the 99th percentile in place, which is cheaper than a full sort.
float FpsOverlay::worst_frame() const {
    auto sorted = times_;
    constexpr size_t kAt = HISTORY * 99 / 100;
    std::nth_element(sorted.begin(), sorted.begin() + kAt, sorted.end());
    return sorted[kAt];
}

std::string FpsOverlay::figures(float rate) const {
    const FrameStats& drawn = Graphics::of_current().stats;
    // Turns a duration into a rate: 10 ms gives 100. The floor of 0.01 ms prevents a division by
    // zero.
    auto a_second = [](float milliseconds) { return round_i(1000 / std::max(milliseconds, 0.01f)); };
    std::string text = Machine::adapter + "  |  ";
    text += Accents::fill("memoria de video %.0f GB\n", GameSettings::vram_cached());
    text += printf_text("%d FPS   (%.1f ms)\n", round_i(rate), 1000 / std::max(rate, 0.01f));
    text += Accents::fill("Pior 1%%: %d FPS\n", a_second(worst_frame()));
    text += Accents::fill("Processador: render %.1f ms, fisica %.1f ms\n", ms(drawn.cpu_microseconds),
                          ms(PhysicsWorld::of_current().last_step_microseconds()));
    text += Accents::fill("Placa de video: %.1f ms\n", ms(drawn.gpu_microseconds));
    text += Accents::fill("RAM: %d MB   Video: %d MB\n", mib(Machine::own_memory()), mib(drawn.card_bytes()));
    return text + Accents::fill("Desenhos: %d   Objetos: %d", drawn.draw_calls, drawn.objects);
}

}  // namespace game
