#include "standin/textures/surface_set.h"

#include "standin/kit/assets.h"

namespace standin {
namespace {

// Packing shifts the mean of plain surfaces by up to a percent, and the game weighs its tints against the
// mean.
Bytes packed_colors(const SurfaceMaps& maps, Vec3 mean) {
    Bytes best;
    float least = 1;
    Vec3 aim = mean;
    for (int round = 0; round < 5 && least > 0.003f; ++round) {
        Bytes file = write_jpeg(maps.color_image(aim), 96);
        Result<Image> back = read_image(file);
        if (!back) return {};
        Vec3 got = mean_light(*back) / mean, off = glm::abs(got - 1.0f);
        float worst = std::max({off.r, off.g, off.b});
        if (worst < least) least = worst, best = std::move(file);
        aim /= 1.0f + (got - 1.0f) * 0.8f;  // the answer comes in steps: don't jump across
    }
    return best;
}

}  // namespace

SurfaceSet::SurfaceSet(std::string name, float metres, Vec3 mean, void (*make)(SurfaceMaps&),
                       float relief_scale, const char* file) {
    std::string path = "assets/realistic/textures/" + name;
    Asset(
        {path + "_diff.jpg", path + "_nor.jpg", path + "_arm.jpg"},
        [=] {
            SurfaceMaps maps(metres);
            make(maps);
            return std::vector<Bytes>{packed_colors(maps, mean * 0.01f),
                                      write_jpeg(maps.normal_image(relief_scale), 92),
                                      write_jpeg(maps.packed_image(), 88)};
        },
        file);
}

}  // namespace standin
