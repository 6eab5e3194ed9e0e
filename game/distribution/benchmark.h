#pragma once
// Measures the machine for three seconds and proposes one of the graphics presets.
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/view.h"

namespace game {
using namespace engine;

class Benchmark : public Object {
public:
    static constexpr float WARMUP = 0.6f, MEASURE_TIME = 2.6f;  // [s]
    static constexpr double CPU_SLOW_MS = 95, CPU_VERY_SLOW_MS = 160;
    struct Limit {
        double ms;  // that the card may take at most
        int preset;
    };
    static constexpr Limit GPU_LIMITS[] = {{1.6, 3}, {3.2, 2}, {6.0, 1}, {10.0, 0}};
    static int pick(double gpu_ms, double cpu_ms, std::string_view adapter);

    Signal<int, const std::string&> done;  // (preset, what was measured); the object is gone afterwards

    void enter() override;
    void frame(float dt) override;
    static double _cpu_test();  // [ms]

private:
    void build_scene();
    void finish();

    Ref<View> view_;
    Ref<Camera> camera_;
    std::vector<double> samples_;  // [ms]
    double cpu_ms_ = 0;
    float time_ = 0;  // [s]
};

}  // namespace game
