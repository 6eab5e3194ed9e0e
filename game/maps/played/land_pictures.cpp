/*
 * Samples land and built ground at the centre of each pixel and paints two square pictures from
 * them, a coloured relief and a one-channel map of sand. Both hand out their rows as jobs, and a
 * job writes nothing but its own row. The relief reads its heights from the builder, so the ground
 * must have been built before.
 */
#include "game/maps/played/land_pictures.h"

#include "engine/base/jobs.h"

namespace game {
namespace {

constexpr int kPicture = 256;  // pixels a side
constexpr double WATER_Y = River::WATER_Y;

// Which pixels a road covers. A narrow one is drawn all the same.
std::vector<bool> road_pixels(const Land& land, double half) {
    const double cell = 2 * half / kPicture;
    std::vector<bool> marked(size_t(kPicture) * kPicture);
    // Looks only at the square of pixels round the point, cut off at the picture's edges, and
    // marks those whose centre is within the radius.
    auto mark_round = [&](Vec3 at, double radius) {
        const int ci = floor_i((at.x + half) / cell), cj = floor_i((at.z + half) / cell),
                  reach = trunc_i(std::ceil(radius / cell));
        for (int j = std::max(cj - reach, 0); j <= std::min(cj + reach, kPicture - 1); ++j)
            for (int i = std::max(ci - reach, 0); i <= std::min(ci + reach, kPicture - 1); ++i)
                if (flat_distance(at, Vec3(-half + (i + 0.5) * cell, 0, -half + (j + 0.5) * cell)) < radius)
                    marked[size_t(j) * kPicture + size_t(i)] = true;
    };
    for (const Roads::Segment& it : land.roads._roads()) {
        // Discs half a pixel apart leave no gaps. With 4 m pixels a 30 m segment takes 15 steps;
        // one without length still takes 1, which keeps k / steps from dividing by zero.
        const int steps = std::max(trunc_i(flat_distance(it.a, it.b) / (0.5 * cell)), 1);
        for (int k = 0; k <= steps; ++k)
            mark_round(lerp(it.a, it.b, float(k) / float(steps)), std::max(it.w / 2.0, 0.6 * cell));
    }
    return marked;
}

}  // namespace

Image relief_picture(const Land& land, const MapBuilder& b, double half) {
    constexpr Color kMeadow{0.2f, 0.3f, 0.16f}, kHigh{0.42f, 0.42f, 0.26f}, kLow{0.12f, 0.22f, 0.12f},
        kBurnt{0.1f, 0.09f, 0.08f}, kRoad{0.36f, 0.35f, 0.33f}, kSand{0.78f, 0.7f, 0.5f},
        kWater{0.13f, 0.33f, 0.5f};
    const double cell = 2 * half / kPicture;
    // Finished before the jobs start, which only read it. Neighbours in a vector<bool> share a
    // word, so it could not be filled from several jobs.
    const std::vector<bool> roads = road_pixels(land, half);
    Image image(kPicture, kPicture);
    Jobs::each(kPicture, [&](size_t row) {
        const int j = int(row);
        for (int i = 0; i < kPicture; ++i) {
            const Vec3 p(-half + (i + 0.5) * cell, 0, -half + (j + 0.5) * cell);
            const float h = float(b.terrain_height(p));
            // Low ground alone is not enough: a dry hollow below the water level is painted as
            // land.
            if (h < WATER_Y - 0.05 && land.is_water(Vec3(p.x, WATER_Y - 0.3, p.z))) {
                // Deeper water is darker: 5 m below zero gives 0.85, and from about 8.3 m on it
                // stays at 0.75.
                image.set(i, j, kWater.scaled(std::clamp(1 + 0.03f * h, 0.75f, 1.0f)).with_alpha(1));
                continue;
            }
            const float east = float(b.terrain_height(p + Vec3(cell, 0, 0))),
                        south = float(b.terrain_height(p + Vec3(0, 0, cell)));
            // Level ground keeps 1. Drops to the two neighbours that add up to 1 m reach the upper
            // limit of 1.35.
            const float shade = std::clamp(1 + (2 * h - east - south) * 0.35f, 0.55f, 1.35f);
            Color color = lerp(kMeadow, kHigh, clamp01(h / 18));
            color = lerp(color, kLow, clamp01(-h / 5));
            color = lerp(color, kBurnt, 0.85f * float(land.burn_at(p)));
            // The order decides what covers what: a road replaces height and burn colours, and
            // sand is then laid over the road too.
            if (roads[row * kPicture + size_t(i)]) color = kRoad;
            if (h > WATER_Y - 0.05) color = lerp(color, kSand, 0.9f * float(land.coast_sand(p)));
            image.set(i, j, color.scaled(shade).with_alpha(1));
        }
    });
    return image;
}

Image sand_picture(const Land& land, const MapTerrain& ground) {
    constexpr int kSide = 512;
    constexpr double kInland = 8;  // [m] behind the beach
    // The picture reaches half a step beyond the ground on each side. With half 100, step 2 and n
    // 100 it runs from -101 to 101.
    const double corner = -ground.half - ground.step / 2, pixel = (ground.n + 1) * ground.step / kSide;
    Image image(kSide, kSide, PixelFormat::r8);
    Jobs::each(kSide, [&](size_t row) {
        for (int i = 0; i < kSide; ++i) {
            const Vec3 p(corner + (i + 0.5) * pixel, 0, corner + (double(row) + 0.5) * pixel);
            // Saves asking for sand far inland: behind a beach of 20 m, pixels with coast_dist
            // below -28 are left as the new image has them.
            if (land.drawn_coast && land.coast_dist(p) < -land.beach_width(p) - kInland) continue;
            *image.at(i, int(row)) = uint8_t(round_i(255 * clamp01(land.coast_sand(p))));
        }
    });
    return image;
}

}  // namespace game
