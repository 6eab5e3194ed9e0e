/*
 * Paints a sheet of four smoke puffs, each a ball whose surface is broken up by noise that all
 * four share. The jobs only read the noises and write to separate quarters of the image.
 */
#include "standin/kit/assets.h"
#include "standin/textures/cloud.h"
#include "standin/textures/sheet.h"

namespace standin {
namespace {

// Four puffs, nearly white, since emitters tint them; soft enough to lie over each other by the dozen.
Bytes puffs() {
    constexpr int kSide = 256;
    Image image(2 * kSide, 2 * kSide);
    SpaceNoise lumps(311, SpaceNoise::billow), swirl(313, SpaceNoise::smooth, 8, 2),
        wisps(317, SpaceNoise::smooth);
    Jobs::each(4, [&](size_t i) {
        // Each puff samples the noise around another spot, which is all that makes them differ.
        Vec3 place = Vec3(0.21f, 0.13f, 0.37f) * float(i + 1);
        auto puff = [&](Vec3 p) -> Puff {
            float distance = glm::length(p * Vec3(1, 1.08f, 1)) / 0.84f;
            if (distance > 1.25f) return {};
            Vec3 at = p * 0.16f + place;
            at += 0.05f * Vec3(swirl.at(at), swirl.at(at + 0.31f), swirl.at(at + 0.57f));
            // Positive at the centre before any noise; at distance 1 the noise must add more than
            // 0.38 for smoke to appear.
            float depth = 0.62f - distance + 0.9f * (0.7f * lumps.at(at) + 0.3f * lumps.at(at * 3.3f)) +
                          0.5f * wisps.at(at * 1.6f);
            if (depth <= 0) return {};
            return {3.4f * ramp(0, 0.75f, depth) * ramp(1.25f, 0.7f, distance), 0};
        };
        CloudLight light;
        light.smoke = Vec3(1);
        light.sun = 2.2f, light.sky = 1.1f, light.shadow = 0.7f;
        paint_cloud(image, int(i % 2) * kSide, int(i / 2) * kSide, kSide, puff, light);
    });
    bleed_colors(image, 2, 2);
    return write_png(image);
}

const Asset smoke("assets/fx/fumaca.png", puffs);

}  // namespace
}  // namespace standin
