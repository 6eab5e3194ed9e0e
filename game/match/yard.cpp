#include "game/match/yard.h"

#include "game/worldkit/builder/building.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

struct House {
    Vec3 base, size;
    float yaw;
};
constexpr House kHouses[] = {{{-16, 0, -15}, {11, 6.4f, 9}, 0},
                             {{15, 0, -17}, {9, 3.2f, 9}, 0},
                             {{-17, 0, 15}, {9, 3.2f, 10}, kPi},
                             {{16, 0, 15}, {12, 6.4f, 9}, kPi},
                             {{0, 0, 0}, {8, 3.2f, 8}, 0.5f * kPi}};
constexpr Vec3 kContainers[] = {{-2, 0, -22}, {3, 0, 22}, {-25, 0, 1}, {25, 0, -2}, {9, 0, -6}, {-9, 0, 7}};
constexpr float kGrid = 6;  // [m] between spawn points

void build_walls(MapBuilder& b, float half) {
    const float side = 2 * half;
    b.box({0, -0.5f, 0}, {side + 20, 1, side + 20}, MapBuilder::DIRT);
    for (float end : {-half, half}) {
        b.box({0, 2, end}, {side, 4, 0.5f}, MapBuilder::STONE);
        b.box({end, 2, 0}, {0.5f, 4, side}, MapBuilder::STONE);
    }
}

void build_block(MapBuilder& b, Vec3 middle) {
    int number = 0;
    for (const House& house : kHouses)
        building(b, middle + house.base, house.size, MapBuilder::WALL_COLORS[number++ % 6], house.yaw);
    for (Vec3 at : kContainers) container(b, middle + at, 0.7f * at.x);
    for (float x : {-6.0f, 6.0f})
        for (float z : {-11.0f, 11.0f}) sandbags(b, middle + Vec3(x, 0, z), 0.3f * x);
}

bool is_free(Vec3 p) {  // in a block
    for (const House& house : kHouses)
        if (flat_distance(p, house.base) < 0.5f * glm::length(house.size) + 1) return false;
    for (Vec3 container : kContainers)
        if (flat_distance(p, container) < 4.5f) return false;
    return true;
}

}  // namespace

Yard::Yard(int blocks) {
    half = view_half = 0.5f * BLOCK * float(blocks);
    map_name = "PATIO";
    const float base = half - 6;
    bases = {{0, 0, base}, {-base, 0, -base}, {base, 0, -base}};
    for (int i = 0; i < blocks * blocks; ++i)
        middles_.push_back(BLOCK * Vec3(float(i % blocks) - 0.5f * float(blocks - 1), 0,
                                        float(i / blocks) - 0.5f * float(blocks - 1)));
    for (Vec3 middle : middles_) {
        const size_t chosen = pois.size() % std::size(kHouses);  // one a block, unless there is but one block
        for (size_t i = 0; i < std::size(kHouses); ++i) {
            if (blocks > 1 && i != chosen) continue;
            const Vec3 door = kHouses[i].base + from_yaw_front(kHouses[i].yaw) * 8.0f;
            pois.push_back({"Casa " + std::to_string(pois.size() + 1), middle + door});
        }
        for (float x = 3 - BLOCK / 2; x < BLOCK / 2 - 2; x += kGrid)
            for (float z = 3 - BLOCK / 2; z < BLOCK / 2 - 2; z += kGrid)
                if (is_free({x, 0, z})) spawns.push_back(middle + Vec3(x, 0.1f, z));
    }
}

Sequence Yard::build(MapBuilder& b) {
    build_walls(b, half);
    for (size_t i = 0; i < middles_.size(); ++i) {
        if (on_progress) on_progress(0.7f * float(i) / float(middles_.size()), "Construindo o patio");
        co_await engine::frames();
        build_block(b, middles_[i]);
    }
}

}  // namespace game
