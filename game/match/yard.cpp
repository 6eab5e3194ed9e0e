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

void build_walls(MapBuilder& b) {
    const float side = 2 * Yard::HALF;
    b.box({0, -0.5f, 0}, {side + 20, 1, side + 20}, MapBuilder::DIRT);
    for (float end : {-Yard::HALF, Yard::HALF}) {
        b.box({0, 2, end}, {side, 4, 0.5f}, MapBuilder::STONE);
        b.box({end, 2, 0}, {0.5f, 4, side}, MapBuilder::STONE);
    }
    int number = 0;
    for (const House& house : kHouses)
        building(b, house.base, house.size, MapBuilder::WALL_COLORS[number++ % 6], house.yaw);
}

void dress(MapBuilder& b) {
    for (Vec3 at : kContainers) container(b, at, 0.7f * at.x);
    for (float x : {-6.0f, 6.0f})
        for (float z : {-11.0f, 11.0f}) sandbags(b, {x, 0, z}, 0.3f * x);
}

}  // namespace

Yard::Yard() {
    half = view_half = HALF;
    map_name = "PATIO";
    bases = {{0, 0, 28}, {-28, 0, -25}, {28, 0, -25}};
    for (const House& house : kHouses)
        pois.push_back({"Casa", house.base + from_yaw_front(house.yaw) * 8.0f});
    auto free = [](Vec3 p) {
        for (const House& house : kHouses)
            if (flat_distance(p, house.base) < 0.5f * glm::length(house.size) + 1) return false;
        for (Vec3 container : kContainers)
            if (flat_distance(p, container) < 4.5f) return false;
        return true;
    };
    for (float x = 3 - HALF; x < HALF - 2; x += kGrid)
        for (float z = 3 - HALF; z < HALF - 2; z += kGrid)
            if (const Vec3 p{x, 0.1f, z}; free(p)) spawns.push_back(p);
}

Sequence Yard::build(MapBuilder& b) {
    build_walls(b);
    if (on_progress) on_progress(0.5f, "Construindo o patio");
    co_await engine::frames();
    dress(b);
}
}  // namespace game
