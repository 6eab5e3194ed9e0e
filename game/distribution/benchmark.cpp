/*
 * Times a fixed piece of processor work and a fixed 3D scene, and turns both figures and the
 * adapter's name into a graphics preset. enter() does the processor part at once and then builds
 * the scene. frame() circles the camera and gathers the card's times once the warm-up is over,
 * until finish() takes their median and asks pick() for the preset. The object frees itself before
 * it emits done.
 */
#include "game/distribution/benchmark.h"

#include <algorithm>
#include <chrono>

#include "engine/base/exact.h"
#include "engine/base/log.h"
#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/scene/drawable.h"
#include "engine/scene/window.h"
#include "game/core/settings.h"

namespace game {
namespace {

// The limits of the processor were found with a slower form of the same work.
constexpr double kSlowerForm = 5;

// Mixes vector arithmetic, sines and a sort. The steady clock keeps a change of the system time
// out of the result.
double one_pass() {  // [ms]
    const auto began = std::chrono::steady_clock::now();
    Vec3 turning(0.3f, 0.7f, 0.1f);
    double sum = 0;
    for (int i = 0; i < 400'000; ++i) {
        turning = Vec3(turning.y, turning.z, turning.x) * 0.999f + Vec3(0.001f, 0.002f, 0.003f);
        sum += double(glm::length(turning)) * exact::sin(0.001 * i);
    }
    std::vector<int> numbers(60'000);
    // 7 * i reaches 419,993 at most, well within int. The remainders run from 0 to 1012, so the
    // sort meets many equal numbers.
    for (int i = 0; i < 60'000; ++i) numbers[size_t(i)] = 7 * i % 1013;
    std::ranges::sort(numbers);
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - began;
    return took.count() + 0 * (sum + numbers[30'000]);  // so that the compiler leaves out nothing
}

}  // namespace

// Takes the least of five passes, since interruptions only lengthen a pass. A least of 20 ms is
// reported as 100, which is above CPU_SLOW_MS.
double Benchmark::_cpu_test() {
    double least = one_pass();
    for (int i = 0; i < 4; ++i) least = std::min(least, one_pass());
    return kSlowerForm * least;
}

// The limits rise, so the first that fits is the best preset; above 10 ms it stays LEVE. For
// example, 2.5 ms gives 2, a processor time of 100 ms lowers that to 1, and 170 ms to 0.
int Benchmark::pick(double gpu_ms, double cpu_ms, std::string_view adapter) {
    int preset = GameSettings::LEVE;
    for (const Limit& limit : GPU_LIMITS)
        if (gpu_ms <= limit.ms) {
            preset = limit.preset;
            break;
        }
    const std::string name = to_lower(adapter);
    auto has = [&](std::string_view word) { return name.find(word) != name.npos; };
    const bool integrated =
        (has("intel") && !has("arc")) || has("vega 8") || has("radeon(tm) graphics") || has("uhd");
    // Integrated graphics are held down whatever they measured: 3 becomes 0, and the rest become
    // LEVE. LEVE then returns before the processor is looked at, so a slow one can't change it.
    if (integrated) preset = preset == 3 ? 0 : GameSettings::LEVE;
    if (preset == GameSettings::LEVE) return preset;
    if (cpu_ms > CPU_VERY_SLOW_MS) return 0;
    return cpu_ms > CPU_SLOW_MS ? std::min(preset, 1) : preset;
}

void Benchmark::enter() {
    cpu_ms_ = _cpu_test();
    build_scene();
}

void Benchmark::build_scene() {
    View& view = add<View>();
    // A fixed size, independent of the window, keeps the times comparable with GPU_LIMITS.
    view.size = {1280, 720};
    view.antialiasing = Antialiasing::msaa2;
    view.measured = true;
    view_ = &view;

    Environment& air = *view.environment;
    air.background = Environment::Background::sky;
    air.sky = std::make_shared<Material>();
    air.sky->program = "sky";
    air.ambient_from_sky = 1;
    air.occlusion = air.glow = true;
    air.fog_density = 0.004f;

    SunLight& sun = view.add<SunLight>();
    sun.set_rotation({-0.8f, 0.6f, 0});
    sun.shadows = true;
    sun.shadow_distance = 120;
    sun.cascades = 4;

    std::vector<MaterialPtr> materials;
    for (int i = 0; i < 6; ++i)
        materials.push_back(
            make_material(hsv(float(i) / 6, 0.35f, 0.8f), 0.4f + 0.1f * float(i), i % 3 == 0 ? 0.5f : 0.0f));
    const MeshPtr ball = make_mesh(sphere_surface(0.5f, 32, 16)),
                  box = make_mesh(box_surface({1.6f, 1, 1.6f}));
    for (int x = 0; x < 30; ++x)
        for (int z = 0; z < 30; ++z) {
            // 900 objects on a grid 3 apart, from -45 to 42 on both axes; one in five is a ball.
            MeshObject& it = view.add<MeshObject>((x + z) % 5 == 0 ? ball : box);
            it.change().material = materials[size_t(7 * x + z) % 6];
            it.set_position(
                {float(x - 15) * 3, 0.5f + float((13 * x + 7 * z) % 5) * 0.6f, float(z - 15) * 3});
            it.set_scale({1, float(1 + (3 * x + z) % 4), 1});
        }
    view.add<MeshObject>(make_mesh(plane_surface({200, 200})));
    for (int i = 0; i < 24; ++i) {
        PointLight& lamp = view.add<PointLight>();
        lamp.color = hsv(float(i) / 24, 0.6f, 1);
        lamp.energy = 2;
        lamp.range = 9;
        // The lamps lie on a spiral whose radius grows from 8 to 31.
        const float angle = 0.9f * float(i), far = float(8 + i);
        lamp.set_position({std::cos(angle) * far, 2.5f, std::sin(angle) * far});
    }
    Camera& camera = view.add<Camera>();
    camera.fov = 75;
    camera.far = 400;
    camera.make_current();
    camera_ = &camera;
}

void Benchmark::frame(float dt) {
    // finish() frees the object, and a later frame must not measure or finish again.
    if (freed()) return;
    time_ += dt;
    camera_->set_position({std::cos(0.4f * time_) * 34, 9, std::sin(0.4f * time_) * 34});
    camera_->look_at({0, 1.5f, 0});
    // A time of zero is no measurement and would pull the median down.
    if (time_ >= WARMUP && view_->gpu_microseconds > 0)
        samples_.push_back(double(view_->gpu_microseconds) / 1000);
    if (time_ >= WARMUP + MEASURE_TIME) finish();
}

void Benchmark::finish() {
    std::ranges::sort(samples_);
    // Without samples, 99 ms lies beyond the last limit and leads to LEVE.
    const double gpu_ms = samples_.empty() ? 99 : samples_[samples_.size() / 2];
    const int preset = pick(gpu_ms, cpu_ms_, Machine::adapter);
    const std::string result = printf_text("Placa de video: %.1f ms  |  Processador: %.0f ms  ->  %s", gpu_ms,
                                           cpu_ms_, std::string(GameSettings::QUALITY_NAMES[preset]));
    say("Benchmark: {} ({})", result, Machine::adapter);
    free();
    done(preset, result);
}

}  // namespace game
