// Two hundred pictures of 512 x 512, as a match needs them: each when it is asked for, or all requested ahead.
// "waits" is the longest that one of them held up the thread that asked, in milliseconds.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/files/file_tree.h"
#include "engine/scene/resources.h"

namespace {

using namespace engine;

constexpr int kPictures = 200;
std::string path_of(int i) { return "bench_loading/" + std::to_string(i) + ".jpg"; }

void write_pictures(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder / "bench_loading");
    Image image(512, 512);
    Rng rng(1);
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < image.width; ++x)
            image.set(x, y, {float(x) / 512, float(y) / 512, float(rng.real()) * 0.3f, 1});
    std::vector<std::byte> file = write_jpeg(image);
    for (int i = 0; i < kPictures; ++i)
        std::ofstream(folder / path_of(i), std::ios::binary)
            .write(reinterpret_cast<const char*>(file.data()), std::streamsize(file.size()));
}

void pictures_loaded(benchmark::State& state) {
    auto folder = std::filesystem::temp_directory_path() / "plaxentor-bench";
    write_pictures(folder);
    Files::mount(folder.string());
    int64_t longest = 0;
    for (auto _ : state) {
        forget_resources();
        if (state.range(0))
            for (int i = 0; i < kPictures; ++i) request(path_of(i));
        for (int i = 0; i < kPictures; ++i) {
            int64_t began = Clock::microseconds();
            load_texture(path_of(i));
            longest = std::max(longest, Clock::microseconds() - began);
        }
    }
    state.counters["waits"] = double(longest) / 1000;
    state.SetLabel(state.range(0) ? "requested ahead" : "one by one");
    forget_resources();
    std::filesystem::remove_all(folder);
}
BENCHMARK(pictures_loaded)->DenseRange(0, 1)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
