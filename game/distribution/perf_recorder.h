#pragma once
// Measures one match on the player's own machine and writes a report about it (perf_report.h). F8 begins and ends a
// recording; the first one begins by itself.
#include <string>
#include <string_view>

#include "engine/ui/controls.h"
#include "game/distribution/perf_report.h"
#include "game/shared/mode.h"

namespace game {

class PerfRecorder : public Layer {
public:
    static void attach(Object& mode);  // does nothing on a dedicated server

    PerfRecorder() : Layer(90) {}
    void ready() override;
    void frame(float dt) override;
    void leave() override;
    bool leftover_input(const InputEvent& event) override;
    bool recording() const { return recording_; }

private:
    void begin_by_itself();
    void _start();
    void _stop_and_save(std::string_view reason);
    void _save(std::string_view reason);
    void _upload(const std::string& file, std::string text);
    void _update_info();
    void count_second(float dt, double ms);
    void tell(std::string text, float seconds);
    std::string_view end_of_match(float dt);  // why the recording is over; empty: it is not

    Ref<Label> label_;
    float label_left_ = 0;  // [s]
    bool recording_ = false, began_ = false;
    int64_t last_clock_ = 0;  // [µs]
    PerfMeasures measures_;
    std::string date_;  // when it began
    std::string place_ = "?";
    int near_ = 0, alive_ = 0;
    float since_info_ = 0, dead_time_ = 0;  // [s]
    struct {
        float time = 0;  // [s]
        int frames = 0;
        double worst_ms = 0, draws = 0, objects = 0;
    } second_;
};

}  // namespace game
