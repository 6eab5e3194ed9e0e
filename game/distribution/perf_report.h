#pragma once
// What was measured during a match, and the text about it for an engineer who looks for slow places.
#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace game {

struct PerfMeasures {
    static constexpr float SPIKE_MS = 25;
    static constexpr size_t MAX_SPIKES = 400;
    static constexpr double LONGEST_MS = 1000;  // frames that take longer belong to loading

    // What a second of drawing took on average.
    struct Work {
        // `triangles` in thousands.
        double cpu_ms = 0, gpu_ms = 0, draws = 0, objects = 0, scripts_ms = 0, physics_ms = 0, triangles = 0;
        void add(const Work& other);
        Work divided(double by) const;
    };
    struct Spike {
        float ms = 0;
        double time = 0;  // [s] of the recording
        std::string place;
        int near = 0, alive = 0;
        std::string prof;
        int64_t step = 0;
    };
    struct Second {
        int time = 0;
        double fps = 0, worst_ms = 0;
        std::string place;
        int near = 0, alive = 0;
        Work work;
    };
    struct Place {
        int frames = 0;
        double ms = 0, worst_ms = 0;
        int seconds = 0;
        Work work;  // summed
    };

    double time = 0;            // [s]
    std::vector<float> frames;  // [ms]
    std::vector<Spike> spikes;
    std::map<std::string, int64_t> prof;  // [µs]
    int64_t prof_frames = 0;
    std::map<std::string, Place> places;
    std::vector<Second> seconds;
    Work work;  // summed over the seconds

    // A frame, and how long the parts of the game took in it.
    void frame(double ms, const std::map<std::string, int64_t>& parts, const std::string& place, int near,
               int alive, int64_t step);
    void second(const Second& it);
};

struct PerfHead {  // of a report
    std::string version = {}, mode = {}, map = {}, date = {}, reason = {}, device = {}, screen = {},
                graphics = {};
    int bots = 0;
};
std::string perf_report(const PerfHead& head, const PerfMeasures& it);

}  // namespace game
