#pragma once
// The frame rate, or all figures of the machine's work, in the corner of every screen: the setting
// "show_fps".
#include <array>

#include "engine/ui/controls.h"

namespace game {
using namespace engine;

class FpsOverlay : public Layer {
public:
    static constexpr float UPDATE = 0.25f;  // [s] from one text to the next
    static constexpr int HISTORY = 300;     // frames

    FpsOverlay() : Layer(120) {}
    void ready() override;
    void leave() override { watch_gpu(false); }
    void frame(float dt) override;

private:
    void watch_gpu(bool on);
    std::string figures(float rate) const;
    float worst_frame() const;  // [ms] that one frame in a hundred takes at least

    Ref<Label> label_;
    std::array<float, HISTORY> times_{};  // [ms]
    size_t next_ = 0;
    int64_t last_clock_ = 0;  // µs
    float time_ = 0;
    int frames_ = 0;
    bool watches_gpu_ = false;
};

}  // namespace game
